import { optionsOf } from '../../../kit/frames/options.ts'
import * as saved from '../../../kit/frames/schema.ts'
import { COLUMNS } from '../language/address.ts'

export const FIT_MODELS = optionsOf({
  lineal: 'Lineal',
  cuadratica: 'Cuadrática',
  cubica: 'Cúbica',
  exponencial: 'Exponencial',
  potencial: 'Potencial',
  logaritmica: 'Logarítmica',
})

const columns = saved.list(saved.whole(0, 0, COLUMNS - 1), COLUMNS)
const models = FIT_MODELS.map(([id]) => id)

/** What the chart and the statistics show of a sheet. Where no column was chosen, or none is left, they take those that come first. */
export const analysis = saved.record({
  chartX: columns,
  chartYs: columns,
  chartFit: saved.choice(['ninguno', ...models]),
  column: columns,
  fitX: columns,
  fitY: columns,
  fit: saved.choice(models),
})

export type Analysis = saved.StateOf<typeof analysis>

/** Of a sheet of which nothing was chosen. */
export const newAnalysis = analysis.defaults

import { frequencyTable } from '../../../../domain/statistics/descriptive/frequency-tables.ts'
import { contingencyTest, goodnessOfFitTest } from '../../../../domain/statistics/inference/chi-square.ts'
import { finiteNumbers } from '../../../../domain/statistics/lists.ts'
import { listValues } from '../../data/lists.ts'
import { alpha, choice, count, ifGiven, optionalList, said, sampleList, table, when } from './fields.ts'
import { procedure } from './procedure.ts'

const ABSENT_VALUES =
  'Con datos crudos solo se cuentan los valores que aparecen. Si alguno posible no salió nunca, usa una lista de frecuencias con sus ceros.'

export const CHI_SQUARE_TESTS = [
  procedure(
    'gof',
    'Bondad de ajuste',
    {
      mode: said(
        'Observadas',
        choice('Observadas', { raw: 'datos crudos (se cuentan)', freq: 'lista de frecuencias' }),
      ),
      obs: sampleList('Lista', 'L4'),
      probs: said('Probabilidades', optionalList('Probabilidades teóricas')),
      ddof: said('m', ifGiven(count('Parámetros estimados m'), '0')),
      alpha,
    },
    (v, data) => {
      const values = listValues(data, v.obs)
      const options = {
        probs: v.probs ? finiteNumbers(data.lists[v.probs]) : [],
        ddof: v.ddof.trim() || 0,
        alpha: v.alpha,
      }
      if (v.mode === 'freq') return goodnessOfFitTest(values, options)
      const { rows } = frequencyTable(values)
      const test = goodnessOfFitTest(
        rows.map(({ f }) => f),
        options,
      )
      const cats = rows.map(({ value }) => value)
      return { ...test, table: { ...test.table, cats }, warnings: [...test.warnings, ABSENT_VALUES] }
    },
  ),
  procedure(
    'chitable',
    'Independencia / homogeneidad (tabla)',
    {
      kind: choice('Planteamiento', {
        independence: 'independencia (una muestra, 2 variables)',
        homogeneity: 'homogeneidad (varias muestras)',
      }),
      tbl: said(
        'Tabla',
        table('Tabla de contingencia (frecuencias observadas)', [
          ['10', '20'],
          ['30', '40'],
        ]),
      ),
      yates: when(
        ({ tbl }) => tbl!.length === 2 && tbl![0]!.length === 2,
        said('Corrección de Yates', choice('Corrección de Yates (solo 2×2)', { no: 'no', si: 'sí' })),
      ),
      alpha,
    },
    (v) => contingencyTest(v.tbl, { ...v, yates: v.yates === 'si' }),
  ),
]

import { frequencyTable } from '../../../../domain/statistics/descriptive/frequency-tables.ts'
import { contingencyTest, goodnessOfFitTest } from '../../../../domain/statistics/inference/chi-square.ts'
import { finiteNumbers } from '../../../../domain/statistics/lists.ts'
import { listValues } from '../../data/lists.ts'
import { alpha, choice, count, ifGiven, optionalList, sampleList, table, when } from './fields.ts'
import { procedure } from './procedure.ts'

const ABSENT_VALUES =
  'Con datos crudos solo se cuentan los valores que aparecen. Si alguno posible no salió nunca, usa una lista de frecuencias con sus ceros.'

export const CHI_SQUARE_TESTS = [
  procedure(
    'gof',
    'Bondad de ajuste',
    {
      mode: ifGiven(
        choice('Observadas', { raw: 'datos crudos (se cuentan)', freq: 'lista de frecuencias' }),
        'datos crudos (se cuentan)',
      ),
      obs: sampleList('Lista', 'L4'),
      probs: ifGiven(optionalList('Probabilidades teóricas'), 'uniforme', 'obs'),
      ddof: ifGiven(count('Parámetros estimados m'), '0', 'obs'),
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
      tbl: table('Tabla de contingencia (frecuencias observadas)', [
        ['10', '20'],
        ['30', '40'],
      ]),
      yates: when(
        ({ tbl }) => tbl!.length === 2 && tbl![0]!.length === 2,
        ifGiven(choice('Corrección de Yates (solo 2×2)', { no: 'no', si: 'sí' }), 'no'),
      ),
      alpha,
    },
    (v) => contingencyTest(v.tbl, { ...v, yates: v.yates === 'si' }),
  ),
]

import {
  ksOneSampleTest,
  ksTwoSampleTest,
} from '../../../../domain/statistics/nonparametric/kolmogorov-smirnov.ts'
import { kruskalWallisTest } from '../../../../domain/statistics/nonparametric/kruskal-wallis.ts'
import { normalQq, shapiroWilkTest } from '../../../../domain/statistics/nonparametric/normality.ts'
import {
  mannWhitneyTest,
  signedRankTest,
  signTest,
} from '../../../../domain/statistics/nonparametric/signs-and-ranks.ts'
import { optionsOf } from '../../../../kit/frames/controls.ts'
import { filledList, listValues } from '../../data/lists.ts'
import {
  alpha,
  choice,
  groups,
  groupsOf,
  list,
  number,
  optionalList,
  said,
  sampleList,
  tail,
  when,
} from './fields.ts'
import { procedure } from './procedure.ts'

const KS_REFERENCES = optionsOf({
  'normal-est': 'normal (μ y σ de los datos)',
  normal: 'normal (μ, σ dadas)',
  exponential: 'exponencial (λ)',
  uniform: 'uniforme (a, b)',
})

const oneList = { x: sampleList('Lista', 'L3') }
const twoLists = { x: list('Lista 1', 'L1'), y: list('Lista 2', 'L2') }
const parameterOf = (dist: string, label: string, def: string) =>
  when((v) => v.dist === dist, number(label, def))

export const NONPARAMETRIC_TESTS = [
  medianTest('sign', 'Signos (mediana)', signTest),
  medianTest('wilcoxon', 'Wilcoxon de rangos con signo', signedRankTest),
  procedure('mw', 'Mann–Whitney U', { ...twoLists, tail, alpha }, (v, data) =>
    mannWhitneyTest(listValues(data, v.x), listValues(data, v.y), v),
  ),
  procedure('kw', 'Kruskal–Wallis', { groups, alpha }, (v, data) => {
    const { values, names } = groupsOf(v.groups, data)
    return kruskalWallisTest(values, { names, alpha: v.alpha })
  }),
  procedure(
    'ks1',
    'Kolmogorov–Smirnov (1 muestra)',
    {
      ...oneList,
      dist: said('Referencia', choice('Distribución de referencia', KS_REFERENCES)),
      mu: parameterOf('normal', 'μ', '0'),
      sigma: parameterOf('normal', 'σ', '1'),
      lambda: parameterOf('exponential', 'λ', '1'),
      a: parameterOf('uniform', 'a', '0'),
      b: parameterOf('uniform', 'b', '1'),
      tail,
      alpha,
    },
    (v, data) => {
      const estimate = v.dist === 'normal-est'
      return ksOneSampleTest(listValues(data, v.x), {
        ...v,
        dist: estimate ? 'normal' : v.dist,
        estimate,
        params: v,
      })
    },
  ),
  procedure('ks2', 'Kolmogorov–Smirnov (2 muestras)', { ...twoLists, alpha }, (v, data) =>
    ksTwoSampleTest(listValues(data, v.x), listValues(data, v.y), v),
  ),
  procedure('shapiro', 'Shapiro–Wilk + gráfico Q-Q', { ...oneList, alpha }, (v, data) => {
    const x = listValues(data, v.x)
    return { ...shapiroWilkTest(x, v), qq: normalQq(x) }
  }),
  procedure('qq', 'Solo gráfico Q-Q normal', oneList, (v, data) => ({
    kind: 'qq',
    name: 'Gráfico cuantil-cuantil normal',
    qq: normalQq(listValues(data, v.x)),
  })),
]

/** Of the median of one list, or of the differences of two. */
function medianTest(id: string, label: string, test: typeof signTest | typeof signedRankTest) {
  const fields = {
    x: sampleList('Lista X', 'L3'),
    y: optionalList('Lista Y (pareada)', true),
    m0: when((v) => !v.y, number('M₀ (mediana en H₀)', '165')),
    tail,
    alpha,
  }
  return procedure(id, label, fields, ({ x, y, ...v }, data) =>
    y ? test(filledList(data, x), { ...v, y: filledList(data, y), m0: 0 }) : test(listValues(data, x), v),
  )
}

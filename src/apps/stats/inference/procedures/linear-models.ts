import { oneWayAnova, twoWayAnova } from '../../../../domain/statistics/inference/analysis-of-variance.ts'
import { multipleRegression } from '../../../../domain/statistics/regression/multiple-regression.ts'
import { stepwiseAic } from '../../../../domain/statistics/regression/stepwise.ts'
import { StatsError } from '../../../../domain/statistics/stats-error.ts'
import { filledList } from '../../data/lists.ts'
import {
  alpha,
  choice,
  conf,
  groups,
  groupsOf,
  lists,
  markedLists,
  pairedList,
  said,
  titleOf,
} from './fields.ts'
import { procedure } from './procedure.ts'

export const ANOVAS = [
  procedure('anova1', 'Un factor + Tukey HSD', { groups, alpha }, (v, data) => {
    const { values, names } = groupsOf(v.groups, data)
    return oneWayAnova(values, { names, alpha: v.alpha })
  }),
  procedure(
    'anova2',
    'Dos factores',
    {
      a: said('Factor A', pairedList('Factor A (códigos de nivel)', 'L1')),
      b: said('Factor B', pairedList('Factor B (códigos de nivel)', 'L2')),
      y: pairedList('Respuesta Y', 'L3'),
      alpha,
    },
    (v, data) => twoWayAnova(filledList(data, v.a), filledList(data, v.b), filledList(data, v.y), v),
  ),
]

export const REGRESSIONS = [
  procedure(
    'mreg',
    'Lineal múltiple (VIF, paso a paso AIC)',
    {
      y: pairedList('Respuesta Y', 'L2'),
      xs: said('Predictores', lists('Predictores X₁…Xₖ', 'L1')),
      conf,
      step: choice('Selección de variables', { no: 'no (modelo completo)', si: 'paso a paso por AIC' }),
    },
    (v, data) => {
      const marked = markedLists(v.xs, data, 1)
      const chosen = marked.filter((name) => name !== v.y)
      if (!chosen.length) throw new StatsError('Elige predictores distintos de la respuesta Y.')
      const [y, xs] = [filledList(data, v.y), chosen.map((name) => data.lists[name])]
      const options = {
        conf: v.conf,
        names: chosen.map((name) => titleOf(data, name)),
        yName: titleOf(data, v.y),
      }
      const full = multipleRegression(y, xs, options)
      if (chosen.length < marked.length)
        full.warnings.push(`${v.y} es la respuesta Y: no cuenta entre los predictores.`)
      return v.step === 'si' ? { ...full, stepwise: stepwiseAic(y, xs, options) } : full
    },
  ),
]

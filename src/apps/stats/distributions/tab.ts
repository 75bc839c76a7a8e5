import { distributionList, getDistribution } from '../../../domain/statistics/distributions/tables.ts'
import { formAndFigure } from '../../../kit/frames/answer.ts'
import type { Option } from '../../../kit/frames/controls.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { boundInput, boundSelect, groupedSelect, type OptionGroup, refill } from '../parts/controls.ts'
import { errorNote, formula, note, summaryBlock } from '../parts/report.ts'
import { StatsPlot } from '../plot/stats-plot.ts'
import { PROBABILITY_TYPES } from '../state.ts'
import type { StatsApi, StatsTab } from '../tab.ts'
import { distributionAnswer, needsUpperBound } from './answer.ts'

const ofKind = (kind: string) =>
  distributionList.filter((dist) => dist.kind === kind).map(({ id, name }): Option => [id, name])

const FAMILIES: OptionGroup[] = [
  ['Discretas', ofKind('discrete')],
  ['Continuas', ofKind('continuous')],
  ['Multivariante', [['multinomial', 'Multinomial']]],
]

export function DistributionTab({ state, persist, ctx }: StatsApi): StatsTab {
  const settings = state.dist
  const [form, answer, definition] = [h('.form'), h('div'), h('div')]
  const plot = StatsPlot('Distribución con la región pedida sombreada')

  function compute() {
    persist()
    try {
      const { latex, remark, picture } = distributionAnswer(settings)
      refill(answer, summaryBlock(formula(ctx, latex), remark && note(remark)))
      plot.el.hidden = !picture
      if (picture) plot.show(picture)
    } catch (error) {
      refill(answer, errorNote(error))
    }
  }

  const input = (label: string, key: 'a' | 'b' | 'p' | 'ks' | 'ps', placeholder: string) =>
    boundInput(label, settings, key, compute, { placeholder, text: key.length > 1 })

  function questionControls() {
    const { id, params, kind, latex } = getDistribution(settings.id)
    settings.params[id] ??= {}
    const typed = settings.params[id]
    for (const { key, value } of params) typed[key] ??= String(value)
    const modes = PROBABILITY_TYPES.filter(([mode]) => kind === 'discrete' || mode !== 'eq')
    if (kind === 'continuous' && settings.mode === 'eq') settings.mode = 'le'
    refill(definition, formula(ctx, latex, true))
    return [
      ...params.map(({ key, label, value }) =>
        boundInput(label, typed, key, compute, { placeholder: String(value) }),
      ),
      boundSelect('Calcular', settings, 'mode', modes, render),
      settings.mode === 'quantile' ? input('p', 'p', '0.95') : input('a', 'a', '0'),
      needsUpperBound(settings) && input('b', 'b', '1'),
    ]
  }

  function render() {
    const choose = (id: string) => {
      settings.id = id
      // The bounds of the normal example mean nothing to a count.
      const counts = id !== 'multinomial' && getDistribution(id).kind === 'discrete'
      if (counts && settings.a === '-1.96') Object.assign(settings, { a: '0', b: '2' })
      render()
    }
    refill(definition)
    // The last picture may outlast a typing error, but not its distribution.
    plot.el.hidden = true
    refill(
      form,
      groupedSelect('Distribución', FAMILIES, settings.id, choose),
      settings.id === 'multinomial'
        ? [
            input('conteos k₁, k₂, …', 'ks', '2, 1, 1'),
            input('probabilidades p₁, p₂, …', 'ps', '0.5, 0.25, 0.25'),
          ]
        : questionControls(),
    )
    compute()
  }

  return { el: formAndFigure({ form, answer, figure: plot.el, details: definition }), render }
}

import { validateDistParams } from '../../../domain/statistics/distributions/distribution.ts'
import { distributionList, getDistribution } from '../../../domain/statistics/distributions/tables.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { formAndFigure } from '../../../kit/frames/answer.ts'
import type { Option } from '../../../kit/frames/controls.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { showValue } from '../../../shell/ui/text-field.ts'
import { boundInput, boundSelect, groupedSelect, type OptionGroup, refill } from '../parts/controls.ts'
import { errorNote, formula, note, summaryBlock } from '../parts/report.ts'
import { StatsPlot } from '../plot/stats-plot.ts'
import { PROBABILITY_TYPES, type StatsState } from '../state.ts'
import type { StatsApi, StatsTab } from '../tab.ts'
import { distributionAnswer, needsUpperBound } from './answer.ts'

const ofKind = (kind: string) =>
  distributionList.filter((dist) => dist.kind === kind).map(({ id, name }): Option => [id, name])

const FAMILIES: OptionGroup[] = [
  ['Discretas', ofKind('discrete')],
  ['Continuas', ofKind('continuous')],
  ['Multivariante', [['multinomial', 'Multinomial']]],
]

type Bound = 'a' | 'b'

/** The bounds that a question begins with: of a normal distribution its middle 95 %, of a count a few. */
function firstBounds({ id, params }: StatsState['dist']): Record<Bound, string> | undefined {
  if (id !== 'normal') {
    const counts = id !== 'multinomial' && getDistribution(id).kind === 'discrete'
    return counts ? { a: '0', b: '2' } : { a: '-1.96', b: '1.96' }
  }
  try {
    const { mu, sigma } = validateDistParams(getDistribution(id), params[id] ?? { mu: 0, sigma: 1 })
    const at = (z: number) => writeNumber(mu! + z * sigma!, 12).typed
    return { a: at(-1.96), b: at(1.96) }
  } catch {
    return
  }
}

export function DistributionTab({ state, persist, ctx }: StatsApi): StatsTab {
  const settings = state.dist
  const [form, answer, definition] = [h('.form'), h('div'), h('div')]
  const plot = StatsPlot('Distribución con la región pedida sombreada')

  const bounds: Partial<Record<Bound, HTMLElement>> = {}
  const typed = new Set<string>()
  let first = firstBounds(settings)

  /** Bounds that nobody typed belong to the distribution: they change with it. */
  function followBounds() {
    const next = firstBounds(settings)
    if (!next) return
    for (const key of ['a', 'b'] as const) {
      if (typed.has(key) || settings[key] !== first?.[key]) continue
      settings[key] = next[key]
      const field = bounds[key]?.querySelector('input')
      if (field) showValue(field, next[key])
    }
    first = next
  }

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
    boundInput(
      label,
      settings,
      key,
      () => {
        typed.add(key)
        compute()
      },
      { placeholder, text: key.length > 1 },
    )

  function questionControls() {
    const { id, params, kind, latex } = getDistribution(settings.id)
    settings.params[id] ??= {}
    const values = settings.params[id]
    for (const { key, value } of params) values[key] ??= String(value)
    bounds.a = input('a', 'a', '0')
    bounds.b = input('b', 'b', '1')
    const modes = PROBABILITY_TYPES.filter(([mode]) => kind === 'discrete' || mode !== 'eq')
    if (kind === 'continuous' && settings.mode === 'eq') settings.mode = 'le'
    refill(definition, formula(ctx, latex, true))
    const change = () => {
      followBounds()
      compute()
    }
    return [
      ...params.map(({ key, label, value }) =>
        boundInput(label, values, key, change, { placeholder: String(value) }),
      ),
      boundSelect('Calcular', settings, 'mode', modes, render),
      settings.mode === 'quantile' ? input('p', 'p', '0.95') : bounds.a,
      needsUpperBound(settings) && bounds.b,
    ]
  }

  function render() {
    first = firstBounds(settings) ?? first
    const choose = (id: string) => {
      settings.id = id
      followBounds()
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

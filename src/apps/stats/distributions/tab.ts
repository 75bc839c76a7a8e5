/*
 * Builds the distributions tab: a form, its answer, the formula of the distribution and a plot.
 * Fields write into the shared settings and call compute, which saves them and refreshes the
 * answer and plot. Choosing a distribution or a mode calls render instead, because other fields
 * are then needed, and render ends in compute. Defaults are shown through copies and reach the
 * settings only through an edit.
 */
import { distributionList, getDistribution } from '../../../domain/statistics/distributions/tables.ts'
import { readSums } from '../../../domain/statistics/readers.ts'
import { formAndFigure } from '../../../kit/frames/answer.ts'
import type { Option } from '../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { boundInput, boundSelect, groupedSelect, type OptionGroup, refill } from '../parts/controls.ts'
import { errorNote, formula, isRefusedAnswer, note, summaryBlock } from '../parts/report.ts'
import { StatsPlot } from '../plot/stats-plot.ts'
import type { StatsApi, StatsTab } from '../tab.ts'
import { distributionAnswer, needsUpperBound } from './answer.ts'
import { modesFor, questionOf } from './question.ts'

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
      const { latex, remark, picture, notes = [] } = distributionAnswer(settings)
      refill(answer, summaryBlock(formula(ctx, latex), remark && note(remark), notes.map(note)))
      // An answer without a picture, such as the multinomial one, hides the plot. A refusal never
      // gets here, so the last picture stays.
      plot.el.hidden = !picture
      if (picture) plot.show(picture)
    } catch (error) {
      refill(answer, errorNote(error))
      // The refusal may only mean that the expression library has not loaded: 15/√9 cannot be read
      // until then. Passing compute lets the same text be tried again.
      void readSums(compute)
    }
  }

  /** The answer shows what is asked, but a refusal doesn't. */
  const asking = (field: HTMLElement, empty?: string) =>
    saidAs(field, { value: () => (isRefusedAnswer(answer) ? typedOr(field, empty) : '') })

  const input = (label: string, key: 'ks' | 'ps') =>
    asking(boundInput(label, settings, key, compute, { text: true }))

  function questionControls() {
    const distribution = getDistribution(settings.id)
    // Where fields stand close, only the first word of a label is seen: it must not be that of a bound.
    form.classList.toggle('sta-close', !distribution.params.some(({ key }) => key === 'a'))
    refill(definition, formula(ctx, distribution.latex, true))
    const values = { ...settings.params[settings.id] }
    // Only a missing value gets its default. A field that was emptied holds '', which ??= keeps,
    // so it stays empty on the next render.
    for (const { key, value } of distribution.params) values[key] ??= String(value)
    const change = () => {
      // The first edit stores the whole copy, including the defaults of the parameters that were
      // not touched.
      settings.params[settings.id] = values
      compute()
    }
    // A copy, in which a mode the distribution lacks has become le. The stored mode survives
    // unless another is chosen here, so eq returns with the next discrete distribution.
    const asked = questionOf(settings)
    const choose = () => {
      settings.mode = asked.mode
      render()
    }
    function askedField(key: 'a' | 'b' | 'p') {
      const write = () => {
        // Only the edited key is stored. The other bound stays unset and keeps following the first
        // bounds of whichever distribution is chosen.
        settings[key] = asked[key]
        compute()
      }
      return asking(boundInput(key, asked, key, write, { placeholder: '0' }), '0')
    }
    return [
      ...distribution.params.map(({ key, label, value }) => {
        const field = boundInput(label, values, key, change, { placeholder: String(value) })
        return saidAs(field, { value: () => typedOr(field, String(value)) })
      }),
      unsaid(boundSelect('Calcular', asked, 'mode', modesFor(settings.id), choose)),
      askedField(asked.mode === 'quantile' ? 'p' : 'a'),
      needsUpperBound(asked) && askedField('b'),
    ]
  }

  function render() {
    const choose = (id: string) => {
      settings.id = id
      render()
    }
    // Clearing must come before the form is refilled: questionControls sets both the definition
    // and the class again, while the multinomial leaves them cleared.
    refill(definition)
    form.classList.remove('sta-close')
    // The last picture may outlast a typing error, but not its distribution.
    plot.el.hidden = true
    refill(
      form,
      groupedSelect('Distribución', FAMILIES, settings.id, choose),
      settings.id === 'multinomial'
        ? [input('conteos k₁, k₂, …', 'ks'), input('probabilidades p₁, p₂, …', 'ps')]
        : questionControls(),
    )
    compute()
  }

  const el = formAndFigure({ form, answer, figure: plot.el, details: definition })
  el.classList.add('sta-dist')
  return { el, render }
}

/** What an answer says of a field: its text as it stands, or what it counts as while it is empty. */
const typedOr = (field: HTMLElement, empty = '') =>
  field.querySelector('input')!.value.trim() ? undefined : empty

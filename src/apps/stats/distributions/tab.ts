import { areCompatible, standardValue } from '../../../domain/statistics/distributions/distribution.ts'
import { distributionList } from '../../../domain/statistics/distributions/tables.ts'
import { readSums } from '../../../domain/statistics/readers.ts'
import { formAndFigure } from '../../../kit/frames/answer.ts'
import { belongsTo, controlOf, whileItFits } from '../../../kit/frames/belonging.ts'
import type { Option } from '../../../kit/frames/controls.ts'
import { needed } from '../../../kit/frames/needed.ts'
import { optional } from '../../../kit/frames/optional.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { showValue } from '../../../shell/ui/text-field.ts'
import { isDoubtful, isOfThisProblem, noteAsking } from '../../../shell/writing/problem.ts'
import { boundInput, boundSelect, groupedSelect, type OptionGroup, refill } from '../parts/controls.ts'
import { errorNote, formula, note, summaryBlock } from '../parts/report.ts'
import { StatsPlot } from '../plot/stats-plot.ts'
import type { StatsApi, StatsTab } from '../tab.ts'
import { distributionAnswer, needsUpperBound } from './answer.ts'
import { BOUNDS, type Bound, createQuestion } from './question.ts'

const ofKind = (kind: string) =>
  distributionList.filter((dist) => dist.kind === kind).map(({ id, name }): Option => [id, name])

const FAMILIES: OptionGroup[] = [
  ['Discretas', ofKind('discrete')],
  ['Continuas', ofKind('continuous')],
  ['Multivariante', [['multinomial', 'Multinomial']]],
]

export function DistributionTab({ state, persist, ctx }: StatsApi): StatsTab {
  const settings = state.dist
  const question = createQuestion(settings)
  const [form, answer, definition] = [h('.form'), h('div'), h('div')]
  // The answer is there already, but whoever asks for it is done with this question.
  form.addEventListener('keydown', ({ key }) => key === 'Enter' && noteAsking(form))
  const plot = StatsPlot('Distribución con la región pedida sombreada')
  let bounds: Partial<Record<Bound, HTMLElement>> = {}

  function compute() {
    persist()
    try {
      const { latex, remark, picture, notes = [] } = distributionAnswer(settings)
      refill(answer, summaryBlock(formula(ctx, latex), remark && note(remark), notes.map(note)))
      plot.el.hidden = !picture
      if (picture) plot.show(picture)
    } catch (error) {
      refill(answer, errorNote(error))
      void readSums(compute)
    }
  }

  const input = (label: string, key: 'p' | 'ks' | 'ps', placeholder: string) =>
    boundInput(label, settings, key, compute, { placeholder, text: key !== 'p' })

  function boundField(key: Bound, placeholder: string) {
    const write = () => {
      question.typed.add(key)
      compute()
    }
    return boundInput(key, settings, key, write, { placeholder })
  }

  function questionControls() {
    const { distribution, values, modes } = question.prepare()
    // Where fields stand close, only the first word of a label is seen: it must not be that of a bound.
    form.classList.toggle('sta-close', !distribution.params.some(({ key }) => key === 'a'))
    bounds = { a: boundField('a', '0'), b: boundField('b', '1') }
    refill(definition, formula(ctx, distribution.latex, true))
    const change = () => {
      question.follow(values)
      for (const key of BOUNDS) showValue(bounds[key]!.querySelector('input')!, settings[key])
      compute()
    }
    const parameters = distribution.params.map(({ key, label, value }) => {
      const field = boundInput(label, values, key, change, { placeholder: String(value) })
      return field as HTMLLabelElement
    })
    const texts = () =>
      Object.fromEntries(distribution.params.map(({ key }, at) => [key, controlOf(parameters[at]!).value]))
    distribution.params.forEach((param, at) => {
      const standard = standardValue(param)
      if (!standard) return
      const field = optional(parameters[at]!, standard)
      const fits = (own: string) => areCompatible(distribution, { ...texts(), [param.key]: own })
      belongsTo(whileItFits(field, fits), ...parameters.filter((other) => other !== field))
    })
    needed(...parameters)
    // Which of them are said beside the answer is known once one is written.
    for (const field of parameters) field.addEventListener('change', compute)
    return [
      ...parameters,
      boundSelect('Calcular', settings, 'mode', modes, render),
      settings.mode === 'quantile' ? input('p', 'p', '0.95') : bounds.a,
      needsUpperBound(settings) && bounds.b,
    ]
  }

  function render() {
    const choose = (id: string) => {
      const isKept = (key: Bound) => {
        const field = bounds[key]?.querySelector('input')
        return Boolean(field && isOfThisProblem(field) && !isDoubtful(field))
      }
      question.choose(id, BOUNDS.filter(isKept))
      render()
    }
    refill(definition)
    form.classList.remove('sta-close')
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

  const el = formAndFigure({ form, answer, figure: plot.el, details: definition })
  el.classList.add('sta-dist')
  return { el, render }
}

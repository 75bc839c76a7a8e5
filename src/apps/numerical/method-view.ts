import { followQuestion } from '../../kit/frames/answer.ts'
/** The shape of all five tabs: a form, what the chosen method makes of it, and a chart. */
import { type Children, type TextKey, textButton } from '../../kit/frames/controls.ts'
import {
  formAndFigure,
  type NxApi,
  type NxField,
  type NxView,
  nxBox,
  nxForm,
  nxReadTogether,
} from '../../kit/frames/numeric/numeric-frame.ts'
import type { Schema } from '../../kit/frames/schema.ts'
import { createLatest } from '../../kit/latest.ts'
import { choicesMenu, optionsMenu } from '../../kit/menu.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { type Chart, createChartView } from './chart.ts'
import { createReader, type Reader } from './reader.ts'

export interface MethodTab<Record> {
  schema: Schema<Record>
  /** What the menu calls the tab. */
  name: string
  button: string
  chartLabel: string
  /** The list with the key `method` is offered in the menu too. */
  fields: NxField<TextKey<Record>>[]
  /** Those that take a vector or a matrix. */
  lists?(record: Record): readonly string[]
  /** Changes what somebody has written, before it is saved, shown and computed. */
  settle?(record: Record): void
  /** The fields that count with the present choices; the others are hidden. */
  visible(record: Record): readonly string[]
  compute(record: Record, read: Reader<TextKey<Record>>, signal: AbortSignal): Promise<Outcome>
  examples: [label: string, fields: Partial<Record>][]
}

export interface Outcome {
  answer: Children[]
  details?: Children[]
  /** A chart, or what stands in its place. */
  figure: Chart | HTMLElement
  /** The errors of an iteration, where the reader may choose between them and the chart. */
  convergence?: () => Chart
}

export type MethodView = NxView & { reset(): void }

export function createMethodView<Record extends { method: string; show?: 'fn' | 'conv' }>(
  api: Pick<NxApi<unknown>, 'ctx' | 'persist' | 'expectAnswer'>,
  tab: MethodTab<Record>,
  record: Record,
): MethodView {
  const form = nxForm(tab.fields, record, (key) => {
    tab.settle?.(record)
    form.sync()
    api.persist()
    question.compare()
    if (!(form.inputs[key] instanceof HTMLSelectElement)) return
    refresh()
    run()
  })
  const [answer, details] = [h('.num-out'), h('.num-out.num-tables')]
  const chart = createChartView(tab.chartLabel, record, api.persist)
  const latest = createLatest()
  let isAnswered = false
  const question = followQuestion(
    () => tab.visible(record).map((key) => record[key as keyof Record]),
    () => [form.el],
  )

  function refresh() {
    form.sync()
    const visible = tab.visible(record)
    for (const { key } of tab.fields) form.inputs[key].closest('label')!.hidden = !visible.includes(key)
  }
  function show(outcome: Partial<Outcome>, asked: string) {
    isAnswered = true
    question.answer(asked)
    answer.ariaBusy = 'false'
    answer.replaceChildren(...h('div', {}, ...(outcome.answer ?? [])).childNodes)
    details.replaceChildren(...h('div', {}, ...(outcome.details ?? [])).childNodes)
    chart.show(outcome.figure, outcome.convergence)
  }
  function run() {
    isAnswered = false
    answer.ariaBusy = 'true'
    const asked = question.asked()
    const given = [tab.schema.defaults(), ...tab.examples.map(([, fields]) => fields)]
    const { written, remarks } = nxReadTogether(
      tab.fields.filter(({ key }) => tab.visible(record).includes(key)),
      record,
      given,
      tab.lists?.(record),
    )
    return latest.run(
      async (signal) => tab.compute(record, await createReader(api.ctx, form, written, empty), signal),
      ({ answer, ...outcome }) => show({ answer: [...remarks, ...answer], ...outcome }, asked),
      ({ message }) => show({ answer: [...remarks, nxBox('error', message)] }, asked),
    )
  }
  function assign(fields: Partial<Record>) {
    Object.assign(record, fields)
    api.persist()
    refresh()
    question.compare()
  }
  function load(fields: Partial<Record>) {
    assign(fields)
    api.expectAnswer()
    run()
  }
  const empty = Object.fromEntries(tab.fields.map(({ key, empty }) => [key, empty])) as {
    [Key in TextKey<Record>]?: string
  }
  const methods = tab.fields.flatMap((field) =>
    field.key === 'method' && field.type === 'select' ? field.options : [],
  )

  return {
    // The tables are wide: they go under both columns.
    el: h(
      'div',
      {},
      formAndFigure({
        form: [form.el, h('p.row', {}, textButton(tab.button, run, { primary: true }))],
        answer,
        figure: chart.parts,
        isResult: true,
      }),
      details,
    ),
    run,
    render() {
      refresh()
      if (!isAnswered) run()
    },
    onHide: latest.cancel,
    reset: () => assign(tab.schema.defaults()),
    menu: () => [
      optionsMenu(`${tab.name}: método`, methods, (method) => load({ method } as Partial<Record>)),
      choicesMenu(`${tab.name}: ejemplos`, tab.examples, (fields) =>
        load({ ...tab.schema.defaults(), ...fields }),
      ),
    ],
  }
}

export const idsOf = <Id extends string>(table: { [id in Id]: unknown }) => Object.keys(table) as Id[]

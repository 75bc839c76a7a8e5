/** The shape of every tab and section: fields bound to a saved record, and what its last computation made of them. */
import { type Children, type TextKey, textButton } from '../../../kit/frames/controls.ts'
import {
  formAndFigure,
  type NxApi,
  type NxField,
  type NxView,
  nxBox,
  nxForm,
} from '../../../kit/frames/numeric/numeric-frame.ts'
import type { Schema } from '../../../kit/frames/schema.ts'
import { createLatest } from '../../../kit/latest.ts'
import { choicesMenu, type MenuItem } from '../../../kit/menu.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { createReader, type Reader } from './reader.ts'
import { type Step, stepsList } from './results.ts'

export type Api = Pick<NxApi<unknown>, 'ctx' | 'persist' | 'expectAnswer'>

export type FinanceView = NxView & { run(): void; reset(): void }

export type Field<State> = NxField<TextKey<State>> & {
  /** It is hidden otherwise. */
  when?(record: State): boolean
  /** Whether changing it computes. Unless this says otherwise, a list does and a text does not. */
  computes?: boolean
}

export interface Outcome<State, Figure = never> {
  answer: Children[]
  steps: Step[]
  /** What follows the steps. */
  remarks?: Children[]
  table?: HTMLElement
  figure?: Figure
  /** Values that were found, for their fields. */
  solved?: Partial<State>
}

export type Computation<State, Figure = never> = (
  record: State,
  read: Reader<TextKey<State>>,
  signal: AbortSignal,
) => Promise<Outcome<State, Figure>>

export interface WorksheetOptions<State, Figure> {
  schema: Schema<State>
  compute: Computation<State, Figure>
  /** Shows an outcome's figure; none after a failure. */
  draw?(figure?: Figure): void
  /** Brings the controls that no `form` made up to date with the record. */
  sync?(): void
  /** What Enter changes in the record before it computes. */
  onEnter?(): Partial<State>
}

export function createWorksheet<State extends object, Figure = never>(
  api: Api,
  record: State,
  options: WorksheetOptions<State, Figure>,
) {
  type Key = TextKey<State>
  const inputs = {} as Record<Key, HTMLElement>
  const refreshers: (() => void)[] = []
  const [answer, steps, table] = [h('.fi-out'), h('.fi-out'), h('.fi-out')]
  const latest = createLatest()
  let isAnswered = false

  function form(fields: Field<State>[], { computes }: { computes?: boolean } = {}) {
    const made = nxForm(fields, record, (key) => {
      const field = fields.find((field) => field.key === key)!
      api.persist()
      showFields()
      if (field.computes ?? computes ?? field.type === 'select') enter()
    })
    function showFields() {
      for (const { key, when } of fields) made.inputs[key].closest('label')!.hidden = when?.(record) === false
    }
    made.el.addEventListener('input', api.persist)
    Object.assign(inputs, made.inputs)
    refreshers.push(made.sync, showFields)
    return made.el
  }

  function refresh() {
    for (const refresher of refreshers) refresher()
    options.sync?.()
  }

  function assign(values: Partial<State>) {
    Object.assign(record, values)
    api.persist()
    refresh()
  }

  function show(outcome: Partial<Outcome<State, Figure>>) {
    const fill = (el: HTMLElement, ...children: Children[]) =>
      el.replaceChildren(...h('div', {}, ...children).childNodes)
    isAnswered = true
    answer.ariaBusy = 'false'
    if (outcome.solved) assign(outcome.solved)
    fill(answer, ...(outcome.answer ?? []))
    fill(steps, outcome.steps && stepsList(api.ctx, outcome.steps), ...(outcome.remarks ?? []))
    fill(table, outcome.table)
    options.draw?.(outcome.figure)
  }

  function compute() {
    isAnswered = false
    answer.ariaBusy = 'true'
    const read = createReader(api.ctx, record as Record<Key, string>, inputs)
    const doubts = () => [...read.doubts].slice(0, MOST_DOUBTS).map((doubt) => nxBox('warn', doubt))
    latest.run(
      (signal) => options.compute(record, read, signal),
      (outcome) => show({ ...outcome, answer: [...outcome.answer, doubts()] }),
      ({ message }) => show({ answer: [nxBox('error', message), doubts()] }),
    )
  }

  function enter() {
    if (options.onEnter) assign(options.onEnter())
    compute()
  }

  /** Sets some values and computes with them. */
  function solve(values: Partial<State>) {
    assign(structuredClone(values))
    api.expectAnswer()
    compute()
  }

  return {
    inputs,
    form,
    assign,
    solve,
    compute,
    /** Sets some values and shows nothing. */
    clear(values: Partial<State>) {
      latest.cancel()
      show({ solved: values })
    },
    submenu: (label: string, entries: (readonly [label: string, values: Partial<State>])[]): MenuItem =>
      choicesMenu(label, entries, solve),
    /** Steps and tables are wide, and go under both columns. Without a figure, the steps stand in its place. */
    view: ({
      form,
      figure,
      menu = [],
    }: {
      form: Children
      figure?: Children
      menu?: MenuItem[]
    }): FinanceView => ({
      el: h(
        'div',
        {},
        formAndFigure({ form, answer, figure: figure ?? steps }),
        h('.fi-out.fi-below', {}, figure && steps, table),
      ),
      run: enter,
      render() {
        refresh()
        if (!isAnswered) enter()
      },
      onHide: latest.cancel,
      reset() {
        isAnswered = false
        assign(options.schema.defaults())
      },
      menu: () => menu,
    }),
  }
}

const MOST_DOUBTS = 3

/** The row with a tab's main button. */
export const computeRow = (onclick: () => void, label = 'Calcular (enter)', ...others: HTMLElement[]) =>
  h('p.row', {}, textButton(label, onclick, { primary: true }), others)

export const valuesOf = <Value extends string>(table: Record<Value, unknown>) => Object.keys(table) as Value[]

import { followQuestion } from '../../../kit/frames/answer.ts'
/** The shape of every tab and section: fields bound to a saved record, and what its last computation made of them. */
import {
  type Children,
  type Control,
  heading,
  type TextKey,
  textButton,
} from '../../../kit/frames/controls.ts'
import { saidAs } from '../../../kit/frames/given.ts'
import {
  formAndFigure,
  type NxApi,
  type NxField,
  type NxView,
  nxBox,
  nxForm,
  nxSummary,
  nxTable,
} from '../../../kit/frames/numeric/numeric-frame.ts'
import type { Schema } from '../../../kit/frames/schema.ts'
import { createLatest } from '../../../kit/latest.ts'
import { choicesMenu, type MenuItem } from '../../../kit/menu.ts'
import { createStepList } from '../../../kit/steps.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { same } from '../../../shell/records/roles.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { createReader, type Reader } from './reader.ts'
import { NEW_LINE, type Piece, remark, type Step, tex } from './results.ts'

export type Api = Pick<NxApi<unknown>, 'ctx' | 'persist' | 'expectAnswer'>

export type FinanceView = NxView & { run(): void; runAgain(): void; reset(): void }

export type Field<State> = NxField<TextKey<State>> & {
  /** It is hidden otherwise. */
  when?(record: State): boolean
  /** Whether changing it computes. Unless this says otherwise, a list does and a text does not. */
  computes?: boolean
}

export interface Outcome<State, Figure = never> {
  answer: Piece[]
  steps: Step[]
  /** What follows the steps. */
  remarks?: Piece[]
  table?: [headers: string[], rows: (string | number)[][]]
  figure?: Figure
  /** Values that were found, for their fields. */
  solved?: Partial<State>
}

export type Computation<State, Figure = never> = (
  record: State,
  read: Reader<TextKey<State>>,
  signal: AbortSignal,
) => Promise<Outcome<State, Figure>>

export type Examples<State> = (readonly [label: string, values: Partial<State>])[]

export interface WorksheetOptions<State, Figure> {
  schema: Schema<State>
  compute: Computation<State, Figure>
  /** Shows an outcome's figure; none after a failure. */
  draw?(figure?: Figure): void
  /** Brings the controls that no `form` made up to date with the record. */
  sync?(): void
  /** What Enter changes in the record before it computes. */
  onEnter?(): Partial<State>
  /** The field that is computed: what stood there is no datum, also where there is no solution. */
  sought?(record: State): TextKey<State> | undefined
}

export function createWorksheet<State extends object, Figure = never>(
  api: Api,
  record: State,
  options: WorksheetOptions<State, Figure>,
) {
  type Key = TextKey<State>
  const inputs = {} as Record<Key, Control>
  const refreshers: (() => void)[] = []
  const [answer, steps, table] = [h('.fi-out'), h('.fi-out'), h('.fi-out')]
  const latest = createLatest()
  const forms: HTMLElement[] = []
  let isAnswered = false
  /** Somebody has asked, not only looked at what was saved. */
  let isAsked = false
  const question = followQuestion(
    () => record,
    () => forms,
  )

  /** `computes` tells whether a change of any field does. */
  function form(fields: Field<State>[], { computes }: { computes?: boolean } = {}) {
    const made = nxForm(fields, record, (key) => {
      const field = fields.find((field) => field.key === key)!
      api.persist()
      showFields()
      question.compare()
      if (field.computes ?? computes ?? field.type === 'select') enter()
    })
    function showFields() {
      for (const { key, when } of fields) made.inputs[key].closest('label')!.hidden = when?.(record) === false
    }
    for (const { key, said } of fields) {
      const input = made.inputs[key]
      input.addEventListener('input', () => input.removeAttribute('data-found'), true)
      if (input instanceof HTMLSelectElement && said !== false)
        saidAs(input, { value: () => chosenIn(input) })
    }
    made.el.addEventListener('input', api.persist)
    Object.assign(inputs, made.inputs)
    refreshers.push(made.sync, showFields)
    forms.push(made.el)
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
    question.compare()
  }

  /** Tells what was found from what is given, which may have been found for another question. */
  function markFound(solved: Partial<State> = {}) {
    for (const key of Object.keys(inputs) as Key[]) inputs[key].toggleAttribute('data-found', key in solved)
  }

  /** Writes what was found into its fields. Neither a look nor a step back brings a value that was not there: false. */
  function enterFound(solved: Partial<State>) {
    let isEntered = true
    api.ctx.bus.emit('app:found', {
      write(isBack) {
        isEntered = (isAsked && !isBack) || same({ ...record, ...solved }, record)
        if (isEntered) assign(solved)
      },
    })
    return isEntered
  }

  function show(outcome: Partial<Outcome<State, Figure>>, asked = question.asked()) {
    const fill = (el: HTMLElement, ...children: Children[]) =>
      el.replaceChildren(...h('div', {}, ...children).childNodes)
    isAnswered = true
    answer.ariaBusy = 'false'
    const isCurrent = asked === question.asked()
    if (outcome.solved && !enterFound(outcome.solved)) {
      // Nobody has asked this. An earlier answer still stands back, but no fault that was mended.
      if (!answer.querySelector('.summary')) show({}, '')
      return
    }
    question.answer(isCurrent ? question.asked() : asked)
    fill(answer, drawPieces(api.ctx, outcome.answer))
    fill(steps, outcome.steps && stepsList(api.ctx, outcome.steps), drawPieces(api.ctx, outcome.remarks))
    fill(table, outcome.table && nxTable(...outcome.table, { maxRows: 60, highlightLast: false }))
    options.draw?.(outcome.figure)
  }

  function compute() {
    isAnswered = false
    answer.ariaBusy = 'true'
    const read = createReader(api.ctx, record as Record<Key, string>, inputs)
    const sought = options.sought?.(record)
    if (sought) markFound({ [sought]: '' } as Partial<State>)
    const asked = question.asked()
    function finish({ answer = [], solved, ...outcome }: Partial<Outcome<State, Figure>>) {
      // Whoever writes on keeps what is written.
      const isCurrent = asked === question.asked()
      const entered = { ...(isCurrent && read.writtenOut), ...solved } as Partial<State>
      if (solved) markFound(solved)
      const doubts = read.doubts().map((doubt) => remark('warn', doubt))
      show(
        { ...outcome, answer: [...answer, ...doubts], solved: same(entered, {}) ? undefined : entered },
        asked,
      )
    }
    latest.run(
      (signal) => options.compute(record, read, signal),
      finish,
      ({ message }) => finish({ answer: [remark('error', message)] }),
    )
  }

  function enter() {
    if (options.onEnter) assign(options.onEnter())
    isAsked = true
    compute()
  }

  /** Sets some values and computes with them. */
  function solve(values: Partial<State>) {
    markFound()
    assign(structuredClone(values))
    api.expectAnswer()
    isAsked = true
    compute()
  }

  return {
    inputs,
    form,
    assign,
    solve,
    compute: enter,
    /** Sets some values and shows nothing. */
    clear(values: Partial<State>) {
      latest.cancel()
      assign(values)
      show({})
    },
    /** Each example sets the whole record: nothing that an earlier one left is asked with it. */
    examples: (label: string, entries: Examples<State>): MenuItem =>
      choicesMenu(label, entries, (values) => solve({ ...options.schema.defaults(), ...values })),
    submenu: (label: string, entries: Examples<State>): MenuItem => choicesMenu(label, entries, solve),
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
        formAndFigure({ form, answer, figure: figure ?? steps, isResult: true }),
        h('.fi-out.fi-below', {}, figure && steps, table),
      ),
      run: enter,
      runAgain: compute,
      render() {
        refresh()
        if (isAnswered) return
        // An example that nobody has touched asks by itself.
        isAsked ||= same(record, options.schema.defaults())
        compute()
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

/** What an answer says of a rate: «12 % por periodo». */
export const saidRate = (rate: Control, kind: () => string) =>
  saidAs(rate, { value: () => rate.value.trim() && `${rate.value.replace(/\s*%?\s*$/, '')} % ${kind()}` })

/** Of «Francés (cuota fija)» the name. */
const chosenIn = (list: HTMLSelectElement) => list.selectedOptions[0]?.text.replace(/ \(.*/, '')

export const drawPieces = (ctx: AppContext, pieces: Piece[] = []): HTMLElement[] =>
  pieces.flatMap((piece) => {
    if (!piece) return []
    if ('kind' in piece) {
      const { kind, text, choices = [] } = piece
      const buttons = choices.flatMap(([label, run]) => [' ', textButton(label, run, { class: 'in-text' })])
      return nxBox(kind, buttons.length ? h('span', {}, text, buttons) : text)
    }
    if ('steps' in piece) return [heading(piece.heading), stepsList(ctx, piece.steps)]
    return nxSummary(piece.title, piece.value, piece.figures)
  })

function stepsList(ctx: AppContext, steps: Step[]): HTMLElement {
  const records = steps
    .filter((step) => !!step)
    .map((step) => {
      const [title, ...formulas] = typeof step === 'string' ? [step] : (step as string[])
      return {
        title: title!,
        latex: formulas.length ? tex`\begin{aligned}${formulas.join(NEW_LINE)}\end{aligned}` : '',
      }
    })
  return createStepList(records, ctx)
}

/** The row with a tab's main button. */
export const computeRow = (onclick: () => void, label = 'Calcular (enter)', ...others: HTMLElement[]) =>
  h('p.row', {}, textButton(label, onclick, { primary: true }), others)

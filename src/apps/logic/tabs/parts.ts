/** What the five tabs are built from. */
import { type Formula, formulaToLatex, parseFormula } from '../../../domain/logic/formula.ts'
import { bitOf } from '../../../domain/logic/truth.ts'
import { clearFaults } from '../../../kit/frames/answer.ts'
import {
  type Child,
  type Children,
  type Option,
  optionElements,
  type TextKey,
} from '../../../kit/frames/controls.ts'
import { type KitTab, kitField, markFault, showKitError, symbolBar } from '../../../kit/frames/kit-frame.ts'
import type { TextField } from '../../../kit/keys.ts'
import { createWindowedRows } from '../../../kit/windowed-rows.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { LogicState } from '../state.ts'

export interface LogicTabContext {
  ctx: AppContext
  state: LogicState
  persist(): void
  symbolTarget(): TextField | null
}

export interface LogicTab extends KitTab {
  /** These fields of the state have been set: shows them, and their result. */
  load(fields: Partial<LogicState>): void
}

const CONNECTIVE_KEYS = [...'¬∧∨⊻→↔↑↓()⊤⊥']

/** Makes a tab's controls, bound to the state. */
export function createForm({ state, persist, symbolTarget }: LogicTabContext) {
  const inputs = new Map<TextKey<LogicState>, TextField | HTMLSelectElement>()
  type FieldOptions = Pick<Parameters<typeof kitField>[0], 'sym' | 'rows' | 'onEnter'>

  /** Hands a field's text to a reader, and marks the field when that fails. */
  function read<Value>(key: TextKey<LogicState>, reader: (text: string) => Value): Value {
    try {
      return reader(state[key])
    } catch (error) {
      markFault(inputs.get(key)!)
      throw error
    }
  }
  return {
    read,
    formula: (key: TextKey<LogicState>) => read(key, parseFormula),
    field(key: TextKey<LogicState>, label: string, placeholder: string, options: FieldOptions = {}) {
      const { wrap, input } = kitField({ label, key, state, persist, placeholder, sym: 'logic', ...options })
      inputs.set(key, input)
      return wrap
    },
    choice<Key extends TextKey<LogicState>>(
      key: Key,
      label: string,
      options: Option<LogicState[Key]>[],
      onChange: () => void,
    ) {
      const select = h('select.lgk-sel', { 'aria-label': label }, ...optionElements(options, state[key]))
      select.addEventListener('change', () => {
        state[key] = select.value as LogicState[Key]
        persist()
        onChange()
      })
      inputs.set(key, select)
      return select
    },
    symbols: (extra: string[] = [], keys = CONNECTIVE_KEYS) => symbolBar([...keys, ...extra], symbolTarget),
    fields: () =>
      [...inputs.values()].filter((input): input is TextField => !(input instanceof HTMLSelectElement)),
    sync() {
      for (const [key, input] of inputs) input.value = state[key]
    },
  }
}

/** A place for results. `show` puts there what `build` gives, or the message that it throws. */
export function createOutput(build: () => Children[]) {
  const el = h('.lgk-stack', { 'aria-live': 'polite' })
  function show() {
    clearFaults(el.closest('.lg-split') ?? el)
    try {
      el.replaceChildren(...h('div', {}, ...build()).childNodes)
    } catch (error) {
      showKitError(el, (error as Error).message)
    }
  }
  return { el, show, showOnce: () => void (el.hasChildNodes() || show()) }
}

export const split = (form: Children[], ...results: HTMLElement[]) =>
  h('.lg-split', {}, h('.lgk-stack', {}, ...form), h('.lgk-stack', {}, results))

export const button = (label: string, onclick: () => void, cls = '', title?: string) =>
  h('button', { type: 'button', class: `btn ${cls}`, title, onclick: () => onclick() }, label)

export const code = (text: string) => h('p.lg-code', {}, text)

export function typeset(ctx: AppContext, formula: Formula): HTMLElement {
  const el = h('p.lg-formula')
  ctx.renderLatex(el, formulaToLatex(formula))
  return el
}

/** How false and true are written. */
export type Signs = 'FV' | '01'

export const assignmentText = (vars: string[], row: number, signs: Signs = 'FV') =>
  vars.map((name, k) => `${name} = ${signs[bitOf(row, k, vars.length)]}`).join(', ') || 'sin variables'

/** A table whose numbers are truth values. Of a long one, only the rows in sight exist. */
export function truthGrid(
  headers: string[],
  count: number,
  row: (at: number) => { cells: (number | Child)[]; cls?: string | false },
  signs: Signs = 'FV',
): HTMLElement {
  const cell = (value: Child) =>
    typeof value === 'number'
      ? h('td', { class: value ? 'is-true' : 'is-false' }, signs[value])
      : h('td', {}, value)
  const build = (at: number) => {
    const { cells, cls } = row(at)
    return h('tr', { class: cls }, cells.map(cell))
  }
  const body = h('tbody')
  const head = h(
    'thead',
    {},
    h(
      'tr',
      {},
      headers.map((text) => h('th', { scope: 'col', title: text }, text)),
    ),
  )
  const el = h('.lgk-table-wrap', {}, h('table.lgk-table.lg-truth', {}, head, body))
  el.classList.toggle('is-tall', count > 32)
  if (count > 32) createWindowedRows(el, body, build).show(count)
  else body.append(...Array.from({ length: count }, (_, at) => build(at)))
  return el
}

/** The first items of a list, and a sign when there are more. */
export const someOf = (items: readonly (string | number)[], most = 256) =>
  items.slice(0, most).join(', ') + (items.length > most ? ', …' : '')

import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { putIn } from '../../../shell/writing/room.ts'
import type { TextField } from '../../keys.ts'
import { errorMessage } from '../answer.ts'
import {
  boundControls,
  type Child,
  type Children,
  dressed,
  fold,
  labelled,
  type TextKey,
  textInput,
} from '../controls.ts'
import { saidAs } from '../given.ts'
import { resultTable } from '../table.ts'
import type { Tone } from './blocks.ts'
import { HOLDS_LOGIC, PASTED, type SymbolKind } from './key-symbols.ts'

/** A labelled text field bound to a field of the state. */
export function kitField<State extends object>({
  label,
  key,
  state,
  persist,
  placeholder = '',
  sym = 'plain',
  rows,
  words = false,
  cls,
  onEnter,
}: {
  label: string
  key: TextKey<State>
  state: State
  persist(): void
  placeholder?: string
  sym?: SymbolKind
  /** Makes it a text area of so many lines. */
  rows?: number
  /** It holds names or a message, for which a phone's own keyboard is better. */
  words?: boolean
  /** A style class of the wrapper. */
  cls?: string
  /** What Enter on a real keyboard does in a single line; the tab's `run` when absent. */
  onEnter?(): unknown
}): { wrap: HTMLLabelElement; input: TextField } {
  const typed = textInput(label, '', {
    class: rows ? 'lgk-in lgk-area' : 'lgk-in',
    'data-sym': sym,
    'data-holds': HOLDS_LOGIC[sym] && 'logic',
    'data-pasted': PASTED[sym],
    // No set begins with a minus.
    'data-answered': sym === 'sets' && '',
    rows,
    placeholder,
    inputmode: words && 'text',
  })
  const input: TextField = boundControls<State, typeof key>(state).bind(key, typed, persist)
  if (onEnter && !rows) {
    input.addEventListener('keydown', (event) => {
      if ((event as KeyboardEvent).key !== 'Enter' || (event as KeyboardEvent).isComposing) return
      event.preventDefault()
      onEnter()
    })
  }
  const wrap = labelled(label, input, 'lgk')
  if (cls) wrap.classList.add(...cls.split(' '))
  return { wrap, input }
}

/**
 * Buttons that type a symbol into the field that `getTarget` names, usually the frame's `target`. "↵" types a line
 * break, which the keypad lacks.
 */
export function symbolBar(symbols: readonly string[], getTarget: () => TextField | null): HTMLElement {
  const type = (symbol: string) => {
    const field = getTarget()
    if (!field) return
    // Whoever went to the bar with the keys goes on where the caret was left.
    if (document.activeElement?.matches('.lgk-sym')) field.focus({ preventScroll: true })
    putIn(field, { text: symbol === '↵' ? '\n' : symbol })
  }
  return h(
    '.symbols.lgk-syms',
    { role: 'toolbar', 'aria-label': 'Símbolos', onmousedown: (event: Event) => event.preventDefault() },
    ...symbols.map((symbol) => {
      const title = `Insertar ${symbol}`
      return h(
        'button.lgk-sym',
        { type: 'button', title, 'aria-label': title, onclick: () => type(symbol) },
        symbol,
      )
    }),
  )
}

export const kitTable = (
  headers: readonly Child[],
  rows: Parameters<typeof resultTable>[2],
  { cls = '', ...options }: { cls?: string } & Parameters<typeof resultTable>[3] = {},
): HTMLElement => resultTable(['table-scroll lgk-table-wrap', `lgk-table ${cls}`], headers, rows, options)

export function kitCard(title: string | null, ...children: Children[]): HTMLElement {
  return h('section.card.lgk-card', {}, title && h('h3.lgk-card-title', {}, title), ...children)
}

export function kitBadge(text: string, kind: Tone = 'info'): HTMLElement {
  return h('span.badge.lgk-badge', { dataset: { kind } }, text)
}

export const kitNote = (text: string): HTMLElement => h('p.note', {}, text)

/** A section that its title opens and closes. */
export const kitFold: typeof fold = (...section) => dressed(fold(...section), 'lgk-fold')

/** Puts an error message in the place of what the element holds, and marks the field that caused it. */
export function showKitError(element: HTMLElement, text: string, field?: Element): void {
  element.replaceChildren(dressed(errorMessage(text, field), 'lgk-error'))
}

/** The answer shows what this field holds, but a refusal doesn't. */
export const saidInRefusal = <Given extends HTMLElement>(given: Given, name: string): Given =>
  saidAs(given, {
    name,
    value: () => (given.closest('.lgk-split')!.querySelector('.lgk-error') ? undefined : ''),
    unit: () => '',
  })

export { svgElement } from '../../../shell/ui/dom.ts'

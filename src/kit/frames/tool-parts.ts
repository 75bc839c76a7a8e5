import type { StepRecord } from '../../engines/engine.ts'
import { writeNumber } from '../../engines/text/write-number.ts'
import { settleParts } from '../../engines/tree/one-writer.ts'
import type { AppContext } from '../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { icon3d, iconButton, iconElement, iconPause, iconPlay } from '../../shell/ui/icons.ts'
import { createScrollRow } from '../../shell/ui/scroll-row.ts'
import { showValue } from '../../shell/ui/text-field.ts'
import { fire } from '../keys.ts'
import type { Submenu } from '../menu.ts'
import { createSliderValue } from '../slider-value.ts'
import { createStepList } from '../steps.ts'
import { clearFaults, errorMessage, markFault } from './answer.ts'
import {
  type Child,
  type Children,
  checkBox,
  choiceList,
  dressed,
  labelled,
  type Option,
  type Settable,
  segmentedControl,
  type TextKey,
  tellEditsOnce,
  textButton,
  textInput,
} from './controls.ts'
import { isSameNumber, prepareToRead } from './same-number.ts'
import { resultTable } from './table.ts'

type Typesetter = Pick<AppContext, 'renderLatex'>

/**
 * A labelled text field. `onChange` gets the trimmed text when an edit ends and at Enter; with `live`, as it is typed. By
 * false it refuses the text: the answer in sight is still that to the last one. What somebody has written stays when `set`
 * shows the same number.
 */
export function tgTextField(
  label: string,
  value: string | number | null | undefined,
  onChange: (text: string) => unknown,
  {
    wide = false,
    title = label,
    placeholder = '',
    w,
    live = false,
    inputmode,
    holds,
  }: {
    wide?: boolean
    /** The accessible name, when the label is too short to be one. */
    title?: string
    placeholder?: string
    /** A CSS width. */
    w?: string
    live?: boolean
    /** `text`, where words are written: a phone opens its own keyboard. */
    inputmode?: 'text'
    /** Points, of which the state keeps only the numbers, or a number beside them: a sheet reads them by one another. */
    holds?: 'points' | 'number'
  } = {},
): Settable<string> {
  const input = textInput(title, value, {
    class: wide ? 'tg-in tg-wide' : 'tg-in',
    placeholder,
    inputmode,
    style: w && `width: ${w}`,
    'data-holds': holds,
    'data-live': live && '',
  })
  const el = labelled(label, input, 'tg')
  el.classList.toggle('tg-grow', wide)
  tellEditsOnce(el)
  /** The text that the answer in sight belongs to: while another one is being written, the answer stands back. */
  let told = input.value
  const markEdit = () => {
    prepareToRead(input.value)
    input.toggleAttribute('data-edited', !live && input.value !== told)
  }
  input.addEventListener('input', markEdit)
  input.addEventListener(live ? 'input' : 'change', () => {
    const before = told
    told = input.value
    markEdit()
    clearFaults(el)
    if (onChange(input.value.trim()) !== false) return
    told = before
    markEdit()
    // When Enter has settled the field: a refused text goes on.
    queueMicrotask(() => markFault(input))
  })
  input.addEventListener('keydown', ({ key, isComposing, defaultPrevented }) => {
    if (key === 'Enter' && !isComposing && !defaultPrevented && !live) fire(input, 'change')
  })
  const set = (value: string) => {
    const isShown = input.value === told && (told.trim() === value || isSameNumber(told, value))
    if (!isShown) showValue(input, value)
    told = input.value
    markEdit()
    clearFaults(el)
  }
  return Object.assign(el, { set })
}

/** Makes text fields that keep their text in a record of the state, and then call `onEdit`. */
export function tgFieldsOf<State extends object>(
  { persist }: { persist(): void },
  record: State,
  onEdit?: (key: TextKey<State>) => void,
) {
  type Options = Parameters<typeof tgTextField>[3] & { onEdit?: typeof onEdit }
  return (key: TextKey<State>, label: string, { onEdit: told = onEdit, ...options }: Options = {}) => {
    const write = (text: string) => {
      Object.assign(record, { [key]: text })
      persist()
      told?.(key)
    }
    return tgTextField(label, record[key] as string, write, options)
  }
}

export type SliderControl = HTMLLabelElement & {
  /** `wanted` is what somebody has set, where something else limits it. */
  set(value: number, wanted?: number): void
}

/**
 * `meant` gives the value for a number as `format` shows it, where that is another one. A value within `reach` may be written
 * though the slider does not offer it.
 */
export function tgSlider(
  label: string,
  value: number,
  min: number,
  max: number,
  step: number,
  onChange: (value: number) => void,
  format = (value: number) => writeNumber(value).text,
  meant?: (shown: number) => number,
  reach?: readonly [least: number, most: number],
): SliderControl {
  const input = h('input.tg-range', { type: 'range', min, max, step, 'aria-label': label })
  const shown = createSliderValue(input, { format, meant, reach })
  input.addEventListener('input', () => {
    shown.show(input.valueAsNumber)
    onChange(input.valueAsNumber)
  })
  function set(next: number, wanted?: number) {
    shown.put(next)
    shown.show(next, wanted)
  }
  set(value)
  return Object.assign(h('label.slider.tg-slider', {}, h('span.tg-lab', {}, label), input, shown.el), { set })
}

export function tgSelect<Value extends string>(
  label: string,
  options: readonly Option<Value>[],
  current: NoInfer<Value>,
  onChange: (value: Value) => void,
): Settable<Value> {
  const onchange = () => onChange(list.value as Value)
  const list = choiceList(label, options, current, { class: 'tg-in tg-sel', onchange })
  return Object.assign(labelled(label, list, 'tg'), { set: (value: Value) => showValue(list, value) })
}

export const tgCheckbox: typeof checkBox = (...box) => dressed(checkBox(...box), 'tg-check')

export const tgButton = (
  label: string,
  onClick: () => void,
  { primary = false, title = label }: { primary?: boolean; title?: string } = {},
): HTMLButtonElement => textButton(label, onClick, { primary, title, class: 'tg-btn' })

export const tg3dButton = (onClick: () => void, label = 'Ver en Gráficas 3D'): HTMLButtonElement =>
  textButton([iconElement(icon3d, { size: 15 }), ` ${label}`], onClick, {
    title: 'Abrir en Gráficas 3D',
    class: 'tg-btn tg-3d',
  })

/** Starts and pauses an animation; `set` says whether it runs. */
export function tgPlayButton(
  titles: { play: string; pause: string },
  onClick: () => void,
): Settable<boolean, HTMLButtonElement> {
  const button = iconButton(iconPlay, titles.play)
  button.addEventListener('click', () => onClick())
  function set(isPlaying: boolean) {
    button.title = button.ariaLabel = isPlaying ? titles.pause : titles.play
    button.replaceChildren(iconElement(isPlaying ? iconPause : iconPlay))
  }
  return Object.assign(button, { set })
}

/** The same with a text, for the main button of a simulation. */
export function tgRunButton(
  label: string,
  onClick: () => void,
  title = label,
): Settable<boolean, HTMLButtonElement> {
  const button = tgButton(label, onClick, { primary: true })
  function set(isRunning: boolean) {
    button.title = isRunning ? 'Pausa' : title
    button.replaceChildren(
      iconElement(isRunning ? iconPause : iconPlay, { size: 15 }),
      isRunning ? 'Pausa' : label,
    )
  }
  set(false)
  return Object.assign(button, { set })
}

/** A form's ready-made cases, on one line however many they are. */
export function tgExamples(
  examples: readonly { label: string; title?: string; run(): void }[],
  name = 'Ejemplos',
): HTMLElement {
  const chips = examples.map(({ label, title, run }) =>
    h('button.chip', { type: 'button', title, onclick: () => run() }, label),
  )
  const row = h('div', { role: 'group', 'aria-label': name }, h('span.note', {}, `${name}:`), chips)
  return h('.tg-examples', {}, createScrollRow(row).el)
}

/**
 * The same as a list, from the entry that offers them in the menu. It stays on the one chosen while it has the focus, so
 * that the arrows can go through them all.
 */
export function tgExampleList({ children }: Submenu, title = 'Ejemplos'): HTMLSelectElement {
  const names = [`${title}…`, ...children.map(({ label }) => label)]
  const options = names.map((name) => [name, name] as const)
  const list = choiceList(title, options, undefined, { class: 'tg-in tg-sel example-list' })
  const reset = () => Object.assign(list, { selectedIndex: 0 })
  list.addEventListener('blur', reset)
  list.addEventListener('change', () => {
    children[list.selectedIndex - 1]?.run()
    if (document.activeElement !== list) reset()
  })
  return list
}

export function tgSegmented<Value extends string>(
  ariaLabel: string,
  options: readonly Option<Value>[],
  current: NoInfer<Value>,
  onChange: (value: Value) => void,
): Settable<Value, HTMLElement> {
  return segmentedControl(ariaLabel, options, current, onChange, ['segmented tg-segs', 'tg-seg'])
}

/** An open section that its title closes. */
export function tgSection(title: string, ...children: Children[]): HTMLDetailsElement {
  return h('details.fold.tg-sec', { open: true }, h('summary.tg-h', {}, title), ...children)
}

/** A typeset formula: inside the text, or with `display` on a line of its own. */
export function tgLatex(ctx: Typesetter, latex: string, display = false): HTMLElement {
  const el = display ? h('div.tg-tex.tg-disp') : h('span.tg-tex')
  ctx.renderLatex(el, latex, display)
  return el
}

export const tgNote = (text: string): HTMLElement => h('p.note.tg-note', {}, text)

/** How the numbers of a typed line were read, where that is to be told. */
export const tgNumerals = (line: string): HTMLElement[] => settleParts(line).notes.map(tgNote)
export const tgRow = (...children: Children[]): HTMLElement => h('.row.tg-row', {}, ...children)

/** An error message; the field that caused it, if one did, is marked. */
export const tgError = (text: string, field?: Element): HTMLElement =>
  dressed(errorMessage(text, field), 'tg-error')

/** Puts the nodes in the place of what the element holds. */
export function tgFill(element: HTMLElement, ...nodes: Children[]): void {
  element.replaceChildren(...h('div', {}, ...nodes).childNodes)
}

export const tgTable = (headers: readonly Child[] | null, rows: readonly (readonly Child[])[]): HTMLElement =>
  resultTable(['table-scroll tg-scroll', 'tg-table'], headers, rows)

/** The worked steps of an answer; null when it has none. */
export function tgSteps(
  ctx: Typesetter,
  steps: readonly StepRecord[] | null | undefined,
): HTMLElement | null {
  return steps?.length ? createStepList(steps, ctx) : null
}

export function tgLatexTable(
  ctx: Typesetter,
  pairs: readonly (readonly [label: string, latex: string | number])[],
): HTMLElement {
  return tgTable(
    null,
    pairs.map(([label, latex]) => [label, tgLatex(ctx, String(latex))]),
  )
}

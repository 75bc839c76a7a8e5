import type { StepRecord } from '../../engines/engine.ts'
import { writeNumber } from '../../engines/text/write-number.ts'
import type { AppContext } from '../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { icon3d, iconButton, iconElement, iconPause, iconPlay } from '../../shell/ui/icons.ts'
import { createScrollRow } from '../../shell/ui/scroll-row.ts'
import { showValue } from '../../shell/ui/text-field.ts'
import { fire } from '../keys.ts'
import { createStepList } from '../steps.ts'
import { markFault } from './answer.ts'
import {
  type Child,
  type Children,
  type Option,
  optionElements,
  PLAIN_TEXT,
  type Settable,
  segmentedControl,
  tellEditsOnce,
} from './controls.ts'
import { resultTable } from './table.ts'
import { writtenMath } from './written-math.ts'

type Typesetter = Pick<AppContext, 'renderLatex'>

/** A labelled text field. `onChange` gets the trimmed text when an edit ends and at Enter; with `live`, as it is typed. */
export function tgTextField(
  label: string,
  value: string | number | null | undefined,
  onChange: (text: string) => void,
  {
    wide = false,
    title = label,
    placeholder = '',
    w,
    live = false,
  }: {
    wide?: boolean
    /** The accessible name, when the label is too short to be one. */
    title?: string
    placeholder?: string
    /** A CSS width. */
    w?: string
    live?: boolean
  } = {},
): Settable<string> {
  const input = h('input.tg-in', {
    type: 'text',
    placeholder,
    'aria-label': title,
    style: w && `width: ${w}`,
    ...PLAIN_TEXT,
  })
  // As a property, not as an attribute: the caret then stands at the end.
  input.value = String(value ?? '')
  const el = h('label.tg-field', {}, h('span.tg-lab', {}, label), input)
  input.classList.toggle('tg-wide', wide)
  el.classList.toggle('tg-grow', wide)
  tellEditsOnce(el)
  input.addEventListener(live ? 'input' : 'change', () => onChange(input.value.trim()))
  input.addEventListener('keydown', ({ key, isComposing, defaultPrevented }) => {
    if (key === 'Enter' && !isComposing && !defaultPrevented && !live) fire(input, 'change')
  })
  return Object.assign(el, { set: (value: string) => showValue(input, value) })
}

export function tgSlider(
  label: string,
  value: number,
  min: number,
  max: number,
  step: number,
  onChange: (value: number) => void,
  format = (value: number) => writeNumber(value).text,
): Settable<number> {
  const input = h('input.tg-range', { type: 'range', min, max, step, value, 'aria-label': label })
  const shown = h('span.tg-sval', {}, format(value))
  input.addEventListener('input', () => {
    shown.textContent = format(input.valueAsNumber)
    onChange(input.valueAsNumber)
  })
  function set(next: number) {
    input.value = String(next)
    shown.textContent = format(next)
  }
  return Object.assign(h('label.tg-slider', {}, h('span.tg-lab', {}, label), input, shown), { set })
}

export function tgSelect<Value extends string>(
  label: string,
  options: readonly Option<Value>[],
  current: NoInfer<Value>,
  onChange: (value: Value) => void,
): Settable<Value> {
  const select = h('select.tg-in.tg-sel', { 'aria-label': label }, ...optionElements(options, current))
  select.addEventListener('change', () => onChange(select.value as Value))
  const el = h('label.tg-field', {}, h('span.tg-lab', {}, label), select)
  return Object.assign(el, { set: (value: Value) => void Object.assign(select, { value }) })
}

export function tgCheckbox(
  label: string,
  ticked: boolean,
  onChange: (ticked: boolean) => void,
): Settable<boolean> {
  const input = h('input', { type: 'checkbox', checked: ticked })
  input.addEventListener('change', () => onChange(input.checked))
  const el = h('label.tg-check', {}, input, h('span', {}, writtenMath(label)))
  return Object.assign(el, { set: (checked: boolean) => void Object.assign(input, { checked }) })
}

export function tgButton(
  label: string,
  onClick: () => void,
  { primary = false, title = label }: { primary?: boolean; title?: string } = {},
): HTMLButtonElement {
  const button = h('button.btn.tg-btn', { type: 'button', title, onclick: () => onClick() }, label)
  button.classList.toggle('primary', primary)
  return button
}

export function tg3dButton(onClick: () => void, label = 'Ver en Gráficas 3D'): HTMLButtonElement {
  return h(
    'button.btn.tg-btn.tg-3d',
    { type: 'button', title: 'Abrir en Gráficas 3D', onclick: () => onClick() },
    iconElement(icon3d, { size: 15 }),
    ` ${label}`,
  )
}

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

export function tgSegmented<Value extends string>(
  ariaLabel: string,
  options: readonly Option<Value>[],
  current: NoInfer<Value>,
  onChange: (value: Value) => void,
): Settable<Value, HTMLElement> {
  return segmentedControl({ group: 'tg-segs', button: 'tg-seg' }, ariaLabel, options, current, onChange)
}

/** An open section that its title closes. */
export function tgSection(title: string, ...children: Children[]): HTMLDetailsElement {
  return h('details.tg-sec', { open: true }, h('summary.tg-h', {}, title), ...children)
}

/** A typeset formula: inside the text, or with `display` on a line of its own. */
export function tgLatex(ctx: Typesetter, latex: string, display = false): HTMLElement {
  const el = display ? h('div.tg-tex.tg-disp') : h('span.tg-tex')
  ctx.renderLatex(el, latex, display)
  return el
}

export const tgNote = (text: string): HTMLElement => h('p.tg-note', {}, text)
export const tgRow = (...children: Children[]): HTMLElement => h('.tg-row', {}, ...children)

/** An error message; the field that caused it, if one did, is marked. */
export function tgError(text: string, field?: Element): HTMLElement {
  if (field) markFault(field)
  return h('p.tg-error', { role: 'alert' }, text)
}

/** Puts the nodes in the place of what the element holds. */
export function tgFill(element: HTMLElement, ...nodes: Children[]): void {
  element.replaceChildren(...h('div', {}, ...nodes).childNodes)
}

export const tgTable = (headers: readonly Child[] | null, rows: readonly (readonly Child[])[]): HTMLElement =>
  resultTable(['tg-scroll', 'tg-table'], headers, rows)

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

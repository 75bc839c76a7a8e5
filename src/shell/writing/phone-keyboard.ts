import { isTextField } from '../ui/text-field.ts'
import { type Field, isField, isMathField } from './field.ts'

/**
 * The phone's own keyboard. It hides half of the screen and lacks the mathematics, so by default a field for numbers or
 * formulas takes the focus without opening it; the keypad types. Where words are written, which `inputmode="text"` says
 * of a plain field, it opens.
 */
let wanted = true

export function setOsKeyboardPolicy(flag: boolean): void {
  wanted = flag
  document.documentElement.dataset.osk = flag ? 'on' : 'off'
  applyToAll()
}

/** Keeps the policy on fields that appear later, and what is left of the screen to the device. Started once, by the shell. */
export function watchOsKeyboardPolicy(stage: HTMLElement): void {
  new MutationObserver((changes) => {
    for (const { addedNodes } of changes) {
      for (const node of addedNodes) {
        if (!(node instanceof Element)) continue
        if (isField(node)) applyOsKeyboardPolicy(node)
        for (const inner of node.querySelectorAll<Field>(FIELDS)) applyOsKeyboardPolicy(inner)
      }
    }
  }).observe(document.body, { childList: true, subtree: true })
  document.addEventListener('focusin', quietFocus, { capture: true })

  const { visualViewport: seen } = window
  seen?.addEventListener('resize', () => {
    const height = seen.height * seen.scale
    stage.toggleAttribute('data-phone-keyboard', innerHeight - height > LEAST_KEYBOARD_PX)
    stage.style.setProperty('--seen', `${height}px`)
  })
}

/**
 * With the keypad hidden, touching a formula opens the formula editor's own keyboard; with the keypad shown, or the super
 * keyboard in its place, never. Called by the shell when that changes.
 */
export function applyKeypadMode(): void {
  applyToAll()
  const policy = virtualKeyboardPolicy()
  for (const field of document.querySelectorAll<Field>('math-field'))
    if (isMathField(field)) field.mathVirtualKeyboardPolicy = policy
  if (policy === 'manual') window.mathVirtualKeyboard?.hide()
}

export function virtualKeyboardPolicy(): 'auto' | 'manual' {
  return isKeypadHidden() && !document.querySelector('.superkb:not([hidden])') ? 'auto' : 'manual'
}

const FIELDS = 'math-field, input, textarea'
const EXEMPT = '.superkb, .cm-editor, [data-editor-host], [data-osk="keep"]'
const FOR_WORDS = ':is([type=search], [type=password])'
/** The bars of a browser come and go with less. */
const LEAST_KEYBOARD_PX = 120

const isKeypadHidden = () => document.documentElement.dataset.kp === 'off'

/** What kind of keyboard each plain field asks for by itself. */
const ownModes = new WeakMap<Element, string>()

function applyToAll() {
  for (const field of document.querySelectorAll<Field>(FIELDS)) applyOsKeyboardPolicy(field)
}

function applyOsKeyboardPolicy(field: Field) {
  const sink = isGoverned(field) ? textSink(field) : null
  if (!sink) return
  if (!isMathField(field) && !ownModes.has(field)) ownModes.set(field, field.inputMode)
  // Without the keypad there is nothing else to write with in a plain field.
  const opens = wanted || (isKeypadHidden() && !isMathField(field))
  const mode = opens ? ownModes.get(field) : 'none'
  if (mode) sink.inputMode = mode
  else sink.removeAttribute('inputmode')
}

function isGoverned(field: Field): boolean {
  if (!isField(field) || field.closest(EXEMPT)) return false
  return isMathField(field) || !isForWords(field)
}

export const isForWords = (field: Field): boolean =>
  field.matches(FOR_WORDS) || /^(?:text|search)$/.test(ownModes.get(field) ?? field.inputMode)

function textSink(field: Field): HTMLElement | null {
  return isMathField(field)
    ? (field.shadowRoot?.querySelector<HTMLElement>('[part="keyboard-sink"]') ?? null)
    : field
}

const HELD_OPEN = '\u00a0'

/** Some phones open their keyboard at the focus whatever `inputmode` says, unless nothing can be typed at that moment. */
function quietFocus({ target }: FocusEvent) {
  if (wanted || !matchMedia('(pointer: coarse)').matches || !isField(target) || !isGoverned(target)) return
  applyOsKeyboardPolicy(target)
  const sink = textSink(target)
  if (sink?.inputMode !== 'none') return
  if (sink instanceof HTMLInputElement || sink instanceof HTMLTextAreaElement) {
    if (sink.readOnly) return
    sink.readOnly = true
    inAMoment(() => {
      sink.readOnly = false
    })
  } else if (sink.isContentEditable) {
    sink.contentEditable = 'false'
    // Out of an empty one a browser takes its caret when it draws, and types nothing afterwards.
    if (!sink.textContent) sink.textContent = HELD_OPEN
    inAMoment(() => {
      sink.contentEditable = 'true'
      if (sink.textContent === HELD_OPEN) sink.textContent = ''
    })
  }
}

/**
 * Or at the first key of a real keyboard, or a text that comes whole, which would be lost otherwise; and before a touch, which
 * leaves no caret where nothing can be typed.
 */
function inAMoment(act: () => void) {
  const run = () => {
    clearTimeout(timer)
    removeEventListener('keydown', run, true)
    removeEventListener('pointerdown', run, true)
    removeEventListener('beforeinput', insert, true)
    act()
  }
  const insert = (event: InputEvent) => {
    run()
    // The formula editor tells of its own edits under this name too.
    if (event.inputType !== 'insertText' || !event.data || !isTextField(event.target)) return
    event.preventDefault()
    document.execCommand('insertText', false, event.data)
  }
  const timer = setTimeout(run, 80)
  addEventListener('keydown', run, true)
  addEventListener('pointerdown', run, true)
  addEventListener('beforeinput', insert, true)
}

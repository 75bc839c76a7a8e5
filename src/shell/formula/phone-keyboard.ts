import type { MathField } from './editing.ts'

/**
 * The phone's own keyboard in formulas. It hides half of the screen and lacks the mathematics, so by default a
 * formula takes the focus without opening it; the keypad types.
 */
let wanted = true

export function setOsKeyboardPolicy(flag: boolean): void {
  wanted = flag
  document.documentElement.dataset.osk = flag ? 'on' : 'off'
  for (const element of document.querySelectorAll<HTMLElement>(GOVERNED)) applyOsKeyboardPolicy(element)
}

function applyOsKeyboardPolicy(element: Element): void {
  const sink = isGoverned(element) ? textSink(element as HTMLElement) : null
  if (!sink) return
  if (wanted) sink.removeAttribute('inputmode')
  else sink.setAttribute('inputmode', 'none')
}

/** Keeps the policy on fields that appear later. Started once, by the shell. */
export function watchOsKeyboardPolicy(): void {
  new MutationObserver((changes) => {
    for (const { addedNodes } of changes) {
      for (const node of addedNodes) {
        if (!(node instanceof Element)) continue
        if (node.matches(GOVERNED)) applyOsKeyboardPolicy(node)
        for (const inner of node.querySelectorAll(GOVERNED)) applyOsKeyboardPolicy(inner)
      }
    }
  }).observe(document.body, { childList: true, subtree: true })
  document.addEventListener('focusin', quietFocus, { capture: true })
}

/**
 * With the keypad hidden, touching a formula opens the formula editor's own keyboard; with the keypad shown, never.
 * Called by the shell when the keypad mode changes.
 */
export function applyKeypadModeToMathFields(): void {
  const policy = virtualKeyboardPolicy()
  for (const field of document.querySelectorAll<MathField>('math-field'))
    field.mathVirtualKeyboardPolicy = policy
  if (policy === 'manual') window.mathVirtualKeyboard?.hide()
  // The editor's keyboard opens when a formula gets the focus: one that has it already gets it anew.
  const focused = document.activeElement
  if (policy === 'auto' && focused instanceof HTMLElement && focused.localName === 'math-field') {
    focused.blur()
    focused.focus()
  }
}

export function virtualKeyboardPolicy(): 'auto' | 'manual' {
  return document.documentElement.dataset.kp === 'off' ? 'auto' : 'manual'
}

const GOVERNED = 'math-field, [data-osk="off"]'
const EXEMPT =
  '.superkb, .cm-editor, [data-editor-host], [data-osk="keep"], input[type="search"], input[type="password"]'

const isGoverned = (element: Element) => element.matches(GOVERNED) && !element.closest(EXEMPT)

function textSink(element: HTMLElement): HTMLElement | null {
  if (element.localName !== 'math-field') return element
  return element.shadowRoot?.querySelector<HTMLElement>('[part="keyboard-sink"]') ?? null
}

/** Some phones open their keyboard at the focus whatever `inputmode` says, unless nothing can be typed at that moment. */
function quietFocus(event: FocusEvent) {
  if (wanted || !matchMedia('(pointer: coarse)').matches || !(event.target instanceof Element)) return
  const element = event.target.closest<HTMLElement>(GOVERNED)
  if (!element || !isGoverned(element)) return
  applyOsKeyboardPolicy(element)
  const sink = textSink(element)
  if (sink instanceof HTMLInputElement || sink instanceof HTMLTextAreaElement) {
    if (sink.readOnly) return
    sink.readOnly = true
    inAMoment(() => {
      sink.readOnly = false
    })
  } else if (sink?.isContentEditable) {
    sink.contentEditable = 'false'
    inAMoment(() => {
      sink.contentEditable = 'true'
    })
  }
}

/** Or at the first key of a real keyboard, which would be lost otherwise. */
function inAMoment(act: () => void) {
  const run = () => {
    clearTimeout(timer)
    removeEventListener('keydown', run, true)
    act()
  }
  const timer = setTimeout(run, 80)
  addEventListener('keydown', run, true)
}

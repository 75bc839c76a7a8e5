import type { KeyAction, KeyEvent } from '../keys/model.ts'
import { editText, fire, type TextField } from '../ui/text-field.ts'
import { enterField } from './field.ts'
import { putIn } from './room.ts'

export const isSlider = (element: unknown): element is HTMLInputElement =>
  element instanceof HTMLInputElement && element.type === 'range'

/** The field beside a slider that holds its value: what is written on the slider is written there. */
export const sliderFields = new WeakMap<Element, TextField>()

/** How the value of a slider is written there, whatever is being typed in its place. */
export const sliderTexts = new WeakMap<Element, string>()

/** The arrows move a slider by a step. False for any other key. */
export function stepSlider(slider: HTMLInputElement, { action }: KeyEvent): boolean {
  const steps = action && STEPS[action]
  if (!steps) return false
  slider.stepUp(steps)
  fire(slider, 'input')
  fire(slider, 'change')
  return true
}

/**
 * Whoever writes while a slider has the focus means its value, and no other field or shortcut: the field beside it is entered
 * for the key. False when it has none, and the key means nothing.
 */
export function enterSliderField({ action, ascii }: Pick<KeyEvent, 'action' | 'ascii'>): boolean {
  const slider = document.activeElement
  if (!isSlider(slider) || (action ? !/^(?:ans|paste|del|clear)$/.test(action) : !ascii)) return true
  const field = sliderFields.get(slider)
  if (field) enterField(field)
  return Boolean(field)
}

/**
 * A finger may scroll from anywhere. The slider under it takes the focus and tells of its value once the finger has gone
 * sideways or was lifted; when the browser scrolls instead, nothing has happened. Started once, by the shell.
 */
export function watchSliders(): void {
  let touch: { slider: HTMLInputElement; value: string; x: number; y: number } | undefined
  const on = <Type extends keyof DocumentEventMap>(
    type: Type,
    listener: (event: DocumentEventMap[Type]) => void,
  ) => document.addEventListener(type, listener, true)

  function settle() {
    const { slider } = touch!
    touch = undefined
    slider.focus({ preventScroll: true })
    fire(slider, 'input')
  }
  on('pointerdown', ({ target, pointerType, clientX: x, clientY: y }) => {
    touch =
      pointerType === 'touch' && isSlider(target) ? { slider: target, value: target.value, x, y } : undefined
  })
  on('pointermove', ({ clientX, clientY }) => {
    const [aside, upright] = touch ? [Math.abs(clientX - touch.x), Math.abs(clientY - touch.y)] : [0, 0]
    if (aside > Math.max(upright, SLOP_PX)) settle()
  })
  on('pointerup', () => touch && settle())
  on('pointercancel', () => {
    if (touch) touch.slider.value = touch.value
    touch = undefined
  })
  on('input', (event) => event.target === touch?.slider && event.stopImmediatePropagation())
  on('keydown', (event) => {
    const { key, target } = event
    const isDeleting = key === 'Backspace' || key === 'Delete'
    if (!isSlider(target) || !(isDeleting || /^\S$/u.test(key))) return
    if (event.ctrlKey || event.metaKey || event.altKey) return
    event.preventDefault()
    event.stopPropagation()
    if (!enterSliderField(isDeleting ? { action: 'del' } : { ascii: key })) return
    const field = document.activeElement as TextField
    if (isDeleting) editText(field, { id: key, action: 'del', shift: false, alpha: false })
    else putIn(field, { text: key })
  })
}

/** No finger lies quite still. */
const SLOP_PX = 8

const STEPS: Partial<Record<KeyAction, number>> = { left: -1, down: -1, right: 1, up: 1 }

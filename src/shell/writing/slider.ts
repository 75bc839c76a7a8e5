import type { KeyAction, KeyEvent } from '../keys/model.ts'
import { fire } from '../ui/text-field.ts'

export const isSlider = (element: unknown): element is HTMLInputElement =>
  element instanceof HTMLInputElement && element.type === 'range'

/** The arrows move a slider by a step, and digits write its value. False for any other key. */
export function applyKeyToSlider(slider: HTMLInputElement, { action, ascii }: KeyEvent): boolean {
  const steps = action && STEPS[action]
  const before = typed.get(slider)
  const text = before?.value === slider.value ? before.text : ''
  typed.delete(slider)
  if (steps) slider.stepUp(steps)
  else {
    const next =
      action === 'del' ? text.slice(0, -1) : !action && /^[-\d.,]$/.test(ascii ?? '') && text + ascii
    if (next === false) return false
    const number = Number(next.replace(',', '.'))
    if (next && !Number.isNaN(number)) slider.value = String(number)
    typed.set(slider, { text: next, value: slider.value })
  }
  fire(slider, 'input')
  fire(slider, 'change')
  return true
}

const STEPS: Partial<Record<KeyAction, number>> = { left: -1, down: -1, right: 1, up: 1 }

/** What has been typed on each slider, for as long as nothing else moves it. */
const typed = new WeakMap<HTMLInputElement, { text: string; value: string }>()

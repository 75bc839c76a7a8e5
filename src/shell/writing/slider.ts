import type { KeyAction, KeyEvent } from '../keys/model.ts'
import { fire } from '../ui/text-field.ts'

export const isSlider = (element: unknown): element is HTMLInputElement =>
  element instanceof HTMLInputElement && element.type === 'range'

/**
 * How the values of a slider are written beside it, where that is not the bare number: who types 50 where it reads «30 %»
 * means 0.5.
 */
export const sliderTexts = new WeakMap<HTMLInputElement, (value: number) => string>()

/**
 * The arrows move a slider by a step, and digits write its value: between two steps too where the text beside it can say
 * so, but what is counted stays whole. False for any other key.
 */
export function applyKeyToSlider(slider: HTMLInputElement, { action, ascii }: KeyEvent): boolean {
  const { step } = slider
  const steps = action && STEPS[action]
  const before = typed?.slider === slider && typed.value === slider.value ? typed.text : ''
  const text =
    action === 'del' ? before.slice(0, -1) : !action && /^[-\d.,]$/.test(ascii ?? '') && before + ascii
  const number = text ? Number(text.replace(',', '.')) : Number.NaN
  typed = undefined
  if (steps) slider.stepUp(steps)
  else if (text === false) return false
  else if (!Number.isNaN(number)) {
    const value = valueThatReads(slider, number)
    if (isMeasured(slider) && readsAs(slider, value, number)) slider.step = 'any'
    slider.valueAsNumber = value
  }
  fire(slider, 'input')
  fire(slider, 'change')
  const shown = readingOf(slider, slider.valueAsNumber)
  slider.step = step
  if (text !== false) typed = { slider, text, value: slider.value }
  // Whoever types a value that the slider does not reach is told which one is used.
  if (slider.value === slider.max && number > shown) slider.nextElementSibling!.prepend('máx. ')
  if (slider.value === slider.min && number < shown) slider.nextElementSibling!.prepend('mín. ')
  return true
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
  // A tap on the written value, which is the slider's label, gives it a click too: what is typed now is another value.
  const begin = ({ target }: Event) => {
    if (isSlider(target)) typed = undefined
  }
  on('click', begin)
  on('focusin', begin)
}

/** No finger lies quite still. */
const SLOP_PX = 8

const STEPS: Partial<Record<KeyAction, number>> = { left: -1, down: -1, right: 1, up: 1 }

/** What is being typed on a slider, for as long as nothing else moves it. */
let typed: { slider: HTMLInputElement; text: string; value: string } | undefined

/** What goes in whole steps is counted, unless there is a unit in its name or after its value. */
const isMeasured = (slider: HTMLInputElement) =>
  Number(slider.step) % 1 > 0 ||
  /\(|\d.*[a-z°]/i.test(`${slider.ariaLabel}${sliderTexts.get(slider)?.(slider.valueAsNumber)}`)

/** The number that stands beside a slider at a value; none where only the bare number does. */
function readingOf(slider: HTMLInputElement, value: number): number {
  const text = sliderTexts.get(slider)?.(value)
  return Number(
    /[−-]?\d+([.,]\d+)?/
      .exec(text ?? '')?.[0]
      .replace('−', '-')
      .replace(',', '.') ?? Number.NaN,
  )
}

/** An arrow may stand for the sign. */
const readsAs = (slider: HTMLInputElement, value: number, wanted: number) =>
  Math.abs(readingOf(slider, value)) === Math.abs(wanted)

function valueThatReads(slider: HTMLInputElement, wanted: number): number {
  if (!sliderTexts.has(slider) || readsAs(slider, wanted, wanted)) return wanted
  const [min, max] = [Number(slider.min), Number(slider.max)]
  if (wanted <= readingOf(slider, min)) return min
  if (wanted >= readingOf(slider, max)) return max
  const end = (isPast: (reading: number) => boolean) => {
    let [low, high] = [min, max]
    for (let halvings = 0; halvings < 40; halvings++) {
      const middle = (low + high) / 2
      if (isPast(readingOf(slider, middle))) high = middle
      else low = middle
    }
    return low
  }
  // Rounded readings stay the same over a stretch: its middle is the round value.
  const middle = (end((reading) => reading >= wanted) + end((reading) => reading > wanted)) / 2
  return Number(middle.toPrecision(9))
}

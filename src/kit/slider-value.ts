import { numeralNotes, wholeNumeral } from '../engines/tree/number-marks.ts'
import { plainNumeral } from '../engines/tree/plain-numeral.ts'
import { readNumeral } from '../engines/typed/numerals.ts'
import { fire, showValue } from '../shell/ui/text-field.ts'
import { toast } from '../shell/ui/toast.ts'
import { noteWriting } from '../shell/writing/examples.ts'
import { noteAmountField, whenWritten } from '../shell/writing/field.ts'
import { sliderFields, sliderTexts } from '../shell/writing/slider.ts'
import { clearFaults, markFault } from './frames/answer.ts'
import { textInput } from './frames/controls.ts'

export interface SliderText {
  /** How a value is shown. */
  format(value: number): string
  /** The value that is meant by a number as it is shown: who writes 50 where «30 %» stands means 0.5. */
  meant?(shown: number): number
  /** What may be written, where that is more than the slider offers: it then reaches as far as the value. */
  reach?: readonly [least: number, most: number]
  /** It takes all numbers, though it has whole steps and no unit, which is otherwise a sign that something is counted. */
  isReal?: boolean
}

/**
 * The field beside a slider. It shows the value, and takes one when it is finished: a number between two steps too, `2/3`,
 * `π/4`, or with a unit; what is counted stays whole. What somebody has written stands there until the slider is moved, which
 * is when `show` is called.
 */
export function createSliderValue(
  slider: HTMLInputElement,
  { format, meant = (shown) => shown, reach, isReal = false }: SliderText,
) {
  const { min: usualMin, max: usualMax } = slider
  const el = textInput(`Valor de ${slider.ariaLabel}`, '', { class: 'tg-sval', tabindex: -1 })
  /** The value in sight, how it reads, and the text that stands for it. */
  let shown = { value: Number.NaN, wanted: Number.NaN, reading: '', text: '' }
  /** All that has stood there, by its text: somebody may take a value back. */
  const past = new Map<string, typeof shown>()
  sliderFields.set(slider, el)
  noteAmountField(el)
  reachOf.set(el, (number) => meant(number) <= (reach?.[1] ?? Number(slider.max)))

  function write(next: typeof shown) {
    shown = next
    sliderTexts.set(slider, next.text)
    past.set(next.text, next)
    showValue(el, shown.text)
    el.size = Math.max(3, shown.text.length)
    el.removeAttribute('data-edited')
    if (el.parentElement) clearFaults(el.parentElement)
  }

  function show(value: number, wanted = value === shown.value ? shown.wanted : value) {
    const reading = atLimit(wanted, value) + format(value)
    // Somebody is writing while the value moves on.
    const isInUse = el === document.activeElement && el.value !== shown.text
    if (isInUse || (value === shown.value && reading === shown.reading)) return
    const text = ownTexts.get(nameOfValue(value)) ?? reading
    write({ value, wanted, reading, text })
    if (text !== reading) noteWriting(el)
  }
  const nameOfValue = (value: number) => `${slider.ariaLabel} ${value} ${format(value)}`

  /** Sets the slider, of which a value beyond its usual range makes the range longer. */
  function put(value: number) {
    if (reach) {
      slider.min = String(Math.min(Number(usualMin), value))
      slider.max = String(Math.max(Number(usualMax), value))
    }
    slider.valueAsNumber = value
  }

  const isCounted = () =>
    !isReal &&
    Number(slider.step) % 1 === 0 &&
    !unitOf(`${slider.ariaLabel} (${partsOf(shown.reading).after})`)

  async function take() {
    const text = el.value.trim()
    const own = text.replace(LIMIT, '')
    const { after } = partsOf(format(shown.value))
    // Where → 30 m/s is in sight, ← 20 m/s may be written too.
    const alike = [shown.value, Number(slider.min), Number(slider.max)]
      .map((value) => ({ value, ...partsOf(format(value)) }))
      .find(({ before }) => before && own.startsWith(before))
    const bare = own.slice(alike?.before.length)
    const ending = after.trim()
    const withoutEnding = bare.slice(0, bare.length - ending.length)
    // 3 mm are no 3 m.
    const size = (bare.endsWith(ending) && !/[a-zµμ]$/i.test(withoutEnding) ? withoutEnding : bare).trim()
    // In «← 20 m/s» the arrow is the sign, unless a sign is written behind it.
    const isTurned = alike && meant(alike.number) * alike.value < 0 && !/^[−-]/.test(size)
    const typed = !isTurned ? size : /[+−-]/.test(size) ? `-(${size})` : `-${size}`
    // 1.200 lines are twelve hundred.
    const number = isCounted() ? wholeNumeral(typed) : typed
    const known = text === shown.text ? shown.value : readNumeral(number)
    // The reader may have to be loaded, and what is in sight is the answer to the value before.
    if (known === null) {
      el.toggleAttribute('data-edited', true)
      reader ??= await import('./written-value.ts')
    }
    const value = known ?? reader!.readValue(number, unitOf(`(${after}) ${slider.ariaLabel}`))
    if (el.value.trim() !== text) return
    const old = value === null && past.get(text)
    if (old) return moveTo(old.value, () => write(old))
    // An answer is not one to a value that was refused, which keeps its mark until it is mended.
    const isRefused = value === null || Number.isNaN(meant(value)) // −5 on a scale of powers, or where a distance has no sign
    el.toggleAttribute('data-edited', isRefused)
    if (isRefused) {
      const wanted = value === null ? 'un número, por ejemplo 0,75 o 2/3' : 'un número positivo'
      toast(`«${text}» no sirve aquí. Escribe ${wanted}.`, 'error')
      markFault(el)
      return
    }
    clearFaults(el.parentElement!)
    if (text === shown.text) return
    if (reachOf.get(el)!(Number(wholeNumeral(number)))) for (const note of numeralNotes([number])) toast(note)
    set(value, number)
  }

  function set(number: number, written: string) {
    const [min, max] = reach ?? [Number(slider.min), Number(slider.max)]
    const exact = isCounted() ? Math.round(meant(number)) : meant(number)
    const value = Math.min(max, Math.max(min, exact))
    const reading = atLimit(exact, value) + format(value)
    // On a phone, the field may be out of sight by now.
    if (value !== exact) toast(`${slider.ariaLabel}: ${reading}.`)
    // A unit of one's own, or π for radians, stands in the place of the usual unit.
    const text = /[\p{L}°]/u.test(written) ? written : written + partsOf(reading).after
    const isRounded = Math.abs(partsOf(reading).number) !== Math.abs(number)
    const stays = value === meant(number) && (isRounded || plainNumeral(written) === null)
    moveTo(value, () => {
      // The browser keeps fifteen digits of it, which is no limit that somebody has to be told of.
      const taken = slider.valueAsNumber
      write({ value: taken, wanted: value === exact ? taken : exact, reading, text: stays ? text : reading })
      if (stays) noteWriting(el)
      if (stays && isRounded) ownTexts.set(nameOfValue(taken), text)
    })
  }

  /** Also between two steps. What stands in the field is written before others hear of it. */
  function moveTo(value: number, writeIt: () => void) {
    const { step } = slider
    slider.step = 'any'
    put(value)
    writeIt()
    fire(slider, 'input')
    fire(slider, 'change')
    slider.step = step
  }

  // The listeners of the slider hear of its own changes.
  for (const type of ['input', 'change']) el.addEventListener(type, (event) => event.stopPropagation())
  whenWritten(el, take)
  // Of what a program has written there, such as the first digit typed on the slider, browsers tell only on leaving.
  el.addEventListener('keydown', ({ key }) => key === 'Enter' && fire(el, 'change'))
  // The text stands at the right: who points before it means to go on from its end.
  el.addEventListener('click', () => {
    if (el.selectionEnd === 0) el.setSelectionRange(el.value.length, el.value.length)
  })
  show(slider.valueAsNumber)
  return { el, put, show }
}

/** Tells of a field beside a slider whether it has room for a number, as it is shown. What limits the value adds to this. */
export const reachOf = new WeakMap<Element, (number: number) => boolean>()

/** Reads all that is no plain number. Once it is there, a value is taken at once. */
let reader: typeof import('./written-value.ts') | undefined

/** What was written for values that the usual form rounds: it stands there again when they come back. */
const ownTexts = new Map<string, string>()

/** Whoever has set a value that cannot be is told which one is used. */
const atLimit = (wanted: number, value: number) => (wanted > value ? 'máx. ' : wanted < value ? 'mín. ' : '')
const LIMIT = /^(máx|mín)\. /

/** A shown value: its number, and what stands around it. */
function partsOf(text: string) {
  const [, before = '', digits = '', power = '', after = ''] =
    /^(.*?) ?([−-]?\d+(?:[.,]\d+)?)((?: ?[·×] ?10[⁻⁰¹²³⁴-⁹]+)?)(.*)$/.exec(text) ?? []
  return { before, number: readNumeral(digits + power) ?? Number.NaN, after }
}

/** The unit in the brackets of a name. */
const unitOf = (name: string | null) => /\(\s*([a-zµΩ°%][^\s,)]*)/i.exec(name ?? '')?.[1] ?? ''

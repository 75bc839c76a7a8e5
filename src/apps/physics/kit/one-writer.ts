import { type Guess, guessTexts, settleText, wholeNumeral } from '../../../engines/tree/number-marks.ts'
import { reachOf } from '../../../kit/slider-value.ts'
import { fire, showValue } from '../../../shell/ui/text-field.ts'
import { isTravelling } from '../../../shell/undo/typing.ts'
import { typedNumber } from './format.ts'

/**
 * Reads numbers such as 1.200 by all that a person has typed into the fields in sight, and writes them out as they are read:
 * 1200 beside 2,2µ, else 1,2. Where a later field tells that one before it meant thousands, that one is entered anew.
 */
export function readByOneWriter(root: HTMLElement, tell: (note: string) => void): void {
  const fields = () =>
    [...root.querySelectorAll<HTMLInputElement>(TEXT)].filter((field) => field.checkVisibility())
  function settle(field: HTMLInputElement, text: string) {
    const written = fields().flatMap((other) => typedIn(other) ?? [])
    const settled = settleText(text, written)
    // No pendulum is 1250 m long: 1.250 is in no doubt.
    const reaches = reachOf.get(field) ?? (() => true)
    return settled.guesses.every(({ written }) => reaches(Number(wholeNumeral(written))))
      ? settled
      : { text, guesses: [] }
  }
  const on = (type: string, listener: (field: HTMLInputElement) => void) =>
    root.addEventListener(
      type,
      ({ target }) =>
        (target as Element).matches(TEXT) && !isTravelling && listener(target as HTMLInputElement),
      true,
    )

  on('input', (field) => remember(field, field.value))
  on('change', (field) => {
    const text = typedIn(field)
    if (text === undefined || !hasNumbers(field)) return
    const { text: settled, guesses } = settle(field, text)
    // The field beside a slider writes out its value itself.
    const plain = field.matches('.tg-sval')
      ? settled
      : guesses.reduce((text, { written, read }) => text.replace(written, numeral(read)), text)
    if (guesses.length) showValue(field, plain)
    // Once the field has taken it.
    setTimeout(() => {
      remember(field, settled)
      // Where things are counted, 1.200 was 1200 all the same, and in no doubt.
      const isCounted = ({ written, isGrouped }: Guess) =>
        !isGrouped && field.value.includes(wholeNumeral(written))
      guessTexts(guesses.filter((guess) => !isCounted(guess))).forEach(tell)
      reread()
    })
  })

  /** Enters anew what is meant otherwise, and all that was typed after it: which value follows may depend on the order. */
  function reread() {
    const order = [...typed.keys()]
    const at = (field: HTMLInputElement) => order.indexOf(nameOf(field))
    let isLater = false
    for (const field of fields().toSorted((a, b) => at(a) - at(b))) {
      const text = typedIn(field)
      if (text === undefined || !hasNumbers(field)) continue
      const { text: settled, guesses } = settle(field, text)
      isLater ||= settled !== text
      if (!isLater) continue
      fire(field, 'beforeinput')
      if (settled !== text) {
        // Whoever takes that back wants it as it was.
        typed.delete(nameOf(field))
        showValue(field, settled)
        guessTexts(guesses).forEach(tell)
      }
      fire(field, 'input')
      fire(field, 'change')
    }
  }
}

const TEXT = 'input[type="text"]'

/** What was typed for that which a field shows. All else there comes from the program, and tells nothing of who writes. */
const typed = new Map<string, string>()
const nameOf = (field: HTMLInputElement) => `${field.ariaLabel} ${field.value}`
const typedIn = (field: HTMLInputElement) => typed.get(nameOf(field))

/** The latest stands last. */
function remember(field: HTMLInputElement, text: string) {
  typed.delete(nameOf(field))
  typed.set(nameOf(field), text)
}

/** A wide field is searched with, or takes a list, whose reader asks what 100,220 means. */
const hasNumbers = (field: HTMLInputElement) => !field.matches('.tg-wide') || field.value.includes(';')

const numeral = (read: string) => typedNumber(Number(read))

import { type Guess, guessTexts, settleText, wholeNumeral } from '../../../engines/tree/number-marks.ts'
import { fire, showValue } from '../../../shell/ui/text-field.ts'
import { typedNumber } from './format.ts'

/**
 * Reads numbers such as 1.200 by all that a person has typed into the fields in sight, and writes them out as they are read:
 * 1200 beside 2,2µ, else 1,2. Where a later field tells that one before it meant thousands, that one is entered anew.
 */
export function readByOneWriter(root: HTMLElement, tell: (note: string) => void): void {
  const fields = () =>
    [...root.querySelectorAll<HTMLInputElement>(TEXT)].filter((field) => field.checkVisibility())
  const settle = (text: string) =>
    settleText(
      text,
      fields().flatMap((field) => typedIn(field) ?? []),
    )
  const on = (type: string, listener: (field: HTMLInputElement) => void) =>
    root.addEventListener(
      type,
      ({ target }) => (target as Element).matches(TEXT) && listener(target as HTMLInputElement),
      true,
    )

  on('input', (field) => typed.set(nameOf(field), field.value))
  on('change', (field) => {
    const text = typedIn(field)
    if (text === undefined || !hasNumbers(field)) return
    const { text: settled, guesses } = settle(text)
    // The field beside a slider writes out its value itself.
    const plain = field.matches('.tg-sval')
      ? settled
      : guesses.reduce((text, { written, read }) => text.replace(written, numeral(read)), text)
    if (guesses.length) showValue(field, plain)
    // Once the field has taken it.
    setTimeout(() => {
      typed.set(nameOf(field), settled)
      // Where things are counted, 1.200 was 1200 all the same, and in no doubt.
      const isCounted = ({ written, isGrouped }: Guess) =>
        !isGrouped && field.value.includes(wholeNumeral(written))
      guessTexts(guesses.filter((guess) => !isCounted(guess))).forEach(tell)
      for (const other of fields()) if (other !== field && hasNumbers(other)) reread(other)
    })
  })

  function reread(field: HTMLInputElement) {
    const text = typedIn(field) ?? ''
    const { text: settled, guesses } = settle(text)
    if (settled === text) return
    // Whoever takes that back wants it as it was.
    typed.delete(nameOf(field))
    showValue(field, settled)
    fire(field, 'input')
    fire(field, 'change')
    guessTexts(guesses).forEach(tell)
  }
}

const TEXT = 'input[type="text"]'

/** What was typed for that which a field shows. All else there comes from the program, and tells nothing of who writes. */
const typed = new Map<string, string>()
const nameOf = (field: HTMLInputElement) => `${field.ariaLabel} ${field.value}`
const typedIn = (field: HTMLInputElement) => typed.get(nameOf(field))

/** A wide field is searched with, or takes a list, whose reader asks what 100,220 means. */
const hasNumbers = (field: HTMLInputElement) => !field.matches('.tg-wide') || field.value.includes(';')

const numeral = (read: string) => typedNumber(Number(read))

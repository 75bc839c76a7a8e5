import {
  type Guess,
  guess,
  guessTexts,
  NUMERAL,
  settleText,
  shownMark,
  wholeNumeral,
} from '../engines/tree/number-marks.ts'
import { fire, showValue } from '../shell/ui/text-field.ts'
import { isTravelling } from '../shell/undo/typing.ts'
import { noteAmountField } from '../shell/writing/field.ts'
import { reachOf } from './slider-value.ts'

interface Form {
  /** Whether a field takes numbers and nothing else, and may be entered anew. All others only tell of who writes. */
  takesNumbers(field: HTMLInputElement): boolean
  /** The numbers of a text, where a field takes several. */
  numbersIn?(text: string, field: HTMLInputElement): string[]
  /** Says how a number was read. */
  tell(note: string): void
}

/**
 * For fields of which an app keeps the values alone. Reads numbers such as 1.200 by all that a person has typed into the fields in
 * sight, and writes them out as they are read: 1200 beside 2,2µ, else 1,2. Where a later field tells that one before it meant
 * thousands, that one is entered anew.
 */
export function readByOneWriter(
  root: HTMLElement,
  { takesNumbers, numbersIn = (text) => [text], tell }: Form,
): void {
  const fields = () =>
    [...root.querySelectorAll<HTMLInputElement>(TEXT)].filter((field) => field.checkVisibility())
  function settle(field: HTMLInputElement, text: string, tellsAll = false) {
    const own = numbersIn(text, field)
    const written = own.some(shownMark)
      ? own
      : fields().flatMap((other) => numbersIn(typedIn(other) ?? '', other))
    const readings = own.map((number) => ({ number, ...settleText(number, written, { tellsAll }) }))
    const guesses = readings.flatMap((reading) => reading.guesses)
    // No pendulum is 1250 m long: 1.250 is in no doubt.
    const reaches = reachOf.get(field) ?? (() => true)
    return guesses.every(({ written }) => reaches(Number(wholeNumeral(written))))
      ? { settled: readings.reduce((whole, { number, text }) => whole.replace(number, text), text), guesses }
      : { settled: text, guesses: [] }
  }
  const on = (type: string, listener: (field: HTMLInputElement) => void) =>
    root.addEventListener(
      type,
      ({ target }) =>
        (target as Element).matches(TEXT) && !isTravelling && listener(target as HTMLInputElement),
      true,
    )

  on('focusin', (field) => takesNumbers(field) && noteAmountField(field))
  on('input', (field) => remember(field, { text: field.value, guesses: [] }))
  on('change', (field) => {
    const text = typedIn(field)
    if (text === undefined) return
    const { settled, guesses } = takesNumbers(field) ? settle(field, text) : { settled: text, guesses: [] }
    const toTell = guesses.length ? guesses : besideEarlier(field, text)
    // The field beside a slider writes out its value itself. In (1.500,2) a decimal comma would part coordinates.
    const plain = field.matches('.tg-sval, [data-holds]')
      ? settled
      : guesses.reduce((text, { written, read }) => text.replace(written, numeral(read)), text)
    if (guesses.length) showValue(field, plain)
    const known = { text: settled, guesses: guesses.length ? guesses : guessesAbout(field) }
    remember(field, known)
    // Once the field has taken it.
    setTimeout(() => {
      remember(field, known)
      // Where things are counted, 1.200 was 1200 all the same, and in no doubt.
      const isCounted = ({ written, isGrouped }: Guess) =>
        !isGrouped && field.value.includes(wholeNumeral(written))
      guessTexts(toTell.filter((guess) => !isCounted(guess))).forEach(tell)
      reread()
      tellOfEarlier()
    })
  })

  /** Where 2,5 stands from before the page was loaded, or from an example, the point of one's own 1.234 may part either. */
  function besideEarlier(field: HTMLInputElement, text: string): Guess[] {
    const hasCommas = fields().some(
      (other) =>
        !typed.has(nameOf(other)) &&
        numbersIn(other.value, other).some((text) =>
          text.match(NUMERAL)?.some((one) => shownMark(one) === ','),
        ),
    )
    return hasCommas && takesNumbers(field)
      ? settle(field, text, true).guesses.filter(({ written }) => written.includes('.'))
      : []
  }

  // What was entered anew and is taken back no longer goes by the others.
  root.addEventListener(
    'change',
    ({ target }) => {
      if (isTravelling) setTimeout(() => guessTexts(guessesAbout(target as HTMLInputElement)).forEach(tell))
    },
    true,
  )

  /** Enters anew what is meant otherwise, and all that was typed after it: which value follows may depend on the order. */
  function reread() {
    const order = [...typed.keys()]
    const at = (field: HTMLInputElement) => order.indexOf(nameOf(field))
    let isLater = false
    for (const field of fields().toSorted((a, b) => at(a) - at(b))) {
      const text = typedIn(field)
      if (text === undefined || !takesNumbers(field)) continue
      const { settled, guesses } = settle(field, text)
      isLater ||= settled !== text
      if (!isLater) continue
      const known = settled === text ? typed.get(nameOf(field))! : { text: settled, guesses }
      fire(field, 'beforeinput')
      if (settled !== text) {
        // Whoever takes that back wants it as it was.
        remember(field, { guesses: guesses.map(({ written }) => guess(written, false)) })
        showValue(field, settled)
      }
      fire(field, 'input')
      remember(field, known)
      fire(field, 'change')
      if (settled !== text) guessTexts(guesses).forEach(tell)
    }
  }

  /**
   * A text from before the page was loaded keeps its value, and where thousands may have been meant, that is told once. Its point
   * is the user's: the program writes commas here, and points beside sliders alone.
   */
  function tellOfEarlier() {
    for (const field of fields()) {
      if (typed.has(nameOf(field)) || !takesNumbers(field) || field.matches('.tg-sval')) continue
      const guesses = settle(field, field.value)
        .guesses.filter(({ written, isGrouped }) => isGrouped && written.includes('.'))
        .map(({ written }) => guess(written, false))
      if (!guesses.length) continue
      remember(field, { guesses })
      guessTexts(guesses).forEach(tell)
    }
  }
}

/** What is to be said of the numbers that a field shows, when they were typed. */
export const guessesAbout = (field: HTMLInputElement): readonly Guess[] =>
  typed.get(nameOf(field))?.guesses ?? []

const TEXT = 'input[type="text"]'

/** What was typed for that which a field shows. All else there comes from the program, and tells nothing of who writes. */
const typed = new Map<string, { text?: string; guesses: readonly Guess[] }>()
const nameOf = (field: HTMLInputElement) => `${field.ariaLabel} ${field.value}`
const typedIn = (field: HTMLInputElement) => typed.get(nameOf(field))?.text

/** The latest stands last. */
function remember(field: HTMLInputElement, entry: { text?: string; guesses: readonly Guess[] }) {
  typed.delete(nameOf(field))
  typed.set(nameOf(field), entry)
}

const numeral = (read: string) => String(Number(read)).replace('.', ',')

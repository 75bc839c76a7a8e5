import { listed, withGiven } from '../../engines/text/values-told.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { isField } from '../../shell/writing/field.ts'
import { isDoubtful } from '../../shell/writing/problem.ts'
import { isSlider, sliderTexts } from '../../shell/writing/slider.ts'
import { controlOf, type FormField, lost } from './belonging.ts'

/**
 * Nobody needs to fill in this field. Empty, it shows what holds then: «derivada numérica». What stands in it is said where the
 * answer begins: «Con densidad 1,12 g/mL.», with the label's name and unit. A list, a slider or a box is optional too: `empty`
 * is the choice or the value at which there is nothing to say, as for a 0 that is written where 0 holds anyway; for a list it is
 * the first choice, if no other is given.
 */
export function optional<Given extends FormField>(given: Given, empty = ''): Given {
  const field = controlOf(given)
  if (empty && isField(field)) field.setAttribute('placeholder', empty)
  held.set(field, empty)
  field.classList.add('is-optional')
  return given
}

/** What holds where an optional field says nothing. */
const held = new WeakMap<Element, string>()

/** The fields whose text is drawn in the question above their answer. */
export const drawnInQuestion = new WeakSet<Element>()

/** Begins each answer in a pane with the optional values that it was computed with. */
export function sayOptionalValues(pane: HTMLElement): void {
  const fields = pane.getElementsByClassName('is-optional') as HTMLCollectionOf<HTMLInputElement>
  const said = pane.getElementsByClassName('given')
  const answered = new WeakMap<Element, string>()
  const sentences = new WeakMap<Element, HTMLElement>()

  function say(answer: Element, given: HTMLInputElement[]) {
    const sentence = sentences.get(answer) ?? h('p.note.given')
    sentences.set(answer, sentence)
    // What is being written now is for the next answer.
    for (const field of given.filter((field) => !field.closest('[data-edited]'))) {
      answered.set(field, shownValue(field))
    }
    // What is wrong in one field has to do with that field alone.
    const isError =
      answer.querySelector('[role="alert"]:not([hidden])') !== null &&
      pane.querySelector('[aria-invalid="true"]') !== null
    const isEmpty = answer.contains(sentence) && answer.textContent === sentence.textContent
    const counting = given.filter((field) => answered.get(field) && !drawnInQuestion.has(field))
    const gone = given.filter((field) => !answered.get(field) && isDoubtful(field) && lostValue(field))
    const named = (fields: HTMLInputElement[], text: (field: HTMLInputElement) => string) =>
      fields.map((field) => namedValue(labelOf(field), text(field), isSlider(field)))
    const told = [
      ...(counting.length ? [withGiven(named(counting, (field) => answered.get(field)!))] : []),
      ...(gone.length ? [`Ya sin ${listed(named(gone, lostValue))}.`] : []),
    ]
    const text = isError || isEmpty ? '' : told.join(' ')
    if (sentence.textContent !== text) sentence.textContent = text
    if (!text) sentence.remove()
    else if (answer.firstChild !== sentence) answer.prepend(sentence)
  }

  new MutationObserver((changes) => {
    if (!fields.length && !said.length) return
    const answers = new Map<Element, HTMLInputElement[]>()
    for (const field of fields) {
      const answer = answerTo(field, pane)
      if (answer) answers.set(answer, [...(answers.get(answer) ?? []), field])
    }
    // Another form has taken the place of the one that it was of.
    for (const sentence of [...said]) if (!answers.has(sentence.parentElement!)) sentence.remove()
    for (const [answer, given] of answers) {
      const isNew = changes.some(
        ({ target, addedNodes }) =>
          (answer.contains(target) && target !== sentences.get(answer)) ||
          [...addedNodes].some((node) => node.contains(answer)),
      )
      if (!isNew || !answer.textContent || answer.matches('[data-stale]')) continue
      say(
        answer,
        given.filter((field) => isOffered(field, pane)),
      )
    }
  }).observe(pane, { childList: true, subtree: true })
}

/** The nearest answer: a pane may hold several forms. */
function answerTo(field: Element, pane: Element): Element | undefined {
  for (let around = field.parentElement; around && pane.contains(around); around = around.parentElement) {
    const answer = [...around.querySelectorAll('.tg-out, [aria-live]')].find((el) => !el.contains(field))
    if (answer) return answer
  }
  return undefined
}

function isOffered(field: Element, pane: Element) {
  const hidden = field.closest('[hidden]')
  return !hidden || hidden.contains(pane)
}

/** Empty where it says nothing, or was refused. */
const shownValue = (field: HTMLInputElement | HTMLSelectElement): string =>
  field.ariaInvalid === 'true' || field.value.trim() === held.get(field)
    ? ''
    : asShown(field, sliderTexts.get(field) ?? field.value)

const lostValue = (field: HTMLInputElement | HTMLSelectElement): string =>
  asShown(field, lost.get(field) ?? '')

/** How a sentence names what a field holds or held. A box is its own value. */
function asShown(field: HTMLInputElement | HTMLSelectElement, value: string): string {
  const empty = held.get(field)
  if (field instanceof HTMLSelectElement) {
    const { text = '', index = 0 } = [...field.options].find((option) => option.value === value) ?? {}
    return value && (empty ? text !== empty : index) ? inSentence(text) : ''
  }
  if (field.type === 'checkbox') return field.checked ? labelOf(field) : ''
  // «máx. 0,50» is 0,50.
  const lines = value.replace(/^m[áí][xn]\. /, '').split(/\s*\n\s*/)
  const text = lines.filter(Boolean).join('; ').trim()
  // Where points stand, 2,3 is not 2.3.
  return field.dataset.holds === 'points' && !/[;(]|,\s/.test(text) ? text.replaceAll(',', ', ') : text
}

/** Beside an amount may stand its unit, or a list of its units. */
function labelOf(field: HTMLInputElement) {
  const label = field.labels?.[0]
  // All that is written beside a box is its name.
  if (field.type === 'checkbox') return (label?.textContent || field.ariaLabel || '').trim()
  const text = label?.firstElementChild?.textContent
  const units = [...(label?.querySelectorAll('select') ?? [])].filter((list) => list !== (field as Element))
  const beside = field.nextElementSibling
  return [
    (text || field.ariaLabel || '').trim(),
    ...units.map((list) => `(${list.selectedOptions[0]?.text})`),
    ...(beside instanceof HTMLSpanElement && beside.textContent ? [`(${beside.textContent})`] : []),
  ].join(' ')
}

/**
 * densidad (g/mL) and 1,12 make «densidad 1,12 g/mL», v₀ (m/s) and 2 «v₀ = 2 m/s»; f'(x) = stands before its formula. On a
 * slider, or behind a word, a capital is a symbol, not an element, and may be explained: L, a la pantalla (m). The word behind a symbol explains it,
 * too: σ (desviación).
 */
function namedValue(label: string, value: string, isMeasure: boolean): string {
  const [, whole = label, remark = ''] = /^(?:.+ = )?(.+?)(?: \(([^()]+)\))?$/.exec(label) ?? []
  const name = isMeasure ? whole.replace(/, .*/, '') : whole
  // A box that says what to do is quoted: «Simplificar antes».
  if (label === value) return /^\p{L}+[aei]r\P{L}/u.test(value) ? `«${value}»` : inSentence(value)
  if (value === 'sí') return inSentence(name)
  // «Eje: eje y» is «eje y».
  if (value.startsWith(`${inSentence(name)} `)) return inSentence(value)
  const [unit = ''] = remark.split(',')
  // 150µ behind «Offset (A)» is 150 µA.
  if (/^(?:[VAFH]|Ω|Hz)$/.test(unit)) value = value.replace(/^([\d.,]+) ?([pnuµmkMG])$/u, `$1 $2${unit}`)
  const isMeasured = /\p{L}$/u.test(value) || value.endsWith(unit) || unit.includes(' ')
  const isSymbol =
    /(?:^| )(?:Δ?\p{Ll}[\p{M}\p{Lm}\p{No}′]*|\d+|\S+\)|(?<=\p{Ll}{4} )\p{Lu}|\p{Lu}₀)$/u.test(name) ||
    ((isMeasure || /^\p{Ll}{4}/u.test(unit)) && /^\p{Lu}\p{No}?$/u.test(name))
  const isExplained = isSymbol && /^\p{Ll}{4}/u.test(unit)
  // P = (1, 2) is a point; between P = 1, 2 and u = 3, 4 nobody sees where one ends.
  const isPoint = (isSymbol || name.endsWith('=')) && /^[^([{]*[,;]\s/.test(value)
  return [
    // Rab is a resistance, and no word.
    unit === 'Ω' && name.length <= 3 ? name : inSentence(name),
    isSymbol && '=',
    isPoint ? `(${value})` : value,
    !isMeasured && !isExplained && unit,
  ]
    .filter(Boolean)
    .join(' ')
    .replace(/ °$/, '°')
}

const inSentence = (text: string) =>
  text.replace(/^(?:\p{Lu}(?=\p{Ll}{2}|\p{Ll} \p{Ll})|A(?= \p{Ll}))/u, (first) =>
    first.toLocaleLowerCase('es'),
  )

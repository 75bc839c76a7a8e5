import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { controlOf, type FormField } from './belonging.ts'

/**
 * Nobody needs to fill in this field. Empty, it shows what holds then: «derivada numérica». What stands in it is said where the
 * answer begins: «Con densidad 1,12 g/mL.», with the label's name and unit.
 */
export function optional<Given extends FormField>(given: Given, empty: string): Given {
  const field = controlOf(given)
  field.setAttribute('placeholder', empty)
  field.classList.add('is-optional')
  return given
}

/** The fields whose text is drawn in the question above their answer. */
export const drawnInQuestion = new WeakSet<Element>()

/** Begins each answer in a pane with the optional values that it was computed with. */
export function sayOptionalValues(pane: HTMLElement): void {
  const fields = pane.getElementsByClassName('is-optional') as HTMLCollectionOf<HTMLInputElement>
  const answered = new WeakMap<Element, string>()
  const sentences = new WeakMap<Element, HTMLElement>()

  function say(answer: Element, given: HTMLInputElement[]) {
    const sentence = sentences.get(answer) ?? h('p.note')
    sentences.set(answer, sentence)
    // What is being written now is for the next answer.
    for (const field of given) if (!field.closest('[data-edited]')) answered.set(field, shownValue(field))
    const isError = answer.querySelector('[role="alert"]') !== null
    const counting = given.filter((field) => answered.get(field) && !drawnInQuestion.has(field))
    const values = counting.map((field) => namedValue(nameOf(field), answered.get(field)!))
    const text = values.length && !isError ? `Con ${LIST.format(values)}.` : ''
    if (sentence.textContent !== text) sentence.textContent = text
    if (!text) sentence.remove()
    else if (answer.firstChild !== sentence) answer.prepend(sentence)
  }

  new MutationObserver((changes) => {
    if (!fields.length) return
    const given = [...fields].map((field) => ({ field, answer: answerTo(field, pane) }))
    for (const answer of new Set(given.map(({ answer }) => answer))) {
      const isNew = changes.some(({ target }) => answer?.contains(target) && target !== sentences.get(answer))
      if (!answer?.textContent || !isNew || answer.matches('[data-stale]')) continue
      const own = given.filter((one) => one.answer === answer && isOffered(one.field, pane))
      say(
        answer,
        own.map(({ field }) => field),
      )
    }
  }).observe(pane, { childList: true, subtree: true })
}

const LIST = new Intl.ListFormat('es')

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

const shownValue = (field: HTMLInputElement | HTMLSelectElement) =>
  field instanceof HTMLSelectElement && field.value ? field.selectedOptions[0]!.text : field.value.trim()

const nameOf = (field: HTMLInputElement) =>
  (field.labels?.[0]?.firstElementChild?.textContent || field.ariaLabel || '').trim()

/** densidad (g/mL) and 1,12 make «densidad 1,12 g/mL»; f'(x) = stands before its formula. */
export function namedValue(label: string, value: string): string {
  const [, name = label, unit] = /^(.+?) \(([^()]+)\)$/.exec(label) ?? []
  const inSentence = name.replace(/^\p{Lu}(?=\p{Ll})/u, (first) => first.toLocaleLowerCase('es'))
  return [inSentence, value, unit].filter(Boolean).join(' ')
}

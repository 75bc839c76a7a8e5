import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { controlOf, type FormField } from './belonging.ts'

/**
 * Nobody needs to fill in this field. Empty, it shows what holds then: «derivada numérica»; a list has a choice for that. What
 * stands in it is said where the answer begins: «Con densidad 1,12 g/mL.», with the label's name and unit.
 */
export function optional<Given extends FormField>(given: Given, empty?: string): Given {
  const field = controlOf(given)
  if (empty) field.setAttribute('placeholder', empty)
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
    const values = counting.map((field) => namedValue(labelOf(field), answered.get(field)!))
    const text = values.length && !isError ? `Con ${LIST.format(values)}.` : ''
    if (sentence.textContent !== text) sentence.textContent = text
    if (!text) sentence.remove()
    else if (answer.firstChild !== sentence) answer.prepend(sentence)
  }

  new MutationObserver((changes) => {
    if (!fields.length) return
    const answers = new Map<Element, HTMLInputElement[]>()
    for (const field of fields) {
      const answer = answerTo(field, pane)
      if (answer) answers.set(answer, [...(answers.get(answer) ?? []), field])
    }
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

/** Beside an amount may stand a list of its units. */
function labelOf(field: HTMLInputElement) {
  const label = field.labels?.[0]
  const name = (label?.firstElementChild?.textContent || field.ariaLabel || '').trim()
  const units = [...(label?.querySelectorAll('select') ?? [])].filter((list) => list !== (field as Element))
  return [name, ...units.map((list) => `(${shownValue(list)})`)].join(' ')
}

/** densidad (g/mL) and 1,12 make «densidad 1,12 g/mL»; f'(x) = stands before its formula. */
function namedValue(label: string, value: string): string {
  const [, name = label, unit] = /^(.+?) \(([^()]+)\)$/.exec(label) ?? []
  const inSentence = name.replace(/^\p{Lu}(?=\p{Ll}{2})/u, (first) => first.toLocaleLowerCase('es'))
  const isMeasured = /\p{L}$/u.test(value)
  return [inSentence, value, !isMeasured && unit].filter(Boolean).join(' ')
}

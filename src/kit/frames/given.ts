import { unitWrittenIn } from '../../engines/typed/numbers.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { sliderTexts } from '../../shell/writing/slider.ts'
import type { FieldOrList } from './form-field.ts'
import { forgetGoneTexts, goneTexts, noteQuestion } from './only-latest.ts'

interface Saying {
  /** Its short name, where its label is too long or says something else; or that of what is chosen there. */
  name?: string | (() => string)
  /** What it holds, where its text alone doesn't tell: «L1, 8 datos». Empty: nothing. Undefined: its text. */
  value?(): string | undefined
  /** Its unit, where none stands beside it. */
  unit?(): string
  /** What it counts as while it is empty. */
  empty?: string
  /** What no longer counts beside it, as the amounts of what an equation no longer has. */
  gone?(): string[]
}
const sayings = new WeakMap<Element, Saying>()

/**
 * How an answer that begins with what it was computed with tells of a field; also of something else in the form, as the cells of a
 * matrix: «A 3×3». A box, which mostly dresses a drawing, is only told of with this.
 */
export function saidAs<Given extends HTMLElement>(given: Given, saying: Saying): Given {
  const control = given instanceof HTMLLabelElement ? given.control! : given
  sayings.set(control, { ...sayings.get(control), ...saying })
  if (!control.matches(FIELDS)) control.dataset.said = ''
  return given
}

/** No answer begins with this one: it says it itself, or doesn't depend on it, as on a switch of the drawing. */
export const unsaid = <Given extends HTMLElement>(given: Given): Given => saidAs(given, { value: () => '' })

/** The fields whose text is drawn in the question above their answer. */
export const drawnInQuestion = new WeakSet<Element>()

const FIELDS = ':is(input, textarea, select):not([type="radio"], [type="file"], [type="color"], .tg-sval)'
const ANSWERS = '.tg-out:not(.is-form), [aria-live]'
const GIVEN = `${FIELDS}, .segmented, [data-said]`
/** A form may be an answer later. */
const PARTS = `${GIVEN}, .tg-out, [aria-live]`
/** Switches of a drawing, examples to choose from, cells, what the question that is chosen doesn't have. */
const ASIDE = '.beside-figure, .plot, .tg-examples, .example-list, table, [role="grid"], [hidden]'

/**
 * Begins each answer in a pane with all that it was computed with, whoever wrote it and when: «R 50 Ω · L 0.5 H · f 60 Hz». It is
 * read off the form, where each field has its name and its text.
 */
export function sayWhatIsGiven(pane: HTMLElement): void {
  const answered = new WeakMap<Element, string>()
  const lines = new WeakMap<Element, HTMLElement>()
  /** With which name and unit a field was told of: what was Ka may be Kb now. */
  const told = new WeakMap<Element, readonly [name: string, unit: string]>()

  function say(answer: Element, fields: readonly FieldOrList[]) {
    const line = lines.get(answer) ?? h('p.note.given')
    lines.set(answer, line)
    // A refusal names what it refuses; an answer, only what it was computed with.
    const isRefusal = answer.querySelector('[role="alert"]') !== null
    // What is being written now is for the next answer.
    for (const field of fields)
      if (!answered.has(field) || !field.closest('[data-edited]'))
        answered.set(field, textOf(field, isRefusal))
    const given = fields.filter((field) => answered.get(field) && !drawnInQuestion.has(field))
    const pairs = given.map((field) => [nameOf(field), answered.get(field)!] as const)
    for (const field of given) told.set(field, [nameOf(field), unitOf(field)])
    const gone = fields.flatMap((field) => [
      ...(sayings.get(field)?.gone?.() ?? []),
      ...goneTexts(answered.get(field) ? [] : [field]).map(([, text]) => {
        const [name, unit] = told.get(field) ?? [nameOf(field), unitOf(field)]
        return `${name} ${withUnit(cut(text), unit)}`
      }),
    ])
    const text = JSON.stringify([pairs, gone])
    const isEmpty = answer.textContent === (answer.contains(line) ? line.textContent : '')
    if (isEmpty || text === '[[],[]]') return line.remove()
    if (line.dataset.text !== text) {
      line.dataset.text = text
      line.replaceChildren(
        ...pairs.flatMap(([name, value], at) => [
          at ? ' · ' : '',
          // A long value may break: it would take rows of its own.
          h(value.length > MOST_SIGNS / 2 ? 'span' : 'span.whole', {}, `${name} `, h('b', {}, value)),
        ]),
        gone.length ? `${pairs.length ? '. ' : ''}Ya no cuenta: ${gone.join(', ')}.` : '',
      )
    }
    if (answer.firstChild !== line) answer.prepend(line)
  }

  pane.addEventListener('input', forgetGoneTexts, true)
  pane.addEventListener(
    'click',
    (event) => {
      const button = (event.target as Element).closest('button')
      if (button) noteQuestion()
      // An example that is loaded writes in all fields.
      if (button?.closest('.tg-examples')) forgetGoneTexts(event)
    },
    true,
  )
  /** Kept while the form does: a drag writes an answer at each frame, often beside thousands of parts of formulas. */
  let parts: FieldOrList[] | undefined
  function followForm(changes: readonly MutationRecord[]) {
    if (changes.some(changesForm)) parts = undefined
  }
  const observer = new MutationObserver((changes) => {
    followForm(changes)
    parts ??= [...pane.querySelectorAll<FieldOrList>(PARTS)]
    const isNew = (answer: Element) =>
      !answer.matches('[data-stale]') &&
      changes.some(
        ({ target, addedNodes }) =>
          (answer.contains(target) && !lines.get(answer)?.contains(target)) ||
          [...addedNodes].some((node) => node.contains(answer)),
      )
    const answers = parts.filter((part) => part.matches(ANSWERS))
    const changed = new Set<Element>(answers.filter(isNew))
    if (!changed.size) return
    const given = new Map<Element, FieldOrList[]>()
    for (const field of parts) {
      if (!field.matches(GIVEN)) continue
      // A section with an answer of its own may stand beside a drawing.
      const aside = field.closest(`${ASIDE}, .own-answer`)
      if (aside?.matches(ASIDE) && !aside.contains(pane)) continue
      const answer = answerTo(field, answers)
      if (answer && changed.has(answer)) given.set(answer, [...(given.get(answer) ?? []), field])
    }
    for (const [answer, fields] of given) say(answer, fields)
    // The lines themselves are no news.
    observer.takeRecords()
  })
  observer.observe(pane, { childList: true, subtree: true })
  skips.set(pane, () => followForm(observer.takeRecords()))
}
const skips = new WeakMap<Element, () => void>()

const changesForm = ({ addedNodes, removedNodes }: MutationRecord) =>
  [...addedNodes, ...removedNodes].some(
    (node) => node instanceof Element && (node.matches(PARTS) || node.querySelector(PARTS)),
  )

/** Tells that what was just written in a pane answers nothing new: the numbers of a simulation change ten times a second. */
export const skipRunningNumbers = (page: Element): void => skips.get(page.closest('[role="tabpanel"]')!)?.()

/** The nearest one: a pane may hold several forms. */
function answerTo(field: Element, answers: readonly Element[]): Element | undefined {
  const others = answers.filter((answer) => !answer.contains(field))
  let around = field.parentElement
  while (around && others.length) {
    const answer = others.find((one) => around!.contains(one))
    if (answer) return answer
    around = around.parentElement
  }
  return undefined
}

function textOf(field: FieldOrList, isRefusal: boolean): string {
  const own = sayings.get(field)?.value?.()
  if (own !== undefined) return own
  // What the form has found stands there and is no datum.
  if ((field.ariaInvalid === 'true' && !isRefusal) || field.dataset.found !== undefined) return ''
  if (field.type === 'checkbox') return field.checked && sayings.has(field) ? 'sí' : ''
  if (field.matches('.segmented')) return field.querySelector('[aria-pressed="true"]')?.textContent ?? ''
  if (field instanceof HTMLSelectElement) {
    // A label around an amount and its unit is that of the amount.
    const isBesideAmount = (field.closest('label')?.control ?? field) !== field
    return field.value && !isBesideAmount ? field.selectedOptions[0]!.text : ''
  }
  const text = (sliderTexts.get(field) ?? (field.value.trim() || (sayings.get(field)?.empty ?? '')))
    .trim()
    .split(/\s*\n\s*/)
    .join('; ')
  return text && withUnit(cut(text), unitOf(field))
}

/** What somebody typed may be long. */
export const cut = (text: string) => (text.length > MOST_SIGNS ? `${text.slice(0, MOST_SIGNS)}…` : text)
const MOST_SIGNS = 48

/** 50 in «R (Ω)» is 50 Ω, and 150µ in «I (A)» 150 µA. What has a unit of its own keeps it. */
export function withUnit(text: string, unit: string): string {
  const [, number, prefix] = /^([\d.,]+) ?([pnuµmkMG])$/u.exec(text) ?? []
  if (prefix && /^(?:[VAFHWJ]|Ω|Hz)$/.test(unit)) return `${number} ${prefix}${unit}`
  // 40°30' and π/6 have their own, whatever is chosen beside them.
  const angle = unit === '°' || unit === 'rad' ? unitWrittenIn(text) : undefined
  if (angle === 'rad' && !/rad/i.test(text)) return `${text} rad`
  if (!unit || angle || text.endsWith(unit) || /(?!π)[\p{L}°%€$]$/u.test(text)) return text
  return unit === '°' ? `${text}°` : `${text} ${unit}`
}

function nameOf(field: FieldOrList): string {
  const own = sayings.get(field)?.name
  return typeof own === 'function' ? own() : (own ?? labelOf(field)[0])
}

/** Its label, «R (Ω)» or «σ (conocida)», and what explains that. */
function labelOf(field: FieldOrList): [name: string, remark: string] {
  const label = field.labels?.[0]
  const written =
    field.type === 'checkbox' ? label : label?.querySelector(':scope > :first-child:not(.tg-tex)')
  const text = (written?.textContent || field.ariaLabel || '').trim()
  const [, name = text, remark = ''] = /^(?:= )?(.+?)(?: \(([^()]+)\))?(?: *[=:])?$/s.exec(text) ?? []
  return [name, remark]
}

/** What is chosen beside a number, or stands there, or in brackets behind its name. */
function unitOf(field: FieldOrList): string {
  const own = sayings.get(field)?.unit
  if (own) return own()
  const beside = [...(field.labels?.[0]?.querySelectorAll('select') ?? [])].find(
    (one) => one !== (field as Element),
  )
  if (beside) return beside.selectedOptions[0]?.text ?? ''
  const next = field.nextElementSibling
  if (next instanceof HTMLSpanElement && !next.matches('.tg-sval')) return next.textContent
  const [name, remark] = labelOf(field)
  // A word behind a symbol explains it.
  return / /.test(remark) || (name.length < 4 && /^\p{L}{4}/u.test(remark)) ? '' : remark
}

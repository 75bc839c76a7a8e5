import { isFollower, isTravelling } from '../undo/typing.ts'
import { nameOf } from '../undo/written.ts'
import { isField, isWrittenOver } from './field.ts'

/**
 * What was written for the problem at hand, by the names of the fields, for a form may build them anew. Fields that are written one after
 * the other are one problem, in whatever order. Where one that was answered is written over, the next one has begun: with it, or with
 * the first that was written after the last answer, or with what was written above it since it was answered, for a form is filled in
 * from above, and some answer after each field.
 */
const problems = new WeakMap<Element, Map<string, Writing>>()

interface Writing {
  field: HTMLElement
  /** When it was written, and when its form answered it. */
  at: number
  asked?: number
  /** Somebody asked for that answer: the form didn't give it by itself. */
  isSettled?: true
  /** What its form answered until then; of a correction, `before` knows it. */
  answer: string
  isBegun: boolean
  /** Another problem has begun since it was answered. It may still count there. */
  isOver?: true
  /** How it stood before it was corrected: what is taken away sign by sign makes way for another text. */
  before?: Writing
}

/**
 * What may be of the last problem as well as of this one: who corrects a value before the answer, begins with the last field, or asks after
 * each, types the same as who begins another problem. Whether it counts or not is said.
 */
const doubtful = new WeakMap<Element, Set<HTMLElement>>()

/** Counts what is written and asked. */
let now = 0

/** Whether somebody has written in it for the problem at hand. */
export function isOfThisProblem(field: HTMLElement): boolean {
  const written = writtenBeside(field)
  const writing = written.get(nameIn(written, field))
  return writing !== undefined && !writing.isOver && !isEmpty(field)
}

/** Whether nobody can tell if what stands or stood in it was written for this problem. */
export const isDoubtful = (field: HTMLElement): boolean => doubtful.get(formOf(field))?.has(field) ?? false

/** Any of these may be of the last problem, for they are more than one has. */
export function noteDoubt(fields: readonly HTMLElement[]): void {
  for (const field of fields) {
    const form = formOf(field)
    doubtful.set(form, (doubtful.get(form) ?? new Set()).add(field))
  }
}

/** Whether nothing was written in its form since. */
export function isWrittenLast(field: HTMLElement): boolean {
  const written = writtenBeside(field)
  return [...written.keys()].at(-1) === nameIn(written, field)
}

/** Started once, by the shell, before any form hears of what is written. */
export function watchProblems(): void {
  const on = (type: string, listener: (event: Event) => void) =>
    document.addEventListener(type, listener, { capture: true, passive: true })
  on('beforeinput', (event) => {
    const { target } = event
    const isEnter = (event as InputEvent).inputType === 'insertLineBreak'
    if (isField(target) && !isEnter && !isFollower && !isTravelling) write(target, isWrittenOver(target))
  })
  on('input', ({ target }) => {
    if (!(target instanceof HTMLElement)) return
    const written = writtenBeside(target)
    const name = nameIn(written, target)
    const isErased = isEmpty(target) && written.get(name)?.isBegun && written.get(name)?.before
    // What a form empties, or a step back brings, is not of this problem.
    if (isField(target) && (isTravelling || (isEmpty(target) && !isErased))) written.delete(name)
    const isChoice = target instanceof HTMLSelectElement
    if (isChoice && !isFollower && !isTravelling) write(target, true)
    const writing = written.get(nameIn(written, target))
    if (writing) writing.isBegun = false
  })
}

/** Somebody asks for the answer to what stands in a form. */
export function noteAsking(form: HTMLElement): void {
  noteAnswering(form)
  for (const writing of writtenBeside(form).values()) writing.isSettled = true
}

/** A form answers by itself, after each field. */
export function noteAnswering(form: HTMLElement): void {
  now++
  for (const writing of writtenBeside(form).values()) {
    if (writing.isOver) continue
    writing.asked ??= now
    delete writing.before
  }
}

function write(field: HTMLElement, isAnother: boolean) {
  const written = writtenBeside(field)
  const name = nameIn(written, field)
  const last = written.get(name)
  const old = last?.before ?? last
  // A notebook's answers are long: they are read once for each text, not at each key.
  const answer = isAnother ? answerBeside(field) : ''
  // Some forms answer without being asked.
  const isNews = (writing: Writing) => answer !== '' && answer !== writing.answer
  for (const writing of written.values())
    if (writing.field instanceof HTMLSelectElement && isNews(writing)) writing.asked ??= writing.at
  const isAnswered = !old || old.isOver || old.asked || isNews(old)
  // The editor of formulas announces a sign twice, and writes a number over with its next digit. It tells of one that was taken away
  // when the next one may have been typed already.
  if (isAnother && isAnswered && (!last?.isBegun || last.before)) beginNext(field, old)
  doubtful.get(formOf(field))?.delete(field)
  // The one written last stands last.
  written.delete(name)
  written.set(name, { field, at: ++now, answer, isBegun: true, before: isAnother ? undefined : old })
}

/** The next problem begins with that field, in place of `old`, which stood there: tells what is over, and what nobody can tell. */
function beginNext(field: HTMLElement, old: Writing | undefined) {
  const unsure = new Set<HTMLElement>()
  // What was left out of the last problem, as the n of an example, may begin the next one, too.
  const wasOver = !old || old.isOver
  for (const writing of writtenBeside(field).values()) {
    const isSince = writing.at > (old?.asked ?? old?.at ?? 0)
    if (writing.isOver) {
      // What this one may need was left behind by a value that was written for it, too.
      if (old && isSince && isDoubtful(writing.field)) unsure.add(writing.field)
      continue
    }
    // In a form that answers after each field, the next problem may be written from below.
    const isDone = wasOver ? writing.isSettled : writing.asked || !old.asked
    if (!isDone) continue
    if (isSince) unsure.add(writing.field)
    // What is written for the first time may have been left for the end.
    const isOnTheWay = !old || (isSince && isAbove(writing.field, field))
    if (isOnTheWay) continue
    writing.isOver = true
    delete writing.before
  }
  doubtful.set(formOf(field), unsure)
}

const isEmpty = (field: HTMLElement) => isField(field) && !field.value

/** What the form that it stands in answers now. */
const answerBeside = (field: HTMLElement): string =>
  [...formOf(field).querySelectorAll('.tg-out, [aria-live]')].map(({ textContent }) => textContent).join('')

const isAbove = (one: Node, other: Node) =>
  one.isConnected && Boolean(one.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING)

/** The name under which it was written: y = f(x) is x = f(y) once it holds a function of y. */
const nameIn = (written: Map<string, Writing>, field: HTMLElement): string =>
  [...written].find(([, writing]) => writing.field === field)?.[0] ?? nameOf(field)

function writtenBeside(field: HTMLElement): Map<string, Writing> {
  const form = formOf(field)
  const written = problems.get(form) ?? new Map()
  problems.set(form, written)
  return written
}

const formOf = (field: HTMLElement): Element =>
  field.closest('[role=dialog], [role=tabpanel], .app-host') ?? document.body

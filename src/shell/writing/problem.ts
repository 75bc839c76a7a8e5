import { isFollower, isTravelling } from '../undo/typing.ts'
import { nameOf } from '../undo/written.ts'
import { type Field, isField, isWhole } from './field.ts'

/**
 * What was written for the problem at hand, by the names of the fields, for a form may build them anew, and whether an answer was asked
 * for since. Fields that are written one after the other are one problem, in whatever order. Where one of them is written over, the next
 * one has begun: with it, or with the first that was written after the last answer, or with what was written above it since, for a
 * form is filled in from above, and some ask for an answer after each field.
 */
const problems = new WeakMap<Element, Map<string, Writing>>()

interface Writing {
  field: HTMLElement
  isAnswered: boolean
  isBegun: boolean
}

/** Whether somebody has written in it for the problem at hand. */
export function isOfThisProblem(field: HTMLElement): boolean {
  const written = writtenBeside(field)
  return written.has(nameIn(written, field))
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
    // What a form empties, or a step back brings, is not of this problem.
    if (isField(target) && (!target.value || isTravelling)) written.delete(nameIn(written, target))
    const isChoice = target instanceof HTMLSelectElement
    if (isChoice && !isFollower && !isTravelling) write(target, true)
    // Forms answer a choice at once, but a dialog waits until it is asked.
    const isAnswered = isChoice && !target.closest('[role=dialog]')
    const writing = written.get(nameIn(written, target))
    if (writing) Object.assign(writing, { isBegun: false, isAnswered })
  })
}

/**
 * Whether what comes next, as `beforeinput` tells, begins another text, and doesn't go on in the one that stands there. In a field
 * that nobody is in, an app writes a number out.
 */
export const isWrittenOver = (field: Field): boolean =>
  !field.value || (field === document.activeElement && isWhole(field))

/** Somebody asks for the answer to what stands in a form. */
export function noteAsking(form: HTMLElement): void {
  for (const writing of writtenBeside(form).values()) writing.isAnswered = true
}

function write(field: HTMLElement, isAnother: boolean) {
  const written = writtenBeside(field)
  const name = nameIn(written, field)
  const last = isAnother && written.get(name)
  // The editor of formulas announces a sign twice, and writes a number over with its next digit.
  if (last && !last.isBegun) {
    let isSince = false
    for (const [other, writing] of written) {
      const isOnTheWay = isSince && isAbove(writing.field, field)
      if (!isOnTheWay && (writing.isAnswered || !last.isAnswered)) written.delete(other)
      isSince ||= writing === last
    }
  }
  // The one written last stands last.
  written.delete(name)
  written.set(name, { field, isAnswered: false, isBegun: true })
}

const isAbove = (one: Node, other: Node) =>
  one.isConnected && Boolean(one.compareDocumentPosition(other) & Node.DOCUMENT_POSITION_FOLLOWING)

/** The name under which it was written: y = f(x) is x = f(y) once it holds a function of y. */
const nameIn = (written: Map<string, Writing>, field: HTMLElement): string =>
  [...written].find(([, writing]) => writing.field === field)?.[0] ?? nameOf(field)

function writtenBeside(field: HTMLElement): Map<string, Writing> {
  const form = field.closest('[role=dialog], [role=tabpanel], .app-host') ?? document.body
  const written = problems.get(form) ?? new Map()
  problems.set(form, written)
  return written
}

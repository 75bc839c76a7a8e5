import { isTextField, rewrite, type TextField } from '../ui/text-field.ts'
import { type Field, isMathField } from '../writing/field.ts'
import type { Direction } from './record-steps.ts'

/** A run of typing, or of deleting, in one field. A formula remembers its texts by itself. */
interface Run {
  field: Field
  was: string
  is: string
}

let runs: Record<Direction, Run[]> = { undo: [], redo: [] }
/** What each plain field held before the event that is under way. */
const held = new WeakMap<TextField, string>()
let isRunOver = true
let isTravelling = false

/**
 * Remembers what is written in the fields of the page, whatever keyboard it comes from. `onRun` is called before anybody
 * else hears of a run's first sign. Started once, by the shell.
 */
export function watchTyping(onRun: () => void): void {
  const on = (type: string, listener: (event: Event) => void) =>
    document.addEventListener(type, listener, { capture: true, passive: true })
  // Of an edit that is made in another way, this one has been told already.
  const hold = ({ target, defaultPrevented }: Event) =>
    isTextField(target) && !defaultPrevented && held.set(target, target.value)
  const endRun = () => {
    isRunOver = true
  }
  on('focusin', hold)
  on('beforeinput', hold)
  // The keypad writes, too.
  on('pointerdown', ({ target }) => (target as Element).closest('.keypad') || endRun())
  // Its app may still complete the text.
  on('change', () => setTimeout(endRun))
  on('input', ({ target }) => {
    if (isTravelling) return
    // A formula tells a moment later, when what was written may have been taken back.
    if (isMathField(target) && !target.canRedo()) note({ field: target, was: '', is: '' }, onRun)
    if (!isTextField(target)) return
    const was = held.get(target) ?? ''
    const is = target.value
    held.set(target, is)
    if (was !== is) note({ field: target, was, is }, onRun)
  })
}

/** It has become a step of its app, or belongs to what came before one. */
export function forgetTyping(): void {
  runs = { undo: [], redo: [] }
}

/** Takes back what was typed last, or types it again. False when there is nothing of it. */
export function travelTyping(direction: Direction): boolean {
  const run = runs[direction].pop()
  if (!run) return false
  const { field } = run
  const isFormula = isMathField(field)
  const isGone = !field.isConnected || !field.checkVisibility()
  if (isGone || (isFormula && !(direction === 'undo' ? field.canUndo() : field.canRedo())))
    return travelTyping(direction)
  isTravelling = true
  field.focus()
  if (isFormula) {
    field.executeCommand(direction)
    runs[direction].push(run)
  } else rewrite(field, direction === 'undo' ? run.was : run.is)
  isTravelling = false
  isRunOver = true
  const others = runs[direction === 'undo' ? 'redo' : 'undo']
  if (!isFormula || others.at(-1) !== run) others.push(run)
  return true
}

function note(run: Run, onRun: () => void) {
  const last = runs.undo.at(-1)
  const goesOn = last?.field === run.field && (isMathField(run.field) || !isRunOver)
  if (goesOn && isDeletion(last) === isDeletion(run)) last.is = run.is
  else {
    onRun()
    runs.undo.push(run)
  }
  runs.redo = []
  isRunOver = run.is.endsWith('\n')
}

/** Whether nothing was written, only taken away. */
function isDeletion({ was, is }: Run): boolean {
  let [start, end] = [0, 0]
  while (start < is.length && was[start] === is[start]) start++
  while (end < is.length - start && was.at(-1 - end) === is.at(-1 - end)) end++
  return was !== is && start + end === is.length
}

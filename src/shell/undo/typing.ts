import type { Direction } from '../records/steps.ts'
import { fire, isTextField, moveCaret, rewrite, selectionOf, type TextField } from '../ui/text-field.ts'
import { type Field, isMathField } from '../writing/field.ts'
import { isSlider, sliderFields } from '../writing/slider.ts'
import {
  choiceAt,
  choose,
  contentOf,
  contentsIn,
  findControl,
  isChanged,
  isPlainField,
  nameControl,
  type Rewriting,
  type Written,
} from './written.ts'

/** A run of typing or of deleting in one field, or of moving a slider on. A formula remembers its texts by itself. */
interface Run extends Rewriting {
  field: Field
  /** Nothing was written, only taken away. */
  isDeletion?: boolean
  /** It was left, or sent with Enter: its app has made of it what it makes of it. */
  isDone?: boolean
  /** It stands there again, after something else had been put in its place. */
  isBack?: boolean
}

let runs: Record<Direction, Run[]> = { undo: [], redo: [] }
/** What each plain field held before the event that is under way, and what was selected of it. */
const held = new WeakMap<TextField, ReturnType<typeof stateOf>>()
/** The choice that was last pointed at, and what all controls of its app held before. */
let choice: { control: HTMLElement; was: Map<HTMLElement, string> } | undefined
let isRunOver = true
let isTravelling = false
/** Whether what is being written is no typing, but the way back or forth. */
export const isTakenBack = (): boolean => isTravelling

/**
 * Remembers what is written in the fields of the page, whatever keyboard it comes from. `onRun` is called before anybody
 * else hears of a run's first sign. Started once, by the shell.
 */
export function watchTyping(onRun: () => void): void {
  const on = (type: string, listener: (event: Event) => void) =>
    document.addEventListener(type, listener, { capture: true, passive: true })
  // Of an edit that is made in another way, this one has been told already.
  const hold = ({ target, defaultPrevented }: Event) =>
    isPlainField(target) && !defaultPrevented && held.set(target, stateOf(target))
  for (const type of ['focusin', 'beforeinput', 'pointerdown', 'keydown']) on(type, hold)
  const point = ({ type, target }: Event) => {
    const root = (target as Element).closest('.app-host')
    if (!root || (type === 'focusin' && choice && isChanged(choice.control, choice.was))) return
    const control = choiceAt(target as Element)
    choice = control && { control, was: contentsIn(root) }
  }
  for (const type of ['focusin', 'pointerdown', 'keydown']) on(type, point)
  on('pointerdown', ({ target }) => {
    // The keypad writes, too.
    isRunOver ||= !(target as Element).closest('.keypad')
  })
  // Its app may still complete the text, or refuse it. A slider tells of a change at every step.
  on('change', ({ target }) => isTravelling || isSlider(target) || setTimeout(endRun))
  on('input', ({ target }) => {
    if (isTravelling) return
    // A formula tells a moment later, when what was written may have been taken back.
    if (isMathField(target) && !target.canRedo()) note({ field: target, was: '', is: '', behind: 0 }, onRun)
    if (!isPlainField(target) || isFollowing(target)) return
    const [before, now] = [held.get(target) ?? stateOf(target), stateOf(target)]
    held.set(target, now)
    if (before.text === now.text) return
    const run = {
      field: target,
      was: before.text,
      is: now.text,
      behind: Math.min(before.behind, now.behind),
      isDeletion: isTextField(target) && now.start <= before.start && now.text.length < before.text.length,
    }
    note(run, onRun)
  })
}

/** It has become a step of its app, or belongs to what came before one. */
export function forgetTyping(): void {
  runs = { undo: [], redo: [] }
}

/** Lets go of the fields that are no longer on the page. */
export function forgetGone(): void {
  const there = (list: Run[]) => list.filter(({ field }) => field.isConnected)
  runs = { undo: there(runs.undo), redo: there(runs.redo) }
}

/** Takes back what was typed last, or types it again: the run, or none when there is nothing of it. */
export function travelTyping(direction: Direction): Run | undefined {
  const run = runs[direction].pop()
  if (!run) return undefined
  const others = runs[direction === 'undo' ? 'redo' : 'undo']
  const { field } = run
  if (!field.isConnected || !field.checkVisibility()) return travelTyping(direction)
  if (isMathField(field)) {
    if (!(direction === 'undo' ? field.canUndo() : field.canRedo())) return travelTyping(direction)
    travel(field, () => field.executeCommand(direction))
    runs[direction].push(run)
    if (others.at(-1) !== run) others.push(run)
    return run
  }
  if (direction === 'undo' && field.value !== run.is && !run.isBack) {
    // Something else has been put in its place since, such as an example: that goes first.
    runs.undo.push({ ...run, isBack: true })
    const later = { ...run, was: run.is, is: field.value, behind: 0 }
    write(field, later, direction)
    others.push(later)
    return later
  }
  write(field, run, direction)
  others.push(run)
  return run
}

/** What has been chosen last in an app, or written in a plain field. */
export function writtenIn(root: ParentNode): Written | undefined {
  if (choice && isChanged(choice.control, choice.was)) {
    const { control, was } = choice
    choice.was = contentsIn(root)
    const [made, ...followers] = [control, ...was.keys()].flatMap((one) => {
      const named = isChanged(one, was) && nameControl(one, root)
      return named ? { ...named, was: was.get(one)!, is: contentOf(one), behind: 0 } : []
    })
    return made && { ...made, followers }
  }
  const field = runs.undo.at(-1)?.field
  const named = isPlainField(field) && nameControl(field, root)
  if (!named) return undefined
  const own = runs.undo.filter((run) => run.field === field)
  return { ...named, was: own[0]!.was, is: field.value, behind: Math.min(...own.map(({ behind }) => behind)) }
}

/** Writes or chooses the other value, as a person would; false when its control is not there, or holds something else. */
export function rewriteIn(root: ParentNode, written: Written, direction: Direction): boolean {
  const control = findControl(root, written)
  const [from, to] = direction === 'undo' ? [written.is, written.was] : [written.was, written.is]
  if (!control || contentOf(control) !== from || isDraft(control)) return false
  if (isPlainField(control)) write(control, { ...written, isDone: true }, direction)
  else choose(control, to)
  choice = undefined
  // A planet brings its orbit; "Personalizado" doesn't bring back the one that was there before.
  for (const follower of written.followers ?? []) rewriteIn(root, follower, direction)
  return true
}

/** Goes to where something was written; false when that is not there. */
export function returnTo(root: ParentNode, written: Written): boolean {
  const control = findControl(root, written)
  control?.focus()
  if (isPlainField(control)) moveCaret(control, control.value.length - written.behind)
  return control === document.activeElement
}

function write(field: TextField, { was, is, behind, isDone }: Omit<Run, 'field'>, direction: Direction) {
  const text = direction === 'undo' ? was : is
  travel(field, () => {
    rewrite(field, text)
    moveCaret(field, text.length - behind)
    if (isDone) fire(field, 'change')
  })
}

/** Writes something that is no new step. */
function travel(field: Field, act: () => void) {
  isTravelling = true
  field.focus()
  act()
  isTravelling = false
  isRunOver = true
}

function note(run: Run, onRun: () => void) {
  const last = runs.undo.at(-1)
  // A line that was sent has been emptied since.
  const goesOn = last?.field === run.field && (isMathField(run.field) || (!isRunOver && last.is === run.was))
  if (goesOn && last.isDeletion === run.isDeletion) {
    last.is = run.is
    last.behind = Math.min(last.behind, run.behind)
  } else {
    onRun()
    runs.undo.push(run)
  }
  runs.redo = []
  isRunOver = run.is.endsWith('\n')
}

function endRun() {
  isRunOver = true
  const last = runs.undo.at(-1)
  if (!last) return
  last.isDone = !isDraft(last.field)
  if (isMathField(last.field)) return
  last.is = last.field.value
  if (last.is === last.was) runs.undo.pop()
}

/** A line that is emptied when it is sent: it would be sent again. */
const isDraft = (field: HTMLElement) => field.dataset.draft !== undefined

/** Whether a slider only follows what is written in the field beside it. */
function isFollowing(slider: TextField): boolean {
  const field = sliderFields.get(slider)
  return Boolean(field && (field === document.activeElement || field === runs.undo.at(-1)?.field))
}

function stateOf(field: TextField) {
  const [start, end] = selectionOf(field)
  return { text: field.value, start, behind: field.value.length - end }
}

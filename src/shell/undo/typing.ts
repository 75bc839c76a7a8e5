import { forgetSentLines } from '../formula/sent-lines.ts'
import {
  fire,
  isTextField,
  moveCaret,
  rewrite,
  selectionOf,
  showValue,
  type TextField,
} from '../ui/text-field.ts'
import { type Field, isMathField, travelFormula } from '../writing/field.ts'
import { isSlider, sliderFields } from '../writing/slider.ts'
import type { Direction } from './record-steps.ts'
import {
  choiceAt,
  choose,
  contentOf,
  contentsIn,
  findControl,
  isChanged,
  isPlainField,
  type Rewriting,
  type Rewritten,
  rewritten,
  type Written,
} from './written.ts'

interface Place<Of extends Field = Field> {
  field: Of
  /** Where it was taken back: a step before it may build its tab anew. */
  place?: Rewritten
  /** Finds the tab in which that is, also when its app has been mounted anew. */
  tab?: string
}

/** A run of typing or of deleting in one field, or of moving a slider on. A formula remembers its texts by itself. */
interface Run extends Rewriting, Place {
  /** When something was written last. */
  when?: DOMHighResTimeStamp
  /** Nothing was written, only taken away. */
  isDeletion?: boolean
  /** It was left, or sent with Enter: its app has made of it what it makes of it. */
  isDone?: boolean
  /** Its app has not taken it: nothing of it is in the record. */
  isRefused?: boolean
  /** Another line was begun where it stood. */
  isSent?: boolean
  /** It stands there again, after something else had been put in its place. */
  isBack?: boolean
  /** What has been written in other fields because of it. */
  followers?: (Rewriting & Place<TextField>)[]
}

/** Between those to type again, nothing stands for a step of the app that was taken back after them. */
let runs: { undo: Run[]; redo: (Run | undefined)[] } = { undo: [], redo: [] }
/** What each plain field held before the event that is under way, and what was selected of it. */
const held = new WeakMap<TextField, ReturnType<typeof stateOf>>()
/** What was last pointed at in an app, where it is a choice, and what all controls there held before. */
let used: { choice?: HTMLElement; was: Map<HTMLElement, string> } | undefined
let isRunOver = true
/** Whether what is being written is no typing, but the way back or forth. */
export let isTravelling = false
/** Whether an app tells of a field in which nobody types. */
export let isFollower = false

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
    if (!root || (type === 'keydown' && isPlainField(target))) return
    // A slider that is pressed has moved before it gets the focus.
    if (type === 'focusin' && (isSlider(target) || (used?.choice && isChanged(used.choice, used.was)))) return
    used = { choice: choiceAt(target as Element), was: contentsIn(root) }
  }
  for (const type of ['focusin', 'pointerdown', 'keydown']) on(type, point)
  on('pointerdown', ({ target }) => {
    // The keypad writes, too.
    isRunOver ||= !(target as Element).closest('.keypad')
  })
  // Its app may still complete the text, or refuse it. A slider tells of a change at every step.
  on(
    'change',
    ({ target }) => isTravelling || isFollower || isSlider(target) || setTimeout(endRun, 0, target),
  )
  on('input', ({ target }) => {
    if (isTravelling || isFollower) return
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

/** Writes in another field, or tells of it, because of what is typed in the field `writer`: both are one step. */
export function follow(writer: HTMLElement, field: TextField, act: () => void): void {
  const was = field.value
  isFollower = true
  act()
  isFollower = false
  const run = runs.undo.findLast((run) => run.field === writer)
  if (!run || field.value === was) return
  run.followers ??= []
  const known = run.followers.find((one) => one.field === field)
  if (known) known.is = field.value
  else run.followers.push({ field, was, is: field.value, behind: 0 })
}

/** It has become a step of its app, or belongs to what came before one. A line that waits is still being written. */
export function forgetTyping(): void {
  const used = runs.undo.at(-1)?.field
  if (isMathField(used)) forgetSentLines(used)
  const isWaiting = ({ field, isSent }: Run) =>
    isDraft(field) && (field !== used || (!isMathField(field) && !isSent && field.value !== ''))
  runs = { undo: runs.undo.filter(isWaiting), redo: [] }
}

/** The lines that were sent have become steps of an app that keeps its own. */
export function forgetSent(): void {
  const isOpen = (run?: Run) => !run || !isDraft(run.field)
  runs = { undo: runs.undo.filter(isOpen), redo: runs.redo.filter(isOpen) }
}

/** A step of its app is taken back: it comes again before what was typed after it. */
export function holdTyping(): void {
  if (runs.redo.length) runs.redo.push(undefined)
}

/**
 * Takes back what was typed last, or types it again: the run, or none when there is nothing of it. A line that waits since before
 * the step `since` comes after that one, and one in another app stays as it is.
 */
export function travelTyping(direction: Direction, since = 0): Run | undefined {
  if (direction === 'undo') {
    const isNext = ({ field, when }: Run) =>
      !isDraft(field) || !field.isConnected || (when! >= since && isShown(field))
    const last = runs.undo.findLast(isNext)
    if (!last) return undefined
    runs.undo = [...runs.undo.filter((run) => run !== last), last]
  }
  const run = runs[direction].pop()
  if (!run) return undefined
  for (const one of [run, ...(run.followers ?? [])]) findAgain(one)
  const others = runs[direction === 'undo' ? 'redo' : 'undo']
  const { field } = run
  if (!field.isConnected || !isShown(field)) return travelTyping(direction, since)
  if (isMathField(field)) {
    if (!(direction === 'undo' ? field.canUndo() : field.canRedo())) return travelTyping(direction, since)
    travel(() => travelFormula(field, direction), field)
    runs[direction].push(run)
    if (others.at(-1) !== run) others.push(run)
    return run
  }
  run.place = rewritten(field, document, run)[0]
  run.tab = tabOf(field)
  if (direction === 'undo' && field.value !== run.is && !run.isBack) {
    // Something else has been put in its place since, such as an example: that goes first.
    runs.undo.push({ ...run, isBack: true })
    const later = { ...run, was: run.is, is: field.value, behind: 0 }
    write(field, run.is, 0, run.isDone)
    others.push(later)
    return later
  }
  // The focus stays: a field that is left takes its text for good.
  for (const one of run.followers ?? []) {
    one.place = rewritten(one.field, document, one)[0]
    travel(() => {
      showValue(one.field, direction === 'undo' ? one.was : one.is)
      fire(one.field, 'input')
      if (run.isDone) fire(one.field, 'change')
    })
  }
  write(field, direction === 'undo' ? run.was : run.is, run.behind, run.isDone)
  others.push(run)
  return run
}

/**
 * Opens the tab of what is to be typed again next, where its app has been mounted anew with another one open; true when it did. The
 * tab may have to load.
 */
export function openTabOfTyping(): boolean {
  const { field, tab } = runs.redo.at(-1) ?? {}
  const pane = !field?.isConnected && tab && document.querySelector(tab)
  if (!pane || pane.checkVisibility() || !pane.closest('.app-host')!.checkVisibility()) return false
  travel(() => fire(pane, 'beforematch'))
  return true
}

/** Whether a field can be seen, once the open app has opened the panel or the tab that it is in: `beforematch` asks for that. */
function isShown(field: Field): boolean {
  const isCovered = !field.checkVisibility() && field.closest('.app-host')?.checkVisibility()
  if (isCovered) travel(() => fire(field, 'beforematch'))
  return field.checkVisibility()
}

function tabOf(field: TextField): string | undefined {
  const app = field.closest<HTMLElement>('.app-host')?.dataset.app
  const tab = field.closest<HTMLElement>('[role=tabpanel]')?.dataset.tab
  return app && tab && `.app-host[data-app="${app}"] [role=tabpanel][data-tab="${tab}"]`
}

/** Its tab may have been built anew. */
function findAgain(one: Place) {
  const successor = !one.field.isConnected && one.place && findControl(document, one.place)
  if (isPlainField(successor)) one.field = successor
}

/** What a step was made with, which is the last; before it stand the texts that were refused since the step before. */
export function writtenIn(root: ParentNode): Written[] {
  const typed = [...new Set(runs.undo.map(({ field }) => field))].filter(isPlainField).flatMap((field) => {
    const own = runs.undo.filter((run) => run.field === field)
    const { isRefused, is } = own.at(-1)!
    const behind = Math.min(...own.map(({ behind }) => behind))
    const texts = { was: own[0]!.was, is: isRefused ? is : field.value, behind }
    return rewritten(field, root, texts).map((control) => ({ control, followers: [], isRefused }))
  })
  const { choice, was } = used ?? { was: new Map<HTMLElement, string>() }
  const followers = [choice ?? [], ...was.keys()].flat().flatMap((control) => {
    const texts = { was: was.get(control)!, is: contentOf(control), behind: 0 }
    return isChanged(control, was) ? rewritten(control, root, texts) : []
  })
  const isChosen = choice && isChanged(choice, was)
  const control = isChosen ? followers[0] : typed.findLast(({ isRefused }) => !isRefused)?.control
  if (used) used.was = contentsIn(root)
  // A text that was refused before the field was used again is none to go back to.
  const others = followers.filter(({ name, at }) => name !== control?.name || at !== control.at)
  return [...typed.filter(({ isRefused }) => isRefused), { control, followers: others }]
}

/** Writes or chooses the other values, as a person would; false when what was used is not there, or holds something else. */
export function rewriteIn(root: ParentNode, { control, followers }: Written, direction: Direction): boolean {
  const [from, to] = direction === 'undo' ? (['is', 'was'] as const) : (['was', 'is'] as const)
  const all = control ? [control, ...followers] : followers
  // By another unit, a field has another name.
  const named = all.map((one) => findControl(root, one))
  // What its app sets only now stays as it is, such as a phase that has drifted on.
  const wanted = contentsIn(root)
  const [first] = named
  if (!first || (wanted.has(first) && wanted.get(first) !== all[0]![from]) || isDraft(first)) return false
  const put = (control: HTMLElement, text: string, behind = 0) => {
    wanted.set(control, text)
    if (contentOf(control) === text || isDraft(control) || !control.checkVisibility()) return
    if (isPlainField(control)) write(control, text, behind, true)
    else travel(() => choose(control, text))
  }
  for (const [at, one] of all.entries()) {
    const found = named[at]?.isConnected ? named[at] : findControl(root, one)
    if (found) put(found, one[to], one.behind)
  }
  for (const [control, text] of wanted) put(control, text)
  // A value that was beyond its limit now reads as that limit.
  all[0]![to] = contentOf(first)
  used = { was: contentsIn(root) }
  return true
}

/** Goes to where something was written; false when that is not there. */
export function returnTo(root: ParentNode, written: Rewritten | undefined): boolean {
  const control = written && findControl(root, written)
  control?.focus()
  if (isPlainField(control)) moveCaret(control, control.value.length - written!.behind)
  return control === document.activeElement
}

function write(field: TextField, text: string, behind: number, isDone = false) {
  travel(() => {
    rewrite(field, text)
    moveCaret(field, text.length - behind)
    if (isDone) fire(field, 'change')
  }, field)
}

/** Writes something that is no new step. */
function travel(act: () => void, field?: Field) {
  isTravelling = true
  field?.focus()
  act()
  isTravelling = false
  isRunOver = true
}

function note(run: Run, onRun: () => void) {
  const last = runs.undo.at(-1)
  // A line that was sent has been emptied since.
  const goesOn = last?.field === run.field && (isMathField(run.field) || (!isRunOver && last.is === run.was))
  // Whoever has deleted something writes something else there.
  if (goesOn && (last.isDeletion || !run.isDeletion))
    Object.assign(last, run, {
      was: last.was,
      behind: Math.min(last.behind, run.behind),
      when: performance.now(),
    })
  else {
    if (last?.field === run.field && last.is !== run.was) last.isSent = true
    onRun()
    runs.undo.push({ ...run, when: performance.now() })
  }
  runs.redo = []
  isRunOver = run.is.endsWith('\n')
}

function endRun(target: EventTarget | null) {
  isRunOver = true
  const last = runs.undo.findLast(({ field }) => field === target)
  if (!last) return
  last.isDone = !isDraft(last.field)
  last.isRefused = last.field.ariaInvalid === 'true'
  if (isMathField(last.field)) return
  last.is = last.field.value
  if (last.is === last.was) runs.undo = runs.undo.filter((run) => run !== last)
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

import { isTextField, moveCaret, selectWord } from '../ui/text-field.ts'
import { noteLeaving, noteWriting } from './examples.ts'
import {
  continueField,
  type Field,
  forgetOldValue,
  hearWriting,
  holdsValue,
  isField,
  isLeftForPanel,
  isMathField,
  isOffered,
  isSelectedForTyping,
  isWhole,
  leaveOldValue,
  selectExample,
  selectOldValue,
} from './field.ts'
import { forgetFraction, hearInFraction } from './fraction.ts'
import { isForWords } from './phone-keyboard.ts'
import { hearsItself, makeRoom } from './room.ts'

/**
 * One rule for every field, in the apps and in the panels over them. Whoever points into it, by a tap or a click, edits his
 * own formula from the first one on; an example or one value is selected by the first tap after its answer, and the next one sets
 * the caret. Whoever comes with the tab key, or goes on typing after Enter, writes the next value. And what looks like a field can
 * be tapped anywhere. Started once, by the shell.
 */
export function watchFieldEntering(): void {
  let entered: Field | null = null
  let isTabbing = false

  const on = <Type extends keyof DocumentEventMap>(
    type: Type,
    listener: (event: DocumentEventMap[Type]) => void,
  ) => document.addEventListener(type, listener, { capture: true, passive: true })

  on('pointerdown', ({ target }) => {
    tapped = target
    // The editor of formulas lets no `mousedown` through from a finger, and takes the focus later.
    entered = isMathField(target) && !isInUse(target) ? target : null
    if (isMathField(target)) forgetOldValue(target)
    isTabbing = false
  })
  on('mousedown', ({ target }) => {
    if (!isTextField(target)) return
    const goesOn = isInUse(target)
    if (goesOn && !isSelectedForTyping(target)) return
    entered = goesOn ? null : target
    forgetOldValue(target)
    // A click inside a selection ends it only after its own event, a tap never does, and a field that was left still has its own.
    target.focus({ preventScroll: true })
    moveCaret(target, target.value.length)
  })
  on('dblclick', (event) => {
    const { target } = event
    if (isTextField(target) && !isForWords(target)) selectWord(target, event)
  })
  on('keydown', ({ key, code, shiftKey, ctrlKey, metaKey, target }) => {
    isTabbing = key === 'Tab'
    if (!isField(target)) return
    const isSelecting = (ctrlKey || metaKey) && key.toLowerCase() === 'a'
    if (isSelecting || /^(?:Arrow|Home|End)/.test(key)) forgetOldValue(target)
    // On a Spanish keyboard ^ waits for the next key.
    if (isTextField(target) && key === 'Dead' && shiftKey && code === 'BracketLeft')
      makeRoom(target, { text: '^' })
  })
  document.addEventListener(
    'beforeinput',
    (event) => {
      const { target, data, inputType } = event
      if (isTextField(target) && target.value && !isCollapsed(target) && isWhole(target)) forgetFraction()
      if (!isTextField(target) || inputType !== 'insertText' || !data) return
      if (!hearsItself(target, { text: data })) event.preventDefault()
    },
    { capture: true },
  )
  on('focusin', ({ target }) => {
    if (!(target as Element).contains(tapped as Node)) tapped = null
    pointed = null
    entered = isField(target) ? target : null
    if (isTabbing && entered) selectOldValue(entered)
  })
  window.addEventListener('input', ({ target }) => hearInFraction(target), { capture: true })
  on('input', ({ target }) => {
    if (!isField(target)) return
    hearWriting(target)
    noteWriting(target)
    if (isLive(target)) pointed = null
    // What a form empties by itself is not being written.
    if (target === document.activeElement) unfinished = target
  })
  on('change', ({ target }) => {
    if (isField(target)) leave(target)
    pointed = null
  })
  on('focusout', (event) => {
    const { target } = event
    if (!isField(target)) return
    if (!isLeftForPanel(event)) forgetFraction()
    leaveOldValue(target)
    leave(target)
  })
  on('click', ({ target }) => {
    const field = fieldAt(target)
    if (!field) return
    const isBeside = isMathField(field) && tapped !== field
    if (isBeside) continueField(field)
    // The editor of formulas takes the focus by itself only where something is drawn.
    else if (isMathField(field) && !field.hasFocus()) field.focus()
    if (isBeside || (entered === field && isCollapsed(field))) selectExample(field)
    entered = null
    pointed = field
  })
}

function leave(field: Field) {
  noteLeaving(field)
  // Whoever turns to another window goes on afterwards.
  if (document.hasFocus()) unfinished = null
}

/** Whether a tap goes on in the field that has the focus: not where it holds a value that has its answer, until it was pointed into. */
const isInUse = (field: Field) =>
  field === document.activeElement &&
  !isOffered(field) &&
  (field === pointed || (field === unfinished && !isLive(field)) || !holdsValue(field))

/** Its form answers at each key. */
const isLive = (field: Field) => field.dataset.live !== undefined

/** Somebody has pointed into it since its last answer. */
let pointed: Field | null = null

/** Whether the field in use holds a text that was neither sent nor left, or that was refused. */
export function isBeingWritten(root: Element): boolean {
  const field = document.activeElement
  if (!isField(field) || !root.contains(field)) return false
  const isOpen = field === unfinished || field.dataset.draft !== undefined || field.ariaInvalid === 'true'
  return isOpen && field.value !== ''
}

let unfinished: Field | null = null

/**
 * Whether a button has the focus only because it was tapped. Enter then means what it means anywhere else; the button that
 * the keys went to is pressed by it.
 */
export const isJustTapped = (button: Element): boolean => tapped instanceof Node && button.contains(tapped)

/** What was pressed last, until the focus goes elsewhere. */
let tapped: EventTarget | null = null

/** The field that was tapped, or whose box or label was. A plain field's label gives it a click of its own. */
function fieldAt(target: EventTarget | null): Field | null {
  if (isField(target)) return target
  if (!(target instanceof Element) || target.closest('button, input, select')) return null
  return target.closest('label')?.querySelector<Field>('math-field') ?? null
}

/** Who has dragged over a part of the text wants that part. */
const isCollapsed = (field: Field) =>
  isMathField(field) ? field.selectionIsCollapsed : field.selectionStart === field.selectionEnd

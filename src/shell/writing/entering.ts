import { isTextField, moveCaret } from '../ui/text-field.ts'
import { enterField, type Field, isField, isMathField, selectOldValue, unsettleField } from './field.ts'

/**
 * One rule for every field, in the apps and in the panels over them: one that is entered with an old value has it
 * selected, whether by a tap, a click on its label, or the tab key; a second tap sets the caret. Enter ends that: the next
 * tap enters the field anew. And what looks like a
 * field can be tapped anywhere. Started once, by the shell.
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
    // The editor of formulas lets no `mousedown` through from a finger.
    entered = isMathField(target) && unsettleField(target) ? target : null
    isTabbing = false
  })
  on('mousedown', ({ target }) => {
    if (!isTextField(target) || (target === document.activeElement && !unsettleField(target))) return
    entered = target
    // A click inside a selection ends it only after its own event, and a field that was left still has its own.
    target.focus({ preventScroll: true })
    moveCaret(target, target.value.length)
  })
  on('keydown', ({ key }) => {
    isTabbing = key === 'Tab'
  })
  on('focusin', ({ target }) => {
    if (!(target as Element).contains(tapped as Node)) tapped = null
    entered = isField(target) ? target : null
    if (isTabbing && entered) selectOldValue(entered)
  })
  on('click', ({ target }) => {
    const field = fieldAt(target)
    if (!field) return
    if (isMathField(field) && document.activeElement !== field) enterField(field)
    else if (entered === field && isCollapsed(field)) selectOldValue(field)
    entered = null
  })
}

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

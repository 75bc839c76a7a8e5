import './form.css'
import type { CasDefinition, CasRequest } from '../../../engines/engine.ts'
import { choiceList, textButton } from '../../../kit/frames/controls.ts'
import { definedNames, moveUpright } from '../../../shell/formula/caret.ts'
import {
  applyKeyToMathField,
  applyMathFieldBehavior,
  createMathField,
  type MathField,
} from '../../../shell/formula/math-field.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconButton, iconClose, iconPrevious, iconReset } from '../../../shell/ui/icons.ts'
import { fireChoice } from '../../../shell/ui/text-field.ts'
import { isExample, noteFormulaExample } from '../../../shell/writing/examples.ts'
import {
  continueField,
  enterField,
  isField,
  noteValueField,
  travelFormula,
} from '../../../shell/writing/field.ts'
import { type OperationField, settleForm } from './fields.ts'
import { type FormSpec, settledSubmissionOf, submissionOf } from './operation.ts'
import type { OperationSubmission } from './submissions.ts'

export type OperationFormHandle = ReturnType<typeof OperationForm>

/**
 * The form of an operation, as a dialog over the calculator. `onSubmit` carries out what was filled in, or rejects with what
 * is wrong with it, and then the form stays; what shows only later gives it back. What the user typed is there again when the same operation is opened later.
 */
export function OperationForm(
  parent: HTMLElement,
  actions: {
    /** What the user has defined. */
    definitions(): readonly CasDefinition[]
    /** The letter that the algebra engine takes for the variable of a request. */
    variableOf(request: CasRequest): Promise<string>
    onSubmit(submission: OperationSubmission, giveBack: (reason: string) => boolean): Promise<void>
    /** Nothing lies over the calculator, so that a form may open by itself. */
    isFree(): boolean
    onClose(): void
    onBack(): void
  },
) {
  const remembered = new Map<string, Record<string, string>>()
  let spec: FormSpec | null = null
  let isSubmitting = false
  /** What the fields held when it was refused. */
  let refused = ''
  let controls: { key: string; el: MathField | HTMLSelectElement }[] = []

  const title = h('h2')
  const body = h('.calc-form-body', { oninput: hideError, onchange: hideError })
  const error = h('p.error', { role: 'alert', hidden: true })
  const wait = h('span.busy.for-algebra', { role: 'status', hidden: true }, 'Calculando…')
  const toLine = textButton('A la línea', () => submit(true), {
    title: 'Escribir la plantilla 2D en la línea de entrada para editarla',
  })
  const compute = textButton('Calcular', submit, { primary: true })
  const back = iconButton(iconPrevious, 'Volver al menú')
  const reset = iconButton(iconReset, 'Restablecer el ejemplo')
  const leave = iconButton(iconClose, 'Cerrar')
  back.onclick = () => {
    close()
    actions.onBack()
  }
  reset.onclick = () => {
    if (!spec) return
    remembered.delete(spec.id)
    show(spec)
  }
  leave.onclick = () => close()
  const dialog = h(
    '.calc-form',
    { role: 'dialog', 'aria-modal': 'true', hidden: true },
    h('header.calc-form-head', {}, back, title, reset, leave),
    body,
    h('footer.calc-form-foot', {}, wait, toLine, compute),
  )
  const scrim = h('.calc-scrim', { hidden: true, onclick: () => close() })
  parent.append(scrim, dialog)

  function open(next: FormSpec) {
    if (spec) keepValues()
    show(next)
  }

  /** The first field is entered, or the one where what was written goes on. */
  function show(next: FormSpec, inUse = -1) {
    spec = next
    title.textContent = next.title
    dialog.ariaLabel = next.title
    const values = remembered.get(next.id)
    const fields = Object.entries<OperationField>(next.fields).filter(([, { isHidden }]) => !isHidden)
    controls = fields.map(([key, field]) => ({
      key,
      el: createControl(`calc-op-${next.id}-${key}`, field, values?.[key] ?? field.value),
    }))
    const remarks = fields.map(() => h('small', { role: 'status' }))
    // What is written in one field may tell how to read another, or whether it is asked for.
    const tell = () => {
      const { doubts } = settleForm(Object.fromEntries(fields), typed())
      for (const [i, [key, { when }]] of fields.entries()) {
        remarks[i]!.textContent = doubts[key]?.join(' ') ?? ''
        labels[i]!.hidden = when?.(typed()) === false
      }
    }
    const labels = controls.map(({ el }, i) =>
      h('label', { oninput: tell }, h('span', {}, fields[i]![1].label), el, remarks[i]),
    )
    tell()
    body.replaceChildren(...labels, error)
    for (const { key, el } of controls) if (isField(el) && values?.[key] === undefined) noteFormulaExample(el)
    toLine.hidden = !leadsToLine()
    error.hidden = true
    scrim.hidden = dialog.hidden = false
    const field = controls[inUse]?.el
    if (isField(field)) continueField(field)
    else enter(controls[0]?.el ?? compute)
  }

  function createControl(id: string, field: OperationField, value: string) {
    const { label, options, unless, isNumeral, isAmount } = field
    if (options) return choiceList(null, options, value, { id, onkeydown: submitOnEnter })
    const el = createMathField({ id, placeholder: unless && `\\text{${unless.is}}` })
    definedNames.set(el, actions.definitions)
    el.classList.add('field', 'formula')
    el.ariaLabel = label
    applyMathFieldBehavior(el)
    el.value = value
    if (isNumeral || isAmount) noteValueField(el)
    return el
  }

  /** The shell leaves the keys of a real keyboard to choice lists, which do nothing on Enter. */
  function submitOnEnter(event: KeyboardEvent) {
    if (event.key !== 'Enter') return
    event.preventDefault()
    submit()
  }

  /** The editor tells late of what was typed before. */
  function hideError() {
    error.hidden ||= written() !== refused
  }

  const written = () => JSON.stringify(typed())
  const typed = () => Object.fromEntries(controls.map(({ key, el }) => [key, el.value]))

  function leadsToLine(): boolean {
    try {
      return submissionOf(spec!, typed(), actions.definitions()).kind === 'line'
    } catch {
      return false
    }
  }

  async function submit(asTemplate = false) {
    const asked = spec
    if (!asked || isSubmitting) return
    const inUse = controls.findIndex(({ el }) => el === document.activeElement)
    isSubmitting = true
    try {
      const submission = await settledSubmissionOf(asked, typed(), actions.definitions(), variableOf)
      // It may have been closed while the algebra engine was on its way.
      if (spec !== asked) return
      keepValues()
      await actions.onSubmit(
        asTemplate && submission.kind === 'line' ? { kind: 'insert', latex: submission.latex } : submission,
        (reason) => {
          if (!actions.isFree()) return false
          show(asked, inUse)
          refuse(reason)
          return true
        },
      )
      if (spec === asked) close()
    } catch (thrown) {
      if (spec === asked) refuse((thrown instanceof Error && thrown.message) || 'Revisa los datos.')
    }
    isSubmitting = false
  }

  async function variableOf(request: CasRequest) {
    wait.hidden = false
    try {
      return await actions.variableOf(request)
    } finally {
      wait.hidden = true
    }
  }

  function refuse(reason: string) {
    refused = written()
    error.textContent = reason
    error.hidden = false
    error.scrollIntoView({ block: 'nearest' })
  }

  /** An example that nobody has touched is one again when the form is opened later. */
  function keepValues() {
    const own = controls.filter(({ el }) => !isField(el) || !isExample(el))
    remembered.set(spec!.id, Object.fromEntries(own.map(({ key, el }) => [key, el.value])))
  }

  function close() {
    if (!spec) return
    keepValues()
    spec = null
    isSubmitting = false
    // A formula field does not take the focus while the element that has it disappears.
    const focused = document.activeElement
    if (focused instanceof HTMLElement && dialog.contains(focused)) focused.blur()
    scrim.hidden = dialog.hidden = true
    actions.onClose()
  }

  function onKey(key: KeyEvent): boolean {
    if (!spec) return false
    const { action } = key
    const focused = document.activeElement
    const at = controls.findIndex(({ el }) => el === focused)
    const control = controls[at]?.el
    if (action === 'esc' || action === 'menu') close()
    else if (action === 'enter') {
      if (focused instanceof HTMLButtonElement && dialog.contains(focused)) focused.click()
      else submit()
    } else if (action === 'tab') moveFocus(at, key.shift ? -1 : 1)
    else if (action === 'up' || action === 'down') {
      const step = action === 'up' ? -1 : 1
      if (!control || control instanceof HTMLSelectElement || !moveUpright(control, action))
        moveFocus(at, step)
    } else if (control instanceof HTMLSelectElement) {
      if (action === 'left' || action === 'right') chooseNext(control, action === 'left' ? -1 : 1)
    } else if (action === 'undo' || action === 'redo') {
      if (control) travelFormula(control, action)
    } else {
      applyKeyToMathField(control, key)
    }
    return true
  }

  function moveFocus(from: number, step: -1 | 1) {
    const others =
      from < 0 ? controls : step > 0 ? controls.slice(from + 1) : controls.slice(0, from).reverse()
    const next = others.find(({ el }) => !el.closest('[hidden]'))
    if (next) enter(next.el)
  }

  return {
    open,
    close,
    isOpen: () => spec !== null,
    /** While open, the form takes every key; while closed, none. */
    onKey,
  }
}

/** What is typed next replaces the example. */
function enter(control: HTMLElement) {
  if (isField(control)) return enterField(control)
  control.focus()
  control.scrollIntoView({ block: 'nearest' })
}

function chooseNext(select: HTMLSelectElement, step: -1 | 1) {
  const next = select.selectedIndex + step
  if (next < 0 || next >= select.options.length) return
  select.selectedIndex = next
  fireChoice(select)
}

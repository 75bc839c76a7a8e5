/*
 * Shows a command's fields as a form in an overlay and hands their values to the caller, who
 * judges them. The button, the Enter key and the examples all end in `accept`, which closes the
 * overlay or shows the problem and leaves it open. Controls are matched to `cmd.fields` by index,
 * so both must keep the same order.
 */
import type { CasCommandField, CasCommandSpec } from '../../../domain/cas-commands/spec.ts'
import {
  choiceList,
  dressed,
  labelled,
  type Option,
  textButton,
  textInput,
} from '../../../kit/frames/controls.ts'
import type { OverlayStack } from '../../../shell/overlays.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { selectExample } from '../../../shell/writing/field.ts'

export interface CommandDialogOptions {
  cmd: CasCommandSpec
  /** What stood in the line, for the field of the expression. */
  typed: string
  /** Gets the values of all fields by their keys; a text that comes back is what is wrong with them. */
  onAccept(values: Record<string, string>): string | undefined
}

/** The form of a command, with examples that are computed at a press. */
export function CasCommandDialog(overlays: OverlayStack, { cmd, typed, onAccept }: CommandDialogOptions) {
  const overlay = overlays.open({ title: cmd.label, className: 'nb-dialog' })
  // Text from the line replaces the preset only in a free expression field; a field with options
  // keeps its own value, since the text need not be one of them.
  const controls = cmd.fields.map((field) =>
    createControl(field.key === 'expr' && !field.options && typed ? { ...field, value: typed } : field),
  )
  const error = h('p.error', { role: 'alert', hidden: true })

  const form = h(
    '.nb-form',
    {},
    cmd.fields.map(({ key, label }, i) =>
      dressed(labelled(label, controls[i]), ...(WIDE.has(key) ? ['wide'] : [])),
    ),
    error,
    cmd.hint && h('p.note', {}, cmd.hint),
    h(
      '.row.nb-buttons',
      {},
      textButton('Cancelar', overlay.close),
      textButton('Aceptar', accept, { primary: true }),
    ),
    h('h3', {}, 'Ejemplos'),
    h(
      '.row',
      {},
      cmd.examples.map(({ label, values }) =>
        textButton(label, () => computeExample(values), { title: 'Calcular este ejemplo' }),
      ),
    ),
  )
  form.addEventListener('keydown', (event) => {
    // Enter on a button is left to the button, so that on "Cancelar" it cancels instead of
    // accepting.
    if (event.key !== 'Enter' || event.target instanceof HTMLButtonElement) return
    event.preventDefault()
    accept()
  })
  overlay.body.append(form)
  controls[0]?.focus()
  const [first] = controls
  // A list of choices has no text to select. The comparison tells text brought from the line from
  // a preset, which is selected whole so that typing replaces it.
  if (first instanceof HTMLInputElement) {
    if (typed && first.value === typed) selectExample(first)
    else first.select()
  }

  // Fields that the example doesn't mention go back to their presets, so nothing typed earlier
  // gets mixed into it.
  function computeExample(values: Readonly<Record<string, string>>) {
    cmd.fields.forEach(({ key, value = '' }, i) => {
      controls[i]!.value = values[key] ?? value
    })
    accept()
  }

  function accept() {
    const problem = onAccept(Object.fromEntries(cmd.fields.map(({ key }, i) => [key, controls[i]!.value])))
    // No text from `onAccept` means success. Otherwise the values stay in place to be corrected.
    if (!problem) return overlay.close()
    error.hidden = false
    error.textContent = problem
    controls[0]?.focus()
  }
}

function createControl({ value = '', placeholder, options }: CasCommandField) {
  if (options) {
    // Only the label is translated: `+` is shown as "derecho (+)", but the value remains `+`.
    const choices = options.map((option): Option => [option, OPTION_LABELS[option] ?? option])
    return choiceList(null, choices, value)
  }
  return textInput(null, value, { class: 'mono', placeholder, dataset: { osk: 'off' } })
}

/** Fields that hold whole expressions. */
const WIDE = new Set(['expr', 'body', 'ics'])

const OPTION_LABELS: Record<string, string> = {
  '+-': 'ambos',
  '+': 'derecho (+)',
  '-': 'izquierdo (−)',
  termino: 'término',
  arit: 'aritméticos',
  geom: 'geométricos',
}

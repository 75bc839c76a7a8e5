import type { CasCommandField, CasCommandSpec } from '../../../domain/cas-commands/spec.ts'
import type { OverlayStack } from '../../../shell/overlays.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'

export interface CommandDialogOptions {
  cmd: CasCommandSpec
  initial?: Readonly<Record<string, string>>
  /** Gets the values of all fields by their keys; a text that comes back is what is wrong with them. */
  onAccept(values: Record<string, string>): string | undefined
}

/** The form of a command, with examples that are computed at a press. */
export function CasCommandDialog(
  overlays: OverlayStack,
  { cmd, initial = {}, onAccept }: CommandDialogOptions,
) {
  const overlay = overlays.open({ title: cmd.label, className: 'nb-dialog' })
  const controls = cmd.fields.map((field) => createControl(field, initial[field.key]))
  const error = h('p.error', { role: 'alert', hidden: true })

  const form = h(
    'form.nb-form',
    { onsubmit: accept },
    cmd.fields.map(({ key, label }, i) =>
      h(WIDE.has(key) ? 'label.labelled.wide' : 'label.labelled', {}, h('span', {}, label), controls[i]),
    ),
    error,
    cmd.hint && h('p.note', {}, cmd.hint),
    h(
      '.row.nb-buttons',
      {},
      h('button.btn', { type: 'button', onclick: overlay.close }, 'Cancelar'),
      h('button.btn.primary', { type: 'submit' }, 'Aceptar'),
    ),
    h('h3', {}, 'Ejemplos'),
    h(
      '.row',
      {},
      cmd.examples.map(({ label, values }) =>
        h(
          'button.btn',
          {
            type: 'button',
            title: 'Calcular este ejemplo',
            onclick: () => {
              cmd.fields.forEach(({ key, value = '' }, i) => {
                controls[i]!.value = values[key] ?? value
              })
              accept()
            },
          },
          label,
        ),
      ),
    ),
  )
  // The keypad's enter arrives as this key, which a form does not take for its own.
  form.addEventListener('keydown', (event) => {
    if (event.key !== 'Enter' || event.target instanceof HTMLButtonElement) return
    event.preventDefault()
    accept()
  })
  overlay.body.append(form)
  controls[0]?.focus()
  if (controls[0] instanceof HTMLInputElement) controls[0].select()

  function accept(event?: Event) {
    event?.preventDefault()
    const problem = onAccept(Object.fromEntries(cmd.fields.map(({ key }, i) => [key, controls[i]!.value])))
    if (!problem) return overlay.close()
    error.hidden = false
    error.textContent = problem
    controls[0]?.focus()
  }

  return { el: overlay.el, close: overlay.close }
}

function createControl({ value = '', placeholder, options }: CasCommandField, initial = value) {
  if (options) {
    const choices = options.map((option) =>
      h('option', { value: option, selected: option === initial }, OPTION_LABELS[option] ?? option),
    )
    return h('select.field', {}, choices)
  }
  const input = h('input.field.mono', {
    type: 'text',
    placeholder,
    autocomplete: 'off',
    autocapitalize: 'off',
    spellcheck: 'false',
    dataset: { osk: 'off' },
  })
  input.value = initial
  return input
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

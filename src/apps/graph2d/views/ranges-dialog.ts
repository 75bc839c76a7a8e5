import { textButton } from '../../../kit/frames/controls.ts'
import { cycleFocus } from '../../../kit/frames/focus.ts'
import { dialogHead, textField } from '../../../kit/graph-parts.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h, hideElement } from '../../../shell/ui/dom.ts'
import {
  RANGE_FIELDS,
  RANGE_LABELS,
  type RangeField,
  readRangeValue,
  validateRanges,
} from '../control/ranges.ts'
import type { GraphSession } from '../control/session.ts'
import type { ViewWindow } from '../control/view-animator.ts'
import { formatRangeValue } from '../numbers.ts'

/** Sets the window from four typed bounds. */
export function createRangesDialog({ graph, view }: GraphSession, onClose: () => void) {
  let shown: ViewWindow
  const each = <Value>(value: (name: RangeField) => Value) =>
    Object.fromEntries(RANGE_FIELDS.map((name) => [name, value(name)])) as Record<RangeField, Value>
  const fields = each((name) =>
    textField(RANGE_LABELS[name], apply, { placeholder: RANGE_LABELS[name].slice(2) }),
  )
  const alert = h('p.graph-note.graph-fault', { role: 'alert' })
  const el = h(
    '.graph-dialog',
    {
      role: 'dialog',
      'aria-label': 'Rangos de los ejes',
      hidden: true,
      oninput: () => showFault(),
      onkeydown,
    },
    dialogHead('Rangos de los ejes', 'Números o expresiones: −2π, pi/2, 1e3', 'Cerrar rangos', close),
    h(
      '.g2d-bounds',
      {},
      h('var', {}, 'x'),
      fields.xmin,
      'a',
      fields.xmax,
      h('var', {}, 'y'),
      fields.ymin,
      'a',
      fields.ymax,
    ),
    alert,
    h('footer', {}, textButton('Cancelar', close), textButton('Aplicar', apply, { primary: true })),
  )

  function showFault(field?: RangeField, error = '') {
    alert.textContent = error
    for (const name of RANGE_FIELDS) fields[name].ariaInvalid = String(name === field)
    if (field) take(fields[field])
  }

  function take(field: HTMLInputElement) {
    field.focus({ preventScroll: true })
    field.select()
  }

  const written = (name: RangeField) => {
    const [low, high] = name[0] === 'x' ? [shown.xmin, shown.xmax] : [shown.ymin, shown.ymax]
    return formatRangeValue(shown[name], high - low)
  }

  function open() {
    const { vp, axes } = graph
    shown = each((name) => (name[0] === 'x' ? axes.ix : axes.iy)(vp[name]))
    for (const name of RANGE_FIELDS) fields[name].value = written(name)
    showFault()
    el.hidden = false
    take(fields.xmin)
  }

  function close() {
    if (el.hidden) return
    hideElement(el)
    onClose()
  }

  function apply() {
    // A field that was left alone keeps its bound with all its digits.
    const bounds = each((name) =>
      fields[name].value === written(name) ? shown[name] : readRangeValue(fields[name].value),
    )
    const result = validateRanges(bounds, graph.settings, shown)
    if ('error' in result) return showFault(result.field, result.error)
    view.setWindow(result.window)
    close()
  }

  function walk(direction: 1 | -1) {
    cycleFocus(Object.values(fields), direction)
    take(document.activeElement as HTMLInputElement)
  }

  function onkeydown(event: KeyboardEvent) {
    if (event.key !== 'ArrowUp' && event.key !== 'ArrowDown') return
    event.preventDefault()
    event.stopPropagation()
    walk(event.key === 'ArrowUp' ? -1 : 1)
  }

  function onKey({ action }: KeyEvent): boolean {
    if (el.hidden) return false
    if (action === 'esc') close()
    else if (action === 'enter') apply()
    else if (action === 'up' || action === 'down' || action === 'tab') walk(action === 'up' ? -1 : 1)
    else return false
    return true
  }

  return { el, open, close, onKey }
}

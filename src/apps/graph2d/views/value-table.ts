import { roundingAt } from '../../../engines/numeric/rounding.ts'
import { withGreekSigns } from '../../../engines/tree/names.ts'
import { scrollPane } from '../../../kit/frames/focus.ts'
import { writtenMath } from '../../../kit/frames/written-math.ts'
import { refill, textField } from '../../../kit/graph-parts.ts'
import { formatTick, niceStep } from '../../../kit/plot/ticks.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { focusWithRing, ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { enterField } from '../../../shell/writing/field.ts'
import { readRangeValue } from '../control/ranges.ts'
import type { GraphSession } from '../control/session.ts'
import { functionOf, latest } from '../control/tracer.ts'
import { cssColor } from '../objects/style.ts'

const ROWS = 41

/** The visible functions at evenly spaced x, with x₀ in the middle. Until the user sets them, x₀ and Δx follow the view. */
export function createValueTable({ graph, tracer }: GraphSession) {
  const fields = {
    x0: parameterField('x0', 'Valor inicial de x'),
    dx: parameterField('dx', 'Incremento de x'),
  }
  const table = h('table')
  const box = h('.table-scroll', { tabindex: 0, role: 'group', 'aria-label': 'Tabla de valores' }, table)
  const el = h(
    'section.g2d-table',
    { 'aria-label': 'Tabla de valores' },
    h('header', {}, h('label', {}, 'x₀', fields.x0), h('label', {}, 'Δx', fields.dx)),
    box,
  )
  let [frame, centredOn] = [0, '']

  function parameterField(name: 'x0' | 'dx', label: string) {
    function read() {
      const value = field.value.trim() ? readRangeValue(field.value) : null
      if (value === null || (Number.isFinite(value) && (name === 'x0' || value > 0)))
        graph.setTable({ [name]: value })
    }
    const field = textField(label, read, { inputmode: 'decimal', onchange: read, onblur: request })
    return field
  }

  function parameters() {
    const { vp, axes, state } = graph
    const centre = axes.ix(vp.cx)
    const dx = state.table.dx ?? niceStep(axes.lx ? centre / 20 : (vp.xmax - vp.xmin) / 21).step
    return { x0: state.table.x0 ?? Math.round(centre / dx) * dx, dx }
  }

  function update() {
    frame = 0
    if (!graph.settings.table) return
    const { x0, dx } = parameters()
    refill(fields.x0, String(Number(x0.toPrecision(12))))
    refill(fields.dx, String(Number(dx.toPrecision(12))))
    const columns = graph.drawn.filter(functionOf)
    if (!columns.length)
      return table.replaceChildren(h('caption', {}, 'Añade una función y = f(x) para ver su tabla.'))

    const heads = columns.map((rt) =>
      h(
        'th',
        {},
        h('i.g2d-dot', { style: { '--color': cssColor(rt.model.color) } }),
        ...writtenMath(withGreekSigns(graph.labelOf(rt))),
      ),
    )
    const rows = Array.from({ length: ROWS }, (_, k) => {
      // Rounded, so that 0.1 + 0.2 is the very 0.3 at which a function may have its pole.
      const away = (k - (ROWS >> 1)) * dx
      const sum = x0 + away
      const plain = Math.abs(sum) < dx * 1e-9 ? 0 : Number(sum.toPrecision(14))
      // π keeps all its digits.
      const x = Math.abs(plain - sum) <= 2 * Number.EPSILON * (Math.abs(x0) + Math.abs(away)) ? plain : sum
      const pick = () =>
        tracer.place(columns.find((rt) => rt === graph.selected) ?? latest(columns, functionOf)!, x)
      const cells = columns.map((rt) => h('td', {}, formatCell(functionOf(rt)!, x)))
      return h('tr', { onclick: pick }, h('th', { scope: 'row' }, formatTick(x, dx / 1000)), cells)
    })
    table.replaceChildren(h('thead', {}, h('tr', {}, h('th', {}, 'x'), heads)), h('tbody', {}, rows))
    if (centredOn === `${x0} ${dx}` || !box.clientHeight) return
    centredOn = `${x0} ${dx}`
    box.scrollTop = (box.scrollHeight - box.clientHeight) / 2
  }

  function request() {
    if (!frame) frame = requestAnimationFrame(update)
  }

  graph.on(['list', 'curves', 'view', 'settings'], request)
  const focus = () => focusWithRing(box)

  /** Up and down scroll the rows; left goes to x₀ and right to Δx, and up, down or enter come back. */
  function onKey({ action }: KeyEvent): boolean {
    const isUpright = action === 'up' || action === 'down'
    if (document.activeElement !== box) {
      if (!isUpright && action !== 'enter') return false
      focus()
    } else if (isUpright) scrollPane(box, action === 'up' ? -1 : 1)
    else if (action === 'left' || action === 'right') {
      enterField(action === 'left' ? fields.x0 : fields.dx)
    } else return false
    return true
  }
  return { el, focus, onKey }
}

/** Seven digits, or those that rounding has left. */
function formatCell(f: (x: number) => number, x: number): string {
  const y = f(x)
  return Number.isFinite(y) ? formatTick(y, Math.max(Math.abs(y) * 1e-6, roundingAt(f, x))) : '—'
}

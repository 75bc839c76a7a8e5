/*
 * Builds the elements of one list row once and refreshes them through the returned `show` and
 * `showNote`. The handlers read the variable `rt`, which `show` replaces, so they act on the
 * runtime that was shown last. Typing a new text and changing a bound both end in `graph.edit`:
 * the two range fields have no state of their own, but are filled from the line's source and
 * written back into it.
 */
import { withGreekSigns } from '../../../engines/tree/names.ts'
import { writtenMath } from '../../../kit/frames/written-math.ts'
import { editInPlace, refill, retitle, setText, textField, toolButton } from '../../../kit/graph-parts.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconElement, iconPlay, iconStop, iconTrash } from '../../../shell/ui/icons.ts'
import { isField, isWrittenOver } from '../../../shell/writing/field.ts'
import type { GraphSession } from '../control/session.ts'
import { curveOf } from '../control/tracer.ts'
import { isMacroCall } from '../language/macros.ts'
import { parseRangeSuffix, type RangedLine, writeRangeSuffix } from '../language/range-suffix.ts'
import { KINDS } from '../objects/labels.ts'
import type { PlotRuntime } from '../objects/runtime.ts'
import { cssColor } from '../objects/style.ts'

/** One line of the list. It is built once, so that a field in it keeps the focus while the graph changes. */
export function createLineRow(session: GraphSession, first: PlotRuntime) {
  const { graph } = session
  let rt = first
  const visibility = h('button.graph-eye', { type: 'button', onclick: () => graph.toggleVisible(rt) })
  const label = h('span.graph-label')
  const source = h('button.graph-source', {
    type: 'button',
    title: 'Clic: seleccionar · doble clic: editar',
    // The first click selects and a click on the selected line edits, so a double click does both
    // in turn.
    onclick: (event: MouseEvent) => (graph.selected === rt ? edit(event) : graph.select(rt)),
    onkeydown: ({ key }: KeyboardEvent) => key === 'F2' && edit(),
  })
  const remove = toolButton(iconTrash, '', () => graph.remove(rt))
  // Passed as a function because `rt` changes: the runtime itself would go stale at the next
  // `show`.
  const range = createRangeRow(session, () => rt)
  const note = h('p.graph-note')
  const error = h('p.graph-note.graph-fault', { role: 'alert' })
  const el = h('li.graph-line', {}, visibility, label, source, remove, range.el, note, error)

  // Stays true once a field has been written over, even if typing goes on. The range fields' input
  // bubbles up to the row too, so `edit` has to reset it when it starts.
  let isAnother = false
  el.addEventListener('beforeinput', ({ target }) => {
    isAnother ||= isField(target) && isWrittenOver(target)
  })

  function edit(click?: MouseEvent) {
    isAnother = false
    function onEnd(text: string | null) {
      // An empty text or null leaves the line as it was and only selects it.
      if (!text) return graph.select(rt)
      graph.edit(rt, text, isAnother)
      if (graph.rts.length !== 1) return
      // What was chosen for the graph that is gone leaves no empty plane.
      if (!rt.model.visible) graph.toggleVisible(rt)
      session.view.reveal(graph.rts)
    }
    editInPlace(source, `Editar ${graph.labelOf(rt)}`, rt.model.src, onEnd, click)
  }

  function show(current: PlotRuntime) {
    // Has to come first, since `range.show` and `showNote` read `rt` and not the argument.
    rt = current
    const { model, info } = rt
    const name = withGreekSigns(graph.labelOf(rt))
    el.style.setProperty('--color', cssColor(model.color))
    el.ariaCurrent = String(graph.selected === rt)
    el.ariaInvalid = String(!!rt.error)
    retitle(visibility, `${model.visible ? 'Ocultar' : 'Mostrar'} ${name}`, model.visible)
    retitle(remove, `Borrar ${name}`)
    label.replaceChildren(...writtenMath(`${name}:`))
    label.title = info
      ? KINDS[info.kind].name + (info.kind === 'function' && info.parts.branches[1] ? ' a trozos' : '')
      : ''
    // Only the display is cut at 400 characters; `edit` hands over the whole source.
    setText(source, model.src.length > 400 ? `${model.src.slice(0, 400)}…` : model.src)
    range.show()
    setText(error, rt.error ?? '')
    showNote()
  }

  /** While a slider moves, a note that it has outdated only keeps its room. */
  function showNote() {
    const waits = graph.fast && !rt.hasNote
    note.toggleAttribute('data-waiting', waits)
    // The old text stays in place, so `showNote` must be called again once `graph.fast` is off.
    if (waits) return
    const { text = '', warn = false } = rt.note() ?? {}
    const taken = graph.nameNote(rt)
    setText(note, [taken, text].filter(Boolean).join(' · '))
    note.toggleAttribute('data-warn', warn || !!taken)
  }

  return { el, show, showNote }
}

/** The domain of a function, or the range of a curve's parameter with the button that runs a point along it. */
function createRangeRow({ graph, point }: GraphSession, runtime: () => PlotRuntime) {
  function apply() {
    const range = rangeOf(runtime())
    // A decimal comma becomes a point, `2,5` giving `2.5`. The pattern must match the whole bound,
    // so the comma in `max(1,2)` is left alone.
    const [min, max] = [from, to].map(({ value }) => value.trim().replace(/^([-−]?\d+),(\d+)$/, '$1.$2'))
    // Enter and the `change` event both lead here; bounds equal to those in the source make no
    // edit.
    if (!range || (min === range.min && max === range.max)) return
    graph.edit(runtime(), writeRangeSuffix({ ...range, min: min!, max: max! }))
  }
  const [from, to] = [textField('', apply, { onchange: apply }), textField('', apply, { onchange: apply })]
  const variable = h('span')
  const fields = h('span', {}, variable, from, '…', to)
  const run = toolButton(iconPlay, '', () => point.toggle(runtime()))
  const el = h('.g2d-range', {}, fields, run)

  function show() {
    const rt = runtime()
    const range = rangeOf(rt)
    fields.hidden = !range
    run.hidden = !curveOf(rt)
    el.hidden = fields.hidden && run.hidden
    const isOn = point.isOn(rt)
    // Compared before `retitle` writes the new state, so the icon is replaced only when it
    // differs. On the first call `ariaPressed` is still null, which puts the right icon in.
    if (run.ariaPressed !== String(isOn)) run.replaceChildren(iconElement(isOn ? iconStop : iconPlay))
    retitle(run, isOn ? 'Detener el punto' : 'Animar un punto sobre la curva', isOn)
    if (!range) return
    const isDomain = range.v === 'x'
    variable.textContent = `${range.v}:`
    fields.title = isDomain ? 'Dominio: deja un lado vacío para no limitarlo' : ''
    from.ariaLabel = `Mínimo de ${range.v}`
    to.ariaLabel = `Máximo de ${range.v}`
    from.placeholder = isDomain ? '−∞' : '0'
    to.placeholder = isDomain ? '∞' : rt.info?.kind === 'polar' ? 'auto' : '2π'
    refill(from, range.min)
    refill(to, range.max)
  }
  return { el, show }
}

/** Null for a line that takes no range, or whose condition two fields cannot hold. */
function rangeOf({ info, model }: PlotRuntime): RangedLine | null {
  // From here on, null hides the two fields and makes `apply` do nothing.
  if (!info || info.kind === 'scatter' || isMacroCall(model.src)) return null
  const { src } = model
  if (info.kind === 'parametric') return parseRangeSuffix(src)
  if (info.kind === 'polar') return parseRangeSuffix(src, info.parts.v === 't' ? 't' : 'θ')
  if (info.kind !== 'function' || info.parts.v !== 'x') return null
  const range = parseRangeSuffix(src, 'x')
  // A first branch without a condition, as in `y=x^2`, gets two empty fields to fill in. With a
  // condition, at least one bound must have been parsed from it; otherwise the empty fields would
  // suggest an unlimited domain.
  return !info.parts.branches[0]!.cond || range.min || range.max ? range : null
}

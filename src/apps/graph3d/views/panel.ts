/*
 * Builds the list of objects, their sliders and the field for a new line, and keeps them in step
 * with the controller. What is typed or pressed goes to the graph, and the rows change when it
 * answers with events. A list event removes the rows of items that are gone, makes rows for new
 * ones and refreshes them all, while a status event touches just the notes. Rows are found by the
 * item object itself, so an item must stay the same object to keep its row.
 */
import { editInPlace, retitle, setText, textField, toolButton } from '../../../kit/graph-parts.ts'
import { type ColorMapId, colorMapColor } from '../../../kit/plot/field/color-maps.ts'
import { createSliderList } from '../../../kit/sliders.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconAdd, iconPlay, iconTrash } from '../../../shell/ui/icons.ts'
import { isField, isWrittenOver, KEPT_DRAFT, whenWritten } from '../../../shell/writing/field.ts'
import type { Graph3dController } from '../controller.ts'
import { THEME_MAP } from '../scene/palette.ts'
import type { Graph3dItem } from '../state.ts'

export const SERIES = [1, 2, 3, 4, 5, 6].map((n) => `var(--plot-${n})`)

/** What a surface looks like from its lowest to its highest point; nothing for one colour. */
function shadesOf(map: ColorMapId): string {
  if (map === 'uniforme') return ''
  // Five stops from bottom to top. For 'tema' the indices 0, 5, 2, 4, 1 give --plot-1, --plot-6,
  // --plot-3, --plot-5 and --plot-2, the same order as the stops of the palette.
  const shades = [0, 0.25, 0.5, 0.75, 1].map((part, k) =>
    map === 'tema'
      ? SERIES[THEME_MAP[k]!]
      : `rgb(${colorMapColor(map, part).map((channel) => Math.round(255 * channel))})`,
  )
  return `linear-gradient(to top, ${shades})`
}

/** The objects, their sliders, and the field for a new line. */
export function createObjectListPanel(graph: Graph3dController) {
  const rows = new Map<Graph3dItem, ReturnType<typeof createRow>>()
  const hint = h(
    'li.graph-hint',
    {},
    'Escribe una superficie, curva, campo o punto abajo, o abre Menú › Galería de ejemplos.',
  )
  const list = h('ol', { 'aria-label': 'Objetos 3D' }, hint)
  const sliders = createSliderList({
    onChange: (name, patch) => graph.setSlider(name, patch),
    onPlay: (name) => graph.toggleSlider(name),
    stopWord: 'Detener',
  })
  const input = textField('Nuevo objeto 3D', submit, {
    ...KEPT_DRAFT,
    oninput: () => graph.keepDraft(input.value),
    placeholder: 'z = x^2 − y^2 · (cos t, sin t, t) · x²+y²+z²=4',
    enterkeyhint: 'go',
  })
  // As an attribute, it would have the caret before it.
  input.value = graph.state.draft
  whenWritten(input, () => input.value.trim() && submit())
  const body = h('.graph-panel-body', {}, list, sliders.el)
  const add = toolButton(iconAdd, 'Añadir objeto (Enter)', submit)
  const el = h(
    'section.graph-panel',
    {},
    body,
    h('footer', {}, h('span', { 'aria-hidden': 'true' }, '›'), input, add),
  )

  // A line that addTyped turns down stays in the field to be corrected. After one that is taken
  // the draft is cleared by hand, because setting the value from a script fires no input event.
  function submit() {
    const text = input.value.trim()
    if (!text) input.focus()
    else if (graph.addTyped(text)) {
      input.value = ''
      graph.keepDraft('')
    }
  }

  function showRows() {
    const { items } = graph.state
    // Looked up before the loops below, since afterwards every item has a row and none would count
    // as new.
    const newest = items.findLast((item) => !rows.has(item))
    for (const [item, row] of rows) {
      if (items.includes(item)) continue
      row.el.remove()
      rows.delete(item)
    }
    for (const [at, item] of items.entries()) {
      if (!rows.has(item)) list.append(rows.set(item, createRow(graph, item)).get(item)!.el)
      rows.get(item)!.show(at + 1)
    }
    hint.hidden = items.length > 0
    // The sliders are brought up to date before the scrolling, which may have to reach them.
    showSliders()
    // A low panel shows one thing: what a new line has brought to move, unless something is said of it.
    const descriptor = newest && graph.engine.descriptorOf(newest)
    const slidersFirst = descriptor?.params.length && !descriptor.remarks.length
    if (newest) (slidersFirst ? sliders.el : rows.get(newest)!.el).scrollIntoView({ block: 'nearest' })
  }

  function showSliders() {
    sliders.show(graph.usedSliders(), graph.player.isPlaying)
  }

  graph.on(['list'], showRows)
  graph.on(['status'], () => {
    // An item may have a status before its row is made, and is then passed over.
    for (const item of graph.state.items) rows.get(item)?.showStatus()
  })
  graph.on(['sliders'], showSliders)
  return {
    el,
    input,
    editSelected: () => rows.get(graph.selected!)?.edit(),
    revealSelected: () => rows.get(graph.selected!)?.el.scrollIntoView({ block: 'nearest' }),
  }
}

/** It is built once, so that a field or a press in it outlasts whatever else happens in the scene. */
function createRow(graph: Graph3dController, item: Graph3dItem) {
  const visibility = h('button.graph-eye', {
    type: 'button',
    onclick: () => graph.setStyle(item, { visible: !item.visible }),
  })
  const number = h('span.graph-label')
  const source = h('button.graph-source', {
    type: 'button',
    title: 'Tocar para editar',
    // The first press chooses the line, and a press on the chosen line edits it.
    onclick: (event: MouseEvent) => (graph.selected === item ? edit(event) : graph.select(item)),
  })
  const sweep = toolButton(iconPlay, 'Animar la generación', () => graph.sweep(item))
  const remove = toolButton(iconTrash, 'Borrar objeto', () => graph.remove(item))
  const status = h('p.graph-note')
  const el = h('li.graph-line', {}, visibility, number, source, sweep, remove, status)
  // Buttons and fields have handlers of their own, so a press on one of them does not choose the
  // line here as well. Without this, removing an object would also select it.
  el.onclick = ({ target }) => (target as Element).closest('button, input') ?? graph.select(item)

  let isAnother = false
  // The event bubbles, so the row hears the field that stands in it during an edit. Once
  // isWrittenOver has said yes the answer holds until the next edit begins, whatever is typed
  // after that.
  el.addEventListener('beforeinput', ({ target }) => {
    isAnother ||= isField(target) && isWrittenOver(target)
  })
  function edit(click?: MouseEvent) {
    isAnother = false
    const onEnd = (text: string | null) => text && graph.edit(item, text, isAnother)
    // While source is out of the document no second edit is started.
    if (source.isConnected) editInPlace(source, 'Editar objeto', item.src, onEnd, click)
  }

  function showStatus() {
    const { label = '', busy, error, remark } = graph.engine.statusOf(item)
    const remarks = [...(graph.engine.descriptorOf(item)?.remarks ?? []), ...(remark ? [remark] : [])]
    // An error takes the place of the whole note. Otherwise label, remarks and progress stand in
    // one line, as in "label · remark · calculando…", and remarks alone bring the warning mark.
    setText(status, error ?? [label, ...remarks, ...(busy ? ['calculando…'] : [])].join(' · '))
    status.toggleAttribute('data-warn', !error && remarks.length > 0)
    status.classList.toggle('graph-fault', Boolean(error))
    status.role = error ? 'alert' : null
    el.ariaInvalid = String(Boolean(error))
  }

  function show(position: number) {
    const verb = item.visible ? 'Ocultar' : 'Mostrar'
    retitle(visibility, `${verb} objeto`, item.visible)
    visibility.title = verb
    // Colours go round after six: colour 7 gives --plot-2.
    el.style.setProperty('--color', SERIES[item.color % SERIES.length]!)
    el.style.setProperty('--swatch', graph.isSurface(item) ? shadesOf(item.cmap) : '')
    el.ariaCurrent = String(graph.selected === item)
    setText(number, String(position))
    setText(source, item.src)
    // Also hidden as long as the engine has no descriptor for the item.
    sweep.hidden = graph.engine.descriptorOf(item)?.kind !== 'revolution'
    showStatus()
  }

  return { el, show, showStatus, edit }
}

import { textField, toolButton } from '../../../kit/graph-parts.ts'
import { createSliderList } from '../../../kit/sliders.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconAdd, iconHidePanel, iconImageExport, iconTable } from '../../../shell/ui/icons.ts'
import { KEPT_DRAFT } from '../../../shell/writing/field.ts'
import type { GraphSession } from '../control/session.ts'
import type { PlotObject } from '../state.ts'
import { createLineRow } from './line-row.ts'

interface PanelActions {
  /** True when the line was taken. */
  onAdd(text: string): boolean
  onExport(): void
  onCollapse(): void
}

/** The lines, their sliders, and the field for a new line. */
export function createAlgebraPanel(session: GraphSession, { onAdd, onExport, onCollapse }: PanelActions) {
  const { graph } = session
  const rows = new Map<PlotObject, ReturnType<typeof createLineRow>>()
  const hint = h(
    'li.graph-hint',
    {},
    'Escribe una expresión abajo: sin(x), y > x^2, r = 1+cos(θ), {x<0: -x, x^2}, area(x^2, x), y′ = x − y… o abre Menú › Galería de ejemplos.',
  )
  const list = h('ol', { 'aria-label': 'Expresiones' }, hint)
  const sliders = createSliderList({
    onChange: (name, patch) => graph.setSlider(name, patch),
    onPlay(name) {
      graph.player.toggle(name)
      showSliders()
    },
  })
  const input = textField('Nueva expresión', submit, {
    ...KEPT_DRAFT,
    oninput: () => graph.keepDraft(input.value),
    placeholder: 'y = x², x²+y²=9, (2,3)…',
    enterkeyhint: 'go',
  })
  // As an attribute, it would have the caret before it.
  input.value = graph.state.draft
  const table = toolButton(iconTable, 'Gráfica | Tabla de valores', () =>
    graph.setSettings({ table: !graph.settings.table }),
  )
  const body = h('.graph-panel-body', {}, list, sliders.el)
  const el = h(
    'section.graph-panel',
    { 'aria-label': 'Panel algebraico' },
    h(
      'header',
      {},
      h('h2', {}, 'Expresiones'),
      table,
      toolButton(iconImageExport, 'Exportar imagen (PNG o SVG desde el menú)', onExport),
      toolButton(iconHidePanel, 'Ocultar panel', onCollapse),
    ),
    body,
    h(
      'footer',
      {},
      h('span', { 'aria-hidden': 'true' }, '›'),
      input,
      toolButton(iconAdd, 'Añadir expresión (Enter)', submit),
    ),
  )

  function submit() {
    const text = input.value.trim()
    if (!text) return input.focus()
    if (!onAdd(text)) return
    input.value = ''
    graph.keepDraft('')
    body.scrollTop = body.scrollHeight
  }

  function showLines() {
    for (const [model, row] of rows) {
      if (graph.state.objects.includes(model)) continue
      row.el.remove()
      rows.delete(model)
    }
    for (const rt of graph.rts) {
      if (!rows.has(rt.model)) list.append(rows.set(rt.model, createLineRow(session, rt)).get(rt.model)!.el)
      rows.get(rt.model)!.show(rt)
    }
    hint.hidden = rows.size > 0
    table.ariaPressed = String(graph.settings.table)
  }

  function showSliders() {
    sliders.show(graph.state.sliders, graph.player.isPlaying)
    for (const row of rows.values()) row.showNote()
  }

  graph.on(['list', 'settings'], showLines)
  graph.on(['sliders'], showSliders)
  return { el, input, submit }
}

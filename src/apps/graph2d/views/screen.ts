import { settleParts } from '../../../engines/tree/one-writer.ts'
import { toolButton } from '../../../kit/graph-parts.ts'
import { letterSet } from '../../../kit/sliders.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconPencil } from '../../../shell/ui/icons.ts'
import { type GraphSession, sceneOf } from '../control/session.ts'
import { createGraphExporter } from '../drawing/exports.ts'
import { createAlgebraPanel } from './panel.ts'
import { createPlane } from './plane.ts'
import { createRangesDialog } from './ranges-dialog.ts'
import { createStyles } from './style-dialog.ts'
import { createGraphToolbar } from './toolbar.ts'
import { createValueTable } from './value-table.ts'

export type GraphScreen = ReturnType<typeof createGraphScreen>

/** Lays the views out for the room that there is: side by side, stacked, or with the panel in a drawer. */
export function createGraphScreen(session: GraphSession, toast: AppContext['toast'], openMenu: () => void) {
  const { graph } = session
  let isDrawerOpen = !graph.rts.length
  const plane = createPlane(session)
  const focusCanvas = () => plane.canvas.focus({ preventScroll: true })
  const exporter = createGraphExporter(graph, () => sceneOf(session, plane.surface.colors().series), toast)
  const panel = createAlgebraPanel(session, {
    onAdd,
    onExport: exporter.exportPNG,
    onCollapse: () => showPanel(false),
  })
  const ranges = createRangesDialog(session, focusCanvas)
  const styles = createStyles(graph, (isOpen) => {
    toolbar.setPalette(isOpen)
    focusCanvas()
  })
  const openDialog = (dialog: { open(): void }) => () => {
    ranges.close()
    styles.close()
    dialog.open()
  }
  const [openRanges, openStyles] = [openDialog(ranges), openDialog(styles)]
  const toolbar = createGraphToolbar(session, {
    menu: openMenu,
    ranges: openRanges,
    styles: () => (styles.el.hidden ? openStyles() : styles.close()),
  })
  const count = h('span')
  const opener = toolButton(iconPencil, 'Mostrar expresiones', () => showPanel(true))
  opener.classList.add('g2d-opener')
  opener.append(count)
  const stage = h('.g2d-stage', {}, plane.canvas, opener, toolbar.el, plane.status)
  const table = createValueTable(session)
  const el = h('.g2d', {}, panel.el, stage, table.el, ranges.el, styles.el)

  const isCompact = () => el.dataset.size === 'compact'
  const isPanelShown = () => (isCompact() ? isDrawerOpen : graph.settings.panel)

  function layOut() {
    const { clientWidth: width, clientHeight: height } = el
    if (width) el.dataset.size = width >= 620 ? 'wide' : height >= 520 ? 'medium' : 'compact'
    panel.el.hidden = !isPanelShown()
    opener.hidden = isPanelShown()
    table.el.hidden = !graph.settings.table
    count.textContent = String(graph.rts.length || '')
  }

  function showPanel(isShown: boolean) {
    if (!isShown) focusCanvas()
    if (isCompact()) isDrawerOpen = isShown
    else graph.setSettings({ panel: isShown })
    layOut()
  }

  /** The drawer makes way for the new curve, unless the line has brought something to read or to move. */
  function onAdd(text: string): boolean {
    const letter = letterSet(text, graph.state.sliders)
    if (letter) {
      graph.setSlider(letter.name, letter.patch)
      return true
    }
    const isFirst = !graph.rts.length
    const drawn = new Set(graph.rts.filter((rt) => !rt.error).map(({ model }) => model))
    const { rt, error } = graph.addExpr(text)
    if (error) toast(error, 'error')
    // The slider a of an older line gives way to a function a(x): its curve is gone, and the drawer that says why may close.
    const lost = graph.rts.find((other) => other.error && drawn.has(other.model))
    if (lost) toast(`${graph.labelOf(lost)}: ${lost.error}`, 'error')
    const settled = settleParts(text)
    // Of several points, and of lines written with vectors, the list holds plain digits, and says nothing of them.
    if (rt && rt.model.src !== text && !rt.numerals.length && settled.text !== text) toast(settled.notes[0]!)
    if (rt && isCompact() && !error && !rt.info?.params.length && !rt.note()) showPanel(false)
    // The view was for the graphs that are gone.
    if (rt && isFirst) session.view.reveal([rt])
    return !!rt
  }

  panel.el.addEventListener('beforematch', () => showPanel(true))
  new ResizeObserver(layOut).observe(el)
  graph.on(['list', 'settings'], layOut)
  return {
    ...{ el, panel, table, ranges, styles, exporter },
    ...{ focusCanvas, openRanges, openStyles, showPanel, isPanelShown, isCompact },
    /** The view then has the size that it will be drawn at. */
    measure() {
      layOut()
      plane.surface.resize()
    },
  }
}

import { toolButton } from '../../../kit/graph-parts.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import {
  iconFit,
  iconGrid,
  iconHand,
  iconMenu,
  iconPalette,
  iconPointer,
  iconRanges,
  iconReset,
  iconZoomIn,
  iconZoomOut,
} from '../../../shell/ui/icons.ts'
import type { GraphSession } from '../control/session.ts'
import { ZOOM_STEP } from '../control/view-animator.ts'

export function createGraphToolbar(
  { graph, view }: GraphSession,
  open: Record<'menu' | 'ranges' | 'styles', () => void>,
) {
  const select = toolButton(iconPointer, 'Seleccionar objetos y trazar', () =>
    graph.setSettings({ mode: 'select' }),
  )
  const move = toolButton(iconHand, 'Mover el lienzo', () => graph.setSettings({ mode: 'move' }))
  const fit = toolButton(iconFit, 'Ajustar a las gráficas', () => view.zoomPreset('fit'))
  const grid = toolButton(iconGrid, 'Mostrar u ocultar la cuadrícula', () =>
    graph.setSettings({ grid: !graph.settings.grid }),
  )
  const menu = toolButton(iconMenu, 'Menú (zoom, traza, análisis, tabla…)', open.menu)
  const ranges = toolButton(iconRanges, 'Rangos de los ejes (x mín…x máx, y mín…y máx)', open.ranges)
  const styles = toolButton(iconPalette, 'Estilos gráficos', open.styles)
  menu.ariaHasPopup = 'menu'
  ranges.ariaHasPopup = styles.ariaHasPopup = 'dialog'
  for (const button of [fit, grid]) button.classList.add('g2d-secondary')
  const gap = () => h('hr.g2d-secondary')

  const el = h(
    '.graph-tools',
    { role: 'toolbar', 'aria-orientation': 'vertical', 'aria-label': 'Herramientas de la gráfica' },
    [menu, gap(), select, move, gap()],
    toolButton(iconZoomIn, 'Acercar (+)', () => view.zoomBy(ZOOM_STEP)),
    toolButton(iconZoomOut, 'Alejar (−)', () => view.zoomBy(1 / ZOOM_STEP)),
    toolButton(iconReset, 'Restablecer vista', () => view.zoomPreset('standard')),
    [fit, ranges, gap(), grid, styles],
  )

  graph.on(['settings'], () => {
    select.ariaPressed = String(graph.settings.mode === 'select')
    move.ariaPressed = String(graph.settings.mode === 'move')
    grid.ariaPressed = String(graph.settings.grid)
  })
  function setPalette(isOpen: boolean) {
    styles.ariaPressed = styles.ariaExpanded = String(isOpen)
  }
  setPalette(false)
  return { el, setPalette }
}

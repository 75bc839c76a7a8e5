import { retitle, toolButton } from '../../../kit/graph-parts.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import {
  icon3d,
  iconContourMap,
  iconHand,
  iconMenu,
  iconPalette,
  iconProjection,
  iconReset,
  iconRotate,
  iconViews,
  iconZoomIn,
  iconZoomOut,
} from '../../../shell/ui/icons.ts'
import type { Graph3dController } from '../controller.ts'

export const ZOOM_STEP = 0.85

interface ToolbarActions {
  onMenu(): void
  onViews(): void
  onPalette(): void
  onZoom(factor: number): void
  onReset(): void
}

export function createToolbar3d(
  graph: Graph3dController,
  { onMenu, onViews, onPalette, onZoom, onReset }: ToolbarActions,
) {
  const { settings } = graph.state
  const menu = toolButton(iconMenu, 'Menú (tecla menu)', onMenu)
  const rotate = toolButton(icon3d, 'Rotar (arrastrar)', () => graph.setDragMode('rotate'))
  const move = toolButton(iconHand, 'Mover (arrastrar)', () => graph.setDragMode('move'))
  const views = toolButton(iconViews, 'Vistas estándar (XY, XZ, YZ, isométrica)', onViews)
  const auto = toolButton(iconRotate, 'Auto-rotación', () => graph.toggle('autoRotate'))
  const projection = toolButton(iconProjection, 'Perspectiva / ortográfica', () => graph.toggle('proj'))
  const contour = toolButton(iconContourMap, 'Mapa de contorno 2D', () => graph.toggle('mode'))
  const styles = toolButton(iconPalette, 'Estilos del objeto', onPalette)
  menu.ariaHasPopup = views.ariaHasPopup = 'menu'
  styles.ariaHasPopup = 'dialog'
  for (const button of [auto, projection]) button.classList.add('g3d-secondary')
  const gap = () => h('hr.g3d-secondary')

  const el = h(
    '.graph-tools',
    { role: 'toolbar', 'aria-orientation': 'vertical', 'aria-label': 'Herramientas 3D' },
    [menu, gap(), rotate, move, gap()],
    toolButton(iconZoomIn, 'Acercar (+)', () => onZoom(ZOOM_STEP)),
    toolButton(iconZoomOut, 'Alejar (−)', () => onZoom(1 / ZOOM_STEP)),
    toolButton(iconReset, 'Restablecer vista', onReset),
    [views, gap(), auto, projection, contour, styles],
  )

  graph.on(['settings'], () => {
    const isPerspective = settings.proj === 'persp'
    const title = isPerspective
      ? 'Perspectiva (pulsa para ortográfica)'
      : 'Ortográfica (pulsa para perspectiva)'
    retitle(projection, title, isPerspective)
    rotate.ariaPressed = String(graph.viewer.mode() === 'rotate')
    move.ariaPressed = String(graph.viewer.mode() === 'move')
    auto.ariaPressed = String(settings.autoRotate)
    contour.ariaPressed = String(settings.mode === 'contour')
  })
  function setPalette(isOpen: boolean) {
    styles.ariaPressed = styles.ariaExpanded = String(isOpen)
  }
  setPalette(false)
  return { el, setPalette }
}

import { downloadBlob } from '../../../kit/download.ts'
import { setText } from '../../../kit/graph-parts.ts'
import { createAppMenu } from '../../../kit/menu.ts'
import { watchTheme } from '../../../kit/plot/theme-colors.ts'
import { ElementBuilder as h, readCssVar } from '../../../shell/ui/dom.ts'
import type { Graph3dController } from '../controller.ts'
import { menuItems, viewItems } from '../menu.ts'
import { DEFAULT_VIEW } from '../scene/orbit.ts'
import { createContourMap } from './contour-map.ts'
import { createObjectListPanel } from './panel.ts'
import { createStylesPopup } from './styles-popup.ts'
import { createToolbar3d } from './toolbar.ts'

const NO_SURFACE = 'El mapa de contorno necesita una superficie z = f(x,y).'
const NO_WEBGL =
  'Este dispositivo no ofrece WebGL, que la vista 3D necesita. El mapa de contorno 2D sí funciona.'

export type Graph3dScreen = ReturnType<typeof createScreen>

/** The list, and what floats over the stage, in which the controller has put its viewer. */
export function createScreen(graph: Graph3dController, stage: HTMLElement) {
  const { viewer } = graph
  const isMap = () => graph.state.settings.mode === 'contour'
  const shown = () => (isMap() ? map : viewer)
  const zoom = (factor: number) => shown().zoom(factor)
  const focusCanvas = () => shown().canvas.focus({ preventScroll: true })

  const panel = createObjectListPanel(graph)
  const map = createContourMap(graph)
  const styles = createStylesPopup(graph, (isOpen) => {
    toolbar.setPalette(isOpen)
    focusCanvas()
  })
  const menu = createAppMenu(() =>
    menuItems(graph, { exportPNG, openStyles: styles.open, edit: panel.editSelected }),
  )
  const views = createAppMenu(() => viewItems(graph), { title: 'Vistas' })
  const toolbar = createToolbar3d(graph, {
    onMenu: menu.open,
    onViews: views.open,
    onPalette: styles.toggle,
    onZoom: zoom,
    onReset: () => (isMap() ? map.reset() : viewer.setView(DEFAULT_VIEW)),
  })
  const hint = h('p.g3d-hint', { role: 'status' })
  stage.append(map.canvas, hint, toolbar.el)
  const el = h('.g3d', {}, h('.g3d-layout', {}, panel.el, stage), styles.el, menu.el, views.el)

  const obstacle = () => (isMap() ? !graph.heightMap() && NO_SURFACE : !viewer.canDraw && NO_WEBGL)

  async function exportPNG() {
    const reason = obstacle()
    if (reason) return graph.toast(reason, 'error')
    const picture = await fetch(shown().snapshot())
    downloadBlob(await picture.blob(), isMap() ? 'mapa-de-contorno.png' : 'grafica-3d.png')
  }

  graph.on(['list', 'settings'], () => {
    viewer.canvas.hidden = isMap()
    setText(hint, obstacle() || '')
  })
  new ResizeObserver(graph.stage.resize).observe(stage)
  watchTheme(viewer.canvas, () => {
    graph.stage.layOut()
    map.refreshColors()
  })
  // Writing in the scene is a picture, which a font that arrives later does not change.
  const font = `500 1em ${readCssVar('--f-mono')}`
  if (!document.fonts.check(font)) document.fonts.load(font).then(graph.stage.layOut, () => {})
  return { el, panel, styles, menu, views, zoom, focusCanvas }
}

import { ARROWS } from '../keys.ts'
import '../../styles/plot.css'
import type { KeyEvent } from '../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { dragAxis } from './axis-drag.ts'
import { attachGestures } from './gestures.ts'
import { attachHandles, type Handles } from './handles.ts'
import { type AxesOptions, drawAxes } from './painters/axes.ts'
import { drawGrid } from './painters/grid.ts'
import { createPlaneTools, type PlaneStyle } from './plane-tools.ts'
import { createSurface } from './surface.ts'
import type { ThemeColors } from './theme-colors.ts'
import { formatCommaTick, makeTicks, type TickSpec, upwardTicks } from './ticks.ts'
import { createOwnView, Viewport } from './viewport.ts'

export { drawDot, drawNamedDot, drawOutlinedText, drawPath, nearestNamedPoint } from './painters/plane.ts'
export type { PlaneStyle } from './plane-tools.ts'

export interface ToolPlaneOptions<Handle = string> extends Handles<Handle> {
  /** What the figure shows, for screen readers. */
  label?: string
  /** Filled in where it lacks something, and changed in place. */
  style?: Partial<PlaneStyle>
  onStyle?(): void
  /** The world box to show: x0, x1, y0, y1. */
  bounds?(): readonly [number, number, number, number] | null | undefined
  /** The room around the bounds, as a part of their span. */
  margin?: number
  /** False lets each axis take its own scale. */
  equal?: boolean
  /** The names of the axes, when they are not x and y. */
  letters?: AxesOptions['letters']
  /** False leaves the axes out: for a scene that brings its own scale. */
  axes?: boolean
  /** Marks the x axis in multiples of π. */
  pi?: boolean
  /** Writes the numbers of the axes with a decimal comma. */
  coma?: boolean
  /** Draws another grid; true when it has. */
  grid?(
    ctx: CanvasRenderingContext2D,
    vp: Viewport,
    xTicks: TickSpec,
    colors: ThemeColors,
  ): boolean | undefined
  /** Draws the figure over grid and axes. */
  draw(ctx: CanvasRenderingContext2D, vp: Viewport, colors: ThemeColors, style: PlaneStyle): void
  /** A tap or click on the plane, in world coordinates. */
  onClick?(x: number, y: number): void
  /** The plane stands in a page that scrolls: it leaves the wheel and upright swipes to the page. */
  pageScroll?: boolean
  /** Only zoom, fit and grid: for a graph, which has few points to drag and no style to choose. */
  fewTools?: boolean
}

export interface ToolPlane {
  el: HTMLElement
  canvas: HTMLCanvasElement
  vp: Viewport
  /** Draws in the next frame; for when the owner's data have changed. */
  redraw(): void
  /** Shows the bounds. */
  fit(redraw?: boolean): void
  colors(): ThemeColors
  refreshColors(): void
  /** Arrows, + and −, while the canvas has the focus. */
  handleKey(key: KeyEvent): boolean
  destroy(): void
}

/** A plane with a figure whose points can be dragged, and tools for the view. */
export function createToolPlane<Handle>(options: ToolPlaneOptions<Handle>): ToolPlane {
  const style = Object.assign(options.style ?? {}, { width: 2, labels: true, grid: true, ...options.style })
  const vp = new Viewport({ width: 300, height: 220 })
  const canvas = h('canvas.tg-canvas', {
    tabindex: 0,
    role: 'img',
    'aria-label': [options.label, 'Flechas: mover; + y −: zoom; arrastra los puntos.']
      .filter(Boolean)
      .join('. '),
  })
  let isFitted = false
  const ownView = createOwnView(vp)
  const surface = createSurface(canvas, vp, paint, {
    onResize: () => (isFitted ? ownView.showAgain() : showBounds()),
  })
  const { redraw } = surface

  const showBounds = () => ownView.show(fitBounds)
  function fitBounds() {
    isFitted = true
    const [x0, x1, y0, y1] = options.bounds?.() ?? [-5, 5, -4, 4]
    // Names stand outside the figure too.
    const least = 18 / Math.max(60, Math.min(vp.width, vp.height) - 36)
    vp.fit(x0, x1, y0, y1, options.margin ?? Math.max(0.1, least))
    if (options.equal !== false) vp.sx = vp.sy = Math.min(vp.sx, vp.sy)
  }
  function fit(andRedraw = true) {
    showBounds()
    if (andRedraw) redraw()
  }

  function paint(ctx: CanvasRenderingContext2D, colors: ThemeColors) {
    const { pi, coma, letters, grid, draw } = options
    const xTicks = makeTicks(vp.xmin, vp.xmax, vp.sx, { targetPx: Math.min(70, vp.width / 4), pi })
    const yTicks = upwardTicks(vp, 46, letters?.[1])
    if (style.grid && !grid?.(ctx, vp, xTicks, colors)) drawGrid(ctx, vp, xTicks, yTicks, colors)
    const withComma =
      ({ step }: TickSpec) =>
      (value: number) =>
        formatCommaTick(value, step)
    const formats = coma && !pi ? { fmtX: withComma(xTicks), fmtY: withComma(yTicks) } : {}
    if (options.axes !== false) drawAxes(ctx, vp, xTicks, yTicks, colors, { ...formats, letters })
    draw(ctx, vp, colors, style)
  }

  function zoom(steps: 1 | -1) {
    vp.zoomAt(vp.width / 2, vp.height / 2, 1.25 ** steps)
    redraw()
  }

  const tools = createPlaneTools({ style, onStyle: restyle, zoom, fit, few: options.fewTools })
  function restyle() {
    options.onStyle?.()
    redraw()
  }

  const hit = (px: number, py: number) => (tools.isMoving() ? null : options.hit?.(px, py, vp))
  const dragHandle = attachHandles(canvas, vp, { ...options, hit }, redraw)

  const hint = h('.tg-hint', { hidden: true }, 'Ctrl + rueda (o toca el plano) para el zoom')
  let hintTimer = 0
  attachGestures(canvas, {
    pan(dx, dy) {
      vp.pan(dx, dy)
      redraw()
    },
    zoom(x, y, factor) {
      vp.zoomAt(x, y, factor)
      redraw()
    },
    press(px, py) {
      return dragHandle(px, py) ?? (options.axes === false ? null : dragAxis(vp, px, py, redraw))
    },
    click: (px, py) => options.onClick?.(vp.toWorldX(px), vp.toWorldY(py)),
    keepsSwipe: tools.isMoving,
    leavesWheel(event) {
      if (!options.pageScroll || event.ctrlKey || document.activeElement === canvas) return false
      hint.hidden = false
      clearTimeout(hintTimer)
      hintTimer = window.setTimeout(() => {
        hint.hidden = true
      }, 1400)
      return true
    },
  })
  if (options.pageScroll) canvas.style.setProperty('--plot-touch', 'pan-y')

  return {
    el: h('.tg-plane', {}, canvas, tools.els, options.pageScroll && hint),
    canvas,
    vp,
    redraw,
    fit,
    colors: surface.colors,
    refreshColors: surface.refreshColors,
    handleKey({ action, ascii }) {
      if (document.activeElement !== canvas) return false
      const arrow = ARROWS[action ?? '']
      if (arrow) vp.pan(-40 * arrow.right, -40 * arrow.down)
      else if (ascii === '+') zoom(1)
      else if (ascii === '-') zoom(-1)
      else return false
      redraw()
      return true
    },
    destroy() {
      clearTimeout(hintTimer)
      surface.dispose()
    },
  }
}

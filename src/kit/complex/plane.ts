import '../../styles/viewers.css'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { attachGestures } from '../plot/gestures.ts'
import { attachHandles, type Handles } from '../plot/handles.ts'
import { drawAxes } from '../plot/painters/axes.ts'
import { drawGrid } from '../plot/painters/grid.ts'
import { createSurface } from '../plot/surface.ts'
import { makeTicks } from '../plot/ticks.ts'
import { createOwnView, Viewport } from '../plot/viewport.ts'
import { type PlaneColors, planeColors } from './plane-colors.ts'

export { drawArrow } from './arrow.ts'

/** Paints in CSS pixels of the canvas. */
export type PlanePainter = (ctx: CanvasRenderingContext2D, vp: Viewport, colors: PlaneColors) => void

interface PlaneWidgetOptions<Handle> extends Handles<Handle> {
  /** What the plane shows, for screen readers. */
  label?: string
  /** World units from side to side at the start and after `reset`. */
  range?: number
  grid?: boolean
  /** The names of the axes, asked at each painting. */
  letters?(): readonly [x: string, y: string]
  /** Paints under the grid. */
  drawUnder?: PlanePainter
  /** Paints over the axes. */
  draw?: PlanePainter
  /** The plane has been moved or zoomed. */
  onView?(): void
}

export interface PlaneWidget {
  el: HTMLElement
  canvas: HTMLCanvasElement
  vp: Viewport
  /** Draws in the next frame. Changes of size and theme are drawn without it. */
  redraw(): void
  /** Takes the size of its box and draws now. */
  resize(): void
  refreshColors(): void
  /** About the centre. */
  zoom(factor: number): void
  /** Moves the content by pixels. */
  pan(dx: number, dy: number): void
  reset(): void
  /** Shows a box with equal scales; the margin on each side is a fraction of its span. */
  fit(x0: number, x1: number, y0: number, y1: number, margin: number): void
  destroy(): void
}

/** A plane with grid and axes that is moved and zoomed by pointer, on which an app draws and has its handles dragged. */
export function PlaneWidget<Handle = never>({
  label = 'Plano. Flechas: mover; + y −: zoom.',
  range = 8,
  grid = true,
  letters,
  drawUnder,
  draw,
  onView,
  ...handles
}: PlaneWidgetOptions<Handle> = {}): PlaneWidget {
  const canvas = h('canvas.pm-canvas', { tabindex: 0, role: 'img', 'aria-label': label })
  const vp = new Viewport({ width: 300, height: 300 })
  const ownView = createOwnView(vp)
  const standardView = () => vp.reset(range)
  ownView.show(standardView)

  const surface = createSurface(
    canvas,
    vp,
    (ctx, theme) => {
      const colors = planeColors(theme)
      const paint = (painter?: PlanePainter) => {
        ctx.save()
        painter?.(ctx, vp, colors)
        ctx.restore()
      }
      paint(drawUnder)
      const xTicks = makeTicks(vp.xmin, vp.xmax, vp.sx)
      const yTicks = makeTicks(vp.ymin, vp.ymax, vp.sy)
      // Over a picture the grid is faint.
      ctx.globalAlpha = drawUnder ? 0.3 : 1
      if (grid) drawGrid(ctx, vp, xTicks, yTicks, colors)
      ctx.globalAlpha = 1
      drawAxes(ctx, vp, xTicks, yTicks, colors, { letters: letters?.() })
      paint(draw)
    },
    { onResize: ownView.showAgain },
  )

  function moved() {
    onView?.()
    surface.redraw()
  }
  function pan(dx: number, dy: number) {
    vp.pan(dx, dy)
    moved()
  }
  function zoomAt(x: number, y: number, factor: number) {
    vp.zoomAt(x, y, factor)
    moved()
  }
  const press = attachHandles(canvas, vp, handles, surface.redraw)
  const leaveGestures = attachGestures(canvas, { pan, zoom: zoomAt, press })

  return {
    el: h('.pm-plane', {}, canvas),
    canvas,
    vp,
    redraw: surface.redraw,
    resize: surface.paint,
    refreshColors: surface.refreshColors,
    zoom: (factor) => zoomAt(vp.width / 2, vp.height / 2, factor),
    pan,
    reset() {
      ownView.show(standardView)
      moved()
    },
    fit(...box) {
      ownView.show(() => {
        vp.fit(...box)
        vp.sx = vp.sy = Math.min(vp.sx, vp.sy)
      })
      moved()
    },
    destroy() {
      leaveGestures()
      surface.dispose()
    },
  }
}

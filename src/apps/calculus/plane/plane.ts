import type { CasPlotSpec, CurveRole } from '../../../engines/engine.ts'
import type { ThemeColors } from '../../../kit/plot/theme-colors.ts'
import {
  createToolPlane,
  drawDot,
  type ToolPlane,
  type ToolPlaneOptions,
} from '../../../kit/plot/tool-plane.ts'
import type { Viewport } from '../../../kit/plot/viewport.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { drawMarks, drawScene, ROLE_COLORS } from './painters.ts'
import { type Box, compileScene, fitScene } from './scene.ts'

export type Painter = (ctx: CanvasRenderingContext2D, vp: Viewport, colors: ThemeColors) => void

/** A point that can be dragged along a curve. Its owner keeps its place. */
interface CalcPlotHandle {
  x(): number
  f(x: number): number
  onMove(x: number): void
  onEnd?(): void
}

/** Every drawing of the app. It follows the theme and its own size by itself. */
export interface CalcPlane extends Pick<ToolPlane, 'el' | 'vp' | 'redraw' | 'handleKey' | 'destroy'> {
  /** Draws a plot, with a legend of what has a label, and unless told otherwise fits the view to it. */
  setSpec(spec: CasPlotSpec, autoFit?: boolean): void
  /** Shows this box; so does the button that fits the view, until the next plot. */
  fitTo(...box: Box): void
  /** What the tool draws over the plot. */
  setExtra(painter: Painter | null): void
  setHandle(handle: CalcPlotHandle | null): void
  toggleRole(role: CurveRole, shown: boolean): void
}

interface CalcPlaneOptions extends Pick<ToolPlaneOptions, 'letters'> {
  label: string
  cls?: string
}

export function CalcPlane({ label, cls, letters }: CalcPlaneOptions): CalcPlane {
  let scene = compileScene({})
  let box: Box | undefined
  let extra: Painter | null = null
  let handle: CalcPlotHandle | null = null
  const hidden = new Set<CurveRole>()
  const legend = h('.legend', { 'aria-hidden': 'true' })
  const placeOf = ({ x, f }: CalcPlotHandle) => [x(), f(x())] as const

  const plane: ToolPlane = createToolPlane<CalcPlotHandle>({
    label,
    letters,
    pageScroll: true,
    fewTools: true,
    get equal() {
      return scene.spec.equal ?? false
    },
    bounds: () => (box ??= fitScene(scene)),
    draw(ctx, vp, colors) {
      drawScene(ctx, vp, colors, scene, hidden)
      extra?.(ctx, vp, colors)
      drawMarks(ctx, vp, colors, scene)
      if (!handle) return
      drawDot(ctx, vp, placeOf(handle), colors.bg, 9.5)
      drawDot(ctx, vp, placeOf(handle), colors.accent, 7)
    },
    hit(px, py, vp) {
      if (!handle) return null
      const [x, y] = placeOf(handle)
      return Math.hypot(vp.toScreenX(x) - px, vp.toScreenY(y) - py) < 18 ? handle : null
    },
    onDrag: (dragged, x) => dragged.onMove(x),
    onDragEnd: (dragged) => dragged.onEnd?.(),
  })

  function update() {
    const named = [...scene.curves, ...scene.params, ...(scene.spec.lines ?? [])]
    const entries = named.map(({ label, role = 'tan' }) =>
      label && !hidden.has(role)
        ? h('span', {}, h('i', { style: `background: var(--${ROLE_COLORS[role]})` }), label)
        : null,
    )
    legend.replaceChildren(...entries.filter((entry) => entry !== null))
    plane.redraw()
  }

  const { vp, redraw, handleKey, destroy } = plane
  return {
    el: h(cls ? `.calc-plane.${cls}` : '.calc-plane', {}, plane.el, legend),
    vp,
    redraw,
    handleKey,
    destroy,
    setSpec(spec, autoFit = true) {
      scene = compileScene(spec)
      box = undefined
      if (autoFit) plane.fit()
      update()
    },
    fitTo(...given) {
      box = given
      plane.fit()
    },
    setExtra(painter) {
      extra = painter
      redraw()
    },
    setHandle(given) {
      handle = given
      redraw()
    },
    toggleRole(role, shown) {
      if (shown) hidden.delete(role)
      else hidden.add(role)
      update()
    },
  }
}

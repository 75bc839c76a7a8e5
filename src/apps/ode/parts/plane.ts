import { runInSlices } from '../../../engines/slices.ts'
import { nxLegend } from '../../../kit/frames/numeric/numeric-parts.ts'
import { createLatest } from '../../../kit/latest.ts'
import { writeLabel } from '../../../kit/plot/labels/labels.ts'
import { traceCurve } from '../../../kit/plot/painters/curve.ts'
import type { ThemeColors } from '../../../kit/plot/theme-colors.ts'
import { createToolPlane, type ToolPlaneOptions } from '../../../kit/plot/tool-plane.ts'
import type { Viewport, ViewportState } from '../../../kit/plot/viewport.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { Box, Point } from '../analysis/tracers.ts'
import { type Curve, colorOf, type Figure, type Ink } from './figure.ts'

export const MOST_SEEDS = 60

/** The part of the saved state that a plane writes when curves can be tapped into it. */
export interface Sketch {
  section: { seeds: Point[]; view: ViewportState | null }
  persist(): void
  /** The seeds have changed. */
  onSeeds(): void
}

/** A plane with its legend. While the view moves it only shifts the curves that it has; at rest it traces them anew. */
export function createOdePlane(
  label: string,
  { letters, sketch }: Pick<ToolPlaneOptions, 'letters'> & { sketch?: Sketch } = {},
) {
  let figure: Figure | null = null
  let traced: { view: Viewport; strokes: Stroke[] } | null = null
  /** The view for which curves were last asked; empty when the figure is newer. */
  let asked = ''
  let restTimer = 0
  let isSized = false
  const tracing = createLatest()
  const legend = h('div')
  const options: ToolPlaneOptions = {
    label,
    letters,
    equal: false,
    margin: 0,
    fewTools: true,
    pageScroll: true,
    bounds: () => figure?.bounds,
    draw,
    onClick: sketch && ((x, y) => tap([x, y])),
  }
  const plane = createToolPlane(options)
  const { vp, canvas } = plane

  function draw(ctx: CanvasRenderingContext2D, _: Viewport, colors: ThemeColors) {
    isSized = true
    if (!figure) return
    if (asked !== vp.signature()) {
      clearTimeout(restTimer)
      tracing.cancel()
      restTimer = window.setTimeout(retrace, asked ? REST_MS : 0)
      asked = vp.signature()
    }
    ctx.save()
    figure.under?.(ctx, vp, colors)
    if (traced) for (const stroke of traced.strokes) drawStroke(ctx, vp, colors, stroke, traced.view)
    figure.over?.(ctx, vp, colors)
    ctx.restore()
  }

  function retrace() {
    if (sketch) {
      // A view that nobody has moved is not kept: it then fits a screen of any size.
      const isFitted = boxOf(vp).every((edge, at) => Math.abs(edge - (figure?.bounds[at] ?? edge)) < 1e-9)
      sketch.section.view = isFitted ? null : vp.toJSON()
      sketch.persist()
    }
    const view = vp.clone()
    const curves = figure?.curves?.(boxOf(view)) ?? []
    view.setSize(view.width * OVERSCAN, view.height * OVERSCAN)
    const show = (strokes: Stroke[]) => {
      traced = { view, strokes }
      canvas.dataset.curves = String(strokes.length)
      plane.redraw()
    }
    tracing.run((signal) => runInSlices(strokesOf(curves, view), signal), show, console.error)
  }

  /** The seeds as they were before each of the last two taps, for a double click to take back. */
  let taps: { time: number; before: Point[] }[] = []
  function tap(point: Point) {
    taps = [...taps.slice(-1), { time: performance.now(), before: sketch!.section.seeds }]
    setSeeds([...sketch!.section.seeds, point])
  }
  function setSeeds(seeds: Point[]) {
    sketch!.section.seeds = seeds.slice(-MOST_SEEDS)
    sketch!.persist()
    sketch!.onSeeds()
  }
  canvas.addEventListener('dblclick', () => {
    const first = taps.find(({ time }) => performance.now() - time < 1500)
    taps = []
    if (first) setSeeds(first.before)
    plane.fit()
  })
  canvas.title = `${sketch ? 'Toca para trazar una curva · ' : ''}arrastra para mover · rueda o pellizco para zoom · doble clic para reencuadrar`

  function stop() {
    clearTimeout(restTimer)
    tracing.cancel()
    asked = ''
  }

  return {
    el: h('div', {}, plane.el, legend),
    /** The plane alone: where it stands beside its form, the element around both has no place of its own to be seen at. */
    drawing: plane.el,
    handleKey: plane.handleKey,
    focus: () => canvas.focus(),
    setSeeds,
    stop,
    redraw: plane.redraw,
    /** Shows another figure in the view as it is. */
    update(next: Figure | null) {
      stop()
      figure = next
      if (!next) traced = null
      legend.replaceChildren(
        next?.legend.length ? nxLegend(next.legend.map(([ink, name]) => [cssOf(ink), name])) : '',
      )
      plane.redraw()
    },
    /** Shows another figure within its bounds, or in the view that was saved. */
    show(next: Figure | null, axes = letters) {
      traced = null
      options.letters = axes
      this.update(next)
      plane.fit()
      vp.assign(sketch?.section.view)
    },
    /** What another plane takes over to show the same. */
    view: () => vp.toJSON(),
    /** What is seen. A saved view has its scale before it has its size. */
    window(): Box {
      const view = vp.clone()
      if (!isSized && sketch?.section.view && canvas.clientWidth)
        view.setSize(canvas.clientWidth, canvas.clientHeight)
      return boxOf(view)
    },
    destroy() {
      stop()
      plane.destroy()
    },
  }
}

const REST_MS = 120
/** Graphs are sampled past the edges, so that a short pan finds them there. */
const OVERSCAN = 1.6

/** A curve as a path in the pixels of the view for which it was traced. */
interface Stroke {
  curve: Curve
  path: Path2D
  /** Some of its points, for its name. */
  seen: (readonly number[])[]
}

function* strokesOf(curves: Iterable<Curve>, view: Viewport): Generator<void, Stroke[]> {
  const strokes: Stroke[] = []
  for (const curve of curves) {
    const path = new Path2D()
    let seen: (readonly number[])[] = []
    if ('graph' in curve)
      traceCurve(path, view, curve.graph, { jump: curve.jump && (curve.jump * view.height) / OVERSCAN })
    else seen = curve.lines.flatMap((line) => traceLine(path, view, line))
    strokes.push({
      curve,
      path,
      seen: [0.5, 0.2, 0.8, 0.35, 0.65].flatMap((part) =>
        seen.slice(seen.length * part, seen.length * part + 1),
      ),
    })
    yield
  }
  return strokes
}

/** Adds a line to the path, broken where it has no value or is far away. Gives those of its points that can be seen. */
function traceLine(path: Path2D, view: Viewport, line: Iterable<readonly number[]>) {
  const seen: (readonly number[])[] = []
  let [lastX, lastY] = [Number.NaN, 0]
  for (const point of line) {
    const [x, y] = [view.toScreenX(point[0]!), view.toScreenY(point[1]!)]
    if (Math.abs(x - lastX) + Math.abs(y - lastY) < 0.7) continue
    const isNear = Math.abs(x) <= 3e4 && Math.abs(y) <= 3e4
    if (isNear) path[Number.isNaN(lastX) ? 'moveTo' : 'lineTo'](x, y)
    ;[lastX, lastY] = [isNear ? x : Number.NaN, y]
    if (Math.max(Math.abs(x / view.width - 0.5), Math.abs(y / view.height - 0.5)) < 0.4 / OVERSCAN)
      seen.push(point)
  }
  return seen
}

function drawStroke(
  ctx: CanvasRenderingContext2D,
  vp: Viewport,
  colors: ThemeColors,
  stroke: Stroke,
  view: Viewport,
) {
  const { curve, seen } = stroke
  const moved = new Path2D()
  moved.addPath(stroke.path, {
    a: vp.sx / view.sx,
    d: vp.sy / view.sy,
    e: vp.toScreenX(view.xmin),
    f: vp.toScreenY(view.ymax),
  })
  const color = colorOf(colors, curve.ink, curve.alpha)
  Object.assign(ctx, { strokeStyle: color, lineWidth: curve.width ?? 2, lineJoin: 'round' })
  ctx.setLineDash(curve.dash ?? [])
  ctx.stroke(moved)
  ctx.setLineDash([])
  if ('label' in curve && curve.label)
    writeLabel(ctx, {
      text: curve.label,
      at: seen.map(([x, y]) => [vp.toScreenX(x!), vp.toScreenY(y!)]),
      color,
    })
}

const boxOf = ({ xmin, xmax, ymin, ymax }: Viewport): Box => [xmin, xmax, ymin, ymax]
const cssOf = (ink: Ink) => (typeof ink === 'number' ? `var(--plot-${(ink % 6) + 1})` : `var(--${ink})`)

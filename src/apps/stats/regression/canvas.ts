/*
 * Shows the regression on a canvas and turns gestures on it into calls of `edits`; the data itself
 * is not changed here. `draw` keeps the points it was given, and hit testing works on those, so
 * the indices sent to `edits` refer to the last drawing. A press near a point starts a drag or a
 * tap, while a click elsewhere adds a point after a short wait. `isDragging` links both halves: it
 * separates a drag from a tap and holds the axes still during the drag.
 */
import { extent, type Numbers } from '../../../domain/statistics/lists.ts'
import type { FitResult } from '../../../domain/statistics/regression/fit-model.ts'
import { attachGestures } from '../../../kit/plot/gestures.ts'
import { attachHandles } from '../../../kit/plot/handles.ts'
import { drawFunction } from '../../../kit/plot/painters/data.ts'
import { drawPath } from '../../../kit/plot/painters/plane.ts'
import { strokePath } from '../../../kit/plot/painters/stroke.ts'
import { withAlpha } from '../../../kit/plot/theme-colors.ts'
import { drawLevel, paintPoints } from '../plot/marks.ts'
import { evenly, type Picture, StatsPlot, widened } from '../plot/stats-plot.ts'
import type { StatsState } from '../state.ts'

type Settings = StatsState['reg']
type Points = { x: Numbers; y: Numbers }

/** What the user does to the points, which are told by their places among the drawn ones. */
export interface PointEdits {
  /**
   * Called again and again during a drag, with rounded coordinates; `drop` then follows once, at
   * its end.
   */
  move(index: number, x: number, y: number): void
  drop(): void
  add(x: number, y: number): void
  remove(index: number): void
}

const DOUBLE_TAP_MS = 400
const ADD_DELAY_MS = 260
/** A finger that taps moves a little too. */
const DRAG_START_PX = 4

/** The points with their fits, the best first, or the residuals of the best. */
export function RegressionCanvas(settings: Readonly<Settings>, edits: PointEdits) {
  const { el, canvas, vp, show } = StatsPlot('Nube de puntos y curva ajustada')
  let points: Points = { x: [], y: [] }
  let [isEditable, isDragging] = [false, false]
  let adding: ReturnType<typeof setTimeout> | undefined
  // The last plain tap on a point; an index of -1 matches no point.
  let tapped = { index: -1, at: 0 }

  function hit(px: number, py: number) {
    if (!isEditable) return null
    // `reach` shrinks to the distance of each closer point, so the nearest within 12 pixels wins,
    // or within 20 for a finger.
    let [nearest, reach]: [number | null, number] = [null, matchMedia('(pointer: coarse)').matches ? 20 : 12]
    for (const [i, x] of points.x.entries()) {
      const distance = Math.hypot(vp.toScreenX(x) - px, vp.toScreenY(points.y[i]!) - py)
      if (distance <= reach) [nearest, reach] = [i, distance]
    }
    return nearest
  }
  const rounded = (x: number, y: number) => [roundPlace(x, vp.sx), roundPlace(y, vp.sy)] as const
  const onDrag = (index: number, x: number, y: number) => edits.move(index, ...rounded(x, y))
  function onDragEnd(index: number) {
    const isDouble = tapped.index === index && performance.now() - tapped.at < DOUBLE_TAP_MS
    // A drag or a completed double tap clears the memory, so neither can serve as the first half
    // of the next double tap.
    tapped = { index: isDragging || isDouble ? -1 : index, at: performance.now() }
    if (isDragging) {
      // Lowered before `drop`, so that a drawing made in answer to it fits the axes to the points
      // again.
      isDragging = false
      edits.drop()
    } else if (isDouble) edits.remove(index)
  }
  const takeHold = attachHandles(canvas, vp, { hit, onDrag, onDragEnd }, () => {})

  attachGestures(canvas, {
    pan() {},
    zoom() {},
    leavesWheel: () => true,
    press(px, py) {
      const drag = takeHold(px, py)
      if (!drag) return null
      const move = (x: number, y: number) => {
        // Moves below the threshold are swallowed, so a shaky tap leaves the point in place. Once
        // a drag has begun it stays one, even if the pointer returns to its start.
        isDragging ||= Math.hypot(x - px, y - py) >= DRAG_START_PX
        if (isDragging) drag.move(x, y)
      }
      return { ...drag, move }
    },
    click(px, py) {
      // A second click while one is waiting cancels it, so a double click on an empty spot adds
      // nothing.
      if (adding || !isEditable) return cancelAdding()
      // Worked out now rather than in the timer, since the view may have changed by then.
      const place = rounded(vp.toWorldX(px), vp.toWorldY(py))
      adding = setTimeout(() => {
        adding = undefined
        edits.add(...place)
      }, ADD_DELAY_MS)
    },
  })

  function cancelAdding() {
    clearTimeout(adding)
    adding = undefined
  }

  return {
    el,
    cancelAdding,
    draw(shown: Points, fits: readonly FitResult[]) {
      points = shown
      const residualsOf = settings.view === 'residuals' && fits[0]
      // In the residual view heights on the screen are not values of y, so a drag there could not
      // be turned into a point. Without any fit the curve picture is shown and editing stays
      // possible.
      isEditable = settings.edit && !residualsOf
      show(residualsOf ? residualPicture(residualsOf) : curvePicture(points, fits, settings.band), isDragging)
    },
  }
}

function curvePicture(
  points: Points,
  [fit, ...rivals]: readonly FitResult[],
  band: Settings['band'],
): Picture {
  const spanOf = (values: Numbers) => (values.length ? widened(extent(values)) : ([0, 10] as const))
  return {
    x: spanOf(points.x),
    y: spanOf(points.y),
    margin: 0.1,
    paint(ctx, vp, colors) {
      if (fit && band !== 'none' && fit.df > 0) {
        // Points where either limit is infinite or not a number are dropped, as one of them would
        // spoil the whole outline.
        const bounds = evenly([vp.xmin, vp.xmax], 121)
          .map((x) => [x, fit.predict(x)[band === 'mean' ? 'ciMean' : 'ciPred']] as const)
          .filter(([, [low, high]]) => Number.isFinite(low + high))
        const reach = vp.ymax - vp.ymin
        // Limits far away are cut one view height beyond the edge: with 0 to 10 in view they stay
        // within -10 and 20. The outline runs along the lower edge and returns along the upper
        // one.
        const edge = (side: 0 | 1) =>
          bounds.map(
            ([x, ci]) => [x, Math.min(vp.ymax + reach, Math.max(vp.ymin - reach, ci[side]))] as const,
          )
        drawPath(ctx, vp, [...edge(0), ...edge(1).reverse()], { fill: withAlpha(colors.series[1]!, 0.16) })
      }
      for (const [i, { f }] of rivals.slice(0, 3).entries()) {
        drawFunction(ctx, vp, f, withAlpha(colors.series[i + 2]!, 0.7), 1.4)
      }
      if (fit) drawFunction(ctx, vp, fit.f, colors.series[1]!, 2.4)
      paintPoints(ctx, vp, colors, points, colors.series[0]!, 4.5)
      if (fit) paintPoints(ctx, vp, colors, picked(points, fit.outliers), colors.bad, 6)
    },
  }
}

function residualPicture({ x, residuals, range, s, outliers }: FitResult): Picture {
  // Symmetric about zero: residuals from -2 to 3 give a reach of 3.45. The tiny fallback keeps the
  // axis from collapsing when all the residuals are 0.
  const reach = 1.15 * (Math.max(...extent(residuals).map(Math.abs)) || 1e-12)
  const points = { x, y: residuals }
  return {
    x: range,
    y: [-reach, reach],
    margin: 0.08,
    paint(ctx, vp, colors) {
      drawLevel(ctx, vp, 0, colors.muted, [4, 4])
      ctx.fillStyle = withAlpha(colors.series[1]!, 0.12)
      // The band of ±2s: it starts at 2s and goes down 4s, converted to pixels by `vp.sy`.
      if (s > 0) ctx.fillRect(0, vp.toScreenY(2 * s), vp.width, 4 * s * vp.sy)
      ctx.beginPath()
      // Thousands of sticks would be one blot.
      for (const [i, at] of x.length <= 1000 ? x.entries() : []) {
        ctx.moveTo(vp.toScreenX(at), vp.toScreenY(0))
        ctx.lineTo(vp.toScreenX(at), vp.toScreenY(residuals[i]!))
      }
      strokePath(ctx, colors.series[0]!, 1)
      paintPoints(ctx, vp, colors, points, colors.series[0]!)
      paintPoints(ctx, vp, colors, picked(points, outliers), colors.bad, 5.5)
    },
  }
}

const picked = ({ x, y }: Points, indices: Numbers) => ({
  x: indices.map((i) => x[i]!),
  y: indices.map((i) => y[i]!),
})

/** Six significant digits, or more where they would not tell one pixel from the next. */
function roundPlace(value: number, pxPerUnit: number): number {
  // At 50 pixels per unit, 12345.678 lies about 617284 pixels from zero, which asks for 7 digits
  // and gives 12345.68. For 0 the logarithm is minus infinity, and the minimum of 6 takes over.
  const needed = Math.ceil(Math.log10(Math.abs(value) * pxPerUnit)) + 1
  return Number(value.toPrecision(Math.min(15, Math.max(6, needed))))
}

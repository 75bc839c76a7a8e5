/*
 * Draws the Argand scene and turns drags into new numbers. The scene is fetched through a callback
 * at each use, so nothing of it is kept here: a drag reports the snapped number to the caller, who
 * stores it and asks for a redraw. `reveal` is separate from drawing, and the caller decides when
 * the view may move.
 */
import { type ComplexNumber, complex } from '../../../engines/complex/number.ts'
import { type PlanePainter, PlaneWidget } from '../../../kit/complex/plane.ts'
import { writeLabel } from '../../../kit/plot/labels/labels.ts'
import { drawDot, drawPath } from '../../../kit/plot/painters/plane.ts'
import type { ArgandScene } from '../mathematics/argand.ts'
import { snapStep } from '../mathematics/visual-operations.ts'
import { drawNumber, pointOf } from './parts.ts'

/** Numbers as arrows whose tips can be dragged, and the construction of an operation on them. */
export function createArgandPlane(
  scene: () => ArgandScene,
  onDrag: (k: number, to: ComplexNumber) => void,
  onDragEnd: () => void,
) {
  const plane: PlaneWidget = PlaneWidget<number>({
    label:
      'Plano de Argand. Arrastra las puntas de las flechas; flechas del teclado mueven el número seleccionado.',
    draw: (...canvas) => drawScene(scene(), ...canvas),
    hit(px, py, vp) {
      const gaps = scene().numbers.map(({ re, im }) =>
        Math.hypot(vp.toScreenX(re) - px, vp.toScreenY(im) - py),
      )
      const least = Math.min(...gaps)
      // A tip is caught within 14 pixels, and of equal distances the first number wins. Without
      // numbers `least` is Infinity, which gives null.
      return least < 14 ? gaps.indexOf(least) : null
    },
    onDrag(k, x, y) {
      const step = snapStep(plane.vp.sx)
      // Multiplying by the step leaves binary residue: at 50 pixels per unit the step is 0.1, and
      // 1.23 would become 1.2000000000000002. Fourteen digits make it 1.2.
      const snap = (value: number) => Number((Math.round(value / step) * step).toPrecision(14))
      onDrag(k, complex(snap(x), snap(y)))
    },
    onDragEnd,
  })

  /** Fits the view where a tip is out of sight, or where all are a dot, as after larger numbers. */
  function reveal() {
    const { numbers, result } = scene()
    // The origin counts as a tip because the arrows start there. An infinite result is left out,
    // as no view could hold it.
    const tips = [complex(0), ...numbers, ...(result?.isFinite() ? [result] : [])]
    plane.resize()
    const { xmin, xmax, ymin, ymax } = plane.vp
    const size = Math.max(...tips.map((z) => z.abs()))
    // The farthest tip must exceed a twelfth of the shorter side: in a view 6 high, more than 0.5.
    // Numbers that are all 0 pass, since no zoom would make them larger.
    const isLegible = 12 * size > Math.min(xmax - xmin, ymax - ymin) || size === 0
    if (isLegible && tips.every(({ re, im }) => re > xmin && re < xmax && im > ymin && im < ymax)) return
    const [xs, ys] = [tips.map(({ re }) => re), tips.map(({ im }) => im)]
    plane.fit(Math.min(...xs), Math.max(...xs), Math.min(...ys), Math.max(...ys), 0.2)
  }
  return { ...plane, reveal }
}

function drawScene(
  { numbers, selected, op, n, result }: ArgandScene,
  ...[ctx, vp, colors]: Parameters<PlanePainter>
) {
  const shown = result?.isFinite() ? result : undefined
  if (shown && op.construction) {
    // For an operation on one number, `numbers[1]` may be undefined; the construction of the
    // conjugate ignores it.
    const corners = op.construction(numbers[0]!, numbers[1]!, shown)
    drawPath(ctx, vp, corners.map(pointOf), { stroke: colors.muted, width: 1.2, dash: [5, 4] })
  } else if (shown) {
    ctx.lineWidth = 1.2
    // Both arcs have the same radius, so z₁ goes last and lies over the result's. For a product
    // with arguments 30° and 40°, the part of the 70° arc left showing is the 40° of z₂.
    for (const [z, color] of [
      [shown, colors.accent],
      [numbers[0]!, colors.p1],
    ] as const) {
      ctx.strokeStyle = color
      ctx.beginPath()
      // Screen y grows downwards, hence the negated angle. The last argument picks the direction:
      // for i the arc runs anticlockwise from 0 to -π/2, a quarter turn instead of three.
      ctx.arc(vp.toScreenX(0), vp.toScreenY(0), 26, 0, -z.arg(), z.arg() > 0)
      ctx.stroke()
    }
  }
  for (const [k, z] of numbers.entries()) {
    // The colours repeat after six, so z7 has that of z1. The list of numbers counts its swatches
    // the same way.
    const color = colors.series[k % 6]!
    drawDot(ctx, vp, pointOf(z), color, k === selected ? 5.5 : 4)
    writeLabel(ctx, {
      text: `z${k + 1}`,
      at: drawNumber(ctx, vp, z, { color, width: k === selected ? 3 : 2.2 }),
      side: [z.re, -z.im],
      gap: 9,
      color,
    })
  }
  if (!shown) return
  const color = colors.accent
  const at = drawNumber(ctx, vp, shown, { color, width: 2.6, dash: [7, 4] })
  // With n = 3, `z₁ⁿ` is written `z₁^3`; the other labels have no ⁿ and stay as they are.
  writeLabel(ctx, { text: op.label.replace('ⁿ', `^${n}`), at, side: [shown.re, -shown.im], color })
}

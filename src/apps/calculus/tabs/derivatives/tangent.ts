/*
 * Shows a point on a curve with its tangent, normal and secant, and answers at two speeds.
 * Numerical derivatives compiled from the formula update the text and drawing at every movement,
 * while the exact steps are asked of the engine on a run, at the end of a drag or after key
 * presses have rested. The closures share curve, x0 and timer. A run drops the old curve, reads
 * both texts, reframes the plane if needed, describes the point and then asks the engine. Dragging
 * and nudging go through move, which skips the reading of the formula.
 */
import { withoutDoubt } from '../../../../engines/text/own-numbers.ts'
import { readNumber } from '../../../../engines/typed/numbers.ts'
import { unsaid } from '../../../../kit/frames/given.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import { formAndFigure, tgButton, tgCheckbox, tgNote, tgRow } from '../../../../kit/frames/tool-frame.ts'
import { writeLabel } from '../../../../kit/plot/labels/labels.ts'
import { drawCurve } from '../../../../kit/plot/painters/curve.ts'
import { finiteRange } from '../../../../kit/plot/painters/data.ts'
import { drawDot } from '../../../../kit/plot/tool-plane.ts'
import { drawVertical, roleColor } from '../../plane/painters.ts'
import { CalcPlane, type Painter } from '../../plane/plane.ts'
import { isOutside, limitsAround } from '../../plane/scene.ts'
import { calcFields, calcTextField, readTexts } from '../../tools/controls.ts'
import { createLiveLine, readField } from '../../tools/live-line.ts'
import { calcNumberLatex, formatCalcNumber } from '../../tools/numbers.ts'
import { createCalcOutput } from '../../tools/output.ts'
import { asNumber, compileCalcFunction, readCalcNumber } from '../../tools/reading.ts'
import { runCalcLab } from '../../tools/requests.ts'
import type { CalcTabContext, CalcToolView } from '../../tools/tool.ts'
import { compileDerivatives } from './methods.ts'

const schema = saved.record({ expr: 'x^3-3x', x0: '1.5', h: '0.5', normal: true, secant: true })

/** A run of key presses asks the engine once, when it has rested this long. */
const REST_MS = 500

/** A point that is dragged along a curve, with its tangent, normal and secant. */
export function createTangentExplorer(context: CalcTabContext): CalcToolView {
  const state = schema.restoreIn(context.store, 'tangent')
  const plane = CalcPlane({ label: 'Curva con recta tangente y normal; arrastra el punto' })
  const output = createCalcOutput(context.ctx)
  const live = createLiveLine(context.ctx, output.answer)
  // A change of f or x₀ needs a full run, but h only affects the secant, which is read from the
  // state while painting, so a redraw is enough.
  const fields = {
    expr: calcTextField(context, state, 'expr', 'f(x) =', 'f', run),
    x0: calcTextField(context, state, 'x0', 'x₀ =', 's', run),
    h: unsaid(calcTextField(context, state, 'h', 'secante h =', 's', plane.redraw)),
  }
  // Undefined while the texts cannot be read. The painter, move, nudge and askExact all check it
  // first.
  let curve: Curve | undefined
  let x0 = 0
  let timer = 0

  function run() {
    // Kept before the curve is dropped, to tell further down whether the formula has changed.
    // After a failed run it is undefined, so the next good one frames the plane again.
    const drawn = curve?.expr
    curve = undefined
    output.clear()
    const { settled, notes } = readTexts(state, schema.defaults())
    live.attempt(notes, () => {
      // Both fields are read before curve is assigned. If x₀ cannot be read, curve stays undefined
      // even though the formula was good, and no lines are painted for a mismatched pair.
      const read = readField(fields.expr, () => compileCurve(settled.expr))
      x0 = readField(fields.x0, () => readCalcNumber(settled.x0, 'x₀'))
      curve = read
      // The view is left as it is when the same formula is run again and the point is still in
      // sight, so the end of a drag does not make the plane jump.
      if (curve.expr !== drawn || isOutside(plane.vp, x0, curve.f(x0))) frame(curve)
      describe(curve)
      askExact()
    })
  }

  function frame({ expr, f, at }: Curve) {
    const [y, m] = at(x0)
    const ylimits = limitsAround([y, f(x0 - 0.5), f(x0 + 0.5)])
    // The end of the secant is held within ylimits, so a large h cannot stretch the plane beyond
    // them. An unreadable h counts as 0, which gives the height of the point itself.
    const secant = Math.min(Math.max(f(x0 + (readNumber(state.h) ?? 0)), ylimits[0]), ylimits[1])
    plane.setSpec({
      curves: [{ expr, label: 'f' }],
      xrange: [x0 - 5, x0 + 5],
      ylimits,
      yrange: finiteRange([y, secant]),
      // Only then does the normal look perpendicular.
      equal: Math.abs(y) < 5 && Math.abs(m) < 10,
    })
    plane.setHandle({ x: () => x0, f, onMove: move, onEnd: run })
  }

  // Runs at every step of a drag, so it asks nothing of the engine. Rounding to four decimals
  // keeps the field and the drawn point equal: 1.23456 becomes 1.2346 in both. Exact steps already
  // shown belong to the previous point and are cleared.
  function move(x: number) {
    if (!curve) return
    x0 = Number(x.toFixed(4))
    fields.x0.set(withoutDoubt(String(x0), state.expr))
    clearTimeout(timer)
    output.clear()
    describe(curve)
  }

  function describe({ at }: Curve) {
    plane.redraw()
    live.show(...describePoint(x0, at(x0)))
  }

  // Cancels the waiting timer so that the same point is not asked for twice, and asks nothing
  // where f has no value. The point is taken from the text of the field, not from the number x0.
  function askExact() {
    clearTimeout(timer)
    if (!curve || Number.isNaN(curve.at(x0)[0])) return
    const { expr } = curve
    const { settled } = readTexts(state, schema.defaults())
    output.run(context.getCas, async (cas) =>
      runCalcLab(cas, { sub: 'tangent', expr, point: asNumber(settled.x0, 'x₀') }),
    )
  }

  const box = (key: 'normal' | 'secant', label: string) =>
    tgCheckbox(label, state[key], (isOn) => {
      state[key] = isOn
      context.persist()
      plane.redraw()
    })

  // Set once: curve, x0 and the state are looked up at each painting, so later changes need only a
  // redraw. A null h switches the secant off.
  plane.setExtra((...canvas) => {
    if (curve) paintLines(curve, x0, state.normal, state.secant ? readNumber(state.h) : null)(...canvas)
  })
  run()
  return {
    el: formAndFigure({
      form: [
        tgNote(
          'Arrastra el punto sobre la curva (o usa ◀ ▶). Al soltar se calculan las rectas exactas con pasos.',
        ),
        calcFields(Object.values(fields)),
        tgRow(
          tgButton('Calcular', run, { primary: true }),
          box('normal', 'Normal'),
          box('secant', 'Secante'),
        ),
      ],
      answer: live.el,
      figure: plane.el,
      details: output.details,
    }),
    run,
    planes: [plane],
    // One step is a tenth: from 1.5 it goes to 1.6. Since move clears the timer before a new one
    // is set, a run of presses leaves a single request waiting.
    nudge(step) {
      if (!curve) return false
      move(x0 + step / 10)
      timer = window.setTimeout(askExact, REST_MS)
      return true
    },
    onHide: () => clearTimeout(timer),
  }
}

/** The figures of a point of the curve, and what they say. */
export function describePoint(
  x0: number,
  [y, m, bend]: [y: number, m: number, bend: number],
): [formulas: string[], text: string] {
  if (Number.isNaN(y)) return [[], 'x₀ fuera del dominio.']
  const point = `P(${calcNumberLatex(x0)},\\ ${calcNumberLatex(y)})`
  if (!Number.isFinite(m)) return [[point], 'f no tiene derivada en x₀']
  const growth = m === 0 ? 'tangente horizontal (punto crítico)' : `f ${m > 0 ? 'crece' : 'decrece'} en x₀`
  // For x³ − 3x at 1.5 the slope is 3.75, the angle about 75.07° and the second derivative 9, so f
  // grows and is concave upwards. A second derivative of 0 or NaN says nothing about concavity.
  return [
    [
      point,
      `m = f'(x_0) \\approx ${calcNumberLatex(m)}`,
      `\\theta \\approx ${calcNumberLatex((Math.atan(m) * 180) / Math.PI, 4)}^\\circ`,
      ...(Number.isFinite(bend) ? [`f''(x_0) \\approx ${calcNumberLatex(bend)}`] : []),
    ],
    bend ? `${growth} · cóncava hacia ${bend > 0 ? 'arriba' : 'abajo'}` : growth,
  ]
}

type Curve = ReturnType<typeof compileCurve>

function compileCurve(text: string) {
  const formula = compileCalcFunction(text)
  return { expr: formula.casText, f: formula.fn, at: compileDerivatives(formula) }
}

const paintLines =
  ({ f, at }: Curve, x0: number, withNormal: boolean, h: number | null): Painter =>
  (ctx, vp, colors) => {
    const [y, m] = at(x0)
    if (!Number.isFinite(m)) return
    const line = (slope: number, color: string, width: number, dash?: number[]) =>
      drawCurve(ctx, vp, (x) => y + slope * (x - x0), color, width, { dash })
    line(m, roleColor(colors, 'tan'), 2)
    // A horizontal tangent has a vertical normal, for which −1/m is not finite, so it cannot be
    // drawn as a function of x.
    if (withNormal && m === 0) drawVertical(ctx, vp, x0, roleColor(colors, 'normal'), [7, 4])
    else if (withNormal) line(-1 / m, roleColor(colors, 'normal'), 1.6, [7, 4])
    // Leaves out the secant when h is null or 0, as the slope divides by h, and when f has no
    // finite value at its other end. With x³ − 3x, x₀ = 1.5 and h = 0.5 the slope is (2 +
    // 1.125)/0.5 = 6.25.
    if (!h || !Number.isFinite(f(x0 + h))) return
    const [x1, y1] = [x0 + h, f(x0 + h)]
    line((y1 - y) / h, colors.warn, 1.6, [3, 4])
    drawDot(ctx, vp, [x1, y1], colors.warn)
    const text = `m_sec ≈ ${formatCalcNumber((y1 - y) / h, 4)}`
    writeLabel(ctx, {
      text,
      at: [vp.toScreenX(x1), vp.toScreenY(y1)],
      side: [1, 1],
      gap: 7,
      color: colors.warn,
    })
  }

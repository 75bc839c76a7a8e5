/*
 * Shows a motion s(t) with its velocity and acceleration in three stacked graphs that share one
 * marked instant. `run` reads the fields, compiles the derivatives, fits the planes and asks for
 * the symbolic working; `move` then changes the instant without reading anything again. Both work
 * on `motion`, which is undefined unless the last reading succeeded, and on the saved `state.t`.
 * The painters read these two when they draw, so a redraw is enough to show a new instant.
 */
import { optionsOf } from '../../../../kit/frames/controls.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import { formAndFigure, tgButton, tgRow } from '../../../../kit/frames/tool-frame.ts'
import { drawCurve } from '../../../../kit/plot/painters/curve.ts'
import { drawDot } from '../../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { drawVertical } from '../../plane/painters.ts'
import { CalcPlane } from '../../plane/plane.ts'
import { spread } from '../../plane/scene.ts'
import { calcExamples, calcFields, calcTextField, fillWith, readTexts } from '../../tools/controls.ts'
import { createLiveLine, readField } from '../../tools/live-line.ts'
import { calcNumberLatex } from '../../tools/numbers.ts'
import { createCalcOutput } from '../../tools/output.ts'
import { asNumber, compileCalcFunction, readCalcNumber } from '../../tools/reading.ts'
import { runCalcLab } from '../../tools/requests.ts'
import type { CalcTabContext, CalcToolView } from '../../tools/tool.ts'
import { compileDerivatives } from './methods.ts'

const schema = saved.record({ expr: 't^3-6t^2+9t', a: '', b: '', t: 2 })

/** The interval in which a motion is looked at, unless somebody says. */
const [START, END] = ['0', '5']

/**
 * The order is that of the tuple from compileDerivatives: index k picks the plane, the sample and
 * the series colour of the same quantity.
 */
const QUANTITIES = optionsOf({ s: 'posición', v: 'velocidad', a: 'aceleración' })

const EXAMPLES = [
  { label: 't³ − 6t² + 9t', expr: 't^3-6t^2+9t', a: '0', b: '5' },
  { label: 'caída libre', expr: '100-4.9t^2', a: '0', b: '4.5' },
  { label: 'oscilador', expr: '2*sin(3t)', a: '0', b: '6' },
  { label: 'amortiguado', expr: 'exp(-t/4)*cos(2t)', a: '0', b: '12' },
]

/** A motion along a line: its position, velocity and acceleration, with one instant marked in all three. */
export function createKinematicsView(context: CalcTabContext): CalcToolView {
  const state = schema.restoreIn(context.store, 'kin')
  const planes = QUANTITIES.map(([letter, name]) =>
    CalcPlane({ label: `Gráfica de ${name} ${letter}`, cls: 'calc-canvas-sm', letters: ['t', letter] }),
  )
  const output = createCalcOutput(context.ctx)
  const live = createLiveLine(context.ctx, output.answer)
  const fields = {
    expr: calcTextField(context, state, 'expr', 's(t) =', 'f', run),
    a: calcTextField(context, state, 'a', 't₀', 'xs', run, START),
    b: calcTextField(context, state, 'b', 't₁', 'xs', run, END),
  }
  // Set by `run` once the interval and the formula have been read; the painters, `move` and
  // `nudge` do nothing without it.
  let motion: { at: ReturnType<typeof compileDerivatives>; from: number; to: number } | undefined

  // Drops the old result before reading, so that a text that fails leaves no handle or curve of
  // the previous motion to work with.
  function run() {
    motion = undefined
    output.clear()
    for (const plane of planes) plane.setHandle(null)
    const { settled, notes } = readTexts(state, schema.defaults(), 't')
    const [start, end] = [settled.a || START, settled.b || END]
    live.attempt(notes, () => {
      const from = readField(fields.a, () => readCalcNumber(start, 't₀'))
      const to = readField(fields.b, () => readCalcNumber(end, 't₁'))
      // Written as a negation so that a NaN end is refused too.
      if (!(from < to)) throw new Error('Se necesita t₀ < t₁.')
      const formula = readField(fields.expr, () => compileCalcFunction(settled.expr, ['t']))
      const at = readField(fields.expr, () => compileDerivatives(formula, 't'))
      motion = { at, from, to }
      // One pass gives all three quantities, because `at` returns s, v and a together for a time.
      const samples = spread([from, to], 200).map(at)
      for (const [k, plane] of planes.entries()) {
        // The 0 keeps the time axis in view and the list from being empty when no sample is
        // finite.
        const values = [0, ...samples.map((sample) => sample[k]!).filter(Number.isFinite)]
        const [low, high] = [Math.min(...values), Math.max(...values)]
        // Low equals high only if there is nothing but zeros: for 5t the acceleration is 0
        // throughout, and its plane gets −1 to 1.
        plane.fitTo(from, to, low < high ? low : -1, low < high ? high : 1)
      }
      // The handle sits on the position graph alone; dragging it goes through `move`, which
      // redraws the three planes.
      planes[0]!.setHandle({ x: () => state.t, f: formula.fn, onMove: move })
      // The remembered instant is kept if the new interval holds it, otherwise the middle is
      // taken: t = 2 with [3, 5] becomes 4.
      move(state.t >= from && state.t <= to ? state.t : (from + to) / 2)
      const request = {
        sub: 'kinematics',
        expr: formula.casText,
        a: asNumber(start, 't₀'),
        b: asNumber(end, 't₁'),
      }
      output.run(context.getCas, (cas) => runCalcLab(cas, request))
    })
  }

  function move(t: number) {
    if (!motion) return
    // Twelve digits: steps of a tenth then land on the instants at which it stops.
    state.t = Math.min(Math.max(Number(t.toPrecision(12)), motion.from), motion.to)
    context.persist()
    // These values come from `motion.at` again and not from the 200 samples, so they belong to the
    // exact instant marked.
    const values = motion.at(state.t)
    const formulas = QUANTITIES.map(([letter], k) => `${letter} = ${calcNumberLatex(values[k]!)}`)
    live.show([`t = ${calcNumberLatex(state.t, 4)}`, ...formulas], describeMotion(values[1], values[2]))
    for (const plane of planes) plane.redraw()
  }

  for (const [k, plane] of planes.entries()) {
    plane.setExtra((ctx, vp, colors) => {
      if (!motion) return
      // Taken out here because the check above does not narrow `motion` inside the callback below.
      const { at } = motion
      drawCurve(ctx, vp, (t) => at(t)[k]!, colors.series[k]!, 2.2)
      drawVertical(ctx, vp, state.t, colors.accent, [4, 4])
      drawDot(ctx, vp, [state.t, at(state.t)[k]!], colors.accent, 4.5)
    })
  }
  // The first run comes after the painters are registered, and before the view is returned.
  run()
  const graphs = planes.map(({ el }) => el)
  return {
    el: formAndFigure({
      form: [
        calcFields(Object.values(fields)),
        tgRow(tgButton('Calcular', run, { primary: true })),
        calcExamples(context, EXAMPLES, fillWith(fields, run)),
      ],
      answer: live.el,
      figure: h('.calc-motion', {}, graphs),
      details: output.details,
    }),
    run,
    planes,
    // A step is a fiftieth of the interval, 0.1 s on [0, 5], and `move` stops it at the ends. The
    // result tells the caller whether there was a motion to step through.
    nudge(step) {
      if (motion) move(state.t + (step * (motion.to - motion.from)) / 50)
      return motion !== undefined
    },
  }
}

/**
 * Puts the signs of v and a into words. The order of the tests matters: a NaN velocity fails every
 * comparison and would otherwise be told as going backwards. The tests for 0 are exact, which
 * relies on compileDerivatives turning rounding residue into 0.
 */
export function describeMotion(v: number, a: number): string {
  if (!Number.isFinite(v)) return 'En este instante la velocidad no está definida.'
  if (v === 0) return 'En reposo instantáneo.'
  const way = v > 0 ? 'Avanza (v > 0)' : 'Retrocede (v < 0)'
  if (!Number.isFinite(a)) return `${way}.`
  if (a === 0) return `${way}, sin aceleración (a = 0).`
  // The comparisons bind tighter than ===, so this asks whether both signs agree. For t³ − 6t² +
  // 9t at 1.5, v = −2.25 and a = −3 give false === false: speeding up, although a is negative.
  return `${way}, ${v > 0 === a > 0 ? 'acelerando (v y a del mismo signo)' : 'frenando (v y a de signo contrario)'}.`
}

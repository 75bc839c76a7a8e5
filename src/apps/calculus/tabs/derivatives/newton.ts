/*
 * Runs Newton's method from a typed or dragged start and draws its tangents, with a table of the
 * iterations. `run` reads the form, frames the curve and installs the handle; `show` takes a
 * finished run, fills the table and passes it to `tell`, which writes the outcome and redraws.
 * Dragging calls `show` directly, and only the release goes back through `run`. The painter and
 * `nudge` share `found` and `drawn`, the latest run and how many of its steps are visible.
 */
import { withoutDoubt } from '../../../../engines/text/own-numbers.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import { formAndFigure, tgButton, tgLatex, tgNote, tgRow } from '../../../../kit/frames/tool-frame.ts'
import { writeLabel } from '../../../../kit/plot/labels/labels.ts'
import { finiteRange } from '../../../../kit/plot/painters/data.ts'
import { drawDot, drawPath } from '../../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { roleColor } from '../../plane/painters.ts'
import { CalcPlane, type Painter } from '../../plane/plane.ts'
import { isOutside, limitsAround } from '../../plane/scene.ts'
import {
  calcExamples,
  calcFields,
  calcTable,
  calcTextField,
  fillWith,
  readTexts,
} from '../../tools/controls.ts'
import { createLiveLine, readField } from '../../tools/live-line.ts'
import { calcNumberLatex, formatCalcNumber } from '../../tools/numbers.ts'
import { readCalcNumber, readCount } from '../../tools/reading.ts'
import type { CalcTabContext, CalcToolView } from '../../tools/tool.ts'
import { compileZero } from './equations.ts'
import { compileDerivatives, type NewtonRun, newtonIterate } from './methods.ts'

const schema = saved.record({ expr: 'x^3-2x-5', x0: '2', max: '8' })

/** They set the whole form. */
const EXAMPLES = [
  { label: 'x³ − 2x − 5', expr: 'x^3-2x-5', x0: '2' },
  { label: 'x² − 2 (√2)', expr: 'x^2-2', x0: '1' },
  { label: 'cos x − x', expr: 'cos(x)-x', x0: '1' },
  { label: 'x³ − x − 1', expr: 'x^3-x-1', x0: '1.5' },
  { label: '∛x (diverge)', expr: 'cbrt(x)', x0: '1' },
].map((example) => ({ ...example, max: '8' }))

/** Newton's method from a point that can be dragged, tangent by tangent. */
export function createNewtonExplorer(context: CalcTabContext): CalcToolView {
  const state = schema.restoreIn(context.store, 'newton')
  const plane = CalcPlane({ label: 'Método de Newton: tangentes sucesivas' })
  const live = createLiveLine(context.ctx)
  const table = h('div')
  const fields = {
    expr: calcTextField(context, state, 'expr', 'f(x) =', 'f', run),
    x0: calcTextField(context, state, 'x0', 'x₀ =', 's', run),
    max: calcTextField(context, state, 'max', 'iteraciones', 's', run, '8'),
  }
  // The formula for which the view was last framed; it lets `run` keep the user's view when the
  // same curve is iterated again.
  let plotted = ''
  let found: NewtonRun | undefined
  // Counts steps from the first one, from 0 up to the number of rows.
  let drawn = 0

  function run() {
    // Stays undefined if a field cannot be read, so the painter gets no steps and `nudge` returns
    // false.
    found = undefined
    table.replaceChildren()
    plane.setHandle(null)
    const { settled, notes } = readTexts(state, { ...schema.defaults(), max: state.max })
    const { count: most, remark } = readCount('iteraciones', state.max, 8, 1, 50)
    live.attempt([...notes, ...remark], () => {
      const formula = readField(fields.expr, () => compileZero(settled.expr))
      const at = readField(fields.expr, () => compileDerivatives(formula))
      // Not a constant, because dragging moves it and the handle reads it back through its `x`
      // function.
      let x0 = readField(fields.x0, () => readCalcNumber(settled.x0, 'x₀'))
      const { casText, fn } = formula
      // The view is framed anew for another formula, or when the starting point would lie outside
      // it.
      if (casText !== plotted || isOutside(plane.vp, x0, fn(x0))) {
        plotted = casText
        // Heights at the start and half a unit to each side set the vertical range: for x³ − 2x −
        // 5 at 2 they are −1, −4.625 and 5.625.
        const near = [fn(x0), fn(x0 - 0.5), fn(x0 + 0.5)]
        plane.setSpec({
          curves: [{ expr: casText, label: 'f' }],
          xrange: [x0 - 4, x0 + 4],
          yrange: finiteRange(near),
          ylimits: limitsAround(near),
        })
      }
      // Iterates with the formula already compiled and leaves the view alone, so the curve does
      // not shift under the pointer.
      function onMove(x: number) {
        // Three decimals keep the typed text short: 1.23456 becomes 1.235, and the iteration
        // starts from that rounded value.
        x0 = Number(x.toFixed(3))
        fields.x0.set(withoutDoubt(String(x0), state.expr))
        show(newtonIterate(at, x0, most))
      }
      plane.setHandle({ x: () => x0, f: fn, onMove, onEnd: run })
      show(newtonIterate(at, x0, most))
    })
  }

  function show(newest: NewtonRun) {
    found = newest
    // A new run appears with all its steps; stepping back then takes them off from the end.
    drawn = found.rows.length
    const rows = found.rows.map(({ n, x, fx, dfx, next }) => [
      String(n),
      formatCalcNumber(x, 12),
      formatCalcNumber(fx),
      formatCalcNumber(dfx),
      formatCalcNumber(next, 12),
    ])
    table.replaceChildren(calcTable(['n', 'xₙ', 'f(xₙ)', 'f′(xₙ)', 'xₙ₊₁'], rows, 'Iteraciones de Newton'))
    tell(found)
  }

  function tell({ status, root }: NewtonRun, progress = '') {
    // Compared with null and not by truthiness, because 0 is a valid root.
    const estimate = root !== null && tgLatex(context.ctx, `x^* \\approx ${calcNumberLatex(root, 12)}`)
    live.show([], h('b', {}, progress + status), ' ', estimate)
    plane.redraw()
  }

  // The slice is taken at each drawing, so this one registration serves later runs and steps as
  // well.
  plane.setExtra((...canvas) => paintSteps(found?.rows.slice(0, drawn) ?? [])(...canvas))
  run()
  return {
    el: formAndFigure({
      form: [
        tgNote('xₙ₊₁ = xₙ − f(xₙ)/f′(xₙ). Arrastra x₀ sobre la curva; ◀ ▶ muestran los pasos uno a uno.'),
        calcFields(Object.values(fields)),
        tgRow(tgButton('Iterar', run, { primary: true })),
        calcExamples(context, EXAMPLES, fillWith(fields, run)),
      ],
      answer: live.el,
      figure: plane.el,
      details: table,
    }),
    run,
    planes: [plane],
    // Changes the figure and the progress text, while the table keeps all rows. With five rows on
    // show, a step of −1 gives «Paso 4 de 5»; the limits stop it at 0 and 5.
    nudge(step) {
      if (!found) return false
      drawn = Math.min(Math.max(drawn + step, 0), found.rows.length)
      tell(found, `Paso ${drawn} de ${found.rows.length} · `)
      return true
    },
  }
}

const paintSteps =
  (rows: NewtonRun['rows']): Painter =>
  (ctx, vp, colors) => {
    for (const { n, x, fx, next } of rows) {
      // Rows are numbered from 0 and cut only at the end, so the last visible step has this index;
      // it alone gets the strong colour.
      const isLast = n === rows.length - 1
      const color = isLast ? roleColor(colors, 'tan') : colors.muted
      const px = vp.toScreenX(next)
      // Dashes would be counted all the way to a point far outside.
      const dash = isLast || Math.abs(px) + Math.abs(vp.toScreenY(fx)) > 1e5 ? undefined : [4, 4]
      // From the axis up or down to the curve, then along the tangent to its zero. For x² − 2 from
      // 1 the corners are (1, 0), (1, −1) and (1.5, 0).
      drawPath(
        ctx,
        vp,
        [
          [x, 0],
          [x, fx],
          [next, 0],
        ],
        { stroke: color, width: 1.6, dash },
      )
      drawDot(ctx, vp, [next, 0], color, 3.5)
      writeLabel(ctx, { text: `x${n + 1}`, at: [px, vp.toScreenY(0)], side: [1, 1], color, minor: !isLast })
    }
  }

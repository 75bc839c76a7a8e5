import * as saved from '../../../../kit/frames/schema.ts'
import {
  formAndFigure,
  tgButton,
  tgError,
  tgFill,
  tgLatex,
  tgNote,
  tgRow,
  tgSelect,
  tgSlider,
} from '../../../../kit/frames/tool-frame.ts'
import { drawDot, drawPath } from '../../../../kit/plot/painters/plane.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { CalcPlane, type Painter } from '../../plane/plane.ts'
import { spread } from '../../plane/scene.ts'
import { calcExamples, calcFields, fillWith, readTexts } from '../../tools/controls.ts'
import { calcNumberLatex, withoutResidue } from '../../tools/numbers.ts'
import { createCalcOutput } from '../../tools/output.ts'
import { asNumber } from '../../tools/reading.ts'
import { runCalcLab } from '../../tools/requests.ts'
import type { CalcTabContext, CalcToolView } from '../../tools/tool.ts'
import { integrandFields, NO_REFERENCE, readIntegrand } from './integrand.ts'
import { type Cell, type RiemannSum, referenceIntegral, riemannSum, type SumKind } from './sums.ts'

const MOST = 200

const KINDS: Record<SumKind, [label: string, explanation: string]> = {
  left: ['Izquierda', 'Cada rectángulo mide lo que f en su extremo izquierdo.'],
  right: ['Derecha', 'Cada rectángulo mide lo que f en su extremo derecho.'],
  mid: ['Punto medio', 'Cada rectángulo mide lo que f en su centro.'],
  trap: ['Trapecios', 'Cada trapecio une con una recta los valores de f en sus extremos.'],
  simpson: ['Simpson', 'Cada dos subintervalos, una parábola pasa por tres puntos de f.'],
}
const KIND_IDS = Object.keys(KINDS) as SumKind[]

const EXAMPLES = [
  { label: 'x² en [0, 1]', expr: 'x^2', a: '0', b: '1' },
  { label: 'x·sen x en [0, 10]', expr: 'x*sin(x)', a: '0', b: '10' },
  { label: 'x³ en [0, 2]', expr: 'x^3', a: '0', b: '2' },
  { label: 'eˣ en [0, 1]', expr: 'exp(x)', a: '0', b: '1' },
  { label: '2x + 1 en [1, 4]', expr: '2x+1', a: '1', b: '4' },
]

const schema = saved.record({
  expr: 'x^2',
  a: '0',
  b: '1',
  n: saved.whole(8, 1, MOST),
  kind: saved.choice<SumKind>(['right', 'left', 'mid', 'trap', 'simpson']),
})

/** The cells of a Riemann sum, live as n moves; the engine gives the sum in closed form and its limit. */
export function createRiemannTool(context: CalcTabContext): CalcToolView {
  const { ctx, persist, getCas } = context
  const state = schema.restoreIn(context.store, 'riemann')
  const plane = CalcPlane({ label: 'Rectángulos de la suma de Riemann' })
  const [live, remarks] = [h('.calc-live.result'), h('div')]
  const output = createCalcOutput(ctx, { title: 'lím Sₙ' })
  const fields = integrandFields(context, state, setUp)
  const slider = tgSlider('n', state.n, 1, MOST, 1, setCount)
  slider.querySelector('input')!.ariaLabel = 'Número de subintervalos n (◀▶)'
  const kinds = KIND_IDS.map((id) => [id, KINDS[id][0]] as const)
  const chooser = tgSelect('suma', kinds, state.kind, (kind) => {
    state.kind = kind
    persist()
    output.clear()
    update()
  })
  chooser.querySelector('select')!.ariaLabel = 'Tipo de suma'
  let problem: (ReturnType<typeof readIntegrand> & { integral: number | null }) | undefined
  const texts = () => readTexts(state, schema.defaults())

  function setUp() {
    output.clear()
    const { settled, notes } = texts()
    tgFill(remarks, notes.map(tgNote))
    try {
      const read = readIntegrand(settled, fields, 'Se necesita a < b (números finitos).')
      problem = { ...read, integral: referenceIntegral(read.f, read.a, read.b) }
      plane.setSpec(read.plot)
      update()
    } catch (error) {
      problem = undefined
      plane.setExtra(null)
      tgFill(live, tgError((error as Error).message))
    }
  }

  function update() {
    if (!problem) return
    const sum = riemannSum(problem.f, problem.a, problem.b, state.n, state.kind)
    const raised = sum.n === state.n ? '' : ` (Simpson necesita n par: se usa n = ${sum.n}.)`
    const figures = figuresOf(sum, problem).map((latex) => tgLatex(ctx, latex))
    const doubt = problem.integral === null && h('p.warning', {}, NO_REFERENCE)
    tgFill(live, figures, tgNote(KINDS[state.kind][1] + raised), doubt)
    plane.setExtra(cellsPainter(sum))
  }

  function setCount(n: number) {
    state.n = Math.min(Math.max(n, 1), MOST)
    slider.set(state.n)
    persist()
    update()
  }

  function run() {
    setUp()
    if (!problem) return
    const { settled } = texts()
    const [lower, upper] = [asNumber(settled.a, 'a'), asNumber(settled.b, 'b')]
    const request = { sub: 'riemann', expr: problem.expr, lower, upper, kind: state.kind }
    output.run(getCas, (cas) => runCalcLab(cas, request))
  }

  const title = 'Suma cerrada y límite con el CAS (Enter)'
  const el = formAndFigure({
    form: [
      calcFields(Object.values(fields), chooser),
      slider,
      tgRow(tgButton('Límite simbólico n → ∞', run, { primary: true, title })),
      calcExamples(context, EXAMPLES, fillWith(fields, setUp)),
    ],
    answer: h('.calc-answer', {}, live, remarks, output.answer),
    figure: plane.el,
    details: output.details,
  })
  setUp()
  function nudge(step: number) {
    setCount(state.n + step)
    return true
  }
  return { el, run, planes: [plane], nudge }
}

function figuresOf(
  { value, dx, n, cells }: RiemannSum,
  { a, b, integral }: { a: number; b: number; integral: number | null },
): string[] {
  const span = `_{${calcNumberLatex(a)}}^{${calcNumberLatex(b)}}`
  const size = cells.reduce((sum, { x0, x1, h }) => sum + (x1 - x0) * Math.abs(h), 0)
  const shown = (number: number, digits: number) => calcNumberLatex(withoutResidue(number, size), digits)
  const own = [`\\Delta x = ${calcNumberLatex(dx)}`, `S_{${n}} = ${shown(value, 10)}`]
  if (integral === null) return own
  return [
    ...own,
    `\\int${span} f\\,dx \\approx ${shown(integral, 10)}`,
    `\\text{error} = ${shown(value - integral, 4)}`,
  ]
}

function cellsPainter({ cells, n }: RiemannSum): Painter {
  return (ctx, vp, colors) => {
    for (const cell of cells) {
      const color = (cell.hm ?? cell.h1 ?? cell.h) >= 0 ? colors.good : colors.bad
      const style = {
        close: true,
        fill: withAlpha(color, 0.22),
        stroke: n <= 120 ? color : undefined,
        width: 1,
      }
      const top = topOf(cell)
      if (!top.every(([, y]) => Number.isFinite(y))) continue
      drawPath(ctx, vp, [[cell.x0, 0], ...top, [cell.x1, 0]], style)
      if (cell.h1 === undefined && n <= 60) drawDot(ctx, vp, [cell.xs, cell.h], colors.ink, 2.5)
    }
  }
}

function topOf({ x0, x1, h, h1 = h, hm }: Cell): [number, number][] {
  const bulge = hm === undefined ? 0 : 4 * hm - 2 * (h + h1)
  return spread([0, 1], bulge ? 24 : 1).map((t) => [
    x0 + t * (x1 - x0),
    h + t * (h1 - h) + bulge * t * (1 - t),
  ])
}

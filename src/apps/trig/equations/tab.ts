import type { Point } from '../../../domain/geometry/points.ts'
import { readNumber } from '../../../engines/typed/numbers.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import {
  createCasPanel,
  formAndFigure,
  runCas,
  type TgTab,
  tgError,
  tgFieldsOf,
  tgFill,
  tgNote,
  tgRow,
  tgSection,
  tgSegmented,
  tgSelect,
  tgSteps,
} from '../../../kit/frames/tool-frame.ts'
import { choicesMenu } from '../../../kit/menu.ts'
import { drawCurve } from '../../../kit/plot/painters/curve.ts'
import { withAlpha } from '../../../kit/plot/theme-colors.ts'
import { createPlane, fieldRow, formula, output, planeHooks, verdict } from '../parts.ts'
import type { Pen } from '../pen.ts'
import type { TrigApi, TrigAppState } from '../state.ts'
import { type BasicEquation, MOST_SOLUTIONS, solutionsBetween, solveBasicTrigEquation } from './basic.ts'
import { type Piece, readRelation, solveRelation } from './free.ts'
import {
  describeGeneralSolution,
  describePieces,
  describeRoots,
  type Interval,
  listSolutions,
} from './report.ts'

const MODES = optionsOf({ basic: 'Forma básica', free: 'Ecuación o inecuación libre' })
const FUNCTIONS = optionsOf({ sin: 'sen', cos: 'cos', tan: 'tan' })

const EXAMPLES: [label: string, fields: Partial<TrigAppState['eq']>][] = [
  ['sen x = 1/2', { mode: 'basic', f: 'sin', a: '1', B: '1', C: '0', D: '0', k: '1/2' }],
  ['2cos(3x − π/4) + 1 = 0', { mode: 'basic', f: 'cos', a: '2', B: '3', C: '-pi/4', D: '1', k: '0' }],
  ['tan 2x = √3', { mode: 'basic', f: 'tan', a: '1', B: '2', C: '0', D: '0', k: 'sqrt(3)' }],
  ['2sen²x − sen x − 1 = 0', { mode: 'free', eq: '2sin(x)^2 - sin(x) - 1 = 0' }],
  ['sen x = cos x', { mode: 'free', eq: 'sin(x) = cos(x)' }],
  ['Inecuación 2cos x > 1', { mode: 'free', eq: '2cos(x) > 1' }],
]

/** Farther out, neighbouring doubles are too far apart for an angle to have its digits. */
const FARTHEST = 1e9

interface Plot {
  interval: Interval
  sides: ((x: number) => number)[]
  dots: Point[]
  shaded: Piece[]
}

export function createEquationsTab(api: TrigApi): TgTab {
  const { ctx, persist } = api
  const state = api.state.eq
  const [form, answer, steps] = [output(), output(), output()]
  const panel = createCasPanel()
  let plot: Plot = { interval: [0, 2 * Math.PI], sides: [], dots: [], shaded: [] }
  /** The input that the answer on the screen belongs to. */
  let solved = ''

  const plane = createPlane(api, {
    label: 'Gráfica de la ecuación',
    style: state.style,
    equal: false,
    pi: true,
    bounds: () => [...plot.interval, ...heightsOf(plot)],
    draw: (pen) => drawPlot(pen, plot),
  })
  const modes = tgSegmented('Modo', MODES, state.mode, (mode) => load({ mode }))

  function load(fields: Partial<typeof state>) {
    Object.assign(state, fields)
    persist()
    showForm()
    solve()
  }

  function showForm() {
    modes.set(state.mode)
    tgFill(form, formOf(api, solve))
  }

  function solve() {
    const input = JSON.stringify({ ...state, style: null })
    if (input === solved) return
    solved = input
    panel.show()
    tgFill(steps)
    const [lo, hi] = [readNumber(state.lo), readNumber(state.hi)]
    if (lo === null || hi === null || hi <= lo) return tgFill(answer, tgError('El intervalo no es válido.'))
    if (Math.max(-lo, hi) > FARTHEST)
      return tgFill(answer, tgError('El intervalo debe quedar entre −10⁹ y 10⁹.'))
    plot = { interval: [lo, hi], sides: [], dots: [], shaded: [] }
    tgFill(answer, state.mode === 'basic' ? solveBasic() : solveFree())
    plane.fit()
  }

  function solveBasic() {
    const numbers = (['a', 'B', 'C', 'D', 'k'] as const).map((key) => [key, readNumber(state[key])])
    if (numbers.some(([, value]) => value === null)) return tgError('Completa a, B, C, D y k con números.')
    const equation: BasicEquation = { f: state.f, ...Object.fromEntries(numbers) }
    const { f, a, B, C, D, k } = equation
    plot.sides = [(x) => a * Math[f](B * x + C) + D, () => k]
    const result = solveBasicTrigEquation(equation)
    tgFill(steps, result.steps.length > 0 && tgSection('Pasos', tgSteps(ctx, result.steps)))
    if (!result.ok) return tgError(result.error)
    const { smallest, count } = solutionsBetween(result.families, ...plot.interval)
    plot.dots = smallest.map((x) => [x, k])
    return [
      verdict('Solución general', true),
      ...result.families.map(({ latex, inDegrees }) =>
        formula(ctx, `${latex}\\quad\\allowbreak {(${inDegrees})},\\quad k\\in\\mathbb{Z}`),
      ),
      listSolutions(ctx, plot.interval, smallest, count),
    ]
  }

  function solveFree() {
    const relation = readRelation(state.eq)
    if (!relation.ok) return tgError(relation.error, form.querySelector('input')!)
    const { left, right, sign } = relation
    const set = solveRelation(relation, ...plot.interval)
    const pieces = set.pieces.slice(0, MOST_SOLUTIONS)
    plot.sides = [left.fn, right.fn]
    plot.dots = set.roots.slice(0, MOST_SOLUTIONS).map((x) => [x, left.fn(x)])
    plot.shaded = pieces.filter(({ from, to }) => from < to)
    if (sign !== '=') return describePieces(ctx, set)
    askGeneralSolution(`${left.casText} = ${right.casText}`)
    return describeRoots(ctx, plot.interval, set)
  }

  function askGeneralSolution(expr: string) {
    panel.run(
      api.cas,
      async (cas) => {
        const result = await runCas(cas, { op: 'solve', expr, var: 'x' })
        return result.ok ? describeGeneralSolution(ctx, result) : result
      },
      'Solución general con SymPy…',
    )
  }

  showForm()
  return {
    el: formAndFigure({
      form: [modes, form],
      answer,
      figure: plane.el,
      details: [steps, panel.el],
    }),
    answer,
    render: solve,
    compute() {
      // Enter asks again when something failed.
      if (answer.querySelector('[role=alert]') || panel.el.querySelector('[role=alert]')) solved = ''
      solve()
    },
    ...planeHooks(plane),
    menu: () => [choicesMenu('Ejemplos', EXAMPLES, load)],
  }
}

function formOf(api: TrigApi, changed: () => void) {
  const state = api.state.eq
  const field = tgFieldsOf(api, state, changed)
  const interval = fieldRow(field('lo', 'Intervalo desde'), field('hi', 'hasta'))
  if (state.mode === 'free') {
    return [
      tgRow(field('eq', 'Ecuación', { wide: true, placeholder: 'sin(x) = cos(x), 2cos(x) > 1' })),
      interval,
      tgNote('Una «=» da ecuación; <, >, <= o >= dan inecuación (intervalos donde se cumple).'),
    ]
  }
  const select = tgSelect('f', FUNCTIONS, state.f, (f) => {
    state.f = f
    api.persist()
    changed()
  })
  return [
    fieldRow(field('a', 'a'), select, field('B', 'B')),
    fieldRow(field('C', 'C'), field('D', 'D'), field('k', '= k')),
    tgNote('a·f(B·x + C) + D = k. Se admite pi en C y en el intervalo.'),
    interval,
  ]
}

/** The heights that the curves take, as far as they are of a size that can be shown. */
function heightsOf({ interval: [lo, hi], sides }: Plot): [number, number] {
  const values = sides
    .flatMap((side) => Array.from({ length: 201 }, (_, i) => side(lo + ((hi - lo) * i) / 200)))
    .filter((y) => Math.abs(y) < 1000)
  const [bottom, top] = [Math.max(-10, Math.min(...values)), Math.min(10, Math.max(...values))]
  return top - bottom > 1e-9 ? [bottom, top] : [-2, 2]
}

function drawPlot({ ctx, vp, colors, width, dot }: Pen, { sides, dots, shaded }: Plot) {
  ctx.fillStyle = withAlpha(colors.accent, 0.14)
  for (const { from, to } of shaded) ctx.fillRect(vp.toScreenX(from), 0, (to - from) * vp.sx, vp.height)
  for (const [index, side] of sides.entries()) drawCurve(ctx, vp, side, colors.series[index]!, width)
  for (const point of dots) dot(point, colors.bad, 5)
}

import { optionsOf } from '../../../kit/frames/controls.ts'
import { createSheet } from '../../../kit/frames/sheet.ts'
import { createCasPanel, runCas, type TgTab, tgNote, tgRow } from '../../../kit/frames/tool-frame.ts'
import { drawCurve } from '../../../kit/plot/painters/curve.ts'
import { withAlpha } from '../../../kit/plot/theme-colors.ts'
import { createPlane, fieldRow } from '../parts.ts'
import type { Pen } from '../pen.ts'
import { EQUATION_DEFAULTS, type TrigApi, type TrigAppState } from '../state.ts'
import { describeGeneralSolution, describeSolution } from './report.ts'
import { type Plot, type Solution, solveForm } from './solution.ts'

const MODES = optionsOf({ basic: 'Forma básica', free: 'Ecuación o inecuación libre' })
const IN_RADIANS = 'Los ángulos y el intervalo van en radianes: 2pi, o 360°.'
const FUNCTIONS = optionsOf({ sin: 'sen', cos: 'cos', tan: 'tan' })

/** Nothing but f(x) = k, on one turn. */
const SIMPLE = { a: '', B: '', C: '', D: '', lo: '', hi: '' }

const EXAMPLES: [label: string, fields: Partial<TrigAppState['eq']>][] = [
  ['sen x = 1/2', { mode: 'basic', f: 'sin', ...SIMPLE, k: '1/2' }],
  [
    '2cos(3x − π/4) + 1 = 0',
    { mode: 'basic', f: 'cos', ...SIMPLE, a: '2', B: '3', C: '-pi/4', D: '1', k: '0' },
  ],
  ['tan 2x = √3', { mode: 'basic', f: 'tan', ...SIMPLE, B: '2', k: 'sqrt(3)' }],
  ['2sen²x − sen x − 1 = 0', { mode: 'free', ...SIMPLE, eq: '2sin(x)^2 - sin(x) - 1 = 0' }],
  ['sen x = cos x', { mode: 'free', ...SIMPLE, eq: 'sin(x) = cos(x)' }],
  ['Inecuación 2cos x > 1', { mode: 'free', ...SIMPLE, eq: '2cos(x) > 1' }],
]

export function createEquationsTab(api: TrigApi): TgTab {
  const state = api.state.eq
  const panel = createCasPanel()
  let plot: Plot | undefined
  const sheet = createSheet(api, state, () => {
    const solution = solveForm(state)
    plot = solution.plot
    panel.show()
    if (solution.general) askGeneralSolution(solution.general)
    return { ...describeSolution(solution), notes: solution.notes }
  })
  const plane = createPlane(api, {
    label: 'Gráfica de la ecuación',
    style: state.style,
    equal: false,
    pi: true,
    bounds: () => plot && [...plot.interval, ...heightsOf(plot)],
    draw: (pen) => plot && drawPlot(pen, plot),
  })

  function askGeneralSolution(equation: NonNullable<Solution['general']>) {
    panel.run(
      api.cas,
      async (cas) => {
        const result = await runCas(cas, { op: 'solve', ...equation })
        return result.ok ? describeGeneralSolution(api.ctx, result, equation.var) : result
      },
      'Solución general con SymPy…',
    )
  }

  const { field, select } = sheet
  const factor = (key: 'a' | 'B' | 'C' | 'D') =>
    field(key, `${key} =`, { placeholder: EQUATION_DEFAULTS[key] })
  const interval = () =>
    fieldRow(
      field('lo', 'Intervalo desde', { placeholder: '0' }),
      field('hi', 'hasta', { placeholder: '2π' }),
    )
  const forms = {
    basic() {
      const [f, k] = [select('f', 'f', FUNCTIONS), field('k', '= k')]
      return [
        fieldRow(f, factor('a'), factor('B')),
        fieldRow(factor('C'), factor('D'), k),
        tgNote(`a·f(B·x + C) + D = k. ${IN_RADIANS}`),
        interval(),
      ]
    },
    free() {
      const hint = { wide: true, placeholder: 'sin(x) = cos(x), 2cos(x) > 1' }
      const equation = field('eq', 'Ecuación', hint)
      return [
        tgRow(equation),
        interval(),
        tgNote(
          `${IN_RADIANS} Una «=» da ecuación; <, >, <= o >= dan inecuación (intervalos donde se cumple).`,
        ),
      ]
    },
  }
  return sheet.tab({
    form: sheet.modes('mode', 'Modo', MODES, forms),
    views: [plane],
    exact: [panel],
    menu: () => [sheet.choices('Ejemplos', EXAMPLES)],
  })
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

/*
 * Turns what is typed in the form into one run of a root-finding method, and the result into an
 * answer, a table and charts. The chosen method decides which fields are visible and which branch
 * of `compute` runs. `compute` first reads the functions and the stopping options, then the
 * starting points or interval, and runs the method's generator in slices under the caller's
 * signal. Bracketing methods may search for their interval first, and a fixed-point run may be
 * repeated for g alone. `outcomeOf` shapes the final result, and warnings or remarks are put in
 * front of its answer.
 */
import { runInSlices } from '../../../engines/slices.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { nxBox, nxFormatNumber, nxSummary, nxTable } from '../../../kit/frames/numeric/numeric-frame.ts'
import * as saved from '../../../kit/frames/schema.ts'
import { convergenceChart } from '../chart.ts'
import { idsOf, type MethodTab, type Outcome } from '../method-view.ts'
import { canBeSlopeOf, type RealFunction } from '../real-function.ts'
import { verdictBoxes } from '../summary.ts'
import { bisectionMethod, brentMethod, falsePositionMethod, findBrackets } from './bracketing.ts'
import {
  BEST_POINTS,
  BRACKETS,
  CHORDS,
  COBWEB,
  type Drawing,
  PARABOLAS,
  rootChart,
  SECANTS,
  TANGENTS,
} from './drawings.ts'
import { judgeRoot, type RootOptions, type RootResult } from './iteration.ts'
import { fixedPointMethod, mullerMethod, newtonMethod, secantMethod } from './open.ts'

/**
 * `fields` lists what a method needs besides f, the tolerance and the iteration limit, which
 * `visible` adds for all of them. Brent has no `crit`, so `compute` must fix its criterion itself.
 * A new key here also needs a case in the `switch`.
 */
const METHODS = {
  bisection: { label: 'Bisección', fields: ['a', 'b', 'crit'] },
  falsePosition: { label: 'Falsa posición', fields: ['a', 'b', 'crit'] },
  brent: { label: 'Brent', fields: ['a', 'b'] },
  fixedPoint: { label: 'Punto fijo', fields: ['g', 'x0', 'crit'] },
  newton: { label: 'Newton-Raphson', fields: ['df', 'x0', 'crit'] },
  secant: { label: 'Secante', fields: ['x0', 'x1', 'crit'] },
  muller: { label: 'Müller', fields: ['x0', 'x1', 'x2', 'crit'] },
}

/**
 * The keys are the values of `RootOptions.criterion`, so a saved choice goes to the methods
 * unchanged.
 */
const CRITERIA = { abs: '|xₙ − xₙ₋₁| < tol', rel: 'error relativo < tol', f: '|f(xₙ)| < tol' }

/**
 * The defaults form one consistent example: g is x³ − 2x − 5 = 0 solved for x, that is x = (2x +
 * 5)^(1/3). Changing f alone would leave a g that belongs to another equation.
 */
const schema = saved.record({
  method: saved.choice(idsOf(METHODS), 'newton'),
  f: 'x^3 - 2x - 5',
  g: '(2x + 5)^(1/3)',
  df: '',
  a: '2',
  b: '3',
  x0: '3',
  x1: '2.5',
  x2: '2',
  tol: '',
  maxIter: '',
  crit: saved.choice(idsOf(CRITERIA)),
  show: saved.view(saved.choice(['fn', 'conv'])),
})

/** The fields of the first example hold for no other function. */
const EMPTY = { g: '', a: '', b: '', x0: '', x1: '', x2: '' }

export const rootsTab: MethodTab<saved.StateOf<typeof schema>> = {
  schema,
  name: 'Raíces',
  button: 'Calcular (enter)',
  chartLabel: 'Gráfica del método de raíces',
  fields: [
    { key: 'method', label: 'Método', type: 'select', options: optionsOf(METHODS), size: 'wide' },
    { key: 'f', label: 'f(x) =', placeholder: 'x^3 - 2x - 5', size: 'wide' },
    { key: 'g', label: 'g(x) = (x = g(x))', said: 'g(x)', size: 'wide' },
    { key: 'df', label: "f'(x) =", placeholder: 'derivada numérica', size: 'wide' },
    { key: 'a', label: 'a', placeholder: 'se busca' },
    { key: 'b', label: 'b', placeholder: 'se busca' },
    { key: 'x0', label: 'x₀', empty: '1' },
    { key: 'x1', label: 'x₁', empty: '2' },
    { key: 'x2', label: 'x₂', empty: '3' },
    // The answer says by which criterion it ended, and after how many steps.
    { key: 'tol', label: 'Tolerancia', empty: '1e-8', said: false },
    { key: 'maxIter', label: 'Máx. iter.', empty: '100', said: false, type: 'number' },
    {
      key: 'crit',
      label: 'Criterio de parada',
      type: 'select',
      size: 'mid',
      options: optionsOf(CRITERIA),
      said: false,
    },
  ],
  visible: ({ method }) => ['method', 'f', 'tol', 'maxIter', ...METHODS[method].fields],
  examples: [
    ['x³ − 2x − 5 = 0 (Newton, x₀ = 2)', { f: 'x^3 - 2x - 5', method: 'newton', x0: '2', x2: '3' }],
    [
      'cos x = x (punto fijo)',
      { ...EMPTY, f: 'cos(x) - x', g: 'cos(x)', method: 'fixedPoint', x0: '1', a: '0', b: '1' },
    ],
    [
      'eˣ = 3x en [0, 1] (bisección)',
      { ...EMPTY, f: 'e^x - 3x', g: 'e^x/3', method: 'bisection', a: '0', b: '1' },
    ],
    [
      'x³ − x + 3 (Newton cicla con x₀ = 0)',
      { ...EMPTY, f: 'x^3 - x + 3', method: 'newton', x0: '0', maxIter: '12' },
    ],
  ],
  async compute(record, read, signal) {
    const { method, df, crit } = record
    const g = method === 'fixedPoint' ? await read.iterated('g') : undefined
    // x = g(x) may stand alone.
    const gap = (x: number) => g!(x) - x
    // With f blank, g(x) − x takes its place, so a fixed point of g is by definition a root. For
    // the other methods g is undefined, and a blank f still goes to the reader.
    const isAlone = g && !record.f.trim()
    const f = isAlone ? gap : await read.equation('f')
    const options: RootOptions = {
      tol: await read.positive('tol', 'la tolerancia'),
      maxIter: await read.whole('maxIter', 'el máximo de iteraciones', 1, 100_000),
      criterion: method === 'brent' ? 'abs' : crit,
    }
    const start = (index: 0 | 1 | 2) => read.number(`x${index}`, `x${'₀₁₂'[index]}`)
    const tell = async <Mark>(work: Generator<void, RootResult<Mark>>, drawing: Drawing<Mark>, drawn = f) =>
      outcomeOf(await runInSlices(work, signal), options, drawn, drawing)
    /** In the interval that is written, or else in one where f changes its sign. */
    async function enclose<Mark>(
      work: (
        f: RealFunction,
        a: number,
        b: number,
        options: RootOptions,
      ) => Generator<void, RootResult<Mark>>,
      drawing: Drawing<Mark>,
    ) {
      // One written end is enough to skip the search; both fields are then read, so a half-filled
      // interval is not quietly replaced by a found one.
      if (record.a.trim() || record.b.trim())
        return tell(work(f, await read.number('a', 'a'), await read.number('b', 'b'), options), drawing)
      // The first bracket is used and the rest are only mentioned. For x³ − x the search gives
      // [−0.5, 0.5], [0.5, 1.5] and [−1.5, −0.5], so the run looks for the root 0.
      const [found, ...others] = await runInSlices(findBrackets(f), signal)
      if (!found) throw new Error('No se encontró dónde cambia f de signo: escribe a y b.')
      const outcome = await tell(work(f, ...found, options), drawing)
      return { ...outcome, answer: [nxBox('help', aboutInterval(found, others)), ...outcome.answer] }
    }

    switch (method) {
      case 'bisection':
        return enclose(bisectionMethod, BRACKETS)
      case 'falsePosition':
        return enclose(falsePositionMethod, CHORDS)
      case 'brent':
        return enclose(brentMethod, BEST_POINTS)
      case 'fixedPoint': {
        const x0 = await start(0)
        // The same steps of g can be judged against different functions; the parameter hides the
        // outer f on purpose of that second run.
        const iterated = (f: RealFunction) => runInSlices(fixedPointMethod(g!, x0, options, f), signal)
        const result = await iterated(f)
        const alone = result.converged ? undefined : await iterated(gap)
        // The first result stands unless g converges by itself to a point that f rejects. With g =
        // cos and f = x³ − 2x − 5 from x₀ = 1, the second run settles near 0.739, f is no root
        // there, and the fixed point is shown with a warning. The reason passed is empty because
        // only `converged` is read.
        if (!alone?.converged || judgeRoot(f, alone.root, '', options, [x0]).converged)
          return outcomeOf(result, options, g!, COBWEB, isAlone)
        const outcome = outcomeOf(alone, options, g!, COBWEB, true)
        const remark = nxBox('warn', `Solo cuenta g: su punto fijo no es una raíz de f(x) = ${record.f}.`)
        return { ...outcome, answer: [remark, ...outcome.answer] }
      }
      case 'newton': {
        const x0 = await start(0)
        const claimed = df.trim() ? (await read.formula('df')).fn : undefined
        // The written derivative is compared with f near x₀ before it is used. If it cannot belong
        // to f, `undefined` is passed on, which makes `newtonMethod` fall back on its numerical
        // slope, just as a blank field does.
        const isOther = claimed && !canBeSlopeOf(f, claimed, x0)
        if (isOther) read.refuse('df')
        const outcome = await tell(newtonMethod(f, x0, options, isOther ? undefined : claimed), TANGENTS)
        return isOther ? { ...outcome, answer: [nxBox('warn', OTHER_SLOPE), ...outcome.answer] } : outcome
      }
      case 'secant':
        return tell(secantMethod(f, await start(0), await start(1), options), SECANTS)
      case 'muller':
        return tell(mullerMethod(f, await start(0), await start(1), await start(2), options), PARABOLAS)
    }
  },
}

const OTHER_SLOPE = "La f'(x) escrita no es la derivada de f: no cuenta, y se usa la derivada numérica."

/**
 * At most three further intervals are written out; with five, three appear and the closing words
 * say there are more.
 */
function aboutInterval(found: number[], others: number[][]) {
  const written = (ends: number[]) => `[${ends.map((end) => nxFormatNumber(end)).join(', ')}]`
  const more = others.length > 3 ? ' y en más' : ''
  const also = others.length ? ` También cambia en ${others.slice(0, 3).map(written).join(', ')}${more}.` : ''
  return `Se toma el intervalo ${written(found)}, donde f cambia de signo.${also}`
}

function outcomeOf<Mark>(
  result: RootResult<Mark>,
  { criterion }: RootOptions,
  drawn: RealFunction,
  drawing: Drawing<Mark>,
  isFixedPoint = false,
): Outcome {
  const { root, fx, converged, columns, rows, errors, order, blur } = result
  // Digits finer than the blur around the root would be noise. A root at 1 with a blur of 0.00004
  // gives log₁₀ 25000 ≈ 4.4, so 5 digits; a root smaller than its blur still keeps one.
  const digits = blur ? Math.max(1, Math.ceil(Math.log10(Math.abs(root) / blur))) : 15
  const found = isFixedPoint ? 'Punto fijo de g' : 'Raíz aproximada'
  // A root of 1e-9 with a last error of 5e-9 might as well be 0. If no iteration ran, `errors` is
  // empty, but then a converged result has fx = 0 and the test ends before reading it.
  const isBlurred = converged && fx !== 0 && criterion === 'abs' && Math.abs(root) < errors.at(-1)!
  // Parts that don't apply are left as `false` in these lists, such as the table when a starting
  // point was already a root and there are no rows.
  return {
    answer: [
      nxSummary(converged ? found : 'Última aproximación', nxFormatNumber(root, digits), [
        [isFixedPoint ? 'g(x) − x' : converged ? 'f(raíz)' : 'f(x)', nxFormatNumber(fx, 6)],
        ['Iteraciones', rows.length],
        // No method converges with an order well below 1, or above 3: such a figure comes from rounding.
        ['Orden estimado', converged && order! > 0.9 && order! < 4 ? order!.toFixed(3) : null],
        ['Último error', nxFormatNumber(errors.at(-1), 4)],
      ]),
      verdictBoxes(result),
      isBlurred && nxBox('help', 'Con esta tolerancia la raíz no se distingue de 0.'),
    ],
    details: [rows.length > 0 && nxTable(columns, rows)],
    figure: rootChart(result, drawn, drawing),
    // A function, so the convergence chart is built only when it is called, unlike the figure
    // above.
    convergence: () => convergenceChart(errors),
  }
}

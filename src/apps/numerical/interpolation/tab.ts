/*
 * Interpolates either a table of points or a function sampled at chosen nodes, and turns the
 * result into an answer, details and a chart. `compute` reads the fields, makes one `NodeSet` for
 * each family of nodes through `interpolate`, and passes the sets on to `describe` and `chartOf`.
 * Values, errors and curves come from the set's `p`, while the power form and the difference table
 * are worked out separately for display. The two modes keep separate fields for the point of
 * evaluation.
 */
import { polynomialLatex } from '../../../domain/geometry/coordinate-latex.ts'
import { continuedFractionApprox } from '../../../engines/numeric/closed-form.ts'
import { maxAbs } from '../../../engines/numeric/numerical-tools.ts'
import { isShownWhole, writeNumber } from '../../../engines/text/write-number.ts'
import { type Children, heading, optionsOf } from '../../../kit/frames/controls.ts'
import {
  type NxCell,
  nxBox,
  nxFormatNumber,
  nxSummary,
  nxTable,
} from '../../../kit/frames/numeric/numeric-frame.ts'
import * as saved from '../../../kit/frames/schema.ts'
import { finiteRange, robustRange } from '../../../kit/plot/auto-fit-canvas.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { displayStyleLatex, renderLatex } from '../../../shell/ui/latex.ts'
import type { Chart } from '../chart.ts'
import { idsOf, type MethodTab } from '../method-view.ts'
import { definedAtNodes, type RealFunction } from '../real-function.ts'
import {
  chebyshevNodes,
  equispacedNodes,
  lagrangeInterpolation,
  maxInterpolationError,
  naturalCubicSpline,
  newtonDividedDifferences,
} from './interpolants.ts'

const METHODS = {
  newton: { label: 'Newton (diferencias divididas)' },
  lagrange: { label: 'Lagrange' },
  spline: { label: 'Spline cúbico natural' },
}
type Method = keyof typeof METHODS

const NODES = {
  equi: { label: 'nodos equiespaciados', make: equispacedNodes },
  cheb: { label: 'nodos de Chebyshov', make: chebyshevNodes },
}

const schema = saved
  .record({
    mode: saved.choice(['points', 'function']),
    method: saved.choice(idsOf(METHODS)),
    xs: '0 1 2 3 4',
    ys: '1 2 0 2 3',
    f: '1/(1 + 25x^2)',
    a: '-1',
    b: '1',
    n: '11',
    nodes: saved.choice(['both', 'equi', 'cheb']),
    /** Where the polynomial is wanted: among the points, and beside the function. */
    xe: '',
    xf: '',
  })
  // Once, both were one.
  .after((stored) => ({ xf: stored.xe, ...stored }))

export const interpolationTab: MethodTab<saved.StateOf<typeof schema>> = {
  schema,
  name: 'Interpolación',
  button: 'Interpolar (enter)',
  chartLabel: 'Datos y polinomio interpolante',
  fields: [
    {
      key: 'mode',
      label: 'Datos',
      said: false,
      type: 'select',
      size: 'wide',
      options: optionsOf({ function: 'Función + nodos (Runge)', points: 'Tabla de puntos' }),
    },
    { key: 'method', label: 'Método', type: 'select', options: optionsOf(METHODS), size: 'wide' },
    { key: 'xs', label: 'Nodos xᵢ', said: 'xᵢ', size: 'wide' },
    { key: 'ys', label: 'Valores yᵢ', said: 'yᵢ', size: 'wide' },
    { key: 'xe', label: 'Evaluar en x =', said: 'x' },
    { key: 'f', label: 'f(x) =', size: 'wide' },
    { key: 'a', label: 'a' },
    { key: 'b', label: 'b' },
    { key: 'n', label: 'Nº de nodos', said: 'nodos', type: 'number' },
    { key: 'xf', label: 'Evaluar en x =', said: 'x' },
    {
      key: 'nodes',
      label: 'Nodos',
      // The answer names them.
      said: false,
      type: 'select',
      size: 'wide',
      options: optionsOf({ both: 'Equiespaciados y Chebyshov', equi: 'Equiespaciados', cheb: 'Chebyshov' }),
    },
  ],
  // These two are read as vectors whatever the mode; hidden fields are filtered out before
  // reading.
  lists: () => ['xs', 'ys'],
  /** Two columns that were pasted into one list, as in 0, 1; 1, 3, are both. */
  settle(record) {
    // Both lists are taken before either field is overwritten, so the second pass still sees the
    // original `ys`. If both hold pairs, those in `ys` win.
    for (const list of [record.xs, record.ys]) {
      // The comma must be followed by a space, so decimal commas as in 0,5; 1,5 are left alone.
      // From 0, 1; 1, 3 come the rows (0, 1) and (1, 3), hence xs = 0; 1 and ys = 1; 3.
      const points = list.split(';').map((row) => /^\s*(\S+), +(\S+)\s*$/.exec(row))
      // A single row, or one row that is not a pair, leaves both fields as written.
      if (points.length < 2 || points.includes(null)) continue
      record.xs = points.map((point) => point![1]).join('; ')
      record.ys = points.map((point) => point![2]).join('; ')
    }
  },
  visible: ({ mode }) => [
    'mode',
    'method',
    ...(mode === 'points' ? ['xs', 'ys', 'xe'] : ['f', 'a', 'b', 'n', 'xf', 'nodes']),
  ],
  examples: [
    ['Runge: 1/(1+25x²), 11 nodos', { mode: 'function', nodes: 'both', method: 'newton' }],
    ['Runge con spline natural', { mode: 'function', nodes: 'equi', method: 'spline' }],
    ['Tabla de 5 puntos (Newton)', { mode: 'points', method: 'newton' }],
    [
      'sen x con 4 nodos de Chebyshov',
      { mode: 'function', f: 'sin(x)', a: '0', b: 'pi', n: '4', nodes: 'cheb', method: 'lagrange' },
    ],
  ],
  async compute(record, read) {
    const { mode, method, nodes } = record
    const place = mode === 'points' ? 'xe' : 'xf'
    // A blank field means that no value is wanted, which is not the same as x = 0.
    const at = record[place].trim() ? await read.number(place, 'x') : undefined
    // Without a point this gives an empty list, so callers can spread it unconditionally.
    const valueAt = (name: string, f: RealFunction, suffix = ''): [string, NxCell][] =>
      at === undefined ? [] : [[`${name}(${nxFormatNumber(at, 6)})${suffix}`, nxFormatNumber(f(at), 12)]]
    // Gives false when there is nothing to warn of. The ends themselves count as inside.
    const extrapolation = (lo: number, hi: number) =>
      at !== undefined && (at < lo || at > hi) && nxBox('warn', EXTRAPOLATION)

    if (mode === 'points') {
      const [xs, ys] = [
        await read.vector('xs', 'la lista de nodos'),
        await read.vector('ys', 'la lista de valores'),
      ]
      const set = interpolate(method, xs, ys, METHODS[method].label)
      // The first item from `describe` goes beside the value in the answer; the rest goes under
      // it. In function mode all of it is details, because the errors are the answer there.
      const [formula, ...details] = describe(method, set)
      return {
        answer: [
          at !== undefined && nxSummary(set.label, '', valueAt('p', set.p)),
          extrapolation(...finiteRange(xs)),
          formula,
        ],
        details,
        figure: chartOf([set], ...finiteRange(xs)),
      }
    }
    const f = (await read.formula('f')).fn
    const [a, b] = [await read.number('a', 'a'), await read.number('b', 'b')]
    // Written as a negation so that NaN is refused too.
    if (!(b > a)) throw new Error('Debe cumplirse a < b.')
    const n = await read.whole('n', 'el número de nodos', 2, 60)
    // The order matters: under «both» the equispaced set comes first, and the value of p, the
    // details and the arguments of `compareNodes` depend on that.
    const sets = (nodes === 'both' ? [NODES.equi, NODES.cheb] : [NODES[nodes]]).map(({ label, make }) => {
      const xs = make(n, a, b)
      // The function is sampled at the nodes alone; from here on the interpolant knows nothing
      // else of it.
      return interpolate(method, xs, xs.map(definedAtNodes(f)), label)
    })
    // Runs parallel to `sets`: `errors[i]` belongs to `sets[i]`.
    const errors = sets.map(({ p }) => maxInterpolationError(f, p, a, b))
    const kind = method === 'spline' ? `Spline cúbico con ${n} nodos` : `Interpolación de grado ${n - 1}`
    return {
      answer: [
        nxSummary(`${kind} de f en [${nxFormatNumber(a)}, ${nxFormatNumber(b)}]`, '', [
          ...sets.map(({ label }, i): [string, NxCell] => [
            `Error máx. (${label})`,
            nxFormatNumber(errors[i], 4),
          ]),
          ...valueAt('p', sets[0]!.p, ` · ${sets[0]!.label}`),
          ...valueAt('f', f),
        ]),
        extrapolation(a, b),
        nodes === 'both' &&
          method !== 'spline' &&
          nxBox('help', compareNodes(errors[0]!, errors[1]!, maxAbs(sets[0]!.ys))),
      ],
      details: describe(method, sets[0]!),
      figure: chartOf(sets, a, b, f),
    }
  },
}

/** p(x) = x³ − 2x/3 − 5, from the coefficients of rising powers: between whole numbers they are fractions. */
function polynomialFormula(coeffs: readonly number[], areWhole: boolean): string {
  const fractionOf = (x: number) => continuedFractionApprox(Math.abs(x), 1e5, 1e-12 * Math.abs(x))
  // Whole data give rational coefficients, so a close fraction can be taken as the exact one; with
  // decimal data it might be a coincidence. The default table gives 1, 47/6, −21/2, 25/6 and −1/2.
  // One coefficient without a fraction turns the whole formula to decimals.
  const isExact = areWhole && coeffs.every(fractionOf)
  // The equals sign is kept for a formula that loses nothing: all fractions, or all decimals that
  // fit in the 8 digits written.
  const sign = isExact || coeffs.every((c) => isShownWhole(c, 8)) ? '=' : '\\approx'
  const terms = coeffs.map((c, power) => [c, power > 1 ? `x^{${power}}` : power ? 'x' : ''] as const)
  const write = (x: number) => {
    const [top, bottom] = (isExact && fractionOf(x)) || []
    if (bottom) return bottom === 1 ? String(top) : `\\frac{${top}}{${bottom}}`
    // A number with a power of ten gets a thin space after it, to part it from the x.
    return writeNumber(x, 8).latex.replace(/.*times.*/, '$&\\,')
  }
  // `reverse` works in place, which is harmless because `terms` is local; it puts the highest
  // power first.
  return `p(x) ${sign} ${polynomialLatex(terms.reverse(), ' ', write)}`
}

/**
 * `p` must be built from these same `xs` and `ys`. The label is the method's for a table of
 * points, and that of the node family for a function.
 */
interface NodeSet {
  xs: number[]
  ys: number[]
  p: RealFunction
  label: string
}

const EXTRAPOLATION = 'El punto queda fuera del intervalo de los nodos: es una extrapolación, poco fiable.'

function interpolate(method: Method, xs: number[], ys: number[], label: string): NodeSet {
  // Newton and Lagrange share one evaluator, since the polynomial through the points is unique;
  // the choice between them changes only what `describe` shows.
  const p = method === 'spline' ? naturalCubicSpline(xs, ys).evaluate : lagrangeInterpolation(xs, ys)
  return { xs, ys, p, label }
}

function compareNodes(equispaced: number, chebyshev: number, size: number): string {
  // `size` is the largest |y| at the equispaced nodes. An error below a billionth of it is
  // negligible, whatever the ratio. Runge's function with 11 nodes gives 1.9156 against 0.10915,
  // some 17 times as much, so it passes on to the message below.
  if (equispaced < 1e-9 * size || equispaced <= 2 * chebyshev) {
    return 'Con estos datos ambos tipos de nodos dan errores parecidos. Prueba f = 1/(1+25x²) en [−1, 1] con 11 o más nodos.'
  }
  const [large, small] = [nxFormatNumber(equispaced, 3), nxFormatNumber(chebyshev, 3)]
  return `Fenómeno de Runge: con nodos equiespaciados el error crece cerca de los extremos (${large}); los nodos de Chebyshov, más densos en los bordes, lo reducen a ${small}.`
}

function typeset(latex: string): HTMLElement {
  const el = h('.math')
  renderLatex(el, displayStyleLatex(latex))
  return el
}

/** The interpolant's formula, and then how it came about. */
function describe(method: Method, { xs, ys }: NodeSet): Children[] {
  if (method === 'spline') {
    // Worked out again because a `NodeSet` keeps only the evaluator, not the segments.
    const rows = naturalCubicSpline(xs, ys).segments.map(({ x0, x1, a, b, c, d }, i) => [
      i,
      x0,
      x1,
      a,
      b,
      c,
      d,
    ])
    return [
      [
        heading('Tramos Sᵢ(x) = aᵢ + bᵢ(x − xᵢ) + cᵢ(x − xᵢ)² + dᵢ(x − xᵢ)³'),
        nxTable(['i', 'xᵢ', 'xᵢ₊₁', 'aᵢ', 'bᵢ', 'cᵢ', 'dᵢ'], rows, { highlightLast: false, digits: 8 }),
      ],
    ]
  }
  const { table, coeffs } = newtonDividedDifferences(xs, ys)
  // Horner's scheme from the highest power down, with each coefficient rounded to the 8 digits a
  // reader would copy.
  const asWritten = (x: number) => coeffs.reduceRight((sum, term) => sum * x + Number(term.toPrecision(8)), 0)
  // Large coefficients that cancel each other lose the nodes once rounded. The miss allowed is
  // 1e-4 of the largest |y|: 0.0003 when that is 3.
  const isFaithful = maxAbs(xs.map((x, i) => asWritten(x) - ys[i]!)) <= 1e-4 * maxAbs(ys)
  const formula = [
    heading('Polinomio en potencias de x'),
    typeset(polynomialFormula(coeffs, [...xs, ...ys].every(Number.isInteger))),
    !isFaithful &&
      nxBox(
        'warn',
        'Con los coeficientes redondeados, esta forma ya no pasa por los nodos. Para obtener valores usa «Evaluar en x», que no depende de ella.',
      ),
  ]
  if (method === 'lagrange') {
    return [
      formula,
      nxBox(
        'help',
        'Lagrange: p(x) = Σ yᵢ·Lᵢ(x), con Lᵢ(x) = Π_{j≠i} (x − xⱼ)/(xᵢ − xⱼ). Es el mismo polinomio que da Newton.',
      ),
    ]
  }
  const columns = ['i', 'xᵢ', ...table.map((_, k) => (k ? `orden ${k}` : 'f[xᵢ]'))]
  // Level k has k entries fewer than there are nodes, so the lower cells of the later columns are
  // undefined. With 5 points, the column of order 4 has a value in the first row only.
  const rows = xs.map((x, i) => [i, x, ...table.map((level) => level[i])])
  return [
    formula,
    heading('Tabla de diferencias divididas'),
    nxTable(columns, rows, { highlightLast: false, digits: 7, maxRows: 20 }),
    nxBox(
      'help',
      'Los coeficientes de Newton son la primera fila: p(x) = f[x₀] + f[x₀,x₁](x − x₀) + f[x₀,x₁,x₂](x − x₀)(x − x₁) + …',
    ),
  ]
}

function chartOf(sets: NodeSet[], a: number, b: number, f?: RealFunction): Chart {
  // The interpolant is left out of the height on purpose of scale: only node values and f count,
  // so a wild oscillation leaves the box instead of flattening the rest.
  const [low, high] = finiteRange([...sets.flatMap(({ ys }) => ys), ...(f ? robustRange(f, a, b) : [])])
  // Over [−1, 1] the side margin is 0.16. Constant data have no height, so the margin falls back
  // to 1 and the box does not collapse.
  const [beside, above] = [0.08 * (b - a), 0.35 * (high - low) || 1]
  // The number i + 1 picks the same style here as in `paint`; change both together.
  const legend: Chart['legend'] = sets.map(({ label }, i) => [i + 1, `interpolante · ${label}`])
  return {
    box: [a - beside, b + beside, low - above, high + above],
    legend: f ? [['muted', 'f(x) exacta'], ...legend] : legend,
    paint(pen) {
      if (f) pen.curve(f, 'muted', 1.6, [6, 4])
      for (const [i, { xs, ys, p }] of sets.entries()) {
        // Beside a function the curve stops at a and b. For a table no limits are passed, so `p`
        // is also drawn beyond the nodes.
        pen.curve(p, i + 1, 2.2, undefined, f && [a, b])
        pen.dots(xs, ys, i + 1)
      }
    },
  }
}

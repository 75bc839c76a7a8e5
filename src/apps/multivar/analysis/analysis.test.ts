/*
 * Checks how typed mathematics is read and what the analysis makes of it: critical and constrained
 * points, extrema on regions, limits along paths, the chain rule, and multiple integrals. Text
 * becomes a differentiable function through one helper, and computations that work in slices are
 * run to their end by `runAtOnce` before anything is compared. Points are mostly compared as short
 * strings of coordinates and type, so one expectation also fixes their number and usually their
 * order. Many cases are tables of inputs chosen near poles, flat places or extreme scales.
 */
import { expect, test } from 'vitest'
import { runAtOnce } from '../../../engines/slices.ts'
import { buildChainTree, checkChain } from './chain.ts'
import { derivativeSummary, differentiable } from './derivatives.ts'
import {
  hasReversedLimits,
  type IntegralConfig,
  inOtherOrder,
  integrate,
  massProperties,
  setupIntegral,
} from './integrals.ts'
import { analyzeLimitPaths } from './limits.ts'
import { boxesFor, parseNumberList, type Range, readBox, readDrawn, readIn, variablesOf } from './reading.ts'
import { absoluteExtrema, readRegion } from './regions.ts'
import { findCriticalPoints, type StationaryPoint, searchBoxes, solveLagrange } from './stationary.ts'

/**
 * The variables default to those found in the text. They must be passed where several functions
 * share a point: the constraint "y" beside "x^3 + y" has to take x and y as well.
 */
const of = (text: string, vars = variablesOf(text)) => differentiable(readIn(text, vars), vars)
const boxOf = (vars: string[]) => vars.map((): Range => [-5, 5])
/**
 * Coordinates are rounded to four decimals and then lose trailing zeros: -0.70710678 reads
 * -0.7071, and a tiny rounding error reads 0. A curve of points is told by a word, since any
 * coordinates on it would be arbitrary.
 */
const told = (points: StationaryPoint[]) =>
  points
    .map(({ p, type, isCurve }) => (isCurve ? 'curva' : `${p.map((x) => Number(x.toFixed(4)))} ${type}`))
    .join('; ')

test('lists take expressions, brackets and decimal commas', () => {
  // A comma followed directly by a digit can be a decimal one, while one with a space separates.
  // So "1, 5, 2" holds three numbers where two are asked for, and gives null. The comma inside
  // max(2, 3) splits nothing.
  expect(['(1, max(2, 3))', '1,5; 2', '1,5, 2', '1, 5, 2'].map((text) => parseNumberList(text, 2))).toEqual([
    [1, 3],
    [1.5, 2],
    [1.5, 2],
    null,
  ])
})

test('a box has six numbers where there is a z, or where no comma can be a decimal one', () => {
  expect(readBox('-2,5,2,5,-1,1', ['x', 'y', 'z']).flat()).toEqual([-2, 5, 2, 5, -1, 1])
  // With two variables this could be six numbers or the four -2.5, 2.5, -1, 1, so the reader
  // refuses and names the separator that settles it. A space after the commas or a decimal point
  // elsewhere removes the doubt.
  expect(() => readBox('-2,5,2,5,-1,1', ['x', 'y'])).toThrow('«;»')
  expect(readBox('-2, 2, -2, 2, -1, 1', ['x', 'y']).flat()).toEqual([-2, 2, -2, 2, -1, 1])
  expect(readBox('-2.5,2,-2,2,-1,1', ['x', 'y']).flat()).toEqual([-2.5, 2, -2, 2, -1, 1])
  expect(readBox('-2,5; 2,5; -1; 1', ['x', 'y']).flat().slice(0, 4)).toEqual([-2.5, 2.5, -1, 1])
})

test.each([
  ['1/x + x y + 8/y', 10, 6],
  ['x y + 1/x + 1/y', 20, 3],
  ['x y + 50/x + 20/y', 100, 30],
  ['x^2 + y^2 - 2ln(x) - 8ln(y)', 20, 5 - 8 * Math.log(2)],
])('%s keeps its value beside a pole, in a box of ±%d', (f, end, value) => {
  const box: [number, number][] = [
    [-end, end],
    [-end, end],
  ]
  // The single entry also rules out false points along the poles. For the first row, the gradient
  // vanishes at x = 1/2, y = 4, where the three terms are 2 each and add up to 6.
  expect(runAtOnce(findCriticalPoints(of(f), box)).map((point) => point.f)).toEqual([
    expect.closeTo(value, 9),
  ])
})

test('a budget of thousands is met far away, unless a box is typed', () => {
  const [f, budget] = [of('100x^0,6 y^0,4'), of('20x + 30y - 6000')]
  // The boxes are searched by `searchBoxes` and the points it found are told. The optimum spends
  // 0.6 of 6000 on x and 0.4 on y: 3600/20 = 180 and 2400/30 = 80.
  const foundFrom = (typed: string) =>
    told(
      runAtOnce(searchBoxes(boxesFor(typed, ['x', 'y'], 6), (box) => solveLagrange(f, [budget], box))).found,
    )
  expect(foundFrom('')).toBe('180,80 máximo')
  // Within this box 20x + 30y is at most 50, so the budget of 6000 cannot be met and nothing may
  // be reported from outside.
  expect(foundFrom('-1, 1, -1, 1')).toBe('')
})

test('a tangent plane, and none at a corner', () => {
  // The gradient at (1, 2) is (2, 4). The direction (3, 4) has length 5 and is normalised, so the
  // slope is (2·3 + 4·4)/5 = 4.4. The plane 2x + 4y − 5 gives 5 at the point, as f does.
  expect(derivativeSummary(of('x^2 + y^2'), [1, 2], [3, 4])).toMatchObject({
    du: 4.4,
    plane: { a: 2, b: 4, c: -5 },
  })
  expect(derivativeSummary(of('atan2(y, x)'), [1, 1]).plane!.a).toBeCloseTo(-0.5, 9)
  for (const f of ['|x| + y', 'max(x, y, 0)']) expect(derivativeSummary(of(f), [0, 0]).plane).toBeUndefined()
})

test.each([
  ['x₁x₂', 'x₁ = 2,5t; x₂ = t', 5],
  ['x y', 'x(t) = 2t, y(t) = 0,5t²', 3],
  ['T − Ta', 'T(s, t) = 3t, Ta = t', 2],
])('dz/dt of z = %s with %s', (z, inner, slope) => {
  // The slopes are those at t = 1: the first row composes to 2.5t², whose derivative there is 5.
  // Both the chain rule sum and the direct derivative must reach it, so an error in either one
  // shows.
  const [found] = checkChain(buildChainTree(z, inner))
  expect([found!.chain, found!.direct]).toEqual([expect.closeTo(slope, 8), expect.closeTo(slope, 8)])
})

test.each([
  ['x sen y', '90', '¿90°'],
  ['x sen y', '90°'],
  ['sen(πy/180)', '90'],
  ['x sen(y + 30)', '1', '¿30°'],
])('%s up to y = %s may have lost a °', (f, end, asked?: string) => {
  // x also runs to 90, but outside the sine, and must raise no question. A bound with its °, or a
  // formula that converts by π/180 itself, passes; a bare 30 added inside the sine is asked about.
  const study = () => setupIntegral('cart2', { f, b: { x: ['0', '90'], y: ['0', end] } })
  asked ? expect(study).toThrow(asked) : expect(study).not.toThrow()
})

test.each([
  ['x z', 'x y z'],
  ['a x + 5', 'x y'],
  ['πr²', 'x y'],
  ['V(r, h) = πhr²', 'r h'],
  ['½mv²', 'm v'],
  ['V = lwh', 'l w h'],
])('the variables of %s are %s', (text, variables) => {
  // A declared list fixes the order, so V(r, h) gives r before h although h comes first in the
  // formula. A missing y is filled in between x and z, and the name on the left of "V = lwh" is
  // not a variable.
  expect(variablesOf(text).join(' ')).toBe(variables)
})

test('a function of other letters is drawn over x and y', () => {
  const { fn, graphText } = readDrawn('P(V, T) = 8T/V', variablesOf('P(V, T) = 8T/V'))
  // V is drawn as x and T as y, in the declared order, so the call means V = 2 and T = 300:
  // 8·300/2 = 1200.
  expect([fn(2, 300), graphText]).toEqual([1200, '8*y/x'])
})

test('the chain rule', () => {
  // At s = t = 1, x = 1 and y = 2, so the chain rule gives y·t + x·1 = 2 + 1 = 3. The second call
  // is refused because y is given in terms of x, itself an intermediate variable.
  expect(checkChain(buildChainTree('x y', 'x = s t; y = s + t'))[0]).toEqual({
    name: 's',
    chain: 3,
    direct: expect.closeTo(3, 8),
  })
  expect(() => buildChainTree('x y', 'x = s; y = x + t')).toThrow('y no puede depender de otra')
})

test.each([
  ['x^3 - 3x + y^2', '-1,0 silla; 1,0 mínimo'],
  ['x^2 + y^2 + 100z^2', '0,0,0 mínimo'],
  ['(x^2 + y^2)/10^9', '0,0 mínimo'],
  ['x^3 + y^2', '0,0 degenerado'],
  ['x^4 + y^4', '0,0 degenerado'],
  ['x^4 - 4x^3 + 6x^2 - 4x + y^2', '1,0 degenerado'],
  ['x e^(-x^2 - y^2)', '-0.7071,0 mínimo; 0.7071,0 máximo'],
  ['e^(-40x^2 - 40y^2)', '0,0 máximo'],
  ['10^6 + (x - 1.3)^2 + (y - 0.7)^2', '1.3,0.7 mínimo'],
  ['(x - y)^2', 'curva'],
  ['x^2 y^2', 'curva'],
  ['(x^2 - y^2)^2', 'curva'],
  ['(x^2 + y^2 - 1)^2', expect.stringMatching(/^(curva; 0,0 máximo|0,0 máximo; curva)$/)],
  ['x + y^2', ''],
  ['ln(x^2 + y^2)', ''],
])('critical points of %s', (f, expected) => {
  // The rows vary the scale on purpose for the classification: dividing by 10^9 makes the second
  // derivatives tiny, yet the point stays a minimum, whereas x^4 + y^4 has truly zero ones and is
  // degenerate. Where the gradient has no zero, the text is empty.
  expect(told(runAtOnce(findCriticalPoints(of(f), boxOf(variablesOf(f)))))).toEqual(expected)
})

test.each([
  ['x y', ['x + y - 10'], '5,5 máximo'],
  ['10^9 (3x + 4y)', ['(x^2 + y^2 - 25)/10^9'], '-3,-4 mínimo; 3,4 máximo'],
  ['x^3 + y', ['y'], '0,0 por decidir'],
  ['x', ['y^2 - x^3'], '0,0 singular'],
  ['x^2 + y^2', ['x^2 + y^2 - 1'], 'curva'],
  ['x^2 + y^2 + z^2', ['x + y + z - 12', 'z - x^2 - y^2'], '2,2,8 mínimo; -3,-3,18 máximo'],
])('%s under %j', (f, constraints, expected) => {
  // Variables are gathered from the objective and the constraints together, so each function takes
  // the same coordinates in the same order. In the last row the points have z = 8 and 18: the box
  // of ±5 is where the search starts, not a limit on what it finds.
  const vars = variablesOf(f, ...constraints)
  expect(
    told(
      runAtOnce(
        solveLagrange(
          of(f, vars),
          constraints.map((g) => of(g, vars)),
          boxOf(vars),
        ),
      ),
    ),
  ).toBe(expected)
})

test.each([
  ['x + y', [Math.SQRT2, -Math.SQRT2]],
  ['sqrt((x - 0.3)^2 + (y - 0.2)^2)', [1 + Math.hypot(0.3, 0.2), 0]],
  ['sqrt(1 - x^2 - y^2)', [1, 0]],
  ['1/(x^2 + y^2)', null],
  ['ln((x - 0.313)^2 + (y - 0.271)^2)', null],
  ['1/(x - 0.123)', null],
  ['sqrt(x)', null],
])('%s on the unit disk', (f, extremes) => {
  const { candidates, fault } = runAtOnce(absoluteExtrema(of(f), readRegion('disk', '0, 0, 1')!))
  // Candidates run from the greatest value to the least, so the two ends are the extremes. A fault
  // counts as null: it is expected where f has a pole in the disk or, like sqrt(x), no values on
  // part of it.
  expect(fault ? null : [candidates[0]!.f, candidates.at(-1)!.f]).toEqual(
    extremes?.map((value) => expect.closeTo(value, 6)) ?? null,
  )
})

test.each([
  ['x^2 + y^2', 'disk', '0, 0, 2', [true, false]],
  ['sqrt(4 - x^2 - y^2)', 'disk', '0, 0, 2', [false, true]],
  ['(x^2 + y^2 - 1)^2', 'disk', '0, 0, 2', [true, true]],
  // Its critical points make circles in the corners of the box, too.
  ['cos(x^2 + y^2)', 'disk', '0, 0, 3', [true, true]],
  ['x y', 'rect', '0, 2, 0, 3', [false, true]],
  ['|x - y|', 'rect', '0, 1, 0, 1', [false, true]],
  ['x + y', 'tri', '0, 0, 1, 0, 0, 1', [true, false]],
  ['x + y', 'tri', '0,0; 1,0; 0,1', [true, false]],
  ['x + y', 'tri', '(0, 0), (1, 0), (0, 1)', [true, false]],
  ['x^4 + y^4', 'rect', '-1, 1, -1, 1', [false, false]],
  ['cos(10pi x) cos(10pi y)', 'rect', '-1, 1, -1, 1', [false, false]],
  ['1 + e^(-x^2 - y^2)', 'rect', '-5, 5, -5, 5', [false, false]],
  ['(x^2 + 3y^2) e^(-x^2 - y^2)', 'disk', '2, 2, 2', [false, false]],
] as const)('%s on the %s %s: greatest and least along a line, %j', (f, kind, data, expected) => {
  const { candidates, isOnLine } = runAtOnce(absoluteExtrema(of(f), readRegion(kind, data)!))
  // The sign selects the end: 1 asks about the greatest value and -1 about the least. For x² + y²
  // on the disk of radius 2, the greatest is reached along the whole circle and the least just at
  // the centre, hence [true, false]. Equal values at separate corners or peaks do not make a line.
  expect([isOnLine(candidates[0]!.p, 1), isOnLine(candidates.at(-1)!.p, -1)]).toEqual(expected)
})

test.each([
  ['(1 - cos(x^2 + y^2))/(x^2 + y^2)^2', 0.5],
  ['ln(1 + x^2 + y^2)/(x^2 + y^2)', 1],
  ['x^2 y/(x^2 + y^2)', 0],
  ['(x^2 + y^2) ln(x^2 + y^2)', 0],
  ['x y/(x^2 + y^2 + 10^-9)', 0],
  ['x sin(1/y)', 0],
  ['(x^2 + y^2) sin(1/(x^2 + y^2))', 0],
  ['(x + y) sin(1/x) cos(1/y)', 0],
  // On y = x³ its digits are lost before x is small.
  ['(1 - cos(y^2))/y^4 + x', expect.not.stringMatching('no-existe')],
  ['x y/(2000(x^2 + y^2))', 'no-existe'],
  ['x^2 y/(x^4 + y^2)', 'no-existe'],
  ['x y^3/(x^2 + y^6)', 'no-existe'],
  ['x^2/(x - y)', 'no-existe'],
  ['1/(x^2 + y^2)', 'indeterminado'],
  ['sin(1/(x^2 + y^2))', 'indeterminado'],
  ['1 + x sin(1/y)', expect.not.stringMatching('no-existe')],
])('paths of %s', (f, expected) => {
  const { verdict, common } = analyzeLimitPaths(of(f), [0, 0])
  // The common value is compared if the paths agree on one, and the verdict otherwise. In x²y/(x⁴
  // + y²) every straight line gives 0 but y = x² gives 1/2, so curved paths are needed to deny the
  // limit.
  expect(common?.value ?? verdict).toEqual(
    typeof expected === 'number' ? expect.closeTo(expected, 7) : expected,
  )
})

test.each([
  ['(1 - cos(u))/u^2', 1 / 2],
  ['(e^u - 1)/u', 1],
  ['ln(1 + u)/u', 1],
  ['(u - sin(u))/u^3', 1 / 6],
  ['(sqrt(1 + u) - 1)/u', 1 / 2],
  ['u ln(abs(u))', 0],
  ['u sin(1/u)', 0],
  ['(1 + u)^(1/u)', Math.E],
])(
  'the limit of %s is not denied, whatever tends to 0 as u, and however soon digits are lost',
  (g, limit) => {
    const inner = [
      'x',
      'x + y',
      '2x - 3y',
      'x y',
      'x^2',
      'y^3',
      'x^2 + 3y^2',
      'x^2 - y',
      'x - y^2',
      'x^3 + y',
    ]
    const wrong = inner.filter((u) => {
      // Word boundaries replace u where it stands alone, and the parentheses keep the inner
      // expression whole: "(e^u - 1)/u" with "x y" becomes "(e^(x y) - 1)/(x y) + x + y". The
      // added terms tend to 0 and leave the limit unchanged.
      const f = `${g.replace(/\bu\b/g, `(${u})`)} + x + y`
      const { verdict, common } = analyzeLimitPaths(of(f, ['x', 'y']), [0, 0])
      // Leaving the question open is accepted. An inner expression is wrong if the limit is denied
      // or a common value is off by more than 1e-4, and the comparison with an empty list then
      // names those that failed.
      return verdict === 'no-existe' || (common && Math.abs(common.value - limit) > 1e-4)
    })
    expect(wrong).toEqual([])
  },
)

test.each(['(x^2 - y^2)/(x^2 + y^2)', '(x^3 - y^3)/(x^2 + y^2)', '(x - y)^2/(x^2 + y^2)'])(
  '%s is 0 along y = x',
  (f) => {
    const { paths } = analyzeLimitPaths(of(f), [0, 0])
    // The path is looked up by its exact displayed name, so rewording the names breaks this test.
    // Its value must also be marked stable, although the numerator cancels to 0 all along the
    // line.
    expect(paths.find(({ name }) => name === 'y − y₀ = 1(x − x₀)')).toMatchObject({ value: 0, stable: true })
  },
)

test('a path on which f has no values has no limit', () => {
  const { paths } = analyzeLimitPaths(of('x/(x^2 - y)'), [0, 0])
  // On y = x² the denominator is 0 at every point of the path, not just at its end, so the result
  // is NaN instead of a number.
  expect(paths.find(({ name }) => name === 'y − y₀ = 1(x − x₀)²')!.value).toBeNaN()
})

test('a path that alone shows that there is no limit is listed', () => {
  const listed = (f: string) => analyzeLimitPaths(of(f), [0, 0]).paths.filter(({ isHidden }) => !isHidden)
  expect(listed('x/(x^2 + y^2)^(1/2)')).toHaveLength(18)
  // Values of 0 and NaN are falsy and drop out, leaving the paths that contradict the limit 0. On
  // y = x³ the quotient is x⁶/(2x⁶) = 0.5, and on y = −x³ it is −0.5.
  expect(
    listed('x^3 y/(x^6 + y^2)')
      .map(({ name, value }) => value && `${name}: ${value}`)
      .filter(Boolean),
  ).toEqual(['y − y₀ = 1(x − x₀)³: 0.5', 'y − y₀ = −1(x − x₀)³: -0.5'])
})

test.each<[string, IntegralConfig['b'], number | null]>([
  ['1', { x: ['-1', '1'], y: ['-sqrt(1 - x^2)', 'sqrt(1 - x^2)'] }, Math.PI],
  ['1/sqrt(x^2 + y^2)', { x: ['0', '1'], y: ['0', '1'] }, 2 * Math.asinh(1)],
  ['|x - y|', { x: ['0', '1'], y: ['0', '1'] }, 1 / 3],
  ['1/(x^2 + y^2)', { x: ['0', '1'], y: ['0', '1'] }, null],
  ['1/x', { x: ['-1', '1'], y: ['0', '1'] }, null],
])('the integral of %s is within its error', (f, b, expected) => {
  const { integral } = runAtOnce(integrate(setupIntegral('cart2', { f, b })))
  // Null stands for a divergent integral. That includes 1/x from −1 to 1, whose halves would
  // cancel by symmetry to a plausible 0.
  if (expected === null) return expect(integral).toBeNull()
  // The reported error must cover the true one, and the next line keeps it small, so a huge error
  // estimate cannot pass.
  expect(Math.abs(integral!.value - expected)).toBeLessThanOrEqual(integral!.error)
  expect(integral!.error).toBeLessThan(1e-4)
})

test.each([
  [['0', '1'], ['x^2', 'x'], false],
  [['0', '1.2'], ['x^2', 'x'], true],
  [['0', '1'], ['x', 'x^2'], true],
  [['1', '0'], ['0', '1'], true],
  [['-1', '1'], ['-sqrt(1 - x^2)', 'sqrt(1 - x^2)'], false],
] as const)('x in %j and y in %j: limits reversed somewhere, %s', (x, y, expected) => {
  // Reversal anywhere counts: x² lies below x up to 1, but at 1.2 it is 1.44 and above it. Limits
  // that merely meet at the ends, as those of the circle do, are not reversed.
  expect(hasReversedLimits(setupIntegral('cart2', { f: '1', b: { x: [...x], y: [...y] } }))).toBe(expected)
})

test.each(['∞', '-inf'])('an infinite limit, %s, is named as what it is', (limit) => {
  expect(() => setupIntegral('cart2', { f: '1', b: { x: ['0', limit], y: ['0', '1'] } })).toThrow('acotada')
})

test('limits of the other order and a negative radius are noticed', () => {
  const triangle = { f: 'x y', b: { x: ['0', '1'], y: ['x^2', 'x'] } } satisfies IntegralConfig
  expect(inOtherOrder('cart2', { ...triangle, order: 'dydx' })).toBeUndefined()
  // With dxdy, y is the outer variable and must lie between two numbers, but here its limits
  // depend on x. The same limits suit dydx, which gets no advice.
  expect(inOtherOrder('cart2', { ...triangle, order: 'dxdy' })!.advice).toContain('y entre dos números, y x')
  const rose = setupIntegral('polar', { f: '1', b: { theta: ['0', '2pi'], r: ['0', 'cos(theta)'] } })
  // cos(theta) is below 0 between π/2 and 3π/2, so the radius turns negative on half of the range.
  expect(runAtOnce(integrate(rose)).hasNegativeRadius).toBe(true)
})

test('a ball, a body without mass, and a change of variables', () => {
  const ball = setupIntegral('sph', { f: '1', b: { rho: ['0', '1'], phi: ['0', 'pi'], theta: ['0', '2pi'] } })
  expect(runAtOnce(massProperties(ball, ball.readDensity('z^2'))).mass!.value).toBeCloseTo(
    (4 * Math.PI) / 15,
    10,
  )
  const square = setupIntegral('change', {
    f: '1',
    map: { x: 'u + v', y: 'u - v' },
    b: { u: ['0', '1'], v: ['0', '1'] },
  })
  // The map has a Jacobian of absolute value 2, so the unit square gets area 2. The density y = u
  // − v integrates to 0 over it; without mass there is nothing to divide the moments by, and the
  // centre is undefined while the size remains.
  const { size, center } = runAtOnce(massProperties(square, square.readDensity('y')))
  expect([size!.value, center]).toEqual([expect.closeTo(2, 10), undefined])
})

/*
 * Checks the numerical tools for differential equations against cases whose answers are known in
 * closed form: equilibria and their types, traced curves, convergence orders and orthogonal
 * polynomials. Formulas are compiled from text where the cases form a table, and plain functions
 * serve elsewhere. Searches that work in slices are run to their end with `runAtOnce`, so the
 * tests stay synchronous.
 */
import { describe, expect, test } from 'vitest'
import { readFormula } from '../../../engines/numeric/formula.ts'
import { runAtOnce } from '../../../engines/slices.ts'
import { compareMethods, estimateOrder, type OdeProblem } from './comparison.ts'
import { findBeyond, findEquilibria } from './equilibria.ts'
import { contoursOf } from './levels.ts'
import { classifyEquilibrium, jacobian2d } from './linearization.ts'
import { FAMILY_IDS, innerProduct, orthoPolyCoefficients, polyLatex } from './orthogonal.ts'
import { type Box, traceOrbit, traceSlopeCurve } from './tracers.ts'

/**
 * A formula that cannot be read throws, so a typo in a case fails with the reader's own message.
 */
function compiled(text: string) {
  const formula = readFormula(text, ['x', 'y'])
  if (!formula.ok) throw new Error(formula.error)
  return formula.fn
}
const BOX: Box = [-4, 4, -4, 4]

describe('equilibria', () => {
  test.each([
    ['y', '-sin(x)', ['-3.14159 0 Punto de silla', '0 0 Centro', '3.14159 0 Punto de silla']],
    ['x(1-y)', 'y(x-1)', ['0 0 Punto de silla', '1 1 Centro']],
    ['1e9 x(1-y)', '1e-9 y(x-1)', ['0 0 Punto de silla', '1 1 Centro']],
    ['y', '-1e7 x', ['0 0 Centro']],
    ['y', '-1e7 x - y/2', ['0 0 Foco (espiral) estable']],
    ['y', '-x + y^3', ['0 0 Centro']],
    ['-x^3', '-y^3', ['0 0 Equilibrio degenerado']],
    ['x^2 - 2.6x + 1.69', '-y', ['1.3 0 Equilibrio degenerado']],
    ['(x^2 - 2)^2', '-y', ['-1.41421 0 Equilibrio degenerado', '1.41421 0 Equilibrio degenerado']],
    ['y - x^2', 'y', ['0 0 Equilibrio degenerado']],
    ['y', '-y - x^3', ['0 0 Equilibrio degenerado']],
    ['y', '-y/5 - x^5', ['0 0 Equilibrio degenerado']],
    ['x - y', 'x - y + (x + y - 1.1)^3', ['0.55 0.55 Equilibrio degenerado']],
    ['1 - e^x', '-sin(y/2) * 2', ['0 0 Nodo estrella estable']],
    ['x + y', 'y', ['0 0 Nodo impropio inestable']],
    ['-2x + y', 'x - 2y', ['0 0 Nodo estable']],
    ['x^2 - 0.0001', 'y', ['-0.01 0 Punto de silla', '0.01 0 Nodo inestable']],
    ['x(x - 0.023)', 'y', ['0 0 Punto de silla', '0.023 0 Nodo inestable']],
    ['e^(-x^2)', 'y', []],
    ['x^2 + 1e-6', 'y', []],
    ['1/x', 'y', []],
  ])('of x′ = %s, y′ = %s', (first, second, expected) => {
    const [f, g] = [compiled(first), compiled(second)]
    // The window is off-centre, so the many equilibria at the origin do not sit in its middle.
    const { points, onCurves } = runAtOnce(findEquilibria(f, g, [-4.1, 4, -4, 4.3]))
    // Six significant digits hide small errors around 1.3 or π, but not around zero: 1e-12 would
    // still print as such, so an expected 0 must be met exactly.
    const named = points.map(
      (point) =>
        `${point.map((at) => +at.toPrecision(6)).join(' ')} ${classifyEquilibrium(jacobian2d(f, g, point, 8)).name}`,
    )
    expect([named, onCurves]).toEqual([expected, []])
  })

  test.each([
    ['x + y', '2x + 2y', 0],
    ['y', '0', 0],
    ['x(1 - x^2 - y^2)', 'y(1 - x^2 - y^2)', 1],
    ['-x y', 'x y - y', 0],
    ['y^2', 'x y', 0],
  ])('of x′ = %s, y′ = %s form a curve', (f, g, isolated) => {
    // In these systems whole curves are at rest. The third has the unit circle and, apart from it,
    // the origin, hence one isolated point. The number of points reported along a curve is not
    // fixed, only that there are more than three.
    const { points, onCurves } = runAtOnce(findEquilibria(compiled(f), compiled(g), BOX))
    expect([points.length, onCurves.length > 3]).toEqual([isolated, true])
  })

  test.each([
    ['0.4x - 0.02x y', '0.01x y - 0.3y', [30, 20]],
    ['x - 20', 'y + 30', [20, -30]],
    ['x - 1', 'y', undefined],
    ['x exp(-x^2)', 'y', undefined],
    ['1', 'x y', undefined],
    ['x + y', '2x + 2y', undefined],
    ['y', 'sin(x - 1)', [1 + Math.PI, 0]],
  ])('outside the window of x′ = %s, y′ = %s', (f, g, nearest) => {
    // In the first case 0.4 = 0.02y and 0.01x = 0.3 give (30, 20), while the origin lies inside
    // the window and does not count. For `x exp(-x^2)` the field fades far away without reaching
    // zero, so nothing may be found.
    expect(runAtOnce(findBeyond(compiled(f), compiled(g), BOX))).toEqual(nearest)
  })

  test('a saddle has its eigenvectors', () => {
    // The trace is −1 and the determinant −6, so λ² + λ − 6 = 0 gives 2 and −3. An eigenvector has
    // no fixed length, so only its slope y/x is compared.
    const { values, vectors } = classifyEquilibrium([
      [1, 1],
      [4, -2],
    ]).eig
    expect(values.map(({ re }) => re)).toEqual([2, -3])
    expect(vectors.map(([x, y]) => y / x)).toEqual([1, -4])
  })
})

describe('curves', () => {
  test.each([1, 1e9, 1e-9])('a solution ends at its vertical tangent, at scale %d', (scale) => {
    // The solution is the circle x² + y² = scale², whose tangent is vertical at (scale, 0).
    // Dividing by the scale applies the same tolerance to all three sizes.
    const [x, y] = traceSlopeCurve((x, y) => -x / y, [0, scale], { ds: scale / 50 }).at(-1)!
    expect(x / scale).toBeCloseTo(1, 4)
    expect(y / scale).toBeCloseTo(0, 3)
  })

  test('a stiff solution is followed, and none crosses a pole', () => {
    // The solution is pulled towards cos x at rate 200 and then trails it by at most about 1/200,
    // which fits under 0.01.
    const [x, y] = traceSlopeCurve((x, y) => 200 * (Math.cos(x) - y), [0, 3], { box: BOX }).at(-1)!
    expect([x > 4, Math.abs(y - Math.cos(x)) < 0.01]).toEqual([true, true])
    // Here y = −ln(1 − x), so the curve must end before its pole at x = 1.
    expect(traceSlopeCurve((x) => 1 / (1 - x), [0, 0], { box: [-9, 9, -9, 9] }).at(-1)![0]).toBeLessThan(1)
  })

  test('an orbit keeps its time, also backwards', () => {
    // The exact orbit is x = cos t, y = −sin t, hence the plus sign in the second difference.
    // Backwards, t must run down to −5 or beyond.
    const [x, y, t] = traceOrbit(
      (_, y) => y,
      (x) => -x,
      [1, 0],
      { dir: -1, tMax: 5 },
    ).at(-1)!
    expect([t <= -5, Math.hypot(x - Math.cos(t), y + Math.sin(t)) < 1e-6]).toEqual([true, true])
  })

  test('a pole is no level curve', () => {
    // The function changes sign at x = 2 and also across its pole at 0.513. Both extremes being
    // near 2 shows that no contour was drawn at the pole.
    const xs = contoursOf(
      (x) => (x - 2) / (x - 0.513),
      BOX,
    )(0)
      .flat()
      .map(([x]) => x)
    expect([Math.min(...xs), Math.max(...xs)]).toEqual([expect.closeTo(2, 2), expect.closeTo(2, 2)])
  })
})

describe('the convergence study', () => {
  // y′ = y with y(0) = 1, solved by eᵗ; each test replaces only what it needs.
  const growth: OdeProblem = {
    t0: 0,
    tf: 1,
    y0: [1],
    F: (_, y) => y,
    names: ['y'],
    steps: 10,
    tol: 1,
    exact: Math.exp,
  }
  const compare = (problem: Partial<OdeProblem>) =>
    runAtOnce(compareMethods({ ...growth, ...problem }, ['euler', 'rk4'], 'euler', true))
  const studies = (steps: number) => compare({ steps }).studies

  test('measures nothing against the solution of another equation', () => {
    // 1 + t has the right initial value but its derivative is 1, not 1 + t. The claimed solution
    // must be dropped and no study made.
    const { doubt, problem, studies } = compare({ exact: (t) => 1 + t })
    expect(doubt).toContain('no es solución de esta ecuación')
    expect([problem.exact, studies]).toEqual([undefined, []])
  })

  test('sees the orders', () => {
    // Euler's method has order 1 and the classical Runge-Kutta method order 4.
    expect(studies(10).map(({ levels }) => estimateOrder(levels))).toEqual([
      expect.closeTo(1, 1),
      expect.closeTo(4, 1),
    ])
  })

  test('keeps to the levels that fit, and reads no order from rounding', () => {
    // With 20,000 steps h = 5·10⁻⁵, so h⁴ is about 6·10⁻¹⁸, below double precision: the
    // fourth-order errors are mere rounding and give no order, while Euler's still do.
    expect(studies(20_000).map(({ levels }) => [levels.length, estimateOrder(levels)])).toEqual([
      [4, expect.closeTo(1, 2)],
      [4, undefined],
    ])
  })
})

describe('orthogonal polynomials', () => {
  test.each([
    ['legendre', 4, String.raw`\frac{1}{8}\left(35x^{4}-30x^{2}+3\right)`],
    ['hermite', 3, '8x^{3}-12x'],
    ['laguerre', 3, String.raw`\frac{1}{6}\left(-x^{3}+9x^{2}-18x+6\right)`],
    ['chebyshevT', 3, '4x^{3}-3x'],
    ['chebyshevU', 2, '4x^{2}-1'],
    ['legendre', 0, '1'],
  ] as const)('%s of degree %d', (family, n, latex) => {
    expect(polyLatex(orthoPolyCoefficients(family, n))).toBe(latex)
  })

  test.each(FAMILY_IDS)('%s: zero is judged against the norms', (family) => {
    // Degrees 10 and 8 have the same parity, so for the symmetric families their product does not
    // vanish by symmetry alone. Exactly 0 is expected, not just a small number.
    expect([innerProduct(family, 10, 9), innerProduct(family, 10, 8)]).toEqual([0, 0])
    // The bound lies just under the Legendre norm, 2/21 ≈ 0.095.
    expect(innerProduct(family, 10, 10)).toBeGreaterThan(0.09)
  })
})

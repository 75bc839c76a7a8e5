/*
 * Exercises the numeric side of the derivative tools and the reading of their equations. Formulas
 * enter as text, so parsing is tested along with derivatives, Newton's method and the search for
 * optima. The problem templates are built and solved against known answers, and the last tests
 * check how equations and data of related rates are understood.
 */
import { expect, test } from 'vitest'
import { compileCalcFunction } from '../../tools/reading.ts'
import { compileZero, readRelatedRates } from './equations.ts'
import { compileDerivatives, findOptimum, newtonIterate } from './methods.ts'
import { TEMPLATES } from './problems.ts'

const derivatives = (text: string) => compileDerivatives(compileCalcFunction(text))

// The failures have different causes. For cbrt(x) each step gives −2x, so eight steps from 1 reach
// only 256, too little to count as divergence. For 1/x each step doubles x: from 10⁻¹⁴ it stays
// tiny, and an absolute tolerance would take it for converged. For ln(x) the first step from 3
// lands near −0.3, outside the domain.
test.each([
  ['x^2-2', 1, 'Convergió.', Math.SQRT2],
  ['x^2-4', 2, 'Convergió.', 2],
  ['x^2-2', 0, 'horizontal', null],
  ['cos(x)-0.5', Math.PI, 'horizontal', null],
  ['cbrt(x)', 1, 'No convergió', null],
  ['ln(x)', 3, 'no está definida', null],
  ['atan(x)', 2, 'Diverge', null],
  ['1/x', 1e-14, 'No convergió', null],
  ['x^2-4*10^-24', 6e-12, 'Convergió.', 2e-12],
])('Newton on %s from %d: %s', (text, x0, status, root) => {
  const run = newtonIterate(derivatives(text), x0, 8)
  expect(run.status).toContain(status)
  // A null root passes through && unchanged and must match exactly; a number is compared to 14
  // decimals.
  expect(run.root).toEqual(root && expect.closeTo(root, 14))
})

test('derivatives keep tiny values, and have none at a corner or a hole', () => {
  expect(derivatives('1e-20*x^2')(1)).toEqual([1e-20, 2e-20, 2e-20])
  // On paper 3·0.1² − 0.03 is zero, but floating point can leave a residue; an exact 0 is
  // demanded.
  expect(derivatives('x^3-0.03x')(0.1)[1]).toBe(0)
  expect(derivatives('abs(x)')(0)).toEqual([0, Number.NaN, Number.NaN])
  expect(derivatives('sin(x)/x')(0)[0]).toBeNaN()
})

// The interval is open, so x on (0, 1) only approaches its maximum at 1. A hole counts like an
// end: sin(x)/x nears 1 at 0 without taking it. On (0, 3π) the cosine nears 1 at 0 but takes it at
// 2π, so that place wins.
test.each([
  ['x*(10-x)', 0, 10, 'max', 'reached', 5],
  ['1e-12*x*(10-x)', 0, 10, 'max', 'reached', 5],
  ['x', 0, 1, 'max', 'approached', 1],
  ['1-x^10', 0, 1, 'max', 'approached', 0],
  ['sin(x)/x', -1, 2, 'max', 'approached', 0],
  ['cos(x)', 0, 3 * Math.PI, 'max', 'reached', 2 * Math.PI],
  ['1/(x-1)^2', 0, 3, 'max', 'unbounded', 1],
  ['1/(x-1)^2+x', 0, 3, 'min', 'approached', 0],
  ['ln(x)', 0, 1, 'min', 'unbounded', 0],
  ['sqrt(x)', -1, 2, 'min', 'reached', 0],
  ['sqrt(x)', -3, -1, 'min', 'undefined', undefined],
] as const)('%s in (%d, %d), %s: %s', (text, a, b, goal, kind, x) => {
  const found = findOptimum(compileCalcFunction(text).fn, a, b, goal)
  // Without a place only the kind is checked, since an undefined optimum has no x.
  expect(found).toMatchObject(x === undefined ? { kind } : { kind, x: expect.closeTo(x, 5) })
})

// The two intervals differ in their samples: the first has one practically at 0, while the second,
// with steps of about 0.0015, has 0 between two of them. The place must be exactly 0 in both.
test('The best place is 0, not the rounding of its search', () => {
  const { fn } = compileCalcFunction('exp(x)+exp(-x)')
  for (const [a, b] of [
    [-4, 4],
    [-1, 2],
  ] as const)
    expect(findOptimum(fn, a, b, 'min')).toEqual({ kind: 'reached', x: 0, y: expect.closeTo(2, 12) })
})

test.each([
  ['caja', { L: 12, W: 12 }, 2],
  ['cerca', { P: 1e-6 }, 2.5e-7],
  ['rio', { P: 100 }, 25],
  ['lata', { V: 2e-12 * Math.PI }, 1e-4],
  ['parabola', { a: 2, c: 24 }, 2],
  ['distancia', { a: -1, px: 0, py: -200 }, Math.sqrt(199.5)],
  ['distancia', { a: 1, px: 300, py: 0 }, 5.28192],
  ['normanda', { P: 10 }, 10 / (4 + Math.PI)],
  ['semicirculo', { R: 1e9 }, 1e9 / Math.SQRT2],
  ['reciproco', {}, 1],
  ['ingreso', { A: 100, B: 2 }, 25],
])('the problem %s with %o', (id, values: Record<string, number>, size) => {
  // The brackets keep a negative value whole inside a formula: a = −1 gives (-1)*x^2.
  const texts = Object.fromEntries(Object.entries(values).map(([key, value]) => [key, `(${value})`]))
  const { expr, ends, goal } = TEMPLATES.find((one) => one.id === id)!.build(values, texts)
  const [a, b] = ends.map((end) => compileCalcFunction(end).fn())
  const found = findOptimum(compileCalcFunction(expr).fn, a!, b!, goal)
  // The quotient lets sizes from 10⁻⁷ to 10⁹ share one tolerance. The absolute value accepts
  // either of two symmetric minima, and any kind but `reached` leaves false, which fails.
  expect(found.kind === 'reached' && Math.abs(found.x) / size).toBeCloseTo(1, 5)
})

// An equation becomes left side minus right side, while a leading f(x) = or y = and a final = 0
// are dropped.
test.each([
  ['x³ = 10', 'x^3 - 10'],
  ['x = cos x', 'x - cos(x)'],
  ['f(x) = x³ − 2x − 5 = 0', 'x^3 - 2*x - 5'],
  ['y = x² − 2', 'x^2 - 2'],
])('Newton looks for a zero of %s', (equation, f) => {
  expect(compileZero(equation).casText).toBe(f)
})

// The data decide how letters are grouped: V and t have values, so Vt is a product, while the rate
// of CV keeps that name whole.
test.each([
  ['FR = ma', "FR = 12; m' = 0", 'F_R = m*a'],
  ['Q = k(T − Ta)', "Ta' = 0", 'Q = k*(T - T_a)'],
  ['CT = CF + CV', "CV' = 3", 'CT = CF + CV'],
  ['Vt = 30', 'V = 3; t = 10', 'V*t = 30'],
  ['Px = 36', 'P = 4; x = 9', 'P*x = 36'],
  ['mA·vA = mB·vB', 'dvA/dt = 2', 'm_A*v_A = m_B*v_B'],
  ['F = Gm₁m₂/r²', 'm1 = 3', 'F = G*m_1*m_2/r^2'],
  ['V(r, h) = πr²h', "r' = 1", 'V = pi*r^2*h'],
])('the magnitudes of %s, where %s', (equation, data, expr) => {
  // The magnitude sought is cut from the start of the equation: Vt = 30 gives V, and V(r, h) gives
  // V.
  const problem = readRelatedRates({ equation, data, find: equation.split(/[ (·]|[tx] /)[0]! })
  expect(problem.expr).toBe(expr)
  // Other letters may appear too, but the sought one and those with a value or a rate must be
  // there.
  expect(problem.letters).toEqual(
    expect.arrayContaining([problem.find, ...Object.keys({ ...problem.values, ...problem.rates })]),
  )
})

test('the data of related rates, as people write them', () => {
  // The comma has two roles here: a decimal mark in 1,5 and then a separator before dh/dt.
  expect(readRelatedRates({ equation: 'tan θ = h/100', data: 'h = 1,5, dh/dt = π', find: 'θ′' })).toEqual({
    expr: 'tan(theta) = h/100',
    letters: ['theta', 'h'],
    find: 'theta',
    values: { h: '1.5' },
    rates: { h: 'pi' },
  })
  // With no magnitude named, y is the one left without data.
  expect(readRelatedRates({ equation: 'x²+y²=25', data: "x=3; x'=2", find: '' }).find).toBe('y')
  // Sorting makes the comparison independent of the order of reading; capitals come first.
  const letters = (equation: string) =>
    readRelatedRates({ equation, data: "t'=1; R'=2", find: 'V' }).letters.sort().join('')
  // The e in V+e is a magnitude, but in e^(-t) it is the constant and is not listed.
  expect(['V=iR', 'V+e=Rt', 'V=Re^(-t)'].map(letters)).toEqual(['RVi', 'RVet', 'RVt'])
  // Both y and z lack data here, so the choice cannot be made for the user.
  expect(() => readRelatedRates({ equation: 'z=x+y', data: "x'=2", find: '' })).toThrow('qué magnitud')
  expect(() => readRelatedRates({ equation: 'y=x', data: '2x=3', find: 'y' })).toThrow('no es el nombre')
  const climb = { equation: 'h = 100 tg α', find: 'h' }
  expect(() => readRelatedRates({ ...climb, data: "α = 45; α' = 0,1" })).toThrow('¿45° o 45 radianes?')
})

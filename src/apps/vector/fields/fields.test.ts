/*
 * Checks the path from a stored model to the engine's request and on to what is drawn. Typed texts
 * pass through `initialModel` and `buildVectorOp`, and most expectations compare the exact string
 * sent, so they pin number marks, names and refusals together. Slices and streamlines are tested
 * on plain functions or formulas without an engine. The last test drives `createPlottedField` with
 * a stub engine, and its steps depend on one another in order.
 */
import { expect, test } from 'vitest'
import type { GetCas } from '../../../kit/frames/cas-panel.ts'
import { schema } from '../state.ts'
import { constantsOf, initialModel, settleBeside, strayLetters } from './model.ts'
import { createPlottedField } from './plotted.ts'
import { buildVectorOp, countingConstants } from './request.ts'
import { type PlaneField, slicePlaneField, traceStreamlines } from './slice.ts'

// Each unusable item falls back alone: `Scalar` is no listed kind, so the first choice stands, and
// the number 2 in `h` yields to the default `u` while its neighbours stay.
test('a stored model is completed item by item', () => {
  expect(
    initialModel({ system: 'foo', kind: 'Scalar', F: ['x'], custom: { h: ['1', 2, 'r'] } }),
  ).toMatchObject({
    system: 'spherical',
    kind: 'vector',
    F: ['x', '0', '0'],
    custom: { h: ['1', 'u', 'r'] },
  })
})

// A comma parts entries only before a name with its `=`, or at the end. So `1,5` and `atan2(1, 2)`
// stay whole, and the empty entry after the last comma is dropped.
test.each([
  ['k=1, q=2*pi', { k: '1', q: '2*pi' }],
  ['k=1,5,q=2,', { k: '1,5', q: '2' }],
  ['μ₀ = 2; b=atan2(1, 2)', { mu0: '2', b: 'atan2(1, 2)' }],
])('the constants of %s', (text, expected) => {
  expect(Object.fromEntries(constantsOf(text))).toEqual(expected)
})

// Declared names win over functions: with gamma=3 among the constants, `gamma(z+1)` is a product.
test.each([
  ['μ0 I/(2πρ)', 'mu0*I/(2*pi*rho)'],
  ['sin 2z', 'sin(2*z)'],
  ['log(rho)', 'log10(rho)'],
  ['gamma(z+1)', 'gamma*(z + 1)'],
])('%s goes to the engine as %s', (f, sent) => {
  const model = initialModel({ system: 'cylindrical', kind: 'scalar', f, consts: 'mu0=1, I=2, gamma=3' })
  expect(buildVectorOp(model, 'analyze').f).toBe(sent)
})

test('what Constantes gives by the coordinates is short for its formula', () => {
  const sent = (system: string, consts: string) =>
    buildVectorOp(initialModel({ system, F: ['k*x/r^3', '0', '0'], consts }), 'analyze')
  // `r` is no Cartesian coordinate and its value uses x and y, so it is written into the field and
  // left out of `consts`.
  expect(sent('cartesian', 'k=2, r=√(x²+y²)')).toMatchObject({
    F: ['k*x/sqrt(x^2 + y^2)^3', '0', '0'],
    consts: { k: '2' },
  })
  expect(sent('spherical', 'k=2, x=r sen θ')).toMatchObject({ F: ['k*(r*sin(theta))/r^3', '0', '0'] })
  // `1,256` could be read two ways; the `2,5` of the other constant makes the comma decimal.
  expect(sent('cartesian', 'k=2,5; r=1,256x')).toMatchObject({ F: ['k*x/(1.256*x)^3', '0', '0'] })
})

test('the numbers of a field are read by one another', () => {
  const F = ['1.500x', '2y', 'k*z']
  const sent = (consts: string) =>
    buildVectorOp(initialModel({ system: 'cartesian', F, consts }), 'analyze').F
  // With `k=2,5` the comma is the decimal mark, so the point in `1.500` groups thousands; with
  // `k=2` nothing contradicts a decimal point.
  expect([sent('k=2,5'), sent('k=2')]).toEqual([
    ['1500*x', '2*y', 'k*z'],
    ['1.5*x', '2*y', 'k*z'],
  ])
  // What is said of them holds for the field, which is read without the point.
  const settled = (F: string, point: string[]) =>
    settleBeside(point, initialModel({ system: 'cartesian', F: [F, '0', '0'] }))
  expect(settled('2,5x+1.125', ['0.5', '1.200'])).toEqual({
    texts: ['0.5', '1200'],
    notes: new Set([
      expect.stringContaining('«1.125» se lee como 1125'),
      expect.stringContaining('«1.200» se lee como 1200'),
    ]),
  })
  // The field shows no mark of its own here, so the texts of the point settle one another.
  expect(settled('1.125x', ['1,5', '1.200']).texts).toEqual(['1,5', '1200'])
  expect([...settled('1.126x', ['1,5', '2']).notes]).toEqual([])
  // The callback runs twice, first to collect its texts and then to read them once settled, so it
  // must ask for them in the same order each time.
  const path = buildVectorOp(initialModel({}), 'line', (read) => ({
    curve: ['2,5t', '1.234'].map((text) => read(text, ['t'])),
  }))
  expect(path.curve).toEqual(['2.5*t', '1234'])
})

test('the plane ignores a third component, and a constant needs its value', () => {
  // The unfinished `sin(` is never parsed, because `componentsOf` puts '0' beyond the system's
  // dimensions.
  expect(buildVectorOp(initialModel({ system: 'polar', F: ['r', '', 'sin('] }), 'analyze').F).toEqual([
    'r',
    '0',
    '0',
  ])
  expect(() => buildVectorOp(initialModel({ consts: 'k' }), 'analyze')).toThrow('constante «k»')
  const charge = (consts: string) => buildVectorOp(initialModel({ F: ['k e/r^2'], consts }), 'analyze').F
  expect(() => charge('k=1')).toThrow('¿e es el número')
  expect(charge('k=1, e=2')).toEqual(['k*e/r^2', '0', '0'])
})

// Constants of the model may stand beside the listed letters, as the default k does. An empty list
// admits no variable, and the advice about constants is kept for letters that are no known
// variable.
test.each([
  ['x*k', ['x', 'y'], undefined],
  ['m*y', ['x', 'y'], 'solo puede depender de x e y. Si «m» es una constante'],
  ['theta', ['x'], 'solo puede depender de x.'],
  ['2u', [], 'tiene que ser un número.'],
])('%s where %o may stand', (text, letters, message) => {
  const ask = () => buildVectorOp(initialModel({}), 'green', (read) => ({ P: read(text, letters) }))
  if (message) expect(ask).toThrow(message)
  else expect(ask().P).toBe('x*k')
})

// A number that looks like degrees is refused only where it ends up as an angle: 30 passes as the
// end of `t` in a parabola, but not as α inside a cosine.
test.each<[system: string, F: string, consts: string, curve: string[], to: string, lost?: string]>([
  ['cartesian', 'x', '', ['cos(t)', 'sin(t)', '0'], '360', '360'],
  ['cartesian', 'x', '', ['cos(t)', 'sin(t)', '0'], '360.0'],
  ['cartesian', 'x', '', ['cos(t)', 'sin(t)', '0'], '360°'],
  ['cartesian', 'x', '', ['t', 't^2', '0'], '30'],
  ['spherical', 'r', '', ['1', '90', 't'], '2π', '90'],
  ['spherical', 'r', '', ['1', 'π/2', 't'], '360', '360'],
  ['spherical', 'r', '', ['t', 'π/2', '0'], '30'],
  ['cartesian', 'x cos α', 'α=30', ['t', 't', '0'], '1', '30'],
  ['cartesian', 'x cos 30', '', ['t', 't', '0'], '1', '30'],
])('in %s, %s with «%s» along %o up to %s', (system, F, consts, curve, to, lost) => {
  const ask = () =>
    buildVectorOp(initialModel({ system, F: [F, '0', '0'], consts }), 'line', (read) => ({
      curve: curve.map((text) => read(text, ['t'])),
      range_t: ['0', to].map((text) => read(text, [])),
    }))
  if (lost) expect(ask).toThrow(`¿${lost}° o ${lost} radianes?`)
  else expect(ask).not.toThrow()
})

test('a slice takes its two components, and the magnitude of all three', () => {
  // The point is x=2, y=6, z=3, so the magnitude is √(4+36+9) = 7.
  expect(slicePlaneField({ F: ['x', 'y', 'z'] })('xz', 6).vec(2, 3)).toEqual([2, 3, 7])
})

/**
 * With cells 0.25 wide, `traceStreamlines` advances 0.05 a step, the factor used on the point
 * count below.
 */
const lines = (field: PlaneField) => [
  ...traceStreamlines(field, { xmin: -2, xmax: 2, ymin: -2, ymax: 2 }, 0.25),
]

// Steps are normalised and the direction test is relative to the magnitude, so a tiny strength
// must change nothing.
test.each([1, 1e-20])('streamlines of a whirl of strength %d are circles, drawn once', (k) => {
  const found = lines((x, y) => [-k * y, k * x, k * Math.hypot(x, y)])
  expect(found.length).toBeGreaterThan(4)
  for (const { pts } of found) {
    const radii = pts.map((point) => Math.hypot(...point))
    expect(Math.max(...radii) - Math.min(...radii)).toBeLessThan(0.01)
    // A line that missed its seed and went round again would exceed the circumference by more than
    // these two steps.
    expect(pts.length * 0.05).toBeLessThan(2 * Math.PI * radii[0]! + 0.1)
  }
})

test('streamlines end at a charge, and a zero field has none', () => {
  const found = lines((x, y) => [x / Math.hypot(x, y) ** 3, y / Math.hypot(x, y) ** 3, 1 / (x * x + y * y)])
  // From the centre to a corner is 2.83, about 57 steps; a line running on through the charge
  // could be nearly twice that.
  expect(Math.max(...found.map(({ pts }) => pts.length))).toBeLessThan(60)
  expect(lines(() => [0, 0, 0])).toEqual([])
})

// Components that cannot be read, as `r(`, add no letters, and neither does the third one in the
// plane.
test.each([
  [{ system: 'cartesian' }, ['r']],
  [{ system: 'cartesian', consts: 'k=1, q=1, r=2' }, []],
  [{ system: 'polar', F: ['z', 'r(', 'phi'] }, ['z']],
  [{ system: 'toroidal', kind: 'scalar', f: 'a*tau + m*pi' }, ['m']],
])('what is no coordinate in %o: %o', (stored, letters) => {
  expect(strayLetters(initialModel(stored))).toEqual(letters)
})

// `q` is left out because no text that was read uses it. An empty point makes the constants
// irrelevant, and scale factors equal to 1 go unmentioned.
test.each([
  ['elliptic', 'analyze', ['a = 2']],
  ['elliptic', 'line', ['a = 2', 'k = 3']],
  ['cartesian', 'line', ['k = 3']],
  ['custom', 'analyze', ['h₂ = u', 'x = u*cos(v)', 'y = u*sin(v)', 'z = w']],
] as const)('what counts in %s coordinates, to %s', (system, action, counting) => {
  const model = initialModel({ system, a: '2', F: ['k', '0', '0'], consts: 'k=3, q=1' })
  expect(countingConstants(model, action, () => (action === 'analyze' ? { point: [] } : {}))).toEqual(
    counting,
  )
})

test('what is drawn says what it is, follows its field, and is marked when it is not what was asked for', async () => {
  const model = initialModel({ system: 'cartesian', F: ['-y', 'x', '0'] })
  // Echoing the request as `data` makes the slice show exactly the field that was sent.
  const answer = (request: { F?: string[] }) =>
    request.F?.[0] === 'r'
      ? { ok: false, error: 'Falta el valor de r.' }
      : { ok: true, data: request, warnings: [] }
  const submit = (request: object) => ({ id: 1, promise: Promise.resolve(answer(request)) })
  const cas = async () => ({ submit, cancel() {} }) as unknown as Awaited<ReturnType<GetCas>>
  const plotted = createPlottedField({ model, cas }, schema.defaults().plot, () => {})
  await plotted.follow()
  expect(plotted.title).toMatch(/^F — corte/)
  await plotted.plot({ title: 'Rotacional', kind: 'vector', F: ['0', '0', '2'] })
  expect(plotted.title).toMatch(/^Rotacional — corte z = 0/)
  expect(plotted.sliceNow()!.vec(3, 4)).toEqual([0, 0, 2])
  // Until the model changes, `follow` would leave the curl in place, since `plot` records the
  // model whatever field it draws.
  model.F[0] = 'y'
  await plotted.follow()
  expect(plotted.title).toMatch(/^F — corte/)
  expect(plotted.sliceNow()!.vec(3, 4)).toEqual([4, 3, 5])
  model.F[0] = 'r'
  await plotted.follow()
  expect(plotted).toMatchObject({ title: 'No se puede graficar: Falta el valor de r.', isCurrent: false })
  // The model is recorded before the engine answers, so a refused field is not asked about again
  // until it changes.
  expect(plotted.follow()).toBeFalsy()
})

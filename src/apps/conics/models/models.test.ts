/*
 * Checks the conic models against known equations and against the geometric definitions
 * themselves. Sections of state come from conicsSchema, which fills in whatever a case leaves out,
 * and then pass through the constructions, the polar reader or the locus as they would in the app.
 * Expected texts pin the exact Spanish output, including the minus sign − and fragments of error
 * messages. Curves are tested point by point: distances to foci and directrix, membership of cone
 * and plane, and equal areas.
 */
import { expect, test } from 'vitest'
import { readTypedLine } from '../../../domain/geometry/typed-line.ts'
import { DEG_TO_RAD } from '../../../engines/numeric/format.ts'
import { POLAR_EXAMPLES } from '../examples.ts'
import { conicsSchema } from '../state.ts'
import { pointsOnLine } from '../toolkit/constructors.ts'
import { formatConicEquation } from '../toolkit/writing.ts'
import { CONE_PRESETS, coneSection } from './cone.ts'
import { buildConicFromElements, CONSTRUCTIONS } from './constructions.ts'
import {
  type FocalConic,
  focalConicElements,
  focalConicPoint,
  focalConicSteps,
  formatPolarConic,
} from './focal-conic.ts'
import { createLocus, createTrail } from './locus.ts'
import { sweptSectors } from './orbit.ts'
import { createPolarConic } from './polar.ts'
import { parsePolarConic } from './polar-equation.ts'

// Each row has a type, a way of giving it, the values that differ from the defaults, and the
// outcome. The points (0, 0), (0.1, 0.3), (0.3, 0.9) lie on a line whose decimals are not exact in
// binary, so they check that collinearity is still recognised after rounding.
test.each<[string, string, object, string]>([
  ['circle', 'cr', { r: '1,5' }, '4x² + 4y² − 8x − 8y − 1 = 0'],
  ['circle', '3p', { P: { P1: [0, 0], P2: [2, 0], P3: [0, 4] } }, 'x² + y² − 2x − 4y = 0'],
  ['circle', '3p', { P: { P1: [0, 0], P2: [0.1, 0.3], P3: [0.3, 0.9] } }, 'alineados'],
  ['circle', 'dia', {}, 'x² + y² − 2x − 2y − 11 = 0'],
  ['parabola', 'vf', { P: { F: [1, 1] } }, 'x² − 2xy + y² − 8x − 8y = 0'],
  ['parabola', 'fd', {}, 'x² − 4y = 0'],
  ['parabola', 'fd', { P: { F: [0, -1] } }, 'sobre la directriz'],
  ['parabola', '3p', { P: { P1: [0, 0], P2: [1, 1], P3: [2, 4] } }, 'x² − y = 0'],
  ['ellipse', 'cab', { P: { C: [0, 0] }, a: '13', b: '12', th: '90°' }, '169x² + 144y² − 24336 = 0'],
  ['ellipse', 'foci', {}, '16x² + 25y² − 400 = 0'],
  ['ellipse', 'foci', { s: '6' }, '(6.000)'],
  ['ellipse', 'foci', { P: { F1: [3, 0] } }, 'x² + y² − 6x − 16 = 0'],
  ['hyperbola', 'cab', { P: { C: [0, 0] }, a: '√2', b: '√2', th: '45°' }, 'xy − 1 = 0'],
  ['hyperbola', 'foci', {}, '5x² − 4y² − 20 = 0'],
  ['hyperbola', 'foci', { d: '10' }, '0 < 2a < distancia'],
])('the %s by %s with %j: %s', (type, way, given, expected) => {
  // The computed key sets the way for the type under test alone.
  const { build } = conicsSchema.restore({ build: { type, mode: { [type]: way }, ...given } })
  // The ending of the expected text decides the kind of check: an equation ends in = 0, and
  // anything else is a fragment of the error message.
  if (expected.endsWith('= 0')) expect(formatConicEquation(buildConicFromElements(build))).toBe(expected)
  else expect(() => buildConicFromElements(build)).toThrow(expected)
})

test('every construction begins with an example of its own', () => {
  const { build } = conicsSchema.restore({})
  for (const [type, ways] of Object.entries(CONSTRUCTIONS)) {
    for (const way of Object.keys(ways)) {
      // Only type and way change between rounds. Points and numbers keep their defaults, so one
      // set of defaults has to suit every construction.
      Object.assign(build, { type, mode: { ...build.mode, [type]: way } })
      expect(() => buildConicFromElements(build), `${type} ${way}`).not.toThrow()
    }
  }
})

test.each([
  ['x = −2', [2, 0], 'y² − 8x = 0'],
  ['y = -1', [0, 1], 'x² − 4y = 0'],
  ['x + 3y = 1', [2, 1], '9x² − 6xy + y² − 38x − 14y + 49 = 0'],
] as const)('the parabola with the directrix %s and the focus %j', (text, F, expected) => {
  // The construction stores its directrix as two points, so the typed line is converted first. In
  // the last row, 10·((x − 2)² + (y − 1)²) = (x + 3y − 1)² expands to the expected equation.
  const [D1, D2] = pointsOnLine(readTypedLine(text)!, F)
  const { build } = conicsSchema.restore({
    build: { type: 'parabola', mode: { parabola: 'fd' }, P: { F, D1, D2 } },
  })
  expect(formatConicEquation(buildConicFromElements(build))).toBe(expected)
})

// The number in each row is how many notes the reader attaches to its result. A negative numerator
// is removed by a half turn: −4/(1 − cos t) traces the same curve as 4/(1 + cos θ), because r < 0
// at θ is the point with −r at θ + 180°.
test.each([
  ['r=6/(2+cosθ)', 'r = 3/(1 + 0.5 cos θ)', 1],
  ['-4/(1 - cos t)', 'r = 4/(1 + cos θ)', 1],
  ['r(t) = (2*3)/(-1 + 1/2*sen(theta))', 'r = 6/(1 + 0.5 sen θ)', 2],
  ['r = 5/(2)', 'r = 2.5', 2],
  ['r = 4/(1 + (1/2)cos t)', 'r = 4/(1 + 0.5 cos θ)', 0],
  ['r(2 − cos θ) = 4', 'r = 2/(1 − 0.5 cos θ)', 1],
  ['r = 4/(1 - 3sen(θ)/2)', 'r = 4/(1 − 1.5 sen θ)', 0],
])('%s is %s', (text, standard, notes) => {
  // A refused text makes this false instead of an array, so the comparison fails without reading
  // fields that a refusal lacks.
  const read = parsePolarConic(text)
  expect(read.ok && [formatPolarConic(read), read.notes.length]).toEqual([standard, notes])
})

// Each text must be refused for its own reason. For example, r = 2/(cos θ) is the line x = 2, and
// the message has to name it.
test.each([
  ['r = 0', 'solo el polo'],
  ['r = 2/(cos θ)', 'x = k/d = 2'],
  ['r = 2/(3cos θ)', 'x = k/d ≈ 0.6667'],
  ['r = 2/(1 + cos θ + sin θ)', 'no los dos'],
  ['r = 2/1+cosθ', 'entre paréntesis'],
  ['r = 2cosθ', 'Gráficas 2D'],
  ['r = 2/(1+-cosθ)', 'signos'],
  ['r = 2/(1+cos 2θ)', '«cos2θ»'],
  ['r = 2/(1/0+cosθ)', 'división entre 0'],
])('%s is refused', (text, message) => {
  expect(parsePolarConic(text)).toMatchObject({ error: expect.stringContaining(message) })
})

test.each(POLAR_EXAMPLES.slice(0, -1))('the points of %s keep the definitions of their conic', (text) => {
  const conic = parsePolarConic(text) as FocalConic
  const { central } = focalConicElements(conic)
  // The angles fall in all four quadrants, so the signs of both coordinates vary.
  for (const theta of [0.3, 2, 3.3, 4.7]) {
    const { point, pf, pd } = focalConicPoint(conic, theta)!
    expect(pf / pd).toBeCloseTo(conic.e, 9)
    // A parabola has no second focus, so only the ratio of distances applies to it.
    if (!central) continue
    const other = Math.hypot(point[0] - central.focus2[0], point[1] - central.focus2[1])
    // For an ellipse the two focal distances add up to 2a; for a hyperbola their difference is 2a
    // in absolute value, whichever branch holds the point.
    expect(conic.e < 1 ? pf + other : Math.abs(pf - other)).toBeCloseTo(2 * central.a, 9)
  }
})

// The steps share one state and depend on their order: each expectation builds on what the earlier
// calls left behind.
test('a polar conic is typed and set by its numbers in turn, and its text follows', () => {
  const { polar } = conicsSchema.defaults()
  const conic = createPolarConic(polar)
  conic.type('r = 3')
  expect([polar.circle, polar.e, conic.notes().length]).toEqual([3, 0, 1])
  conic.setEccentricity(0.5)
  // The numerator 3 is now e·p = 0.5 · 6, not the radius typed before, and the note about the
  // circle is gone.
  expect([polar.text, polar.p, conic.notes()]).toEqual(['r = 3/(1 + 0.5 cos θ)', 6, []])
  // An eccentricity this close to 1 is taken as exactly 1, so the curve becomes a parabola.
  conic.setEccentricity(0.98)
  expect(polar.text).toBe('r = 6/(1 + cos θ)')
  // A refused text leaves no current conic, yet the last valid numbers survive: the `set` below
  // rebuilds the equation from e = 1 and p = 6 with the sine.
  conic.type('r = 3/cos θ')
  expect([conic.current(), conic.pointAt(0)]).toEqual([null, null])
  expect(conic.refusal()).toContain('entre paréntesis')
  conic.set({ trig: 'sin' })
  expect(polar.text).toBe('r = 6/(1 + sen θ)')
  conic.setEccentricity(0)
  expect(conic.refusal()).toContain('se reduce al foco')
})

test('P follows a finger on the far branch too, where r is negative', () => {
  const conic = createPolarConic({ ...conicsSchema.defaults().polar, text: 'r = 3/(1 + 2 cos θ)' })
  conic.type('r = 3/(1 + 2 cos θ)')
  // Both targets lie in the same direction from the pole, but on different branches. At 0° r = 3/3
  // = 1 reaches (1, 0); at 180° r = 3/(−1) = −3 reaches (3, 0), so the answer there is 180 and not
  // 0.
  expect(conic.angleTowards([1, 0])).toBe(0)
  expect(conic.angleTowards([3, 0])).toBe(180)
})

test('the Cartesian equation of a polar one', () => {
  const steps = focalConicSteps(parsePolarConic('12/(3 - 2 sen t)') as FocalConic)
  expect(steps.at(-1)!.latex).toBe('9x^2 + 5y^2 - 48y - 144 = 0')
})

/**
 * Takes degrees. The generatrix length 3/cos α places the rims at the heights 3 and −3 for any α.
 */
const cut = (alpha: number, beta: number, c: number) =>
  coneSection(alpha * DEG_TO_RAD, beta * DEG_TO_RAD, c, 3 / Math.cos(alpha * DEG_TO_RAD))

// With α = 30° the generatrices rise at 60°, so β below, at or above 60 decides the type. At β =
// 55 and c = 2 the ellipse runs past the upper rim: it keeps its name, but its drawn curve is
// open.
test.each([
  [0, 1, 'Circunferencia', 1],
  [40, -1, 'Elipse', 1],
  [55, 2, 'Elipse', 1],
  [60, 1, 'Parábola', 1],
  [80, 1, 'Hipérbola', 2],
  [60, 0, 'Recta doble', 2],
  [80, 0, 'Par de rectas que se cortan', 2],
])('β = %d, c = %d: a %s on cone and plane, closed or up to the rims', (beta, c, type, count) => {
  const section = cut(30, beta, c)
  expect([section.type, section.curves.length]).toEqual([type, count])
  for (const curve of section.curves) {
    for (const [x, y, z] of curve) {
      // On the cone the radius is |z|·tan 30°, whose square is z²/3.
      expect(x * x + y * y).toBeCloseTo((z * z) / 3, 9)
      expect(z).toBeCloseTo(c + x * Math.tan(beta * DEG_TO_RAD), 9)
    }
    const [first, last] = [curve[0]!, curve.at(-1)!]
    // In these rows a β above 40 gives curves that are cut off, so both ends must lie on a rim;
    // the others have to close on themselves.
    if (beta > 40) expect([first[2], last[2]].map(Math.abs)).toEqual([expect.closeTo(3), expect.closeTo(3)])
    else expect(first).toEqual(last.map((value) => expect.closeTo(value, 6)))
  }
})

test.each([10, 30, 75])('each preset gives what it names for α = %d', (alpha) => {
  for (const [label, plane] of CONE_PRESETS) {
    const { beta, c } = plane(alpha)
    const { type, curves } = cut(alpha, beta, c)
    // The section types are longer than the labels of the presets: «Dos rectas» has to match «Par
    // de rectas que se cortan».
    expect(type).toContain(label.replace('Dos', 'Par de'))
    if (label === 'Hipérbola') expect(curves).toHaveLength(2)
  }
})

// Each jump within the 1.1 laps starts a new stroke. The hyperbola jumps at 0.5 and at the end of
// the lap, hence 3; the parabola only at the end of the lap, hence 2. With e = 3 the jumps come at
// about 0.196 and 0.804.
test.each([
  ['garden', 1],
  ['hyper', 3],
  ['parab', 2],
  ['ecc', 3],
])('in a lap and a bit, the trail of %s has %d strokes', (mode, count) => {
  const locus = createLocus(conicsSchema.restore({ locus: { mode, e: 3 } }).locus)
  const trail = createTrail()
  // The start is wrapped into one lap but the end is not, so a step across the end of the lap goes
  // from just under 1 to just over 1 and the trail can detect it.
  for (let t = 0; t < 1.1; t += 0.013) trail.extend(locus, t % 1, (t % 1) + 0.013)
  expect(trail.strokes()).toHaveLength(count)
})

test.each([
  [[2, 0], [-2, 0], 1],
  [[1, 3], [5, -1], 0.2],
])('the parabola with focus %j over %j keeps its distances', (F, D, t) => {
  // In the first row t = 1 gives s = 3 and P = (18, −12), which is 20 away from the focus (2, 0)
  // and 20 from the line x = −2.
  const { directrix, shape, pointAt } = createLocus(
    conicsSchema.restore({ locus: { mode: 'parab', F, D } }).locus,
  )
  const toLine = ([x, y]: readonly number[]) =>
    Math.abs(directrix!.A * x! + directrix!.B * y! + directrix!.C) / Math.hypot(directrix!.A, directrix!.B)
  const [x, y] = pointAt(t)!
  expect(toLine([x, y])).toBeCloseTo(Math.hypot(x - F[0]!, y - F[1]!), 12)
  // D has to be the foot of the perpendicular from F: it lies on the directrix, and the distance
  // from F to the line equals the distance from F to D.
  expect([toLine(D), toLine(F)]).toEqual([0, expect.closeTo(Math.hypot(F[0]! - D[0]!, F[1]! - D[1]!), 12)])
  expect(shape?.kind).toBe('parabola')
})

test.each([0.97, 1, 5])('P keeps the eccentricity %d wherever it is, on either branch', (e) => {
  const { pointAt } = createLocus(conicsSchema.restore({ locus: { mode: 'ecc', e, p: 30 } }).locus)
  for (const t of [0.1, 0.3, 0.5]) {
    const [x, y] = pointAt(t)!
    // The focus is the origin and the directrix x = −30. For e = 5 and t = 0.1, r is negative and
    // P lies beyond the directrix, on the other branch, where the ratio must still hold.
    expect(Math.hypot(x, y) / Math.abs(x + 30)).toBeCloseTo(e, 9)
  }
})

test('the sectors of a comet have equal areas', () => {
  for (const sector of sweptSectors({ a: 1, e: 0.9 }, 6)) {
    // Twice the area by the shoelace formula. Because of the slice, sector[i] is the vertex before
    // [x, y].
    const twice = sector.slice(1).reduce((sum, [x, y], i) => sum + sector[i]![0] * y - sector[i]![1] * x, 0)
    // With a = 1, b = √(1 − 0.81) = √0.19, so each sixth of the ellipse has an area of about
    // 0.228. Two decimals leave room for the difference between the arc and its polygon.
    expect(twice / 2).toBeCloseTo((Math.PI * Math.sqrt(0.19)) / 6, 2)
  }
})

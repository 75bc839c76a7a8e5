/*
 * Reads conics and lines from equation text and checks each tool of the folder on them: expanded
 * writing, refusals, classification, the conic through five points, crossings, tangents and
 * reflection. Most cases are tables in which the expected result is text, so a failing row shows
 * the two strings side by side. Reading and classifying go through two helpers that throw on
 * failure, so a badly written case stops with the reader's own message.
 */
import { expect, test } from 'vitest'
import { coefficientsOf } from '../../../domain/geometry/conic-coefficients.ts'
import { parseConicEquation } from '../../../domain/geometry/conic-equation.ts'
import { classifyConic, type GeneralConic } from '../../../domain/geometry/conics.ts'
import type { Point } from '../../../domain/geometry/points.ts'
import { GENERAL_EXAMPLES } from '../examples.ts'
import { conicThrough5Points } from './constructors.ts'
import { type Crossings, intersectConics, intersectLineConic } from './intersections.ts'
import { reflectedRay, tangentsFromPoint, tangentsWithSlope } from './tangents.ts'
import { conicGraphText, formatConicEquation, formatLineSlopeForm } from './writing.ts'

/**
 * With allowLinear a line such as y = x + 1 also comes back, its terms in D, E and F, which the
 * line crossings below rely on. The refusals call the parser without it, and there x = 2 is an
 * error.
 */
function conic(text: string): GeneralConic {
  const read = parseConicEquation(text, { allowLinear: true })
  if (!read.ok) throw new Error(read.error)
  return read.q
}
function analyse(q: GeneralConic) {
  const analysis = classifyConic(q)
  if (!analysis.ok) throw new Error(analysis.error)
  return analysis
}

// Each equation is scaled to whole coefficients where it can be: x²/169 + y²/144 = 1 times 24336
// gives 144x² + 169y². Text without an equals sign counts as equal to zero, and a cubic passes if
// its third powers cancel. With sqrt(2) no such scaling exists, so eight digits are written.
test.each([
  ['x^2/169 + y^2/144 = 1', '144x² + 169y² − 24336 = 0'],
  ['8x = y²', 'y² − 8x = 0'],
  ['y = 4/x', 'xy − 4 = 0'],
  ['0,5x(x+1) - xy', 'x² − 2xy + x = 0'],
  ['(x+1)^3 - x^3 = y', '3x² + 3x − y + 1 = 0'],
  ['(sqrt(2)x)^2 + cos(pi/2)xy = 2^-1 y', '4x² − y = 0'],
  ['sqrt(2)x^2 + y^2 = 1', '1.4142136x² + y² − 1 = 0'],
])('%s is expanded to %s', (text, general) => {
  expect(formatConicEquation(conic(text))).toBe(general)
})

// Only a fragment of each message is compared. In the last row the constant would be 1e18 − 1,
// which a double cannot tell from 1e18, so the radius would be lost.
test.each([
  ['x = 2', 'es una recta'],
  ['abs(x^2-25)+y=3', 'No es una ecuación de segundo grado'],
  ['x^3 + y = 0', 'No es una ecuación de segundo grado'],
  ['y = x^2/x', 'No es una ecuación de segundo grado'], // no axis belongs to it
  ['(x+y+1)^100', 'No es una ecuación de segundo grado'],
  ['x^2 + z = 1', '«z»'],
  ['x = y = 1', 'un solo signo'],
  ['x^2/0 = y', 'No entiendo'],
  ['x^2 = ((9^99)^99)^99', 'demasiado grande'],
  ['(x - 1e9)^2 + y^2 = 1', 'con precisión'],
])('%s is refused', (text, message) => {
  expect(parseConicEquation(text)).toMatchObject({ ok: false, error: expect.stringContaining(message) })
})

test.each([
  ...GENERAL_EXAMPLES.map(([label, text]) => [text, label.replace(/ (girada|equilátera)/, '')]),
  ['x^2/384400^2 + y^2/383800^2 = 1', 'Elipse'],
  ['x^2 + y^2 = 1e-8', 'Circunferencia'],
  ['(8x - 9y + 23)^2 = 0', 'Recta doble'],
  ['(sqrt(2)x - pi y)^2 = x', 'Parábola'],
])('%s is a %s, also as it is sent to the graphs', (text, type) => {
  expect(analyse(conic(text)).type).toContain(type)
  // The written text is read again, so a type that depends on an exact relation, such as B² = 4AC
  // for a parabola, has to survive the round trip.
  expect(analyse(conic(conicGraphText(conic(text)))).type).toContain(type)
})

// Expanded, the constant is 5000975.05, while the squares of the centre add up to 5001000.05: the
// radius hangs on the small difference, 25.
test('a far circle keeps its radius', () => {
  expect(analyse(conic('(x-1000.1)^2 + (y-2000.2)^2 = 25')).elements).toEqual([
    ['Centro', '(1000.1,\\ 2000.2)'],
    ['Radio', '5'],
  ])
})

test('five points', () => {
  const through = (text: string) =>
    conicThrough5Points(text.split(' ').map((pair) => JSON.parse(`[${pair}]`)))
  expect(coefficientsOf(through('1,0 -1,0 0,2 0,-2 0.6,1.6'))).toEqual([4, 0, 1, 0, 0, -4])
  // The first three points lie on y = 1.5x + 0.2, so the conic is that line and the one through
  // the other two. Most of these decimals are inexact in binary, so the alignment holds only up to
  // rounding.
  expect(analyse(through('0.1,0.35 0.2,0.5 0.7,1.25 -3.15,2.05 4.45,-1.95')).type).toBe(
    'Par de rectas que se cortan',
  )
  // Four points on y = 3x leave the second line free to turn about the fifth, so no single conic
  // is determined.
  expect(() => through('0,0 0.1,0.3 0.2,0.6 0.7,2.1 5,1')).toThrow('4 alineados')
})

/**
 * Points are cut to seven significant digits and sorted as text, so the order in which they are
 * found does not matter, but expected lists must be in text order. No crossings give an empty
 * string.
 */
const written = (points: Crossings) =>
  points === 'infinite'
    ? points
    : points
        .map((point) => point.map((value) => Number(value.toPrecision(7))).join())
        .sort()
        .join(' ')

// Near misses stand beside touches: radii 2 and 3 with centres 5 apart touch at (1.2, 1.6), and a
// slightly smaller circle meets nothing. A multiple crossing is listed once, a shared line gives
// 'infinite', and the last two rows repeat one figure at tiny and huge scale, so tolerances must
// be relative.
test.each([
  ['y = x^2', 'y = 72 - x^2', '-6,36 6,36'],
  [
    'xy = 1',
    'x^2 + y^2 = 900',
    '-0.03333335,-29.99998 -29.99998,-0.03333335 0.03333335,29.99998 29.99998,0.03333335',
  ],
  ['x^2 + y^2 = 4', '(x-3)^2 + (y-4)^2 = 9', '1.2,1.6'],
  ['x^2 + y^2 = 4', '(x-3)^2 + (y-4)^2 = 8.99999', ''],
  ['x^2 + y^2 = 9', 'x^2/9 + y^2/4 = 1', '-3,0 3,0'],
  ['y = x^2', 'x^2 + (y - 1/2)^2 = 1/4', '0,0'],
  ['x^2 - y^2 = 0', 'x^2 + y^2 = 8', '-2,-2 -2,2 2,-2 2,2'],
  ['x^2 - y^2 = 0', 'xy = 0', '0,0'],
  ['x^2 + y^2 = 0', 'y = x^2', '0,0'],
  ['xy = 1', 'xy = 2', ''],
  ['x^2 + y^2 = 25', '2x^2 + 2y^2 = 50', 'infinite'],
  ['xy = 0', 'x(x - y - 1) = 0', 'infinite'],
  ['x^2 + y^2 = 25e-18', 'x^2 + (y - 8e-9)^2 = 25e-18', '-3e-9,4e-9 3e-9,4e-9'],
  ['x^2 + y^2 = 25e18', 'x^2 + (y - 8e9)^2 = 25e18', '-3000000000,4000000000 3000000000,4000000000'],
])('%s meets %s in [%s], in either order', (one, two, points) => {
  expect(written(intersectConics(conic(one), conic(two)))).toBe(points)
  expect(written(intersectConics(conic(two), conic(one)))).toBe(points)
})

// The hyperbola is (4x − 3y)(4x + 3y) = 144. On 4x − 3y = −143 the other factor is fixed and one
// point results; on the asymptote 4x = 3y the product is 0 and there is none.
test.each([
  ['x^2 + y^2 = 25', 'y = x + 1', '-4,-3 3,4'],
  ['x^2 + y^2 = 25', '3x + 4y = 25', '3,4'],
  ['x^2/9 - y^2/16 = 1', '4x - 3y + 143 = 0', '-18.00087,23.6655'],
  ['x^2/9 - y^2/16 = 1', '4x = 3y', ''],
  ['x^2 = y^2', 'y = x', 'infinite'],
])('%s meets the line %s in [%s]', (curve, line, points) => {
  const { D, E, F } = conic(line)
  expect(written(intersectLineConic(conic(curve), { A: D, B: E, C: F }))).toBe(points)
})

// A point asks for the tangents through it, a number for those of that slope. At (3, 4), on the
// circle, the normal follows its tangent; (2, 2) lies on an asymptote and has one tangent.
test.each<[string, Point | number, string]>([
  ['x^2 + y^2 = 25', [5, 5], 'x = 5; y = 5'],
  ['x^2 + y^2 = 25', [3, 4], 'y = −0.75x + 6.25; y = 1.33333x'],
  ['x^2 + y^2 = 25', [0, 0], ''],
  ['x^2 - y^2 = 1', [2, 2], 'y = 1.66667x − 1.33333'],
  ['x^2 - y^2 = 1', 1, ''],
  ['x^2/9 + y^2/4 = 1', 0, 'y = 2; y = −2'],
  ['y^2 = 8x', 2, 'y = 2x + 1'],
  ['y^2 = 8x', 0, ''],
])('tangents, and the normal, of %s for %j', (text, given, lines) => {
  const q = conic(text)
  const found = typeof given === 'number' ? tangentsWithSlope(q, given) : tangentsFromPoint(q, given)
  const all = found.flatMap(({ line, normal }) => (normal ? [line, normal] : [line]))
  expect(all.map((line) => formatLineSlopeForm(line)).join('; ')).toBe(lines)
})

test('a parabola reflects the rays of its focus along its axis', () => {
  // The ray (2.5, 6) has length 6.5 and is mirrored to (6.5, 0), hence the unit vector (1, 0).
  expect(reflectedRay(conic('y^2 = 8x'), [2, 0], [4.5, 6])).toEqual([expect.closeTo(1), expect.closeTo(0)])
})

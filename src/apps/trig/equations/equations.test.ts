/*
 * Checks the equation solvers from typed text to solution set, and whole form states from restore
 * to plot and answer. Free relations pass through readRelation and solveRelation, while numeric
 * coefficients go to solveBasicTrigEquation, whose families solutionsBetween turns into places.
 * Most results are compared as short texts in multiples of π, searched over one turn with both
 * ends included unless a test passes its own interval. Where rounding or the amount of work can
 * defeat the search, a test accepts an unfinished result but not a false claim of completeness.
 */
import { expect, test } from 'vitest'
import { piMultipleText } from '../../../engines/numeric/format.ts'
import { trigSchema } from '../state.ts'
import { type BasicEquation, solutionsBetween, solveBasicTrigEquation } from './basic.ts'
import { readRelation, solveRelation } from './free.ts'
import { solveForm } from './solution.ts'

const TURN = 2 * Math.PI
/**
 * Without a multiple of π, six significant digits are kept and Number drops trailing zeros: √10
 * gives 3.16228 and 2 stays 2.
 */
const written = (x: number) => piMultipleText(x) ?? String(Number(x.toPrecision(6)))

/**
 * Throws when the text is refused, so the test fails with the reader's own message.
 */
function solve(text: string, lo = 0, hi = TURN) {
  const relation = readRelation(text)
  if (!relation.ok) throw new Error(relation.error)
  return solveRelation(relation, lo, hi)
}

// An empty text means no solution. Ends count: sin(x) >= 0 gives [0,π] and also the lone point 2π,
// since the interval includes it. Some rows tempt the search with places where a side has only a
// limit: sin(2x)/sin(x) tends to 2 at 0 but is undefined there, so that row stays empty.
test.each([
  ['sin(x) = cos(x)', 'π/4 5π/4'],
  ['2sen(θ)^2 - sen(θ) - 1 = 0', 'π/2 7π/6 11π/6'],
  ['cosα (1 - senα) = 0', 'π/2 3π/2'],
  ['cos φ/(1 - sen φ) + cosφ/(1 + senφ) = 4', 'π/3 5π/3'],
  ['sen(x + 30°) + cos(0,2(x - 30)) = 2', ''],
  ['sin(x)^2 = 0', '0 π 2π'],
  ['sin(x)+cos(x) = sqrt(2)', 'π/4'],
  ['cos(x - pi/7) = 1', 'π/7'],
  ['tan(x)+cot(x) = 1', ''],
  ['sec(x) = 1/2', ''],
  ['sec(x) = tan(x)', ''],
  ['tan(x)cos(x) = 1', ''],
  ['sin(2x)/sin(x) = 2', ''],
  ['(1-cos(x))/sin(x) = 0', ''],
  ['cos(x)/(1-sin(x)) + cos(x)/(1+sin(x)) = 4', 'π/3 5π/3'],
  ['sin(x)/(1-cos(x)) > 0', '(0,π)'],
  ['sin(x)ln(sin(x)) = 0', 'π/2'],
  ['cos(x)(1-sin(x)) = 0', 'π/2 3π/2'],
  ['0 < cos(x)(1-sin(x))', '[0,π/2) (3π/2,2π]'],
  ['sqrt(x-2)(cos(x)+1)^2 = 0', '2 π'],
  ['cot(x) = 0', 'π/2 3π/2'],
  ['sqrt(cos(x)) = 0', 'π/2 3π/2'],
  ['1e-9 sin(x) = 5e-10', 'π/6 5π/6'],
  ['1e9 tan(x) = 1e9', 'π/4 5π/4'],
  ['log(x) = 1/2', '3.16228'],
  ['abs(sin(x)) = sin(x)', '[0,π] 2π'],
  ['tan(x) > 1', '(π/4,π/2) (5π/4,3π/2)'],
  ['tan(x) ≥ 1', '[π/4,π/2) [5π/4,3π/2)'],
  ['sin(x) > 0', '(0,π)'],
  ['sin(x) >= 0', '[0,π] 2π'],
  ['sin(x) >= 1', 'π/2'],
  ['sin(x) < 1', '[0,π/2) (π/2,2π]'],
  ['sin(x) <= 1', '[0,2π]'],
  ['2cos(x) > 1', '[0,π/3) (5π/3,2π]'],
  ['csc(x) > 0', '(0,π)'],
  ['tan(x)cos(x) > 0', '(0,π/2) (π/2,π)'],
  ['sqrt(cos(x)) > -1', '[0,π/2] [3π/2,2π]'],
  ['ln(sin(x)) < 0', '(0,π/2) (π/2,π)'],
  ['floor(x) >= 2', '[2,2π]'],
  ['floor(x) = 2', '[2,3)'],
  ['sin(x)^2 + cos(x)^2 > 1', ''],
  ['1 + tan(x)^2 >= sec(x)^2', '[0,π/2) (π/2,3π/2) (3π/2,2π]'],
])('on one turn, %s holds at %s', (text, expected) => {
  const { pieces, complete } = solve(text)
  const set = pieces.map(({ from, to, hasFrom, hasTo }) =>
    from === to ? written(from) : `${hasFrom ? '[' : '('}${written(from)},${written(to)}${hasTo ? ']' : ')'}`,
  )
  // Compared as a pair, so a right set from an unfinished search fails too.
  expect([set.join(' '), complete]).toEqual([expected, true])
})

// The decimal mark of one number decides how 1.250 is read. Beside 2,5 its dot groups thousands,
// so sin x = 2.5/1250 = 0.002 and the places are 0.002 and π − 0.002. Beside 0.5 it is 1.25, so
// sin x = 0.4 and x ≈ 0.411517.
test.each([
  [{ mode: 'free', eq: '1.250 sen x = 2,5' }, [0.002, 3.13959]],
  [{ mode: 'basic', a: '1.250', k: '2,5' }, [0.002, 3.13959]],
  [{ mode: 'basic', a: '1.250', k: '0.5' }, [0.411517, 2.73008]],
])('the numbers of %o are read by one another', (eq, places) => {
  const { plot } = solveForm(trigSchema.restore({ eq }).eq)
  expect(plot.dots.map(([x]) => Number(x.toPrecision(6)))).toEqual(places)
})

// A square has no change of sign at its roots, so no two samples bracket them. Starting at −5
// shifts the samples against the roots.
test('a touching root is found wherever the samples beside it happen to lie', () => {
  const { pieces } = solve('cos(x)^2 = 0', -5)
  expect(pieces.map(({ from }) => written(from))).toEqual(['−3π/2', '−π/2', 'π/2', '3π/2'])
})

// The array must have exactly two pieces, but brackets and the last end are not compared.
test('a pole at 0 leaves nothing undecided', () => {
  expect(solve('1/x < 1', -5)).toMatchObject({ pieces: [{ from: -5, to: 0 }, { from: 1 }], complete: true })
})

// The left side equals 1/(1 + cos x) where it is defined, and that is 1/2 only where cos x = 1,
// just where sin x vanishes. Claiming both a finished search and a solution would therefore be
// false.
test('sides that only tend to one value are no certain solution', () => {
  const { pieces, complete } = solve('(1-cos(x))/sin(x)^2 = 1/2')
  expect(complete && pieces.length > 0).toBe(false)
})

// The sides may be undefined at some places, as the last one is at π/2, and still count as
// identical.
test.each(['sin(x)^2 + cos(x)^2 = 1', 'tan(x) + cot(x) = sec(x) csc(x)', 'cos(x)^2/(1-sin(x)) = 1 + sin(x)'])(
  '%s is an identity',
  (text) => {
    expect(solve(text).isIdentity).toBe(true)
  },
)

// The roots are nπ/50, and 1000·50/π ≈ 15915.5, so n runs from 0 to 15915: 15916 roots. Even a
// search that stops early must have the first 200 right.
test('too many roots are all found, or said to be more', () => {
  const { pieces, complete } = solve('sin(50x) = 0', 0, 1000)
  expect(!complete || pieces.length === 15916).toBe(true)
  expect(pieces[199]!.from).toBeCloseTo((199 * Math.PI) / 50, 9)
})

// The roots lie about 1/value to the left of π/2 and 3π/2, so for 1e11 only some 1e-11 separates
// each from its pole.
test.each([1e4, 1e7, 1e8, 1e9, 1e11])('tan x = %d is never said to have no solution', (value) => {
  const { pieces, complete } = solve(`tan(x) = ${value}`)
  expect(!complete || pieces.length === 2).toBe(true)
})

test.each([
  ['sin(x)', 'Falta'],
  ['0 < sin(x) < 1', 'un solo signo'],
  ['x + y = 1', 'Usa una sola letra'],
  ['sen e = 1/2', 'Escribe la incógnita como x.'],
  ['sen(x + 30) = 1/2', '¿30° o 30 radianes?'],
  ['x sen 45 = 1', '¿45° o 45 radianes?'],
])('%s is refused', (text, error) => {
  expect(readRelation(text)).toMatchObject({ ok: false, error: expect.stringContaining(error) })
})

// An error can still have curves: k = 2 draws both sides without dots, while an unusable interval
// or number draws nothing. For 2cos(x) > 1 the dots are π/3 and 5π/3, with a stretch on the outer
// side of each.
test.each([
  [{}, [2, 2, 0], { count: 2 }],
  [{ lo: '2pi', hi: '0' }, [0, 0, 0], { error: 'El intervalo no es válido.' }],
  [{ hi: '1e10' }, [0, 0, 0], { error: 'El intervalo debe quedar entre −10⁹ y 10⁹.' }],
  [{ k: 'x' }, [0, 0, 0], { error: 'Completa a, B, C, D y k con números.' }],
  [{ k: '2' }, [2, 0, 0], { error: 'No hay solución: |2| > 1.' }],
  [{ mode: 'free' }, [2, 2, 0], { isEquation: true }],
  [{ mode: 'free', eq: '2cos(x) > 1' }, [2, 2, 2], { isEquation: false }],
  [{ mode: 'free', eq: 'sin(x)' }, [0, 0, 0], { error: 'Falta «=», «<» o «>».' }],
])('the form %o has a picture with %o curves, dots and stretches', (eq, drawn, expected) => {
  const { plot, answer, general } = solveForm(trigSchema.restore({ eq }).eq)
  expect([plot.sides.length, plot.dots.length, plot.shaded.length]).toEqual(drawn)
  expect(answer).toMatchObject(expected)
  // A general solution is offered for a free equation alone, neither for an inequation nor for the
  // basic form.
  const isEquation = 'isEquation' in expected && expected.isEquation
  expect(general).toEqual(isEquation ? { expr: 'sin(x) = cos(x)', var: 'x' } : undefined)
})

test('an equation that was written whole into a field of the basic form is solved', () => {
  const { plot, answer } = solveForm(trigSchema.restore({ eq: { mode: 'basic', a: '2 sen x = 1' } }).eq)
  expect(answer).toMatchObject({ isEquation: true })
  expect(plot.dots.map(([x]) => x)).toEqual([expect.closeTo(Math.PI / 6), expect.closeTo((5 * Math.PI) / 6)])
})

const basic = (changes: Partial<BasicEquation>) =>
  solveBasicTrigEquation({ f: 'sin', a: 1, B: 1, C: 0, D: 0, k: 0.5, ...changes })

function between(changes: Partial<BasicEquation>, hi = TURN) {
  const result = basic(changes)
  return solutionsBetween(result.ok ? result.families : [], 0, hi)
}

// In doubles 0.3 − 0.1 falls just short of 0.2, yet both families must give the single place π/2.
// In the long row, cos(3x − π/4) = −1/2 gives 3x = 2π/3 + π/4, so x = 11π/36 comes first.
test.each<[Partial<BasicEquation>, string]>([
  [{}, 'π/6 5π/6'],
  [{ k: 0 }, '0 π 2π'],
  [{ a: 0.2, D: 0.1, k: 0.3 }, 'π/2'],
  [{ f: 'cos', k: -1 }, 'π'],
  [{ B: -1 }, '7π/6 11π/6'],
  [
    { f: 'cos', a: 2, B: 3, C: -Math.PI / 4, D: 1, k: 0 },
    [11, 19, 35, 43, 59, 67].map((n) => written((n * Math.PI) / 36)).join(' '),
  ],
  [{ f: 'tan', B: 2, k: Math.sqrt(3) }, 'π/6 2π/3 7π/6 5π/3'],
])('the basic equation %o has the solutions %s', (changes, expected) => {
  expect(between(changes).smallest.map(written).join(' ')).toBe(expected)
})

// 150 turns with two solutions each make 300. Index 199 is the second solution of turn 99, at (5/6
// + 2·99)π/150. The last call has far too many solutions to go through one by one.
test('of many solutions the smallest are listed, from both families', () => {
  const { smallest, count } = between({ B: 150 })
  expect([smallest.length, count]).toEqual([200, 300])
  expect(smallest[199]).toBeCloseTo((5 / 6 + 198) * (Math.PI / 150), 12)
  expect(between({ B: 1e12 }, 1e12).smallest).toHaveLength(200)
})

// (k − D)/a is −0.99999 + 2 = 1.00001, which fewer digits would show as |1| > 1. The steps must be
// there even though the equation is refused.
test('a value just beyond 1 is not written as 1, and a negative D stands in brackets', () => {
  const result = basic({ k: -0.99999, D: -2 })
  expect(result).toMatchObject({ error: 'No hay solución: |1.00001| > 1.' })
  expect(result.steps[0]!.latex).toContain('- \\left(-2\\right)')
})

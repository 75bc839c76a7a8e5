/*
 * Runs the set calculator from typed text to answer, and compares what comes out with worked
 * results: printed sets and intervals, counts of pairs, steps of a calculation, or a part of a
 * Spanish error message. Fixed tables cover the notations that are accepted and refused. Beside
 * them, regions, intervals and closures are checked against an independent reckoning, by
 * enumeration or with random cases. Those random cases come from one generator at module level
 * whose state passes from test to test, so a run of the whole file repeats exactly, while a test
 * run alone may see other cases.
 */
import { expect, test } from 'vitest'
import { formatSetValue } from '../../../domain/sets/finite-set.ts'
import { LAWS } from '../examples.ts'
import { readElementSet } from './elements.ts'
import { evalSetExpr, parseSetDefinitions } from './evaluate.ts'
import { parseSetExpr, printSetExpr } from './expression.ts'
import { classifyFunction, composeFunctions, distinct, functionFromRule, judgeFunction } from './functions.ts'
import { inclusionExclusion, parseCardinalList } from './inclusion-exclusion.ts'
import { parseIntervalDefinitions, parseIntervalExpr } from './interval-expression.ts'
import { formatRealSet, formatRealSetAsInequalities } from './real-sets.ts'
import { allRegions, checkSetLaw, expressionOfRegions, isInside, vennRegions } from './regions.ts'
import {
  equivalenceClasses,
  pairsOf,
  partialOrderInfo,
  relationClosures,
  relationFromRule,
  relationProperties,
  relationWhere,
} from './relations.ts'

/**
 * A multiplicative generator with the prime modulus 2³¹ − 1. The seed must not be 0, which would
 * stay 0 for good. The largest product, about 2³¹ · 48271 ≈ 1.04 · 10¹⁴, is below 2⁵³, so the
 * remainder is exact.
 */
let seed = 5
function random(below: number) {
  seed = (seed * 48271) % 2147483647
  return seed % below
}

/**
 * The default definitions put B first although it needs the universe: they work because a U that
 * is made of no other set is evaluated before the rest, which gives B = {2, 4, 6, 8, 10}. V lies
 * outside U on purpose of the case Vᶜ below. A failed definition throws here, so it can't pass for
 * a wrong answer.
 */
const value = (text: string, definitions = 'B = {x | x es par}; A = {1..4}; V = {a, u}; U = {1..10}') => {
  const { sets, errors } = parseSetDefinitions(definitions)
  if (errors.length) throw new Error(errors.join())
  return String(evalSetExpr(parseSetExpr(text, sets), sets))
}

// The first row fixes precedence: ∩ binds tighter than ∪, so it is {1..4} ∪ (B ∩ A') = {1..4} ∪
// {6, 8, 10}. Rows with commas and points fix how numbers are told from separators: 1.234 beside
// 2,5 is 1234, but beside (1,250) it stays 1.234.
test.each([
  ["A u B n A'", '{1, 2, 3, 4, 6, 8, 10}'],
  ['U − A − B', '{5, 7, 9}'],
  ['AUB', '{1, 2, 3, 4, 6, 8, 10}'],
  ["An(BU{1})nA'", '∅'],
  ["(AUB)'n{5, 6} U {9}", '{5, 9}'],
  ['|AxBxA|', '80'],
  ['AcnB ∪ (AUB)c', '{5, 6, 7, 8, 9, 10}'],
  ['1,5 ∈ {3/2}', 'true'],
  ['1/2 ∈ {0,5; 3}', 'true'],
  ['{1.234; 2,5} ∪ {1.005, 3}', '{2.5, 3, 1005, 1234}'],
  ['{1,2} ∪ {(1,250), 1.234}', '{1, 1.234, 2, (1, 250)}'],
  ['(1, 2) ∈ AxB', 'true'],
  ['A n(B delta U)', '{1, 3}'],
  ['n(A ∪ B)', '7'],
  ['{1..3, {4}}', '{1, 2, 3, {4}}'],
  ['{1, 3, …, 7, 20}', '{1, 3, 5, 7, 20}'],
  ['{1,5; −2,5; 3}', '{-2.5, 1.5, 3}'],
  ['{2, 4, 6, ..., 10}', '{2, 4, 6, 8, 10}'],
  ['(1, 2, 3) ∈ A × B × A', 'true'],
  ['{(1, 2, 3), (1, 3, 3)} ∩ A × B × A', '{(1, 2, 3)}'],
  ['(0,5; 1) ∈ {0,5; 2} × {1}', 'true'],
  ['{(-0,5, 1), (1;2), ((1; 2,5), 3)}', '{(-0.5, 1), (1, 2), ((1, 2.5), 3)}'],
  ['{x | x < 3,5 ∧ x ∈ {1,3}}', '{1, 3}'],
  ['{(1,2), {3}}', '{(1, 2), {3}}'],
  ['P(𝒫(∅)) = {∅, {∅}}', 'true'],
  ['x ∉ A', 'true'],
  ['u ∈ V', 'true'],
  ['n ∈ A', 'false'],
  ['−3 ∈ {-3}', 'true'],
  ['(1, 2) ∈ A × B', 'true'],
  ['(A ∩ B) ∈ 𝒫(A)', 'true'],
  ['A ⊂ A', 'false'],
  ['{x | x > 3 and par(x)}', '{4, 6, 8, 10}'],
  ['{x ∈ B : 3 | x ∨ |x − 2| < 1}', '{2, 6}'],
  ['{x ∈ A | x ∉ B}', '{1, 3}'],
  ['{x ∈ {0,5; 3; 5} | x ∈ {0,5, 3}}', '{0.5, 3}'],
  ['{x | x(x+1) > 20 y x < 7}', '{5, 6}'],
  ['{x | x es primo y x > 3}', '{5, 7}'],
  ['A U {7}', '{1, 2, 3, 4, 7}'],
  ['{x ∈ ℕ | 1 ≤ x < 6 y x es impar}', '{1, 3, 5}'],
  ['{x ∈ Z | x² < 10}', '{-3, -2, -1, 0, 1, 2, 3}'],
  ['{x ∈ ℤ : |x| ≤ 1 o x = 7}', '{-1, 0, 1, 7}'],
  ['{n ∈ N | n es divisor de 12}', '{1, 2, 3, 4, 6, 12}'],
  ['{0,5, 1,5}', '{0.5, 1.5}'],
  ['{-0,5,2} ∪ {-0,5; 1,5}', '{-0.5, 1.5, 2}'],
  ['{1/2, 3/4, 0,5, -1/4}', '{-0.25, 0.5, 0.75}'],
  ['{x | x es múltiplo de 3, x < 8,5}', '{3, 6}'],
  ['{x ∈ U | ∃y ∈ A, x = 2y, y > 1}', '{4, 6, 8}'],
  ['{x en U tal que x > 8}', '{9, 10}'],
])('%s is %s', (text, expected) => {
  expect(value(text)).toBe(expected)
  // The tree is printed and read again, so brackets that the printer leaves out wrongly would
  // change the value. The inner parse is given no defined names and has to split a word like AUB
  // by its capitals alone.
  expect(value(printSetExpr(parseSetExpr(text)))).toBe(expected)
})

test('a set that is defined wins over the operation that its name could be', () => {
  expect(value('AnB', 'A={1,2}; B={2,3}; AnB={7}')).toBe('{7}')
  // Pares is found as one name because it is defined; the rest splits into single capitals: {4} ∪
  // ({1, 2} ∩ {2, 3}) = {2, 4}.
  expect(value('ParesUAnB', 'A={1,2}; B={2,3}; Pares={4}')).toBe('{2, 4}')
})

test('a small letter alone names the set of its capital, and beside ∈ an element', () => {
  expect(value('a∪B', 'a={1,2}; b={2,u}')).toBe('{1, 2, u}')
  expect(value('u ∈ b', 'a={1,2}; b={2,u}')).toBe('true')
})

// Each message is only a part of the full sentence. The bounds of an "o" are the wider ones of its
// two sides, so x² > 3 o x < 1 stays unbounded. The power set has just 14 elements, a number that
// is let through, and is refused for the written length of its subsets.
test.each([
  ['A B', 'Sobra algo a partir de la posición 3.'],
  ['A # B', '«#» (posición 3)'],
  ['{-0,5,1,5}', '¿1.5, o 1 y 5?'],
  ['{1, 2, 4, ..., 16}', 'la diferencia no es constante'],
  ['Vᶜ', 'no está contenido en el universo'],
  ['{x ∈ ℕ | x < 6 y x ∉ A}', 'x ≥ 0 o x ≥ 1'],
  ['{x ∈ ℤ | x > 3}', 'debe acotar x'],
  ['{x ∈ ℤ | x² > 3 o x < 1}', 'debe acotar x'],
  ['𝒫({{1..5000}, {1..4999}, 1..12})', 'demasiado grande'],
])('%s is refused', (text, message) => {
  expect(() => value(text)).toThrow(message)
})

// This U names A and B, so it must wait for them; taken first, it would fail because A is not
// defined yet.
test('a universe made of other sets stays in its place', () => {
  expect(value('Aᶜ', 'A = {1}\nB = {2}\nU = A ∪ B ∪ {3}')).toBe('{2, 3}')
})

test('laws, and every selection of regions of three sets as an expression', () => {
  for (const [name, left, right] of LAWS)
    expect(checkSetLaw(parseSetExpr(left), parseSetExpr(right)).counter, name).toBeUndefined()
  // The sides differ for an element that is in B and not in A. A counterexample is a bit mask with
  // A as the lowest bit, hence 0b10.
  expect(checkSetLaw(parseSetExpr('A ∪ B'), parseSetExpr('A')).counter).toBe(0b10)
  const names = ['A', 'B', 'C']
  // Three sets have 8 regions, so a selection of regions is itself written as a region of 8 sets,
  // one bit for each. The regions must survive the way into an expression and back through the
  // parser.
  for (const selection of allRegions(8)) {
    const regions = allRegions(3).filter((region) => isInside(selection, region))
    expect(vennRegions(parseSetExpr(expressionOfRegions(regions, names)), names)).toEqual(regions)
  }
})

test('inclusion and exclusion', () => {
  const count = (text: string) => {
    const { names, card, universe } = parseCardinalList(text)
    return inclusionExclusion(names, card, universe)
  }
  expect(count('A=50, B=33, #C=20, AB=16, n(AC)=10, |C∩B|=6, ABC=3').steps.slice(1)).toEqual([
    '= (50 + 33 + 20) − (16 + 10 + 6) + (3)',
    '= 103 − 32 + 3',
    '= 74',
  ])
  expect(count('|A| = 1.250, |B| = 1 300, AB = 550').total).toBe(2000)
  // A region's cardinal can't be negative: A without B would have 2 − 10 = −8 elements.
  expect(() => count('|A|=2, |B|=3, |A∩B|=10')).toThrow('A ∩ Bᶜ tendría −8')
  expect(() => count('|A|=2, |B|=3, |AUB|=4')).toThrow('«|AUB|=4» es de una unión')
  expect(() => count('|A|=2, |B|=3')).toThrow('Falta el cardinal de |A ∩ B|.')
  // The union has 25 + 20 − 12 = 33 elements, which leaves 7 of 40 outside. With the universe of
  // 30 in the next case the same 33 don't fit.
  expect(count('|U|=40 |A|=25  n(B)=20 y n(A∩B)=12').steps.at(-1)).toBe('|(A ∪ B)ᶜ| = |U| − 33 = 40 − 33 = 7')
  expect(() => count('|U|=30, |A|=25, |B|=20, |A∩B|=12')).toThrow('U solo tiene 30')
})

// Ends are compared by value and not by spelling: 1/√2 and √2/2 are one point, so the two closed
// intervals meet in {1/√2}. An absolute value opens into two sides: |2x + 1| > 3 is x > 1 or x <
// −2.
test.each([
  ['[-2, 3) ∩ (1, ∞) ∪ {−5}', '{−5} ∪ (1, 3)'],
  ["[1,2) u [2,3] - {2, 7}'", '{2}'],
  ['[−∞, 2] ∪ {3, 4}', '(−∞, 2] ∪ {3, 4}'],
  ['[0, 1/√2] ∩ [√2/2, 1]', '{1/√2}'],
  ['(1+√5)/2 < x <= 3 ∩ x != 2', '((1+√5)/2, 2) ∪ (2, 3]'],
  ['(e < x ∨ x ≤ √(1/2))ᶜ', '(√(1/2), e]'],
  ['[1,5; 2,5) ∪ (3,5, log10(1e4)] ∪ x > 7,5', '[1.5, 2.5) ∪ (3.5, log10(1e4)] ∪ (7.5, ∞)'],
  ['(-oo, 2) U x > 3 y x < 4', '(−∞, 2) ∪ (3, 4)'],
  [']1,5[ U ]7; 8,5] ∪ [9, 10[ ∪ (11,12] ∪ [13,14]', '(1, 5) ∪ (7, 8.5] ∪ [9, 10) ∪ (11, 12] ∪ [13, 14]'],
  ['1 < y < 2', '(1, 2)'],
  [']2,5; 1.234[ ∪ [2.000, 3.000)', '(2.5, 1234) ∪ [2000, 3000)'],
  ['|x − 2,5| < 1.234', '(−1231.5, 1236.5)'],
  ['[0,2] ∪ (2.5; 1,250]', '[0, 2] ∪ (2.5, 1250]'],
  ['[1,2] ∪ [2.125, 3]', '[1, 2] ∪ [2.125, 3]'],
  ['{x ∈ R / -2 ≤ x < 5} ∩ {y | y > 0}', '(0, 5)'],
  ['{1,5, 3}', '{1.5, 3}'],
  ['x ≤ ∞', 'ℝ'],
  ['x = ∞', '∅'],
  ['x ≥ ∞', '∅'],
  ['x < −∞', '∅'],
  ['|x-1| < 3', '(−2, 4)'],
  ['|x + 0,5| >= 2 ∩ x < 9', '(−∞, −2.5] ∪ [1.5, 9)'],
  ['2 > |x|', '(−2, 2)'],
  ['|x − 3| = 2', '{1, 5}'],
  ['|x| < -1', '∅'],
  ['|2x + 1| > 3', '(−∞, −2) ∪ (1, ∞)'],
  ['1 >= |2 - 3x|', '[1/3, 1]'],
  ['|x/2 - 1| < √2 ∩ x > 2', '(2, 2+2·√2)'],
  ['|x − 1/3| ≤ 1 ∩ {4/3, 5}', '{4/3}'],
  ['[∞, ∞]', '∅'],
  ['(2, 2)', '∅'],
])('%s is %s', (text, expected) => {
  const set = parseIntervalExpr(text)
  expect(formatRealSet(set)).toBe(expected)
  // The answer written as inequalities must parse back to the same set. The empty set and ℝ are
  // left out of this second check.
  if (set.length && expected !== 'ℝ')
    expect(formatRealSet(parseIntervalExpr(formatRealSetAsInequalities(set)))).toBe(expected)
})

test('intervals that are refused', () => {
  for (const text of [
    '[3, 1]',
    '(∞, −∞)',
    '[1, 2',
    '{∞}',
    '{-0,5,1,5}',
    '[1,5,2]',
    'x^2 < 4',
    '|x^2 - 1| < 4',
    'x < 2 < 3',
  ])
    expect(() => parseIntervalExpr(text), text).toThrow()
  // Definitions report a bad line in `errors`, unlike the parser above, which throws.
  expect(parseIntervalDefinitions('R = [0, 1]').errors[0]).toContain('reservado')
})

test('operations on intervals agree with sample points', () => {
  // Builds a random expression together with a predicate that says directly which x belong to it.
  // The parser sees the text alone, so the two answers are reached separately.
  const draw = (depth: number): [string, (x: number) => boolean] => {
    if (!depth) {
      // The ends are whole numbers, with lo from 0 to 5 and hi at most 8. A width of 0 is allowed,
      // so [2, 2] as a point and (2, 2) as an empty interval both turn up.
      const [lo, width, loC, hiC] = [random(6), random(4), random(2), random(2)]
      const hi = lo + width
      return [
        `${'(['[loC]}${lo}, ${hi}${')]'[hiC]}`,
        (x) => (loC ? x >= lo : x > lo) && (hiC ? x <= hi : x < hi),
      ]
    }
    // Depth 2 combines four intervals. The brackets written round each operation keep the text's
    // grouping equal to the predicate's, whatever the precedence.
    const [[a, inA], [b, inB], op] = [draw(depth - 1), draw(depth - 1), random(4)]
    const holds = (x: number) =>
      [inA(x) || inB(x), inA(x) && inB(x), inA(x) && !inB(x), !(inA(x) || inB(x))][op]!
    // Operation 3 is a union with a complement sign behind its brackets, which is why ∪ stands
    // twice in the string.
    return [`(${a} ${'∪∩−∪'[op]} ${b})${op === 3 ? 'ᶜ' : ''}`, holds]
  }
  for (let round = 0; round < 150; round++) {
    const [text, holds] = draw(2)
    const set = parseIntervalExpr(text)
    // Half steps from −0.5 to 8.5 hit each possible end, the middle of each unit gap and a point
    // beyond either side.
    for (let x = -0.5; x < 9; x += 0.5) {
      const pieces = set.filter(
        ({ lo, hi, loC, hiC }) => (loC ? x >= lo.v : x > lo.v) && (hiC ? x <= hi.v : x < hi.v),
      )
      // Counting the pieces, instead of asking whether one exists, also catches a result whose
      // pieces overlap: a point of the set must lie in exactly one.
      expect(pieces.length, `${x} in ${text}`).toBe(Number(holds(x)))
    }
  }
})

// The bar is "divides" between two variables but "or" between two conditions: x | y has 4 + 2 + 1
// + 1 = 8 pairs, x < y | x = y has 6 + 4 = 10. A pair listed twice counts once.
test.each([
  ['x | y', 8],
  ['x divide a y', 8],
  ['(x < y) ∨ (x = y)', 10],
  ['x < y | x = y', 10],
  ['(x − y) % 3 ≠ 0', 10],
  ['|x - y| = 1', 6],
  ['{(1,2), (2,3), (1,2)}', 2],
  ['1→2, 2->3; 3 → 3', 3],
  ['(1,2)', 1],
  ['R = {(1,2), (2;3)}', 2],
  ['x + y es par', 8],
  ['x < y ∧ (x − y) no es par', 4],
  ['y = 0,5x', 2],
  ['xy = 6', 2],
  ['a R b ⇔ a - b = 1', 3],
])('the relation %s on {1..4} has %d pairs', (text, count) => {
  expect(pairsOf(relationFromRule([1, 2, 3, 4], text))).toHaveLength(count)
})

test('orders and equivalences', () => {
  const order = (A: string) => partialOrderInfo(relationFromRule(readElementSet(A), 'x ∣ y'))
  // Results are indices into the element list, not elements: greatest 5 is the number 12. The 7
  // cover pairs are 1–2, 1–3, 2–4, 2–6, 3–6, 4–12 and 6–12.
  expect(order('A = {1, 2, 3, 4, 6, 12}')).toMatchObject({
    lattice: true,
    least: 0,
    greatest: 5,
    cover: { length: 7 },
  })
  // 2 and 3 both divide 12 and 18, neither of which divides the other, so they have no least upper
  // bound and this is no lattice in spite of its least and greatest elements.
  expect(order('1, 2, 3, 12, 18, 36')).toMatchObject({ lattice: false, least: 0, greatest: 5 })
  expect(order('2, 3, 4')).toMatchObject({ least: undefined, minimal: [0, 1], maximal: [1, 2] })
  expect(equivalenceClasses(relationFromRule([1, 2, 3, 4, 5], '(x - y) mod 3 = 0'))).toEqual([
    [0, 3],
    [1, 4],
    [2],
  ])
})

test('a closure has its property, and no pair to spare', () => {
  for (let round = 0; round < 100; round++) {
    const R = relationWhere([1, 2, 3, 4, 5], () => !random(4))
    const { reflexive, symmetric, transitive } = relationClosures(R)
    for (const [property, added] of [
      ['reflexiva', reflexive],
      ['simétrica', symmetric],
      ['transitiva', transitive],
    ] as const) {
      // The pairs are indices, as in the matrix. The relation is built anew from the original
      // pairs and the given ones.
      const holdsWith = (pairs: typeof added) =>
        relationProperties(
          relationWhere(R.A, (a, b) => R.matrix[a]![b]! || pairs.some(([i, j]) => i === a && j === b)),
        )[property].holds
      // The second entry leaves out one added pair at a time; if the property still held, the
      // closure was larger than needed. With nothing added, `some` gives false, as it should.
      expect([holdsWith(added), added.some((_, at) => holdsWith(added.toSpliced(at, 1)))]).toEqual([
        true,
        false,
      ])
    }
  }
})

test('functions', () => {
  const arrows = (A: string, rule: string) => functionFromRule(readElementSet(A), [], rule)
  const images = (list: ReturnType<typeof arrows>) => distinct(list.map(([, b]) => b))
  expect(judgeFunction([0, 1, 2], [1, 0.5], arrows('0..2', '1/x')).why).toContain('0 no tiene imagen')
  expect(judgeFunction([1], ['a', 'b'], arrows('1', '(1,a), (1,b)')).why).toContain('dos imágenes (a y b)')
  // In floating point 0.1 · 3 is 0.30000000000000004, which still has to be found as 0.3 in the
  // codomain.
  expect(judgeFunction([1, 2, 3], [0.1, 0.2, 0.3], arrows('1..3', 'f(x) = 0.1x')).holds).toBe(true)
  expect(arrows('3', '0,5x + mod(7,4)')).toEqual([[3, 4.5]])
  expect(arrows('1', '(x+1)')).toEqual([[1, 2]])
  expect(arrows('1', 'max(x, 2,5) + (-0,5)')).toEqual([[1, 2]])
  expect(arrows('1, 2', '1→a, 2→b')).toEqual([
    [1, 'a'],
    [2, 'b'],
  ])
  expect(arrows('1', 'f: x → 2x')).toEqual([[1, 2]])
  // The images shrink to 2⁻⁴⁰ ≈ 9.09 · 10⁻¹³. A fixed tolerance for equal numbers would merge the
  // last ones and make the function look not injective.
  const halves = arrows('1..40', '1/2^x')
  expect(classifyFunction(images(halves), halves).injective.holds).toBe(true)
  expect(formatSetValue(halves.at(-1)![1])).toBe('9.09494701773e-13')
  // 3³³ is below 2⁵³ and 3³⁴ above it, where whole numbers are no longer exact and a remainder
  // would be meaningless.
  expect(() => arrows('1..42', '3^x mod 43')).toThrow('2⁵³')
  expect(composeFunctions('3x', arrows('1', 'x/3')).composed).toEqual([[1, 1]])
  expect(() => composeFunctions('1/x', arrows('1, 2', 'x - 1'))).toThrow('0 no tiene imagen')
})

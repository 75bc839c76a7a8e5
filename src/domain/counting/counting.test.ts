/*
 * Checks the counts, the listings, the number helpers and the formula audit against known values.
 * Counts are compared with fixed results, with refusal messages and with a time limit. The
 * listings are then checked against the counts themselves: over a grid of small inputs, a complete
 * listing must have as many different cases as the count says. The last tables evaluate typed
 * formulas, sides of equations and ambiguous denominators.
 */
import { describe, expect, test } from 'vitest'
import { runAtOnce } from '../../engines/slices.ts'
import { auditFormula, auditSides, withWholeDenominators } from './audit.ts'
import { COUNT_TYPES, type CountFields, countByType } from './count-types.ts'
import { listCases } from './listing.ts'
import { bigIntLatex, groupDigits, parseRepetitions, pascalRows } from './numbers.ts'

describe('counts', () => {
  // Covers the edge cases as well as typical ones: empty selections, zero elements, and numbers
  // typed as text with spaces, dots, superscripts or words between them.
  test.each<[string, CountFields, bigint]>([
    ['V', { n: 10, r: 3 }, 720n],
    ['V', { n: 7, r: 0 }, 1n],
    ['VR', { n: '10', r: '4' }, 10000n],
    ['VR', { n: 0, r: 3 }, 0n],
    ['VR', { n: 0, r: 0 }, 1n],
    ['P', { n: 0 }, 1n],
    ['PC', { n: 6 }, 120n],
    ['PR', { reps: '1, 4, 4, 2' }, 34650n],
    ['PCR', { reps: '3 3' }, 4n],
    ['PCR', { reps: [4, 4] }, 10n],
    ['C', { n: 52, r: 5 }, 2598960n],
    ['C', { n: '10 000', r: '1' }, 10000n],
    ['C', { n: '1.071', r: '1' }, 1071n],
    ['CR', { n: 5, r: 3 }, 35n],
    ['SUB', { n: 8 }, 256n],
    ['PROD', { factors: '26^3, 10^3' }, 17576000n],
    ['PROD', { factors: '26², 10 000 y 3x2' }, 40560000n],
    ['PR', { reps: '2, 2 y 1' }, 30n],
    ['binom', { alpha: '-2', k: 3 }, -4n],
    ['multi', { reps: '5;3;2' }, 2520n],
    ['dfact', { n: -1 }, 1n],
    ['dfact', { n: 7 }, 105n],
    ['D', { n: 8 }, 14833n],
    ['S1', { n: 5, k: 2 }, 50n],
    ['S2', { n: 10, k: 3 }, 9330n],
    ['bell', { n: 10 }, 115975n],
    ['cat', { n: 10 }, 16796n],
    ['part', { n: 100 }, 190569292n],
    ['partk', { n: 7, k: 3 }, 4n],
    ['boxes', { n: 5, k: 3, rule: 'atLeastOne' }, 150n],
    ['boxes', { n: 0, k: 0, objects: 'identical' }, 1n],
    ['boxes', { n: 4, k: 3, objects: 'identical', boxes: 'identical', rule: 'atMostOne' }, 0n],
  ])('%s of %o is %d', (id, fields, value) => {
    const count = countByType(id, fields)
    expect(count.value).toBe(value)
    // The closing step must show the same number as `value`, in the grouped form that
    // `bigIntLatex` writes.
    expect(count.steps.at(-1)?.latex).toContain(String(bigIntLatex(value)))
  })

  // A result that is not whole leaves `value` at null: (1/2)(−1/2)(−3/2)/3! = 1/16.
  test('a binomial with a fraction on top stays exact', () => {
    expect(countByType('binom', { alpha: '0.5', k: 3 })).toMatchObject({
      value: null,
      fraction: { num: 1n, den: 16n },
    })
    expect(countByType('binom', { alpha: '1/2', k: 3 }).steps.at(-1)?.latex).toBe(
      '\\binom{\\frac{1}{2}}{3} = \\frac{1}{16}',
    )
  })

  // The messages are matched as parts of the thrown text, so a row may give only the piece that
  // matters.
  test.each<[string, CountFields, string]>([
    ['C', { n: '', r: 1 }, 'Falta el valor de n.'],
    ['C', { n: 2.5, r: 1 }, 'n debe ser un número entero (recibido: 2.5).'],
    ['C', { n: '5 2', r: 1 }, 'n debe ser un número entero (recibido: «5 2»).'],
    ['binom', { alpha: '1 1/2', k: 1 }, 'recibido «1 1/2»'],
    ['C', { n: -3, r: 1 }, 'n debe ser un entero no negativo (recibido: -3).'],
    ['CR', { n: 0, r: 1 }, 'n debe ser al menos 1 (recibido: 0).'],
    ['C', { n: 3, r: 5 }, '¿Querías combinaciones con repetición CR?'],
    ['PR', { reps: '4, 0' }, 'la repetición n.º 2 debe ser al menos 1'],
    ['PROD', { factors: '26^0' }, 'el exponente debe ser al menos 1'],
    ['binom', { alpha: '1/0', k: 1 }, 'denominador 0'],
    ['fact', { n: 10n ** 9n }, 'es demasiado grande'],
    ['boxes', { n: 1, k: 1, rule: 'none' }, 'Regla de reparto desconocida.'],
    ['constructor', {}, 'Tipo de conteo desconocido: constructor'],
  ])('%s of %o is refused: %s', (id, fields, message) => {
    // The call is wrapped in a function so that `expect` can catch what it throws.
    expect(() => countByType(id, fields)).toThrow(message)
  })

  test('the largest inputs are counted without blocking the page', () => {
    const heavy: [string, CountFields][] = [
      ['fact', { n: 10_000 }],
      ['C', { n: 10_000, r: 5000 }],
      ['D', { n: 10_000 }],
      ['bell', { n: 500 }],
      ['boxes', { n: 500, k: 500, boxes: 'identical' }],
      ['boxes', { n: 500, k: 500, boxes: 'identical', objects: 'identical' }],
      ['binom', { alpha: '1/2', k: 10_000 }],
      ['part', { n: 10_000 }],
    ]
    for (const [id, fields] of heavy) {
      const began = performance.now()
      countByType(id, fields)
      // The limit of three seconds holds for each count on its own; the id is passed along to name
      // the slow one on failure.
      expect(performance.now() - began, id).toBeLessThan(3000)
    }
  })
})

describe('listings', () => {
  // Small inputs for every type except boxes, which get their own grid below.
  const small: [string, CountFields][] = COUNT_TYPES.flatMap(({ id }) => {
    if (id === 'boxes') return []
    // These types read repetitions, so they need lists instead of a grid of n and k.
    if (id === 'PR' || id === 'PCR' || id === 'multi') {
      return ['1', '2,1', '2,2', '1,1,1', '3,3', '2,4', '2,2,2', '4,2,1'].map(
        (reps) => [id, { reps }] as [string, CountFields],
      )
    }
    // Four stages in effect, 3 · 3 · 2 · 1 = 18 cases, including one with a single option.
    if (id === 'PROD') return [[id, { factors: '3^2, 2, 1' }] as [string, CountFields]]
    // The second number is given as both `r` and `k`, so one grid of 36 pairs serves types that
    // read either.
    return [0, 1, 2, 3, 4, 5].flatMap((n) =>
      [0, 1, 2, 3, 4, 5].map((k) => [id, { n, r: k, k }] as [string, CountFields]),
    )
  })
  // Two kinds of objects, two of boxes, three rules and 36 pairs of sizes: 432 inputs.
  const boxes = ['distinct', 'identical'].flatMap((objects) =>
    ['distinct', 'identical'].flatMap((kind) =>
      ['any', 'atLeastOne', 'atMostOne'].flatMap((rule) =>
        [0, 1, 2, 3, 4, 5].flatMap((n) =>
          [0, 1, 2, 3, 4, 5].map(
            (k) => ['boxes', { n, k, objects, boxes: kind, rule }] as [string, CountFields],
          ),
        ),
      ),
    ),
  )

  test('a complete listing has as many different cases as the count says', () => {
    let compared = 0
    for (const [id, fields] of [...small, ...boxes]) {
      // Stands outside the `try` below, so a listing that throws fails the test. The largest count
      // in the grids is 5⁵ = 3125, well under the 20,000 passed here.
      const listing = runAtOnce(listCases(id, fields, undefined, 20_000))
      // A listing that comes with a note is left out of the comparison.
      if (listing.note) continue
      let value: bigint | null
      try {
        value = countByType(id, fields).value
      } catch {
        continue // r > n and the like: nothing to compare with
      }
      const cases = listing.cases as unknown[]
      // Cases are often arrays, which a `Set` would compare by identity; as JSON text, equal cases
      // collapse into one.
      const different = new Set(cases.map((listed) => JSON.stringify(listed)))
      // Two checks in one: the number of different cases exposes repeats, and the total exposes
      // missing or surplus ones.
      expect([different.size, cases.length], `${id} ${JSON.stringify(fields)}`).toEqual([
        Number(value),
        Number(value),
      ])
      compared++
    }
    // Guards against the loop passing because nearly everything was skipped. The 432 box inputs
    // alone cannot reach this number.
    expect(compared).toBeGreaterThan(500)
  })

  // Fixes the form and the order of the output, which the comparison of totals cannot see.
  test.each<[string, CountFields, number, unknown]>([
    ['S2', { n: 4, k: 2 }, 7, [['1', '2', '3'], ['4']]],
    ['SUB', { n: 0 }, 1, ['∅']],
    ['bell', { n: 0 }, 1, []],
    ['PR', { reps: '2, 1' }, 3, ['A', 'A', 'B']],
    ['boxes', { n: 3, k: 2, rule: 'atLeastOne' }, 6, ['1→1', '2→1', '3→2']],
    ['boxes', { n: 4, k: 2, objects: 'identical' }, 5, ['C1:4', 'C2:0']],
    ['PROD', { factors: '10, 26' }, 260, ['0', 'A']],
    ['part', { n: 4 }, 5, [4]],
  ])('%s of %o lists %d cases, beginning with %o', (id, fields, count, first) => {
    const { cases } = runAtOnce(listCases(id, fields))
    expect([cases.length, cases[0]]).toEqual([count, first])
  })

  test('astronomical listings show their beginning at once', () => {
    const heavy: [string, CountFields][] = [
      ['P', { n: 8 }],
      ['VR', { n: 10, r: 100_000 }],
      ['C', { n: 100_000, r: 50_000 }],
      ['bell', { n: 300 }],
      ['boxes', { n: 300, k: 3, boxes: 'identical' }],
      ['PCR', { reps: '2, 2000' }],
      ['part', { n: 2000 }],
    ]
    for (const [id, fields] of heavy) {
      // Only the flag for a cut listing is checked; finishing at all shows that the cases were not
      // all produced, as 10 elements in tuples of 100,000 would give 10^100000.
      expect(runAtOnce(listCases(id, fields)).truncated, id).toBe(true)
    }
    expect(runAtOnce(listCases('S1', { n: 10, k: 2 })).note).toBe('Para listar los ciclos se usa n ≤ 9.')
  })
})

test('numbers and words for people', () => {
  expect(groupDigits(190569292n)).toBe('190\u2009569\u2009292')
  // 10⁷⁰ has 71 digits, so with a limit of 60 the middle is left out while both ends stay in
  // groups of three.
  expect(bigIntLatex(10n ** 70n, 60)).toMatch(/^10\\,000.*\\ldots 000\\,000\\,000$/)
  // Letters are counted in the order of their first appearance and regardless of case: M, I, S, P.
  expect(parseRepetitions('Mississippi').map(({ count }) => count)).toEqual([1, 4, 4, 2])
  expect(parseRepetitions('R, R, A; R').map(({ count }) => count)).toEqual([3, 1])
  // Accents and the diaeresis are dropped, but Ñ stays a letter of its own and the space is not
  // counted.
  expect(
    parseRepetitions('Pingüino añadió')
      .map(({ element }) => element)
      .join(''),
  ).toBe('PINGUOAÑD')
  // Rows are numbered from 0, so index 4 holds the coefficients of the fourth power.
  expect(pascalRows(4)[4]).toEqual([1n, 4n, 6n, 4n, 1n])
})

// Mixes notations and fixes the precedence: powers group from the right, 2^(3^2) = 512, and
// factors written side by side after a slash belong to the denominator, 5!/(3!2!) = 10.
test.each([
  ['10!/(3!·7!)', 120],
  ['\\binom{8}{3}', 56],
  ['10C3 + 10P3', 840],
  ['C_{10}^{3}', 120],
  ['C_5^2', 10],
  ['C(5; 2)·2³', 80],
  ['P_{11}^{1,4,4,2}', 34650],
  ['PR(11; 4, 4, 2)', 34650],
  ['2^3^2', 512],
  ['p(5)', 7],
  ['10!:3! + 3·C5,2 + P5', 604950],
  ['(8 sobre 3) + 4! x 2!', 104],
  ['P₅/(P₂·P₃) + V₁₀³ + C₅,₂', 740],
  ['5!/3!2!', 10],
])('the formula %s is worth %d', (formula, value) => {
  const { num, den } = auditFormula(formula)
  // The audit returns an exact fraction; it becomes an ordinary number only for the comparison.
  expect(Number(num) / Number(den)).toBe(value)
})

// With n = 6 and r = 3 each side is evaluated by itself. Unequal sides are returned as they are,
// as in 604800 and 20, and a bare name such as VR adds no value.
test.each([
  ['C(n,r) = n!/(r!(n−r)!)', [20, 20]],
  ['\\binom{6}{3} = \\frac{6!}{3!\\,(6-3)!} = \\frac{6!}{3!\\,3!}', [20, 20, 20]],
  ['CR_{n,r} = \\binom{n+r-1}{r}', [56, 56]],
  ['VR = n^r', [216]],
  ['10!/3! = 20', [604800, 20]],
  ['2n + r', [15]],
])('the sides of %s are worth %o', (formula, values) => {
  const sides = auditSides(formula, { n: '6', r: '3' })
  expect(sides.map(({ num, den }) => Number(num) / Number(den))).toEqual(values)
})

// Here the other reading is expected: 8!/(2!·2!) + 3 = 10083, where working from left to right
// gives 40323.
test.each([
  ['8!/2!·2! + 3', '8!/(2!·2!) + 3', 10083],
  ['11!:4! x 4! x 2!', '11!:(4! x 4! x 2!)', 34650],
  ['2/C(4,2)3!', '2/(C(4,2)3!)', 1 / 18],
])('the denominators of %s may be meant whole', (typed, written, value) => {
  const meant = withWholeDenominators(typed)!
  expect(meant.written).toBe(written)
  // Compared to 12 decimals because 1/18 has no exact floating-point form.
  expect(Number(meant.num) / Number(meant.den)).toBeCloseTo(value, 12)
})

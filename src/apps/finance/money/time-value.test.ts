/*
 * Checks the money functions mostly by consistency: a value worked out one way must come back when
 * it is solved for in turn, or agree with payments added one by one. Fixed figures anchor the
 * results, since a round trip alone would miss an error made both ways. Refusals are matched by a
 * fragment of the Spanish message, so rewording one of those errors can fail a test here. Two
 * helpers turn plain numbers or strings into the decimals that the functions take.
 */
import { describe, expect, test } from 'vitest'
import { decimal, sum } from '../numbers/decimal.ts'
import {
  annuityFutureValue,
  annuityPayment,
  annuityPresentValue,
  arithmeticGradient,
  geometricGradient,
  perpetuityPresentValue,
  type Series,
} from './annuities.ts'
import {
  compoundDiscount,
  compoundInterest,
  continuousInterest,
  INTEREST_KEYS,
  simpleDiscount,
  simpleInterest,
} from './interest.ts'
import { fromEffectiveAnnual, type RateSpec, toEffectiveAnnual } from './rates.ts'
import { allowsTwoRates, solveTvm, TVM_KEYS, type Tvm } from './tvm.ts'

/**
 * Converts just the keys it is given, so a key left out of a row stays undefined and counts as the
 * unknown.
 */
const decimals = <Key extends string>(values: Record<Key, number | string>) =>
  Object.fromEntries(
    Object.entries<number | string>(values).map(([key, value]) => [key, decimal(value)]),
  ) as Record<Key, ReturnType<typeof decimal>>

/**
 * What a row leaves out is 0, with one payment and one compounding a year. `mode` is split off
 * because it is a word and cannot become a decimal.
 */
const tvm = ({ mode = 'END', ...values }: Partial<Record<keyof Tvm, number | string>>) =>
  ({ ...decimals({ N: 0, IY: 0, PV: 0, PMT: 0, FV: 0, PY: 1, CY: 1, ...values }), mode }) as Tvm

describe('the five keys', () => {
  const mortgage = { N: 360, IY: 6, PV: 200_000, PY: 12, CY: 12 }

  // At a rate of 0 the payment is 1200 / 12 = 100. The rate 1e-45 must give the same figure, which
  // it would not if (1 + i)ᴺ − 1 were rounded to 0 before the division by i.
  test.each([
    [mortgage, '-1199.10105031'],
    [{ ...mortgage, mode: 'BEGIN' }, '-1193.13537344'],
    [{ N: 12, PV: 1200 }, '-100'],
    [{ N: 12, PV: 1200, IY: '1e-45' }, '-100'],
  ])('the payment of %o', (values, payment) => {
    expect(solveTvm('PMT', tvm(values)).PMT.toDecimalPlaces(8).toString()).toBe(payment)
  })

  test.each([
    mortgage,
    { ...mortgage, CY: 2, FV: -50_000, mode: 'BEGIN' },
    { ...mortgage, PV: 2e14 },
    { ...mortgage, PV: 2e-9 },
    { N: 480, IY: 14, FV: 1e6, PY: 12, CY: 12 },
    { N: 7.5, IY: -3, PV: -1000, FV: 5000 },
    { N: 3, IY: 900, PV: 100 },
  ])('each key comes back from the other four: %o', (values) => {
    // The payment is solved first so that all five values satisfy the equation; only then can each
    // be asked for in turn.
    const whole = solveTvm('PMT', tvm(values))
    for (const key of TVM_KEYS) {
      // The 1 put in place of the target proves that its old value is not used.
      const found = solveTvm(key, { ...whole, [key]: decimal(1) })[key]
      // The tolerance is relative, so it suits both 2e14 and 2e-9. For a value of 0 it shrinks to
      // 0, and `lte` then demands an exact 0.
      expect(found.minus(whole[key]).abs().lte(whole[key].abs().times(1e-20)), `${key} = ${found}`).toBe(true)
    }
  })

  test('flows with two rates are told from a loan', () => {
    // −100, 230, −132 is solved by 10 % and by 20 %.
    expect(allowsTwoRates(tvm({ N: 2, PV: -100, PMT: 230, FV: -362 }))).toBe(true)
    // The last flow is 230 − 200 = 30, of the same sign as the payment, so the signs change only
    // once.
    expect(allowsTwoRates(tvm({ N: 2, PV: -100, PMT: 230, FV: -200 }))).toBe(false)
  })

  // The search starts from 100 / 1200, about 8.3 %, and must still land on 0 itself, not on a tiny
  // remainder.
  test('a loan without interest has a rate of exactly 0', () => {
    expect(solveTvm('IY', tvm({ N: 12, PV: 1200, PMT: -100 })).IY.isZero()).toBe(true)
  })

  // The second row comes to 100x² − 10x + 90 = 0 with x = 1 + i, which has no real root. A payment
  // of 100 only covers the interest on 1000 at 10 %, so the debt never falls; with FV = −1000 as
  // well, every N fits. From −200 to 100 the growth is 0.5, whose logarithm is negative, and so is
  // N.
  test.each([
    ['IY', { N: 5, PV: 100, FV: 50 }, 'ambos signos'],
    ['IY', { N: 2, PV: 100, PMT: -10, FV: 100 }, 'No se encontró una tasa'],
    ['N', { IY: 10, PV: 1000, PMT: -100 }, 'No hay solución para N'],
    ['N', { IY: 10, PV: -200, FV: 100 }, 'N saldría negativo'],
    ['N', { IY: 10, PV: 1000, PMT: -100, FV: -1000 }, 'Cualquier N'],
    ['N', { PV: 100 }, 'no se puede despejar N'],
    ['PMT', { IY: 5, PV: 100 }, 'N no puede ser 0'],
    ['FV', { N: 2, IY: -600, PV: 1, CY: 2 }, 'mayor que −100 %'], // squared, the base would pass for positive
  ] as const)('%s of %o is refused', (key, values, message) => {
    expect(() => solveTvm(key, tvm(values))).toThrow(message)
  })
})

describe('rates', () => {
  // 2 % charged in advance is 0.02 / 0.98 at the period's end, and 20 % is 0.2 / 0.8 = 0.25. The
  // continuous row sets `anticipada` to show that it is ignored there.
  test.each<[number, RateSpec, number]>([
    [0.12, { kind: 'nominal', m: 12 }, 0.12682503],
    [0.24, { kind: 'nominal', m: 12, anticipada: true }, 0.274345212],
    [0.02, { kind: 'periodica', m: 6 }, 0.126162419],
    [0.2, { kind: 'efectiva', m: 12, anticipada: true }, 0.25],
    [0.1, { kind: 'continua', m: 12, anticipada: true }, 0.105170918],
  ])('%d as %o, there and back', (rate, spec, expected) => {
    const effective = toEffectiveAnnual(decimal(rate), spec)
    expect(effective.toNumber()).toBeCloseTo(expected, 8)
    // Compared exactly: the error of the two conversions must be small enough to vanish when the
    // decimal is rounded to a double.
    expect(fromEffectiveAnnual(effective, spec).toNumber()).toBe(rate)
  })

  // 12 / 12 = 1 per period, in advance, would divide by 1 − 1 = 0. With −3 the base is −2, whose
  // square would look like a valid growth of 4.
  test.each<[number, RateSpec]>([
    [12, { kind: 'nominal', m: 12, anticipada: true }],
    [1, { kind: 'efectiva', m: 1, anticipada: true }],
    [-3, { kind: 'periodica', m: 2 }],
  ])('%d as %o is refused', (rate, spec) => {
    expect(() => toEffectiveAnnual(decimal(rate), spec)).toThrow('100 %')
  })
})

describe('interest and discount', () => {
  test.each([
    [simpleInterest, { P: 1000, F: 1150, i: 0.05, t: 3 }],
    [compoundInterest, { P: 1000, F: 1210, i: 0.1, t: 2 }],
  ])('the missing value is found', (solve, values) => {
    for (const key of INTEREST_KEYS)
      expect(solve({ ...decimals(values), [key]: undefined })[key].toNumber()).toBe(values[key])
  })

  // F is e^0.2 × 1000 already rounded, so the values can agree only to some decimals.
  test('continuous interest, too', () => {
    const values = { P: 1000, F: 1221.40275816017, i: 0.1, t: 2 }
    for (const key of INTEREST_KEYS) {
      const found = continuousInterest({ ...decimals(values), [key]: undefined })[key]
      expect(found.toNumber()).toBeCloseTo(values[key], 9)
    }
  })

  // The rows omit what is to be found. The last omits two values, F and i, where only one may be
  // missing.
  test.each([
    [{ P: 0, F: 100, t: 2 }, 'distinto de 0'],
    [{ P: 100, F: -50, t: 2 }, 'mismo signo'],
    [{ P: 100, F: 200, i: 0 }, 'no está determinado'],
    [{ P: 100, i: -1, t: 2 }, '−100 %'],
    [{ P: 100, t: 2 }, 'Deja vacía solo'],
  ])('%o is refused', (values, message) => {
    expect(() => compoundInterest(decimals(values as Record<string, number>))).toThrow(message)
  })

  // The equivalent rate gives the same cash by the other method: 800(1 + 2/8) = 1000 for the first
  // row, and 810(1 + 1/9)² = 1000 for the third.
  test.each([
    [simpleDiscount, 'comercial', 800, 1 / 8],
    [simpleDiscount, 'racional', 1000 / 1.2, 1 / 12],
    [compoundDiscount, 'comercial', 810, 1 / 9],
    [compoundDiscount, 'racional', 1000 / 1.21, 1 / 11],
  ] as const)('1000 discounted at 10 %% for two periods', (discount, type, cash, equivalent) => {
    const { P, equivalentRate } = discount({ ...decimals({ F: 1000, rate: 0.1, t: 2 }), type })
    expect(P.toNumber()).toBeCloseTo(cash, 9)
    expect(equivalentRate.toNumber()).toBeCloseTo(equivalent, 12)
  })
})

// The rates near 0 expose cancellation in the closed formulas, and 0 itself a division by zero.
// 0.05 equals the growth of the geometric gradient below, which needs a formula of its own.
describe.each([0.1, 0.05, 0, 1e-12, 1e-45, -0.2])(
  'series at the rate %d agree with their payments, added one by one',
  (rate) => {
    test.each([
      ['vencida', 0],
      ['anticipada', 3],
    ] as const)('%s, deferred %d', (type, deferral) => {
      const series: Series = { i: decimal(rate), n: 7, type, deferral }
      const A = decimal(100)
      // The period of the first payment: 1 for `vencida` without deferral, 3 for `anticipada`
      // deferred by 3.
      const first = deferral + (type === 'vencida' ? 1 : 0)
      // Payment j falls at `first + j`; a negative exponent discounts it to `at`, a positive one
      // accumulates it.
      const worth = (at: number, payment: (j: number) => number) =>
        expect.closeTo(
          sum(
            Array.from({ length: 7 }, (_, j) =>
              series.i
                .plus(1)
                .pow(at - first - j)
                .times(payment(j)),
            ),
          ).toNumber(),
          9,
        )
      // For `anticipada` the payments fall at 3 to 9 and the end is 10, one period after the last.
      const end = 7 + deferral
      expect(annuityPresentValue(A, series).toNumber()).toEqual(worth(0, () => 100))
      expect(annuityFutureValue(A, series).toNumber()).toEqual(worth(end, () => 100))
      expect(annuityPayment(annuityPresentValue(A, series), series).toNumber()).toBe(100)
      for (const [{ PV, FV }, payment] of [
        [arithmeticGradient(A, decimal(10), series), (j: number) => 100 + 10 * j],
        [geometricGradient(A, decimal(0.05), series), (j: number) => 100 * 1.05 ** j],
      ] as const) {
        expect([PV.toNumber(), FV.toNumber()]).toEqual([worth(0, payment), worth(end, payment)])
      }
    })
  },
)

// Growing at 2 %, it is worth 100 / (0.1 − 0.02) = 1250. At 10 % every discounted payment is
// equally large and the sum has no limit.
test('a perpetuity has a value only while the rate exceeds its growth', () => {
  const value = (g: number) =>
    perpetuityPresentValue(decimal(100), decimal(g), { i: decimal(0.1), type: 'vencida', deferral: 0 })
  expect(value(0.02).toNumber()).toBe(1250)
  expect(() => value(0.1)).toThrow('no converge')
})

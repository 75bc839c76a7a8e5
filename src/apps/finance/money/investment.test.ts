/*
 * Checks the judging of projects, the depreciation schedules and the bond calculations against
 * known results. The functions that work in slices are run to their end with `runAtOnce`, and
 * small helpers turn plain numbers into decimals. Many cases sit at an edge: double roots, totals
 * that end at zero, charges that hit the salvage value, yields of zero or below.
 */
import { describe, expect, test } from 'vitest'
import { runAtOnce } from '../../../engines/slices.ts'
import { decimal } from '../numbers/decimal.ts'
import { analyzeBond, bondTerms, bondYield } from './bonds.ts'
import { evaluateCashFlows, expandCashFlows } from './cash-flows.ts'
import { type Asset, depreciationSchedule } from './depreciation.ts'
import { findIrr } from './irr.ts'

describe('projects', () => {
  // Each row holds the flows and all their rates of return in ascending order; an empty list means
  // that none exists.
  test.each([
    [[-100, 110], [0.1]],
    [[-100, 50], [-0.5]],
    [[0, 0, -100, 100, 0], [0]],
    [[-100, 1500], [14]],
    [[-1, 1e9], [1e9 - 1]],
    [[-1e6, 1], [-0.999999]],
    [
      [-100, 230, -132],
      [0.1, 0.2],
    ],
    [
      [-1, 5, -6],
      [1, 2],
    ],
    [[-9, 24, -16], [1 / 3]], // touches zero
    [[-1, 2, -1], [0]], // touches it on the grid
    [[-1, 3.3, -3.63, 1.331], [0.1]], // a triple root
    [
      [-1, 2.2005, -1.21055006],
      [0.1002, 0.1003],
    ], // both between two rates of the grid
    [[-9, 24, -16.000001], []], // comes near, and no more
    [[100, 50], []],
    [[-1, ...Array(999).fill(0), 0.5 ** 1000], [-0.5]], // overflows just below its root
  ])('rates of return, case %#', (flows, rates) => {
    // Multiplying every flow by the same factor leaves the rates unchanged, so a search whose
    // tolerances depended on the size of the amounts would fail here.
    for (const scale of [1, 1e9, 1e-9]) {
      const found = runAtOnce(findIrr(flows.map((flow) => decimal(flow).times(scale)))).rates
      // Comparing whole lists also catches a root that is reported twice or left out.
      expect(found.map((rate) => rate.toNumber())).toEqual(rates.map((rate) => expect.closeTo(rate, 10)))
    }
  })

  // Discounting and financing share one rate; reinvestment uses it too unless a third argument is
  // given.
  const evaluate = (flows: number[], rate: number, reinvest = rate) =>
    runAtOnce(
      evaluateCashFlows(flows.map(decimal), {
        rate: decimal(rate),
        financeRate: decimal(rate),
        reinvestRate: decimal(reinvest),
      }),
    )

  test('the modified rate and the ratio of benefits to costs', () => {
    const { mirr, bc } = evaluate([-1000, 500, 500, 500], 0.1, 0.12)
    expect(mirr!.value.toNumber()).toBeCloseTo(0.190480234, 9)
    // A period without a flow is one, too.
    expect(evaluate([-1000, 500, 800, 0], 0.1).mirr!.value.toNumber()).toBeCloseTo(0.140885738, 9)
    // The three incomes of 500 are worth 1243.43 at 10 %, against a cost of 1000.
    expect(bc!.ratio.toNumber()).toBeCloseTo(1.243426, 6)
    expect(evaluate([100, 50], 0.1)).toMatchObject({ mirr: undefined, bc: undefined })
  })

  test('a project that earns just its rate is worth 0 and is recovered at its end', () => {
    // The incomes are worth 107.14, 95.66 and 797.19 today, exactly 1000 together. A residue below
    // zero in the last running total would leave the payback absent instead of 3.
    const { npv, discountedPayback } = evaluate([-1000, 120, 120, 1120], 0.12)
    expect([npv.isZero(), discountedPayback.period?.toNumber()]).toEqual([true, 3])
  })

  // In the first row the totals are −100, −70, −30 and 20, so 30 of the last 50 are needed: 2.6.
  // The third row recovers for a while but ends negative, and the fourth is never negative.
  test.each([
    [[-100, 30, 40, 50], 2.6],
    [[-100, 200, -150, 100], 2.5],
    [[-1600, 10_000, -10_000], undefined],
    [[10, -5], 0],
  ])('the payback of %j', (flows, period) => {
    expect(evaluate(flows, 0.1).payback.period?.toNumber()).toBe(period)
  })

  test('the periods are bounded', () => {
    // These counts make 10 002 flows, or 10 001 periods after period 0, one more than allowed.
    expect(() => expandCashFlows([1, 5000, 5000, 1].map((count) => ({ cf: decimal(1), count })))).toThrow(
      '10 000',
    )
  })
})

describe('depreciation', () => {
  const rows = (salvage: number, method: object) =>
    depreciationSchedule({ cost: decimal(1000), salvage: decimal(salvage), ...method } as Asset)
  // Twice the straight-line rate for 5 periods: 2/5.
  const double = { method: 'saldo', life: 5, rate: decimal(0.4), switchToSL: true }

  // Each row gives the salvage value, the method, the expected charges and the expected notes,
  // shortened to the period and the first word. The third and fourth rows differ only in the
  // switch, which raises the last two charges to 108 each.
  test.each([
    [100, { method: 'linea', life: 3 }, [300, 300, 300], ''],
    [100, { method: 'sda', life: 3 }, [450, 300, 150], ''],
    [0, double, [400, 240, 144, 108, 108], '4 Cambio'],
    [0, { ...double, switchToSL: false }, [400, 240, 144, 86.4, 51.84], ''],
    [100, double, [400, 240, 144, 86.4, 29.6], '5 Se'],
    [100, { method: 'unidades', units: [2, 2].map(decimal), totalUnits: decimal(3) }, [600, 300], '2 Se'],
  ])('down to %d by %j', (salvage, method, charges, notes) => {
    const schedule = rows(salvage, method)
    expect(schedule.map(({ dep }) => dep.toNumber())).toEqual(charges)
    expect(schedule.flatMap(({ k, note }) => (note ? `${k} ${note.split(' ')[0]}` : [])).join()).toBe(notes)
  })

  test('Matheson’s rate ends at the salvage value with nothing to remark', () => {
    const schedule = rows(100, { ...double, rate: 'fija' })
    // The book value is compared as text, so even a tiny residue beside 100 would fail.
    expect([schedule.at(-1)!.book.toString(), schedule.some(({ note }) => note)]).toEqual(['100', false])
  })
})

describe('bonds', () => {
  const bond = (couponRate: number, years: number, freq: number) => ({
    face: decimal(1000),
    couponRate: decimal(couponRate),
    years: decimal(years),
    freq,
  })

  test('at par: durations and convexity', () => {
    // A coupon rate equal to the yield prices the bond at its face value, so the measures can be
    // followed by hand: the present values are 90.91 and 909.09, and the duration is (90.91 + 2 ×
    // 909.09) / 1000.
    const { kind, macaulay, modified, convexity } = runAtOnce(analyzeBond(bond(0.1, 2, 1), decimal(0.1)))
    expect(kind).toBe('a la par')
    expect([macaulay, modified, convexity].map((x) => x.toFixed(9))).toEqual([
      '1.909090909',
      '1.735537190',
      '4.658151766',
    ])
  })

  // Some prices are easy to confirm: at a yield of 0, 16 coupons of 12.5 plus the face make 1200,
  // and at −20 % a year the face alone is worth 1000 / 0.64 = 1562.5.
  test.each([
    [bond(0.1, 10, 2), 0.12, 885.3008],
    [bond(0, 5, 1), 0.07, 712.9862],
    [bond(0.05, 4, 4), 0, 1200],
    [bond(0, 2, 1), -0.2, 1562.5],
    [bond(0.06, 800, 12), 0.12, 500],
  ])('price and yield give each other, case %#', (terms, ytm, expected) => {
    const { price } = runAtOnce(analyzeBond(terms, decimal(ytm)))
    expect(price.toNumber()).toBeCloseTo(expected, 4)
    // Exact equality, not closeness: the root must be accurate enough to round to the very double
    // that the price was computed from.
    expect(bondYield(terms, price).ytm.toNumber()).toBe(ytm)
  })

  test('coupons are whole and bounded', () => {
    // The division 10 / 12 isn't exact in binary, so this passes through the tolerance for a
    // nearly whole count.
    expect(bondTerms(bond(0.1, 10 / 12, 12)).periods).toBe(10)
    expect(() => bondTerms(bond(0.1, 2.3, 2))).toThrow('entero')
    expect(() => bondTerms(bond(0.1, 1e9, 2))).toThrow('10 000')
  })
})

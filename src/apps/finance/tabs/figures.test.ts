/*
 * Checks two drawings at their extremes: the bond chart's box must hold the current point strictly
 * inside, and a shortened timeline must keep the right payments.
 */
import { expect, test } from 'vitest'
import { runAtOnce } from '../../../engines/slices.ts'
import { analyzeBond } from '../money/bonds.ts'
import { seriesTimeline } from '../more/series.ts'
import { decimal } from '../numbers/decimal.ts'
import { shownPeriods } from '../parts/diagram.ts'
import { priceChart } from './bonds.ts'

// Covers the branches of the left edge: above zero, zero itself, and below, down to −190 %, near
// the −200 % limit of half-yearly coupons.
test.each([12, 0, -0.5, -30, -190])('the chart holds a bond that yields %d %%', (percent) => {
  const bond = { face: decimal(1000), couponRate: decimal(0.05), years: decimal(10), freq: 2 }
  const analysis = runAtOnce(analyzeBond(bond, decimal(percent / 100)))
  const [x0, x1, y0, y1] = priceChart(bond, analysis).box
  const price = analysis.price.toNumber()
  expect([x0 < percent, percent < x1, y0 < price, price < y1]).not.toContain(false)
})

test('the diagram of a long series has its payments at both ends', () => {
  const { flows, last } = seriesTimeline(
    { i: decimal(0.1), n: 100_000, type: 'vencida', deferral: 3 },
    decimal,
  )
  expect(flows).toHaveLength(400)
  // After a deferral of 3, payment 0 falls at t = 4, so each amount equals t − 4.
  for (const t of shownPeriods(last, 2000)) {
    if (t && t > 3) expect(flows.find((flow) => flow.t === t)?.amount.toNumber()).toBe(t - 4)
  }
})

/*
 * Checks the exact ratios against decimals computed separately from Math.sin and Math.cos, and
 * then the reduction, the conversions and the inverse functions at their delicate points. Exact
 * values are LaTeX, so evaluate turns them into numbers first.
 */
import { expect, test } from 'vitest'
import { readNumber } from '../../../engines/typed/numbers.ts'
import { angleConversionSteps, convertAngle, inverseRatios } from './conversion.ts'
import {
  exactTrigValues,
  reduceToFirstQuadrant,
  TRIG_RATIO_NAMES,
  trigRatioValues,
  UNDEFINED,
} from './ratios.ts'

/**
 * Rewrites LaTeX as plain arithmetic: \frac{\sqrt{3}}{2} becomes ( sqrt(3))/(2). The pair }{ must
 * become a division before the single braces turn into parentheses, or the fraction bar would be
 * lost.
 */
function evaluate(latex: string) {
  const text = latex
    .replace(/\\left|\\right|\\frac/g, '')
    .replaceAll('}{', ')/(')
    .replaceAll('\\sqrt', ' sqrt')
  return readNumber(text.replaceAll('{', '(').replaceAll('}', ')'))
}

test('every exact ratio, in every quadrant, is its decimal', () => {
  // Every whole degree from −360 to 360, so negative angles and each quadrant are covered.
  const notable = Array.from({ length: 721 }, (_, i) => i - 360).filter((deg) => exactTrigValues(deg))
  expect(notable.filter((deg) => deg >= 0 && deg <= 90)).toEqual([0, 15, 18, 30, 36, 45, 54, 60, 72, 75, 90])
  for (const degrees of notable) {
    const [sin, cos] = [Math.sin((degrees * Math.PI) / 180), Math.cos((degrees * Math.PI) / 180)]
    const expected = { sin, cos, tan: sin / cos, cot: cos / sin, sec: 1 / cos, csc: 1 / sin }
    for (const name of TRIG_RATIO_NAMES) {
      const [exact, decimal] = [exactTrigValues(degrees)![name], trigRatioValues(degrees)[name]]
      // Rounding keeps the cosine of 90° from being exactly 0, so the quotient is huge rather than
      // infinite; above 1e9 it counts as undefined.
      if (Math.abs(expected[name]) > 1e9)
        expect([exact, Number.isFinite(decimal)]).toEqual([UNDEFINED, false])
      else
        for (const value of [evaluate(exact), decimal])
          expect(value, `${name} ${degrees}`).toBeCloseTo(expected[name], 12)
    }
  }
})

test('whole turns in radians are notable, and what is next to an axis is not', () => {
  // Going through radians leaves rounding errors that grow with the turns. They must be forgiven,
  // while a real distance of 1e-10 from 90° must not be.
  for (let turns = 1; turns < 200; turns++) {
    expect(exactTrigValues(convertAngle(turns * 2 * Math.PI, 'rad').deg)?.cos).toBe('1')
  }
  expect([22.5, 90 - 1e-10].map(exactTrigValues)).toEqual([null, null])
})

test('the reduction carries the sign of its quadrant', () => {
  // −150° is written as 210°, in the third quadrant, where the tangent alone keeps its sign.
  expect(reduceToFirstQuadrant(-150)).toEqual({
    rule: '\\theta-180^{\\circ}',
    latex: {
      sin: '\\sin 210^{\\circ} = -\\sin 30^{\\circ}',
      cos: '\\cos 210^{\\circ} = -\\cos 30^{\\circ}',
      tan: '\\tan 210^{\\circ} = \\tan 30^{\\circ}',
    },
  })
})

test('conversions end in degrees, minutes and seconds', () => {
  expect(convertAngle(150, 'grad')).toMatchObject({ deg: 135, rev: 0.375 })
  // 0.2555556 · 60 gives 15.3333 minutes, and the minus sign returns only in the result.
  expect(angleConversionSteps(-30.2555556, 'deg')[2]).toMatch(
    /15\.3333}' \\Rightarrow -30\^{\\circ}\\,15'\\,20''$/,
  )
})

test('the inverse cotangent of a negative number is obtuse', () => {
  // An inverse cotangent taken as atan(1/v) would give −π/4 here.
  expect(inverseRatios(-1).cot).toBeCloseTo((3 * Math.PI) / 4, 14)
  expect(inverseRatios(0)).toMatchObject({ cot: Math.PI / 2, sec: Number.NaN, csc: Number.NaN })
})

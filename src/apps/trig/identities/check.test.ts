import { expect, test } from 'vitest'
import { TRIG_IDENTITIES } from './catalogue.ts'
import {
  checkIdentity,
  expandTrigRatios,
  judgeIdentity,
  readIdentity,
  readSide,
  splitIdentity,
} from './check.ts'
import { lettersOf } from './letters.ts'

const check = (lhs: string, rhs: string) => {
  const { read } = lettersOf(lhs, rhs)
  return checkIdentity(readSide(read(lhs))!, readSide(read(rhs))!)
}

test('every identity of the catalogue passes, also in sines and cosines', () => {
  for (const { lhs, rhs } of TRIG_IDENTITIES.flatMap(({ items }) => items)) {
    const expanded = expandTrigRatios(readSide(lhs)!.casText)
    expect([check(lhs, rhs).verdict, check(expanded, rhs).verdict], lhs).toEqual(['cierta', 'cierta'])
  }
})

test.each([
  ['sen(θ)^2 + cos(θ)^2', '1', { verdict: 'cierta', checked: 60 }],
  ['tg(a/2)', 'sen a/(1 + cos a)', { verdict: 'cierta' }],
  ['sen(α+β)', 'sen α cos β + cosα senβ', { verdict: 'cierta' }],
  ['cos(x + α) + cos(x - α)', '2cos x cos α', { verdict: 'cierta' }],
  ['cos(E + I)', 'cos E cos I - sen E sen I', { verdict: 'cierta' }],
  ['sen(A - B)', 'senA cosB - cosA senB', { verdict: 'cierta' }],
  ['sen(A - B)', 'sen A - sen B', { verdict: 'falsa' }],
  ['sin(2x)', '2 sin(x)', { verdict: 'falsa', checked: 1, counter: { x: expect.closeTo(0.930924, 6) } }],
  ['cos(x/2)', 'sqrt((1 + cos(x))/2)', { verdict: 'falsa' }],
  ['acos(cos(x))', 'abs(x)', { verdict: 'falsa' }],
  ['cosh(5x)^2 - sinh(5x)^2', '1', { verdict: 'cierta' }],
  ['acos(cos(x/3))', 'abs(x)/3', { verdict: 'falsa' }],
  ['sqrt((1 + cos(x/50))/2)', 'cos(x/100)', { verdict: 'falsa' }],
  ['acos(cos(x/200))', 'abs(x)/200', { verdict: 'falsa' }],
  ['(cosh(2x) + sinh(2x))*(cosh(2x) - sinh(2x))', '1', { verdict: 'cierta' }],
  ['(1 - tanh(2x)^2)*cosh(2x)^2', '1', { verdict: 'cierta' }],
  ['ln(cosh(2x) - sinh(2x))', '-2x', { verdict: 'cierta' }],
  ['atanh(tanh(2x))', '2x', { verdict: 'cierta' }],
  ['(cosh(2x) + sinh(2x))*(cosh(2x) - sinh(2x))', '1 + x/10^7', { verdict: 'falsa' }],
  ['1e-9 sin(x)', '1e-9 cos(x)', { verdict: 'falsa' }],
  ['sin(pi) tan(x)', '0', { verdict: 'cierta' }],
  ['sqrt(-1 - x^2)', '0', { verdict: 'indeterminada', checked: 0 }],
  ['sqrt(x - 10)', '0', { verdict: 'falsa' }],
])('%s against %s', (lhs, rhs, expected) => expect(check(lhs, rhs)).toMatchObject(expected))

test.each([
  ['sen(90 - x)', 'cos(x)', 'rad deg grad', 'falsa cierta falsa'],
  ['sen(pi/2 - x)', 'cos(x)', 'rad deg grad', 'cierta falsa falsa'],
  ['sen(90° - x)', 'cos(x)', 'rad deg grad', 'cierta cierta cierta'],
  ['tan(x + 200)', 'tan(x)', 'rad deg grad', 'falsa falsa cierta'],
  ['sin(2x)', '2 sin(x) cos(x)', 'rad deg grad', 'cierta cierta cierta'],
  ['asin(sin(x))', 'x', 'rad deg grad', 'falsa falsa falsa'],
] as const)('%s = %s in %s is %s', (lhs, rhs, units, verdicts) => {
  const found = units
    .split(' ')
    .map((unit) => checkIdentity(readSide(lhs, unit as 'rad')!, readSide(rhs, unit as 'rad')!).verdict)
  expect(found.join(' ')).toBe(verdicts)
})

test.each([
  ['sen(90 - α)', 'cos α', { check: { verdict: 'falsa' }, holdsIn: 'deg' }],
  ['sen α', 'cos α', { check: { verdict: 'falsa' }, holdsIn: undefined }],
  ['sen(π/2 - α)', 'cos α', { check: { verdict: 'cierta' }, holdsIn: undefined }],
])('%s = %s, judged in radians', (lhs, rhs, expected) => {
  expect(judgeIdentity([lhs, rhs], 'rad')).toMatchObject(expected)
})

test('the side that cannot be read is named', () => {
  expect(readIdentity(['sen(', 'cos α'], 'rad')).toEqual({ unreadable: 0 })
  expect(readIdentity(['sen α', 'cos α + b + c'], 'rad')).toEqual({ unreadable: 1 })
})

test('a difference that more digits could not settle in time proves nothing', () => {
  // True: ln(cosh u − sinh u) is −u. Doubles differ by their rounding alone.
  const left = 'atanh(tanh x) + atanh(tanh 2x) + ln(cosh x - sinh x) + ln(cosh 2x - sinh 2x)'
  const verdictIn = (patience: number) => checkIdentity(readSide(left)!, readSide('0')!, patience).verdict
  expect([verdictIn(60_000), verdictIn(0)]).toEqual(['cierta', 'indeterminada'])
  // No difference, no doubt; and what long decimals do not know is judged by doubles.
  expect(checkIdentity(readSide('sin(2x)')!, readSide('2sin(x)cos(x)')!, 0).verdict).toBe('cierta')
  expect(check('erf(x)', 'x').verdict).toBe('falsa')
  expect(check('erf(-x)', '-erf(x)').verdict).toBe('cierta')
})

test('a formula is shown in the letters that were typed', () => {
  const { show } = lettersOf('sen 2α', 'sen β')
  expect(show('\\frac{\\sin 2 x}{\\exp y}')).toBe('\\frac{\\sin 2 α}{\\exp β}')
})

test('nested ratios are expanded, and longer names left alone', () => {
  expect(expandTrigRatios('sec(cot((x + 1)/2)) + atan(x)*tanh(x)')).toBe(
    '(1/cos((cos((x + 1)/2)/sin((x + 1)/2)))) + atan(x)*tanh(x)',
  )
})

test('a whole identity in one field has its two sides', () => {
  expect(splitIdentity('sen(2x) = 2 sen x cos x')).toEqual({ lhs: 'sen(2x)', rhs: '2 sen x cos x' })
  expect(splitIdentity('sen x = ')).toBeUndefined()
})

/*
 * Runs series whose behaviour is known through the numeric convergence tests, from formula text to
 * verdict. One table fixes exactly which tests decide and what they say; the other only forbids
 * the false verdict, so an undecided series passes there. The last test covers the sums, the
 * search for a term without a value and the summary of a sequence.
 */
import { expect, test } from 'vitest'
import { readFormula } from '../../../engines/numeric/formula.ts'
import { firstUndefined, partialSums, sequenceSummary } from './sums.ts'
import { compileTerm } from './term.ts'
import { convergenceTests } from './tests.ts'

function termOf(text: string) {
  const formula = readFormula(text, ['n'])
  // A formula that cannot be read throws, so a typo in a table fails its row.
  if (!formula.ok) throw new Error(formula.error)
  return compileTerm(formula.tree)
}
/**
 * The start is n = 3 because 1/(n*ln(n)) has no value at 1, and ln(ln(n)) is still negative at 2.
 */
const deciding = (text: string) =>
  convergenceTests(termOf(text), 3).filter(({ verdict }) => verdict !== 'none')

test.each([
  ['1/n^2', 'conv', 'compare integral'],
  ['1/n', 'div', 'integral'],
  ['-1/n^2', 'conv', 'compare integral'],
  ['1/2^(n^2)', 'conv', 'ratio root'],
  ['(-1)^n*n/(n^2+100)', 'conv', 'leibniz'],
  ['10^9/n^2', 'conv', 'compare integral'],
  ['10^(-9)*n/(n+1)', 'div', 'nth compare'],
  ['(-1)^(n+1)/n', 'conv', 'leibniz'],
  ['cos(pi*n)/sqrt(n)', 'conv', 'leibniz'],
  ['(-1)^n/ln(n)', 'conv', 'leibniz'],
  ['(-1)^n*(0.001+1/sqrt(n))', 'div', 'nth'],
  ['(1/2)^n', 'conv', 'ratio root integral'],
  ['n!/n^n', 'conv', 'ratio root integral'],
  ['100^n/n!', 'conv', 'ratio root integral'],
  ['n!/10^n', 'div', 'nth ratio root'],
  ['1/(n*ln(n))', 'div', 'integral'],
  ['1/(n*ln(n)^2)', 'conv', 'integral'],
  ['(2n)!/(4^n*(n!)^2)', 'div', 'compare'],
  ['nCr(2n,n)/5^n', 'conv', 'ratio root integral'],
  ['1-cos(1/n)', 'conv', 'compare'],
  ['(1-1/n)^(n^2)', 'conv', 'ratio root'],
  ['sin(n)/2^n', 'conv', 'root'],
  ['sin(n)/n^2', 'conv', 'absolute'],
  ['sin(n*pi/2)/n^2', 'conv', 'absolute'],
  ['ln(1+1/n)', 'div', 'integral'],
  ['0.99^n', 'conv', 'ratio root integral'],
  ['n', 'div', 'nth compare'],
  ['sin(n)', 'div', 'nth'],
  ['(1+1/n)^n', 'div', 'nth compare'],
])('Σ %s: %s by %s', (text, verdict, ids) => {
  // The ids must be listed in the order in which convergenceTests returns them, and an extra
  // deciding test fails the row too.
  expect(deciding(text).map((result) => `${result.id} ${result.verdict}`)).toEqual(
    ids.split(' ').map((id) => `${id} ${verdict}`),
  )
})

// The second column is the wrong answer. The terms of 10000000^n/n!, for instance, grow until n =
// 10⁷, beyond the last sampled scale of 10⁶, yet the series converges.
test.each([
  ['sin(n)/n', 'div'],
  ['1/n^1.001', 'div'],
  ['ln(1+1/n^1.001)', 'div'],
  ['1/(n+10^9)^2', 'div'],
  ['ln(n)^5/n^1.1', 'div'],
  ['10000000^n/n!', 'div'],
  ['n^10/1.000001^n', 'div'],
  ['sin(pi*n)', 'div'],
  ['0', 'div'],
  ['1/(n*ln(n)*ln(ln(n)))', 'conv'],
  ['1/((n+600)*ln(n))', 'conv'],
  ['1/n^2+10^(-8)/n', 'conv'],
  ['1/n^2+ln(1+1/n)', 'conv'],
  ['n!/1000000000^n', 'conv'],
  ['(-1)^n/(sqrt(n)+(-1)^n)', 'conv'],
  ['sin(n)^2/n', 'conv'],
  ['1/(n^2*sin(n)^2)', 'conv'],
  ['sin(n)/n^2+10^(-9)/n', 'conv'],
  ['(-1)^n/sqrt(n)+1/n', 'conv'],
])('no test calls Σ %s "%s"', (text, falsehood) => {
  expect(deciding(text).filter(({ verdict }) => verdict === falsehood)).toEqual([])
})

test('terms are summed past the overflow of their parts, and a missing one is named', () => {
  // In doubles n^n overflows from n = 144 and n! from 171, so most of these 400 terms cannot be
  // had by plain division.
  expect(partialSums(termOf('n!/n^n'), 1, 400).S.at(-1)).toBeCloseTo(1.879853862175, 11)
  expect(partialSums(termOf('cos(n*pi/2)/n'), 1, 3).a).toEqual([0, -0.5, 0])
  expect(firstUndefined(termOf('n!/n^n'), 1)).toBeNull()
  expect(firstUndefined(termOf('1/2^(2^n)'), 1)).toBeNull()
  expect(firstUndefined(termOf('1/(n^2-9)'), 1)).toBe(3)
  expect(firstUndefined(termOf('1/(n*ln(n))'), 1)).toBe(1)
  expect(firstUndefined(termOf('sqrt(10-n)'), 1)).toBe(11)
  expect(sequenceSummary(termOf('1/n'))).toEqual({ monotone: 'decreciente', min: 0.001, max: 1 })
})

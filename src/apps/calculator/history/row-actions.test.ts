import { expect, test } from 'vitest'
import type { CalcEntryResult, CalcHistoryEntry } from './entry.ts'
import { casLineOfEntry, plotTextOfEntry, reuseLatex } from './row-actions.ts'

const row = (kind: CalcHistoryEntry['kind'], linear: string, result: Partial<CalcEntryResult>) => ({
  id: '1',
  latex: '',
  linear,
  mode: 'exact' as const,
  angle: 'rad' as const,
  rev: 0,
  ...(kind && { kind }),
  result: { text: '', latex: '', numeric: '', approx: false, warnings: [], ...result },
})
const latex = String.raw

test.each([
  [
    'an antiderivative without its constant',
    row('cas', '', { latex: latex`\frac{x^{3}}{3} + C` }),
    latex`\frac{x^{3}}{3}`,
  ],
  [
    'the number e as a sign of its own',
    row('cas', '', { latex: latex`2 e^{x} \sec x` }),
    latex`2 \exponentialE^{x} \sec x`,
  ],
  ['solutions as their text', row('cas', '', { text: '{2}', latex: 'x = 2', store: '2' }), '2'],
  [
    'a number that is shown cut',
    row(undefined, '', { text: '9'.repeat(60), latex: latex`9.9\ldots` }),
    '9'.repeat(60),
  ],
  [
    'no number of more than 1000 digits',
    row(undefined, '', { text: '9'.repeat(1001), latex: latex`9.9\ldots` }),
    null,
  ],
  [
    'a function with a place for its argument',
    row(undefined, '', { assign: { key: 'f(x)', name: 'f', value: 'x^2' } }),
    latex`\mathrm{f}\left(#0\right)`,
  ],
])('reusing a result writes %s', (_, entry, written) => {
  expect(reuseLatex(entry)).toBe(written)
})

test.each([
  [row(undefined, 'f(x):=x^2', { assign: { key: 'f(x)', name: 'f', value: 'x^2' } }), 'x^2'],
  [row(undefined, 'y := 3', {}), '3'],
  [row('cas', 'diff(x^3, x)', { text: '3*x**2 + log(x)' }), '3*x^2 + ln(x)'],
  [row('cas', 'solve(x^2=4, x)', { text: '{-2, 2}' }), null],
  [row('op', 'regresión', { text: '…', plot: '2*x+1' }), '2*x+1'],
])('the graph of %o is that of %s', (entry, line) => {
  expect(plotTextOfEntry(entry)).toBe(line)
})

test.each([
  [row('op', 't(10)', { text: '0.9608', store: '0.96078188' }), '0.96078188'],
  [{ ...row(undefined, 'f(3)', {}), used: { 'f(x)': 'sin((x*tvDeg))' } }, '(sin((3)°))'],
  [row('op', 'divisores(4)', { text: '{1, 2, 4}' }), undefined],
  [{ ...row('cas', 'diff(a*x^2, x)', {}), used: { a: '-3' } }, 'diff((-3)*x^2, x)'],
  [{ ...row('cas', 'diff(a*x^2)', {}), used: { a: '5', x: '3' } }, 'diff((5)*x^2)'],
  [{ ...row('cas', 'diff(a^2)', {}), used: { a: '5' } }, 'diff(a^2)'],
  [{ ...row(undefined, '2*ab', {}), used: { ab: '3' } }, '2*(3)'],
  [{ ...row(undefined, 'f(a):=2ab', {}), used: { a: '1', b: '5' } }, 'f(a) := 2*a*(5)'],
  [{ ...row(undefined, 'g(a):=f(a)', {}), used: { a: '7', 'f(x)': 'x+a' } }, 'g(a) := ((a)+(7))'],
  [{ ...row(undefined, 'sen 30', {}), angle: 'deg' as const }, 'sin(30*pi/180)'],
])('%o is sent to the notebook as %s', (entry, line) => {
  expect(casLineOfEntry(entry, 'rad')?.expr).toBe(line)
})

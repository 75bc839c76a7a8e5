/*
 * Checks the three ways a history entry becomes input again: as one LaTeX value for the line, as
 * an expression to draw, and as a line with definitions for the notebook. A shared builder makes
 * entries whose result is mostly empty, so each table sets just the fields that decide its case.
 * Drawing goes through createRowActions with a stub bus and a real numeric engine; the other two
 * call the exported functions directly.
 */
import { expect, test, vi } from 'vitest'
import NumericEngine from '../../../engines/numeric/engine.ts'
import type { CalcEntryResult, CalcHistoryEntry } from './entry.ts'
import { casLineOfEntry, createRowActions, reuseLatex } from './row-actions.ts'

/**
 * The case's own result fields are spread last and win over the empty defaults. Without a kind the
 * key is left out of the entry altogether.
 */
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
    'an antiderivative without its constant, in brackets',
    row('cas', '', { latex: latex`\frac{x^{3}}{3} + C`, text: 'x**3/3 + C', store: 'x^3/3' }),
    latex`\left(\frac{x^{3}}{3}\right)`,
  ],
  [
    'the number e as a sign of its own',
    row('cas', '', { text: '2*e^x' }),
    latex`\left(2\cdot \exponentialE^{x}\right)`,
  ],
  ['the solution as a value', row('cas', '', { text: '{2}', latex: 'x = 2', store: '2' }), '2'],
  [
    'a number with all its digits',
    row(undefined, '', { text: '0.333', store: '0.3333333333333333' }),
    '0.3333333333333333',
  ],
  ['a vector as one', row(undefined, '', { text: '[1, 2]' }), latex`\left[1,\,2\right]`],
  [
    'a power of ten in brackets',
    row(undefined, '', { text: '1.5e-9' }),
    latex`\left(1.5\times10^{-9}\right)`,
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
  expect(reuseLatex(entry, 'rad')).toBe(written)
})

/**
 * The name is the first character of the key, so this suits names of one letter: f(t) gives f.
 * What is in used are the values from when the row was computed.
 */
const define = (key: string, value: string, used: Record<string, string> = {}) => ({
  ...row(undefined, `${key}:=${value}`, { assign: { key, name: key[0]!, value } }),
  used,
})
// Today's values win over those the row was computed with: f(t) was saved with a = 3, but a is -1
// now, so (-1) is drawn, over x and not t. The last answer is the exception: ans*x keeps its own
// 8, not the 2 of the state. An undefined line means that nothing may be drawn.
test.each([
  [define('f(x)', 'x^2'), 'x ^ 2'],
  [define('f(t)', 'a*t^2-4', { a: '3' }), '((-1) * (x) ^ 2 - 4)'],
  [define('f(x)', 'g(x)+1', { 'g(x)': 'x', a: '3' }), '((x) ^ 3) + 1'],
  [row(undefined, 'y := 3', {}), '3'],
  [{ ...row(undefined, 'ans*x', {}), used: { ans: '8' } }, '(8) * x'],
  [row('cas', 'diff(x^3, x)', { text: '3*x**2 + log(x)' }), '3 * x ^ 2 + ln(x)'],
  [row('cas', 'solve(x^2=4, x)', { text: '{-2, 2}' }), undefined],
  [row('op', 'regresión', { text: '…', plot: '2*x+1' }), '2*x+1'],
])('the graph of %o has the values of now: %s', async (entry, line) => {
  const drawn: unknown[] = []
  const bus = { emit: (name: string, { expr }: { expr: string }) => name === 'expr:plot' && drawn.push(expr) }
  const context = { bus, engines: { get: async () => new NumericEngine() }, toast() {} }
  const state = { vars: { a: '-1', 'g(x)': 'x^3', x: '7' }, ans: '2' }
  const run = createRowActions(context as never, { state } as never)
  // The action returns nothing to wait for, though plotting first awaits the engine; hence the
  // polling below.
  await run('plot', entry)
  await vi.waitFor(() => expect(drawn).toEqual(line === undefined ? [] : [line]))
})

// Here a is 5 now, whatever the row used, while ans stays that of the row. A definition gets its
// values written into it and sends none along, except for its own parameter: f(a) keeps its a and
// turns b into (6).
test.each([
  [row('op', 't(10)', { text: '0.9608', store: '0.96078188' }), '0.96078188', []],
  [{ ...row('cas', 'diff(a*x^2, x)', {}), used: { a: '-3' } }, 'diff(a*x^2, x)', ['a=5', 'x=7']],
  [{ ...row(undefined, '2*ab', {}), used: { ab: '3' } }, '2*ab', ['ab=3', 'a=5']],
  [{ ...row(undefined, 'ans+a', {}), used: { ans: '2', a: '3' } }, '(2)+a', ['a=5']],
  [{ ...row(undefined, 'f(a):=2ab', {}), used: { a: '1', b: '6' } }, 'f(a) := 2*a*(6)', []],
  [{ ...row(undefined, 'g(x):=a+h(x)', {}), used: { a: '7', 'h(x)': 'x+a' } }, 'g(x) := (5)+((x)+(5))', []],
  [{ ...row(undefined, 'sen 30', {}), angle: 'deg' as const }, 'sin(30*pi/180)', []],
])('%o is sent to the notebook as %s with the values of now: %j', (entry, line, names) => {
  const sent = casLineOfEntry(entry, { a: '5', x: '7' }, 'rad')
  expect(sent?.expr).toBe(line)
  // Sorted on both sides, since the order of the definitions does not matter.
  expect(sent?.defs?.map(({ name, body }) => `${name}=${body}`).sort()).toEqual(names?.sort())
})

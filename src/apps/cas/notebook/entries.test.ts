import { expect, test } from 'vitest'
import { requestFromText } from '../../../domain/cas-line/request.ts'
import type { CasRequest } from '../../../engines/engine.ts'
import { type CasEntry, collectRequestDefinitions, entryPlotText, remarksOn, termsGiven } from './entries.ts'

const entry = (req: CasRequest, more: Partial<CasEntry> = {}): CasEntry => ({
  id: JSON.stringify(req),
  input: '',
  req,
  status: 'running',
  ...more,
})
const define = (name: string, body: string) => requestFromText(`${name} := ${body}`)

test('a line uses the definitions that are still on their way before it, instead of older ones', () => {
  const entries = [
    entry(define('a', '1²'), { status: 'done' }),
    entry(define('a', '2')),
    entry(define('a', '3²')),
    entry(define('b', '5'), { cancelled: true }),
  ]
  const committed = ['a', 'b'].map((name) => ({ name, params: [], body: '0' }))
  expect(collectRequestDefinitions(entries, committed).map(({ name, body }) => [name, body])).toEqual([
    ['b', '0'],
    ['a', '2'],
    ['a', '3^2'],
  ])
})

test('after x1 = 4, x2 = 6 is about another name, and x2 + 1 stays refused', () => {
  const known = termsGiven([entry(requestFromText('x1 = 4'), { input: 'x1=4' })])
  const ask = (line: string) => requestFromText(line, known)
  expect([ask('x2 = 6').expr, ask('x2 + 1').invalid]).toEqual(['x2=6', 'No conozco «x2».'])
})

test.each([
  [{ op: 'define', name: 'f', params: ['t'], body: 't^2' }, 'f(t) = t^2', 'x^2'],
  [{ op: 'define', name: 'f', params: ['x', 'y'], body: 'x*y' }, 'f(x, y) = x*y', null],
  [{ op: 'evaluate' }, 'x^2 + 1', 'x^2 + 1'],
  [{ op: 'evaluate' }, 'sqrt(2)', null],
  [{ op: 'diff' }, 'log(x)', 'ln(x)'], // the engine's log is natural
  [{ op: 'transform' }, 't*exp(-t)', 'x*exp(-x)'], // drawn over t
  [{ op: 'solve' }, 'x', null],
  [{ op: 'evaluate' }, 'Matrix([[x, 1]])', null],
])('%o with the answer %s is drawn as %s', (req, text, plotted) => {
  const result = { ok: true as const, text, latex: '', steps: [], warnings: [] }
  expect(entryPlotText(entry(req, { status: 'done', result }))).toBe(plotted)
})

test.each([
  ['f(t) := a*t^2-4', 'f(t) = a*t^2 - 4', '(-1)*x^2-4'],
  ['p := a*x^2', 'p = a*x^2', '(-1)*x^2'],
  ['derivar(a*x^3)', '3*a*x^2', '3*(-1)*x^2'],
  ['v0*t+x*0', 't*v0', 'x*(20)'],
  ['a^2', 'a^2', 'x^2'],
])('the graph of %s has the values of now', (input, text, plotted) => {
  const result = { ok: true as const, text, latex: '', steps: [], warnings: [] }
  const now = Object.entries({ a: '-1', v0: '20', x: '7' }).map(([name, body]) => ({
    name,
    params: [],
    body,
  }))
  expect(entryPlotText(entry(requestFromText(input), { status: 'done', result }), now)).toBe(plotted)
})

test.each([
  ['sin t', 'sin(t)', 'sin(x*pi/180)'],
  ['cos^2(t)', 'cos(t)^2', '(cos(x*pi/180))^2'],
  ['2t', '2*t', '2*x'],
])('f(t) := %s in degrees keeps its meaning in the graph', (body, answer, plotted) => {
  const result = { ok: true as const, text: `f(t) = ${answer}`, latex: '', steps: [], warnings: [] }
  const req = requestFromText(`f(t) := ${body}`)
  expect(entryPlotText(entry(req, { status: 'done', angle: 'deg', result }))).toBe(plotted)
})

test.each([
  ['a = 2,5', '{5/2}', 'a := 2,5'],
  ['b=sqrt(2)', '{sqrt(2)}', 'b := sqrt(2)'],
  ['a=4', 'False', 'a := 4'], // a is 3
  ['y=2*x+1', '{(y - 1)/2}'],
  ['x=2*x-4', '{4}'],
  ['3=x', '{3}'],
  ['e=2', 'False'],
  ['V=4*R', '{3}'], // V is 12
  ['lambda=2*4', '{8}', 'λ := 2·4'],
])('the answer to %s looks stored, or not', (input, text, stores?: string) => {
  const result = { ok: true as const, text, latex: '', steps: [], warnings: [] }
  const remarks = remarksOn(entry(requestFromText(input), { input, result }), [
    { name: 'V', params: [], body: '12' },
  ])
  expect(remarks).toEqual(stores ? [expect.stringContaining(stores)] : [])
})

test.each([
  ['x(k+1) = x(k-1) + 6', 'x·(k+1)'],
  ['f(x+1) = f(x) + 2', 'con x entero'],
  ['P(n+1) = 6P(n)', '(n+1)!'],
  ['a(n+1) = 2a(n)'],
  ['x(n+1) = 6 - x(n+1)'],
  ['1.200*360', '1.2'],
  ['mcd(1.200, 360)'],
])('%s could mean something else, or not', (input, said?: string) => {
  const remarks = remarksOn(entry(requestFromText(input), { input }))
  expect(remarks).toEqual(said ? [expect.stringContaining(said)] : [])
})

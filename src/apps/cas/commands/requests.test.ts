/*
 * Checks that a filled-in form and a typed command lead to the same request. The examples go from
 * form to request, from there to text, and back through `requestFromText`; tables then settle how
 * arguments, commas, definitions and missing variables are read. Nothing is computed here: only
 * requests and texts are compared. The last test compares the shell's catalog with the commands
 * and the topics.
 */
import { expect, test } from 'vitest'
import { COMMANDS } from '../../../domain/cas-commands/catalog.ts'
import { catalogCommandText, requestToCommandText } from '../../../domain/cas-commands/command-text.ts'
import { readForm, requestFromText } from '../../../domain/cas-line/request.ts'
import type { CasRequest } from '../../../engines/engine.ts'
import { topicTaxonomy } from '../../../shell/home/topics.ts'
import catalog from '../catalog.ts'
import { buildCatalogRequest } from './requests.ts'

test('what a form asks for can also be typed', () => {
  for (const command of COMMANDS) {
    for (const { label, values } of command.examples) {
      const filled = command.fields.map(({ key, value = '' }) => [key, values[key] ?? value])
      const request = buildCatalogRequest(command, readForm(command, Object.fromEntries(filled), []))
      // Conditions may stand behind their equation.
      const { ics, ...asked } = request
      // `asked` is a copy, so the text below is still written from a `request` with separate
      // conditions, while the expected expression has them joined to it.
      if (ics) asked.expr += `, ${ics}`
      const defaults = {
        ...(asked.op === 'diff' && { order: 1 }),
        ...(asked.op === 'limit' && { dir: '+-' }),
      }
      // The defaults come first in the spread, so they only fill in an order or a side that the
      // text didn't state; whatever was read from it wins.
      const typed = { ...defaults, ...requestFromText(requestToCommandText(request)) }
      expect(typed, `${command.name}: ${label}`).toEqual(asked)
    }
  }
})

// An empty argument gives a plain evaluation with a message in `invalid`, and one argument too
// many gives one without. The `prog` rows keep their whole argument list in `expr`, commas and
// brackets included.
test.each([
  ['contar(PC, 6)', { op: 'comb', sub: 'count', expr: 'PC', n: '6' }],
  ['contar(, 10)', { op: 'evaluate', expr: 'contar(, 10)', invalid: expect.any(String) }],
  ['contar(C, 10, 3, 4)', { op: 'evaluate', expr: 'contar(C, 10, 3, 4)' }], // what has no place would be lost in silence
  ['progarit(a1=2, d=3, n=10)', { op: 'prog', sub: 'arith', expr: 'a1=2, d=3, n=10' }],
  ['progarit(a1=5, an=50, Sn=275)', { op: 'prog', sub: 'arith', expr: 'a1=5, an=50, Sn=275' }],
  ['termgeneral(1, [2, 3], 4)', { op: 'prog', sub: 'guess', expr: '1, [2, 3], 4' }],
  ['binomio((a+b)^2, termino, 2)', { op: 'comb', sub: 'binom', expr: '(a+b)^2', kind: 'termino', k: '2' }],
])('%s', (text, request) => {
  expect(requestFromText(text)).toEqual(request)
})

test('a request is written as the shortest command', () => {
  expect(catalogCommandText({ op: 'comb', sub: 'count', expr: 'PC', n: '6' })).toBe('contar(PC, 6)')
  expect(catalogCommandText({ op: 'complex_an', sub: 'unknown', expr: 'z' })).toBeNull()
  expect(requestToCommandText({ op: 'limit', expr: '1/x', var: 'x', point: '0', dir: '+-' })).toBe(
    'limit(1/x, x, 0)',
  )
  expect(requestToCommandText({ op: 'transform', kind: 'z', expr: 'n', var: 'n' })).toBe('ztrans(n, n)')
})

// The same key and the same comma are read by command: a decimal sign for `contorno`, a separator
// between two numbers for `contar`.
test.each([
  ['contorno', 'r', '1,5', '1.5'],
  ['contar', 'r', '3,2', '3, 2'],
])('in the form %s, the %s %s is %s', (name, key, typed, read) => {
  const command = COMMANDS.find((command) => command.name === name)!
  expect(readForm(command, { [key]: typed }, [])[key]).toBe(read)
})

// What surrounds a comma decides too: `2x=5,5` is one equation with 5.5, while `x+y=5,2x-y=1` is
// two equations. A dot before three digits groups thousands, so `1.200` is 1200.
test.each([
  ['det', '[[0,5; 2],[3; 4]]', '[[0.5, 2], [3, 4]]'],
  ['factorint', '5.040', '5040'],
  ['mcd', '1.200, 360', '1200, 360'],
  ['mcm', '1,5x; 3x^2', '1.5*x, 3*x^2'],
  ['resolver', '2x=5,5', '2*x=5.5'],
  ['resolver', 'x+y=5,2x-y=1', 'x+y=5, 2*x-y=1'],
  ['edo', "y'=0,5y", "y'=0.5*y"],
])('a comma in the form %s: %s is %s', (name, typed, expr) => {
  const command = COMMANDS.find((command) => command.name === name)!
  expect(readForm(command, { expr: typed }, [])).toMatchObject({ expr })
  // The typed line must agree with the form on each row, or the same text would mean different
  // things in the two places.
  expect(requestFromText(`${name}(${typed})`)).toMatchObject({ expr })
})

test('a definition needs a name', () => {
  const define = COMMANDS.find(({ op }) => op === 'define')!
  expect(buildCatalogRequest(define, { head: 'f(x, y)', body: 'x*y' })).toEqual({
    op: 'define',
    name: 'f',
    params: ['x', 'y'],
    body: 'x*y',
  })
  // A name has to begin with a letter, so `2f` yields no name and the message comes back in place
  // of `name` and `params`.
  expect(buildCatalogRequest(define, { head: '2f', body: 'x' }).invalid).toBe(
    'Nombre no válido: usa f(x) o a.',
  )
})

test('a definition whose name is left alone is about the letter of its formula', () => {
  const define = COMMANDS.find(({ op }) => op === 'define')!
  // `f(x)` is the preset head here, so it counts as untouched: the body `t^2` turns it into
  // `f(t)`, hence the parameter `t`. A head that differs from the preset, like `f(x, y)` above, is
  // kept as written.
  expect(buildCatalogRequest(define, { head: 'f(x)', body: 't^2' })).toMatchObject({
    name: 'f',
    params: ['t'],
  })
})

test.each<[CasRequest, string]>([
  [{ op: 'diff', expr: 'a*u^2', order: 3 }, 'diff(a*u^2) de orden 3'],
  [{ op: 'diff', expr: 'a*u^2', point: '2' }, 'diff(a*u^2) en 2'],
  [{ op: 'limit', expr: 'sin(u)/u', point: '0', dir: '+' }, 'limit(sin(u)/u) en 0 por la derecha'],
  [{ op: 'series', expr: 'sin(u)', point: '0', order: 3 }, 'series(sin(u)) en 0 de orden 3'],
  [{ op: 'summation', expr: 'n^2', lower: '1', upper: '5' }, 'suma(n^2) desde 1 hasta 5'],
])('a request without a variable is typed without one: %o', (request, text) => {
  // Without a variable the positions of a call would shift, so point, side, order and bounds are
  // named in words; the next line reads them back without inventing a variable.
  expect(requestToCommandText(request)).toBe(text)
  expect(requestFromText(text)).toEqual(request)
})

test('the catalog of the shell shows every command under a topic that exists', () => {
  const topics = topicTaxonomy.flatMap(({ id, sub }) => sub.map((topic) => `${id}/${topic.id}`))
  const commands = catalog.filter((record) => record.kind !== 'app')
  // A set drops duplicates, so two commands of the same name would make it smaller than
  // `COMMANDS`.
  expect(new Set(commands.map(({ name }) => name)).size).toBe(COMMANDS.length)
  for (const { name, category, sub } of commands) expect(topics, name).toContain(`${category}/${sub}`)
})

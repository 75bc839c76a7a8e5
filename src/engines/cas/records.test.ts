/*
 * Checks both directions of the exchange with the algebra engine: what buildCasRequest sends and
 * what normalizeCasResult makes of complete, partial, failed and broken answers.
 */
import { expect, test } from 'vitest'
import { buildCasRequest, normalizeCasResult } from './records.ts'

test('requests leave out what says nothing', () => {
  // An empty string, null and NaN all count as saying nothing; a list is converted element by
  // element.
  const fields = { expr: 'π·x', var: 'x', lower: '', upper: null, order: Number.NaN, point: ['√2', '0'] }
  expect(buildCasRequest('limit', fields)).toEqual({
    op: 'limit',
    expr: 'pi*x',
    var: 'x',
    point: ['sqrt(2)', '0'],
  })
})

test('answers become records that callers can rely on', () => {
  expect(normalizeCasResult('{"ok":true}')).toEqual({
    ok: true,
    text: '',
    latex: '',
    steps: [],
    warnings: [],
  })
  // The number turns into text, the step that is no object and the empty warnings fall out, and
  // the unknown field plot passes through.
  const answer = {
    ok: true,
    text: 5,
    numeric: false,
    steps: [{ title: 'a', why: '' }, 'no'],
    warnings: ['w', null, ''],
    plot: {},
  }
  expect(normalizeCasResult(answer)).toEqual({
    ok: true,
    text: '5',
    latex: '',
    numeric: undefined, // false means that there is no decimal value
    steps: [{ title: 'a', latex: '' }],
    warnings: ['w'],
    plot: {},
  })
  // Only names between « and » get Greek signs, and a failed answer loses its steps but keeps its
  // warnings.
  const failed = { ok: false, error: 'No existe «DeltaT».', steps: [{ title: 'a' }], warnings: ['w'] }
  expect(normalizeCasResult(failed)).toEqual({
    ok: false,
    error: 'No existe «ΔT».',
    steps: [],
    warnings: ['w'],
  })
  expect(normalizeCasResult('{"ok":')).toMatchObject({
    ok: false,
    error: 'Respuesta inválida del motor CAS.',
  })
  expect(normalizeCasResult(null)).toMatchObject({ ok: false, error: 'Respuesta vacía del motor CAS.' })
})

// The last row holds only ASCII and the degree sign, so it skips the conversion altogether.
test.each([
  ['|x−1|+|y|', 'Abs(x-1)+Abs(y)'],
  ['√2x−√(x+1)', 'sqrt(2)*x-sqrt(x+1)'],
  ['f″(x) ≤ ∞', "f''(x) <= oo"],
  ['−1.5×10⁻⁷', '-1.5*10^(-7)'],
  ['|x| ≥', '|x| ≥'],
  ['Tx = T*cos(30°)', 'Tx = T*cos(30°)'],
])('a saved request for %s is read', (saved, expr) => {
  expect(buildCasRequest('evaluate', { expr: saved })).toEqual({ op: 'evaluate', expr })
})

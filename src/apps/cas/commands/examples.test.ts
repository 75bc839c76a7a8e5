/*
 * Runs the examples of all commands through the real algebra engine and compares the answers with
 * known ones. Each example is filled in like a form, turned into a request and run; its answer is
 * then written as LaTeX, read back and evaluated again, which must mean the same as the text it
 * came from. A second table checks forms in which some letters already have values.
 */
import { expect, test } from 'vitest'
import { COMMANDS } from '../../../domain/cas-commands/catalog.ts'
import { latexToCasText } from '../../../domain/cas-line/read-latex.ts'
import { readForm } from '../../../domain/cas-line/request.ts'
import { loadAlgebra } from '../../../engines/cas/in-node.ts'
import type { CasResult } from '../../../engines/engine.ts'
import { readAnswer } from '../../../engines/numeric/formula.ts'
import { asTyped } from '../../../engines/text/command-bridge.ts'
import { casTextToLatex } from '../line/answer-latex.ts'
import { ANSWERS, AT } from './example-answers.ts'
import { buildCatalogRequest } from './requests.ts'

const { default: Algebra } = await loadAlgebra()
const algebra = new Algebra()

const examples = COMMANDS.flatMap((command) =>
  command.examples.map(({ label, values }, at) => {
    const filled = command.fields.map(({ key, value = '' }) => [key, values[key] ?? value])
    const request = buildCatalogRequest(command, readForm(command, Object.fromEntries(filled), []))
    // Answers are paired with examples by position, so an example put in between needs its answer
    // at the same place in `ANSWERS`.
    return [command.name, label, request, ANSWERS[command.name]?.[at]] as const
  }),
)

test.each(examples)(
  '%s: the answer to %s is right, and its formula is read back',
  async (_, __, request, expected) => {
    const answer = await algebra.run(request)
    const text = answer.ok ? answer.text : answer.error
    if (typeof expected === 'string') expect(text).toBe(expected)
    else {
      // The names in `AT` become the parameters of the formula, and its values are passed in the
      // same order below.
      const formula = readAnswer(text, Object.keys(AT))
      const right = typeof expected === 'function' ? expected(AT) : (expected ?? Number.NaN)
      // An unreadable formula or a missing expected answer becomes NaN, which is not less than any
      // bound, so the test fails.
      const error = Math.abs((formula.ok ? formula.fn(...Object.values(AT)) : Number.NaN) - right)
      // The tolerance is relative above 1 and absolute below: 1e-6 for an answer of 1000, 1e-9 for
      // one of 0.001.
      expect(error, text).toBeLessThan(1e-9 * Math.max(1, Math.abs(right)))
    }

    const latex = casTextToLatex(asTyped(text))
    if (!latex) return // in words
    const read = latexToCasText(latex, [])
    // The engine evaluates no lists and no unknown f(x); those are compared as they are written. λ and matrices have two spellings.
    const meaning = (answer: CasResult, text: string) =>
      (answer.ok ? answer.text : text)
        .replace(/[\s*]/g, '')
        .replace(/lamda/g, 'lambda')
        .replace(/Matrix\((.*?)\)/g, '$1')
    expect(meaning(await algebra.evaluate(read), read)).toBe(meaning(await algebra.evaluate(text), text))
  },
  90_000,
)

test.each([
  ['derivar', { expr: 't^2' }, '2*t'],
  ['derivar', { expr: 'a*u^2', order: 'd' }, '6'],
  ['taylor', { expr: 'sin(a*u)', order: 'd' }, '3*u'],
  ['limite', { expr: 'sin(a*u)/u' }, '3'],
  ['fracciones', { expr: '1/(u^2-a^2)' }, '-1/(6*(u + 3)) + 1/(6*(u - 3))'],
  ['suma', { expr: 'n^2', upper: '5' }, '55'],
  ['suma', { expr: 'c', upper: '5' }, '5*c'],
  ['suma', { expr: 'i^2', upper: '10' }, '385'], // no imaginary unit
  ['ilaplace', { expr: 'a/(p^2+a^2)' }, 'sin(3*t)'],
  ['laplace', { expr: 'a*u' }, '3/s^2'],
  ['ecuacioncomb', { expr: 'C(x,2)=45' }, '{10}'],
])('the form %s with %o takes the letter without a value for its variable', async (name, typed, expected) => {
  const command = COMMANDS.find((command) => command.name === name)!
  // With a = 3 and d = 2, `a*u^2` with order `d` is the second derivative of 3u², so 6.
  const defs = Object.entries({ a: '3', d: '2' }).map(([name, body]) => ({ name, params: [], body }))
  const presets = Object.fromEntries(command.fields.map(({ key, value = '' }) => [key, value]))
  // What is typed overrides the presets, but a preset variable stays among the values, so the
  // request builder has to notice that the expression doesn't use it.
  const request = buildCatalogRequest(command, readForm(command, { ...presets, ...typed }, defs))
  expect(await algebra.run(request, { defs })).toMatchObject({ text: expected })
})

/*
 * Checks that a typed formula compiles in its one variable, θ included, or is refused with a
 * sentence naming the extra letter.
 */
import { expect, test } from 'vitest'
import { compileInVariable } from './math-text.ts'

test('a function of one variable takes θ for it, and names the letter that is too much', () => {
  expect(compileInVariable('2sen(θ)·π')).toMatchObject({ casText: '2*sin(x)*pi' })
  expect(compileInVariable('t^2 + a')).toEqual({ ok: false, error: 'Sobra la letra «a»: usa solo x.' })
  const square = compileInVariable('t^2', 't')
  expect(square.ok && square.fn(3)).toBe(9)
})

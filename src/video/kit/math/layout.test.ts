/*
 * Checks formula layout through the parts it yields, first their order and signs, then their
 * positions, on a stub canvas with fixed letter widths.
 */
import { expect, test } from 'vitest'
import type { Ctx } from '../canvas.ts'
import { vtLayoutTex } from './layout.ts'
import { unknownCommands } from './parse.ts'

/** Every letter is half an em wide. */
const ctx = {
  save() {},
  restore() {},
  // Glyphs are measured at size 100, so 50 a character comes to 0.5 em.
  measureText: (text: string) => ({ width: 50 * text.length }),
} as unknown as Ctx
const parts = (tex: string) => vtLayoutTex(ctx, tex).p

test.each([
  ["y''+4y", 'y ′ ′ + 4 y'],
  ["y'^2", 'y ′ 2'],
  ['\\binom{5}{2}', '( 5 2 )'],
  ['\\frac12', '1 barra 2'],
  ['2{,}0061,x', '2,0061 , x'],
  ['\\mathcal{L}\\{f\\}', 'L { f }'],
  ['\\text{si y solo si}', 'si y solo si'],
  ['\\left(0,1\\right]', '( 0 , 1 ]'],
  ['\\begin{pmatrix}1&2\\\\3&4\\\\\\end{pmatrix}', '( 1 2 3 4 )'],
  ['\\frac{1}{\\sqrt{x', '1 barra raiz x'],
])('%s is written %s', (tex, signs) => {
  expect(
    parts(tex)
      .map(({ t, tipo }) => t ?? tipo)
      .join(' '),
  ).toBe(signs)
  // The set is shared by all cases and not emptied between them, so one unknown command also fails
  // the cases after it.
  expect([...unknownCommands]).toEqual([])
})

test('primes stand side by side, and a minus is set close only where it is a sign', () => {
  const [, first, second] = parts("y''")
  expect(second!.x).toBeGreaterThan(first!.x)
  expect(parts('-x')[1]!.x).toBe(0.5)
  // Without room around the minus, `b` would stand at 0.5 + 0.02 + 0.5 = 1.02.
  expect(parts('a-b')[2]!.x).toBeGreaterThan(1.4)
})

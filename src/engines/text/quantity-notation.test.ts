/*
 * Draws typed lines as LaTeX, passes them through `withQuantities` and compares: concentrations
 * become names, other brackets come back as drawn, and ambiguous lines throw.
 */
import { expect, test } from 'vitest'
import { withQuantities } from './quantity-notation.ts'
import { drawLine } from './text-to-latex.ts'

const named = (line: string, defined?: string[]) =>
  withQuantities(drawLine(line).latex, defined).replace(/ +/g, ' ')

// [Fe^3+] loses its caret and final sign and becomes c_Fe3, so it stays apart from c_Fe2.
test.each([
  ['v = k[A]^2[B]', 'v=k\\cdot c_{A}^{2}\\cdot c_{B}'],
  ['K = [Fe^3+]/[Fe^2+]', 'K=\\frac{ c_{Fe3}}{ c_{Fe2}}'],
  ['pH = -log[HA]', 'pH=-\\log\\left( c_{HA}\\right)'],
  ['[A] := 0,5', ' c_{A}:=0,5'],
])('%s has names for its concentrations', (line, latex) => {
  expect(named(line)).toBe(latex)
})

test.each([
  '5·[18 : 3 − 2] = 20',
  '[a + b]·2 = 6',
  '[A + B]·2 = 6',
  'x = [1, 2]',
  '[A][X] = [B]',
  'det([A]) = 3',
  '[[1,2],[3,4]]·[X] = [B]',
  '2·[A]',
  'Δ = b^2 - 4ac',
  'x = (-b + √Δ)/(2a)',
])('%s keeps its brackets', (line) => {
  expect(named(line)).toBe(drawLine(line).latex)
})

test('a name with a value stands in any line, and one in brackets keeps its own', () => {
  expect(named('2·[A]', ['c_A'])).toBe('2\\cdot c_{A}')
  expect(named('v = [A]', ['A'])).toBe('v=\\left[A\\right]')
})

// Each fails for its own reason: Δ before a parenthesis, [A]t beside [A]0, and A and A- both
// claiming c_A.
test.each(['ΔH = ΔU + Δ(PV)', '[A]t = [A]0 - kt', '[A] + [A-] = c'])('%s is refused', (line) => {
  expect(() => named(line)).toThrow()
})

/*
 * Checks the identity, order, operations and size limits of finite sets. Most cases compare the
 * printed form, which also fixes the order of the elements.
 */
import { expect, test } from 'vitest'
import { compareSetValues, FiniteSet, type SetValue } from './finite-set.ts'

const set = (...elements: SetValue[]) => new FiniteSet(elements)

test('elements are equal when they are built alike, and only then', () => {
  expect(set(1, '1', [1], 1).size).toBe(3)
  expect(set(set(1, 2), set(2, 1)).size).toBe(1)
  expect(set(['a,b'], ['a', 'b']).size).toBe(2)
  expect(set(['a', "'b"], ["a,'", 'b']).size).toBe(2)
  // The two numbers differ in their last bits and stay two elements, though twelve digits print
  // both as 0.3.
  expect(set(0.1 + 0.2, 0.3).toString()).toBe('{0.3, 0.3}')
})

test('every kind of element has its place', () => {
  const mixed = set('b', 3, [1, 2], 'a10', 'a9', set())
  expect(mixed.toString()).toBe('{3, a9, a10, b, (1, 2), ∅}')
  // Numeric collation ranks these two as equal, so the plain string comparison has to separate
  // them.
  expect(compareSetValues('a01', 'a1')).not.toBe(0)
})

test('operations', () => {
  const [a, b] = [set(1, 2, 3), set(2, 3, 4)]
  expect([a.union(b), a.inter(b), a.minus(b), a.sym(b)].map(String)).toEqual([
    '{1, 2, 3, 4}',
    '{2, 3}',
    '{1}',
    '{1, 4}',
  ])
  // Smaller sets come first, whatever order the masks built them in.
  expect(set(1, 2).power().toString()).toBe('{∅, {1}, {2}, {1, 2}}')
  expect(set(1, 2).product(set('x')).toString()).toBe('{(1, x), (2, x)}')
})

test('what would be too large is refused', () => {
  const numbers = (count: number) => new FiniteSet(Array.from({ length: count }, (_, i) => i))
  // 141 · 142 = 20022 is just over the limit.
  expect(() => numbers(141).product(numbers(142))).toThrow('El producto tendría 20022 pares (máximo 20000).')
  expect(() => numbers(15).power()).toThrow(
    '𝒫 de un conjunto de 15 elementos tiene 2^15 subconjuntos (máximo 2^14).',
  )
})

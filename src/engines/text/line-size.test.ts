/*
 * Runs `oversize` on lines made by repetition: ordinary nesting and length give null, while
 * runaway nesting or length gives a message matching the pattern.
 */
import { expect, test } from 'vitest'
import { oversize } from './line-size.ts'

// The long sum has 4001 signs, just within the 5000 allowed.
test.each([
  ['brackets that people write', `${'('.repeat(24)}1${')'.repeat(24)}`, null],
  ['a long sum', `${'1+'.repeat(2000)}1`, null],
  ['many brackets one after the other', '(1)'.repeat(1000), null],
  ['brackets without end', `${'('.repeat(1000)}1${')'.repeat(1000)}`, /anidados/],
  ['roots without end, as a formula', `${'\\sqrt{'.repeat(1000)}1${'}'.repeat(1000)}`, /anidados/],
  ['a book', `${'1+'.repeat(50_000)}1`, /demasiado larga/],
])('the size of a line: %s', (_, line, refusal) => {
  refusal ? expect(oversize(line)).toMatch(refusal) : expect(oversize(line)).toBeNull()
})

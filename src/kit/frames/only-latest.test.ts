import { expect, test } from 'vitest'
import { surplusOf } from './only-latest.ts'

/** Writes into fields that may hold only so many values, and gives the names of those that do at the end. */
function leftAfter(writes: string, most: number, example = '') {
  let given = [...example]
  let written: string[] = []
  for (const name of writes) {
    written = [...written.filter((one) => one !== name), name]
    if (!given.includes(name)) given.push(name)
    const surplus = surplusOf(given, written, most)
    given = given.filter((one) => !surplus.includes(one))
  }
  return given.sort().join('')
}

test.each([
  ['A', 'Aab'],
  ['Ac', 'Aac'],
  ['abcA', 'Abc'],
  ['abCabA', 'Aab'],
  ['abaC', 'Cab'], // a slip mended begins no other problem
])('over the example abc, somebody writes %s, and %s counts', (writes, left) => {
  expect(leftAfter(writes, 3, 'abc')).toBe(left)
})

test.each([2, 3])('whatever %d data the last problem had, those of the next one count', (most) => {
  const choices = (from: string, size: number): string[] =>
    size
      ? [...from].flatMap((name, at) => choices(from.slice(at + 1), size - 1).map((more) => name + more))
      : ['']
  const problems = choices('ABCabc', most)
  for (const first of problems) {
    for (const second of problems) expect(leftAfter(first + second, most), first + second).toBe(second)
  }
})

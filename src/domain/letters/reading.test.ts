/*
 * Checks how letters written together in a line are split into names and products. One table reads
 * lines against the book formulas, another against three small formulas with hints of what is
 * asked or given, and the last test reads the book formulas themselves back.
 */
import { expect, test } from 'vitest'
import { FORMULAS } from './books.ts'
import { Formulas, lettersIn, wordsIn } from './formulas.ts'
import { readLetters, type Said } from './reading.ts'

/** F_R and m·a for FR = ma, and what else it may be */
const read = (line: string, said?: Said, formulas?: Formulas) =>
  [...readLetters(line, said, formulas)]
    .map(([, { names, other }]) =>
      [names, other ?? []]
        .map((all) => all.join('·'))
        .join('?')
        .replace(/\?$/, ''),
    )
    .join(' ')

test.each([
  // in other lines than the formulas have
  ['500 = FR + ma', 'FR m·a'],
  ['mA·vA − mB·vB = 3mC·vC', 'mA vA mB vB mC vC'],
  ['xA = vAt + 20; xB = 80 − vBt', 'xA xB vA·t vB·t'],
  ['PTV = 3nTRT', 'PT·V nT·R·T'],
  ['I = IR1 + IR2 + IR3', 'IR1 IR2 IR3'],
  ['3ab + 2bc = 5ac', 'a·b b·c a·c'],
  ['apx + b = 0', 'a·p·x'],
  ['3bz + 2 = 5', 'b·z'],
])('the letters of %s', (line, names) => {
  expect(read(line)).toBe(names)
})

/**
 * FR is one name in the first formula and F·R in the second, so hints or the other letters must
 * decide.
 */
const formulas = new Formulas(['F_R = ma', 'W = FR', 'PV = nRT'])

// In 20 = FR + K, F·R costs about 0.61 and FR 0.875; the gap is under DOUBT, so both are printed,
// the cheaper first.
test.each<[string, Said, string]>([
  ['FR = ma', {}, 'FR m·a'],
  ['FR = 5', { asked: 'R' }, 'F·R'],
  ['W = 3FR', { given: new Set(['FR']) }, 'FR'],
  ['RSV = K/V', { given: new Set(['R', 'V']) }, 'RSV'],
  ['Zm = Zv + Zq/n', { given: new Set(['Z']) }, 'Zm Zv Zq'],
  ['20 = FR + K', {}, 'F·R?FR'],
  // no formula has such words
  ['zqx = 3', {}, ''],
])('%s, where %j', (line, said, names) => {
  expect(read(line, said, formulas)).toBe(names)
})

test('each formula is read as it stands', () => {
  const lines = FORMULAS.split('\n').filter((line) => line && !line.startsWith('#'))
  const misread = lines.filter((line) => {
    // Index marks go, so F_R is read as FR and v_(max)t as vmaxt.
    const readings = readLetters(lettersIn(line.replace(/_\(([^)]*)\)|_/g, '$1')))
    return wordsIn(line).some((names) => {
      // Words without a reading, such as single letters, fall back to their own names and count as
      // read correctly.
      const { names: read = names, other } = readings.get(names.join('')) ?? {}
      return other || read.join() !== names.join()
    })
  })
  // Books have both.
  expect(misread).toEqual(['ma = 20', 'm_a = 20', 'vt = 30', 'v_t = 30', 'M = Ci(1+i)^n', 'M = C_i(1+i)^n'])
})

/*
 * Runs the answer builders on the listed examples and on small hand-made states, and looks for
 * fragments in the text of their blocks. Most cases go through `answer`, which lays the given
 * fields over a restored default state, so a case names just what matters to it. Field readers run
 * directly on the state's text, and their errors reach the test. The last cases look at the Venn
 * helpers' own results as well as their text.
 */
import { expect, test } from 'vitest'
import { textOf } from '../../../kit/frames/kit/blocks-text.ts'
import {
  FUNCTION_EXAMPLES,
  INTERVAL_EXAMPLES,
  LAWS,
  OPERATION_EXAMPLES,
  RELATION_EXAMPLES,
  VENN_EXAMPLES,
} from '../examples.ts'
import { type SetsState, setsSchema } from '../state.ts'
import { functionAnswer } from './functions.ts'
import { intervalAnswer } from './intervals.ts'
import { lawAnswer, unionAnswer, valueAnswer } from './operations.ts'
import type { SetsAnswer } from './parts.ts'
import { relationAnswer } from './relations.ts'
import { vennOf, withRegions } from './venn.ts'

/**
 * `vennOf` returns names and labels besides its blocks; taking `about` lets it stand in the same
 * table as the other builders.
 */
const venn: SetsAnswer = (state, read) => vennOf(state, read).about

function answer(build: SetsAnswer, fields: object): string {
  const state: SetsState = { ...setsSchema.restore({}), ...fields }
  // Nothing is caught here, which the `toThrow` case below relies on.
  return textOf(build(state, (key, reader) => reader(state[key] as string)))
}

// The fragments are matched to the examples by position, in the key order of each examples object.
// A new example needs its fragment at the same place in the list.
test.each<[SetsAnswer, Record<string, object>, string[]]>([
  [
    valueAnswer,
    OPERATION_EXAMPLES,
    ['{7, 11}', '{1, 3, 5, 8, 10, 12}', 'cardinal 8', '(3, b)}', '{12, 15, 18}', 'Verdadero', 'Verdadero'],
  ],
  [venn, VENN_EXAMPLES, ['1 de 4', '(Aᶜ ∩ Bᶜ)', '2 de 8', '4 de 8', '= {1, 4, 6, 8, 10, 12}', '10 de 16']],
  [
    intervalAnswer,
    INTERVAL_EXAMPLES,
    [
      '{−5} ∪ (1, 3)',
      '(−∞, 0) ∪ [1, 2] ∪ (4, ∞)',
      '[0, 3] ∪ (5, 10]',
      '(−1, 0) ∪ (0, 3]',
      '(3/2, π]',
      '3 componentes',
    ],
  ],
  [
    relationAnswer,
    RELATION_EXAMPLES,
    [
      'Supremo | 6',
      '3 clase(s)',
      'Es un orden total',
      'No es retículo',
      '(a, b) y (b, c) están, pero (a, c) no',
      '(1, 4) y (4, 1) están',
    ],
  ],
  [
    functionAnswer,
    FUNCTION_EXAMPLES,
    [
      '(4, 4)}\nPrimero',
      'f(2) = f(3) = 4',
      '{0, 1, 4}',
      'c ∈ B no tiene preimagen',
      'f(4) = 5 no está',
      'dos imágenes',
    ],
  ],
])('every example gives its result: %#', (build, examples, texts) => {
  // Catches an example added without a fragment, before `texts[at]` could be undefined.
  expect(Object.keys(examples)).toHaveLength(texts.length)
  for (const [at, fields] of Object.values(examples).entries())
    expect(answer(build, fields)).toContain(texts[at])
})

// In the first two rows U is the union of A = {1, 2} and B = {3}; the 1..5 written in the
// expression does not widen it. The last row draws x from B, so no universe is needed and the
// empty `told` stands for no note.
test.each([
  ['Aᶜ', 'B = {3}', 'se toma la unión de todos: U = {1, 2, 3}'],
  ['{1..5} ∩ {x | x > 3}', 'B = {3}', 'se toma la unión de todos: U = {1, 2, 3}'],
  ['{1..5} ∩ B', 'B = {x | x > 1}', 'de los conjuntos definidos antes'],
  ['|A U {x ∈ B | x > 2}|', 'B = {3}', ''],
])('without U, %s with %s tells of the universe that is taken', (expr, B, told) => {
  const text = answer(valueAnswer, { defs: `A = {1, 2}\n${B}`, expr })
  expect(text).toContain(told || 'Resultado')
  // Checks the note's absence as well: "Sin U" may appear exactly where a text is expected.
  expect(text.includes('Sin U')).toBe(told !== '')
})

test('beside decimal commas it is said that {0,5} is 0 and 5', () => {
  const told = (ivExpr: string) =>
    answer(intervalAnswer, { ivDefs: '', ivExpr }).includes('se lee como 0 y 5')
  // The first has decimals beside the braces, so {0,5} is doubtful. In the second, [-1,5] runs
  // from −1 to 5 and holds no decimal. In the third, the semicolon already settles how {0,5; 1} is
  // read.
  expect(['[-1,5; 2,5] ∩ {0,5}', '[-1,5] ∩ {0,5}', '[-1,5; 2,5] ∩ {0,5; 1}'].map(told)).toEqual([
    true,
    false,
    false,
  ])
})

test('a name that cannot be read is refused only where it is used', () => {
  // The definition of M fails to read while A stays usable, so the first expression gives [0, 4)
  // and the second throws with M's error.
  const ivDefs = 'M = {x | x^2 < 9}\nA = [0, 2)'
  expect(answer(intervalAnswer, { ivDefs, ivExpr: 'A ∪ [1, 4)' })).toContain('[0, 4)')
  expect(() => answer(intervalAnswer, { ivDefs, ivExpr: 'A ∪ M' })).toThrow('M: ')
})

test('pairs without a set are on their own elements, and a function of them on the first', () => {
  // The elements a and b are taken from the pairs, which relate each to both, hence a single
  // class.
  expect(answer(relationAnswer, { relA: '', relRule: '(a,b), (b,a), (a,a), (b,b)' })).toContain(
    'Es de equivalencia: 1 clase(s)',
  )
  expect(answer(functionAnswer, { funA: '', funB: '', funRule: '1→a, 2→a' })).toContain('Es función')
})

test('it is said what mod reduces, where a whole sum may be meant', () => {
  // In "2x + 1 mod 5" the remainder applies to the 1 alone, so the note is due. The other rules
  // have parentheses or no sum and must stay without it.
  const told = (funRule: string) => answer(functionAnswer, { funA: '{0..4}', funB: '', funRule, funG: '' })
  expect(told('2x + 1 mod 5')).toContain('Para toda la suma, escribe (2x + 1) mod 5.')
  for (const rule of ['(2x + 1) mod 5', '2x mod 5', '1 + (x mod 5)'])
    expect(told(rule)).not.toContain('«mod»')
})

test('each listed law holds, and what is none is refuted by an element', () => {
  // The name is passed to `expect` so that a failure tells which law broke.
  for (const [name, lawL, lawR] of LAWS)
    expect(answer(lawAnswer, { lawL, lawR }), name).toContain('Es una ley')
  expect(answer(lawAnswer, { lawL: 'A − (B ∩ C)', lawR: '(A − B) ∪ (A − C)' })).toContain(
    'Es una ley A − (B ∩ C) = (A − B) ∪ (A − C):',
  )
  // The element is in A and C but not in B, so the right side has it and the left lacks it. The
  // message must name the right side first.
  const text = answer(lawAnswer, { lawL: 'A − (B ∪ C)', lawR: 'A − B' })
  expect(text).toContain('No es una ley Un elemento x con x ∈ A, x ∉ B, x ∈ C está en A − B pero no en')
})

test('a union is counted from cardinals and from the sets, with the same total', () => {
  // `false` counts from the `cards` field, left at its default, and `true` from the sets: 20 + 15
  // − 5 = 30.
  const [typed, own] = [false, true].map((countsSets) =>
    answer(
      unionAnswer(() => countsSets),
      { defs: 'A = {1..20}\nB = {16..30}' },
    ),
  )
  expect(typed).toContain('Total: 30')
  expect(own).toContain('Total: 30\nComprobación directa: |A ∪ B| = 30.')
})

test('a set that leaves its universe is counted whole, with a warning', () => {
  // 6 lies outside U = {1..5}. The list of sets also names U and repeats A, yet one circle for A
  // must remain.
  const state = {
    ...setsSchema.restore({}),
    defs: 'U = {1..5}\nA = {4, 6}',
    vennExpr: 'A',
    vennSets: 'A, U, A',
  }
  const { names, labelOf, about } = vennOf(state, (key, reader) => reader(state[key] as string))
  // Region 1 is the inside of A, and its label keeps the 6.
  expect([names, labelOf(1).text]).toEqual([['A'], '4,6'])
  expect(textOf(about)).toContain('A se sale de U')
})

test('an expression of chosen regions keeps the diagram that it was made in', () => {
  // Bit 0 of a region number stands for A, so 1, 3, 5 and 7 together are all of A. The expression
  // "A" no longer mentions B and C, so the sets are returned too; "A ∩ B" names both of its sets
  // and needs no list.
  expect(withRegions([1, 3, 5, 7], ['A', 'B', 'C'])).toEqual({ vennExpr: 'A', vennSets: 'A, B, C' })
  expect(withRegions([3], ['A', 'B'])).toEqual({ vennExpr: 'A ∩ B' })
})

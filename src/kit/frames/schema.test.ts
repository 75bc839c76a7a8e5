/*
 * Checks how saved values are turned back into state, and how the schema's roles steer `join` when
 * two windows have written. Most cases go through `restore`, which keeps what fits and fills the
 * gaps with defaults. The rest cover independence from shared data, prototype keys and the derived
 * types.
 */
import { expect, expectTypeOf, test } from 'vitest'
import { join } from '../../shell/records/join.ts'
import * as saved from './schema.ts'

const point = { x: saved.required(0), y: saved.required(0), shown: true }
/**
 * `required` keeps the shapes apart: with a plain choice, `{ kind: 'circle' }` would fall back to
 * `line` and the first shape would take it.
 */
const tagged = saved.either(
  { kind: saved.required(saved.choice(['line'])), slope: 1 },
  { kind: saved.required(saved.choice(['circle'])), radius: 1 },
)

// Order matters for the bounds. A list drops bad items before it cuts, so `[1, 'a', 2, 3]` with
// room for 2 gives `[1, 2]`; `cells` cuts first and keeps positions, so a bad cell becomes its
// default.
test.each<[string, saved.Shape, unknown, unknown]>([
  ['a text for a number', 1, '5', 1],
  ['a number that JSON could not hold', 1, null, 1],
  ['false over true', true, false, false],
  ['an endless text', 'x', 'x'.repeat(30_000), 'x'],
  ['no such choice', saved.choice(['a', 'b'], 'b'), 'toString', 'b'],
  ['out of range', saved.between(1, 0, 5), 1e9, 1],
  ['the end of a range', saved.between(1, 0, 5), 0, 0],
  ['a fraction for a count', saved.whole(1, 0, 5), 2.5, 1],
  ['a record in a record', { a: { b: 1, c: 2 } }, { a: { b: 7, c: [], old: 1 } }, { a: { b: 7, c: 2 } }],
  ['a list for a record', { length: 1 }, [4, 5], { length: 1 }],
  ['a record for a list', saved.list(0, 9, [1]), { 0: 9 }, [1]],
  ['an emptied list', saved.list(0, 9, [1]), [], []],
  ['too long a list', saved.list(0, 2), [1, 'a', 2, 3], [1, 2]],
  [
    'bad items',
    saved.list(point, 9),
    [null, { x: 1 }, { x: 1, y: 2, shown: 0 }],
    [{ x: 1, y: 2, shown: true }],
  ],
  ['a bad cell', saved.cells('0', 3), ['1', 2, '3', '4'], ['1', '0', '3']],
  ['half a point', saved.list(saved.tuple(0, 0), 9), [[1], [1, 'a'], [1, 2]], [[1, 2]]],
  ['own keys', saved.dictionary(0, 2), { a: 1, b: 'x', c: 3, d: 4 }, { a: 1, c: 3 }],
  ['null over a default', saved.nullable(0, 4), null, null],
  ['neither null nor the shape', saved.nullable(0), 'x', null],
  ['a condition', saved.record({ lo: 0, hi: 1 }).where(({ lo, hi }) => lo < hi), { lo: 3 }, { lo: 0, hi: 1 }],
  ['kinds', saved.list(tagged, 9), [{ kind: 'circle' }, { kind: 'cube' }], [{ kind: 'circle', radius: 1 }]],
])('restoring %s', (_, field, value, expected) => {
  // The record turns shorthand such as `1` into a schema and supplies the default when the field's
  // salvage gives undefined.
  expect(saved.record({ field }).restore({ field: value })).toEqual({ field: expected })
})

test('changing a state changes neither the defaults nor what it was restored from', () => {
  const schema = saved.record({ rows: saved.list(saved.tuple(0, 0), 9, [[1, 2]]), later: saved.unchecked() })
  const stored = { later: { mass: 'heavy', length: 3 } }
  const state = schema.restore(stored)
  state.rows[0]![0] = 9
  // `restoreIn` puts the checked record into `state`, so the increment shows there: 3 becomes 4,
  // while `heavy` gives way to 1.
  saved.record({ mass: 1, length: 1 }).restoreIn(state, 'later').length++
  expect(state.later).toEqual({ mass: 1, length: 4 })
  expect(stored.later.length).toBe(3)
  expect(schema.defaults().rows).toEqual([[1, 2]])
})

test.each<[string, saved.Shape, unknown[]]>([
  ['systems', '', ['x + y = 5\nx - y = 1', 'x = 4\nx + 2y = 6', 'x + y = 3\nx - y = 1\nx + z = 5']],
  [
    'points',
    saved.tuple(0, 0),
    [
      [-3, 0],
      [5, 7],
      [1, 0],
    ],
  ],
])(
  'of two %s that two windows have written over one, neither becomes a part of the other',
  (_, shape, written) => {
    // Joined number by number, the points could give `[1, 7]`, which neither window wrote.
    const [before, theirs, ours] = written.map((value) => ({ value }))
    expect(join(before, theirs, ours, saved.record({ value: shape }).roles)).toEqual(ours)
  },
)

test('the keys of a dictionary reach no prototype', () => {
  // `JSON.parse` makes `__proto__` an own key; copied onto an ordinary object it would set the
  // prototype, and `cells.n` would be 1.
  const cells = saved.dictionary({ n: 0 }, 9).restore(JSON.parse('{"__proto__": {"n": 1}}'))
  expect([cells.n, cells.constructor]).toEqual([undefined, undefined])
})

test('the type follows from the schema', () => {
  const schema = saved.record({ on: true, mode: saved.choice(['a', 'b']), at: saved.nullable({ x: 0 }) })
  expectTypeOf<saved.StateOf<typeof schema>>().toEqualTypeOf<{
    on: boolean
    mode: 'a' | 'b'
    at: { x: number } | null
  }>()
})

/*
 * Checks what becomes of saved records that are missing, empty or damaged, and of boxes from
 * elsewhere. The expectations rest on repair going field by field for a record, while a box with
 * one bad interval is refused as a whole.
 */
import { expect, test } from 'vitest'
import { DEFAULT_VIEW } from './scene/orbit.ts'
import { newItem, normalizeGraph3dState, readBox } from './state.ts'

test('nothing saved gives the saddle, selected; an empty list stays empty', () => {
  const { items, cur } = normalizeGraph3dState('?')
  expect(items).toMatchObject([{ src: 'z = x^2 - y^2', color: 0, id: cur }])
  expect(normalizeGraph3dState({ items: [] })).toMatchObject({ items: [], cur: null })
})

test('of a damaged record all that fits is kept, and no id comes twice', () => {
  const state = normalizeGraph3dState({
    items: [
      { src: 'x', opacity: 3 },
      7,
      { src: 'y', id: 'o0', opacity: 0, cmap: '?' },
      ...Array(40).fill({ src: '1', id: 'o2' }),
    ],
    settings: { quality: '?', box: { x: [0, 1], y: [2, 2], z: [1e16, 1e16 + 4] } },
    view: { theta: 1, dist: null, target: [1] },
    cur: 'gone',
  })
  // The 7 is dropped, so 'y' moves up to place 1 and takes colour 1.
  expect(state.items.slice(0, 2)).toMatchObject([
    { opacity: 1, color: 0 },
    { id: 'o0', opacity: 0.1, cmap: 'tema', color: 1 },
  ])
  // The ends of y coincide, and those of z are just two steps of a double apart; both fall back
  // alone, and x stays.
  expect(state.settings).toMatchObject({ quality: 'media', box: { x: [0, 1], y: [-5, 5], z: [-5, 5] } })
  expect(state.view).toEqual({ ...DEFAULT_VIEW, theta: 1 })
  expect(state.cur).toBe(state.items[0]!.id)
  const added = newItem('z = 0', { id: 'o0', opacity: 'x' }, state.items)
  // The thirty items kept have o0 to o29, so the new one gets o30 in spite of the o0 in its style.
  expect(new Set([...state.items, added].map(({ id }) => id)).size).toBe(31)
  expect(added.opacity).toBe(1)
})

test('a box from another app is taken whole or not at all', () => {
  const box = { x: [0, 6], y: [-1, 1], z: [1e-9, 2e-9] }
  expect(readBox(box)).toEqual(box)
  for (const z of [[1, 1], [0, Infinity], undefined]) expect(readBox({ ...box, z })).toBeNull()
})

/*
 * Checks which places LabelRoom gives to texts, by geometry rather than by exact coordinates where
 * several places would do. Lines, marks and occupied boxes go in before a text asks, because a
 * place is chosen from what the room knows at that moment. What `take` returns is occupied from
 * then on, so the order of the calls decides who gives way.
 */
import { expect, test } from 'vitest'
import { type Box, distanceTo, LabelRoom, type Point, type Wish } from './room.ts'

const wish = (at: Point, more: Partial<Wish> = {}): Wish => ({
  ...{ width: 40, height: 11, at: [at], gap: 7, side: [1, -1], reach: 27, patience: 60 },
  ...more,
})
const touch = (a: Box, b: Box) => a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom

test('a text stands on its side of the point; pushed by the edge, it is whole and not on the point', () => {
  const free = new LabelRoom(200, 200).take(wish([100, 100]))!
  // The nearest corner is 7 pixels away aslant, about 4.95 along both axes: left is near 104.95
  // and bottom near 95.05.
  expect(free.left).toBeGreaterThan(100)
  expect(free.bottom).toBeLessThan(100)
  for (const corner of [
    [0, 0],
    [200, 0],
    [200, 200],
    [0, 200],
    [190, 100],
  ] satisfies Point[]) {
    const room = new LabelRoom(200, 200)
    room.mark(corner, 4)
    const { left, top, right, bottom } = room.take(wish(corner))!
    expect([left >= 0, top >= 0, right <= 200, bottom <= 200]).toEqual([true, true, true, true])
    const [x, y] = corner
    expect(
      touch({ left, top, right, bottom }, { left: x - 4, top: y - 4, right: x + 4, bottom: y + 4 }),
    ).toBe(false)
  }
})

test('ten names round a small ellipse: none touches another one or a point, and the first ones are there', () => {
  const room = new LabelRoom(135, 200)
  const points = Array.from({ length: 10 }, (_, i): Point => {
    const turn = (i * Math.PI) / 5
    return [67 + 25 * Math.cos(turn), 100 + 14 * Math.sin(turn)]
  })
  for (const [i, point] of points.entries()) {
    room.mark(point, 4)
    room.line(point, points[(i + 1) % 10]!)
  }
  const places = points.map((point) => room.take(wish(point, { width: 16, patience: 18 })))
  expect(places.slice(0, 3).every(Boolean)).toBe(true)
  const written = places.filter((place) => place !== undefined)
  expect(written.length).toBeGreaterThan(5)
  for (const [i, place] of written.entries()) {
    for (const other of written.slice(0, i)) expect(touch(place, other)).toBe(false)
    // The marks reach 4 pixels, yet 3 are checked: a text may cheaply cut the corner of a mark's
    // square if it stays over 6 pixels from the centre. With less than 5 on both axes, that takes
    // more than 3.3 on each.
    for (const [x, y] of points)
      expect(touch(place, { left: x - 3, right: x + 3, top: y - 3, bottom: y + 3 })).toBe(false)
  }
})

test('a text keeps off lines, however long they are, and what stands there already', () => {
  const room = new LabelRoom(200, 200)
  // Cut to the sheet, this takes 67 steps of about 3 pixels instead of hundreds of millions.
  room.line([-1e9, 90], [1e9, 90])
  room.occupy({ left: 100, right: 200, top: 92, bottom: 200 })
  const place = room.take(wish([100, 100]))!
  expect(place.right).toBeLessThanOrEqual(100)
  expect(place.top).toBeGreaterThan(90)
})

test('a name is left out rather than taken for that of another point', () => {
  const room = new LabelRoom(200, 200)
  for (const x of [80, 90, 100, 110, 120]) for (const y of [80, 90, 100, 110, 120]) room.mark([x, y], 3)
  expect(room.take(wish([100, 100], { patience: 18 }))).toBeUndefined()
  // On the rim the upper right costs 8, as [120, 90] is nearer to the text than its own point;
  // straight to the right costs only 0.4.
  expect(room.take(wish([120, 100], { patience: 18 }))).toBeDefined()
})

test('between its neighbours on an axis, a name stands nearest to its own point', () => {
  const room = new LabelRoom(300, 200)
  room.line([0, 100], [300, 100])
  room.line([150, 0], [150, 200])
  room.line([150, 100], [180, 45])
  const [own, ...others]: Point[] = [
    [150, 100],
    [92, 100],
    [207, 100],
  ]
  room.mark(own!, 5.5)
  for (const other of others) room.mark(other, 4)
  const place = room.take(wish(own!, { width: 43, gap: 8.5 }))!
  for (const other of others) expect(distanceTo(place, own!)).toBeLessThan(distanceTo(place, other))
})

test('the number of an axis stands in its place or nowhere', () => {
  const room = new LabelRoom(200, 200)
  // Without gap, side and reach the text is centred on its point. At 130 it would span 110 to 150,
  // over the first one; at 190 the edge would push it 12 pixels, far more than the half pixel
  // allowed.
  const number = (x: number) => wish([x, 100], { gap: 0, side: [0, 0], reach: 0 })
  expect(room.take(number(100))).toMatchObject({ left: 80, right: 120 })
  expect(room.take(number(130))).toBeUndefined()
  expect(room.take(number(190))).toBeUndefined()
})

test('while a point moves, its name stays on its side of it', () => {
  const sides = new Set<string>()
  let before: number | undefined
  for (let x = 60; x < 140; x++) {
    // Only `before` passes from one step to the next, as between two paintings.
    const room = new LabelRoom(200, 200)
    room.line([60 + x / 2, 0], [60 + x / 2, 89])
    room.mark([x, 100], 4)
    const place = room.take(wish([x, 100]), before)!
    before = place.choice
    sides.add(`${Math.sign(Math.round(place.left + 20 - x))} ${Math.sign(Math.round(place.top + 5.5 - 100))}`)
  }
  // The point overtakes the line at x = 120, so one other side is allowed for.
  expect(sides.size).toBeLessThanOrEqual(2)
})

import { expect, test } from 'vitest'
import { drawAxes } from '../painters/axes.ts'
import type { ThemeColors } from '../theme-colors.ts'
import { makeTicks } from '../ticks.ts'
import { Viewport } from '../viewport.ts'
import { type Label, labelRoom, writeLabel } from './labels.ts'
import { paintWithLabels } from './painting.ts'
import type { Point } from './room.ts'

/** What a painting has written, with the left end of each text; a letter is 6 px wide. */
function written(paint: (ctx: CanvasRenderingContext2D) => void, [width, height] = [300, 200]) {
  // Keyed by the text, so a text written twice keeps only its last place.
  const texts = new Map<string, Point>()
  const leaders: Point[] = []
  const ctx = new Proxy({ globalAlpha: 1 } as Record<string, unknown>, {
    // Whatever is not set here reads as a function that does nothing, so painters can call any
    // drawing method; a property that is expected to hold a number or an object must be set by
    // hand.
    get: (known, name: string) => known[name] ?? (() => {}),
  })
  // Without scale or offset, pixels of the sheet and coordinates of the canvas are the same
  // numbers.
  ctx.getTransform = () => ({ a: 1, d: 1, e: 0, f: 0 })
  ctx.measureText = (text: string) => ({ width: 6 * text.length })
  ctx.fillText = (text: string, x: number, y: number) => texts.set(text, [x, y])
  ctx.lineTo = (x: number, y: number) => leaders.push([x, y])
  const canvas = ctx as unknown as CanvasRenderingContext2D
  paintWithLabels(canvas, COLORS, { width, height }, () => paint(canvas))
  return { texts, leaders }
}

/**
 * The cast hides that only these fields exist: a painter that reads another colour gets undefined.
 */
const COLORS = { textScale: 1, ink: '#000', bg: '#fff', axis: '#000', label: '#000' } as ThemeColors

const write = (ctx: CanvasRenderingContext2D, ...labels: Label[]) => {
  for (const label of labels) writeLabel(ctx, label)
}

test('a fixed text stands where its author put it, however long it is and whatever is drawn there', () => {
  const subtitle = 'Fondo de 10 cm de diámetro: F = 30,75 N'
  const { texts } = written((ctx) => {
    labelRoom(ctx)!.line([0, 30], [300, 30])
    labelRoom(ctx)!.mark([100, 30], 6)
    write(
      ctx,
      { text: 'h', at: [60, 40], gap: 7 },
      { text: subtitle, at: [12, 30], side: [1, 0], gap: 0, isFixed: true },
    )
  })
  // The subtitle is 39 letters or 234 px wide and runs from 12 to 246, across both the line and
  // the mark. It is noted after "h" but placed before it, so "h" has to leave its usual upper
  // right and go below.
  expect(texts.get(subtitle)![0]).toBe(12)
  expect(texts.get('h')![1]).toBeGreaterThan(40)
})

test('a long number of an axis is not struck out by the place that is kept for it', () => {
  const number = '−124 000 000 000 000 000 000'
  const { texts } = written((ctx) =>
    write(ctx, { text: number, at: [150, 100], side: [0, 0], gap: 0, reach: 0 }),
  )
  // At 28 letters the number takes 168 px, from 66 to 234, which the sheet of 300 px can hold.
  expect([...texts.keys()]).toEqual([number])
})

test('the number of an axis hides no point', () => {
  const { texts } = written((ctx) => {
    // The point lies 2 px from the middle of the number, which with a reach of 0 cannot step aside
    // and is left out.
    labelRoom(ctx)!.mark([150, 102], 4)
    write(ctx, { text: '5', at: [150, 100], side: [0, 0], gap: 0, reach: 0 })
  })
  expect(texts.size).toBe(0)
})

test('nor does it hide one that it has come to', () => {
  const number = (x: number) => ({ text: '5', at: [x, 100], side: [0, 0], gap: 0, reach: 0 }) as const
  const { texts } = written((ctx) => {
    // This inner painting is finished before the outer one writes its texts, so the number has
    // already stood at 60 when it is asked for at 150.
    paintWithLabels(ctx, COLORS, { width: 300, height: 200 }, () => write(ctx, number(60)))
    labelRoom(ctx)!.mark([150, 102], 4)
    write(ctx, number(150))
  })
  // Only the first painting has written it.
  expect(texts.get('5')![0]).toBeLessThan(100)
})

test.each([
  { hidesNumber: false, isOverIt: false },
  { hidesNumber: true, isOverIt: true },
])(
  'a name keeps off the number of an axis, unless a point has hidden that: %o',
  ({ hidesNumber, isOverIt }) => {
    const { texts } = written((ctx) => {
      // The number is 18 px wide and begins at 141; this mark reaches from 138 to 146 and so
      // covers its first letter. "F" would begin at 148, clear of the mark but on the number.
      if (hidesNumber) labelRoom(ctx)!.mark([142, 100], 4)
      write(ctx, { text: '−20', at: [150, 100], side: [0, 0], gap: 0, reach: 0 })
      write(ctx, { text: 'F', at: [142, 100], side: [1, 0], gap: 6, minor: true })
    })
    const [, y] = texts.get('F')!
    expect(y > 98 && y < 108).toBe(isOverIt)
  },
)

test('a vertex and its angle are both told; what a handle is called is not said twice', () => {
  const { texts } = written((ctx) => {
    write(ctx, { text: 'C', at: [150, 60], side: [0, -1] }, { text: 'F1', at: [60, 150] })
    write(ctx, { text: '81.8°', at: [150, 60], side: [0, 1], gap: 23, minor: true })
    write(ctx, { text: 'F', at: [60, 150], minor: true })
    write(ctx, { text: 'Centro', short: 'C', at: [150, 60], minor: true })
  })
  // Sharing a place is not enough to be dropped: the angle stands at the same vertex as "C" and
  // remains, while "F" and "Centro" go.
  expect([...texts.keys()].sort()).toEqual(['81.8°', 'C', 'F1'])
})

test('a line that comes under two names moves the less steady one', () => {
  const { texts } = written((ctx) => {
    const names = () => write(ctx, { text: 'u', at: [100, 60], steady: 3 }, { text: 'v', at: [100, 140] })
    paintWithLabels(ctx, COLORS, { width: 300, height: 200 }, names)
    // The line is new in the second painting and passes 7 px to the right of both places, where
    // the names stood. "u" gives way for a small gain, while "v" has no `steady` of its own and
    // holds its side.
    labelRoom(ctx)!.line([107, 0], [107, 200])
    names()
  })
  expect([texts.get('u')![0] < 100, texts.get('v')![0] > 100]).toEqual([true, true])
})

test('a dial keeps its own numbers, and other texts off', () => {
  const { texts } = written((ctx) => {
    write(ctx, { text: '4', at: [150, 100], side: [0, 0], gap: 0, isFixed: true })
    labelRoom(ctx)!.keep({ left: 120, right: 180, top: 70, bottom: 130 })
    // The text is centred 5 px below the upper edge of the kept area, so the way out is upwards,
    // well within its reach of 70.
    write(ctx, { text: 'P = 2 atm', at: [150, 75], side: [0, 0], gap: 0, reach: 70 })
  })
  expect(texts.get('4')).toBeDefined()
  expect(texts.get('P = 2 atm')![1]).toBeLessThan(70)
})

test('a force keeps its value where there is room nearby, and is shortened only where there is none', () => {
  const force = { text: 'mg = 19,6 N', short: 'mg', at: [100, 100], side: [0, 1], gap: 6 } as const
  const besideLine = (ctx: CanvasRenderingContext2D) => {
    // The line runs where the text would stand below its place, so the whole text must move rather
    // than shrink.
    labelRoom(ctx)!.line([0, 110], [300, 110])
    write(ctx, force)
  }
  expect([...written(besideLine).texts.keys()]).toEqual(['mg = 19,6 N'])
  // The whole text needs 66 px and the sheet has 60, so no place could hold it; "mg" needs only
  // 12.
  const narrow = written((ctx) => write(ctx, { ...force, at: [20, 30] }), [60, 60])
  expect([...narrow.texts.keys()]).toEqual(['mg'])
})

test('a name that finds no room nearby goes farther, at the end of a line; a minor one is left out', () => {
  const crowded = (minor: boolean) =>
    written((ctx) => {
      // The covered square reaches 50 px from the place on all sides, so a free place is far
      // enough away to need a leader, which shows up as one `lineTo`.
      labelRoom(ctx)!.occupy({ left: 50, right: 150, top: 50, bottom: 150 })
      write(ctx, { text: 'T', at: [100, 100], minor })
    })
  const { texts, leaders } = crowded(false)
  expect(texts.has('T')).toBe(true)
  expect(leaders).toHaveLength(1)
  expect(crowded(true).texts.size).toBe(0)
})

test.each([
  { covered: undefined, x: [280, 300], y: [0, 20] },
  { covered: { left: 280, right: 300, top: 60, bottom: 140 }, x: [255, 280], y: [0, 20] },
  { covered: { left: 60, right: 200, top: 0, bottom: 20 }, x: [280, 300], y: [24, 48] },
])('the letters of the axes stay at their ends, or beside controls there: %o', ({ covered, ...expected }) => {
  const vp = new Viewport({ width: 300, height: 200 })
  // The ticks of x serve for both axes, as only the positions of the two letters are read.
  const ticks = makeTicks(vp.xmin, vp.xmax, vp.sx)
  const { texts } = written((ctx) => {
    if (covered) labelRoom(ctx)!.occupy(covered)
    // This line enters the strip where "x" is expected, crossing height 100 at 288; the letter
    // must stay at its end all the same.
    labelRoom(ctx)!.line([240, 60], [300, 110])
    drawAxes(ctx, vp, ticks, ticks, COLORS)
  })
  // "x" may shift only along its axis and "y" only along its own, so one coordinate of each is
  // compared.
  const [x, y] = [texts.get('x')![0], texts.get('y')![1]]
  expect([x > expected.x[0]!, x < expected.x[1]!]).toEqual([true, true])
  expect([y > expected.y[0]!, y < expected.y[1]!]).toEqual([true, true])
})

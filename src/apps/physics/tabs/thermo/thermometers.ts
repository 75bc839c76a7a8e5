/*
 * Draws one thermometer per scale on a shared vertical axis in °C, so that equal temperatures line
 * up across the columns. levelsFor picks the range, and drawThermometers maps it to pixels, places
 * the reference labels and then draws each column over their dashed lines. Ticks are chosen in a
 * scale's own units and turned back into °C to find their height. The liquid follows `c`, while
 * the printed reading shows `target`.
 */
import {
  ABSOLUTE_ZERO,
  convertFromCelsius,
  convertToCelsius,
  type ScaleId,
  TemperatureScales,
} from '../../../../domain/physics/heat/temperature.ts'
import { clamp } from '../../../../engines/numeric/clamp.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { formatCommaTick, makeTicks } from '../../../../kit/plot/ticks.ts'
import { type Pen, polyline, sample, white } from '../../kit/stage/pen.ts'
import { toneColor } from '../../kit/tones.ts'
import { numberIn, REFERENCE_POINTS, readingIn } from './readings.ts'

/** The level of the columns and the ends of their common scale, in °C. */
export type Levels = Record<'c' | 'lo' | 'hi', number>

/** The everyday range, or as much more as the temperature needs. */
export const levelsFor = (c: number): Levels => ({
  c,
  lo: c < -45 ? Math.max(ABSOLUTE_ZERO, 1.25 * c) : -50,
  hi: Math.max(120, 1.15 * c),
})

/** The reference points that are drawn across; on a low stage, the first of them. */
const BY_IMPORTANCE = [100, 0, 37, ABSOLUTE_ZERO, -40]

/** Thermometers side by side: one temperature stands at the same height in all. They read `target` from the start. */
export function drawThermometers(
  pen: Pen,
  scales: readonly ScaleId[],
  { c, lo, hi }: Levels,
  target: number,
): void {
  const { W, H, colors } = pen
  const isNarrow = W < 460
  // The labels take a strip on the right, 46 px when narrow, else a fifth of the width within
  // limits: 120 px of 600. The columns share what is left.
  const labelsAt = W - (isNarrow ? 46 : clamp(0.2 * W, 96, 150 * Math.max(1, colors.textScale)))
  const column = (labelsAt - 3) / scales.length
  const tube = clamp(0.16 * column, 12, 22)
  // The centre of the bulb, not its top.
  const bulb = H - 12 - tube
  // Its unit names the scale as well, where there is no height for two lines.
  const hasName = colors.textScale < 1.6
  const letters = isNarrow ? 17 : 20
  // Without the name, the heading is only as tall as the reading, which is then centred in it.
  const headed = hasName ? 64 : 1.15 * letters * colors.textScale
  const [top, bottom] = [headed + 10 + tube / 2, bulb - tube - 12]
  // Page heights grow downwards, so `lo` lands on `bottom` and `hi` on `top`. It needs `hi` above
  // `lo`, as levelsFor gives them.
  const Y = (celsius: number) => bottom - ((bottom - top) * (celsius - lo)) / (hi - lo)

  const line = 13 * colors.textScale
  // The small tolerance keeps a point that lies right on `lo`, as absolute zero can, from being
  // lost to rounding.
  const named = BY_IMPORTANCE.filter((c) => c >= lo - 1e-9 && c <= hi)
  // As many labels as fit a line apart, and at least one: 40 px with lines of 13 px hold 3 + 1 =
  // 4, so -40 is dropped.
  const kept = named.slice(0, Math.max(1, Math.floor((bottom - top) / line) + 1))
  // Filtering REFERENCE_POINTS, not `kept`, puts them from cold to hot, the order that
  // spreadUpwards needs.
  const shown = REFERENCE_POINTS.filter((point) => point.line && kept.includes(point.c))
  const heights = spreadUpwards(
    shown.map((point) => Y(point.c)),
    line,
    top - 4,
  )
  const references = shown.map(({ c, line }, at) => ({
    c,
    name: line![isNarrow ? 1 : 0],
    color: toneColor(colors, line![2]),
    labelY: heights[at]!,
  }))
  // These go first so that the columns cover them. Each line runs level at its true height and
  // bends only at the end, to reach a label that was moved.
  for (const { c, name, color, labelY } of references) {
    pen.line(polyline(6, Y(c), labelsAt - 3, Y(c), labelsAt + 2, labelY), withAlpha(color, 0.6), 1.2, [6, 4])
    pen.text(name, labelsAt + 4, labelY, {
      color,
      size: isNarrow ? 10 : 11,
      weight: 700,
      max: W - labelsAt - 6,
    })
  }

  for (const [at, scale] of scales.entries()) {
    const { name, a } = TemperatureScales[scale]
    const color = colors.series[at]!
    const left = 3 + at * column
    const [x, middle] = [left + 0.27 * column, left + column / 2]
    const marks = x + tube / 2 + 2
    // The numbers start 11 px after `marks`, so this width ends them 4 px before the column does.
    const numbers = { size: 10.5, mono: true, max: left + column - marks - 15 }
    pen.box([left + 2, 4, column - 4, H - 8], withAlpha(color, 0.05), 10, pen.ink(0.15))

    // The third argument is pixels per degree of this scale: 340 px over 170 °C is 2 px per °C,
    // and with `a` = 1.8 about 1.1 px per °F.
    const ticks = makeTicks(
      convertFromCelsius(lo, scale),
      convertFromCelsius(hi, scale),
      (bottom - top) / (hi - lo) / a,
      { targetPx: 30 },
    )
    const heightOf = (value: number) => Y(convertToCelsius(value, scale))
    for (const y of ticks.minors.map(heightOf)) pen.segment([marks, y, marks + 5, y], pen.ink(0.4), 0.9)
    for (const value of ticks.majors) {
      const y = heightOf(value)
      pen.segment([marks, y, marks + 9, y], pen.ink(0.6), 1.3)
      // The mark stays, but its number gives way to a reference number close by. It is compared
      // with the moved label heights, since the reference numbers are written there.
      if (heights.some((other) => Math.abs(other - y) <= 12 * colors.textScale)) continue
      pen.text(formatCommaTick(value, ticks.step), marks + 11, y, {
        ...numbers,
        weight: 500,
        color: colors.muted,
      })
    }
    for (const { c, color, labelY } of references) {
      pen.segment([marks, Y(c), marks + 9, Y(c)], color, 2)
      pen.text(numberIn(scale, c, 2), marks + 11, labelY, { ...numbers, weight: 700, color })
    }

    // Keeps the liquid inside the tube when `c` lies outside `lo` to `hi`.
    const level = clamp(Y(c), top, bottom)
    drawThermometerGlass(pen, x, headed, bulb, tube, level)
    const tip = x - tube / 2 - 1
    pen.shape(polyline(tip, level, tip - 7, level - 5, tip - 7, level + 5), color)
    const heading = { align: 'center', max: column - 10 } as const
    if (hasName) pen.text(name.toUpperCase(), middle, 17, { ...heading, size: 9.5, color: colors.muted })
    pen.text(readingIn(scale, target, 2), middle, hasName ? 38 : headed / 2, {
      ...heading,
      size: letters,
      weight: 700,
      mono: true,
      color,
    })
    if (hasName) pen.segment([middle - 12, 53, middle + 12, 53], color, 2)
  }
}

/** Heights that go up the page, moved until they are a gap apart and under `top`. */
function spreadUpwards(heights: number[], gap: number, top: number): number[] {
  let last = Infinity
  return heights.map((y, at) => {
    // Each height is pushed at least a gap above the one before, but leaves room under `top` for
    // those still to come. With a gap of 13 and `top` at 20, 100, 95 and 50 become 100, 87 and 50.
    // If they don't all fit, the limit wins and the first may end up lower than asked.
    last = Math.max(Math.min(y, last - gap), top + gap * (heights.length - 1 - at))
    return last
  })
}

function drawThermometerGlass(pen: Pen, x: number, top: number, bulb: number, width: number, level: number) {
  const glass = pen.dark ? '#2c3446' : '#eef3f8'
  const bore = Math.max(4, 0.36 * width)
  pen.box([x - width / 2, top, width, bulb - top], glass, width / 2, pen.ink(0.45))
  pen.disc(x, bulb, width, glass, pen.ink(0.45))
  pen.box([x - bore / 2, top + 5, bore, bulb - top - 5], pen.ink(0.1), bore / 2)
  // The shading runs across the width of the bulb, and column and bulb share it, so no seam shows
  // where they meet.
  const alcohol = pen.gradient(x - width, 0, x + width, 0, [
    [0, '#ff8a80'],
    [0.5, '#e5322d'],
    [1, '#9d1414'],
  ])
  const dip = Math.min(2.2, 0.24 * bore)
  // A curved surface: the middle of the bore stands at `level` and the edges rise by `dip`, 1.7 px
  // for a bore of 7.2.
  const surface = sample(6, (s) => [x + bore * (s - 0.5), level - dip * (2 * s - 1) ** 2])
  // The column goes down to the centre of the bulb, where the disc drawn next hides its square
  // end.
  pen.shape([...surface, [x + bore / 2, bulb], [x - bore / 2, bulb]], alcohol)
  pen.disc(x, bulb, width - 3.2, alcohol)
  pen.segment(
    [x - 0.33 * width, top + 10, x - 0.33 * width, bulb - width - 2],
    white(pen.dark ? 0.2 : 0.9),
    1.4,
  )
  pen.oval(x - 0.3 * width, bulb - 0.3 * width, 0.18 * width, 0.24 * width, white(0.6))
}

/*
 * Paints the fixtures of an apparatus scene through a `Pen`: caption, floor, metal, arrows,
 * dimension lines, rulers and a pressure gauge. The functions work in stage pixels with y growing
 * downwards, and they keep nothing between calls, so a scene calls them again for every frame.
 * Later strokes cover earlier ones, which is why the gauge lays down metal rim, face, warning
 * band, ticks, needle and hub in that order.
 */
import { clamp } from '../../../../engines/numeric/clamp.ts'
import { writeLabel } from '../../../../kit/plot/labels/labels.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import type { Point } from '../painters/lines.ts'
import { type Box, type Pen, polyline, sample } from './pen.ts'

/** Title and subtitle, above y = 46. */
export function drawSceneTitle(pen: Pen, title: string, sub: string): void {
  const max = pen.W - 24
  pen.text(title, 12, 15, { size: 13, weight: 700, color: pen.colors.accent, max })
  const look = { size: 11.5, weight: 500, color: pen.colors.muted }
  // On a low stage the title takes its place.
  writeLabel(pen.ctx, { text: sub, at: [12, 37], side: [1, 0], gap: 0, isFixed: true, ...look })
}

export function drawFloor(pen: Pen, y: number): void {
  // The gradient ends at zero ink exactly where the band ends, 22 below the floor line, so no
  // lower edge shows.
  const fade = pen.gradient(0, y, 0, y + 22, [
    [0, pen.ink(0.14)],
    [1, pen.ink(0)],
  ])
  pen.box([0, y, pen.W, 22], fade)
  pen.segment([0, y, pen.W, y], pen.ink(0.35))
}

/** A piece of brushed metal: a rod, a plate, a piston. */
export function drawMetal(pen: Pen, box: Box, radius = 2): void {
  const [edge, gleam, body] = pen.dark ? ['#4a5263', '#b4bccb', '#737c8f'] : ['#8a93a3', '#f4f6f9', '#b4bbc8']
  // The stops run across the box's own width, so the gleam stays 30% in from its left edge
  // wherever the piece moves.
  const fill = pen.gradient(box[0], 0, box[0] + box[2], 0, [
    [0, edge],
    [0.3, gleam],
    [0.65, body],
    [1, edge],
  ])
  pen.box(box, fill, radius, pen.ink(0.4))
}

export function drawForceArrow(pen: Pen, [x0, y0]: Point, [x1, y1]: Point, color: string, width = 3): void {
  const length = Math.hypot(x1 - x0, y1 - y0)
  // This also keeps a zero length out of the division below.
  if (length < 3) return
  const [ux, uy] = [(x1 - x0) / length, (y1 - y0) / length]
  // A short arrow keeps a visible shaft: at length 20 the head is 9 long, not 12.
  const [head, half] = [Math.min(12, 0.45 * length), width + 2.5]
  // Measures from the tip: `back` along the shaft, `aside` across it. For an arrow to the right,
  // at(12, 5) is 12 left of the tip and 5 below it.
  const at = (back: number, aside: number): Point => [
    x1 - ux * back - uy * aside,
    y1 - uy * back + ux * aside,
  ]
  // The shaft stops inside the head, so it neither leaves a gap nor blunts the tip.
  pen.line([[x0, y0], at(0.8 * head, 0)], color, width)
  pen.shape([at(0, 0), at(head, half), at(head, -half)], color)
}

/** An upright dimension line, with its text to the left (−1) or to the right (1). */
export function drawDimension(
  pen: Pen,
  x: number,
  [y0, y1]: Point,
  text: string,
  color: string,
  side: -1 | 1,
) {
  // One stroke draws both end bars and the upright by going back over half of each bar.
  pen.line(polyline(x - 4, y0, x + 4, y0, x, y0, x, y1, x - 4, y1, x + 4, y1), color, 1.3)
  pen.tag(text, x + 6 * side, (y0 + y1) / 2, { color, align: side < 0 ? 'right' : 'left' })
}

/** Marks upwards from `zero`, `gap` pixels apart, towards a side. Those that have a `name` are longer. */
export function drawRuler(
  pen: Pen,
  { x, zero, top, gap, side }: { x: number; zero: number; top: number; gap: number; side: -1 | 1 },
  name: (mark: number) => string | false,
): void {
  pen.segment([x, zero, x, top], pen.ink(0.45))
  // The 0.01 keeps a last mark that rounding puts just past `top`. `gap` must be positive, or the
  // loop never ends.
  for (let mark = 0; zero - mark * gap >= top - 0.01; mark++) {
    const [y, text] = [zero - mark * gap, name(mark)]
    pen.segment([x, y, x + side * (text === false ? 4 : 7), y], pen.ink(0.5), 0.8)
    if (text)
      pen.text(text, x + 9 * side, y, {
        minor: true,
        size: 9.5,
        color: pen.colors.muted,
        align: side < 0 ? 'right' : 'left',
      })
  }
}

/** A pressure gauge. `reading` and `red`, where its warning band begins, are parts of the full scale. */
export function drawGauge(
  pen: Pen,
  [x, y]: Point,
  R: number,
  dial: { reading: number; red: number; ticks: number; majorEvery: number; name?(tick: number): string },
): void {
  const { bad, textScale } = pen.colors
  const at = (part: number, r: number): Point => {
    // The scale starts at the lower left (135°) and sweeps 270° clockwise: half scale gives 270°,
    // straight up.
    const angle = Math.PI * (0.75 + 1.5 * part)
    return [x + r * R * Math.cos(angle), y + r * R * Math.sin(angle)]
  }
  const rim = 1.1 * R + 1
  drawMetal(pen, [x - rim, y - rim, 2 * rim, 2 * rim], rim)
  pen.disc(x, y, R, pen.dark ? '#252b3b' : '#fafbfd')
  const band = sample(8, (s) => at(dial.red + s * (1 - dial.red), 0.85))
  pen.line(band, withAlpha(bad, 0.6), Math.max(2.2, 0.1 * R))
  for (let tick = 0; tick <= dial.ticks; tick++) {
    const [part, isMajor] = [tick / dial.ticks, tick % dial.majorEvery === 0]
    pen.line([at(part, 0.92), at(part, isMajor ? 0.74 : 0.82)], pen.ink(0.65), isMajor ? 1.3 : 0.8)
    if (!isMajor || !dial.name || R < 30 * textScale) continue
    pen.text(dial.name(tick), ...at(part, 0.54), {
      size: clamp(0.2 * R, 8, 12),
      align: 'center',
      max: 0.5 * R,
      minor: true,
    })
  }
  // A reading beyond full scale stops about 11° past the last tick; a negative one rests at zero.
  const needle = clamp(dial.reading, 0, 1.04)
  // The negative radius puts a short tail on the far side of the hub.
  pen.line([at(needle, -0.16), at(needle, 0.82)], bad, Math.max(1.8, 0.05 * R))
  pen.disc(x, y, Math.max(2.6, 0.09 * R), pen.colors.muted)
  pen.reserve([x - R, y - R, 2 * R, 2 * R])
}

import { strokePath } from '../painters/stroke.ts'
import { drawHaloText, plotFont } from '../painters/texts.ts'
import type { ThemeColors } from '../theme-colors.ts'
import { type Label, type LabelSheet, sheets } from './labels.ts'
import { type Box, LabelRoom, type Point, type Wish } from './room.ts'

/** Paints a drawing, and then its labels. Surfaces do so by themselves; a part of a drawing may have labels of its own. */
export function paintWithLabels(
  ctx: CanvasRenderingContext2D,
  colors: ThemeColors,
  { width, height }: { width: number; height: number },
  paint: () => void,
): void {
  const [around, sheet] = [sheets.get(ctx), { room: new LabelRoom(width, height), labels: [] }]
  sheets.set(ctx, sheet)
  try {
    paint()
    ctx.save()
    writeLabels(ctx, colors, sheet)
    ctx.restore()
  } finally {
    if (around) sheets.set(ctx, around)
    else sheets.delete(ctx)
  }
}

/** Where each label of a canvas stood last: there it stays while it can, so that nothing flickers. */
const choicesOn = new WeakMap<CanvasRenderingContext2D, Map<string, number>>()

function writeLabels(ctx: CanvasRenderingContext2D, colors: ThemeColors, { room, labels }: LabelSheet) {
  const last = choicesOn.get(ctx)
  const choices = new Map<string, number>()
  choicesOn.set(ctx, choices)
  // A curve out of sight gives its name no place.
  const placed = labels.filter(({ at }) => !Array.isArray(at) || at.length > 0)
  const texts = placed.map((label) => ({ label, ...lettering(ctx, colors, label, room.width) }))
  // What cannot move comes last, but the others keep off it while they can.
  for (const { wish } of texts) if (isFixed(wish)) room.line(...middleLine(wish))
  const named: Point[] = []
  for (const { label, wish, write } of texts.sort((a, b) => rankOf(a) - rankOf(b))) {
    // One point, one name.
    const [x, y] = wish.at[0]!
    if (label.minor && named.some((point) => Math.hypot(point[0] - x, point[1] - y) < 2)) continue
    // While a value changes, its label is still the same one.
    let key = label.text.replace(/[\d.,−-]+/g, '')
    while (choices.has(key)) key += '′'
    let place = room.take(wish, last?.get(key))
    if (place) write(place)
    else if (label.short) {
      const short = lettering(ctx, colors, { ...label, text: label.short, short: undefined }, room.width)
      place = room.take(short.wish, last?.get(key))
      if (place) short.write(place)
    }
    if (place && wish.reach) named.push([x, y])
    choices.set(key, place?.choice ?? 0)
  }
}

const isFixed = ({ reach, at }: Wish) => !reach && at.length === 1

const rankOf = ({ label, wish }: { label: Label; wish: Wish }) => (wish.reach ? 0 : 2) + (label.minor ? 1 : 0)

function middleLine({ at: [place], side, gap, width, height }: Wish): [Point, Point] {
  const [x, y] = [place![0] + side[0] * (gap + width / 2), place![1] + side[1] * (gap + height / 2)]
  return [
    [x - width / 2, y],
    [x + width / 2, y],
  ]
}

/** What a label needs, and how it is written where it finds that. A sentence that is too long for the sheet is written smaller. */
function lettering(
  ctx: CanvasRenderingContext2D,
  colors: ThemeColors,
  label: LabelSheet['labels'][0],
  room: number,
) {
  const { text, at, side = [1, -1], gap = 5, reach = 27, minor, plate, short } = label
  const { color = colors.ink, paper = colors.bg, size = 12, weight = 600, italic, mono, alpha } = label
  const padding = plate ? 5 : 0
  const fontOf = (px: number) =>
    `${italic ? 'italic ' : ''}${plotFont(colors, px, weight, mono ? colors.mono : colors.font)}`
  let [line, fonts, width] = [0, [''], 0]
  const parts = text.split(/(?<=^\p{L})_(?=\w+$)/u)
  let widths: number[] = []
  function measure(px: number) {
    fonts = [fontOf(px), fontOf(0.75 * px)]
    widths = parts.map((part, i) => {
      ctx.font = fonts[i]!
      return ctx.measureText(part).width
    })
    line = px * colors.textScale
    width = widths.reduce((sum, part) => sum + part, 2 * padding)
  }
  measure(size)
  const excess = width / (room - 6)
  if (excess > 1 && excess < 1.4 && !short) measure((size / excess) * 0.98)

  const wish: Wish = {
    width,
    height: 0.95 * line + 1.2 * padding,
    at: typeof at[0] === 'number' ? [at as Point] : (at as readonly Point[]),
    gap,
    side,
    reach,
    // A short text in a good place says more than a long one in a bad place.
    patience: short ? 5 : minor ? 8 : 40,
  }
  function write({ left, top, right, bottom }: Box) {
    ctx.globalAlpha = alpha
    if (plate) {
      ctx.beginPath()
      ctx.roundRect(left, top, right - left, bottom - top, (bottom - top) / 2)
      ctx.fillStyle = paper
      ctx.globalAlpha = 0.9 * alpha
      ctx.fill()
      ctx.globalAlpha = 0.55 * alpha
      strokePath(ctx, color, 1)
      ctx.globalAlpha = alpha
    }
    Object.assign(ctx, { fillStyle: color, lineWidth: 3, textAlign: 'left', textBaseline: 'alphabetic' })
    let x = left + padding
    for (const [i, part] of parts.entries()) {
      ctx.font = fonts[i]!
      drawHaloText(ctx, part, x, top + 0.6 * padding + (0.74 + 0.25 * i) * line, paper)
      x += widths[i]!
    }
  }
  return { wish, write }
}

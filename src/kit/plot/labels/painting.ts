import { strokePath } from '../painters/stroke.ts'
import { drawHaloText, plotFont } from '../painters/texts.ts'
import { type ThemeColors, withAlpha } from '../theme-colors.ts'
import { type Label, type LabelSheet, sheets } from './labels.ts'
import { type Box, LabelRoom, type Point, type Wish } from './room.ts'

/** Paints a drawing, and then its labels. Surfaces do so by themselves. */
export function paintWithLabels(
  ctx: CanvasRenderingContext2D,
  colors: ThemeColors,
  { width, height }: { width: number; height: number },
  paint: () => void,
): void {
  const before = sheets.get(ctx)?.choices
  const sheet: LabelSheet = { room: new LabelRoom(width, height), labels: [], choices: new Map() }
  sheets.set(ctx, sheet)
  paint()
  ctx.save()
  const texts = sheet.labels.map((label) => ({ label, ...lettering(ctx, colors, label) }))
  // What cannot move comes last, but the others keep off it while they can.
  for (const { wish } of texts) if (isFixed(wish)) sheet.room.line(...middleLine(wish))
  for (const { label, wish, write } of texts.sort((a, b) => rankOf(a) - rankOf(b))) {
    // While a value changes, its label is still the same one.
    let key = label.text.replace(/[\d.,−-]+/g, '')
    while (sheet.choices.has(key)) key += '′'
    let place = sheet.room.take(wish, before?.get(key))
    if (place) write(place)
    else if (label.short) {
      const short = lettering(ctx, colors, { ...label, text: label.short })
      place = sheet.room.take(short.wish, before?.get(key))
      if (place) short.write(place)
    }
    sheet.choices.set(key, place?.choice ?? 0)
  }
  ctx.restore()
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

/** What a label needs, and how it is written where it finds that. */
function lettering(ctx: CanvasRenderingContext2D, colors: ThemeColors, label: LabelSheet['labels'][0]) {
  const { text, at, side = [1, -1], gap = 5, reach = 27, minor, plate } = label
  const { color = colors.ink, paper = colors.bg, size = 12, weight = 600, italic, mono, alpha } = label
  const fonts = [size, 0.75 * size].map(
    (px) => `${italic ? 'italic ' : ''}${plotFont(colors, px, weight, mono ? colors.mono : colors.font)}`,
  )
  const widths = text.split(/(?<=^\p{L})_(?=\w+$)/u).map((part, i) => {
    ctx.font = fonts[i]!
    return { part, width: ctx.measureText(part).width }
  })
  const [padding, line] = [plate ? 5 : 0, size * colors.textScale]
  const wish: Wish = {
    width: widths.reduce((sum, { width }) => sum + width, 2 * padding),
    height: 0.95 * line + 1.2 * padding,
    at: typeof at[0] === 'number' ? [at as Point] : (at as readonly Point[]),
    gap,
    side,
    reach,
    patience: minor ? 12 : 40,
  }
  function write({ left, top, right, bottom }: Box) {
    ctx.globalAlpha = alpha
    if (plate) {
      ctx.beginPath()
      ctx.roundRect(left, top, right - left, bottom - top, (bottom - top) / 2)
      ctx.fillStyle = withAlpha(paper, 0.9)
      ctx.fill()
      strokePath(ctx, withAlpha(color, 0.55), 1)
    }
    Object.assign(ctx, { fillStyle: color, lineWidth: 3, textAlign: 'left', textBaseline: 'alphabetic' })
    let x = left + padding
    for (const [i, { part, width }] of widths.entries()) {
      ctx.font = fonts[i]!
      drawHaloText(ctx, part, x, top + 0.6 * padding + 0.74 * line + i * 0.25 * line, paper)
      x += width
    }
  }
  return { wish, write }
}

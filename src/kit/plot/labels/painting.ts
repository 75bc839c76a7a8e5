import { clamp } from '../../../engines/numeric/clamp.ts'
import { strokePath } from '../painters/stroke.ts'
import { drawHaloText, plotFont } from '../painters/texts.ts'
import type { ThemeColors } from '../theme-colors.ts'
import { type Label, type LabelSheet, sheets } from './labels.ts'
import { type Box, distanceTo, LabelRoom, type Place, type Point, type Wish } from './room.ts'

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

/** Where each label of a canvas stood last, and in which form: so it stays while it can, and nothing flickers. */
const choicesOn = new WeakMap<CanvasRenderingContext2D, Map<string, Choice>>()

interface Choice {
  form: number
  choice: number
  at: Point
}

function writeLabels(ctx: CanvasRenderingContext2D, colors: ThemeColors, { room, labels }: LabelSheet) {
  const last = choicesOn.get(ctx)
  const choices = new Map<string, Choice>()
  choicesOn.set(ctx, choices)
  // A curve out of sight gives its name no place.
  const placed = labels.filter(({ at }) => !Array.isArray(at) || at.length > 0)
  const texts = placed.map((label) => ({ label, ...lettering(ctx, colors, label, room.width) }))
  // The numbers of an axis come last, but the others keep off them while they can.
  for (const { label, wish } of texts) {
    const number = isNumber(label, wish) && room.find(wish)
    if (number) room.keep(number, NUMBER)
  }
  const told: { text: string; at: Point }[] = []
  for (const { label, wish, write } of texts.sort((a, b) => rankOf(a) - rankOf(b))) {
    // The focus F is no news where a point is called F₁, nor the vertex where it is called V.
    const says = ({ text, at: [x, y] }: (typeof told)[0]) =>
      (text.startsWith(label.text) || text === label.short) &&
      Math.hypot(x - wish.at[0]![0], y - wish.at[0]![1]) < 2
    if (label.minor && told.some(says)) continue
    // While a value changes, its label is still the same one. The number of an axis is that number.
    let key = wish.reach ? label.text.replace(/[\d.,−-]+/g, '') : label.text
    while (choices.has(key)) key += '′'
    const forms = [{ wish, write }]
    if (label.short)
      forms.push(lettering(ctx, colors, { ...label, text: label.short, short: undefined }, room.width))
    const canGoFar = wish.reach && !label.minor
    const [at, old] = [wish.at[0]!, last?.get(key)]
    const hasLeapt = old && wish.reach && Math.hypot(at[0] - old.at[0], at[1] - old.at[1]) > LEAP
    const before = hasLeapt ? undefined : old
    const find = (from: Form[]) => bestOf(room, from, before, label.steady)
    const found = find(forms) ?? (canGoFar ? find(forms.map(farther)) : undefined)
    if (!found) continue
    choices.set(key, { form: found.form, choice: found.place.choice, at })
    room.occupy(found.place)
    told.push({ text: label.text, at })
    // A text without a gap is the end of nothing: it stands for itself.
    if (wish.gap && wish.reach) drawLeader(ctx, room, found.place, wish.gap, label.color ?? colors.ink)
    found.write(found.place)
  }
}

interface Form {
  wish: Wish
  write(box: Box): void
}

/** The whole text, or the short one where that stands much better. */
function bestOf(room: LabelRoom, forms: readonly Form[], before?: Choice, steady = STEADY) {
  let best: { place: Place; form: number; write: Form['write'] } | undefined
  for (const [form, { wish, write }] of forms.entries()) {
    if (best && best.place.cost < LOST) break
    const place = room.find(wish, before?.form === form ? before.choice : undefined, steady)
    if (place && !(best && best.place.cost < place.cost + LOST)) best = { place, form, write }
  }
  return best
}

/** Rather far away, at the end of a line, than not at all. */
const farther = ({ wish, write }: Form): Form => ({
  write,
  wish: { ...wish, reach: FAR, patience: 3 * wish.patience, isLed: true },
})

/** Draws a line to what a text names, where that is not beside it. */
function drawLeader(
  ctx: CanvasRenderingContext2D,
  room: LabelRoom,
  place: Place,
  gap: number,
  color: string,
) {
  const [x, y] = place.named
  const end = [clamp(x, place.left, place.right), clamp(y, place.top, place.bottom)] as const
  const distance = distanceTo(place, place.named)
  if (distance < gap + 16) return
  const part = gap / distance
  const start = [x + part * (end[0] - x), y + part * (end[1] - y)] as const
  ctx.beginPath()
  ctx.moveTo(...start)
  ctx.lineTo(...end)
  ctx.globalAlpha = 0.6
  strokePath(ctx, color, 1)
  room.line(start, end)
}

const isNumber = ({ isFixed }: Label, { reach, at }: Wish) => !isFixed && !reach && at.length === 1

const rankOf = ({ label, wish }: { label: Label; wish: Wish }) =>
  label.isFixed ? -1 : (wish.reach ? 0 : 2) + (label.minor ? 1 : 0)

/** How much better another place must be for a name on a moving body: less, and it would jump about. */
const STEADY = 24
/** What is so far from where it was has not moved: it is drawn anew, and so is its name. */
const LEAP = 40
/** What a short text must save, in what the whole one would lie on or how far it would go. */
const LOST = 10
/** What it costs to stand where an axis has its number. */
const NUMBER = 18
/** How far a text may go from what it names. */
const FAR = 120

/** What a label needs, and how it is written where it finds that. A sentence that is too long for the sheet is written smaller. */
function lettering(
  ctx: CanvasRenderingContext2D,
  colors: ThemeColors,
  label: LabelSheet['labels'][0],
  room: number,
) {
  const { text, at, side = [1, -1], gap = 5, isFixed, minor, plate, short } = label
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
    reach: isFixed ? 0 : (label.reach ?? 27),
    patience: isFixed ? Number.POSITIVE_INFINITY : minor && label.reach !== 0 ? 22 : 60,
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

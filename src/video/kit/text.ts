import { type Ctx, type Faded, layer } from './canvas.ts'
import { FUENTES, VIDEO_COLORS } from './palette.ts'
import { vtClamp, vtLerp } from './timing.ts'

export interface TextOptions extends Faded {
  /** The fraction that has been typed. */
  p?: number
  color?: string
  style?: 'italic'
  /** Weight: 500. */
  w?: number
  /** 24. */
  size?: number
  /** One of `FUENTES`. */
  font?: string
  align?: CanvasTextAlign
  /** `y` is the text's middle unless this says otherwise. */
  base?: CanvasTextBaseline
  /** A longer text is squeezed to this width. */
  max?: number
}

/** One line of text. Returns the natural width of what is shown. */
export function vtText(
  ctx: Ctx,
  value: string | number,
  x: number,
  y: number,
  options: TextOptions = {},
): number {
  const { a = 1, p = 1, color = VIDEO_COLORS.ink, size = 24, w, font, style } = options
  const whole = String(value)
  const text = p < 1 ? whole.slice(0, Math.floor(whole.length * Math.max(0, p))) : whole
  let width = 0
  layer(ctx, a, () => {
    const face = fontOf(size, w, font, style)
    ctx.font = face
    ctx.textAlign = options.align ?? 'left'
    ctx.textBaseline = options.base ?? 'middle'
    ctx.fillStyle = color
    ctx.fillText(text, x, y, options.max)
    width = widthOf(ctx, text, face)
  })
  return width
}

export function vtMeasure(ctx: Ctx, text: string, size: number, weight?: number, font?: string): number {
  return widthOf(ctx, text, fontOf(size, weight, font))
}

const MOST_WIDTHS = 5000
const widths = new Map<string, number>()

function widthOf(ctx: Ctx, text: string, face: string): number {
  const key = `${face} ${text}`
  let width = widths.get(key)
  if (width !== undefined) return width
  ctx.save()
  ctx.font = face
  width = ctx.measureText(text).width
  ctx.restore()
  if (widths.size >= MOST_WIDTHS) widths.clear()
  widths.set(key, width)
  return width
}

/** A paragraph whose first line is at `y`, with lines `lh` apart (1.35 sizes). Returns its height. */
export function vtTextBlock(
  ctx: Ctx,
  text: string,
  x: number,
  y: number,
  width: number,
  options: Omit<TextOptions, 'p'> & { lh?: number } = {},
): number {
  const { size = 18, lh = 1.35 * size, w, font } = options
  const lines = wrapLines(ctx, text, width, size, w, font)
  for (const [i, line] of lines.entries()) vtText(ctx, line, x, y + i * lh, { ...options, size })
  return lines.length * lh
}

/** Breaks at blanks, and at every line feed. */
export function wrapLines(
  ctx: Ctx,
  text: string,
  width: number,
  size: number,
  weight?: number,
  font?: string,
): string[] {
  const face = fontOf(size, weight, font)
  return text.split('\n').flatMap((paragraph) => {
    const lines: string[] = []
    for (const word of paragraph.split(' ')) {
      const longer = `${lines.at(-1)} ${word}`
      if (lines.length && widthOf(ctx, longer, face) <= width) lines[lines.length - 1] = longer
      else lines.push(word)
    }
    return lines
  })
}

/** A whole number that runs from `from` to `to` as `p` goes to 1. */
export function contador(
  ctx: Ctx,
  from: number,
  to: number,
  p: number,
  x: number,
  y: number,
  options?: TextOptions,
): void {
  vtText(ctx, Math.round(vtLerp(from, to, vtClamp(p))), x, y, options)
}

/** A number without trailing zeros and with a true minus sign: −2.5. */
export const vtNumber = (value: number, decimals = 2): string =>
  String(Number(value.toFixed(decimals))).replace('-', '−')

export function fontOf(size: number, weight = 500, font = FUENTES.ui, style = ''): string {
  // Each new size makes the browser set a face up, so a text that grows does so in quarters.
  return `${font === FUENTES.matI ? 'italic' : style} ${weight} ${Math.round(size * 4) / 4}px ${font}`
}

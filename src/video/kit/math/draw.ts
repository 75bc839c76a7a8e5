// Formulas are a subset of LaTeX: fractions, roots, scripts, `\left…\right`, `\binom`, `\lim`, matrices and `cases`,
// `\text`, `\mathbb`, `\mathcal`, and the signs of `symbols.ts`. Three commands are the film's own:
// `\col{oro}{…}` colours (a role of `VIDEO_COLORS`, or #rrggbb), `\hl{…}` highlights, `\k{name}{…}` names a morph group.
import { type Ctx, type Faded, layer } from '../canvas.ts'
import { VIDEO_COLORS } from '../palette.ts'
import { trazo, vtBox } from '../shapes.ts'
import { fontOf } from '../text.ts'
import { vtClamp, vtEase, vtLerp } from '../timing.ts'
import { HOOK, type MathPart, vtLayoutTex } from './layout.ts'

export interface TexOptions extends Faded {
  /** 40. */
  size?: number
  color?: string
  align?: 'left' | 'center' | 'right'
}

/** A formula on the baseline `y`, written up to the fraction `p`. Returns the width of the whole. */
export function vtDrawTex(
  ctx: Ctx,
  tex: string,
  x: number,
  y: number,
  { size = 40, color = VIDEO_COLORS.ink, a = 1, align, p = 1 }: TexOptions & { p?: number } = {},
): number {
  const box = vtLayoutTex(ctx, tex)
  const left = vtTexLeft(box.w * size, x, align)
  for (const [i, part] of box.p.entries()) {
    vtDrawMathPart(ctx, part, left, y, size, color, a * vtClamp(p * box.p.length - i))
  }
  return box.w * size
}

/** A formula being typed: nothing at `p` = 0, all at 1. */
export function vtTypeTex(
  ctx: Ctx,
  tex: string,
  p: number,
  x: number,
  y: number,
  options?: TexOptions,
): number {
  return vtDrawTex(ctx, tex, x, y, { ...options, p })
}

/** Its width, and how far it reaches above and below the baseline. */
export function vtMeasureTex(ctx: Ctx, tex: string, size: number): { w: number; asc: number; desc: number } {
  const { w, asc, desc } = vtLayoutTex(ctx, tex)
  return { w: w * size, asc: asc * size, desc: desc * size }
}

export interface MorphOptions extends TexOptions {
  /** Where the second formula stands, if elsewhere. */
  x2?: number
  y2?: number
  /** How high the moving signs hop: −18. */
  arco?: number
  /** The colour of what only the second has. */
  nuevo?: string
}

/**
 * One formula turning into another as `p` goes to 1. Equal signs of the same `\k` group, or of none, pair up in
 * order and travel; the others fade out and in.
 */
export function vtTexMorph(
  ctx: Ctx,
  from: string,
  to: string,
  p: number,
  x: number,
  y: number,
  options: MorphOptions = {},
): void {
  const {
    size = 40,
    a = 1,
    x2 = x,
    y2 = y,
    align,
    arco = -18,
    color = VIDEO_COLORS.ink,
    nuevo = color,
  } = options
  const [first, second] = [vtLayoutTex(ctx, from), vtLayoutTex(ctx, to)]
  const [left, left2] = [vtTexLeft(first.w * size, x, align), vtTexLeft(second.w * size, x2, align)]
  const m = vtEase(p)
  const unpaired = new Map(second.p.map((part) => [part.k, part]))
  for (const part of first.p) {
    const twin = unpaired.get(part.k)
    unpaired.delete(part.k)
    if (!twin) {
      vtDrawMathPart(ctx, part, left, y - 20 * m, size, color, a * vtClamp(1 - 2 * m))
      continue
    }
    const between = { ...(m < 0.5 ? part : twin) }
    for (const length of ['x', 'y', 'w', 'h', 'size'] as const)
      between[length] = vtLerp(part[length], twin[length], m)
    if (part.font === twin.font) between.sy = vtLerp(part.sy, twin.sy, m)
    const hop = Math.sin(Math.PI * m) * arco
    vtDrawMathPart(ctx, between, vtLerp(left, left2, m), vtLerp(y, y2, m) + hop, size, color, a)
  }
  for (const part of unpaired.values()) {
    vtDrawMathPart(ctx, part, left2, y2 + 20 * (1 - m), size, nuevo, a * vtClamp(2 * m - 1))
  }
}

function vtTexLeft(width: number, x: number, align: TexOptions['align'] = 'left'): number {
  return x - width * { left: 0, center: 0.5, right: 1 }[align]
}

function vtDrawMathPart(
  ctx: Ctx,
  part: MathPart,
  left: number,
  baseline: number,
  em: number,
  ink: string,
  a: number,
) {
  const [x, y, w, h, size] = [
    left + part.x * em,
    baseline + part.y * em,
    part.w * em,
    part.h * em,
    part.size * em,
  ]
  const color = part.color ?? ink
  const thickness = Math.max(1.2, 0.045 * size)
  layer(ctx, a, () => {
    ctx.fillStyle = color
    if (part.tipo === 'barra') ctx.fillRect(x, y - thickness / 2, w, thickness)
    else if (part.tipo === 'caja')
      vtBox(ctx, x, y, w, h, { r: 6, fill: part.color ?? VIDEO_COLORS.oro, a: 0.24 })
    else if (part.tipo === 'raiz') {
      const knee = y + h - Math.min(0.45 * h, 0.7 * size)
      const corners = [
        [0.06, knee + 0.07 * size],
        [0.16, knee],
        [0.33, y + h],
        [HOOK - 0.02, y],
      ] as const
      const points = corners.map(([along, level]) => [x + along * size, level] as const)
      trazo(ctx, [...points, [x + w, y]], 1, { color, w: thickness })
      trazo(ctx, points.slice(1, 3), 1, { color, w: 1.6 * thickness })
    } else {
      ctx.font = fontOf(size, 400, part.font)
      ctx.textAlign = 'left'
      ctx.textBaseline = 'alphabetic'
      ctx.transform(1, 0, 0, part.sy, x, y)
      ctx.fillText(part.t!, 0, 0)
    }
  })
}

import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { drawVectorArrow } from '../../kit/painters/arrows.ts'
import { type Caption, drawCaptions } from '../../kit/painters/captions.ts'
import { drawChargeBall } from '../../kit/painters/charges.ts'
import { type Point, type Sheet, toScreen } from '../../kit/painters/lines.ts'
import { toneColor } from '../../kit/tones.ts'
import {
  chargeName,
  chargeTone,
  formatCharge,
  type Item,
  type Probe,
  probe,
  type Settings,
} from './settings.ts'

/** In pixels. */
export function radiusOf(item: Item, { list, test }: Settings): number {
  return item === test
    ? 8
    : 9 + 8 * Math.sqrt(Math.abs(item.q) / Math.max(...list.map(({ q }) => Math.abs(q))))
}

export function sceneBounds({ list, test }: Settings): [number, number, number, number] {
  function span(axis: 'x' | 'y'): [number, number] {
    const values = [...list, test].map((item) => item[axis])
    const [low, high] = [Math.min(...values), Math.max(...values)]
    const half = Math.max(2, (high - low) / 2 + 1.5)
    return [(low + high) / 2 - half, (low + high) / 2 + half]
  }
  return [...span('x'), ...span('y')]
}

/** The charges, the arrows at the test charge, and their names. */
export function drawCharges(sheet: Sheet, settings: Settings, selected?: Item): void {
  const { ctx, vp, colors } = sheet
  const { list, test, show, unit } = settings
  const found = probe(settings)
  function drawBall(item: Item, color?: string) {
    const [at, r] = [toScreen(vp, [item.x, item.y]), radiusOf(item, settings)]
    drawChargeBall(ctx, at, r, item.q, colors, color)
    if (item === selected) {
      ctx.beginPath()
      ctx.arc(...at, r + 5, 0, 2 * Math.PI)
      strokePath(ctx, colors.accent, 2, [4, 3])
    }
    return [...at, r] as const
  }

  const names = list.map((charge, at): Caption => {
    const [x, y, r] = drawBall(charge)
    const color = show.parts ? toneColor(colors, chargeTone(at)) : colors.ink
    return { text: `${chargeName(at)} ${formatCharge(charge.q, unit)}`, at: [x + r + 4, y - 0.6 * r], color }
  })
  const arrowNames = drawFieldVectors(sheet, settings, found)
  const [x, y] = drawBall(test, colors.warn)
  // On the side from which no arrow of the field leaves.
  const angle = ((Number.isNaN(found.field.angle) ? 45 : found.field.angle) * Math.PI) / 180
  const [dx, dy] = [-Math.cos(angle), Math.sin(angle)]
  const text = `q₀ ${formatCharge(test.q, unit)}`
  const own: Caption = { text, at: [x + 20 * dx, y + 20 * dy + 4], color: colors.warn, align: alignAway(dx) }
  drawCaptions(sheet, [own, ...arrowNames.splice(-2).reverse(), ...names, ...arrowNames], 34)
}

const alignAway = (dx: number) => (dx < -0.3 ? 'right' : dx > 0.3 ? 'left' : 'center')

/** Gives the names of the arrows, that of the resultant last. */
function drawFieldVectors(
  { ctx, vp, colors }: Sheet,
  { test, show }: Settings,
  { field, force }: Probe,
): Caption[] {
  const parts = show.parts ? field.parts : []
  const longest = Math.max(field.E, ...parts.map(({ E }) => E))
  if (!(longest > 0)) return []
  const scale = Math.min(110, 0.3 * vp.width) / longest
  const names: Caption[] = []
  /** `dx` and `dy` are pixels, up being positive. Gives the tip. */
  function arrow(
    from: Point,
    dx: number,
    dy: number,
    text: string,
    color: string,
    options: { width: number; comps?: boolean },
  ): Point {
    const tip: Point = [from[0] + dx / vp.sx, from[1] + dy / vp.sy]
    drawVectorArrow(ctx, vp, from, [dx / vp.sx, dy / vp.sy], color, colors, options)
    const [[x, y], length] = [toScreen(vp, tip), Math.hypot(dx, dy)]
    if (length > 12)
      names.push({
        text,
        color,
        at: [x + (9 * dx) / length, y - (11 * dy) / length + 4],
        align: alignAway(dx / length),
      })
    return tip
  }

  const P: Point = [test.x, test.y]
  let from = P
  for (const [at, { Ex, Ey }] of parts.entries()) {
    const tip = arrow(
      from,
      scale * Ex,
      scale * Ey,
      chargeName(at).replace('q', 'E'),
      toneColor(colors, chargeTone(at)),
      { width: 2.4 },
    )
    if (show.chain) from = tip
  }
  if (show.force && force.F > 0) {
    const stretch = Math.max(60, 1.3 * scale * field.E) / force.F
    arrow(P, stretch * force.Fx, stretch * force.Fy, 'F', colors.bad, { width: 2.2 })
  }
  arrow(P, scale * field.Ex, scale * field.Ey, 'E', colors.accent, { width: 4.2, comps: show.comps })
  return names
}

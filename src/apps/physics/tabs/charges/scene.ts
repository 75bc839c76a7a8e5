/*
 * Draws the charges and, at the test charge, the arrows for the fields and the force. One probe of
 * the settings supplies every arrow and the side on which the test charge's name goes. Arrow
 * lengths are worked out in pixels and turned into plane units just before drawing, so they don't
 * grow with the zoom. Ball sizes and the bounds of the scene come from the same settings.
 */
import { labelRoom } from '../../../../kit/plot/labels/labels.ts'
import { boundsAround } from '../../../../kit/plot/painters/conic.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { drawVectorArrow } from '../../kit/painters/arrows.ts'
import { drawName } from '../../kit/painters/captions.ts'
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
  // The test charge is recognised by identity and has a fixed size. Others run from 9 to 17 pixels
  // by the root of their share of the largest: a quarter of it gives 9 + 8 × 0.5 = 13.
  return item === test
    ? 8
    : 9 + 8 * Math.sqrt(Math.abs(item.q) / Math.max(...list.map(({ q }) => Math.abs(q))))
}

export function sceneBounds({ list, test }: Settings): [number, number, number, number] {
  const [x0, x1, y0, y1] = boundsAround([...list, test].map(({ x, y }) => [x, y]))
  // The larger side sets the margin for both axes: a box 4 wide and 1.5 high gets 1.4 all round.
  const room = 0.35 * Math.max(x1 - x0, y1 - y0)
  return [x0 - room, x1 + room, y0 - room, y1 + room]
}

/** The charges, the arrows at the test charge, and their names. */
export function drawCharges(sheet: Sheet, settings: Settings, selected?: Item): void {
  const { ctx, vp, colors } = sheet
  const { list, test, show, unit } = settings
  const found = probe(settings)
  function drawBall(item: Item, color?: string) {
    const [at, r] = [toScreen(vp, [item.x, item.y]), radiusOf(item, settings)]
    labelRoom(ctx)?.mark(at, r)
    drawChargeBall(ctx, at, r, item.q, colors, color)
    if (item === selected) {
      ctx.beginPath()
      ctx.arc(...at, r + 5, 0, 2 * Math.PI)
      strokePath(ctx, colors.accent, 2, [4, 3])
    }
    return [...at, r] as const
  }

  // Arrows come first so that the balls cover their tails.
  drawFieldVectors(sheet, settings, found)
  const [x, y, r] = drawBall(test, colors.warn)
  // On the side from which no arrow of the field leaves.
  const angle = ((Number.isNaN(found.field.angle) ? 45 : found.field.angle) * Math.PI) / 180
  // Screen y grows downwards, so the opposite of the field is (-cos, +sin). A field pointing right
  // puts the name on the left, one pointing up puts it below.
  const side = [-Math.cos(angle), Math.sin(angle)] as const
  drawName(sheet, {
    text: `q₀ ${formatCharge(test.q, unit)}`,
    short: 'q₀',
    at: [x, y],
    side,
    gap: r + 4,
    color: colors.warn,
  })
  for (const [index, charge] of list.entries()) {
    const [x, y, r] = drawBall(charge)
    const color = show.parts ? toneColor(colors, chargeTone(index)) : colors.ink
    const name = chargeName(index)
    drawName(sheet, {
      text: `${name} ${formatCharge(charge.q, unit)}`,
      short: name,
      at: [x, y],
      gap: r + 4,
      color,
    })
  }
}

function drawFieldVectors(
  { ctx, vp, colors, labels }: Sheet,
  { test, show }: Settings,
  { field, force }: Probe,
): void {
  const parts = show.parts ? field.parts : []
  const longest = Math.max(field.E, ...parts.map(({ E }) => E))
  // Written as a negation so that NaN leaves as well as 0; the scale below divides by this value.
  if (!(longest > 0)) return
  // Pixels per N/C. The longest field arrow takes 110 pixels or 30% of the width, whichever is
  // less: 90 in a view 300 wide.
  const scale = Math.min(110, 0.3 * vp.width) / longest
  /** `dx` and `dy` are pixels, up being positive. Gives the tip. */
  function arrow(
    from: Point,
    dx: number,
    dy: number,
    text: string,
    color: string,
    options: { width: number; comps?: boolean },
  ): Point {
    // Arrows of 12 pixels or less go without a name.
    const label = labels && Math.hypot(dx, dy) > 12 && text
    drawVectorArrow(ctx, vp, from, [dx / vp.sx, dy / vp.sy], color, colors, { ...options, label })
    return [from[0] + dx / vp.sx, from[1] + dy / vp.sy]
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
    // Chained, each arrow starts at the tip of the last, and the final tip meets that of the
    // resultant. Otherwise all start at P.
    if (show.chain) from = tip
  }
  if (show.force && force.F > 0) {
    // Newtons can't share the scale of the field, so F is drawn 1.3 times as long as E, but at
    // least 60 pixels: 100 gives 130, 20 gives 60.
    const stretch = Math.max(60, 1.3 * scale * field.E) / force.F
    arrow(P, stretch * force.Fx, stretch * force.Fy, 'F', colors.bad, { width: 2.2 })
  }
  arrow(P, scale * field.Ex, scale * field.Ey, 'E', colors.accent, { width: 4.2, comps: show.comps })
}

import { isMissingOrder, principalMaxima } from '../../../../../domain/physics/diffraction/orders.ts'
import {
  gratingOf,
  hasSlits,
  isArea,
  openingOf,
  placeOfSine,
  representativeWavelength,
  sourceLines,
} from '../../../../../domain/physics/diffraction/setup.ts'
import { strokePath } from '../../../../../kit/plot/painters/stroke.ts'
import { withAlpha } from '../../../../../kit/plot/theme-colors.ts'
import { formatMeasure } from '../../../kit/format.ts'
import { fillDisc } from '../../../kit/painters/bodies.ts'
import { drawDimension } from '../../../kit/painters/dimension.ts'
import { drawSegment } from '../../../kit/painters/lines.ts'
import { shadeColor } from '../../../kit/tones.ts'
import { lineColour } from '../look.ts'
import { firstSine } from '../marks.ts'
import { type Bench, drawBarrier, drawRay, drawSource, drawWedge } from './parts.ts'

/** One slit, two, a grating, the rectangle or the circle. */
export function drawAperture(bench: Bench): void {
  const { vp, state, cy, xP, Hs, say } = bench
  const { N } = gratingOf(state)
  const drawn = Math.min(9, N)
  const pitch = N === 2 ? 16 : 8
  drawSource(bench)
  drawBarrier(
    bench,
    Array.from({ length: drawn }, (_, k) => cy + (k - (drawn - 1) / 2) * pitch),
    N > 1 ? 3 : 10,
  )
  if (hasSlits(state)) drawOrders(bench)
  else drawWedge(bench, 4, Hs / 2 / (0.9 * 3.2))
  drawFirstAngle(bench)
  drawInset(bench)
  if (N > 9) say(`… ${N} rendijas`, [xP + 8, cy + 50], undefined, 'left')
  // A low stage has no free line for it, and the note under the results says it, too.
  if (vp.height >= 150)
    say('esquema: la escala vertical está exagerada (d, a ≪ L)', [vp.width - 6, 14], undefined, 'right')
}

/** The lowest orders of each line, 200 rays at most. */
function drawOrders(bench: Bench) {
  const { state, reach, xP, xS, cy, Y } = bench
  const lines = sourceLines(state).filter(({ band }, at) => !band || at % 7 === 3)
  const highest = Math.floor((200 / lines.length - 1) / 2)
  const rays = lines.flatMap((line) =>
    principalMaxima(state, line.nm, -reach, reach, highest)
      .filter(({ m, x }) => Math.abs(x) <= reach && !isMissingOrder(state, m))
      .map((order) => ({ ...order, ...line })),
  )
  for (const { m, x, nm, w } of rays) {
    const alpha = Math.min(1, 4 / Math.sqrt(rays.length)) * w * (m ? 0.75 : 1)
    drawRay(bench, [xP, cy], [xS - 7, Y(x)], lineColour(nm), alpha)
  }
}

function drawFirstAngle({ ctx, palette, state, reach, xP, xS, cy, Y, say }: Bench) {
  const sine = firstSine(state, representativeWavelength(state))
  const first = placeOfSine(state, sine)
  if (!(first <= reach)) return
  const y = Y(first)
  for (const end of [cy, y]) drawSegment(ctx, [xP, cy], [xS, end], palette.angulo, 1.2, [5, 4])
  const radius = Math.min(64, 0.3 * (xS - xP))
  ctx.beginPath()
  ctx.arc(xP, cy, radius, Math.atan2(y - cy, xS - xP), 0)
  strokePath(ctx, palette.angulo, 1.6)
  drawDimension(ctx, [xS + 14, cy], [xS + 14, y], palette.maximo)
  say(
    `θ₁ = ${formatMeasure((Math.asin(sine) * 180) / Math.PI, '°', 3)}`,
    [xP + radius, cy + 16],
    palette.angulo,
  )
  say(`y₁ = ${formatMeasure(first, 'mm', 3)}`, [xS + 12, y - 6], palette.maximo, 'left')
  say(hasSlits(state) ? 'm = 1' : 'primer mínimo', [xS - 12, y - 6], palette.angulo, 'right')
}

/** The aperture from the front, to scale. */
function drawInset({ ctx, vp, palette, state, light, xP, cy, say }: Bench) {
  const { mode, b, d } = state
  const a = openingOf(state)
  const r = Math.min(40, 0.13 * vp.height)
  const [x, y] = [Math.max(r + 8, xP - r - 24), vp.height - r - 35]
  const count = Math.min(7, gratingOf(state).N)
  const scale = (1.25 * r) / (mode === 'rect' ? Math.max(a, b) : (count - 1) * d + a)
  const middleOf = (slit: number) => x + (slit - (count - 1) / 2) * d * scale
  const [half, tall] = [Math.max(0.5, (a * scale) / 2), mode === 'rect' ? (b * scale) / 2 : r]
  drawSegment(ctx, [x, y], [xP, cy + 6], withAlpha(palette.suave, 0.5), 1, [3, 3])
  fillDisc(ctx, [x, y], r, palette['metal-2'])
  strokePath(ctx, palette.laton, 3)
  ctx.save()
  ctx.clip()
  ctx.fillStyle = shadeColor(light, 0.25)
  if (mode === 'circular') fillDisc(ctx, [x, y], half, ctx.fillStyle)
  else
    for (let slit = 0; slit < count; slit++) ctx.fillRect(middleOf(slit) - half, y - tall, 2 * half, 2 * tall)
  ctx.restore()
  const measured = middleOf(Math.min(1, count - 1))
  drawDimension(ctx, [measured - half, y], [measured + half, y], palette.hueco)
  if (count > 1) drawDimension(ctx, [middleOf(0), y + 9], [middleOf(1), y + 9], palette.tinta)

  const opening = mode === 'circular' ? `D = ${a} µm` : `a × b = ${a} × ${b} µm`
  const slits = `a = ${a} µm${count > 1 ? ` · d = ${d} µm` : ''}`
  say(isArea(state) ? opening : slits, [6, vp.height - 21], palette.tinta, 'left')
  if (r > 12) say('lupa: de frente, a escala', [6, vp.height - 5], undefined, 'left')
}

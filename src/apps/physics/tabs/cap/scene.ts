import { formatDecimal, formatEngineering } from '../../../../domain/physics/electricity/electric-values.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { withStops } from '../../kit/painters/bodies.ts'
import { signColor } from '../../kit/painters/charges.ts'
import { drawLabel, type Point } from '../../kit/painters/lines.ts'
import { measurePath } from '../../kit/schematic/flow-dots.ts'
import { drawSceneTitle } from '../../kit/stage/apparatus.ts'
import { polyline } from '../../kit/stage/pen.ts'
import {
  drawCharges,
  drawDielectricSlab,
  drawField,
  drawSpark,
  isRoomy,
  type Scene,
  strokeLine,
} from './gap.ts'
import { THICKNESS } from './layout.ts'

export function drawPlateCapacitor(scene: Scene): void {
  const { ctx, pen, layout, state, onPlate } = scene
  pen.reserve([layout.x0, layout.top - THICKNESS, layout.length, layout.gap + 2 * THICKNESS])
  ctx.lineCap = 'round'
  drawCircuit(scene)
  drawDielectricSlab(scene)
  drawField(scene)
  drawPlate(scene, layout.top - THICKNESS, onPlate)
  drawPlate(scene, layout.bottom, false)
  drawCharges(scene)
  if (state.zonaRuptura) drawSpark(scene)
  if (state.F > 0) drawSlabForce(scene)
  if (isRoomy(scene.colors)) drawDimensions(scene)
  drawTexts(scene)
}

function drawPlate({ ctx, colors, layout }: Scene, y: number, isHovered: boolean) {
  ctx.save()
  ctx.shadowColor = 'rgba(0,0,0,0.28)'
  ctx.shadowBlur = 6
  ctx.shadowOffsetY = 2
  ctx.fillStyle = withStops(ctx.createLinearGradient(0, y, 0, y + THICKNESS), [
    [0, '#f1f5f9'],
    [0.4, '#b6c0cd'],
    [1, '#6b7787'],
  ])
  ctx.beginPath()
  ctx.roundRect(layout.x0, y, layout.length, THICKNESS, 2)
  ctx.fill()
  ctx.restore()
  if (isHovered) strokePath(ctx, colors.accent, 2)
}

function drawCircuit({ ctx, colors, layout, state, motion }: Scene) {
  const { battery: x, lead, top, bottom, topWire, bottomWire } = layout
  const y = bottomWire - 24
  const [hinge, contact] = [x + 30, x + 58]
  const isConnected = state.modo === 'V'
  // Both in the sense in which the current charges the top plate.
  const upper = polyline(
    x,
    y - 5,
    x,
    topWire,
    hinge,
    topWire,
    contact,
    topWire,
    lead,
    topWire,
    lead,
    top - THICKNESS,
  )
  const lower = polyline(lead, bottom + THICKNESS, lead, bottomWire, x, bottomWire, x, y + 5)
  const lift = isConnected ? 0 : -0.62
  const blade: Point = [hinge + 28 * Math.cos(lift), topWire + 28 * Math.sin(lift)]
  for (const wire of [[...upper.slice(0, 3), blade], upper.slice(3), lower])
    strokeLine(ctx, wire, colors.ink, 2)
  const dot = (at: Point, r: number, color: string) => {
    ctx.fillStyle = color
    ctx.beginPath()
    ctx.arc(...at, r, 0, 2 * Math.PI)
    ctx.fill()
  }
  for (const end of [hinge, contact]) dot([end, topWire], 3.2, colors.ink)
  const status = {
    color: isConnected ? colors.good : colors.warn,
    size: 11,
    align: 'center' as const,
    minor: true,
  }
  if (isRoomy(colors))
    drawLabel(ctx, isConnected ? 'conectado' : 'aislado', [hinge + 14, topWire + 17], colors, status)

  const up = state.battery < 0 ? -1 : 1
  strokeLine(ctx, polyline(x - 15, y - 5 * up, x + 15, y - 5 * up), colors.ink, 2.2)
  strokeLine(ctx, polyline(x - 7, y + 5 * up, x + 7, y + 5 * up), colors.ink, 4.2)
  drawLabel(ctx, '+', [x - 16, y - 14 * up + 4], colors)
  if (isRoomy(colors))
    drawLabel(ctx, formatEngineering(Math.abs(state.battery), 'V'), [x + 20, y + 4], colors)

  if (!isConnected || motion.flow <= 0) return
  const first = (((60 * motion.time * motion.sense) % 18) + 18) % 18
  for (const { length, at } of [upper, lower].map(measurePath)) {
    for (let along = first; along < length; along += 18)
      dot(at(along), 2.8, withAlpha(colors.series[0]!, motion.flow))
  }
}

function drawSlabForce({ ctx, colors, layout, state }: Scene) {
  const { edge, length, width, centre, bottom } = layout
  const tail = Math.min(edge + length, width) - 6
  const tip = tail - Math.min(54, Math.max(18, 36 + 6 * Math.log10(state.F / 1e-6)))
  const arrow = polyline(tail, centre, tip, centre, tip + 7, centre - 5, tip, centre, tip + 7, centre + 5)
  strokeLine(ctx, arrow, colors.bg, 6)
  strokeLine(ctx, arrow, colors.bad, 2.6)
  if (!isRoomy(colors)) return
  const at: Point = [Math.min(width - 4, Math.max(tail, layout.x1 + 84)), bottom + THICKNESS + 14]
  drawLabel(ctx, `F = ${formatEngineering(state.F, 'N', 3)}`, at, colors, {
    color: colors.bad,
    align: 'right',
  })
}

function drawDimensions({ ctx, colors, layout, state }: Scene) {
  const { x0, x1, top, bottom, centre, bottomWire } = layout
  const [x, y, color] = [x0 - 10, bottomWire + 12, colors.muted]
  strokeLine(ctx, polyline(x - 3, top, x + 3, top, x, top, x, bottom, x - 3, bottom, x + 3, bottom), color, 1)
  strokeLine(ctx, polyline(x0, y - 3, x0, y + 3, x0, y, x1, y, x1, y - 3, x1, y + 3), color, 1)
  drawLabel(ctx, `d = ${formatDecimal(1000 * state.d, 3)} mm`, [x - 5, centre + 4], colors, {
    size: 11,
    align: 'right',
    minor: true,
  })
  drawLabel(ctx, `l = ${formatDecimal(100 * state.l, 3)} cm`, [(x0 + x1) / 2, y + 15], colors, {
    size: 11,
    align: 'center',
    minor: true,
  })
}

function drawTexts({ pen, ctx, colors, layout, state }: Scene) {
  const { x1, top, bottom } = layout
  const { Q, V, C, E, material, modo } = state
  for (const [charge, y] of polyline(Q, top - THICKNESS - 6, -Q, bottom + THICKNESS + 14)) {
    const text = `${charge > 0 ? '+' : ''}${formatEngineering(charge, 'C')}`
    drawLabel(ctx, text, [x1, y], colors, { color: signColor(colors, charge), align: 'right' })
  }
  const title = `${modo === 'V' ? 'Pila conectada: V fijo' : 'Aislado: Q fijo'} · V = ${formatEngineering(V, 'V')}`
  const subtitle = `${material.name} (κ = ${formatDecimal(material.er, 6)}) · C = ${formatEngineering(C, 'F')} · E = ${formatEngineering(E, 'V/m')}`
  // On a low stage the switch stands there.
  drawSceneTitle(pen, title, layout.height < 250 ? '' : subtitle)
}

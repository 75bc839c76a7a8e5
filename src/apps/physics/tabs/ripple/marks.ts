import { type InterferenceLine, readInterferencePoint } from '../../../../domain/physics/interference.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { plotFont } from '../../../../kit/plot/painters/texts.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { drawPill, fillDisc } from '../../kit/instrument.ts'
import { fillGlow } from '../../kit/painters/bodies.ts'
import { drawCaptions } from '../../kit/painters/captions.ts'
import { drawSegment, type Point } from '../../kit/painters/lines.ts'
import { phaseDegrees, type RippleTankState, type SourceKey, separation } from './settings.ts'
import { cm, formatOrder } from './texts.ts'
import type { TankFace } from './water.ts'

/** The canvas is 40 cm wide: the tank, and the screen's panel. */
export function toCanvas({ width, height }: { width: number; height: number }, [x, y]: Point): Point {
  return [(x * width) / 40, height / 2 - (y * height) / 24]
}

/** The lines and their orders, which keep clear of each other, of the sources and of the caption at the top. */
export function drawLines(face: TankFace, state: RippleTankState, lines: readonly InterferenceLine[]): void {
  const { ctx, vp, palette, colors } = face
  for (const { tipo, tramos } of lines) {
    const isNodal = tipo === 'nodal'
    for (const piece of tramos) {
      ctx.beginPath()
      for (const point of piece) ctx.lineTo(...toCanvas(vp, point))
      strokePath(ctx, withAlpha(palette[tipo], isNodal ? 0.12 : 0.2), 4)
      strokePath(
        ctx,
        withAlpha(palette[tipo], isNodal ? 0.7 : 0.85),
        isNodal ? 1.1 : 1.3,
        isNodal ? [5, 5] : [],
      )
    }
  }
  const taken = [state.f1, state.f2].flatMap((source) => {
    const [x, y] = toCanvas(vp, source)
    return [-17, 0, 17].map((dy) => ({ at: [x + 18, y + dy] as Point, half: 26 }))
  })
  ctx.font = plotFont(colors, 10, 700)
  for (const { tipo, q, tramos, rotulo } of lines) {
    const piece = tramos.find((points) => points[0] === rotulo || points.at(-1) === rotulo)
    if (!piece) continue
    const text = formatOrder(q)
    const half = ctx.measureText(text).width / 2 + 7
    const walk = (piece[0] === rotulo ? piece : piece.toReversed()).map((point) => toCanvas(vp, point))
    const at = walk.find(([x, y]) => {
      const walked = Math.hypot(x - walk[0]![0], y - walk[0]![1])
      const isInside = x > half + 4 && x < 0.8 * vp.width - half - 4 && y > 40 && y < vp.height - 12
      const isFree = taken.every(
        ({ at, half: other }) => Math.abs(at[0] - x) > half + other + 3 || Math.abs(at[1] - y) > 19,
      )
      return walked >= 16 && walked <= 140 && isInside && isFree
    })
    if (!at) continue
    taken.push({ at, half })
    drawPill(face, text, [at[0] - half, at[1] - 9], {
      color: palette[tipo],
      border: withAlpha(palette[tipo], 0.8),
      size: 10,
    })
  }
}

/** `pulse` goes from 0 at a trough to 1 at a crest. */
export function drawSource(
  face: TankFace,
  state: RippleTankState,
  key: SourceKey,
  pulse: number,
  isHeld: boolean,
): void {
  const { ctx, vp, palette } = face
  const [x, y] = toCanvas(vp, state[key])
  fillGlow(ctx, x, y, 13 + 6 * pulse, withAlpha(palette.texto, 0.55 + 0.4 * pulse))
  fillDisc(ctx, [x, y], 6.5, withAlpha(palette[key], 0.45))
  strokePath(ctx, palette[key], isHeld ? 3 : 2.2)
  fillDisc(ctx, [x, y], 3.8, palette.texto)
  const isUpper = key === 'f2' ? state.f2[1] >= state.f1[1] : state.f1[1] > state.f2[1]
  const name = key === 'f1' ? 'F₁' : 'F₂'
  drawPill(face, name, [x + 11, y + (isUpper ? -27 : 6)], {
    color: palette[key],
    size: 12,
    right: 0.8 * vp.width,
  })
}

export function drawCaption(face: TankFace, state: RippleTankState): void {
  const [lam, a, lead] = [cm(state.lam), cm(separation(state)), phaseDegrees(state)]
  const text =
    face.vp.width < 460
      ? `λ ${lam} · a ${a} cm · Δφ ${lead}° · ${state.coh ? 'coh.' : 'INCOH.'}`
      : `λ = ${lam} cm · a = ${a} cm · Δφ = ${lead}° · ${state.coh ? 'coherentes' : 'INCOHERENTES'}`
  drawPill(face, text, [8, 8], { color: face.palette.texto, right: 0.8 * face.vp.width })
}

export function drawProbe(face: TankFace, state: RippleTankState, probe: Point): void {
  const { ctx, vp, palette } = face
  const { r1, r2, dr, tipo } = readInterferencePoint(state, ...probe)
  const [x, y] = toCanvas(vp, probe)
  const captions = (['f1', 'f2'] as const).map((key) => {
    const from = toCanvas(vp, state[key])
    drawSegment(ctx, from, [x, y], withAlpha(palette[key], 0.75), 1.4, [3, 4])
    const text = key === 'f1' ? `r₁ = ${cm(r1)}` : `r₂ = ${cm(r2)}`
    const at: Point = [(from[0] + x) / 2, (from[1] + y) / 2 - 6]
    return { text, at, color: palette[key], align: 'center' as const, size: 10 }
  })
  drawCaptions(face, captions)
  fillDisc(ctx, [x, y], 6, 'transparent')
  strokePath(ctx, palette.texto, 1.6)
  const text = `Δr = ${cm(Math.abs(dr))} cm = ${cm(Math.abs(dr) / state.lam)} λ · ${state.coh ? tipo : 'fases al azar'}`
  const border = { constructiva: palette.ventral, destructiva: palette.nodal, intermedia: palette.suave }[
    state.coh ? tipo : 'intermedia'
  ]
  drawPill(face, text, [x - 90, y + (probe[1] > 0 ? 14 : -36)], {
    color: palette.texto,
    border,
    right: 0.8 * vp.width,
  })
}

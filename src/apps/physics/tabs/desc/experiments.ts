import {
  type Bead,
  bowlPoint,
  descend,
  exactCycloidTime,
  exactLineTime,
  raceCurves,
  tautochroneBead,
  tautochroneTime,
} from '../../../../domain/physics/mechanics/descent.ts'
import { tgNote } from '../../../../kit/frames/tool-parts.ts'
import { drawDot, drawPath } from '../../../../kit/plot/tool-plane.ts'
import { formatFixed, formatMeasure } from '../../kit/format.ts'
import { drawVectorArrow } from '../../kit/painters/arrows.ts'
import { drawShadedBall } from '../../kit/painters/bodies.ts'
import { drawLabel, type Point, type Sheet, toScreen } from '../../kit/painters/lines.ts'
import { withSwatch, wrappedTable } from '../../kit/readouts.ts'

/** One of the tab's two experiments, set up for its data. */
export interface Experiment {
  bounds: readonly [number, number, number, number]
  draw(sheet: Sheet, t: number, lineWidth: number, vectors: boolean): void
  reading(t: number): string
  results: HTMLElement[]
}

export function race({ X, Y, g }: { X: number; Y: number; g: number }): Experiment {
  const runners = Object.entries(raceCurves(X, Y)).map(([id, curve]) => ({
    id,
    name: curve.name,
    path: sample(curve.at, 120),
    ...descend(curve, g),
  }))
  const winner = runners.reduce((best, runner) => (runner.time < best.time ? runner : best))
  const lowest = Math.min(...runners.flatMap(({ path }) => path.map(([, y]) => y)))
  const checks: Record<string, string> = {
    cycloid: `exacto θ_B√(r/g) = ${seconds(exactCycloidTime(X, Y, g))}`,
    line: `exacto √(2L²/(gY)) = ${seconds(exactLineTime(X, Y, g))}`,
  }
  const table = wrappedTable(
    ['Curva', 'Tiempo', 'Comprobación'],
    runners.map(({ id, name, time }, at) => [
      withSwatch(name, `var(--plot-${at + 1})`),
      seconds(time),
      checks[id] ?? '—',
    ]),
  )

  return {
    bounds: [-0.4, X + 0.4, Math.min(-1.35 * Y, lowest) - 0.3, 0.5],
    draw(sheet, t, width, vectors) {
      const { ctx, vp, colors } = sheet
      const arrowScale = vectors ? (0.22 * X) / Math.sqrt(2 * g * Math.max(Y, -lowest)) : 0
      for (const [at, { path }] of runners.entries())
        drawPath(ctx, vp, path, { stroke: colors.series[at], width })
      drawEnd(sheet, 'A', [0, 0], [-14, -6])
      drawEnd(sheet, 'B', [X, -Y], [6, 14])
      for (const [at, { beadAt }] of runners.entries())
        drawBead(sheet, beadAt(t), colors.series[at]!, 7, arrowScale)
    },
    reading: (t) => `t = ${formatFixed(t, 3)} s · gana: ${winner.name}`,
    results: [
      table,
      tgNote(
        'Sin rozamiento la rapidez solo depende de la altura bajada (v = √(2g·h)); la cicloide gana porque cae empinada al principio y aprovecha mejor esa rapidez.',
      ),
    ],
  }
}

export function tautochrone({ r, n, g }: { r: number; n: number; g: number }): Experiment {
  const T = tautochroneTime(r, g)
  const bowl = sample((u) => bowlPoint(r, Math.PI * (2 * u - 1)), 200)
  const starts = Array.from({ length: n }, (_, i) => -Math.PI * (0.25 + (0.7 * i) / (n - 1)))
  return {
    bounds: [-Math.PI * r - 0.3, Math.PI * r + 0.3, -0.3, 2 * r + 0.4],
    draw(sheet, t, width, vectors) {
      const { ctx, vp, colors } = sheet
      const arrowScale = vectors && t < T ? (0.5 * r) / Math.sqrt(g * r) : 0
      drawPath(ctx, vp, bowl, { stroke: colors.series[0], width })
      for (const [at, start] of starts.entries()) {
        drawBead(
          sheet,
          tautochroneBead(r, g, start, Math.min(t, T)),
          colors.series[(at + 1) % 6]!,
          8,
          arrowScale,
        )
      }
    },
    reading: (t) => `t = ${formatFixed(Math.min(t, T), 3)} s · todas llegan en T = π√(r/g) = ${seconds(T)}`,
    results: [
      tgNote(
        'En la cicloide la fuerza tangencial es proporcional al arco que falta hasta el fondo: el movimiento es armónico y el periodo no depende de la amplitud.',
      ),
    ],
  }
}

function drawBead(
  { ctx, vp, colors }: Sheet,
  { pos, vel }: Bead,
  color: string,
  radius: number,
  scale: number,
) {
  drawVectorArrow(ctx, vp, pos, [vel[0] * scale, vel[1] * scale], color, colors, { width: 2.2 })
  drawShadedBall(ctx, vp, pos, radius, color, colors)
}

function drawEnd({ ctx, vp, colors, labels }: Sheet, name: string, place: Point, [dx, dy]: Point) {
  const [x, y] = toScreen(vp, place)
  drawDot(ctx, vp, place, colors.ink)
  if (labels) drawLabel(ctx, name, [x + dx, y + dy], colors)
}

const seconds = (time: number) => formatMeasure(time, 's', 6)

const sample = (at: (u: number) => Point, segments: number) =>
  Array.from({ length: segments + 1 }, (_, i) => at(i / segments))

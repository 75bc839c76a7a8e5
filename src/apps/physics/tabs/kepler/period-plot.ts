/*
 * Describes a plane where Kepler's third law is a straight line, for the periods panel to create.
 * The paper is ruled first, then come the dashed lines of the law, the bodies and the user's ring,
 * with the captions gathered on the way and drawn at the end. The user's orbit is asked for at
 * each drawing, so a new result needs no more than a redraw.
 */
import { bodyPeriod, KeplerBodyTable } from '../../../../domain/physics/mechanics/solar-system.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { niceStep } from '../../../../kit/plot/ticks.ts'
import { drawDot, type ToolPlaneOptions } from '../../../../kit/plot/tool-plane.ts'
import { type Caption, drawCaptions } from '../../kit/painters/captions.ts'
import { drawSegment, drawTexture, type Point, toScreen } from '../../kit/painters/lines.ts'
import { bodyColor } from './bodies.ts'

/**
 * Semi-major axis in UA, period in years and central mass in solar masses, tied by T² = a³/M.
 */
export type Orbit = { a: number; T: number; M: number }

/** log T² against log a³, for the bodies and for the orbit that the user has worked out. */
export const periodPlot = (calculated: () => Orbit | null): ToolPlaneOptions => ({
  label: 'T² frente a a³ en escala logarítmica',
  equal: false,
  letters: ['', ''],
  // These are exponents, not distances. An orbit of 0.39 UA falls near -1.23 and one of 39.5 UA
  // near 4.79, so both ends of the planets fit.
  bounds: () => [-1.6, 5.2, -1.6, 5.2],
  grid(ctx, vp, _, colors) {
    for (const { at, isMajor } of logLines(vp.xmin, vp.xmax, vp.sx)) {
      const x = vp.toScreenX(at)
      drawTexture(ctx, [x, 0], [x, vp.height], isMajor ? colors.major : colors.minor, 1)
    }
    for (const { at, isMajor } of logLines(vp.ymin, vp.ymax, vp.sy)) {
      const y = vp.toScreenY(at)
      drawTexture(ctx, [0, y], [vp.width, y], isMajor ? colors.major : colors.minor, 1)
    }
    return true
  },
  draw(ctx, vp, colors, { labels, width }) {
    function drawLaw(M: number, color: string) {
      // From T² = a³/M, log T² = log a³ - log M. The slope stays 1, so two points are enough, and
      // a mass of 10 moves the line down by one decade.
      const at = (x: number) => toScreen(vp, [x, x - Math.log10(M)])
      drawSegment(ctx, at(vp.xmin), at(vp.xmax), color, 0.75 * width, [6, 5])
    }
    function beside(text: string, place: Point, color: string, isLeft: boolean): Caption {
      return { text, at: toScreen(vp, place), side: isLeft ? [-1, -0.4] : [1, 0.4], gap: 9, color }
    }
    const orbit = calculated()
    const captions: Caption[] = [
      { text: 'log₁₀ a³ →', at: [vp.width - 60, vp.height - 8], color: colors.muted, align: 'right' },
      { text: 'log₁₀ T² ↑', at: [8, 16], color: colors.muted },
    ]
    drawLaw(1, colors.accent)
    // For a mass of 1 the second line would cover the first.
    if (orbit && Math.abs(orbit.M - 1) > 1e-9) drawLaw(orbit.M, colors.warn)
    for (const [at, body] of BY_DISTANCE.entries()) {
      const place = plotted(body.a, bodyPeriod(body))
      // A slightly larger disc beneath leaves a rim of 1.5 px round the coloured dot.
      drawDot(ctx, vp, place, withAlpha(colors.ink, 0.5), 6.5)
      drawDot(ctx, vp, place, bodyColor(body), 5)
      // Neighbours in distance get their names on opposite sides, which keeps close points
      // legible.
      captions.push(beside(body.nombre, place, colors.ink, at % 2 === 0))
    }
    if (orbit) {
      const place = plotted(orbit.a, orbit.T)
      ctx.beginPath()
      // An open ring, wider than the dots, so a body at the same place still shows through.
      ctx.arc(...toScreen(vp, place), 8, 0, 2 * Math.PI)
      strokePath(ctx, colors.warn, 2.2)
      captions.unshift(beside('tu cálculo', place, colors.warn, false))
    }
    drawCaptions({ ctx, vp, colors, labels }, captions, 46)
  },
})

/** The lines of logarithmic paper between two exponents. Seen from afar the decades lose their parts, then thin out. */
function logLines(from: number, to: number, pxPerDecade: number): { at: number; isMajor: boolean }[] {
  // Asks for lines about 12 px apart or more, but never less than a whole decade.
  const step = Math.max(1, niceStep(12 / pxPerDecade).step)
  const parts = pxPerDecade < 24 ? [1] : [1, 2, 3, 4, 5, 6, 7, 8, 9]
  const first = Math.floor(from / step)
  // Starts at or before the near edge and ends at or past the far one. From -1.6 to 5.2 with step
  // 1 it gives the nine decades -2 to 6; the parts of each lie at log₁₀ 2, log₁₀ 3 and so on above
  // it.
  return Array.from({ length: Math.ceil(to / step) - first + 1 }, (_, i) => (first + i) * step).flatMap(
    (decade) => parts.map((k) => ({ at: decade + Math.log10(k), isMajor: k === 1 })),
  )
}

/**
 * Sorting works in place, so it is done on a copy and the shared table keeps its order.
 */
const BY_DISTANCE = [...KeplerBodyTable].sort((one, other) => one.a - other.a)

/**
 * Both values must be positive. With a = 4 and T = 8, a³ and T² are both 64 and the point is
 * (1.81, 1.81), on the line for a mass of 1.
 */
const plotted = (a: number, T: number): Point => [3 * Math.log10(a), 2 * Math.log10(T)]

/*
 * Turns the numbers and formulas of a Laplace answer into figures: responses in time, poles and
 * zeros in the complex plane, and a Bode magnitude curve. Each builder first works out bounds that
 * hold its data, then returns callbacks that draw on demand. The frequency response behind the
 * Bode curve can also be asked for a single ω.
 */
import { finiteRange } from '../../../../kit/plot/painters/data.ts'
import { fillBand } from '../../../../kit/plot/painters/notes.ts'
import { strokePath } from '../../../../kit/plot/painters/stroke.ts'
import { type Point, widenBox } from '../../analysis/tracers.ts'
import { colorOf, compileAnswer, drawRing, type Figure } from '../../parts/figure.ts'

/** Responses from t = 0 on, by their names and their texts. */
export function responseFigure(tmax: number, responses: [name: string, text?: string][]): Figure {
  // A response that does not compile is left out. `ink` is its place in the full list, so the
  // remaining ones keep their colours.
  const drawn = responses.flatMap(([name, text], ink) => {
    const f = compileAnswer(text)
    // NaN up to and including t = 0 keeps the curve from being drawn before the response starts.
    return f ? { name, ink, graph: (t: number) => (t > 0 ? f(t) : Number.NaN), width: 2.2 } : []
  })
  const values = drawn.flatMap(({ graph }) => samples(0, tmax).map(graph))
  // The added 0 keeps the time axis in view and leaves a value to measure when no response could
  // be drawn.
  return {
    bounds: widenBox([0, tmax, ...finiteRange([0, ...values])], 0.08),
    legend: drawn.map(({ ink, name }) => [ink, name]),
    curves: () => drawn,
  }
}

export function polesFigure({ poles, zeros }: { poles: Point[]; zeros: Point[] }, of: string): Figure {
  // One reach for both axes, from the largest coordinate: poles at −1 ± 2i give 1.4 · 2 = 2.8. It
  // is never below 1.4, even with no poles or zeros.
  const reach = 1.4 * Math.max(1, ...[...poles, ...zeros].flat().map(Math.abs))
  return {
    bounds: [-reach, reach, -reach, reach],
    legend: [
      ['bad', `polos (×) de ${of}`],
      [0, 'ceros (○)'],
    ],
    over(ctx, vp, colors) {
      // Shades the right half-plane, where a pole means a growing response.
      fillBand(ctx, vp, 0, Infinity, colorOf(colors, 'bad', 0.07))
      ctx.beginPath()
      for (const [re, im] of poles) {
        // The two passes draw the two diagonals of the cross. The 6 is in screen pixels, so
        // crosses keep their size when zoomed.
        for (const side of [6, -6]) {
          ctx.moveTo(vp.toScreenX(re) - 6, vp.toScreenY(im) - side)
          ctx.lineTo(vp.toScreenX(re) + 6, vp.toScreenY(im) + side)
        }
      }
      strokePath(ctx, colors.bad, 2.2)
      for (const zero of zeros) drawRing(ctx, vp, zero, colorOf(colors, 0), 6)
    },
  }
}

/** Coefficients from the highest power down. */
interface Quotient {
  num: number[]
  den: number[]
}

export function bodeFigure(H: Quotient): Figure {
  // The horizontal axis is log₁₀ ω, so −2 to 3 covers ω from 0.01 to 1000.
  const graph = (decade: number) => frequencyResponse(H, 10 ** decade).decibels
  return {
    bounds: widenBox([-2, 3, ...finiteRange(samples(-2, 3).map(graph))], 0.06),
    legend: [[0, '20·log₁₀|H(iω)| (dB) frente a log₁₀ ω']],
    curves: () => [{ graph, ink: 0, width: 2.2 }],
  }
}

/** H(iω). At a pole or a zero it has no phase. */
export function frequencyResponse({ num, den }: Quotient, omega: number) {
  // Horner's rule at s = iω, as multiplying re + i·im by iω gives −im·ω + i·re·ω. For s + 1 at ω =
  // 1 the pair goes [0, 0], [1, 0], [1, 1], so 1/(s + 1) has about −3.01 dB and −45°.
  const horner = (polynomial: number[]) =>
    polynomial.reduce<Point>(([re, im], c) => [c - im * omega, re * omega], [0, 0])
  const [[a, b], [c, d]] = [horner(num), horner(den)]
  const decibels = 20 * Math.log10(Math.hypot(a, b) / Math.hypot(c, d))
  // The difference of two angles is not wrapped, so it may lie beyond ±180°.
  const degrees = ((Math.atan2(b, a) - Math.atan2(d, c)) * 180) / Math.PI
  // A zero of H gives −Infinity decibels, a pole Infinity, and both at once NaN.
  return { decibels, degrees: Number.isFinite(decibels) ? degrees : Number.NaN }
}

/**
 * 400 equal intervals with both ends included: from −2 to 3 the points are 0.0125 apart.
 */
const samples = (from: number, to: number) =>
  Array.from({ length: 401 }, (_, k) => from + ((to - from) * k) / 400)

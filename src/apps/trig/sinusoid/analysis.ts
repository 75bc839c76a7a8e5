/*
 * Works out what there is to say and draw about y = A·f(B(x − C)) + D. A table holds the period
 * and either the quarter values or the first pole of each base function, and `analyzeSinusoid`
 * scales and shifts these by the four parameters. The result carries the function itself, its
 * LaTeX, its key points and a search for asymptotes in a given window, so that the caller needs no
 * formulas of its own. B = 0 gives a failure and A = 0 a constant.
 */
import { netSum } from '../../../domain/geometry/cancellation.ts'
import { exactLatex } from '../../../domain/geometry/coordinate-latex.ts'
import type { Failure } from '../../../engines/engine.ts'
import { piMultipleText } from '../../../engines/numeric/format.ts'
import { namedText } from '../../../engines/text/write-number.ts'
import { looksLikeDegrees } from '../../../engines/tree/lost-degrees.ts'
import type { RatioName } from '../angles/ratios.ts'
import { numberText, radiansLatex } from '../numbers.ts'

/** y = A·f(B(x − C)) + D */
export interface Sinusoid {
  f: RatioName
  A: number
  B: number
  C: number
  D: number
}

interface BaseFunction {
  name: string
  fn: (x: number) => number
  period: number
  /** Of a bounded function: its values at each quarter of a period. */
  quarters?: number[]
  /** Of the others: the first of its poles, which lie π apart. */
  pole?: number
}

const { sin, cos, tan, PI } = Math

/**
 * `quarters` and `pole` exclude each other: which of them is present decides between an amplitude
 * with key points and a list of asymptotes. The keys double as LaTeX commands in `equationLatex`.
 */
export const SINUSOID_FUNCTIONS: Record<RatioName, BaseFunction> = {
  sin: { name: 'seno', fn: sin, period: 2 * PI, quarters: [0, 1, 0, -1, 0] },
  cos: { name: 'coseno', fn: cos, period: 2 * PI, quarters: [1, 0, -1, 0, 1] },
  tan: { name: 'tangente', fn: tan, period: PI, pole: PI / 2 },
  cot: { name: 'cotangente', fn: (x) => cos(x) / sin(x), period: PI, pole: 0 },
  sec: { name: 'secante', fn: (x) => 1 / cos(x), period: 2 * PI, pole: PI / 2 },
  csc: { name: 'cosecante', fn: (x) => 1 / sin(x), period: 2 * PI, pole: 0 },
}

export interface SinusoidAnalysis {
  ok: true
  fn: (x: number) => number
  /** Null when it is unbounded. */
  amplitude: number | null
  /** Null when it is constant. */
  period: number | null
  /** LaTeX, like `latex`, which is the equation. */
  range: string
  latex: string
  /** Of one period, from left to right. */
  keyPoints: { x: number; y: number; kind: 'corte con la línea media' | 'máximo' | 'mínimo' }[]
  asymptotes(x0: number, x1: number): number[]
  notes: string[]
}

export function analyzeSinusoid(wave: Sinusoid): SinusoidAnalysis | Failure {
  const { f, A, B, C, D } = wave
  // Tested before A, so B = 0 is an error even for a constant, and the divisions by B below are
  // sound.
  if (B === 0) return { ok: false, error: 'B no puede ser 0 (el periodo sería infinito).' }
  if (A === 0) return constant(D)
  const { fn, period: basePeriod, quarters, pole } = SINUSOID_FUNCTIONS[f]
  const period = basePeriod / Math.abs(B)
  const amplitude = quarters ? Math.abs(A) : null
  // For sine and cosine these are the lowest and highest value, for secant and cosecant the edges
  // of the gap between branches. A = −2, D = 1 gives −1 and 3.
  const [low, high] = [-1, 1].map((way) => exactLatex(netSum(D, way * Math.abs(A))))
  // Only tangent and cotangent have period π in the table, and they take every real value.
  const unbounded = basePeriod === PI ? '\\mathbb{R}' : `(-\\infty,\\ ${low}]\\cup[${high},\\ \\infty)`
  // The sign of B makes B(x − C) run forward through the quarters: with B = −2 the period is π and
  // x = C − jπ/4, which gives j·π/2 inside the function. The points then come from right to left,
  // hence the sorting below. The kind goes by A·value, so a negative A swaps maxima and minima.
  const keyPoints = (quarters ?? []).map((value, j) => ({
    x: netSum(C, (Math.sign(B) * j * period) / 4),
    y: netSum(A * value, D),
    kind:
      value === 0
        ? ('corte con la línea media' as const)
        : A * value > 0
          ? ('máximo' as const)
          : ('mínimo' as const),
  }))
  const exactPeriod = piMultipleText(period)
  return {
    ok: true,
    fn: (x) => A * fn(B * (x - C)) + D,
    amplitude,
    period,
    range: quarters ? `[${low},\\ ${high}]` : unbounded,
    latex: equationLatex(wave),
    keyPoints: keyPoints.sort((p, q) => p.x - q.x),
    asymptotes(x0, x1) {
      if (pole === undefined) return []
      // Poles lie π apart for secant and cosecant too, half their period. For tan(2x) they start
      // at π/4 and are π/2 apart: the window from 0 to 2 gives first = 0 and count = 1, so just
      // π/4.
      const [start, spacing] = [C + pole / B, PI / Math.abs(B)]
      const first = Math.ceil((x0 - start) / spacing)
      const count = Math.floor((x1 - start) / spacing) - first + 1
      // Bounds the work when the window is wide against the spacing: the 400 leftmost are
      // returned.
      return Array.from({ length: Math.min(count, 400) }, (_, j) => start + (first + j) * spacing)
    },
    notes: [
      ...(looksLikeDegrees(`${C}`) ? [`C va en radianes. Si son grados, escribe ${C}°.`] : []),
      `Periodo: ${basePeriod === PI ? 'π' : '2π'}/|B|${exactPeriod ? ` = ${exactPeriod}` : ''} ${namedText('', period).trim()}.`,
      amplitude === null
        ? 'Sin amplitud (la función no está acotada).'
        : `${namedText('Amplitud |A|', amplitude)}.`,
      `Desfase ${namedText('C', C)} (a la ${C < 0 ? 'izquierda' : 'derecha'}); línea media y = ${numberText(D)}.`,
      `Frecuencia: ${namedText('1/periodo', 1 / period)}.`,
      ...(A < 0 ? ['A < 0: la gráfica se refleja respecto a la línea media.'] : []),
    ],
  }
}

function constant(D: number): SinusoidAnalysis {
  return {
    ok: true,
    // The base function is left out altogether, since 0 times a secant would be NaN or undefined
    // in meaning at a pole. An amplitude of 0, unlike null, still says that the function is
    // bounded.
    fn: () => D,
    amplitude: 0,
    period: null,
    range: `\\{${exactLatex(D)}\\}`,
    latex: `y = ${exactLatex(D)}`,
    keyPoints: [],
    asymptotes: () => [],
    notes: [`A = 0: la función es la constante y = ${numberText(D)}, sin extremos ni asíntotas.`],
  }
}

function equationLatex({ f, A, B, C, D }: Sinusoid): string {
  // A factor of 1 is not written and −1 leaves its sign alone. A = −1, B = 2, C = π/4, D = −3 with
  // cosine reads −cos(2(x − π/4)) − 3.
  const factor = (x: number) => (x === 1 ? '' : x === -1 ? '-' : `${exactLatex(x)}\\,`)
  const shifted = `x ${C > 0 ? '-' : '+'} ${radiansLatex(Math.abs(C), 4)}`
  // The shift needs brackets of its own unless B is 1, even for B = −1, where the minus must cover
  // all of it.
  const inner = C === 0 ? 'x' : B === 1 ? shifted : `\\left(${shifted}\\right)`
  const shift = D === 0 ? '' : ` ${D > 0 ? '+' : '-'} ${exactLatex(Math.abs(D))}`
  return `y = ${factor(A)}\\${f}\\!\\left(${factor(B)}${inner}\\right)${shift}`
}

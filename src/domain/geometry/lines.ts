import type { StepRecord } from '../../engines/engine.ts'
import { netSum, wholeProportion } from './cancellation.ts'
import {
  decimalLatex as d,
  exactLatex as e,
  equalsDegreesLatex,
  equalsLatex,
  equalToPoint,
  operandLatex as operand,
  overLatex,
  polynomialLatex,
  signLatex,
} from './coordinate-latex.ts'
import type { Point } from './points.ts'

/** A·x + B·y + C = 0. */
export interface LineABC {
  A: number
  B: number
  C: number
}

export type Refusal = { ok: false; error: string }

/** The same line with a positive first coefficient, and in small whole numbers when it has them. */
export function normalizeLine(A: number, B: number, C: number): LineABC {
  const sign = A < 0 || (A === 0 && B < 0) ? -1 : 1
  const signed = [A, B, C].map((value) => sign * value + 0)
  const [a = 0, b = 0, c = 0] = wholeProportion(signed, 24) ?? signed
  // x + 2y − √3 = 0 has them but for the last one.
  const normal = wholeProportion([a, b], 24)
  if (!normal || Number.isInteger(c)) return { A: a, B: b, C: c }
  const scale = a ? normal[0]! / a : normal[1]! / b
  return { A: normal[0]!, B: normal[1]!, C: c * scale }
}

/** The line through a point in a direction of any length. */
export function lineAlong([x, y]: Point, [dx, dy]: Point): LineABC {
  const size = Math.max(Math.abs(dx), Math.abs(dy))
  return normalizeLine(dy / size, -dx / size, netSum(dx * y, -dy * x) / size)
}

/** "2x-3y+1 = 0". */
export function formatLineEquation({ A, B, C }: LineABC): string {
  return `${polynomialLatex(
    [
      [A, 'x'],
      [B, 'y'],
      [C, ''],
    ],
    '',
    e,
  )} ${signLatex(A, B, C)} 0`
}

/** "x = 3" where a line is parallel to an axis, else its general form. */
export function lineLatex(line: LineABC): string {
  const { A, B, C } = line
  if (A && B) return formatLineEquation(line)
  return A ? `x ${equalsLatex(-C / A + 0)}` : `y ${equalsLatex(-C / B + 0)}`
}

/** The ways to write a line, by name, as LaTeX. Those that need a point use `through`. */
export function lineForms(line: LineABC, through?: Point): [name: string, latex: string][] {
  const { A, B, C } = line
  const [x, y] = through ?? (B ? [0, -C / B + 0] : [-C / A + 0, 0])
  const m = -A / B + 0
  const sum = (...terms: [number, string][]) => polynomialLatex(terms, ' ', e)
  const forms: [string, string][] = [['General', formatLineEquation(line)]]
  if (B) {
    const run = sum([1, 'x'], [-x, ''])
    forms.push(
      ['Pendiente-intercepto', `y ${signLatex(m, C / B)} ${sum([m, 'x'], [-C / B, ''])}`],
      [
        'Punto-pendiente',
        `${sum([1, 'y'], [-y, ''])} ${signLatex(x, y, m)} ${sum([m, x && m !== 1 ? `(${run})` : run])}`,
      ],
      [
        'Inclinación',
        `\\tan\\alpha = m \\Rightarrow \\alpha ${equalsDegreesLatex(Math.atan(m) + (m < 0 ? Math.PI : 0))}`,
      ],
    )
  } else forms.push(['Recta vertical', lineLatex(line)])
  if (A && B && C)
    forms.push([
      'Segmentaria (canónica)',
      `${overLatex('x', -C / A)} + ${overLatex('y', -C / B)} ${signLatex(C / A, C / B)} 1`,
    ])
  // To the right, or upwards.
  const [dx, dy] = B > 0 || (!B && A < 0) ? [B, -A + 0] : [-B + 0, A]
  const norm = Math.hypot(A, B)
  const left = sum([A, 'x'], [B, 'y'], [C, ''])
  forms.push(
    ['Vectorial', `(x, y) ${signLatex(x, y, dx, dy)} (${e(x)}, ${e(y)}) + \\lambda\\,(${e(dx)}, ${e(dy)})`],
    [
      'Paramétrica',
      `x ${signLatex(x, dx)} ${sum([x, ''], [dx, '\\lambda'])},\\quad y ${signLatex(y, dy)} ${sum([y, ''], [dy, '\\lambda'])}`,
    ],
    ['Normal (Hesse)', `${norm === 1 ? left : `\\frac{${left}}{${e(norm)}}`} ${signLatex(A, B, C, norm)} 0`],
  )
  return forms
}

/** All about a segment. `R` divides it in the ratio r : 1, which no point does for r = −1. */
export function analyzeTwoPoints(P: Point, Q: Point, r = 1) {
  const [dx, dy] = [netSum(Q[0], -P[0]), netSum(Q[1], -P[1])]
  if (!dx && !dy) return refuse('Los dos puntos coinciden.')
  const dividing = (k: number): Point => [netSum(P[0], k * Q[0]) / (1 + k), netSum(P[1], k * Q[1]) / (1 + k)]
  const [length, M, R] = [Math.hypot(dx, dy), dividing(1), r === -1 ? null : dividing(r)]
  const line = normalizeLine(dy, -dx, netSum(dx * P[1], -dy * P[0]))
  const mediatrix = normalizeLine(dx, dy, netSum(-dx * M[0], -dy * M[1]))
  const [quotient, slope] = [`\\frac{${d(dy)}}{${d(dx)}}`, e(dy / dx)]
  const steps: StepRecord[] = [
    {
      title: 'Distancia',
      latex: `d = \\sqrt{(x_2-x_1)^2+(y_2-y_1)^2} = \\sqrt{${operand(dx)}^2 + ${operand(dy)}^2} ${equalsLatex(length)}`,
    },
    {
      title: 'Punto medio',
      latex: `M = \\left(\\frac{x_1+x_2}{2},\\ \\frac{y_1+y_2}{2}\\right) = \\left(${e(M[0])},\\ ${e(M[1])}\\right)`,
    },
    {
      title: 'Pendiente',
      latex: dx
        ? `m = \\frac{y_2-y_1}{x_2-x_1} = ${quotient}${slope === quotient ? '' : ` ${signLatex(dy / dx)} ${slope}`}`
        : 'm\\ \\text{no definida (recta vertical)}',
    },
    {
      title: 'Mediatriz',
      latex: formatLineEquation(mediatrix),
      why: 'Perpendicular al segmento por su punto medio.',
    },
  ]
  if (r !== 1)
    steps.push({
      title: `División en la razón ${d(r)} : 1`,
      latex: R
        ? `R = \\frac{P + r\\,Q}{1 + r} ${equalToPoint(R)}`
        : '1 + r = 0:\\ \\text{no hay punto de división}',
    })
  return { ok: true as const, d: length, M, line, mediatrix, R, forms: lineForms(line, P), steps }
}

/** The distance from a point to a line, its foot, and the perpendicular and the parallel through the point. */
export function pointToLine([x, y]: Point, { A, B, C }: LineABC) {
  const square = A * A + B * B
  if (!square) return refuse(NO_LINE)
  const value = netSum(A * x, B * y, C)
  const distance = Math.abs(value) / Math.sqrt(square)
  const foot: Point = [netSum(x, (-A * value) / square), netSum(y, (-B * value) / square)]
  const filled = `${d(A)}\\cdot ${operand(x)} + ${operand(B)}\\cdot ${operand(y)} + ${operand(C)}`
  const steps: StepRecord[] = [
    {
      title: 'Distancia punto-recta',
      latex: `d = \\frac{|Ax_0 + By_0 + C|}{\\sqrt{A^2+B^2}} = \\frac{|${filled}|}{\\sqrt{${d(square)}}} ${equalsLatex(distance)}`,
    },
    { title: 'Pie de la perpendicular', latex: `H ${equalToPoint(foot)}` },
  ]
  const perp = normalizeLine(B, -A, netSum(A * y, -B * x))
  const parallel = normalizeLine(A, B, netSum(-A * x, -B * y))
  return { ok: true as const, d: distance, foot, perp, parallel, steps }
}

export interface LinePair {
  ok: true
  kind: 'coincidentes' | 'paralelas' | 'perpendiculares' | 'secantes'
  point: Point | null
  /** The acute one, in radians. */
  angle: number
  distance: number
  steps?: StepRecord[]
}

export function intersectLines(p: LineABC, q: LineABC): LinePair | Refusal {
  if (!(p.A || p.B) || !(q.A || q.B)) return refuse(NO_LINE)
  const cross = netSum(p.A * q.B, -q.A * p.B)
  if (!cross) {
    const ratio = Math.abs(p.A) > Math.abs(p.B) ? q.A / p.A : q.B / p.B
    const distance = Math.abs(netSum(q.C / ratio, -p.C)) / Math.hypot(p.A, p.B)
    return { ok: true, kind: distance ? 'paralelas' : 'coincidentes', point: null, angle: 0, distance }
  }
  const dot = netSum(p.A * q.A, p.B * q.B)
  const angle = Math.atan2(Math.abs(cross), Math.abs(dot))
  const point: Point = [netSum(p.B * q.C, -q.B * p.C) / cross + 0, netSum(q.A * p.C, -p.A * q.C) / cross + 0]
  const steps = [
    {
      title: 'Intersección (Cramer)',
      latex: `\\Delta = A_1B_2 - A_2B_1 = ${d(cross)};\\ (x, y) = \\left(${e(point[0])},\\ ${e(point[1])}\\right)`,
    },
    {
      title: 'Ángulo entre rectas',
      latex: `\\tan\\theta = \\left|\\frac{A_1B_2 - A_2B_1}{A_1A_2 + B_1B_2}\\right| \\Rightarrow \\theta ${equalsDegreesLatex(angle)}`,
    },
  ]
  return { ok: true, kind: dot ? 'secantes' : 'perpendiculares', point, angle, distance: 0, steps }
}

const NO_LINE = 'A y B no pueden ser ambos 0.'
const refuse = (error: string): Refusal => ({ ok: false, error })

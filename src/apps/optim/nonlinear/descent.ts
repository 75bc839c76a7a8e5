/** Methods that walk from a starting point to where the gradient vanishes. */
import type { Sense } from '../linear/model.ts'
import {
  classifyPoint,
  isRoundingNoise,
  newtonStep,
  numericGradient,
  type Objective,
  type PointKind,
} from './derivatives.ts'

export interface DescentResult {
  /** The last one is the point reached. `grad` is the gradient's norm. */
  rows: { k: number; x: number[]; f: number; grad: number; step: number }[]
  converged: boolean
  reason: string
  /** Of the point, when the method has converged. */
  kind?: PointKind
}

export function gradientDescent(
  f: Objective,
  x0: number[],
  {
    sense = 'min',
    tol = 1e-6,
    maxIter = 500,
    momentum = 0,
    step = 0.1,
    armijo = false,
  }: Partial<Limits & { sense: Sense; momentum: number; step: number; armijo: boolean }> = {},
) {
  const toMin = sense === 'max' ? -1 : 1
  let velocity = x0.map(() => 0)
  return walk(f, x0, { tol, maxIter }, (x, gradient) => {
    const slope = gradient.map((part) => toMin * part)
    const alpha = armijo ? armijoStep((...point) => toMin * f(...point), x, slope) : step
    velocity = velocity.map((part, i) => momentum * part - alpha * slope[i]!)
    const next = x.map((value, i) => value + velocity[i]!)
    if (!(Math.hypot(...next) > 1e12)) return [alpha, next]
    const isImproving = toMin * f(...next) < toMin * f(...x)
    return [
      alpha,
      `Las iteraciones divergen: ${isImproving ? 'f parece mejorar sin límite' : 'reduce el paso'}.`,
    ]
  })
}

/** Looks for a stationary point of any kind. */
export function newtonMethod(f: Objective, x0: number[], { tol = 1e-8, maxIter = 50 }: Partial<Limits> = {}) {
  return walk(f, x0, { tol, maxIter }, (x, gradient) => {
    const next = newtonStep(f, x, gradient)
    if (!next) return [1, 'Hessiana singular: Newton no puede continuar.']
    return [1, next.every(Number.isFinite) ? next : 'Las iteraciones divergen.']
  })
}

type Limits = { tol: number; maxIter: number }

/** `advance` gives the step length, and the next point or why there is none. */
function* walk(
  f: Objective,
  x0: number[],
  { tol, maxIter }: Limits,
  advance: (x: number[], gradient: number[]) => [step: number, next: number[] | string],
): Generator<void, DescentResult> {
  const rows: DescentResult['rows'] = []
  const fail = (reason: string) => ({ rows, converged: false, reason })
  for (let [k, x] = [0, x0]; k <= maxIter; k++) {
    yield
    const [value, gradient] = [f(...x), numericGradient(f, x)]
    const grad = Math.hypot(...gradient)
    const [step, next] = advance(x, gradient)
    rows.push({ k, x, f: value, grad, step })
    if (!Number.isFinite(value)) return fail('f no está definida en el punto, o no es finita.')
    if (!Number.isFinite(grad)) return fail('El gradiente no es finito (diverge).')
    if (grad < tol || isRoundingNoise(gradient, x, value)) {
      const reason = grad < tol ? `‖∇f‖ < ${tol}` : '∇f es 0 dentro del error de redondeo de f'
      return { rows, converged: true, reason, kind: classifyPoint(f, x, x0) }
    }
    if (typeof next === 'string') return fail(next)
    x = next
  }
  return fail(`Máximo de iteraciones, con tolerancia ${tol}.`)
}

/** The first of 1, ½, ¼, … that lowers g enough. A step to where g has no finite value does not. */
function armijoStep(g: Objective, x: number[], slope: number[]): number {
  const [here, squared] = [g(...x), Math.hypot(...slope) ** 2]
  let alpha = 1
  for (; alpha > 1e-12; alpha /= 2) {
    const there = g(...x.map((value, i) => value - alpha * slope[i]!))
    if (Number.isFinite(there) && there <= here - 1e-4 * alpha * squared) break
  }
  return alpha
}

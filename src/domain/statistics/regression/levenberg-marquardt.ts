import { solveLinearSystem } from '../../linear-algebra/lu.ts'
import type { Numbers } from '../lists.ts'

/** A curve with free parameters. */
export type ModelFunction = (x: number, params: Numbers) => number

export interface NonlinearFit {
  params: number[]
  /** The sum of squared errors; +∞ when the model has no value at some x. */
  sse: number
  iterations: number
  converged: boolean
}

/** Minimises the squared errors from `start`: Gauss–Newton steps, damped as far as they need it. */
export function levenbergMarquardt(
  f: ModelFunction,
  xs: Numbers,
  ys: Numbers,
  start: Numbers,
  maxIter = 300,
): NonlinearFit {
  let params = [...start]
  let sse = sumSquaredErrors(f, xs, ys, params)
  if (!Number.isFinite(sse)) return { params, sse: Infinity, iterations: 0, converged: false }

  let lambda = 0.001
  let idle = 0
  for (let iteration = 1; iteration <= maxIter; iteration++) {
    const equations = normalEquations(f, xs, ys, params)
    let step: number[] | null = null
    let trial = params
    let next = Infinity
    for (; lambda <= 1e16; lambda *= 8) {
      step = dampedStep(equations, lambda)
      if (!step) continue
      trial = params.map((param, i) => param + step![i]!)
      next = sumSquaredErrors(f, xs, ys, trial)
      if (next <= sse) break
    }
    // No step leads down any more: this is the bottom.
    if (!step || !(next <= sse)) return { params, sse, iterations: iteration, converged: true }

    const gain = (sse - next) / Math.max(sse, 1e-300)
    const move = Math.max(...step.map((s, i) => Math.abs(s) / Math.max(Math.abs(params[i]!), 1e-12)))
    ;[params, sse] = [trial, next]
    // The errors stand still when the parameters have half their digits: a few steps more give the rest.
    idle = gain < 1e-15 ? idle + 1 : 0
    if (idle > 3 || move < 1e-13) return { params, sse, iterations: iteration, converged: true }
    lambda = Math.max(1e-15, lambda / 5)
  }
  return { params, sse, iterations: maxIter, converged: false }
}

export function sumSquaredErrors(f: ModelFunction, xs: Numbers, ys: Numbers, params: Numbers): number {
  let sum = 0
  for (let i = 0; i < xs.length; i++) sum += (ys[i]! - f(xs[i]!, params)) ** 2
  return sum
}

/** The derivatives of f(x) by each parameter, by central differences. */
export function parameterGradient(f: ModelFunction, x: number, params: Numbers): number[] {
  const shifted = [...params]
  return params.map((param, j) => {
    const h = 6e-6 * (Math.abs(param) || 1)
    shifted[j] = param + h
    const above = f(x, shifted)
    shifted[j] = param - h
    const below = f(x, shifted)
    shifted[j] = param
    return (above - below) / (2 * h)
  })
}

interface NormalEquations {
  JtJ: number[][]
  Jtr: number[]
}

function dampedStep({ JtJ, Jtr }: NormalEquations, lambda: number): number[] | null {
  const largest = Math.max(1e-300, ...JtJ.map((row, i) => row[i]!))
  const damped = JtJ.map((row, i) =>
    row.map((entry, j) => (i === j ? entry + lambda * Math.max(entry, 1e-12 * largest) : entry)),
  )
  return solveLinearSystem(damped, Jtr)
}

function normalEquations(f: ModelFunction, xs: Numbers, ys: Numbers, params: Numbers): NormalEquations {
  const p = params.length
  const JtJ = Array.from({ length: p }, () => new Array<number>(p).fill(0))
  const Jtr = new Array<number>(p).fill(0)
  for (let i = 0; i < xs.length; i++) {
    const gradient = parameterGradient(f, xs[i]!, params)
    const residual = ys[i]! - f(xs[i]!, params)
    for (let a = 0; a < p; a++) {
      Jtr[a]! += gradient[a]! * residual
      for (let b = a; b < p; b++) JtJ[a]![b]! += gradient[a]! * gradient[b]!
    }
  }
  for (let a = 0; a < p; a++) for (let b = 0; b < a; b++) JtJ[a]![b] = JtJ[b]![a]!
  return { JtJ, Jtr }
}

import { advance, type OdeField, type OdeStep, stepOnce } from './runge-kutta.ts'

/** The methods with a fixed step: their names, their orders, and what the slopes of a step are called. */
export const OdeMethodTable = {
  euler: { name: 'Euler', order: 1, stages: ['k₁'] },
  heun: { name: 'Heun', order: 2, stages: ['k₁', 'k₂'] },
  midpoint: { name: 'Punto medio', order: 2, stages: ['k₁', 'k₂'] },
  rk4: { name: 'RK4', order: 4, stages: ['k₁', 'k₂', 'k₃', 'k₄'] },
  ab2: { name: 'AB2', order: 2, stages: ['fₙ', 'fₙ₋₁'] },
  ab4: { name: 'AB4', order: 4, stages: ['fₙ', 'fₙ₋₁', 'fₙ₋₂', 'fₙ₋₃'] },
  abm4: { name: 'ABM4', order: 4, stages: ['fₙ', 'fₙ₋₁', 'fₙ₋₂', 'fₙ₋₃', 'f*ₙ₊₁'] },
} as const
export type FixedStepMethod = keyof typeof OdeMethodTable

export const MOST_FIXED_STEPS = 200_000

export interface FixedStepSolution {
  t: number[]
  y: (readonly number[])[]
  /** The slopes of each step that was tried. The multistep methods start with those of RK4. */
  k: (readonly number[])[][]
  /** Why it ended early, if it did. */
  note?: string
}

/** Takes `steps` steps of size h, which may be negative. For `runAtOnce` or `runInSlices`; bad arguments throw. */
export function* integrateFixedStep(
  field: OdeField,
  t0: number,
  y0: readonly number[],
  h: number,
  steps: number,
  method: FixedStepMethod,
): Generator<void, FixedStepSolution> {
  if (!Object.hasOwn(OdeMethodTable, method)) throw new Error(`Método desconocido: ${method}`)
  if (!h || !Number.isFinite(h)) throw new Error('El paso h debe ser un número distinto de 0.')
  if (!(steps >= 1 && steps <= MOST_FIXED_STEPS)) {
    throw new Error('El número de pasos debe estar entre 1 y 200 000.')
  }
  let history: (readonly number[])[] = []
  function step(t: number, y: readonly number[]): OdeStep {
    if (method !== 'ab2' && method !== 'ab4' && method !== 'abm4') return stepOnce(field, t, y, h, method)
    const weights = method === 'ab2' ? BASHFORTH_2 : BASHFORTH_4
    history = [field(t, y), ...history.slice(0, weights.length - 1)]
    if (history.length < weights.length) return stepOnce(field, t, y, h, 'rk4')
    const predicted = advance(y, h, weights, history)
    if (method !== 'abm4') return [predicted, history]
    const slopes = [...history, field(t + h, predicted)]
    return [advance(y, h, MOULTON_4, slopes), slopes]
  }

  const solution: FixedStepSolution = { t: [t0], y: [y0], k: [] }
  for (let n = 0; n < steps; n++) {
    const [next, stages] = step(solution.t[n]!, solution.y[n]!)
    const t = t0 + (n + 1) * h
    solution.k.push(stages)
    if (!next.every(Number.isFinite)) {
      const at = Number(t.toPrecision(4))
      const hasOverflowed = [next, ...stages].flat().some((value) => Math.abs(value) > 1e150)
      const note = hasOverflowed
        ? `La solución se hizo infinita en t ≈ ${at} (explosión o paso demasiado grande).`
        : `La ecuación no está definida en el paso hacia t ≈ ${at} (fin del dominio o paso demasiado grande).`
      return { ...solution, note }
    }
    solution.t.push(t)
    solution.y.push(next)
    if (n % 256 === 255) yield
  }
  return solution
}

const BASHFORTH_2 = [3 / 2, -1 / 2]
const BASHFORTH_4 = [55 / 24, -59 / 24, 37 / 24, -9 / 24]
/** Of fₙ, fₙ₋₁, fₙ₋₂, fₙ₋₃ and the predicted fₙ₊₁. */
const MOULTON_4 = [19 / 24, -5 / 24, 1 / 24, 0, 9 / 24]

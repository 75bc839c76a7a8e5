/** The right side of a system y′ = field(t, y). */
export type OdeField = (t: number, y: readonly number[]) => readonly number[]

/** The state after a step, and the slopes k₁, k₂… from which it was made. */
export type OdeStep = [next: number[], stages: (readonly number[])[]]

/** One step of a Runge–Kutta method. */
export function stepOnce(
  field: OdeField,
  t: number,
  y: readonly number[],
  h: number,
  method: 'euler' | 'heun' | 'midpoint' | 'rk4',
): OdeStep {
  const ahead = (slope: readonly number[], step: number) => y.map((value, i) => value + step * slope[i]!)
  const k1 = field(t, y)
  if (method === 'euler') return [ahead(k1, h), [k1]]
  if (method === 'heun') {
    const k2 = field(t + h, ahead(k1, h))
    return [y.map((value, i) => value + (h / 2) * (k1[i]! + k2[i]!)), [k1, k2]]
  }
  const k2 = field(t + h / 2, ahead(k1, h / 2))
  if (method === 'midpoint') return [ahead(k2, h), [k1, k2]]
  const k3 = field(t + h / 2, ahead(k2, h / 2))
  const k4 = field(t + h, ahead(k3, h))
  const next = y.map((value, i) => value + (h / 6) * (k1[i]! + 2 * k2[i]! + 2 * k3[i]! + k4[i]!))
  return [next, [k1, k2, k3, k4]]
}

/** The state after one step of the classical fourth-order method. */
export const stepRk4 = (field: OdeField, t: number, y: readonly number[], h: number): number[] =>
  stepOnce(field, t, y, h, 'rk4')[0]

/** y + h·Σ weightⱼ·slopeⱼ */
export function advance(
  y: readonly number[],
  h: number,
  weights: readonly number[],
  slopes: readonly (readonly number[])[],
): number[] {
  return y.map((value, i) => {
    let sum = 0
    for (let j = 0; j < weights.length; j++) if (weights[j]) sum += weights[j]! * slopes[j]![i]!
    return value + h * sum
  })
}

/** An equation of order n, y⁽ⁿ⁾ = highest(t, y, y′, …), as a system. */
export const asSystem =
  (highest: (t: number, ...derivatives: number[]) => number): OdeField =>
  (t, y) => [...y.slice(1), highest(t, ...y)]

/** The right side of a system y′ = field(t, y). */
export type OdeField = (t: number, y: readonly number[]) => readonly number[]

/** The state after one step of the classical fourth-order method. */
export function stepRk4(field: OdeField, t: number, y: readonly number[], h: number): number[] {
  const ahead = (slope: readonly number[], step: number) => y.map((value, i) => value + step * slope[i]!)
  const k1 = field(t, y)
  const k2 = field(t + h / 2, ahead(k1, h / 2))
  const k3 = field(t + h / 2, ahead(k2, h / 2))
  const k4 = field(t + h, ahead(k3, h))
  return y.map((value, i) => value + (h / 6) * (k1[i]! + 2 * k2[i]! + 2 * k3[i]! + k4[i]!))
}

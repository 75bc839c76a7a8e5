import type { OdeField } from '../../ode/runge-kutta.ts'
import { computeEllipticK } from '../elliptic.ts'

/** The field of (θ, ω), θ from the downward vertical. With `linear`, the small-angle pendulum. */
export function makePendulumField(g: number, L: number, linear = false): OdeField {
  return (_t, [theta = 0, omega = 0]) => [omega, -(g / L) * (linear ? theta : Math.sin(theta))]
}

/** The small-angle period and the exact one, released at rest from θ₀. From π on it never returns. */
export function computePendulumPeriod(L: number, g: number, theta0: number): { T0: number; T: number } {
  const scale = Math.sqrt(L / g)
  const T = Math.abs(theta0) < Math.PI ? 4 * scale * computeEllipticK(Math.sin(theta0 / 2)) : Infinity
  return { T0: 2 * Math.PI * scale, T }
}

/** Two point masses on massless rods, the second hanging from the first. */
export interface DoublePendulum {
  m1: number
  m2: number
  L1: number
  L2: number
  g: number
}

/** The field of (θ₁, θ₂, ω₁, ω₂), both angles from the downward vertical. */
export function makeDoublePendulumField({ m1, m2, L1, L2, g }: DoublePendulum): OdeField {
  const M = m1 + m2
  return (_t, [theta1 = 0, theta2 = 0, omega1 = 0, omega2 = 0]) => {
    const [sin, cos] = [Math.sin(theta1 - theta2), Math.cos(theta1 - theta2)]
    // Lagrange's equations are M·L₁·α₁ + m₂·L₂·cos·α₂ = first and L₁·cos·α₁ + L₂·α₂ = second.
    const first = -m2 * L2 * omega2 ** 2 * sin - M * g * Math.sin(theta1)
    const second = L1 * omega1 ** 2 * sin - g * Math.sin(theta2)
    const determinant = m1 + m2 * sin ** 2
    return [
      omega1,
      omega2,
      (first - m2 * cos * second) / (L1 * determinant),
      (M * second - cos * first) / (L2 * determinant),
    ]
  }
}

/** The potential energy is counted from the position of rest. */
export function doublePendulumEnergy(
  { m1, m2, L1, L2, g }: DoublePendulum,
  [theta1 = 0, theta2 = 0, omega1 = 0, omega2 = 0]: readonly number[],
): { K: number; U: number } {
  const [v1, v2] = [L1 * omega1, L2 * omega2]
  return {
    K: ((m1 + m2) * v1 ** 2 + m2 * v2 ** 2) / 2 + m2 * v1 * v2 * Math.cos(theta1 - theta2),
    U: g * ((m1 + m2) * riseOf(L1, theta1) + m2 * riseOf(L2, theta2)),
  }
}

/** L·(1 − cos θ), without its cancellation at small angles. */
export const riseOf = (L: number, theta: number): number => 2 * L * Math.sin(theta / 2) ** 2

import { demand, isPositive } from '../checks.ts'

/** How an oscillator comes to rest: never, swinging, as fast as it can without swinging, or creeping. */
export type Regime = 'libre' | 'sub' | 'critico' | 'sobre'

/** The regime of x″ + 2γx′ + ω₀²x = 0, with the frequency `wd` of its swings or the spread `kappa` of its two rates. */
export function classifyOscillator(gamma: number, w0: number): { regime: Regime; wd: number; kappa: number } {
  const D = (w0 - gamma) * (w0 + gamma)
  if (gamma === 0) return { regime: 'libre', wd: w0, kappa: 0 }
  if (Math.abs(D) <= 1e-9 * w0 ** 2) return { regime: 'critico', wd: 0, kappa: 0 }
  return D > 0
    ? { regime: 'sub', wd: Math.sqrt(D), kappa: 0 }
    : { regime: 'sobre', wd: 0, kappa: Math.sqrt(-D) }
}

/** The slow rate γ − κ of an overdamped oscillator, written so that it does not cancel. */
export const slowRate = (gamma: number, w0: number, kappa: number): number => w0 ** 2 / (gamma + kappa)

/** x and x′ at time t of x″ + 2γx′ + ω₀²x = 0, as accurate near critical damping and far beyond it as anywhere. */
export function naturalResponse(
  gamma: number,
  w0: number,
  x0: number,
  v0: number,
  t: number,
): [x: number, v: number] {
  const D = (w0 - gamma) * (w0 + gamma)
  const root = Math.sqrt(Math.abs(D))
  // The motions that begin with (x, v) = (1, 0) and (0, 1) are P and S; their derivatives are −ω₀²S and dS.
  let P: number
  let S: number
  let dS: number
  if (D >= 0) {
    const decay = Math.exp(-gamma * t)
    const C = decay * Math.cos(root * t)
    S = decay * (root ? Math.sin(root * t) / root : t)
    P = C + gamma * S
    dS = C - gamma * S
  } else {
    const slow = slowRate(gamma, w0, root)
    S = (-Math.exp(-slow * t) * Math.expm1(-2 * root * t)) / (2 * root)
    P = Math.exp(-slow * t) + slow * S
    dS = Math.exp(-(gamma + root) * t) - slow * S
  }
  return [x0 * P + v0 * S, v0 * dS - x0 * w0 ** 2 * S]
}

/** The amplitude that F₀·cos ωt keeps up; infinite at resonance without damping. */
export function computeSteadyAmplitude(m: number, b: number, k: number, F0: number, w: number): number {
  return F0 / Math.hypot(k - m * w ** 2, b * w)
}

/** m·x″ + b·x′ + k·x = F₀·cos ωt from x₀ and v₀, in SI units. */
export interface Spring {
  m: number
  k: number
  b: number
  x0: number
  v0: number
  F0: number
  w: number
}

export type SpringModel = ReturnType<typeof makeSpringModel>
export type SpringState = ReturnType<SpringModel['estado']>

/** The motion of a mass on a spring, in closed form. */
export function makeSpringModel(spring: Spring) {
  const { m, k, b, x0, v0, F0, w } = spring
  demand(isPositive(m), 'La masa tiene que ser un número positivo.')
  demand(isPositive(k), 'La constante del resorte k tiene que ser positiva.')
  demand(b >= 0, 'El coeficiente b no puede ser negativo: el amortiguador frena, no empuja.')
  demand(w >= 0, 'La frecuencia de la fuerza externa no puede ser negativa.')

  const w0 = Math.sqrt(k / m)
  const gam = b / (2 * m)
  const forzado = F0 !== 0
  const resonancia = forzado && b === 0 && Math.abs(w - w0) <= 1e-9 * w0
  const X = forzado && !resonancia ? computeSteadyAmplitude(m, b, k, F0, w) : 0
  const delta = Math.atan2(b * w, k - m * w ** 2)
  const growth = F0 / (2 * m * w0)
  const driven = (t: number): [x: number, v: number] =>
    resonancia
      ? [growth * t * Math.sin(w0 * t), growth * (Math.sin(w0 * t) + w0 * t * Math.cos(w0 * t))]
      : [X * Math.cos(w * t - delta), -X * w * Math.sin(w * t - delta)]
  const [freeX, freeV] = [x0 - driven(0)[0], v0 - driven(0)[1]]
  const E0 = (m * v0 ** 2 + k * x0 ** 2) / 2
  const wRes = forzado && w0 ** 2 > 2 * gam ** 2 ? Math.sqrt(w0 ** 2 - 2 * gam ** 2) : null

  function estado(t: number) {
    const [free, forced] = [naturalResponse(gam, w0, freeX, freeV, t), driven(t)]
    const [x, v] = t === 0 ? [x0, v0] : [free[0] + forced[0], free[1] + forced[1]]
    const Fext = F0 * Math.cos(w * t)
    return { t, x, v, a: (Fext - k * x - b * v) / m, Fext }
  }

  return {
    estado,
    /** Kinetic, potential and dissipated energy at t, when the external force has done that work by then. */
    energia(t: number, work = 0) {
      const { x, v } = estado(t)
      const [K, U] = [(m * v ** 2) / 2, (k * x ** 2) / 2]
      // By balance: ∫bv²dt itself is too steep for a fixed rule where the damper is stiff.
      const lost = E0 + work - K - U
      return { K, U, dis: b > 0 && lost > 1e-12 * (K + U) ? lost : 0 }
    },
    /** The work of the external force over a short time, by Simpson's rule. */
    trabajo(t0: number, t1: number) {
      const h = (t1 - t0) / (SIMPSON.length - 1)
      let sum = 0
      for (const [i, weight] of SIMPSON.entries()) {
        const { v, Fext } = estado(t0 + i * h)
        sum += weight * Fext * v
      }
      return (h / 3) * sum
    },
    datos: {
      ...spring,
      ...classifyOscillator(gam, w0),
      w0,
      T0: (2 * Math.PI) / w0,
      f0: w0 / (2 * Math.PI),
      gam,
      bc: criticalDamping(m, k),
      /** Amplitude and phase of the motion without damper and force. */
      A0: Math.hypot(x0, v0 / w0),
      fase: Math.atan2(0 - v0 / w0, x0),
      E0,
      forzado,
      /** Driven at ω₀ without a damper: the amplitude grows for ever. */
      resonancia,
      /** Amplitude and lag of the steady motion. */
      X,
      delta,
      /** The free part begins at cA, with the speed cB − γ·cA. */
      cA: freeX,
      cB: freeV + gam * freeX,
      /** The peak of the resonance curve, where there is one. */
      wRes,
      XRes: wRes !== null && b > 0 ? computeSteadyAmplitude(m, b, k, F0, wRes) : null,
    },
  }
}

export const criticalDamping = (m: number, k: number): number => 2 * Math.sqrt(k * m)

const SIMPSON = [1, 4, 2, 4, 2, 4, 2, 4, 1]

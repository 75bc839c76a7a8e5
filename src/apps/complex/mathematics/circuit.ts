import { type ComplexNumber, complex } from '../../../engines/complex/number.ts'
import { cleanComplex, cleanSum } from '../../../kit/complex/functions.ts'

/** In ohms, henries, farads and hertz. A component whose value is 0 is absent. */
export interface Circuit {
  R: number
  L: number
  C: number
  f: number
  mode: 'serie' | 'paralelo'
}

export interface CircuitPart {
  name: string
  Z: ComplexNumber
}

export interface Phasor {
  name: string
  z: ComplexNumber
}

/** The length of the longest voltage of a diagram, and of its longest current. */
const PHASOR_LENGTH = 3

/** At resonance without a resistance Z is exactly 0 in series, and infinite in parallel. */
export function circuitImpedance({ R, L, C, f, mode }: Circuit): { Z: ComplexNumber; parts: CircuitPart[] } {
  if (!(f > 0)) throw new Error('La frecuencia debe ser positiva.')
  const omega = 2 * Math.PI * f
  const parts = [
    R > 0 && { name: 'R', Z: complex(R) },
    L > 0 && { name: 'L', Z: complex(0, omega * L) },
    C > 0 && { name: 'C', Z: complex(0, -1 / (omega * C)) },
  ].filter((part) => part !== false)
  if (!parts.length) throw new Error('Indica al menos un componente (R, L o C).')
  if (parts.some(({ Z }) => !Z.isFinite() || !Z.inv().isFinite())) {
    throw new Error('Hay un valor demasiado grande o demasiado pequeño.')
  }
  const sum = parts.map(({ Z }) => (mode === 'serie' ? Z : Z.inv())).reduce(cleanSum)
  return { Z: cleanComplex(mode === 'serie' ? sum : sum.inv()), parts }
}

/** V, I and the voltage across each part, or in parallel its current. Voltages and currents have a scale each. */
export function phasorDiagram(circuit: Circuit, volts: number): Phasor[] {
  const { Z, parts } = circuitImpedance(circuit)
  if (Z.abs() === 0) return []
  const V = complex(volts)
  const I = V.div(Z)
  const phasors = [
    { name: 'V', z: V },
    { name: 'I', z: I },
    ...parts.map(({ name, Z }) =>
      circuit.mode === 'serie' ? { name: `V${name}`, z: I.mul(Z) } : { name: `I${name}`, z: V.div(Z) },
    ),
  ]
  return phasors.map(({ name, z }) => {
    const sizes = phasors.filter((other) => other.name[0] === name[0]).map((other) => other.z.abs())
    return { name, z: z.scale(PHASOR_LENGTH / Math.max(1e-300, ...sizes)) }
  })
}

/*
 * Checks impedances as formatted text, the sums of the drawn phasors, and the input that is
 * refused.
 */
import { expect, test } from 'vitest'
import { formatComplex } from '../../../engines/complex/format.ts'
import { type Circuit, circuitImpedance, phasorDiagram } from './circuit.ts'

/**
 * In series ωL − 1/(ωC) = 157.08 − 318.31 = −161.23 ohms, the imaginary part of the first case.
 */
const usual: Circuit = { R: 100, L: 0.5, C: 10e-6, f: 50, mode: 'serie' }
/**
 * This f is 1/(2π), so ω is 1 and the reactances +1 and −1 cancel.
 */
const resonant = { L: 1, C: 1, f: 0.15915494309189535 }

test.each([
  [{}, '100-161.23i'],
  [{ mode: 'paralelo' }, '90.581+29.209i'],
  [{ L: 0, C: 0 }, '100'],
  [{ ...resonant, f: 0.1591549430918954 }, '100'],
  [{ ...resonant, R: 0 }, '0'],
  [{ ...resonant, R: 0, mode: 'paralelo' }, 'Infinity'],
] as const)('with %o the impedance is %s', (changes, Z) => {
  expect(formatComplex(circuitImpedance({ ...usual, ...changes }).Z, { digits: 5 }).text).toBe(Z)
})

test.each(['serie', 'paralelo'] as const)(
  'the drawn phasors of the parts add up to the whole (%s)',
  (mode) => {
    const [V, I, ...parts] = phasorDiagram({ ...usual, mode }, 220).map(({ z }) => z)
    expect(parts.reduce((sum, z) => sum.add(z)).equals(mode === 'serie' ? V! : I!)).toBe(true)
  },
)

test('a circuit needs a component and a frequency', () => {
  expect(() => circuitImpedance({ ...usual, R: 0, L: 0, C: 0 })).toThrow('al menos un componente')
  expect(() => circuitImpedance({ ...usual, f: 0 })).toThrow('frecuencia')
})

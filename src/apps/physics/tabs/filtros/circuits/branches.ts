/** Ladders of branches from an ideal source to an open output; the source's resistance and the load are branches too. */
import { type ComplexNumber, complex, ONE } from '../../../../../engines/complex/number.ts'
import { add, evaluate, multiply, type Polynomial, trim } from '../designer/polynomials.ts'
import { TURN } from '../designer/transfer.ts'
import type { PartKind } from '../numbers.ts'

export interface Part {
  /** Its letter, and what is written as a subscript: "C1", "Rs". */
  name: string
  kind: PartKind
  value: number
}

export interface Branch {
  lugar: 'serie' | 'paralelo'
  /** One, or the coil and the capacitor of a resonator. */
  parts: Part[]
  /** The two stand side by side, not one after the other. */
  isTank?: boolean
}

export interface Rational {
  num: Polynomial
  den: Polynomial
}

export const branchOf = (lugar: Branch['lugar'], name: string, value: number): Branch => ({
  lugar,
  parts: [{ name, kind: name[0] as PartKind, value }],
})

/** With the source's resistance unless it is 0, and the load unless it is infinite. */
export const terminated = (branches: Branch[], Rs: number, RL: number): Branch[] => [
  ...(Rs ? [branchOf('serie', 'Rs', Rs)] : []),
  ...branches,
  ...(RL < Infinity ? [branchOf('paralelo', 'RL', RL)] : []),
]

/**
 * Vout/Vs, walking back from the output. The voltage and the current are carried over one denominator, which ends as the
 * numerator: sums of separate fractions would leave common factors, and poles that the circuit does not have.
 */
export function ladderTransfer(branches: readonly Branch[]): Rational {
  let [V, I, out]: [Polynomial, Polynomial, Polynomial] = [[1], [0], [1]]
  for (const branch of branches.toReversed()) {
    const { num, den } = impedanceOf(branch)
    if (branch.lugar === 'serie')
      [V, I, out] = [add(multiply(V, den), multiply(I, num)), multiply(I, den), multiply(out, den)]
    else [V, I, out] = [multiply(V, num), add(multiply(I, num), multiply(V, den)), multiply(out, num)]
  }
  const shared = Math.min(V.findIndex(Boolean), out.findIndex(Boolean))
  return { num: trim(out.slice(shared)), den: trim(V.slice(shared)) }
}

/** The same walk at one frequency, for 1 V at the source: the output, and the current of each branch. */
export function ladderPhasors(branches: readonly Branch[], f: number) {
  const s = complex(0, TURN * f)
  let [V, I, output] = [ONE, complex(0), ONE]
  let currents: ComplexNumber[] = []
  for (const branch of branches.toReversed()) {
    const impedance = impedanceOf(branch)
    const [num, den] = [evaluate(impedance.num, s), evaluate(impedance.den, s)]
    const isSeries = branch.lugar === 'serie'
    const factor = isSeries ? den : num
    const own = (isSeries ? I : V).mul(den)
    currents = [own, ...currents.map((current) => current.mul(factor))]
    ;[V, I] = isSeries ? [V.mul(den).add(I.mul(num)), own] : [V.mul(num), I.mul(num).add(own)]
    output = output.mul(factor)
  }
  return { output: output.div(V), currents: currents.map((current) => current.div(V)) }
}

function impedanceOf({ parts: [first, second], isTank }: Branch): Rational {
  const { kind, value } = first!
  if (second) {
    const resonance = [1, 0, value * second.value]
    return isTank ? { num: [0, value], den: resonance } : { num: resonance, den: [0, second.value] }
  }
  return kind === 'C' ? { num: [1], den: [0, value] } : { num: kind === 'L' ? [0, value] : [value], den: [1] }
}

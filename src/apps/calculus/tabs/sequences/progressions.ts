/** Arithmetic and geometric progressions, completed from what is known of them. Each throws the sentence to show. */
import type { StepRecord } from '../../../../engines/engine.ts'
import { formatCalcNumber, withoutResidue } from '../../tools/numbers.ts'
import {
  ARITHMETIC_RULES,
  type Data,
  GEOMETRIC_RULES,
  geometricSum,
  isNatural,
  numberLatex,
  operand,
  type Rule,
  realRoots,
  rootLatex,
} from './progression-rules.ts'

export type Kind = 'arit' | 'geom'

export interface Progression {
  a1: number
  /** The difference or the ratio. */
  step: number
  steps: StepRecord[]
  /** Names the other progression that fits, when there is one. */
  note?: string
}

/** As many terms as are ever listed. */
export const MOST_TERMS = 200

/** From at least three of the five data. */
export function solveArithmeticProgression(given: Partial<Data>): Progression & Data {
  return solve(given, ARITHMETIC_RULES, 'd', ({ a1, step, n, an, Sn }) => {
    // The tolerance follows the larger end, so that it doesn't vanish when aₙ is 0, as in 10, 8,
    // …, 0.
    const size = Math.max(Math.abs(a1), Math.abs(an))
    if (differ(a1 + (n - 1) * step, an, size)) return 'Los datos son incompatibles: aₙ ≠ a₁ + (n−1)d.'
    if (differ((n * (a1 + an)) / 2, Sn, n * size)) return 'Los datos son incompatibles con Sₙ = n(a₁ + aₙ)/2.'
  })
}

export function solveGeometricProgression(
  given: Partial<Data>,
): Progression & Data & { Sinf: number | null } {
  // A given 0 is refused before the rules run; the same check below catches a ratio that a rule
  // has found.
  if (given.step === 0) throw new Error(ZERO_RATIO)
  const found = solve(given, GEOMETRIC_RULES, 'r', ({ a1, step, n, an, Sn }) => {
    if (step === 0) return ZERO_RATIO
    if (differ(a1 * step ** (n - 1), an, Math.abs(an))) return 'Los datos son incompatibles: aₙ ≠ a₁·rⁿ⁻¹.'
    // Terms of alternating sign can cancel: 1, −1 has S₂ = 0, and |a₁| keeps the tolerance above
    // 0.
    if (differ(geometricSum(a1, step, n), Sn, Math.abs(a1) + Math.abs(Sn)))
      return 'Los datos son incompatibles con la fórmula de Sₙ.'
  })
  const { a1, step, steps } = found
  if (Math.abs(step) >= 1) return { ...found, Sinf: null }
  const Sinf = a1 / (1 - step)
  const formula = `S_\\infty = \\frac{a_1}{1 - r} = \\frac{${numberLatex(a1)}}{1 - ${operand(step)}}`
  return { ...found, Sinf, steps: [...steps, told('Suma infinita (|r| < 1)', formula, Sinf)] }
}

/** From the term `u` at the position `p` and the term `v` at `q`. */
export function progressionFromTwoTerms(kind: Kind, p: number, u: number, q: number, v: number): Progression {
  if (p === q) throw new Error('Los dos términos deben tener posiciones distintas.')
  if (![p, q].every((at) => Number.isInteger(at) && at >= 0))
    throw new Error('Las posiciones son números naturales.')
  // With p < q the exponent and the divisor q − p are positive. Positions 10 and 4 with 29 and 11
  // are swapped, then d = 18/6 = 3 and a₁ = 11 − 3·3 = 2.
  if (p > q) return progressionFromTwoTerms(kind, q, v, p, u)
  if (kind === 'arit') {
    const step = (v - u) / (q - p)
    const a1 = withoutResidue(u - (p - 1) * step, u)
    const steps = [
      told('Diferencia', `d = \\frac{${numberLatex(v)} - ${operand(u)}}{${q} - ${p}}`, step),
      told('Primer término', `a_1 = ${numberLatex(u)} - (${p} - 1)\\cdot ${operand(step)}`, a1),
    ]
    return { a1, step, steps }
  }
  if (u === 0 || v === 0) throw new Error('Un término nulo no admite progresión geométrica.')
  // An even root of a positive number has two signs and the second goes to the note: 54/6 = 9 over
  // 2 places gives 3 and −3. An even root of a negative number leaves `step` undefined.
  const [step, other] = realRoots(v / u, q - p)
  if (step === undefined) throw new Error(`r^${q - p} < 0 no tiene solución real.`)
  const a1 = u / step ** (p - 1)
  // The power can overflow or underflow, which leaves a₁ at 0 or at infinity; either is refused.
  if (!a1 || !Number.isFinite(a1)) throw new Error(TOO_LARGE)
  const steps = [
    told(
      'Razón',
      `r = ${rootLatex(`\\frac{${numberLatex(v)}}{${numberLatex(u)}}`, q - p)} \\;\\Rightarrow\\; r`,
      step,
    ),
    told('Primer término', `a_1 = \\frac{${numberLatex(u)}}{${operand(step)}^{${p - 1}}}`, a1),
  ]
  return { a1, step, steps, note: evenRootNote(other) }
}

/** `k` means between the ends `A` and `B`. */
export function interpolateMeans(
  kind: Kind,
  A: number,
  B: number,
  k: number,
): Progression & { terms: number[] } {
  if (!Number.isInteger(k) || k < 1) throw new Error('El número de medios debe ser un natural ≥ 1.')
  // The two ends are listed too, so k + 2 stays within `MOST_TERMS`. This stands before the terms
  // are built, as a huge k would ask for a huge array.
  if (k > MOST_TERMS - 2) throw new Error(`Se pueden interpolar como mucho ${MOST_TERMS - 2} medios.`)
  if (kind === 'geom' && A === 0) throw new Error('El primer extremo no puede ser 0.')
  if (kind === 'geom' && B === 0) throw new Error(ZERO_RATIO)
  // From 7 to 27 with 4 means there are 5 steps of 4; the arithmetic case has no second value,
  // hence no note.
  const [step, other] = kind === 'arit' ? [(B - A) / (k + 1)] : realRoots(B / A, k + 1)
  if (step === undefined) {
    throw new Error(
      `r^${k + 1} = ${formatCalcNumber(B / A)} < 0: imposible con ${k} medios (prueba otro número).`,
    )
  }
  const terms = progressionTerms(kind, A, step, k + 2).map(({ a }) => a)
  const steps = [
    kind === 'arit'
      ? told('Diferencia', 'd = \\frac{B - A}{k + 1}', step)
      : told('Razón', 'r = \\sqrt[k+1]{B/A}', step),
    { title: 'Medios interpolados', latex: terms.slice(1, -1).map(numberLatex).join(',\\ ') },
  ]
  return { a1: A, step, steps, terms, note: evenRootNote(other) }
}

/** The first terms `a`, with their partial sums `S`. */
export function progressionTerms(kind: Kind, a1: number, step: number, count: number) {
  // Each row is computed from a₁ alone, not from the row before, so rounding errors don't pile up:
  // for a₁ = 3, d = 2 the third is a = 7, S = 3·(3 + 7)/2 = 15.
  return Array.from({ length: count }, (_, i) => {
    if (kind === 'geom') return { k: i + 1, a: a1 * step ** i, S: geometricSum(a1, step, i + 1) }
    const a = withoutResidue(a1 + i * step, a1)
    return { k: i + 1, a, S: ((i + 1) * withoutResidue(a1 + a, a1)) / 2 }
  })
}

const ZERO_RATIO = 'La razón no puede ser 0.'
const TOO_LARGE = 'Los números son demasiado grandes.'
const TITLES: Data<string> = {
  a1: 'Primer término',
  step: 'Diferencia',
  n: 'Número de términos',
  an: 'Término n-ésimo',
  Sn: 'Suma de n términos',
}
const NAMES = Object.keys(TITLES) as (keyof Data)[]

/**
 * Negated `<=` instead of `>`, so that NaN counts as a difference.
 */
const differ = (found: number, wanted: number, size: number) => !(Math.abs(found - wanted) <= 1e-7 * size)

/** A step that ends in a value; each link of a longer chain has its own line, so that it fits a phone. */
function told(title: string, formula: string, value: number): StepRecord {
  const latex = `${formula} = ${numberLatex(value)}`
  // Formulas must write the equals sign with a space on both sides, since the chain is cut there.
  // S∞ has three sides after its name and gets three lines, a difference with two stays on one; an
  // arrow forces a break before it.
  const [name, ...sides] = latex.split(' = ')
  if (sides.length < 3 && !formula.includes('\\Rightarrow')) return { title, latex }
  const lines = formula.includes('\\Rightarrow')
    ? `&${latex.replace('\\;\\Rightarrow', '\\\\[4pt] &\\Rightarrow')}`
    : `${name} &= ${sides.join('\\\\[4pt] &= ')}`
  return { title, latex: `\\begin{aligned}${lines}\\end{aligned}` }
}

const evenRootNote = (r: number | undefined) =>
  r === undefined ? undefined : `También vale r = ${formatCalcNumber(r, 10)} (raíz de índice par).`

/** Follows every value that a rule allows. When none leads to a progression, the first objection met is the answer. */
function solve(
  given: Partial<Data>,
  rules: Rule[],
  letter: string,
  objectionTo: (data: Data) => string | undefined,
): Progression & Data {
  const knownIn = (data: Partial<Data>) => NAMES.filter((name) => data[name] !== undefined)
  if (knownIn(given).length < 3)
    throw new Error(`Indica al menos 3 de los 5 datos (a₁, ${letter}, n, aₙ, Sₙ).`)
  let objection: string | undefined
  // Returns an empty list, the form in which `complete` reports no progression, and keeps only the
  // first reason.
  function refuse(reason: string): [] {
    objection ??= reason
    return []
  }

  // Each call adds one datum and calls itself until all five are there, so three data need two
  // levels. `objectionTo` then judges the full set, including data given beyond what was needed.
  function complete(raw: Partial<Data>, steps: StepRecord[]): (Progression & Data)[] {
    if (raw.n !== undefined && !isNatural(raw.n))
      return refuse(`n = ${formatCalcNumber(raw.n)} no es un número natural: los datos no son coherentes.`)
    const data = { ...raw, n: raw.n && Math.round(raw.n) } as Data
    const known = knownIn(data)
    if (!known.every((name) => Number.isFinite(data[name]))) return refuse(TOO_LARGE)
    if (known.length === NAMES.length) {
      const reason = objectionTo(data)
      return reason ? refuse(reason) : [{ ...data, steps }]
    }
    for (const rule of rules) {
      if (known.includes(rule.finds) || !rule.from.every((name) => known.includes(name))) continue
      const { title = TITLES[rule.finds] } = rule
      // A rule answers with its objection or with the values to try; each value is followed on its
      // own, and the next rule is tried only when none of them leads anywhere.
      const values = rule.gives(data)
      const found = (typeof values === 'string' ? refuse(values) : values).flatMap((value) =>
        complete({ ...data, [rule.finds]: value }, [...steps, told(title, rule.told(data), value)]),
      )
      if (found.length > 0) return found
    }
    return refuse('Con esos datos no se puede completar la progresión.')
  }

  const [first, second] = complete(given, [])
  if (!first) throw new Error(objection)
  if (!second) return first
  // Two results can differ in n or in the step: 10, 8, 6, … sums to 28 with n = 4 and with n = 7,
  // and a₁ = 2, S₃ = 26 allows r = 3 and r = −4.
  if (second.n !== first.n) return { ...first, note: `También vale n = ${second.n}.` }
  const isOpposite = second.step === -first.step
  return {
    ...first,
    note: isOpposite ? evenRootNote(second.step) : `También vale r = ${formatCalcNumber(second.step, 10)}.`,
  }
}

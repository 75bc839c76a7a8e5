import { type ComplexNumber, complex } from '../../../../../engines/complex/number.ts'
import { tidy } from '../numbers.ts'
import { fromRoots, type Polynomial, type Roots, splitConjugatePairs, withConjugates } from './polynomials.ts'
import type { FilterZpk } from './transfer.ts'

export const SECTION_CLASS_NAMES = {
  LP: 'pasa bajos',
  HP: 'pasa altos',
  BP: 'pasa banda',
  notch: 'muesca',
  LPN: 'elíptica (cero arriba)',
  HPN: 'elíptica (cero abajo)',
  AP: 'pasa todo',
  LP1: 'pasa bajos de 1.er orden',
  HP1: 'pasa altos de 1.er orden',
  AP1: 'pasa todo de 1.er orden',
}
export type SectionClass = keyof typeof SECTION_CLASS_NAMES

/** A factor b(s)/a(s) of first or second order, with gain 1 in its passband. */
export interface FilterSection {
  clase: SectionClass
  b: Polynomial
  /** Monic. */
  a: Polynomial
  w0: number
  /** Null in the first order. */
  Q: number | null
}

/** H(s) is `sobrante` times the sections. The highest Q comes last, so that its peak saturates no other stage. */
export interface SectionCascade {
  secciones: FilterSection[]
  sobrante: number
}

/** For a designed filter: its zeros lie on the jω axis, or else they mirror its poles. */
export function buildSectionCascade({ z, p, k }: FilterZpk): SectionCascade {
  const { pares, reales } = splitConjugatePairs(p)
  // The real poles are the prototype's one, or the two into which a wide band splits it.
  const groups = [...pares.map((pole) => withConjugates([pole])), reales]
    .filter((poles) => poles.length)
    .map((poles) => ({ poles, zeros: [] as ComplexNumber[], ...naturalFigures(fromRoots(poles)) }))
  if (z.some(({ re }) => re > 0)) {
    for (const group of groups) group.zeros = group.poles.map(({ re, im }) => complex(-re, im))
  } else {
    const zeros = splitConjugatePairs(z)
    for (const zero of zeros.pares.sort((one, other) => one.im - other.im)) {
      const distance = ({ w0 }: { w0: number }) => Math.abs(Math.log(w0 / zero.im))
      groups
        .filter((group) => group.Q !== null && !group.zeros.length)
        .reduce((best, group) => (distance(group) < distance(best) ? group : best))
        .zeros.push(zero, zero.conj())
    }
    for (const group of [...groups, ...groups])
      if (group.zeros.length < group.poles.length) group.zeros.push(...zeros.reales.splice(0, 1))
  }
  const secciones = groups
    .map(({ poles, zeros, w0, Q }): FilterSection => {
      const [a, monic] = [fromRoots(poles), fromRoots(zeros)]
      const clase = classifySection(poles.length, zeros, w0)
      const gain = clase === 'BP' ? a[1]! : clase.startsWith('HP') ? 1 : a[0]! / monic[0]!
      return { clase, a, b: monic.map((coefficient) => gain * coefficient), w0, Q }
    })
    .sort(byQuality)
  return { secciones, sobrante: secciones.reduce((left, { b }) => left / b.at(-1)!, k) }
}

/** The order of the sections. The two halves of a band have the same Q but for rounding: then the lower comes first. */
export const byQuality = (one: Figures, other: Figures): number =>
  tidy((one.Q ?? 0) / (other.Q ?? 0) - 1) || one.w0 - other.w0

type Figures = Pick<FilterSection, 'w0' | 'Q'>

/** ω₀ and Q of a monic denominator. */
export function naturalFigures(a: Polynomial): Figures {
  return a.length === 2 ? { w0: a[0]!, Q: null } : { w0: Math.sqrt(a[0]!), Q: Math.sqrt(a[0]!) / a[1]! }
}

function classifySection(order: number, zeros: Roots, w0: number): SectionClass {
  const [zero] = zeros
  if (order === 1) return !zero ? 'LP1' : zero.re ? 'AP1' : 'HP1'
  if (!zero) return 'LP'
  if (zero.re) return 'AP'
  if (!zero.im) return zeros.length === 1 ? 'BP' : 'HP'
  return Math.abs(zero.im / w0 - 1) < 1e-9 ? 'notch' : zero.im > w0 ? 'LPN' : 'HPN'
}

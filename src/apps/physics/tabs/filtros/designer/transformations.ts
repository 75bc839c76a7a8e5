/** The types of filter, each as a change of variable in the low-pass prototype. */
import { complex } from '../../../../../engines/complex/number.ts'
import { findPolynomialRoots, type Roots, withConjugates } from './polynomials.ts'
import { type FilterZpk, responseAt } from './transfer.ts'

interface FilterType {
  nombre: string
  /** Given by a centre and a width, not by a cut-off. */
  banda: boolean
  /** Whether direct current is in its passband. */
  passesDc: boolean
  /** `w` is the cut-off or the centre and `width` the band's, in rad/s. */
  transform(prototype: FilterZpk, w: number, width: number): FilterZpk
}

export type FilterTypeId = 'lpf' | 'hpf' | 'bpf' | 'brf' | 'notch' | 'allpass'

export const FilterTypeTable: Record<FilterTypeId, FilterType> = {
  lpf: { nombre: 'Pasa bajos', banda: false, passesDc: true, transform: lowpassToLowpass },
  hpf: { nombre: 'Pasa altos', banda: false, passesDc: false, transform: lowpassToHighpass },
  bpf: { nombre: 'Pasa banda', banda: true, passesDc: false, transform: lowpassToBandpass },
  brf: { nombre: 'Rechaza banda', banda: true, passesDc: true, transform: lowpassToBandstop },
  notch: { nombre: 'Filtro de muesca', banda: true, passesDc: true, transform: lowpassToBandstop },
  allpass: { nombre: 'Pasa todo', banda: false, passesDc: true, transform: lowpassToAllpass },
}

export const FILTER_TYPE_IDS = Object.keys(FilterTypeTable) as FilterTypeId[]

function lowpassToLowpass({ z, p, k }: FilterZpk, w: number): FilterZpk {
  const scaled = (roots: Roots) => roots.map((root) => root.scale(w))
  return { z: scaled(z), p: scaled(p), k: k * w ** (p.length - z.length) }
}

function lowpassToHighpass(prototype: FilterZpk, w: number): FilterZpk {
  const inverted = (roots: Roots) => roots.map((root) => root.inv().scale(w))
  const { z, p } = prototype
  return { z: [...inverted(z), ...originZeros(prototype)], p: inverted(p), k: responseAt(prototype, 0).re }
}

function lowpassToBandpass(prototype: FilterZpk, w: number, width: number): FilterZpk {
  const { z, p, k } = lowpassToLowpass(prototype, width)
  return { z: [...doubled(z, w), ...originZeros(prototype)], p: doubled(p, w), k }
}

function lowpassToBandstop(prototype: FilterZpk, w: number, width: number): FilterZpk {
  const { z, p, k } = lowpassToHighpass(prototype, width)
  return { z: doubled(z, w), p: doubled(p, w), k }
}

function lowpassToAllpass(prototype: FilterZpk, w: number): FilterZpk {
  const { p } = lowpassToLowpass(prototype, w)
  return { z: p.map(({ re, im }) => complex(-re, im)), p, k: 1 }
}

/** One for each zero that the prototype has at infinity. */
const originZeros = ({ z, p }: FilterZpk) => p.slice(z.length).map(() => complex(0))

/** For each root r, the two of s² − r·s + w². */
function doubled(roots: Roots, w: number): Roots {
  return roots.flatMap((root) => {
    if (root.im === 0) return findPolynomialRoots([1, -root.re / w, 1]).map((s) => s.scale(w))
    if (root.im < 0) return []
    const half = root.scale(0.5)
    const spread = half
      .mul(half)
      .sub(complex(w * w))
      .sqrt()
    const far = half.re * spread.re + half.im * spread.im < 0 ? half.sub(spread) : half.add(spread)
    return withConjugates([far, far.inv().scale(w * w)])
  })
}

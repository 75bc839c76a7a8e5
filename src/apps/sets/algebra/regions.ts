/** The regions into which n sets cut the universe. A region is a number whose bit i says that it lies in the i-th set. */
import { implicantPattern, quineMcCluskey } from '../../../domain/logic/minimize.ts'
import type { FiniteSet, SetValue } from '../../../domain/sets/finite-set.ts'
import { type SetExprNode, setNamesOf } from './expression.ts'

export const allRegions = (n: number) => [...Array(2 ** n).keys()]

export const isInside = (region: number, i: number) => ((region >> i) & 1) === 1

export const regionOf = (value: SetValue, sets: FiniteSet[]) =>
  sets.reduce((region, set, i) => region | (Number(set.has(value)) << i), 0)

/** A ∩ B ∩ Cᶜ */
export const regionLabel = (region: number, names: string[]) =>
  names.map((name, i) => (isInside(region, i) ? name : `${name}ᶜ`)).join(' ∩ ')

/** The regions of an expression. Throws for what no diagram shows. */
export function vennRegions(node: SetExprNode, names: string[]): number[] {
  function holds(inner: SetExprNode, region: number): boolean {
    switch (inner.type) {
      case 'name':
        return inner.name === 'U' || isInside(region, names.indexOf(inner.name))
      case 'lit':
        if (inner.src)
          throw new Error('En el diagrama de Venn usa solo nombres de conjuntos (A, B, C, D), U y ∅.')
        return false
      case 'comp':
        return !holds(inner.a, region)
      case 'union':
      case 'inter':
      case 'minus':
      case 'sym': {
        const [a, b] = [holds(inner.a, region), holds(inner.b, region)]
        return { union: a || b, inter: a && b, minus: a && !b, sym: a !== b }[inner.type]
      }
      default:
        throw new Error('Esa operación no se representa en un diagrama de Venn (× y 𝒫 cambian de universo).')
    }
  }
  const missing = setNamesOf(node).filter((name) => !names.includes(name))
  if (missing.length) throw new Error(`La expresión usa ${missing.join(', ')}, que no está en el diagrama.`)
  return allRegions(names.length).filter((region) => holds(node, region))
}

/** Whether two sides are equal whatever the sets are. `counter` is a region that only one of them has. */
export function checkSetLaw(left: SetExprNode, right: SetExprNode) {
  const names = setNamesOf(left, right)
  if (names.length > 8) throw new Error('Demasiados conjuntos distintos (máx. 8).')
  const [lhsRegions, rhsRegions] = [vennRegions(left, names), vennRegions(right, names)]
  const counter = allRegions(names.length).find(
    (region) => lhsRegions.includes(region) !== rhsRegions.includes(region),
  )
  return { names, lhsRegions, counter }
}

/** The shortest union of intersections that has just these regions. */
export function expressionOfRegions(regions: number[], names: string[]): string {
  // The minimiser counts its variables from the highest bit.
  const terms = quineMcCluskey(names.length, regions, []).chosen.map((implicant) =>
    [...implicantPattern(implicant, names.length)]
      .reverse()
      .flatMap((sign, i) => (sign === '-' ? [] : sign === '1' ? names[i]! : `${names[i]}ᶜ`)),
  )
  const written = terms.map((factors) =>
    terms.length > 1 && factors.length > 1 ? `(${factors.join(' ∩ ')})` : factors.join(' ∩ ') || 'U',
  )
  return (
    written.sort((one, other) => one.length - other.length || one.localeCompare(other)).join(' ∪ ') || '∅'
  )
}

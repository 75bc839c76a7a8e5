/*
 * Turns the fields of the Venn tab into what the diagram needs: the names of its sets, the regions
 * that the expression shades, a label for each region and the blocks written below. The
 * definitions are parsed first, since the expression and the elements both depend on them; region
 * numbers then tie shading, contents and labels together. Two helpers go the other way and make
 * fields: one picks a first expression from the defined sets, the other turns chosen regions back
 * into an expression.
 */
import { type FiniteSet, formatSetValue, type SetValue } from '../../../domain/sets/finite-set.ts'
import type { ReadField } from '../../../kit/frames/controls.ts'
import { badge, code, note, paragraph, warning } from '../../../kit/frames/kit/blocks.ts'
import { parseSetDefinitions, universeOf } from '../algebra/evaluate.ts'
import { parseSetExpr, setNamesOf } from '../algebra/expression.ts'
import { allRegions, expressionOfRegions, regionLabel, regionOf, vennRegions } from '../algebra/regions.ts'
import { type SetsState, VENN_EXPRESSION } from '../state.ts'
import { setText } from './parts.ts'

/** The regions that an expression takes, what stands in each, and what is said below them. */
export function vennOf({ defs, vennSets, vennMode }: SetsState, read: ReadField<SetsState>) {
  const { sets } = parseSetDefinitions(defs)
  const node = read('vennExpr', (text) => parseSetExpr(text, sets))
  const lists = [
    namesIn(vennSets),
    setNamesOf(node),
    [...sets.keys()].filter((name) => name !== 'U').slice(0, 3),
    ['A', 'B'],
  ]
  // The first list that still has a name wins, so typed names beat those of the expression. An
  // empty field splits into one empty string, which is dropped here, and A with B is the last
  // resort that keeps the result from being undefined.
  const names = lists
    .map((list) => [...new Set(list)].filter((name) => name && name !== 'U'))
    .find(({ length }) => length)!
  if (names.length > 4) throw new Error('El diagrama admite hasta 4 conjuntos.')
  const shaded = vennRegions(node, names)

  // One undefined name is enough to leave members undefined; elements is then empty, so the
  // assertions in the loops below are not reached.
  const members = names.every((name) => sets.has(name)) ? names.map((name) => sets.get(name)!) : undefined
  const universe = universeOf(sets)
  // Starting from the universe and adding the members keeps elements that lie outside U: with U =
  // {1..3} and A = {3, 4}, the diagram holds 1 to 4.
  const elements = members?.reduce((all, set) => all.union(set), universe).values() ?? []
  const content = allRegions(names.length).map((): SetValue[] => [])
  for (const element of elements) content[regionOf(element, members!)]!.push(element)
  const value = elements.filter((element) => shaded.includes(regionOf(element, members!)))
  const leaving = names.filter((_, i) => members && !(members[i] as FiniteSet).subsetOf(universe))
  const written =
    shaded.map((region) => `(${regionLabel(region, names)})`).join(' ∪ ') || 'ninguna región (∅)'
  return {
    names,
    shaded,
    labelOf(region: number) {
      const inside = content[region]!
      const texts = {
        elements: listed(inside, names.length < 4 ? 4 : 2),
        count: String(inside.length),
        none: '',
      }
      return members
        ? { text: texts[vennMode], more: ` · ${inside.length} elemento(s): ${setText(inside, 100)}` }
        : { text: '', more: '' }
    },
    about: [
      paragraph(badge(`${shaded.length} de ${content.length} regiones`), ` ${written}`),
      members
        ? code(`= ${setText(value)}  (cardinal ${value.length})`)
        : note(
            `Para ver los elementos de cada región, define ${names.filter((name) => !sets.has(name)).join(', ')} en «Operaciones».`,
          ),
      leaving.length > 0 &&
        warning(`${leaving.join(', ')} se sale de U: el diagrama incluye también esos elementos.`),
    ],
  }
}

const namesIn = (vennSets: string) => vennSets.split(/[\s,;]+/)

/** The expression to begin with: while it is the example, it is about sets that are defined. */
export function ownExample({ vennExpr, defs }: Pick<SetsState, 'vennExpr' | 'defs'>): string {
  const [a, b, ...others] = [...parseSetDefinitions(defs).sets.keys()].filter((name) => name !== 'U')
  const isMissing = setNamesOf(parseSetExpr(VENN_EXPRESSION)).some(
    (name) => ![a, b, ...others].includes(name),
  )
  // With only P and Q defined, the example lacks its sets and P ∩ Q replaces it; with P alone, P
  // does.
  if (vennExpr !== VENN_EXPRESSION || !a || !isMissing) return vennExpr
  return b ? `${a} ∩ ${b}` : a
}

/** The fields with the chosen regions as the expression, which may not name every set of the diagram. */
export function withRegions(regions: Iterable<number>, names: string[]): Partial<SetsState> {
  const vennExpr = expressionOfRegions([...regions], names)
  // An expression such as A − B in a diagram of A, B and C would shrink it to two sets, so the
  // names are then stored in vennSets too.
  return {
    vennExpr,
    ...(setNamesOf(parseSetExpr(vennExpr)).length < names.length && { vennSets: names.join(', ') }),
  }
}

/** 1,2,3…+4 */
function listed(values: SetValue[], most: number): string {
  // Cutting leaves room for the count: with a limit of 4, five values give three and …+2, while
  // four are shown whole.
  const shown = values.length > most ? values.slice(0, most - 1) : values
  return (
    shown.map(formatSetValue).join(',') + (values.length > most ? `…+${values.length - shown.length}` : '')
  )
}

/*
 * Builds three kinds of answer about finite sets: the value of an expression, the test of a law,
 * and the size of a union. The value and the union counted from sets both need all definitions to
 * be readable. The law is decided by regions alone, and the defined sets merely illustrate it.
 * Where no U is defined, the union of the sets takes its place and the reader is told.
 */
import { FiniteSet } from '../../../domain/sets/finite-set.ts'
import type { ReadField } from '../../../kit/frames/controls.ts'
import { badge, card, code, fold, note, paragraph, table, verdict } from '../../../kit/frames/kit/blocks.ts'
import { evalSetExpr, parseSetDefinitions, type SetEnv, universeOf } from '../algebra/evaluate.ts'
import { parseSetExpr, printSetExpr, type SetExprNode, setNamesOf } from '../algebra/expression.ts'
import { inclusionExclusion, parseCardinalList } from '../algebra/inclusion-exclusion.ts'
import { checkSetLaw, isInside, regionLabel } from '../algebra/regions.ts'
import type { SetsState } from '../state.ts'
import { large, numeralsOf, type SetsAnswer, setText } from './parts.ts'

/**
 * One unreadable definition refuses the whole field, even if the expression does not use it.
 */
const readSets = (read: ReadField<SetsState>) =>
  read('defs', (text) => {
    const { sets, errors } = parseSetDefinitions(text)
    if (errors.length) throw new Error(errors.join(' · '))
    return sets
  })

export const valueAnswer: SetsAnswer = ({ defs, expr }, read) => {
  const sets = readSets(read)
  const node = read('expr', (text) => parseSetExpr(text, sets))
  // Evaluation runs within a reader of the same field as parsing, so both kinds of error arise
  // under `expr`.
  const value = read('expr', () => evalSetExpr(node, sets))
  // An expression may yield a set, a number such as |A|, or a truth value; whatever is neither of
  // the first two is shown as a verdict.
  const shown =
    value instanceof FiniteSet
      ? [large(setText(value.values(), 2000)), paragraph(badge(`cardinal ${value.size}`))]
      : typeof value === 'number'
        ? large(value)
        : verdict(value, ['Verdadero', 'Falso'])
  const text = printSetExpr(node)
  // Finds a complement, or a builder whose variable is followed directly by its bar, as in {x | x
  // > 3}. In {x ∈ B | x > 2} the "∈" comes first, so it does not match: x is drawn from B.
  const takesFromUniverse = /ᶜ|\{\s*[a-z]\w*\s*[|∣:/]/
  const namesUniverse = takesFromUniverse.test(text) || /\bU\b/.test(text)
  // U is judged apart because Aᶜ depends on it without naming it.
  const named = [...sets].filter(([name]) => (name === 'U' ? namesUniverse : setNamesOf(node).includes(name)))
  return [
    card(
      'Resultado',
      named.length > 0 &&
        note(named.map(([name, set]) => `${name} = ${setText(set.values(), 40)}`).join(', ')),
      code(text),
      shown,
      numeralsOf(defs, expr),
      !sets.has('U') && [
        takesFromUniverse.test(defs) &&
          note('Sin U definido, {x | …} y los complementos se toman de los conjuntos definidos antes.'),
        namesUniverse &&
          note(`Sin U definido, se toma la unión de todos: U = ${setText(universeOf(sets).values(), 80)}.`),
      ],
    ),
    fold('Conjuntos definidos', () => [tableOf(sets)]),
  ]
}

export const lawAnswer: SetsAnswer = ({ defs }, read) => {
  const readSide = (text: string) => parseSetExpr(text)
  const sides = [read('lawL', readSide), read('lawR', readSide)] as const
  const { names, lhsRegions, counter } = checkSetLaw(...sides)
  // The refuting region lies in exactly one side, so if the left lacks it the two are swapped. For
  // A − (B ∪ C) against A − B, the region in A and C but not B puts A − B first. Without a
  // counterexample these texts go unused.
  const [has, lacks] = (lhsRegions.includes(counter!) ? sides : sides.toReversed()).map(printSetExpr)
  // A law without set names has no memberships to list, so the element is described as being in U.
  const where = names.map((name, i) => `x ${isInside(counter!, i) ? '∈' : '∉'} ${name}`).join(', ') || 'x ∈ U'
  const why =
    counter === undefined
      ? `${sides.map(printSetExpr).join(' = ')}: ambos lados ocupan las mismas regiones (${lhsRegions.length} de ${2 ** names.length}) para todo ${names.join(', ') || 'U'}.`
      : `Un elemento x con ${where} está en ${has} pero no en ${lacks}.`
  return [
    card(
      null,
      verdict(counter === undefined, ['Es una ley', 'No es una ley'], why),
      counter !== undefined && note(`Región que lo refuta: ${regionLabel(counter, names) || 'U'}.`),
      withOwnSets(sides, defs),
    ),
  ]
}

function withOwnSets(sides: readonly SetExprNode[], defs: string) {
  // Errors in the definitions just suppress the comparison; they do not stop the law's verdict.
  const { sets, errors } = parseSetDefinitions(defs)
  try {
    const [left, right] = sides.map((side) => setText((evalSetExpr(side, sets) as FiniteSet).values(), 300))
    return !errors.length && note(`Con tus conjuntos: izquierda = ${left}, derecha = ${right}.`)
  } catch {
    // A law may speak of sets that are not defined.
    return null
  }
}

/** The size of a union, from the cardinals that were typed or from the sets themselves. */
export const unionAnswer =
  (countsSets: () => boolean): SetsAnswer =>
  (_, read) => {
    // The choice is asked for on each build, not when the builder is made. Typed cardinals have no
    // sets to compare with, so their `about` stays empty.
    const {
      names,
      card: size,
      universe,
      about,
    } = countsSets() ? cardinalsOf(readSets(read)) : { ...read('cards', parseCardinalList), about: '' }
    const { steps, total } = inclusionExclusion(names, size, universe)
    return [
      card(
        null,
        steps.map((step) => code(step)),
        paragraph(badge(`Total: ${total}`, 'ok')),
        about && note(about),
      ),
    ]
  }

function tableOf(sets: SetEnv) {
  const rows = [...sets].map(([name, set]) => [name, set.size, setText(set.values(), 80)])
  // The added row gives the size of the union that stands in for U.
  if (!sets.has('U'))
    rows.push(['U', universeOf(sets).size, '(unión de todos; define U para el complemento)'])
  return table(['', '|·|', 'elementos'], rows)
}

function cardinalsOf(sets: SetEnv) {
  // U is the universe and not a term of the union, so it neither counts towards the two required
  // sets nor is summed.
  const all = [...sets.keys()].filter((name) => name !== 'U')
  if (all.length < 2) throw new Error('Define al menos dos conjuntos (además de U).')
  // The table of intersections doubles with each set; six give 64 entries.
  const names = all.slice(0, 6)
  const chosen = (bits: number) => names.filter((_, i) => isInside(bits, i)).map((name) => sets.get(name)!)
  // Entry `bits` is the size of the intersection of the sets whose bits are on. For A = {1..20}
  // and B = {16..30} it is [0, 20, 15, 5]. The empty choice must stop at 0, since `reduce` without
  // a start value throws on an empty list.
  const sizes = Array.from(
    { length: 2 ** names.length },
    (_, bits) => bits && chosen(bits).reduce((a, b) => a.inter(b)).size,
  )
  // The last index has all bits on, so this joins the chosen sets directly and gives a count apart
  // from the formula.
  const union = chosen(sizes.length - 1).reduce((a, b) => a.union(b))
  const direct = union.size
  const universe = sets.get('U')
  const about = `Comprobación directa: |${names.join(' ∪ ')}| = ${direct}.${all.length > 6 ? ' Solo se usan los seis primeros conjuntos.' : ''}`
  return {
    names,
    // U's size is passed on if it contains the whole union; otherwise it is left undefined, as
    // when U is not defined.
    card: (bits: number) => sizes[bits],
    universe: universe && union.subsetOf(universe) ? universe.size : undefined,
    about,
  }
}

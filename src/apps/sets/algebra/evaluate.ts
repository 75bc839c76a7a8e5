/** What expressions with sets are worth, and the named sets that they speak of. All failures are Spanish sentences. */
import { readPart } from '../../../domain/logic/connectives.ts'
import { evalFol } from '../../../domain/logic/first-order/evaluate.ts'
import { type FolFormula, parseFolCondition } from '../../../domain/logic/first-order/syntax.ts'
import { FiniteSet } from '../../../domain/sets/finite-set.ts'
import { placesOf, settleItems } from '../../../engines/text/items.ts'
import { boundsOf } from './bounds.ts'
import { readElements, splitOutside } from './elements.ts'
import { parseSetExpr, type SetExprNode, type SetRelation, setName, setNamesOf } from './expression.ts'

/** The sets by name. The universe is the one called U, or else the union of all. */
export type SetEnv = ReadonlyMap<string, FiniteSet>

/**
 * Without a U the result depends on the sets defined so far: while definitions are still being
 * evaluated, a complement sees just the lines already done. With no sets at all it is empty.
 */
export const universeOf = (sets: SetEnv) =>
  sets.get('U') ?? [...sets.values()].reduce((all, set) => all.union(set), new FiniteSet())

/**
 * Walks the tree from the leaves up. The cast to a set relies on the parser, which puts a
 * cardinal, a membership or a relation only at the root, so operands are sets.
 */
export function evalSetExpr(node: SetExprNode, sets: SetEnv): FiniteSet | number | boolean {
  const set = (inner: SetExprNode) => evalSetExpr(inner, sets) as FiniteSet
  switch (node.type) {
    case 'name':
      return node.name === 'U' ? universeOf(sets) : named(node.name, sets)
    case 'lit':
      return readPart(node.at, () => readSetLiteral(node.src, sets))
    case 'comp': {
      // A plain difference would silently ignore elements outside U, so a set like {a, u} against
      // {1..10} is refused.
      const [a, universe] = [set(node.a), universeOf(sets)]
      return a.subsetOf(universe)
        ? universe.minus(a)
        : fail('El conjunto no está contenido en el universo U: define U.')
    }
    case 'power': {
      const a = set(node.a)
      // Each element is in half of the 2ⁿ subsets, so the written result is about the key's length
      // times 2ⁿ⁻¹. This is checked before the subsets are built.
      if (a.size <= 14) checkWeight(a.key().length * 2 ** (a.size - 1))
      return a.power()
    }
    case 'prod': {
      const [a, b] = [set(node.a), set(node.b)]
      // An element of one set is written once for each element of the other, hence the crossed
      // sizes.
      if (a.size * b.size <= 20_000) checkWeight(a.key().length * b.size + b.key().length * a.size)
      return a.product(b)
    }
    case 'card':
      return set(node.a).size
    case 'member':
      return set(node.b).has(node.el) !== node.neg
    case 'rel':
      return RELATIONS[node.op](set(node.a), set(node.b))
    default:
      // The remaining node types are used as method names of FiniteSet, so the two must be renamed
      // together.
      return set(node.a)[node.type](set(node.b))
  }
}

/** One set to a line, each in terms of those before it. It never throws: `errors` tells of the lines that failed. */
export function parseSetDefinitions(text: string): { sets: Map<string, FiniteSet>; errors: string[] } {
  const sets = new Map<string, FiniteSet>()
  const errors: string[] = []
  const definitions = settleItems(text)
    .text.split('\n')
    .flatMap((row) => {
      // Semicolons separate definitions only outside brackets, so {0,5; 3} stays whole. A row that
      // starts with # is skipped.
      const lines = row.trim().startsWith('#') ? [] : splitOutside(row, /;/).filter(Boolean)
      const places = placesOf(row, lines)
      return lines.map((line, at) => {
        const [, name, source = ''] = /^([a-z]|[A-ZΑ-Ω][\p{L}\d_]*)\s*:?=(.*)$/su.exec(line) ?? []
        // In "A = {1}" the line has 7 characters and the source " {1}" has 4, so the source starts
        // at 3.
        return { line, name: name && setName(name), source, start: places[at]! + line.length - source.length }
      })
    })
  // The universe counts from the start, unless it is made of other sets.
  const isEarly = ({ name, source }: (typeof definitions)[number]) =>
    name === 'U' &&
    !definitions.some((other) => other.name && other.name !== 'U' && namesIn(source).includes(other.name))
  if (definitions.length > 50) return { sets, errors: ['Máximo 50 conjuntos.'] }
  // The sort is stable: it moves only an early U to the front and keeps the other lines in the
  // order typed, which they depend on.
  for (const { line, name, source, start } of definitions.toSorted(
    (one, other) => Number(isEarly(other)) - Number(isEarly(one)),
  )) {
    // A line that fails leaves its name unset and the loop goes on, so later lines that use a name
    // never defined report errors of their own.
    try {
      // A keypad has no braces: A = 1, 2, 3 is a list.
      const isList = splitOutside(source, /,/).length > 1 || /^\s*[-−]?\d+\s*$/.test(source)
      // The brace added before a bare list moves its text by one place, and `start` goes back by
      // one to make up for it.
      const value = name
        ? readPart(start - Number(isList), () =>
            evalSetExpr(parseSetExpr(isList ? `{${source}}` : source, sets), sets),
          )
        : fail('usa la forma A = {1, 2, 3}.')
      // A cardinal or a relation, as in A = |B|, evaluates but is no set, and is refused here.
      sets.set(name!, value instanceof FiniteSet ? value : fail('debe ser un conjunto.'))
    } catch (error) {
      errors.push(`${name ?? `«${line}»`}: ${(error as Error).message}`)
    }
  }
  return { sets, errors }
}

/**
 * The tree holds a literal as raw text, so the pattern looks for the A of {x ∈ A | …} separately.
 * Text that can't be parsed gives no names; its error is reported when the definition is
 * evaluated.
 */
function namesIn(source: string): string[] {
  try {
    return [...setNamesOf(parseSetExpr(source)), ...(source.match(/(?<=∈\s*)\p{Lu}\w*/gu) ?? [])]
  } catch {
    return []
  }
}

/** "1, 2, {3}", or "x ∈ A | x > 3". */
function readSetLiteral(source: string, sets: SetEnv): FiniteSet {
  // A list such as "a, u" has a comma where the bar is expected, so it doesn't match and is read
  // as elements.
  const [, variable, over, condition = ''] =
    /^\s*([a-z]\w*?)\s*(?:(?:∈|\b[ie]n\b)\s*(\p{Lu}[\p{L}\d_]*|\{[^{}]*\}))?\s*(?:[|∣:/]|tal que\b)(.*)$/su.exec(
      source,
    ) ?? []
  if (!variable) return new FiniteSet(readElements(source))
  const formula = readPart(source.length - condition.length, () => parseFolCondition(condition, [variable]))
  // A set defined under the name N or Z wins over the whole numbers.
  const range = !over
    ? universeOf(sets)
    : over.startsWith('{')
      ? new FiniteSet(readElements(over.slice(1, -1)))
      : /^[NℕZℤ]$/.test(over) && !sets.has(over)
        ? wholeNumbers(over, formula, variable, sets)
        : named(over, sets)
  if (!over && !range.size) fail('Para definir por comprensión hace falta un universo: escribe U = {…}.')
  const domain = range.values()
  const { evaluate } = evalFol({
    domain,
    sets: valuesOf([...sets].filter(([name]) => condition.includes(name))),
  })
  return new FiniteSet(domain.filter((value) => evaluate(formula, new Map([[variable, value]]))))
}

const valuesOf = (sets: Iterable<readonly [string, FiniteSet]>) =>
  new Map([...sets].map(([name, set]) => [name, set.values()]))

/** Those that the condition leaves possible. */
function wholeNumbers(over: string, condition: FolFormula, variable: string, sets: SetEnv): FiniteSet {
  const isNatural = /[Nℕ]/.test(over)
  const [least, greatest] = boundsOf(condition, variable)
  // For x² < 10 the bounds ±3.16… give −3 to 3. They count as inclusive, also for <; the caller
  // filters the candidates by the condition itself.
  const [from, to] = [Math.ceil(isNatural ? Math.max(0, least) : least), Math.floor(greatest)]
  // The negated comparison also refuses NaN, which the difference of two equal infinities gives.
  if (!(to - from < 5000))
    fail(
      `La condición debe acotar ${variable}, como en {${variable} ∈ ${over} | ${isNatural ? 1 : -5} ≤ ${variable} < 10}.`,
    )
  const isZeroIn = () =>
    evalFol({ domain: [], sets: valuesOf(sets) }).evaluate(condition, new Map([[variable, 0]]))
  // Asked only when 0 would really change the answer: x < 6 y x ∉ A holds for 0, whereas 1 ≤ x
  // excludes it by its bound and "divisor de 12" by its condition.
  if (isNatural && least < 0 && to >= 0 && isZeroIn())
    fail(`Unos cuentan el 0 en ℕ y otros no: añade ${variable} ≥ 0 o ${variable} ≥ 1 a la condición.`)
  // Contradictory bounds, such as 5 to 3, give a length of −1 and so the empty set.
  return new FiniteSet(Array.from({ length: Math.max(0, to - from + 1) }, (_, k) => from + k))
}

/**
 * The strict signs compare sizes because a subset with fewer elements is a proper one. ∈ and ∉
 * here take the left set itself as an element.
 */
const RELATIONS: Record<SetRelation, (a: FiniteSet, b: FiniteSet) => boolean> = {
  '=': (a, b) => a.equals(b),
  '≠': (a, b) => !a.equals(b),
  '⊆': (a, b) => a.subsetOf(b),
  '⊂': (a, b) => a.subsetOf(b) && a.size < b.size,
  '⊇': (a, b) => b.subsetOf(a),
  '⊃': (a, b) => b.subsetOf(a) && b.size < a.size,
  '⊄': (a, b) => !a.subsetOf(b),
  '∈': (a, b) => b.has(a),
  '∉': (a, b) => !b.has(a),
}

const named = (name: string, sets: SetEnv) =>
  sets.get(name) ?? fail(`El conjunto «${name}» no está definido.`)

/** Few elements can still be huge ones. The weight is the length of the result, written out. */
function checkWeight(weight: number) {
  if (weight > 1e6) fail('El resultado sería demasiado grande.')
}

function fail(message: string): never {
  throw new Error(message)
}

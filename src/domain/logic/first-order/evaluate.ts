/*
 * Judges a parsed formula against a domain, named sets and predicates. `evaluate` walks the
 * formula and calls `term` for the values inside its atoms, while the variables are handed down as
 * maps. A term without a value travels upwards as NaN until the atom around it turns false; other
 * trouble is thrown. Numbers are compared with a tolerance, and a comparison that is too close for
 * doubles is tried again with exact fractions. The step count, the first undefined term and the
 * predicates being expanded live in the closure, shared by all calls on one evaluator.
 */
import { formatSetValue, type SetValue, setValueKey } from '../../sets/finite-set.ts'
import { CONNECTIVES } from '../connectives.ts'
import { compareNumbers, FUNCTIONS, mended, OPERATORS, predicates } from './arithmetic.ts'
import type { FolContext } from './definitions.ts'
import { rationalValue } from './rational.ts'
import type { Comparison, FolFormula, FolTerm, SetReference } from './syntax.ts'

/** The values of the variables, by name. */
export type Bindings = ReadonlyMap<string, SetValue>

export type FolEvaluator = ReturnType<typeof evalFol>

/**
 * Judges formulas in a world. All that one evaluator is asked shares one budget of steps. Whatever cannot be judged
 * throws its reason, but a term without a value (1/0, √−1) only makes its atom false, and is noted.
 */
export function evalFol({ domain, sets = new Map<string, SetValue[]>(), preds }: FolContext) {
  // Keys let a named set be searched without comparing its values one by one.
  const keys = new Map([...sets].map(([name, values]) => [name, new Set(values.map(setValueKey))]))
  // Flattened twice, to reach the names inside tuples as well: R = {(a, b)} makes both a and b
  // known elements.
  const elementNames = new Set(
    [domain ?? [], ...sets.values()].flat(2).filter((value) => typeof value === 'string'),
  )
  const builtIn = predicates(spend)
  // The defined predicates whose bodies are being judged right now, by which `apply` notices a
  // circle.
  const calling = new Set<string>()
  let steps = 0
  let undefinedTerm: FolTerm | undefined
  /** The largest number that took part in an operation with decimals, in the comparison under way. */
  let roundedSize = 0

  function spend(count: number) {
    steps += count
    if (steps > 2_000_000)
      fail('La evaluación es demasiado larga: reduce el dominio o los cuantificadores anidados.')
  }

  function term(node: FolTerm, bindings: Bindings = NONE): SetValue {
    const number = (inner: FolTerm, context: string) => numberOf(term(inner, bindings), context)
    // Closes each numeric result: mends rounding, or records the term and hands on NaN. Inner
    // terms come first and `??=` keeps the earliest, so 1/0 + 1 is recorded as 1/0.
    const noted = (value: number) => {
      spend(0.25)
      if (Number.isFinite(value)) return mended(value)
      undefinedTerm ??= node
      return Number.NaN
    }
    switch (node.t) {
      case 'num':
        return noted(node.v)
      case 'str':
        return node.v
      case 'tuple':
        return node.items.map((item) => term(item, bindings))
      case 'neg':
        // Subtracted from 0 rather than negated, since −(0) would give −0.
        return 0 - number(node.a, 'signo')
      case 'op': {
        const [a, b] = [number(node.a, node.op), number(node.b, node.op)]
        // In JavaScript NaN ** 0 is 1, so without this test (1/0)^0 would gain a value.
        const value = Number.isNaN(a) ? a : OPERATORS[node.op](a, b)
        // Operations among whole numbers with a whole result leave the size alone, and so do not
        // send the comparison to the exact fractions.
        if (!(Number.isInteger(a) && Number.isInteger(b) && Number.isInteger(value)))
          roundedSize = Math.max(roundedSize, Math.abs(a), Math.abs(b), Math.abs(value))
        return noted(value)
      }
      case 'call': {
        const run = FUNCTIONS.get(node.name.toLowerCase()) ?? fail(`Función desconocida «${node.name}».`)
        // `min` and `max` take rest parameters and have length 0, so they accept as many arguments
        // as they are given, but at least one.
        checkCount(node, run.length || node.args.length || 1)
        return noted(run(...node.args.map((argument) => number(argument, node.name))))
      }
      case 'id':
        // The order matters: a bound variable hides an element of the same name, and an element
        // hides pi.
        if (bindings.has(node.name)) return bindings.get(node.name)!
        if (elementNames.has(node.name)) return node.name
        if (node.name === 'pi' || node.name === 'π') return Math.PI
        return fail(`«${node.name}» es una variable libre (no está ligada por ningún cuantificador).`)
    }
  }

  /** What a quantifier runs over. */
  function collection(over: SetReference | undefined, bindings: Bindings = NONE): readonly SetValue[] {
    if (!over) return domain ?? fail('Falta el dominio: define D = {…}.')
    if ('name' in over) return sets.get(over.name) ?? fail(`El conjunto «${over.name}» no está definido.`)
    const values = over.items.map((item) => term(item, bindings))
    // Repeated values are dropped, or ∃!x ∈ {1, 1} (x = 1) would count two witnesses.
    return values.filter((value, at) => !values.slice(0, at).some((earlier) => areEqual(earlier, value)))
  }

  function contains(set: SetReference, value: SetValue, bindings: Bindings): boolean {
    const known = 'name' in set && keys.get(set.name)
    // Sets written out in the formula have no keys. A name without keys also goes this way, and
    // `collection` then throws that it is undefined.
    if (!known) return collection(set, bindings).some((item) => areEqual(item, value))
    // Both keys are needed. 0.1 + 0.2 matches 0.3 only once rounded to 14 digits, while a stored
    // 1/3 has more digits than that and matches only as it is.
    return known.has(setValueKey(value)) || known.has(setValueKey(rounded(value)))
  }

  // A name is tried as a definition, then as a set, then as a built-in predicate, so a user's own
  // definition takes precedence.
  function apply(node: FolFormula & { type: 'pred' }, bindings: Bindings): boolean {
    const { name } = node
    const args = node.args.map((argument) => term(argument, bindings))
    const own = preds?.get(name)
    if (own) {
      checkCount(node, own.params.length)
      if (calling.has(name))
        fail(`«${name}» se define mediante sí mismo: las definiciones no pueden ser circulares.`)
      if (calling.size >= 20) fail('Hay demasiados predicados definidos unos mediante otros.')
      calling.add(name)
      // The body sees only its parameters, none of the caller's variables.
      const value = evaluate(own.body, new Map(own.params.map((param, at) => [param, args[at]!])))
      calling.delete(name)
      return value
    }
    // R(x, y) asks whether the tuple (x, y) is in the set R; with one argument the bare value is
    // looked up.
    if (keys.has(name) && args.length)
      return contains({ name }, args.length === 1 ? args[0]! : args, bindings)
    const test = builtIn.get(name.toLowerCase())
    if (test) {
      checkCount(node, test.length)
      // An argument that is no number makes a built-in predicate false instead of throwing.
      return args.every((value) => typeof value === 'number') && test(...args)
    }
    if (!args.length && elementNames.has(name)) fail(`«${name}» es un elemento, no una fórmula.`)
    return fail(`Predicado desconocido «${name}». Defínelo, p. ej. ${name}(x) := x > 0.`)
  }

  /** Where the sides are so close that rounding could decide, their exact values do, if they have them. */
  function comparison(node: FolFormula & { type: 'cmp' }, bindings: Bindings): boolean {
    // Has to start afresh, or the size from an earlier comparison would widen the margin of this
    // one.
    roundedSize = 0
    const [a, b] = [term(node.a, bindings), term(node.b, bindings)]
    if (typeof a === 'number' && typeof b === 'number' && Math.abs(a - b) < 1e-9 * roundedSize) {
      // The sign of the exact a − b is compared with 0. For 1 − 1/2^60 < 1 both sides are 1 as
      // doubles, but the difference is −1/2^60, so the answer is true.
      const difference = rationalValue({ t: 'op', op: '-', a: node.a, b: node.b }, bindings, spend)
      if (difference) return compare(node.op, difference.sign(), 0)
    }
    return compare(node.op, a, b)
  }

  function evaluate(node: FolFormula, bindings: Bindings = NONE): boolean {
    spend(1)
    switch (node.type) {
      case 'const':
        return node.value
      case 'not':
        return !evaluate(node.a, bindings)
      case 'bin': {
        // The truth table is indexed by twice the left side plus the right. Where both entries for
        // this left side agree, as for ∧ after a false one, the right side is not evaluated, and
        // cannot throw.
        const at = evaluate(node.a, bindings) ? 2 : 0
        const { truth } = CONNECTIVES[node.op]
        return truth[truth[at] !== truth[at + 1] && evaluate(node.b, bindings) ? at + 1 : at] === 1
      }
      case 'cmp':
        return comparison(node, bindings)
      case 'in': {
        const value = term(node.a, bindings)
        // The second test makes both ∈ and ∉ false for a term without a value.
        return contains(node.set, value, bindings) !== node.neg && hasValue(value)
      }
      case 'pred':
        return apply(node, bindings)
      case 'quant': {
        // One copy serves all rounds, overwritten each time. Being a copy, it keeps the variable
        // from leaking out or changing an outer one of the same name.
        const inner = new Map(bindings)
        let witnesses = 0
        for (const value of collection(node.over, bindings)) {
          const holds = evaluate(node.body, inner.set(node.v, value))
          // ∀ ends at the first failure and ∃ at the first witness; ∃! has to go on until a second
          // one.
          if (holds !== (node.q === 'all') && node.q !== 'ex1') return holds
          if (holds && ++witnesses > 1 && node.q === 'ex1') return false
        }
        // Reached by ∃ only without a witness. Over an empty collection ∀ is therefore true, and ∃
        // and ∃! are false.
        return node.q === 'all' || witnesses === 1
      }
    }
  }

  return {
    term,
    evaluate,
    collection,
    /** The first term that was met without a value. */
    undefinedTerm: () => undefinedTerm,
  }
}

const NONE: Bindings = new Map()

function fail(message: string): never {
  throw new Error(message)
}

function checkCount({ name, args }: { name: string; args: unknown[] }, count: number) {
  if (args.length !== count) fail(`${name} lleva ${count} argumento(s).`)
}

const numberOf = (value: SetValue, context: string) =>
  typeof value === 'number' ? value : fail(`«${formatSetValue(value)}» no es un número (${context}).`)

const hasValue = (value: SetValue): boolean =>
  Array.isArray(value) ? value.every(hasValue) : !Number.isNaN(value)

/** 0.1 + 0.2 as 0.3. */
const rounded = (value: SetValue): SetValue =>
  Array.isArray(value)
    ? value.map(rounded)
    : typeof value === 'number' && !Number.isInteger(value)
      ? Number(value.toPrecision(14))
      : value

/**
 * Tuples are compared by key, with their decimals rounded to 14 digits, and plain numbers by the
 * relative tolerance of `compareNumbers`.
 */
function areEqual(a: SetValue, b: SetValue): boolean {
  if (typeof a === 'number' && typeof b === 'number') return compareNumbers(a, b) === 0
  return setValueKey(rounded(a)) === setValueKey(rounded(b))
}

/**
 * Without a value on either side even ≠ is false, so 1/0 ≠ 1 does not hold, although ¬(1/0 = 1)
 * does. Ordering anything but numbers throws.
 */
function compare(op: Comparison, a: SetValue, b: SetValue): boolean {
  if (!hasValue(a) || !hasValue(b)) return false
  if (op === '=' || op === '≠') return areEqual(a, b) === (op === '=')
  const order = compareNumbers(numberOf(a, op), numberOf(b, op))
  return op === '<' ? order < 0 : op === '>' ? order > 0 : op === '≤' ? order <= 0 : order >= 0
}

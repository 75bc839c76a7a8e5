/*
 * Computes the operators and built-in functions of a running algorithm on its values: numbers,
 * quantities with units, sets, texts, lists and complex numbers. `operatorNamed` and
 * `builtinNamed` hand out the function to run. Plain numbers take a direct path in JavaScript, and
 * a result that is not finite is discarded and computed again by the general path. That path tries
 * texts, sets and quantities first and leaves the rest to the calculator's library through
 * `byLibrary`, which refuses what the library does not know and converts its results back.
 * Failures leave as exceptions, many with the sentence for the user.
 */
import { isComplex, isMatrix } from 'mathjs'
import { isDimensionless } from '../../../domain/quantities/dimensions.ts'
import {
  addQuantities,
  divideQuantities,
  multiplyQuantities,
  negateQuantity,
  numberQuantity,
  powQuantity,
  Quantity,
  rootQuantity,
  subtractQuantities,
} from '../../../domain/quantities/quantity.ts'
import { FiniteSet, type SetValue, setValueKey } from '../../../domain/sets/finite-set.ts'
import type { AngleUnit } from '../../../engines/engine.ts'
import { MathDiagnostic } from '../../../engines/numeric/errors.ts'
import { cleanComplexParts } from '../../../engines/numeric/format.ts'
import { expressionSurface, mathNumber } from '../../../engines/numeric/library.ts'
import { doubles } from '../../../engines/numeric/line/arithmetic.ts'
import { type Calculation, call, operate } from '../../../engines/numeric/line/calculate.ts'
import { isLibraryFunction } from '../../../engines/numeric/tree-checks.ts'
import { functionAliases, inverseTrigFunctionNames, trigFunctionNames } from '../../../engines/tree/names.ts'
import { COMPLEX_UNORDERED, cutAfter, fail, grouped } from './errors.ts'
import {
  comparableSizes,
  describeValue,
  entriesOf,
  isTable,
  nearlyEqual,
  normalizeText,
  type Value,
  valuesEqual,
  valueToText,
} from './values.ts'

/** The most cells of a matrix or letters of a text, and the most elements of a set. */
const MOST_CELLS = 1_000_000
const MOST_ELEMENTS = 100_000

type Binary = (a: Value, b: Value) => Value
type Operation = (...args: Value[]) => Value

/** What an operator does, by the expression library's name for it. */
export const operatorNamed = (name: string): Operation =>
  OPERATORS[name] ?? ((...args) => generalOperator(name, args))

/** A function that needs no definition, or null. */
export function builtinNamed(typed: string, angle: AngleUnit): Operation | null {
  // `hasOwn` keeps inherited properties out: a function called «toString» would otherwise be found
  // on any object.
  if (Object.hasOwn(OWN, typed)) {
    const own = OWN[typed]!
    // `length` is the number of parameters that the function declares, so the signatures in OWN
    // decide how many arguments are accepted. A rest parameter counts as 0 and turns the check
    // off, as `tvSet` needs. Giving a parameter a default value would lower the count.
    return (...args) =>
      own.length && args.length !== own.length
        ? fail(`«${typed}» lleva ${own.length > 1 ? 'dos argumentos' : 'un solo argumento'}.`)
        : own(...args)
  }
  if (!isLibraryFunction(typed)) return null
  const name = functionAliases.get(typed) ?? typed
  // The function form shares the operator's remainder, so mod(-7, 3) and -7 mod 3 agree.
  if (name === 'mod')
    return (...args) => (args.length === 2 ? OPERATORS.mod!(...args) : fail('«mod» lleva dos argumentos.'))
  // The choice is made once, when the function is looked up, and not at each call of a loop.
  const quick = trigFunctionNames.has(name) ? (x: number) => tvTrig(name, x, angle) : REAL_FUNCTIONS[name]
  return (...args) => {
    const result = args.length === 1 && typeof args[0] === 'number' ? quick?.(args[0]) : undefined
    // `undefined`, NaN and infinities all fail this test. So sqrt(-1), which is NaN in
    // `Math.sqrt`, goes on to the library.
    if (Number.isFinite(result)) return result as number
    return (
      ownCase(name, args, angle) ??
      byLibrary(typed, args, (given) => call(...withAngleUnit(name, given, angle), job()))
    )
  }
}

export function isTrue(value: Value): boolean {
  // Finite numbers count as conditions, with 0 as false. NaN, infinities, quantities and lists
  // reach the message at the end.
  if (typeof value === 'boolean') return value
  if (typeof value === 'number' && Number.isFinite(value)) return value !== 0
  if (typeof value === 'string') fail('Un texto solo no es una condición. Compara: dia = "lunes".')
  return fail(
    `La condición debe ser verdadera o falsa, y da ${describeValue(value)}. Compara con <, >, ≤, ≥, = o ≠.`,
  )
}

/** Negative, zero or positive as `a` is less than `b`, equal to it but for rounding, or greater. */
export function compareValues(a: Value, b: Value): number {
  // 0.1 + 0.2 and 0.3 compare as 0 here, so < is false between them and ≤ is true.
  if (typeof a === 'number' && typeof b === 'number') return nearlyEqual(a, b) ? 0 : a - b
  if (isComplex(a) || isComplex(b)) fail(COMPLEX_UNORDERED)
  // Equality is asked first because `localeCompare` tells apart texts that `valuesEqual` takes as
  // the same. Without it, two texts could be equal and also one less than the other.
  if (typeof a === 'string' && typeof b === 'string') return valuesEqual(a, b) ? 0 : a.localeCompare(b, 'es')
  // The pair that comes back is compared from the top. It has to be of a kind handled above, or
  // the recursion would not end.
  return compareValues(...comparableSizes(a, b))
}

export function joinTexts(parts: Value[]): string {
  const texts = parts.map((part) => valueToText(part))
  // The lengths are added up before joining, so a text over the limit is not built.
  if (texts.reduce((all, text) => all + text.length, 0) > MOST_CELLS) {
    fail(`El texto es demasiado largo: admite hasta ${grouped(MOST_CELLS)} letras.`)
  }
  return texts.join('')
}

/** How many of start, start + step, … do not pass `end`. */
export const countSteps = (start: number, end: number, step: number) =>
  Math.max(0, Math.floor((end - start) / step + 1e-9) + 1)

export function checkCells(count: number): void {
  // Written as a negation so that NaN is refused too; `count > MOST_CELLS` would let it pass.
  if (!(count <= MOST_CELLS))
    fail(`La lista o matriz es demasiado grande: admite hasta ${grouped(MOST_CELLS)} elementos.`)
}

/** Two numbers take the short way; what gives no finite number goes the long one, which knows what to say. */
const arithmetic =
  (name: string, quick: (a: number, b: number) => number): Binary =>
  (a, b) => {
    // Operands that are not both numbers give NaN and so take the general path, as does 1/0, whose
    // quick result is infinite.
    const result = typeof a === 'number' && typeof b === 'number' ? quick(a, b) : Number.NaN
    return Number.isFinite(result) ? result : generalOperator(name, [a, b])
  }

/** Decimals that cancel down to their rounding leave 0, as in the calculator. */
function sum(a: number, b: number): number {
  const result = a + b
  // With a = 0.30000000000000004 and b = -0.3 the result is about 5.6e-17, under the limit of
  // 5.4e-16, and becomes 0. A whole `a` carries no rounding noise, so small differences from it
  // are kept.
  return Math.abs(result) <= 1.8e-15 * Math.abs(a) && Number.isFinite(a) && !Number.isInteger(a) ? 0 : result
}

function remainder(a: number, b: number): number {
  // Beyond this limit neighbouring whole numbers share one double, and a remainder would be that
  // of another number.
  if (Math.abs(a) > Number.MAX_SAFE_INTEGER) {
    fail(`${valueToText(a)} tiene más cifras de las que se guardan (unas 16): su resto no sería exacto.`)
  }
  if (!Number.isInteger(a) || !Number.isInteger(b)) {
    // 0.1 goes into 0.3 three times but for the last digits, and nothing remains.
    const times = rounding((x) => x)(a / b)
    // 0.3 / 0.1 gives 2.9999999999999996, which rounds to 3, so the remainder is 0. For other
    // decimals NaN makes `arithmetic` ask the library.
    return times && Number.isInteger(times) ? 0 : Number.NaN
  }
  const rest = a % b
  // The remainder takes the sign of the divisor: -7 mod 3 is -1 in JavaScript and becomes 2, and 7
  // mod -3 becomes -2. Adding 0 turns the -0 of -6 % 3 into 0. A zero divisor gives NaN, which
  // sends the case to the general path.
  return rest && rest < 0 !== b < 0 ? rest + b : rest + 0
}

/** What is a whole number but for its last digits is that number: floor(0.3 / 0.1) is 3. */
const rounding = (round: (x: number) => number) => (x: number) =>
  round(Math.abs(x - Math.round(x)) <= Math.min(1e-9, 1e-14 * Math.abs(x)) ? Math.round(x) : x) + 0

const tvTrig = expressionSurface.tvTrig!

/** The short way for the functions that loops use most. */
const REAL_FUNCTIONS: Partial<Record<string, (x: number) => number>> = {
  sqrt: Math.sqrt,
  abs: Math.abs,
  exp: Math.exp,
  ln: Math.log,
  floor: rounding(Math.floor),
  ceil: rounding(Math.ceil),
  fix: rounding(Math.trunc),
}

const OPERATORS: Record<string, Operation> = {
  add: arithmetic('add', sum),
  subtract: arithmetic('subtract', (a, b) => sum(a, -b)),
  multiply: arithmetic('multiply', (a, b) => a * b),
  divide: arithmetic('divide', (a, b) => a / b),
  pow: arithmetic('pow', (a, b) => a ** b),
  mod: arithmetic('mod', remainder),
  // Taking the remainder off first makes the division exact: -7 div 2 is (-7 - 1) / 2 = -4,
  // rounded down and not towards zero. Decimals, a zero divisor and other kinds of value divide
  // first and then take the floor, for which the angle unit is irrelevant.
  div: (a, b) =>
    Number.isSafeInteger(a) && Number.isSafeInteger(b) && b
      ? ((a as number) - remainder(a as number, b as number)) / (b as number)
      : builtinNamed('floor', 'rad')!(OPERATORS.divide!(a, b)),
  // Subtracting from 0 gives 0 for 0, where a plain minus would give -0.
  unaryMinus: (a) =>
    typeof a === 'number'
      ? 0 - a
      : a instanceof Quantity
        ? negateQuantity(a)
        : generalOperator('unaryMinus', [a]),
  unaryPlus: (a) => a,
  equal: valuesEqual,
  unequal: (a, b) => !valuesEqual(a, b),
  smaller: (a, b) => compareValues(a, b) < 0,
  larger: (a, b) => compareValues(a, b) > 0,
  smallerEq: (a, b) => compareValues(a, b) <= 0,
  largerEq: (a, b) => compareValues(a, b) >= 0,
  not: (a) => !isTrue(a),
  // Both sides go through `isTrue`, so 3 xor 5 compares true with true and is false.
  xor: (a, b) => isTrue(a) !== isTrue(b),
}

const ON_QUANTITIES: Record<string, (a: Quantity, b: Quantity) => Quantity> = {
  add: (a, b) => withoutResidue(addQuantities(a, b), a),
  subtract: (a, b) => withoutResidue(subtractQuantities(a, b), a),
  multiply: multiplyQuantities,
  divide: divideQuantities,
  pow: powQuantity,
}

/**
 * The same relative limit as in `sum`, measured against the first term. The zero keeps its
 * dimension and unit, so it can still be added to other lengths or compared with them.
 */
const withoutResidue = (result: Quantity, term: Quantity) =>
  Math.abs(result.si) <= 1.8e-15 * Math.abs(term.si) ? new Quantity(0, result.dim, result.unit) : result

export const isMagnitude = (value: Value) => typeof value === 'number' || value instanceof Quantity
/**
 * The cast holds because callers have tested the value with `isMagnitude` before.
 */
const asQuantity = (value: Value) => (value instanceof Quantity ? value : numberQuantity(value as number))
/**
 * Once the units cancel, what remains is a plain number: 6 m / 2 m is 3 and can count a loop.
 */
const settled = (q: Quantity) => (q.dimensionless ? q.si : q)

const SIGNS: Record<string, string> = {
  add: '+',
  subtract: '−',
  multiply: '·',
  divide: '/',
  pow: '^',
  unaryMinus: '−',
  factorial: '!',
}

function generalOperator(name: string, args: Value[]): Value {
  const [a, b] = args
  // One text is enough to make + join, so "n = " + 3 is a text. This must come before the library,
  // which refuses texts.
  if (name === 'add' && args.some((arg) => typeof arg === 'string')) return joinTexts(args)
  if (name === 'subtract' && a instanceof FiniteSet && b instanceof FiniteSet) return a.minus(b)
  // At least one operand has to be a quantity. Two plain numbers that come here had no finite
  // result, and the library deals with them.
  if (ON_QUANTITIES[name] && args.every(isMagnitude) && args.some((arg) => arg instanceof Quantity)) {
    // Checked before dividing, or the infinite quotient would be reported as an overflow by the
    // test below.
    if (name === 'divide' && asQuantity(b!).si === 0) throw new MathDiagnostic('division-zero')
    const result = ON_QUANTITIES[name](asQuantity(a!), asQuantity(b!))
    if (!Number.isFinite(result.si)) throw new MathDiagnostic('overflow')
    return settled(result)
  }
  return byLibrary(SIGNS[name] ?? name, args, (given) => operate(name, given, job()))
}

/** The functions that also take quantities, sets or texts; undefined leaves the call to the calculator. */
function ownCase(name: string, args: Value[], angle: AngleUnit): Value | undefined {
  const [a, b] = args
  // Lists and sets are opened and mixed with loose arguments: max([1, 5], 3) looks at 1, 5 and 3.
  if (/^(?:min|max|sum|mean)$/.test(name)) {
    const items = args.flatMap((arg) =>
      Array.isArray(arg) ? entriesOf(arg) : arg instanceof FiniteSet ? (arg.values() as Value[]) : [arg],
    )
    if (!items.length) return name === 'sum' ? 0 : fail(`«${name}» necesita al menos un valor.`)
    // The strict comparison keeps the first of several equal values. As `compareValues` does the
    // work, lengths in different units can be compared, and complex numbers are refused.
    if (name === 'min') return items.reduce((best, item) => (compareValues(item, best) < 0 ? item : best))
    if (name === 'max') return items.reduce((best, item) => (compareValues(item, best) > 0 ? item : best))
    // There is no initial value, since a 0 could not be added to a length; the empty case has
    // already left. The mean of 2 m and 4 m is 6 m / 2 = 3 m.
    const total = items.reduce((all, item) => OPERATORS.add!(all, item))
    return name === 'sum' ? total : OPERATORS.divide!(total, items.length)
  }
  if (typeof a === 'number' && args.length === 1 && (name === 'random' || name === 'randomInt')) {
    // One argument is the upper end. The second call has two arguments, so it does not come back
    // into this branch.
    return builtinNamed(name, angle)!(0, a)
  }
  if (name === 'abs' && a instanceof FiniteSet) return a.size
  if (!(a instanceof Quantity)) return undefined
  if (name === 'abs') return a.value < 0 ? negateQuantity(a) : a
  if (name === 'sqrt' || name === 'cbrt') return rootQuantity(a, name === 'sqrt' ? 2 : 3)
  if (name === 'nthRoot' && typeof b === 'number') return rootQuantity(a, b)
  // A quantity that is an angle has its unit with it, so its `si` amount is used in radians
  // whatever the program's angle unit is.
  if (trigFunctionNames.has(name) && isDimensionless(a.dim, true)) return builtinNamed(name, 'rad')!(a.si)
  return undefined
}

/**
 * Functions that depend on the angle unit are exchanged for others that take it as a last
 * argument. The name arrives with its alias resolved. cis(θ) becomes a polar number of modulus 1,
 * and log with a single argument is the decimal one, while log with a base keeps its name.
 */
function withAngleUnit(name: string, args: unknown[], angle: AngleUnit): [string, unknown[]] {
  if (args.length === 2 && name === 'atan2') return ['tvAtan2', [...args, angle]]
  if (args.length === 2 && name === 'tvPolar') return [name, [...args, angle]]
  if (args.length !== 1) return [name, args]
  if (trigFunctionNames.has(name)) return ['tvTrig', [name, ...args, angle]]
  if (inverseTrigFunctionNames.has(name) || name === 'arg') return ['tvAtrig', [name, ...args, angle]]
  if (name === 'cis') return ['tvPolar', [1, ...args, angle]]
  return [name === 'log' ? 'log10' : name, args]
}

/**
 * Each call gets a new one, so steps and warnings do not pile up between operations. The arguments
 * are values already, which is why no variable or function has to be found.
 */
const job = (): Calculation => ({
  arithmetic: doubles,
  variable: () => undefined,
  functionNamed: () => undefined,
  deadline: Number.POSITIVE_INFINITY,
  steps: 0,
  warnings: new Set(),
})

/** Computes as a calculator line does, which knows numbers and matrices only. */
function byLibrary(name: string, args: Value[], compute: (args: unknown[]) => unknown): Value {
  // Remembers whether an infinity came in. If none did, an infinite result is an overflow; if one
  // did, the infinity is let through.
  let allFinite = true
  // The kinds that the library cannot take are stopped here, inside lists too, so the user gets a
  // sentence about the value.
  for (const item of args.flatMap((arg) => (Array.isArray(arg) ? entriesOf(arg) : [arg]))) {
    if (typeof item === 'number') allFinite &&= Number.isFinite(item)
    else if (typeof item === 'function') fail(IS_A_FUNCTION)
    else if (typeof item === 'string') {
      fail(
        `«${cutAfter(item, 30)}» es un texto: con un texto no se hacen cuentas ni entra en una función. Un texto se guarda, se compara con = o ≠ y se muestra; para ponerlo junto a un número usa llaves dentro de las comillas: "… {x} …".`,
      )
    } else if (item instanceof Quantity || item instanceof FiniteSet) {
      fail(
        `La función «${name}» no trabaja con magnitudes con unidades ni con conjuntos. Con una magnitud, quítale la unidad dividiendo entre ella: x/(1 m).`,
      )
    }
  }
  // Matrices come back as nested arrays, read entry by entry. A complex number without an
  // imaginary part becomes a real one, so i·i is the number -1 and can be compared and counted
  // with.
  const read = (result: unknown): Value => {
    if (isMatrix(result)) return read(result.valueOf())
    if (Array.isArray(result)) return result.map(read)
    if (isComplex(result)) {
      const [re, im] = cleanComplexParts(result.re, result.im)
      return im === 0 ? read(re) : mathNumber.complex(read(re) as number, read(im) as number)
    }
    if (Number.isNaN(result)) fail('Resultado indefinido (NaN).')
    if (typeof result === 'number' && allFinite && !Number.isFinite(result))
      throw new MathDiagnostic('overflow')
    return result as Value
  }
  return read(compute(args.map((arg) => (Array.isArray(arg) ? mathNumber.matrix(arg as number[]) : arg))))
}

export const IS_A_FUNCTION = 'Esto es una función: escríbela con sus argumentos, por ejemplo f(2).'

function asSet(value: Value): FiniteSet {
  return value instanceof FiniteSet
    ? value
    : fail(`Aquí hace falta un conjunto, como {1, 2, 3}; ${describeValue(value)} no lo es.`)
}

/** Decimals lose their rounding noise, so that 0.1 + 0.2 is an element of {0.3}. */
function asElement(value: Value): SetValue {
  // Fourteen significant digits turn 0.30000000000000004 into 0.3. Whole numbers skip this, as a
  // long one would lose its last digits.
  if (typeof value === 'number') return Number.isInteger(value) ? value : Number(value.toPrecision(14))
  if (typeof value === 'string' || value instanceof FiniteSet) return value
  if (Array.isArray(value)) return value.map(asElement)
  return fail(
    `En un conjunto solo caben números sin unidades, textos, vectores y otros conjuntos; ${describeValue(value)} no cabe.`,
  )
}

/** Elements are equal where «=» finds them equal: of a text, neither case nor accents count. */
const elementKey = (value: SetValue): string => setValueKey(folded(value))
const folded = (value: SetValue): SetValue =>
  typeof value === 'string' ? normalizeText(value) : Array.isArray(value) ? value.map(folded) : value

function checkElements(count: number): void {
  if (count > MOST_ELEMENTS)
    fail(`El conjunto es demasiado grande: admite hasta ${grouped(MOST_ELEMENTS)} elementos.`)
}

const onSets =
  (operation: (a: FiniteSet, b: FiniteSet) => Value): Binary =>
  (a, b) => {
    // The size is known only after the operation, as a union may have any size up to the sum of
    // both. Relations give a truth value and pass unchecked.
    const result = operation(asSet(a), asSet(b))
    if (result instanceof FiniteSet) checkElements(result.size)
    return result
  }

/**
 * A list is searched with the equality of values and may hold quantities. In a set, `asElement`
 * must accept x first, so asking for 3 m there fails instead of giving false.
 */
const belongs = (x: Value, where: Value) =>
  Array.isArray(where)
    ? entriesOf(where).some((item) => valuesEqual(item, x))
    : asSet(where).has(asElement(x))

const asList = (value: Value) =>
  Array.isArray(value)
    ? value
    : fail(`Aquí hace falta un vector o una matriz; ${describeValue(value)} no lo es.`)

function length(value: Value): number {
  // Spreading goes by code points, so an emoji stored as two units counts as one letter.
  if (typeof value === 'string') return [...value].length
  if (value instanceof FiniteSet) return value.size
  // A table counts all its cells: 2 rows of 3 give 6. The first row speaks for the others, so they
  // must be equally long.
  return asList(value).length * (isTable(value) ? value[0]!.length : 1)
}

const rows = (value: Value) => asList(value).length
/**
 * A vector counts as a single column: [4, 5, 6] has 3 rows and 1 column, and an empty list has 0
 * of both.
 */
const columns = (value: Value) => (isTable(value) ? value[0]!.length : Math.min(1, rows(value)))

const OWN: Record<string, Operation> = {
  tvSet: (...elements) => new FiniteSet(elements.map(asElement), elementKey),
  tvSetRange(a, b) {
    if (
      typeof a !== 'number' ||
      typeof b !== 'number' ||
      !Number.isSafeInteger(a) ||
      !Number.isSafeInteger(b)
    ) {
      fail('Un conjunto {a..b} va de un número entero a otro: {1..10}.')
    }
    // The size is tested before the array is made, so {1..1000000000} fails without filling
    // memory. When b is less than a, as in {5..1}, the length is negative, which `Array.from`
    // treats as 0, and the set is empty.
    checkElements(b - a + 1)
    return new FiniteSet(
      Array.from({ length: b - a + 1 }, (_, k) => a + k),
      elementKey,
    )
  },
  tvInter: onSets((a, b) => a.inter(b)),
  tvUnion: onSets((a, b) => a.union(b)),
  tvMinus: onSets((a, b) => a.minus(b)),
  tvSym: onSets((a, b) => a.sym(b)),
  tvIn: belongs,
  tvNotin: (x, where) => !belongs(x, where),
  tvSubset: onSets((a, b) => a.subsetOf(b)),
  tvProperSubset: onSets((a, b) => a.size < b.size && a.subsetOf(b)),
  tvSuperset: onSets((a, b) => b.subsetOf(a)),
  tvProperSuperset: onSets((a, b) => b.size < a.size && b.subsetOf(a)),
  tvNsubset: onSets((a, b) => !a.subsetOf(b)),
  // Built with the operators, so the result is simplified as theirs are: complex(3, 0) is the real
  // number 3.
  complex: (re, im) => OPERATORS.add!(re, OPERATORS.multiply!(im, mathNumber.complex(0, 1))),
  cardinal: (set) => asSet(set).size,
  texto: (value) => joinTexts([value]),
  longitud: length,
  length,
  filas: rows,
  rows,
  columnas: columns,
  cols: columns,
}

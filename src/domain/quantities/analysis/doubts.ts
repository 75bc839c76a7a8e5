import { isDimensionless } from '../dimensions.ts'
import type { UnitsNode } from '../language/parser.ts'
import type { Quantity } from '../quantity.ts'
import { findUnit } from '../units/unit.ts'
import { findChoice, lettersOf, namesIn, takesNumber, wordOf } from './dimension-search.ts'
import { areOfOneLaw, isUncertain, type Reading } from './name-readings.ts'

interface Names {
  formula: string
  /** Those that are declared. */
  vars: Readonly<Record<string, Quantity>>
  /** What any other may mean. */
  readings: (name: string) => readonly Reading[]
  /** There is one kind of quantity beside measures. */
  isAlone?: boolean
  /** What it may mean then. */
  readingsAlone: (name: string) => readonly Reading[]
}

/**
 * Why a formula that no reading in the tables makes homogeneous may be so all the same, and what to write. Empty where it is
 * false. `spellings` are the ways to read its members, and whether all readings of each were tried.
 */
export function doubtAbout(
  spellings: readonly { nodes: readonly UnitsNode[]; isComplete: boolean }[],
  { formula, vars, readings, isAlone, readingsAlone }: Names,
): string {
  const [asTyped, asLetters] = [spellings[0]?.nodes ?? [], spellings.at(-1)?.nodes ?? []]
  // Where a member is 5 m + 3 m/s, its letters are units. And where I is declared as a number, the others may be some, too.
  const members = asLetters.filter((_, at) => namesIn(asTyped[at]!).length)
  const words = [...new Set(members.flatMap(namesIn))].filter(
    (name) => !Object.hasOwn(vars, name) || isDimensionless(vars[name]!.dim),
  )
  const letters = words.flatMap((name) => lettersOf(name, readings))
  // The x of ax² + bx is a letter, where eq and VA are names.
  const isSpelled = (name: string) =>
    /^\p{Ll}+$/u.test(name) &&
    lettersOf(name, readings).some((x) => letters.indexOf(x) !== letters.lastIndexOf(x))
  // An E that is alone may be anything, but an F is hardly more than a force.
  const hasManyMeanings = (name: string) =>
    new Set(
      readingsAlone(name).flatMap((reading) =>
        typeof reading === 'string' ? [] : reading.unit.replace('rad', '1'),
      ),
    ).size > 2
  const isKnown = isAlone ? !letters.some(hasManyMeanings) : letters.length < 2 || areOfOneLaw(letters)
  const isDecided = isKnown && !OF_NUMBERS.test(formula) && spellings.every(({ isComplete }) => isComplete)

  /** Whether some unit of these names makes the formula homogeneous. */
  function dependsOn(names: readonly string[]): boolean {
    const isFree = (name: string) => names.includes(name)
    return spellings.some(({ nodes }) => {
      const { found, isComplete } = findChoice(nodes, readings, vars, { left: 2000 }, isFree)
      return !!found || !isComplete
    })
  }
  const unknown = (names: readonly string[]) => {
    // The constant G may be a profit.
    const doubtful = [...new Set(names)].filter((name) => readings(name).length || name === 'G')
    return doubtful.length && dependsOn(doubtful) ? askForUnits(doubtful, readings) : ''
  }
  const [number] = asTyped.flatMap((node) => loneNumber(node) ?? bareNumbers(node))
  return (
    unknown(letters.filter((name) => isUncertain(name, formula))) ||
    (number === undefined ? '' : `${number} puede llevar unidad. Escríbela detrás, como en 5 m/s.`) ||
    (isDecided ? '' : unknown(words.flatMap((name) => (isSpelled(name) ? lettersOf(name, readings) : name))))
  )
}

function askForUnits(names: readonly string[], readings: Names['readings']): string {
  const listed = new Intl.ListFormat('es').format(names.map((name) => `«${name}»`))
  const [name = ''] = names
  const usual = readings(name).find((reading) => typeof reading !== 'string')?.unit ?? '1'
  const unit = usual === '1' ? 'm' : usual
  return `${listed} ${names.length > 1 ? 'pueden' : 'puede'} ser varias cosas. Declara su unidad en Dimensional, en «Unidades»; por ejemplo, ${name}: ${unit}, o ${name}: 1 si es un número.`
}

/** The graph of a function, as y = a·x³, an error of any value, a weight G, what is counted, interest, and sums of money such as U = V − C. */
const OF_NUMBERS =
  /^G ?=|^Ea ?= ?abs|^(?:\w ?\(x\)|y) ?=(?!.*(?<!\p{L})[vtg](?!\p{L})).*x|n ?[-+] ?\d|1 ?\+ ?[ir](?!\w)|^\p{Lu}\w*(?: ?[-+=] ?\p{Lu}\w*)+$/u

/** They have no unit in any formula. The 273 of V = V0·(1 + t/273) and the 50 of P = V²/50 have. */
const FACTORS = [0, 0.5, 1, 2, 4]
const DIVISORS = [2, 3, 4, 6, 8, 9, 12, 18, 100, 180, 360]

/** In x = 2t are no tonnes, nor grams in P = 70g. But the s of x = 3 s are seconds. */
const isLetter = (unit: string) => /^[a-zA-Z](?:\^|$)/.test(unit) && findUnit(unit[0]!)?.factor !== 1

/** The 2 of v = 2 and the 12 of I = 12/6 have their units elsewhere. */
function loneNumber(node: UnitsNode): number | undefined {
  if (node.t === 'num') return node.v || undefined
  if (node.t === 'neg') return loneNumber(node.a)
  if (node.t === 'call') return node.args[0] && loneNumber(node.args[0])
  return node.t === 'bin' && /[*/]/.test(node.op) && loneNumber(node.b) ? loneNumber(node.a) : undefined
}

/** Those that may be measured in something, as the 273 of T = t + 273. The 4/3 and the 2 of formulas are not. */
function bareNumbers(node: UnitsNode): number[] {
  if (node.t === 'num' || (node.t === 'qty' && isLetter(node.unit)))
    return FACTORS.includes(node.v) && !('unit' in node && node.unit.startsWith('t')) ? [] : [node.v]
  if (node.t === 'call')
    return node.args.flatMap((arg) => [
      ...bareNumbers(arg),
      ...(takesNumber(node.fn) ? numbersBesideNames(arg) : []),
    ])
  if (node.t === 'neg') return bareNumbers(node.a)
  if (node.t !== 'bin') return []
  // The 2 of x = 2·t is a speed.
  if (node.a.t === 'num' && node.op === '*' && wordOf(node.b)[0] === 't') return [node.a.v]
  if (node.op === '^') return [...bareNumbers(node.a), ...numbersBesideNames(node.b)]
  if (node.op === '/' && node.b.t === 'num' && (node.a.t === 'num' || DIVISORS.includes(node.b.v)))
    return node.a.t === 'num' ? [] : bareNumbers(node.a)
  const parts = [node.a, node.b]
  const terms = '+-'.includes(node.op)
    ? parts.flatMap((part) => (part.t === 'num' && part.v > 1 ? part.v : []))
    : []
  return terms.length ? terms : parts.flatMap(bareNumbers)
}

/** In 2^(−t/8) and cos(4·π·t) the number may have a unit. That of sen(2·θ) has none. */
function numbersBesideNames(node: UnitsNode): number[] {
  const numbers = (part: UnitsNode): number[] =>
    part.t === 'num'
      ? [part.v]
      : 'b' in part
        ? [...numbers(part.a), ...numbers(part.b)]
        : 'a' in part
          ? numbers(part.a)
          : []
  return namesIn(node).length ? numbers(node).filter((number) => number > 2) : []
}

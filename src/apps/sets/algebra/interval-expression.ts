/** Reads "[-2, 3) ∩ x ≠ 0 ∪ {−5}". All failures are Spanish sentences. */

import { recognizeClosedForm } from '../../../engines/numeric/closed-form.ts'
import { demandClearCommas, settleItems, splitItems } from '../../../engines/text/items.ts'
import { isShownWhole, writeNumber } from '../../../engines/text/write-number.ts'
import { readBound } from '../../../engines/typed/numbers.ts'
import { splitOutside } from './elements.ts'
import {
  compareEnds,
  type Endpoint,
  INFINITY,
  MINUS_INFINITY,
  normalizeRealSet,
  REAL_LINE,
  type RealSet,
  realSetComplement,
  realSetDifference,
  realSetIntersection,
  realSetUnion,
} from './real-sets.ts'

/**
 * A recursive descent over `rest`, the text still unread, which the inner functions shorten as
 * they go. Each level calls the next tighter one: union and difference, then intersection, then
 * the complement mark written after a set, then single sets. Bracketed groups and conditions in
 * braces start a fresh call with the same names.
 */
export function parseIntervalExpr(text: string, names: ReadonlyMap<string, RealSet> = new Map()): RealSet {
  if (!text.trim()) fail('Escribe una expresión de intervalos.')
  if (text.length > 1000) fail('La expresión es demasiado larga.')
  let rest = settleItems(text.trim()).text.replace(TURNED_INTERVAL, (_, opening, ends, closing) => {
    return `${opening === ']' ? '(' : '['}${ends}${closing === '[' ? ')' : ']'}`
  })
  // Consumes a match and the spaces after it, or leaves `rest` alone and gives undefined. Patterns
  // must be anchored with ^, because the cut is made by length from the front.
  function take(pattern: RegExp): string | undefined {
    const found = pattern.exec(rest)?.[0]
    if (found) rest = rest.slice(found.length).trim()
    return found
  }

  function sum(): RealSet {
    // Union and difference rank equally and group from the left, so A − B ∪ C is (A − B) ∪ C.
    for (let set = product(); ; ) {
      if (take(/^(?:[∪+∨]|(?:[uU]|union|o)\b)/)) set = realSetUnion(set, product())
      else if (take(/^[−\\∖-]/)) set = realSetDifference(set, product())
      else return set
    }
  }
  function product(): RealSet {
    let set = complemented()
    while (take(/^(?:[∩&∧]|(?:n|inter|y)\b)/)) set = realSetIntersection(set, complemented())
    return set
  }
  function complemented(): RealSet {
    let set = primary()
    while (take(/^(?:[ᶜ'’]|\^c)/)) set = realSetComplement(set)
    return set
  }
  function primary(): RealSet {
    if (!rest) fail('La expresión termina antes de tiempo.')
    if (take(/^∅/)) return []
    if (take(/^(?:ℝ|(?:R|reales)\b)/)) return REAL_LINE
    if (rest.startsWith('{')) {
      const inner = (take(/^\{[^}]*\}/) ?? fail('Falta cerrar «}».')).slice(1, -1)
      // In "{x ∈ R | x < 2}" the part up to the bar is cut off and "x < 2" is read as an
      // expression of its own. Without such a prefix the braces hold a list of points, and an
      // empty list gives ∅.
      const [condition] = /^\s*([a-df-z])\s*(?:∈\s*[Rℝ]\s*)?[|/:∣]/.exec(inner) ?? []
      if (condition) return parseIntervalExpr(inner.slice(condition.length), names)
      demandClearCommas(inner)
      const points = splitItems(inner).filter(Boolean).map(parsePoint)
      return normalizeRealSet(points.map((point) => ({ lo: point, hi: point, loC: true, hiC: true })))
    }
    const word = NAME.exec(rest)?.[0] ?? ''
    // The name is looked up before anything is consumed, so the x of "x < 2" stays in place for
    // the inequality below.
    if (names.has(word) && take(NAME)) return names.get(word)!
    // The stretch up to the next set operator outside brackets. A lone y counts as "and" only when
    // no comparison sign touches it: "x > 1 y x < 3" stops there, "0 < y < 3" does not.
    const run = rest.slice(0, reach(rest, /[∪∩∧∨&]|\s[uUno]\s|(?<![<>≤≥≠=]\s*)\sy\s(?!\s*[<>≤≥≠=!])/y))
    const isInequality = splitOutside(run, /[<>≤≥≠=]/).length > 1
    if (/^[([]/.test(rest)) {
      // The 2 counts the opening bracket, skipped by the slice, and the closing one. For "(1, 2)"
      // `reach` gives 4, so the length is 6; with no closing bracket the result exceeds `rest` by
      // one, which the next line tests.
      const length = 2 + reach(rest.slice(1))
      if (length > rest.length) fail('Falta cerrar un paréntesis o corchete.')
      const bracketed = rest.slice(0, length)
      // An interval has a separator outside its inner brackets and no comparison sign; otherwise
      // the brackets group an expression, as in "(x > 1)".
      const isInterval =
        !/[<>≤≥≠=]/.test(bracketed) && splitOutside(bracketed.slice(1, -1), /[,;]/).length > 1
      // "(1 + √5)/2 < x" begins with a bracket too.
      if (isInterval || !isInequality || /[<>≤≥≠=,]/.test(bracketed)) {
        rest = rest.slice(length).trim()
        return isInterval ? parseInterval(bracketed) : parseIntervalExpr(bracketed.slice(1, -1), names)
      }
    }
    if (!isInequality) fail(`No entiendo «${rest.slice(0, 6)}…».`)
    rest = rest.slice(run.length).trim()
    return parseInequality(run)
  }

  const set = sum()
  if (rest) fail(`Sobra algo a partir de «${rest.slice(0, 6)}».`)
  return set
}

/** "A = [0, 1]", one to a line. It never throws: `errors` tells of the lines that failed. */
export function parseIntervalDefinitions(text: string): {
  names: Map<string, RealSet>
  errors: string[]
  /** Whose definition failed; empty for a line without a name. */
  failed: Set<string>
} {
  // The same map is filled and passed to the parser, so a line can use names defined above it but
  // not below.
  const names = new Map<string, RealSet>()
  const failed = new Set<string>()
  const errors: string[] = []
  for (const line of settleItems(text)
    .text.split('\n')
    .flatMap((row) => splitOutside(row, /;/))
    .filter(Boolean)) {
    const [, name, source = ''] = /^([A-Za-z]\w*)\s*:?=(.*)$/.exec(line) ?? []
    try {
      if (!name) fail('usa la forma A = [0, 1).')
      // These words already mean something in an expression, as operators, constants or the
      // variable x, so a set with such a name would clash with them.
      if (/^(R|reales|union|inter|pi|oo|inf|[unoxe])$/.test(name))
        fail('ese nombre está reservado; elige otro.')
      if (names.size >= 20) fail('máximo 20 intervalos con nombre.')
      names.set(name, parseIntervalExpr(source, names))
    } catch (error) {
      errors.push(`${name ?? `«${line}»`}: ${(error as Error).message}`)
      // If the name had been defined on an earlier line, that definition stays in `names` although
      // the name is also listed here.
      failed.add(name ?? '')
    }
  }
  return { names, errors, failed }
}

/** ]1, 5[ is (1, 5), and [1, 5[ is [1, 5). A bracket after a number closes what stands before it. */
const TURNED_INTERVAL = /(?<![\dπe∞)}\]]\s*)([[\]])([^[\](){}]*[;,][^[\](){}]*)([[\]])/gu

const NAME = /^[A-Za-z]\w*/

/** How far a text goes before a bracket closes that it has not opened, or before `stop` outside all brackets. */
function reach(text: string, stop?: RegExp): number {
  for (let at = 0, depth = 0; at < text.length; at++) {
    // The pattern must be sticky: it is tried at exactly this position, and `lastIndex` has to be
    // set again because each test changes it.
    if (stop) stop.lastIndex = at
    if (!depth && stop?.test(text)) return at
    if ('([{'.includes(text[at]!)) depth++
    if (')]}'.includes(text[at]!) && --depth < 0) return at
  }
  return text.length
}

function parseInterval(text: string): RealSet {
  const inner = text.slice(1, -1)
  const ends = splitItems(inner)
  if (ends.length !== 2) fail(`En ${text} hacen falta dos extremos; con comas decimales, sepáralos con «;».`)
  const [lo, hi] = ends.map(parseEndpoint) as [Endpoint, Endpoint]
  // Equal ends pass: [2, 2] becomes the point 2, while (2, 2) normalizes to the empty set.
  if (compareEnds(lo, hi) > 0) fail(`En ${text} el extremo izquierdo es mayor que el derecho.`)
  return normalizeRealSet([{ lo, hi, loC: text.startsWith('['), hiC: text.endsWith(']') }])
}

function parseInequality(text: string): RealSet {
  // Two-character signs are merged first, or "<=" would split into two signs with an empty part
  // between them. Afterwards operands stand at even places and signs at odd ones.
  const parts = text
    .replace(/<=|=</g, '≤')
    .replaceAll('>=', '≥')
    .replaceAll('!=', '≠')
    .split(/([≤≥<>≠=])/)
    .map((part) => part.trim())
  if (parts.includes('')) fail('Desigualdad no válida.')
  // Prefers a letter that is a whole side by itself, then one with no letter beside it, as the x
  // in "|2x − 3|". The letter e is never chosen.
  const variable =
    parts.find((part) => /^[a-df-z]$/.test(part)) ??
    /(?<![a-z])[a-df-hj-z](?![a-z])/.exec(text)?.[0] ??
    fail('La desigualdad debe tener una variable (x).')
  let set = REAL_LINE
  // A chain is the intersection of its neighbouring pairs: "−2 < x < 2" is read as −2 < x and then
  // x < 2, sharing the middle operand.
  for (let at = 1; at < parts.length; at += 2) {
    const [left, sign, right] = parts.slice(at - 1, at + 2) as [string, string, string]
    // This must come before the test for a lone variable, which an absolute value would fail.
    const around = distanceInequality(left, sign, right, variable)
    if (around) {
      set = realSetIntersection(set, around)
      continue
    }
    if (left !== variable && right !== variable)
      fail(
        `En «${left} ${sign} ${right}» ${variable} debe quedar sola a un lado, como en −2 < ${variable} < 2.`,
      )
    const end = parseEndpoint(left === variable ? right : left)
    // ≠ sets both flags and = neither. When the variable is on the right the two swap, so "2 > x"
    // keeps what lies below 2.
    const [less, more] = ['<≤≠'.includes(sign), '>≥≠'.includes(sign)]
    const [below, above] = left === variable ? [less, more] : [more, less]
    const pieces = [
      below && { lo: MINUS_INFINITY, hi: end, loC: false, hiC: false },
      '≤≥='.includes(sign) && { lo: end, hi: end, loC: true, hiC: true },
      above && { lo: end, hi: INFINITY, loC: false, hiC: false },
    ]
    set = realSetIntersection(
      set,
      pieces.filter((piece) => piece !== false),
    )
  }
  return set
}

/** `|2x − 3| ≤ 2`: the points so near to 3/2, or so far from it. Nothing for any other inequality. */
function distanceInequality(
  left: string,
  sign: string,
  right: string,
  variable: string,
): RealSet | undefined {
  const modulus = /^\|([^|]+)\|$/
  const isTurned = modulus.test(right)
  const inside = linearForm(modulus.exec(isTurned ? right : left)?.[1] ?? '', variable)
  const distance = readBound(isTurned ? left : right)
  if (!inside || distance === null || !Number.isFinite(distance)) return undefined
  const { slope, start } = inside
  // For |2x − 3| ≤ 2 the slope is 2 and the start −3, which gives −1 + 1.5 = 0.5 and 1 + 1.5 =
  // 2.5. A negative distance puts `lo` above `hi`, so `near` is empty: |x| ≤ −1 has no solution
  // and |x| > −1 gives the whole line.
  const [lo, hi] = [-1, 1].map((side) => shortText((side * distance) / Math.abs(slope) - start / slope))
  const near = (less: string) => parseInequality(`${lo} ${less} ${variable} ${less} ${hi}`)
  if (sign === '=' || sign === '≠') {
    // The closed interval without the open one leaves just its two ends, or a single point when
    // the distance is 0.
    const border = realSetDifference(near('≤'), near('<'))
    return sign === '=' ? border : realSetComplement(border)
  }
  const isClosed = '≤≥'.includes(sign)
  const isNear = isTurned ? '>≥'.includes(sign) : '<≤'.includes(sign)
  // The far side is a complement, so strictness flips: |x| > 2 removes the closed [−2, 2], and |x|
  // ≥ 2 removes the open (−2, 2).
  return isNear ? near(isClosed ? '≤' : '<') : realSetComplement(near(isClosed ? '<' : '≤'))
}

/** 2x − 3, 3 − x or x/2 + 1, read off its values at a few points. Nothing for what is no line. */
function linearForm(text: string, variable: string): { slope: number; start: number } | undefined {
  // The parentheses keep signs apart, as in 3 − (-3). Text that cannot be read gives NaN, which
  // fails the checks below.
  const at = (x: number) => readBound(text.replaceAll(variable, `(${x})`)) ?? Number.NaN
  const [start, slope] = [at(0), at(1) - at(0)]
  // Two points fix the line and three more test it, with a tolerance for rounding. For x·x the
  // line would be y = x, but at 2 the value is 4, so it is refused.
  const isLine = [-3, 2, 7.5].every(
    (x) => Math.abs(at(x) - start - slope * x) <= 1e-12 * (Math.abs(start) + Math.abs(slope * x)),
  )
  return slope && isLine ? { slope, start } : undefined
}

/** 2.5, 2/3 or √2, to be read back as the same number. */
function shortText(x: number): string {
  const exact = isShownWhole(x, 6) ? undefined : recognizeClosedForm(x)?.text
  // The text goes back through the parser, so a closed form is used only if it reads back within a
  // relative 1e-14; otherwise the number is written out in digits.
  const isSame = exact && Math.abs(readBound(exact)! - x) <= 1e-14 * Math.abs(x)
  return isSame ? exact : writeNumber(x, 14).typed
}

/** In an end, what the keypad wrote as ∪ and ∩ is a sum and a product. */
function parseEndpoint(typed: string): Endpoint {
  const text = typed.replaceAll('∪', '+').replaceAll('∩', '*')
  // `??` lets an end of 0 through and fails only when nothing could be read. Comparisons use `v`;
  // `s` is the tidied text for display, where "2,5" becomes "2.5".
  const v = readBound(text) ?? fail(`Extremo no válido: «${typed}».`)
  const s = text
    .replaceAll('-', '−')
    .replaceAll('*', '·')
    .replace(/(?<=\d),(?=\d)/g, '.')
    .replace(/\bpi\b/g, 'π')
    .replace(/sqrt\((\d+)\)/g, '√$1')
    .replaceAll('sqrt', '√')
  return Number.isFinite(v) ? { v, s } : v > 0 ? INFINITY : MINUS_INFINITY
}

/**
 * Points must be finite, so "{∞}" is refused although ∞ is allowed as the end of an interval.
 */
function parsePoint(text: string): Endpoint {
  const point = parseEndpoint(text)
  return Number.isFinite(point.v) ? point : fail(`${point.s} no es un punto de la recta.`)
}

/**
 * Returning `never` lets it stand after `??`, where the compiler then treats the value as present.
 */
function fail(message: string): never {
  throw new Error(message)
}

/** Lists of elements, and conditions on them, as they are typed. */

import { readPart } from '../../../domain/logic/connectives.ts'
import { parseElementList } from '../../../domain/logic/first-order/definitions.ts'
import { FiniteSet, formatSetValue, type SetValue } from '../../../domain/sets/finite-set.ts'
import {
  demandClearCommas,
  placesOf,
  pointedItems,
  settleItems,
  splitItems,
} from '../../../engines/text/items.ts'

/** What stands between a set's braces: "1..3, a, (1, 2), {4}, ∅". */
export function readElements(text: string, depth = 0): SetValue[] {
  if (depth > 20) throw new Error('Hay demasiadas llaves unas dentro de otras.')
  demandClearCommas(text)
  const pieces = pointedItems(text).filter(Boolean)
  const places = placesOf(text, splitItems(text).filter(Boolean))
  const values: SetValue[][] = []
  for (let at = 0; at < pieces.length; at++) {
    const start = places[at]!
    // "1, …, 9" and "1, 3, …, 9" are several pieces and one range.
    const dots = pieces.slice(at, at + 3).findIndex((piece) => piece === '…' || piece === '...')
    const piece = dots > 0 ? pieces.slice(at, at + dots + 2).join(', ') : pieces[at]!
    if (dots === 2 && breaksStep(pieces.slice(Math.max(0, at - 1), at + 2)))
      throw new Error(
        `En «${pieces[at - 1]}, ${piece}» la diferencia no es constante: escribe todos los elementos.`,
      )
    if (dots > 0) at += dots + 1
    const inner = () => readPart(start + 1, () => readElements(piece.slice(1, -1), depth + 1))
    if (piece === '∅') values.push([new FiniteSet()])
    else if (/^\{.*\}$/s.test(piece)) values.push([new FiniteSet(inner())])
    else if (/^\(.*[{∅].*\)$/s.test(piece)) values.push([inner()])
    else values.push(readPart(start, () => parseElementList(piece)))
    if (values.length > 20 && values.reduce((count, { length }) => count + length, 0) > 20_000)
      throw new Error('Hay demasiados elementos.')
  }
  return values.flat()
}

/** Whether three numbers are like 1, 2, 4, which no range of equal steps goes on from. */
function breaksStep(pieces: string[]): boolean {
  const [a = Number.NaN, b = Number.NaN, c = Number.NaN] = pieces.map((piece) =>
    Number(piece.replace('−', '-')),
  )
  return Math.abs(c - b - (b - a)) > 0
}

/** Of a set, as in A = {1, 2}. */
const NAME = /^\s*\p{L}\s*=\s*(?=[{∅])/u

/** A set typed with or without its name and its braces, in order. */
export function readElementSet(typed: string): SetValue[] {
  const { text } = settleItems(typed.replace(NAME, ''))
  const bare = splitOutside(text, /[,;]/).length > 1 ? text : text.replace(/^\s*(?:\{(.*)\}|∅)\s*$/s, '$1')
  return new FiniteSet(readElements(bare)).values()
}

export type Arrow = readonly [from: SetValue, to: SetValue]

/** The pairs that a relation or a function is given by, as "(1,a), (2,b)" or "1→a, 2→b"; else the text of its rule. */
export function readArrows(typed: string): Arrow[] | string {
  const text = withoutArrows(settleItems(typed).text)
  if (!isPairList(text)) return text
  return readElementSet(text).map((pair) => {
    if (Array.isArray(pair) && pair.length === 2) return pair as unknown as Arrow
    throw new Error(`«${formatSetValue(pair)}» no es un par ordenado.`)
  })
}

/** The elements that listed pairs have of the set that a relation is on, or with their first ends of a function's domain. */
export function elementsOfArrows(typed: string, ends: 'both' | 'first'): SetValue[] {
  const arrows = readArrows(typed)
  if (typeof arrows === 'string') return []
  return new FiniteSet(ends === 'both' ? arrows.flat() : arrows.map(([from]) => from)).values()
}

/** 1→a, 2→b as the pairs (1, a), (2, b), without the name in R = {…}; any other text as it is. */
function withoutArrows(typed: string): string {
  const text = typed.replace(NAME, '')
  const pieces = splitOutside(text.replace(/^\s*\{(.*)\}\s*$/s, '$1'), /[,;]/).filter(Boolean)
  const pairs = pieces.flatMap((piece) => /^([^→]+)→([^→]+)$/.exec(piece.replace(/->|[↦⟼]/g, '→')) ?? [])
  const isList = pairs.length === 3 * pieces.length && !/(?:^|:)\s*x\s*$/.test(pairs[1]!)
  return isList ? pieces.map((_, k) => `(${pairs[3 * k + 1]}, ${pairs[3 * k + 2]})`).join(', ') : text
}

/** Whether a text is like "(1,a), (2,b)": brackets that hold commas, and nothing but commas between them. */
const isPairList = (text: string) =>
  /^\s*\{?\s*\(/.test(text) &&
  splitOutside(text.replace(/^\s*\{(.*)\}\s*$/s, '$1'), /[,;]/).every(
    (piece) =>
      !piece ||
      (/^\(.*\)$/s.test(piece) &&
        splitOutside(piece, /[^()]/).filter(Boolean).length === 1 &&
        splitOutside(piece.slice(1, -1), /[,;]/).length > 1),
  )

/** The trimmed pieces between the separators that stand outside all brackets and quotes. */
export function splitOutside(text: string, separator: RegExp): string[] {
  const pieces = ['']
  let depth = 0
  for (const [sign] of text.matchAll(/"[^"]*"|(?<![\p{L}\d)\]}'])'[^']*'|./gsu)) {
    if ('([{'.includes(sign)) depth++
    if (!depth && sign.length === 1 && separator.test(sign)) pieces.push('')
    else pieces[pieces.length - 1] += sign
    if (')]}'.includes(sign)) depth = Math.max(0, depth - 1)
  }
  return pieces.map((piece) => piece.trim())
}

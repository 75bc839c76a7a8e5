import { type Complex, isComplex } from 'mathjs'
import { sameDimension } from '../../../domain/quantities/dimensions.ts'
import { formatQuantity } from '../../../domain/quantities/format.ts'
import { Quantity } from '../../../domain/quantities/quantity.ts'
import { normalizeSearchText } from '../../../domain/quantities/search-text.ts'
import { FiniteSet } from '../../../domain/sets/finite-set.ts'
import { formatReal, formatValue } from '../../../engines/numeric/format.ts'
import { mathNumber } from '../../../engines/numeric/library.ts'
import { cutAfter, fail } from './errors.ts'

/** What an algorithm computes with. A vector is a list, and a matrix a list of rows. */
export type Value = number | boolean | string | Complex | Quantity | FiniteSet | Value[] | AlgorithmFunction

/** It gives nothing when it is made of blocks that only show something. */
export type AlgorithmFunction = (args: Value[], named?: Map<string, Value>) => Value | undefined

const argumentLists = new WeakSet<Value[]>()

/** Marks a vector as what a rest parameter collected: it is written without brackets. */
export function listValue(items: Value[]): Value[] {
  argumentLists.add(items)
  return items
}

export const isTable = (value: Value): value is Value[][] => Array.isArray(value) && Array.isArray(value[0])

/** The entries of a vector or a matrix, row by row. */
export const entriesOf = (list: Value[]) => (isTable(list) ? (list as Value[][]).flat(1) : list) as Value[]

function valueKind(value: Value): string {
  if (typeof value === 'boolean') return 'logico'
  if (typeof value === 'string') return 'texto'
  if (typeof value === 'number') {
    return Math.abs(value - Math.round(value)) <= 1e-10 * Math.max(1, Math.abs(value)) ? 'entero' : 'numero'
  }
  if (value instanceof Quantity) return 'numero'
  if (value instanceof FiniteSet) return 'conjunto'
  if (Array.isArray(value)) return isTable(value) ? 'matriz' : 'vector'
  return isComplex(value) ? 'complejo' : 'otro'
}

const alsoAccepted: Record<string, string[]> = {
  numero: ['entero'],
  complejo: ['numero', 'entero'],
  matriz: ['vector'],
}

/** Whether a value may be returned where that type is declared. */
export function matchesType(value: Value, type: string): boolean {
  if (type === 'vector' && isTable(value)) return value.length === 1 || value[0]!.length === 1
  const kind = valueKind(value)
  return !type || kind === type || !!alsoAccepted[type]?.includes(kind)
}

/** A value in a few words, for messages. */
export function describeValue(value: Value): string {
  if (typeof value === 'string') return `el texto «${cutAfter(value, 20)}»`
  if (typeof value === 'boolean') return 'un valor lógico'
  if (Array.isArray(value)) return 'un vector o una matriz'
  if (value instanceof FiniteSet) return 'un conjunto'
  return isComplex(value) ? 'un número complejo' : valueToText(value)
}

/** A value as «mostrar» writes it; of each list or set, the first `most` elements. */
export function valueToText(value: Value, most = Number.POSITIVE_INFINITY): string {
  if (typeof value === 'string') return value
  if (typeof value === 'boolean') return value ? 'verdadero' : 'falso'
  if (typeof value === 'function') return 'función'
  const joined = (items: Value[], quotes: boolean) =>
    firstOf(items, most, '…', (item) =>
      quotes && typeof item === 'string' ? `"${item}"` : valueToText(item, most),
    ).join(', ')
  if (value instanceof FiniteSet) return value.size ? `{${joined(value.values() as Value[], false)}}` : '∅'
  if (Array.isArray(value))
    return argumentLists.has(value) ? joined(value, false) : `[${joined(value, true)}]`
  return scalarText(value).text
}

export function valueToLatex(value: Value): string {
  if (typeof value === 'string' || typeof value === 'boolean' || typeof value === 'function') {
    return `\\text{${escapeLatexText(cutAfter(valueToText(value), 500))}}`
  }
  const joined = (items: Value[], by: string) =>
    firstOf(items, isTable(items) || by === ' & ' ? 20 : 100, '\\ldots', valueToLatex).join(by)
  if (value instanceof FiniteSet) {
    return value.size
      ? `\\left\\lbrace ${joined(value.values() as Value[], ',\\,')}\\right\\rbrace`
      : '\\emptyset'
  }
  if (isTable(value)) {
    return `\\begin{bmatrix}${firstOf(value, 20, '\\vdots', (row) => joined(row, ' & ')).join(' \\\\ ')}\\end{bmatrix}`
  }
  return Array.isArray(value) ? `\\left[${joined(value, ',\\,')}\\right]` : scalarText(value).latex
}

const TEXT_COMMANDS: Record<string, string> = {
  '\\': '\\textbackslash ',
  '^': '\\textasciicircum ',
  '~': '\\textasciitilde ',
}

export const escapeLatexText = (text: string) =>
  text.replace(/[\\^~{}$&#_%]/g, (sign) => TEXT_COMMANDS[sign] ?? `\\${sign}`)

/** A text as it is compared: letter case and accents do not count. */
export const normalizeText = normalizeSearchText

/** Equal but for rounding, judged against their own size. Two whole numbers are equal or they are not. */
export const nearlyEqual = (a: number, b: number) =>
  a === b ||
  (Math.abs(a - b) <= 1e-12 * Math.min(Math.abs(a), Math.abs(b)) &&
    !(Number.isSafeInteger(a) && Number.isSafeInteger(b)))

export function valuesEqual(a: Value, b: Value): boolean {
  if (typeof a === 'number' && typeof b === 'number') return nearlyEqual(a, b)
  if (a instanceof FiniteSet || b instanceof FiniteSet)
    return a instanceof FiniteSet && b instanceof FiniteSet && a.equals(b)
  if (typeof a === 'string' && typeof b === 'string') return normalizeText(a) === normalizeText(b)
  if (typeof a === 'string' || typeof b === 'string') {
    fail(
      `Un texto solo se compara con otro texto: aquí se compara ${describeValue(a)} con ${describeValue(b)}.`,
    )
  }
  if (typeof a === 'boolean' || typeof b === 'boolean') {
    return typeof a === typeof b
      ? a === b
      : fail('Comparas un valor lógico con un número: no se pueden comparar.')
  }
  if (Array.isArray(a) || Array.isArray(b)) {
    return (
      Array.isArray(a) &&
      Array.isArray(b) &&
      a.length === b.length &&
      a.every((x, k) => valuesEqual(x, b[k]!))
    )
  }
  if (a instanceof Quantity || b instanceof Quantity) return nearlyEqual(...comparableSizes(a, b))
  if (typeof a === 'function' || typeof b === 'function') return cannotCompare(a, b)
  const [x, y] = [mathNumber.complex(a as number), mathNumber.complex(b as number)]
  return Math.hypot(x.re - y.re, x.im - y.im) <= 1e-12 * Math.hypot(x.re, x.im)
}

/** The SI values of two numbers or quantities of one kind. A bare 0 goes with every kind. */
export function comparableSizes(a: Value, b: Value): [number, number] {
  const size = (x: Value, other: Value) => {
    if (x instanceof Quantity && (!(other instanceof Quantity) || sameDimension(x.dim, other.dim, true)))
      return x.si
    return typeof x === 'number' && (x === 0 || typeof other === 'number') ? x : cannotCompare(a, b)
  }
  return [size(a, b), size(b, a)]
}

const cannotCompare = (a: Value, b: Value) =>
  fail(`No sé comparar ${describeValue(a)} con ${describeValue(b)}.`)

function firstOf<T>(items: T[], most: number, rest: string, write: (item: T) => string): string[] {
  return items.length > most ? [...items.slice(0, most).map(write), rest] : items.map(write)
}

function scalarText(value: number | Complex | Quantity): { text: string; latex: string } {
  if (value instanceof Quantity) return formatQuantity(value, { digits: 12 })
  if (typeof value !== 'number') return formatValue(value, { mode: 'decimal', digits: 12 }, mathNumber)
  return Number.isSafeInteger(value) ? { text: String(value), latex: String(value) } : formatReal(value)
}

/*
 * Reads and writes elements of vectors, matrices and texts with positions that start at 1. asIndex
 * turns each position into a whole number, and pick applies it or a list of them. readElement
 * leaves its source untouched, while writeElement changes the list it receives, so the caller must
 * pass one that is not shared. Matrices are lists of rows, and growing one keeps its rows equally
 * long.
 */
import { isComplex } from 'mathjs'
import { Quantity } from '../../../domain/quantities/quantity.ts'
import { fail, grouped } from './errors.ts'
import { checkCells } from './operations.ts'
import { describeValue, isTable, type Value, valueToText } from './values.ts'

const LARGEST_INDEX = 10_000

/** v[2], A[1, 2], a letter of a text, or the part that ranges of positions choose. */
export function readElement(name: string, from: Value, places: Value[]): Value {
  const [first, second] = places
  if (typeof from === 'string' && places.length === 1) {
    // Spreading splits by code points, so a sign made of two UTF-16 units counts as one letter. In
    // "casa", position 2 gives "a" and positions 1 to 3 give "cas".
    const letters = pick([...from], first!)
    return Array.isArray(letters) ? letters.join('') : letters
  }
  if (!Array.isArray(from)) fail(`«${name}» no es una matriz ni un vector.`)
  if (places.length > 2) fail(TWO_INDICES)
  if (second === undefined) {
    if (!isTable(from)) return pick(from, first!)
    // One index is enough for a matrix with a single row or a single column; any other shape needs
    // both.
    if (from.length === 1) return pick(from[0]!, first!)
    return from[0]!.length === 1 ? readElement(name, from, [first!, 1]) : fail(needsTwo(name))
  }
  if (!isTable(from)) fail(needsOne(name))
  const rows = pick(from, first!) as Value[]
  // A list as first index has picked several rows, and the column is taken from each: for [[1, 2],
  // [3, 4]], rows 1 and 2 with column 2 give [2, 4].
  return Array.isArray(first) ? rows.map((row) => pick(row as Value[], second)) : pick(rows, second)
}

/** Stores into a list that nobody else holds, which grows with zeros as far as needed. */
export function writeElement(name: string, list: Value[], places: Value[], value: Value): void {
  if (places.length > 2) fail(TWO_INDICES)
  // asIndex refuses lists, so a range can be read but not assigned to.
  const [i, j] = places.map(asIndex) as [number, number?]
  const largest = Math.max(i, j ?? 0)
  if (largest > LARGEST_INDEX) fail(`Un índice de ${grouped(largest)} es demasiado grande (máximo 10 000).`)
  if (typeof value === 'string')
    fail('En un elemento de una matriz o un vector solo cabe un número, no un texto.')
  if (value instanceof Quantity) {
    fail(
      'En un elemento de un vector o una matriz solo cabe un número sin unidades: guarda la magnitud en una variable.',
    )
  }
  if (typeof value !== 'number' && !isComplex(value))
    fail('En un elemento de una matriz o un vector solo cabe un número.')

  const table = list as Value[][]
  const width = isTable(list) ? table[0]!.length : 0
  if (j === undefined) {
    // The gap is filled with zeros: v = [5] and v[4] := 2 give [5, 0, 0, 2].
    if (!isTable(list)) grown(list, i)[i - 1] = value
    else if (table.length === 1) writeElement(name, list, [1, i], value)
    else if (width === 1) writeElement(name, list, [i, 1], value)
    else fail(needsTwo(name))
    return
  }
  if (table.length && !isTable(list)) fail(needsOne(name))
  // The final size is checked before anything grows, so a refused write leaves the list as it was.
  checkCells(Math.max(i, table.length) * Math.max(j, width))
  // Existing rows are widened before new ones are added at the final width. Writing [3, 3] into a
  // 2 × 2 matrix first stretches both rows to three, then adds one row of zeros.
  if (j > width) for (const row of table) grown(row, j)
  while (table.length < i) table.push(grown([], Math.max(j, width)))
  table[i - 1]![j - 1] = value
}

/**
 * Copies lists at every depth; items that are not lists are carried over as they are.
 */
export const copyList = (list: Value[]): Value[] =>
  list.map((item) => (Array.isArray(item) ? copyList(item) : item))

const TWO_INDICES = 'Una matriz tiene dos índices: fila y columna.'
const needsTwo = (name: string) => `«${name}» es una matriz: usa dos índices, ${name}[fila, columna].`
const needsOne = (name: string) => `«${name}» es un vector: usa un solo índice, como ${name}[2].`

function grown(list: Value[], length: number): Value[] {
  while (list.length < length) list.push(0)
  return list
}

function pick(list: Value[], place: Value): Value {
  // The result takes the shape of the list of positions, in its order and with its repeats.
  if (Array.isArray(place)) return place.map((one) => pick(list, one))
  const index = asIndex(place)
  return list[index - 1] ?? fail(`Índice ${index} fuera de rango (1…${list.length}).`)
}

function asIndex(place: Value): number {
  if (isComplex(place)) {
    fail(
      'Aquí se usó la unidad imaginaria i como índice: si tu programa cuenta con i, dale valor antes (o usa complex(0, 1) para el imaginario).',
    )
  }
  // Allows for rounding in computed positions: 2.9999999999 is within 1e-9 of 3 and counts as 3,
  // while 2.5 fails. The lower bound shuts out 0 and negatives.
  if (typeof place === 'number' && place > 0.5 && Math.abs(place - Math.round(place)) < 1e-9)
    return Math.round(place)
  return fail(
    `Los índices empiezan en 1 y son enteros: «${Array.isArray(place) ? describeValue(place) : valueToText(place, 5)}» no sirve.`,
  )
}

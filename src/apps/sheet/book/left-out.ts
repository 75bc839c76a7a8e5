import {
  addressOf,
  holds,
  type Place,
  placeOf,
  placesIn,
  type Rectangle,
  rectangleBetween,
} from '../language/address.ts'
import { isFormula } from '../language/pieces.ts'
import { type Axis, rewriteReferences, shiftFormula, writeReference } from '../language/references.ts'
import { isAmount } from '../values/measure.ts'
import { isSheetError } from '../values/value.ts'
import type { SheetResults } from './evaluate.ts'
import type { ComputedSheet } from './exchange.ts'
import { type Formula, readFormula } from './formula.ts'
import { type Remark, summedRanges } from './remarks.ts'
import type { Cells } from './workbook.ts'

/** What a total leaves out: the readings in a row or column that was inserted at the edge of its range, or that go on there. */
export function leftOutRemarks(sheet: ComputedSheet, address: string): Remark[] {
  const found = leftOutBy(sheet, address)
  if (!found) return []
  const named = found.runs.map((run) => {
    const [first, last] = [run[0]!, run.at(-1)!]
    return first === last ? `${first} (${sheet.cells[first]})` : `${first}:${last}`
  })
  return [{ text: `Deja fuera ${named.join(' y ')}`, objection: countToo({ [address]: found.extended }) }]
}

/** The same at such a reading: the totals of its row and its column that leave it out. */
export function uncountedRemark(sheet: ComputedSheet, address: string): Remark | undefined {
  const own = placeOf(address)!
  const totals = Object.keys(sheet.cells).flatMap((other) => {
    const { c, r } = placeOf(other)!
    const found = c === own.c || r === own.r ? leftOutBy(sheet, other) : null
    return found?.runs.flat().includes(address) ? [[other, found.extended] as const] : []
  })
  if (!totals.length) return undefined
  const named = totals.map(([total]) => `${total} (${sheet.cells[total]})`).join(', ')
  return { text: `No entra en ${named}`, objection: countToo(Object.fromEntries(totals)) }
}

const countToo = (changes: Record<string, string>) => ({ label: 'Contar también', changes })

/** The readings at each end of a range of a formula, and the formula that counts them too. */
interface LeftOut {
  runs: string[][]
  extended: string
}

const known = new WeakMap<SheetResults, Map<string, LeftOut | null>>()

function leftOutBy(sheet: ComputedSheet, address: string): LeftOut | null {
  const found = known.get(sheet.values) ?? new Map<string, LeftOut | null>()
  known.set(sheet.values, found)
  if (!found.has(address)) found.set(address, findLeftOut(sheet, address))
  return found.get(address)!
}

function findLeftOut(sheet: ComputedSheet, address: string): LeftOut | null {
  const { cells } = sheet
  const ranges = rangesIn(cells, address)
  for (const range of ranges) {
    for (const edge of edgesOf(range)) {
      if (isRunning(cells, address, edge.axis)) continue
      const readings: Place[] = []
      let lines = 0
      for (; ; lines++) {
        const filled = [...placesIn(lineBeside(range, edge, lines + 1))].filter(
          ({ c, r }) => cells[addressOf(c, r)],
        )
        const isOver = (place: Place) =>
          ranges.some((other) => holds(other, place)) || !isReading(sheet, place, edge.axis)
        if (!filled.length || filled.some(isOver)) break
        readings.push(...filled)
      }
      if (!readings.length || isOfAnotherGroup(cells, range, readings[0]!)) continue
      const run = readings.map(({ c, r }) => addressOf(c, r))
      const whole = extended(cells[address]!, range, edge, lines)
      const more = findLeftOut({ ...sheet, cells: { ...cells, [address]: whole } }, address)
      return { runs: [run, ...(more?.runs ?? [])], extended: more?.extended ?? whole }
    }
  }
  return null
}

/** A running total or mean, which is copied along the readings: each takes those of its place. */
function isRunning(cells: Cells, address: string, axis: Axis): boolean {
  const { c, r } = placeOf(address)!
  return [1, -1].some((step) => {
    const [rows, columns] = axis === 'r' ? [step, 0] : [0, step]
    return cells[addressOf(c + columns, r + rows)] === shiftFormula(cells[address]!, rows, columns)
  })
}

interface Edge {
  axis: Axis
  sign: 1 | -1
}

/** Where the readings of a range may go on. To the left of a row stands what they belong to. */
const edgesOf = ({ c1, r1, c2, r2 }: Rectangle): Edge[] =>
  r1 < r2
    ? [
        { axis: 'r', sign: 1 },
        { axis: 'r', sign: -1 },
      ]
    : c1 < c2
      ? [{ axis: 'c', sign: 1 }]
      : []

const ENDS = { r: ['r1', 'r2'], c: ['c1', 'c2'] } as const

function lineBeside(range: Rectangle, { axis, sign }: Edge, steps: number): Rectangle {
  const [low, high] = ENDS[axis]
  const at = range[sign > 0 ? high : low] + sign * steps
  return { ...range, [low]: at, [high]: at }
}

/** A number that is neither made of its own column or row, as a total is, nor one of the years that stand over a table. */
function isReading({ cells, values }: ComputedSheet, place: Place, axis: Axis): boolean {
  const { c, r } = place
  const [before, value, after] = [c - 1, c, c + 1].map((column) => values.get(addressOf(column, r))?.value)
  if (!isAmount(value)) return false
  if (r === 0 && [before, after].some((next) => Math.abs(Number(next) - Number(value)) === 1)) return false
  const across = axis === 'r' ? 'c' : 'r'
  const [low, high] = ENDS[across]
  const references = formulaIn(cells, addressOf(c, r))?.references ?? []
  return !references.some((node) => {
    const area = node.k === 'ref' ? rectangleBetween(node, node) : node
    return !node.s && area[low] <= place[across] && place[across] <= area[high]
  })
}

/** Another formula has it among others than these, as the sums of two groups do that stand in one column. */
const isOfAnotherGroup = (cells: Cells, range: Rectangle, place: Place) =>
  Object.keys(cells).some((address) =>
    rangesIn(cells, address).some(
      (other) => holds(other, place) && ![...placesIn(range)].every((own) => holds(other, own)),
    ),
  )

/** Its ranges of the same lines go on together: a slope needs as many x as y. */
function extended(raw: string, range: Rectangle, { axis, sign }: Edge, lines: number): string {
  const [low, high] = ENDS[axis]
  return rewriteReferences(raw, ({ sheet, kind, a, b }) => {
    const area = rectangleBetween(a, b)
    if (sheet !== null || kind !== 'range' || area[low] !== range[low] || area[high] !== range[high])
      return null
    const edge = area[sign > 0 ? high : low]
    const [first, last] = [a, b].map((corner) =>
      corner[axis] === edge ? { ...corner, [axis]: edge + sign * lines } : corner,
    )
    return writeReference(kind, first!, last!)
  })
}

function formulaIn(cells: Cells, address: string): Formula | null {
  const raw = cells[address] ?? ''
  const formula = isFormula(raw) ? readFormula(raw) : null
  return formula && !isSheetError(formula) ? formula : null
}

/** Those that it sums up. Most formulas have none, and need not be read. */
function rangesIn(cells: Cells, address: string) {
  const formula = cells[address]!.includes(':') ? formulaIn(cells, address) : null
  return formula ? summedRanges(formula.tree).filter(({ cols }) => !cols) : []
}

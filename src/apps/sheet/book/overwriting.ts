import {
  addressOf,
  COLUMNS,
  type Place,
  placeOf,
  placesIn,
  type Rectangle,
  ROWS,
} from '../language/address.ts'
import { isFormula } from '../language/pieces.ts'
import { isAmount } from '../values/measure.ts'
import { isSheetError } from '../values/value.ts'
import type { ComputedSheet } from './exchange.ts'
import { readFormula } from './formula.ts'
import type { Overwritten } from './overwritten.ts'

type Sheet = Pick<ComputedSheet, 'cells' | 'values'>

/** Those whose last problem has not been answered in this visit. */
const unanswered = new WeakSet<Overwritten>()

/** Notices who writes a table over the last one, cell by cell or pasted, and what is left of that below. */
export class Overwriting {
  constructor(private readonly written: Overwritten) {}

  /** Something else is about to take the place of a cell. */
  write(sheet: Sheet, { c, r }: Place): void {
    const { runs, words } = this.written
    if (isWord(sheet, c, r)) words[addressOf(c, r)] = true
    const run = runs[c]
    const was = sheet.cells[addressOf(c, r)] ?? ''
    if (run && r === run.from + run.was.length) {
      run.was.push(was)
      if (run.was.length === 2) this.join(run)
    } else if (run && r >= run.from && r < run.from + run.was.length && this.below(sheet, c).length) return
    else if (isReading(sheet, c, r) && !isReading(sheet, c, r - 1))
      runs[c] = { from: r, was: [was], problem: run?.problem ?? 0 }
    else delete runs[c]
  }

  /** The same for a whole table. */
  paste(sheet: Sheet, block: Rectangle): void {
    const { runs, words } = this.written
    const { c1, r1, c2, r2 } = block
    for (const { c, r } of placesIn(block)) if (isWord(sheet, c, r)) words[addressOf(c, r)] = true
    for (let c = c1; c <= c2; c++) {
      const was = Array.from({ length: r2 - r1 + 1 }, (_, i) => sheet.cells[addressOf(c, r1 + i)] ?? '')
      const run = { from: r1, was, problem: runs[c]?.problem ?? 0 }
      delete runs[c]
      if (!isReading(sheet, c, r2)) continue
      runs[c] = run
      if (was.length > 1) this.join(run)
    }
  }

  /** Who writes a column over once more, after an answer, begins the next problem. */
  private join(run: { problem: number }) {
    const { written } = this
    if (!unanswered.has(written) && run.problem === written.problem) written.problem++
    unanswered.add(written)
    run.problem = written.problem
  }

  /** The cell may hold what it did: after a step back, or where the writing was given up. */
  takeBack({ cells }: Sheet, { c, r }: Place): void {
    const { from = 0, was = [] } = this.written.runs[c] ?? {}
    if (was[r - from] === (cells[addressOf(c, r)] ?? '')) was.length = r - from
  }

  /**
   * The last readings of that table, their names where the one above was written anew as well, and what is computed from them
   * beside them. A single new reading may be a correction.
   */
  leftovers(sheet: Sheet): string[][] {
    const begun = this.columnsWhere(({ was }) => was.length > 1)
    const left = new Set(begun.flatMap((c) => [...this.below(sheet, c), ...this.namesBelow(sheet, c)]))
    for (const address of left) for (const result of resultsBeside(sheet, placeOf(address)!)) left.add(result)
    return Array.from({ length: COLUMNS }, (_, c) => [...left].filter((one) => placeOf(one)!.c === c)).filter(
      ({ length }) => length,
    )
  }

  /** An answer takes these columns together: gives those of the last table, where others have been written anew since. */
  takeTogether(sheet: Sheet, columns: readonly number[]): number[] {
    unanswered.delete(this.written)
    const { problem } = this.written
    const anew = new Set(this.columnsWhere((run) => run.problem === problem && run.was.length > 1))
    const old = anew.size ? columns.filter((c) => !sourcesOf(sheet, c).some((one) => anew.has(one))) : []
    return old.length < columns.length ? old : []
  }

  private columnsWhere(holds: (run: Overwritten['runs'][string]) => boolean) {
    const { runs } = this.written
    return Object.keys(runs)
      .map(Number)
      .filter((c) => holds(runs[c]!))
  }

  private namesBelow(sheet: Sheet, c: number) {
    const { from, was } = this.written.runs[c]!
    const last = from + was.length - 1
    const names = Array.from({ length: COLUMNS }, (_, k) => k).filter(
      (k) => this.written.words[addressOf(k, last)],
    )
    return this.below(sheet, c).flatMap((address) => {
      const { r } = placeOf(address)!
      return names.filter((k) => isWord(sheet, k, r)).map((k) => addressOf(k, r))
    })
  }

  private below(sheet: Sheet, c: number) {
    const { from, was } = this.written.runs[c]!
    const found = []
    for (let r = from + was.length; isReading(sheet, c, r); r++) found.push(addressOf(c, r))
    return found
  }
}

/** In the same row, the formulas with that cell in them. */
const resultsBeside = ({ cells }: Sheet, { c, r }: Place) =>
  Array.from({ length: COLUMNS }, (_, column) => addressOf(column, r)).filter((address) => {
    const formula = isFormula(cells[address] ?? '') && readFormula(cells[address]!)
    return (
      formula &&
      !isSheetError(formula) &&
      formula.references.some((node) => node.k === 'ref' && !node.s && node.c === c && node.r === r)
    )
  })

/** The column, and those that its formulas take their numbers from. */
function sourcesOf({ cells }: Sheet, column: number): number[] {
  const sources = new Set([column])
  for (const c of sources) {
    for (let r = 0; r < ROWS; r++) {
      const text = cells[addressOf(c, r)] ?? ''
      const formula = isFormula(text) && readFormula(text)
      if (!formula || isSheetError(formula)) continue
      for (const node of formula.references) if (node.k === 'ref' && !node.s) sources.add(node.c)
    }
  }
  return [...sources]
}

const isWord = ({ cells, values }: Sheet, c: number, r: number) => {
  const address = addressOf(c, r)
  return typeof values.get(address)?.value === 'string' && !isFormula(cells[address] ?? '')
}

const isReading = ({ cells, values }: Sheet, c: number, r: number) => {
  const address = addressOf(c, r)
  return isAmount(values.get(address)?.value) && !isFormula(cells[address] ?? '')
}

import { COLUMNS, isInSheet, placeOf, type Rectangle, ROWS } from '../language/address.ts'
import type { RangeNode, RefNode } from '../language/parser.ts'
import { isFormula } from '../language/pieces.ts'
import { parseCellLiteral } from '../values/literal.ts'
import {
  type CellValue,
  isSheetError,
  RangeValue,
  type SheetError,
  type SheetValue,
  sheetError,
} from '../values/value.ts'
import { evaluateFormula, type Formula, readFormula } from './formula.ts'
import { findSheet, type SheetRecord } from './workbook.ts'

interface CellResult {
  value: CellValue
  formula: boolean
  /** The cell is part of a circular reference. */
  cycle: boolean
}

/** By address; empty cells are absent. */
export type SheetResults = ReadonlyMap<string, CellResult>

/** Formulas as they were read, by their text. Whoever evaluates a book again and again keeps one. */
export type FormulaCache = Map<string, Formula | SheetError>

/** Computes every cell of every sheet once. Never throws: a failure is the value of its cell. */
export function evaluateWorkbook(
  sheets: readonly SheetRecord[],
  formulas: FormulaCache = new Map(),
): SheetResults[] {
  return new Evaluation(sheets, formulas).run()
}

/** A book is computed at every opening: one that never ended could never be mended. */
const TIME_LIMIT_MS = 5000
const TOO_SLOW = sheetError('#ERROR!', 'El libro tarda demasiado en calcularse: usa rangos más pequeños.')
const OUTSIDE = sheetError('#REF!', 'Referencia fuera de la hoja.')

interface Sheet {
  index: number
  name: string
  results: Map<string, Cell>
  /** The same cells, row after row. */
  slots: (Cell | undefined)[]
  lastRow: number
}

interface Cell extends CellResult {
  sheet: Sheet
  address: string
  /** The formula, until the cell has its value. */
  pending: Formula | null
  /** The cells that it still has to look at, last first; set while the cell is on the stack. */
  inputs: Cell[] | null
}

type Block = Rectangle & { sheet: Sheet; key: string }

class Evaluation {
  private readonly sheets: Sheet[]
  /** Of blocks that have been read: all their cells have their values. */
  private readonly ranges = new Map<string, RangeValue>()
  private readonly calls = new Map<string, SheetValue>()
  private readonly deadline: number
  private formulaCount = 0
  private ticks = 0
  private now = 0

  constructor(
    private readonly records: readonly SheetRecord[],
    private readonly formulas: FormulaCache,
  ) {
    this.sheets = records.map((record, index) => this.readSheet(record, index))
    if (formulas.size > 2 * this.formulaCount + 1000) formulas.clear()
    this.deadline = performance.now() + TIME_LIMIT_MS
  }

  run(): SheetResults[] {
    for (const { results } of this.sheets)
      for (const cell of results.values()) if (cell.pending) this.settle(cell)
    return this.sheets.map(({ results }) => results)
  }

  private readSheet({ name, cells }: SheetRecord, index: number): Sheet {
    const sheet: Sheet = { index, name, results: new Map(), slots: new Array(COLUMNS * ROWS), lastRow: -1 }
    for (const address of Object.keys(cells)) {
      const raw = cells[address]
      const place = placeOf(address)
      if (!raw || !place) continue
      const formula = isFormula(raw)
      const cell: Cell = { value: null, formula, cycle: false, sheet, address, pending: null, inputs: null }
      if (formula) {
        const read = this.formulas.get(raw) ?? this.formulas.set(raw, readFormula(raw)).get(raw)!
        this.formulaCount++
        if (isSheetError(read)) cell.value = read
        else cell.pending = read
      } else cell.value = parseCellLiteral(raw, cellId(cell))
      sheet.results.set(address, cell)
      sheet.slots[place.r * COLUMNS + place.c] = cell
      sheet.lastRow = Math.max(sheet.lastRow, place.r)
    }
    return sheet
  }

  /** Computes a cell after all that it reads. With a stack of its own: a chain can run through the whole sheet. */
  private settle(start: Cell) {
    const stack = [start]
    for (let cell = stack.at(-1); cell; cell = stack.at(-1)) {
      const isLate = this.isLate()
      cell.inputs ??= isLate ? [] : this.pendingInputs(cell)
      let input = cell.inputs.pop()
      while (input && !input.pending) input = cell.inputs.pop()
      if (input?.inputs) this.markCycle(stack.slice(stack.lastIndexOf(input)))
      else if (input) stack.push(input)
      else {
        if (cell.pending) cell.value = isLate ? TOO_SLOW : this.compute(cell, cell.pending)
        cell.pending = null
        stack.pop()
      }
    }
  }

  /** Reading the clock costs as much as a simple formula, so it is done now and then. */
  private isLate(): boolean {
    if (++this.ticks % 16 === 0) this.now = performance.now()
    return this.now > this.deadline
  }

  private pendingInputs({ pending, sheet }: Cell): Cell[] {
    const inputs: Cell[] = []
    for (const node of pending!.references) {
      if (node.k === 'ref') {
        const cell = this.cellAt(node, sheet)
        if (!isSheetError(cell) && cell?.pending) inputs.push(cell)
        continue
      }
      const block = this.blockAt(node, sheet)
      if (isSheetError(block) || this.ranges.has(block.key)) continue
      forEachSlot(block, (cell) => cell?.pending && inputs.push(cell))
    }
    return inputs.reverse()
  }

  private markCycle(members: Cell[]) {
    const label = (cell: Cell) => (this.sheets.length > 1 ? cellId(cell) : cell.address)
    const path = [
      ...members.slice(0, 12).map(label),
      ...(members.length > 12 ? ['…'] : []),
      label(members[0]!),
    ]
    const value = sheetError('#CIRC!', `Referencia circular: ${path.join(' → ')}.`)
    for (const cell of members) if (cell.pending) Object.assign(cell, { value, cycle: true, pending: null })
  }

  private compute(cell: Cell, formula: Formula): CellValue {
    let sources = 0
    return evaluateFormula(formula, {
      read: (node) => (node.k === 'ref' ? this.readCell(node, cell.sheet) : this.readRange(node, cell.sheet)),
      newSource: () => cellId(cell) + (++sources > 1 ? `#${sources}` : ''),
      once: (name, ranges, compute) => {
        const blocks = ranges.map((node) => this.blockAt(node, cell.sheet))
        const key = name + blocks.map((block) => (isSheetError(block) ? block.msg : block.key)).join()
        if (!this.calls.has(key)) this.calls.set(key, compute())
        return this.calls.get(key)!
      },
    })
  }

  private readCell(node: RefNode, home: Sheet): CellValue {
    const cell = this.cellAt(node, home)
    return isSheetError(cell) ? cell : (cell?.value ?? null)
  }

  private readRange(node: RangeNode, home: Sheet): RangeValue | SheetError {
    const block = this.blockAt(node, home)
    if (isSheetError(block)) return block
    const known = this.ranges.get(block.key)
    if (known) return known
    const values: CellValue[] = []
    forEachSlot(block, (cell) => values.push(cell?.value ?? null))
    const range = values.length ? new RangeValue(values, block.c2 - block.c1 + 1) : new RangeValue([null], 1)
    if (this.ranges.size > 200) this.ranges.clear()
    this.ranges.set(block.key, range)
    return range
  }

  private cellAt({ s, c, r }: RefNode, home: Sheet): Cell | undefined | SheetError {
    const sheet = this.sheetNamed(s, home)
    return isSheetError(sheet) ? sheet : isInSheet(c, r) ? sheet.slots[r * COLUMNS + c] : OUTSIDE
  }

  /** The part of a range that lies in its sheet. One that runs to the last row ends with the last row in use. */
  private blockAt(node: RangeNode, home: Sheet): Block | SheetError {
    const sheet = this.sheetNamed(node.s, home)
    if (isSheetError(sheet)) return sheet
    const [c1, r1] = [node.c1, Math.max(0, node.r1)]
    if (!isInSheet(c1, r1) || node.r2 < 0) return OUTSIDE
    const [c2, r2] = [Math.min(node.c2, COLUMNS - 1), node.r2 >= ROWS - 1 ? sheet.lastRow : node.r2]
    return { sheet, c1, r1, c2, r2, key: ` ${sheet.index} ${c1} ${r1} ${c2} ${r2}` }
  }

  private sheetNamed(name: string | undefined, home: Sheet): Sheet | SheetError {
    if (name === undefined) return home
    return (
      this.sheets[findSheet(this.records, name)] ??
      sheetError('#REF!', `No hay ninguna hoja llamada «${name}».`)
    )
  }
}

const cellId = ({ sheet, address }: Cell) => `${sheet.name}!${address}`

function forEachSlot({ sheet, c1, r1, c2, r2 }: Block, visit: (cell: Cell | undefined) => unknown) {
  for (let r = r1; r <= r2; r++) for (let c = c1; c <= c2; c++) visit(sheet.slots[r * COLUMNS + c])
}

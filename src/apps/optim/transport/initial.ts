/** The three ways to a first basic solution of a balanced transport problem. */
import type { ExactFraction } from '../../../engines/exact/fraction.ts'
import { greatest, indexOfLeast, least } from '../fractions.ts'
import { type Allocation, type Cell, type Costs, cellName, formatAmount } from './table.ts'

/**
 * Follows the keys of PICKS, so a method added there is accepted here at once.
 */
export type InitialMethod = keyof typeof PICKS

export interface InitialStep {
  text: string
  /** Vogel's, for rows and for columns. */
  penalties?: [rows: Line, columns: Line]
}

/**
 * Each round fills one cell and strikes out one row or column, and the chosen method decides just
 * which cell comes next.
 */
export function* initialTransportSolution(
  costs: Costs,
  supply: ExactFraction[],
  demand: ExactFraction[],
  method: InitialMethod,
): Generator<void, { alloc: Allocation; steps: InitialStep[] }> {
  // Copies, because the amounts are reduced and struck out below while the caller's lists must
  // stay as they are.
  const [offered, wanted]: [Line, Line] = [[...supply], [...demand]]
  const alloc: Allocation = costs.map((row) => row.map(() => null))
  const steps: InitialStep[] = []
  while (offered.some(Boolean) && wanted.some(Boolean)) {
    yield
    // Keeps the costs of cells whose row and column both remain. A line with 0 left is still open,
    // since an exact zero is truthy and only null closes it.
    const open = costs.map((row, i) => row.map((cost, j) => (offered[i] && wanted[j] ? cost : null)))
    const room = ([i, j]: Cell) => least([offered[i]!, wanted[j]!])!
    const { cell, reason, penalties }: Pick = PICKS[method](open, room)
    const [i, j] = cell
    const amount = room(cell)
    alloc[i]![j] = amount
    offered[i] = offered[i]!.sub(amount)
    wanted[j] = wanted[j]!.sub(amount)
    // When both run out only the row goes: the column later gets a basic 0, which keeps m + n − 1 basic cells.
    const rowGoes = offered[i].isZero() && offered.filter(Boolean).length > 1
    if (rowGoes) offered[i] = null
    else wanted[j] = null
    const removal = rowGoes ? `se agota el origen ${i + 1}` : `se satisface el destino ${j + 1}`
    const text = `${reason}: se asignan ${formatAmount(amount)} unidades a ${cellName(cell)}; ${removal}.`
    steps.push({ text, penalties })
  }
  return { alloc, steps }
}

/** Null stands for what has been struck out. */
type Line = (ExactFraction | null)[]
type Pick = { cell: Cell; reason: string; penalties?: InitialStep['penalties'] }

const PICKS = {
  // Cells are listed row by row, so the first is the upper left one of what remains.
  nw: (open: Line[]): Pick => ({ cell: cellsOf(open)[0]!, reason: 'Esquina noroeste de la tabla restante' }),

  mincost(open: Line[], room: (cell: Cell) => ExactFraction): Pick {
    const lowest = least(open.flat())!
    const cheapest = cellsOf(open).filter(([i, j]) => open[i]![j]!.eq(lowest))
    // Among equally cheap cells the one with most room wins. Negating turns the greatest into the
    // least: rooms of 10 and 30 become −10 and −30, and the second is taken.
    const cell = cheapest[indexOfLeast(cheapest.map((cell) => room(cell).neg()))]!
    return { cell, reason: `Celda de menor costo (${formatAmount(lowest)})` }
  },

  vogel(open: Line[]): Pick {
    const columns = open[0]!.map((_, j) => open.map((row) => row[j]!))
    const penalties: [Line, Line] = [open.map(penaltyOf), columns.map(penaltyOf)]
    const largest = greatest(penalties.flat())!
    // Struck lines have a null penalty and never match. If a row and a column share the largest
    // penalty, the row is preferred by the test below.
    const [i, j] = penalties.map((line) => line.findIndex((penalty) => penalty?.eq(largest))) as [
      number,
      number,
    ]
    const [cell, where]: [Cell, string] =
      i >= 0
        ? [[i, indexOfLeast(open[i]!)], `origen ${i + 1}; menor costo de esa fila`]
        : [[indexOfLeast(columns[j]!), j], `destino ${j + 1}; menor costo de esa columna`]
    return { cell, penalties, reason: `Mayor penalización (${formatAmount(largest)}) en el ${where}` }
  },
}

/**
 * Lists the cells not struck out; a cost of 0 still counts, being an object.
 */
const cellsOf = (open: Line[]) =>
  open.flatMap((row, i) => row.flatMap((cost, j): Cell[] => (cost ? [[i, j]] : [])))

/**
 * The difference between the two lowest costs: 3, 7 and 5 give 5 − 3 = 2. With a single open cell
 * its cost is the penalty, and a line wholly struck out gives null.
 */
function penaltyOf(line: Line): ExactFraction | null {
  const cheapest = indexOfLeast(line)
  if (cheapest < 0) return null
  return least(line.filter((_, at) => at !== cheapest))?.sub(line[cheapest]!) ?? line[cheapest]!
}

/*
 * Computes over the cells that meet a criterion. The criterion is parsed once into a predicate,
 * which is then run on each cell of the first range; the chosen values go to a count, or to the
 * shared SUM and MEAN after anything that is not an amount is dropped.
 */
import { toText } from '../values/format.ts'
import { parseCellLiteral } from '../values/literal.ts'
import { isAmount, isMeasure, numericValue } from '../values/measure.ts'
import { COMPARISONS, compareValues } from '../values/operators.ts'
import { type CellValue, collapse, fail, isRange, isSheetError, sound } from '../values/value.ts'
import { aggregate, MEAN, SUM } from './aggregates.ts'
import { rangeOf, type SheetFunction, takes } from './arguments.ts'

export const CONDITIONAL_AGGREGATES = {
  'CONTAR.SI': makeConditionalAggregate((chosen) => chosen.length),
  'SUMAR.SI': makeConditionalAggregate((chosen) => aggregate(SUM, amountsAmong(chosen))),
  'PROMEDIO.SI': makeConditionalAggregate((chosen) =>
    chosen.length
      ? aggregate(MEAN, amountsAmong(chosen))
      : fail('#DIV/0!', 'Ninguna celda cumple el criterio.'),
  ),
}

/** `of` gets, for each cell that meets the criterion, its partner in the third argument or else the cell itself. */
function makeConditionalAggregate(of: (chosen: CellValue[]) => CellValue): SheetFunction {
  return takes(2, 3, ([range, criterion = null, partners = null]) => {
    const { cells } = rangeOf(range)
    // A third argument that is not a range is ignored. Partners go by position, and one beyond the
    // end of a shorter range is null.
    const values = isRange(sound(partners)) ? rangeOf(partners).cells : cells
    const matches = makeCriterion(collapse(criterion))
    return of(cells.flatMap((cell, i) => (matches(cell) ? [values[i] ?? null] : [])))
  })
}

/**
 * An error among the chosen cells fails the whole function; errors in cells not chosen do no harm.
 */
const amountsAmong = (values: CellValue[]) => values.map(sound).filter(isAmount)

/** 5, "sí", ">=10", "<2 cm". A plain number is compared with a measure in the measure's own unit. */
function makeCriterion(criterion: CellValue): (cell: CellValue) => boolean {
  if (isSheetError(criterion)) return () => false
  // The two-character operators come first, or "<=5" would be read as "<" with the operand "=5".
  const [, op = '=', text = ''] = /^(<=|>=|<>|<|>|=)?\s*(.*)$/s.exec(toText(criterion).trim())!
  const operand = isAmount(criterion) ? criterion : parseCellLiteral(text)
  const holds = COMPARISONS[op]!
  return (cell) => {
    if (isAmount(cell) && isAmount(operand)) {
      const order = compareValues(isMeasure(operand) ? cell : numericValue(cell), operand)
      // Values that cannot be compared, such as metres with seconds, count as different: only "<>"
      // holds.
      return isSheetError(order) ? op === '<>' : holds(order)
    }
    // Text knows only equality, without regard to case; "<" and the like never hold for it.
    const isEqual = toText(cell).toLowerCase() === text.toLowerCase()
    return op === '=' ? isEqual : op === '<>' && !isEqual
  }
}

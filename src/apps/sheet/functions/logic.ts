import { collapse, isRange, isSheetError, type SheetValue } from '../values/value.ts'
import { booleanOf, takes, takesAny } from './arguments.ts'

export const LOGIC = {
  SI: takes(2, 3, ([condition, ifTrue, ifFalse = false]) => (booleanOf(condition) ? ifTrue : ifFalse) ?? 0),
  Y: takesAny((args) => conditionsIn(args).every(booleanOf)),
  O: takesAny((args) => conditionsIn(args).some(booleanOf)),
  NO: takes(1, 1, ([x]) => !booleanOf(x)),
  'SI.ERROR': takes(2, 2, ([value = null, alternative = null]) =>
    isSheetError(single(value)) ? alternative : value,
  ),
  ESERROR: takes(1, 1, ([value = null]) => isSheetError(single(value))),
  ESNUMERO: takes(1, 1, ([value = null]) => typeof single(value) === 'number'),
  ESBLANCO: takes(1, 1, ([value = null]) => single(value) === null),
}

const single = (value: SheetValue) => (isRange(value) && value.cells.length > 1 ? value : collapse(value))

/** The empty cells and the titles of a range say neither yes nor no. */
const conditionsIn = (args: readonly SheetValue[]) =>
  args.flatMap((arg) =>
    isRange(arg) ? arg.cells.filter((cell) => cell !== null && typeof cell !== 'string') : [arg],
  )

import { toText } from '../values/format.ts'
import { type CellValue, fail } from '../values/value.ts'
import { booleanOf, numberOf, rangeOf, takes, valueOfArgument } from './arguments.ts'

export const LOOKUP = {
  BUSCARV: takes(3, 4, ([value, table, column, approximate = true]) => {
    const sought = valueOfArgument(value)
    const { cells, width } = rangeOf(table, 'El segundo argumento debe ser una tabla (rango).')
    const c = Math.trunc(numberOf(column))
    if (c < 1 || c > width) fail('#REF!', 'La columna pedida está fuera de la tabla.')
    const keys = cells.filter((_, i) => i % width === 0)
    const row =
      typeof sought === 'number' && booleanOf(approximate) ? lastUpTo(sought, keys) : firstEqual(sought, keys)
    return cells[row * width + c - 1]!
  }),
  INDICE: takes(2, 3, ([range, row, column]) => {
    const { cells, width } = rangeOf(range)
    const [r, c] = [Math.trunc(numberOf(row)), Math.trunc(numberOf(column ?? 1))]
    if (r < 1 || r > cells.length / width || c < 1 || c > width) fail('#REF!', 'Índice fuera del rango.')
    return cells[(r - 1) * width + c - 1]!
  }),
}

function firstEqual(sought: CellValue, keys: readonly CellValue[]): number {
  const text = toText(sought)
  const row = keys.findIndex((key) =>
    typeof key === 'number' && typeof sought === 'number'
      ? key === sought
      : toText(key).toLowerCase() === text.toLowerCase(),
  )
  return row >= 0 ? row : fail('#N/A', `No encontré «${text}» en la primera columna.`)
}

function lastUpTo(sought: number, keys: readonly CellValue[]): number {
  const row = keys.findLastIndex((key) => typeof key === 'number' && key <= sought)
  return row >= 0 ? row : fail('#N/A', `No hay ningún valor menor o igual que ${toText(sought)}.`)
}

import { readNumber } from '../../engines/numeric/formula.ts'

/**
 * Exactly `count` numbers with commas or semicolons between them, perhaps in brackets; else null. Where a semicolon or a
 * comma with a space parts them, or one number is asked for, a comma between digits is a decimal one.
 */
export function readNumbers(
  text: string,
  count: number,
  read: (item: string, index: number) => number | null = readNumber,
): number[] | null {
  const list = text.trim().replace(/^\(([^()]*)\)$/, '$1')
  const items = list.split(count === 1 || WIDE_SEPARATOR.test(list) ? WIDE_SEPARATOR : ',')
  const numbers = items.map((item, index) => read(item, index))
  return numbers.length === count && numbers.every((x) => x !== null) ? numbers : null
}

const WIDE_SEPARATOR = /;|,\s/

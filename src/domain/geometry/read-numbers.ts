import { enclosed } from '../../engines/text/brackets.ts'
import { splitItems } from '../../engines/typed/items.ts'
import { readNumber } from '../../engines/typed/numbers.ts'

/** Exactly `count` numbers of a list, perhaps in parentheses; else null. */
export function readNumbers(
  text: string,
  count: number,
  read: (item: string, index: number) => number | null = (item) => readNumber(item),
): number[] | null {
  const list = enclosed(text.trim()) ?? text
  const numbers = (count === 1 ? [list] : splitItems(list)).map(read)
  return numbers.length === count && numbers.every((x) => x !== null) ? numbers : null
}

import { recognizeClosedForm } from '../../engines/numeric/closed-form.ts'
import { enclosed } from '../../engines/text/brackets.ts'
import { splitItems } from '../../engines/text/items.ts'
import { writeNumber } from '../../engines/text/write-number.ts'
import { readNumber } from '../../engines/typed/numbers.ts'

/** Exactly `count` numbers of a list, perhaps in parentheses and with a name, as the point A(3, 4) is; else null. */
export function readNumbers(
  text: string,
  count: number,
  read: (item: string, index: number) => number | null = (item) => readNumber(item),
): number[] | null {
  const list = enclosed(text.replace(POINT_NAME, '').trim()) ?? text
  const numbers = (count === 1 ? [list] : splitItems(list)).map(read)
  return numbers.length === count && numbers.every((x) => x !== null) ? numbers : null
}

export const readPoint = (text: string) => readNumbers(text, 2) as [number, number] | null

/** Points as books write them: `(0,0), (4,0), (4,3)`, `A(1,5; 2) B(3, 4)`, or `0, 0; 4, 0`. Null when one is none. */
export function readPoints(text: string): [number, number][] | null {
  const named = text.replace(new RegExp(POINT_NAME, 'gu'), '').replace(/\)\s*(?:[-–,]\s*)?(?=\()/g, ');')
  const points = (/^\s*\(/.test(named) ? splitItems(named) : named.split(/[;\n]/))
    .filter((item) => item.trim())
    .map(readPoint)
  return points.every((point) => point !== null) ? points : null
}

/** A point for a field, as `readNumbers` reads it back: -5/3, 2.5. */
export const pointText = (point: readonly number[]): string => point.map(coordinateText).join(', ')

export const pointsText = (points: readonly (readonly number[])[]): string => points.map(pointText).join('; ')

/** A number for a field: -5/3, 2.5, sqrt(2). */
export function coordinateText(x: number): string {
  const decimal = writeNumber(x, { digits: 10 }).typed
  return Number(decimal) === x ? decimal : (recognizeClosedForm(x)?.text ?? decimal)
}

/** The A of A(3, 4) and A = (3, 4), which is no function. */
const POINT_NAME = /(?<![\p{L}\d])\p{Lu}['′₀-₉\d]*\s*=?\s*(?=\()/u

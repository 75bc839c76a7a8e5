import { recognizeClosedForm } from '../../engines/numeric/closed-form.ts'
import { enclosed } from '../../engines/text/brackets.ts'
import { listItems, POINT_NAME, splitItems } from '../../engines/text/items.ts'
import { withoutDoubt } from '../../engines/text/own-numbers.ts'
import { writeNumber } from '../../engines/text/write-number.ts'
import { settleText } from '../../engines/tree/number-marks.ts'
import { readNumber } from '../../engines/typed/numbers.ts'

/**
 * Exactly `count` numbers of a list, perhaps in parentheses and with a name, as the point A(3, 4) is; else null. Those such as 1.500
 * are read by the others, and by what else was `written` in the form.
 */
export function readNumbers(
  text: string,
  count: number,
  read: (item: string, index: number) => number | null = (item) => readNumber(item),
  written: readonly string[] = [],
): number[] | null {
  const items = numberTexts(text, count)
  const numbers = items.map((item, i) => read(settleText(item, [...items, ...written]).text, i))
  return numbers.length === count && numbers.every((x) => x !== null) ? numbers : null
}

/** The numbers of such a list as they were written. */
export const numberTexts = (text: string, count: number): string[] =>
  count === 1 ? [enclosed(text.trim()) ?? text] : listItems(text)

export const readPoint = (text: string) => readNumbers(text, 2) as [number, number] | null

/** Points as books write them: `(0,0), (4,0), (4,3)`, `A(1,5; 2) B(3, 4)`, `[0, 0], [4, 0]`, or `0, 0; 4, 0`. Null when one is none. */
export function readPoints(text: string): [number, number][] | null {
  const written = coordinateTexts(text)
  const points = pointTexts(text).map(
    (point) => readNumbers(point, 2, undefined, written) as [number, number] | null,
  )
  return points.every((point) => point !== null) ? points : null
}

/** The numbers of such points, or of a single one, as they were written. */
export function coordinateTexts(text: string): string[] {
  const points = pointTexts(text).map((point) => numberTexts(point, 2))
  return points.every(({ length }) => length === 2) ? points.flat() : numberTexts(text, 2)
}

function pointTexts(text: string): string[] {
  const round = text.replaceAll('[', '(').replaceAll(']', ')')
  const named = round.replace(new RegExp(POINT_NAME, 'gu'), '').replace(/\)\s*(?:[-–,]\s*)?(?=\()/g, ');')
  const parts = /^\s*\(/.test(named) ? splitItems(named) : named.split(/[;\n]/)
  const points = parts.filter((point) => point.trim())
  // In -3,5; 0; -1; 2 the semicolons part coordinates. In 0,0; 4,0; 4; 3 one is a slip.
  const areCoordinates =
    points.length % 2 === 0 &&
    points.filter((point) => numberTexts(point, 2).length === 1).length > points.length / 2 &&
    !points.some((point) => /[(,]\s|\(/.test(point.trim()))
  return areCoordinates ? points.flatMap((point, i) => (i % 2 ? [] : `${point}; ${points[i + 1]}`)) : points
}

/** A point for a field, as `readNumbers` reads it back: -5/3, 2.5. */
export const pointText = (point: readonly number[]): string => point.map(coordinateText).join(', ')

export const pointsText = (points: readonly (readonly number[])[]): string => points.map(pointText).join('; ')

/** A number for a field: -5/3, 2.5, sqrt(2). */
export function coordinateText(x: number): string {
  const decimal = writeNumber(x, { digits: 10 }).typed
  return Number(decimal) === x ? withoutDoubt(decimal) : (recognizeClosedForm(x)?.text ?? decimal)
}

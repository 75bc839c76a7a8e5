import type { Point } from '../../../domain/geometry/lines.ts'
import { readNumber } from '../../../engines/numeric/formula.ts'

/** Exactly `count` numbers, or null. Commas separate them; in a text with semicolons those do, and a comma is decimal. */
export function parseNumberList(text: string, count: number): number[] | null {
  const numbers = text.split(text.includes(';') ? ';' : ',').map(readNumber)
  return numbers.length === count && numbers.every((value) => value !== null) ? numbers : null
}

export const parsePoint = (text: string) => parseNumberList(text, 2) as [number, number] | null

/** "x, y; x, y; …". Null when one item is no point: without it, another polygon would be measured. */
export function parseVertices(text: string): [number, number][] | null {
  const points = text
    .split(';')
    .filter((item) => item.trim())
    .map(parsePoint)
  return points.every((point) => point !== null) ? points : null
}

export const verticesText = (points: readonly Point[]) => points.map((point) => point.join(', ')).join('; ')

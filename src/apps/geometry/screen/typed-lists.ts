import type { Point } from '../../../domain/geometry/points.ts'
import { readNumbers } from '../../../domain/geometry/read-numbers.ts'

export const parsePoint = (text: string) => readNumbers(text, 2) as [number, number] | null

/** "x, y; x, y; …". Null when one item is no point: without it, another polygon would be measured. */
export function parseVertices(text: string): [number, number][] | null {
  const points = text
    .split(';')
    .filter((item) => item.trim())
    .map(parsePoint)
  return points.every((point) => point !== null) ? points : null
}

export const verticesText = (points: readonly Point[]) => points.map((point) => point.join(', ')).join('; ')

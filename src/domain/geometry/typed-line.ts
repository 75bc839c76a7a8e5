import { readFormula } from '../../engines/numeric/formula.ts'
import { enclosed } from '../../engines/text/brackets.ts'
import { splitItems } from '../../engines/text/items.ts'
import { settleParts } from '../../engines/tree/one-writer.ts'
import { netSum } from './cancellation.ts'
import { parseConicEquation } from './conic-equation.ts'
import { type LineABC, lineAlong, normalizeLine } from './lines.ts'
import type { Point } from './points.ts'
import { numberTexts, readNumbers } from './read-numbers.ts'

/** Reads a line as books write it: as any equation in x and y, with a parameter, or as the coefficients A, B, C. */
export function readTypedLine(text: string): LineABC | null {
  const numbers = readNumbers(text, 3)
  if (numbers) return { A: numbers[0]!, B: numbers[1]!, C: numbers[2]! }
  const line = settleParts(text.replace(/^\s*\p{L}['′₀-₉\d]*\s*[:≡]\s*/u, '')).text
  // (x − 1)/2 = (y + 3)/0 is the way to write a direction with a zero, and no division.
  const flat = line.split('=').map((side) => /^(.*)\/\s*0\s*$/.exec(side)?.[1])
  const equation = parseConicEquation(flat.find(Boolean) ?? line, { allowLinear: true })
  if (!equation.ok) return withParameter(line)
  return equation.linear ? normalizeLine(equation.q.D, equation.q.E, equation.q.F) : null
}

/** The coefficients of such a line as they were written, or else its equation. */
export function lineTexts(text: string): string[] {
  const numbers = numberTexts(text, 3)
  return numbers.length === 3 ? numbers : [text]
}

/** (x, y) = (1, 2) + t(3, 4), or x = 1 + 3t, y = 2 + 4t. */
function withParameter(text: string): LineABC | null {
  const asPoints = /^\s*\(\s*x\s*[,;]\s*y\s*\)\s*=(.*)$/.exec(text)?.[1]
  const sides = asPoints
    ? [0, 1].map((at) => coordinateOf(asPoints, at))
    : /^[\s{]*x\s*=(.*?)[\s,;]+(?:y\s+)?y\s*=([^=]*?)[\s}]*$/s.exec(text)?.slice(1)
  const free = sides?.map((side) => readFormula(side, [], { parameters: 'free' }))
  const names = new Set(free?.flatMap((side) => (side.ok ? side.params : [])))
  if (!free?.every((side) => side.ok) || names.size !== 1) return null
  const [parameter] = names
  const at = (t: number) => free.map((side) => side.bind({ [parameter!]: t })()) as unknown as Point
  const [start, one, far] = [at(0), at(1), at(-3)]
  const along: Point = [netSum(one[0], -start[0]), netSum(one[1], -start[1])]
  const isStraight = along.every((step, i) => netSum(far[i]!, -start[i]!, 3 * step) === 0)
  return isStraight && along.some(Boolean) ? lineAlong(start, along) : null
}

/** One coordinate of a sum of points: the first of (1, 2) + t(3, 4) is (1) + t·(3). */
function coordinateOf(sum: string, at: number): string {
  return sum.replace(/(\p{L}\s*)?(\([^()]*[,;][^()]*\))/gu, (_, factor = '', point: string) => {
    const value = splitItems(enclosed(point) ?? point)[at] ?? ''
    return `${factor}${factor && '·'}(${value})`
  })
}

import { subscriptDigits } from '../../../../engines/tree/scripts.ts'
import type { Point } from '../painters/lines.ts'
import { drawJunction, drawWire, svgText } from './symbols.ts'

/** A longer list is drawn in part, with a note that says so. */
export const MOST_DRAWN = 6

export const drawnNote = (count: number, x: number, y: number) =>
  count > MOST_DRAWN && svgText(x, y, `(se dibujan ${MOST_DRAWN} de ${count})`, { size: 11, weight: 500 })

/** R₁, R₂ … for the places 0, 1 … of a list. */
export const partName = (letter: string, at: number): string => letter + subscriptDigits(at + 1)

export const listNote = (example: string): string =>
  `Separa los valores con «;» o con coma y espacio (${example}): la coma pegada a una cifra es la coma decimal.`

/** The wires of a battery at (x, y): up to `top` and on to `topEnd`; down to `bottom` and on to `bottomEnd`. */
export const batteryWires = (x: number, y: number, [topEnd, top]: Point, [bottomEnd, bottom]: Point) => [
  drawWire(`M${x} ${y - 6}V${top}H${topEnd}`),
  drawWire(`M${x} ${y + 6}V${bottom}H${bottomEnd}`),
]

/** The dots where branches in parallel meet their two rails; the last branch is a mere corner. */
export const railJunctions = (xs: readonly number[], top: number, bottom: number) =>
  xs.slice(0, -1).flatMap((x) => [drawJunction(x, top), drawJunction(x, bottom)])

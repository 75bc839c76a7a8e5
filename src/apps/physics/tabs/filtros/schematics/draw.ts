/*
 * Turns a Diagram, which is only data, into an SVG drawing, and can later rewrite the values in it
 * without drawing again. Drawing reads the wires and parts from their path strings and adds
 * op-amps, junction dots, grounds, notes and the two terminals. Relabelling depends on a class
 * that drawing leaves on the value label of each part, and on those labels keeping the order of
 * `parts`.
 */
import { formatEngineering } from '../../../../../domain/physics/electricity/electric-values.ts'
import { ElementBuilder as h, svgElement as s } from '../../../../../shell/ui/dom.ts'
import type { Point } from '../../../kit/painters/lines.ts'
import { setText } from '../../../kit/readouts.ts'
import {
  applySvgSubscripts,
  drawGround,
  drawOpAmpSymbol,
  drawTerminal,
} from '../../../kit/schematic/active-parts.ts'
import {
  circuitFrame,
  drawCapacitor,
  drawCoil,
  drawJunction,
  drawResistor,
  drawWire,
  stroke,
  svgText,
} from '../../../kit/schematic/symbols.ts'
import type { Part } from '../circuits/branches.ts'
import { UNITS, withIndex } from '../numbers.ts'
import { type Diagram, junctionsOf, linesOf } from './diagram.ts'

/** As wide as its place; where that would make its labels too small to read, it scrolls. `dots` run over the wires. */
export function drawDiagram(
  diagram: Diagram,
  caption: string,
  { ends = ['V_in', 'V_out'], dots = [] as SVGElement[] } = {},
): HTMLElement {
  const { size, wires, parts, input, output, rail, grounds = [], opamps = [], notes = [] } = diagram
  const note = ([x, y]: Point, text: string, color = 'var(--muted)') =>
    svgText(x, y, text, { size: 11, color })
  const svg = circuitFrame(
    ...size,
    `Esquema: ${caption}`,
    wires.match(/M[^M]+/g)!.map(drawWire),
    dots,
    parts.map((part) => {
      // A part must be one straight stroke: its first two points become the ends of the symbol,
      // and their order decides the side of the label.
      const [from, to] = linesOf(part.path)[0] as [Point, Point]
      const symbol = SYMBOLS[part.kind](...from, ...to, {
        name: withIndex(part.name),
        value: valueLabel(part),
      })
      // The last child of a symbol has to be its value label, since relabelDiagram writes new
      // values into what bears this class.
      symbol.lastElementChild!.classList.add('fl-valor')
      return symbol
    }),
    opamps.map(({ at, ...options }) => drawOpAmpSymbol(...at, options)),
    junctionsOf(diagram).map((at) => drawJunction(...at)),
    grounds.map((at) => drawGround(...at)),
    notes.map(({ at, text, color }) => note(at, text, color)),
    [input, output].flatMap(([x, y], at) => [
      drawTerminal(x, y),
      ...(rail ? voltageArrow(x, y, rail, ends[at]!, at ? 1 : -1) : [note([x, y + 17], ends[at]!)]),
    ]),
  )
  // Comes after all texts are in the tree, as names such as R_1 and V_in still carry their
  // underscore until then.
  applySvgSubscripts(svg)
  svg.style.setProperty('--fl-width', `${size[0]}px`)
  return h('.fl-ancho', {}, svg)
}

/** Writes other values into a drawing of the same circuit. */
export function relabelDiagram(drawing: HTMLElement, { parts }: Diagram): void {
  // Matches by position: the new diagram needs as many parts as the drawing, in the same order, or
  // values land on the wrong part.
  for (const [at, label] of drawing.querySelectorAll('.fl-valor').entries())
    setText(label, valueLabel(parts[at]!))
}

const valueLabel = ({ kind, value }: Part) => formatEngineering(value, UNITS[kind], 3)

const SYMBOLS = { R: drawResistor, L: drawCoil, C: drawCapacitor }

/**
 * Points from the rail up to the terminal. With top 60 and bottom 180 the shaft runs from 167 to
 * 84 and the tip is at 76, clear of both terminals. A `side` of −1 puts the label to the left, as
 * for the input, so that it stays outside the circuit.
 */
function voltageArrow(x: number, top: number, bottom: number, label: string, side: 1 | -1): SVGElement[] {
  const color = 'var(--accent)'
  return [
    drawTerminal(x, bottom),
    s('path', { d: `M${x} ${bottom - 13}V${top + 24}m-4 0h8l-4 -8Z`, style: stroke(color, 2, color) }),
    svgText(x + 9 * side, (top + bottom) / 2, label, {
      size: 13.5,
      weight: 700,
      color,
      anchor: side < 0 ? 'end' : 'start',
    }),
  ]
}

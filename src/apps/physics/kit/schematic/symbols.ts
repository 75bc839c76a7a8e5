import './style.css'
import { svgElement as s } from '../../../../shell/ui/dom.ts'
import type { Point } from '../painters/lines.ts'

/** Schematics take their colours from the theme's properties, and so follow it without being drawn again. */
export const WIRE = 'var(--ink)'
export const PAPER = 'var(--surface)'

/** What is written beside a part: its symbol (R₁) and its value. */
export interface PartLabel {
  name?: string
  value?: string
}

export interface PartOptions extends PartLabel {
  /** Where the label stands: −1 is above a part that runs to the right, and right of one that runs down. */
  side?: number
  color?: string
}

/** The root of a drawing, as wide as its container. */
export function circuitFrame(
  width: number,
  height: number,
  label: string,
  ...children: (SVGElement | false | null | (SVGElement | false | null)[])[]
): SVGSVGElement {
  const viewBox = `0 0 ${width} ${height}`
  return s('svg', { class: 'ph-circ', viewBox, role: 'img', 'aria-label': label }, ...children)
}

/** Centred on its place, unless it is anchored by its start or its end. */
export function svgText(
  x: number,
  y: number,
  text: string,
  { size = 13, weight = 600, color = WIRE, anchor = 'middle' } = {},
): SVGTextElement {
  const style = `fill:${color};font:${weight} calc(${size}px * var(--ph-letters,1)) var(--f-ui),sans-serif`
  const place = { x, y, 'text-anchor': anchor, 'dominant-baseline': 'central' }
  return s('text', { ...place, style, class: size < 13 ? 'ph-small' : 'ph-name' }, text)
}

export const drawJunction = (x: number, y: number, r = 3.4): SVGCircleElement =>
  s('circle', { cx: x, cy: y, r, style: `fill:${WIRE}` })

/** Its path is written as in SVG: "M278 58H298". */
export const drawWire = (path: string): SVGGElement => shadowed(path, WIRE, 2.2)

export function drawResistor(x1: number, y1: number, x2: number, y2: number, options: PartOptions = {}) {
  const { color = 'var(--plot-2)' } = options
  const length = Math.hypot(x2 - x1, y2 - y1)
  const body = Math.min(56, 0.62 * length)
  const [lead, height] = [(length - body) / 2, Math.min(8.5, Math.max(4.5, 0.17 * body))]
  const teeth = Array.from({ length: 8 }, (_, at) => [
    lead + ((at + 0.5) * body) / 8,
    at % 2 ? height : -height,
  ])
  const shape =
    length > 0 && shadowed(`M0,0H${lead}L${teeth.join('L')}L${lead + body},0H${length}`, color, 2.6)
  return placePart('ph-zig', [x1, y1], [x2, y2], height + 14, { ...options, color }, [shape])
}

export function drawCoil(x1: number, y1: number, x2: number, y2: number, options: PartOptions = {}) {
  const { color = 'var(--plot-3)' } = options
  const length = Math.hypot(x2 - x1, y2 - y1)
  const r = Math.min(64, 0.66 * length) / 8
  const turns = `a${r},${1.15 * r} 0 0 1 ${2 * r},0`.repeat(4)
  const shape = shadowed(`M0,0H${length / 2 - 4 * r}${turns}H${length}`, color, 2.6)
  return placePart('ph-bobina', [x1, y1], [x2, y2], 1.15 * r + 14, { ...options, color }, [shape])
}

export function drawCapacitor(x1: number, y1: number, x2: number, y2: number, options: PartOptions = {}) {
  const { color = 'var(--plot-4)' } = options
  const length = Math.hypot(x2 - x1, y2 - y1)
  const relief = freshId('placa')
  const plate = (x: number) =>
    [SHADOW, color, `url(#${relief})`].map((fill) => {
      const transform = fill === SHADOW && SHADOW_SHIFT
      return s('rect', {
        x: x - 2.1,
        y: -17,
        width: 4.2,
        height: 34,
        rx: 1.6,
        transform,
        style: `fill:${fill}`,
      })
    })
  const [left, right] = [length / 2 - 5, length / 2 + 5]
  return placePart('ph-condensador', [x1, y1], [x2, y2], 33, { ...options, color }, [
    svgGradient(relief, 'across', { 0: '#ffffff73', 55: '#ffffff00', 100: '#00000040' }),
    shadowed(`M0,0H${left}M${right},0H${length}`, WIRE, 2.2),
    ...plate(left),
    ...plate(right),
  ])
}

/** On an upright wire, with its positive plate on top. The wires end 7 above and below its centre. */
export function drawBattery(x: number, y: number, { label }: { label?: string } = {}): SVGGElement {
  return s(
    'g',
    {},
    s('path', { d: `M${x - 16},${y - 5}h32`, style: stroke(WIRE, 2.6) }),
    s('path', { d: `M${x - 8},${y + 5}h16`, style: stroke(WIRE, 4.2) }),
    svgText(x + 24, y - 12, '+', { size: 15, weight: 700 }),
    svgText(x + 24, y + 13, '−', { size: 15, weight: 700 }),
    label ? svgText(x - 20, y, label, { size: 12, anchor: 'end' }) : null,
  )
}

export function drawAcSource(x: number, y: number, { r = 18, color = 'var(--accent)' } = {}): SVGGElement {
  const [half, rise] = [0.55 * r, 1.6 * 0.42 * r]
  const arch = (height: number) => `c${half / 3},${height} ${(2 * half) / 3},${height} ${half},0`
  return s(
    'g',
    { class: 'ph-fuente-ac' },
    drawDial(x, y, r, 2.4),
    s('path', { d: `M${x - half},${y}${arch(-rise)}${arch(rise)}`, style: stroke(color, 2.4) }),
    svgText(x + 9, y - r - 9, '+', { size: 12, weight: 700, color: 'var(--muted)' }),
  )
}

/** Its reading stands below it, or above it where `side` is −1. */
export function drawAmmeter(x: number, y: number, side = 1) {
  const r = 13
  const reading = svgText(x, y + side * (r + 13), '', { size: 12, color: 'var(--plot-1)' })
  return {
    g: s(
      'g',
      { class: 'ph-amperimetro' },
      drawDial(x, y, r, 2),
      svgText(x, y, 'A', { weight: 700 }),
      reading,
    ),
    lee(text: string) {
      if (reading.textContent !== text) reading.textContent = text
    },
  }
}

export type SwitchPosition = 'A' | 'B'

/** A blade from the pivot to one of two contacts; at first to A. */
export function drawSwitch(pivot: Point, A: Point, B: Point) {
  const blade = s('line', { x1: pivot[0], y1: pivot[1], 'stroke-width': 3, 'stroke-linecap': 'round' })
  function pon(position: SwitchPosition) {
    const [x, y] = position === 'B' ? B : A
    blade.setAttribute('x2', String(x))
    blade.setAttribute('y2', String(y))
  }
  pon('A')
  const g = s(
    'g',
    { class: 'ph-conmutador' },
    s('circle', { class: 'ph-reach', cx: (pivot[0] + A[0] + B[0]) / 3, cy: pivot[1], r: 32 }),
    blade,
    [A, B].map(([cx, cy]) => s('circle', { cx, cy, r: 3.6, style: stroke(WIRE, 1.8, PAPER) })),
    drawJunction(...pivot, 4),
  )
  return { g, pon }
}

/** The style of a line with round ends. */
export const stroke = (color: string, width: number, fill = 'none'): string =>
  `fill:${fill};stroke:${color};stroke-width:${width};stroke-linecap:round;stroke-linejoin:round`

/** Ids are shared by the whole page, so each drawing needs its own. */
export const freshId = (role: string): string => `ph-${role}-${++lastId}`
let lastId = 0

/** The colours stand under their place, in per cent. */
export function svgGradient(id: string, direction: 'across' | 'down', stops: Record<number, string>) {
  return s(
    'linearGradient',
    { id, x2: Number(direction === 'across'), y2: Number(direction === 'down') },
    Object.entries(stops).map(([place, color]) => s('stop', { offset: `${place}%`, 'stop-color': color })),
  )
}

const SHADOW = 'rgba(0,0,0,0.16)'
const SHADOW_SHIFT = 'translate(0.8 1.4)'

const shadowed = (d: string, color: string, width: number) =>
  s(
    'g',
    {},
    s('path', { d, transform: SHADOW_SHIFT, style: stroke(SHADOW, 4) }),
    s('path', { d, style: stroke(color, width) }),
  )

const drawDial = (cx: number, cy: number, r: number, width: number) => [
  s('circle', { cx, cy, r, transform: SHADOW_SHIFT, fill: SHADOW }),
  s('circle', { cx, cy, r, style: stroke(WIRE, width, PAPER) }),
]

/** Lays a shape that was built along the x axis between two points, with its label `clearance` away from the line. */
function placePart(
  className: string,
  [x1, y1]: Point,
  [x2, y2]: Point,
  clearance: number,
  { name, value, side = -1, color }: PartOptions,
  shape: (SVGElement | false)[],
): SVGGElement {
  const angle = Math.atan2(y2 - y1, x2 - x1)
  const [nx, ny] = [-side * Math.sin(angle), side * Math.cos(angle)]
  // Beside a steep part a centred text would lie on it: there it begins at the part and runs away from it.
  const anchor = nx > 0.4 ? 'start' : nx < -0.4 ? 'end' : 'middle'
  const shift = name && value ? 8 : 0
  const away = clearance + (shift / 2) * Math.abs(ny) - (anchor === 'middle' ? 0 : 9 * nx * nx)
  const [x, y] = [(x1 + x2) / 2 + away * nx, (y1 + y2) / 2 + away * ny]
  return s(
    'g',
    { class: className },
    s('g', { transform: `translate(${x1} ${y1}) rotate(${(angle * 180) / Math.PI})` }, shape),
    name ? svgText(x, y - shift, name, { weight: 700, color, anchor }) : null,
    value ? svgText(x, y + shift, value, { size: 12, weight: 500, anchor }) : null,
  )
}

/** The symbols of circuits with op-amps. */
import type { Waveform } from '../../../../domain/physics/electricity/signal.ts'
import { svgElement as s } from '../../../../shell/ui/dom.ts'
import type { Point } from '../painters/lines.ts'
import { drawWire, PAPER, stroke, svgText, WIRE } from './symbols.ts'

/** Its inputs are at (x, y ∓ 22), the inverting one above unless `plusAbove`; its output is at (x + 84, y). */
export function drawOpAmpSymbol(x: number, y: number, { plusAbove = false, name = '' } = {}): SVGGElement {
  const small = { size: 10.5, weight: 500, color: 'var(--muted)' }
  const sign = (text: string, above: boolean) =>
    svgText(x + 11, y + (above ? -22 : 22), text, { size: 15, weight: 700 })
  return s(
    'g',
    { class: 'oa-opamp' },
    s('path', {
      d: `M${x},${y - 46}l84,46l-84,46Z`,
      style: `${stroke(WIRE, 2.4)};fill:var(--oa-body, var(--surface-2))`,
    }),
    sign('+', plusAbove),
    sign('−', !plusAbove),
    // Where there are several, their names take the place of the supply leads.
    name
      ? svgText(x + 35, y + 1, name, { size: 12, weight: 700, color: 'var(--muted)' })
      : [
          s('path', { d: `M${x + 42},${y - 23}v-14M${x + 42},${y + 23}v14`, style: stroke(WIRE, 1.6) }),
          svgText(x + 42, y - 44, '+Vcc', small),
          svgText(x + 42, y + 45, '−Vcc', small),
        ],
  )
}

/** From its anode to its cathode, along a level wire. */
export function drawDiode(
  x1: number,
  y: number,
  x2: number,
  _y2: number,
  { name = '', side = -1, color = 'var(--plot-5)' } = {},
): SVGGElement {
  const [middle, way] = [(x1 + x2) / 2, Math.sign(x2 - x1)]
  const [back, tip] = [middle - 10 * way, middle + 10 * way]
  return s(
    'g',
    { class: 'oa-diodo' },
    drawWire(`M${x1} ${y}H${x2}`),
    s('path', {
      d: `M${back},${y - 10}L${tip},${y}L${back},${y + 10}ZM${tip},${y - 10}v20`,
      style: `${stroke(WIRE, 2.2)};fill:var(--oa-body, ${PAPER})`,
    }),
    svgText(middle, y + 22 * side * way, name, { weight: 700, color }),
  )
}

const GLYPHS: Record<Waveform | 'current', string> = {
  seno: 'm-9,0c3,-9 6,-9 9,0c3,9 6,9 9,0',
  cuadrada: 'm-9,5v-10h9v10h9v-10',
  triangular: 'm-9,0l4.5,-6l9,12l4.5,-6',
  continua: 'm-8,-3h16m-16,6h2m5,0h2m5,0h2',
  current: 'm-9,0h18m-6,-5l6,5l-6,5',
}

/** A generator that feeds (x + 16, y), with its return to ground. */
export function drawSignalSource(
  x: number,
  y: number,
  glyph: keyof typeof GLYPHS,
  label: string,
  color: string,
): SVGGElement {
  return s(
    'g',
    {},
    drawWire(`M${x - 16} ${y}H${x - 32}V${y + 8}`),
    drawGround(x - 32, y + 8),
    s('circle', { cx: x, cy: y, r: 16, style: `${stroke(WIRE, 2.4)};fill:${PAPER}` }),
    s('path', { d: `M${x},${y}${GLYPHS[glyph]}`, style: stroke(color, 2.2) }),
    glyph !== 'current' && svgText(x + 22, y + 12, '+', { size: 12 }),
    svgText(x, y + 28, label, { color, weight: 700 }),
  )
}

export const drawGround = (x: number, y: number): SVGElement =>
  s('path', { d: `M${x},${y}v6m-11,0h22m-18,5h14m-10,5h6`, style: stroke(WIRE, 2.2) })

export const drawTerminal = (x: number, y: number): SVGElement =>
  s('circle', { cx: x, cy: y, r: 4.2, style: `${stroke(WIRE, 2)};fill:${PAPER}` })

/** A dot on a wire, with its channel's name at `dx`, `dy` from it and a place for the reading under that. */
export function drawProbe([x, y]: Point, [dx, dy]: Point, name: string, color: string) {
  const reading = svgText(x + dx, y + dy + 14, '', { size: 12, color })
  const g = s(
    'g',
    { style: `fill:${color};pointer-events:none` },
    s('circle', { cx: x, cy: y, r: 7, opacity: 0.22 }),
    s('circle', { cx: x, cy: y, r: 3.8 }),
    svgText(x + dx, y + dy, name, { size: 12, weight: 800, color }),
    reading,
  )
  return { g, reading }
}

/** Dots over a wire. `flow` takes the current as a part of the largest, and how long it has flowed since the last call. */
export function drawCurrentWire(points: readonly Point[]) {
  const g = s('path', {
    d: `M${points.join('L')}`,
    'aria-hidden': 'true',
    style: `${stroke('var(--plot-1)', 5)};stroke-dasharray:0 13;pointer-events:none`,
  })
  let travelled = 0
  return {
    g,
    flow(share: number, seconds: number) {
      const clamped = Math.max(-1, Math.min(1, share))
      travelled = (travelled + (90 * clamped * seconds || 0)) % 1300
      g.style.strokeDashoffset = `${-travelled}`
      g.style.opacity = Number.isNaN(share) ? '0' : `${0.25 + 0.75 * Math.abs(clamped)}`
    },
  }
}

/** Lowers what follows the underscore in texts like R_f. */
export function applySvgSubscripts(root: SVGElement): void {
  for (const text of root.querySelectorAll('text')) {
    const [, head, index, rest] = /^(.*?)_(\S+)(.*)$/.exec(text.textContent) ?? []
    if (index)
      text.replaceChildren(
        head!,
        s('tspan', { dy: '0.3em', 'font-size': '0.74em' }, index),
        s('tspan', { dy: '-0.222em' }, rest),
      )
  }
}

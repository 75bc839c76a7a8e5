/*
 * Draws three resistors as an SVG triangle or star on the same fixed nodes, so that both networks
 * can be compared side by side. The keys of the network do the work: they tell its kind, name the
 * resistors and give the nodes each one joins, whose coordinates come from NODES. The node discs
 * come after the resistors in the frame, so they cover the ends of the lines.
 */
import { formatEngineering } from '../../../../domain/physics/electricity/electric-values.ts'
import type { Delta, Wye } from '../../../../domain/physics/electricity/resistor-networks.ts'
import { svgElement as s } from '../../../../shell/ui/dom.ts'
import {
  circuitFrame,
  drawJunction,
  drawResistor,
  PAPER,
  stroke,
  svgText,
} from '../../kit/schematic/symbols.ts'

/** The triangle or the star between the same three nodes. The one that was worked out is highlighted. */
export function drawDeltaWye(network: Delta | Wye, isResult: boolean): SVGSVGElement {
  const isDelta = 'ab' in network
  const name = isDelta ? 'Triángulo (Δ)' : 'Estrella (Y)'
  const resistors = Object.entries(network).map(([nodes, R]) => {
    // Splits a key into its two ends: `ab` joins a and b, while the star's `c` becomes `nc` and
    // joins the centre to c.
    const [from, to] = [...(isDelta ? nodes : `n${nodes}`)] as [Node, Node]
    const label = { name: `R${nodes}`, value: formatEngineering(R, 'Ω'), side: nodes === 'c' ? -1 : 1 }
    return drawResistor(...NODES[from], ...NODES[to], label)
  })
  const [muted, accent] = ['var(--muted)', 'var(--accent)']
  const drawing = circuitFrame(
    320,
    240,
    `${name} entre los nudos a, b y c`,
    svgText(14, 18, `${name} · ${isResult ? 'resultado' : 'dato'}`, {
      weight: 700,
      anchor: 'start',
      color: isResult ? accent : muted,
    }),
    resistors,
    !isDelta && [
      drawJunction(...NODES.n, 4.2),
      svgText(NODES.n[0] + 14, NODES.n[1] - 8, 'n', { weight: 700, color: muted }),
    ],
    (['a', 'b', 'c'] as const).flatMap((node) => [
      s('circle', { cx: NODES[node][0], cy: NODES[node][1], r: 9, style: stroke(PAPER, 2, accent) }),
      svgText(...NODES[node], node, { size: 12, weight: 700, color: PAPER }),
    ]),
  )
  drawing.classList.toggle('is-active', isResult)
  return drawing
}

type Node = 'a' | 'b' | 'c' | 'n'
/**
 * Positions within the frame of 320 by 240; `n` is used only by the star.
 */
const NODES: Record<Node, [x: number, y: number]> = {
  a: [160, 46],
  b: [66, 194],
  c: [254, 194],
  n: [160, 140],
}

/*
 * Turns a finished layout into an SVG group and repaints parts of it as a run proceeds. The shapes
 * are built once; afterwards the returned object changes only attributes of the node groups and
 * outlines and the contents of the glow and badge groups. Its state is the last marks given and
 * the highlighted id, and paint combines the two for one node. An outline has no stroke attribute
 * until paint has run on it, so a new drawing needs a call to mark, if only with empty marks,
 * before its boxes get borders.
 */
import { readCssVar, type SvgAttributes, svgElement as svg } from '../../shell/ui/dom.ts'
import { BEVEL, type Box, LINE_HEIGHT, SLANT } from './boxes.ts'
import type { FlowNode, FlowNodeType } from './graph.ts'
import type { FlowLayout, RoutedEdge } from './layout.ts'

/** What a run has left on the drawing. */
export interface FlowMarks {
  /**
   * Ids of nodes to fade: opacity 0.38, or 0.7 for the one that is highlighted.
   */
  dim?: ReadonlySet<string>
  dashed?: ReadonlySet<string>
  /**
   * Id of the node outlined in the bad colour, which wins over the highlight's colour but not over
   * its width.
   */
  error?: string | null
  /** The arrows for which it holds glow. */
  path?: (edge: RoutedEdge) => boolean
  badges?: ReadonlyMap<string, { text: string; title?: string }>
}

export interface FlowDrawing {
  el: SVGElement
  /**
   * The colour laid behind the text and the boxes; flowchartSvg fills its paper with the same one.
   */
  background: string
  /**
   * Replaces all earlier marks: a field left out clears what it showed before.
   */
  mark(marks: FlowMarks): void
  /** Outlines one node, or none. Keeps the marks. */
  highlight(id: string | null): void
}

/** Draws in the theme's present colours. All of its look is in attributes, so that a copy looks the same in a file. */
export function drawFlowchart({ nodes, edges }: FlowLayout): FlowDrawing {
  const [ink, muted, accent, good, bad] = ['--ink', '--muted', '--accent', '--good', '--bad'].map(readCssVar)
  const background = readCssVar('--plot-bg') || readCssVar('--lcd-bg')
  // A marker inside a hidden drawing is not painted, so no two drawings may share one.
  const arrowId = `flow-arrow-${drawingsMade++}`
  // Marker sizes count in stroke widths, so on a line of 1.4 the head is 7 × 1.4 = 9.8 pixels
  // long. With refX 9 its tip goes one viewBox unit past the end of the line.
  const arrowHead = svg(
    'marker',
    {
      id: arrowId,
      viewBox: '0 0 10 10',
      refX: 9,
      refY: 5,
      markerWidth: 7,
      markerHeight: 7,
      orient: 'auto-start-reverse',
    },
    svg('path', { d: 'M0,0 L10,5 L0,10 Z', fill: muted }),
  )
  const lines = { fill: 'none', 'stroke-linejoin': 'round' }
  const small = { 'font-size': 10.5, 'font-weight': 600 }
  // The stroke is painted before the fill, so it forms a rim that keeps letters readable where an
  // arrow runs behind them.
  const halo = { stroke: background, 'stroke-width': 3, 'paint-order': 'stroke' }
  // Empty until mark fills it. The opacity belongs to the group, so glowing paths that overlap do
  // not grow darker where they meet.
  const glow = svg('g', {
    ...lines,
    class: 'flow-glow',
    stroke: good,
    'stroke-width': 6,
    opacity: 0.3,
    'stroke-linecap': 'round',
    'aria-hidden': true,
  })
  const badges = svg('g', { ...small, ...halo, class: 'flow-badges', fill: good, 'text-anchor': 'end' })
  const arrows = edges.map((edge) => svg('path', { d: pathOf(edge), 'marker-end': `url(#${arrowId})` }))
  const labels = edges.flatMap(({ label, labelPos, labelAnchor }) => {
    // The layout sets labelPos to null for an edge without a label, so past this check `label` is
    // there.
    if (!labelPos) return []
    const fill = label === 'Sí' ? good : label === 'No' ? bad : muted
    return svg('text', { x: labelPos[0], y: labelPos[1], 'text-anchor': labelAnchor, fill }, label!)
  })
  // Types that COLORS leaves out, and variables that are empty, fall back to the muted colour.
  const drawn = new Map(
    nodes.map((node) => [
      node.id,
      drawNode(node, readCssVar(COLORS[node.type] ?? '--muted') || muted!, background),
    ]),
  )
  // Later children are painted over earlier ones: glow under arrows, then labels, then boxes, with
  // the badges on top.
  const el = svg(
    'g',
    { 'font-family': readCssVar('--f-mono') || 'monospace' },
    svg('defs', {}, arrowHead),
    glow,
    svg('g', { ...lines, stroke: muted, 'stroke-width': 1.4 }, ...arrows),
    svg('g', { ...small, ...halo }, ...labels),
    svg(
      'g',
      { 'font-size': 12, fill: ink, 'text-anchor': 'middle' },
      ...[...drawn.values()].map(({ group }) => group),
    ),
    badges,
  )

  let marks: FlowMarks = {}
  let highlighted: string | null = null
  // Derives a node's whole look from `marks` and `highlighted`, so both must be updated before it
  // is called. A node that is both in error and highlighted gets the bad colour at width 3.2. Null
  // and unknown ids are ignored.
  function paint(id: string | null) {
    const node = id !== null && drawn.get(id)
    if (!node) return
    const isError = id === marks.error
    const isChosen = id === highlighted
    node.group.setAttribute('opacity', marks.dim?.has(id) ? (isChosen ? '0.7' : '0.38') : '1')
    node.outline.setAttribute('stroke', isError ? bad! : isChosen ? accent! : node.color)
    node.outline.setAttribute('stroke-width', isChosen ? '3.2' : isError ? '3' : '1.6')
    node.outline.setAttribute(
      'stroke-dasharray',
      node.type === 'jump' || marks.dashed?.has(id) ? '4 3' : 'none',
    )
  }

  return {
    el,
    background,
    mark(given) {
      marks = given
      for (const id of drawn.keys()) paint(id)
      glow.replaceChildren(
        ...edges.filter((edge) => marks.path?.(edge)).map((edge) => svg('path', { d: pathOf(edge) })),
      )
      badges.replaceChildren(
        ...nodes.flatMap(({ id, x, y, w, h }) => {
          const badge = marks.badges?.get(id)
          // The badge ends near the top right corner: a box of 80 × 30 centred on (100, 50) has
          // its text end at (138, 31).
          const at = { x: x + w / 2 - 2, y: y - h / 2 - 4 }
          return badge ? svg('g', {}, svg('title', {}, badge.title ?? ''), svg('text', at, badge.text)) : []
        }),
      )
    },
    highlight(id) {
      // The old node is repainted after `highlighted` has changed; otherwise it would keep its
      // highlight.
      const before = highlighted
      highlighted = id
      paint(before)
      paint(id)
    },
  }
}

let drawingsMade = 0

const COLORS: Partial<Record<FlowNodeType, string>> = {
  start: '--accent',
  end: '--accent',
  decision: '--plot-5',
  loop: '--plot-4',
  io: '--plot-3',
  call: '--plot-1',
  return: '--plot-2',
  def: '--plot-6',
}

/**
 * For example, (10, 20) and (10, 35.26) become "M10.0,20.0 L10.0,35.3".
 */
const pathOf = ({ points }: RoutedEdge) =>
  points.map(([x, y], at) => `${at ? 'L' : 'M'}${x.toFixed(1)},${y.toFixed(1)}`).join(' ')

function drawNode(node: FlowNode & Box, color: string, background: string) {
  const { id, type, label, line, endLine, x, y, w, h } = node
  const tint = { fill: color, 'fill-opacity': type === 'process' ? 0.06 : 0.14 }
  const outline = shapeOf(node, { ...tint, class: 'flow-outline' })
  // Two upright lines, 8 pixels in from either side, which only a call box shows.
  const bars = [x - w / 2 + 8, x + w / 2 - 8].map((at) => `M${at},${y - h / 2} v${h}`).join(' ')
  // Centres the block of lines on y: two lines stand at −8 and +8, three at −16, 0 and +16.
  const texts = label
    .split('\n')
    .map((text, at, { length }) =>
      svg('text', { x, y: y + (at - (length - 1) / 2) * LINE_HEIGHT, 'dominant-baseline': 'central' }, text),
    )
  const group = svg(
    'g',
    { class: 'flow-node', tabindex: 0, role: 'button', 'aria-label': label, 'data-id': id },
    svg('title', {}, line ? `Línea ${line}${endLine && endLine !== line ? `–${endLine}` : ''}` : label),
    // Hides the arrows that pass behind it.
    shapeOf(node, { fill: background }),
    outline,
    ...(type === 'call' ? [svg('path', { d: bars, stroke: color, 'stroke-width': 1.4 })] : []),
    ...texts,
  )
  return { group, outline, color, type }
}

/**
 * These outlines must agree with rightBoundary in boxes.ts, which works out points on them from
 * the same BEVEL and SLANT.
 */
function shapeOf({ type, x, y, w, h }: FlowNode & Box, look: SvgAttributes): SVGElement {
  const [left, right, top, bottom] = [x - w / 2, x + w / 2, y - h / 2, y + h / 2]
  const polygon = (...points: number[]) => svg('polygon', { ...look, points: points.join(' ') })
  if (type === 'decision') return polygon(x, top, right, y, x, bottom, left, y)
  if (type === 'io') return polygon(left + SLANT, top, right, top, right - SLANT, bottom, left, bottom)
  if (type === 'loop') {
    const [from, to] = [left + BEVEL, right - BEVEL]
    return polygon(from, top, to, top, right, y, to, bottom, from, bottom, left, y)
  }
  // A radius of half the height makes the ends of the box semicircles.
  const radii: Partial<Record<FlowNodeType, number>> = { start: h / 2, end: h / 2, return: 10, jump: 6 }
  return svg('rect', { ...look, x: left, y: top, width: w, height: h, rx: radii[type] ?? 3 })
}

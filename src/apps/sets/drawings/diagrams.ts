/** Relations and functions as nodes and arrows. Each drawing grows with its elements, and scrolls. */
import { svgElement as svg } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { Pair } from '../algebra/relations.ts'

type Point = [x: number, y: number]

const RADIUS = 13

/** The elements stand on a circle, clockwise from the top. */
export function drawRelationGraph(labels: string[], pairs: Pair[]): HTMLElement {
  // Gives each element about 58 units of the rim: 12 elements need 12 · 58 / 2π ≈ 111, while up to
  // five fall back on 55.
  const ring = Math.max(55, (labels.length * 58) / (2 * Math.PI))
  const centre: Point = [ring + 44, ring + 44]
  const at = labels.map((_, i) => {
    const angle = (2 * Math.PI * i) / labels.length
    return plus(centre, [Math.sin(angle), -Math.cos(angle)], ring)
  })
  const related = new Set(pairs.map(String))
  const edge = ([a, b]: Pair) => {
    const [from, to] = [at[a]!, at[b]!]
    const along = direction(a === b ? centre : from, to)
    // A quarter turn of along. It flips with the direction of the arrow, so that a pair and its
    // reverse bend to opposite sides.
    const across: Point = [-along[1], along[0]]
    if (a === b) {
      const point = (out: number, side: number) => plus(plus(from, along, out), across, side)
      return arrow(`M${point(12, 6)}C${point(43, 18)} ${point(43, -18)} ${point(14, -6)}`)
    }
    // On a crowded ring, a straight arrow would graze the nodes that it skips.
    const middle = plus(from, along, length(from, to) / 2)
    // The cap at the distance to the centre keeps the control point from passing it.
    const inwards = labels.length > 8 ? Math.min(0.3 * length(from, to), length(middle, centre)) : 0
    const control = plus(
      plus(middle, direction(middle, centre), inwards),
      across,
      related.has(`${b},${a}`) ? 12 : 0,
    )
    // Both ends are cut back to the rim of their nodes, aimed at the control point because a
    // quadratic curve leaves and arrives along that line. The 2 extra units leave a gap at the
    // target.
    return arrow(
      `M${plus(from, direction(from, control), RADIUS)}Q${control} ${plus(to, direction(to, control), RADIUS + 2)}`,
    )
  }
  return drawing(
    'Grafo dirigido de la relación',
    [2 * centre[0], 2 * centre[1]],
    [...pairs.map(edge), ...labels.map((label, i) => node(label, at[i]!))],
  )
}

/** `markOf` gives the style class of an element. */
export function drawHasseDiagram(
  labels: string[],
  cover: Pair[],
  markOf: (element: number) => string,
): HTMLElement {
  const levelOf: number[] = []
  // The longest chain below an element, kept in levelOf once found. For the divisors of 12, 1 is
  // at 0, 2 and 3 at 1, 4 and 6 at 2, and 12 at 3. The cover must have no cycle, or the recursion
  // would not end.
  const level = (b: number): number => {
    levelOf[b] ??= Math.max(0, ...cover.filter((pair) => pair[1] === b).map(([a]) => level(a) + 1))
    return levelOf[b]
  }
  // An edge gets a place of its own in each level that it crosses, and so never runs through a node.
  const places = labels.map((_, element) => ({ level: level(element), x: 0 }))
  // With 2, 3, 4, 5 and 60 ordered by divisibility, 5 is at level 0 and 60 at level 2, so their
  // edge gets one place at level 1.
  const chains = cover.map(([a, b]) => [
    places[a]!,
    ...Array.from({ length: level(b) - level(a) - 1 }, (_, k) => ({ level: level(a) + k + 1, x: 0 })),
    places[b]!,
  ])
  // The Set drops repeats by identity: an element's place is shared by its edges, while the places
  // inside an edge are its own.
  const all = [...new Set([...places, ...chains.flat()])]
  const rows = Array.from({ length: Math.max(...levelOf) + 1 }, (_, k) =>
    all.filter((place) => place.level === k),
  )
  const steps = chains.flatMap((chain) => chain.slice(1).map((upper, k) => [chain[k]!, upper] as const))
  const spread = (row: typeof all) => {
    for (const [rank, place] of row.entries()) place.x = (rank + 1) / (row.length + 1)
  }
  rows.forEach(spread)
  // Four sweeps to reduce crossings. With own 1 the rows are taken upwards and a place looks at
  // its lower neighbours; with 0 they go down and it looks at the upper ones. A row is ordered by
  // the mean x of those neighbours, which the sweep has just settled.
  for (const own of [1, 0, 1, 0]) {
    for (const row of own ? rows : rows.toReversed()) {
      const pull = (place: (typeof all)[number]) => {
        const neighbours = steps.filter((step) => step[own] === place).map((step) => step[1 - own]!.x)
        return neighbours.length ? neighbours.reduce((sum, x) => sum + x) / neighbours.length : place.x
      }
      const pulls = new Map(row.map((place) => [place, pull(place)]))
      spread(row.sort((one, other) => pulls.get(one)! - pulls.get(other)!))
    }
  }
  const size: Point = [
    Math.max(280, 36 * (1 + Math.max(...rows.map(({ length }) => length)))),
    64 * rows.length - 20,
  ]
  // Level 0 lies at the bottom; the centres of the lowest and the highest row are both 22 units
  // from an edge of the drawing.
  const pointOf = ({ level, x }: (typeof all)[number], rise = 0): Point => [
    x * size[0],
    size[1] - 22 - 64 * level - rise,
  ]
  // Each place gives a point below and one above it. Dropping the first and the last makes the
  // line start on top of the lower node and end under the upper one.
  return drawing('Diagrama de Hasse', size, [
    ...chains.map((chain) =>
      svg('polyline', {
        class: 'st-edge',
        points: chain
          .flatMap((place) => [pointOf(place, -RADIUS), pointOf(place, RADIUS)])
          .slice(1, -1)
          .join(' '),
      }),
    ),
    ...labels.map((label, element) => node(label, pointOf(places[element]!), markOf(element))),
  ])
}

/** Arrows from the left column to the right one, whose places from `inside` on lie outside B. */
export function drawSagittalDiagram(
  left: string[],
  right: string[],
  pairs: Pair[],
  inside: number,
): HTMLElement {
  const height = 28 * Math.max(left.length, right.length) + 72
  // Rows are 28 apart around the middle, and places outside B drop 14 more to clear the oval. The
  // right column is known by identity, so the two columns must be separate arrays.
  const yOf = (column: string[], at: number) =>
    height / 2 + 10 + (at - (column.length - 1) / 2) * 28 + (column === right && at >= inside ? 14 : 0)
  const half = Math.max(
    40,
    16 + 3.4 * Math.max(...[...left, ...right].map((label) => Math.min(label.length, 24))),
  )
  // The oval encloses only the first count places. The sign of dot puts the dots on the side that
  // faces the other column, with the labels behind them.
  const side = (column: string[], count: number, x: number, name: string, dot: number) => [
    svg('rect', {
      class: 'st-oval',
      x: x - half,
      y: yOf(column, 0) - 20,
      width: 2 * half,
      height: 28 * count + 12,
      rx: 30,
    }),
    svg('text', { class: 'st-set-label', x, y: yOf(column, 0) - 26 }, name),
    ...column.flatMap((label, at) => [
      svg('circle', { class: 'st-dot', cx: x + dot, cy: yOf(column, at), r: 3.5 }),
      svg(
        'text',
        {
          x: x + dot - 10 * Math.sign(dot),
          y: yOf(column, at) + 4,
          'text-anchor': dot > 0 ? 'end' : 'start',
        },
        label.slice(0, 24),
      ),
    ]),
  ]
  const [from, to] = [2 * half - 10, 2 * half + 130]
  return drawing(
    'Diagrama sagital',
    [4 * half + 120, height],
    [
      ...side(left, left.length, half + 4, 'A', half - 18),
      ...side(right, inside, 3 * half + 116, 'B', 18 - half),
      ...pairs.map(([a, b]) => {
        const [y0, y1] = [yOf(left, a), yOf(right, b)]
        return arrow(`M${from} ${y0}C${from + 60} ${y0} ${to - 60} ${y1} ${to - 2} ${y1}`, b >= inside)
      }),
    ],
  )
}

/**
 * Numbers the arrowheads: url(#…) looks through the whole document, so two drawings must not share
 * an id.
 */
let drawings = 0

function drawing(label: string, [width, height]: Point, parts: SVGElement[]): HTMLElement {
  const id = `st-head-${drawings++}`
  const head = svg(
    'marker',
    { id, viewBox: '0 0 8 8', refX: 7, refY: 4, markerWidth: 6, markerHeight: 6, orient: 'auto' },
    svg('path', { class: 'st-dot', d: 'M0 0L8 4L0 8Z' }),
  )
  const style = `--width: ${width}px; --head: url(#${id})`
  return h(
    '.lgk-scroll',
    {},
    svg(
      'svg',
      { class: 'st-diagram', viewBox: `0 0 ${width} ${height}`, style, role: 'img', 'aria-label': label },
      head,
      parts,
    ),
  )
}

const arrow = (d: string, isBad = false) =>
  svg('path', { class: `st-edge st-arrow${isBad ? ' is-bad' : ''}`, d })

/**
 * Labels of more than three characters are squeezed to 24 units to fit the circle, 26 wide; the
 * title keeps the whole text.
 */
const node = (label: string, [x, y]: Point, cls = '') =>
  svg(
    'g',
    { class: `st-node ${cls}`, transform: `translate(${x} ${y})` },
    svg('title', {}, label),
    svg('circle', { r: RADIUS }),
    svg(
      'text',
      {
        y: 4,
        'text-anchor': 'middle',
        ...(label.length > 3 && { textLength: 24, lengthAdjust: 'spacingAndGlyphs' }),
      },
      label,
    ),
  )

const plus = ([x, y]: Point, [dx, dy]: Point, times: number): Point => [x + times * dx, y + times * dy]
const length = (from: Point, to: Point) => Math.hypot(to[0] - from[0], to[1] - from[1])
/**
 * A unit vector, or zero when the points coincide, as the fallback to 1 avoids dividing by zero.
 */
const direction = (from: Point, to: Point) => plus([0, 0], plus(to, from, -1), 1 / (length(from, to) || 1))

/*
 * Draws a Venn diagram in which a region is a number whose bit i tells whether it lies inside set
 * i. That number indexes the marks, the buttons and the places of the labels, so the list of
 * regions must run from 0 upwards without gaps. Clicks on the drawing and on the buttons both end
 * in onRegion, while the marks change only through select. They start without being hidden, so a
 * first call of select belongs to setting up.
 */
import { svgElement as svg } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { allRegions, isInside, regionLabel } from '../algebra/regions.ts'

/**
 * The order of names fixes the bits: with names A and B, a shaded region 1 is inside A and outside
 * B.
 */
export interface VennRequest {
  names: string[]
  shaded: number[]
  /** What is written in a region, and what its tooltip adds. */
  labelOf(region: number): { text: string; more: string }
  onRegion(region: number): void
}

/** A diagram of one to four sets. `select` marks the chosen regions in place. */
export function drawVennDiagram({ names, shaded, labelOf, onRegion }: VennRequest) {
  const shapes = SHAPES[names.length - 1]!
  const id = `st-venn-${drawings++}`
  // Wraps the universe in one clip per set, inside or outside it, so that what remains visible is
  // the region. Region 1 of two sets is clipped to the first and to the outside of the second.
  const paint = (region: number, cls: string) =>
    shapes.reduce<SVGElement>(
      (inner, _, i) => svg('g', { 'clip-path': `url(#${id}-${i}-${isInside(region, i)})` }, inner),
      svg('rect', { ...UNIVERSE, class: cls }),
    )
  const regions = allRegions(names.length)
  const marks = regions.map((region) => paint(region, 'st-select'))
  // Hidden from assistive technology, since the buttons name the regions. In the false clips, the
  // even-odd rule cuts the outline out of the full rectangle.
  const drawing = svg(
    'svg',
    { viewBox: `0 0 ${WIDTH} ${HEIGHT}`, 'aria-hidden': 'true' },
    shapes.flatMap((shape, i) => [
      svg('clipPath', { id: `${id}-${i}-true` }, svg('path', { d: outline(shape) })),
      svg(
        'clipPath',
        { id: `${id}-${i}-false` },
        svg('path', { d: `M0 0H${WIDTH}V${HEIGHT}H0Z${outline(shape)}`, 'clip-rule': 'evenodd' }),
      ),
    ]),
    svg('rect', { ...UNIVERSE, class: 'st-universe' }),
    shaded.map((region) => paint(region, 'st-shade')),
    marks,
    shapes.map((shape, i) =>
      svg(
        'g',
        { style: `color: var(--plot-${i + 1})` },
        svg('path', { class: 'st-outline', d: outline(shape) }),
        svg('text', { class: 'st-set-label', x: shape.label[0], y: shape.label[1] }, names[i]),
      ),
    ),
    svg('text', { class: 'st-set-label', x: 16, y: 21 }, 'U'),
  )
  drawing.addEventListener('click', ({ clientX, clientY }) => {
    // Both axes are scaled by the width, which holds while the drawing keeps the proportions of
    // its viewBox.
    const { left, top, width } = drawing.getBoundingClientRect()
    onRegion(regionAt(shapes, ((clientX - left) * WIDTH) / width, ((clientY - top) * WIDTH) / width))
  })
  const buttons = placeRegions(shapes).map(({ x, y }, region) => {
    const [name, { text, more }] = [regionLabel(region, names), labelOf(region)]
    const style = { left: `${(100 * x) / WIDTH}%`, top: `${(100 * y) / HEIGHT}%` }
    return h(
      'button',
      { type: 'button', 'aria-label': name, title: name + more, style, onclick: () => onRegion(region) },
      text,
    )
  })
  return {
    el: h(
      '.st-venn',
      { role: 'group', 'aria-label': `Diagrama de Venn de ${names.join(', ')}`, 'data-sets': names.length },
      drawing,
      h('div', {}, buttons),
    ),
    select(chosen: ReadonlySet<number>) {
      for (const region of regions) {
        marks[region]!.style.display = chosen.has(region) ? '' : 'none'
        buttons[region]!.ariaPressed = String(chosen.has(region))
      }
    },
  }
}

let drawings = 0

const [WIDTH, HEIGHT] = [400, 290]
const UNIVERSE = { x: 4, y: 4, width: WIDTH - 8, height: HEIGHT - 8, rx: 8 }

/** An ellipse turned clockwise by `rot` radians, and where its name stands. */
type Shape = ReturnType<typeof ellipse>

const ellipse = (cx: number, cy: number, label: [number, number], rx: number, ry = rx, rot = 0) => ({
  cx,
  cy,
  rx,
  ry,
  rot,
  label,
})

/** Four circles cannot make sixteen regions. */
const SHAPES = [
  [ellipse(200, 148, [110, 50], 105)],
  [ellipse(150, 148, [62, 60], 98), ellipse(250, 148, [338, 60], 98)],
  [ellipse(160, 118, [82, 52], 84), ellipse(240, 118, [318, 52], 84), ellipse(200, 188, [284, 262], 84)],
  [
    ellipse(165, 165, [24, 56], 175, 73, 0.57),
    ellipse(214, 129, [62, 28], 175, 73, 0.57),
    ellipse(186, 129, [338, 28], 175, 73, -0.57),
    ellipse(235, 165, [376, 56], 175, 73, -0.57),
  ],
]

/**
 * Two half ellipses, because an arc whose start and end coincide draws nothing.
 */
function outline({ cx, cy, rx, ry, rot }: Shape): string {
  const [dx, dy] = [rx * Math.cos(rot), rx * Math.sin(rot)]
  const arc = `A${rx} ${ry} ${(rot * 180) / Math.PI} 1 0`
  return `M${cx - dx} ${cy - dy}${arc} ${cx + dx} ${cy + dy}${arc} ${cx - dx} ${cy - dy}Z`
}

/** 0 at the centre, 1 on the outline. */
function distance({ cx, cy, rx, ry, rot }: Shape, x: number, y: number): number {
  // Turning the point back by rot puts it on the ellipse's own axes. For the single circle of
  // radius 105 about (200, 148), the point (305, 148) gives 1.
  const [dx, dy, cos, sin] = [x - cx, y - cy, Math.cos(rot), Math.sin(rot)]
  return Math.hypot((dx * cos + dy * sin) / rx, (dy * cos - dx * sin) / ry)
}

/**
 * In the diagram of two sets, (200, 148) is inside both and gives 1 | 2 = 3, while (10, 10) gives
 * 0.
 */
const regionAt = (shapes: Shape[], x: number, y: number) =>
  shapes.reduce((region, shape, i) => region | (Number(distance(shape, x, y) <= 1) << i), 0)

/**
 * Keyed by the identity of an entry of SHAPES, so the search runs once for each number of sets.
 */
const placements = new Map<Shape[], { x: number; y: number; room: number }[]>()

/** In each region, the point that is furthest from all outlines and names. */
function placeRegions(shapes: Shape[]) {
  if (placements.has(shapes)) return placements.get(shapes)!
  const best = allRegions(shapes.length).map(() => ({ x: 0, y: 0, room: -1 }))
  for (let x = 6; x < WIDTH; x += 4) {
    for (let y = 6; y < HEIGHT; y += 4) {
      // Names keep 14 units clear and the frame 4. The distance to an outline is estimated with
      // the shorter half-axis, which does not overstate it for a tilted ellipse; [16, 16] stands
      // for the U.
      const room = Math.min(
        ...[x, y, WIDTH - x, HEIGHT - y].map((toEdge) => toEdge - 4),
        ...shapes.map((shape) => Math.abs(distance(shape, x, y) - 1) * shape.ry),
        ...[[16, 16], ...shapes.map(({ label }) => label)].map(
          ([lx, ly]) => Math.hypot(x - lx!, y - ly!) - 14,
        ),
      )
      const region = regionAt(shapes, x, y)
      // Room starts at −1, so that even a point with none to spare can be taken; of equal points
      // the first stays.
      if (room > best[region]!.room) best[region] = { x, y, room }
    }
  }
  placements.set(shapes, best)
  return best
}

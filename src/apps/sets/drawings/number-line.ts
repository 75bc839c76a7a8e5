/*
 * Draws sets of real numbers as segments over one shared axis. The finite ends of all rows are
 * collected first and given places between x = 86 and 308; the rows then look their ends up among
 * those places, so equal ends line up from row to row. Infinite ends go to fixed places outside
 * that range.
 */
import { svgElement as svg } from '../../../kit/frames/kit/kit-frame.ts'
import { type Endpoint, finiteEnds, type RealSet } from '../algebra/real-sets.ts'

/** A row for each set, over one axis. The last row is the result. */
export function drawNumberLine(rows: { name: string; pieces: RealSet }[]): SVGElement {
  const ends = finiteEnds(...rows.map(({ pieces }) => pieces))
  // Without finite ends, as for ℝ or ∅ alone, both are 0. The halving further down keeps the
  // difference of two huge ends from overflowing to infinity.
  const [first = 0, last = 0] = [ends[0]?.v, ends.at(-1)?.v]
  // Ends that would fall on one another are set apart: their order matters more than their distances.
  const toScale = ends.map(({ v }) => (last > first ? (v / 2 - first / 2) / (last / 2 - first / 2) : 0.5))
  // Ends 0, 1 and 100 have a gap of 0.01, so they are spread evenly to 86, 197 and 308 and the
  // drawing says «sin escala». A single end is never crowded and stands at 197.
  const isCrowded = toScale.some((place, at) => at && place - toScale[at - 1]! < 0.05)
  const places = ends.map((_, at) => 86 + 222 * (isCrowded ? at / (ends.length - 1) : toScale[at]!))
  const xOf = ({ v }: Endpoint) => {
    const nearest = ends.reduce(
      (best, end, at) => (Math.abs(end.v - v) < Math.abs(ends[best]!.v - v) ? at : best),
      0,
    )
    return Number.isFinite(v) ? places[nearest]! : v < 0 ? 44 : 350
  }
  const axis = 14 + 26 * rows.length
  // A finite end is a circle, closed or open; an infinite one is an arrowhead at 44 or 350,
  // whatever its closed flag says.
  const mark = (end: Endpoint, isClosed: boolean) =>
    Number.isFinite(end.v)
      ? svg('circle', { class: isClosed ? 'st-end is-closed' : 'st-end', cx: xOf(end), r: 4.5 })
      : svg('path', { class: 'st-seg', d: end.v < 0 ? 'M52 -5L44 0L52 5' : 'M342 -5L350 0L342 5' })
  return svg(
    'svg',
    {
      class: 'lgk-svg st-line',
      viewBox: `0 0 360 ${axis + 34}`,
      width: 480,
      role: 'img',
      'aria-label': 'Recta numérica',
    },
    svg('line', { class: 'st-edge', x1: 40, x2: 356, y1: axis, y2: axis }),
    ends.flatMap(({ s }, at) => [
      svg('line', { class: 'st-guide', x1: places[at], x2: places[at], y1: 10, y2: axis + 4 }),
      svg('text', { x: places[at], y: axis + (at % 2 ? 27 : 16), 'text-anchor': 'middle' }, s),
    ]),
    isCrowded && svg('text', { class: 'st-guide', x: 4, y: axis + 30 }, 'sin escala'),
    rows.map(({ name, pieces }, at) =>
      svg(
        'g',
        {
          transform: `translate(0 ${23 + 26 * at})`,
          style: `color: var(${at === rows.length - 1 ? '--accent' : '--muted'})`,
        },
        svg('text', { x: 4, y: 4 }, name.length > 6 ? `${name.slice(0, 5)}…` : name),
        pieces.flatMap(({ lo, hi, loC, hiC }) => [
          svg('line', { class: 'st-seg', x1: xOf(lo), x2: xOf(hi) }),
          mark(lo, loC),
          mark(hi, hiC),
        ]),
      ),
    ),
  )
}

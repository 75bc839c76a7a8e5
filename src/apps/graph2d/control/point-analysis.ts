/*
 * Answers a question about roots, extrema or intersections of a function with marks to draw, a
 * message and an x to jump to. `runPointAnalysis` picks an entry of `SEARCHES`, runs its search
 * over every stretch of the view under one time limit, and sorts what was found by distance from
 * the cursor. The nearest mark leads the message and gives the jump. Remarks travel beside the
 * marks, so a function that is zero along a whole span can be told of without any mark.
 */
import { findLandmarks } from '../../../engines/numeric/analysis/landmarks.ts'
import { roundingAt } from '../../../engines/numeric/rounding.ts'
import { formatAtScale, formatValueAtScale } from '../../../kit/plot/ticks.ts'
import { type Branch, branchIntervals, piecewiseEndpoints } from '../geometry/branches.ts'
import { extremeEnds, findExtrema } from '../geometry/minimum.ts'
import type { Point } from '../geometry/polylines.ts'
import { type Timed, TOO_COSTLY, withinTime } from '../geometry/time-limit.ts'

type OfX = (x: number) => number

export type PointKind = 'root' | 'extremum' | 'intersection'

export interface Mark extends Point {
  label: string
}

export interface PointQuestion {
  f: OfX
  branches?: readonly Branch[]
  /** The other visible functions. */
  others: { label: string; f: OfX }[]
  /** The view, cut into stretches of x in each of which pixels are about evenly spread. */
  stretches: [number, number][]
  /**
   * An x in the units of `f`; nearness is judged by x alone, whatever the height of a mark.
   */
  cursor: number
  /** Pixels per unit around a point. */
  scalesAt(point: Point): Point
}

/** The marks in the view, what is said of the one nearest to the cursor, and where that is. */
export function runPointAnalysis(
  kind: PointKind,
  question: PointQuestion,
): { marks: Mark[]; message: string; jump?: number } {
  if (kind === 'intersection' && !question.others.length) {
    return { marks: [], message: 'Añade otra función para buscar intersecciones.' }
  }
  const { search, none, say } = SEARCHES[kind]
  // One limit covers all stretches together. When it gives no result, nothing partial is shown.
  const found = withinTime((timed) =>
    question.stretches.flatMap((stretch) => search(question, stretch, timed)),
  )
  if (!found) return { marks: [], message: TOO_COSTLY }
  const distance = ({ x }: Point) => Math.abs(x - question.cursor)
  const marks = found
    .flatMap((finding) => finding.marks)
    .sort((one, other) => distance(one) - distance(other))
  // Several stretches may bring the same remark; the first one is enough. Without marks it takes
  // the place of `none`.
  const remark = found.find((finding) => finding.remark)?.remark
  const [nearest] = marks
  if (!nearest) return { marks, message: remark ?? none }
  // The scales are asked for at the mark itself, so the number of digits can differ from mark to
  // mark.
  const place = (mark: Mark) => {
    const scales = question.scalesAt(mark)
    const y = formatValueAtScale(mark.y, 100 * scales.y, roundingAt(question.f, mark.x))
    return [formatAtScale(mark.x, 100 * scales.x), y] as const
  }
  // Who asks where curves cross, or for the extrema of a stretch, wants to know every place.
  const isListed = kind === 'intersection' || (kind === 'extremum' && question.branches)
  // Labels are repeated in the list just when they differ, as with a maximum among minima or
  // crossings with two functions.
  const isMixed = marks.some(({ label }) => label !== nearest.label)
  // Up to three more marks are listed. Of six crossings, the nearest leads, three follow and an
  // ellipsis stands for the rest; with four there is no ellipsis. An unlisted kind gets the empty
  // `slice(1, 1)`.
  const others = marks
    .slice(1, isListed ? 4 : 1)
    .map((mark) => `${isMixed ? `${mark.label.replace('∩ ', '')}: ` : ''}(${place(mark).join(', ')})`)
  const also = others.length > 0 && `también ${others.join(', ')}${marks.length > 4 ? '…' : ''}`
  const message = [say(nearest.label, ...place(nearest), marks.length), also, remark]
    .filter(Boolean)
    .join(' · ')
  // The marks are sorted by now, so the 30 that are kept are those nearest to the cursor; the
  // count in the message is still the full one.
  return { marks: marks.slice(0, 30), message, jump: nearest.x }
}

interface Finding {
  marks: Mark[]
  /** What the marks alone would leave untold. */
  remark?: string
}

/**
 * `none` serves when there is neither a mark nor a remark; `say` needs at least one mark.
 */
interface Search {
  search(question: PointQuestion, stretch: [number, number], timed: Timed): Finding[]
  none: string
  say(label: string, x: string, y: string, count: number): string
}

/**
 * Serves roots and intersections alike: without `minus` the marks lie on y = 0, otherwise on the
 * curve of `f`. Coinciding along a span outranks an incomplete search, as there is room for one
 * remark.
 */
function meetings(
  f: OfX,
  minus: OfX | undefined,
  [a, b]: [number, number],
  label: string,
  alike: string,
): Finding {
  const { roots, zeroSpans, zeroThroughout, complete } = findLandmarks(f, a, b, { minus })
  const remark =
    zeroThroughout || zeroSpans.length
      ? alike
      : complete
        ? undefined
        : 'La búsqueda quedó incompleta: acerca la vista.'
  return { marks: roots.map((x) => ({ x, y: minus ? f(x) : 0, label })), remark }
}

/** As the marks in the plane are labelled. */
const [MAXIMUM, MINIMUM] = ['máx', 'mín']

const SEARCHES: Record<PointKind, Search> = {
  root: {
    search: ({ f }, stretch, timed) => [
      meetings(timed(f), undefined, stretch, 'raíz', 'La función vale 0 en todo un tramo.'),
    ],
    none: 'Sin raíces en la vista.',
    say: (_label, x, _y, count) => `Raíz: x = ${x}${count > 1 ? `  (${count} en la vista)` : ''}`,
  },
  extremum: {
    search({ f, branches = [] }, [a, b], timed) {
      // Ends of branches are tried as extrema separately from those `findExtrema` gives. The last
      // argument of `extremeEnds` shrinks with the stretch: from 0 to 20 it is 0.01.
      const ends = piecewiseEndpoints(branchIntervals(branches, a, b, timed), a, b).dots
      const found = [...findExtrema(timed(f), a, b), ...extremeEnds(f, ends, (b - a) / 2000)]
      return [{ marks: found.map(({ x, y, type }) => ({ x, y, label: type === 'max' ? MAXIMUM : MINIMUM })) }]
    },
    none: 'Sin extremos locales en la vista.',
    say: (label, x, y) => `${label === MAXIMUM ? 'Máximo' : 'Mínimo'}: (${x}, ${y})`,
  },
  intersection: {
    // One finding for each other function, so each can carry its own label and remark.
    search: ({ f, others }, stretch, timed) =>
      others.map(({ label, f: g }) =>
        meetings(timed(f), g, stretch, `∩ ${label}`, `Coincide con ${label} en todo un tramo.`),
      ),
    none: 'Sin intersecciones en la vista.',
    // Cuts off the sign and the blank that `search` put before the name: «∩ g» becomes «g».
    // `runPointAnalysis` strips the same prefix from the listed marks, so a change of it has to be
    // made in all three places.
    say: (label, x, y) => `Intersección ${label.slice(2)}: (${x}, ${y})`,
  },
}

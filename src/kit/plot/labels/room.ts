import { clamp } from '../../../engines/numeric/clamp.ts'

/** A place of the sheet, in pixels; y grows downwards. */
export type Point = readonly [x: number, y: number]

export type Pen = Pick<CanvasPath, 'moveTo' | 'lineTo'>

export interface Box {
  left: number
  top: number
  right: number
  bottom: number
}

/** What a text needs, and where it is read as the name of what it names. */
export interface Wish {
  width: number
  height: number
  /** What it names: one place, or several that serve, such as points along a curve, the best one first. */
  at: readonly Point[]
  /** From there to the text. */
  gap: number
  /** The side on which it best stands, such as [1, −1] for the upper right; [0, 0] lays it over its place. */
  side: Point
  /** How far beyond the gap it may go for a free place; 0 leaves it no other side either. */
  reach: number
  /** What it may lie on before it is better left out. A text without a limit may be pushed in from the edge too. */
  patience: number
  /** A line will lead from it to what it names, so it may stand nearer to other things. */
  isLed?: boolean
}

export interface Place extends Box {
  /** Which of all the places it was; the next painting tries it first, so that nothing flickers while things move. */
  choice: number
  /** What speaks against it: the way there, and what lies under it. */
  cost: number
  /** The one of the wish's places that it names. */
  named: Point
}

/**
 * The room of one drawing. Whoever asks first chooses first. A text never touches another one, nor leaves the sheet; it
 * keeps off marks and lines as long as there is a place nearby, and finds none rather than a bad one.
 */
export class LabelRoom {
  private readonly columns: number
  private readonly cells: Uint8Array
  private readonly taken: Box[] = []
  private readonly marks: Box[] = []
  private readonly kept: { box: Box; price: number }[] = []

  constructor(
    readonly width: number,
    readonly height: number,
  ) {
    this.columns = Math.ceil(width / CELL) + 1
    this.cells = new Uint8Array(this.columns * (Math.ceil(height / CELL) + 1))
  }

  /** A line that texts would rather not cross. */
  line([x0, y0]: Point, [x1, y1]: Point): void {
    // After a long zoom a line has millions of pixels outside the sheet.
    let [from, to] = [0, 1]
    for (const [start, along, end] of [
      [x0, x1 - x0, this.width],
      [y0, y1 - y0, this.height],
    ] as const) {
      if (along) {
        const [a, b] = [-start / along, (end - start) / along]
        from = Math.max(from, Math.min(a, b))
        to = Math.min(to, Math.max(a, b))
      } else if (!(start >= 0 && start <= end)) return
    }
    if (!(to >= from)) return
    const steps = Math.ceil((Math.hypot(x1 - x0, y1 - y0) * (to - from)) / (0.75 * CELL))
    for (let step = 0; step <= steps; step++) {
      const part = from + ((to - from) * step) / (steps || 1)
      const column = Math.floor((x0 + (x1 - x0) * part) / CELL)
      const row = Math.floor((y0 + (y1 - y0) * part) / CELL)
      this.cells[row * this.columns + column] = 1
    }
  }

  path(points: readonly Point[]): void {
    for (let i = 1; i < points.length; i++) this.line(points[i - 1]!, points[i]!)
  }

  /** A pen that tells of the lines that it draws. */
  penOver(pen: Pen): Pen {
    let last: Point = [Number.NaN, 0]
    return {
      moveTo: (x, y) => {
        last = [x, y]
        pen.moveTo(x, y)
      },
      lineTo: (x, y) => {
        this.line(last, [x, y])
        last = [x, y]
        pen.lineTo(x, y)
      },
    }
  }

  /** A point or a body that texts keep clear of. Of a cloud of points only the first hundreds are looked at singly. */
  mark([x, y]: Point, radius: number): void {
    if (!(x > -radius && y > -radius && x < this.width + radius && y < this.height + radius)) return
    const box = { left: x - radius, top: y - radius, right: x + radius, bottom: y + radius }
    if (this.marks.length < 300) this.marks.push(box)
    else this.line([box.left, y], [box.right, y])
  }

  /** A text or a control that stands there in any case. */
  occupy(box: Box): void {
    this.taken.push(box)
  }

  /** A place with texts of its own, such as a dial or the numbers of an axis. Those that can move pay for standing there. */
  keep(box: Box, price = Number.POSITIVE_INFINITY): void {
    this.kept.push({ box, price })
  }

  isFree([x, y]: Point): boolean {
    return !this.taken.some((box) => overlap(box, { left: x, right: x, top: y, bottom: y }, APART))
  }

  /** The best place, which is taken from then on. */
  take(wish: Wish, before?: number): Place | undefined {
    const place = this.find(wish, before)
    if (place) this.occupy(place)
    return place
  }

  /** A text leaves its last place only for one that is better by `steady`. */
  find(wish: Wish, before?: number, steady = 3): Place | undefined {
    let best: Place | undefined
    let least = wish.patience
    const look = (anchor: number, offset: number, bonus = 0) => {
      const place = this.boxAt(wish, anchor, offset)
      if (!place) return
      const named = wish.at[anchor]!
      const cost =
        costOf(anchor, offset) + place.swing / 3 + place.strain + this.crossed(place, named, wish) - bonus
      if (!(cost < least)) return
      least = cost
      best = { ...place, cost, named, choice: anchor * OFFSETS.length + offset }
    }
    if (before !== undefined && before < wish.at.length * OFFSETS.length)
      look(Math.floor(before / OFFSETS.length), before % OFFSETS.length, steady)
    for (let anchor = 0; anchor < wish.at.length; anchor++) {
      for (let offset = 0; offset < OFFSETS.length && costOf(anchor, offset) < least; offset++) {
        const { away, turn } = OFFSETS[offset]!
        if (wish.reach ? away <= wish.reach : !away && !turn) look(anchor, offset)
      }
    }
    return best
  }

  private boxAt({ at, width, height, gap, side, reach, patience }: Wish, anchor: number, offset: number) {
    const [x, y] = at[anchor]!
    if (!(x >= 0 && y >= 0 && x <= this.width && y <= this.height)) return
    const { away, turn } = OFFSETS[offset]!
    // On the other side of a wide arc a text would name something else.
    const swing = Math.max(0, gap - 12) * 2 * Math.sin((Math.abs(turn) * Math.PI) / 8)
    if (swing > reach) return
    const isOver = !side[0] && !side[1]
    let [middle, centre, distance] = [x, y, 0]
    if (!gap) {
      // Without a gap the place is that of the text itself, which moves as it is.
      if (turn && !away) return
      const angle = (turn * Math.PI) / 4
      middle += (side[0] * width) / 2 + away * Math.sin(angle)
      centre += (side[1] * height) / 2 - away * Math.cos(angle)
    } else if (!isOver || away || turn) {
      const angle = (isOver ? -Math.PI / 2 : Math.atan2(side[1], side[0])) + (turn * Math.PI) / 4
      const [right, down] = [Math.cos(angle), Math.sin(angle)]
      distance = gap + away
      // Of a text that stands aslant, the nearest corner is so far away; of one above or beside, the whole side.
      middle += right * distance + (width / 2) * clamp(Math.SQRT2 * right, -1, 1)
      centre += down * distance + (height / 2) * clamp(Math.SQRT2 * down, -1, 1)
    }
    const left = clamp(middle - width / 2, EDGE, this.width - width - EDGE)
    const top = clamp(centre - height / 2, EDGE, this.height - height - EDGE)
    const box = { left, top, right: left + width, bottom: top + height }
    if (left < 0 || top < 0) return
    const strain = Math.hypot(left + width / 2 - middle, top + height / 2 - centre) / 8
    // Pushed in from the edge, it may have come to lie on what it names; the number of an axis would name another place.
    const isOff = distance && overlap(box, { left: x, right: x, top: y, bottom: y }, 0.6 * gap)
    if ((isOff ? strain > 0.01 : !reach && strain > NUDGE) && patience < Number.POSITIVE_INFINITY) return
    // The lines of a legend stand closer to each other than what finds its place by itself.
    const apart = patience < Number.POSITIVE_INFINITY ? APART : 0
    for (const other of this.taken) if (overlap(box, other, apart)) return
    return { ...box, strain, swing }
  }

  /** How much lies under a text, and whether it would be read as the name of something else. */
  private crossed(box: Box, named: Point, { reach, isLed }: Wish): number {
    let sum = 0
    const away = reach && !isLed ? distanceTo(box, named) - 1 : 0
    for (const mark of this.marks) {
      const distance = distanceTo(box, [(mark.left + mark.right) / 2, (mark.top + mark.bottom) / 2])
      if (overlap(box, mark, 1)) sum += distance > (mark.right - mark.left) / 2 + 2 ? CORNER : UNDER
      else if (distance < away) sum += NEARER
    }
    if (reach) for (const { box: other, price } of this.kept) if (overlap(box, other, 1)) sum += price
    let lines = 0
    const cellOf = (place: number) => Math.max(0, Math.floor(place / CELL))
    const [first, last] = [cellOf(box.left - AIR), cellOf(box.right + AIR)]
    for (let row = cellOf(box.top - AIR); row <= cellOf(box.bottom + AIR); row++) {
      for (let column = first; column <= last; column++) lines += this.cells[row * this.columns + column]!
    }
    // A line across a text leaves it legible; one along it strikes it out.
    return sum + lines + lines ** 2 / 8
  }
}

const CELL = 4
/** From one text to the next, and to the edge of the sheet. */
const APART = 4
const EDGE = 2
/** From a text to a line. */
const AIR = 1.5
/** So little of it lets the number of an axis still stand at its mark. */
const NUDGE = 0.5
/** What a mark costs that lies under a text, which no text can afford, however steady, or nearer to it than what it names. */
const UNDER = 100
const NEARER = 8
/** What it costs to nestle against a dot, which leaves the corners of its square free. */
const CORNER = 3

/** Sides and distances, from the one that was asked for to the farthest and most contrary one. */
const OFFSETS = [0, 5, 11, 18, 27, 38, 52, 70, 92, 120]
  .flatMap((away) => [0, 1, -1, 2, -2, 3, -3, 4].map((turn) => ({ away, turn })))
  .map((offset) => ({ ...offset, cost: offset.away / 3 + offset.away ** 2 / 120 + 0.4 * offset.turn ** 2 }))
  .sort((a, b) => a.cost - b.cost)

const costOf = (anchor: number, offset: number) => anchor / 2 + OFFSETS[offset]!.cost

const overlap = (a: Box, b: Box, gap: number) =>
  a.left < b.right + gap && b.left < a.right + gap && a.top < b.bottom + gap && b.top < a.bottom + gap

export const distanceTo = ({ left, top, right, bottom }: Box, [x, y]: Point) =>
  Math.hypot(Math.max(left - x, 0, x - right), Math.max(top - y, 0, y - bottom))

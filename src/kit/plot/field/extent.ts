import type { FieldView } from './layers.ts'

type Span = FieldView['x']

/**
 * The part of the plane that a field plot shows. What was asked for stays apart from what is shown, which follows from
 * it and the size of the canvas: turning a phone to and fro widens nothing. With `equal`, both axes have one scale, and
 * more is shown on one of them. A step that leads where there is nothing to see is not taken: the result is false.
 */
export class FieldExtent {
  width = 300
  height = 200
  private asked: FieldView

  constructor(
    first: FieldView,
    private readonly equal: boolean,
  ) {
    this.asked = copy(first)
  }

  setSize(width: number, height: number): void {
    Object.assign(this, { width, height })
  }

  shown(): FieldView {
    const { asked, width, height } = this
    if (!this.equal) return copy(asked)
    const perPixel = Math.max(lengthOf(asked.x) / width, lengthOf(asked.y) / height)
    return { x: about(middle(asked.x), perPixel * width), y: about(middle(asked.y), perPixel * height) }
  }

  show(next: FieldView): boolean {
    const isSeen = [next.x, next.y].every(hasRoom)
    if (isSeen) this.asked = copy(next)
    return isSeen
  }

  /** Moves the content with a drag of (dx, dy) pixels. */
  pan(dx: number, dy: number): boolean {
    const { x, y } = this.shown()
    const [right, up] = [(-dx * lengthOf(x)) / this.width, (dy * lengthOf(y)) / this.height]
    return this.show({ x: shift(this.asked.x, right), y: shift(this.asked.y, up) })
  }

  /** Shows more (above 1) or less about a point of the canvas, which is its centre when none is given. */
  zoom(factor: number, px = this.width / 2, py = this.height / 2): boolean {
    const { x, y } = this.shown()
    const scale = ([from, to]: Span, still: number): Span => [
      still + (from - still) * factor,
      still + (to - still) * factor,
    ]
    return this.show({
      x: scale(this.asked.x, x[0] + (lengthOf(x) * px) / this.width),
      y: scale(this.asked.y, y[1] - (lengthOf(y) * py) / this.height),
    })
  }
}

const copy = ({ x, y }: FieldView): FieldView => ({ x: [...x], y: [...y] })
const lengthOf = ([from, to]: Span) => to - from
const middle = ([from, to]: Span) => (from + to) / 2
const about = (centre: number, length: number): Span => [centre - length / 2, centre + length / 2]
const shift = ([from, to]: Span, by: number): Span => [from + by, to + by]

/** Doubles end where a span is too small beside its centre; far beyond 10¹² there is nothing to see. */
const hasRoom = (span: Span) =>
  lengthOf(span) >= 1e-12 * Math.max(1, Math.abs(middle(span))) && lengthOf(span) <= 1e12

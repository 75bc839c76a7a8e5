/** What an app keeps of a view, and gives back with `assign`. */
export interface ViewportState {
  /** The world point in the centre. */
  cx: number
  cy: number
  /** Pixels per world unit. */
  sx: number
  sy: number
}

/** Which part of the plane a drawing shows, and how it lies on the canvas. Lengths are CSS pixels; screen y grows downwards. */
export class Viewport implements ViewportState {
  cx: number
  cy: number
  sx: number
  sy: number
  width: number
  height: number

  constructor({ cx = 0, cy = 0, sx = 40, sy = 40, width = 800, height = 600 }: Partial<Viewport> = {}) {
    this.cx = cx
    this.cy = cy
    this.sx = fittedScale(sx)
    this.sy = fittedScale(sy)
    this.width = width
    this.height = height
  }

  setSize(width: number, height: number): void {
    this.width = width
    this.height = height
  }

  toScreenX(x: number): number {
    return this.width / 2 + (x - this.cx) * this.sx
  }
  toScreenY(y: number): number {
    return this.height / 2 - (y - this.cy) * this.sy
  }
  toWorldX(px: number): number {
    return this.cx + (px - this.width / 2) / this.sx
  }
  toWorldY(py: number): number {
    return this.cy - (py - this.height / 2) / this.sy
  }

  get xmin(): number {
    return this.toWorldX(0)
  }
  get xmax(): number {
    return this.toWorldX(this.width)
  }
  get ymin(): number {
    return this.toWorldY(this.height)
  }
  get ymax(): number {
    return this.toWorldY(0)
  }

  bounds() {
    const { xmin, xmax, ymin, ymax, width, height } = this
    return { xmin, xmax, ymin, ymax, width, height }
  }

  /** Moves the content with a drag of (dx, dy) pixels. */
  pan(dx: number, dy: number): void {
    this.cx -= dx / this.sx
    this.cy += dy / this.sy
  }

  /** Zooms in by the factors; the world point under (px, py) stays there. */
  zoomAt(px: number, py: number, fx: number, fy = fx): void {
    const [x, y] = [this.toWorldX(px), this.toWorldY(py)]
    this.sx = holdScale(this.sx * fx, this.sx)
    this.sy = holdScale(this.sy * fy, this.sy)
    this.cx = x - (px - this.width / 2) / this.sx
    this.cy = y + (py - this.height / 2) / this.sy
  }

  /**
   * Stretches one axis and keeps the world coordinate `world` at the screen coordinate `px`.
   * A scale that is not positive, from a drag across the origin, changes nothing.
   */
  setAxisScale(axis: 'x' | 'y', scale: number, world: number, px: number): void {
    if (!(scale > 0)) return
    if (axis === 'x') {
      this.sx = holdScale(scale, this.sx)
      this.cx = world - (px - this.width / 2) / this.sx
    } else {
      this.sy = holdScale(scale, this.sy)
      this.cy = world + (px - this.height / 2) / this.sy
    }
  }

  /** The origin in the centre and `unitsAcross` units from side to side. */
  reset(unitsAcross = 20): void {
    this.cx = 0
    this.cy = 0
    this.sx = this.sy = holdScale((this.width || 800) / unitsAcross)
  }

  /** Shows a box with a margin on each side, a fraction of its span; each axis takes its own scale. */
  fit(x0: number, x1: number, y0: number, y1: number, margin = 0.08): void {
    const [left, right] = widen(x0, x1)
    const [bottom, top] = widen(y0, y1)
    this.cx = (left + right) / 2
    this.cy = (bottom + top) / 2
    this.sx = fittedScale(this.width / ((right - left) * (1 + 2 * margin)))
    this.sy = fittedScale(this.height / ((top - bottom) * (1 + 2 * margin)))
  }

  toJSON(): ViewportState {
    const { cx, cy, sx, sy } = this
    return { cx, cy, sx, sy }
  }

  /** Takes over what is a finite number; whatever else a saved state holds is left out. */
  assign(state?: Partial<ViewportState> | null): void {
    const { cx, cy, sx, sy } = state ?? {}
    if (Number.isFinite(cx)) this.cx = cx!
    if (Number.isFinite(cy)) this.cy = cy!
    if (Number.isFinite(sx)) this.sx = fittedScale(sx!)
    if (Number.isFinite(sy)) this.sy = fittedScale(sy!)
  }

  clone(): Viewport {
    return Object.assign(new Viewport(), this)
  }

  /** A text that changes with the view or its size: a key for what was drawn or sampled for it. */
  signature(): string {
    return [this.cx, this.cy, this.sx, this.sy, this.width, this.height].join('|')
  }
}

/** The view a fraction `t` of the way from one to the other; the zoom runs at a constant rate. */
export function lerpView(a: ViewportState, b: ViewportState, t: number): ViewportState {
  const along = (from: number, to: number) => from + (to - from) * t
  const zoom = (from: number, to: number) => Math.exp(along(Math.log(from), Math.log(to)))
  return { cx: along(a.cx, b.cx), cy: along(a.cy, b.cy), sx: zoom(a.sx, b.sx), sy: zoom(a.sy, b.sy) }
}

/**
 * Remembers how a view was last chosen by its owner. `showAgain`, after a change of size, repeats that: unless the view
 * has been moved in between, by whomever.
 */
export function createOwnView(vp: Viewport) {
  let last: { choose: () => void; view: string } | null = null
  const view = () => JSON.stringify(vp)
  function show(choose: () => void) {
    choose()
    last = { choose, view: view() }
  }
  return { show, showAgain: () => last?.view === view() && show(last.choose) }
}

/** The wheel and the fingers end at these scales, or at the one that they start `from`, which was fitted or typed. */
const holdScale = (scale: number, from = 1) =>
  Number.isFinite(scale) && scale > 0
    ? Math.min(Math.max(scale, Math.min(1e-7, from)), Math.max(1e9, from))
    : 1e-7

/** Data come in any size: charges of 1e-19 C, masses of 1e30 kg. */
const fittedScale = (scale: number) => holdScale(scale, scale)

function widen(a: number, b: number): [number, number] {
  const [lo, hi] = a <= b ? [a, b] : [b, a]
  const room = lo === hi ? Math.max(Math.abs(lo), 1) / 2 : 0
  return [lo - room, hi + room]
}

/** What a canvas does with fingers or the mouse. Positions are CSS pixels from its top left corner. */
export interface FingerActions {
  /** Moves the content by (dx, dy): one finger's way, or that of the middle between two. */
  pan(dx: number, dy: number, fingers: 1 | 2): void
  /** Zooms in by `factor` about the point. */
  zoom(x: number, y: number, factor: number): void
  /** Asked when a first finger goes down: a drag of the canvas's own, such as that of a handle; without one, it pans. */
  press?(x: number, y: number): Drag | null | undefined
  /** A press that let go where it began, on nothing that takes clicks for itself. */
  click?(x: number, y: number): void
}

export interface Drag {
  /** Letting go where it began is a click on the canvas. */
  clicks?: boolean
  move(x: number, y: number): void
  end?(): void
}

export interface Point {
  x: number
  y: number
}

/** Tells from the ways of all fingers, each with an id of its own, what they mean together. */
export function createFingerReader(actions: FingerActions) {
  const fingers = new Map<number, Point>()
  let drag: Drag | null = null
  /** Where the only finger went down, until it moves away or is joined by another. */
  let pressed: Point | null = null

  function endDrag() {
    const ended = drag
    drag = null
    ended?.end?.()
  }

  /** What lay under each finger stays there, but for a turn of the two. */
  function pinch(still: Point, before: Point, now: Point) {
    actions.pan((now.x - before.x) / 2, (now.y - before.y) / 2, 2)
    const [from, to] = [distance(still, before), distance(still, now)]
    if (from >= 1 && to >= 1) actions.zoom((still.x + now.x) / 2, (still.y + now.y) / 2, to / from)
  }

  return {
    down(id: number, at: Point): void {
      fingers.set(id, at)
      endDrag()
      pressed = null
      if (fingers.size > 1) return
      drag = actions.press?.(at.x, at.y) ?? null
      if (!drag || drag.clicks) pressed = at
    },
    move(id: number, now: Point): void {
      const before = fingers.get(id)
      if (!before || (now.x === before.x && now.y === before.y)) return
      if (pressed && distance(pressed, now) >= CLICK_REACH) pressed = null
      const others = [...fingers].filter(([other]) => other !== id).map(([, point]) => point)
      fingers.set(id, now)
      if (drag) drag.move(now.x, now.y)
      else if (!others.length) actions.pan(now.x - before.x, now.y - before.y, 1)
      else if (others.length === 1) pinch(others[0]!, before, now)
    },
    /** Without a place, the system has taken the finger away. */
    up(id: number, at?: Point): void {
      if (!fingers.delete(id)) return
      endDrag()
      if (pressed && at) actions.click?.(at.x, at.y)
      pressed = null
    },
    /** They drag something, or are two: no swipe for the page. */
    areBusy: () => Boolean(drag) || fingers.size > 1,
  }
}

const CLICK_REACH = 4

const distance = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y)

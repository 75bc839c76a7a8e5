/** A text of one line on a canvas: where its baseline begins, and the room that it takes. */
export interface LabelBox {
  x: number
  y: number
  width: number
  height: number
}

export type LabelRoom = ReturnType<typeof createLabelRoom>

/** The room for texts in one painting. Whoever comes first keeps the place asked for. */
export function createLabelRoom(canvas: { width: number; height: number }) {
  const taken: LabelBox[] = []
  const isFree = (box: LabelBox) => !taken.some((other) => overlap(box, other))

  return {
    isFree,
    /** The nearest free place, whole on the canvas as long as what it names is on it; in a crowd, the one asked for. */
    take(wanted: LabelBox): LabelBox {
      const { x, y, width, height } = wanted
      if (x > canvas.width + NEAR || x + width < -NEAR || y > canvas.height + NEAR || y < -NEAR) return wanted
      const places = SHIFTS.map(([right, down]) => ({
        ...wanted,
        x: clamp(x + right * (width / 2 + 8), 3, canvas.width - width - 3),
        y: clamp(y + down * height, height, canvas.height - 3),
      }))
      const place = places.find(isFree) ?? places[0]!
      taken.push(place)
      return place
    },
  }
}

export type Pixel = readonly [x: number, y: number, ...rest: number[]]

/** An arrow's name stands beside its middle, on its right hand. */
export function besideArrow([x0, y0]: Pixel, [x1, y1]: Pixel, width: number): LabelBox {
  const size = Math.hypot(x1 - x0, y1 - y0) || 1
  const [nx, ny] = [(y0 - y1) / size, (x1 - x0) / size]
  const x = (x0 + x1) / 2 + nx * (8 + width / 2) - width / 2
  return { x, y: (y0 + y1) / 2 + 13 * ny + 4, width, height: LINE }
}

/** Any other name stands above and after its point. */
export const besidePoint = ([x, y]: Pixel, width: number): LabelBox => ({
  x: x + 7,
  y: y - 7,
  width,
  height: LINE,
})

const LINE = 14
const NEAR = 20
const SHIFTS = [
  [0, 0],
  [0, -1],
  [0, 1],
  [1, 0],
  [-1, 0],
  [-1, -1],
  [1, 1],
  [0, -2],
  [0, 2],
  [0, 3],
] as const

const clamp = (value: number, least: number, most: number) => Math.max(least, Math.min(most, value))

const overlap = (a: LabelBox, b: LabelBox) =>
  a.x < b.x + b.width + 2 && b.x < a.x + a.width + 2 && a.y - a.height < b.y && b.y - b.height < a.y

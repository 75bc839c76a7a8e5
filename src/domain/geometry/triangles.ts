/** What three sides say about a triangle. Every test is relative, so that the size of the triangle does not matter. */

/** Whether the longest side is shorter than the other two together, by more than rounding: 0.1, 0.2, 0.3 is flat. */
export function formsTriangle(a: number, b: number, c: number): boolean {
  const [long, middle, short] = descending(a, b, c)
  return short - (long - middle) > 4 * Number.EPSILON * long || (long === middle && short > 0)
}

/** Heron's formula in Kahan's order, which keeps its digits for a needle. 0 for sides that make no triangle. */
export function heronArea(...sides: [number, number, number]): number {
  const [a, b, c] = descending(...sides)
  const root = (x: number) => Math.sqrt(Math.max(0, x))
  return (root(a + (b + c)) * root(c - (a - b)) * root(c + (a - b)) * root(a + (b - c))) / 4
}

/** The angle, in radians, that lies opposite `side`. Unlike an arc cosine it keeps its digits near 0 and π. */
export function angleOpposite(side: number, p: number, q: number): number {
  const unit = 2 ** Math.round(Math.log2(Math.max(side, p, q)))
  const [x, y, z] = [side / unit, Math.max(p, q) / unit, Math.min(p, q) / unit]
  return Math.atan2(4 * heronArea(x, y, z), (y - x) * (y + x) + z * z)
}

const descending = (...sides: number[]) => sides.sort((x, y) => y - x) as [number, number, number]

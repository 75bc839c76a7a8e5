/**
 * Where `g`, which has opposite signs at 0 and 1, passes through zero; NaN when it changes its sign at a pole or over
 * a gap. Towards a zero its values shrink, at a step they stay, towards a pole they grow.
 */
export function findCrossing(g: (t: number) => number, atStart: number, atEnd: number): number {
  let [a, b, ga, gb] = [0, 1, atStart, atEnd]
  for (let round = 0; round < 10; round++) {
    const middle = (a + b) / 2
    const value = g(middle)
    if (!Number.isFinite(value)) return Number.NaN
    if (value < 0 === ga < 0) {
      a = middle
      ga = value
    } else {
      b = middle
      gb = value
    }
  }
  const hasGrown =
    Math.abs(gb - ga) > Math.abs(atEnd - atStart) && Math.abs(ga * gb) > 4 * Math.abs(atStart * atEnd)
  return hasGrown ? Number.NaN : a + ((b - a) * ga) / (ga - gb)
}

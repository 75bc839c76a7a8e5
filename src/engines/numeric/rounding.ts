/**
 * How much of f(x) may be rounding, of x or of the terms that cancelled there: sin x at π, x² − 2 at √2. A value below half of
 * this is as good as 0, and any other is one, however small. Seen from how f jitters, or climbs, within the last digits of x.
 */
export function roundingAt(f: (x: number) => number, x: number): number {
  const y = f(x)
  if (!y || !Number.isFinite(y)) return 0
  // Where nothing moves yet, terms may have swallowed x: the first step of such stairs is as high as their last digit.
  for (
    let step = 2 * Number.EPSILON * Math.abs(x) || 1e-40;
    step < 1e-6 * Math.max(1, Math.abs(x));
    step *= 4
  ) {
    const climbs = [-step, step].flatMap((by) => {
      const values = [1, 2, 3, 4].map((k) => f(x + k * by)).filter(Number.isFinite)
      return values.length ? [Math.max(...values) - Math.min(...values)] : []
    })
    // A point that stands alone, as those of (−2)^x do, has no neighbours that could tell.
    if (!climbs.length) return 0
    // The lesser of both sides: a pole or a jump may stand beside x.
    const climb = Math.min(...climbs)
    if (climb > 0) return 4 * climb
  }
  return 0
}

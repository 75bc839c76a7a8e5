/** The methods that go from their starting points wherever the function leads them. */
import { type RealFunction, slopeAt } from '../real-function.ts'
import { DIVERGES, failure, iterate, judgeRoot, type RootOptions, undefinedAt } from './iteration.ts'

/** Iterates x ← g(x) for a root of f. */
export function* fixedPointMethod(g: RealFunction, x0: number, options: RootOptions, f: RealFunction) {
  const gap = (x: number) => x - g(x)
  // The generator never decides that it is done: `iterate` applies the stopping tests to each step
  // it yields. It ends only with a reason why it can't go on, and `iterate` ignores that reason if
  // f is 0 at the last approximation.
  function* iterations() {
    for (let x = x0; ; ) {
      const gx = g(x)
      // Only NaN ends the steps here. An infinite g(x) is yielded, and the size test in `iterate`
      // then calls it divergence.
      if (Number.isNaN(gx)) return undefinedAt(x).replace('la función', 'g')
      yield { row: [x, gx], mark: { x, gx }, x: gx, fx: f(gx), error: Math.abs(gx - x) }
      x = gx
    }
  }
  // f has the first word. If it rejects the point but x − g(x) does vanish there, the iteration
  // itself worked and g belongs to another equation, so the reason says that. With g = cos and f =
  // x³ − 2x − 5 it settles near 0.739, where f is about −6.
  function judge(x: number, reason: string) {
    const verdict = judgeRoot(f, x, reason, options, [x0])
    return verdict.converged || !judgeRoot(gap, x, reason, options, [x0]).converged
      ? verdict
      : failure('este punto fijo de g no es una raíz de f')
  }
  const result = yield* iterate(
    { f, starts: [x0], columns: ['xₙ', 'g(xₙ)'], iterations: iterations(), judge },
    options,
  )
  const slope = Math.abs(slopeAt(g, result.root))
  if (!Number.isFinite(slope) || result.reason === DIVERGES) return result
  const shown = slope.toPrecision(4)
  // For cos the slope at 0.739 is about 0.6736, below 1, so the point attracts. For 1/x at 1 it is
  // 1, and within 0.01 of 1 neither claim is made.
  const about = !result.converged
    ? `|g'(x)| ≈ ${shown} en la última iteración.`
    : Math.abs(slope - 1) < 0.01
      ? `|g'(x*)| ≈ ${shown}, tan cerca de 1 que no decide si el punto fijo atrae.`
      : slope < 1
        ? `|g'(x*)| ≈ ${shown} < 1: punto fijo atractor (convergencia lineal con razón ≈ |g'(x*)|).`
        : `|g'(x*)| ≈ ${shown} ≥ 1: el punto fijo no es atractor.`
  return { ...result, note: [about, result.note].filter(Boolean).join(' ') }
}

export function newtonMethod(
  f: RealFunction,
  x0: number,
  options: RootOptions,
  derivative: RealFunction = (x) => slopeAt(f, x),
) {
  function* iterations() {
    for (let x = x0; ; ) {
      const [fx, dfx] = [f(x), derivative(x)]
      if (!Number.isFinite(dfx)) return `f' no está definida en x = ${x} (elige otro x₀)`
      // Written as a negation so that NaN fails too: 0/0 arises when f and its slope both vanish,
      // as at a double root, and `iterate` then reports the zero instead of this reason.
      if (!(Math.abs(fx / dfx) <= 1e12 * Math.max(1, Math.abs(x)))) {
        return `f'(xₙ) ≈ 0 en x = ${x}: tangente horizontal, Newton se detiene (elige otro x₀)`
      }
      const xn = x - fx / dfx
      yield { row: [x, fx, dfx, xn], mark: { x, fx, dfx, xn }, x: xn, fx: f(xn), error: Math.abs(xn - x) }
      x = xn
    }
  }
  const columns = ['xₙ', 'f(xₙ)', "f'(xₙ)", 'xₙ₊₁']
  return iterate({ f, starts: [x0], columns, firstIndex: 0, iterations: iterations() }, options)
}

export function secantMethod(f: RealFunction, first: number, second: number, options: RootOptions) {
  const starts = distinct([first, second])
  function* iterations() {
    for (let [x0, x1] = [first, second]; ; ) {
      const [f0, f1] = [f(x0), f(x1)]
      if (f1 === f0) return 'f(xₙ) = f(xₙ₋₁): la secante es horizontal'
      // Dividing the heights first cancels the scale of f before the step is multiplied. For x² −
      // 50 from 5 and 10 the heights are −25 and 50, so x2 = 10 − 5 · 50/75 ≈ 6.667.
      const x2 = x1 - (x1 - x0) * (f1 / (f1 - f0))
      yield {
        row: [x0, x1, f1, x2],
        mark: { x0, x1, f0, f1, x2 },
        x: x2,
        fx: f(x2),
        error: Math.abs(x2 - x1),
      }
      ;[x0, x1] = [x1, x2]
    }
  }
  return iterate({ f, starts, columns: ['xₙ₋₁', 'xₙ', 'f(xₙ)', 'xₙ₊₁'], iterations: iterations() }, options)
}

/** The real version. Each mark holds the parabola a(x − x₂)² + b(x − x₂) + c through the three points. */
export function mullerMethod(
  f: RealFunction,
  first: number,
  second: number,
  third: number,
  options: RootOptions,
) {
  const starts = distinct([first, second, third])
  function* iterations() {
    for (let [x0, x1, x2] = [first, second, third]; ; ) {
      const c = f(x2)
      const [left, right] = [(f(x1) - f(x0)) / (x1 - x0), (c - f(x1)) / (x2 - x1)]
      // For x³ − 2x − 5 through 1, 2 and 3, the slopes are 5 and 17, so a = 6, b = 23, c = 16 and
      // x3 ≈ 2.087.
      const a = (right - left) / (x2 - x0)
      const b = a * (x2 - x1) + right
      const discriminant = b * b - 4 * a * c
      // A discriminant that is negative only by rounding, measured against b², passes and is taken
      // as 0 below.
      if (discriminant < -1e-14 * b * b) {
        return 'Discriminante negativo: la raíz siguiente es compleja (esta versión es real)'
      }
      // The square root takes the sign of b, so the two terms add up instead of cancelling, and
      // the step goes to the nearer zero of the parabola.
      const denominator = b + (b > 0 ? 1 : -1) * Math.sqrt(Math.max(0, discriminant))
      if (!denominator) return 'Denominador nulo'
      const x3 = x2 - (2 * c) / denominator
      const [fx, mark] = [f(x3), { x0, x1, x2, a, b, c, x3 }]
      yield { row: [x0, x1, x2, x3, fx], mark, x: x3, fx, error: Math.abs(x3 - x2) }
      ;[x0, x1, x2] = [x1, x2, x3]
    }
  }
  return iterate({ f, starts, columns: ['x₀', 'x₁', 'x₂', 'x₃', 'f(x₃)'], iterations: iterations() }, options)
}

/**
 * Its callers are plain functions that return a generator, so this throws at the call, before any
 * iteration. Equal points would make the first divided differences 0/0.
 */
function distinct(points: number[]): number[] {
  if (new Set(points).size < points.length) throw new Error('Los puntos iniciales deben ser distintos.')
  return points
}

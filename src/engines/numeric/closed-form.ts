import { gcd } from '../exact/divisors.ts'

/** A short exact form of a number: `text` can be evaluated again, `latex` is for the screen. */
export interface ClosedForm {
  text: string
  latex: string
}

const constants: [number, string, string][] = [
  [Math.PI, 'pi', '\\pi'],
  ...[2, 3, 5, 6, 7, 10, 11, 13, 14, 15].map((n): [number, string, string] => [
    Math.sqrt(n),
    `sqrt(${n})`,
    `\\sqrt{${n}}`,
  ]),
  [Math.E, 'e', 'e'],
  [Math.PI ** 2, 'pi^2', '\\pi^{2}'],
  [Math.sqrt(Math.PI), 'sqrt(pi)', '\\sqrt{\\pi}'],
  [Math.LN2, 'ln(2)', '\\ln 2'],
  [Math.LN10, 'ln(10)', '\\ln 10'],
]

const tolerance = 1e-12

/**
 * The exact form that a double stands for, when it is a fraction, a multiple of a known constant, a square root or a
 * simple sum of a number and a root. Bounds on the sizes keep a form from fitting by chance.
 */
export function recognizeClosedForm(x: number): ClosedForm | null {
  if (!Number.isFinite(x)) return null
  if (x === 0) return { text: '0', latex: '0' }
  const a = Math.abs(x)
  if (a > 1e12 || a < 1e-9) return null
  return wholeNumber(x) ?? fraction(x) ?? constantMultiple(x) ?? squareRoot(x) ?? quadraticSurd(x)
}

/**
 * The first convergent of the continued fraction of `x` within `tolerance`, as [p, q];
 * null when its denominator would exceed `maxDenominator`.
 */
export function continuedFractionApprox(
  x: number,
  maxDenominator: number,
  tolerance: number,
): [number, number] | null {
  let [h2, h1, k2, k1] = [0, 1, 1, 0]
  let rest = x
  for (let step = 0; step < 64; step++) {
    const a = Math.floor(rest)
    const h = a * h1 + h2
    const k = a * k1 + k2
    if (k > maxDenominator) return null
    if (Math.abs(x - h / k) <= tolerance) return [h, k]
    if (rest === a) return null
    rest = 1 / (rest - a)
    ;[h2, h1, k2, k1] = [h1, h, k1, k]
  }
  return null
}

/** How far a number may be from its exact form. A large one has digits left to tell 1234000000.0006 from a whole number. */
const doubtOf = (a: number) => Math.max(8 * Number.EPSILON * a, Math.min(tolerance * Math.max(1, a), 1e-6))

const signOf = (x: number) => (x < 0 ? '-' : '')

function wholeNumber(x: number): ClosedForm | null {
  const a = Math.abs(x)
  const whole = Math.round(a)
  if (whole === 0 || Math.abs(a - whole) > doubtOf(a)) return null
  return { text: `${signOf(x)}${whole}`, latex: `${signOf(x)}${whole}` }
}

function fraction(x: number): ClosedForm | null {
  const a = Math.abs(x)
  const largest = Math.min(10_000, Math.sqrt(1e9 / Math.max(1, a)))
  const found = continuedFractionApprox(a, largest, doubtOf(a))
  if (!found?.[0]) return null
  return {
    text: `${signOf(x)}${found[0]}/${found[1]}`,
    latex: `${signOf(x)}\\frac{${found[0]}}{${found[1]}}`,
  }
}

function constantMultiple(x: number): ClosedForm | null {
  for (const [value, text, latex] of constants) {
    const ratio = Math.abs(x) / value
    const found = continuedFractionApprox(ratio, 100, tolerance * Math.max(1, ratio))
    if (found && found[0] > 0 && found[0] <= 1000) return multiple(signOf(x), found, text, latex)
  }
  return null
}

function multiple(sign: string, [p, q]: [number, number], text: string, latex: string): ClosedForm {
  const term = p === 1 ? text : `${p}*${text}`
  const termLatex = p === 1 ? latex : `${p}${latex}`
  return q === 1
    ? { text: sign + term, latex: sign + termLatex }
    : { text: `${sign}${term}/${q}`, latex: `${sign}\\frac{${termLatex}}{${q}}` }
}

/** (p/q)·√n for a number whose square is a simple fraction. */
function squareRoot(x: number): ClosedForm | null {
  const square = x * x
  const found = continuedFractionApprox(square, 100, tolerance * Math.max(1, square))
  if (!found?.[0] || found[0] > 100_000) return null
  let radicand = found[0] * found[1]
  let outside = 1
  for (let factor = 2; factor * factor <= radicand; factor++) {
    while (radicand % (factor * factor) === 0) {
      radicand /= factor * factor
      outside *= factor
    }
  }
  if (radicand === 1) return null
  const common = gcd(outside, found[1])
  const ratio: [number, number] = [outside / common, found[1] / common]
  return multiple(signOf(x), ratio, `sqrt(${radicand})`, `\\sqrt{${radicand}}`)
}

function quadraticSurd(x: number): ClosedForm | null {
  for (const n of [2, 3, 5, 6]) {
    for (let m = 1; m <= 12; m++) {
      for (let b = -6; b <= 6; b++) {
        const rest = x * m - b * Math.sqrt(n)
        const whole = Math.round(rest)
        const isClose = Math.abs(rest - whole) <= 1e-10 * Math.max(1, Math.abs(rest))
        if (b === 0 || whole === 0 || Math.abs(whole) > 100 || !isClose) continue
        const sign = b < 0 ? '-' : '+'
        const factor = Math.abs(b) === 1 ? '' : Math.abs(b)
        const text = `${whole}${sign}${factor && `${factor}*`}sqrt(${n})`
        const latex = `${whole}${sign}${factor}\\sqrt{${n}}`
        return m === 1 ? { text, latex } : { text: `(${text})/${m}`, latex: `\\frac{${latex}}{${m}}` }
      }
    }
  }
  return null
}

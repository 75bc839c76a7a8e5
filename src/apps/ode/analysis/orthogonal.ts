/*
 * Builds five families of orthogonal polynomials from one three-term recurrence, whose
 * whole-number coefficients each family supplies through step. The same recurrence runs in exact
 * fractions to give coefficients, which polyLatex can typeset, and in floating point to give
 * values. innerProduct feeds those values to the family's weighted integral, so orthogonality is
 * checked numerically and not read from the formulas.
 */
import { commonDenominator } from '../../../engines/exact/divisors.ts'
import { ExactFraction } from '../../../engines/exact/fraction.ts'
import { gaussLegendre10 } from '../../../engines/numeric/special-functions.ts'

export const FAMILY_IDS = ['legendre', 'hermite', 'laguerre', 'chebyshevT', 'chebyshevU'] as const
export type FamilyId = (typeof FAMILY_IDS)[number]

interface Family {
  sym: string
  name: string
  /**
   * Not always the range of integration: Hermite has −3 to 3 here, but its integral runs from −12
   * to 12.
   */
  interval: [number, number]
  /** Whole numbers with δ·pᵣ₊₁ = (α + γx)·pᵣ + β·pᵣ₋₁, from p₀ = 1. */
  step(r: number): [alpha: number, gamma: number, beta: number, delta: number]
  /** ∫ f·w dx over the family's interval. */
  integral(f: (x: number) => number): number
  /** The equation, Rodrigues' formula, the recurrence and the norm. */
  formulas: [ode: string, rodrigues: string, rec: string, norm: string]
}

const tex = String.raw

export const OrthoFamilyTable: Record<FamilyId, Family> = {
  legendre: {
    sym: 'P',
    name: 'Legendre',
    interval: [-1, 1],
    step: (r) => [0, 2 * r + 1, -r, r + 1],
    integral: (f) => gaussLegendre10(f, -1, 1, 120),
    formulas: [
      tex`(1-x^2)y''-2xy'+n(n+1)y=0`,
      tex`P_n(x)=\frac{1}{2^n n!}\frac{d^n}{dx^n}(x^2-1)^n`,
      tex`(n+1)P_{n+1}=(2n+1)xP_n-nP_{n-1}`,
      tex`\int_{-1}^{1}P_mP_n\,dx=\frac{2}{2n+1}\,\delta_{mn}`,
    ],
  },
  hermite: {
    sym: 'H',
    name: 'Hermite',
    interval: [-3, 3],
    step: (r) => [0, 2, -2 * r, 1],
    // The infinite range is cut where the weight has died out: at |x| = 12 it is e^(−144), about
    // 3e-63.
    integral: (f) => gaussLegendre10((x) => f(x) * Math.exp(-x * x), -12, 12, 120),
    formulas: [
      tex`y''-2xy'+2ny=0`,
      tex`H_n(x)=(-1)^n e^{x^2}\frac{d^n}{dx^n}e^{-x^2}`,
      tex`H_{n+1}=2xH_n-2nH_{n-1}`,
      tex`\int_{-\infty}^{\infty}H_mH_n\,e^{-x^2}dx=2^n n!\sqrt{\pi}\,\delta_{mn}`,
    ],
  },
  laguerre: {
    sym: 'L',
    name: 'Laguerre',
    interval: [-1, 14],
    step: (r) => [2 * r + 1, -1, -r, r + 1],
    integral: (f) => gaussLegendre10((x) => f(x) * Math.exp(-x), 0, 120, 120),
    formulas: [
      tex`xy''+(1-x)y'+ny=0`,
      tex`L_n(x)=\frac{e^x}{n!}\frac{d^n}{dx^n}\left(x^n e^{-x}\right)`,
      tex`(n+1)L_{n+1}=(2n+1-x)L_n-nL_{n-1}`,
      tex`\int_0^{\infty}L_mL_n\,e^{-x}dx=\delta_{mn}`,
    ],
  },
  chebyshevT: {
    sym: 'T',
    name: 'Chebyshev (1.ª especie)',
    interval: [-1, 1],
    // The first step differs because T₁ = x, while later ones double: T₂ = 2x·x − 1.
    step: (r) => [0, r ? 2 : 1, -1, 1],
    // With x = cos θ, dx/√(1 − x²) becomes dθ, so the weight that is infinite at ±1 disappears
    // from the integrand.
    integral: (f) => gaussLegendre10((angle) => f(Math.cos(angle)), 0, Math.PI, 40),
    formulas: [
      tex`(1-x^2)y''-xy'+n^2y=0`,
      tex`T_n(x)=\frac{(-2)^n n!}{(2n)!}\sqrt{1-x^2}\,\frac{d^n}{dx^n}(1-x^2)^{n-\frac12}`,
      tex`T_{n+1}=2xT_n-T_{n-1}`,
      tex`\int_{-1}^{1}\frac{T_mT_n}{\sqrt{1-x^2}}\,dx=\frac{\pi}{2}(1+\delta_{n0})\,\delta_{mn}`,
    ],
  },
  chebyshevU: {
    sym: 'U',
    name: 'Chebyshev (2.ª especie)',
    interval: [-1, 1],
    step: () => [0, 2, -1, 1],
    // The same substitution turns √(1 − x²) dx into sin²θ dθ.
    integral: (f) => gaussLegendre10((angle) => f(Math.cos(angle)) * Math.sin(angle) ** 2, 0, Math.PI, 40),
    formulas: [
      tex`(1-x^2)y''-3xy'+n(n+2)y=0`,
      tex`U_n(x)=\frac{(-2)^n (n+1)!}{(2n+1)!\sqrt{1-x^2}}\,\frac{d^n}{dx^n}(1-x^2)^{n+\frac12}`,
      tex`U_{n+1}=2xU_n-U_{n-1}`,
      tex`\int_{-1}^{1}U_mU_n\sqrt{1-x^2}\,dx=\frac{\pi}{2}\,\delta_{mn}`,
    ],
  },
}

/** From the constant term up. */
export function orthoPolyCoefficients(family: FamilyId, n: number): ExactFraction[] {
  const zero = new ExactFraction(0)
  let [before, now] = [[zero], [new ExactFraction(1)]]
  for (let r = 0; r < n; r++) {
    const [alpha, gamma, beta, delta] = OrthoFamilyTable[family].step(r)
    // Index k is the power of x: now[k − 1] is the shift caused by multiplying by x, and the
    // appended zero makes room for the new top power. For Legendre with r = 1, [0, 1] and [1]
    // under (0, 3, −1, 2) give [−1/2, 0, 3/2].
    const next = [...now, zero].map((own, k) =>
      ExactFraction.from(
        own
          .mul(alpha)
          .add((now[k - 1] ?? zero).mul(gamma))
          .add((before[k] ?? zero).mul(beta))
          .div(delta),
      ),
    )
    ;[before, now] = [now, next]
  }
  return now
}

export function orthoPolyValue(family: FamilyId, n: number, x: number): number {
  // Starting before at 0 removes the β term from the first step, where there is no earlier
  // polynomial. For n = 0 the loop is skipped and the value is 1.
  let [before, now] = [0, 1]
  for (let r = 0; r < n; r++) {
    const [alpha, gamma, beta, delta] = OrthoFamilyTable[family].step(r)
    ;[before, now] = [now, ((alpha + gamma * x) * now + beta * before) / delta]
  }
  return now
}

/** ∫ pₘ·pₙ·w dx; exactly 0 when it is rounding beside the two norms. */
export function innerProduct(family: FamilyId, m: number, n: number): number {
  const of = (i: number, j: number) =>
    OrthoFamilyTable[family].integral((x) => orthoPolyValue(family, i, x) * orthoPolyValue(family, j, x))
  const product = of(m, n)
  // The threshold scales with both norms, because those of Hermite grow like 2ⁿn!. With m = n the
  // result is the squared norm itself.
  return Math.abs(product) < 1e-11 * Math.sqrt(of(m, m) * of(n, n)) ? 0 : product
}

/** With whole coefficients, their common denominator in front. */
export function polyLatex(coefficients: ExactFraction[]): string {
  const common = commonDenominator(coefficients)
  const terms = coefficients.map(({ n, d }, power) => {
    // The division is exact in bigint because d divides the common denominator. For [−1/2, 0, 3/2]
    // the sizes are 1, 0 and 3, which gives 3x² − 1 behind a factor 1/2.
    const size = ((n < 0n ? -n : n) * common) / d
    const letter = ['', 'x'][power] ?? `x^{${power}}`
    return n ? `${n < 0n ? '-' : '+'}${size === 1n && power ? '' : size}${letter}` : ''
  })
  // Terms are built from the constant up and reversed to put the highest power first; the leading
  // plus goes, and a polynomial without terms becomes 0.
  const sum = terms.reverse().join('').replace(/^\+/, '') || '0'
  return common === 1n ? sum : tex`\frac{1}{${common}}\left(${sum}\right)`
}

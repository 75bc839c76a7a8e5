import { withoutTraces } from '../../engines/complex/format.ts'
import { ComplexNumber, complex, INFINITE, ONE } from '../../engines/complex/number.ts'
import { eachFunction } from '../../engines/functions.ts'

/** Γ(z). At 0, −1, −2… it has its poles. */
export function complexGamma(z: ComplexNumber): ComplexNumber {
  if (z.im === 0) return z.re <= 0 && Number.isInteger(z.re) ? INFINITE : complex(realGamma(z.re))
  if (z.re >= 0.5) return lanczosGamma(z)
  // Γ(z) = π / (sin πz · Γ(1 − z)), with the sine taken from the nearest whole number.
  const nearest = Math.round(z.re)
  const angle = complex(Math.PI * (z.re - nearest), Math.PI * z.im)
  const pi = nearest % 2 === 0 ? Math.PI : -Math.PI
  const mirrored = lanczosGamma(ONE.sub(z))
  if (Math.abs(angle.im) < 40) return complex(pi).div(angle.sin().mul(mirrored))
  // Far from the axis 1/sin w is 2·e^(i(w − π/2)), or the conjugate of that; it comes in two steps that do not overflow.
  const half = Math.exp(-Math.abs(angle.im) / 2)
  if (half === 0 || mirrored.abs() === 0) return complex(0)
  const turned = ComplexNumber.polar(2 * pi * half, Math.sign(angle.im) * (angle.re - Math.PI / 2))
  return turned.div(mirrored).scale(half)
}

/** The n values whose n-th power is z, the principal one first. */
export function nthRoots(z: ComplexNumber, n: number): ComplexNumber[] {
  const count = Math.trunc(n)
  if (!(count >= 1)) return []
  const size = z.abs() ** (1 / count)
  return Array.from({ length: count }, (_, j) =>
    cleanComplex(ComplexNumber.polar(size, (z.arg() + 2 * Math.PI * j) / count)),
  )
}

/** Takes away the part that rounding left beside a much larger one. */
export function cleanComplex(z: ComplexNumber, tol = 1e-13): ComplexNumber {
  const { re, im } = withoutTraces(z, tol)
  return complex(re, im)
}

/** a + b, where a part that is only the rounding of the terms is 0: e^(iπ) + 1 has no argument. */
export function cleanSum(a: ComplexNumber, b: ComplexNumber): ComplexNumber {
  const noiseA = 1e-13 * Math.max(Math.abs(a.re), Math.abs(a.im))
  const noiseB = 1e-13 * Math.max(Math.abs(b.re), Math.abs(b.im))
  return new ComplexNumber(cleanPart(a.re, noiseA, b.re, noiseB), cleanPart(a.im, noiseA, b.im, noiseB))
}

/** A part that is exactly 0 brings no rounding: 1 + 1e-15·i keeps what was typed. */
function cleanPart(x: number, noiseX: number, y: number, noiseY: number): number {
  return Math.abs(x + y) < Math.max(x ? noiseX : 0, y ? noiseY : 0) ? 0 : x + y
}

/** The functions that need no angle unit, by the names that they have in expressions. */
export const complexFunctionTable: ReadonlyMap<string, (...numbers: ComplexNumber[]) => ComplexNumber> =
  new Map([
    ...eachFunction('complex'),
    ['conj', (z) => z.conj()],
    ['re', (z) => complex(z.re)],
    ['im', (z) => complex(z.im)],
    ['gamma', complexGamma],
    ['heaviside', (z) => complex((1 + Math.sign(z.re)) / 2)],
  ])

/** Γ for real arguments: whole ones as factorials, without a rounding error below 23!. */
function realGamma(x: number): number {
  if (x < 0.5) {
    const nearest = Math.round(x)
    const sine = Math.sin(Math.PI * (x - nearest)) * (nearest % 2 === 0 ? 1 : -1)
    return Math.PI / (sine * realGamma(1 - x))
  }
  if (!(x < 172)) return Number.isNaN(x) ? x : Number.POSITIVE_INFINITY
  if (Number.isInteger(x)) {
    let factorial = 1
    for (let k = 2; k < x; k++) factorial *= k
    return factorial
  }
  const t = x + 6.5
  // t^(x − ½) alone overflows from 142 on.
  const half = t ** ((x - 0.5) / 2)
  const sum = LANCZOS.reduce((total, c, k) => total + c / (x + k), FIRST)
  return SQRT_2_PI * half * Math.exp(-t) * half * sum
}

/** Lanczos's approximation with g = 7 and nine terms, for Re z ≥ ½. */
function lanczosGamma(z: ComplexNumber): ComplexNumber {
  const t = z.add(complex(6.5))
  const half = t.pow(z.sub(complex(0.5)).scale(0.5))
  let [re, im] = [FIRST, 0]
  for (let k = 0; k < LANCZOS.length; k++) {
    const x = z.re + k
    const share = LANCZOS[k]! / (x * x + z.im * z.im)
    re += share * x
    im -= share * z.im
  }
  return half
    .mul(t.neg().exp())
    .mul(half)
    .mul(complex(SQRT_2_PI * re, SQRT_2_PI * im))
}

const SQRT_2_PI = Math.sqrt(2 * Math.PI)
const FIRST = 0.9999999999998099
const LANCZOS = [
  676.5203681218851, -1259.1392167224028, 771.3234287776531, -176.6150291621406, 12.507343278686905,
  -0.13857109526572012, 9.984369578019572e-6, 1.5056327351493116e-7,
]

/*
 * Does complex arithmetic and elementary functions on pairs of doubles, with care for sizes whose
 * squares overflow or vanish. Products and quotients try the direct formula first and fall back on
 * helpers that sort out infinite, zero and undefined cases. Roots and logarithms rescale extreme
 * arguments; asin, acos and acosh build on square roots, while tanh, atan and asinh turn the
 * argument by i and back. Results may be shared constants, so no caller may write to one.
 */
import { formatComplex } from './format.ts'

/**
 * An immutable complex number. The functions are the principal ones; on their cuts they take the values that the
 * algebra engine gives. Nothing throws: a pole is (∞, ∞) and what has no value has NaN parts.
 */
export class ComplexNumber {
  readonly re: number
  readonly im: number

  constructor(re = 0, im = 0) {
    this.re = re
    this.im = im
  }

  static polar(r: number, theta: number): ComplexNumber {
    return new ComplexNumber(r * Math.cos(theta), r * Math.sin(theta))
  }

  abs(): number {
    const { re, im } = this
    const square = re * re + im * im
    // For 1e200 the square would be Infinity although the size is representable; hypot covers such
    // cases, tiny sizes and NaN.
    return square > 1e-280 && square < 1e300 ? Math.sqrt(square) : Math.hypot(re, im)
  }

  /** In (−π, π]. */
  arg(): number {
    // Without the added zeros, −1 with an imaginary part of −0 would give −π, which lies outside
    // the range.
    return Math.atan2(this.im + 0, this.re + 0) // −0 + 0 is +0
  }

  conj(): ComplexNumber {
    return new ComplexNumber(this.re, -this.im)
  }

  neg(): ComplexNumber {
    // Subtracting from 0 gives +0 for a zero part, where a minus sign would give −0.
    return new ComplexNumber(0 - this.re, 0 - this.im)
  }

  add(w: ComplexNumber): ComplexNumber {
    return new ComplexNumber(this.re + w.re, this.im + w.im)
  }

  sub(w: ComplexNumber): ComplexNumber {
    return new ComplexNumber(this.re - w.re, this.im - w.im)
  }

  mul(w: ComplexNumber): ComplexNumber {
    const re = this.re * w.re - this.im * w.im
    const im = this.re * w.im + this.im * w.re
    // Squaring 1e200 + 1e200i makes the real part ∞ − ∞, which is NaN although the product is
    // merely too large; the helper tells this from a truly undefined one.
    return Number.isNaN(re) || Number.isNaN(im) ? boundlessProduct(this, w) : new ComplexNumber(re, im)
  }

  /** Times a real number. */
  scale(k: number): ComplexNumber {
    return new ComplexNumber(this.re * k, this.im * k)
  }

  div(w: ComplexNumber): ComplexNumber {
    const size = largerPart(w)
    // An extreme divisor skips the direct formula, and a quotient that is not finite is worked out
    // again. So 1/0 ends as INFINITE and 0/0 with NaN parts.
    const quotient = size > 1e-290 && size < 1e290 ? smithQuotient(this, w) : null
    return quotient?.isFinite() ? quotient : extremeQuotient(this, w)
  }

  inv(): ComplexNumber {
    return ONE.div(this)
  }

  /** For whole `n`. */
  powInt(n: number): ComplexNumber {
    if (n < 0) return this.powInt(-n).inv()
    if (this.im === 0 && n > 8) return new ComplexNumber(this.re ** n)
    let power = ONE
    let square: ComplexNumber = this
    // Repeated squaring: for n = 5 the power becomes z, the square goes on to z² and z⁴, and the
    // last round gives z·z⁴. For n = 0 the loop is skipped and ONE is returned, whatever the base.
    // Halving by division also works beyond 32 bits.
    for (let rest = n; rest > 0; rest = Math.floor(rest / 2)) {
      if (rest % 2 === 1) power = power === ONE ? square : power.mul(square)
      if (rest > 1) square = square.mul(square)
    }
    return power
  }

  pow(w: ComplexNumber): ComplexNumber {
    const { re: a, im: b } = w
    // Whole exponents come first because they need no logarithm: i² is exactly −1. This also
    // settles 0⁰ as 1 before the test for a zero base.
    if (b === 0 && Number.isSafeInteger(a)) return this.powInt(a)
    if (this.im === 0 && b === 0 && this.re > 0) return new ComplexNumber(this.re ** a)
    if (this.re === 0 && this.im === 0) return a > 0 ? ZERO : INFINITE
    const { re: logSize, im: angle } = this.log()
    // The two factors apart keep the digits that their logarithms would lose.
    const size = this.abs() ** a * Math.exp(-b * angle)
    // An infinite factor times a vanished one gives NaN, which fails this test as well. The single
    // exponential then lets the two exponents cancel before anything overflows.
    const isUsual = size > 1e-290 && size < Number.POSITIVE_INFINITY
    return ComplexNumber.polar(isUsual ? size : Math.exp(a * logSize - b * angle), b * logSize + a * angle)
  }

  sqrt(): ComplexNumber {
    const { re, im } = this
    if (im === 0) return re >= 0 ? new ComplexNumber(Math.sqrt(re)) : new ComplexNumber(0, Math.sqrt(-re))
    if (!this.isFinite()) return this.isNaN() ? UNDEFINED : INFINITE
    const scale = scaleToUsual(this)
    // √(s·z)/√s equals √z, and since s is an even power of two its root is exact.
    if (scale !== 1)
      return this.scale(scale)
        .sqrt()
        .scale(1 / Math.sqrt(scale))
    // Adding |re| avoids a cancelling subtraction; the other part follows from im. For 3 + 4i the
    // root is √((5 + 3)/2) = 2 and the other part 4/4 = 1, so the result is 2 + i. For −3 + 4i
    // they change places: 1 + 2i.
    const root = Math.sqrt((this.abs() + Math.abs(re)) / 2)
    const other = Math.abs(im) / (2 * root)
    return re >= 0
      ? new ComplexNumber(root, Math.sign(im) * other)
      : new ComplexNumber(other, Math.sign(im) * root)
  }

  exp(): ComplexNumber {
    const size = Math.exp(this.re)
    if (this.im === 0) return new ComplexNumber(size)
    if (size < Number.POSITIVE_INFINITY) return ComplexNumber.polar(size, this.im)
    // e^re alone overflows above about 709.8, but a small cosine or sine can bring the part back
    // into range. Multiplying by each half in turn allows for that.
    const half = Math.exp(this.re / 2)
    return ComplexNumber.polar(half, this.im).scale(half)
  }

  log(): ComplexNumber {
    const scale = scaleToUsual(this)
    // Scaling by s adds log s to the real part, which is taken off again; the angle does not
    // change.
    if (scale !== 1) return new ComplexNumber(this.scale(scale).log().re - Math.log(scale), this.arg())
    const size = this.abs()
    if (!(size > 0.5 && size < 2)) return new ComplexNumber(Math.log(size), this.arg())
    // Near the unit circle the size itself has lost what its logarithm needs.
    const [re, im] = [Math.abs(this.re), Math.abs(this.im)]
    const [more, less] = re > im ? [re, im] : [im, re]
    // The argument of log1p is |z|² − 1, written without forming |z|². For 1 + 1e-10i the size
    // rounds to 1 and its logarithm to 0, while this gives 5e-21.
    return new ComplexNumber(Math.log1p((more - 1) * (more + 1) + less * less) / 2, this.arg())
  }

  sin(): ComplexNumber {
    const { re, im } = this
    if (im === 0) return new ComplexNumber(Math.sin(re))
    // cosh and sinh overflow from about 711 on. For 800i the real part would be 0·∞ = NaN without
    // the helper; with it the part is 0.
    return new ComplexNumber(times(Math.sin(re), Math.cosh(im)), times(Math.cos(re), Math.sinh(im)))
  }

  cos(): ComplexNumber {
    const { re, im } = this
    if (im === 0) return new ComplexNumber(Math.cos(re))
    return new ComplexNumber(times(Math.cos(re), Math.cosh(im)), times(-Math.sin(re), Math.sinh(im)))
  }

  tan(): ComplexNumber {
    const { re, im } = this
    if (im === 0) return new ComplexNumber(Math.tan(re))
    if (Math.abs(im) <= SATURATED) return this.sin().div(this.cos())
    // This far from the real axis the imaginary part is ±1 to double precision, and the real part
    // is its leading term. Dividing sin by cos would end in ∞/∞ once both overflow.
    return new ComplexNumber(2 * Math.sin(2 * re) * Math.exp(-2 * Math.abs(im)), Math.sign(im))
  }

  sinh(): ComplexNumber {
    const { re, im } = this
    if (im === 0) return new ComplexNumber(Math.sinh(re))
    return new ComplexNumber(times(Math.sinh(re), Math.cos(im)), times(Math.cosh(re), Math.sin(im)))
  }

  cosh(): ComplexNumber {
    const { re, im } = this
    if (im === 0) return new ComplexNumber(Math.cosh(re))
    return new ComplexNumber(times(Math.cosh(re), Math.cos(im)), times(Math.sinh(re), Math.sin(im)))
  }

  tanh(): ComplexNumber {
    return timesMinusI(timesI(this).tan())
  }

  // The inverse functions follow W. Kahan, "Branch cuts for complex elementary functions" (1987): their textbook
  // logarithms cancel for large negative arguments and near 0.

  asin(): ComplexNumber {
    const { re, im } = this
    if (im === 0 && Math.abs(re) <= 1) return new ComplexNumber(Math.asin(re))
    // The roots are taken separately, which fixes the side on the cut. For 2 they are i and √3, so
    // the parts are atan2(2, 0) = π/2 and asinh(−√3) ≈ −1.317.
    const [less, more] = [ONE.sub(this).sqrt(), ONE.add(this).sqrt()]
    return new ComplexNumber(
      Math.atan2(re, less.re * more.re - less.im * more.im),
      Math.asinh(less.re * more.im - less.im * more.re),
    )
  }

  acos(): ComplexNumber {
    const { re, im } = this
    if (im === 0 && Math.abs(re) <= 1) return new ComplexNumber(Math.acos(re))
    const [less, more] = [ONE.sub(this).sqrt(), ONE.add(this).sqrt()]
    return new ComplexNumber(
      2 * Math.atan2(less.re, more.re),
      Math.asinh(more.re * less.im - more.im * less.re),
    )
  }

  atan(): ComplexNumber {
    return this.im === 0 ? new ComplexNumber(Math.atan(this.re)) : timesMinusI(timesI(this).atanh())
  }

  asinh(): ComplexNumber {
    return this.im === 0 ? new ComplexNumber(Math.asinh(this.re)) : timesMinusI(timesI(this).asin())
  }

  acosh(): ComplexNumber {
    // For 0 the roots are i and 1, which gives asinh(0) = 0 and 2·atan2(1, 1) = π/2.
    const [less, more] = [this.sub(ONE).sqrt(), this.add(ONE).sqrt()]
    return new ComplexNumber(
      Math.asinh(less.re * more.re + less.im * more.im),
      2 * Math.atan2(less.im, more.re),
    )
  }

  atanh(): ComplexNumber {
    const { re, im } = this
    // The function is odd, so only re ≥ 0 is worked out below, where the fraction given to log1p
    // is not negative.
    if (re < 0) return this.neg().atanh().neg()
    // On the cut beyond 1 the value is that of the lower side.
    const side = im === 0 ? (re > 1 ? -0 : 0) : 2 * im
    // The real part is a quarter of ln(|1 + z|²/|1 − z|²). For 0.5 the fraction is 2/0.25 = 8, and
    // ln(9)/4 ≈ 0.549.
    return new ComplexNumber(
      Math.log1p((4 * re) / ((1 - re) ** 2 + im * im)) / 4,
      Math.atan2(side, (1 - re) * (1 + re) - im * im) / 2,
    )
  }

  isFinite(): boolean {
    return Number.isFinite(this.re) && Number.isFinite(this.im)
  }

  isNaN(): boolean {
    return Number.isNaN(this.re) || Number.isNaN(this.im)
  }

  isReal(tol = 1e-12): boolean {
    // The tolerance is absolute up to a real part of 1 and grows with it beyond that.
    return Math.abs(this.im) <= tol * Math.max(1, Math.abs(this.re))
  }

  equals(w: ComplexNumber, tol = 1e-9): boolean {
    // The tolerance is absolute. ∞ − ∞ is NaN, so INFINITE does not even equal itself here.
    return Math.abs(this.re - w.re) <= tol && Math.abs(this.im - w.im) <= tol
  }

  toString(): string {
    return formatComplex(this).text
  }
}

/**
 * powInt recognizes this very object to skip the first multiplication, so it has to stay a single
 * shared instance.
 */
export const ONE = new ComplexNumber(1)
export const I = new ComplexNumber(0, 1)

/** A real part, and an imaginary one where there is any. */
export const complex = (re: number, im = 0) => new ComplexNumber(re, im)

const ZERO = new ComplexNumber()
export const INFINITE = new ComplexNumber(Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY)
const UNDEFINED = new ComplexNumber(Number.NaN, Number.NaN)

/** Where e^(−2x) no longer shows beside 1. */
const SATURATED = 20

const timesI = (z: ComplexNumber) => new ComplexNumber(0 - z.im, z.re)
const timesMinusI = (z: ComplexNumber) => new ComplexNumber(z.im, 0 - z.re)

/** Zero times an overflow is zero: the overflow stands for a large finite number. */
const times = (a: number, b: number) => (a === 0 || b === 0 ? 0 : a * b)

const largerPart = (z: ComplexNumber) => Math.max(Math.abs(z.re), Math.abs(z.im))

/** An even power of two that brings a number to a size whose square is a normal double; 1 for nearly all. */
function scaleToUsual(z: ComplexNumber): number {
  const size = largerPart(z)
  // The exponents are even so that sqrt can undo the scale exactly: √(2^−200) is 2^−100. Scaled
  // numbers fall between the two bounds, so sqrt and log call themselves only once. Zero, infinity
  // and NaN get 1.
  if (size >= 1e290 && size < Number.POSITIVE_INFINITY) return 2 ** -200
  return size <= 1e-290 && size > 0 ? 2 ** 400 : 1
}

/** Smith's division, which squares nothing. */
function smithQuotient(z: ComplexNumber, { re: c, im: d }: ComplexNumber): ComplexNumber {
  // Dividing by the larger part keeps |t| ≤ 1. For (1 + 2i)/(3 + 4i) the second branch has t =
  // 0.75 and den = 6.25, which gives 0.44 + 0.08i.
  if (Math.abs(c) >= Math.abs(d)) {
    const t = d / c
    const den = c + d * t
    return new ComplexNumber((z.re + z.im * t) / den, (z.im - z.re * t) / den)
  }
  const t = c / d
  const den = c * t + d
  return new ComplexNumber((z.re * t + z.im) / den, (z.im * t - z.re) / den)
}

function extremeQuotient(z: ComplexNumber, w: ComplexNumber): ComplexNumber {
  const [top, bottom] = [largerPart(z), largerPart(w)]
  // The order of these tests matters: once NaN and 0/0 are gone, an infinite dividend is settled
  // before a zero divisor, and an infinite divisor then leaves 0.
  if (z.isNaN() || w.isNaN() || (top === 0 && bottom === 0)) return UNDEFINED
  if (!z.isFinite()) return w.isFinite() ? INFINITE : UNDEFINED
  if (bottom === 0) return INFINITE
  if (!w.isFinite()) return ZERO
  const [up, down] = [scaleToUsual(z), scaleToUsual(w)]
  // The scaled quotient is up/down times the true one, so the last factor restores it.
  return smithQuotient(z.scale(up), w.scale(down)).scale(down / up)
}

/** A product in which an overflow met its opposite. */
function boundlessProduct(z: ComplexNumber, w: ComplexNumber): ComplexNumber {
  // Zero times infinity has no value; with two nonzero factors the NaN can only come from infinite
  // terms.
  const isLost = z.isNaN() || w.isNaN() || largerPart(z) === 0 || largerPart(w) === 0
  return isLost ? UNDEFINED : INFINITE
}

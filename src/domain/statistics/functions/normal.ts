/** The standard normal distribution, to the last digits in both tails. */

export function normalCdf(z: number): number {
  return normalTail(-z)
}

/** P(Z > z). Rational approximations by Cody (1969). */
export function normalTail(z: number): number {
  const size = Math.abs(z)
  if (size <= 0.67448975) {
    const square = z * z
    return 0.5 - (z * horner(CENTER.over, square)) / horner(CENTER.under, square)
  }
  if (Number.isNaN(z)) return z
  const tail = size > 40 ? 0 : scaledTail(size) * bell(size)
  return z > 0 ? tail : 1 - tail
}

/** ln P(Z > z), also where the probability itself is too small for a number. */
export function logNormalTail(z: number): number {
  return z > 0.67448975 ? Math.log(scaledTail(z)) - (z * z) / 2 : Math.log(normalTail(z))
}

/** Φ⁻¹(p): Acklam's approximation, refined twice against the tail where p lies. */
export function normalQuantile(p: number): number {
  if (!(p >= 0 && p <= 1)) return Number.NaN
  if (p === 0 || p === 1) return p === 0 ? -Infinity : Infinity
  const tail = Math.min(p, 1 - p)
  let z = -lowerQuantile(tail)
  for (let round = 0; round < 2; round++) {
    // Halley's step on P(Z > z) = tail; the density would underflow in the farthest tail.
    const step = ((normalTail(z) - tail) / bell(z)) * Math.sqrt(2 * Math.PI)
    if (Number.isFinite(step)) z += step / (1 - (z * step) / 2)
  }
  return p < 0.5 ? -z : z
}

/** Coefficients of numerators and denominators, highest power first. */
const CENTER = {
  over: [0.06568233791820745, 2.2352520354606837, 161.02823106855587, 1067.6894854603709, 18154.98125334356],
  under: [1, 47.202581904688245, 976.0985517377767, 10260.932208618979, 45507.78933502673],
}
const SHOULDER = {
  over: [
    1.0765576773720192e-8, 0.39894151208813466, 8.883149794388377, 93.50665613217785, 597.2702763948002,
    2494.5375852903726, 6848.190450536283, 11602.65143764735, 9842.714838383978,
  ],
  under: [
    1, 22.266688044328117, 235.387901782625, 1519.3775994075547, 6485.558298266761, 18615.571640885097,
    34900.95272114598, 38912.00328609327, 19685.429676859992,
  ],
}
const FAR = {
  over: [
    0.023073441764940174, 0.215898534057957, 0.12740116116024736, 0.022235277870649807, 0.0014216191932278934,
    2.9112874951168793e-5,
  ],
  under: [
    1, 1.284260096144911, 0.4682382124808651, 0.06598813786892856, 0.0037823963320275824,
    7.297515550839662e-5,
  ],
}

const ACKLAM = {
  center: {
    over: [
      -39.69683028665376, 220.9460984245205, -275.9285104469687, 138.357751867269, -30.66479806614716,
      2.506628277459239,
    ],
    under: [
      -54.47609879822406, 161.5858368580409, -155.6989798598866, 66.80131188771972, -13.28068155288572, 1,
    ],
  },
  tail: {
    over: [
      -0.007784894002430293, -0.3223964580411365, -2.400758277161838, -2.549732539343734, 4.374664141464968,
      2.938163982698783,
    ],
    under: [0.007784695709041462, 0.3224671290700398, 2.445134137142996, 3.754408661907416, 1],
  },
}

function horner(coefficients: number[], x: number): number {
  let sum = 0
  for (const c of coefficients) sum = sum * x + c
  return sum
}

/** P(Z > z)·e^(z²/2) for z > 0.67. */
function scaledTail(z: number): number {
  if (z < 5.656854) return horner(SHOULDER.over, z) / horner(SHOULDER.under, z)
  const square = 1 / (z * z)
  return (1 / Math.sqrt(2 * Math.PI) - (square * horner(FAR.over, square)) / horner(FAR.under, square)) / z
}

/** e^(−z²/2), the square taken in two parts: rounding it would cost digits in the tails. */
function bell(z: number): number {
  const near = Math.trunc(z * 16) / 16
  return Math.exp((-near * near) / 2) * Math.exp((-(z - near) * (z + near)) / 2)
}

function lowerQuantile(p: number): number {
  if (p < 0.02425) {
    const q = Math.sqrt(-2 * Math.log(p))
    return horner(ACKLAM.tail.over, q) / horner(ACKLAM.tail.under, q)
  }
  const q = p - 0.5
  return (q * horner(ACKLAM.center.over, q * q)) / horner(ACKLAM.center.under, q * q)
}

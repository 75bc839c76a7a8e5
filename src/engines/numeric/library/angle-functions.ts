import type { BigNumber, MathJsInstance } from 'mathjs'
import type { AngleUnit } from '../../engine.ts'
import { inverseTrigFunctionNames, trigFunctionNames } from '../../tree/names.ts'
import type { Functions } from './own-functions.ts'

/** The functions that make trigonometry follow the angle unit. They keep big decimals big. */
export function createAngleFunctions(math: MathJsInstance) {
  const functions = math as unknown as Functions

  /** A trigonometric function of `x`, exact at the multiples of 30° and 45°. */
  function tvTrig(name: string, x: unknown, unit: AngleUnit = 'rad'): unknown {
    if (!trigFunctionNames.has(name)) throw new Error(`Undefined function ${name}`)
    const angle = math.isFraction(x) ? x.valueOf() : x
    const special = specialAngle(angle, unit, math)
    if (special === null) return functions[name]!(toRadians(angle, unit, math))

    const sine = specialSine(special, angle)
    const cosine = specialSine((450 - special) % 360, angle)
    const [top, bottom] = {
      sin: [sine, 1],
      cos: [cosine, 1],
      tan: [sine, cosine],
      cot: [cosine, sine],
      sec: [1, cosine],
      csc: [1, sine],
    }[name] ?? [Number.NaN, 1]
    if (Number(bottom) === 0) throw new Error(`${name} no está definida en ese ángulo (división por cero).`)
    return functions.divide!(top, bottom)
  }

  /** An inverse trigonometric function, its angle in the unit. */
  function tvAtrig(name: string, x: unknown, unit: AngleUnit = 'rad'): unknown {
    if (!inverseTrigFunctionNames.has(name) && name !== 'arg') throw new Error(`Undefined function ${name}`)
    return fromRadians(functions[name]!(math.isFraction(x) ? x.valueOf() : x), unit, math)
  }

  function tvAtan2(y: unknown, x: unknown, unit: AngleUnit = 'rad'): unknown {
    return fromRadians(functions.atan2!(y, x), unit, math)
  }

  /** The complex number of modulus `r` and argument `theta`; a real one when its imaginary part is zero. */
  function tvPolar(r: unknown, theta: unknown, unit: AngleUnit = 'rad'): unknown {
    const re = functions.multiply!(r, tvTrig('cos', theta, unit))
    const im = functions.multiply!(r, tvTrig('sin', theta, unit))
    if (math.isComplex(re) || math.isComplex(im)) {
      return functions.add!(re, functions.multiply!(im, math.complex(0, 1)))
    }
    return Number(im) === 0 ? re : math.complex(Number(re), Number(im))
  }

  return { tvTrig, tvAtrig, tvAtan2, tvPolar }
}

/** The library's class of long decimals; all of them have its precision. */
export interface DecimalClass {
  new (value: number | string): BigNumber
  precision: number
  acos(x: number): BigNumber
}

const classOf = (x: BigNumber) => x.constructor as unknown as DecimalClass

/** Half a turn in each unit. */
const halfTurn = { rad: Math.PI, deg: 180, grad: 200 }

/** The angle in whole degrees from 0 to 359 when its sine and cosine are simple roots, else null. */
function specialAngle(x: unknown, unit: AngleUnit, math: MathJsInstance): number | null {
  if (typeof x === 'number') {
    const degrees = unit === 'deg' ? x : (x * 180) / halfTurn[unit]
    // A dozen roundings of the typed angle; near zero the sine is as small as the angle and must not become 0.
    return nearestSpecial(degrees, (k) => Math.abs(degrees - k) <= 3e-15 * Math.max(45, Math.abs(k)))
  }
  if (!math.isBigNumber(x)) return null
  const half = unit === 'rad' ? classOf(x).acos(-1) : halfTurn[unit]
  const degrees = x.times(180).div(half)
  const noise = 10 ** (8 - classOf(x).precision)
  return nearestSpecial(degrees.toNumber(), (k) =>
    degrees
      .minus(k)
      .abs()
      .lte(noise * Math.max(1, Math.abs(k))),
  )
}

function nearestSpecial(degrees: number, isClose: (k: number) => boolean): number | null {
  const k = Math.round(degrees / 15) * 15
  if (!(Math.abs(degrees) < 1e9) || (k % 30 !== 0 && k % 45 !== 0)) return null
  if (k === 0 ? degrees !== 0 : !isClose(k)) return null
  return ((k % 360) + 360) % 360
}

/** √q/2 for the sines of the first quadrant. */
const sineSquares: Record<number, number> = { 0: 0, 30: 1, 45: 2, 60: 3, 90: 4 }

function specialSine(degrees: number, like: unknown): number | BigNumber {
  const acute = degrees % 180 > 90 ? 180 - (degrees % 180) : degrees % 180
  const square = sineSquares[acute] ?? Number.NaN
  const sign = degrees > 180 ? -1 : 1
  if (typeof like === 'number') return square === 0 ? 0 : (sign * Math.sqrt(square)) / 2
  const Decimal = classOf(like as BigNumber)
  return new Decimal(square).sqrt().times(sign).div(2)
}

function toRadians(x: unknown, unit: AngleUnit, math: MathJsInstance): unknown {
  if (unit === 'rad') return x
  if (math.isBigNumber(x)) return x.times(classOf(x).acos(-1)).div(halfTurn[unit])
  return (math as unknown as Functions).multiply!(x, Math.PI / halfTurn[unit])
}

function fromRadians(x: unknown, unit: AngleUnit, math: MathJsInstance): unknown {
  if (unit === 'rad') return x
  if (math.isBigNumber(x)) return x.times(halfTurn[unit]).div(classOf(x).acos(-1))
  const angle = (math as unknown as Functions).multiply!(x, halfTurn[unit] / Math.PI)
  if (typeof angle !== 'number') return angle
  const snapped = Math.round(angle * 1e9) / 1e9
  return Math.abs(angle - snapped) <= 1e-15 * Math.max(1, Math.abs(angle)) ? snapped : angle
}

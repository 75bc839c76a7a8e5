/*
 * Measures the angle between two vectors, writes angles in degrees, gradians or radians, and gives
 * the sine and cosine of an angle. The cosine stays a surd where it can, which lets notable angles
 * be recognised and shown exactly, while the size in radians is always a double. One table of
 * units, by the length of their half turn, serves every conversion.
 */
import type { AngleUnit } from '../../../engines/engine.ts'
import { ExactFraction, writeApprox } from '../../../engines/exact/fraction.ts'
import { type Components, cross, dot, isNull, norm } from './components.ts'
import { VectorError } from './error.ts'
import { SurdNumber, ZERO } from './surd.ts'

export interface Angle {
  rad: number
  cos: SurdNumber
  /** Its whole degrees, when it is a notable angle. */
  notable?: number
}

export interface AngleDisplay {
  tex: string
  text: string
  value: number
  exact: boolean
}

/** Of two vectors that are not null. The arccosine would lose half the digits near 0° and 180°. */
export function angleBetween(u: Components, v: Components): Angle {
  const [p, normal] = [dot(u, v), cross(u, v)]
  // Parallel and perpendicular vectors get an exact 1, -1 or 0 even when their components are
  // decimals; a quotient of decimals would never count as notable.
  const cos = isNull(normal) ? SurdNumber.from(p.sign()) : p.isZero() ? ZERO : p.div(norm(u).mul(norm(v)))
  // Both arguments carry the factor |u||v|, which cancels. The first is never negative, so the
  // result lies between 0 and π.
  const rad = Math.atan2(Math.hypot(...normal.map((x) => x.toNumber())), p.toNumber())
  return { rad, cos, notable: notableAngle(cos) }
}

function notableAngle(cos: SurdNumber): number | undefined {
  // Squaring removes the root: -√3/2 gives 3/4, hence 30, and its sign turns that into 150.
  const acute = cos.exact ? ACUTE_BY_SQUARED_COSINE[cos.square().q?.toString() ?? ''] : undefined
  // The test is against undefined because 0 is a valid acute angle: a cosine of -1 must give 180.
  return acute !== undefined && cos.sign() < 0 ? 180 - acute : acute
}

export function formatAngle({ rad, notable }: Omit<Angle, 'cos'>, unit: AngleUnit): AngleDisplay {
  const { halfTurn, tex: mark, text: sign } = UNITS[unit]
  const value = (rad / Math.PI) * halfTurn
  const { latex: decimalTex, text: decimal } = writeApprox(value)
  if (notable === undefined) {
    return { tex: `\\approx {${decimalTex}}${mark}`, text: `≈ ${decimal}${sign}`, value, exact: false }
  }
  if (unit !== 'rad') {
    // 60° in gradians is 200/3, which is not whole, so its decimal is added in the LaTeX.
    const size = new ExactFraction(notable * halfTurn, 180)
    const tex = size.toLatex() + mark + (size.isInt() ? '' : ` \\approx ${decimalTex}${mark}`)
    return { tex, text: `${size}${sign}`, value, exact: true }
  }
  // Zero has to leave here: like 180/180, it has the denominator 1 and would be written as π.
  if (!notable) return { tex: '0', text: '0 rad', value, exact: true }
  const { n, d } = new ExactFraction(notable, 180)
  const count = n === 1n ? '' : n
  const [tex, text] = d === 1n ? ['\\pi', 'π'] : [`\\frac{${count}\\pi}{${d}}`, `${count}π/${d}`]
  return {
    tex: `${tex} \\approx ${decimalTex}${mark}`,
    text: `${text} ≈ ${decimal}${sign}`,
    value,
    exact: true,
  }
}

export const fromRadians = (rad: number, unit: AngleUnit) =>
  SurdNumber.approx((rad / Math.PI) * UNITS[unit].halfTurn)

export const fromDegrees = (degrees: SurdNumber, unit: AngleUnit) =>
  unit === 'rad'
    ? SurdNumber.approx((degrees.toNumber() / 180) * Math.PI)
    : degrees.mul(UNITS[unit].halfTurn).div(180)

/** Decimals, but for whole quarter turns. */
export function sineAndCosine(angle: SurdNumber, unit: AngleUnit): [sin: SurdNumber, cos: SurdNumber] {
  const { halfTurn } = UNITS[unit]
  let quarters = (2 * angle.toNumber()) / halfTurn
  let isWhole = Math.abs(quarters - Math.round(quarters)) <= 1e-15 * Math.abs(quarters)
  if (angle.rational && unit !== 'rad') {
    const { n, d } = angle.q!.div(halfTurn / 2)
    // Full turns are removed while the number is still exact, so large angles lose no digits: 765°
    // is 17/2 quarters, and 17 % 8 leaves 1/2, which is 45°.
    quarters = new ExactFraction(n % (4n * d), d).toNumber()
    isWhole = d === 1n
  } else if (Math.abs(quarters) > 1e9) {
    throw new VectorError('El ángulo es demasiado grande para calcularlo con precisión.')
  }
  const rad = (quarters * Math.PI) / 2
  // Rounding clears the residue of π, such as the 1.2e-16 that Math.sin gives for a half turn.
  const of = (x: number) => (isWhole ? SurdNumber.from(Math.round(x)) : SurdNumber.approx(x))
  return [of(Math.sin(rad)), of(Math.cos(rad))]
}

const ACUTE_BY_SQUARED_COSINE: Partial<Record<string, number>> = {
  0: 90,
  '1/4': 60,
  '1/2': 45,
  '3/4': 30,
  1: 0,
}

const UNITS = {
  deg: { halfTurn: 180, tex: '^{\\circ}', text: '°' },
  grad: { halfTurn: 200, tex: '^{\\text{g}}', text: 'ᵍ' },
  rad: { halfTurn: Math.PI, tex: '\\,\\text{rad}', text: ' rad' },
}

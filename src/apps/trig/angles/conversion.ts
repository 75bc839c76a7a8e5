import { splitDms } from '../../../domain/geometry/angles.ts'
import { DEG_TO_RAD } from '../../../engines/numeric/format.ts'
import { angleLatex, numberLatex, piLatex, withoutNoise } from '../numbers.ts'

export type AngleUnit = 'deg' | 'rad' | 'grad' | 'rev'

const PER_TURN = { deg: 360, rad: 2 * Math.PI, grad: 400, rev: 1 }

/** One angle in every unit. */
export function convertAngle(value: number, unit: AngleUnit): Record<AngleUnit, number> {
  const deg = value * (360 / PER_TURN[unit])
  return { deg, rad: deg * DEG_TO_RAD, grad: deg / 0.9, rev: deg / 360 }
}

/** Two changes of unit and the way to degrees, minutes and seconds, as LaTeX. */
export function angleConversionSteps(value: number, unit: AngleUnit): string[] {
  const angle = convertAngle(value, unit)
  const [v, rad, grad] = [value, angle.rad, angle.grad].map((x) => numberLatex(x, 6))
  const deg = angleLatex(angle.deg, 6)
  const exact = piLatex(angle.rad, 360)
  const radians = `${exact ?? rad}\\ \\text{rad}`
  const lines = {
    deg: [
      `${deg}\\cdot\\frac{\\pi\\ \\text{rad}}{180^{\\circ}} = ${radians}${exact ? ` \\approx ${rad}\\ \\text{rad}` : ''}`,
      `${deg}\\cdot\\frac{400\\ \\text{grad}}{360^{\\circ}} = ${grad}\\ \\text{grad}`,
    ],
    rad: [
      `${v}\\ \\text{rad}\\cdot\\frac{180^{\\circ}}{\\pi\\ \\text{rad}} = ${deg}`,
      `${v}\\ \\text{rad}\\cdot\\frac{200\\ \\text{grad}}{\\pi\\ \\text{rad}} = ${grad}\\ \\text{grad}`,
    ],
    grad: [
      `${v}\\ \\text{grad}\\cdot\\frac{360^{\\circ}}{400\\ \\text{grad}} = ${deg}`,
      `${v}\\ \\text{grad}\\cdot\\frac{\\pi\\ \\text{rad}}{200\\ \\text{grad}} = ${rad}\\ \\text{rad}`,
    ],
    rev: [
      `${v}\\ \\text{rev}\\cdot 360^{\\circ} = ${deg}`,
      `${v}\\ \\text{rev}\\cdot 2\\pi\\ \\text{rad} = ${radians}`,
    ],
  }
  return [...lines[unit], dmsStep(angle.deg)]
}

/** The three angles on either side that end where this one does. */
export function coterminalAngles(degrees: number): { k: number; deg: number }[] {
  return [-3, -2, -1, 1, 2, 3].map((k) => ({ k, deg: withoutNoise(degrees + 360 * k, degrees) }))
}

/** The six inverse functions at v, in radians; NaN outside their domains. */
export function inverseRatios(v: number) {
  return {
    sin: Math.asin(v),
    cos: Math.acos(v),
    tan: Math.atan(v),
    cot: Math.atan2(1, v),
    sec: Math.acos(1 / v),
    csc: Math.asin(1 / v),
  }
}

function dmsStep(degrees: number): string {
  const { d, m, s, sign } = splitDms(degrees)
  const size = Math.abs(degrees)
  const rest = Math.max(0, withoutNoise(size - d, size))
  const result = `${sign < 0 ? '-' : ''}${angleLatex(d)}\\,${m}'\\,${s}''`
  return `${angleLatex(size, 6)}:\\ ${numberLatex(rest, 6)}\\cdot 60 = {${numberLatex(rest * 60)}}' \\Rightarrow ${result}`
}

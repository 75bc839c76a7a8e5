/*
 * Converts angles between units and writes out the steps as LaTeX, and also gives coterminal
 * angles and the inverse ratios. Degrees are the hub: a value goes first to degrees, and the other
 * units follow from there. The functions share no state, and their results are plain numbers or
 * strings for the caller to show.
 */
import { splitDms } from '../../../domain/geometry/angles.ts'
import { exactLatex } from '../../../domain/geometry/coordinate-latex.ts'
import { DEG_TO_RAD } from '../../../engines/numeric/format.ts'
import {
  angleLatex,
  equalTo,
  equalToAngle,
  numberLatex,
  piLatex,
  signBefore,
  withoutNoise,
} from '../numbers.ts'

export type AngleUnit = 'deg' | 'rad' | 'grad' | 'rev'

/**
 * The size of a full turn in each unit; the ratio of two entries converts one unit into the other.
 */
const PER_TURN = { deg: 360, rad: 2 * Math.PI, grad: 400, rev: 1 }

/** One angle in every unit. */
export function convertAngle(value: number, unit: AngleUnit): Record<AngleUnit, number> {
  // For 150 gradians this is 150 · 360/400 = 135, from which 0.375 turns follow.
  const deg = value * (360 / PER_TURN[unit])
  return { deg, rad: deg * DEG_TO_RAD, grad: deg / 0.9, rev: deg / 360 }
}

/** Two changes of unit and the way to degrees, minutes and seconds, as LaTeX. */
export function angleConversionSteps(value: number, unit: AngleUnit): string[] {
  const angle = convertAngle(value, unit)
  // Radians are written as a multiple of π where one fits, so the step starts from 5π/6 and not
  // from 2.618.
  const v = unit === 'rad' ? (piLatex(value, 360) ?? exactLatex(value)) : numberLatex(value, 6)
  const exact = piLatex(angle.rad, 360)
  const inDegrees = equalToAngle(angle.deg, 6)
  const inGradians = `${equalTo(angle.grad, 6)}\\ \\text{grad}`
  const decimal = `${equalTo(angle.rad, 6)}\\ \\text{rad}`
  // With an exact form, both it and the decimal are shown; otherwise the decimal stands alone.
  const inRadians = exact ? `= ${exact}\\ \\text{rad} ${decimal}` : decimal
  const lines = {
    deg: [
      `${angleLatex(value, 6)}\\cdot\\frac{\\pi\\ \\text{rad}}{180^{\\circ}} ${inRadians}`,
      `${angleLatex(value, 6)}\\cdot\\frac{400\\ \\text{grad}}{360^{\\circ}} ${inGradians}`,
    ],
    rad: [
      `${v}\\ \\text{rad}\\cdot\\frac{180^{\\circ}}{\\pi\\ \\text{rad}} ${inDegrees}`,
      `${v}\\ \\text{rad}\\cdot\\frac{200\\ \\text{grad}}{\\pi\\ \\text{rad}} ${inGradians}`,
    ],
    grad: [
      `${v}\\ \\text{grad}\\cdot\\frac{360^{\\circ}}{400\\ \\text{grad}} ${inDegrees}`,
      `${v}\\ \\text{grad}\\cdot\\frac{\\pi\\ \\text{rad}}{200\\ \\text{grad}} ${inRadians}`,
    ],
    rev: [
      `${v}\\ \\text{rev}\\cdot 360^{\\circ} ${inDegrees}`,
      `${v}\\ \\text{rev}\\cdot 2\\pi\\ \\text{rad} ${inRadians}`,
    ],
  }
  // The step to minutes and seconds comes third, whichever the unit.
  return [...lines[unit], dmsStep(angle.deg)]
}

/** The three angles on either side that end where this one does. */
export function coterminalAngles(degrees: number): { k: number; deg: number }[] {
  // Turn 0 is left out, being the angle itself. For 210° the list is −870, −510, −150, 570, 930
  // and 1290.
  return [-3, -2, -1, 1, 2, 3].map((k) => ({ k, deg: withoutNoise(degrees + 360 * k, degrees) }))
}

/** The six inverse functions at v, in radians; NaN outside their domains. */
export function inverseRatios(v: number) {
  // atan2 with a positive first argument stays between 0 and π, so v = −1 gives 135° where
  // atan(1/v) would give −45°, and v = 0 gives 90°. At 0 the secant and cosecant get 1/v =
  // Infinity, which becomes NaN.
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
  // Works on the size without its sign, which returns in the result. The floor at 0 covers whole
  // degrees that were rounded up past the size, which would leave a negative rest.
  const rest = Math.max(0, withoutNoise(size - d, size))
  const result = `${sign < 0 ? '-' : ''}${angleLatex(d)}\\,${m}'\\,${s}''`
  return `${angleLatex(size, 6)}:\\ ${numberLatex(rest, 6)}\\cdot 60 ${signBefore([rest * 60])} {${numberLatex(rest * 60)}}' \\Rightarrow ${result}`
}

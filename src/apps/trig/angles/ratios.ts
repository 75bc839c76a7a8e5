/** The six ratios of an angle in degrees: as numbers, in closed form, and reduced to the first quadrant. */
import { normalizeDegrees, quadrantOf, referenceAngle } from '../../../domain/geometry/angles.ts'
import { DEG_TO_RAD } from '../../../engines/numeric/format.ts'
import { angleLatex } from '../numbers.ts'

export const TRIG_RATIO_NAMES = ['sin', 'cos', 'tan', 'cot', 'sec', 'csc'] as const
export type RatioName = (typeof TRIG_RATIO_NAMES)[number]

/** As it is written in a sentence. */
export const ratioLabel = (name: RatioName) => (name === 'sin' ? 'sen' : name)

/** On the axes they are exactly 0, ±1 or not finite. */
export function trigRatioValues(degrees: number): Record<RatioName, number> {
  const reference = referenceAngle(degrees)
  const signs = QUADRANT_SIGNS[ruleQuadrant(degrees)]
  const sin = signs.sin * Math.sin(reference * DEG_TO_RAD)
  const cos = signs.cos * Math.sin((90 - reference) * DEG_TO_RAD)
  return { sin, cos, tan: sin / cos, cot: cos / sin, sec: 1 / cos, csc: 1 / sin }
}

/** LaTeX for each ratio; `UNDEFINED` where it has no value. */
export type ExactRatioSet = Record<RatioName, string>
export const UNDEFINED = '\\nexists'

export const inWords = (exact: string) => (exact === UNDEFINED ? '\\text{no definida}' : exact)

/** Null unless the angle is a multiple of 15° or of 18°. */
export function exactTrigValues(degrees: number): ExactRatioSet | null {
  const reference = referenceAngle(degrees)
  const whole = Math.round(reference)
  const entry = EXACT_TRIG_VALUES[whole]
  // Next to an axis, a ratio is huge or tiny, and neither undefined nor 0.
  if (!entry || Math.abs(reference - whole) > (whole % 90 ? 1e-9 : 0)) return null
  const values = trigRatioValues(degrees)
  const signed = (name: RatioName) =>
    values[name] < 0 && entry[name] !== UNDEFINED ? negated(entry[name]) : entry[name]
  return Object.fromEntries(TRIG_RATIO_NAMES.map((name) => [name, signed(name)])) as ExactRatioSet
}

/** The rule that gives the reference angle of θ, and what it says of sine, cosine and tangent. */
export function reduceToFirstQuadrant(degrees: number): { rule: string; latex: Record<Basic, string> } {
  const quadrant = ruleQuadrant(degrees)
  const [turned, reference] = [normalizeDegrees(degrees), referenceAngle(degrees)].map((x) => angleLatex(x))
  const line = (name: Basic) =>
    `\\${name} ${turned} = ${QUADRANT_SIGNS[quadrant][name] < 0 ? '-' : ''}\\${name} ${reference}`
  return { rule: RULES[quadrant], latex: { sin: line('sin'), cos: line('cos'), tan: line('tan') } }
}

/** I to IV, or the axis that the angle lies on. */
export function quadrantText(degrees: number): string {
  const { q, axis } = quadrantOf(degrees)
  return axis ?? ['I', 'II', 'III', 'IV'][q - 1]!
}

type Basic = 'sin' | 'cos' | 'tan'

const QUADRANT_SIGNS = {
  1: { sin: 1, cos: 1, tan: 1 },
  2: { sin: 1, cos: -1, tan: -1 },
  3: { sin: -1, cos: -1, tan: 1 },
  4: { sin: -1, cos: 1, tan: -1 },
}
const RULES = {
  1: '\\theta',
  2: '180^{\\circ}-\\theta',
  3: '\\theta-180^{\\circ}',
  4: '360^{\\circ}-\\theta',
}

/** An axis goes with a neighbouring quadrant, whose formulas hold on it too. */
function ruleQuadrant(degrees: number) {
  const turned = normalizeDegrees(degrees)
  return turned < 90 ? 1 : turned <= 180 ? 2 : turned <= 270 ? 3 : 4
}

/** A sum takes its sign in front of brackets. */
function negated(latex: string): string {
  const isSum = /^\d?(\\sqrt\{\d\})?[+-]/.test(latex)
  return isSum ? `-\\left(${latex}\\right)` : `-${latex}`
}

const FIRST_QUADRANT: Record<number, [sin: string, tan: string, sec: string]> = {
  0: ['0', '0', '1'],
  15: ['\\frac{\\sqrt{6}-\\sqrt{2}}{4}', '2-\\sqrt{3}', '\\sqrt{6}-\\sqrt{2}'],
  18: ['\\frac{\\sqrt{5}-1}{4}', '\\frac{\\sqrt{25-10\\sqrt{5}}}{5}', '\\frac{\\sqrt{50-10\\sqrt{5}}}{5}'],
  30: ['\\frac{1}{2}', '\\frac{\\sqrt{3}}{3}', '\\frac{2\\sqrt{3}}{3}'],
  36: ['\\frac{\\sqrt{10-2\\sqrt{5}}}{4}', '\\sqrt{5-2\\sqrt{5}}', '\\sqrt{5}-1'],
  45: ['\\frac{\\sqrt{2}}{2}', '1', '\\sqrt{2}'],
  54: ['\\frac{\\sqrt{5}+1}{4}', '\\frac{\\sqrt{25+10\\sqrt{5}}}{5}', '\\frac{\\sqrt{50+10\\sqrt{5}}}{5}'],
  60: ['\\frac{\\sqrt{3}}{2}', '\\sqrt{3}', '2'],
  72: ['\\frac{\\sqrt{10+2\\sqrt{5}}}{4}', '\\sqrt{5+2\\sqrt{5}}', '\\sqrt{5}+1'],
  75: ['\\frac{\\sqrt{6}+\\sqrt{2}}{4}', '2+\\sqrt{3}', '\\sqrt{6}+\\sqrt{2}'],
  90: ['1', UNDEFINED, UNDEFINED],
}

/** Cosine, cotangent and cosecant are the sine, tangent and secant of the complementary angle. */
const EXACT_TRIG_VALUES: Partial<Record<number, ExactRatioSet>> = Object.fromEntries(
  Object.entries(FIRST_QUADRANT).map(([degrees, [sin, tan, sec]]) => {
    const [cos, cot, csc] = FIRST_QUADRANT[90 - Number(degrees)]!
    return [degrees, { sin, cos, tan, cot, sec, csc }]
  }),
)

/*
 * Works out the geometry of a conic given in polar form with a focus at the pole. From the same
 * FocalConic record come its centre, vertices and asymptotes, the point at an angle, the angles
 * where r changes sign, a text or LaTeX equation, and the derivation of the Cartesian equation.
 * Positions are measured along one axis, from the focus towards the directrix, and axisOf turns
 * them into coordinates; this lets a single set of formulas serve cosine and sine with either
 * sign.
 */
import { netSum } from '../../../domain/geometry/cancellation.ts'
import { conicOf, normalizeConic } from '../../../domain/geometry/conic-coefficients.ts'
import type { ConicShape } from '../../../domain/geometry/conic-shape.ts'
import type { GeneralConic } from '../../../domain/geometry/conics.ts'
import { exactLatex as d, polynomialLatex } from '../../../domain/geometry/coordinate-latex.ts'
import { type LineABC, lineAlong } from '../../../domain/geometry/lines.ts'
import type { Point } from '../../../domain/geometry/points.ts'
import type { StepRecord } from '../../../engines/engine.ts'
import { namedText } from '../../../engines/text/write-number.ts'
import { conicLatex } from '../toolkit/writing.ts'

/** r = ep/(1 + sign·e·trig θ), with a focus at the pole. A `circle` has the radius `ep`, and e = 0. */
export interface FocalConic {
  circle: boolean
  /**
   * Code that divides by e, 1 − e or e² − 1 has to set the circle and e = 1 apart first.
   */
  e: number
  /** From the focus to the directrix. */
  p: number
  ep: number
  trig: 'cos' | 'sin'
  /**
   * With 1 the directrix lies on the positive side of the pole, with −1 on the negative side.
   */
  sign: 1 | -1
}

export interface FocalElements {
  type: 'Circunferencia' | 'Elipse' | 'Parábola' | 'Hipérbola'
  shape: ConicShape
  vertices: Point[]
  asymptotes: LineABC[]
  directrix?: LineABC
  /** Of an ellipse or a hyperbola. */
  central?: { center: Point; focus2: Point; a: number; b: number; c: number }
}

export function focalConicElements(conic: FocalConic): FocalElements {
  const { e, p, ep } = conic
  const axis = axisOf(conic)
  // Signed distance from the focus; positive values lie on the side of the directrix.
  const at = (along: number): Point => [along * axis[0], along * axis[1]]
  if (conic.circle) {
    return {
      type: 'Circunferencia',
      shape: { kind: 'ellipse', origin: at(0), axis, a: ep, b: ep },
      vertices: [],
      asymptotes: [],
    }
  }
  const directrix = { A: axis[0], B: axis[1], C: -p }
  if (e === 1) {
    // The vertex is halfway between focus and directrix. The minus sign is there because the axis
    // points at the directrix while the parabola opens away from it.
    const shape: ConicShape = { kind: 'parabola', origin: at(p / 2), axis, a: -p / 2, b: 0 }
    return { type: 'Parábola', shape, vertices: [shape.origin], asymptotes: [], directrix }
  }
  // This is e² − 1 as a product, which keeps more digits when e is close to 1 than squaring first
  // would.
  const excess = (e - 1) * (e + 1)
  const root = Math.sqrt(Math.abs(excess))
  // For r = 3/(1 + 0.5 cos θ), ep = 3 and the excess is −0.75, so a = 4, b ≈ 3.46 and the centre
  // is at −2. The vertices below fall at 2 and −6 and the second focus at −4.
  const [a, b, center] = [ep / Math.abs(excess), ep / root, at((e * ep) / excess)]
  // The root equals b/a, the slope of the asymptotes measured from the axis. An ellipse has none.
  const leans = e > 1 ? [root, -root] : []
  return {
    type: e < 1 ? 'Elipse' : 'Hipérbola',
    shape: { kind: e < 1 ? 'ellipse' : 'hyperbola', origin: center, axis, a, b },
    vertices: [at(ep / (1 + e)), at(ep / (e - 1))],
    asymptotes: leans.map((lean) => lineAlong(center, [axis[0] - lean * axis[1], axis[1] + lean * axis[0]])),
    directrix,
    central: { center, focus2: at((2 * e * ep) / excess), a, b, c: a * e },
  }
}

/** The point at an angle in radians, with its foot on the directrix; null at infinity. On a far branch r is negative. */
export function focalConicPoint(conic: FocalConic, theta: number) {
  const denominator = netSum(1, conic.sign * conic.e * Math[conic.trig](theta))
  if (!denominator) return null
  const r = conic.ep / denominator
  const point: Point = [r * Math.cos(theta), r * Math.sin(theta)]
  const [ux, uy] = axisOf(conic)
  // Signed distance from the point to the directrix, negative beyond it. For r = 3/(1 + 2 cos θ)
  // at θ = 180°, r = −3 puts the point at (3, 0); with p = 1.5 the gap is −1.5, and 3/1.5 gives
  // back e = 2.
  const gap = conic.p - point[0] * ux - point[1] * uy
  const foot: Point | null = conic.circle ? null : [point[0] + gap * ux, point[1] + gap * uy]
  return { r, point, foot, pf: Math.abs(r), pd: Math.abs(gap) }
}

/** For e ≥ 1, the ends of the range of degrees in which the denominator is negative, going anticlockwise. */
export function zeroAngles(conic: FocalConic): number[] {
  const [ux, uy] = axisOf(conic)
  // Needs e ≥ 1, since Math.acos gives NaN for an argument above 1. The range is centred on the
  // direction away from the directrix. For 1 + 2 cos θ it runs from 120° to 240°; for 1 − 2 cos θ
  // from 300° through 0° to 60°, so the first end can be the larger.
  const [away, spread] = [Math.atan2(-uy, -ux), Math.acos(1 / conic.e)]
  return [away - spread, away + spread].map((angle) => ((angle * 180) / Math.PI + 360) % 360)
}

/** As a text that can be typed again, or as LaTeX. */
export function formatPolarConic({ circle, e, ep, trig, sign }: FocalConic, { latex = false } = {}): string {
  const write = latex ? d : plainNumber
  if (circle) return `r = ${write(ep)}`
  // A factor of 1 is left out, so e = 1 reads 1 + cos θ.
  const factor = e === 1 ? '' : `${write(e)} `
  return latex
    ? `r = \\dfrac{${write(ep)}}{1 ${sign > 0 ? '+' : '-'} ${factor}${TRIG[trig].latex}}`
    : `r = ${write(ep)}/(1 ${sign > 0 ? '+' : '−'} ${factor}${TRIG[trig].name} θ)`
}

/** From the definition to the Cartesian equation. */
export function focalConicSteps(conic: FocalConic): StepRecord[] {
  const { e, p, ep, trig, sign } = conic
  if (conic.circle) {
    return [
      {
        title: 'r constante',
        latex: `r = ${d(ep)} \\;\\Rightarrow\\; x^2 + y^2 = ${d(ep * ep)}`,
        why: 'r² = x² + y².',
      },
    ]
  }
  // Splits the two letters: `v` is the coordinate along the axis of the conic and `w` the one
  // across it.
  const [v, w] = trig === 'cos' ? 'xy' : 'yx'
  const gap = `${sign > 0 ? '-' : '+'} ${v}`
  // Squaring r = e·|p − sign·v| gives (1 − e²)v² + 2·sign·e²p·v + w² = e²p². For 12/(3 − 2 sen t),
  // e = 2/3 and ep = 4, so the coefficients are 5/9 and −16/3; times 9, the equation is 9x² + 5y²
  // − 48y − 144 = 0.
  const [squared, linear] = [(1 - e) * (1 + e), 2 * sign * e * ep]
  const terms: [number, string][] = [
    [squared, `${v}^2`],
    [linear, v!],
    [1, `${w}^2`],
  ]
  const grouped = polynomialLatex(terms, ' ', d)
  /** 1·|4 + x| is written without its 1. */
  const times = (factor: number) => (factor === 1 ? '' : `${d(factor)}\\,`)
  // The coefficients go in the order x², xy, y², x, y, constant, so sine swaps the places of the
  // squared and the linear terms.
  const q: GeneralConic = conicOf(
    trig === 'cos' ? [squared, 0, 1, linear, 0, -ep * ep] : [1, 0, squared, 0, linear, -ep * ep],
  )
  const bothBranches = e > 1 ? ' (por eso la ecuación recoge las DOS ramas de la hipérbola)' : ''
  return [
    {
      title: 'Definición',
      latex: `|PF| = e\\,|PD| \\;\\Rightarrow\\; \\sqrt{x^2 + y^2} = e\\,\\left|p ${gap}\\right| = ${times(e)}\\left|${d(p)} ${gap}\\right|`,
      why: `F es el polo y la directriz es ${directrixText(conic)}; |PF| = r = √(x² + y²) y |PD| = |${plainNumber(p)} ${gap.replace('-', '−')}|. Al elevar al cuadrado desaparece el valor absoluto${bothBranches}.`,
    },
    {
      title: 'Elevar al cuadrado',
      latex: `x^2 + y^2 = e^2\\,(p ${gap})^2 = ${times(e * e)}(${d(p)} ${gap})^2`,
    },
    {
      title: 'Desarrollar y agrupar',
      latex: `(1 - e^2)\\,${v}^2 ${sign > 0 ? '+' : '-'} 2e^2p\\,${v} + ${w}^2 = e^2p^2 \\;\\Rightarrow\\; ${grouped} = ${d(ep * ep)}`,
    },
    {
      title: 'Ecuación general',
      latex: conicLatex(normalizeConic(q)),
      why: 'Con coeficientes enteros cuando se puede.',
    },
  ]
}

export const directrixText = ({ trig, sign, p }: FocalConic): string =>
  namedText(trig === 'cos' ? 'x' : 'y', sign * p)

export const TRIG = {
  cos: { name: 'cos', latex: '\\cos\\theta' },
  sin: { name: 'sen', latex: '\\operatorname{sen}\\theta' },
}

/** Never with an exponent, which the reader of polar equations would not take. */
export const plainNumber = (x: number): string => PLAIN.format(x).replace('-', '−')
/**
 * The `en` locale fixes the decimal point, and grouping is off so that no comma appears inside a
 * number. Six significant digits turn 2/3 into 0.666667.
 */
const PLAIN = new Intl.NumberFormat('en', { useGrouping: false, maximumSignificantDigits: 6 })

/** The unit vector from the focus towards the directrix. */
const axisOf = ({ trig, sign }: FocalConic): Point => (trig === 'cos' ? [sign, 0] : [0, sign])

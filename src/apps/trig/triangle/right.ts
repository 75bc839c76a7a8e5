/** A right triangle is solved with Pythagoras and the ratios of an acute angle: the laws for any triangle come later. */
import { equalsLatex, operandLatex as operand } from '../../../domain/geometry/coordinate-latex.ts'
import type { StepRecord } from '../../../engines/engine.ts'
import {
  ANGLES,
  equalInDegrees,
  inDegrees,
  isRight,
  othersOf,
  SIDES,
  sideOpposite,
  type TriangleRecord,
} from './solver.ts'

/** The steps of a triangle whose right angle was given, or that has all its sides; null for any other. */
export function rightTriangleSteps(t: TriangleRecord, given: Partial<TriangleRecord>): StepRecord[] | null {
  const right = ANGLES.find((vertex) => isRight(t[vertex]))
  const known = SIDES.filter((side) => given[side] !== undefined)
  // A right angle that merely turns up, say from two sides and another angle, gets null: the
  // student could not have known of it at the start. With three sides Pythagoras reveals it, so
  // that case stays.
  if (!right || (given[right] === undefined && known.length < 3)) return null
  const long = sideOpposite(right)
  // The ratios are taken at the acute angle that was given, if any.
  const acute = othersOf(right)
  // After this P is the given acute angle, if there is one, and the steps below can be written for
  // P alone.
  if (given[acute[1]] !== undefined) acute.reverse()
  const [P, Q] = acute
  const [p, q] = [sideOpposite(P), sideOpposite(Q)]
  const square = (side: (typeof SIDES)[number]) => `${operand(t[side])}^2`
  const complement = {
    title: `Ángulo ${Q}`,
    latex: `${Q} = 90^{\\circ} - ${P} = 90^{\\circ} - ${inDegrees(t[P])} ${equalInDegrees(t[Q])}`,
    why: 'Los dos ángulos agudos de un triángulo rectángulo suman 90°.',
  }
  if (given[P] !== undefined) {
    // The right angle and P are two of the three data, so one side remains, and it picks the row
    // with formulas for the other two. From a hypotenuse of 10 and P = 30°, p = 10·sin 30° = 5 and
    // q = 10·cos 30° ≈ 8.66.
    const [side] = known
    const ratios = {
      [long]: [
        [p, `${long}\\sin ${P}`, `${operand(t[long])}\\cdot\\sin ${inDegrees(t[P])}`],
        [q, `${long}\\cos ${P}`, `${operand(t[long])}\\cdot\\cos ${inDegrees(t[P])}`],
      ],
      [p]: [
        [long, `\\frac{${p}}{\\sin ${P}}`, `\\frac{${operand(t[p])}}{\\sin ${inDegrees(t[P])}}`],
        [q, `\\frac{${p}}{\\tan ${P}}`, `\\frac{${operand(t[p])}}{\\tan ${inDegrees(t[P])}}`],
      ],
      [q]: [
        [long, `\\frac{${q}}{\\cos ${P}}`, `\\frac{${operand(t[q])}}{\\cos ${inDegrees(t[P])}}`],
        [p, `${q}\\tan ${P}`, `${operand(t[q])}\\cdot\\tan ${inDegrees(t[P])}`],
      ],
    }[side!] as [(typeof SIDES)[number], string, string][]
    return [
      complement,
      ...ratios.map(([found, formula, filled]) => ({
        title: found === long ? `Hipotenusa ${long}` : `Cateto ${found}`,
        latex: `${found} = ${formula} = ${filled} ${equalsLatex(t[found])}`,
        why: `sen = opuesto/hipotenusa, cos = adyacente/hipotenusa, tan = opuesto/adyacente.`,
      })),
    ]
  }
  // Undefined when three sides were given; Pythagoras then proves the right angle instead of
  // finding a side.
  const missing = SIDES.find((side) => given[side] === undefined)
  const sum = `${long}^2 = ${p}^2 + ${q}^2`
  // Here `other` is the leg being sought and `opposite` the known one. With a hypotenuse of 5 and
  // a known leg of 4, `other` is √(25 − 16) = 3.
  const [opposite, other] = missing === p ? [q, p] : [p, q]
  const pythagoras = {
    title: 'Teorema de Pitágoras',
    latex: !missing
      ? `${square(p)} + ${square(q)} = ${square(long)} \\Rightarrow ${right} = 90^{\\circ}`
      : missing === long
        ? `${sum} \\Rightarrow ${long} = \\sqrt{${square(p)} + ${square(q)}} ${equalsLatex(t[long])}`
        : `${sum} \\Rightarrow ${other} = \\sqrt{${square(long)} - ${square(opposite)}} ${equalsLatex(t[other])}`,
    why: missing
      ? `La hipotenusa es ${long}, el lado opuesto al ángulo recto ${right}.`
      : 'Los cuadrados de los dos lados menores suman el del mayor: el ángulo opuesto a él es recto.',
  }
  // With both legs given the tangent uses them directly, without the hypotenuse just computed:
  // legs 3 and 4 give 0.75 and P ≈ 36.87°. Otherwise the sine is used.
  const [name, top, bottom] = missing === long ? ['tan', p, q] : ['sin', p, long]
  return [
    pythagoras,
    {
      title: `Ángulo ${P}`,
      latex: `\\${name} ${P} = \\frac{${top}}{${bottom}} ${equalsLatex(t[top as 'a'] / t[bottom as 'a'])} \\Rightarrow ${P} ${equalInDegrees(t[P])}`,
      why: name === 'tan' ? 'tan = opuesto/adyacente.' : 'sen = opuesto/hipotenusa.',
    },
    complement,
  ]
}

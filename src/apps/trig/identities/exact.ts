/** What the algebra engine adds to the numbers: a proof, or a simpler form. */
import type { AngleUnit, CasSuccess, StepRecord } from '../../../engines/engine.ts'
import { readAnswer } from '../../../engines/numeric/formula.ts'
import { type GetCas, runCas, tgNote, tgSteps } from '../../../kit/frames/tool-frame.ts'
import { formula, verdict } from '../parts.ts'
import type { TrigApi } from '../state.ts'
import { asSide, checkIdentity, expandTrigRatios, type Side, VARIABLES } from './check.ts'

export const UNDECIDED = 'No se pudo comprobar numéricamente (dominio muy restringido).'

export async function proveIdentity(ctx: TrigApi['ctx'], cas: GetCas, lhs: Side, rhs: Side) {
  const [l, r] = [expandTrigRatios(lhs.casText), expandTrigRatios(rhs.casText)]
  const [left, right, difference] = await Promise.all([
    simplify(cas, l, lhs.angle),
    simplify(cas, r, lhs.angle),
    simplify(cas, `(${l}) - (${r})`, lhs.angle),
  ])
  if (!difference.ok) return difference
  const isProved = difference.text === '0'
  const steps: (StepRecord | false)[] = [
    left.ok &&
      right.ok && {
        title: 'Escribir todo en senos y cosenos',
        latex: `${left.inputLatex ?? ''} \\;=\\; ${right.inputLatex ?? ''}`,
        why: 'tan = sen/cos, cot = cos/sen, sec = 1/cos, csc = 1/sen.',
      },
    left.ok && { title: 'Simplificar el miembro izquierdo', latex: equality(left) },
    right.ok && { title: 'Simplificar el miembro derecho', latex: equality(right) },
    {
      title: 'Diferencia',
      latex: `\\text{izq} - \\text{der} = ${difference.latex}`,
      why: isProved
        ? 'Como la diferencia es 0 para todo x del dominio, la igualdad es una identidad.'
        : 'Puede requerir condiciones de signo (raíces, valores absolutos).',
    },
  ]
  const conclusion = isProved
    ? 'Identidad demostrada simbólicamente (SymPy reduce la diferencia a 0).'
    : 'SymPy no redujo la diferencia a 0; la verificación numérica es la que decide.'
  return [
    verdict(conclusion, isProved || undefined),
    tgSteps(
      ctx,
      steps.filter((step) => step !== false),
    ),
  ]
}

/** The shorter of two simplifications: of the expression as it is, and written in sines and cosines. */
export async function simplifyExpression(ctx: TrigApi['ctx'], cas: GetCas, expression: Side) {
  const { casText, angle } = expression
  const [direct, expanded] = await Promise.all([
    simplify(cas, casText, angle),
    simplify(cas, expandTrigRatios(casText), angle),
  ])
  const best = expanded.ok && (!direct.ok || expanded.latex.length < direct.latex.length) ? expanded : direct
  if (!best.ok) return best
  const steps = [
    expanded.ok && { title: 'En senos y cosenos', latex: equality(expanded) },
    direct.ok && { title: 'Simplificación directa (trigsimp)', latex: direct.latex },
  ]
  const simplified = asSide(readAnswer(best.text, VARIABLES, { angle }), angle)
  const check = simplified && checkIdentity(expression, simplified)
  const notes =
    check &&
    {
      cierta: `Comprobado numéricamente en ${check.checked} puntos.`,
      falsa: 'Aviso: la comprobación numérica no coincide.',
      indeterminada: UNDECIDED,
    }[check.verdict]
  return [
    formula(ctx, `${(direct.ok ? direct : best).inputLatex ?? ''} = ${best.latex}`),
    tgSteps(
      ctx,
      steps.filter((step) => step !== false),
    ),
    notes && tgNote(notes),
  ]
}

const simplify = (cas: GetCas, expr: string, angle: AngleUnit) =>
  runCas(cas, { op: 'simplify', expr, ...(angle !== 'rad' && { angle }) })
const equality = ({ inputLatex = '', latex }: CasSuccess) => `${inputLatex} = ${latex}`

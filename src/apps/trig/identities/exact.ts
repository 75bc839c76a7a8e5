/** What the algebra engine adds to the numbers: a proof, or a simpler form. */
import type { AngleUnit, StepRecord } from '../../../engines/engine.ts'
import { type GetCas, runCas, tgNote, tgSteps } from '../../../kit/frames/tool-frame.ts'
import { formula, verdict } from '../parts.ts'
import type { TrigApi } from '../state.ts'
import {
  expandTrigRatios,
  type IdentityCheck,
  type Judgement,
  type ReadIdentity,
  type Side,
} from './check.ts'
import type { Letters } from './letters.ts'

export const undecided = ({ checked }: IdentityCheck) =>
  checked < 10
    ? 'No se pudo comprobar numéricamente (dominio muy restringido).'
    : 'No se pudo decidir numéricamente: los valores difieren, quizá solo por el redondeo.'

export async function proveIdentity(ctx: TrigApi['ctx'], cas: GetCas, { lhs, rhs, letters }: ReadIdentity) {
  const proof = await prove(cas, lhs.casText, rhs.casText, lhs.angle)
  if (!proof.ok) return proof
  if (proof.proved)
    return [verdict('Identidad demostrada.', true), tgSteps(ctx, inLetters(proof.steps, letters.show))]
  const [l, r] = [expandTrigRatios(lhs.casText), expandTrigRatios(rhs.casText)]
  const difference = await simplify(cas, `(${l}) - (${r})`, lhs.angle)
  if (!difference.ok) return difference
  return difference.text === '0'
    ? [
        verdict('Identidad demostrada: la diferencia de los miembros se reduce a 0.', true),
        tgNote('No encontré un camino corto con las fórmulas de clase.'),
      ]
    : [
        verdict('No encontré una demostración: la verificación numérica es la que decide.'),
        tgNote('Puede requerir condiciones de signo (raíces, valores absolutos).'),
      ]
}

/** The shorter of two simplifications: of the expression as it is, and written in sines and cosines. */
export async function simplifyExpression(
  ctx: TrigApi['ctx'],
  cas: GetCas,
  expression: Side,
  { show }: Letters,
  compare: (answer: string) => Promise<Judgement>,
) {
  const { casText, angle } = expression
  const [direct, expanded] = await Promise.all([
    simplify(cas, casText, angle),
    simplify(cas, expandTrigRatios(casText), angle),
  ])
  const best = expanded.ok && (!direct.ok || expanded.latex.length < direct.latex.length) ? expanded : direct
  if (!best.ok) return best
  const way = await prove(cas, casText, best.text, angle)
  const { check } = await compare(best.text)
  const notes = {
    cierta: `Comprobado numéricamente en ${check.checked} puntos.`,
    falsa: 'Aviso: la comprobación numérica no coincide.',
    indeterminada: undecided(check),
  }[check.verdict]
  return [
    formula(ctx, show(`${(direct.ok ? direct : best).inputLatex ?? ''} = ${best.latex}`)),
    way.ok && way.proved === true && tgSteps(ctx, inLetters(way.steps, show)),
    notes && tgNote(notes),
  ]
}

const inLetters = (steps: StepRecord[], show: Letters['show']) =>
  steps.map((step) => ({ ...step, latex: show(step.latex) }))

const simplify = (cas: GetCas, expr: string, angle: AngleUnit) =>
  runCas(cas, { op: 'simplify', expr, ...inUnit(angle) })

/** The moves from one side to the other, when `proved`. */
const prove = (cas: GetCas, lhs: string, rhs: string, angle: AngleUnit) =>
  runCas(cas, { op: 'identity', lhs, rhs, ...inUnit(angle) })

const inUnit = (angle: AngleUnit) => (angle === 'rad' ? {} : { angle })

import type { AngleUnit, CasRequest, CasResult } from '../engine.ts'
import { FormulaError } from '../tree/formula-error.ts'
import type { Call, Tree } from '../tree/tree.ts'
import { partsOf } from '../tree/tree.ts'
import { callsAsWritten } from '../tree/write-text.ts'
import { type CalculusName, isCalculusSign } from './calculus-signs.ts'
import { writeCasText } from './cas-text.ts'
import type { DefinedNames } from './defined-names.ts'
import { dialectOf } from './engine-text.ts'
import { inAngleUnit } from './hand-over.ts'
import { readLatex } from './read-latex.ts'

/** Whether a line may hold a derivative, an integral, a limit, a sum or a product. */
export const calculusPattern =
  /\\(?:int|iint|iiint|oint|lim|sum|prod)(?![A-Za-z])|\\[dtc]?frac\s*\{?\s*(?:\\mathrm\s*\{?\s*)?(?:d|\\differentialD|\\partial)(?![A-Za-z])/

/** The tree of a line with signs of calculus; undefined for any other line. */
export function readCalculusLine(latex: string, own?: DefinedNames): Tree | undefined {
  const tree = calculusPattern.test(latex) ? readLatex(latex, dialectOf(latex, own)) : undefined
  return tree && signsIn(tree).length ? tree : undefined
}

/** The signs of calculus of a tree, but not those inside them. */
const signsIn = (tree: Tree): (Call & { name: CalculusName })[] =>
  isCalculusSign(tree) ? [tree] : partsOf(tree).flatMap(signsIn)

function requestOf(name: CalculusName, [expr, variable, ...others]: string[]): CasRequest {
  const request: CasRequest = { op: name, expr: expr!, var: variable! }
  const [first, second] = others
  if (name === 'diff') return { ...request, order: Number(first ?? 1) }
  if (name === 'limit') return { ...request, point: first!, ...(second && { dir: second as '+' | '-' }) }
  return first === undefined ? request : { ...request, lower: first, upper: second! }
}

/**
 * Answers a line through the algebra engine, one request at a time, innermost signs first.
 * `request` is the last one, whose answer this is.
 */
export async function answerCalculus(
  line: Tree,
  run: (request: CasRequest) => Promise<CasResult>,
  { mode, angle = 'rad' }: { mode?: 'exact' | 'decimal'; angle?: AngleUnit } = {},
): Promise<CasResult & { request?: CasRequest }> {
  const warnings: string[] = []
  /** What the answers to the signs leave open: x in 2 + d/dx x², whatever it holds. */
  const letters: string[] = []
  let wanted = mode
  let named: AngleUnit | undefined
  const answerSign = async ({ name, parts }: Call & { name: CalculusName }) => {
    const texts: string[] = []
    for (const part of parts) texts.push(await toText(part))
    const request = requestOf(name, texts)
    const answer = await run(request)
    if (!answer.ok) throw new FormulaError(answer.error || 'El CAS no pudo calcularlo.')
    return { ...answer, request }
  }
  const toText = async (tree: Tree): Promise<string> => {
    const answers = new Map<Tree, string>()
    for (const sign of signsIn(tree)) {
      const {
        text,
        precise = text,
        whole = precise,
        inexact,
        warnings: told,
        angle: unit,
      } = await answerSign(sign)
      // A decimal that stands in for a closed form would come back as an exact fraction.
      if (inexact) wanted = 'decimal'
      if (NO_VALUE.test(text)) {
        throw new FormulaError('Una parte de la línea no tiene un valor finito con el que seguir.')
      }
      // A part without typed angles comes in radians; the line goes on in its own unit.
      answers.set(sign, `(${unit ? inAngleUnit(whole, unit, angle) : whole})`)
      letters.push(...(whole.match(/[A-Za-z]\w*/g) ?? []))
      if (unit) named = angle
      warnings.push(...told)
    }
    return writeCasText(tree, (part, write) => answers.get(part) ?? callsAsWritten(part, write))
  }

  try {
    if (isCalculusSign(line)) {
      const answer = await answerSign(line)
      return { ...answer, warnings: [...warnings, ...answer.warnings] }
    }
    const expr = await toText(line)
    if (expr.includes('=')) {
      throw new FormulaError('Para ecuaciones usa Operaciones → Álgebra → Resolver ecuación.')
    }
    const request: CasRequest = {
      op: 'evaluate',
      expr,
      ...(wanted && { mode: wanted }),
      ...(letters.length && { letters: letters.join(', ') }),
    }
    const answer = await run(request)
    const unit = answer.ok && (answer.angle ?? named)
    return {
      ...answer,
      warnings: [...warnings, ...answer.warnings],
      ...(answer.ok && { request }),
      ...(unit && { angle: unit }),
    }
  } catch (error) {
    if (!(error instanceof FormulaError)) throw error
    return { ok: false, error: error.message, steps: [], warnings: [] }
  }
}

/** Answers that say that there is no value. */
const NO_VALUE = /(?:^|\W)(?:nan|zoo|undefined|diverge|no existe)(?:\W|$)/

import { type VectorValue, vectorValueText } from '../algebra/components.ts'
import { VectorError } from '../algebra/error.ts'
import { componentsTex, equalTo, vectorValueLatex } from '../algebra/latex.ts'
import { formulas, type OperationResult, type Step } from '../operations/result.ts'
import { evaluateVectorExpr, isDefined, objectSymbolTex, type VectorEnv } from './evaluate.ts'
import { collectNames, parseVectorCommand, type VectorExprNode } from './parser.ts'
import { vectorExprSource } from './source.ts'
import type { Operand } from './term.ts'

export interface VectorCommandResult {
  name: string | null
  value: VectorValue
  /** The names that the expression refers to. */
  deps: string[]
  /** Of a vector written as numbers alone: the text of each component. */
  comps: string[] | null
  /** The expression as a text that reads back. */
  exprSrc: string
  /** The worked answer. It is written only for whoever asks: definitions are run at every step of a drag. */
  explain(): { steps: Step[]; tex: string; text: string }
}

export function runVectorCommand(text: string, env: VectorEnv, isNumber?: boolean): VectorCommandResult {
  const { name, expr } = parseVectorCommand(text, (word) => isDefined(word, env), isNumber)
  const calls: OperationResult[] = []
  const term = evaluateLine(expr, env, calls)
  const deps = collectNames(expr).filter((word) => word !== 'e' || isDefined(word, env))
  const comps = expr.k === 'tuple' && !deps.length ? expr.items.map(vectorExprSource) : null
  return {
    name,
    value: term.val,
    deps,
    comps,
    exprSrc: vectorExprSource(expr),
    explain: () => explain(name, term, calls),
  }
}

/** Beside i or j, a k that holds a number is the basis vector where that number makes no sense, as in 3i + 2j − k. */
function evaluateLine(expr: VectorExprNode, env: VectorEnv, calls: OperationResult[]): Operand {
  try {
    return evaluateVectorExpr(expr, env, calls)
  } catch (error) {
    const basis = new Set(collectNames(expr).filter((name) => /^[ijk]$/.test(name)))
    if (basis.size < 2 || ![...basis].some((name) => env.get(name)?.t === 's')) throw error
    calls.length = 0
    const get: VectorEnv['get'] = (name) => (basis.has(name) ? undefined : env.get(name))
    return evaluateVectorExpr(expr, { ...env, get }, calls)
  }
}

/** Reads a field of one number. */
export function evaluateScalarText(text: string, env: VectorEnv) {
  const { name, value, exprSrc } = runVectorCommand(text, env, true)
  if (name || value.t !== 's') throw new VectorError(`«${text}» debe ser un número.`)
  return { number: value.v, exprSrc }
}

/** The value of a field for sliders and limits; undefined while it has none. */
export function numberIn(text: string, env: VectorEnv): number | undefined {
  try {
    return evaluateScalarText(text, env).number.toNumber()
  } catch {
    return undefined
  }
}

function explain(name: string | null, term: Operand, calls: OperationResult[]) {
  const { val, by, node } = term
  const source = vectorExprSource(node)
  const head = name ? objectSymbolTex(name, val) : term.tex.tex
  const result = equalTo(val)
  const answer = head === vectorValueLatex(val) ? result.replace(/^= /, '') : `${head} ${result}`
  const sign = result[0] === '=' ? '=' : '≈'
  const summary = { tex: answer, text: `${name ?? source} ${sign} ${vectorValueText(val)}` }
  if (by) {
    // The whole line is one operation: the steps are its own, after the results that it takes.
    const steps = [...formulas(...calls.slice(0, -1).map(({ tex }) => tex)), ...by.steps]
    return name ? { ...summary, steps: [{ t: `${name} = ${source}:` }, ...steps] } : { ...by, steps }
  }
  const bare = (tex: string) => tex.replace(/\s/g, '')
  const isVector = term.comp && node.k !== 'tuple' && node.k !== 'id'
  const components = isVector ? [componentsTex(term.comp!.map(({ tex }) => tex))] : []
  const forms = [term.tex.tex, term.sub.tex, ...components]
    .filter((form, i, all) => bare(form) !== bare(all[i - 1] ?? ''))
    .filter((form) => bare(form) !== bare(vectorValueLatex(val)))
    .map((form, i) => (i ? `= ${form}` : name ? `${head} = ${form}` : form))
  const lines = forms.length ? [...forms, result] : [answer]
  return { ...summary, steps: formulas(...calls.map(({ tex }) => tex), ...lines) }
}

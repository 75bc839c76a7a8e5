/*
 * Writes a formula typed as text, or a single name, as LaTeX. The text is read into a mathjs tree,
 * which a recursive walk turns into LaTeX from the outside in, and an operand gets brackets where
 * it binds more loosely than its place demands. A text that cannot be read gives null instead of
 * an error.
 */
import {
  isConditionalNode,
  isConstantNode,
  isFunctionNode,
  isSymbolNode,
  type MathNode,
  type OperatorNode,
} from 'mathjs'
import { calleeOf } from '../../../engines/numeric/tree-checks.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { greekNames } from '../../../engines/tree/names.ts'
import { readField, type VectorFieldModel } from '../fields/model.ts'
import { ATOM, binding, NEGATION, PRODUCT, SUM } from './binding.ts'

/** What was understood of a text; null when it cannot be read. */
export function previewLatex(text: string, model: VectorFieldModel): string | null {
  try {
    return exprLatex(readField(text, model).tree)
  } catch {
    return null
  }
}

/** `mu0` as μ₀, and `DeltaT` as ΔT. */
export function nameLatex(name: string): string {
  // The lookahead takes Delta as a prefix when a letter follows: DeltaT splits into Delta and T,
  // while Delta alone is the stem itself. x1 and x_1 both give x with the index 1.
  const [, change, stem, index] = /^(Delta(?=[A-Za-z]))?([A-Za-z]+)_?([A-Za-z\d]*)$/.exec(name) ?? []
  if (!stem) return '?'
  const letter = GREEK.has(stem) ? `\\${stem}` : stem.length > 1 ? `\\mathit{${stem}}` : stem
  const whole = (change ? '\\Delta ' : '') + letter
  return index ? `{${whole}_{${index}}}` : whole
}

function exprLatex(node: MathNode): string {
  if (isConstantNode(node)) return writeNumber(Number(node.value), 15).latex
  if (isSymbolNode(node)) return nameLatex(node.name)
  if (isFunctionNode(node)) return callLatex(calleeOf(node), node.args.map(exprLatex))
  if (isConditionalNode(node)) {
    const [test, yes, no] = [node.condition, node.trueExpr, node.falseExpr].map(exprLatex)
    return `\\begin{cases}${yes} & ${test}\\\\ ${no} & \\text{si no}\\end{cases}`
  }
  // Whatever is none of the kinds tested above is taken for an operator with one or two operands.
  const { op, args } = node as OperatorNode
  const [left, right] = args as [MathNode, MathNode?]
  if (!right) return `${SIGNS[op] ?? op}${inside(left, PRODUCT)}`
  if (op === '/') return `\\frac{${exprLatex(left)}}{${exprLatex(right)}}`
  if (op === '^') {
    const base = exprLatex(left)
    // A base that already holds a power needs brackets, since LaTeX rejects a double superscript.
    // The exponent needs none, as its braces group it.
    return `${binding(left) < ATOM || isFunctionNode(left) || base.includes('^') ? bracketed(base) : base}^{${exprLatex(right)}}`
  }
  // After a minus the right side must bind like a product, so a-(b+c) keeps its brackets and
  // a+(b+c) loses them. A negation there is held to ATOM, so that two signs never meet.
  const second = inside(right, binding(right) === NEGATION ? ATOM : op === '*' || op === '-' ? PRODUCT : SUM)
  if (op !== '*') return `${exprLatex(left)} ${SIGNS[op] ?? op} ${second}`
  // Side by side, 2 and ½ would be a mixed number.
  return `${inside(left, PRODUCT)}${/^(\d|\\frac)/.test(second) ? ' \\cdot ' : '\\,'}${second}`
}

function callLatex(name: string, args: string[]): string {
  const [x = '', y] = args
  if (name === 'sqrt') return `\\sqrt{${x}}`
  if (name === 'cbrt' || name === 'nthRoot') return `\\sqrt[${y ?? 3}]{${x}}`
  if (name === 'abs') return `\\left|${x}\\right|`
  if (name === 'factorial') return `${bracketed(x)}!`
  // The base is the second argument or else the end of the name: log(x, 2) and log2(x) both get
  // the subscript 2.
  if (name.startsWith('log')) return `\\log_{${y ?? name.slice(3)}}${bracketed(x)}`
  const word = name.replace(/^a(?=(sin|cos|tan|cot|sec|csc)h?$)/, 'arc')
  return `\\operatorname{${word}}${bracketed(args.join(',\\,'))}`
}

const GREEK = new Set(greekNames.values())
const SIGNS: Record<string, string> = {
  '<=': '\\le',
  '>=': '\\ge',
  '==': '=',
  '!=': '\\ne',
  and: '\\land',
  or: '\\lor',
  not: '\\lnot ',
}

const bracketed = (latex: string) => `\\left(${latex}\\right)`
const inside = (node: MathNode, least: number) =>
  binding(node) < least ? bracketed(exprLatex(node)) : exprLatex(node)

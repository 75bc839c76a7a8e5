/*
 * Decides what a whole typed line asks for. `planLine` splits off an assignment, turns equations
 * away with advice, parses the rest and loads the matrices it names. If none of them holds symbols
 * the line is evaluated at once; otherwise `casRequest` writes it as text for the algebra engine.
 * Nothing is stored here: a letter to keep the result under is only handed back in the plan.
 */
import type { CasRequest } from '../../../engines/engine.ts'
import { FieldMatrix } from '../algebra/field-matrix.ts'
import type { Cells, MatrixLibrary } from '../library/library.ts'
import { loadMatrixOperand, type MatrixOperand } from '../library/operand.ts'
import { evaluateMatrixLine, matrixExponent } from './evaluate.ts'
import type { LineValue } from './functions.ts'
import { type LineNode, matrixNames, parseMatrixLine } from './parser.ts'

/**
 * A value, perhaps with the letter to keep it under; or, when the line uses symbols, what to ask the algebra engine. `names` are the
 * matrices that it is about.
 */
export type LinePlan = { notes: string[]; names: string[] } & (
  | { value: LineValue; store?: { letter: string; matrix: FieldMatrix } }
  | { request: CasRequest }
)

/** Reads a whole line, such as `C := A*B` or `A*B → C`. */
export function planLine(line: string, library: MatrixLibrary): LinePlan {
  // Both 2D → X and X := 2D give the letter X and the body 2D. Without an assignment the body is
  // the whole line.
  const assignment =
    /^(?<body>.*?)(?:→|->)\s*(?<letter>[A-Z])$/.exec(line) ?? /^(?<letter>[A-Z])\s*:=(?<body>.*)$/.exec(line)
  const { letter, body = line } = assignment?.groups ?? {}
  // This must come before the general test for =, because C = A*B is most likely an assignment and
  // deserves the advice about := instead of that about equations.
  if (/^\s*[A-Z]\s*=/.test(body)) throw new Error('Para guardar una matriz escribe :=, como en C := A*B.')
  if (body.includes('=')) throw new Error(equationAdvice(body, library))
  const { tree, notes } = parseMatrixLine(body)
  // Names that the library lacks are dropped here, not refused. They are still in the tree, and
  // the lookup in `evaluate` gives undefined for them, except for I.
  const names = [...new Set(matrixNames(tree))].filter((name) => Object.hasOwn(library, name))
  const operands = new Map(names.map((name) => [name, loadMatrixOperand(library, name)]))
  // A null `mat` marks an operand with symbols. A name without an operand gives undefined, which
  // does not count as symbolic.
  const symbolic = (node: LineNode) => matrixNames(node).some((name) => operands.get(name)?.mat === null)
  const identity = library.I ? undefined : identityFor(names.map((name) => library[name]!.cells))
  const evaluate = (node: LineNode) =>
    evaluateMatrixLine(node, (name) => operands.get(name)?.mat ?? (name === 'I' ? identity : undefined))
  if (symbolic(tree)) {
    if (letter)
      throw new Error(
        'Solo se pueden guardar matrices en la biblioteca. Las simbólicas se escriben en el Editor.',
      )
    return { notes, names, request: casRequest(tree, operands, symbolic, evaluate) }
  }
  const value = evaluate(tree)
  if (!letter) return { notes, names, value }
  if (!(value instanceof FieldMatrix)) throw new Error('Solo se pueden guardar matrices en la biblioteca.')
  return { notes, names, value, store: { letter, matrix: value } }
}

/** How to get the unknown matrix of an equation; products of matrices keep their order. */
function equationAdvice(line: string, library: MatrixLibrary): string {
  const [, first = '', second = '', right = ''] =
    /^\s*([A-Z])\s*[*·]?\s*([A-Z])\s*=\s*([A-Z])\s*$/.exec(line) ?? []
  const isKnown = (letter: string) => Object.hasOwn(library, letter)
  // Advice for one equation is given only when exactly one factor is known. For AX = B with A
  // stored it proposes A^-1*B, with the inverse on the left because the product does not commute.
  if (isKnown(first) && !isKnown(second)) {
    return `De ${first}·${second} = ${right} sale ${second} = ${first}⁻¹·${right}: escribe ${first}^-1*${right}.`
  }
  if (isKnown(second) && !isKnown(first)) {
    return `De ${first}·${second} = ${right} sale ${first} = ${right}·${second}⁻¹: escribe ${right}*${second}^-1.`
  }
  return 'Aquí no va una ecuación. Despeja la incógnita antes: de A·X = B sale X = A⁻¹·B, y de X·A = B, X = B·A⁻¹.'
}

/** What I stands for beside the square matrices of a line, when they are all of one size. */
function identityFor(matrices: Cells[]): FieldMatrix | undefined {
  const orders = new Set(
    matrices.filter((cells) => cells.length === cells[0]!.length).map(({ length }) => length),
  )
  return orders.size === 1 ? FieldMatrix.identity([...orders][0]!) : undefined
}

/**
 * Keys are the names the parser settles on, so synonyms need no entry. abs is here because |W| is
 * parsed as a call of abs, which for a matrix is its determinant.
 */
const CAS_OPERATIONS: Record<string, string> = {
  abs: 'det',
  det: 'det',
  inv: 'inv',
  rank: 'rank',
  rango: 'rank',
  rref: 'rref',
  transpose: 'transpose',
}

/** Written from the tree, so that the engine reads the line as this app does. */
function casRequest(
  tree: LineNode,
  operands: Map<string, MatrixOperand>,
  symbolic: (node: LineNode) => boolean,
  evaluate: (node: LineNode) => LineValue,
): CasRequest {
  // This runs only for a symbolic tree, so a lone variable here is sure to have an operand.
  if (tree.t === 'call' && CAS_OPERATIONS[tree.name] && tree.args.length === 1 && tree.args[0]!.t === 'var') {
    return { op: 'matrix', sub: CAS_OPERATIONS[tree.name], expr: operands.get(tree.args[0]!.name)!.text }
  }
  // Every piece gets its own brackets or function call, so the engine cannot regroup the line by
  // its own precedence.
  function write(node: LineNode): string {
    if (node.t === 'var' && operands.has(node.name)) return `Matrix(${operands.get(node.name)!.text})`
    // A part without symbols is computed here and sent as its result, so functions that the engine
    // is not asked for can still be used on numeric matrices within a symbolic line.
    if (!symbolic(node)) {
      const value = evaluate(node)
      return value instanceof FieldMatrix ? `Matrix(${value.toText()})` : `(${value})`
    }
    if (node.t === 'neg') return `(-${write(node.a)})`
    if (node.t === 'post') {
      const inner = write(node.a)
      return `transpose(${node.isConjugate ? `conj(${inner})` : inner})`
    }
    // The base may be symbolic but the exponent may not; it goes through `matrixExponent` before
    // it is written, as in W^2.
    if (node.t === 'pow' && !symbolic(node.e))
      return `(${write(node.a)}^(${matrixExponent(evaluate(node.e))}))`
    // The products ∘ and ⊗, and calls on symbolic matrices inside a larger expression, fall
    // through to the error.
    if (node.t === 'bin' && '+-*/'.includes(node.op)) return `(${write(node.a)}${node.op}${write(node.b)})`
    throw new Error(
      'Con matrices simbólicas la línea admite + − * ^ (entero) y det, inv, rank, rref, transpose aplicados a una sola matriz.',
    )
  }
  return { op: 'evaluate', expr: write(tree) }
}

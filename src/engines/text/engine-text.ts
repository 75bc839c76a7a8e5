import { FormulaError } from '../tree/formula-error.ts'
import type { Dialect } from '../tree/grammar.ts'
import type { Takes } from '../tree/token.ts'
import { grouped, type Tree } from '../tree/tree.ts'
import { callsAsWritten, type Spelling, writeText } from '../tree/write-text.ts'
import { casCommandWords, takenByCommand } from './command-bridge.ts'
import { type DefinedNames, functionGiven, ownNames } from './defined-names.ts'
import { readLatex } from './read-latex.ts'

/**
 * The LaTeX of a formula field as the plain text that the engines read: calls with parentheses, matrices as lists.
 * Throws a `FormulaError` for what has no value or two readings; its message is for the user.
 */
export function latexToEngineText(
  latex: string | null | undefined,
  { own, ...dialect }: Dialect & { own?: DefinedNames } = {},
): string {
  const source = String(latex ?? '')
  if (/\\nabla(?![A-Za-z])|∇/.test(source)) {
    throw new FormulaError(
      'El gradiente, la divergencia, el rotacional y el laplaciano se calculan en el CAS (∇(f), ∇·(P, Q, R), ∇×(P, Q, R), ∇²(f)) o en la app Cálculo vectorial.',
    )
  }
  if (!source.trim()) return ''
  try {
    return writeText(readLatex(source, { ...dialectOf(source, own), ...dialect }), spelling)
  } catch (error) {
    throw error instanceof RangeError ? new FormulaError('La fórmula tiene demasiados niveles.') : error
  }
}

/** What a line of the calculator may name, typed or as LaTeX. */
export function dialectOf(line: string, own: DefinedNames = []): Dialect {
  const known = ownNames(own)
  // pib := 4 gives a name to what would be a product.
  const defined = DEFINED.exec(line)?.slice(1).find(Boolean)?.replace(/[{}]/g, '')
  const names = defined ? [...known.names, defined] : known.names
  const given = functionGiven(line)
  const functions = {
    ...COMMANDS,
    ...known.functions,
    ...(defined && { [defined]: 'list' as const }),
    ...(given && { [given.name]: 'list' as const }),
  }
  return { names, functions, keepsUnknown: true }
}

const COMMANDS: Record<string, Takes> = Object.fromEntries(
  casCommandWords.map((word) => [word, takenByCommand(word) ?? 'list']),
)

/** The name in pib := 4, area(b) := b² and 4 → pib. */
const DEFINED =
  /^\s*([A-Za-z][\w{}]*)\s*(?:(?:\\left)?\([^:=]*\)\s*)?(?::=|\\colon)|(?:\\(?:to|rightarrow)(?![A-Za-z])|→|->)\s*([A-Za-z][\w{}]*)\s*$/

const BARS: Record<string, string> = { '|': 'abs', '‖': 'norm', '⌊': 'floor', '⌈': 'ceil' }

const spelling: Spelling = (tree, write) => {
  if (tree.kind === 'bracket') {
    const [first] = tree.rows[0]!
    if (first?.kind === 'bracket' && first.open === '{' && tree.open === '|') return String(sizeOfSet(first))
    const isMatrix = first?.kind === 'bracket' && first.open === '[' && !isVector(first)
    const name = isMatrix && tree.open === '|' ? 'det' : BARS[tree.open]
    if (name) return `${name}(${tree.rows.flat().map(write).join(', ')})`
    return tree.open === '(' && isVector(tree) ? `[${tree.rows[0]!.map(write).join(', ')}]` : undefined
  }
  if (tree.kind === 'operation' && !tree.sign) {
    const [left, right] = tree.parts as [Tree, Tree]
    // derivar x²: a command takes the rest of its line.
    const isCommand = left.kind === 'name' && Object.hasOwn(COMMANDS, left.name) && left.name.length > 1
    return isCommand ? `${left.name} ${write(right)}` : callsAsWritten(tree, write)
  }
  if (tree.kind !== 'operation' || !/^[·×*]$/.test(tree.sign) || !tree.parts.every(isVector)) return undefined
  return `${tree.sign === '×' ? 'cross' : 'dot'}(${tree.parts.map(write).join(', ')})`
}

/** A list in brackets, a matrix of one row or column, and the vector product of two. */
export function isVector(tree: Tree): boolean {
  if (tree.kind === 'operation') return tree.sign === '×' && tree.parts.every(isVector)
  if (tree.kind !== 'bracket' || !/^[([]$/.test(tree.open)) return false
  if (tree.rows.length > 1) return tree.rows.every((row) => row.length === 1)
  const items = tree.rows[0]!
  const isMatrix = items.every((item) => item.kind === 'bracket' && item.open === '[')
  if (!isMatrix) return items.length > 1
  return items.length === 1 || items.every((item) => grouped(item) !== undefined)
}

/** |{1, 2, 2}| is 2. With letters nobody knows whether two elements are equal. */
function sizeOfSet({ rows }: Tree & { kind: 'bracket' }): number {
  const elements = rows[0]!.map((item) => writeText(item))
  if (elements.every((item) => /^-?\d+(?:\.\d+)?$/.test(item))) return new Set(elements.map(Number)).size
  throw new FormulaError('El cardinal de un conjunto se calcula aquí solo con números: escribe |{1, 2, 3}|.')
}

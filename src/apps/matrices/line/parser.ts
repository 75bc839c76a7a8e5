/*
 * Turns a typed line into a tree of matrices, numbers and operations, without computing any
 * matrix. The text is first rewritten so that transposes have one mark and functions one name,
 * then the shared grammar reads it under the settings in `LINES`, and `nodeOf` converts that
 * general tree into the smaller set of `LineNode`. Whatever has no place among those nodes is
 * refused with a sentence for the user. `matrixNames` walks the finished tree, so that a caller
 * can load the matrices before evaluating.
 */
import { ExactFraction } from '../../../engines/exact/fraction.ts'
import { readLine } from '../../../engines/tree/grammar.ts'
import { guessesIn, guessTexts } from '../../../engines/tree/number-marks.ts'
import { joinThousands } from '../../../engines/tree/plain-numeral.ts'
import { grouped, type Tree } from '../../../engines/tree/tree.ts'
import { functionNamed, matrixLineFunctions } from './functions.ts'

export type Operator = '+' | '-' | '*' | '/' | '∘' | '⊗'

export type LineNode =
  | { t: 'num'; v: ExactFraction }
  | { t: 'var'; name: string }
  | { t: 'lit'; rows: LineNode[][] }
  | { t: 'neg' | 'degrees'; a: LineNode }
  | { t: 'post'; isConjugate: boolean; a: LineNode }
  | { t: 'pow'; a: LineNode; e: LineNode }
  | { t: 'call'; name: string; args: LineNode[] }
  | { t: 'bin'; op: Operator; a: LineNode; b: LineNode }

/**
 * What a line such as 2A^T − inv(B) says of matrices, and how its numbers were read. A `post` node is a transpose, in A^H the
 * conjugate one.
 */
export function parseMatrixLine(typed: string): { tree: LineNode; notes: string[] } {
  // The length is checked before the patterns and the recursive reading get to work on the text.
  if (typed.length > LONGEST_LINE) throw new Error('La expresión es demasiado larga.')
  if (!typed.trim()) throw new Error('La expresión está vacía.')
  const line = plainLine(typed)
  // Read as products and differences, [1 2; 3 -4] would be another matrix.
  if (ENTRIES_APART.test(joinThousands(line)))
    throw new Error('Separa las entradas con comas y las filas con punto y coma: [1,2;3,4].')
  const read = readLine(line, LINES)
  return { tree: nodeOf(read), notes: guessTexts(guessesIn(read)) }
}

/** The names of the matrices that a tree uses. */
export function matrixNames(node: LineNode): string[] {
  // Names come in reading order and with repetitions, P·D·P giving P, D, P; `planLine` removes the
  // duplicates. Function names are not included.
  switch (node.t) {
    case 'num':
      return []
    case 'var':
      return [node.name]
    case 'lit':
      return node.rows.flat().flatMap(matrixNames)
    case 'call':
      return node.args.flatMap(matrixNames)
    case 'pow':
      return [node.a, node.e].flatMap(matrixNames)
    case 'bin':
      return [node.a, node.b].flatMap(matrixNames)
    default:
      return matrixNames(node.a)
  }
}

const LONGEST_LINE = 3000
/**
 * Finds, after an opening bracket, an entry followed by spaces and the start of another. A minus
 * counts only when it is glued to what follows: [1 -2] is refused, but [1 - 2] is a difference.
 * Thousands are joined before the test, so that 10 000 is not taken for two entries.
 */
const ENTRIES_APART = /\[[^\]]*[\w)] +(?:-\S|[\d.(])/

/** Each capital is a matrix of its own: PDP^-1 is P·D·P⁻¹. */
const LINES = {
  names: (word: string) => /^[A-Z]$/.test(word),
  functions: Object.fromEntries(Object.keys(matrixLineFunctions).map((name) => [name, 'list' as const])),
  keepsUnknown: true,
  hasRows: true,
  hasMatrices: true,
}

/** Transposes as marks, and functions by one name. */
const plainLine = (typed: string): string =>
  typed
    .replace(/ᵗ|(?<!°[\d ]*)['’′´]|\^ ?(?:[tT](?![a-z])|\([tT]\))/g, 'ᵀ')
    .replace(/\^ ?H(?![a-z])/g, 'ᴴ')
    .replace(/([A-Z]*)([A-Za-z]+)(?= ?\()/g, (word, matrices, name) => {
      // The whole word is tried before splitting off its leading capitals. In Pinv(D) the whole is
      // unknown but inv is a function, so the result is P inv(D); traza(C) is known whole and
      // becomes tr(C). A word with neither reading stays as typed.
      const whole = functionNamed(word)?.name
      const glued = functionNamed(name)?.name
      return whole ?? (glued ? `${matrices} ${glued}` : word)
    })

function nodeOf(tree: Tree): LineNode {
  switch (tree.kind) {
    case 'number':
      return { t: 'num', v: ExactFraction.from(tree.digits) }
    case 'angle': {
      // Each part counts sixtieths of the one before, so parts 30 and 15 give 30 + 15/60 = 121/4.
      // Despite the name, the sum is in degrees.
      const seconds = tree.parts.map((part, k) => ExactFraction.from(part).div(60 ** k))
      return { t: 'degrees', a: { t: 'num', v: seconds.reduce((sum, part) => sum.add(part)) } }
    }
    case 'name':
      // A function name reaching this point has no arguments, as in rango A.
      if (functionNamed(tree.name)) throw new Error(`«${tree.name}» es una función: escribe ${tree.name}(…).`)
      return { t: 'var', name: tree.name }
    case 'call':
      return callOf(tree)
    // P[1,2] is a product.
    case 'entry':
      return { t: 'bin', op: '*', a: nodeOf(tree.of), b: { t: 'lit', rows: [tree.places.map(nodeOf)] } }
    case 'bracket':
      return bracketOf(tree)
    case 'operation':
      return operationOf(tree.sign, tree.parts)
    default:
      throw new Error('Aquí van matrices y números.')
  }
}

function callOf({ name, parts, power }: Tree & { kind: 'call' }): LineNode {
  const known = functionNamed(name)?.name
  if (!known) {
    throw new Error(
      `La función «${name}» no existe. Algunas: det, inv, tr, rango, adj, cof, menores, rref, transpose, norm.`,
    )
  }
  const call = { t: 'call', name: known, args: parts.map(nodeOf) } as const
  // The power applies to the result of the call, not to its arguments.
  return power ? { t: 'pow', a: call, e: nodeOf(power) } : call
}

/** |A| is a determinant, |x| an absolute value, and ||v|| a norm. */
function bracketOf(tree: Tree & { kind: 'bracket' }): LineNode {
  const inside = grouped(tree)
  if (inside && tree.open === '(') return nodeOf(inside)
  const name = inside && { '|': 'abs', '‖': 'norm', '⌊': 'floor', '⌈': 'ceil' }[tree.open as '|']
  // Whether | | means a determinant or an absolute value is not settled here: both become a call
  // of abs, since the kind of the content is not known until it is evaluated.
  if (name) return { t: 'call', name, args: [nodeOf(inside)] }
  if (tree.open !== '[') throw new Error('Una matriz se escribe entre corchetes: [1,2;3,4].')
  const [first] = tree.rows
  // Matrices may also be written as a list of rows. [[1,2],[3,4]] arrives as one row holding two
  // brackets, which are unwrapped into two rows; [1,2;3,4] already has its rows.
  const isOfRows = first!.every((row) => row.kind === 'bracket' && row.open === '[')
  const rows =
    isOfRows && tree.rows.length === 1 ? first!.map((row) => (row as typeof tree).rows[0]!) : tree.rows
  return { t: 'lit', rows: rows.map((row) => row.map(nodeOf)) }
}

function operationOf(sign: string, parts: Tree[]): LineNode {
  const [a, b] = parts.map(nodeOf) as [LineNode, LineNode?]
  const call = (name: string, ...args: LineNode[]): LineNode => ({ t: 'call', name, args })
  if (sign === '√') return b ? call('nthRoot', a, b) : call('sqrt', a)
  if (!b) {
    if (sign === '-') return { t: 'neg', a }
    if (/^[ᵀᴴ]$/.test(sign)) return { t: 'post', isConjugate: sign === 'ᴴ', a }
    if (sign === '!') return call('factorial', a)
    if (sign === '°') return { t: 'degrees', a }
    // A percentage is an exact division, so 50% is 1/2.
    if (sign === '%') return { t: 'bin', op: '/', a, b: { t: 'num', v: ExactFraction.from(100) } }
  } else {
    if (sign === '^') return { t: 'pow', a, e: b }
    if (sign === 'mod') return call('mod', a, b)
    // A product may come as ·, × or with no sign at all, and a quotient as ÷ or a colon; later
    // code sees only * and /.
    const op = /^[·×]?$/.test(sign) ? '*' : /^[÷:]$/.test(sign) ? '/' : sign
    if ('+-*/∘⊗'.includes(op)) return { t: 'bin', op: op as Operator, a, b }
  }
  throw new Error(`No se esperaba «${sign}».`)
}

import { FormulaError } from '../tree/formula-error.ts'
import { type Dialect, readLine } from '../tree/grammar.ts'
import { trigFunctionNames } from '../tree/names.ts'
import type { Takes } from '../tree/token.ts'
import { grouped, type Tree } from '../tree/tree.ts'
import { type Spelling, writeText } from '../tree/write-text.ts'

/**
 * Turns what a person types (`2 sen x`, `sin^2 x`, `5∠30`, `||x|-1|`, `10 000 000`) into the strict syntax of the
 * expression library. `vars` are never split nor called, `functions` are always called.
 * Throws an `Error` with a Spanish sentence for what has no single reading.
 */
export const preprocess = (text: string, names?: KnownNames): string => numericText(readNumeric(text, names))

/** The same text as a tree. */
export function readNumeric(
  text: string,
  { vars = [], functions = [], takes, ...dialect }: KnownNames = {},
): Tree {
  const own = Object.fromEntries(functions.map((name) => [name, takes?.(name) ?? 'list']))
  return readLine(text, { names: vars, functions: own, keepsUnknown: true, ...dialect })
}

type KnownNames = {
  vars?: string[]
  functions?: string[]
  takes?: (name: string) => Takes | undefined
} & Pick<Dialect, 'hasWholeParts' | 'variables' | 'written' | 'shown'>

/** A tree in the strict syntax of the expression library. */
export const numericText = (tree: Tree): string => writeText(tree, spelling(false))

/** In an exponent, as that of e^(i·90°), an angle is a number: there a degree is π/180 in any unit. */
const spelling =
  (isInExponent: boolean): Spelling =>
  (tree, write) => {
    switch (tree.kind) {
      case 'angle':
        return `((${tree.parts.map((part, k) => (k ? `${part}/${60 ** k}` : part)).join('+')})*${degree(isInExponent)})`
      case 'call':
        return call(tree, write, isInExponent)
      case 'bracket':
        return bracket(tree, write)
      case 'operation':
        return operation(tree, write, isInExponent)
      default:
        return undefined
    }
  }

const degree = (isInExponent: boolean) => (isInExponent ? 'pi/180' : 'tvDeg')

function call(tree: Tree & { kind: 'call' }, write: (tree: Tree) => string, isInExponent: boolean) {
  const { name, parts, power } = tree
  if (name.includes("'")) throw new FormulaError(NO_PRIMES)
  const isAngular = isInExponent && (trigFunctionNames.has(name) || name === 'cis')
  if (isAngular) return writeText(tree, spelling(false))
  if (name === 'exp' && !isInExponent) return writeText(tree, spelling(true))
  // Whether it is the decimal one is for whoever computes to say.
  return name === 'log' && parts.length === 1 && !power ? `log(${write(parts[0]!)})` : undefined
}

function bracket({ open, rows }: Tree & { kind: 'bracket' }, write: (tree: Tree) => string) {
  const [first] = rows[0]!
  const name = { '|': 'abs', '‖': 'norm', '⌊': 'floor', '⌈': 'ceil' }[open as '|']
  if (open === '{') throw new FormulaError('No se reconoce el carácter «{».', 'syntax')
  if (open !== '[' && rows.flat().length > 1)
    throw new FormulaError('Aquí va un solo valor. Un vector se escribe entre corchetes: [1, 2].', 'syntax')
  return name && `${name}(${write(first!)})`
}

function operation(
  { sign, parts }: Tree & { kind: 'operation' },
  write: (tree: Tree) => string,
  isInExponent: boolean,
) {
  const [first, second] = parts as [Tree, Tree]
  if (sign.startsWith("'")) throw new FormulaError(NO_PRIMES)
  switch (sign) {
    case '°':
      return `(${held(first, write)}*${degree(isInExponent)})`
    case '%':
      return `(${held(first, write)}/100)`
    case 'ᵀ':
      return `transpose(${write(first)})`
    case '∠':
      return `tvPolar(${write(first)}, ${writeText(second, spelling(false))})`
    case 'nCr':
    case 'nPr':
      return `${sign}(${write(first)}, ${write(second)})`
    case '^':
      return isInExponent || !hasDegrees(second)
        ? undefined
        : `${held(first, write)}^(${writeText(second, spelling(true))})`
    case '×':
    case '·':
      return isVector(first) && isVector(second)
        ? `${sign === '×' ? 'cross' : 'dot'}(${write(first)}, ${write(second)})`
        : undefined
    default:
      return undefined
  }
}

const held = (tree: Tree, write: (tree: Tree) => string) =>
  tree.kind === 'operation' ? `(${write(tree)})` : write(tree)

const hasDegrees = (tree: Tree): boolean =>
  tree.kind === 'angle' ||
  (tree.kind === 'operation' && (tree.sign === '°' || tree.parts.some(hasDegrees))) ||
  Boolean(grouped(tree) && hasDegrees(grouped(tree)!))

/** A list in brackets; a matrix of one column is one, too. */
const isVector = (tree: Tree): boolean =>
  tree.kind === 'bracket' && tree.open === '[' && tree.rows[0]!.length > 1

const NO_PRIMES =
  'La prima (′) no tiene aquí valor numérico: una derivada se calcula en el CAS o con d/dx, y una ecuación como y″ + y = 0, en Ecuaciones diferenciales.'

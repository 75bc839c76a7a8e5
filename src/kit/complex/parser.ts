import { numbersTakenBy } from '../../engines/functions.ts'
import { functionElsewhere } from '../../engines/text/wording.ts'
import { type Dialect, readLine } from '../../engines/tree/grammar.ts'
import { countingLetterNames, isCalculatorCall, trigFunctionNames } from '../../engines/tree/names.ts'
import { grouped, type Tree } from '../../engines/tree/tree.ts'
import { writeText } from '../../engines/tree/write-text.ts'
import { complexFunctionTable } from './functions.ts'

/** An expression of complex numbers. `t` tells the kind. */
export type ComplexExprNode =
  | { t: 'num'; v: number }
  | { t: 'const'; name: 'pi' | 'e' }
  | { t: 'imag' }
  | { t: 'var'; name: string }
  | { t: 'neg' | 'abs' | 'fact' | 'deg'; a: ComplexExprNode }
  /** r∠θ */
  | { t: 'angle'; r: ComplexExprNode; th: ComplexExprNode }
  | { t: 'bin'; op: '+' | '-' | '*' | '/' | '^'; a: ComplexExprNode; b: ComplexExprNode }
  | { t: 'call'; name: string; args: ComplexExprNode[] }

/** Reads a typed expression. What cannot be read throws an `Error` that tells the user why. `vars` are names that stay whole. */
export function parseComplexExpr(
  text: string,
  { vars = [] }: { vars?: Iterable<string> } = {},
): ComplexExprNode {
  if (!text.trim()) throw new Error('Escribe una expresión.')
  const names = [...vars]
  return complexExpression(readLine(withoutHabits(text), complexDialect(names)), names)
}

/**
 * A text with habits of books written out: a bar for the conjugate, whatever its letter, and j40 for 40j, as engineers have it. A ° or an exponent belongs to the number
 * alone, and reads on.
 */
export const withoutHabits = (text: string): string =>
  text
    .replace(/(\p{L}\d?)[\u0304\u0305]/gu, ' conj($1)')
    .replace(/\\(?:overline|bar) *\{([^{}]*)\}/g, '\\operatorname{conj}\\left($1\\right)')
    .replace(
      /(?<![\p{L}\d_\\])j(\d+)(?:(?:[.,]|\{,\})(\d+))?(?![\d°º]| *[\^²³])/gu,
      (_, whole, decimals = '0') => `(j·${whole}.${decimals})`,
    )

/** What a line of complex numbers has of its own. */
export const complexDialect = (names: readonly string[]): Dialect => ({ names, functions: FUNCTIONS })

const FUNCTIONS: Dialect['functions'] = {
  ...{ Log: [1, 2], pow: [2], polar: [2] },
  ...{ Sqrt: 'one', Exp: 'one', gamma: 'one', heaviside: 'one', Heaviside: 'one' },
}

/** The name that each function has here, where others call it differently. */
const NAMES: ReadonlyMap<string, string> = new Map(
  Object.entries({ Log: 'log', Sqrt: 'sqrt', Exp: 'exp', Heaviside: 'heaviside', cbrt: 'nthRoot' }),
)

/** They take or give an angle in the unit in use. */
const OF_ANGLES = new Set([...trigFunctionNames, 'arg', 'cis', 'polar'])

/** Other ways to write z^w and r∠θ. */
const AS_SIGNS = new Map<string, (a: ComplexExprNode, b: ComplexExprNode) => ComplexExprNode>([
  ['pow', (a, b) => ({ t: 'bin', op: '^', a, b })],
  ['polar', (r, th) => ({ t: 'angle', r, th })],
])

/** A line, or a part of it, as an expression of complex numbers. `vars` win over the names that mean something here. */
export function complexExpression(line: Tree, vars: readonly string[]): ComplexExprNode {
  const number = (v: number): ComplexExprNode => ({ t: 'num', v })
  const times = (a: ComplexExprNode, b: ComplexExprNode): ComplexExprNode => ({ t: 'bin', op: '*', a, b })

  /** An exponent is a number, also that of e^(i·90°): there a degree is π/180 in any unit. */
  function read(tree: Tree, isExponent: boolean): ComplexExprNode {
    const degrees = (a: ComplexExprNode): ComplexExprNode =>
      isExponent
        ? times(a, { t: 'bin', op: '/', a: { t: 'const', name: 'pi' }, b: number(180) })
        : { t: 'deg', a }
    switch (tree.kind) {
      case 'number':
        return number(Number(tree.digits))
      case 'angle':
        return degrees(number(tree.parts.reduce((sum, part, k) => sum + Number(part) / 60 ** k, 0)))
      case 'name':
        return named(tree.name)
      case 'bracket': {
        const inside = grouped(tree)
        if (!inside) throw notOne(tree)
        if (tree.open === '|' || tree.open === '‖') return { t: 'abs', a: read(inside, isExponent) }
        if (/[⌊⌈]/.test(tree.open)) throw elsewhere(tree.open === '⌊' ? 'floor' : 'ceil')
        return read(inside, isExponent)
      }
      case 'call':
        return called(tree, isExponent)
      case 'operation': {
        const [first, second] = tree.parts as [Tree, Tree]
        const polar = loweredAngle(tree)
        if (polar) return { t: 'angle', r: read(polar[0], false), th: read(polar[1], false) }
        if (tree.sign === '∠') return { t: 'angle', r: read(first, false), th: read(second, false) }
        const a = read(first, isExponent)
        if (tree.parts.length === 1) {
          if (tree.sign === '°') return degrees(a)
          if (tree.sign === '%') return { t: 'bin', op: '/', a, b: number(100) }
          const t = ({ '-': 'neg', '!': 'fact', '√': 'sqrt' } as const)[tree.sign]
          if (!t) throw stray(tree.sign)
          return t === 'sqrt' ? { t: 'call', name: t, args: [a] } : { t, a }
        }
        if (tree.sign === '√') return { t: 'call', name: 'nthRoot', args: [a, read(second, false)] }
        const op = OPERATIONS[tree.sign]
        if (!op) throw stray(tree.sign)
        return { t: 'bin', op, a, b: read(second, isExponent || op === '^') }
      }
      default:
        throw notOne(tree)
    }
  }

  function named(name: string): ComplexExprNode {
    if (vars.includes(name)) return { t: 'var', name }
    if (/^[ij]$/.test(name)) return { t: 'imag' }
    const [, factor] = /^j(\d+)$/.exec(name) ?? []
    if (factor) throw new Error(`¿${factor}^…·j o (${factor}j)^…? Escribe uno de los dos.`)
    if (name === 'Infinity')
      throw new Error('∞ no es un número: escribe uno muy grande, o usa un límite en el CAS.')
    return name === 'pi' || name === 'e' ? { t: 'const', name } : { t: 'var', name }
  }

  function called(tree: Tree & { kind: 'call' }, isExponent: boolean): ComplexExprNode {
    const name = NAMES.get(tree.name) ?? tree.name
    if (!complexFunctionTable.has(name) && !OF_ANGLES.has(name) && !AS_SIGNS.has(name)) {
      const { written = name } = tree
      const isKnown = isCalculatorCall(name) || countingLetterNames.includes(name)
      throw isKnown ? elsewhere(written) : new Error(`No conozco «${written}».`)
    }
    const isNumber = name === 'exp' || (isExponent && !OF_ANGLES.has(name))
    const args = tree.parts.map((part) => read(part, isNumber))
    // ∛z is the principal root, as √[3]z that a formula field draws for it.
    if (tree.name === 'cbrt') args.push(number(3))
    const [fewest, most] = numbersTakenBy(name) ?? (AS_SIGNS.has(name) ? [2, 2] : [1, 1])
    if (args.length < fewest || args.length > most) {
      const { written = name } = tree
      throw new Error(`«${written}» necesita ${most > 1 ? 'dos argumentos' : 'un argumento'}.`)
    }
    const call = AS_SIGNS.get(name)?.(args[0]!, args[1]!) ?? { t: 'call', name, args }
    return tree.power ? { t: 'bin', op: '^', a: call, b: read(tree.power, true) } : call
  }

  return read(line, false)
}

/**
 * The modulus and the argument of 2 with a lowered 60°, as Spanish textbooks write 2∠60°; null for anything else. The signs of
 * 2_60° and √2_60° stand around the whole in the tree, and belong to one of the two.
 */
function loweredAngle(tree: Tree): [r: Tree, th: Tree] | null {
  if (tree.kind !== 'operation') return null
  if (tree.sign === '_') {
    const [r, th] = tree.parts as [Tree, Tree]
    return /°|pi/.test(writeText(th)) ? [r, th] : null
  }
  const [inside] = tree.parts
  if (tree.parts.length !== 1 || inside?.kind !== 'operation') return null
  const over = (part: Tree): Tree => ({ ...tree, parts: [part] })
  if (tree.sign === '°' && inside.sign === '_') return [inside.parts[0]!, over(inside.parts[1]!)]
  const polar = tree.sign === '√' ? loweredAngle(inside) : null
  return polar && [over(polar[0]), polar[1]]
}

/** The names of the variables that an expression uses, in order of appearance. */
export function freeVariables(node: ComplexExprNode, found = new Set<string>()): Set<string> {
  switch (node.t) {
    case 'var':
      return found.add(node.name)
    case 'neg':
    case 'abs':
    case 'fact':
    case 'deg':
      return freeVariables(node.a, found)
    case 'angle':
      return freeVariables(node.th, freeVariables(node.r, found))
    case 'bin':
      return freeVariables(node.b, freeVariables(node.a, found))
    case 'call':
      return node.args.reduce((names, argument) => freeVariables(argument, names), found)
    default:
      return found
  }
}

const OPERATIONS: Readonly<Record<string, '+' | '-' | '*' | '/' | '^'>> = {
  ...{ '+': '+', '-': '-', '': '*', '*': '*', '·': '*', '×': '*', '/': '/', '÷': '/', ':': '/', '^': '^' },
}

const elsewhere = (name: string) => new Error(functionElsewhere(name, 'números complejos'))
const stray = (sign: string) =>
  isCalculatorCall(sign)
    ? elsewhere(sign)
    : new Error(`«${sign}» no tiene aquí sentido: va una sola expresión.`)

/** Textbooks write 3 + 4i as (3,4). */
const notOne = (tree: Tree) =>
  new Error(
    tree.kind === 'bracket' && tree.open === '(' && tree.rows.flat().length === 2
      ? `«${writeText(tree)}» es ambiguo: escribe el par como a+bi, o el decimal con punto.`
      : 'Aquí va un solo valor.',
  )

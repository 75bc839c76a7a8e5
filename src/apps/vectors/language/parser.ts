/*
 * Turns a typed line into a tree of VectorExprNode, with the name before the equals sign set
 * apart. parseVectorCommand cuts off the definition and gives the rest to a Reader, which respells
 * some notations, lets the shared readLine build a general tree and converts that tree recursively
 * through node. The predicate isNamed is consulted at nearly every stage, since the same letters
 * read differently once an object bears them. Errors raised while reading come out as VectorError,
 * with messages meant for the person typing.
 */
import { readLine } from '../../../engines/tree/grammar.ts'
import { grouped, type Tree } from '../../../engines/tree/tree.ts'
import { VectorError } from '../algebra/error.ts'
import {
  type FunctionName,
  isFunctionName,
  LETTER,
  normalizeObjectName,
  SPANISH_FUNCTIONS,
  VECTOR_CONSTANTS,
  VECTOR_FUNCTIONS,
} from './names.ts'

/**
 * A `num` keeps its digits as text, so vectorExprSource can give them back unchanged. Tuples built
 * by the Reader hold two or three items.
 */
export type VectorExprNode =
  | { k: 'num'; text: string }
  | { k: 'id'; name: string }
  | { k: 'tuple'; items: VectorExprNode[] }
  | { k: 'neg' | 'abs' | 'degrees'; a: VectorExprNode }
  | { k: 'call'; name: FunctionName; items: VectorExprNode[] }
  | BinaryNode

export interface BinaryNode {
  k: 'bin'
  /** Empty for a product whose factors stand side by side. */
  op: '+' | '-' | '*' | '/' | '·' | '×' | '^' | ''
  a: VectorExprNode
  b: VectorExprNode
}

export interface ParsedVectorCommand {
  /** What stands before the equals sign. */
  name: string | null
  expr: VectorExprNode
}

/**
 * `isNamed` tells the names of the objects: theirs win over those of functions. Where one number is asked for, 2(1,5) is 3 and
 * no vector.
 */
export function parseVectorCommand(
  typed: string,
  isNamed: (word: string) => boolean,
  isNumber = false,
): ParsedVectorCommand {
  if (typed.length > LONGEST_TEXT) throw new VectorError('La expresión es demasiado larga.')
  // Without a definition the match is null, so `definition` is empty, `name` is null and the whole
  // text is read as the expression. F_1 := (1, 2) gives the name F1 and leaves (1, 2).
  const [definition = '', written] = DEFINITION.exec(typed) ?? []
  const name = written === undefined ? null : normalizeObjectName(written)
  const text = typed.slice(definition.length)
  if (!text.trim()) {
    throw new VectorError(name ? `Falta la expresión después de «${name} =».` : 'Escribe una expresión.')
  }
  return { name, expr: new Reader(isNamed, !isNumber).read(text) }
}

/** The names that an expression refers to; constants are none. */
export function collectNames(node: VectorExprNode): string[] {
  if (node.k === 'num') return []
  if (node.k === 'id') return VECTOR_CONSTANTS.includes(node.name) ? [] : [node.name]
  // Of a call only the arguments count, not the function's name. Repeated names stay repeated: u·u
  // gives u twice.
  return ('items' in node ? node.items : node.k === 'bin' ? [node.a, node.b] : [node.a]).flatMap(collectNames)
}

const LONGEST_TEXT = 1000
/**
 * Anchored at the start, so an equals sign further on stays in the expression, where operation
 * refuses it.
 */
const DEFINITION = new RegExp(`^\\s*(${LETTER}+(?:_?[\\d₀-₉]+[xyz]?)?)\\s*:?=`)

/** What the line's tree means with vectors: `a x b` is their product, PQ the vector between two points. */
class Reader {
  constructor(
    private readonly isNamed: (word: string) => boolean,
    private readonly hasPoints: boolean,
  ) {}

  /**
   * The order of the replacements matters. Accents go first, so that módulo finds the key modulo,
   * and `<` becomes `[` before ∠ is examined, because the lookbehind accepts `[` but not `<`.
   * ABxCD is split into AB x CD unless an object bears the whole word.
   */
  read(typed: string): VectorExprNode {
    const text = typed
      .replace(/[áéíóú]/g, (letter) => letter.normalize('NFD')[0]!)
      .replaceAll('<', '[')
      .replaceAll('>', ']')
      // ∠(u, v), but not 5∠30°
      .replace(/(?<=(?:^|[-+*·×/÷^=(,;[|]) *)∠/g, 'angle')
      .replace(/(?<!\w)([A-Z]{2})x([A-Z]{2})(?!\w)/g, (word, AB, CD) =>
        this.isNamed(word) ? word : `${AB} x ${CD}`,
      )
    // A function whose name an object bears is left out, so the reader sees the object. Spanish
    // names pass through as they are and are translated later in call.
    const functions = [...VECTOR_FUNCTIONS, ...Object.keys(SPANISH_FUNCTIONS)]
      .filter((name) => !this.isNamed(name))
      .map((name) => [name, 'list'] as const)
    try {
      return this.node(
        readLine(text, {
          names: this.isNamed,
          functions: Object.fromEntries(functions),
          keepsUnknown: true,
          hasPoints: this.hasPoints,
        }),
      )
    } catch (error) {
      // Errors thrown by the conversion are passed on as they are; those of the shared reader keep
      // their message but change class.
      throw error instanceof VectorError ? error : new VectorError((error as Error).message)
    }
  }

  /**
   * An arrow property, so that it keeps `this` when handed to map.
   */
  private readonly node = (tree: Tree): VectorExprNode => {
    switch (tree.kind) {
      case 'number':
        // Only an unsigned exponent is checked here; product checks a signed one, which is
        // doubtful only when something follows it.
        return this.number(tree.digits, /e\d+$/i.exec(tree.digits)?.[0])
      case 'angle': {
        const [degrees, ...parts] = tree.parts.map((text): VectorExprNode => ({ k: 'num', text }))
        // Each further part is divided by the next power of 60: 30, 15 and 36 become 30 + 15/60 +
        // 36/3600.
        const whole = parts.reduce<VectorExprNode>(
          (a, part, k) => binary('+', a, binary('/', part, { k: 'num', text: `${60 ** (k + 1)}` })),
          degrees!,
        )
        return { k: 'degrees', a: whole }
      }
      case 'name':
        return { k: 'id', name: tree.name === 'pi' ? 'π' : tree.name }
      case 'call':
        return this.call(tree)
      case 'bracket':
        return this.bracket(tree)
      case 'operation':
        return this.operation(tree.sign, tree.parts, tree.isApart)
      default:
        throw new VectorError('Aquí van números y vectores.')
    }
  }

  /** `hides` is the name that its exponent could be taken for: e1 in 2e1, e in 2e+3v. */
  private number(text: string, hides?: string): VectorExprNode {
    if (hides && this.isNamed(hides)) {
      // For 2e1 with an object e1, the two readings offered are 2*e1 and 2*10^1.
      const [product, power] = [text.replace(/e/i, '*$&'), text.replace(/e\+?/i, '*10^')]
      throw new VectorError(`«${text}» es ambiguo porque existe ${hides}: escribe ${product} o ${power}.`)
    }
    return { k: 'num', text }
  }

  private call({ name: known, written = known, parts, power }: Tree & { kind: 'call' }): VectorExprNode {
    const items = parts.map(this.node)
    // A log with one argument is taken as base ten; with two it keeps its name.
    const name = SPANISH_FUNCTIONS[known] ?? (known === 'log' && items.length === 1 ? 'log10' : known)
    if (!isFunctionName(name)) throw new VectorError(`La función «${written}» no está en Vectores.`)
    const call = { k: 'call', name, items } as const
    // An exponent written on the function applies to the result of the call.
    return power ? binary('^', call, this.node(power)) : call
  }

  private bracket(tree: Tree & { kind: 'bracket' }): VectorExprNode {
    const inside = grouped(tree)
    // Bars become a node of their own, but plain round brackets vanish, since the shape of the
    // tree already holds the grouping.
    if (inside && /^[|‖]$/.test(tree.open)) return { k: 'abs', a: this.node(inside) }
    if (inside && tree.open === '(') return this.node(inside)
    const items = tree.rows.flat().map(this.node)
    if (items.length < 2 || items.length > 3 || tree.rows.length > 1) {
      throw new VectorError(`Un vector tiene 2 o 3 componentes; aquí hay ${items.length}.`)
    }
    // Looks beneath a minus too, so (5, -30°) is refused just like (5, 30°).
    if (items.some((item) => (item.k === 'neg' ? item.a : item).k === 'degrees')) {
      throw new VectorError('Una componente no es un ángulo. Con módulo y ángulo, escribe 5∠30°.')
    }
    return { k: 'tuple', items }
  }

  private operation(sign: string, parts: Tree[], isApart?: boolean): VectorExprNode {
    const [left, right, index] = parts as [Tree, Tree, Tree?]
    // Factors side by side are passed on unconverted, because product has to inspect the raw
    // trees.
    if (!sign) return this.product(left, right, isApart)
    const [a, b] = parts.map(this.node) as [VectorExprNode, VectorExprNode?]
    if (sign === '√') {
      // The second part is the index of the root: with 3 the call is cbrt(a), with 4 it is
      // nthRoot(a, 4), and without one sqrt(a).
      const isCube = right?.kind === 'number' && right.digits === '3'
      return {
        k: 'call',
        name: !b ? 'sqrt' : isCube ? 'cbrt' : 'nthRoot',
        items: !b || isCube ? [a] : [a, b],
      }
    }
    if (!b) {
      if (sign === '-') return { k: 'neg', a }
      if (sign === '°') return { k: 'degrees', a }
      if (sign === '!') return { k: 'call', name: 'factorial', items: [a] }
      if (sign === '%') return binary('/', a, { k: 'num', text: '100' })
    } else if (!index) {
      if (sign === '∠') {
        const of = (name: 'cos' | 'sin'): VectorExprNode => ({ k: 'call', name, items: [b] })
        // Polar form: 5∠30° becomes 5 beside the tuple (cos 30°, sin 30°), an ordinary multiple of
        // a vector.
        return binary('', a, { k: 'tuple', items: [of('cos'), of('sin')] })
      }
      if (sign === 'mod') return { k: 'call', name: 'mod', items: [a, b] }
      if (/^[-+*/·×^]$/.test(sign)) return binary(sign as BinaryNode['op'], a, b)
      if (/^[:÷]$/.test(sign)) return binary('/', a, b)
    }
    throw new VectorError(
      sign === '=' ? 'Solo puede haber un «=» (nombre = expresión).' : `No esperaba «${sign}» aquí.`,
    )
  }

  private product(left: Tree, right: Tree, isApart = false): VectorExprNode {
    const isPoint = (tree: Tree) =>
      tree.kind === 'name' && /^[A-Z]$/.test(tree.name) && this.isNamed(tree.name)
    // With objects P and Q, PQ becomes vec(P, Q); factors marked as apart remain a product.
    if (!isApart && isPoint(left) && isPoint(right))
      return { k: 'call', name: 'vec', items: [this.node(left), this.node(right)] }
    // The shared reader takes `u x v` as (u x) v. When no object is called x, that shape is turned
    // into u×v.
    if (left.kind === 'operation' && !left.sign && !this.isNamed('x')) {
      const [u, x] = left.parts as [Tree, Tree]
      if (x.kind === 'name' && x.name === 'x') return binary('×', this.node(u), this.node(right))
    }
    // Called only for the error it may throw: with an object e, 2e+3v is refused as ambiguous.
    if (left.kind === 'number' && !isApart) this.number(left.digits, /e(?=[-+]\d+$)/i.exec(left.digits)?.[0])
    return binary('', this.node(left), this.node(right))
  }
}

const binary = (op: BinaryNode['op'], a: VectorExprNode, b: VectorExprNode): BinaryNode => ({
  k: 'bin',
  op,
  a,
  b,
})

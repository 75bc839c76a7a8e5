/*
 * Converts the grammar's tree into an `Expression`, the plain data that later stages share. One
 * `Reader` walks the tree from the top down, and each kind of node has its branch: calls,
 * brackets, signs beside one operand and signs between several. Tables map the signs to operator
 * or function names. The one state that changes on the way is whether the walk is inside an
 * exponent, which decides how a degree is written. Formulas that could be read in two ways, or
 * that have no single value, end in a message to the user instead of a guess.
 */
import { refuseCountOfDivisors } from '../../../engines/text/congruences.ts'
import { mostArguments, trigFunctionNames } from '../../../engines/tree/names.ts'
import { grouped, type Operation, type Tree, ungrouped } from '../../../engines/tree/tree.ts'
import { fail } from './errors.ts'
import { SET_LEVELS, SET_SIGNS } from './set-notation.ts'

/** A formula of an algorithm. The run, the typeset field and the Python script are all made from this one reading. */
export type Expression =
  | { kind: 'number'; value: number }
  | { kind: 'logical'; value: boolean }
  /** As written, holes included. */
  | { kind: 'text'; value: string }
  /** 10 m/s, or a unit alone. */
  | { kind: 'quantity'; amount: number | null; unit: string }
  | { kind: 'name'; name: string }
  | { kind: 'group'; inside: Expression }
  /** `name` is the expression library's: add, unaryMinus, smallerEq. A product may be written with a blank alone: 20 m. */
  | { kind: 'operator'; name: string; args: Expression[]; isApart?: boolean | undefined }
  /** a < b ≤ c */
  | { kind: 'chain'; relations: string[]; args: Expression[] }
  | { kind: 'call'; name: string; args: Expression[] }
  /** An argument given by name. */
  | { kind: 'named'; name: string; inside: Expression }
  | { kind: 'element'; inside: Expression; args: Expression[] }
  | { kind: 'list'; args: Expression[] }
  | { kind: 'range'; start: Expression; end: Expression; step: Expression | null }
  | { kind: 'choice'; condition: Expression; yes: Expression; no: Expression }
  | { kind: 'conversion'; inside: Expression; unit: string }

export type ExpressionOf<Kind> = Extract<Expression, { kind: Kind }>

/** The name that the degree sign multiplies by. */
export const DEGREE = 'tvDeg'
/** Stands for ′ in a name, and before the unit of a number. */
export const PRIME = 'TVPRIME'
export const UNIT_MARK = '\u0001'

/** The formula that a tree says. `own` are the operands that only algorithms have. */
export function expressionOf(
  tree: Tree,
  own: ReadonlyMap<Tree, Expression>,
  { vars, anyName }: { vars: readonly string[]; anyName: boolean },
): Expression {
  return new Reader(own, vars, anyName).read(tree)
}

/** The library's names of the operators, by their signs: between two operands, and beside one. */
const BINARY: Partial<Record<string, string>> = {
  ...{ '+': 'add', '-': 'subtract', '/': 'divide', '÷': 'divide', '^': 'pow', mod: 'mod', div: 'div' },
  ...{ '': 'multiply', '*': 'multiply', '·': 'multiply', '×': 'multiply', and: 'and', or: 'or', '⊻': 'xor' },
  ...{ '.*': 'dotMultiply', './': 'dotDivide', '.^': 'dotPow' },
}
const RELATIONS: Partial<Record<string, string>> = {
  ...{ '==': 'equal', '!=': 'unequal', '<': 'smaller', '>': 'larger', '<=': 'smallerEq', '>=': 'largerEq' },
}
const UNARY: Partial<Record<string, string>> = {
  ...{ '-': 'unaryMinus', '+': 'unaryPlus', not: 'not', '!': 'factorial' },
}
/** Signs that are functions. */
const CALLS: Partial<Record<string, string>> = {
  ...{ '|': 'abs', '‖': 'norm', '⌊': 'floor', '⌈': 'ceil', ᵀ: 'transpose' },
  ...{ '√': 'nthRoot', '∠': 'tvPolar', nCr: 'nCr', nPr: 'nPr' },
  ...Object.fromEntries([...SET_SIGNS.values()].map(({ sign, name }) => [sign, name])),
}

const group = (inside: Expression): Expression => ({ kind: 'group', inside })
const call = (name: string, ...args: Expression[]): Expression => ({ kind: 'call', name, args })
/**
 * The return type is left to inference so that `between` can spread the result and add `isApart`
 * to what is known to be an operator.
 */
const operator = (name: string, ...args: Expression[]) => ({ kind: 'operator' as const, name, args })
const number = (value: number): Expression => ({ kind: 'number', value })
/**
 * Undoes the replacement made before tokenizing, so names in the result have their ′ again.
 */
const primed = (name: string) => name.replaceAll(PRIME, '′')

class Reader {
  /** In an exponent, as that of e^(i·90°), an angle is a number: there a degree is π/180 in any unit. */
  private isInExponent = false

  constructor(
    private readonly own: ReadonlyMap<Tree, Expression>,
    private readonly vars: readonly string[],
    private readonly anyName: boolean,
  ) {}

  read(tree: Tree): Expression {
    // Own operands come first because they are disguised as names: without this lookup a quoted
    // text would be read as a variable called "".
    const own = this.own.get(tree)
    if (own) return own
    switch (tree.kind) {
      case 'number':
        return number(Number(tree.digits))
      case 'angle':
        // Each part is worth a sixtieth of the one before it: 30° 15′ 36″ gives 30 + 15/60 +
        // 36/3600, that is 30.26 degrees.
        return this.inDegrees(
          tree.parts.map((part, k) => number(Number(part) / 60 ** k)).reduce((a, b) => operator('add', a, b)),
        )
      case 'text':
        return { kind: 'text', value: tree.text }
      case 'name': {
        const truth = /^(verdadero|true)$|^(?:falso|false)$/.exec(tree.name)
        // The first group of the pattern takes part only in the true words, so for «falso» it is
        // undefined and the value is false.
        return truth
          ? { kind: 'logical', value: truth[1] !== undefined }
          : { kind: 'name', name: primed(tree.name) }
      }
      case 'call': {
        const { power, parts } = tree
        // The ′ of a program's own name has been replaced by PRIME before this point, so an
        // apostrophe left here is that of a derivative.
        if (tree.name.includes("'"))
          fail('La prima (′) no tiene aquí valor numérico: una derivada se calcula en el CAS.')
        // A name without an entry has no limit here.
        const most = mostArguments.get(tree.name)
        if (most && parts.length > most)
          fail(`«${tree.name}» lleva ${most > 1 ? 'dos argumentos' : 'un solo argumento'}.`)
        const isAngular = trigFunctionNames.has(tree.name) || tree.name === 'cis'
        // The arguments wait in a function because the flag has to be set before they are read. In
        // e^(i·sin(90°)) the 90° is an angle again, while the argument of exp counts as an
        // exponent.
        const args = () => parts.map((part) => this.read(ungrouped(part)))
        const called = call(
          primed(tree.name),
          ...(isAngular ? this.within(false, args) : tree.name === 'exp' ? this.within(true, args) : args()),
        )
        // The power written on the name applies to the result: sin²(x) becomes (sin(x))^2.
        return power ? operator('pow', group(called), this.read(power)) : called
      }
      case 'entry':
        return {
          kind: 'element',
          inside: this.read(tree.of),
          args: tree.places.map((place) => this.read(ungrouped(place))),
        }
      case 'bracket':
        return this.bracket(tree)
      case 'operation':
        return tree.parts.length > 1 ? this.between(tree) : this.beside(tree)
      default:
        return fail('Falta un valor.')
    }
  }

  private inDegrees(angle: Expression): Expression {
    // In an exponent 90° becomes 90·(π/180). Elsewhere it is 90·DEGREE, whose value is left to
    // whoever evaluates the name.
    const degree = operator('divide', { kind: 'name', name: 'pi' }, number(180))
    return group(operator('multiply', angle, this.isInExponent ? degree : { kind: 'name', name: DEGREE }))
  }

  private bracket(tree: Tree & { kind: 'bracket' }): Expression {
    const { open, rows } = tree
    const inside = grouped(tree)
    // Every row is read, but only the first is kept: a matrix takes the branch below that reads
    // its rows one by one.
    const [first] = rows.map((row) => row.map((item) => this.read(item)))
    const items = first!
    const [only] = items
    // {1..10} is made from its two ends. A range with a step goes to `tvSet` like any other item,
    // and with no items the call has no arguments.
    if (open === '{')
      return only?.kind === 'range' && !only.step
        ? call('tvSetRange', only.start, only.end)
        : call('tvSet', ...items)
    if (open === '[' && rows.length > 1)
      return { kind: 'list', args: rows.map((row) => this.bracket({ ...tree, rows: [row] })) }
    // A lone range in brackets already stands for its list; wrapping it would give a list with a
    // list inside.
    if (open === '[')
      return items.length === 1 && only!.kind === 'range' ? only! : { kind: 'list', args: items }
    if (!inside) fail('Aquí va un solo valor. Un vector se escribe entre corchetes: [1, 2].')
    // The opening sign chooses the function: |x| is abs(x), while a round bracket has no entry and
    // stays a group.
    return CALLS[open] ? call(CALLS[open], only!) : group(only!)
  }

  private beside({ sign, parts }: Operation): Expression {
    const a = this.read(parts[0]!)
    // The unit follows the mark in the same string, so this test goes before the lookups by whole
    // sign. 20 m becomes one quantity; an amount that is not a plain number is multiplied by the
    // unit.
    if (sign.startsWith(UNIT_MARK)) {
      const unit = sign.slice(UNIT_MARK.length)
      if (a.kind === 'number') return { kind: 'quantity', amount: a.value, unit }
      return operator('multiply', a, { kind: 'quantity', amount: null, unit })
    }
    if (sign === '°') return this.inDegrees(a)
    if (sign === '%') return group(operator('divide', a, number(100)))
    // Beside one operand √ is the square root; between two, the same entry of the table gives
    // `nthRoot`.
    if (CALLS[sign]) return call(sign === '√' ? 'sqrt' : CALLS[sign], a)
    // The pattern covers the six names in RELATIONS, and a chain is a condition too. The group
    // keeps `not (a < b)` from being taken as `(not a) < b` when it is written out.
    const isCondition = a.kind === 'chain' || (a.kind === 'operator' && /equal|er(?:Eq)?$/.test(a.name))
    return operator(UNARY[sign] ?? unknown(sign), sign === 'not' && isCondition ? group(a) : a)
  }

  private between(tree: Operation): Expression {
    const { sign, parts } = tree
    const [left, right] = parts as [Tree, Tree]
    if (isRelation(sign)) return this.related(tree)
    // An empty sign is a product written without one. With `anyName` these two checks are skipped.
    if (sign === '' && !this.anyName) {
      refuseCountOfDivisors(tree, this.vars)
      this.checkFactor(left, right)
    }
    // Only the right side of ^ enters an exponent. Once inside one, the operands of nested
    // operations stay in it.
    const [a, b] = [this.read(left), this.within(sign === '^' || this.isInExponent, () => this.read(right))]
    if (CALLS[sign]) return call(CALLS[sign], a, b)
    if (sign === '?') return { kind: 'choice', condition: a, yes: b, no: this.read(parts[2]!) }
    // Signs group from the left, so 1..2..9 arrives as (1..2)..9: what was read as the end, 2,
    // turns out to be the step. A bracketed range on the left is not taken apart.
    if (sign === '..')
      return a.kind === 'range' && left.kind !== 'bracket'
        ? { kind: 'range', start: a.start, step: a.end, end: b }
        : { kind: 'range', start: a, step: null, end: b }
    // In f(x = 3) the name on the left is kept and only the kind changes. Anything but a name
    // there cannot be an argument given by name.
    if (sign === '=')
      return a.kind === 'name'
        ? { ...a, kind: 'named', inside: b }
        : fail('Escribe una sola fórmula en cada renglón.')
    // This holds for vectors written out in the formula; a variable that contains a vector still
    // gives `multiply`.
    if (/[×·]/.test(sign) && a.kind === 'list' && b.kind === 'list')
      return call(sign === '×' ? 'cross' : 'dot', a, b)
    // 7 mod 2k is taken of the whole product.
    const isProduct = right.kind === 'operation' && right.sign === '' && /^(?:mod|div)$/.test(sign)
    return { ...operator(BINARY[sign] ?? unknown(sign), a, isProduct ? group(b) : b), isApart: tree.isApart }
  }

  /**
   * The earlier value is put back because contexts nest: in e^(sin(30°) + i·90°) the 30° is read
   * as an angle, and the 90° after it must be in the exponent again.
   */
  private within<T>(isInExponent: boolean, read: () => T): T {
    const before = this.isInExponent
    this.isInExponent = isInExponent
    const result = read()
    this.isInExponent = before
    return result
  }

  /** a < b ≤ c is one condition; of the relations of sets only one stands in each. */
  private related(last: Operation): Expression {
    // The tree of a < b ≤ c is (a < b) ≤ c. The loop goes down the left side and puts each link in
    // front, so the links end in reading order and `first` is a. There is one operand more than
    // there are relations.
    const links: Operation[] = []
    let first: Tree = last
    for (; first.kind === 'operation' && isRelation(first.sign); first = first.parts[0]!) links.unshift(first)
    const args = [first, ...links.map(({ parts }) => parts[1]!)].map((part) => this.read(part))
    const [{ sign }] = links as [Operation]
    if (links.length === 1)
      return RELATIONS[sign] ? operator(RELATIONS[sign], ...args) : call(CALLS[sign]!, ...args)
    const relations = links.map(({ sign }) => RELATIONS[sign] ?? fail(ONE_RELATION))
    return { kind: 'chain', relations, args }
  }

  /** In b/2a, the letter may stand above the bar or below it. */
  private checkFactor(left: Tree, right: Tree) {
    // For b/2a the left side is b/2 and the right side is a. An own operand on the right, such as
    // a unit, is let through.
    const [above, factor] = left.kind === 'operation' && /^[/÷]$/.test(left.sign) ? left.parts : []
    // ½·m·v² begins with a fraction of numbers.
    if (factor?.kind !== 'number' || above?.kind === 'number' || this.own.has(right)) return
    // The leftmost leaf is what touches the number: in b/2a² it is a, and the message shows «a…».
    // A bracket has no name and raises no doubt.
    let first = right
    while (first.kind === 'operation') first = first.parts[0]!
    if (!('name' in first)) return
    const [number, next] = [factor.written, first === right ? primed(first.name) : `${primed(first.name)}…`]
    fail(
      `«/${number}${next}» se puede leer de dos maneras: escribe /(${number}${next}) para dividir entre todo, o /${number}·${next} para dividir solo entre ${number}.`,
    )
  }
}

/**
 * Level 4 is that of the set relations, which `related` turns into calls when one stands alone.
 */
const isRelation = (sign: string) => RELATIONS[sign] !== undefined || SET_LEVELS.get(sign) === 4
const unknown = (sign: string) => fail(`No se reconoce el carácter «${sign}».`)
const ONE_RELATION =
  'Escribe una sola relación de conjuntos (∈, ∉, ⊂…) en cada comparación; para unir varias usa ∧: x ∈ A ∧ x ∉ B.'

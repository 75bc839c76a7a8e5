import { trigFunctionNames } from '../../../engines/tree/names.ts'
import { grouped, type Operation, type Tree, ungrouped } from '../../../engines/tree/tree.ts'
import { fail } from './errors.ts'
import type { Expression } from './expression.ts'
import { SET_SIGNS } from './set-notation.ts'

/** The name that the degree sign multiplies by. */
export const DEGREE = 'tvDeg'
/** Stands for ′ in a name, and before the unit of a number. */
export const PRIME = 'TVPRIME'
export const UNIT_MARK = '\u0001'

/** The formula that a tree says. `own` are the operands that only algorithms have. */
export function expressionOf(tree: Tree, own: ReadonlyMap<Tree, Expression>, anyName: boolean): Expression {
  return new Reader(own, anyName).read(tree)
}

/** The library's names of the operators, by their signs between two operands. */
const BINARY: Partial<Record<string, string>> = {
  ...{ '+': 'add', '-': 'subtract', '/': 'divide', '÷': 'divide', '^': 'pow', '.^': 'dotPow' },
  ...{
    '': 'multiply',
    '*': 'multiply',
    '·': 'multiply',
    '×': 'multiply',
    '.*': 'dotMultiply',
    './': 'dotDivide',
  },
  ...{ mod: 'mod', div: 'div', and: 'and', or: 'or', '⊻': 'xor' },
}
const RELATIONS: Partial<Record<string, string>> = {
  ...{ '==': 'equal', '!=': 'unequal', '<': 'smaller', '>': 'larger', '<=': 'smallerEq', '>=': 'largerEq' },
}
const UNARY: Partial<Record<string, string>> = {
  '-': 'unaryMinus',
  '+': 'unaryPlus',
  not: 'not',
  '!': 'factorial',
}
const FENCES: Partial<Record<string, string>> = { '|': 'abs', '‖': 'norm', '⌊': 'floor', '⌈': 'ceil' }
const SETS = new Map(
  [...SET_SIGNS.values()].map(({ sign, name, precedence }) => [sign, { name, precedence }]),
)

const group = (inside: Expression): Expression => ({ kind: 'group', inside })
const call = (name: string, ...args: Expression[]): Expression => ({ kind: 'call', name, args })
const operator = (name: string, ...args: Expression[]): Expression => ({ kind: 'operator', name, args })
const number = (value: number): Expression => ({ kind: 'number', value })
const primed = (name: string) => name.replaceAll(PRIME, '′')

class Reader {
  /** In an exponent, as that of e^(i·90°), an angle is a number: there a degree is π/180 in any unit. */
  private isInExponent = false

  constructor(
    private readonly own: ReadonlyMap<Tree, Expression>,
    private readonly anyName: boolean,
  ) {}

  read(tree: Tree): Expression {
    const own = this.own.get(tree)
    if (own) return own
    switch (tree.kind) {
      case 'number':
        return number(Number(tree.digits))
      case 'angle':
        return this.inDegrees(
          tree.parts.map((part, k) => number(Number(part) / 60 ** k)).reduce((a, b) => operator('add', a, b)),
        )
      case 'text':
        return { kind: 'text', value: tree.text }
      case 'name': {
        const truth = /^(verdadero|true)$|^(?:falso|false)$/.exec(tree.name)
        return truth
          ? { kind: 'logical', value: truth[1] !== undefined }
          : { kind: 'name', name: primed(tree.name) }
      }
      case 'call': {
        const { power, parts } = tree
        if (tree.name.includes("'"))
          fail('La prima (′) no tiene aquí valor numérico: una derivada se calcula en el CAS.')
        const isAngular = trigFunctionNames.has(tree.name) || tree.name === 'cis'
        const args = () => parts.map((part) => this.read(ungrouped(part)))
        const called = call(
          primed(tree.name),
          ...(isAngular ? this.within(false, args) : tree.name === 'exp' ? this.within(true, args) : args()),
        )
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
    const degree = operator('divide', { kind: 'name', name: 'pi' }, number(180))
    return group(operator('multiply', angle, this.isInExponent ? degree : { kind: 'name', name: DEGREE }))
  }

  private bracket(tree: Tree & { kind: 'bracket' }): Expression {
    const { open, rows } = tree
    const inside = grouped(tree)
    const [first] = rows.map((row) => row.map((item) => this.read(item)))
    if (open === '{') {
      const ends = inside?.kind === 'operation' && inside.sign === '..' ? inside.parts : undefined
      return ends ? call('tvSetRange', ...ends.map((end) => this.read(end))) : call('tvSet', ...first!)
    }
    if (open === '[') {
      if (rows.length > 1)
        return {
          kind: 'list',
          args: rows.map((row) => ({ kind: 'list', args: row.map((item) => this.read(item)) })),
        }
      return first!.length === 1 && first![0]!.kind === 'range' ? first![0]! : { kind: 'list', args: first! }
    }
    if (!inside) fail('Aquí va un solo valor. Un vector se escribe entre corchetes: [1, 2].')
    return FENCES[open] ? call(FENCES[open], first![0]!) : group(first![0]!)
  }

  private beside({ sign, parts }: Operation): Expression {
    const a = this.read(parts[0]!)
    if (sign.startsWith(UNIT_MARK)) {
      const unit = sign.slice(UNIT_MARK.length)
      if (a.kind === 'number') return { kind: 'quantity', amount: a.value, unit }
      return operator('multiply', a, { kind: 'quantity', amount: null, unit })
    }
    if (sign === '°') return this.inDegrees(a)
    if (sign === '%') return group(operator('divide', a, number(100)))
    if (sign === 'ᵀ') return call('transpose', a)
    if (sign === '√') return call('sqrt', a)
    const isWhole =
      a.kind === 'chain' ||
      (a.kind === 'operator' && /^(?:equal|unequal|(?:small|larg)er(?:Eq)?)$/.test(a.name))
    if (sign === 'not') return operator('not', isWhole ? group(a) : a)
    const name = UNARY[sign]
    return name ? operator(name, a) : fail(`No se reconoce el carácter «${sign}».`)
  }

  private between(tree: Operation): Expression {
    const { sign, parts } = tree
    const [left, right, third] = parts as [Tree, Tree, Tree?]
    const set = SETS.get(sign)
    if (isRelation(sign)) return this.related(tree)
    if (set) return call(set.name, this.read(left), this.read(right))
    switch (sign) {
      case '?':
        return { kind: 'choice', condition: this.read(left), yes: this.read(right), no: this.read(third!) }
      case '..': {
        const [start, step] = left.kind === 'operation' && left.sign === '..' ? left.parts : [left]
        return {
          kind: 'range',
          start: this.read(start!),
          end: this.read(right),
          step: step ? this.read(step) : null,
        }
      }
      case '=':
        if (left.kind !== 'name') fail('Escribe una sola fórmula en cada renglón.')
        return { kind: 'named', name: primed(left.name), inside: this.read(right) }
      case '√':
        return right.kind === 'number' && right.digits === '3'
          ? call('cbrt', this.read(left))
          : call('nthRoot', this.read(left), this.read(right))
      case '∠':
        return call('tvPolar', this.read(left), this.read(right))
      case 'nCr':
      case 'nPr':
        return call(sign, this.read(left), this.read(right))
      case '^':
        return operator(
          'pow',
          this.read(left),
          this.within(true, () => this.read(right)),
        )
      case '':
        this.checkFactor(left, right)
    }
    if (/[×·]/.test(sign) && [left, right].every((part) => part.kind === 'bracket' && part.open === '['))
      return call(sign === '×' ? 'cross' : 'dot', this.read(left), this.read(right))
    const name = BINARY[sign]
    if (!name) fail(`No se reconoce el carácter «${sign}».`)
    const [a, b] = [this.read(left), this.read(right)]
    // 7 mod 2k is taken of the whole product.
    const isProduct = right.kind === 'operation' && right.sign === '' && /^(?:mod|div)$/.test(sign)
    return operator(name, a, isProduct ? group(b) : b)
  }

  private within<T>(isInExponent: boolean, read: () => T): T {
    const before = this.isInExponent
    this.isInExponent = isInExponent
    const result = read()
    this.isInExponent = before
    return result
  }

  /** a < b ≤ c is one condition; of the relations of sets only one stands in each. */
  private related(last: Operation): Expression {
    const links: Operation[] = []
    let first: Tree = last
    for (; first.kind === 'operation' && isRelation(first.sign); first = first.parts[0]!) links.unshift(first)
    const args = [first, ...links.map(({ parts }) => parts[1]!)].map((part) => this.read(part))
    const set = links.find(({ sign }) => SETS.has(sign))
    if (set && links.length > 1)
      fail(
        'Escribe una sola relación de conjuntos (∈, ∉, ⊂…) en cada comparación; para unir varias usa ∧: x ∈ A ∧ x ∉ B.',
      )
    if (set) return call(SETS.get(set.sign)!.name, ...args)
    const relations = links.map(({ sign }) => RELATIONS[sign]!)
    return links.length > 1 ? { kind: 'chain', relations, args } : operator(relations[0]!, ...args)
  }

  /** In b/2a, the letter may stand above the bar or below it. */
  private checkFactor(left: Tree, right: Tree) {
    const factor = left.kind === 'operation' && /^[/÷]$/.test(left.sign) ? left.parts[1]! : undefined
    if (this.anyName || factor?.kind !== 'number' || this.own.has(right)) return
    const [number, next] = [
      factor.written,
      right.kind === 'name' || right.kind === 'call' ? primed(right.name) : '(…)',
    ]
    fail(
      `«/${number}${next}» se puede leer de dos maneras: escribe /(${number}${next}) para dividir entre todo, o /${number}·${next} para dividir solo entre ${number}.`,
    )
  }
}

const isRelation = (sign: string) => RELATIONS[sign] !== undefined || SETS.get(sign)?.precedence === 1

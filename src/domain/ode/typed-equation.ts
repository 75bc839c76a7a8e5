/*
 * Turns a typed differential equation into the text of its slope, written in the system's own
 * names. Arguments such as (t) are dropped first, and the ways of writing a derivative are brought
 * to primes or differentials. The result is parsed, and an Equation picks the unknown and its
 * variable, solves for the derivative, which must enter linearly, and writes the quotient. Text
 * without an equals sign, or in which no unknown is found, comes back with only its arguments
 * dropped; an equation that cannot be solved throws a FormulaError.
 */
import { refuseLetterE } from '../../engines/text/constant-as-letter.ts'
import { FormulaError } from '../../engines/tree/formula-error.ts'
import { readLine } from '../../engines/tree/grammar.ts'
import { builtinConstantNames, greekNames } from '../../engines/tree/names.ts'
import { tokensOf } from '../../engines/tree/tokens.ts'
import { grouped, operation, partsOf, type Tree } from '../../engines/tree/tree.ts'
import { Words } from '../../engines/tree/words.ts'
import { type Spelling, writeText } from '../../engines/tree/write-text.ts'
import { withDerivedNames } from '../cas-commands/names-shown.ts'

/**
 * The right side of y′ = f(x, y) in the equation that somebody has typed: `y' = x y`, `dP/dt = 2P`, `y' + 2y = e^x`,
 * `x dx + y dy = 0`. A text that is no such equation is f itself. `states` are the names of y, y′, … below the derivative
 * that is looked for, `unknowns` those of the whole system. Throws the sentence to show.
 */
export function slopeText(
  text: string,
  clock: string,
  states: readonly string[],
  unknowns: readonly string[] = states,
): string {
  const plain = withoutArguments(text, unknowns)
  if (!text.includes('=')) return plain
  if (CONDITION.test(text))
    throw new FormulaError('Aquí va solo la ecuación: la condición tiene su propio sitio.')
  const names = (word: string) =>
    word === clock || unknowns.includes(word) || DIFFERENTIAL.test(word) || /^\p{L}\d$/u.test(word)
  const typed = withDerivedNames(withPrimes(plain))
    .replace(/(?<=\p{L})_(?=\d)/gu, '')
    .replace(HIGH_ORDER, (_, y, order) => y + "'".repeat(order))
    .replace(/(?<=(?<!\p{L})d)\p{Script=Greek}(?!\p{L})/gu, (letter) => greekNames.get(letter) ?? letter)
  // The first pass knew only the names of the system. This one adds the letter that is seen to be
  // derived, so that P(t) in dP/dt = 2P(t) is P even where the system calls its unknown y.
  const tree = readLine(withoutArguments(typed, [...unknowns, ...(DERIVED.exec(typed) ?? [])]), { names })
  const equation = new Equation(tree, clock, states, unknowns)
  if (!equation.unknown || tree.kind !== 'operation' || tree.sign !== '=') return plain
  refuseLetterE(writeText(tree), equation.letters)
  return equation.slope(tree.parts)
}

/** d²x/dt² + 4 dx/dt as x″ + 4x′; a derivative of first order alone stays. */
function withPrimes(text: string): string {
  const primed = text.replace(
    SECOND_ORDER,
    (_, order, name) => name + "'".repeat(Number(order.normalize('NFKC').at(-1))),
  )
  // Beside x″ a dx/dt must become x′: isDerivative takes any dx for the derivative sought, so 4
  // dx/dt would count as part of x″. Alone, dx/dt stays a quotient that terms can divide.
  return primed === text ? text : primed.replace(FIRST_ORDER, "$1'")
}
const SECOND_ORDER = /(?<!\p{L})d *([²³⁴]|\^ *[2-9]) *(\p{L}) *\/ *d *\p{L} *(?:[²³⁴]|\^ *[2-9])/gu
const FIRST_ORDER = /(?<!\p{L})d(\p{L}) *\/ *d\p{L}(?!\p{L})/gu

/** y(t) is y, and y²(t) its square, where y is an unknown; y(1 − y) is a product. Beside y(t), y(t − 1) is a value, too. */
function withoutArguments(text: string, unknowns: readonly string[]): string {
  let other = ''
  const written = text.replace(CALL, (call, word, power, variable, shift) => {
    const name = tokensOf(`${word}(t)`, new Words({ names: unknowns })).at(-4)
    if (name?.kind !== 'name' || !unknowns.includes(name.text) || unknowns.includes(variable)) return call
    // A shifted argument is only remembered here, since a later y(t) may still show that y is
    // written as a function.
    if (shift) other = call
    return shift ? call : `${word}${power} `
  })
  // y(t − 1) is refused only beside a y(t) that was dropped; without one, it stays and is read as
  // a product.
  if (!other || written === text) return written
  const product = other.replace('(', '·(')
  throw new FormulaError(`Aquí no se sabe cuánto vale ${other}. Un producto se escribe ${product}.`)
}
const CALL = /(\p{L}[\p{L}\p{N}_]*?)([²³⁴]?|\^\d)\s*\((?!\s*\))\s*([tx]?)\s*([-−+]?\s*\d[\d.,]*)?\s*\)/gu

/** The y of y′ = … and dy/dt = … */
const DERIVED = /\p{L}(?=['′’´"″‴⁽])|(?<=(?<!\p{L})d)\p{L}(?!\p{L})/u

/** dy, dy1, dv_x and dtheta */
const DIFFERENTIAL = new RegExp(`^d(\\p{L}\\d?|\\p{L}_\\w+|${[...greekNames.values()].join('|')})$`, 'u')

/** y' = 2y, y(0) = 1 */
const CONDITION = /=.*[,;] *\p{L}\w*['′]*\([^()]*\) *=/u

/** y⁽⁴⁾ is a derivative, and y⁴ a power. */
const HIGH_ORDER = /(?<!\p{L})(\p{L}) *\^ *\(([1-9])\)/gu

/** A sum of terms with the derivative and without it; nothing where there are none. */
interface Terms {
  derivative?: Tree
  rest?: Tree
}

class Equation {
  /** The letters that it has for y and x. */
  readonly unknown: string | undefined
  /** Its unknown, and what stands beside it, but constants. */
  readonly letters: readonly string[]
  private readonly variable: string

  constructor(
    tree: Tree,
    private readonly clock: string,
    private readonly states: readonly string[],
    unknowns: readonly string[],
  ) {
    const all = [tree]
    // The loop also visits what it appends, so it ends with every node of the tree in the list.
    for (const part of all) all.push(...partsOf(part))
    const letters = new Set(all.flatMap((part) => (part.kind === 'name' ? part.name : [])))
    const primed = all.flatMap((part) => primesOf(part)?.of ?? [])
    const differentials = [...letters].flatMap((name) => DIFFERENTIAL.exec(name)?.[1] ?? [])
    const below = all.flatMap((part) => {
      const under = part.kind === 'operation' && part.sign === '/' ? part.parts[1] : undefined
      return under?.kind === 'name' ? under.name : []
    })
    const [first] = states
    // A primed letter wins, then the first state if its differential occurs, then a differential
    // that is no denominator. In dP/dt = 2P the differentials are P and t, and dt stands below, so
    // P is the unknown.
    this.unknown =
      primed[0] ??
      (differentials.includes(first!)
        ? first
        : (differentials.find((name) => !below.includes(`d${name}`)) ?? differentials[0]))
    const others = [...letters].filter(
      (name) => name !== this.unknown && !differentials.includes(name.slice(1)),
    )
    // Another differential names the variable, as x in x dx + y dy = 0. Failing that, a letter
    // beside the unknown does, so y' = x y with the clock t takes x.
    this.variable =
      differentials.find((name) => name !== this.unknown) ??
      [clock, 't', 'x'].find((name) => others.includes(name) && !unknowns.includes(name)) ??
      clock
    this.letters = [this.unknown ?? '', ...others.filter((name) => !builtinConstantNames.has(name))]
    if (this.unknown !== first && unknowns.includes(this.unknown ?? ''))
      throw new FormulaError(`Aquí va la ecuación de ${first}′, no la de ${this.unknown}′.`)
    // The unknown and the variable are rewritten as the first state and the clock, so neither of
    // these may already occur with another meaning: with y as the state, P' = P + y would merge
    // two letters.
    const taken = [
      ...(this.unknown?.[0] === first![0] ? [] : [first!]),
      ...(this.variable === clock ? [] : [clock]),
    ].find((name) => others.includes(name))
    if (this.unknown && taken)
      throw new FormulaError(
        `Aquí va la ecuación de ${first![0]}′, en función de ${clock}: no se sabe qué es «${taken}».`,
      )
  }

  /**
   * Moves the derivative to the left and the rest to the right, then divides. For y' + 2y = e^x
   * the parts are 1 and e^x − (2y), and a factor of 1 needs no division.
   */
  slope(sides: readonly Tree[]): string {
    const [left, right] = sides.map((side) => this.terms(side)) as [Terms, Terms]
    const derivative = sum('-', left.derivative, right.derivative)
    if (!derivative) throw new FormulaError(`No aparece la derivada ${this.unknown}′ en la ecuación.`)
    const rest = sum('-', right.rest, left.rest) ?? number('0')
    return writeText(
      isOne(derivative) ? rest : operation('/', bracket(rest), bracket(derivative)),
      this.spelling,
    )
  }

  /**
   * Splits a side into the factor of the derivative and the terms without it. Sums, signs,
   * products with the derivative in one factor and quotients with it above the bar can be split;
   * y'·y' or 1/y' reaches the throw at the end.
   */
  private terms(tree: Tree): Terms {
    if (this.isDerivative(tree)) return { derivative: number('1') }
    if (!this.hasDerivative(tree)) return { rest: tree }
    const inside = grouped(tree)
    if (inside) return this.terms(inside)
    if (tree.kind === 'operation') {
      const [a, b] = tree.parts as [Tree, Tree?]
      const each = ({ derivative, rest }: Terms, change: (part: Tree) => Tree): Terms => ({
        ...(derivative && { derivative: change(derivative) }),
        ...(rest && { rest: change(rest) }),
      })
      if (!b && tree.sign === '-') return each(this.terms(a), (part) => operation('-', bracket(part)))
      if (b && /^[-+]$/.test(tree.sign)) {
        const [left, right] = [this.terms(a), this.terms(b)]
        const [derivative, rest] = [
          sum(tree.sign, left.derivative, right.derivative),
          sum(tree.sign, left.rest, right.rest),
        ]
        return { ...(derivative && { derivative }), ...(rest && { rest }) }
      }
      // The empty sign is a product written without one. In y dy the differential yields 1, so the
      // factor y itself becomes the part, not y·1.
      if (b && /^[*·×]?$/.test(tree.sign) && !(this.hasDerivative(a) && this.hasDerivative(b))) {
        const [factor, other] = this.hasDerivative(a) ? [b, a] : [a, b]
        return each(this.terms(other), (part) =>
          isOne(part) ? factor : operation('*', bracket(factor), bracket(part)),
        )
      }
      if (b && /^[/÷:]$/.test(tree.sign) && !this.hasDerivative(b))
        return each(this.terms(a), (part) =>
          isOne(part) && isOne(this.plain(b)) ? part : operation('/', bracket(part), bracket(b)),
        )
    }
    throw new FormulaError(`Despeja antes ${this.unknown}′: aquí va una ecuación como ${this.unknown}′ = f.`)
  }

  /** dx stands for 1, beside which dy is the slope. */
  private plain(tree: Tree): Tree {
    return tree.kind === 'name' && tree.name === `d${this.variable}` ? number('1') : tree
  }

  private isDerivative(tree: Tree): boolean {
    const isDifferential = tree.kind === 'name' && tree.name === `d${this.unknown}`
    // The number of states is the order of the equation. With y and y′ as states, y″ is sought,
    // and y′ belongs to the rest.
    return isDifferential || primesOf(tree)?.count === this.states.length
  }

  private hasDerivative(tree: Tree): boolean {
    return this.isDerivative(tree) || partsOf(tree).some((part) => this.hasDerivative(part))
  }

  /**
   * An arrow function, because writeText receives it detached from the object. With P as the
   * unknown and x as the variable, P becomes the first state, P′ the state at index 1, x the clock
   * and dx 1.
   */
  private readonly spelling: Spelling = (tree) => {
    const primes = primesOf(tree)
    if (primes) return this.states[primes.count]
    if (tree.kind === 'name') {
      const { name } = this.plain(tree) as { name?: string }
      if (!name) return '1'
      return name === this.unknown ? this.states[0] : name === this.variable ? this.clock : undefined
    }
    return undefined
  }
}

/** Of y″ and y″(x), the letter and how many primes it has. */
function primesOf(tree: Tree): { of: string; count: number } | undefined {
  const written =
    tree.kind === 'call'
      ? tree.name
      : tree.kind === 'operation' && /^'+$/.test(tree.sign) && tree.parts[0]!.kind === 'name'
        ? tree.parts[0]!.name + tree.sign
        : ''
  const [, of, primes] = /^([^']+)('+)$/.exec(written) ?? []
  return of && primes ? { of, count: primes.length } : undefined
}

const number = (digits: string): Tree => ({ kind: 'number', digits, written: digits })
const isOne = (tree: Tree) => tree.kind === 'number' && tree.digits === '1'
const bracket = (tree: Tree): Tree => ({ kind: 'bracket', open: '(', rows: [[tree]] })

/**
 * A missing part counts as zero, so nothing minus b is −(b). The second operand is bracketed,
 * since a − (b − c) would otherwise change its value.
 */
function sum(sign: string, a: Tree | undefined, b: Tree | undefined): Tree | undefined {
  if (a && b) return operation(sign, a, bracket(b))
  return a ?? (b && sign === '-' ? operation('-', bracket(b)) : b)
}

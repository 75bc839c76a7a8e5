import { isBigNumber, isComplex, isMatrix, type MathNode, type Matrix, type SymbolNode } from 'mathjs'
import type { AngleUnit } from '../../engine.ts'
import { withDegreeSigns } from '../../text/degree-signs.ts'
import { withValues } from '../../text/values-told.ts'
import { builtinConstantNames } from '../../tree/names.ts'
import { MathDiagnostic } from '../errors.ts'
import { mathNumber } from '../library.ts'
import {
  factorialArgument,
  isExactable,
  rewriteAngleFunctions,
  validateCalculatorNames,
} from '../tree-checks.ts'
import { type Arithmetic, Decimal, doubles, fractions, longDecimals, withPrecision } from './arithmetic.ts'
import { type Calculation, calculate, factorialOf, type UserFunction } from './calculate.ts'
import { Definitions } from './definitions.ts'

/** One line being computed: its definitions as trees, and its values in each arithmetic that is tried. */
export class Line {
  readonly tree: MathNode
  readonly hasFactorial: boolean
  readonly warnings = new Set<string>()
  private readonly start = performance.now()
  private readonly definitions: Definitions
  private readonly trees = new Map<string, MathNode>()
  /** Written numbers that a double cannot hold, each under the name that stands for it in the tree. */
  private readonly longNumbers = new Map<string, string>()
  private readonly exactness = new Map<string, boolean>()

  constructor(
    text: string,
    private readonly angle: AngleUnit,
    scope: Record<string, string>,
  ) {
    this.definitions = new Definitions(scope)
    const written = this.definitions.preprocess(text)
    this.hasFactorial = /!(?!=)|\bfactorial\(/.test(written)
    this.tree = this.parse(written)
    validateCalculatorNames(this.tree, mathNumber, { has: (name) => this.isDefined(name) })
  }

  /** The value in whole numbers and fractions; undefined when they are not enough, or grow too long. */
  exactValue(): unknown {
    try {
      if (isExactable(this.tree, { has: (name) => this.isExactName(name) })) return this.value(fractions)
      const argument = factorialArgument(this.tree)
      const n = argument && this.longValue(40, argument)
      return isBigNumber(n) && n.isInteger()
        ? factorialOf(fractions.number(n.clamp(-1, 1e9).toFixed()))
        : undefined
    } catch (error) {
      if (error instanceof MathDiagnostic) throw error
      return undefined
    }
  }

  /**
   * The value in decimals: long ones of at least `precision` digits where the functions of the line know them and
   * nothing in it was rounded before, else doubles.
   */
  decimalValue(precision: number): unknown {
    return (this.usesRoundedNames() ? undefined : this.longValue(precision)) ?? this.value(doubles)
  }

  /**
   * «Con a = 3.» Who compares learns the value of every letter; any other line shows its letters itself, and only those
   * inside the functions and formulas that it names are told.
   */
  valuesTold(answer: string): string[] {
    const shown = this.namesIn(this.tree)
    const all = new Set(shown)
    for (const name of all)
      for (const inner of this.namesIn(this.treeOf(name), this.definitions.get(name)!.params)) all.add(inner)
    const told = [...all].filter(
      (name) => !this.definitions.get(name)!.params && (isComparison(this.tree) || !shown.includes(name)),
    )
    return [
      ...withValues(told.map((name) => [name, withDegreeSigns(this.definitions.get(name)!.text)])),
      ...(hidesRate(answer, this.tree) ? ['«i» es la unidad imaginaria.'] : []),
    ]
  }

  /** The user's names that stand in a tree, but for those of its parameters. */
  private namesIn(tree: MathNode, params: readonly string[] = []): string[] {
    const names = tree
      .filter((node) => mathNumber.isSymbolNode(node))
      .map((node) => (node as SymbolNode).name)
    return names.filter((name) => !params.includes(name) && this.definitions.get(name))
  }

  /**
   * The value in long decimals, computed twice: digits that change with the precision are rounding and not result, so
   * √2·√2 − 2 is 0. Complex numbers are doubles from the step that makes them. Undefined where a function knows only
   * doubles.
   */
  longValue(usual: number, tree = this.tree): unknown {
    for (const precision of [usual, 5 * usual]) {
      const [first, second] = [precision, precision + 20].map((digits) => {
        try {
          return withPrecision(digits, () => this.value(longDecimals, tree))
        } catch {
          return undefined
        }
      })
      const value = settle(first, second)
      if (value !== undefined || !isBigNumber(second)) return value
    }
    return undefined
  }

  /** Whether the line stands on decimals that were rounded when they were stored. */
  private usesRoundedNames(tree = this.tree, seen = new Set<string>()): boolean {
    return tree
      .filter((node) => mathNumber.isSymbolNode(node))
      .some((node) => {
        const { name } = node as unknown as { name: string }
        const definition = this.definitions.get(name)
        if (!definition || seen.has(name)) return false
        seen.add(name)
        return isRoundedDecimal(definition.text) || this.usesRoundedNames(this.treeOf(name), seen)
      })
  }

  private value(arithmetic: Arithmetic, tree = this.tree): unknown {
    return calculate(tree, this.calculation(arithmetic))
  }

  /** `before`: only the variables defined before this place can be seen, and no functions. */
  private calculation(arithmetic: Arithmetic, before = Number.POSITIVE_INFINITY): Calculation {
    const values = new Map<string, unknown>()
    return {
      arithmetic,
      deadline: this.start + arithmetic.patience,
      steps: 0,
      warnings: this.warnings,
      functionNamed: (name) => (before === Number.POSITIVE_INFINITY ? this.userFunction(name) : undefined),
      variable: (name) => {
        const long = this.longNumbers.get(name)
        if (long) return arithmetic.number(long)
        if (name === 'tvDeg') return arithmetic.constant(`degree in ${this.angle}`)
        const definition = this.definitions.get(name)
        if (!definition || definition.place >= before) return undefined
        // After e(t) = 5t², the e of e^x is the number that it was.
        if (definition.params && builtinConstantNames.has(name)) return undefined
        if (definition.params) throw new Error('El resultado es una función: faltan sus argumentos.')
        if (!values.has(name)) {
          values.set(name, calculate(this.treeOf(name), this.calculation(arithmetic, definition.place)))
        }
        return values.get(name)
      },
    }
  }

  private userFunction(name: string): UserFunction | undefined {
    const params = this.definitions.get(name)?.params
    return params && { params, body: this.treeOf(name) }
  }

  private treeOf(name: string): MathNode {
    const known = this.trees.get(name)
    if (known) return known
    const { text, params } = this.definitions.get(name)!
    const tree = this.parse(this.definitions.preprocess(text, params))
    this.trees.set(name, tree)
    return tree
  }

  /** A definition that cannot be computed counts as none. */
  private isDefined(name: string): boolean {
    if (name === 'tvDeg' || this.longNumbers.has(name)) return true
    const definition = this.definitions.get(name)
    if (!definition) return false
    try {
      if (definition.params) return Boolean(this.treeOf(name))
      return this.calculation(doubles).variable(name) !== undefined
    } catch {
      return false
    }
  }

  private isExactName(name: string): boolean {
    if (name === 'tvDeg') return this.angle !== 'rad'
    if (this.longNumbers.has(name)) return true
    const known = this.exactness.get(name)
    if (known !== undefined) return known
    const definition = this.definitions.get(name)
    this.exactness.set(name, false)
    const isExact =
      definition !== undefined &&
      !isRoundedDecimal(definition.text) &&
      isExactable(this.treeOf(name), {
        has: (used) => definition.params?.includes(used) || this.isExactName(used),
      })
    this.exactness.set(name, isExact)
    return isExact
  }

  private parse(written: string): MathNode {
    const text = written.includes('"')
      ? written
      : written.replace(/(?<![\p{L}\d_.])(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?/giu, (number) => {
          const digits = number.replace(/e.*/i, '').replace('.', '').replace(/^0+/, '')
          const size = Number(number)
          if (digits.length <= 15 && Number.isFinite(size) && (size !== 0 || !digits)) return number
          const name = `tvLong${this.longNumbers.size}`
          this.longNumbers.set(name, number)
          return name
        })
    return rewriteAngleFunctions(mathNumber.parse(text), mathNumber, this.angle)
  }
}

/** Where i was meant as a rate of interest, 1210 = 1000(1 + i)² is false, and 1000(1 + i)⁸ a credible 16000. */
const hidesRate = (answer: string, tree: MathNode) =>
  (answer === 'false' ? /\bi\b/ : /\b1 \+ i\b/).test(tree.toString()) && !/i|true/.test(answer)

const COMPARISONS = new Set(['equal', 'unequal', 'smaller', 'smallerEq', 'larger', 'largerEq'])
const isComparison = (tree: MathNode) =>
  mathNumber.isRelationalNode(tree) || (mathNumber.isOperatorNode(tree) && COMPARISONS.has(tree.fn))

/** A decimal with as many digits as a double has was rounded when it was stored. */
const isRoundedDecimal = (text: string) =>
  (text.match(/(?<![\p{L}_])(?:\d*\.\d+|\d+(?=e))/giu) ?? []).some(
    (number) => number.replace('.', '').replace(/^0+/, '').length >= 15,
  )

/** The digits that two calculations of different precision agree on; undefined when they do not agree. */
function settle(first: unknown, second: unknown): unknown {
  if (typeof second === 'boolean') return first === second ? second : undefined
  if (isComplex(second)) return second
  if (isMatrix(first) && isMatrix(second)) {
    const others = (first.toArray() as unknown[]).flat()
    let at = 0
    const settled = second.map((entry: unknown) => settle(others[at++], entry)) as Matrix
    return (settled.toArray() as unknown[]).flat().includes(undefined) ? undefined : settled
  }
  if (!isBigNumber(first) || !isBigNumber(second) || !second.isFinite()) return undefined
  if (first.minus(second).abs().lte(second.abs().times(1e-25))) return second
  return second.abs().lt(1e-20) ? new Decimal(0) : undefined
}

/** Testing an identity with numbers, and preparing its sides for the algebra engine. */
import { isBigNumber, isFunctionNode, isOperatorNode, isSymbolNode, type MathNode } from 'mathjs'
import type { AngleUnit } from '../../../engines/engine.ts'
import {
  compileInUnit,
  type Formula,
  type Reading,
  readAnswer,
  readFormula,
} from '../../../engines/numeric/formula.ts'
import { mathNumber } from '../../../engines/numeric/library.ts'
import { Decimal, longDecimals, withPrecision } from '../../../engines/numeric/line/arithmetic.ts'
import { calculate } from '../../../engines/numeric/line/calculate.ts'
import { rewriteAngleFunctions } from '../../../engines/numeric/tree-checks.ts'
import { type Letters, lettersOf } from './letters.ts'

export const VARIABLES = ['x', 'y']

export const HALF_TURN: Readonly<Record<AngleUnit, number>> = { rad: Math.PI, deg: 180, grad: 200 }

/** A side of an identity, and what its angles are in. */
export interface Side extends Formula {
  angle: AngleUnit
}

export const asSide = (reading: Reading, angle: AngleUnit): Side | null =>
  reading.ok ? { ...reading, angle } : null

/** A typed side, in x and y; null when it cannot be read. */
export const readSide = (text: string, angle: AngleUnit = 'rad') =>
  asSide(readFormula(text, VARIABLES, { angle }), angle)

export type IdentityCheck =
  | { verdict: 'cierta' | 'indeterminada'; checked: number }
  | { verdict: 'falsa'; checked: number; counter: { x: number; y: number; L: number; R: number } }

export interface ReadIdentity {
  lhs: Side
  rhs: Side
  letters: Letters
}

/** Two typed sides; of sides that cannot be read, the place of the first. */
export function readIdentity(
  sides: readonly [string, string],
  angle: AngleUnit,
): ReadIdentity | { unreadable: 0 | 1 } {
  const letters = lettersOf(...sides)
  const [lhs, rhs] = sides.map((side) => readSide(letters.read(side), angle))
  return lhs && rhs ? { lhs, rhs, letters } : { unreadable: lhs ? 1 : 0 }
}

export interface Judgement {
  check: IdentityCheck
  /** The angle unit in which it would be true, when it is false in the one in use. */
  holdsIn?: AngleUnit
}

/** What numbers say of two typed sides. */
export function judgeIdentity(sides: readonly [string, string], angle: AngleUnit): Judgement {
  const { read } = lettersOf(...sides)
  const checkIn = (unit: AngleUnit) => compare(readSide(read(sides[0]), unit), readSide(read(sides[1]), unit))
  const check = checkIn(angle)
  if (check.verdict !== 'falsa') return { check, holdsIn: undefined }
  const others = (['rad', 'deg', 'grad'] as const).filter((unit) => unit !== angle)
  return { check, holdsIn: others.find((unit) => checkIn(unit).verdict === 'cierta') }
}

/** What numbers say of an expression and of what the algebra engine made of it. */
export function judgeAnswer(expression: string, answer: string, angle: AngleUnit): Judgement {
  const read = (text: string) => asSide(readAnswer(text, VARIABLES, { angle }), angle)
  return { check: compare(read(expression), read(answer)) }
}

const compare = (left: Side | null, right: Side | null): IdentityCheck =>
  left && right ? checkIdentity(left, right) : { verdict: 'indeterminada', checked: 0 }

const SAMPLES = 60
/** In radians. What holds between −π and π need not hold beyond, and cos(x/200) has its first turn at 1300. */
const REACHES = [3, 7, 50, 400, 5000]

/**
 * Compares two sides at points of [−3, 3] rad, which are counted, and then further out. Sides that differ are computed again
 * with more digits: only a difference that these confirm makes the identity false, and one that they could not settle in so
 * many milliseconds leaves it undecided. On a page, `worker.ts` does it.
 */
export function checkIdentity(left: Side, right: Side, patience = 4000): IdentityCheck {
  const end = performance.now() + patience
  const radian = HALF_TURN[left.angle] / Math.PI
  const [f, g] = [whereModerate(left), whereModerate(right)]
  let seed = 12345
  const draw = (reach: number) => {
    seed = (seed * 1103515245 + 12345) % 2 ** 31
    return radian * reach * (seed / 2 ** 30 - 1)
  }
  // Small sides are judged against their own terms, down to where they may be all rounding, as sin π is.
  const sizes = [left, right]
    .flatMap(partsOf)
    .flatMap((part) => [0.4, 1.1, 2.3].map((x) => Math.abs(part(radian * x, radian * (3 - x)))))
  const unit = Math.min(1, Math.max(1e-5, ...sizes.map((size) => (Number.isNaN(size) ? 1 : size))))
  const differ = (L: number, R: number) => Math.abs(L - R) > 1e-8 * Math.max(unit, Math.abs(L), Math.abs(R))
  let checked = 0
  let isOpen = false
  for (const reach of REACHES) {
    for (let sample = 0; sample < SAMPLES; sample++) {
      const [x, y] = [draw(reach), draw(reach)]
      const [quickL, quickR] = [f(x, y), g(x, y)]
      if (Number.isNaN(quickL + quickR)) continue
      if (reach === REACHES[0]) checked++
      if (!differ(quickL, quickR)) continue
      const valuesWith = (digits: number) =>
        [
          inLongDecimals(left, x, y, digits, end) ?? quickL,
          inLongDecimals(right, x, y, digits, end) ?? quickR,
        ] as const
      const [L, R] = valuesWith(40)
      if (performance.now() < end && !differ(L, R)) continue
      const [surerL, surerR] = valuesWith(100)
      if (performance.now() >= end) return { verdict: 'indeterminada', checked }
      if (!differ(L, surerL) && !differ(R, surerR))
        return { verdict: 'falsa', checked, counter: { x, y, L, R } }
      isOpen = true
    }
  }
  return { verdict: checked >= 10 && !isOpen ? 'cierta' : 'indeterminada', checked }
}

/** The value without rounding; undefined where long decimals lead to no real number, or not before `deadline`. */
function inLongDecimals(
  { tree, angle }: Side,
  x: number,
  y: number,
  digits: number,
  deadline: number,
): number | undefined {
  const known: Record<string, number> = { x, y }
  const inRadians = angle === 'rad' ? tree : rewriteAngleFunctions(tree, mathNumber, angle)
  try {
    return withPrecision(digits, () => {
      const value = calculate(inRadians, {
        arithmetic: longDecimals,
        variable: (name) => (Object.hasOwn(known, name) ? new Decimal(known[name]!) : undefined),
        functionNamed: () => undefined,
        deadline,
        steps: 0,
        warnings: new Set(),
      })
      return isBigNumber(value) ? value.toNumber() : undefined
    })
  } catch {
    return undefined
  }
}

/** The `casText` of a formula, with tan, cot, sec and csc written through sine and cosine. */
export function expandTrigRatios(text: string): string {
  const call = /\b(tan|cot|sec|csc)\(/.exec(text)
  if (!call) return text
  const start = call.index + call[0].length
  let end = start
  for (let depth = 1; depth > 0 && end < text.length; end++)
    depth += Number(text[end] === '(') - Number(text[end] === ')')
  const u = expandTrigRatios(text.slice(start, end - 1))
  // Each nested tangent doubles the text.
  if (u.length > 20_000) return text
  const [sin, cos] = [`sin(${u})`, `cos(${u})`]
  const quotient = { tan: `${sin}/${cos}`, cot: `${cos}/${sin}`, sec: `1/${cos}`, csc: `1/${sin}` }[call[1]!]
  return `${text.slice(0, call.index)}(${quotient})${expandTrigRatios(text.slice(end))}`
}

/** NaN where the value, or a term, power or function in it, is beyond a million: its rounding would pass for a counterexample. */
function whereModerate(side: Side) {
  const varies = (node: MathNode) =>
    node.filter((part) => isSymbolNode(part) && VARIABLES.includes(part.name)).length > 0
  const inner = side.tree.filter(
    (node) => (isFunctionNode(node) || (isOperatorNode(node) && node.fn === 'pow')) && varies(node),
  )
  const parts = [...partsOf(side), ...inner.map((part) => compileInUnit(part, side.angle, VARIABLES))]
  return (x: number, y: number) =>
    parts.some((part) => Math.abs(part(x, y)) > 1e6) ? Number.NaN : side.fn(x, y)
}

/** A side, and the terms of every sum in it. */
function partsOf({ fn, tree, angle }: Side) {
  const isSum = (node: unknown) => isOperatorNode(node) && ['add', 'subtract'].includes(node.fn)
  const terms = tree.filter((node, _, parent) => isSum(parent) && !isSum(node))
  return [fn, ...terms.map((term) => compileInUnit(term, angle, VARIABLES))]
}

/** A whole identity that was written into the field of its left side. */
export function splitIdentity(text: string): { lhs: string; rhs: string } | undefined {
  const [lhs = '', rhs = '', ...more] = text.split(/[=≡]/).map((side) => side.trim())
  return lhs && rhs && !more.length ? { lhs, rhs } : undefined
}

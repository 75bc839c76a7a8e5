/**
 * The terms of a series far beyond the range of doubles. n!/nⁿ is ∞/∞ from n = 171 on, long before a test can tell
 * anything; so each step of the formula also carries the logarithm of its size, and how far that can be trusted.
 */
import { isFunctionNode, isOperatorNode, type MathNode } from 'mathjs'
import { logGamma } from '../../../domain/statistics/functions/gamma.ts'
import { compileTree } from '../../../engines/numeric/compile.ts'
import { mathNumber } from '../../../engines/numeric/library.ts'
import { calleeOf } from '../../../engines/numeric/tree-checks.ts'

export interface Magnitude {
  /** The nearest double, which may be 0 or ±∞; NaN where there is no value. */
  value: number
  sign: number
  /** ln |value|. */
  log: number
  /** The error that rounding may have put into `log`; NaN or ∞ when no digit is left. */
  doubt: number
}

export type Term = (n: number) => Magnitude

/** From a checked tree in n. */
export function compileTerm(node: MathNode): Term {
  if (!isFunctionNode(node) && !isOperatorNode(node)) {
    const leaf = compileTree(node, ['n'], {}, { real: true })
    return (n) => {
      const value = leaf(n)
      return ofDouble(value, Number.isSafeInteger(value) ? 0 : EPS)
    }
  }
  const parts = node.args.map(compileTerm)
  const names = parts.map((_, k) => `u${k}`)
  const bare = node.clone()
  bare.args = names.map((name) => new mathNumber.SymbolNode(name))
  const plain = compileTree(bare, names, {}, { real: true })
  const rule = RULES[isFunctionNode(node) ? calleeOf(node) : node.fn]
  return (n) => {
    const args = parts.map((part) => part(n))
    if (args.some(({ value }) => Number.isNaN(value))) return NO_VALUE
    const values = args.map(({ value }) => value)
    const value = plain(...values)
    const isExact = Number.isSafeInteger(value) && args.every(({ doubt }) => doubt === 0)
    if (!rule) {
      const moved = plain(...args.map((u) => u.value * (1 + (u.doubt && Math.max(u.doubt, 2 * EPS)))))
      const doubt =
        args.some((u) => !fits(u) || u.doubt * Math.abs(u.value) > 0.1) && moved !== value
          ? Infinity
          : Math.abs(moved / value - 1) + EPS
      // cos(nπ/2) is 0, not 6·10⁻¹⁷.
      return ofDouble(doubt > 0.3 && Math.abs(value) < 1e-9 ? 0 : value, isExact ? 0 : doubt)
    }
    const wide = rule(args[0]!, args[1]!)
    if (args.every(fits) && (value === 0 ? !(wide.log > -Infinity) : isInRange(value))) {
      return ofDouble(value, isExact ? 0 : wide.doubt + EPS)
    }
    if (!(wide.log < Infinity) || Number.isNaN(wide.sign)) return NO_VALUE
    return { ...wide, value: wide.sign * Math.exp(wide.log), doubt: wide.doubt + EPS * Math.abs(wide.log) }
  }
}

/** ln |aₙ| where it can be relied on; NaN elsewhere, and for a term that is 0. */
export const logSize = ({ log, doubt }: Magnitude) =>
  Number.isFinite(log) && doubt < Math.max(0.005, 1e-9 * Math.abs(log)) ? log : Number.NaN

type Wide = Omit<Magnitude, 'value'>

const EPS = Number.EPSILON / 2
const NO_VALUE: Magnitude = { value: Number.NaN, sign: Number.NaN, log: Number.NaN, doubt: Number.NaN }

const ofDouble = (value: number, doubt: number): Magnitude =>
  Number.isFinite(value) ? { value, sign: Math.sign(value), log: Math.log(Math.abs(value)), doubt } : NO_VALUE
const isInRange = (value: number) => Math.abs(value) > 1e-300 && Math.abs(value) < 1e300
const fits = ({ value, sign }: Magnitude) => sign === 0 || isInRange(value)

function add(u: Wide, v: Wide): Wide {
  const [large, small] = u.log >= v.log ? [u, v] : [v, u]
  const share = small.sign && Math.exp(small.log - large.log)
  const factor = 1 + large.sign * small.sign * share
  const doubt = (large.doubt + share * small.doubt) / factor
  return { sign: factor && large.sign, log: large.log + Math.log(factor), doubt }
}

const negate = (u: Wide): Wide => ({ ...u, sign: -u.sign })
const multiply = (u: Wide, v: Wide): Wide => ({
  sign: u.sign * v.sign,
  log: u.log + v.log,
  doubt: u.doubt + v.doubt,
})
const divide = (u: Wide, v: Wide) => multiply(u, { ...v, log: -v.log })

function pow(u: Wide, { value: p, doubt }: Magnitude): Wide {
  const log = u.log && p * u.log
  return {
    sign: u.sign ** p || (u.sign < 0 ? Number.NaN : u.sign),
    log,
    doubt: Math.abs(p) * u.doubt + Math.abs(log) * doubt,
  }
}

const ln = (u: Wide): Wide => (u.sign > 0 ? ofDouble(u.log, u.doubt / Math.abs(u.log)) : NO_VALUE)
const exp = ({ value, doubt }: Magnitude): Wide => ({ sign: 1, log: value, doubt: Math.abs(value) * doubt })

function factorial({ value, doubt }: Magnitude): Wide {
  const log = value < 1e15 ? logGamma(value + 1) : value * (Math.log(value) - 1)
  return { sign: 1, log, doubt: 2 * Math.abs(log) * doubt }
}

const RULES: Record<string, (u: Magnitude, v: Magnitude) => Wide> = {
  add,
  subtract: (u, v) => add(u, negate(v)),
  unaryMinus: negate,
  multiply,
  divide,
  pow,
  sqrt: (u) => pow(u, ofDouble(1 / 2, 0)),
  abs: (u) => ({ ...u, sign: Math.abs(u.sign) }),
  exp,
  sinh: (u) => (Math.abs(u.value) < 1 ? u : halfOf(add(exp(u), negate(exp({ ...u, value: -u.value }))))),
  cosh: (u) => halfOf(add(exp(u), exp({ ...u, value: -u.value }))),
  ln,
  log: (u, v) => divide(ln(u), ln(v)),
  log10: (u) => divide(ln(u), ofDouble(Math.LN10, EPS)),
  log2: (u) => divide(ln(u), ofDouble(Math.LN2, EPS)),
  factorial,
  nCr: (u, v) =>
    divide(factorial(u), multiply(factorial(v), factorial(ofDouble(u.value - v.value, u.doubt)))),
}

const halfOf = (u: Wide): Wide => ({ ...u, log: u.log - Math.LN2 })

import type { CasSuccess } from '../engine.ts'
import { CombinatoricsError } from '../exact/counts.ts'
import {
  type CountingCall,
  calculatorReading,
  evaluateExactly,
  findCountingCalls,
} from '../exact/evaluate.ts'
import { type Dialect, readLine } from '../tree/grammar.ts'
import { builtinConstantNames, builtinFunctionNames, greekNames } from '../tree/names.ts'
import { grouped, type Tree } from '../tree/tree.ts'
import { type Spelling, writeText } from '../tree/write-text.ts'
import { casCommandWords, replaceCalls, splitTopLevel } from './command-bridge.ts'
import { withDegreeSigns } from './degree-signs.ts'
import { isUserName } from './notations.ts'

/**
 * Calculator text as the algebra engine reads it. There a one-argument `log` is natural and letters typed together may
 * be one name, so both are written out: 2xy·log(x) is 2*x*y*log10(x).
 */
export function toCasText(text: string): string {
  const renamed = withDegreeSigns(rewriteCombinatoricsForCas(text))
    .replace(/(?<!\w)Infinity(?!\w)/g, 'oo')
    .replace(/(?<!\w)nthRoot(?=\s*\()/g, 'root')
    .replace(MODULO, '%')
  return withDecimalLogs(separateProducts(renamed))
}

/** The same for a typed differential equation, where dx and d²y stay whole and y(0) is a condition. */
export const equationToCasText = (text: string): string =>
  writeText(
    readLine(
      text.replace(HIGH_ORDER, (_, order) => `y${"'".repeat(order)}`),
      EQUATIONS,
    ),
    equationSpelling,
  ).replace(/(?<!\w)d\^(\d)\*/g, 'd^$1')

/** y⁽⁴⁾ is a derivative, and y⁴ a power. */
const HIGH_ORDER = /(?<!\p{L})y *\^ *\(([1-9])\)/gu

const DIFFERENTIALS = [...'abcdefghijklmnpqrstuvwxyzABCDEFGHIJKLMNPQRSTUVWXYZ'].map((letter) => `d${letter}`)
const EQUATIONS: Dialect = { names: DIFFERENTIALS, functions: { delta: 'one', Heaviside: 'one' } }

const equationSpelling: Spelling = (tree, write) => {
  if (tree.kind === 'name' && tree.name === 'Infinity') return 'oo'
  if (tree.kind === 'bracket' && tree.open === '|') return `Abs(${write(tree.rows[0]![0]!)})`
  if (tree.kind !== 'operation') return undefined
  const [first, second] = tree.parts as [Tree, Tree]
  const [left, right] = [first, second].map((part) => part && write(part))
  switch (tree.sign) {
    case '%':
      return `(${left}/100)`
    case 'mod':
      return `Mod(${left}, ${right})`
    case '√':
      return second?.kind === 'number' && second.digits !== '3' ? `root(${left}, ${right})` : undefined
    case '': {
      if (second.kind === 'name' && DIFFERENTIALS.includes(second.name)) return `${left} ${right}`
      // y(0) = 1 and the step u(t − 1), but y(1 − y) is a product.
      const isCondition =
        first.kind === 'name' && first.name.length === 1 && grouped(second)?.kind === 'number'
      const isStep =
        /(?<![A-Za-z])u$/.test(left!) && grouped(second) && !/(?<![A-Za-z])u(?![A-Za-z])/.test(right!)
      return isStep || (isCondition && !builtinConstantNames.has(first.name)) ? left! + right : undefined
    }
    default:
      return undefined
  }
}

/** The decimal value of an answer, where it says something else than the answer itself: not 1 - i beside {1 - I}. */
export const decimalBeside = ({ numeric, text }: Pick<CasSuccess, 'numeric' | 'text'>) =>
  numeric === text.replace(/[{}*]/g, '').replaceAll('I', 'i') ? undefined : numeric

/** Between two operands. */
const MODULO = /(?<=[\w)\]°!%]\s*)(?<!\w)mod(?!\w)(?!\s*\([^()]*,)/g

/** There a `log` of one argument is natural. */
export const withDecimalLogs = (text: string) =>
  replaceCalls(text, 'log', (args) => `${args.length > 1 ? 'log' : 'log10'}(${args.join(', ')})`)
    .replace(/\s+/g, ' ')
    .trim()

/** Counting functions as their values, or as factorials and binomials when they hold letters. */
function rewriteCombinatoricsForCas(text: string): string {
  return replaceCountingCalls(text, (call) => {
    try {
      return exactText(evaluateExactly(call.text, counting))
    } catch (error) {
      if (!(error instanceof CombinatoricsError)) throw error
    }
    const inside = call.text.slice(call.text.indexOf('(') + 1, -1)
    const args = splitTopLevel(inside).map((arg) => `(${rewriteCombinatoricsForCas(arg)})`)
    return FORMULAS[call.name]?.(args) ?? `${call.name}(${args.join(',')})`
  })
}

/** A text with each of its outermost counting calls replaced. */
export function replaceCountingCalls(
  text: string,
  replace: (call: CountingCall) => string,
  reading = counting,
): string {
  let written = ''
  let from = 0
  for (const call of findCountingCalls(text, reading)) {
    written += text.slice(from, call.start) + replace(call)
    from = call.end
  }
  return written + text.slice(from)
}

export function exactText({ num, den }: { num: bigint; den: bigint }): string {
  return den === 1n ? `(${num})` : `((${num})/(${den}))`
}

const counting = calculatorReading()

const factorials = (args: string[]) => args.map((arg) => `factorial(${arg})`).join('*')
const variations = ([n, r]: string[]) => `(factorial(${n})/factorial(${n}-${r}))`

const FORMULAS: Record<string, (args: string[]) => string | undefined> = {
  nCr: (args) => pair(args, ([n, r]) => `binomial(${n},${r})`),
  C: (args) => pair(args, ([n, r]) => `binomial(${n},${r})`),
  nPr: (args) => pair(args, variations),
  V: (args) => pair(args, variations),
  VR: (args) => pair(args, ([n, r]) => `(${n}^${r})`),
  CR: (args) => pair(args, ([n, r]) => `binomial(${n}+${r}-1,${r})`),
  P: (args) => (args.length === 1 ? `factorial(${args[0]})` : pair(args, variations)),
  PC: (args) => (args.length === 1 ? `factorial(${args[0]}-1)` : undefined),
  PR: ([n, ...times]) => (times.length ? `(factorial(${n})/(${factorials(times)}))` : undefined),
  catalan: (args) => (args.length === 1 ? `(binomial(2*${args[0]},${args[0]})/(${args[0]}+1))` : undefined),
  multinomial: (args) => `(factorial(${args.join('+')})/(${factorials(args)}))`,
}

function pair(args: string[], formula: (args: string[]) => string): string | undefined {
  return args.length === 2 ? formula(args) : undefined
}

/** Names that the algebra engine knows besides those of the calculator. */
const CAS_NAMES =
  'oo root binomial Abs Max Min Mod Matrix Eq Piecewise Derivative Integral Heaviside DiracDelta KroneckerDelta ' +
  'gamma beta zeta erf erfc subfactorial bell stirling1 stirling2 resolver identidad ceros unos traza norma ans True False'

const knownWords = new Set([
  ...builtinFunctionNames,
  ...builtinConstantNames,
  ...greekNames.values(),
  ...casCommandWords,
  ...CAS_NAMES.split(' '),
])

/** 2x is 2*x, xy is x*y and x2 is x*2, unless the whole is a name. */
function separateProducts(text: string): string {
  const word = /((?:\d+\.?\d*|\.\d+)(?:[eE][+-]?\d+)?)|([A-Za-z_]\w*)(\s*\()?/g
  return text.replace(word, (found, number, name, call = '', at: number) => {
    if (number) return /[A-Za-z_]/.test(text[at + found.length] ?? '') ? `${number}*` : number
    if (knownWords.has(name) || isUserName(name)) return found
    const letters = /^([A-Za-z])(\d+)$/.exec(name)
    if (letters) return `${letters[1]}*${letters[2]}${call && '*'}${call.trim()}`
    // A longer unknown name before a parenthesis is a function that the engine will miss by name.
    const isProduct = /^[A-Za-z]{2,}$/.test(name) && !(call && name.length > 2)
    return isProduct ? [...name].join('*') + call : found
  })
}

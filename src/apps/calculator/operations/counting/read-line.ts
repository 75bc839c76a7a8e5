import { CombinatoricsError } from '../../../../engines/exact/counts.ts'
import { calculatorReading, evaluateExactly, findCountingCalls } from '../../../../engines/exact/evaluate.ts'
import { latexToEngineText } from '../../../../engines/text/engine-text.ts'
import {
  isUserName,
  matchNotationAt,
  parseBraceList,
  readBraceGroup,
  splitTopLevelCommas,
} from '../../../../engines/text/notations.ts'
import { FormulaError } from '../../../../engines/tree/formula-error.ts'
import { builtinFunctionNames } from '../../../../engines/tree/names.ts'
import type { CountKind } from './definitions.ts'

/** A line that is one counting operation and nothing else; its arguments are LaTeX. */
export interface CountLine {
  kind: CountKind
  args: string[]
  /** The repetitions of `PR`. */
  sup: string[] | null
  /** Written as a call: C(5, 2). */
  fn: boolean
  /** What the user may not have meant. */
  warn?: string
}

export type CountArgument =
  | { type: 'num'; value: bigint }
  /** Letters; `linear` is the same as engine text. */
  | { type: 'sym'; tex: string; linear: string }
  | { type: 'set'; items: string[] }
  | { type: 'bad'; error: string }

export function parseCombinatoricsLine(latex: string): CountLine | null {
  const line = latex.replace(/(?:\\?\s|=)+$/, '').trim()
  return binomialLine(line) ?? notationLine(line) ?? callLine(line)
}

/** Reads an argument with the user's whole numbers in place of their names; `label` is how the refusals call it. */
export function readCountArgument(
  latex: string,
  scope: Readonly<Record<string, string>>,
  label: string,
): CountArgument {
  const items = parseBraceList(latex)
  if (items) return { type: 'set', items }
  const text = latexToEngineText(latex).trim()
  const subject = label.length > 1 ? label.charAt(0).toUpperCase() + label.slice(1) : label
  if (!text) throw new CombinatoricsError(`Falta el valor de ${label}.`)
  if (/\.\d/.test(text)) {
    throw new CombinatoricsError(`${subject} tiene que ser un número entero (llegó ${text}).`)
  }
  const written = text.replace(NAME, (name) => {
    const value = Object.hasOwn(scope, name) ? scope[name]! : undefined
    if (value === undefined) return name
    const whole = wholeNumber(value)
    if (whole !== null) return `(${whole})`
    throw new CombinatoricsError(
      `${label}: la variable ${name} vale ${value} y aquí hace falta un número entero.`,
    )
  })
  // In C(4,2) the C is no letter.
  const letters = findCountingCalls(written, READING).reduce(
    (rest, call) => rest.replace(call.text, '1'),
    written,
  )
  if (letters.match(NAME)?.some((name) => !builtinFunctionNames.has(name)))
    return { type: 'sym', tex: latex.trim(), linear: written.replace(/(?<=\d)\*(?=[A-Za-z(])/g, '') }
  let value: { num: bigint; den: bigint }
  try {
    value = evaluateExactly(written, READING)
  } catch (error) {
    if (!(error instanceof CombinatoricsError)) throw error
    return { type: 'bad', error: `No se pudo calcular ${label}: ${error.message}` }
  }
  const { num, den } = value
  if (den === 1n) return { type: 'num', value: num }
  throw new CombinatoricsError(`${subject} tiene que ser un número entero (vale ${num}/${den}).`)
}

const READING = calculatorReading()
const NAME = /[A-Za-z_]\w*/g

/** How many arguments each kind takes; a call of P with two is read as V. */
const ARGUMENTS: Record<CountKind, number> = { C: 2, binom: 2, V: 2, P: 1, CR: 2, VR: 2, PR: Infinity, PC: 1 }

const CALLED: Record<string, CountKind> = {
  nCr: 'C',
  C: 'C',
  binomial: 'binom',
  nPr: 'V',
  V: 'V',
  P: 'P',
  CR: 'CR',
  VR: 'VR',
  PR: 'PR',
  PC: 'PC',
}

const AS_VARIATIONS = 'P(m, n) se interpretó como variaciones: V(m, n) = m!/(m−n)!.'

function binomialLine(line: string): CountLine | null {
  const head = /^\\[dt]?binom(?![A-Za-z])/.exec(line)
  const top = head && braceArgument(line, head[0].length)
  const bottom = top && braceArgument(line, top[1])
  if (!bottom || line.slice(bottom[1]).trim()) return null
  return { kind: 'binom', args: [top[0], bottom[0]], sup: null, fn: false }
}

/** The editor writes single digits without braces: \binom52. */
function braceArgument(text: string, index: number): [string, number] | null {
  const single = /^\s*([A-Za-z0-9])/.exec(text.slice(index))
  return single ? [single[1]!, index + single[0].length] : readBraceGroup(text, index)
}

function notationLine(line: string): CountLine | null {
  const match = matchNotationAt(line, 0)
  if (!match || match.end !== line.length) return null
  const { name, args, sup } = match
  if (sup !== null) return { kind: 'PR', args, sup: splitTopLevelCommas(sup), fn: false }
  return { ...asVariations(name as CountKind, args), args, sup: null, fn: false }
}

function callLine(line: string): CountLine | null {
  const [head, wrapped, bare] =
    /^(?:\\(?:operatorname\*?|mathrm|mathit|text)\s*\{\s*([A-Za-z]+)\s*\}|([A-Za-z]+))\s*(?:\\left\s*)?\(/.exec(
      line,
    ) ?? []
  const name = wrapped ?? bare ?? ''
  const kind = Object.hasOwn(CALLED, name) && !isUserName(name) ? CALLED[name]! : null
  if (!head || !kind || !line.endsWith(')')) return null
  const inside = line.slice(head.length, -1).replace(/\\right\s*$/, '')
  if (!isBalanced(inside)) return null
  const args = splitTopLevelCommas(inside)
  if (kind === 'PR') {
    return args.length < 2 ? null : { kind, args: args.slice(0, 1), sup: args.slice(1), fn: true }
  }
  const read = asVariations(kind, args)
  return args.length === ARGUMENTS[read.kind] ? { ...read, args, sup: null, fn: true } : null
}

function asVariations(kind: CountKind, args: string[]): { kind: CountKind; warn?: string } {
  return kind === 'P' && args.length === 2 ? { kind: 'V', warn: AS_VARIATIONS } : { kind }
}

function isBalanced(text: string): boolean {
  let depth = 0
  for (const sign of text) {
    if (sign === '(') depth++
    else if (sign === ')' && --depth < 0) return false
  }
  return depth === 0
}

function wholeNumber(text: string): bigint | null {
  try {
    const { num, den } = evaluateExactly(text, READING)
    return den === 1n ? num : null
  } catch (error) {
    if (error instanceof CombinatoricsError) return null
    throw error
  }
}

/** A formula as engine text; one that cannot be read stays as it is. */
export function plainText(latex: string): string {
  try {
    return latexToEngineText(latex)
  } catch (error) {
    if (error instanceof FormulaError) return latex
    throw error
  }
}

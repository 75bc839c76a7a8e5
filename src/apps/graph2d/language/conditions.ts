import { enclosed } from '../../../engines/text/brackets.ts'
import { readCall, readTuple, splitGraphArgs, splitKeeping } from './brackets.ts'

export type Comparator = '<' | '<=' | '>' | '>='

interface Comparison {
  lhs: string
  op: Comparator
  rhs: string
}

/** Holds where all the comparisons of some alternative do. */
export interface ParsedCondition {
  or: { and: Comparison[] }[]
}

/** A branch without a condition takes what the earlier ones have left. */
export interface PiecewiseBranch {
  cond: string | null
  expr: string
}

/** Whether `difference op 0`. */
export function holds(difference: number, op: Comparator): boolean {
  return difference === 0 ? !isStrict(op) : op[0] === '<' ? difference < 0 : difference > 0
}

export const isStrict = (op: Comparator) => op.length === 1

/** The same comparison with its sides swapped. */
export const flipped = (op: Comparator) => ((op[0] === '<' ? '>' : '<') + op.slice(1)) as Comparator

/** Operands and comparators by turns. */
export const splitChain = (text: string) => splitKeeping(text, ['<=', '>=', '<', '>'])

const isElsewhere = (text: string) =>
  /^(true|else|otherwise|otro|resto|si ?no|(en )?(otro caso|los demás casos))$/i.test(text.trim())

/** Null for a word that only says "everywhere else". */
export function parseConditions(text: string): ParsedCondition | null {
  if (isElsewhere(text)) return null
  return {
    or: splitGraphArgs(text, ['||', ' or ', '∨']).map((alternative) => ({
      and: splitGraphArgs(alternative, ['&&', ' and ', '∧']).flatMap(parseChain),
    })),
  }
}

/** The branches of `{cond: expr, …}`, `expr si cond, …`, `piecewise(…)` or `If(…)`; null for any other text. */
export function parsePiecewise(text: string): PiecewiseBranch[] | null {
  const inBraces = enclosed(text, '{')
  if (inBraces !== null) return parseBraces(inBraces)
  const { word = '', args = [] } = readCall(text) ?? {}
  if (/^([Pp]iecewise|trozos)$/.test(word)) {
    if (args.length < 2) throw new Error('Usa piecewise(expr1, cond1, expr2, cond2, …).')
    const pairs = args.map(readTuple)
    const flat = pairs.every((pair) => pair?.length === 2) ? (pairs.flat() as string[]) : args
    return flat.flatMap((expr, k) => (k % 2 ? [] : [{ expr, cond: flat[k + 1] ?? null }]))
  }
  if (!/^([Ii]f|[Ss]i)$/.test(word)) return parseByTurns(splitGraphArgs(text, [',', ';']))
  const [cond, expr, otherwise] = args
  if (!cond || !expr || args.length > 3) throw new Error('Usa If(condición, entonces, en otro caso).')
  return [
    { cond, expr },
    ...(otherwise ? (parsePiecewise(otherwise) ?? [{ cond: null, expr: otherwise }]) : []),
  ]
}

function parseChain(text: string): Comparison[] {
  const parts = splitChain(text)
  const inside = parts.length === 1 && enclosed(text)
  if (inside) return parseChain(inside)
  if (parts.length < 3 || parts.includes('')) {
    throw new Error(`Condición no válida: «${text}». Usa <, ≤, > o ≥.`)
  }
  return parts.flatMap((op, k) =>
    k % 2 ? [{ lhs: parts[k - 1]!, op: op as Comparator, rhs: parts[k + 1]! }] : [],
  )
}

function parseBraces(inside: string): PiecewiseBranch[] {
  const texts = splitGraphArgs(inside, [',', ';']).filter(Boolean)
  if (!texts.length) throw new Error('La función a trozos está vacía.')
  const byTurns = parseByTurns(texts, true)
  if (byTurns) return byTurns
  return texts.map((text, k) => {
    const [cond = '', ...rest] = splitGraphArgs(text, [':'])
    if (rest.length && !rest[0]) throw new Error(`Falta la expresión de la rama «${text}».`)
    if (rest.length) return { cond, expr: rest.join(':') }
    if (k < texts.length - 1) throw new Error('Solo la última rama puede ir sin condición: {x<0: -x, x^2}.')
    return { cond: null, expr: text }
  })
}

/** As books write it: `x si x < 0; x^2 si x >= 0`. In braces the commas alone will do: {x, x < 0; x^2, x >= 0}. */
function parseByTurns(texts: string[], inBraces = false): PiecewiseBranch[] | null {
  if (!inBraces && !texts.some((text) => CONDITION_WORD.test(text))) return null
  const turns = texts.flatMap((text) => text.split(CONDITION_WORD)).filter(Boolean)
  if (turns.length < 2) return null
  const isCondition = (text: string) =>
    (splitChain(text).length > 1 && !text.includes(':')) || isElsewhere(text)
  if (!turns.every((text, k) => isCondition(text) === (k % 2 === 1))) return null
  return turns.flatMap((expr, k) => (k % 2 ? [] : [{ expr, cond: turns[k + 1] ?? null }]))
}

const CONDITION_WORD = /(?:^| )(?:si(?! ?no$)|para|cuando) | (?=(?:en (?:otro caso|los demás casos)|si ?no)$)/

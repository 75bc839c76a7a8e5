import { type FormulaNode, parseFormula } from './parser.ts'
import { endsOperand, FormulaError, type FormulaToken, isOperator, tokenizeFormula } from './tokens.ts'

export interface ReadFormula {
  tree: FormulaNode
  tokens: readonly FormulaToken[]
  /** "7,5,8": numbers that were read as arguments, though others would write decimals so. */
  parted?: string
}

/**
 * Reads the text after the "=". Whoever writes decimals with a comma and whoever parts arguments by it does so in the whole
 * formula: where only one of the two makes sense it is taken, and where both do, the `FormulaError` asks. `accepts` says
 * whether a function may have so many arguments.
 */
export function readFormulaText(
  text: string,
  accepts: (name: string, count: number) => boolean,
): ReadFormula {
  const tokens = tokenizeFormula(text)
  const tight = tokens.flatMap((_, at) => (isTight(text, tokens, at) ? at : []))
  if (!tight.length) return { tree: parseFormula(text, tokens), tokens }

  const points = decimalPoints(tight)
  const read = (tokens: FormulaToken[]) => {
    const tree = parseFormula(text, tokens)
    return { tree, tokens, isSound: callsOf(tree).every(({ name, args }) => accepts(name, args.length)) }
  }
  const decimal = points && outcome(() => read(joined(text, tokens, points)))
  // Whoever parts arguments by a semicolon, or by a comma and a blank, needs no other comma for it.
  const hasSemicolon = tokens.some((token) => isOperator(token, ';'))
  const hasBlank = tokens.some((token) => isOperator(token, ',') && /\s/.test(text[token.end] ?? ''))
  if (decimal && (hasSemicolon || hasBlank)) return settled(decimal)
  if (hasSemicolon) throw new FormulaError(DECIMAL_POINT_HINT)
  const parted = outcome(() => read(tokens))
  const isDecimal = decimal?.isSound === true
  const isParted = parted.isSound === true && !tight.some((at) => isPointless(text, tokens, at))
  const hasPoint = tokens.some((token) => token.t === 'num' && /\d\.\d/.test(textOf(text, token)))
  if (isDecimal && isParted && !hasPoint) throw question(text, tokens, points!)
  if (isDecimal && !isParted) return settled(decimal)
  return { ...settled(parted), ...((!points || isDecimal) && { parted: runAt(text, tokens, tight) }) }
}

/** The same formula for spreadsheets in Spanish, where only ";" parts arguments. */
export function writeWithCommas(text: string, tokens: readonly FormulaToken[]): string {
  const written = tokens.map((token, k) => {
    const gap = text.slice(tokens[k - 1]?.end ?? 0, token.start)
    return (
      gap + (isOperator(token, ',') ? ';' : textOf(text, token).replace('.', token.t === 'num' ? ',' : '.'))
    )
  })
  return written.join('')
}

export const DECIMAL_POINT_HINT = 'Separa los argumentos con «;», o escribe los decimales con punto: 3.5.'

interface Reading extends ReadFormula {
  isSound: boolean
}

function outcome(read: () => Reading): Partial<Reading> & { error?: unknown } {
  try {
    return read()
  } catch (error) {
    return { error }
  }
}

function settled({ tree, tokens, error }: ReturnType<typeof outcome>): ReadFormula {
  if (tree && tokens) return { tree, tokens }
  throw error
}

const textOf = (text: string, { start, end }: FormulaToken) => text.slice(start, end)

/** Whether the token is a comma between two whole numerals, with no blank around it; the first may be 1.250. */
function isTight(text: string, tokens: readonly FormulaToken[], at: number): boolean {
  const [before, comma, after] = [tokens[at - 1], tokens[at]!, tokens[at + 1]]
  if (!isOperator(comma, ',') || before?.t !== 'num' || after?.t !== 'num') return false
  return /^(?:\d+|[1-9]\d{0,2}\.\d{3}),\d+(?:e[-+]?\d+)?$/i.test(text.slice(before.start, after.end))
}

/** Those that are decimal marks if any is: in 7,5,8,25 the first and the last. With 1,2,3 none can be. */
function decimalPoints(tight: readonly number[]): Set<number> | undefined {
  const points = new Set<number>()
  for (const at of tight) if (!points.has(at - 2)) points.add(at)
  const isOdd = [...points].some((at) => tight.includes(at + 2) && !points.has(at + 4))
  return isOdd ? undefined : points
}

function joined(text: string, tokens: readonly FormulaToken[], points: ReadonlySet<number>): FormulaToken[] {
  return tokens.flatMap((token, at) => {
    if (points.has(at) || points.has(at - 1)) return []
    if (!points.has(at + 1)) return [token]
    const { start } = token
    const { end } = tokens[at + 2]!
    return [
      { t: 'num' as const, v: Number(text.slice(start, end).replace('.', '').replace(',', '.')), start, end },
    ]
  })
}

/** Nobody multiplies by a bare 0, or writes 05 for an argument. */
function isPointless(text: string, tokens: readonly FormulaToken[], at: number): boolean {
  const [sign, before, , after] = tokens.slice(at - 2, at + 2)
  const isComputed = sign?.t === 'op' && '*/+-^'.includes(sign.v) && endsOperand(tokens[at - 3])
  return /^0\d/.test(textOf(text, after!)) || (isComputed && textOf(text, before!) === '0')
}

function callsOf(tree: FormulaNode): Extract<FormulaNode, { k: 'call' }>[] {
  const calls: Extract<FormulaNode, { k: 'call' }>[] = []
  const waiting = [tree]
  for (let node = waiting.pop(); node; node = waiting.pop()) {
    if (node.k === 'call') {
      calls.push(node)
      waiting.push(...node.args)
    } else if ('b' in node) waiting.push(node.a, node.b)
    else if ('a' in node) waiting.push(node.a)
  }
  return calls
}

/** The first numbers that only commas part. */
function runAt(text: string, tokens: readonly FormulaToken[], tight: readonly number[]): string {
  let last = tight[0]!
  while (tight.includes(last + 2)) last += 2
  return text.slice(tokens[tight[0]! - 1]!.start, tokens[last + 1]!.end)
}

/** Names both ways of writing the innermost call. */
function question(text: string, tokens: readonly FormulaToken[], points: ReadonlySet<number>): FormulaError {
  const [first = 0] = points
  const [from, to] = callAround(tokens, first)
  const written = (mark: '.' | '; ') =>
    tokens
      .slice(from, to + 1)
      .map((token, k) => {
        const before = tokens[from + k - 1]
        const gap = k && before ? text.slice(before.end, token.start) : ''
        if (!isOperator(token, ',')) return gap + textOf(text, token)
        return mark === '.' && points.has(from + k) ? '.' : '; '
      })
      .join('')
  const [whole, part] = [tokens[first - 1]!, tokens[first + 1]!].map((token) => textOf(text, token))
  return new FormulaError(
    `¿${whole}.${part}, o ${whole} y ${part}? Escribe ${written('.')} o ${written('; ')}.`,
  )
}

function callAround(tokens: readonly FormulaToken[], at: number): [from: number, to: number] {
  let [from, to, depth] = [at, at, 0]
  for (; from > 0 && depth >= 0; from--) {
    const token = tokens[from - 1]
    depth += Number(isOperator(token, ')')) - Number(isOperator(token, '('))
  }
  for (depth = 0; to < tokens.length - 1 && depth >= 0; to++) {
    const token = tokens[to + 1]
    depth += Number(isOperator(token, '(')) - Number(isOperator(token, ')'))
  }
  return [tokens[from - 1]?.t === 'id' ? from - 1 : from, to]
}

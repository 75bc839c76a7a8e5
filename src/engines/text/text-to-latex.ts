import { settleBars } from '../tree/bars.ts'
import { settleCommas } from '../tree/commas.ts'
import { FormulaError } from '../tree/formula-error.ts'
import { type Dialect, readSettled } from '../tree/grammar.ts'
import { LEVELS } from '../tree/levels.ts'
import { builtinFunctionNames, greekNames } from '../tree/names.ts'
import { endsOperand, type Token } from '../tree/token.ts'
import { asideSign, tokensOf } from '../tree/tokens.ts'
import { CLOSING, partsOf, type Tree } from '../tree/tree.ts'
import { Words } from '../tree/words.ts'
import { casCommandWords } from './command-bridge.ts'
import type { DefinedNames } from './defined-names.ts'
import { dialectOf } from './engine-text.ts'
import { LABEL } from './labels.ts'
import { sequenceIn } from './sequences.ts'
import { OPERATOR, operatorAt } from './typed-operators.ts'
import { type DrawnLine, isFraction, separatorsOf, writeLatex } from './write-latex.ts'

/**
 * A line of plain text, as the engines and the users write it, in the LaTeX of a formula field: 3/4 becomes a
 * fraction and sqrt(2) a root. `latexToEngineText` reads it back with the same value. Null when the text is no
 * formula that this can read.
 */
export function textToLatex(text: string): string | null {
  const { latex, isFinished } = draw(text, { isUpright: true })
  return isFinished ? latex : null
}

/** The formula into which a line is typed. */
export interface Surroundings {
  /** The LaTeX for which each `OPERAND` of the text stands. */
  operands?: readonly string[]
  /** The line stands among the items of a list, where a comma between digits separates. */
  isInList?: boolean
  /** What the user has defined. */
  own?: DefinedNames
}

/**
 * The same for whatever is typed or pasted, however unfinished: what lacks is a gap, and a sign without a meaning stays
 * for the engines to refuse.
 */
export const drawLine = (text: string, around: Surroundings = {}): DrawnLine => draw(text, around)

/** The ring of °C is no exponent of what stands before it, as in 1/°C and J/kg°C, and neither is a unit alone: 2 rad a °. */
const DEGREE_UNIT = /[°º˚] ?([CF])(?![\p{L}\d_(])|(?<=\p{L} )[°º˚]/gu

/** The bracket of −log[H+] is none of the function, and [A]0 is what was there at first. */
const CONCENTRATION =
  /(?:(?<=(?:log|ln) ?)|(?=\[\w+[-+]?\]_?0(?![\d.,])))\[([A-Z][A-Za-z\d]*[-+]?)\](_?0(?![\d.,]))?/g

/** Stands in a text for something that is a formula already. */
export const OPERAND = '\ufffc'

function draw(
  typed: string,
  { operands = [], isInList = false, own = [], isUpright = false }: Surroundings & { isUpright?: boolean },
): DrawnLine & { isFinished: boolean } {
  const aside = new Aside()
  const left = [...operands]
  const line = typed
    .replaceAll('**', '^')
    .replaceAll(OPERAND, () => aside.put(left.shift() ?? ''))
    .replace(LABEL, (_, name) => `${aside.put(`${name}:\\,`)} `)
    .replace(CONCENTRATION, (whole, formula, index) =>
      isUpright ? whole : aside.put(`\\left[${formula}\\right]${index ? '_{0}' : ''}`),
    )
    .replace(DEGREE_UNIT, (_, scale = '') => aside.put(`\\degree ${scale}`.trim()))
  const { text, ...inOperator } = isUpright
    ? { text: line, depth: 0, brackets: 0 }
    : withOperators(line, aside, own)
  const known = isUpright ? ANSWERS : dialectOf(text, own)
  const called = [sequenceIn(text)?.name ?? [], unknownIn(text) ?? []].flat()
  const dialect: Dialect = {
    ...known,
    functions: { ...known.functions, ...Object.fromEntries(called.map((name) => [name, 'one'])) },
    isDraft: true,
    ...(!isUpright && { shown: AS_TYPED }),
    line: isInList || isUpright ? 'list' : 'one',
  }
  try {
    const read = tokensOf(text, new Words(dialect), aside.tokens)
    // The blank at the end shows, and leaves an exponent or a denominator.
    const isLeft = /\s$/.test(text)
    if (isLeft && !isUpright && endsOperand(read.at(-1))) read.push({ ...aside.token(''), isApart: true })
    const whole = isInList ? read : withDecimals(read, aside)
    const { tokens, brackets, hasStray } = withoutStrays(settleBars(whole, true), aside)
    const settled = settleCommas(tokens, dialect)
    const tree = settled.length ? readSettled(settled, dialect) : ({ kind: 'gap' } as const)
    const { open, depth } = endOf(tree, brackets, isLeft || settled.at(-1)?.kind === 'close')
    return {
      latex: writeLatex(tree, { separators: separatorsOf(settled), open, drawn: aside.drawn, isUpright }),
      depth: inOperator.depth || depth,
      brackets: inOperator.brackets + brackets,
      isFinished: !hasStray && !brackets && isWhole(tree),
    }
  } catch (error) {
    if (!(error instanceof FormulaError)) throw error
    const rest = [...operands]
    const latex = [...typed].map((sign) => (sign === OPERAND ? rest.shift() : escaped(sign))).join('')
    return { latex, depth: 0, brackets: 0, isFinished: false }
  }
}

/** Names of quantities that are products in ux + vy = w, (c + p)² and GMT²: the app that reads the line knows. */
const AS_TYPED = new Map(
  'ce cp cv ve vm vs vx vy Ce Cv Ei Fe Fr Fy Km Lv Mm MT Px Py Ve Vi'
    .split(' ')
    .map((word) => [word, { factors: [...word] }] as const),
)

/** The function that a differential equation asks for, where it is written with its variable: in y' = 1/y(x) the x is no factor. */
const unknownIn = (line: string) =>
  /(?<!\p{L})d?(\p{L})(?:['’′″]|\/d\p{L}(?!\p{L})).*(?<!\p{L})\1\(\p{L}(?:\)|$)/u.exec(line)?.[1]

/** What of a line is LaTeX already: a sign stands for it in the text, and a part in the tree. */
class Aside {
  readonly tokens: Token[] = []
  readonly drawn = new Map<Tree, string>()

  put(latex: string): string {
    this.tokens.push(this.token(latex))
    return asideSign(this.tokens.length - 1)
  }

  token(latex: string): Token {
    const tree: Tree = { kind: 'name', name: '□' }
    // The blank keeps \pi and what is typed after it apart.
    this.drawn.set(tree, /\\[a-zA-Z]+$/.test(latex) ? `${latex} ` : latex)
    return { kind: 'operand', text: '', tree }
  }
}

/** In the engines' answers a word is one name. */
export const ANSWERS: Dialect = {
  names: (word) =>
    word.length > 1 && !builtinFunctionNames.has(word) && !LEVELS.has(word) && !/^(?:not|oo)$/.test(word),
  keepsUnknown: true,
}

/** The line with its signs of calculus, and the command that stands before it, set aside as they are drawn. */
function withOperators(line: string, aside: Aside, own: DefinedNames) {
  let text = ''
  let from = 0
  let isIntegral = false
  const last = { depth: 0, brackets: 0 }
  for (const found of line.matchAll(OPERATOR)) {
    const operator =
      found.index < from ? undefined : operatorAt(line, found, (limit) => drawLine(limit, { own }))
    if (!operator) continue
    text += line.slice(from, found.index) + aside.put(operator.latex)
    from = operator.end
    if (/\S/.test(line[from] ?? ' ')) text += ' '
    isIntegral = operator.latex.startsWith('\\int')
    last.depth = operator.depth
    last.brackets += operator.brackets
  }
  // In e^xdx the differential is no part of the exponent, nor of the denominator in x²/2dx.
  text += isIntegral ? line.slice(from).replace(BESIDE_DIFFERENTIAL, ' ') : line.slice(from)
  // límite de la sucesión (2n + 1)/n
  text = text.replace(/(?<=\p{L} +)\p{L}{4,}(?= +\()/gu, (word) =>
    own.some(({ name }) => name === word) || isKnownWord(word) ? word : aside.put(word),
  )
  const [command = '', word = ''] = /^\s*(\p{L}{4,})\s+(?=\S)/u.exec(text) ?? []
  if (!own.some(({ name }) => name === word) && isCommand(word, text[command.length]!)) {
    text = `${aside.put(`\\operatorname{${word}}`)} ${text.slice(command.length)}`
  }
  return { text, ...last }
}

const BESIDE_DIFFERENTIAL = /(?<=[/^][\p{L}\d²³]*[\p{L}\d²³])(?=d[a-df-z](?!\p{L}))/gu

const isKnownWord = (word: string) =>
  casCommandWords.includes(word) || builtinFunctionNames.has(word) || greekNames.has(word)

/** simplificar (x^2-1)/(x-1): a command and a blank are for the whole line. */
const isCommand = (word: string, next: string): boolean =>
  casCommandWords.includes(word) ||
  (word !== '' && next === '(' && !builtinFunctionNames.has(word) && !greekNames.has(word))

/** 2, is a number whose decimals are still to come. */
function withDecimals(tokens: Token[], aside: Aside): Token[] {
  const [number, comma] = tokens.slice(-2)
  const isNumber = number?.kind === 'number' && /^[\d ]+$/.test(number.text)
  if (!isNumber || comma?.text !== ',' || comma.isApart) return tokens
  return [...tokens.slice(0, -2), { ...number, ...aside.token(`${number.text.replaceAll(' ', '\\,')},`) }]
}

/** The tokens without what the grammar has no place for: that is drawn as it stands. */
function withoutStrays(tokens: readonly Token[], aside: Aside) {
  const kept = [...tokens]
  const open: number[] = []
  let hasStray = false
  const leave = (at: number) => {
    const { text, isApart } = tokens[at]!
    kept[at] = { ...aside.token(escaped(text)), ...(isApart && { isApart }) }
    hasStray = true
  }
  tokens.forEach(({ kind, text }, at) => {
    if (kind === 'open') open.push(at)
    else if (kind === 'sign' && !LEVELS.has(text) && !/^(?:\.?\^|_|∠|not)$/.test(text)) leave(at)
    if (kind !== 'close') return
    const partner = open.findLastIndex((at) => CLOSING[tokens[at]!.text] === text)
    const within = open.slice(partner + 1)
    if (partner < 0 || within.some((at) => tokens[at]!.text !== '|')) leave(at)
    else {
      // The bar of P(A|B) is alone.
      for (const bar of within) leave(bar)
      open.length = partner
    }
  })
  return { tokens: kept, brackets: open.length, hasStray }
}

const escaped = (sign: string) => ESCAPED.get(sign) ?? sign.replace(/[_^{#$&%]/, (found) => `\\${found}`)
const ESCAPED = new Map<string, string>([
  ...([
    ['\\', '\\setminus '],
    ['~', '\\sim '],
    ['}', '\\rbrace '],
    ['∇', '\\nabla '],
  ] as const),
  ...([
    ['±', '\\pm '],
    [' ', '\\,'],
    ['#', '\\# '],
    ['√', '\\sqrt{}'],
  ] as const),
])

/** Where typing would go on: inside the brackets that are open, and the last of what they hold. */
function endOf(tree: Tree, brackets: number, isLeft: boolean) {
  const open = new Set<Tree>()
  let depth = 0
  let slots = 0
  for (let part: Tree | undefined = tree; part; ) {
    const items = bracketed(part)
    if (items) {
      if (open.size === brackets) break
      open.add(part)
      const isRoot = part.kind === 'call' && /^(?:sqrt|cbrt)$/.test(part.name)
      depth += slots + (isRoot ? 2 : 1)
      slots = 0
      part = items.at(-1)
    } else {
      const [next, isSlot]: [Tree?, boolean?] = lastOf(part)
      if (isSlot) slots++
      part = next
    }
  }
  return { open, depth: isLeft ? depth : depth + slots }
}

function bracketed(tree: Tree): Tree[] | undefined {
  if (tree.kind === 'bracket') return tree.open ? tree.rows.at(-1) : undefined
  if (tree.kind === 'entry') return tree.places
  return tree.kind === 'call' && !tree.isBare ? tree.parts.slice(0, tree.hasBase ? -1 : undefined) : undefined
}

/** The part in which a tree ends, and whether that is drawn above, below or under a root. */
function lastOf(tree: Tree): [part?: Tree, isSlot?: boolean] {
  switch (tree.kind) {
    case 'number':
      return [undefined, /[eE]/.test(tree.written)]
    case 'name':
      return [undefined, tree.name.includes('_')]
    case 'bracket':
      return [tree.rows.at(-1)!.at(-1)]
    case 'call': {
      const [argument] = tree.parts
      if (argument && argument.kind !== 'gap') return [argument]
      const script = tree.power ?? (tree.hasBase ? tree.parts.at(-1) : undefined)
      return [script, script !== undefined]
    }
    case 'operation': {
      const { sign, parts } = tree
      if (sign === '√') return [parts[0], true]
      if (parts.length === 1) return /^(?:[-+]|not)$/.test(sign) ? [parts[0]] : []
      return [parts[1], /^(?:\^|_|nCr)$/.test(sign) || isFraction(tree)]
    }
    default:
      return []
  }
}

/** Whether nothing lacks, and no two numbers stand side by side, which would be read as one. */
function isWhole(tree: Tree): boolean {
  if (tree.kind === 'gap' || tree.kind === 'text') return false
  if (tree.kind === 'operation' && !tree.sign && startsWithDigit(tree.parts[1]!)) return false
  return partsOf(tree).every(isWhole)
}

function startsWithDigit(tree: Tree): boolean {
  if (tree.kind === 'number') return true
  const isDrawn = tree.kind === 'operation' && (tree.sign === '√' || isFraction(tree))
  return tree.kind === 'operation' && !isDrawn && tree.parts.length > 1 && startsWithDigit(tree.parts[0]!)
}

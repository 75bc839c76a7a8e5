import { builtinFunctionNames } from '../tree/names.ts'
import { meaningOfCommas } from '../typed/commas.ts'
import { withoutHabits } from '../typed/habits.ts'
import { casCommandWords, takenByCommand } from './command-bridge.ts'
import { bareFunction, isGreekName, type LineToken, lineTokens } from './line-tokens.ts'
import { isCallName, isUserName } from './notations.ts'

/**
 * A line of plain text, as the engines and the users write it, in the LaTeX of a formula field: 3/4 becomes a
 * fraction and sqrt(2) a root. `latexToEngineText` reads it back with the same value. Null when the text is no
 * formula that this can read.
 */
export function textToLatex(text: string): string | null {
  const reader = new Reader(text, { upright: true })
  const latex = reader.whole()
  return reader.isFormula ? latex : null
}

export interface DrawnLine {
  latex: string
  /**
   * How many places of the caret lie between where typing would go on and the end: one for each exponent, denominator,
   * root and bracket in which the text ends, and those of the gaps behind it.
   */
  depth: number
  /** How many of them are brackets. */
  brackets: number
}

/** The formula into which a line is typed. */
export interface Surroundings {
  /** The LaTeX for which `OPERAND` stands in the text. */
  operand?: string
  /** The line stands among the items of a list, where a comma between digits separates. */
  isInList?: boolean
}

/**
 * The same for whatever is typed or pasted, however unfinished: what lacks is a gap, and a sign without a meaning stays
 * for the engines to refuse.
 */
export function drawLine(text: string, around: Surroundings = {}): DrawnLine {
  const reader = new Reader(text, around)
  const latex = reader.whole()
  return { latex, depth: reader.depth, brackets: reader.brackets }
}

/** Stands in a text for something that is a formula already. */
export const OPERAND = '\ufffc'

/** Beside digits a comma with a blank is no decimal comma. */
const SEPARATOR = ',\\,'
const isSeparator = (latex: string) => latex === ',' || latex === ';' || latex === SEPARATOR
const GAP = '\\placeholder{}'
const MOST_NESTED = 100

const table = <T>(entries: Record<string, T>) => new Map(Object.entries(entries))

const BETWEEN = table({
  ...{ '+': '+', '-': '-', '−': '-', '–': '-', '±': '\\pm ', mod: '\\bmod ', '∠': '\\angle ' },
  ...{ '*': '\\cdot ', '·': '\\cdot ', '⋅': '\\cdot ', '×': '\\times ', '÷': '\\div ', ':': ':' },
  ...{ '=': '=', '==': '==', ':=': ':=', '<': '<', '>': '>', '!=': '\\ne ', '≠': '\\ne ' },
  ...{ '<=': '\\le ', '≤': '\\le ', '>=': '\\ge ', '≥': '\\ge ' },
  ...{ '->': '\\to ', '→': '\\to ', ',': ',', ';': ';' },
})

const AFTER = table({ '!': '!', '%': '\\%', '°': '^{\\circ}', º: '^{\\circ}', deg: '^{\\circ}' })

const BRACKETS = table<[closer: string, left: string, right: string]>({
  '(': [')', '(', ')'],
  '[': [']', '[', ']'],
  '{': ['}', '\\{', '\\}'],
  '|': ['|', '|', '|'],
})

const ESCAPED = table({
  ...{ '\\': '\\setminus ', '~': '\\sim ', '}': '\\rbrace ', [OPERAND]: '' },
  ...{ '#': '\\# ', $: '\\$', '&': '\\&', '%': '\\%' },
})

const ROOTS = table({ sqrt: '', raiz: '', raíz: '', '√': '', cbrt: '[3]', '∛': '[3]' })

/** The signs of calculus. Before a bracket the words are commands. */
const OPERATORS = table({
  ...{ int: '\\int ', '∫': '\\int ', nabla: '\\nabla ', '∇': '\\nabla ' },
  ...{ sum: '\\sum ', '∑': '\\sum ', prod: '\\prod ', lim: '\\lim ' },
})

/** Commands that stand for such a sign where what follows shows it: limite x->0, suma k=1, integral x dx. */
const SPOKEN = table({
  ...{ limite: 'lim', límite: 'lim', limit: 'lim', integral: 'int', integrar: 'int', integrate: 'int' },
  ...{ suma: 'sum', sumatorio: 'sum', producto: 'prod', productorio: 'prod' },
})

/** In log3(9) and log2 8 the number is the base, in log100 and log2+log5 what the logarithm is taken of. */
const BASE = /(?<!\p{L})log(\d+)(?=\(|\s+[\p{L}\d√(])/gu
const NO_BASE = /(?<!\p{L})log(?=\d)/gu

/** x->0^+ is written as x->0+ is. */
const SIDE = /(?<=(?:->|→)\s*[^\s()^]+)\^(?=[-+](?:\s|$))/g

const COMMANDS = new Set('sin cos tan cot sec csc sinh cosh tanh coth ln log arg det max min gcd'.split(' '))
const INVERSE = table({ asin: '\\arcsin', acos: '\\arccos', atan: '\\arctan' })

const ARROW = /^(?:->|→)$/
const TO = /^(?:to|hasta|a)$/

const nthRoot = (x: string, n: string) => `\\sqrt[${n.includes(']') ? `{${n}}` : n}]{${x}}`

/** Calls that have a drawing of their own, for the number of arguments that they take. */
const DRAWN = table<(...args: string[]) => string>({
  ...{ nthRoot, nthroot: nthRoot, root: nthRoot, raiz: nthRoot, raíz: nthRoot },
  abs: (x) => `\\left|${x}\\right|`,
  floor: (x) => `\\left\\lfloor ${x}\\right\\rfloor `,
  ceil: (x) => `\\left\\lceil ${x}\\right\\rceil `,
  exp: (x) => `e^{${x}}`,
  log: (x, base) => `\\log_{${base}}\\left(${x}\\right)`,
  log10: (x) => `\\log\\left(${x}\\right)`,
  log2: (x) => `\\log_{2}\\left(${x}\\right)`,
  nCr: (n, k) => `\\binom{${n}}{${k}}`,
})

/** An operand as it is drawn. */
interface Drawn {
  latex: string
  /** What closed brackets hold: a fraction, a root and an exponent need none around it. */
  inside?: string
  /** The items of a closed list. */
  items?: string[]
  /** Drawn as a product or a power, 2×10³ or eˣ, although it is one value. */
  loose?: boolean
  /** sen x, which would take a fraction after it into its argument. */
  isBareCall?: boolean
}

const bare = ({ inside, latex }: Drawn) => inside ?? latex
const bareList = ({ items, latex }: Drawn) => items?.join(',') ?? latex
const endsInDivision = (parts: Drawn[]) => /(?:\\div |:|\\bmod )[-+]*$/.test(joined(parts.slice(-3)))
const held = ({ loose, latex }: Drawn) => (loose ? `\\left(${latex}\\right)` : latex)

class Reader {
  isFormula = true
  depth = 0
  brackets = 0
  private readonly tokens: LineToken[]
  private at = 0
  private nested = 0
  /** What closes the brackets that are open, innermost last. */
  private readonly closers: string[] = []

  constructor(
    text: string,
    private readonly options: Surroundings & { upright?: boolean },
  ) {
    this.tokens = options.upright
      ? lineTokens(text)
      : withThousands(
          withDecimals(
            lineTokens(
              withoutHabits(text).replace(BASE, 'log_$1').replace(NO_BASE, 'log ').replace(SIDE, ''),
            ),
            options.isInList,
          ),
        )
    // A blank at the end is typed to leave an exponent or a denominator.
    if (/\S\s+$/.test(text) && !options.upright) this.tokens.push({ text: '', apart: true })
  }

  whole(): string {
    // A name needs its blank only before a letter.
    return joined(this.line()).replace(/ (?=[\\^_{}+=,-]|$)(?<!\\cdot |\\ )/g, '')
  }

  private get next(): string | undefined {
    return this.tokens[this.at]?.text
  }

  private get isApart(): boolean {
    return this.tokens[this.at]?.apart ?? false
  }

  /** Operands with what stands between them, up to the end or the closing bracket. */
  private line(): Drawn[] {
    const parts: Drawn[] = []
    let follows = false
    for (let token = this.next; token !== undefined; token = this.next) {
      if (token === this.closers.at(-1) && (follows || token !== '|')) break
      if (token === '/' && follows && endsInDivision(parts.slice(-4, -1))) {
        // a÷b/c goes from left to right, as a÷b÷c.
        parts.push({ latex: this.take() && '\\div ' })
        follows = false
      } else if (token === '/') {
        this.at++
        // 6∠120°/2∠30°
        const phasor = parts.at(-2)?.latex === '\\angle ' ? joined(parts.splice(-3)) : undefined
        parts.push(this.fraction(phasor ? { latex: phasor } : follows ? parts.pop()! : this.gap(), parts))
        follows = true
      } else if (BETWEEN.has(token) && !(token === 'mod' && !follows)) {
        this.at++
        const separates = token === ',' && this.isApart && /^\d/.test(this.next ?? '')
        parts.push({ latex: separates ? SEPARATOR : BETWEEN.get(token)! })
        follows = false
      } else {
        const isApart = follows && this.isApart
        const operand = this.operand()
        // Two numbers side by side would be read as one.
        const joins = follows && /^[\d.]/.test(operand.latex)
        if (joins) this.isFormula = false
        if (parts.at(-1)?.isBareCall && this.next === '/') parts.push({ latex: '\\cdot ' })
        else if (isApart && !this.options.upright) parts.push({ latex: '\\,' })
        const isDivisor = endsInDivision(parts)
        if (isDivisor && operand.loose) this.goInside(true)
        parts.push(isDivisor ? { latex: held(operand) } : operand)
        follows = true
      }
    }
    return parts
  }

  private fraction(top: Drawn, before: Drawn[]): Drawn {
    const last = before.at(-1)?.latex ?? ''
    // d²y/dx² is one fraction; 2(1)/3 is no mixed number.
    const takesLast = /^d\^\{\d\}$/.test(last) || (/\d$/.test(last) && top.inside !== undefined)
    const above = takesLast ? before.pop()!.latex + top.latex : bare(top)
    let below = this.slot()
    if (this.next === '∠') below += BETWEEN.get(this.take()) + this.slot()
    return { latex: `\\frac{${above}}{${below}}` }
  }

  /** An exponent, a denominator or what stands under a root: one operand, with its sign. */
  private slot(): string {
    let signs = ''
    while (/^[-+−]$/.test(this.next ?? '')) signs += BETWEEN.get(this.take())
    // lim_(x->0^+) is a limit from the right.
    if (signs && this.next !== undefined && !this.startsOperand()) return signs
    const operand = this.startsOperand() ? this.operand(true) : this.gap()
    // Letters written together are one operand, Greek ones too: e^ωt.
    while (/(?:\\[a-z]+ ?|[\p{L}])$/u.test(operand.latex) && this.continuesLetters())
      operand.latex += this.operand(true).latex
    this.goInside(Boolean(signs) || operand.inside === undefined, operand)
    return signs ? signs + operand.latex : bare(operand)
  }

  private continuesLetters(): boolean {
    const { next = '' } = this
    return (
      !this.isApart &&
      (isGreekName(next) || /^\p{L}{1,3}$/u.test(next)) &&
      !bareFunction(next) &&
      next !== 'e'
    )
  }

  /** At the end of the text, typing goes on inside what has just been read, unless a bracket has closed it. */
  private goInside(isOpen: boolean, operand?: Drawn) {
    const isClosed = !this.depth && /^[)\]}]$/.test(this.tokens.at(-1)?.text ?? '') && operand?.latex !== GAP
    if (this.next === undefined && isOpen && !isClosed) this.depth++
  }

  private startsOperand(): boolean {
    const { next } = this
    return Boolean(next) && !BETWEEN.has(next!) && !/^[/^)\]}]$/.test(next!)
  }

  private gap(): Drawn {
    this.isFormula = false
    return { latex: GAP }
  }

  /** `tight`: in an exponent or a denominator, where x(x+1) is two factors of which only the first belongs there. */
  private operand(tight = false): Drawn {
    if (this.nested >= MOST_NESTED) return this.stray(this.take())
    this.nested++
    let value = this.next === '^' || this.next === '**' ? this.gap() : this.atom(tight)
    for (let token = this.next; token !== undefined; token = this.next) {
      if (token === '^' || token === '**') {
        this.at++
        value = { latex: `${held(value)}^{${this.slot()}}` }
      } else if (AFTER.has(token)) {
        value = { latex: held(value) + AFTER.get(this.take()), loose: AFTER.get(token)!.startsWith('^') }
      } else if (token === "'") value = { latex: value.latex + this.primes() }
      else break
    }
    this.nested--
    return value
  }

  private atom(tight: boolean): Drawn {
    const token = this.take()
    if (BRACKETS.has(token)) return this.bracket(token)
    if (token === OPERAND && this.options.operand) return { latex: this.options.operand }
    if (/^\.?\d/.test(token)) {
      const [, mantissa, exponent] = /^(.+)[eE]\+?(-?\d+)$/.exec(token) ?? []
      if (!exponent) return { latex: token }
      this.goInside(true)
      return { latex: `${mantissa}\\times10^{${exponent}}`, loose: true }
    }
    if (ROOTS.has(token)) return this.root(token)
    const [base = '', ...below] = token.split('_')
    const operator = OPERATORS.get(SPOKEN.get(token) ?? base)
    const range = operator && !below.length ? this.range(operator) : undefined
    if (range !== undefined) {
      if (range && /^(?:de|of)$/.test(this.next ?? '')) this.at++
      return { latex: operator + range }
    }
    const isCall = this.next === '(' && !this.isApart && /^(?:int|sum|prod|lim)$/.test(token)
    if (operator && !isCall && !SPOKEN.has(token)) {
      return { latex: operator + (below.length ? this.subscript(below) : this.gapsOf(operator)) }
    }
    if (token === '∞') return { latex: '\\infty ' }
    if (!/^\p{L}/u.test(token)) return this.stray(token)
    if (this.isCommand(token)) return { latex: `\\operatorname{${token}}` }
    const name = bareFunction(base)
    if (name && (below.length || this.next !== '(')) return this.bareCall(name, below)
    if (this.next === '(' && token.length > 2 && !isGreekName(token) && !/^._|_$/.test(token)) {
      return this.call(name ?? token)
    }
    if (name) return this.call(name)
    const latex = this.name(base) + this.subscript(below) + this.primes()
    // f(x)/2 is half of f(x), and x(x+1)/2 has the same value whichever way it is read.
    const takesBracket = this.next === '(' && !this.isApart && (!tight || this.isCalled(token))
    return { latex: takesBracket ? latex + this.bracket(this.take()).latex : latex }
  }

  /** simplificar (x^2-1)/(x-1): a command and a blank are for the whole line. */
  private isCommand(word: string): boolean {
    if (this.at > 1 || !this.isApart || this.options.upright || word.length < 4) return false
    const isOther = this.next === '(' && !builtinFunctionNames.has(word) && !isUserName(word)
    return isOther || casCommandWords.includes(word)
  }

  private isCalled(name: string): boolean {
    return (
      /^(?:[fghFGHCVP]|[CV]R|P[CR]|[gG]amma|beta|zeta)$/.test(name) || this.tokens[this.at - 1]?.text === "'"
    )
  }

  private name(word: string): string {
    if (isGreekName(word) || (word === 'xi' && this.options.upright)) return `\\${word} `
    if (/^(?:oo|inf|Infinity|infinity|infinito|infty)$/.test(word)) return '\\infty '
    if (word === 'π') return '\\pi '
    return word === 'ans' || (this.options.upright && word.length > 1) ? `\\mathrm{${word}}` : word
  }

  /** The index of a_1, or of C_(5,2), from what follows the first `_` of its name. */
  private subscript(below: string[]): string {
    if (!below.length) return ''
    const index = below.join('\\_')
    if (!index) return `_{${this.next === '(' ? bareList(this.bracket(this.take())) : this.slot()}}`
    this.goInside(true)
    return `_{${index}}`
  }

  /** What a sign of calculus runs over, written after it as it is said: lim x->0, sum k=1 to 10, int 0 to 1. */
  private range(operator: string): string | undefined {
    const [first = '', second = '', third = ''] = this.tokens
      .slice(this.at, this.at + 3)
      .map(({ text }) => text)
    if (operator === '\\int ') {
      const isInterval = /^\d/.test(first) && (/^\d/.test(second) || (TO.test(second) && third))
      if (isInterval) return `_{${this.bound()}}${this.upperBound()}`
      const rest = this.tokens.slice(this.at).filter(({ text }) => text)
      return (first === '(' ? rest.slice(-1) : rest).some(({ text }) => /^d[a-df-z]$/.test(text))
        ? ''
        : undefined
    }
    const relation = operator === '\\lim ' ? ARROW : /^=$/
    if (first === '(' && relation.test(third)) return `_{${bareList(this.bracket(this.take()))}}`
    if (!(/^\p{L}$/u.test(first) || isGreekName(first)) || !relation.test(second)) return undefined
    this.at += 2
    const from = `_{${this.name(first)}${BETWEEN.get(second)}${this.bound()}}`
    return relation === ARROW ? from : from + this.upperBound()
  }

  /** The gaps of a sign that nothing tells yet what it runs over; a letter at the end of the text is in the first. */
  private gapsOf(operator: string): string {
    if (!/lim|sum|prod/.test(operator)) return ''
    const rest = this.tokens.slice(this.at).map(({ text }) => text)
    const [, letter = '', arrow] = /^(\p{L}?)(-?)$/u.exec(rest.join('')) ?? []
    if (letter) this.at++
    if (arrow || this.next === '') this.at++
    if (this.next === undefined) this.depth += arrow ? 1 : 3
    const gap = this.gap().latex
    return operator === '\\lim ' ? `_{${letter || gap}\\to${gap}}` : `_{${letter || gap}}^{${gap}}`
  }

  /** Up to a blank: 0, -1/2, 2pi, and 0+ for a limit from the right. */
  private bound(): string {
    let bound = this.slot()
    for (let { next } = this; next && !this.isApart; { next } = this) {
      const after = this.tokens[this.at + 1]
      if (next === '/') bound = this.take() && `\\frac{${bound}}{${this.slot()}}`
      else if (/^[-+]$/.test(next) && (!after || after.apart)) bound += `^{${this.take()}}`
      else if (/^\p{L}$/u.test(next) || isGreekName(next)) bound += this.operand(true).latex
      else break
      this.goInside(true)
    }
    return bound
  }

  private upperBound(): string {
    // The gap for it stands behind what is being typed.
    if (this.next === undefined) this.depth += 2
    else if (TO.test(this.next) || !this.next) this.at++
    else return `^{${this.bound()}}`
    if (this.next === '') this.at++
    if (this.next !== undefined) return `^{${this.bound()}}`
    this.depth ||= 1
    return `^{${this.gap().latex}}`
  }

  private primes(): string {
    let primes = ''
    while (this.next === "'") primes += this.take() && '\\prime'
    return primes && `^{${primes}}`
  }

  private root(word: string): Drawn {
    const index = ROOTS.get(word)
    if (this.next !== '(') return { latex: `\\sqrt${index}{${this.slot()}}` }
    const operand = this.bracket(this.take())
    const { items = [] } = operand
    if (items.length > 1) return this.called(word, operand)
    this.goInside(operand.inside === undefined)
    return { latex: `\\sqrt${index}{${bare(operand)}}` }
  }

  private call(name: string): Drawn {
    return this.called(name, this.bracket(this.take()))
  }

  private called(name: string, { items, latex }: Drawn): Drawn {
    // Nobody knows yet whether log(2,5) has a base.
    const isUnclear = name === 'log' && /[\d}],\d/.test(latex)
    const draw = isUnclear ? undefined : DRAWN.get(name)
    if (items && draw?.length === items.length) return { latex: draw(...items), loose: name === 'exp' }
    return { latex: functionLatex(name) + latex }
  }

  /** sen²(x), log_2 8 and sen 2x: the function with all that it applies to. */
  private bareCall(name: string, below: string[]): Drawn {
    let latex = functionLatex(name) + this.subscript(below)
    if (this.next === '^' || this.next === '**') latex += this.take() && `^{${this.slot()}}`
    if (this.next === '(') return { latex: latex + this.bracket(this.take()).latex }
    const factors: Drawn[] = []
    if (this.next === '-') factors.push({ latex: this.take() })
    if (this.startsOperand() && this.next !== this.closers.at(-1)) factors.push(this.operand(true))
    while (this.continuesArgument(factors)) factors.push(this.operand(true))
    let argument = joined(factors)
    // sen π/6 is the sine of π/6; sen πx/2 is half a sine.
    if (
      /^-?[\d.]*\\pi ?$/.test(argument) &&
      this.next === '/' &&
      /^\d/.test(this.tokens[this.at + 1]?.text ?? '')
    ) {
      argument = this.take() && `\\frac{${argument}}{${this.slot()}}`
    }
    return { latex: `${latex} ${argument}`, isBareCall: true }
  }

  private continuesArgument(factors: Drawn[]): boolean {
    const { next = '' } = this
    if (next === '(') return factors.length === 1 && /^[\d.,]+$/.test(factors[0]!.latex)
    const isFactor = /^\p{L}$/u.test(next) || isGreekName(next)
    return factors.length > 0 && isFactor && next !== 'e'
  }

  private bracket(opener: string): Drawn {
    const [closer, left, right] = BRACKETS.get(opener)!
    this.closers.push(closer)
    const parts = this.line()
    this.closers.pop()
    const inside = joined(parts)
    if (this.next !== closer) {
      this.isFormula = false
      this.depth++
      this.brackets++
      return { latex: `\\left${left}${inside}\\right${right}` }
    }
    this.at++
    const latex = `\\left${left}${inside}\\right${right}`
    if (opener === '|' || !inside) return { latex }
    const items: Drawn[][] = [[]]
    for (const part of parts) isSeparator(part.latex) ? items.push([]) : items.at(-1)!.push(part)
    const matrix = opener === '[' && matrixOf(items)
    if (matrix) return { latex: matrix }
    return {
      latex,
      items: items.map(joined),
      ...(opener !== '[' && (items.length === 1 || opener === '{') && { inside }),
    }
  }

  private stray(token: string): Drawn {
    this.isFormula = false
    return { latex: ESCAPED.get(token) ?? token.replace(/[_^{]/g, (sign) => `\\${sign}`) }
  }

  private take(): string {
    return this.tokens[this.at++]!.text
  }
}

/** 2,5 is one number, in a denominator or an exponent too; so is 2, while its decimals are still to come. */
function withDecimals(line: LineToken[], isInList = false): LineToken[] {
  const read = line.map(({ text, apart }) => ({
    t: /^\.?\d/.test(text) ? 'num' : /^[\p{L}√∛]/u.test(text) ? 'id' : 'op',
    v: text.replace(/[√∛]/, 'sqrt'),
    tight: !apart,
  }))
  if (line.at(-1)?.text === ',') read.push({ t: 'num', v: '0', tight: true })
  const meanings = meaningOfCommas(read, {
    ...{ points: true, takes: takenByCommand, isFunc: isCallName, draft: true },
    line: isInList ? 'list' : 'one',
  })
  const numbers: LineToken[] = []
  for (let at = 0; at < line.length; at++) {
    // 1/2,3/4 are two fractions.
    const parts = numbers.at(-2)?.text === '/' && line[at + 2]?.text === '/'
    if (meanings.get(at) === '.' && !parts) numbers.at(-1)!.text += `,${line[++at]?.text ?? ''}`
    else numbers.push(line[at]!)
  }
  return numbers
}

/** 10 000 and 1.234.567 are one operand: 10 000/4 has all of it above. */
function withThousands(line: LineToken[]): LineToken[] {
  const numbers: LineToken[] = []
  for (const token of line) {
    const last = numbers.at(-1)
    const [grouped, group] = token.apart
      ? [/^[1-9]\d{0,2}(?:\\,\d{3})*$/, /^\d{3}(?:[.,]\d*)?$/]
      : [/^[1-9]\d{0,2}(?:\.\d{3})+$/, /^\.\d{3}(?:,\d*)?$/]
    // x->2 100/x is no limit at 2100.
    const isPoint = token.apart && ARROW.test(numbers.at(-2)?.text ?? '')
    if (last && !isPoint && grouped.test(last.text) && group.test(token.text)) {
      numbers[numbers.length - 1] = { ...last, text: last.text + (token.apart ? '\\,' : '') + token.text }
    } else numbers.push(token)
  }
  return numbers
}

const joined = (parts: Drawn[]) => parts.map(({ latex }) => latex).join('')

function functionLatex(name: string): string {
  if (name === 'raíz') return '\\operatorname{raiz}'
  return INVERSE.get(name) ?? (COMMANDS.has(name) ? `\\${name}` : `\\operatorname{${name}}`)
}

/** A list of lists of one length is a matrix. */
function matrixOf(items: Drawn[][]): string | undefined {
  const rows = items.map(([row, more]) => (!more && row?.latex.startsWith('\\left[') && row.items) || [])
  if (!rows.every((row) => row.length && row.length === rows[0]!.length)) return undefined
  return `\\begin{pmatrix}${rows.map((row) => row.join('&')).join('\\\\')}\\end{pmatrix}`
}

/**
 * A line of plain text, as the engines and the users write it, in the LaTeX of a formula field: 3/4 becomes a
 * fraction and sqrt(2) a root. `latexToEngineText` reads it back with the same value. Null when the text is no
 * formula that this can read.
 */
export function textToLatex(text: string): string | null {
  const tokens = text.match(TOKEN) ?? []
  if (tokens.join('').replace(/\s/g, '') !== text.replace(/\s/g, '')) return null
  try {
    const reader = new Reader(tokens)
    const latex = reader.line()
    return reader.next === undefined ? latex : null
  } catch (error) {
    if (error instanceof Unreadable) return null
    throw error
  }
}

class Unreadable extends Error {}

const TOKEN =
  /\d+\.?\d*(?:[eE][+-]?\d+)?|\.\d+|[\p{L}_][\p{L}\d_]*|\*\*|:=|[<>!=]=|->|[-+*/^!%°'(),;=<>[\]{}→×·÷−≤≥≠√∞±]/gu

const BETWEEN: Record<string, string> = {
  '+': '+',
  '-': '-',
  '−': '-',
  '*': '\\cdot ',
  '·': '\\cdot ',
  '×': '\\times ',
  '÷': '\\div ',
  '±': '\\pm ',
  '=': '=',
  '==': '==',
  ':=': ':=',
  '<': '<',
  '>': '>',
  '<=': '\\le ',
  '≤': '\\le ',
  '>=': '\\ge ',
  '≥': '\\ge ',
  '!=': '\\ne ',
  '≠': '\\ne ',
  '->': '\\to ',
  '→': '\\to ',
  ',': ',',
  ';': ';',
  mod: '\\bmod ',
}

const AFTER: Record<string, string> = { '!': '!', '%': '\\%', '°': '^{\\circ}', "'": '^{\\prime}' }

const words = (text: string) => new Set(text.split(' '))

const SYMBOLS = words(
  'alpha beta gamma delta epsilon zeta eta theta iota kappa lambda mu nu xi pi rho sigma tau upsilon phi chi psi omega ' +
    'Gamma Delta Theta Lambda Xi Pi Sigma Upsilon Phi Psi Omega',
)
const COMMANDS = words('sin cos tan cot sec csc sinh cosh tanh coth ln log arg det max min gcd')
const INVERSE: Record<string, string> = { asin: '\\arcsin', acos: '\\arccos', atan: '\\arctan' }

/** Calls that have a drawing of their own, for the number of arguments that they take. */
const DRAWN: Record<string, (...args: string[]) => string> = {
  sqrt: (x) => `\\sqrt{${x}}`,
  cbrt: (x) => `\\sqrt[3]{${x}}`,
  nthRoot: (x, n) => `\\sqrt[${n}]{${x}}`,
  root: (x, n) => `\\sqrt[${n}]{${x}}`,
  abs: (x) => `\\left|${x}\\right|`,
  floor: (x) => `\\left\\lfloor ${x}\\right\\rfloor`,
  ceil: (x) => `\\left\\lceil ${x}\\right\\rceil`,
  exp: (x) => `e^{${x}}`,
  log10: (x) => `\\log\\left(${x}\\right)`,
  log2: (x) => `\\log_{2}\\left(${x}\\right)`,
  nCr: (n, k) => `\\binom{${n}}{${k}}`,
}

class Reader {
  private at = 0

  constructor(private readonly tokens: readonly string[]) {}

  get next(): string | undefined {
    return this.tokens[this.at]
  }

  /** Operands with what stands between them, up to the end or a closing bracket. */
  line(stopsAtComma = false): string {
    const parts: string[] = []
    let operand = false
    while (this.next !== undefined && !/^[)\]}]$/.test(this.next)) {
      const token = this.next
      if (token === '/') {
        if (!operand) throw new Unreadable()
        this.at++
        parts.push(`\\frac{${bare(parts.pop()!)}}{${bare(this.operand())}}`)
      } else if (stopsAtComma && token === ',') {
        break
      } else if (Object.hasOwn(BETWEEN, token)) {
        parts.push(BETWEEN[token]!)
        this.at++
        operand = false
      } else {
        const factor = this.operand()
        // Two numbers side by side would be read as one.
        if (operand && /^[\d.]/.test(factor)) throw new Unreadable()
        parts.push(operand && /\\[a-zA-Z]+$/.test(parts.at(-1)!) ? ` ${factor}` : factor)
        operand = true
      }
    }
    return parts.join('')
  }

  private operand(): string {
    const token = this.take()
    if (/^[-+−]$/.test(token)) return `${BETWEEN[token]}${this.operand()}`
    let value = this.atom(token)
    while (this.next !== undefined) {
      if (this.next === '^' || this.next === '**') {
        this.at++
        value = `${value}^{${bare(this.operand())}}`
      } else if (Object.hasOwn(AFTER, this.next)) value += AFTER[this.take()]
      else break
    }
    return value
  }

  private atom(token: string): string {
    if (token === '(') return `\\left(${this.closed(')')}\\right)`
    if (token === '{') return `\\left\\{${this.closed('}')}\\right\\}`
    if (token === '[') return this.list()
    if (token === '√') return `\\sqrt{${bare(this.operand())}}`
    if (token === '∞') return '\\infty'
    if (/^[\d.]/.test(token)) return token.replace(/[eE]\+?(-?\d+)$/, '\\times10^{$1}')
    if (!/^[\p{L}_]/u.test(token)) throw new Unreadable()
    if (this.next === '(' && token.length > 1 && !SYMBOLS.has(token)) return this.call(token)
    return nameLatex(token)
  }

  private call(name: string): string {
    this.at++
    const args = this.items(')')
    const drawn = Object.hasOwn(DRAWN, name) ? DRAWN[name] : undefined
    if (drawn?.length === args.length) return drawn(...args)
    if (name === 'log' && args.length === 2) return `\\log_{${args[1]}}\\left(${args[0]}\\right)`
    const command = INVERSE[name] ?? (COMMANDS.has(name) ? `\\${name}` : `\\operatorname{${name}}`)
    return `${command}\\left(${args.join(',')}\\right)`
  }

  /** A list of lists is a matrix. */
  private list(): string {
    const start = this.at
    const rows: string[][] = []
    while (this.skip('[')) {
      rows.push(this.items(']'))
      this.skip(',')
    }
    const width = rows[0]?.length
    if (width && rows.every((row) => row.length === width) && this.skip(']')) {
      return `\\begin{pmatrix}${rows.map((row) => row.join('&')).join('\\\\')}\\end{pmatrix}`
    }
    this.at = start
    return `\\left[${this.items(']').join(',')}\\right]`
  }

  private items(end: string): string[] {
    const items: string[] = []
    while (!this.skip(end)) {
      items.push(this.line(true))
      if (!this.skip(',') && this.next !== end) throw new Unreadable()
    }
    return items
  }

  private closed(end: string): string {
    const inside = this.line()
    if (this.take() !== end) throw new Unreadable()
    return inside
  }

  private skip(token: string): boolean {
    if (this.next !== token) return false
    this.at++
    return true
  }

  private take(): string {
    const token = this.tokens[this.at++]
    if (token === undefined) throw new Unreadable()
    return token
  }
}

/** A fraction, a root and an exponent need no brackets around what they hold. */
function bare(latex: string): string {
  if (!latex.startsWith('\\left(') || !latex.endsWith('\\right)')) return latex
  const inside = latex.slice(6, -7)
  let depth = 0
  for (const [side] of inside.matchAll(/\\left\(|\\right\)/g)) {
    depth += side === '\\left(' ? 1 : -1
    if (depth < 0) return latex
  }
  return inside
}

function nameLatex(name: string): string {
  if (SYMBOLS.has(name)) return `\\${name}`
  if (/^(oo|Infinity|infinity|infinito)$/.test(name)) return '\\infty'
  const [base = '', ...subscript] = name.split('_')
  if (base && subscript.length) return `${nameLatex(base)}_{${subscript.join('_')}}`
  return [...name].length > 1 ? `\\mathrm{${name}}` : name
}

import { FormulaError } from '../tree/formula-error.ts'
import { type Dialect, readTokens } from '../tree/grammar.ts'
import { builtinConstantNames, greekNames, quantityNamed, trigFunctionNames } from '../tree/names.ts'
import type { Token } from '../tree/token.ts'
import { asideSign, mixedNumber, tokensOf } from '../tree/tokens.ts'
import { operation, type Tree } from '../tree/tree.ts'
import { Words } from '../tree/words.ts'
import { writeText } from '../tree/write-text.ts'
import { calculusAt } from './calculus-signs.ts'
import { type Formula, type FormulaItem, plainText, readFormula } from './latex-tree.ts'

/**
 * The tree of what a formula field holds. What was typed there is read as a typed line; what the field has drawn, a fraction,
 * a root, an exponent, is one operand in it.
 */
export const readLatex = (latex: string, dialect: Dialect = {}): Tree =>
  readTokens(latexTokens(latex, dialect), dialect)

/** The same as tokens, for whoever reads words between the formulas. */
export function latexTokens(latex: string, dialect: Dialect = {}): Token[] {
  const formula = readFormula(latex)
  const words = new Words(dialect)
  return tokensIn(formula, dialect, words, isAboutLetters(formula, words))
}

/** Whether a line is an equation or has letters besides those of counts, as P₁V₁ has and P₅/(P₂·P₃) has not. */
function isAboutLetters(formula: Formula, words: Words): boolean {
  return formula.some((item, at) => {
    if (item.kind === 'sign') return item.text === '='
    if (item.kind === 'word') {
      const next = formula[at + 1]
      return words.read(item.text, next?.kind === 'fence' && next.open === '(', false).some(isLetter)
    }
    if (item.kind === 'subscript') {
      const letter = item.base.kind === 'word' ? item.base.text : ''
      // V₁ counts nothing, and C_{5,2} does.
      if (letter === 'P' || (COUNT.test(letter) && !/^\w+$/.test(plainText(item.sub)))) return false
    }
    const parts = Object.values(item).flat(2) as (FormulaItem | string | boolean)[]
    return isAboutLetters(
      parts.filter((part) => typeof part === 'object'),
      words,
    )
  })
}

const isLetter = ({ kind, text }: Token) =>
  kind === 'name' && /^\p{L}(?:_\w+)?$/u.test(text) && !builtinConstantNames.has(text)

function tokensIn(
  formula: Formula,
  dialect: Dialect,
  words: Words,
  hasLetters: boolean,
  variable?: string,
): Token[] {
  const line = new DrawnLine({ ...dialect, line: 'one' }, words, hasLetters)
  const text = line.text(formula)
  const tokens = tokensOf(text, words, line.aside, variable)
  for (const token of tokens) if (token.kind === 'number' && line.own.has(token.text)) token.isOwn = true
  return tokens
}

/** A formula as the line that somebody could have typed, with what has no typed form set aside. */
class DrawnLine {
  readonly aside: Token[] = []
  /** The numerals that this program has written. */
  readonly own = new Set<string>()

  constructor(
    /** Of what stands inside a part. */
    private readonly dialect: Dialect,
    private readonly words: Words,
    /** In P₁V₁ = P₂V₂ the P₁ is a pressure, and no count. */
    private readonly hasLetters: boolean,
  ) {}

  get isDraft(): boolean {
    return this.dialect.isDraft ?? false
  }

  text(formula: Formula): string {
    let text = ''
    for (let at = 0; at < formula.length; at++) {
      const mixed = this.mixedNumber(formula, at)
      const calculus = calculusAt(formula, at, this)
      const transform = this.transform(formula[at]!, formula[at + 1])
      if (transform) {
        text += transform
        at++
      } else if (mixed) {
        text += mixed.text
        at = mixed.last
      } else if (calculus) {
        text += this.operand(calculus.tree)
        at = calculus.next - 1
      } else {
        refuseDoubtfulPower(formula, at)
        text += this.item(formula[at]!, formula[at + 1])
      }
    }
    return text
  }

  private item(item: FormulaItem, next?: FormulaItem): string {
    switch (item.kind) {
      case 'number':
        if (item.isOwn) this.own.add(item.text)
        return item.text
      case 'word':
        // What is drawn on the line has lost no height, as the 2 of a typed sen2 x may have.
        return (
          this.word(item, next?.kind === 'fence' && next.open === '(') +
          (next?.kind === 'number' && trigFunctionNames.has(item.text) ? ' ' : '')
        )
      case 'sign':
        return SIGNS[item.from ?? ''] ?? SIGNS[item.text] ?? item.text
      case 'blank':
        return ' '
      case 'quote':
        return this.operand({ kind: 'text', text: item.text.trim() })
      case 'fence':
        return this.fence(item)
      case 'fraction':
        return this.fraction(item)
      case 'root': {
        const index = item.index && this.inside(item.index)
        return this.operand(operation('√', this.inside(item.inside), ...(index ? [index] : [])))
      }
      case 'binomial': {
        const parts = [this.inside(item.top), ...itemsOf(this.inside(item.bottom, 'list'))]
        return this.operand({ kind: 'call', name: parts.length > 2 ? 'PR' : 'nCr', parts, isBare: true })
      }
      case 'accent':
        return this.accent(item)
      case 'matrix':
        return this.matrix(item)
      case 'system':
        return item.rows.map((row) => this.text(row)).join(', ')
      case 'power': {
        const count = item.base.kind === 'subscript' && this.count(item.base, item.exponent)
        if (count) return count
        // {2^3}^2 is no 2^(3^2).
        const base = item.base.kind === 'power' ? this.group([item.base]) : this.item(item.base)
        // y^(4) may be a derivative.
        const [only, more] = item.exponent
        const order = only?.kind === 'fence' && only.open === '(' && !more ? plainText(only.inside) : ''
        if (/^[3-9]$/.test(order)) return `${base}^(${order})`
        const digits = plainText(item.exponent)
        const text = /^\d+$/.test(digits) ? digits : ''
        return `${base}^${this.put({ kind: 'operand', text, tree: this.inside(item.exponent) })}`
      }
      case 'subscript': {
        const count = this.count(item)
        if (count) return count
        const index = plainText(item.sub)
        if (index) return `${this.item(item.base)}_(${index})`
        return `${this.item(item.base)}_${this.operand(this.inside(item.sub))}`
      }
      case 'mark':
        return `${this.item(item.base)}${item.text}`
    }
  }

  private put(token: Token): string {
    this.aside.push(token)
    return asideSign(this.aside.length - 1)
  }

  private operand(tree: Tree): string {
    return this.put({ kind: 'operand', text: '', tree })
  }

  about(variable: string, formula: Formula): Tree {
    return this.inside(formula, 'one', variable)
  }

  inside(formula: Formula, line: Dialect['line'] = 'one', variable?: string): Tree {
    const [only, ...others] = formula
    if (!only && !this.isDraft) throw new FormulaError('Falta un valor en la fórmula.')
    // The exponent (0,5) is a value, as it is in a typed line.
    if (only?.kind === 'fence' && only.open === '(' && !others.length && line === 'one')
      return this.inside(only.inside, line, variable)
    const dialect = { ...this.dialect, line }
    return readTokens(tokensIn(formula, dialect, this.words, this.hasLetters, variable), dialect)
  }

  private group(formula: Formula): string {
    return this.operand({ kind: 'bracket', open: '(', rows: [[this.inside(formula)]] })
  }

  /** Letters typed one after the other are cut as in any line; a name that was set as one stays whole, unless the line shows a product. */
  private word({ text, upright }: FormulaItem & { kind: 'word' }, isCalled: boolean): string {
    if (text === 'Infinity') return '∞'
    if (upright === undefined || this.words.factors(text)) return text
    const letter = LETTER_OF.get(text)
    if (letter) return letter
    if (/^(?:mod|and|or|xor)$/.test(text) && !isCalled) return ` ${text} `
    const [token, ...others] = this.words.read(text, isCalled, false)
    return this.put(others.length || token!.refused ? { kind: 'name', text } : token!)
  }

  /** C_{5,2} and P_5^{2,3}, unless somebody has given P_5 a value. */
  private count({ base, sub }: FormulaItem & { kind: 'subscript' }, sup?: Formula): string | undefined {
    const text = base.kind === 'word' ? base.text : ''
    const [, before = '', name = ''] = COUNT.exec(text) ?? []
    const index = plainText(sub)
    const isVariable =
      index && (this.words.whole(`${name}_${index}`, false) || (!sup && /^[A-Za-z]{2,}$/.test(index)))
    if (!name || isVariable || (sup && name !== 'P')) return undefined
    const isPressure = [index, sup ? plainText(sup) : index].every((text) => /^\w+$/.test(text))
    if (name === 'P' && this.hasLetters && isPressure) return undefined
    const parts = itemsOf(this.inside(sub, 'list'))
    const counts = /^P/.test(name)
      ? parts.length === 1 || (name === 'P' && !sup && parts.length === 2)
      : parts.length === 2
    if (!counts) return undefined
    if (sup) parts.push(...itemsOf(this.inside(sup, 'list')))
    return before + this.operand({ kind: 'call', name: sup ? 'PR' : name, parts, isBare: true })
  }

  /** 𝓛{f} and 𝓛⁻¹{F}, as calls of the commands that do the same. */
  private transform(item: FormulaItem, next?: FormulaItem): string | undefined {
    const base = item.kind === 'power' ? item.base : item
    if (base.kind !== 'word' || !base.isScript || next?.kind !== 'fence' || next.open !== '{')
      return undefined
    const name = TRANSFORMS[base.text + (item.kind === 'power' ? this.text(item.exponent) : '')]
    return (
      name && `${this.word({ kind: 'word', text: name, upright: true }, true)}(${this.text(next.inside)})`
    )
  }

  private fence({ open, close, inside }: FormulaItem & { kind: 'fence' }): string {
    const text = this.text(inside)
    if (!/[|‖]/.test(open)) return `${open}${text}${close}`
    return this.put({ kind: 'open', text: open }) + text + this.put({ kind: 'close', text: close })
  }

  private fraction({ top, bottom }: FormulaItem & { kind: 'fraction' }): string {
    const [above, below] = [this.inside(top), this.inside(bottom)]
    const derivative = LEIBNIZ.exec(`${writeText(above)}/${writeText(below)}`)
    if (derivative && derivative[1] === derivative[4]) {
      const [, order = '1', name, variable] = derivative
      const call = {
        kind: 'call',
        name: name + "'".repeat(Number(order)),
        parts: [{ kind: 'name', name: variable! }],
      } as const
      return this.operand({ ...call, parts: [...call.parts] })
    }
    const digits = plainText(bottom)
    return this.put({
      kind: 'operand',
      text: /^\d+$/.test(digits) ? digits : '',
      tree: operation('/', above, below),
    })
  }

  private accent({ name, inside }: FormulaItem & { kind: 'accent' }): string {
    if (/vec|arrow|underline/.test(name)) return this.text(inside)
    if (name.startsWith('dot') || name === 'ddot') return `${this.text(inside)}${name === 'dot' ? "'" : "''"}`
    const tree = this.inside(inside)
    if (/^(?:overline|bar)$/.test(name)) {
      // x̄ is a mean, and z̄ a conjugate.
      const mean = tree.kind === 'name' && !/^[zw]/.test(tree.name) && quantityNamed(`${tree.name}bar`)
      return this.operand(mean ? { kind: 'name', name: mean } : { kind: 'call', name: 'conj', parts: [tree] })
    }
    if (name.endsWith('hat')) {
      const norm: Tree = { kind: 'call', name: 'norm', parts: [tree] }
      return this.operand({ kind: 'bracket', open: '(', rows: [[operation('/', tree, norm)]] })
    }
    throw new FormulaError('No se puede calcular con la tilde de una letra: usa otro nombre.')
  }

  private matrix({ bars, rows }: FormulaItem & { kind: 'matrix' }): string {
    const lists = rows.map(
      (row): Tree => ({ kind: 'bracket', open: '[', rows: [row.map((cell) => this.inside(cell))] }),
    )
    const matrix: Tree = { kind: 'bracket', open: '[', rows: [lists] }
    return this.operand(
      bars ? { kind: 'call', name: bars === '|' ? 'det' : 'norm', parts: [matrix] } : matrix,
    )
  }

  /** 2½ is two and a half, also with the blank that a keyboard needs before the fraction. */
  private mixedNumber(formula: Formula, at: number): { text: string; last: number } | undefined {
    const whole = formula[at]
    let last = at + 1
    while (formula[last]?.kind === 'blank') last++
    const part = formula[last]
    if (whole?.kind !== 'number' || part?.kind !== 'fraction') return undefined
    const [top, bottom] = [plainText(part.top), plainText(part.bottom)]
    if (![whole.text, top, bottom].every((text) => /^\d+$/.test(text))) return undefined
    if (BigInt(top) < BigInt(bottom)) {
      return { text: this.operand(mixedNumber(whole.text, top, bottom)), last }
    }
    throw new FormulaError(
      `«${whole.text} ${top}/${bottom}» no es un número mixto: para multiplicar escribe × entre el número y la fracción.`,
    )
  }
}

const COUNT = /^(.*?)(CR|VR|PC|[CVP])$/

const TRANSFORMS: Record<string, string> = { L: 'laplace', 'L-1': 'ilaplace', F: 'fourier', Z: 'ztrans' }

const itemsOf = (tree: Tree): Tree[] => (tree.kind === 'bracket' && !tree.open ? tree.rows.flat() : [tree])

/**
 * 2e−3 typed in a formula may be a power of ten or a difference, and so may the 3e+2 of 3e+2i; 1.6e−19 is the power, and so is that of
 * 1.5e−5x, as a computed line has it.
 */
function refuseDoubtfulPower(formula: Formula, at: number): void {
  const [mantissa, e, sign, exponent, after] = formula.slice(at, at + 5)
  if (mantissa?.kind !== 'number' || e?.kind !== 'word' || e.text !== 'e' || e.upright !== undefined) return
  if (sign?.kind !== 'sign' || !/^[+-]$/.test(sign.text) || exponent?.kind !== 'number') return
  const isLetterAfter = after?.kind === 'word' && /^[a-w]$/i.test(after.text)
  const isOperandAfter = after && after.kind !== 'sign' && after.kind !== 'blank' && !isLetterAfter
  const isPowerOfTen =
    /^1(?:\.0*)?$/.test(mantissa.text) ||
    (exponent.text.length > 1 && (isLetterAfter || mantissa.text.includes('.')))
  if (isPowerOfTen || isOperandAfter || !/^\d+$/.test(exponent.text)) return
  throw new FormulaError(
    `«${mantissa.text}e${sign.text}${exponent.text}» se puede leer de dos formas: escribe ${mantissa.text}×10^${sign.text === '-' ? '−' : ''}${exponent.text} para la potencia de diez, o ${mantissa.text}·e ${sign.text === '-' ? '−' : '+'} ${exponent.text} para el número e.`,
  )
}

const SIGNS: Record<string, string> = {
  ...{ cdot: '·', times: '×', ast: '*', bullet: '·', div: '÷' },
  ...{ '≠': ' != ', '→': '->' },
}

/** dy/dx and d²y/dx² */
const LEIBNIZ = new RegExp(
  String.raw`^d(?:\^(\d))?\*?((?:[A-Za-z]|${[...greekNames.values()].join('|')})(?:_\w+)?)/d\*?([A-Za-z])(?:\^(\d))?$`,
)

/** A letter glues to its neighbours as it does when typed; its name would not. */
const LETTER_OF = new Map([...greekNames].reverse().map(([letter, name]) => [name, letter]))
LETTER_OF.set('e', '\u2147').set('i', '\u2148')

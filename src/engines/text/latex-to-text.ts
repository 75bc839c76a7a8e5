import { FormulaError } from '../tree/formula-error.ts'
import {
  builtinFunctionNames,
  functionAliases,
  inverseTrigFunctionNames,
  trigFunctionNames,
} from '../tree/names.ts'
import type { CommaRules } from '../typed/commas.ts'
import { settleCommas } from './formula-commas.ts'
import { type Formula, type FormulaItem, plainText, readFormula } from './latex-tree.ts'
import { isUserName, rewriteNotations, rewriteTransforms } from './notations.ts'

export { FormulaError } from '../tree/formula-error.ts'
export {
  findNotations,
  matchNotationAt,
  parseBraceList,
  readBraceGroup,
  setUserFunctionNames,
  splitTopLevelCommas,
} from './notations.ts'

/** The LaTeX of a formula field as plain text, for apps that have a grammar of their own. */
export const latexToPlainText = (latex: string, commas?: CommaRules): string =>
  writeFormula(latex, engineText, commas)

/**
 * The same reading in ASCIIMath, for those who go on rewriting it: root(n)(x), log_(b)(x), oo, and texts in double quotes.
 */
export function latexToAsciiMath(latex: string, commas?: CommaRules): string {
  return writeFormula(latex, asciiMath, commas)
}

/** Where the two notations part. */
export interface Notation {
  infinity: string
  conjugate: string
  text: (text: string) => string
  root: (inside: string, index: string) => string
  log: (inside: string, base: string) => string
  fraction?: (above: string, below: string) => string
  /** Puts the next piece after the text before it. */
  join?: (text: string, next: string) => string
}

export const engineText: Notation = {
  infinity: 'Infinity',
  conjugate: 'conj',
  text: (text) => text,
  root: (inside, index) => `nthRoot((${inside}),(${index}))`,
  log: (inside, base) => `log((${inside}),(${base}))`,
}

const asciiMath: Notation = {
  infinity: 'oo',
  conjugate: 'conjugate',
  text: (text) => `"${text}"`,
  root: (inside, index) => `root(${index})(${inside})`,
  log: (inside, base) => `log_(${base})(${inside})`,
}

/** The text of a formula in a notation of one's own. */
export function writeFormula(latex: string, notation: Notation, commas?: CommaRules): string {
  const formula = readFormula(rewriteTransforms(rewriteNotations(latex)))
  settleCommas(formula, commas)
  return new FormulaWriter(notation).write(formula).replace(/\s+/g, ' ').trim()
}

/** How a written piece begins or ends, which decides what stands between it and its neighbour. */
type Edge = 'number' | 'word' | 'name' | 'group' | 'value' | 'sign'

interface Piece {
  text: string
  start: Edge
  end: Edge
  /** Holds together under an exponent. */
  whole?: boolean
  vector?: boolean
}

const HYPERBOLIC = new Set('sinh cosh tanh coth sech csch asinh acosh atanh acoth asech acsch'.split(' '))
/** Functions that are written without parentheses: \sin x, \ln 2x. */
const BARE = new Set([
  ...trigFunctionNames,
  ...inverseTrigFunctionNames,
  ...HYPERBOLIC,
  'ln',
  'log',
  'log10',
  'log2',
])
for (const name of ['exp', 'arg', 'det', 're', 'im', 'trace']) BARE.add(name)
const LATEX_ALIASES: Record<string, string> = { lg: 'log10', lb: 'log2', sh: 'sinh', ch: 'cosh', th: 'tanh' }
const WORD_OPERATORS = new Set(['mod', 'div', 'and', 'or', 'xor', 'not'])

const value = (text: string, whole = false): Piece => ({ text, start: 'value', end: 'value', whole })

class FormulaWriter {
  constructor(private readonly notation: Notation) {}

  write(formula: Formula): string {
    let text = ''
    let last: Piece | undefined
    let blank = false
    for (const piece of this.pieces(formula)) {
      if (!piece) {
        blank = true
        continue
      }
      if (last) text += between(last, piece, blank)
      text = this.notation.join?.(text, piece.text) ?? text + piece.text
      last = piece
      blank = false
    }
    return text
  }

  /** The pieces of a formula; null stands for a blank. */
  private pieces(formula: Formula): (Piece | null)[] {
    const found: (Piece | null)[] = []
    const divides = formula.some(
      (item) => (item.kind === 'sign' && '/:'.includes(item.text)) || isWordOperator(item),
    )
    for (let i = 0; i < formula.length; ) {
      const item = formula[i]!
      const before = found.findLast((piece) => piece !== null) ?? undefined
      if (item.kind === 'blank') {
        found.push(null)
        i++
        continue
      }
      const [piece, next] = this.scientific(formula, i) ??
        this.mixedNumber(formula, i) ??
        this.minutes(formula, i) ??
        (isWordOperator(item) && before && before.end !== 'sign' ? null : this.functionCall(formula, i)) ?? [
          this.piece(item, before),
          i + 1,
        ]
      const product = piece.vector ? this.vectorProduct(formula, next, piece) : null
      // 6 ÷ ½ is 6/((1)/(2)).
      const isDivisor = divides && item.kind === 'fraction' && piece.start === 'value'
      found.push(product?.[0] ?? (isDivisor ? value(`(${piece.text})`, true) : piece))
      i = product?.[1] ?? next
    }
    return found
  }

  private piece(item: FormulaItem, before?: Piece): Piece {
    switch (item.kind) {
      case 'number':
        return { text: item.text, start: 'number', end: 'number', whole: true }
      case 'word':
        return this.word(item)
      case 'sign':
        return { text: item.text, start: 'sign', end: 'sign' }
      case 'quote':
        return value(`"${item.text.trim()}"`, true)
      case 'blank':
        return value('')
      case 'fence':
        return this.fence(isGrouping(item, before) ? { ...item, open: '(', close: ')' } : item, before)
      case 'fraction':
        return this.fraction(item)
      case 'root': {
        const inside = this.write(item.inside)
        return value(
          item.index ? this.notation.root(inside, this.write(item.index)) : `sqrt(${inside})`,
          true,
        )
      }
      case 'binomial': {
        const [top, bottom] = [this.write(item.top), this.write(item.bottom)]
        const name = item.bottom.some((part) => part.kind === 'sign' && part.text === ',') ? 'PR' : 'nCr'
        return { text: `${name} (${top},${bottom})`, start: 'name', end: 'value', whole: true }
      }
      case 'accent':
        return this.accent(item)
      case 'matrix': {
        const rows = item.rows.map((row) => `[${row.map((cell) => this.write(cell)).join(',')}]`)
        const matrix = `[${rows.join(',')}]`
        if (item.bars) return value(`${item.bars === '|' ? 'det' : 'norm'}(${matrix})`, true)
        return { ...value(matrix, true), vector: isVector(item) }
      }
      case 'system':
        return value(item.rows.map((row) => this.write(row)).join(', '))
      case 'subscript':
        return this.subscript(item)
      case 'power':
        return this.power(this.piece(item.base, before), item.exponent)
      case 'mark': {
        const base = this.piece(item.base, before)
        return {
          ...base,
          text: held(base) + item.text,
          end: 'value',
          whole: item.text.startsWith("'"),
          vector: false,
        }
      }
    }
  }

  private word({ text, upright }: FormulaItem & { kind: 'word' }): Piece {
    if (text === 'Infinity') return { ...value(this.notation.infinity, true), start: 'word', end: 'word' }
    if (!upright) return { text, start: 'word', end: 'word', whole: true }
    return { text: this.notation.text(text), start: 'name', end: 'name', whole: true }
  }

  private fence(item: FormulaItem & { kind: 'fence' }, before?: Piece): Piece {
    const { open, close, inside } = item
    const text = this.write(inside)
    if (open === '|' && close === '|') {
      const only = inside.length === 1 ? inside[0]! : undefined
      if (only?.kind === 'fence' && only.open === '{') return value(sizeOfSet(text.slice(1, -1)), true)
      const isMatrix = only?.kind === 'matrix'
      return value(`${isMatrix ? 'det' : 'abs'}(${text})`, true)
    }
    if (open === '‖' && close === '‖') return value(`norm(${text})`, true)
    if (open === '⌊' && close === '⌋') return value(`floor(${text})`, true)
    if (open === '⌈' && close === '⌉') return value(`ceil(${text})`, true)
    const group: Piece = { text: `${open}${text}${close}`, start: 'group', end: 'group', whole: true }
    const isCall = before?.end === 'word' || before?.end === 'name' || before?.text.endsWith("'")
    if (isCall || !isVector(item)) return group
    return { ...(open === '(' ? value(`[${text}]`, true) : group), vector: true }
  }

  private fraction({ top, bottom }: FormulaItem & { kind: 'fraction' }): Piece {
    // dy/dx and d²y/dx²: a derivative, which only the algebra engine reads.
    const [above, below] = [this.write(top), this.write(bottom)]
    const derivative = /^d(?:\^(\d))?\*?([A-Za-z])\/d([A-Za-z])(?:\^(\d))?$/.exec(`${above}/${below}`)
    if (derivative && derivative[1] === derivative[4]) {
      const [, order = '1', name, variable] = derivative
      return { ...value(`${name}${"'".repeat(Number(order))}(${variable})`, true), start: 'word' }
    }
    return value(this.notation.fraction?.(above, below) ?? `(${above})/(${below})`)
  }

  private accent({ name, inside }: FormulaItem & { kind: 'accent' }): Piece {
    if (inside.length === 1 && /vec|arrow|underline/.test(name)) return this.piece(inside[0]!)
    const text = this.write(inside)
    if (name === 'overline' || name === 'bar') return value(`${this.notation.conjugate}(${text})`, true)
    if (name === 'dot' || name === 'ddot')
      return { ...value(`${text}${name === 'dot' ? "'" : "''"}`, true), start: 'word' }
    if (name.endsWith('hat')) return value(`((${text})/norm(${text}))`, true)
    if (name.endsWith('tilde'))
      throw new FormulaError(`No se puede calcular con la tilde de «${text}»: usa otro nombre.`)
    return value(`(${text})`, true)
  }

  private subscript({ base, sub }: FormulaItem & { kind: 'subscript' }): Piece {
    const name = this.piece(base)
    const text = this.write(sub)
    const suffix = /^\w+$/.test(text) ? text : plainText(sub) || `(${text})`
    // In ab_1 the index is of b alone, unless the whole is a name that the user gave.
    const letters = base.kind === 'word' && base.upright === undefined ? base.text : ''
    const full = `${letters}_${suffix}`
    if (letters.length > 1 && !isUserName(full) && isUserName(full.slice(letters.length - 1))) {
      return { ...name, text: `${letters.slice(0, -1)} ${full.slice(letters.length - 1)}` }
    }
    return { ...name, text: `${name.text}_${suffix}` }
  }

  private power(base: Piece, exponent: Formula): Piece {
    const text = this.write(exponent)
    const isSimple = exponent.length === 1 && /^(?:\d+(?:\.\d+)?|[A-Za-z])$/.test(text)
    return {
      ...base,
      text: `${held(base)}^${isSimple ? text : `(${text})`}`,
      end: 'value',
      whole: false,
      vector: false,
    }
  }

  /** 1.6e-19 typed in a formula. After a digit, e may also be Euler's number: what can be both is refused. */
  private scientific(formula: Formula, i: number): [Piece, number] | null {
    const [mantissa, e, sign, exponent, after] = formula.slice(i, i + 5)
    if (mantissa?.kind !== 'number' || e?.kind !== 'word') return null
    const number = (text: string): Piece => ({ text, start: 'number', end: 'number', whole: false })
    if (e.upright === undefined && /^[eE]\d+$/.test(e.text)) return [number(mantissa.text + e.text), i + 2]
    if (!/^[eE]$/.test(e.text) || sign?.kind !== 'sign' || !/^[+-]$/.test(sign.text)) return null
    const [, digits] = /^(\d+)/.exec(leadingDigits(exponent)) ?? []
    if (!digits) return null
    const isOperandAfter = after && after.kind !== 'sign' && after.kind !== 'blank'
    if (e.upright !== undefined || exponent!.kind !== 'number' || !/^\d+$/.test(digits) || isOperandAfter) {
      return [{ ...number(`${mantissa.text}*${e.text}`), end: 'word' }, i + 2]
    }
    const written = `${mantissa.text}${e.text}${sign.text}${digits}`
    const isPowerOfTen =
      /^1(?:\.0*)?$/.test(mantissa.text) || (mantissa.text.includes('.') && digits.length > 1)
    if (isPowerOfTen || e.text === 'E') return [number(written), i + 4]
    throw new FormulaError(
      `«${written}» se puede leer de dos formas: escribe ${mantissa.text}×10^${sign.text === '-' ? '−' : ''}${digits} para la potencia de diez, o ${mantissa.text}·e ${sign.text === '-' ? '−' : '+'} ${digits} para el número e.`,
    )
  }

  /** 45°30′15″ is one angle, also without its last mark. */
  private minutes(formula: Formula, i: number): [Piece, number] | null {
    const parts: string[] = []
    for (const mark of ['°', "'", "''"]) {
      const item = formula[i + parts.length]
      const number = item?.kind === 'mark' ? item.base : item
      const isMarked = item?.kind === 'mark' && item.text === mark
      if (number?.kind !== 'number' || !(isMarked || (item === number && parts.length))) break
      if (parts.length && Number(number.text) >= 60) break
      parts.push(parts.length ? `${number.text}/${60 ** parts.length}` : number.text)
    }
    return parts.length > 1 ? [value(`(${parts.join('+')})°`), i + parts.length] : null
  }

  /** 2½ is two and a half, also with the blank that a keyboard needs before the fraction. */
  private mixedNumber(formula: Formula, i: number): [Piece, number] | null {
    const whole = formula[i]
    let next = i + 1
    while (formula[next]?.kind === 'blank') next++
    const part = formula[next]
    if (whole?.kind !== 'number' || part?.kind !== 'fraction') return null
    const [top, bottom] = [plainText(part.top), plainText(part.bottom)]
    if (![whole.text, top, bottom].every((text) => /^\d+$/.test(text))) return null
    if (BigInt(top) < BigInt(bottom)) return [value(`(${whole.text}+(${top})/(${bottom}))`, true), next + 1]
    throw new FormulaError(
      `«${whole.text} ${top}/${bottom}» no es un número mixto: para multiplicar escribe × entre el número y la fracción.`,
    )
  }

  /** A function with its argument, in parentheses or not: \sin^2 x, \log_2 8, \max(a, b). */
  private functionCall(formula: Formula, i: number): [Piece, number] | null {
    const head = functionHead(formula[i]!)
    const argument = head && this.argument(formula, i + 1, head.isBare)
    if (!argument) return null
    const { name, base, exponents } = head
    const isInverse =
      exponents.length === 1 && isMinusOne(exponents[0]!) && builtinFunctionNames.has(`a${name}`)
    const text = base
      ? this.notation.log(argument.text, this.write(base))
      : `${isInverse ? 'a' : ''}${name}(${argument.text})`
    let call = value(text, true)
    if (!isInverse) for (const exponent of exponents) call = this.power(call, exponent)
    for (const script of argument.scripts) {
      call =
        script.kind === 'power' ? this.power(call, script.exponent) : { ...value(held(call) + script.text) }
    }
    return [call, argument.next]
  }

  private argument(formula: Formula, from: number, isBare: boolean) {
    let i = from
    while (formula[i]?.kind === 'blank') i++
    // (sin x)² is also written sin(x)²: scripts after the parenthesis belong to the value.
    const scripts: Script[] = []
    let first = formula[i]
    while (first?.kind === 'power' || first?.kind === 'mark') {
      scripts.unshift(first)
      first = first.base
    }
    if (first?.kind === 'fence' && first.open === '(')
      return { text: this.write(first.inside), scripts, next: i + 1 }
    if (!isBare) return null
    const sign = formula[i]
    const isSigned = sign?.kind === 'sign' && /^[+-]$/.test(sign.text)
    if (isSigned) i++
    separateExponential(formula, i)
    const inner = formula[i] && this.functionCall(formula, i)
    const end = inner ? inner[1] : argumentEnd(formula, i)
    if (end === i) return null
    const text = inner ? inner[0].text : this.write(formula.slice(i, end))
    return { text: (isSigned ? sign.text : '') + text, scripts: [], next: end }
  }

  /** Between two vectors × is the vector product and · the scalar one. */
  private vectorProduct(formula: Formula, from: number, left: Piece): [Piece, number] | null {
    let i = from
    while (formula[i]?.kind === 'blank') i++
    const sign = formula[i]
    if (sign?.kind !== 'sign' || sign.text !== '*') return null
    i++
    while (formula[i]?.kind === 'blank') i++
    if (!formula[i] || !isVector(formula[i]!)) return null
    const right = this.piece(formula[i]!)
    const isCross = sign.from === 'times'
    const product = {
      ...value(`${isCross ? 'cross' : 'dot'}(${left.text},${right.text})`, true),
      vector: isCross,
    }
    return (isCross && this.vectorProduct(formula, i + 1, product)) || [product, i + 1]
  }
}

/** What joins two neighbours so that they read as drawn: pi r, 2x, x^2*y, C (5,2). */
function between(a: Piece, b: Piece, blank: boolean): string {
  if (a.end === 'sign' || b.start === 'sign') {
    // Beside digits the blank says that the comma separates.
    return (a.text.endsWith('!') && b.text.startsWith('=')) || (a.text === ',' && b.start === 'number')
      ? ' '
      : ''
  }
  if (a.end === 'name' || b.start === 'name') return ' '
  if (b.start === 'group') return a.end === 'value' && !a.text.endsWith("'") ? '*' : ''
  if (a.end === 'number') return blank ? ' ' : b.start === 'value' && /^[\d.[]/.test(b.text) ? '*' : ''
  if (b.start === 'word' || b.start === 'number') {
    if (a.end === 'word' || a.text.endsWith('°')) return ' '
    return a.end === 'group' && b.start === 'word' && !blank ? '' : '*'
  }
  return '*'
}

/** |{1, 2, 2}| is 2. With letters nobody knows whether two elements are equal. */
function sizeOfSet(items: string): string {
  const elements = items ? items.split(/, ?/) : []
  if (elements.every((item) => /^-?\d+(?:\.\d+)?$/.test(item)))
    return String(new Set(elements.map(Number)).size)
  throw new FormulaError('El cardinal de un conjunto se calcula aquí solo con números: escribe |{1, 2, 3}|.')
}

function held({ text, whole }: Piece): string {
  return whole ? text : `(${text})`
}

type Script = FormulaItem & { kind: 'power' | 'mark' }

function functionHead(item: FormulaItem) {
  const exponents: Formula[] = []
  let base: Formula | undefined
  let word = item
  while (word.kind === 'power' || (word.kind === 'subscript' && !base)) {
    if (word.kind === 'power') exponents.unshift(word.exponent)
    else base = word.sub
    word = word.base
  }
  if (word.kind !== 'word' || isUserName(word.text)) return null
  const isTyped = word.upright === undefined
  const typed = !isTyped && Object.hasOwn(LATEX_ALIASES, word.text) ? LATEX_ALIASES[word.text]! : word.text
  const name = functionAliases.get(typed) ?? typed
  // Two letters typed one after the other, as re, are a product.
  const isBare = BARE.has(name) && (!isTyped || typed.length > 2 || typed === 'ln' || typed === 'tg')
  const isFunction = builtinFunctionNames.has(typed) && (isBare || !isTyped) && !/^n[CP]r$/.test(name)
  return isFunction && (!base || name === 'log') ? { name, base, exponents, isBare } : null
}

/** In sin xeˣ, typed without a blank, the letters xe are no name: the power is of e alone. */
function separateExponential(formula: Formula, from: number): void {
  for (let i = from; i < formula.length && formula[i]!.kind !== 'sign'; i++) {
    const item = formula[i]!
    if (item.kind !== 'power' || item.base.kind !== 'word' || item.base.upright !== undefined) continue
    const { text } = item.base
    if (!/.e$/.test(text) || isUserName(text) || builtinFunctionNames.has(text)) continue
    formula.splice(
      i,
      1,
      { kind: 'word', text: text.slice(0, -1) },
      { ...item, base: { kind: 'word', text: 'e' } },
    )
  }
}

/** How far an argument without parentheses reaches: sin 2πx, but sin x · cos x, sin x · (1 + x) and sin x · eˣ. */
function argumentEnd(formula: Formula, from: number): number {
  let end = from
  let isNumber = true
  for (let i = from; i < formula.length; i++) {
    const item = formula[i]!
    if (item.kind === 'blank') continue
    const isGroup = withoutScripts(item).kind === 'fence'
    const isOther = isGroup ? !isNumber : isExponential(item) || functionHead(item) !== null
    if (item.kind === 'sign' || isWordOperator(item) || (end > from && isOther)) break
    end = i + 1
    if (isGroup) return end
    isNumber &&= item.kind === 'number'
  }
  // sin π/6 is the sine of π/6.
  const [slash, divisor] = formula.slice(end, end + 2)
  const isAngle = formula.slice(from, end).some((item) => item.kind === 'word' && item.text === 'pi')
  const isDivided = slash?.kind === 'sign' && slash.text === '/' && divisor?.kind === 'number'
  return isAngle && isDivided ? end + 2 : end
}

function withoutScripts(item: FormulaItem): FormulaItem {
  return item.kind === 'power' || item.kind === 'mark' ? withoutScripts(item.base) : item
}

function leadingDigits(item: FormulaItem | undefined): string {
  const first = item && withoutScripts(item)
  return first?.kind === 'number' ? first.text : ''
}

/** 2·[3 + (1 + 2)]: brackets and braces also group, where they hold no list, no equation and no single name or number. */
function isGrouping({ open, close, inside }: FormulaItem & { kind: 'fence' }, before?: Piece): boolean {
  if (!['[]', '{}'].includes(open + close) || before?.end === 'word' || before?.end === 'name') return false
  const items = inside.filter((item) => item.kind !== 'blank')
  const only = items.length === 1 ? items[0]! : undefined
  if (only?.kind === 'fence' && '([{'.includes(only.open))
    return only.open === '(' ? !isVector(only) : isGrouping(only)
  if (!items.length || (only && ['number', 'word', 'quote', 'matrix'].includes(only.kind))) return false
  return !items.some((item) => item.kind === 'sign' && /[,;=<>|≤≥≠∈]/.test(item.text))
}

function isMinusOne([sign, one, ...rest]: Formula): boolean {
  return (
    sign?.kind === 'sign' && sign.text === '-' && one?.kind === 'number' && one.text === '1' && !rest.length
  )
}

function isWordOperator(item: FormulaItem): boolean {
  return item.kind === 'word' && WORD_OPERATORS.has(item.text)
}

function isExponential(item: FormulaItem): boolean {
  return item.kind === 'power' && item.base.kind === 'word' && item.base.text === 'e'
}

/** A list in brackets, or a matrix of one row or column. */
function isVector(item: FormulaItem): boolean {
  if (item.kind === 'matrix')
    return !item.bars && (item.rows.length === 1 || item.rows.every((row) => row.length === 1))
  if (item.kind !== 'fence' || !['()', '[]'].includes(item.open + item.close)) return false
  const signs = item.inside.flatMap((part) => (part.kind === 'sign' ? part.text : []))
  const isList = signs.includes(',') && !signs.some((sign) => /[<>=]/.test(sign)) // (x, x > 0) is a piece of a function
  return isList && !item.inside.some(isVector) // [[1,2],[3,4]] is a matrix
}

import { functionsWith, spellingsOf } from '../../../engines/functions.ts'
import { NAMED_DIMENSIONS, sameDimension } from '../dimensions.ts'
import { findUnit, parseUnit } from '../units/unit.ts'
import { tokenizeUnits, type UnitsToken } from './tokens.ts'

const isTime = (name: string) => {
  const unit = findUnit(name)
  return !!unit && sameDimension(unit.dim, NAMED_DIMENSIONS.T)
}

/** An expression with units as a tree. */
export type UnitsNode =
  | { t: 'num'; v: number }
  /** A number with its unit: 72 km/h. */
  | { t: 'qty'; v: number; unit: string }
  /** A unit on its own. */
  | { t: 'unit'; text: string }
  | { t: 'name'; name: string }
  | { t: 'neg'; a: UnitsNode }
  | { t: 'call'; fn: string; args: UnitsNode[] }
  | { t: 'bin'; op: string; a: UnitsNode; b: UnitsNode }

/** Says what the names of an expression are; a name that is none of these is looked up as a unit. */
export interface UnitsNames {
  isVar?: (name: string) => boolean
  /** Whether a variable is the unit of its name, behind a number or in the rest of its unit. None is by default. */
  isUnitInPlace?: UnitInPlace | undefined
  isConstant?: (name: string) => boolean
  /** Asked for names that stand where no unit run is open, and before no "("; may take the name as a variable. */
  fallbackVar?: (name: string) => boolean
  /** Hears of each unit, also where the rest of the text does not read. */
  onUnit?: (text: string) => void
}

export type UnitInPlace = (name: string, place: UnitPlace) => boolean

/** Behind a number, as in 5 m and (2+3) m; behind 2² or x·π, where a formula may go on; behind a ×, where a factor may begin. */
export type UnitPlace = 'number' | 'value' | 'factor'

/** What can be called. A name is a function only before "(": `min` alone is the minute. */
export const UNITS_FUNCTIONS: ReadonlySet<string> = new Set([
  // Those with steps take numbers without a unit.
  ...functionsWith(({ real, slope }) => real && slope).flatMap(spellingsOf),
  ...['abs', 'log', 'min', 'max', 'root', 'hypot'],
])

/**
 * Reads an expression with units, in the one spelling that `unitsText` and `latexToUnitsText` write from the tree of a line.
 * That tree has no place for what is read here: a number takes the longest run of units behind it, so that 5 m/2 s is a speed
 * and 1 h 30 min a sum, and no precedence of signs gives that. Throws a Spanish sentence for what does not read.
 */
export function parseUnitsExpression(text: string, names: UnitsNames = {}): UnitsNode {
  const tokens = tokenizeUnits(text)
  if (!tokens.length) throw new SyntaxError('La expresión está vacía.')
  return new Parser(tokens, names).read()
}

/** The unit that 1 h 30 and 3 min 20 leave out, behind the larger one. In 5 h 2·10³ W a factor begins the rest. */
export function unsaidUnit(larger: string, rest: string): string {
  const endsTime = /^ *(?:[0-5]?\d *(?:[-+−),;→]|en |$)|[0-5]\d *[*·/] *(?:\(|[\d.,]+(?: |$)))/.test(rest)
  return (endsTime && { h: 'min', min: 's' }[parseUnit(larger).text]) || ''
}

/** Behind hours, ′ and ″ are minutes and seconds: 1 h 15′. */
const inTime = (unit: string, larger: string) => (isTime(larger) && { '′': 'min', '″': 's' }[unit]) || unit

/** The 80 of 1 m 80, which nobody means as a factor. In 5 m 1/s it is one. */
const LONE_NUMBER = /^[\d.]+(?:$| [-+),]| [*/] [\d.]+$| \* \()/

const deepest = 200

/** Whether it has a unit of its own, as the last answer mostly has. */
const hasUnit = (node: UnitsNode): boolean =>
  node.t === 'qty' ||
  node.t === 'unit' ||
  (node.t === 'name' && node.name === 'ans') ||
  (node.t === 'call' && node.args.some(hasUnit)) ||
  ('a' in node && hasUnit(node.a)) ||
  ('b' in node && hasUnit(node.b))

/** (2+3), √2 and π are numbers for a unit behind them; 2² is one if `powers` are. */
const isNumber = (node: UnitsNode, powers = false): boolean =>
  node.t === 'num' ||
  (node.t === 'name' && /^(?:pi|π)$/.test(node.name)) ||
  (node.t === 'neg' && isNumber(node.a, powers)) ||
  (node.t === 'call' && node.args.every((arg) => isNumber(arg, powers))) ||
  (node.t === 'bin' && (powers || node.op !== '^') && isNumber(node.a, powers) && isNumber(node.b, powers))

const lastFactor = (node: UnitsNode): UnitsNode =>
  node.t === 'bin' && '*/'.includes(node.op) ? lastFactor(node.b) : node

class Parser {
  private at = 0
  private depth = 0

  constructor(
    private readonly tokens: UnitsToken[],
    private readonly names: UnitsNames,
  ) {}

  read(): UnitsNode {
    const node = this.expression()
    if (this.next) throw new SyntaxError(`Sobra «${this.next.v}» al final de la expresión.`)
    return node
  }

  private get next(): UnitsToken | undefined {
    return this.tokens[this.at]
  }

  private isOp(signs: string, token = this.next): boolean {
    return token?.t === 'op' && signs.includes(token.v)
  }

  private take(sign: string): boolean {
    if (!this.isOp(sign)) return false
    this.at++
    return true
  }

  /** Whether a unit's name stands at `index`: variables may hide units, and before "(" it is a function. */
  private isUnitName(index = this.at, place: UnitPlace = 'number'): boolean {
    const token = this.tokens[index]
    return (
      token?.t === 'ident' &&
      (!this.names.isVar?.(token.v) || !!this.names.isUnitInPlace?.(token.v, place)) &&
      !this.isOp('(', this.tokens[index + 1]) &&
      findUnit(token.v) !== null
    )
  }

  private expression(): UnitsNode {
    let a = this.term()
    while (this.isOp('+-')) a = { t: 'bin', op: this.tokens[this.at++]!.v, a, b: this.term() }
    return a
  }

  private term(): UnitsNode {
    let a = this.unary()
    while (this.next) {
      if (this.isOp('*/'))
        a = { t: 'bin', op: this.tokens[this.at++]!.v, a, b: this.unary(false, hasUnit(a)) }
      else if (this.isUnitBehind(a)) a = { t: 'bin', op: '*', a, b: { t: 'unit', text: this.unitRun() } }
      else if (this.next.t !== 'op' || this.isOp('(')) a = { t: 'bin', op: '*', a, b: this.unary() }
      else break
    }
    return a
  }

  /** (2+3) h are hours, as 5 h are. */
  private isUnitBehind(a: UnitsNode): boolean {
    const place = isNumber(a) && !this.isOp('(') ? 'number' : 'value'
    return isNumber(lastFactor(a), true) && this.continuesUnit(this.at, place)
  }

  private unary(inExponent = false, isBesideUnit = false): UnitsNode {
    if (++this.depth > deepest) throw new SyntaxError('La expresión tiene demasiados niveles.')
    const node = this.signed(inExponent, isBesideUnit)
    this.depth--
    return node
  }

  private signed(inExponent: boolean, isBesideUnit: boolean): UnitsNode {
    if (this.take('-')) return { t: 'neg', a: this.unary(inExponent, isBesideUnit) }
    if (this.take('+')) return this.unary(inExponent, isBesideUnit)
    const a = this.primary(inExponent)
    if (!this.take('^')) return a
    const power: UnitsNode = { t: 'bin', op: '^', a, b: this.unary(true) }
    // 8 N/0.2² m² is a pressure, as 8 N/2 m² is. But 50/2² m are metres.
    if (a.t !== 'num' || !isBesideUnit || !this.isUnitName()) return power
    return { t: 'bin', op: '*', a: power, b: { t: 'unit', text: this.unitRun() } }
  }

  private primary(inExponent: boolean): UnitsNode {
    const token = this.next
    if (!token) throw new SyntaxError('La expresión está incompleta.')
    this.at++
    if (token.t === 'num') {
      const v = Number(token.v)
      if (inExponent) return { t: 'num', v }
      if (this.isUnitName()) return this.withSmallerUnits({ t: 'qty', v, unit: this.unitRun() })
      if (this.isPartOfUnit(token.v)) {
        this.at += 2
        return this.withSmallerUnits({
          t: 'qty',
          v: v / Number(this.tokens[this.at - 1]!.v),
          unit: this.unitRun(),
        })
      }
      return this.isReciprocal() ? { t: 'qty', v, unit: this.reciprocal() } : { t: 'num', v }
    }
    if (token.t === 'op') {
      if (token.v !== '(') throw new SyntaxError(`No esperaba «${token.v}».`)
      const node = this.expression()
      if (this.isOp(','))
        throw new SyntaxError('Aquí va un solo valor: escribe los decimales con punto (1.5).')
      if (!this.take(')')) throw new SyntaxError('Falta cerrar un paréntesis.')
      return node
    }
    const name = token.v
    if (this.isOp('(') && UNITS_FUNCTIONS.has(name)) return { t: 'call', fn: name, args: this.args(name) }
    const { isVar, fallbackVar, isConstant } = this.names
    if (/^(?:pi|π)$/.test(name) && this.isPartOfRadian()) {
      this.at += 2
      const v = 1 / Number(this.tokens[this.at - 1]!.v)
      return { t: 'bin', op: '*', a: { t: 'name', name }, b: { t: 'qty', v, unit: this.unitRun() } }
    }
    if (name === 'h' && !isVar?.(name) && this.isPerHour()) return { t: 'unit', text: name }
    if (isVar?.(name) || (!this.isOp('(') && fallbackVar?.(name)) || isConstant?.(name))
      return { t: 'name', name }
    // C(n, 2) are combinations, and no coulombs.
    if (name === 'mod' || this.isOp('('))
      throw new SyntaxError(
        `La función «${name}» no tiene sentido con magnitudes: calcúlala solo con números, en la Calculadora.`,
      )
    if (!findUnit(name))
      throw new SyntaxError(
        `No conozco «${name}»: no es una unidad, ni una constante, ni una variable declarada.`,
      )
    this.at--
    return { t: 'unit', text: this.unitRun() }
  }

  /** 2 h 30 min and 5 ft 11 in are sums, in smaller and smaller units of one kind. */
  private withSmallerUnits(whole: Extract<UnitsNode, { t: 'qty' }>): UnitsNode {
    let sum: UnitsNode = whole
    for (let last = whole; this.next?.t === 'num'; ) {
      const start = this.at++
      const number = this.tokens[start]!.v
      const rest = this.tokens.slice(start, start + 3).map(({ v }) => v)
      const unit = this.isUnitName()
        ? inTime(this.unitRun(), last.unit)
        : unsaidUnit(last.unit, rest.join(' '))
      if (!unit && !this.isPartOfUnit(number) && LONE_NUMBER.test(rest.join(' ')))
        throw new SyntaxError(`Falta la unidad de ${number}. Para multiplicar, escribe ×.`)
      const part = { t: 'qty', v: Number(number), unit } as const
      const [larger, smaller] = [parseUnit(last.unit), parseUnit(part.unit)]
      if (!sameDimension(larger.dim, smaller.dim) || smaller.factor >= larger.factor) {
        this.at = start
        break
      }
      sum = { t: 'bin', op: '+', a: sum, b: part }
      last = part
    }
    return sum
  }

  private args(fn: string): UnitsNode[] {
    this.at++
    const args: UnitsNode[] = []
    if (this.take(')')) return args
    do args.push(this.expression())
    while (this.take(','))
    if (!this.take(')')) throw new SyntaxError(`Falta cerrar el paréntesis de ${fn}(…).`)
    return args
  }

  /** "3/4 h" is three quarters of an hour: a fraction of whole numbers. */
  private isPartOfUnit(numerator: string): boolean {
    const denominator = this.tokens[this.at + 1]
    const isFraction =
      this.isOp('/') && denominator?.t === 'num' && /^\d+ [1-9]\d*$/.test(`${numerator} ${denominator.v}`)
    return isFraction && this.isUnitName(this.at + 2)
  }

  /** The h of 60/h · 2 h, below a number and beside times, is no constant of Planck's, and neither is that of 60/h alone. */
  private isPerHour(): boolean {
    const before = this.tokens.slice(0, this.at - 1).filter((token) => !this.isOp('()', token))
    const isBelowNumber = this.isOp('/', before.at(-1)) && before.at(-2)?.t === 'num'
    const isAlone = this.tokens.filter(({ t }) => t === 'ident').length === 1
    const hasTime = this.tokens.some(({ v }, at) => isTime(v) && this.tokens[at - 1]?.t === 'num')
    return isBelowNumber && (isAlone || hasTime)
  }

  /** π/4 rad is an angle, though 2π/24 h is a turn in a day. */
  private isPartOfRadian(): boolean {
    const [, denominator, unit] = this.tokens.slice(this.at, this.at + 3)
    return this.isOp('/') && denominator?.t === 'num' && unit?.v === 'rad'
  }

  /** "7200 1/h": the unit that a result shows after its number. */
  private isReciprocal(): boolean {
    return this.next?.v === '1' && this.isOp('/', this.tokens[this.at + 1]) && this.isUnitName(this.at + 2)
  }

  private reciprocal(): string {
    this.at++
    return this.unitRun('1')
  }

  /** 5 kg*G goes on with the constant of gravitation: nobody multiplies by gauss. */
  private continuesUnit(index: number, place: UnitPlace): boolean {
    const token = this.tokens[index]
    return this.isOp('(', token)
      ? this.isUnitGroup(index, place)
      : this.isUnitName(index, place) && token?.v !== 'G'
  }

  /** In 5 kg*m/s^2 the metre has a second below it, and belongs to the unit. */
  private isOverUnit(index: number): boolean {
    let below = index + 1
    if (this.isOp('^', this.tokens[below])) {
      below += this.isOp('+-', this.tokens[below + 1]) ? 2 : 1
      below = this.isOp('(', this.tokens[below]) ? this.closing(below) : below + 1
    }
    return this.isOp('/', this.tokens[below]) && this.isUnitName(below + 1)
  }

  /** The longest text that is one unit: "kg*m^(2)/s", "J/(kg K)". */
  private unitRun(text = this.unitFactor(true)): string {
    for (;;) {
      const joint = this.isOp('*/') ? this.next!.v : ''
      const after = this.at + joint.length
      const place = joint === '*' && !this.isOverUnit(after) ? 'factor' : 'number'
      if (!this.continuesUnit(after, place) || (!joint && this.isOp('('))) {
        this.names.onUnit?.(text)
        return text
      }
      this.at = after
      text += (joint || ' ') + this.unitFactor()
    }
  }

  /** A name, or a group of names, with its exponent. 5 (m/s) are 5 m/s. */
  private unitFactor(isFirst = false): string {
    const end = this.isOp('(') ? this.closing(this.at) : this.at + 1
    const bare = isFirst && this.isOp('(') && !this.isOp('^', this.tokens[end]) ? 1 : 0
    const inside = this.tokens.slice(this.at + bare, end - bare)
    const text = inside
      .map(({ t, v }) => (t === 'ident' ? ` ${v}` : v))
      .join('')
      .trim()
    this.at = end
    return this.isOp('^') ? text + this.exponent(text) : text
  }

  private exponent(of: string): string {
    this.at++
    const sign = this.isOp('+-') ? this.tokens[this.at++]!.v : ''
    const first = this.next
    if (first?.t === 'num') {
      this.at++
      return `^(${sign}${first.v})`
    }
    if (!this.isOp('(')) throw new SyntaxError(`Falta el exponente de «${of}».`)
    const end = this.closing(this.at)
    if (!end) throw new SyntaxError('Falta cerrar un paréntesis.')
    const inside = this.tokens.slice(this.at + 1, end - 1).map(({ v }) => v)
    this.at = end
    return `^(${sign}${inside.join('')})`
  }

  /** The index after the parenthesis that closes the one at `start`; 0 when there is none. */
  private closing(start: number): number {
    let depth = 0
    for (let i = start; i < this.tokens.length; i++) {
      if (this.isOp('(', this.tokens[i])) depth++
      else if (this.isOp(')', this.tokens[i]) && --depth === 0) return i + 1
    }
    return 0
  }

  /** Whether a group holds nothing but a unit. Numbers stand in exponents only. */
  private isUnitGroup(start: number, place: UnitPlace): boolean {
    const end = this.closing(start)
    for (let i = start; i < end; i++) {
      if (this.isOp('^', this.tokens[i])) {
        const first = i + (this.isOp('+-', this.tokens[i + 1]) ? 2 : 1)
        if (this.tokens[first]?.t === 'num') i = first
        else if (this.isOp('(', this.tokens[first])) i = this.closing(first) - 1
        else return false
      } else if (!this.isOp('()*/', this.tokens[i]) && !this.continuesUnit(i, place)) {
        return false
      }
    }
    return end > 0
  }
}

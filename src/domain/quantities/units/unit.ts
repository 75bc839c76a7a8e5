import {
  addDimensions,
  type DimensionVector,
  NAMED_DIMENSIONS,
  replaceSuperscripts,
  sameDimension,
  scaleDimension,
  subtractDimensions,
  superscriptNumber,
} from '../dimensions.ts'
import { normalizeSearchText } from '../search-text.ts'
import { UNIT_REGISTRY, type UnitRecord } from './registry.ts'
import { COMPOUND_ALIASES, OTHER_NAMES, type TemperatureKind } from './table.ts'

/** A unit ready for computing: a value v in it is v · `factor` + `offset` in coherent SI units. */
export interface Unit {
  readonly dim: DimensionVector
  readonly factor: number
  /** Other than 0 only for a temperature scale with a shifted zero. */
  readonly offset: number
  /** What results show; `parseUnit` reads it back as the same unit. */
  readonly text: string
  readonly kind: TemperatureKind | null
}

export const makeUnit = (dim: DimensionVector, factor: number, text: string): Unit => ({
  dim,
  factor,
  offset: 0,
  text,
  kind: null,
})

/** The h of 15 €/h by its name: beside money nobody means Planck's constant. */
export const PAID_HOUR = 'hora'

/** What a symbol or a name such as "horas" stands for, or null. In a symbol, letter case matters. */
export function findUnit(symbol: string): UnitRecord | null {
  const sym = symbol.trim()
  return UNIT_REGISTRY.get(sym) ?? (Object.hasOwn(COMPOUND_ALIASES, sym) ? findAlias(sym) : findName(sym))
}

/** Reads "km/h", "J/(kg·K)", "m^(1/2)". Throws a Spanish sentence for what is no unit. */
export function parseUnit(text: string): Unit {
  const trimmed = text.trim()
  if (!trimmed) return makeUnit(NAMED_DIMENSIONS.one, 1, '')
  const record = findUnit(trimmed)
  return record ? unitOf(record) : new UnitReader(trimmed).read()
}

/** Whether a number means the same in both: mL and cm³. */
export const isSameUnit = (one: Unit, other: Unit): boolean =>
  sameDimension(one.dim, other.dim) &&
  one.offset === other.offset &&
  Math.abs(one.factor / other.factor - 1) < 1e-12

/** A unit's text to an exponent; what holds more than one symbol goes into parentheses first. */
export function raiseUnitText(text: string, exponent: number): string {
  if (exponent === 1) return text
  const [, below] = /^1\/([^·/()]+)$/.exec(text) ?? []
  if (below) return exponent < 0 ? raiseUnitText(below, -exponent) : `1/${raiseUnitText(below, exponent)}`
  return inParentheses(text, /[·/⁰¹²³⁴-⁹]/) + superscriptNumber(exponent)
}

/** A unit's text as the right side of a quotient. */
export const underSlash = (text: string) => (text.startsWith('(') ? text : inParentheses(text, /[·/]/))

/**
 * Typed text, and whatever the results show, in the one form that is read: * / - for the signs, m^(2) for m², and the
 * words of "25 grados Celsius" and "metros por segundo" as signs too. W/mK, as conductivities are given, is W/(m*K).
 */
export function normalizeUnitText(text: string): string {
  return withUsualSigns(replaceSuperscripts(text, (exponent) => `^(${exponent})`))
    .replace(/\bgrados?\s+(?=(?:celsius|cent[ií]grados?|fahrenheit)\b)/gi, '')
    .replace(/\baños?[\s-]luz\b/gi, 'ly')
    .replace(/\bmm\s+(?:de\s+)?Hg\b/g, 'mmHg')
    .replace(/(?<=\bW\/\(?)mK\b/g, '(m*K)')
    .replace(/(?<=\p{L}(?:\^\(\d\))?)\s+por\s+(?=\p{L})/gu, '/')
}

/** J/kg×ºC as J/kg*°C. */
export const withUsualSigns = (text: string): string =>
  text.replace(/[^\x20-\x7E]/g, (sign) => SIGNS.get(sign) ?? sign)

const SIGNS = new Map(
  '·* ⋅* ×* ∙* •* ÷/ ∕/ ⁄/ −- –- º° ∆Δ ℃°C ℉°F \u212AK \u212BÅ \u2126Ω'
    .split(' ')
    .map(([from = '', ...to]) => [from, to.join('')]),
)

const unitOf = ({ dim, factor, offset, kind, show }: UnitRecord): Unit => ({
  dim,
  factor,
  offset,
  kind,
  text: show,
})

let names: Map<string, UnitRecord> | undefined

/** A unit by its whole name, in the singular or the plural: kilómetro, horas, meses. */
function findName(word: string): UnitRecord | null {
  if (!/^\p{L}{3,}$/u.test(word)) return null
  names ??= new Map([
    ...[...UNIT_REGISTRY.values()]
      .map((record) => [normalizeSearchText(record.name.replace(/ \(.*/, '')), record] as const)
      .filter(([name]) => !AMBIGUOUS_NAMES.has(name))
      .reverse(), // of two units with one name, the first counts
    ...Object.entries(OTHER_NAMES).map(([name, sym]) => [name, UNIT_REGISTRY.get(sym)!] as const),
  ])
  const plain = normalizeSearchText(word)
  const singular = [plain, plain.replace(/s$/, ''), plain.replace(/es$/, '')].find((name) => names!.has(name))
  return names.get(singular ?? '') ?? null
}

/** An area is seldom the hundred square metres of that name. */
const AMBIGUOUS_NAMES = new Set(['area'])

const aliases = new Map<string, UnitRecord | null>()

function findAlias(sym: string): UnitRecord | null {
  const definition = COMPOUND_ALIASES[sym]!
  const direct = UNIT_REGISTRY.get(definition)
  if (direct) return direct
  const known = aliases.get(sym)
  if (known !== undefined) return known
  aliases.set(sym, null) // a definition that leads back to itself finds this
  let record: UnitRecord | null = null
  try {
    const { dim, factor, text } = parseUnit(definition)
    record = {
      sym,
      dim,
      factor,
      offset: 0,
      name: `${sym} (${text})`,
      prefixable: false,
      prefixed: false,
      system: 'otra',
      show: text,
      kind: null,
      compound: definition,
    }
  } catch {}
  aliases.set(sym, record)
  return record
}

function inParentheses(text: string, when: RegExp): string {
  return when.test(text) && !isOneGroup(text) ? `(${text})` : text
}

/** "(m/s)", but not "(m/s)·(kg/m)". */
function isOneGroup(text: string): boolean {
  let depth = 0
  const end = [...text].findIndex((sign) => {
    depth += Number(sign === '(') - Number(sign === ')')
    return depth === 0
  })
  return end > 0 && end === [...text].length - 1
}

class UnitReader {
  private readonly rest: string
  private at = 0

  constructor(private readonly source: string) {
    this.rest = normalizeUnitText(source)
      .replace(/\s*([*/^()])\s*/g, '$1')
      // In 9·10⁹ Nm²/C² and C²/Nm² only the metre is squared.
      .replace(/(\/?)(?<!\p{L})(k?N|T)m(\^(?:\([^()]*\)|[-+]?\d+))/gu, (_, slash, unit, power) =>
        slash ? `/(${unit}*m${power})` : `${unit}*m${power}`,
      )
      // All of "L/100 km" is below the bar.
      .replace(/\/(\d+)\s*([^\s\d.*/^()eE][^\s*/^()]*)/g, '/($1*$2)')
      .replace(/\s+|(?<=[^*/^(])(?=\()|(?<=\))(?=[^*/^)])/g, '*')
  }

  read(): Unit {
    const unit = this.product()
    if (this.at < this.rest.length) this.refuse('No entiendo la unidad «{}».')
    return { ...unit, text: unit.text.replace(/\/\((\d+)·([^·/()]+)\)/g, '/$1 $2') }
  }

  private product(): Unit {
    let left = this.power()
    for (let sign = this.rest[this.at]; sign === '*' || sign === '/'; sign = this.rest[this.at]) {
      this.at++
      const right = this.power()
      left =
        sign === '*'
          ? makeUnit(
              addDimensions(left.dim, right.dim),
              left.factor * right.factor,
              `${left.text}·${right.text}`,
            )
          : makeUnit(
              subtractDimensions(left.dim, right.dim),
              left.factor / right.factor,
              `${left.text}/${underSlash(right.text)}`,
            )
    }
    return left
  }

  private power(): Unit {
    const base = this.primary()
    if (!this.take(/\^/y)) return base
    const exponent = this.exponent()
    return makeUnit(
      scaleDimension(base.dim, exponent),
      base.factor ** exponent,
      raiseUnitText(base.text, exponent),
    )
  }

  private primary(): Unit {
    if (this.take(/\(/y)) {
      const { dim, factor, text } = this.product()
      if (!this.take(/\)/y)) this.refuse('Falta cerrar un paréntesis en la unidad «{}».')
      return makeUnit(dim, factor, inParentheses(text, /[·/]/))
    }
    const digits = this.take(/[\d.][\d.eE]*/y)
    if (digits) {
      const number = Number(digits)
      if (!Number.isFinite(number)) this.refuse('Número no válido en la unidad «{}».')
      return makeUnit(NAMED_DIMENSIONS.one, number, String(number))
    }
    const symbol = this.take(/[^*/^()]+/y)
    if (!symbol) this.refuse('No entiendo la unidad «{}».')
    const record = findUnit(symbol)
    if (!record) throw new Error(`No conozco la unidad «${symbol}».`)
    return unitOf(record)
  }

  private exponent(): number {
    let text: string
    if (this.take(/\(/y)) {
      text = this.take(/[^)]*/y)
      if (!this.take(/\)/y)) this.refuse('Falta cerrar el exponente en «{}».')
    } else {
      text = this.take(/[-+]?\d+(?:\.\d+)?/y)
    }
    const [, p, q] = /^([-+]?\d+)\/(\d+)$/.exec(text) ?? []
    const value = p && q ? Number(p) / Number(q) : text.trim() ? Number(text) : Number.NaN
    if (!Number.isFinite(value)) this.refuse('Exponente no válido en la unidad «{}».')
    return value
  }

  private take(pattern: RegExp): string {
    pattern.lastIndex = this.at
    const found = pattern.exec(this.rest)?.[0] ?? ''
    this.at += found.length
    return found
  }

  private refuse(message: string): never {
    throw new Error(message.replace('{}', () => this.source))
  }
}

import {
  type DimensionVector,
  dimensionFormula,
  dimensionName,
  NAMED_DIMENSIONS,
  sameDimension,
  siBaseUnitText,
} from '../dimensions.ts'
import { evaluateUnitsNode, isConstantName } from '../language/evaluate.ts'
import { parseUnitsExpression, UNITS_FUNCTIONS, type UnitsNode } from '../language/parser.ts'
import { makeQuantity, numberQuantity, type Quantity } from '../quantity.ts'
import { readTypedMeasure } from '../typed-measure.ts'
import { findUnit } from '../units/unit.ts'
import {
  type Choice,
  type Effort,
  findChoice,
  isZero,
  mapParts,
  namesIn,
  wordOf,
} from './dimension-search.ts'
import { isUncertain, kindOf, type Reading, readingsOf, spelledText, spellOut } from './name-readings.ts'

/** The unit of each letter, as text or as a quantity of it. */
export type Declarations = Readonly<Record<string, string | Quantity>>

/** One member of a formula, with its dimension in words, as a formula and in SI units. */
interface HomogeneitySide {
  text: string
  dim: DimensionVector
  name: string
  formula: string
  si: string
}

export interface HomogeneityResult {
  /** There is a verdict, whatever it is. */
  ok: boolean
  homogeneous: boolean
  sides: HomogeneitySide[]
  /** The letters that got their usual meaning: "F: fuerza [N]". */
  assumed: string[]
  message: string
  error?: string
  /** The verdict depends on names that the message asks to declare. */
  isUndecided?: boolean
}

/**
 * Says whether all members of a formula such as "v = d/t" have the same dimension. It is false only where it is so however its
 * names are read. Never throws.
 */
export function checkHomogeneity(
  formula: string,
  declarations: Declarations = {},
  { useDefaults = true }: { useDefaults?: boolean } = {},
): HomogeneityResult {
  const vars: Record<string, Quantity> = {}
  let invalid = ''
  for (const [name, unit] of Object.entries(declarations)) {
    try {
      vars[name] = typeof unit === 'string' ? oneOf(unit) : unit
    } catch (error) {
      invalid = `La unidad declarada para «${name}» no es válida: ${(error as Error).message}`
    }
  }
  if (invalid) return refusal(invalid)
  const members = formula.split('=').map((member) => withoutArguments(member.trim()))
  if (members.includes('')) return { ...refusal('Escribe una fórmula, p. ej. v = d/t.'), error: 'vacía' }

  const known = new Map<string, readonly Reading[]>()
  function readings(name: string): readonly Reading[] {
    if (!known.has(name))
      known.set(name, useDefaults && !Object.hasOwn(vars, name) ? readingsOf(name, { formula, vars }) : [])
    return known.get(name)!
  }
  const names: Names = { vars, readings, effort: { left: 6000 } }
  const read = (texts: string[], hasBareUnits?: boolean) => readMembers(texts, names, hasBareUnits)
  const tell = (read: ReadMembers, choice?: Choice) => judge(members, read, names, choice)

  const isFactor = (name: string) =>
    Object.hasOwn(vars, name) || isConstantName(name) || readings(name).length > 0
  const separated = (texts: string[]) => texts.map((text) => separateNumbers(text, isFactor))
  // 5 m are metres. But where "2 g h" are no gram-hours, they may still be twice the gravity and the height.
  const spellings = useDefaults
    ? [members, members.map(bracketMeasures), separated(members), separated(members).map(separateLetters)]
    : [members]
  const asTyped = [...new Set(spellings.map((texts) => texts.join('=')))].map((text) => read(text.split('=')))
  const usual = asTyped.find(({ found }) => found?.cost === 0)
  if (usual) return tell(usual, usual.found!.choice)

  const refusals = asTyped.map((formula) => tell(formula))
  const refused = refusals.find(({ ok }) => ok) ?? refusals.at(-1)!
  if (!useDefaults) return refused
  // A book's line of a fraction or of a root goes on over letters that a typed one leaves outside.
  const meant = members.map((text) =>
    text.replace(LONG_DENOMINATOR, '/($1)').replace(LONG_ROOT, 'sqrt($1$2)'),
  )
  const bracketed = meant.join() === members.join() ? undefined : read(separated(meant)).found
  const hinted = () => ({
    ...refused,
    message: `${refused.message} Con un paréntesis sí lo es: ${meant.join(' = ')}.`,
  })
  // Letters in their usual meaning are likelier than the reading of a rare one.
  if (bracketed?.cost === 0) return hinted()
  const other = [...asTyped, read(members, true)].find(({ found }) => found)
  if (other) return tell(other, other.found!.choice)
  if (bracketed) return hinted()
  const nodes = asTyped.find(({ error }) => !error)?.nodes ?? []
  const isComplete = asTyped.every((formula) => formula.isComplete)
  const doubt = doubtfulNames(nodes, formula, names, isComplete) || (refused.ok && doubtfulNumber(nodes))
  return doubt
    ? { ...refusal(`No se puede asegurar si es homogénea, porque ${doubt}`), isUndecided: true }
    : refused
}

const FACTOR = String.raw`(?:sqrt\([^()]*\)|\p{L}[\w₀-₉]*(?:\^\d+)?(?![\w(]))`
/** v^2/2 g */
const LONG_DENOMINATOR = new RegExp(String.raw`/(\d+(?:[ *]${FACTOR})+)`, 'gu')
/** sqrt(2) g h and sqrt(l)/g */
const LONG_ROOT = new RegExp(String.raw`sqrt\(([^()]*)\)((?:[ */]${FACTOR})+)`, 'gu')

/** Reads "E: J; m: kg" into the unit of each name. Throws for a name given twice, and for a piece without its colon. */
export function parseDeclarations(text: string): Record<string, string> {
  const found = new Map<string, string>()
  for (const piece of text.split(/[;\n\r]|,(?![^(]*\))/)) {
    if (!piece.trim()) continue
    const [, name, unit] = /^\s*([^\s:=]+)\s*[:=](.*)$/.exec(piece) ?? []
    if (!name)
      throw new Error(`«${piece.trim()}» no es una declaración: escribe nombre: unidad, como g: m/s^2.`)
    if (found.has(name)) throw new Error(`La variable «${name}» está declarada dos veces.`)
    found.set(name, unit?.trim() || '1')
  }
  return Object.fromEntries(found)
}

const oneOf = (unit: string) => (/^1?$/.test(unit.trim()) ? numberQuantity(1) : makeQuantity(1, unit))

const refusal = (message: string): HomogeneityResult => ({
  ok: false,
  homogeneous: false,
  sides: [],
  assumed: [],
  message,
  error: message,
})

/** x(t), y(x, t) and T(°C) are x, y and T. */
const withoutArguments = (member: string): string =>
  member.replace(/(?<![\p{L}\w])(\p{L}[\w₀-₉]*) ?\((?:t|x, ?t|K|°[CF])\)/gu, (all, name) =>
    UNITS_FUNCTIONS.has(name) ? all : name,
  )

/** v′ is another v, d²x/dt² is measured as x/t² is, and (mv)² is the square of both. */
const withPlainNames = (text: string): string =>
  text
    .replace(/(?<=\p{L}[\w₀-₉]*)′/gu, '')
    .replace(/d\^2 ?(?=\p{L}\w*\/\(?d\p{L}\w*\^2)/gu, 'd')
    .replace(/\((\p{L}[\w₀-₉]*)\)(?=\^)/gu, '(1*$1)')

/** 1/2 a t² as 1/2*a t²: a number behind which are more letters has no unit. 3 s alone stays three seconds. */
const separateNumbers = (text: string, isLetter: (name: string) => boolean): string =>
  text
    .replace(BEFORE_FACTORS, (all, number, name) => (isLetter(name) ? `${number}*` : all))
    .replace(ALONE_IN_BRACKETS, (all, number, name) => (isLetter(name) ? `${number}*` : all))

const BEFORE_FACTORS =
  /(?<![\p{L}\d_.])(\d+\.?\d*)\s*(?=(\p{L}[\w₀-₉]*)\s*(?:\^\s*[\d.]+|[²³])?\s*[*·/]?\s*[\p{L}(])/gu
/** v²/(2g) */
const ALONE_IN_BRACKETS = /(?<=\(\s*)(\d+\.?\d*)\s*(?=(\p{L}[\w₀-₉]*)\s*\))/gu

/** In 2 m/s·t the t is no part of the unit. */
const bracketMeasures = (text: string): string =>
  text.replace(/(?<![\p{L}\d_.])(\d+\.?\d* \p{L}+\/\p{L}+(?:\^\d)?)\*(?=\p{L})/gu, '($1)*')

/** The 4a of a perimeter is no four years. But alone, as in x = 3 s, units of the SI stay what they are. */
const separateLetters = (text: string): string =>
  text.replace(/(?<![\p{L}\d_.])(\d+\.?\d*) ([a-zA-Z])(?![\p{L}\w])/gu, (all, number, letter) =>
    all === text && findUnit(letter)?.factor === 1 ? all : `${number}*${letter}`,
  )

/** Those that may be measured in something, as the 273 of T = t + 273. The 4/3 and the 2 of formulas are not. */
function bareNumbers(node: UnitsNode): number[] {
  if (node.t === 'num') return [0, 1, 2, 4].includes(node.v) ? [] : [node.v]
  if (node.t === 'call') return node.args.flatMap(bareNumbers)
  if (node.t === 'neg') return bareNumbers(node.a)
  if (node.t !== 'bin') return []
  if (node.op === '^') return bareNumbers(node.a)
  if (node.op === '/' && node.b.t === 'num' && Number.isInteger(node.b.v))
    return node.a.t === 'num' ? [] : bareNumbers(node.a)
  const parts = [node.a, node.b]
  const terms = '+-'.includes(node.op)
    ? parts.flatMap((part) => (part.t === 'num' && part.v > 1 ? part.v : []))
    : []
  return terms.length ? terms : parts.flatMap(bareNumbers)
}

interface Names {
  /** Those that are declared. */
  vars: Readonly<Record<string, Quantity>>
  /** What any other may mean. */
  readings: (name: string) => readonly Reading[]
  effort: Effort
}

interface ReadMembers extends ReturnType<typeof findChoice> {
  nodes: UnitsNode[]
  error?: Error
}

/**
 * A name counts as a unit until it has stood for a quantity: in m·a = 2 m the m is a mass. But in dx/dt = 5 m/s are metres and
 * seconds, and with `hasBareUnits` in v = m/s too.
 */
function readMembers(texts: string[], { vars, readings, effort }: Names, hasBareUnits = false): ReadMembers {
  const quantities = new Set(Object.keys(vars))
  try {
    const nodes = texts.map(withPlainNames).map((text) => {
      const measure = hasBareUnits && /[*/]/.test(text) ? `1 ${text}` : text
      const isMeasure = !!readTypedMeasure(measure)?.value
      return parseUnitsExpression(text, {
        isVar: (name) => (isMeasure ? Object.hasOwn(vars, name) : quantities.has(name)),
        fallbackVar: (name) => !isMeasure && readings(name).length > 0 && !!quantities.add(name),
        isConstant: isConstantName,
      })
    })
    return { nodes, ...findChoice(nodes, readings, vars, effort) }
  } catch (error) {
    return { nodes: [], isComplete: true, error: error as Error }
  }
}

/** The verdict on the members as they were typed, with the usual meaning of what has none in the `choice`. */
function judge(
  members: string[],
  { nodes, error: unread }: ReadMembers,
  { vars, readings }: Names,
  choice?: Choice,
): HomogeneityResult {
  if (unread) return refusal(unread.message)
  const used = new Map<string, Reading>()
  const asRead = (node: UnitsNode): UnitsNode => {
    const [name = '', exponent] = wordOf(node)
    const reading = choice?.get(name) ?? choice?.get(kindOf(name)) ?? readings(name)[0]
    if (!reading) return mapParts(node, asRead)
    used.set(name, reading)
    return asRead(spellOut(name, reading, exponent))
  }
  const read = nodes.map(asRead)
  const assumed = [...used].flatMap(([name, reading]) =>
    typeof reading === 'string' ? [] : `${name}: ${reading.description} [${reading.unit}]`,
  )
  try {
    const dims = read.map((node) =>
      isZero(node) ? null : evaluateUnitsNode(node, { vars, dimensionsOnly: true }).dim,
    )
    // F − m·a = 0: the zero is one of force.
    const ofZero = dims.find((dim) => dim !== null) ?? NAMED_DIMENSIONS.one
    const sides = members.map((text, i) => sideOf(text, dims[i] ?? ofZero))
    const { homogeneous, message } = verdict(sides)
    const unusual = [...used].filter(([name, reading]) => reading !== readings(name)[0])
    return { ok: true, homogeneous, assumed, sides, message: withCondition(message, unusual) }
  } catch (error) {
    const { name, message } = error as Error
    if (name !== 'DimensionError') return { ...refusal(message), assumed }
    return {
      ...{ ok: true, homogeneous: false, sides: [], assumed },
      ...{ message: `NO es homogénea: ${message}`, error: message },
    }
  }
}

/** Which names may be what is in no table, and where to say it. After a search that was given up, each may. */
function doubtfulNames(
  nodes: UnitsNode[],
  formula: string,
  { readings }: Names,
  isComplete: boolean,
): string {
  const letters = nodes
    .flatMap(namesIn)
    .flatMap((name) => (readings(name)[0] === 'product' ? namesIn(spellOut(name, 'product')) : name))
  const names = [...new Set(letters)].filter(
    (name) => readings(name).length > 0 && (!isComplete || isUncertain(name, formula)),
  )
  if (!names.length) return ''
  const listed = new Intl.ListFormat('es').format(names.map((name) => `«${name}»`))
  const examples = names.map((name) => {
    const meaning = readings(name).find((reading) => typeof reading !== 'string')
    return `${name}: ${meaning?.unit ?? 'm'}`
  })
  return `${listed} ${names.length > 1 ? 'pueden' : 'puede'} ser varias cosas. Declara su unidad en Dimensional, en «Unidades»; por ejemplo, ${examples.join('; ')}.`
}

function doubtfulNumber(nodes: UnitsNode[]): string {
  const [number] = nodes.flatMap(bareNumbers)
  return number === undefined ? '' : `${number} puede llevar unidad. Escríbela detrás, como en 5 m/s.`
}

function withCondition(message: string, unusual: [name: string, reading: Reading][]): string {
  const meanings = unusual.map(
    ([name, reading]) =>
      `${name} es ${typeof reading === 'string' ? spelledText(name, reading) : reading.description}`,
  )
  const condition = new Intl.ListFormat('es').format(meanings)
  return condition ? message.replace(/^Es homogénea/, `Es homogénea si ${condition}`) : message
}

const sideOf = (text: string, dim: DimensionVector): HomogeneitySide => ({
  text,
  dim,
  name: dimensionName(dim),
  formula: dimensionFormula(dim),
  si: siBaseUnitText(dim) || '1',
})

function verdict(sides: HomogeneitySide[]): { homogeneous: boolean; message: string } {
  const first = sides[0]!
  const written = ({ formula, name }: HomogeneitySide) => `${formula} (${name})`
  if (sides.length === 1) {
    return { homogeneous: true, message: `La expresión es coherente y tiene dimensión ${written(first)}.` }
  }
  const other = sides.findIndex(({ dim }) => !sameDimension(dim, first.dim, true))
  if (other === -1) {
    return {
      homogeneous: true,
      message: `Es homogénea: todos los miembros tienen dimensión ${written(first)} → ${first.si}.`,
    }
  }
  const which = other === 1 ? 'derecho' : `${other + 1}.º`
  return {
    homogeneous: false,
    message: `NO es homogénea: el miembro izquierdo es ${written(first)} y el ${which} es ${written(sides[other]!)}.`,
  }
}

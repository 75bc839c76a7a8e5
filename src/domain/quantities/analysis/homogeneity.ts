import {
  type DimensionVector,
  dimensionFormula,
  dimensionName,
  NAMED_DIMENSIONS,
  sameDimension,
  siBaseUnitText,
} from '../dimensions.ts'
import { evaluateUnitsNode, isConstantName } from '../language/evaluate.ts'
import { parseUnitsExpression, UNITS_FUNCTIONS } from '../language/parser.ts'
import { makeQuantity, numberQuantity, type Quantity } from '../quantity.ts'
import { readTypedMeasure } from '../typed-measure.ts'
import { isComponent, LETTER_MEANINGS, type Meaning } from './default-symbols.ts'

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
}

/** Says whether all members of a formula such as "v = d/t" have the same dimension. Never throws. */
export function checkHomogeneity(
  formula: string,
  declarations: Declarations = {},
  { useDefaults = true }: { useDefaults?: boolean } = {},
): HomogeneityResult {
  const declared = new Map<string, Quantity>()
  let invalid = ''
  for (const [name, unit] of Object.entries(declarations)) {
    try {
      declared.set(name, typeof unit === 'string' ? oneOf(unit) : unit)
    } catch (error) {
      invalid = `La unidad declarada para «${name}» no es válida: ${(error as Error).message}`
    }
  }
  if (invalid) return refusal(invalid)
  const members = formula.split('=').map((member) => withoutArguments(member.trim()))
  if (members.includes('')) return { ...refusal('Escribe una fórmula, p. ej. v = d/t.'), error: 'vacía' }

  const result = check(members, declared, useDefaults)
  if (result.homogeneous || !useDefaults) return result
  // Where "2 g h" are no gram-hours, they may still be twice the gravity and the height.
  const separated = members.map((member) => separateLetters(member, declared))
  const asWritten = (other: HomogeneityResult) => ({
    ...other,
    sides: other.sides.map((side, i) => ({ ...side, text: members[i]! })),
  })
  const first = check(separated, declared, true)
  const refused = result.ok ? result : asWritten(first)
  const hinted = (usual?: [Choice]) => {
    const meant = withBrackets(formula, declared, usual)
    const hint = `Con un paréntesis sí lo es: ${meant?.replace('=', ' = ')}.`
    return meant === null ? null : { ...refused, message: `${refused.message} ${hint}` }
  }
  // Letters in their usual meaning are likelier than the reading of a rare one.
  const likely = !first.homogeneous && hinted([new Map()])
  if (likely) return likely
  for (const choice of otherMeanings(separated, declared)) {
    const other = check(separated, declared, true, choice)
    if (other.homogeneous) return { ...asWritten(other), message: withCondition(other.message, choice) }
  }
  const [reread, measures] = otherReading(formula, declared)
  const other = reread === formula ? null : checkHomogeneity(reread, { ...declarations, ...measures })
  // In the false Fx = 5 kg stand kilograms too. A hint would name the member by its mark.
  const isMeasured = !result.ok && Object.keys(measures).length > 0 && !other?.message.includes(' _')
  return other?.homogeneous || (other?.ok && isMeasured) ? asWritten(other) : (hinted() ?? refused)
}

/** In dx/dt = 5 m/s are metres and seconds, whatever the letters mean elsewhere; and vx may be no product, but a component. */
function otherReading(formula: string, declared: ReadonlyMap<string, Quantity>) {
  const measures: Record<string, Quantity> = {}
  const members = formula.split('=').map((member, i) => {
    const measure = readTypedMeasure(member.trim())
    if (!measure?.value) return member
    measures[`_${i}`] = makeQuantity(1, measure.unit)
    return `_${i}`
  })
  if (Object.keys(measures).length) return [members.join('='), measures] as const
  const ofComponents = formula.replace(/(?<!\p{L})(d?)(\w+)(?!\w)/gu, (all, d, name) =>
    isComponent(name) && !declared.has(name) ? `${d && 'd '}${name.slice(0, -1)}_${name.at(-1)}` : all,
  )
  return [ofComponents, measures] as const
}

/**
 * The formula as a book means it, where the line of a fraction or of a root goes on over letters that a typed one leaves
 * outside; null unless that is homogeneous.
 */
function withBrackets(formula: string, declared: ReadonlyMap<string, Quantity>, choices?: Choice[]) {
  const meant = formula.replace(LONG_DENOMINATOR, '/($1)').replace(LONG_ROOT, 'sqrt($1$2)')
  if (meant === formula) return null
  const members = meant.split('=').map((member) => separateLetters(member, declared))
  const isRight = (choice: Choice) => check(members, declared, true, choice).homogeneous
  return (choices ?? otherMeanings(members, declared)).some(isRight) ? meant : null
}

const FACTOR = String.raw`(?:sqrt\([^()]*\)|\p{L}[\w₀-₉]*(?:\^\d+)?(?![\w(]))`
/** v^2/2 g */
const LONG_DENOMINATOR = new RegExp(String.raw`/(\d+(?:[ *]${FACTOR})+)`, 'gu')
/** sqrt(2) g h and sqrt(l)/g */
const LONG_ROOT = new RegExp(String.raw`sqrt\(([^()]*)\)((?:[ */]${FACTOR})+)`, 'gu')

function withCondition(message: string, choice: Choice): string {
  const meanings = [...choice].map(([name, { description }]) => `${name} es ${description}`)
  const condition = new Intl.ListFormat('es').format(meanings)
  return condition ? message.replace(/^Es homogénea/, `Es homogénea si ${condition}`) : message
}

const MOST_CHOICES = 400
/** What a letter may be whose sine is taken, as in n₁·sen(i) = n₂·sen(r). */
const ANGLE: Meaning = { unit: 'rad', description: 'ángulo' }
/** The V of V = -GM/r. In Ec = m V it is none. */
const POTENTIAL: Meaning = { unit: 'J/kg', description: 'potencial gravitatorio' }
const NAME = /Δ?\p{L}[\w₀-₉]*/gu

/** All that the letters may mean together: the usual, then what changes few of them, and these to what is likely. */
function otherMeanings(members: string[], declared: ReadonlyMap<string, Quantity>): Choice[] {
  const isAngle = (name: string) =>
    members.some((member) => new RegExp(`(?:sin|cos|tan)\\(${name}\\)`).test(member))
  const names = new Set(
    members
      .join(' ')
      .match(NAME)
      ?.filter((name) => !declared.has(name)),
  )
  let choices: { choice: Choice; cost: number }[] = [{ choice: new Map(), cost: 0 }]
  for (const name of names) {
    const others = (meaningsOf(name)?.slice(1) ?? []).concat(
      isAngle(name) ? ANGLE : [],
      name === 'V' && names.has('G') ? POTENTIAL : [],
    )
    const changed = others.flatMap((other, at) =>
      choices.map(({ choice, cost }) => ({
        choice: new Map(choice).set(name, other),
        cost: cost + 2 * at + 1,
      })),
    )
    choices = [...choices, ...changed].sort((a, b) => a.cost - b.cost).slice(0, MOST_CHOICES)
  }
  return choices.map(({ choice }) => choice)
}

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

/**
 * nRT as n*R*T, and 1/2 a t² as 1/2*a t²: letters that are written together, or behind a number, become factors of their
 * own, in brackets for the qB of mv/qB. 3 s alone stays three seconds.
 */
function separateLetters(text: string, declared: ReadonlyMap<string, Quantity>): string {
  const isLetter = (name: string) => declared.has(name) || !!meaningsOf(name)
  return text
    .replace(/Δ\s+(?=\p{L})/gu, 'Δ')
    .replace(/(?<=d\^2.*\/)(d\p{L})\^2/gu, '($1)^2') // d²x/dt²
    .replace(
      /(?<![\p{L}_])(\p{L}[\p{L}\d₀-₉]+)(\^(?:[\w.]+|\([^()]*\)))?/gu,
      (all, word: string, power = '') => {
        const isDifferential = word.startsWith('d') && isLetter(word.slice(1))
        const letters = isDifferential ? ['d', word.slice(1)] : word.match(/Δ?\p{L}[\d₀-₉]*/gu)!
        const isName = isLetter(word) || isConstantName(word) || UNITS_FUNCTIONS.has(word)
        const isProduct = !isName && letters.length <= MOST_LETTERS && letters.every(isLetter)
        return isProduct ? `(${letters.join('*')}${power})` : all
      },
    )
    .replace(BEFORE_FACTORS, (all, number, name) =>
      isLetter(name) || isConstantName(name) ? `${number}*` : all,
    )
    .replace(ALONE_IN_BRACKETS, (all, number, name) => (isLetter(name) ? `${number}*` : all))
}

const BEFORE_FACTORS =
  /(?<![\p{L}\d_.])(\d+\.?\d*)\s*(?=(\p{L}[\w₀-₉]*)\s*(?:\^\s*[\d.]+|[²³])?\s*[*·/]?\s*[\p{L}(])/gu
/** v²/(2g) */
const ALONE_IN_BRACKETS = /(?<=\(\s*)(\d+\.?\d*)\s*(?=(\p{L}[\w₀-₉]*)\s*\))/gu

/** x(t) and y(x, t) are x and y. */
const withoutArguments = (member: string): string =>
  member.replace(/(?<![\p{L}\w])(\p{L}[\w₀-₉]*) ?\((?:t|x, ?t)\)/gu, (all, name) =>
    UNITS_FUNCTIONS.has(name) ? all : name,
  )

/** More of them are a word. */
const MOST_LETTERS = 3

/** The letters that have another meaning than the usual one. */
type Choice = ReadonlyMap<string, Meaning>

function check(
  members: string[],
  declared: ReadonlyMap<string, Quantity>,
  useDefaults: boolean,
  choice: Choice = new Map(),
): HomogeneityResult {
  const vars = new Map(declared)
  const assumed: string[] = []
  const assume = (name: string) => {
    const meaning = useDefaults && (choice.get(name) ?? meaningsOf(name)?.[0])
    if (!meaning || vars.has(name)) return vars.has(name)
    vars.set(name, oneOf(meaning.unit))
    assumed.push(`${name}: ${meaning.description} [${meaning.unit}]`)
    return true
  }
  try {
    const dims = members.map((text) => {
      const node = parseUnitsExpression(text, {
        isVar: (name) => vars.has(name),
        fallbackVar: assume,
        isConstant: isConstantName,
      })
      const isZero = node.t === 'num' && node.v === 0
      return isZero
        ? null
        : evaluateUnitsNode(node, { vars: Object.fromEntries(vars), dimensionsOnly: true }).dim
    })
    // F − m·a = 0: the zero is one of force.
    const ofZero = dims.find((dim) => dim !== null) ?? NAMED_DIMENSIONS.one
    const sides = members.map((text, i) => sideOf(text, dims[i] ?? ofZero))
    return { ok: true, assumed, sides, ...verdict(sides) }
  } catch (error) {
    const { name, message } = error as Error
    return name === 'DimensionError'
      ? {
          ok: true,
          homogeneous: false,
          sides: [],
          assumed,
          message: `NO es homogénea: ${message}`,
          error: message,
        }
      : { ...refusal(message), assumed }
  }
}

const sideOf = (text: string, dim: DimensionVector): HomogeneitySide => ({
  text,
  dim,
  name: dimensionName(dim),
  formula: dimensionFormula(dim),
  si: siBaseUnitText(dim) || '1',
})

/** v₀ is the v0 of the table; m1, m₂ and Δm are masses, as m is, and F_N is a force. */
function meaningsOf(name: string): readonly Meaning[] | undefined {
  const plain = name.normalize('NFKC').replace(/^Δ(?=.)/, '')
  return LETTER_MEANINGS.get(plain) ?? LETTER_MEANINGS.get(plain.replace(/^(\p{L})(?:\d?_\w+|\d)$/u, '$1'))
}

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

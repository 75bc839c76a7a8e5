import {
  type DimensionVector,
  dimensionFormula,
  dimensionName,
  NAMED_DIMENSIONS,
  sameDimension,
  siBaseUnitText,
  withoutAngle,
} from '../dimensions.ts'
import { evaluateUnitsNode, isConstantName } from '../language/evaluate.ts'
import { parseUnitsExpression, type UnitsNode } from '../language/parser.ts'
import { makeQuantity, numberQuantity, type Quantity } from '../quantity.ts'
import { readTypedMeasure } from '../typed-measure.ts'
import {
  type Choice,
  type Effort,
  findChoice,
  isZero,
  lettersOf,
  mapParts,
  namesIn,
  wordOf,
} from './dimension-search.ts'
import { doubtAbout } from './doubts.ts'
import { nameMeasures } from './measures.ts'
import {
  kindOf,
  lawsOf,
  type Reading,
  readingsIn,
  readingsOf,
  spelledText,
  spellOut,
} from './name-readings.ts'
import {
  asPrinted,
  bracketMeasures,
  membersOf,
  separateLetters,
  separateNumbers,
  withDerivatives,
  withPlainNames,
  withTimesSigns,
} from './spellings.ts'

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
  const members = membersOf(formula)
  if (members.includes('')) return { ...refusal('Escribe una fórmula, p. ej. v = d/t.'), error: 'vacía' }

  const around = formula.replace(/(?<=\d )[kcm]m/g, 'm')
  const remembered = (isAlone: boolean) => {
    const known = new Map<string, readonly Reading[]>()
    return (name: string) => {
      if (!known.has(name))
        known.set(
          name,
          useDefaults && !Object.hasOwn(vars, name)
            ? readingsOf(name, { formula: around, vars, isAlone: isAlone && name !== 'pi' })
            : [],
        )
      return known.get(name)!
    }
  }
  const readings = remembered(false)
  const names: Names = { vars, readings, readingsAlone: remembered(true), effort: { left: 6000 } }
  const read = (texts: string[], hasBareUnits?: boolean) => readMembers(texts, names, hasBareUnits)
  /** The verdict, told in the quantities of a law that has all letters of the formula, if there is one. */
  function tell(read: ReadMembers, choice?: Choice): HomogeneityResult {
    const told = judge(members, read, names, choice)
    const words = told.ok ? read.nodes.flatMap(namesIn) : []
    const chosen = (name: string) => [choice?.get(name) ?? choice?.get(kindOf(name)) ?? readings(name)[0]!]
    const laws = lawsOf(words.flatMap((name) => lettersOf(name, chosen)))
    // In ma·ca·(Ta − T) the a is an index.
    const inLaws = (laws.length ? laws : lawsOf(words)).map((quantities) => {
      const ofLaw = (name: string) => readingsIn(quantities, readings(name))
      const { found } = findChoice(read.nodes, ofLaw, vars, { left: 500 })
      return judge(members, read, { ...names, readings: ofLaw }, found?.choice)
    })
    const [inLaw, ...others] = inLaws.filter(({ ok, homogeneous }) => ok && homogeneous === told.homogeneous)
    if (!inLaw?.homogeneous) return inLaw ?? told
    return {
      ...inLaw,
      assumed: withOthers(
        inLaw.assumed,
        others.flatMap(({ assumed }) => assumed),
      ),
    }
  }

  // In 2 kg·4180 J/(kg·K)·20 K the last K is a unit, too.
  const hasUnits = /\d (?:kg|[kcm]m|Hz|mol|rad|K|m\/s)(?!\p{L})|\d \p{L}+\/\(?(?:mol|kg)(?!\p{L})/u.test(
    formula,
  )
  const isFactor = (name: string) =>
    (Object.hasOwn(vars, name) || isConstantName(name) || readings(name).length > 0) &&
    !(hasUnits && /^[A-Zms]$/.test(name))
  const separated = (texts: string[]) => texts.map((text) => separateNumbers(text, isFactor))
  // 5 m are metres. But where "2 g h" are no gram-hours, they may still be twice the gravity and the height.
  const spellings = [members.map(withTimesSigns), members].flatMap((texts) =>
    useDefaults
      ? [
          texts,
          texts.map(bracketMeasures),
          separated(texts),
          separated(texts).map((text) => separateLetters(text, isFactor)),
        ]
      : [texts],
  )
  const asTyped = [...new Set(spellings.map((texts) => texts.join('=')))].map((text) => read(text.split('=')))
  const usual = asTyped.find(({ found }) => found?.cost === 0)
  if (usual) return tell(usual, usual.found!.choice)

  const refusals = asTyped.map((formula) => tell(formula))
  const refused = refusals.find(({ ok }) => ok) ?? refusals.at(-1)!
  if (!useDefaults) return refused
  const meant = members.map(asPrinted)
  const bracketed =
    meant.join() === members.join()
      ? undefined
      : [meant, separated(meant)].flatMap((texts) => read(texts).found ?? [])[0]
  const hinted = () => ({
    ...refused,
    message: `${refused.message} Con un paréntesis sí lo es: ${meant.join(' = ')}.`,
  })
  // Letters in their usual meaning are likelier than the reading of a rare one.
  if (bracketed?.cost === 0) return hinted()
  // In P = m·9.8 m/s^2 the first m is a mass.
  const measured = nameMeasures(members, vars).flatMap((texts) => [read(texts), read(separated(texts))])
  const [other] = [[...asTyped, read(members, true), read(members.map(withDerivatives))], measured]
    .flatMap((spellings) => spellings.find(({ found }) => found) ?? [])
    .sort((a, b) => a.found!.cost - b.found!.cost)
  if (other) return tell(other, other.found!.choice)
  if (bracketed) return hinted()
  const doubtIn = (spellings: ReadMembers[]) =>
    doubtAbout(
      spellings.filter(({ error }) => !error),
      { formula, isAlone: (measured.at(-1) ?? asTyped[0])?.isAlone, ...names },
    )
  const typed = doubtIn(asTyped)
  // Only its letters are asked about, and no number that has its unit.
  const doubt =
    typed && measured.length ? doubtIn(measured.map((read) => ({ ...read, isComplete: false }))) : typed
  if (doubt) return { ...refusal(`No se puede asegurar si es homogénea, porque ${doubt}`), isUndecided: true }
  return measured[0] ? tell(measured[0]) : refused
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

interface Names {
  /** Those that are declared. */
  vars: Readonly<Record<string, Quantity>>
  /** What any other may mean. */
  readings: (name: string) => readonly Reading[]
  /** What it may mean where it stands alone beside measures, as in E = 12 V. */
  readingsAlone: (name: string) => readonly Reading[]
  effort: Effort
}

const MEASURE = /\d [\p{L}°]|ñ/u

/** m/s and N·m are units without a number. The C·V of E = C·V are none. */
const OF_UNITS = /(?=.*[*/]).*(?<!\p{L})(?:s|m\^[23]|k[gm]|m?g\/L|N|J|mol|V\/A)(?!\p{L})/u

interface ReadMembers extends ReturnType<typeof findChoice> {
  nodes: UnitsNode[]
  /** Members that are units without a number. */
  bareUnits?: string[]
  /** There are measures and one kind of quantity, which no other tells: E = 12 V. */
  isAlone?: boolean
  error?: Error
}

/**
 * A name counts as a unit until it has stood for a quantity: in m·a = 2 m the m is a mass. But in dx/dt = 5 m/s are metres and
 * seconds, and with `hasBareUnits` in v = m/s too.
 */
function readMembers(
  texts: string[],
  { vars, readings, readingsAlone, effort }: Names,
  hasBareUnits = false,
): ReadMembers {
  const quantities = new Set(Object.keys(vars))
  const bareUnits: string[] = []
  try {
    const nodes = texts.map(withPlainNames).map((text) => {
      const isBare = hasBareUnits && OF_UNITS.test(text) && !!readTypedMeasure(`1 ${text}`)
      const isMeasure = isBare || !!readTypedMeasure(text)?.value
      if (isBare) bareUnits.push(text)
      return parseUnitsExpression(text, {
        isVar: (name) => (isMeasure ? Object.hasOwn(vars, name) : quantities.has(name)),
        fallbackVar: (name) => !isMeasure && readings(name).length > 0 && !!quantities.add(name),
        isConstant: isConstantName,
      })
    })
    const letters = nodes.flatMap(namesIn).filter((name) => name !== 'pi' && readings(name).length)
    const isAlone = new Set(letters.map(kindOf)).size === 1 && MEASURE.test(texts.join())
    return {
      nodes,
      bareUnits,
      isAlone,
      ...findChoice(nodes, isAlone ? readingsAlone : readings, vars, effort),
    }
  } catch (error) {
    return { nodes: [], isComplete: true, error: error as Error }
  }
}

/** The verdict on the members as they were typed, with the usual meaning of what has none in the `choice`. */
function judge(
  members: string[],
  { nodes, bareUnits = [], error: unread }: ReadMembers,
  { vars, readings }: Names,
  choice?: Choice,
): HomogeneityResult {
  if (unread) return refusal(unread.message)
  const used = new Map<string, Reading>()
  const asRead = (node: UnitsNode): UnitsNode => {
    const [name, exponent] = wordOf(node)
    if (name === undefined || Object.hasOwn(vars, name)) return mapParts(node, asRead)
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
    const unusual = [...used].filter(([name, reading]) => {
      const [usual] = readings(name)
      return !usual || textOf(reading) !== textOf(usual)
    })
    const conditions = [
      ...unusual.map(
        ([name, reading]) =>
          `${name} es ${typeof reading === 'string' ? spelledText(name, reading) : reading.description}`,
      ),
      ...bareUnits.map((text) => `${text.replaceAll('*', '·')} es una unidad`),
    ]
    return { ok: true, ...verdict(sides, conditions), assumed, sides }
  } catch (error) {
    const { name, message } = error as Error
    if (name !== 'DimensionError') return { ...refusal(message), assumed }
    return {
      ...{ ok: true, homogeneous: false, sides: [], assumed },
      ...{ message: `NO es homogénea: ${message}`, error: message },
    }
  }
}

/** "P: potencia [W] (o presión [Pa])", where another law would do as well. */
const withOthers = (assumed: readonly string[], others: readonly string[]): string[] =>
  assumed.map((text) => {
    const [name = '', unit = ''] = text.match(/^\S+ |\[.*/g) ?? []
    const other = others.find((other) => other.startsWith(name) && !other.endsWith(unit))
    return other ? `${text} (o ${other.slice(name.length)})` : text
  })

const textOf = (reading: Reading) => (typeof reading === 'string' ? reading : reading.description)

/** An angle is a number here: beside mass and length its A would be read as amperes. */
function sideOf(text: string, measured: DimensionVector): HomogeneitySide {
  const dim = withoutAngle(measured)
  return {
    ...{ text, dim, name: dimensionName(dim) },
    ...{ formula: dimensionFormula(dim), si: siBaseUnitText(dim) || '1' },
  }
}

function verdict(sides: HomogeneitySide[], conditions: string[]): { homogeneous: boolean; message: string } {
  const first = sides[0]!
  const written = ({ formula, name }: HomogeneitySide) => `${formula} (${name})`
  if (sides.length === 1) {
    return { homogeneous: true, message: `La expresión es coherente y tiene dimensión ${written(first)}.` }
  }
  const other = sides.findIndex(({ dim }) => !sameDimension(dim, first.dim, true))
  if (other === -1) {
    const listed = new Intl.ListFormat('es').format(conditions)
    return {
      homogeneous: true,
      message: `Es homogénea${listed && ` si ${listed}`}: todos los miembros tienen dimensión ${written(first)} → ${first.si}.`,
    }
  }
  const which = other === 1 ? 'derecho' : `${other + 1}.º`
  return {
    homogeneous: false,
    message: `NO es homogénea: el miembro izquierdo es ${written(first)} y el ${which} es ${written(sides[other]!)}.`,
  }
}

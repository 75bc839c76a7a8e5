import type { CasRequest, StepRecord } from '../../../engines/engine.ts'
import { askDegrees, looksLikeDegrees, lostDegreesIn } from '../../../engines/tree/lost-degrees.ts'
import { withGreekSigns } from '../../../engines/tree/names.ts'
import { anglesOf } from './angles.ts'
import {
  componentsOf,
  constantsOf,
  isName,
  namesIn,
  readField,
  settleBeside,
  shorthandsOf,
  systemOf,
  type VectorFieldModel,
} from './model.ts'
import { SYSTEMS } from './systems.ts'

/** What each action answers in `data`. */
export interface VectorData {
  analyze: { results: Record<string, OperatorResult>; classify: Classification }
  directional: { atPoint?: { latex: string; numeric: number | null }; gradNorm: Typeset }
  identities: { checks: { name: string; ok: boolean; latex: string }[] }
  line: { line: IntegralValue }
  flux: { flux: IntegralValue }
  green: BothSides
  stokes: BothSides
  gauss: BothSides
  cart: { F: string[]; f?: string }
}
export type VectorAction = keyof VectorData

export interface VectorOpResult<Action extends VectorAction> {
  latex: string
  steps: StepRecord[]
  warnings: string[]
  /** The closed form took too long. */
  retried?: boolean
  data: VectorData[Action]
}

interface OperatorResult extends Typeset {
  steps: StepRecord[]
  note?: string
  /** Its value at the point that was asked for. */
  atPoint?: string
  /** Of a vector, in the engine's writing. */
  comps?: string[]
}

export interface Classification {
  harmonic: boolean
  curlGradZero?: boolean
  irrotational?: boolean
  /** Null when it could not be decided. */
  conservative?: boolean | null
  solenoidal?: boolean
  potential?: Typeset
  vectorPotential?: Typeset
}

export interface IntegralValue {
  exact?: string
  numeric: number
  agree?: boolean
  parts: { numeric: number }[]
}

type Typeset = { latex: string }
type BothSides = { lhs: IntegralValue; rhs: IntegralValue; agree: boolean }

/** Turns a typed text into the engine's. Besides the constants, only these letters may stand in it; without a list, any. */
type ReadText = (text: string, letters?: readonly string[]) => string

/** The fields of an action. */
export type OwnFields = (read: ReadText) => Record<string, unknown>

/** Throws a sentence for the user when a text cannot be read. */
export function buildVectorOp(model: VectorFieldModel, action: VectorAction, own?: OwnFields): CasRequest {
  const names = new Set<string>()
  const maybeDegrees = new Set<string>()
  const read: ReadText = (text, letters) => {
    if (!text.trim()) throw new Error('Falta una expresión: hay una casilla vacía.')
    const formula = readField(text, model)
    const lost = lostDegreesIn(text)
    if (lost) throw new Error(askDegrees(lost))
    if (looksLikeDegrees(text)) maybeDegrees.add(formula.casText)
    if (letters) refuseOthers(namesIn(formula), letters, text, model)
    for (const name of namesIn(formula)) names.add(name)
    return formula.casText
  }
  const { texts } = settleOwn(model, own)
  const fields = own?.((_, letters) => read(texts.shift()!, letters)) ?? {}
  const field = () =>
    model.kind === 'scalar' ? { f: read(model.f) } : { F: componentsOf(model).map((text) => read(text)) }
  const bringsItsField = action === 'green' || 'F' in fields
  const request = {
    ...vectorRequestBase(model, read),
    action,
    kind: model.kind,
    ...(!bringsItsField && field()),
    ...fields,
    names: [...names],
  }
  const doubtful = anglesOf(request, systemOf(model).coords).find((text) => text && maybeDegrees.has(text))
  if (doubtful) throw new Error(askDegrees(doubtful))
  return request
}

/**
 * What counts in an action beside what it is about, as k = 1. Operators and identities hold for any constants, but for one size a,
 * or the scale factors of one's own coordinates and what x, y and z are in them.
 */
export function countingConstants(...request: Parameters<typeof buildVectorOp>): string[] {
  const [model, action] = request
  const { names, point } = buildVectorOp(...request) as { names?: string[]; point?: string[] }
  const size = SYSTEMS[model.system].param ? [['a', model.a.trim() || '1']] : []
  const own =
    model.system === 'custom'
      ? [
          ...systemOf(model).h.map((text, i) => [`h${'₁₂₃'[i]}`, text]),
          ...model.custom.toCart.map((text, i) => ['xyz'[i], text.trim()]),
        ]
      : []
  const isOfAny = action === 'identities' || point?.length === 0
  const constants = isOfAny ? [] : constantsOf(model.consts).filter(([name]) => names?.includes(name))
  const counting = [...size, ...own.filter(([, value]) => value && value !== '1'), ...constants]
  return counting.map(([name, value]) => `${withGreekSigns(name!)} = ${value}`)
}

/** The texts of an action in their order, their numbers read by one another; and what to say of that. */
export function settleOwn(model: VectorFieldModel, own?: OwnFields) {
  const typed: string[] = []
  own?.((text) => {
    typed.push(text)
    return text
  })
  return settleBeside(typed, model)
}

function refuseOthers(names: string[], letters: readonly string[], text: string, model: VectorFieldModel) {
  const constants = constantsOf(model.consts).map(([name]) => name)
  const stray = names.find((name) => !letters.includes(name) && !constants.includes(name))
  if (!stray) return
  const wanted = letters.length
    ? `solo puede depender de ${letters.join(' y ').replace('y y', 'e y')}`
    : 'tiene que ser un número'
  const isVariable = [...'xyztuvw', ...systemOf(model).coords].includes(stray)
  const advice = isVariable ? '' : ` Si «${stray}» es una constante, dale un valor en la pestaña Campo.`
  throw new Error(`Sobra «${stray}» en «${text}»: aquí ${wanted}.${advice}`)
}

function vectorRequestBase(model: VectorFieldModel, read: (text: string) => string): CasRequest {
  const formulas = shorthandsOf(model)
  const numbers = constantsOf(model.consts).filter(([name]) => !Object.hasOwn(formulas, name))
  const constants = numbers.map(([name, value]) => {
    if (!isName(name) || !value) throw new Error(`No entiendo la constante «${name}»: escribe k=1, q=2.`)
    return [name, read(value)]
  })
  const a = SYSTEMS[model.system].param && model.a.trim() ? read(model.a) : '1'
  const base = { op: 'vector', system: model.system, params: { a }, consts: Object.fromEntries(constants) }
  if (model.system !== 'custom') return base
  const { coords, h } = systemOf(model)
  if (!coords.every(isName)) throw new Error('Cada coordenada necesita un nombre, como u o theta.')
  const optional = (text: string) => text.trim() && read(text)
  const { toCart, fromCart } = model.custom
  return {
    ...base,
    coords,
    scale: h.map((text) => read(text)),
    toCart: toCart.map(optional),
    fromCart: fromCart.map(optional),
  }
}

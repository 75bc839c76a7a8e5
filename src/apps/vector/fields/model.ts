import { plainName } from '../../../engines/numeric/formula/parsing.ts'
import { type Formula, type Reading, readFormula } from '../../../engines/numeric/formula.ts'
import { refuseLetterE } from '../../../engines/text/constant-as-letter.ts'
import { guessTexts, settleText, shownMark } from '../../../engines/tree/number-marks.ts'
import { readTogether } from '../../../engines/tree/one-writer.ts'
import * as saved from '../../../kit/frames/schema.ts'
import { type CoordinateSystem, SYSTEM_IDS, SYSTEMS, type Triple } from './systems.ts'

export const MAX_TEXT = 1000

const field = {
  f: saved.text('r^2*sin(theta)*cos(phi)', MAX_TEXT),
  F: triple(['k*q/r^2', '0', '0']),
}

export const modelSchema = saved.record({
  system: saved.choice(SYSTEM_IDS, 'spherical'),
  kind: saved.choice(['vector', 'scalar']),
  ...field,
  /** What stood in the other systems, by their ids: it comes back with them, where nothing else was written. */
  left: saved.dictionary(field, SYSTEM_IDS.length),
  a: saved.text('1', MAX_TEXT),
  consts: saved.text('k=1, q=1', MAX_TEXT),
  /** Where the operators are evaluated, too; empty, nowhere. */
  point: saved.text('', MAX_TEXT),
  custom: {
    coords: triple(SYSTEMS.custom.coords),
    h: triple(SYSTEMS.custom.h),
    toCart: triple(['u*cos(v)', 'u*sin(v)', 'w']),
    fromCart: triple(['sqrt(x^2+y^2)', 'atan2(y, x)', 'z']),
  },
})
export type VectorFieldModel = saved.StateOf<typeof modelSchema>

/** What is to be drawn. */
export interface PlotRequest {
  title: string
  kind: VectorFieldModel['kind']
  /** A result of the engine, in its own writing; without it, the field of the model. */
  F?: string[]
}

/** A complete model from whatever was stored. */
export const initialModel = (stored: unknown): VectorFieldModel => modelSchema.restore(stored)

export function systemOf({ system, custom }: VectorFieldModel): CoordinateSystem {
  if (system !== 'custom') return SYSTEMS[system]
  const h = custom.h.map((text) => text.trim() || '1') as Triple
  return { ...SYSTEMS.custom, coords: custom.coords.map(plainName) as Triple, h }
}

/** The components that count: the plane has no third, whatever is stored. */
export const componentsOf = (model: VectorFieldModel) =>
  model.F.map((text, i) => (i < SYSTEMS[model.system].dims && text.trim()) || '0')

/** `k=1,5, q=2` as names and values. A comma parts them only before the next name; the value is '' where it lacks. */
export function constantsOf(text: string): [name: string, value: string][] {
  return text
    .split(/;|,(?=\s*(?:[^\s\d,=;][^\s,=;]*\s*=|$))/)
    .filter((entry) => entry.trim())
    .map((entry) => {
      const [name = '', ...value] = entry.split('=')
      return [plainName(name), value.join('=').trim()]
    })
}

export const isName = (text: string) => /^[A-Za-z]\w*$/.test(text) && text !== 'pi'

/**
 * The one reading of a text, for preview, request and script. The model's names stay whole and win over I, E, e or gamma;
 * any other letter is a constant without a value, and a shorthand its formula. Throws the sentence that says what is wrong.
 */
export function readField(text: string, model: VectorFieldModel): Formula {
  const formula = tryField(text, model)
  if (!formula.ok) throw new Error(`En «${text}»: ${formula.error}`)
  refuseLetterE(formula.casText, namesIn(formula))
  return formula
}

function tryField(text: string, model: VectorFieldModel): Reading {
  const formula = readAmongNames(text, model)
  if (!formula.ok) return formula
  const formulas = shorthandsOf(model)
  return namesIn(formula).some((name) => Object.hasOwn(formulas, name))
    ? readAmongNames(formula.graphTextWith(formulas), model, [])
    : formula
}

function readAmongNames(
  text: string,
  model: VectorFieldModel,
  written = /[.,]\d{3}/.test(text) ? readNumerals(model).written : undefined,
): Reading {
  const declared = [...systemOf(model).coords, ...constantsOf(model.consts).map(([name]) => name)]
  return readFormula(text, declared.filter(isName), { parameters: 'free', written })
}

/** What Constantes gives by the coordinates, as r = √(x² + y² + z²): it is no constant, but short for its formula. */
export function shorthandsOf(model: VectorFieldModel): Record<string, string> {
  const { coords, dims } = systemOf(model)
  const own = coords.slice(0, dims)
  const formulas = constantsOf(model.consts).flatMap(([name, value]) => {
    const formula = own.includes(name) ? undefined : readAmongNames(value, model)
    return formula?.ok && namesIn(formula).some((letter) => own.includes(letter))
      ? [[name, formula.graphText]]
      : []
  })
  return Object.fromEntries(formulas)
}

/** The numbers of the whole field tell how 1.500 is meant. */
function readNumerals(model: VectorFieldModel) {
  const constants = constantsOf(model.consts).map(([, value]) => value)
  const texts = [...(model.kind === 'scalar' ? [model.f] : componentsOf(model)), ...constants]
  return readTogether({ ...texts }, [])
}

/** Texts beside the field, such as a point, read as its numbers are, or else by one another; and what to say of them and of it. */
export function settleBeside(own: readonly string[], model: VectorFieldModel) {
  const { written, notes } = readNumerals(model)
  const beside = written.some(shownMark) ? written : own
  const readings = own.map((text) => settleText(text, beside))
  const guesses = readings.flatMap((reading) => reading.guesses)
  return { texts: readings.map(({ text }) => text), notes: new Set([...notes, ...guessTexts(guesses)]) }
}

/** What stands in the field and is neither a coordinate nor a constant with a value, as r does after a change to x, y, z. */
export function strayLetters(model: VectorFieldModel): string[] {
  const { coords, dims, param } = systemOf(model)
  const known = [...coords.slice(0, dims), ...constantsOf(model.consts).map(([name]) => name), param && 'a']
  const formulas = (model.kind === 'scalar' ? [model.f] : componentsOf(model)).map((text) =>
    tryField(text, model),
  )
  const names = formulas.flatMap((formula) => (formula.ok ? namesIn(formula) : []))
  return [...new Set(names)].filter((name) => !known.includes(name))
}

/** The field in another system. What is written in coordinates that the new one lacks means nothing there. */
export function movedTo(
  system: VectorFieldModel['system'],
  model: VectorFieldModel,
): Pick<VectorFieldModel, 'system' | 'f' | 'F'> {
  const moved = { ...model, system }
  const old = systemOf(model).coords
  const isLost = (kind: VectorFieldModel['kind']) =>
    strayLetters({ ...moved, kind }).some((name) => old.includes(name))
  return {
    system,
    f: isLost('scalar') ? '0' : model.f,
    F: isLost('vector') ? ['0', '0', '0'] : model.F,
  }
}

export const namesIn = ({ uses, params }: Formula) => [...uses, ...params]

function triple(defaults: Triple): saved.Schema<Triple> {
  const each = (stored: unknown[]) =>
    defaults.map((text, i) => saved.text(text, MAX_TEXT).restore(stored[i])) as Triple
  return new saved.Schema(
    () => each([]),
    (stored) => (Array.isArray(stored) ? each(stored) : undefined),
  )
}

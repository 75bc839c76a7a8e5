/*
 * Declares the state that the units app saves, with one branch for each of its four tabs, and the
 * limits on its size. The types of the state and of a history entry are derived from these
 * schemas, so a field is added here and its type follows. The tabs take their own branch, write
 * into it in place and then call persist.
 */
import { UNIT_FAMILIES } from '../../domain/quantities/units/families.ts'
import * as saved from '../../kit/frames/schema.ts'
import type { TgApi } from '../../kit/frames/tool-frame.ts'
import { CATEGORIES } from './constants.ts'

export const MAX_FAVORITES = 12
/**
 * The tab Calcular cuts both the saved history and the entries on screen to this number, so the
 * two have to go on sharing it.
 */
export const MAX_HISTORY = 40
/** Of a typed line. */
export const MAX_LENGTH = 1000

const family = saved.choice(
  UNIT_FAMILIES.map(({ id }) => id),
  'longitud',
)
const input = saved.required(saved.text(''))
/**
 * A choice of one name, so that kind tells the forms of an entry apart and narrows the type of the
 * rest.
 */
const kind = <Kind extends string>(name: Kind) => saved.required(saved.choice([name]))

/**
 * The log draws saved entries from these fields alone, without evaluating the input again. A
 * formula of '1' stands for no dimension, and the log then leaves the formula out.
 */
const entry = saved.either(
  { kind: kind('error'), input, error: '' },
  { kind: kind('check'), input, homogeneous: false, message: '', assumed: saved.list('', 50) },
  {
    kind: kind('value'),
    input,
    text: saved.required(''),
    latex: saved.required(''),
    simplified: saved.optional(''),
    natural: saved.optional(''),
    dimension: '',
    formula: '1',
    notes: saved.list('', 20),
  },
)
export type UnitsCalcEntry = saved.StateOf<typeof entry>

/**
 * In calc, ans stays null until a line gives a value, and it is kept apart from the history, so
 * that clearing the one does not lose the other.
 */
export const unitsSchema = saved.record({
  tab: saved.place(saved.choice(['convert', 'calc', 'const', 'dim'])),
  convert: {
    family,
    from: 'm',
    to: 'ft',
    value: saved.text('1', MAX_LENGTH),
    /** The units that were last chosen for the other magnitudes. */
    others: saved.view(saved.dictionary({ from: '', to: '' }, UNIT_FAMILIES.length)),
    favorites: saved.list(
      { family: saved.required(family), from: saved.required(''), to: saved.required('') },
      MAX_FAVORITES,
    ),
  },
  calc: {
    line: saved.draft(saved.text('', MAX_LENGTH)),
    history: saved.answer(saved.list(entry, MAX_HISTORY)),
    notation: saved.choice(['auto', 'sci', 'eng']),
    sig: saved.choice([6, 10, 15], 10),
    ans: saved.answer(saved.nullable({ value: saved.required(0), unit: saved.required('') })),
  },
  const: { query: '', cat: saved.choice(['', ...CATEGORIES]), exact: false },
  dim: {
    mode: saved.choice(['check', 'pi']),
    formula: saved.text('E = m*c^2', MAX_LENGTH),
    decl: saved.text('E: J; m: kg', MAX_LENGTH),
    piVars: saved.text('T: s; L: m; g: m/s^2; m: kg', MAX_LENGTH),
  },
})
export type UnitsState = saved.StateOf<typeof unitsSchema>
export type UnitsApi = TgApi<UnitsState>

/** Shows the tab Calcular and writes at its caret. A function is told what stands before the caret. */
export type InsertInCalc = (text: string | ((before: string) => string)) => void

/*
 * Declares everything that the app remembers between sessions, with its defaults and the values
 * that each choice admits. `mountFrame` opens the saved state with this schema and hands the live
 * record to the tabs. `createAnswer` also takes the defaults of a chemistry tool from it, as
 * examples for reading what was typed.
 */
import {
  ELEMENT_BLOCKS,
  ELEMENT_FAMILIES,
  STATES_OF_MATTER,
} from '../../domain/chemistry/elements/families.ts'
import { ELEMENT_PROPERTIES } from '../../domain/chemistry/elements/properties.ts'
import { PRESSURE_UNITS, TEMPERATURE_UNITS, VOLUME_UNITS } from '../../domain/chemistry/ideal-gas.ts'
import * as saved from '../../kit/frames/schema.ts'
import { reactionFields, withReactions } from './chemistry/reactions.ts'
import { CELL_TEXT_OPTIONS, COLOUR_OPTIONS } from './table/looks.ts'

/**
 * One list feeds both property choices and the keys of `limites`, so a new property reaches all of
 * them at once.
 */
const properties = ELEMENT_PROPERTIES.map(({ k }) => k)
/** One of a table's keys, or none. */
const filter = (table: object) => saved.choice(['', ...Object.keys(table)])

/**
 * The `after` steps reshape records that hold other fields. In `buscar`, a `bmin` of 10 and a
 * `bmax` of 50 with `prop` at `masa` become `limites.masa` with `desde` 10 and `hasta` 50. In
 * `ph`, a `K` moves to `Kb` for a weak base, with `Ka` emptied, and to `Ka` for any other type. In
 * `disoluciones`, each group of fields has its own names, so the modes don't overwrite one
 * another. `V1` and the volume of the gas start empty because a blank marks the unknown.
 */
export const periodicSchema = saved.record({
  tab: saved.place('tabla'),
  /** Whether the card explains each datum. */
  notas: true,
  tabla: {
    color: saved.choice(COLOUR_OPTIONS.map(([key]) => key)),
    escribe: saved.choice(CELL_TEXT_OPTIONS.map(([key]) => key)),
    marca: '',
    cursor: saved.view(saved.whole(1, 1, 118)),
    /** The side of a cell in pixels; null fits the table to its box. */
    zoom: saved.nullable(0),
  },
  elemento: { el: 'Fe' },
  propiedades: { prop: saved.choice(properties, 'electronegatividad'), hasta: '86', grupo: '', unir: true },
  comparar: { els: 'Na, K, Cl, F' },
  buscar: saved
    .record({
      fam: filter(ELEMENT_FAMILIES),
      bloque: filter(ELEMENT_BLOCKS),
      estado: filter(STATES_OF_MATTER),
      prop: saved.choice(['', ...properties]),
      /** By property; also what was written before one was chosen. */
      limites: Object.fromEntries(['', ...properties].map((key) => [key, { desde: '', hasta: '' }])),
    })
    .after(({ bmin, bmax, ...rest }) =>
      bmin === undefined ? rest : { ...rest, limites: { [String(rest.prop)]: { desde: bmin, hasta: bmax } } },
    ),
  quimica: {
    tool: saved.choice(['molar', 'balanceo', 'estequiometria', 'disoluciones', 'ph', 'gas']),
    molar: { f: 'CuSO4·5H2O' },
    balanceo: { eq: 'C3H8 + O2 -> CO2 + H2O' },
    estequiometria: saved
      .record({ f: 'H2O', v: '36', u: saved.choice(['g', 'mol', 'part']), ...reactionFields })
      .after(withReactions),
    disoluciones: {
      modo: saved.choice(['masa', 'prep', 'dil']),
      ...{ f: 'NaCl', g: '5.844', V: '250', gd: '', rho: '' },
      ...{ pf: 'NaOH', pM: '0.1', pV: '500' },
      ...{ C1: '2', V1: '', C2: '0.5', V2: '100' },
    },
    ph: saved
      .record({
        tipo: saved.choice(['acido-fuerte', 'base-fuerte', 'acido-debil', 'base-debil'], 'acido-debil'),
        C: '0.1',
        ...{ Ka: '1.8e-5', pKa: '', Kb: '', pKb: '' },
      })
      .after(({ K, pK, ...rest }) =>
        K === undefined
          ? rest
          : { ...rest, ...(rest.tipo === 'base-debil' ? { Ka: '', Kb: K, pKb: pK } : { Ka: K, pKa: pK }) },
      ),
    gas: {
      P: '1',
      V: '',
      n: '1',
      T: '273.15',
      uP: saved.choice(PRESSURE_UNITS),
      uV: saved.choice(VOLUME_UNITS),
      uT: saved.choice(TEMPERATURE_UNITS),
    },
  },
})

/**
 * Derived from the schema, so a field added there is typed here without a second declaration.
 */
export type PeriodicState = saved.StateOf<typeof periodicSchema>

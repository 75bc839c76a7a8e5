/*
 * Turns an element record into the card's groups of label, text and explanation, as plain data
 * without any DOM. Stored properties go through measured(), which formats them and changes the
 * explanation when the value is null; values worked out from others go through datum() with the
 * DEDUCED mark. Isotope tiles are put together by hand, because their text and mark depend on
 * abundance and half-life. No state is kept between calls.
 */
import { Atom, BookOpen, FlaskConical, Grid3x3, type IconNode, Radiation, Thermometer } from 'lucide'
import { electronConfiguration, valenceElectrons } from '../../../domain/chemistry/elements/configuration.ts'
import type { ElementRecord } from '../../../domain/chemistry/elements/elements.ts'
import { ELEMENT_FAMILIES, STATES_OF_MATTER } from '../../../domain/chemistry/elements/families.ts'
import { IsotopeTable, NATURAL_ISOTOPE_COUNTS } from '../../../domain/chemistry/elements/isotopes.ts'
import {
  formatElementProperty,
  oxidationStatesText,
  type PropertyKey,
  propertyByKey,
} from '../../../domain/chemistry/elements/properties.ts'
import { formatSignificant } from '../../../domain/chemistry/numbers.ts'
import { typicalIon } from '../../../domain/chemistry/typical-ion.ts'
import { superscriptNumber } from '../../../domain/quantities/dimensions.ts'

export interface CardDatum {
  rot: string
  txt: string
  nota: string
  /** Whether it is computed from other data. */
  dedu?: boolean
  /** `cur` takes a whole row. */
  clase?: 'ok' | 'warn' | 'cur'
}

export interface CardDataGroup {
  icono: IconNode
  titulo: string
  datos: CardDatum[]
}

/** What the card of an element tells, each datum with its explanation. */
export const cardSections = (element: ElementRecord): CardDataGroup[] => [
  { icono: Atom, titulo: 'El átomo', datos: atom(element) },
  { icono: FlaskConical, titulo: 'Cómo reacciona', datos: reactivity(element) },
  { icono: Thermometer, titulo: 'La sustancia', datos: substance(element) },
  { icono: Radiation, titulo: 'Isótopos', datos: isotopes(element) },
  { icono: Grid3x3, titulo: 'Su sitio en la tabla', datos: place(element) },
  { icono: BookOpen, titulo: 'Historia', datos: [discovery(element)] },
]

/** Why the two temperatures of an element are not what they seem. */
export const SUBLIMATION: Partial<Record<string, string>> = {
  C: 'A 1 atm el carbono sublima: pasa de sólido a gas, y solo funde a presión. Las dos temperaturas son muy inciertas.',
  As: 'A 1 atm el arsénico sublima a 887 K: pasa de sólido a gas, y solo funde a presión.',
}

/**
 * `more` is spread last, so it can replace the three fields before it as well as add marks.
 */
const datum = (rot: string, value: string | number, nota: string, more?: Partial<CardDatum>): CardDatum => ({
  rot,
  txt: String(value),
  nota,
  ...more,
})

/**
 * One object shared by many data; it is spread into each of them and so never changed.
 */
const DEDUCED = { dedu: true }

/**
 * The null test reads the record itself, while the text shown for a missing value is left to
 * formatElementProperty. The key has to be one that propertyByKey finds.
 */
const measured = (element: ElementRecord, key: PropertyKey, nota: string) =>
  datum(
    propertyByKey(key)!.rot,
    formatElementProperty(element, key),
    element[key] === null ? 'No hay un valor fiable para este elemento.' : nota,
  )

function atom(element: ElementRecord): CardDatum[] {
  const { z, masaEsIsotopo } = element
  const { texto, excepcion, madelung } = electronConfiguration(z)
  // Row z − 1 belongs to element z, and its first isotope is taken as the most abundant, or as the
  // most stable where masaEsIsotopo is set. A mass number of 56 with z = 26 gives 30 neutrons.
  const [massNumber] = IsotopeTable[z - 1]![0]!
  return [
    datum(
      'Configuración electrónica',
      texto,
      excepcion
        ? `Es una excepción. ${excepcion.motivo}. La regla de Madelung sola daría ${madelung}.`
        : 'Los subniveles se llenan de menor a mayor energía, en el orden de la regla de Madelung.',
      { ...DEDUCED, clase: 'cur' },
    ),
    datum('Protones', z, 'Es el número atómico, Z. El átomo neutro tiene otros tantos electrones.'),
    datum(
      'Neutrones',
      massNumber - z,
      `Los del isótopo más ${masaEsIsotopo ? 'estable' : 'abundante'}: A − Z = ${massNumber} − ${z}.`,
      DEDUCED,
    ),
    measured(
      element,
      'masa',
      masaEsIsotopo
        ? 'No tiene isótopo estable: es el número másico del más estable.'
        : 'La media de sus isótopos, pesada por su abundancia. Un mol pesa eso mismo en gramos.',
    ),
    measured(
      element,
      'radio',
      'La mitad de la distancia entre dos átomos iguales enlazados. Un picómetro es 10⁻¹² m.',
    ),
  ]
}

/**
 * The ion and its reason come from a single call, so they cannot disagree. The period number
 * stands in the valence text as the number of the level that is counted.
 */
function reactivity(element: ElementRecord): CardDatum[] {
  const { txt, porque } = typicalIon(element)
  return [
    datum('Ion típico', txt, porque, { ...DEDUCED, clase: 'cur' }),
    datum(
      'Electrones de valencia',
      valenceElectrons(element.z),
      `Los que hay en el nivel ${element.periodo}, el de su periodo.`,
      DEDUCED,
    ),
    datum(
      'Estados de oxidación',
      oxidationStatesText(element),
      'Los más habituales: la carga que tendría en sus compuestos si los enlaces fueran iónicos.',
    ),
    measured(
      element,
      'electronegatividad',
      'Cuánto tira de los electrones de un enlace. El flúor tiene el máximo, 3,98.',
    ),
    measured(element, 'ionizacion', 'Lo que cuesta arrancarle el primer electrón, por cada mol de átomos.'),
  ]
}

function substance(element: ElementRecord): CardDatum[] {
  const { estado, simbolo } = element
  // Undefined for every symbol but C and As, which leaves the usual explanations in place.
  const sublimes = SUBLIMATION[simbolo]
  // For an element that sublimes, both temperatures share one explanation, and a remark follows
  // each value: «a presión» for melting, «sublima» for boiling. The warning mark goes with it.
  const temperature = (key: PropertyKey, nota: string, remark: string): CardDatum => {
    // This local name hides the function datum() within the arrow, so the function cannot be
    // called in here.
    const datum = measured(element, key, sublimes ?? nota)
    return sublimes ? { ...datum, txt: `${datum.txt}, ${remark}`, clase: 'warn' } : datum
  }
  return [
    datum(
      'Estado a 25 °C',
      STATES_OF_MATTER[estado],
      estado === 'sintético'
        ? 'Solo se obtiene en reactores y aceleradores.'
        : 'El del elemento puro, a 1 atm.',
    ),
    measured(element, 'densidad', estado === 'gas' ? 'Medida a 0 °C y 1 atm.' : 'La del agua es 1 g/cm³.'),
    temperature('fusion', 'Por debajo de esta temperatura es sólido.', 'a presión'),
    temperature('ebullicion', 'Por encima de esta temperatura, a 1 atm, es un gas.', 'sublima'),
  ]
}

function isotopes({ z, simbolo }: ElementRecord): CardDatum[] {
  const listed = IsotopeTable[z - 1]!
  const tiles = listed.map(([massNumber, abundance, halfLife], at): CardDatum => {
    // Counts of 0 and 1 need words of their own. For z = 1, mass number 1 leaves 0, which is falsy
    // and gives «Sin neutrones», and mass number 2 gives «1 neutrón».
    const neutrons = massNumber - z === 1 ? '1 neutrón' : `${massNumber - z || 'Sin'} neutrones`
    // A null or zero abundance stays falsy and is filtered out below, so such an isotope shows
    // just its half-life or «estable».
    const share = abundance && `${formatSignificant(abundance, 6)} %`
    // A half-life outranks the place in the list: the first isotope is marked `ok` only when it
    // has none, and later ones without a half-life get no mark.
    return {
      rot: superscriptNumber(massNumber) + simbolo,
      txt: [share, halfLife ? `t½: ${halfLife}` : 'estable'].filter(Boolean).join(' · '),
      nota: [
        `${neutrons}.`,
        abundance && 'El porcentaje es su abundancia en la naturaleza.',
        halfLife && 'Es radiactivo: en el tiempo t½ se desintegra la mitad de sus núcleos.',
      ]
        .filter(Boolean)
        .join(' '),
      clase: halfLife ? 'warn' : at === 0 ? 'ok' : undefined,
    }
  })
  // Keyed by z itself, unlike IsotopeTable, which starts at 0. An entry here means that the list
  // leaves isotopes out, so one more tile gives the full count and the share of those shown.
  const natural = NATURAL_ISOTOPE_COUNTS[z]
  if (natural) {
    // Counts on an abundance for each isotope listed. The 5 in the text below is fixed, so an
    // element with an entry must list exactly five.
    const total = listed.reduce((sum, [, abundance]) => sum + abundance!, 0)
    const text = `5 de ${natural} isótopos naturales, que suman el ${formatSignificant(total)} %`
    tiles.push(datum('No están todos', text, 'Solo se muestran los cinco más abundantes.', DEDUCED))
  }
  return tiles
}

/**
 * A missing group is read as the f block, both in the dash that replaces the number and in the
 * explanation.
 */
function place({ familia, periodo, grupo, bloque }: ElementRecord): CardDatum[] {
  const { nombre, desc } = ELEMENT_FAMILIES[familia]
  return [
    datum('Familia', nombre, desc, { clase: 'cur' }),
    datum('Periodo', periodo, 'Su fila. Con cada periodo se empieza a llenar un nivel nuevo.'),
    datum(
      'Grupo',
      grupo ?? '— (bloque f)',
      grupo
        ? 'Su columna. Los de un mismo grupo suelen reaccionar de forma parecida.'
        : 'Los lantánidos y los actínidos se dibujan aparte, sin número de grupo.',
    ),
    datum('Bloque', bloque, 'El tipo de subnivel que se va llenando en esa zona de la tabla.'),
  ]
}

/**
 * Negative years are those before our era. A null year compares as 0 and takes the second text,
 * which measured() then replaces with its own note on missing values.
 */
const discovery = (element: ElementRecord) =>
  measured(
    element,
    'anio',
    element.anio! < 0
      ? 'Se conoce desde la Antigüedad: la fecha, aproximada, es la de los restos más antiguos.'
      : 'El año en que se identificó, se aisló o se fabricó por primera vez.',
  )

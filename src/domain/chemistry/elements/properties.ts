/*
 * Describes the numeric properties of the elements and turns their values into text and into steps
 * of a colour scale. The descriptor table supplies the units and scale options, which the
 * formatter and the colour step look up by key. The least and greatest values come from the
 * elements that have one, and over the whole table they form the range that the colour step takes.
 * That range must be of the same property as the value, since nothing ties the two together. No
 * state is kept between calls.
 */
import { formatSignificant } from '../numbers.ts'
import { ELEMENTS, type ElementRecord } from './elements.ts'

/**
 * Each key is also the name of a field of ElementRecord, read directly as element[key]. A new key
 * needs that field and a descriptor in ELEMENT_PROPERTIES, because the lookups below assert that
 * one is found.
 */
export type PropertyKey =
  'masa' | 'electronegatividad' | 'radio' | 'ionizacion' | 'fusion' | 'ebullicion' | 'densidad' | 'anio'

export interface PropertyDescriptor {
  k: PropertyKey
  rot: string
  uni: string
  /** What it is and how it goes through the table. */
  desc: string
  /** Whether its colour scale is logarithmic. */
  log?: boolean
  /** Where its colour scale starts; what is smaller takes the first colour. */
  desde?: number
}

export const ELEMENT_PROPERTIES: readonly PropertyDescriptor[] = [
  {
    k: 'masa',
    rot: 'Masa atómica',
    uni: 'u',
    desc: 'La media de las masas de sus isótopos, pesada por su abundancia. Crece con Z salvo en unas pocas parejas (Ar y K, Co y Ni, Te e I): por eso la tabla se ordena por Z y no por masa.',
  },
  {
    k: 'electronegatividad',
    rot: 'Electronegatividad',
    uni: '',
    desc: 'Cuánto tira un átomo de los electrones de un enlace (escala de Pauling). En general sube hacia la derecha y hacia arriba, hasta el flúor.',
  },
  {
    k: 'radio',
    rot: 'Radio covalente',
    uni: 'pm',
    desc: 'La mitad de la distancia entre dos átomos iguales enlazados. En general se encoge a lo largo de un periodo, porque el núcleo tira más, y da un salto al empezar una capa nueva.',
  },
  {
    k: 'ionizacion',
    rot: '1.ª energía de ionización',
    uni: 'kJ/mol',
    desc: 'Lo que cuesta arrancar el primer electrón a un mol de átomos en estado gaseoso. Los picos son los gases nobles y los valles, los alcalinos.',
  },
  {
    k: 'fusion',
    rot: 'Punto de fusión',
    uni: 'K',
    desc: 'La temperatura a la que el sólido se hace líquido. Es alta en las redes covalentes y en el centro del bloque d, y muy baja donde solo hay moléculas o átomos sueltos.',
  },
  {
    k: 'ebullicion',
    rot: 'Punto de ebullición',
    uni: 'K',
    desc: 'La temperatura a la que el líquido hierve a 1 atm. Mide lo que cuesta separar del todo sus átomos o moléculas: casi nada en el helio, muchísimo en el wolframio y el renio.',
  },
  {
    k: 'densidad',
    rot: 'Densidad',
    uni: 'g/cm³',
    desc: 'La masa de un centímetro cúbico; en los gases, a 0 °C y 1 atm. Es máxima en el osmio y el iridio, de átomos pesados, pequeños y muy apretados.',
    log: true,
  },
  {
    k: 'anio',
    rot: 'Año de descubrimiento',
    uni: '',
    desc: 'Los años negativos, aproximados, son de antes de nuestra era. Los demás llegaron por oleadas: con la electrólisis, el espectroscopio, la radiactividad y los aceleradores.',
    desde: 1650,
  },
]

/**
 * Takes any string and gives undefined when no property has that key. For a PropertyKey there is a
 * descriptor, which is what the `!` after the calls below relies on.
 */
export const propertyByKey = (key: string) => ELEMENT_PROPERTIES.find(({ k }) => k === key)

/**
 * An empty unit leaves the number alone, with no space behind it, as for electronegativity.
 */
export const withUnit = (number: string, { uni }: PropertyDescriptor) => (uni ? `${number} ${uni}` : number)

export function formatElementProperty(element: ElementRecord, key: PropertyKey): string {
  const value = element[key]
  // Compared with null and not by truthiness, so that a value of 0 would still be written.
  if (value === null) return '—'
  // Years skip the rounding to significant digits. A negative one loses its sign to the wording:
  // -750 gives «hacia el 750 a. C.».
  if (key === 'anio') return value < 0 ? `hacia el ${-value} a. C.` : String(value)
  if (key === 'fusion' || key === 'ebullicion') {
    // The value is in kelvin, and each scale is rounded on its own: 1000 K goes with 726.85 °C.
    return `${formatSignificant(value)} K (${formatSignificant(value - 273.15)} °C)`
  }
  // Masses need the six digits: at four, 15.999 would be rounded to 16.
  return withUnit(formatSignificant(value, key === 'masa' ? 6 : 4), propertyByKey(key)!)
}

/**
 * Only positive states need a plus sign added. An empty list joins to an empty text, which becomes
 * the dash.
 */
export const oxidationStatesText = ({ oxidacion }: ElementRecord) =>
  oxidacion.map((state) => (state > 0 ? `+${state}` : formatSignificant(state))).join(', ') || '—'

/** Of the elements that have a value, the first with the least and the first with the greatest. */
export function extremes(elements: readonly ElementRecord[], key: PropertyKey) {
  const measured = elements.filter((element) => element[key] !== null)
  // The sign lets one comparison serve both ends: with -1, a 3 after a 5 gives -1 · (3 − 5) = 2,
  // so the 3 wins. The strict > keeps the earlier element in a tie. Without a starting value,
  // reduce throws if no element has the property.
  const first = (sign: number) =>
    measured.reduce((best, next) => (sign * (next[key]! - best[key]!) > 0 ? next : best))
  return { least: first(-1), greatest: first(1), n: measured.length }
}

export interface PropertyRange {
  min: number
  max: number
  /** How many elements have a value. */
  n: number
}

export function propertyRange(key: PropertyKey): PropertyRange {
  const { least, greatest, n } = extremes(ELEMENTS, key)
  return { min: least[key]!, max: greatest[key]!, n }
}

/** Which of six equal stretches of the property's colour scale a value falls in, from 0. */
export function heatStep(value: number | null, key: PropertyKey, { min, max }: PropertyRange): number | null {
  // Null stays apart from step 0, so a missing value is not coloured as a low one.
  if (value === null) return null
  const { log, desde = min } = propertyByKey(key)!
  // On a logarithmic scale equal ratios, not equal differences, take equal stretches. It needs
  // values above 0.
  const scale = log ? Math.log : Number
  // The scale starts at `desde` only if the data go below it; otherwise it starts at the smallest
  // value.
  const low = scale(Math.max(min, desde))
  // From 1650 to 2010, the year 1800 gives 6 · 150 / 360 = 2.5, so step 2. The clamp puts earlier
  // years in step 0, and the maximum, which comes to 6, in step 5.
  return Math.min(5, Math.max(0, Math.floor((6 * (scale(value) - low)) / (scale(max) - low))))
}

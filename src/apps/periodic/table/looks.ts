/*
 * Decides how the cells of the table look: their colour and their two lines of text. `colouringBy`
 * turns a chosen key into a `Colouring`, a graded scale for a numeric property or a set of
 * categories otherwise. Cells and legend get their colour names from the same functions and are
 * painted by the same `paint`, so they agree. The text is chosen apart from the colour, except
 * that `cellLines` shows the coloured property under the symbol.
 */
import { valenceElectrons } from '../../../domain/chemistry/elements/configuration.ts'
import type { ElementRecord } from '../../../domain/chemistry/elements/elements.ts'
import {
  ELEMENT_BLOCKS,
  ELEMENT_FAMILIES,
  STATES_OF_MATTER,
} from '../../../domain/chemistry/elements/families.ts'
import {
  ELEMENT_PROPERTIES,
  heatStep,
  type PropertyDescriptor,
  propertyByKey,
  propertyRange,
  withUnit,
} from '../../../domain/chemistry/elements/properties.ts'
import { formatSignificant } from '../../../domain/chemistry/numbers.ts'
import { normalizeSearchText } from '../../../domain/quantities/search-text.ts'
import { type Option, optionsOf } from '../../../kit/frames/controls.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'

/**
 * Every key here has to be one that `colouringBy` understands: a key of `CATEGORIES` or that of a
 * property.
 */
export const COLOUR_OPTIONS: readonly Option[] = [
  ['familia', 'Familia'],
  ['estado', 'Estado a 25 °C'],
  ['bloque', 'Bloque'],
  ...ELEMENT_PROPERTIES.map(({ k, rot }): Option => [k, rot]),
]

export const CELL_TEXT_OPTIONS = optionsOf({
  simbolo: 'Símbolo',
  z: 'Número atómico',
  masa: 'Masa',
  nombre: 'Nombre',
  valencia: 'Electrones de valencia',
})

export type CellText = (typeof CELL_TEXT_OPTIONS)[number][0]

/** A way of colouring the table. A colour is the name of a style property without its `--pt-`. */
export interface Colouring {
  /** What a scale of colours shows; none for categories. */
  property?: PropertyDescriptor
  colourOf(element: ElementRecord): string
  legend: HTMLElement[]
}

export function colouringBy(key: string): Colouring {
  const property = propertyByKey(key)
  // Properties are tried first; whatever is left must be a key of `CATEGORIES`, since the cast
  // below checks nothing.
  if (property) return heatColouring(property)
  const field = key as keyof typeof CATEGORIES
  // Blocks get a prefix, so a value `d` gives `blq-d`; the names of families and states are
  // normalised instead.
  const colour = (value: string) => (field === 'bloque' ? `blq-${value}` : normalizeSearchText(value))
  return {
    colourOf: (element) => colour(element[field]),
    legend: CATEGORIES[field].map(([value, label]) => h('span', {}, swatch(colour(value)), label)),
  }
}

/**
 * The name `esc3` ends up as `data-colour="esc3"` and as `--fill: var(--pt-esc3)`, so the styles
 * must define `--pt-esc3`. The element is returned so that `swatch` can make and paint one in a
 * single expression.
 */
export function paint<El extends HTMLElement>(el: El, colour: string): El {
  el.dataset.colour = colour
  el.style.setProperty('--fill', `var(--pt-${colour})`)
  return el
}

/** The large line of a cell and the small one under it. */
export function cellLines(
  element: ElementRecord,
  text: CellText,
  property?: PropertyDescriptor,
): [string, string] {
  const { z, simbolo, nombre } = element
  const masa = formatSignificant(element.masa)
  // Any other text takes the large line, and the symbol moves to the small one so that the element
  // can still be recognised.
  if (text !== 'simbolo') return [String({ z, masa, nombre, valencia: valenceElectrons(z) }[text]), simbolo]
  // The mass is the small line by default. Colouring by mass ends here too, which keeps its
  // rounding the same as without a property.
  if (!property || property.k === 'masa') return [simbolo, masa]
  // A year is not rounded.
  return [simbolo, formatSignificant(element[property.k], property.k === 'anio' ? 4 : 3)]
}

/**
 * The keys are also names of fields of an element, which `colourOf` reads with them. Families are
 * records with a name, while the other two tables already map a key to its label.
 */
const CATEGORIES = {
  familia: Object.entries(ELEMENT_FAMILIES).map(([key, { nombre }]): Option => [key, nombre]),
  estado: Object.entries(STATES_OF_MATTER),
  bloque: Object.entries(ELEMENT_BLOCKS),
}

const swatch = (colour: string) => paint(h('i'), colour)

function heatColouring(property: PropertyDescriptor): Colouring {
  // Where `desde` is set, lower values share the first step, so the legend starts at the larger of
  // the two: with a minimum of 10 and a `desde` of 50, it reads 50.
  const { k, log, desde } = property
  const range = propertyRange(k)
  // Four digits leave a year whole at the ends of the scale.
  const end = (value: number) => withUnit(formatSignificant(value, 4), property)
  // Conditions that don't hold leave `false` or `undefined` in the list, and the legend filters
  // them out before joining.
  const notes = [
    `${range.n} con dato`,
    log && 'escala logarítmica',
    desde && `antes de ${desde}, primer tramo`,
  ]
  return {
    property,
    colourOf(element) {
      // A missing datum gives `null`, which has to be told apart from step 0, the lowest colour; a
      // plain truth test would confuse them.
      const step = heatStep(element[k], k, range)
      return step === null ? 'sindato' : `esc${step}`
    },
    legend: [
      h(
        'span',
        {},
        end(Math.max(range.min, desde ?? range.min)),
        [0, 1, 2, 3, 4, 5].map((step) => swatch(`esc${step}`)),
        end(range.max),
      ),
      h('span', {}, swatch('sindato'), 'sin dato'),
      h('span', {}, notes.filter(Boolean).join(' · ')),
    ],
  }
}

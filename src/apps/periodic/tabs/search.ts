/*
 * Filters the table of elements by family, block, state and a range of one property, and lists
 * those that pass. The controls are bound to the filters in the tab's state, and `compute` reads
 * these afresh on each run: it settles the two bounds, filters, and hands tiles, table and notes
 * to `showResult`. Each property has its own pair of bounds, with one more pair under the empty
 * key for when none is chosen. Code that writes the filters directly has to call `sync` so that
 * the controls follow.
 */
import { ELEMENTS, type ElementRecord } from '../../../domain/chemistry/elements/elements.ts'
import {
  ELEMENT_BLOCKS,
  ELEMENT_FAMILIES,
  STATES_OF_MATTER,
} from '../../../domain/chemistry/elements/families.ts'
import {
  extremes,
  formatElementProperty,
  type PropertyKey,
  propertyByKey,
} from '../../../domain/chemistry/elements/properties.ts'
import { formatSignificant, readOptional, settledOrTyped } from '../../../domain/chemistry/numbers.ts'
import { guessTexts, settleText } from '../../../engines/tree/number-marks.ts'
import type { Option } from '../../../kit/frames/controls.ts'
import { tgNote } from '../../../kit/frames/tool-parts.ts'
import { cycleSelect, isTextField } from '../../../kit/keys.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import {
  bindControls,
  controlBar,
  fieldsOfChoice,
  PROPERTY_OPTIONS,
  periodicField,
  plainOptions,
  scrollByKey,
  verticalStep,
  walkSideways,
} from '../controls.ts'
import type { PeriodicTab, PeriodicTabContext } from '../frame.ts'
import { buildDataTable, resultTiles, showResult, type Tile } from '../results.ts'
import type { PeriodicState } from '../state.ts'

/** The elements that pass some filters. */
export function createSearchTab({ state, persist, abreFicha }: PeriodicTabContext): PeriodicTab {
  const filters = state.buscar
  const { select, sync } = bindControls(filters, compute)
  const families = Object.entries(ELEMENT_FAMILIES).map(([key, { nombre }]): Option => [key, nombre])
  const family = select('fam', 'Familia', [['', 'todas'], ...families])
  const block = select('bloque', 'Bloque', [['', 'todos'], ...plainOptions(Object.keys(ELEMENT_BLOCKS))])
  const matter = select('estado', 'Estado a 25 °C', [['', 'todos'], ...Object.entries(STATES_OF_MATTER)])
  const property = select('prop', 'Propiedad', [['', 'ninguna'], ...PROPERTY_OPTIONS])
  const lists = [family, block, matter, property]
  /** By property: masses from 10 to 50 are no electronegativities. */
  const limits = Object.fromEntries(
    Object.entries(filters.limites).map(([key, own]) => {
      // This `sync` covers only the two bounds of one property and hides the outer one, which
      // covers the four lists.
      const { number, sync } = bindControls(own, compute)
      const controls = [number('desde', 'Desde', 'mínimo'), number('hasta', 'Hasta', 'máximo')]
      const fields = controls.map((control) =>
        periodicField(control.ariaLabel!.toLowerCase(), control, 'short'),
      )
      return [key, { own, sync, controls, fields }]
    }),
  )
  const bar = controlBar(
    periodicField('familia', family),
    periodicField('bloque', block, 'short'),
    periodicField('estado a 25 °C', matter),
    periodicField('propiedad', property),
  )
  const showLimits = fieldsOfChoice(bar)
  const output = h('.tg-out')

  function compute() {
    const { prop } = filters
    // Runs before the fields are swapped and the range is read, so both already find the bounds
    // under the chosen property.
    if (prop) takeEarlyLimits(prop)
    showLimits(limits[prop]!.fields)
    showResult(output, () => {
      // Reading and filtering happen inside the callback, so an error thrown by `passing` reaches
      // `showResult` first.
      const { doubts, ...range } = readRange(filters)
      const found = passing(filters, range)
      const hint = found.length ? 'Haz clic en una fila y sale la ficha de ese elemento. ' : ''
      return [
        resultTiles([
          ['salen', found.length, found.length ? 'ok' : 'warn'],
          ...(prop && found.length ? extremeTiles(found, prop) : []),
        ]),
        doubts.length > 0 && tgNote(doubts.join(' ')),
        found.length
          ? buildDataTable(
              ['Z', 'símbolo', 'nombre', 'familia', 'bloque', 'estado', propertyByKey(prop)?.rot ?? 'masa'],
              found.map((element) => rowOf(element, prop || 'masa')),
              (row) => found[row],
              abreFicha,
            )
          : tgNote(
              'Con esos filtros no sale ningún elemento. Afloja alguno: quizá el rango sea muy estrecho, o la propiedad no esté medida en esa familia.',
            ),
        tgNote(
          `${hint}Los elementos sin dato en la propiedad elegida se quedan fuera de la lista: no se cuentan como cero. De los transactínidos (Z > 103) apenas hay medidas.`,
        ),
      ]
    })
  }
  // The first run has to wait until here: `compute` uses `limits`, `showLimits` and `output`,
  // which are constants set above.
  compute()

  /** What was written before a property was chosen is meant for the first one. */
  function takeEarlyLimits(prop: string) {
    const [early, first] = [limits['']!, limits[prop]!]
    for (const side of ['desde', 'hasta'] as const) {
      // A blank side leaves the property's own bound alone. With "10" written in «desde» and
      // nothing in «hasta», choosing a property sets its «desde» to "10" and keeps its old
      // «hasta». The early side is then emptied, so that it moves only once.
      if (!early.own[side]) continue
      first.own[side] = early.own[side]
      early.own[side] = ''
    }
    for (const { sync } of [early, first]) sync()
  }

  /** All in one step. */
  function clearFilters() {
    // The fields are overwritten in place, because the controls are bound to this very object.
    Object.assign(filters, { fam: '', bloque: '', estado: '', prop: '' })
    sync()
    // Clears the bounds of all the properties, also of those whose fields are not on show;
    // otherwise an old range would return with its property.
    for (const { own, sync } of Object.values(limits)) {
      Object.assign(own, { desde: '', hasta: '' })
      sync()
    }
    compute()
    persist()
  }

  return {
    el: h('div', {}, bar, output),
    entries: () => [{ label: 'Quitar todos los filtros', run: clearFilters }],
    onKey(key, pane) {
      if (key.action === 'enter') {
        output.scrollIntoView()
        return true
      }
      // Only the bounds of the current property join the walk, after the four lists.
      if (!verticalStep(key)) return walkSideways([...lists, ...limits[filters.prop]!.controls], key)
      // Up and down have no choice to change in a text field, so there they scroll the pane.
      if (isTextField(document.activeElement)) return scrollByKey(pane, key)
      // With the focus elsewhere, the family list takes it, and the same key press already changes
      // its choice.
      const list = lists.find((one) => one === document.activeElement) ?? family
      list.focus()
      cycleSelect(list, verticalStep(key))
      return true
    },
  }
}

/**
 * Null means no bound on that side; 0 is a real bound.
 */
type Bounds = Record<'low' | 'high', number | null>

/** The bounds of the property. Where its values reach thousands, as those in kelvins do, 1.500 is one of them. */
function readRange({ prop, limites }: PeriodicState['buscar']) {
  const { desde, hasta } = limites[prop]!
  const { uni = '' } = propertyByKey(prop) ?? {}
  // The whole table decides, not the elements that pass the other filters, so a text is read the
  // same way whatever else is chosen. A greatest value of 294 gives false, one of 1000 gives true.
  const areWhole = prop !== '' && extremes(ELEMENTS, prop).greatest[prop]! >= 1000
  const written = [desde, hasta]
  // Each bound is settled with both texts at hand, not by itself alone.
  const settled = written.map((text) => settleText(text, written, { areWhole }))
  return {
    low: readOptional(settledOrTyped(settled[0]!.text, desde), 'Desde', uni),
    high: readOptional(settledOrTyped(settled[1]!.text, hasta), 'Hasta', uni),
    doubts: guessTexts(settled.flatMap(({ guesses }) => guesses)),
  }
}

function passing(
  { fam, bloque, estado, prop }: PeriodicState['buscar'],
  { low, high }: Bounds,
): ElementRecord[] {
  // Equal bounds are allowed and keep just the elements with that exact value.
  if (low !== null && high !== null && low > high) {
    throw new Error(`El «desde» (${low}) es mayor que el «hasta» (${high}): están al revés.`)
  }
  // `??` skips only null, so a lone bound of 0 also counts as a range here.
  if (!prop && (low ?? high) !== null) {
    throw new Error('Has puesto un rango pero no has elegido la propiedad. Elige una en «propiedad».')
  }
  // A missing bound is replaced by the value itself, which makes its comparison true: with no low,
  // a high of 50 and a value of 12, it checks 12 >= 12 and 12 <= 50. A null value fails even
  // without bounds, so choosing a property is enough to drop the elements that lack it.
  const isWithin = (value: number | null) =>
    value !== null && value >= (low ?? value) && value <= (high ?? value)
  return ELEMENTS.filter(
    (element) =>
      (!fam || element.familia === fam) &&
      (!bloque || element.bloque === bloque) &&
      (!estado || element.estado === estado) &&
      (!prop || isWithin(element[prop])),
  )
}

/**
 * Called only with a property chosen and at least one element found; `passing` has by then dropped
 * the null values.
 */
function extremeTiles(elements: ElementRecord[], key: PropertyKey): Tile[] {
  const { least, greatest } = extremes(elements, key)
  const named = (element: ElementRecord) => `${element.simbolo} = ${formatSignificant(element[key])}`
  return [
    ['menor', named(least)],
    ['mayor', named(greatest)],
  ]
}

/**
 * The cells follow the order of the headings in `compute`, so the two must change together.
 */
function rowOf(element: ElementRecord, key: PropertyKey) {
  const { z, simbolo, nombre, familia, bloque, estado } = element
  return [
    z,
    simbolo,
    nombre,
    ELEMENT_FAMILIES[familia].nombre,
    bloque,
    estado,
    formatElementProperty(element, key),
  ]
}

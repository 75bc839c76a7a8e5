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
import { listed } from '../../../engines/text/values-told.ts'
import { counted } from '../../../engines/text/wording.ts'
import { guessTexts, settleText } from '../../../engines/tree/number-marks.ts'
import { belongsTo } from '../../../kit/frames/belonging.ts'
import type { Option } from '../../../kit/frames/controls.ts'
import { optional } from '../../../kit/frames/optional.ts'
import { tgNote } from '../../../kit/frames/tool-parts.ts'
import { cycleSelect, isTextField } from '../../../kit/keys.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import {
  bindControls,
  controlBar,
  PROPERTY_OPTIONS,
  periodicField,
  plainOptions,
  scrollByKey,
  setControl,
  verticalStep,
  walkSideways,
} from '../controls.ts'
import type { PeriodicTab, PeriodicTabContext } from '../frame.ts'
import { buildDataTable, resultTiles, showResult, type Tile } from '../results.ts'
import type { PeriodicState } from '../state.ts'

/** The elements that pass some filters. */
export function createSearchTab({ state: { buscar: filters }, abreFicha }: PeriodicTabContext): PeriodicTab {
  const { select, number } = bindControls(filters, compute)
  const families = Object.entries(ELEMENT_FAMILIES).map(([key, { nombre }]): Option => [key, nombre])
  const family = select('fam', 'Familia', [['', 'todas'], ...families])
  const block = select('bloque', 'Bloque', [['', 'todos'], ...plainOptions(Object.keys(ELEMENT_BLOCKS))])
  const matter = select('estado', 'Estado a 25 °C', [['', 'todos'], ...Object.entries(STATES_OF_MATTER)])
  const property = select('prop', 'Propiedad', [['', 'ninguna'], ...PROPERTY_OPTIONS])
  const [from, to] = [number('bmin', 'Desde', 'mínimo'), number('bmax', 'Hasta', 'máximo')]
  for (const bound of [from, to]) belongsTo(bound, property)
  const lists = { fam: family, bloque: block, estado: matter, prop: property }
  const controls = [...Object.values(lists), from, to]
  for (const filter of controls) optional(filter)
  const output = h('.tg-out')
  /** The filters in the order in which they were written. A bound is part of its property. */
  let written = Object.keys(lists) as (keyof typeof lists)[]

  function noteWriting({ target }: Event) {
    const filter = written.find((key) => lists[key] === target) ?? 'prop'
    written = [...written.filter((other) => other !== filter), filter]
  }

  /** Where nothing passes them all, the filters of the last search may be left: those written last count without the oldest. */
  function search(range: Bounds) {
    const chosen = written.filter((key) => filters[key])
    const all = { found: passing(filters, range), prop: filters.prop, without: '' }
    for (let count = 1; !all.found.length && count < chosen.length; count++) {
      const oldest = chosen.slice(0, count)
      const rest = { ...filters, ...Object.fromEntries(oldest.map((key) => [key, ''])) }
      const found = passing(rest, rest.prop ? range : { low: null, high: null })
      const names = oldest.map((key) => `«${lists[key].ariaLabel}: ${lists[key].selectedOptions[0]!.text}»`)
      if (found.length) return { found, prop: rest.prop, without: listed(names) }
    }
    return all
  }

  function compute() {
    showResult(output, () => {
      const { doubts, ...range } = readRange(filters)
      const { found, prop, without } = search(range)
      const hint = found.length ? 'Haz clic en una fila y sale la ficha de ese elemento. ' : ''
      return [
        resultTiles([
          ['salen', without ? 0 : found.length, found.length && !without ? 'ok' : 'warn'],
          ...(prop && found.length && !without ? extremeTiles(found, prop) : []),
        ]),
        without &&
          tgNote(`Ningún elemento cumple todo. Sin ${without}, ${counted(found.length, 'elemento')}:`),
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
  compute()

  const bar = controlBar(
    periodicField('familia', family),
    periodicField('bloque', block, 'short'),
    periodicField('estado a 25 °C', matter),
    periodicField('propiedad', property),
    periodicField('desde', from, 'short'),
    periodicField('hasta', to, 'short'),
  )
  for (const type of ['input', 'change']) bar.addEventListener(type, noteWriting, true)

  function clearFilters() {
    for (const control of controls) if (control.value) setControl(control, '')
  }

  return {
    el: h('div', {}, bar, output),
    entries: () => [{ label: 'Quitar todos los filtros', run: clearFilters }],
    onKey(key, pane) {
      if (key.action === 'enter') {
        output.scrollIntoView()
        return true
      }
      if (!verticalStep(key)) return walkSideways(controls, key)
      if (isTextField(document.activeElement)) return scrollByKey(pane, key)
      const list = Object.values(lists).find((one) => one === document.activeElement) ?? family
      list.focus()
      cycleSelect(list, verticalStep(key))
      return true
    },
  }
}

type Bounds = Record<'low' | 'high', number | null>

/** The bounds of the property. Where its values reach thousands, as those in kelvins do, 1.500 is one of them. */
function readRange({ prop, bmin, bmax }: PeriodicState['buscar']) {
  const { uni = '' } = propertyByKey(prop) ?? {}
  const areWhole = prop !== '' && extremes(ELEMENTS, prop).greatest[prop]! >= 1000
  const written = [bmin, bmax]
  const settled = written.map((text) => settleText(text, written, { areWhole }))
  return {
    low: readOptional(settledOrTyped(settled[0]!.text, bmin), 'Desde', uni),
    high: readOptional(settledOrTyped(settled[1]!.text, bmax), 'Hasta', uni),
    doubts: guessTexts(settled.flatMap(({ guesses }) => guesses)),
  }
}

function passing(
  { fam, bloque, estado, prop }: PeriodicState['buscar'],
  { low, high }: Bounds,
): ElementRecord[] {
  if (low !== null && high !== null && low > high) {
    throw new Error(`El «desde» (${low}) es mayor que el «hasta» (${high}): están al revés.`)
  }
  if (!prop && (low ?? high) !== null) {
    throw new Error('Has puesto un rango pero no has elegido la propiedad. Elige una en «propiedad».')
  }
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

function extremeTiles(elements: ElementRecord[], key: PropertyKey): Tile[] {
  const { least, greatest } = extremes(elements, key)
  const named = (element: ElementRecord) => `${element.simbolo} = ${formatSignificant(element[key])}`
  return [
    ['menor', named(least)],
    ['mayor', named(greatest)],
  ]
}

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

/*
 * Compares one to four elements in a table with a column for each, followed by remarks on how they
 * would bond and what they share. Compute runs at the start and when the field changes: it parses
 * the text, reads the rows of ROWS for the chosen elements and passes the blocks to showResult.
 * The parser reports bad input by throwing, inside the callback that showResult receives.
 */
import { electronConfiguration, valenceElectrons } from '../../../domain/chemistry/elements/configuration.ts'
import type { ElementRecord } from '../../../domain/chemistry/elements/elements.ts'
import { ELEMENT_FAMILIES } from '../../../domain/chemistry/elements/families.ts'
import {
  formatElementProperty,
  oxidationStatesText,
  type PropertyKey,
} from '../../../domain/chemistry/elements/properties.ts'
import { findElement } from '../../../domain/chemistry/elements/search.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { tgNote } from '../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { bindControls, controlBar, periodicField, scrollByKey } from '../controls.ts'
import type { PeriodicTab, PeriodicTabContext } from '../frame.ts'
import { buildDataTable, explainedSteps, resultTiles, showResult } from '../results.ts'
import { observationsOn } from './observations.ts'

/** Up to four elements side by side. */
export function createCompareTab({ state, abreFicha }: PeriodicTabContext): PeriodicTab {
  const input = unsaid(
    bindControls(state.comparar, compute).text('els', 'Elementos separados por comas', 'Na, K, Cl, F'),
  )
  const output = h('.tg-out')

  function compute() {
    showResult(output, () => {
      const elements = readElements(state.comparar.els)
      const observations = observationsOn(elements)
      // Column 0 holds the labels, so a cell belongs to the element one place before its column:
      // column 2 is elements[1], and a label maps to undefined.
      const table = buildDataTable(
        ['propiedad', ...elements.map(({ simbolo }) => simbolo)],
        ROWS.map(([label, read]) => [label, ...elements.map(read)]),
        (_, column) => elements[column - 1],
        abreFicha,
      )
      table.classList.add('pt-prose')
      return [
        resultTiles(elements.map(({ simbolo, nombre }) => [simbolo, nombre])),
        table,
        observations.length > 0 && explainedSteps(observations),
        tgNote(
          elements.length === 1
            ? 'Con un solo elemento no hay nada que comparar: escribe al menos dos, separados por comas.'
            : 'Haz clic en cualquier casilla de una columna y sale la ficha completa de ese elemento.',
        ),
      ]
    })
  }
  compute()

  return {
    el: h(
      'div',
      {},
      controlBar(periodicField('elementos (hasta cuatro, separados por comas)', input, 'full')),
      output,
    ),
    // Enter counts as used although it does nothing here, since the results already follow the
    // field.
    onKey: (key, pane) => key.action === 'enter' || scrollByKey(pane, key),
  }
}

function readElements(text: string): ElementRecord[] {
  // Splits at commas, semicolons and the words «y» or «e» between spaces, so «Na, K; Cl y F» gives
  // four pieces. The spaces keep names that contain those letters whole. Blank pieces are dropped,
  // which makes a trailing comma harmless.
  const pieces = text.split(/[,;]|\s[ye]\s/).filter((piece) => piece.trim())
  if (!pieces.length) throw new Error('Escribe los elementos separados por comas: Na, K, Cl, F.')
  // The count is checked before the lookup, so five misspelt names are reported as too many.
  // Repeated elements count separately and get a column apiece.
  if (pieces.length > 4) {
    throw new Error(
      `Se comparan hasta cuatro a la vez (has escrito ${pieces.length}). Con más, las columnas no caben y no se lee nada.`,
    )
  }
  return pieces.map(findElement)
}

const formatted = (key: PropertyKey) => (element: ElementRecord) => formatElementProperty(element, key)

/**
 * The rows in display order: a label, and a reader that takes the value from one element. A new
 * entry here is enough to add a row. Elements without a group get a dash and an f.
 */
const ROWS: [label: string, read: (element: ElementRecord) => string | number][] = [
  ['Z', ({ z }) => z],
  ['Nombre', ({ nombre }) => nombre],
  ['Masa atómica', formatted('masa')],
  ['Periodo', ({ periodo }) => periodo],
  ['Grupo', ({ grupo }) => grupo ?? '— (f)'],
  ['Bloque', ({ bloque }) => bloque],
  ['Familia', ({ familia }) => ELEMENT_FAMILIES[familia].nombre],
  ['Configuración', ({ z }) => electronConfiguration(z).corta],
  ['Electrones de valencia', ({ z }) => valenceElectrons(z)],
  ['Electronegatividad', formatted('electronegatividad')],
  ['Radio covalente', formatted('radio')],
  ['1.ª ionización', formatted('ionizacion')],
  ['Estados de oxidación', oxidationStatesText],
  ['Fusión', formatted('fusion')],
  ['Ebullición', formatted('ebullicion')],
  ['Densidad', formatted('densidad')],
  ['Estado a 25 °C', ({ estado }) => estado],
]

/*
 * Shows one element: summary tiles, its electron configuration explained in steps, an orbital
 * diagram and a table of data with their meaning. Compute looks up the typed text, keeps the
 * record in current and builds the blocks inside the callback given to showResult. The buttons,
 * menu entries and Enter read current when they run, so after a failed lookup they do nothing.
 * Summary, configurationSteps and dataRows turn the record into content and keep no state.
 */
import {
  configurationLatex,
  electronConfiguration,
  electronsPerShell,
  MADELUNG_ORDER,
  valenceElectrons,
} from '../../../domain/chemistry/elements/configuration.ts'
import type { ElementRecord } from '../../../domain/chemistry/elements/elements.ts'
import { ELEMENT_FAMILIES } from '../../../domain/chemistry/elements/families.ts'
import { formatElementProperty, type PropertyKey } from '../../../domain/chemistry/elements/properties.ts'
import { findElement } from '../../../domain/chemistry/elements/search.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { tgButton, tgLatex, tgNote, tgRow } from '../../../kit/frames/tool-parts.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { SUBLIMATION } from '../card/sections.ts'
import { bindControls, controlBar, periodicField, scrollByKey, setControl } from '../controls.ts'
import type { PeriodicTab, PeriodicTabContext } from '../frame.ts'
import {
  buildDataTable,
  type ExplainedStep,
  explainedSteps,
  heading,
  insertAtomicMass,
  orbitalBoxesView,
  resultTiles,
  showResult,
  type Tile,
} from '../results.ts'

/** One element's data, with its configuration worked out. */
export function createElementTab({ ctx, state, abreFicha }: PeriodicTabContext): PeriodicTab {
  let current: ElementRecord | undefined
  const input = unsaid(bindControls(state.elemento, compute).text('el', 'Elemento', 'Fe, hierro o 26'))
  const output = h('.tg-out')
  // Reads current at the moment of use, so one function can serve the button, the menu entry and
  // the Enter key however often the element changes.
  const openCard = () => current && abreFicha(current.z)
  const insertMass = () => current && insertAtomicMass(ctx, current)

  function compute() {
    // Cleared before the lookup, because findElement throws on an unknown text. Without this,
    // Enter would still open the card of the element shown before.
    current = undefined
    showResult(output, () => {
      current = findElement(state.elemento.el)
      const family = ELEMENT_FAMILIES[current.familia]
      // The whole table is about one element, so the third argument ignores the position of the
      // cell and returns the current one.
      const table = buildDataTable(
        ['dato', 'valor', 'qué significa'],
        dataRows(current),
        () => current,
        abreFicha,
      )
      table.classList.add('pt-prose')
      return [
        resultTiles(summary(current)),
        heading('Configuración electrónica'),
        explainedSteps(configurationSteps(current, ctx)),
        heading('Diagrama de orbitales (fuera del corchete)'),
        orbitalBoxesView(current.z),
        heading('Datos'),
        table,
        tgRow(
          tgButton(`Abrir la ficha de ${current.nombre}`, openCard, { primary: true }),
          tgButton('Insertar la masa molar en la calculadora', insertMass),
        ),
        tgNote(`Haz clic en cualquier fila y la ficha sale en grande. ${family.nombre}: ${family.desc}`),
      ]
    })
  }
  compute()

  return {
    el: h(
      'div',
      {},
      controlBar(periodicField('elemento', input)),
      output,
      tgNote(
        'La configuración electrónica NO está copiada de ninguna lista: se deduce con la regla de Madelung (primero el menor n + l y, a igualdad, el menor n) y, si el elemento es una de las veinte excepciones, se dice cuál es y por qué.',
      ),
    ),
    entries: () => [
      { label: 'Abrir la ficha', run: openCard },
      { label: 'Insertar la masa molar en la calculadora', run: insertMass },
    ],
    // Enter and Esc count as used even with no element or an empty field. For other keys the
    // answer is that of scrollByKey.
    onKey(key, pane) {
      if (key.action === 'enter') openCard()
      else if (key.action === 'esc') setControl(input, '')
      else return scrollByKey(pane, key)
      return true
    },
  }
}

/**
 * The mass of an element whose value belongs to a single isotope gets a remark to say so, and a
 * null group is shown as belonging to the f block.
 */
function summary(element: ElementRecord): Tile[] {
  const shown = (key: PropertyKey) => formatElementProperty(element, key)
  return [
    ['símbolo', element.simbolo, 'ok'],
    ['nombre', element.nombre],
    ['número atómico Z', element.z],
    ['masa atómica', shown('masa') + (element.masaEsIsotopo ? ' (isótopo más estable)' : '')],
    ['periodo', element.periodo],
    ['grupo', element.grupo ?? '— (bloque f)'],
    ['bloque', element.bloque],
    ['familia', ELEMENT_FAMILIES[element.familia].nombre],
    ['estado a 25 °C', element.estado],
    ['electrones de valencia', valenceElectrons(element.z)],
    ['electronegatividad', shown('electronegatividad')],
    ['fusión', shown('fusion')],
    ['ebullición', shown('ebullicion')],
    ['densidad', shown('densidad')],
    ['descubrimiento', shown('anio')],
  ]
}

/**
 * Explains the configuration in reading order: full form, short form, filling rule, the exception
 * if there is one, and electrons per shell.
 */
function configurationSteps(
  { z, simbolo, nombre, familia }: ElementRecord,
  ctx: AppContext,
): ExplainedStep[] {
  // Excepcion has to be null for an element that obeys the rule, as the filter at the end removes
  // null and nothing else. For an exception, madelung holds what the rule alone would give: for
  // chromium 3d4 4s2, where the real atom has 3d5 4s1.
  const { texto, corta, nucleo, excepcion, madelung } = electronConfiguration(z)
  const valence = valenceElectrons(z)
  // Noble gases get no claim about reacting. Otherwise the wording follows the number: sodium,
  // with 1, reads «es el que reacciona», and chlorine, with 7, «son los que reaccionan».
  const role = familia === 'noble' ? '' : valence === 1 ? ': es el que reacciona' : ': son los que reaccionan'
  // A count of zero is taken to mean palladium, whose fifth shell is empty, and the sentence names
  // it outright. If valenceElectrons gave zero for another element, this text would be false.
  const outermost = valence
    ? `En la capa del periodo hay ${valence}${role}.`
    : 'La quinta capa del paladio está vacía.'
  const filling =
    z === 1
      ? 'Su único electrón ocupa el subnivel de menor energía'
      : `Los ${z} electrones se reparten llenando de menor a mayor energía`
  // The rule's step lists the first ten subshells as a sample. In it 4s comes before 3d because n
  // + l is 4 + 0 = 4 against 3 + 2 = 5. The last step numbers shells from 1 while the array starts
  // at 0, so sodium's 2, 8, 1 become levels 1, 2 and 3.
  return [
    {
      txt: tgLatex(ctx, `\\mathrm{${simbolo}}:\\quad ${configurationLatex(texto)}`),
      nota: `Configuración electrónica completa. ${filling}.`,
    },
    {
      txt: corta,
      nota: nucleo
        ? `Forma corta: entre corchetes, el gas noble anterior (${nucleo.nombre}), que aporta ${nucleo.z} electrones ya colocados.`
        : 'Del primer periodo: no hay gas noble anterior, así que no tiene forma corta.',
    },
    {
      txt: [...MADELUNG_ORDER.slice(0, 10).map(({ sub }) => sub), '…'].join(' → '),
      nota: 'Regla de Madelung: se llena antes el subnivel con menor n + l y, si empatan, el de menor n. De ahí sale el 4s antes que el 3d, que es lo que sorprende siempre.',
    },
    excepcion && {
      txt: `¡ojo! ${nombre} es una EXCEPCIÓN`,
      nota: `${excepcion.motivo}. La regla de Madelung sola daría ${madelung}; la naturaleza manda sobre la regla.`,
    },
    {
      txt: electronsPerShell(z)
        .map((count, at) => `nivel ${at + 1}: ${count}`)
        .join('  ·  '),
      nota: `Electrones por nivel, que es el dibujo de Bohr. ${outermost}`,
    },
  ].filter((step) => step !== null)
}

/**
 * Rows match the three headings that compute gives the table: datum, value and meaning. The
 * meaning is an empty string where there is nothing to add, so the columns stay aligned.
 */
function dataRows(element: ElementRecord): string[][] {
  const { z, simbolo, masaEsIsotopo, estado, anio } = element
  const { corta, excepcion } = electronConfiguration(z)
  const shown = (key: PropertyKey) => formatElementProperty(element, key)
  // An entry in SUBLIMATION changes two rows: its text goes beside the melting point, and the
  // boiling point is described as the temperature of sublimation. A negative year stands for
  // Antiquity. A null year compares as 0, which is not below 0, so its note stays blank.
  return [
    ['Número atómico Z', String(z), 'protones en el núcleo (y electrones, si es neutro)'],
    [
      'Masa atómica',
      shown('masa'),
      masaEsIsotopo
        ? 'no tiene isótopo estable: es el número másico del más estable'
        : 'media de los isótopos, pesada por su abundancia',
    ],
    ['Configuración', corta, `deducida con Madelung${excepcion ? ' y corregida: es una excepción' : ''}`],
    ['Electrones de valencia', String(valenceElectrons(z)), 'los de la última capa'],
    [
      'Electronegatividad',
      shown('electronegatividad'),
      'escala de Pauling; el flúor vale 3,98 y es el máximo',
    ],
    ['Radio covalente', shown('radio'), 'según Cordero y otros (2008)'],
    ['1.ª energía de ionización', shown('ionizacion'), 'según el repositorio Blue Obelisk'],
    ['Punto de fusión', shown('fusion'), SUBLIMATION[simbolo] ?? ''],
    [
      'Punto de ebullición',
      shown('ebullicion'),
      SUBLIMATION[simbolo] ? 'es la temperatura a la que sublima' : '',
    ],
    ['Densidad', shown('densidad'), estado === 'gas' ? 'medida a 0 °C y 1 atm' : ''],
    ['Descubrimiento', shown('anio'), anio! < 0 ? 'se conoce desde la Antigüedad' : ''],
  ]
}

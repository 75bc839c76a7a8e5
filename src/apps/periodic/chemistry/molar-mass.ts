/*
 * Works out the molar mass of a typed formula and shows how it comes about. `solve` takes the
 * formula from the saved record, and the rows that `molarMass` returns feed the atom count, the
 * table, the coloured bar and the footnote alike, so these agree with one another. The same value
 * goes to the answer, for inserting, and to the copy button.
 */
import { ELEMENT_FAMILIES } from '../../../domain/chemistry/elements/families.ts'
import { prettyFormula } from '../../../domain/chemistry/formula.ts'
import { type CompositionRow, molarMass } from '../../../domain/chemistry/molar-mass.ts'
import { formatSignificant as f } from '../../../domain/chemistry/numbers.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { tgButton, tgNote, tgRow, tgTable } from '../../../kit/frames/tool-parts.ts'
import { copyToClipboard } from '../../../shell/ui/clipboard.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { bindControls, periodicField, plainOptions, suggestionChips } from '../controls.ts'
import type { PeriodicTabContext } from '../frame.ts'
import { explainedSteps, plainNumber } from '../results.ts'
import { type Answer, type ChemTool, createAnswer } from './tool.ts'

const EXAMPLES = ['H2SO4', 'Ca(OH)2', 'CuSO4·5H2O', 'C6H12O6', 'K4[Fe(CN)6]', 'Al2(SO4)3']
const INSERT = 'Insertar masa molar en la calculadora'

export function createMolarMassTool(context: PeriodicTabContext): ChemTool {
  const { ctx, state } = context
  const record = state.quimica.molar
  const answer = createAnswer(context, 'molar', 'Masa molar', solve)
  const input = unsaid(
    bindControls(record, answer.update).text('f', 'Fórmula química', 'H2SO4, Ca(OH)2, CuSO4·5H2O…'),
  )

  // Takes the mass itself, not the six-figure text on screen. `copyToClipboard` reports failure by
  // its result, so the toast has to wait for it.
  async function copy(value: number) {
    if (await copyToClipboard(plainNumber(value))) ctx.toast('Copiado', 'ok')
    else ctx.toast('No se pudo copiar.', 'error')
  }

  function solve(): Answer {
    const { masa, filas, suma } = molarMass(record.f)
    // Counts atoms, not elements: H2SO4 gives 2 + 1 + 4 = 7 for the total row.
    const atoms = filas.reduce((total, { n }) => total + n, 0)
    // The footnote entry is `false` when no element has `masaEsIsotopo`, and then nothing is drawn
    // in its place. It explains the asterisk that `rowOf` puts after such a mass, so the two must
    // keep the same condition.
    const shown = [
      h('p.pt-big', {}, `M(${prettyFormula(record.f)}) = `, h('b', {}, `${f(masa, 6)} g/mol`)),
      tgTable(
        ['elemento', 'átomos', 'masa atómica (u)', 'subtotal (g/mol)', '% en masa'],
        [...filas.map(rowOf), ['Total', atoms, '', f(masa, 6), '100 %']],
      ),
      compositionBar(filas),
      explainedSteps([
        {
          txt: `M = ${suma} = ${f(masa, 6)} g/mol`,
          nota: 'Se suma la masa atómica de cada átomo de la fórmula (pesos atómicos estándar IUPAC 2021, valores convencionales). Lo que multiplica a un paréntesis multiplica a todo lo de dentro, y en un hidrato el número de delante multiplica a la molécula de agua entera.',
        },
      ]),
      filas.some(({ element }) => element.masaEsIsotopo) &&
        tgNote('* Elemento sin isótopos estables: se usa el número másico del más estable.'),
      tgRow(
        tgButton(INSERT, answer.insert, { primary: true }),
        tgButton('Copiar', () => copy(masa)),
      ),
    ]
    return { value: masa, shown }
  }
  answer.update()

  return {
    el: h(
      'section',
      {},
      periodicField('fórmula', input),
      suggestionChips(input, plainOptions(EXAMPLES)),
      answer.el,
    ),
    menu: [{ label: INSERT, run: answer.insert }],
  }
}

/**
 * The cells follow the order of the headings in `solve`; a column added to one has to be added to
 * the other and to the total row.
 */
const rowOf = ({
  element: { simbolo, nombre, masa, masaEsIsotopo },
  n,
  subtotal,
  porcentaje,
}: CompositionRow) => [
  `${simbolo} · ${nombre}`,
  n,
  f(masa, 6) + (masaEsIsotopo ? ' *' : ''),
  f(subtotal, 6),
  `${f(porcentaje, 4)} %`,
]

/**
 * Segment widths are the mass percentages themselves, so they fill the bar as far as the shares
 * add up to 100. A symbol is written only above 7 %, where there is room: in H2SO4, hydrogen has
 * about 2 % and stays blank, while sulfur with about 33 % is named. The blank ones can still be
 * read in the title and in the label.
 */
function compositionBar(rows: CompositionRow[]): HTMLElement {
  const shares = rows.map(({ element, porcentaje }) => `${element.simbolo} ${f(porcentaje, 4)} %`)
  return h(
    '.pt-composition',
    { role: 'img', 'aria-label': `Composición: ${shares.join(', ')}` },
    rows.map(({ element: { simbolo, familia }, porcentaje }) =>
      h(
        'span',
        {
          title: `${simbolo}: ${f(porcentaje, 4)} %`,
          style: { width: `${porcentaje}%`, background: `var(${ELEMENT_FAMILIES[familia].token})` },
        },
        porcentaje > 7 && simbolo,
      ),
    ),
  )
}

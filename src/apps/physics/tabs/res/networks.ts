/*
 * Compares the same resistors connected in series and in parallel to one source. The typed list
 * and voltage are parsed, solved once for both connections, and the result feeds the summary, the
 * two diagrams and the tables for each resistor. The diagrams draw a limited number of parts,
 * while the figures cover the whole list.
 */
import { formatEngineering } from '../../../../domain/physics/electricity/electric-values.ts'
import { computeResistorNetworks } from '../../../../domain/physics/electricity/resistor-networks.ts'
import { parseElectricList, parseElectricValue } from '../../../../domain/physics/electricity/typed-values.ts'
import { tgNote, tgRow, tgSection, tgTable } from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { createOutcome } from '../../kit/outcome.ts'
import { wrappedTable } from '../../kit/readouts.ts'
import {
  batteryWires,
  drawnNote,
  listNote,
  MOST_DRAWN,
  partName,
  railJunctions,
} from '../../kit/schematic/networks.ts'
import {
  circuitFrame,
  drawBattery,
  drawResistor,
  drawWire,
  type PartLabel,
} from '../../kit/schematic/symbols.ts'
import type { ResistorsLab } from './settings.ts'

export function networkSection(lab: ResistorsLab): HTMLDetailsElement {
  // Parsing happens inside the callback, so each refresh reads both fields afresh, whichever of
  // them was edited.
  const { el, refresh } = createOutcome(() =>
    results(parseElectricList(lab.settings.list, 'Ω'), parseElectricValue(lab.settings.V, 'V')),
  )
  return tgSection(
    'Serie y paralelo con la ley de Ohm',
    tgRow(
      lab.textField('list', 'Resistencias (Ω)', refresh, { wide: true, placeholder: '100; 220; 4,7k' }),
      lab.textField('V', 'V (V)', refresh, { w: '70px', placeholder: '12' }),
    ),
    tgNote(listNote('«2,2k; 1k» o «2,2k, 1k»')),
    el,
  )
}

const writer = (unit: string) => (value: number) => formatEngineering(value, unit)
const [ohms, volts, amperes, watts] = [writer('Ω'), writer('V'), writer('A'), writer('W')]

function results(resistances: number[], V: number) {
  // With 100 Ω, 220 Ω and 4.7 kΩ at 12 V, the series total is 5020 Ω and carries about 2.39 mA; in
  // parallel it is about 67.8 Ω and draws about 177 mA.
  const { serie, paralelo } = computeResistorNetworks(resistances, V)
  const labels = resistances.map((R, at) => ({ name: partName('R', at), value: ohms(R) }))
  // The `V` taken from each row hides the source voltage of the outer function: in series it is
  // that resistor's own drop, so the first of the example gets about 0.24 V of the 12.
  const rows = ({ filas }: typeof serie) =>
    filas.map(({ R, V, I, P }, at) => [`${partName('R', at)} = ${ohms(R)}`, volts(V), amperes(I), watts(P)])
  const totals = (name: string, { Req, I, P }: typeof serie) => [name, ohms(Req), amperes(I), watts(P)]
  const summary = wrappedTable(
    ['Asociación', 'R equivalente', 'Corriente total', 'Potencia total'],
    [totals('Serie', serie), totals('Paralelo', paralelo)],
  )
  summary.classList.add('rs-totals')
  // The closing row of each table sets sums beside equivalents: in series the drops add up to the
  // source voltage, and in parallel the currents add up to the total.
  return [
    summary,
    h(
      '.ph-figures',
      {},
      h('figure', {}, drawSeriesCircuit(labels, volts(V)), h('figcaption', {}, 'Serie')),
      h('figure', {}, drawParallelCircuit(labels, volts(V)), h('figcaption', {}, 'Paralelo')),
    ),
    tgSection(
      'Serie: cada resistencia',
      tgTable(
        ['R', 'V = I·R', 'I', 'P = I²·R'],
        [
          ...rows(serie),
          [
            `Suma: ${ohms(serie.Req)}`,
            `ΣV = ${volts(serie.sumaV)}`,
            amperes(serie.I),
            `ΣP = ${watts(serie.sumaP)}`,
          ],
        ],
      ),
    ),
    tgSection(
      'Paralelo: cada resistencia',
      tgTable(
        ['R', 'V', 'I = V/R', 'P = V²/R'],
        [
          ...rows(paralelo),
          [
            `R_eq = ${ohms(paralelo.Req)}`,
            volts(V),
            `ΣI = ${amperes(paralelo.sumaI)}`,
            `ΣP = ${watts(paralelo.sumaP)}`,
          ],
        ],
      ),
    ),
    tgNote(
      `Kirchhoff: en serie, las caídas suman la tensión de la fuente (ΣV = ${volts(serie.sumaV)} = V); en paralelo, las corrientes suman la total (ΣI = ${amperes(paralelo.sumaI)} = V/R_eq). En los dos, la potencia de la fuente V·I es la suma de las de cada resistencia.`,
    ),
    tgNote(
      'Serie: R = R₁ + R₂ + … (misma corriente, el voltaje se reparte). Paralelo: 1/R = 1/R₁ + 1/R₂ + … (mismo voltaje, la corriente se reparte).',
    ),
  ]
}

/**
 * Lays the resistors along the top wire and returns to the battery along the bottom. It needs at
 * least one resistor, as the free length is divided by their number.
 */
function drawSeriesCircuit(resistors: PartLabel[], label: string) {
  // What is drawn is cut at `MOST_DRAWN`, but the accessible label and the note receive the full
  // count.
  const drawn = resistors.slice(0, MOST_DRAWN)
  const width = Math.max(380, 136 + 100 * drawn.length)
  // `width - 138` is the stretch from x = 108 to `right`, so the last resistor ends exactly at the
  // right-hand wire. Three of them give a width of 436, a step of 99.33 and an end at 108 + 298 =
  // 406. A single one takes the minimum width of 380 and spans 242.
  const [right, step] = [width - 30, (width - 138) / drawn.length]
  return circuitFrame(
    width,
    190,
    `Circuito en serie con ${resistors.length} resistencias`,
    batteryWires(78, 95, [108, 52], [right, 150]),
    drawWire(`M${right} 150V52`),
    drawBattery(78, 95, { label }),
    drawn.map((part, at) => drawResistor(108 + at * step, 52, 108 + (at + 1) * step, 52, part)),
    drawnNote(resistors.length, width / 2, 176),
  )
}

/**
 * Each resistor stands upright between the rails at y = 40 and y = 170, joined by a short wire at
 * either end. The rails stop at the last position, so here too the list must not be empty.
 */
function drawParallelCircuit(resistors: PartLabel[], label: string) {
  // Three resistors stand at 188, 280 and 372. The width below then comes to 412, which leaves 40
  // to the right of the last one; changing the spacing means changing both lines.
  const xs = resistors.slice(0, MOST_DRAWN).map((_, at) => 188 + 92 * at)
  const width = Math.max(380, 136 + 92 * xs.length)
  return circuitFrame(
    width,
    210,
    `Circuito en paralelo con ${resistors.length} resistencias`,
    batteryWires(78, 105, [xs.at(-1)!, 40], [xs.at(-1)!, 170]),
    drawBattery(78, 105, { label }),
    xs.flatMap((x, at) => [
      drawWire(`M${x} 40V62`),
      drawWire(`M${x} 148V170`),
      drawResistor(x, 62, x, 148, { ...resistors[at], side: 1 }),
    ]),
    railJunctions(xs, 40, 170),
    drawnNote(resistors.length, width / 2, 196),
  )
}

/*
 * Solves a typed list of capacitors joined to a battery, and shows the equivalent capacitance, a
 * schematic and a table. Editing a field triggers a refresh, which is meant to run the outcome's
 * callback again over the current settings: it parses the texts, solves the association and builds
 * new elements. The solver's parts, once named, feed both the table and the drawing, so the two
 * agree on order and labels.
 */
import {
  type Association,
  solveCapacitorAssociation,
} from '../../../../domain/physics/electricity/capacitors.ts'
import { formatEngineering as write } from '../../../../domain/physics/electricity/electric-values.ts'
import { parseElectricList, parseElectricValue } from '../../../../domain/physics/electricity/typed-values.ts'
import { tgNote, tgRow, tgSection, tgTable } from '../../../../kit/frames/tool-parts.ts'
import { createOutcome, headline } from '../../kit/outcome.ts'
import {
  batteryWires,
  drawnNote,
  listNote,
  MOST_DRAWN,
  partName,
  railJunctions,
} from '../../kit/schematic/networks.ts'
import { circuitFrame, drawBattery, drawCapacitor, drawWire, svgText } from '../../kit/schematic/symbols.ts'
import type { CapacitorsLab } from './settings.ts'

export function createAssociationSection(lab: CapacitorsLab): HTMLDetailsElement {
  const { el, refresh } = createOutcome(() => {
    const { akind, list, aV } = lab.settings
    // The list and the voltage are kept as typed text, so they are parsed here with the unit each
    // one stands for.
    const { whole, parts } = solveCapacitorAssociation(
      akind,
      parseElectricList(list, 'F'),
      parseElectricValue(aV, 'V'),
    )
    // Named by position before use, so that C₁ in the table is the same part as in the drawing.
    const named = parts.map((part, at) => ({ ...part, name: partName('C', at) }))
    // Serves for the total as well, which is given a name of its own to fit the same shape.
    const row = ({ name, C, Q, V, U }: Part) => [
      name,
      write(C, 'F'),
      write(Q, 'C'),
      write(V, 'V'),
      write(U, 'J'),
    ]
    return [
      headline(`C equivalente = ${write(whole.C, 'F')}`),
      drawCapacitorNetwork(akind, named, write(whole.V, 'V')),
      tgTable(['', 'C', 'Q', 'V', 'U = ½CV²'], [...named, { ...whole, name: 'Total' }].map(row)),
      tgNote(KINDS[akind].note),
      tgNote(
        'Las capacidades se combinan al revés que las resistencias: se suman en paralelo, y en serie se suman sus inversas.',
      ),
    ]
  })
  return tgSection(
    'Asociación de condensadores',
    tgRow(
      lab.segmented('akind', 'Asociación', refresh),
      lab.textField('list', 'Condensadores (F)', refresh, { wide: true, placeholder: '10µ; 22µ; 4,7µ' }),
      lab.textField('aV', 'Pila (V)', refresh, { w: '70px', placeholder: '12' }),
    ),
    tgNote(listNote('«2,2µ; 1µ»')),
    el,
  )
}

/**
 * The four figures are in F, C, V and J; the solver does not supply the name.
 */
type Part = Record<'C' | 'Q' | 'V' | 'U', number> & { name: string }

/**
 * The keys must match the kinds of association, since both the note and the drawing's title are
 * looked up with them.
 */
const KINDS = {
  serie: {
    label: 'en serie',
    note: 'En serie todos tienen la misma Q y se reparten el voltaje: al más pequeño le toca la mayor V. 1/C = 1/C₁ + 1/C₂ + …',
  },
  paralelo: {
    label: 'en paralelo',
    note: 'En paralelo todos tienen la misma V y las cargas se suman. C = C₁ + C₂ + …',
  },
  mixto: {
    label: 'en asociación mixta',
    note: 'Los primeros van en paralelo, y ese bloque en serie con el último: resuelve primero el paralelo y después la serie.',
  },
}

/** Those in series lie along the top wire; those in parallel hang between it and the bottom one, further right. */
function drawCapacitorNetwork(kind: Association, parts: Part[], label: string) {
  // In the mixed case the last capacitor alone is in series, even when there are too many to draw;
  // the parallel block is what gets cut.
  const inSeries: Part[] = { serie: parts.slice(0, MOST_DRAWN), paralelo: [], mixto: parts.slice(-1) }[kind]
  // `includes` compares the objects themselves, so two equal capacitors are not confused.
  // Subtracting those in series limits the whole drawing, and it also keeps the surplus of a long
  // series from appearing as parallel branches.
  const inParallel = parts.filter((part) => !inSeries.includes(part)).slice(0, MOST_DRAWN - inSeries.length)
  const [top, bottom] = [58, 180]
  const seriesEnd = 100 + 104 * inSeries.length
  // Branches start 92 px after the series part and are 104 px apart. Three mixed capacitors give a
  // series end at 204, branches at 296 and 400, and a width of 454.
  const xs = inParallel.map((_, at) => seriesEnd + 92 + 104 * at)
  // With no branches the circuit closes where the series ends.
  const right = xs.at(-1) ?? seriesEnd
  const width = Math.max(360, right + (xs.length ? 54 : 20))
  const labelOf = ({ name, C }: Part) => ({ name, value: write(C, 'F') })
  const readings = ({ Q, V }: Part, x: number, y: number) => [
    svgText(x, y, `Q = ${write(Q, 'C')}`, { size: 12, color: 'var(--plot-1)' }),
    svgText(x, y + 14, `V = ${write(V, 'V')}`, { size: 12, color: 'var(--plot-2)' }),
  ]
  // The wire after the series part has two shapes: along the top to the last branch, or, without
  // branches, straight down to the bottom wire.
  return circuitFrame(
    width,
    236,
    `Condensadores ${KINDS[kind].label}`,
    batteryWires(76, 125, [100, top], [right, bottom]),
    drawBattery(76, 125, { label }),
    drawWire(`M${seriesEnd} ${top}L${right} ${xs.length ? top : bottom}`),
    inSeries.flatMap((part, at) => {
      // Each takes a slot of 104 px that begins where the previous one ended, so no wire is needed
      // between them.
      const x = 100 + 104 * at
      return [drawCapacitor(x, top, x + 104, top, labelOf(part)), ...readings(part, x + 52, top + 28)]
    }),
    inParallel.flatMap((part, at) => {
      // The capacitor starts 40 px below the top wire, and a short vertical wire covers that gap.
      // Its readings go under the bottom wire.
      const x = xs[at]!
      return [
        drawCapacitor(x, top + 40, x, bottom, { ...labelOf(part), side: 1 }),
        drawWire(`M${x} ${top}V${top + 40}`),
        ...readings(part, x, bottom + 16),
      ]
    }),
    railJunctions(xs, top, bottom),
    drawnNote(parts.length, width / 2, 226),
  )
}

/*
 * Draws a basic passive network with dots that move along its wires as the current does, and
 * builds the table of its main figures. The figure keeps its drawing between calls: pon passes a
 * network to show, which redraws or only relabels, and then flow places the dots and the clock is
 * started or paused. Wires, current shares, the key of what is drawn and the time are shared by
 * these functions. The summary table is independent of the figure and holds no state.
 */
import { formatDecimal } from '../../../../../domain/physics/electricity/electric-values.ts'
import { ComplexNumber } from '../../../../../engines/complex/number.ts'
import { counted } from '../../../../../engines/text/wording.ts'
import { tgFill, tgNote } from '../../../../../kit/frames/tool-parts.ts'
import { setText, wrappedTable } from '../../../kit/readouts.ts'
import { drawCurrentWire } from '../../../kit/schematic/active-parts.ts'
import type { NetworkAnalysis } from '../circuits/network-analysis.ts'
import { PassiveNetworkTable } from '../circuits/networks.ts'
import { TURN } from '../designer/transfer.ts'
import { formatDecibels, formatEdges, formatHertz, formatSeconds } from '../numbers.ts'
import { linesOf } from '../schematics/diagram.ts'
import { drawDiagram, relabelDiagram } from '../schematics/draw.ts'
import { networkDiagram } from '../schematics/passive-diagrams.ts'
import { type FilterLab, stack } from './view.ts'

/** How long a cycle of the source takes on the screen. */
const CYCLE_SECONDS = 4

/** The schematic of a basic network, with dots that follow each branch's current. */
export function createNetworkFigure(lab: FilterLab) {
  const el = stack()
  const note = tgNote('')
  // Wires and shares run in parallel, one entry per drawn flow; flow looks up the share by the
  // wire's index, so the two must change together.
  let wires: ReturnType<typeof drawCurrentWire>[] = []
  let shares: ComplexNumber[] = []
  /** While it stays the same, as through the drag of a slider, only the values are written anew. */
  let drawn = ''
  let [time, drawnAt] = [0, 0]
  const clock = lab.clock({ dt: 1 / 120, step: (dt) => (time += dt), render: flow })

  function flow() {
    // A unit phasor that turns once every CYCLE_SECONDS. The real part of its product with a share
    // is that branch's current at this instant, so the phase shifts between branches are kept: at
    // time = 1 s it has turned 90°.
    const turned = ComplexNumber.polar(1, (TURN * time) / CYCLE_SECONDS)
    for (const [at, wire] of wires.entries()) wire.flow(shares[at]!.mul(turned).re, time - drawnAt)
    drawnAt = time
  }
  // The frequency is halved for a notch or a lossless network: one centred on 1 kHz is shown at
  // 500 Hz. The note names the frequency in use.
  function show({ nombre, tipo, mk, basico: { id, v, sinPerdidas } }: NetworkAnalysis) {
    // At resonance a lossless network has no finite currents; at a notch, the load has none.
    const f = mk.main.f / (sinPerdidas || tipo === 'brf' ? 2 : 1)
    const diagram = networkDiagram(id, v, f)
    const flows = lab.settings.basico.corriente ? diagram.flows : []
    const largest = Math.max(...flows.map(({ current }) => current.abs()))
    // Scaled so that the largest current is 1, and the dots show proportions, not amperes. With
    // the current switched off flows is empty, and so is shares.
    shares = flows.map(({ current }) => current.scale(1 / largest))
    setText(note, `Puntos: la corriente a ${formatHertz(f)}, a cámara lenta.`)
    // Names the drawing by what shapes it, leaving out the values. When it matches, the wires stay
    // in place and only the labels and the shares computed above are new.
    const circuit = [id, flows.length, ...diagram.parts.map(({ name }) => name)].join()
    if (circuit === drawn) return relabelDiagram(el, diagram)
    drawn = circuit
    wires = flows.map(({ path }) => drawCurrentWire(linesOf(path)[0]!))
    tgFill(el, drawDiagram(diagram, nombre, { dots: wires.map(({ g }) => g) }), wires.length > 0 && note)
  }
  return {
    el,
    pon(network?: NetworkAnalysis) {
      if (network) show(network)
      else {
        wires = []
        // The container is emptied here, so the key has to go too; otherwise the same network
        // shown again would be relabelled in a drawing that is no longer there.
        drawn = ''
        tgFill(el)
      }
      // Places the dots once even if the clock will not run, as with reduced motion.
      flow()
      if (wires.length && !lab.reducedMotion) clock.play()
      else clock.pause()
    },
  }
}

const PASSBANDS = {
  lpf: 'en continua',
  hpf: 'en alta frecuencia',
  bpf: 'en el pico',
  brf: 'lejos de la muesca',
}

export function basicNetworkSummary({ f, mk, med, basico }: NetworkAnalysis): HTMLElement {
  const { id, formula, fref, Q, pico, gHigh, sinPerdidas } = basico
  const { tipo } = PassiveNetworkTable[id]
  const [low, high] = mk.f3
  const gain = formatDecibels(mk.g0)
  // Without a peak this stays empty and the row reads «no hay». A lossless network has no height
  // to quote, only the frequency.
  const peak = pico && `${sinPerdidas ? 'sin techo,' : formatDecibels(pico.dB, 3)} en ${formatHertz(pico.f)}`
  const rows = [
    ['Orden', `${f.p.length} (${counted(f.p.length, 'polo')} · ${counted(f.z.length, 'cero')})`],
    [`${mk.main.name} de la fórmula (red ideal)`, formatHertz(formula)],
    f.p.length === 1
      ? ['fc real (con Rs y RL)', formatHertz(fref)]
      : [
          'f₀ y Q de los polos',
          `${formatHertz(fref)} · ${Q === null ? 'reales, sin Q' : `Q = ${formatDecimal(Q)}`}`,
        ],
    [
      `Ganancia ${PASSBANDS[tipo]}`,
      gHigh === null ? gain : `${gain} por debajo · ${formatDecibels(gHigh)} por encima`,
    ],
    ['−3 dB (respecto a la banda de paso)', formatEdges(mk.f3).join(' · ')],
  ]
  // Both −3 dB edges are needed for a width; if either is missing the row is left out.
  if (tipo === 'bpf' && low && high) rows.push(['Ancho de banda B', formatHertz(high - low)])
  if (tipo === 'lpf' || tipo === 'hpf') rows.push(['Pico de resonancia', peak ?? 'no hay'])
  rows.push(
    ['Escalón: sobrepico', med.sobrepico === null ? '—' : `${formatDecimal(med.sobrepico)} %`],
    ['Escalón: establecimiento (2 %)', sinPerdidas ? 'nunca (sin pérdidas)' : formatSeconds(med.tEst)],
  )
  return wrappedTable(['Magnitud', 'Valor'], rows)
}

import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import type { InclineSolution } from '../../../../domain/physics/mechanics/incline.ts'
import { tgFill, tgNote } from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { formatFixed, formatMeasure, formatReadings } from '../../kit/format.ts'
import { createEnergyBars, createLegend, setText, wrappedTable } from '../../kit/readouts.ts'
import { toneCss } from '../../kit/tones.ts'
import { FORCES, forceReadings } from './forces.ts'
import { DEGREE } from './settings.ts'
import { ARRIVALS, describeInclineStatus, describeSegment, STATUSES } from './status.ts'

/** All that is said of a solution; hidden while there is none. */
export function createPanel(charts: HTMLElement[], steps: HTMLElement) {
  const [status, limits, live] = [h('p.pi-status.ph-dotted'), h('p.tg-big'), h('p.ph-live')]
  const [forces, balance, outcome] = [h('p.note'), h('p.pi-balance'), h('.tg-out')]
  const energy = createEnergyBars([
    { name: 'Cinética ½Mv²', tone: 'plot-3' },
    { name: 'Potencial U', tone: 'plot-1' },
    { name: 'Calor μₖN·d', tone: 'plot-2' },
    { name: 'Trabajo de F', tone: 'plot-5', apart: true },
  ])
  energy.el.ariaLabel = 'Energías'
  energy.el.append(balance)
  const legend = createLegend(Object.values(FORCES))
  Object.assign(legend, { role: 'group', ariaLabel: 'Colores de las fuerzas' }).classList.add('pi-legend')
  const el = h(
    '.tg-out',
    {},
    legend,
    forces,
    status,
    limits,
    live,
    energy.el,
    outcome,
    charts,
    steps,
    tgNote(CONVENTIONS),
  )

  return {
    el,
    showSolution(solution: InclineSolution | null) {
      el.hidden = !solution
      if (!solution) return
      const { N, fsMax, thc } = solution.datos
      limits.textContent = formatReadings(
        `N = ${formatMeasure(N, 'N')}`,
        `μₛN = ${formatMeasure(fsMax, 'N')}`,
        `θc = ${formatMeasure(thc / DEGREE, '°')}`,
      )
      tgFill(outcome, verdict(solution), h('h4', {}, SEGMENTS_TITLE), segmentTable(solution))
    },
    showMoment(solution: InclineSolution, t: number, hasForce: boolean) {
      const state = solution.estado(t)
      const { clave, texto } = describeInclineStatus(state, solution)
      status.style.setProperty('--dot', toneCss(STATUSES[clave].tone))
      setText(status, texto)
      setText(forces, formatReadings(...forceReadings(solution, state)))
      setText(
        live,
        formatReadings(
          `t = ${formatFixed(t, 2)} s`,
          `x = ${formatFixed(state.s, 3)} m`,
          `v = ${formatFixed(state.v, 3)} m/s`,
          `a = ${formatFixed(state.a, 3)} m/s²`,
        ),
      )
      const { K, U, Q, W } = solution.energia(t)
      energy.set([K, U, Q, hasForce ? W : null])
      const { text, closes } = energyBalance(solution, t, hasForce)
      setText(balance, closes ? `${text} ✓` : text)
      balance.dataset.ok = String(closes)
    },
  }
}

function energyBalance({ energia }: InclineSolution, t: number, hasForce: boolean) {
  const [start, { K, U, Q, W }] = [energia(0), energia(t)]
  const [dK, dU] = [K - start.K, U - start.U]
  const sum = dK + dU + Q
  const tolerance = 1e-9 * (1 + Math.abs(start.E) + Math.abs(W))
  const show = (energy: number) => formatDecimal(Math.abs(energy) < tolerance ? 0 : energy, 3)
  const terms = `${show(dK)} + (${show(dU)}) + ${show(Q)} = ${show(sum)} J`
  return {
    text: hasForce ? `ΔK + ΔU + Q = W_F:  ${terms}  (W_F = ${show(W)} J)` : `ΔK + ΔU + Q = 0:  ${terms}`,
    closes: Math.abs(sum - W) <= tolerance,
  }
}

function verdict({ final: { motivo, t, v } }: InclineSolution) {
  if (motivo === 'reposo') return null
  const text =
    t > 0
      ? `En t = ${formatMeasure(t, 's')} ${ARRIVALS[motivo]} con |v| = ${formatMeasure(Math.abs(v), 'm/s')}.`
      : `Empieza justo en el borde (${motivo === 'pie' ? 'el pie' : 'la cima'}) y lo empujan hacia fuera: no hay recorrido. Mueve x₀ o cambia las fuerzas.`
  return h('p.verdict', { dataset: { ok: String(t > 0) } }, text)
}

function segmentTable({ tramos }: InclineSolution) {
  const time = (t: number) => (Number.isFinite(t) ? formatMeasure(t, 's') : '∞')
  return wrappedTable(
    ['desde', 'hasta', 'qué pasa', 'a'],
    tramos.map((tramo) => [
      time(tramo.t0),
      time(tramo.t1),
      describeSegment(tramo),
      formatMeasure(tramo.a, 'm/s²'),
    ]),
  )
}

const SEGMENTS_TITLE = 'Tramos (en cada uno la aceleración es constante)'
const CONVENTIONS =
  'x se mide a lo largo del plano desde el pie (positivo hacia arriba); v > 0 sube. La potencial se cuenta desde la posición más baja del recorrido y el calor es el trabajo del rozamiento dinámico: ΔK + ΔU + Q = W_F en todo instante.'

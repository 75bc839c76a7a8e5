/*
 * Animates a capacitor that charges and discharges through a resistor. `startPhase` solves one
 * position of the switch from a given initial charge, and the player runs through that solution
 * while the clock steps it. `restart` reads the typed values and begins uncharged; `flip` begins
 * the opposite phase with the charge of that moment. Both end in `showPhase`, which renews graph,
 * note and readings, while the clock calls `render` and `readouts` as it runs. Values that are
 * refused leave the player without a run, and the reason takes the place of the drawing.
 */
import { demand } from '../../../../domain/physics/checks.ts'
import { formatEngineering, formatLive } from '../../../../domain/physics/electricity/electric-values.ts'
import { solveRlcDc, validateRlc } from '../../../../domain/physics/electricity/rlc.ts'
import { parseElectricValue } from '../../../../domain/physics/electricity/typed-values.ts'
import { formAndFigure } from '../../../../kit/frames/answer.ts'
import { tgButton, tgError, tgFill, tgNote, tgRow, tgSection } from '../../../../kit/frames/tool-parts.ts'
import { withAlpha } from '../../../../kit/plot/theme-colors.ts'
import { drawPath } from '../../../../kit/plot/tool-plane.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { formatFixed, formatReadings } from '../../kit/format.ts'
import { transportRow } from '../../kit/lab.ts'
import { drawLabel, drawSegment, toScreen } from '../../kit/painters/lines.ts'
import { createReadouts, setText } from '../../kit/readouts.ts'
import { createLoopPlayer } from '../../kit/schematic/loop-player.ts'
import { drawSeriesLoop, watchRoom } from '../../kit/schematic/series-loop.ts'
import { createTimeGraph, type GraphData } from '../../kit/time-graph.ts'
import type { CapacitorsLab, Settings } from './settings.ts'

/** A capacitor that charges and discharges through a resistor, at the flip of a switch. */
export function createRcSection(lab: CapacitorsLab, plateCapacitance: () => number): HTMLDetailsElement {
  const player = createLoopPlayer(() => startPhase(readCircuit(lab.settings)), 60)
  // Set by `draw` when there is a run, which must happen before `render` moves anything in it.
  let loop: ReturnType<typeof drawSeriesLoop>
  const [figure, live, table, note] = [h('.drawing'), h('p.ph-live'), createReadouts(), tgNote('')]
  const graph = createTimeGraph(lab, 'Carga y descarga del condensador')
  // Enter brings it into view, but nobody is told of all that runs in it.
  const results = h('.tg-out', { 'aria-live': 'off' }, table.el, graph.el, note)
  const clock = lab.clock({ step: player.step, render, readouts })
  const room = watchRoom(figure, draw)
  lab.onDestroy(room.destroy)

  function render() {
    const now = player.picture()
    if (!now) return
    loop.actualiza(now)
    graph.mueve(player.t)
  }
  function readouts() {
    const { run, t } = player
    setText(live, run ? liveLine(run, t) : '')
    if (run) table.set(energyRows(run, t))
  }

  // Without a run the results are hidden, play is disabled and the clock is paused, so that
  // nothing goes on from old values.
  function showPhase() {
    const { run } = player
    results.hidden = clock.playBtn.disabled = !run
    if (run) {
      graph.pon(graphData(run))
      setText(note, run.isCharging ? NOTES.charging : NOTES.discharging)
    } else clock.pause()
    render()
    readouts()
  }
  function restart() {
    player.restart()
    draw()
  }
  // Draws the run that the player already has, so a change in the room for the figure does not
  // start the process anew.
  function draw() {
    const { run, refusal } = player
    if (run) {
      const source = { label: formatEngineering(run.E, 'V'), onFlip: flip }
      loop = drawSeriesLoop({ circuit: run.circuit, amperimetro: true, source, isFlat: room.isFlat() })
    }
    tgFill(figure, run ? loop.svg : tgError(refusal))
    showPhase()
  }
  function flip() {
    const { run, t } = player
    if (!run) return
    // A phase carries its circuit and E, so it serves as the input for the next one. E stays the
    // battery's voltage during a discharge too, and is there for the next charge.
    player.follow(startPhase(run, !run.isCharging, run.at(t).q))
    showPhase()
  }
  // The field takes text, so the value is written with its prefix and without the space: "100 p"
  // becomes "100p".
  function takePlates() {
    lab.assign({ rcC: formatEngineering(plateCapacitance(), '').replace(' ', '') })
    restart()
  }
  // It has to stand after `clock` and `room`, which `draw` and `showPhase` use.
  restart()

  // A change of R, C or E begins again with an uncharged capacitor.
  const field = (key: 'rcR' | 'rcC' | 'rcE', label: string, placeholder: string) =>
    lab.textField(key, label, restart, { placeholder, w: '84px' })
  const form = tgRow(
    field('rcR', 'R (Ω)', '10k'),
    field('rcC', 'C (F)', '100µ'),
    field('rcE', 'Pila E (V)', '12'),
    tgButton('Usar la C de las placas', takePlates, {
      title: 'La capacidad del condensador de placas de arriba (es muy pequeña: τ en µs o ns)',
    }),
  )
  // Enter belongs to the plates, so the d-pad must stop at this button, as it does not at a primary one.
  clock.playBtn.classList.remove('primary')
  const transport = transportRow(
    clock,
    tgButton('⇄ Conmutar', flip, {
      title: 'Mover el conmutador: carga ⇄ descarga (también se pulsa en el esquema)',
    }),
    tgButton('↺ Descargado', restart),
  )
  return tgSection(
    'Carga y descarga (circuito RC)',
    formAndFigure({
      form: [form, tgNote(NOTES.flip)],
      figure: h('.ph-scene', {}, figure, live, transport),
      details: results,
    }),
  )
}

/**
 * Seconds of animation for one time constant, so that a τ of nanoseconds and one of minutes can be
 * watched alike.
 */
const SECONDS_PER_TAU = 1.2

const NOTES = {
  flip: 'Pulsa el conmutador del esquema (o «⇄ Conmutar») cuando quieras: la carga o la descarga empieza desde la carga que tenga en ese momento.',
  charging:
    'Al cargar desde cero, la pila entrega QE y el condensador guarda ½QE: la otra mitad es calor en la resistencia, valga R lo que valga.',
  discharging:
    'Al descargar, toda la energía guardada se disipa en la resistencia, y la corriente va en sentido contrario.',
}

function readCircuit({ rcR, rcC, rcE }: Settings) {
  const [R, C] = [parseElectricValue(rcR, 'Ω'), parseElectricValue(rcC, 'F')]
  const E = parseElectricValue(rcE, 'V')
  demand(R > 0, 'La resistencia R debe ser positiva (admite 10k, 4M7…).')
  demand(C > 0, 'La capacidad C debe ser positiva (admite 100µ, 220n…).')
  // E may be negative or zero. The limits keep τ and the squares of E within the range of a
  // double, and as NaN fails every comparison it is refused here too.
  demand(
    R * C > 1e-100 && R * C < 1e100 && Math.abs(E) < 1e100,
    'Revisa los datos: son demasiado grandes o pequeños.',
  )
  return { circuit: validateRlc({ kind: 'rc', R, C }), E }
}

type Phase = ReturnType<typeof startPhase>

/**
 * The capacitor heads for E when charging and for 0 when discharging, starting from the charge
 * `q0`.
 */
export function startPhase({ circuit, E }: ReturnType<typeof readCircuit>, isCharging = true, q0 = 0) {
  const target = isCharging ? E : 0
  const { at, info } = solveRlcDc({ ...circuit, E: target, q0 })
  // Full scale of the drawing: 12 V and 10 kΩ give 12 V and 1.2 mA. With E = 0 it falls back on 1
  // V, so that nothing is divided by zero.
  const vCmax = Math.abs(E) || 1
  const imax = vCmax / circuit.R
  // `k` is circuit time per second of animation: τ = 1 s gives 1 / 1.2 ≈ 0.83.
  return {
    ...{ circuit, E, isCharging, q0, target, at, tau: info.tau, vCmax, imax },
    pos: isCharging ? ('A' as const) : ('B' as const),
    k: info.tau / SECONDS_PER_TAU,
    lectura: (i: number) => formatLive(Math.abs(i), imax, 'A'),
  }
}

function liveLine({ at, isCharging, tau, E, circuit }: Phase, t: number) {
  const { vC, i } = at(t)
  return formatReadings(
    isCharging ? 'Cargando' : 'Descargando',
    `t = ${formatFixed(t / tau, 2)} τ`,
    `v_C = ${formatLive(vC, Math.abs(E), 'V')}`,
    `i = ${formatLive(i, Math.abs(E) / circuit.R, 'A')}`,
  )
}

export function energyRows({ at, q0, target, tau, E, circuit: { C } }: Phase, t: number): [string, string][] {
  const { q } = at(t)
  // The battery gives its voltage times the charge that has passed since the phase began, and the
  // capacitor gains the difference of q²/2C; this is negative on discharge. Charging 100 µF to 12
  // V from zero, the battery gives 14.4 mJ and the capacitor keeps 7.2 mJ, so 7.2 mJ is heat.
  const [given, kept] = [target * (q - q0), (q * q - q0 * q0) / (2 * C)]
  // CE² is what the battery gives in a full charge from zero, and serves all three energies as the
  // scale for rounding.
  const joules = (energy: number) => formatLive(energy, C * E * E, 'J')
  return [
    ['Constante de tiempo τ = RC', formatEngineering(tau, 's')],
    ['Carga final (CE al cargar, 0 al descargar)', formatEngineering(C * target, 'C')],
    ['Carga ahora q', formatLive(q, Math.abs(C * E), 'C')],
    ['Energía que dio la pila E·Δq', joules(given)],
    ['Energía que ganó el condensador ΔU', joules(kept)],
    ['Calor en la resistencia (el resto)', joules(given - kept)],
  ]
}

/**
 * The window is 6τ wide, by when only e⁻⁶, about 0.25 % of the change, is still to come.
 */
function graphData({ at, tau, target, isCharging }: Phase): GraphData {
  return {
    W: 6 * tau,
    quantity: 'v',
    unit: 'V',
    series: [
      { name: 'v_C (condensador)', tone: 'plot-4', f: (t) => at(t).vC },
      { name: 'v_R = i·R (resistencia)', tone: 'plot-2', f: (t) => at(t).vR },
    ],
    marks({ ctx, vp, colors }, place) {
      const color = colors.muted
      for (const count of [1, 2, 3, 4, 5]) {
        const [x] = toScreen(vp, place(count * tau, 0))
        drawSegment(ctx, [x, 0], [x, vp.height], withAlpha(color, 0.5), 1, [3, 4])
        drawLabel(ctx, `${count}τ`, [x + 3, 11], colors, { color, size: 11 })
      }
      // The curve is flat when the phase starts at its target, as with no battery or an empty
      // capacitor on discharge, and there is no change to mark.
      if (target === at(0).vC) return
      const { vC } = at(tau)
      drawPath(ctx, vp, [place(0, vC), place(tau, vC), place(tau, 0)], {
        stroke: color,
        width: 1,
        dash: [3, 3],
      })
      const [x, y] = toScreen(vp, place(tau, vC))
      // One τ covers 1 − 1/e ≈ 63 % of the way when charging and leaves 1/e ≈ 37 % when
      // discharging. The label goes below the point where the curve rises to the right, which is
      // charging with a positive voltage or discharging from a negative one, and above it
      // otherwise, clear of the curve.
      drawLabel(ctx, isCharging ? '63 %' : '37 %', [x + 6, y + (isCharging === vC > 0 ? 13 : -5)], colors)
    },
  }
}

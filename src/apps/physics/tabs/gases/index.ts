/*
 * Puts the ideal gas tab together: the bench asks for a solution, solveProcess makes a process
 * from the settings, and experimentOf turns it into the moving cylinder, the graph and the
 * reports. Dragging, sliding and arrow keys come back through setFinal, which changes the settings
 * by way of the bench. The current process, its ranges and the running animation are shared by the
 * functions inside the tab; restart drops the last two, rewind only the animation.
 */
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import './style.css'
import { GasTable, rmsSpeed, setsTemperature, setsVolume } from '../../../../domain/physics/heat/ideal-gas.ts'
import { rowById } from '../../../../domain/physics/row-by-id.ts'
import { clamp } from '../../../../engines/numeric/clamp.ts'
import { saidAs } from '../../../../kit/frames/given.ts'
import { tgButton, tgRow, tgSection } from '../../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import { formatMeasure } from '../../kit/format.ts'
import { defineTab, transportRow } from '../../kit/lab.ts'
import { createBench, type Experiment } from '../../kit/stage/experiment.ts'
import { createReport, type Report } from '../../kit/stage/report.ts'
import { createGasControls } from './controls.ts'
import { drawGasScene } from './cylinder.ts'
import { gasPlot } from './graph.ts'
import { askedStates, continueFrom, type Process, type Ranges, solveProcess, withFinal } from './process.ts'
import { type Run, startRun } from './run.ts'
import { FIELDS, LAWS, type Settings } from './settings.ts'
import { gasLawSteps } from './steps.ts'

export default defineTab('gases ideales', FIELDS, (lab) => {
  const { settings } = lab
  let process: Process | undefined
  // Both outlast the moves of a final value, and end when anything else changes.
  let ranges: Ranges | undefined
  let run: Run | undefined

  const bench = createBench(lab, {
    label: 'Cilindro con gas. Arrastra el émbolo o usa las flechas ▲ ▼ (◀ ▶ para la temperatura).',
    graphLabel: 'Gráfica de la ley del gas',
    graphStyle: settings.style,
    // The controls, theory and steps used here are constants declared further down, so this must
    // not be called before the setup has passed them.
    solve(): Experiment {
      process = undefined
      try {
        process = solveProcess(settings, ranges)
        return experimentOf(process)
      } finally {
        // Done on failure too: with `process` cleared beforehand, a value that cannot be solved
        // hides the theory and empties the steps rather than leaving old ones, while the error
        // goes on to the caller.
        controls.follow(process)
        theory.hidden = !process
        steps.refresh()
      }
    },
  })
  const steps = lab.steps(() => (process ? gasLawSteps(process) : []))
  const kinetics = createReport(lab.ctx)
  const theory = h(
    '.ph-mode',
    {},
    tgSection('Pasos', steps.el),
    tgSection('Teoría cinética', kinetics.details),
  )
  const controls = createGasControls(lab, { restart, setFinal })

  function experimentOf(process: Process): Experiment {
    const { law, s1, s2, seen } = process
    const target = seen === 1 ? s1 : s2
    const gas = rowById(GasTable, settings.gas)
    // Handed to the next solveProcess, so the limits stay put during a drag. Worked out anew, they
    // could grow with the very value being dragged.
    ranges = process.ranges
    run ??= startRun(process)
    const motion = run
    // Without a running clock no steps bring the gas to its target, so it is put there at once.
    if (!bench.clock.running()) motion.jumpTo(target)
    kinetics.show(kineticReport(process, gas))
    return {
      step: (dt) => motion.step(dt, target, gas.M),
      paint: (pen, hand) => drawGasScene(pen, hand, process, motion, pushPiston),
      plot: () => gasPlot(process, setFinal),
      report: () => stateReport(process, settings),
      live: (isRunning) =>
        `${isRunning ? `Choques con el émbolo ≈ ${Math.round(motion.hitRate)} por segundo` : 'Pulsa ▶ Iniciar para ver las moléculas'} · v_rms = ${formatMeasure(rmsSpeed(motion.shown.T, gas.M), 'm/s')} (${gas.name})`,
      nudge(up, right) {
        // Each step up multiplies the volume by 1.02. Temperature moves by a hundredth of its
        // range instead: from 60 K to 900 K that is 8.4 K. Where a law sets both, up and down
        // belong to the volume.
        if (up && setsVolume(law)) return setFinal('V', s2.V * 1.02 ** up)
        const [low, high] = process.ranges.T
        return setsTemperature(law) && setFinal('T', s2.T + ((up + right) * (high - low)) / 100)
      },
    }
  }

  function setFinal(variable: 'V' | 'T', value: number) {
    // Outside its range a value is held at the nearer end. withFinal also marks it as the last
    // written, so another final value is the one computed.
    if (process) bench.move(withFinal(settings, variable, clamp(value, ...process.ranges[variable])))
  }
  /** A piston in the hand does not glide. */
  function pushPiston(V: number) {
    setFinal('V', V)
    // Read after setFinal, because the move may have put a newly solved process in the shared
    // variable.
    if (process) run?.jumpTo(process.s2)
  }
  function restart() {
    // Both go before the refresh, or solve would take up the old limits and the old animation
    // again.
    ranges = run = undefined
    bench.refresh()
  }
  function chain() {
    if (!process) return
    // The final state fills both states and `written` is emptied, so the next process starts with
    // no change and n as the value that follows. This has to be in the settings before restart
    // solves them.
    lab.assign(continueFrom(process))
    restart()
  }

  function rewind() {
    // The ranges stay, so the graph and sliders keep their limits while the animation begins
    // afresh.
    run = undefined
    bench.move({})
  }
  const chainButton = tgButton('2 → 1', chain, {
    title: 'Usar el estado 2 como nuevo estado inicial (para encadenar procesos)',
  })
  return {
    ...bench.view({
      controls: [
        tgRow(
          saidAs(lab.segmented('law', 'Ley', restart), {
            value: () => LAWS[settings.law].name.replace('Ley ', ''),
          }),
        ),
        ...controls.rows,
      ],
      transport: transportRow(bench.clock, rewind, chainButton),
      after: theory,
      isCalculator: true,
    }),
    menu: () => [lab.choices('law', 'Ley', restart)],
  }
})

function stateReport(process: Process, settings: Settings): Report {
  const { law, s1, s2, n, follows, result, units } = process
  const { P, V, T } = units
  const row = (name: string, state: typeof s1) => [
    name,
    P.text(state.P),
    V.text(state.V),
    T.text(state.T, 6),
    formatDecimal(state.T, 6),
  ]
  const amount = `n = ${formatMeasure(n, 'mol')}`
  const value1 = (one: keyof typeof s1) => `${one}₁ = ${units[one].text(s1[one])}`
  const value2 = (one: keyof typeof s1) => `${one}₂ = ${units[one].text(s2[one])}`
  const asked = askedStates(settings)
  // The amount belongs to neither state, so it has a text of its own and no subscript.
  const initial = follows === 'n' ? amount : value1(follows)
  const answers = { 1: initial, 2: value2(result) }
  // Tells where a computed initial value comes from when the headline does not show it.
  const source = follows === 'n' || asked.includes(1) ? '' : `${initial} sale de n. `
  return {
    // A law is chosen for its final state, also before one of its values is written.
    headline: [...new Set([...asked, 2] as const)].map((state) => answers[state]),
    tables: [[['Estado', 'P', 'V', 'T', 'T (K)'], row('1 · inicial', s1), row('2 · final', s2)]],
    notes: [`${amount} (no cambia: el recipiente está cerrado). ${source}${LAWS[law].held}`],
  }
}

/**
 * State 1 counts as 1. Hits go with speed over volume, so from 300 K to 1200 K at a fixed volume
 * both speed and hits double, and the pressure, their product, is four times as high.
 */
function kineticReport({ s1, s2 }: Process, { name, M }: { name: string; M: number }): Report {
  return {
    tables: [
      [
        ['', 'Estado 1', 'Estado 2'],
        [`v_rms = √(3RT/M) · ${name}`, ...[s1, s2].map(({ T }) => formatMeasure(rmsSpeed(T, M), 'm/s'))],
        [
          'Choques por segundo (relativos)',
          '1',
          `× ${formatDecimal(Math.sqrt(s2.T / s1.T) * (s1.V / s2.V), 3)}`,
        ],
        ['Presión (relativa)', '1', `× ${formatDecimal(s2.P / s1.P, 3)}`],
      ],
    ],
    notes: [
      'La rapidez de las moléculas crece con √T. La presión es el empuje de los choques contra el émbolo: más choques por segundo, y cada uno más fuerte si la molécula va más rápido (P ∝ choques/s × rapidez).',
    ],
  }
}

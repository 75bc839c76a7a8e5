import type { Children } from '../../../../kit/frames/controls.ts'
import { saidAs } from '../../../../kit/frames/given.ts'
import { tgRow } from '../../../../kit/frames/tool-parts.ts'
import { ARROWS } from '../../../../kit/keys.ts'
import type { PlaneStyle } from '../../../../kit/plot/tool-plane.ts'
import type { KeyEvent } from '../../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import type { Fields, SettingsOf } from '../fields.ts'
import { type Lab, simulationView, type TabView } from '../lab.ts'
import { setText } from '../readouts.ts'
import type { Pen } from './pen.ts'
import { type Plot, pointGraph } from './point-graph.ts'
import { createReport, type Report } from './report.ts'
import { createStage, type Hand } from './stage.ts'

/** An apparatus solved for the present settings: all that is shown of it. A change of the settings makes a new one. */
export interface Experiment {
  paint(pen: Pen, hand: Hand): void
  plot(): Plot
  report(): Report
  /** The line under the stage. */
  live?(isRunning: boolean): string
  /** An arrow key on the stage, as −1, 0 or 1 for each axis; false when it means nothing here. */
  nudge?(up: number, right: number): unknown
  /** Not called while something is held. */
  step?(dt: number): void
  /** Its plot and report change as it runs. */
  evolves?: boolean
}

export interface BenchOptions {
  label: string
  graphLabel: string
  graphStyle: Partial<PlaneStyle>
  /** Throws the sentence that says what is wrong with the settings. */
  solve(): Experiment
  /** Whether there is anything to run at present. */
  moves?(): boolean
  /** The motion is mere ornament: it has half the frames, and Enter does nothing. */
  ornamental?: boolean
}

/**
 * What the tabs of gases and fluids have in common: a stage with a live line, a graph with a point to drag and a report,
 * all of one experiment. It runs while the user wishes it to and the stage can be seen.
 */
export function createBench<F extends Fields>(lab: Lab<F>, options: BenchOptions) {
  const { solve, moves = () => true, ornamental } = options
  let experiment: Experiment | undefined
  let refusal = ''
  let [time, paintedAt] = [0, 0]

  const stage = createStage(
    options.label,
    () => time,
    (pen, hand) => {
      if (experiment) return experiment.paint(pen, hand)
      // A phone shows the stage alone.
      const lines = refusal.match(/.{1,56}(?:\s|$)/g) ?? []
      const gap = 17 * pen.colors.textScale
      for (const [at, line] of lines.entries())
        pen.text(line, 14, gap * (at + 1), { size: 13, color: pen.colors.bad, max: pen.W - 28 })
    },
  )
  const graph = lab.plane({
    style: options.graphStyle,
    ...pointGraph(options.graphLabel, () => experiment?.plot()),
  })
  graph.el.classList.add('ph-point-graph')
  const report = createReport(lab.ctx)
  const live = h('p.ph-live.ph-stage-live')
  const clock = lab.clock({
    autoplay: true,
    scene: stage.el,
    step(dt) {
      time += dt
      if (!stage.isHeld()) experiment?.step?.(dt)
    },
    render() {
      if (ornamental && time - paintedAt < 0.028) return
      paintedAt = time
      stage.paint()
    },
    readouts() {
      writeLive()
      if (!experiment?.evolves) return
      graph.redraw()
      report.show(experiment.report(), false)
    },
  })

  const writeLive = () => setText(live, experiment?.live?.(clock.running()) ?? '')
  lab.onDestroy(stage.dispose)

  function update() {
    clock.hold('mode', !moves())
    try {
      experiment = solve()
      report.show(experiment.report())
    } catch (error) {
      experiment = undefined
      refusal = (error as Error).message
      report.show({ refusal })
    }
    writeLive()
    stage.redraw()
    graph.redraw()
  }
  function refresh() {
    update()
    graph.fit()
  }
  function handleKey({ action }: KeyEvent) {
    const arrow = ARROWS[action ?? '']
    if (!arrow || document.activeElement !== stage.canvas || !experiment?.nudge) return false
    return experiment.nudge(-arrow.down, arrow.right) !== false
  }

  return {
    clock,
    /** After a control has changed the settings. */
    refresh,
    /** Changes the settings as a drag does: the graph keeps its view. */
    move(changes: Partial<SettingsOf<F>>) {
      lab.assign(changes)
      update()
    },
    view(parts: {
      controls: Children
      transport?: HTMLElement
      overGraph?: HTMLElement[]
      after?: HTMLElement
      isCalculator?: boolean
    }): TabView {
      const controls = h('.ph-mode', {}, parts.controls)
      refresh()
      return {
        ...simulationView({
          controls,
          scene: stage.el,
          transport: [parts.transport, live],
          output: [...report.answer, ...(parts.overGraph ?? []), graph.el, ...report.details, parts.after],
          isCalculator: parts.isCalculator,
        }),
        handleKey,
        compute: () => ornamental || clock.toggle(),
      }
    },
  }
}

/** A list of substances: an answer tells of the chosen one, if any, without the density that stands behind its name. */
export const substanceList = (list: HTMLLabelElement, name?: string): HTMLLabelElement =>
  saidAs(list, {
    name,
    value: () =>
      /^(.+) \(.+ kg\/m³\)$/.exec((list.control as HTMLSelectElement).selectedOptions[0]!.text)?.[1] ?? '',
  })

/** The controls of some modes only, a row for each list. */
export const rowsWhen = (lab: Pick<Lab<Fields>, 'showWhen'>, holds: () => boolean, ...rows: Children[]) =>
  lab.showWhen(
    holds,
    h(
      '.ph-mode.ph-long-names',
      {},
      rows.map((row) => tgRow(row)),
    ),
  )

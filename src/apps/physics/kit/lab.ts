import type { StepRecord } from '../../../engines/engine.ts'
import type { Children } from '../../../kit/frames/controls.ts'
import { skipRunningNumbers } from '../../../kit/frames/given.ts'
import * as saved from '../../../kit/frames/schema.ts'
import { formAndFigure, type TgApi, type TgTab, tgButton } from '../../../kit/frames/tool-frame.ts'
import { readByOneWriter } from '../../../kit/one-writer.ts'
import { createToolPlane, type ToolPlane, type ToolPlaneOptions } from '../../../kit/plot/tool-plane.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { isTextField } from '../../../shell/ui/text-field.ts'
import { createSimClock, type SimClock, type SimClockOptions } from './clock.ts'
import { bindControls, type Controls } from './controls.ts'
import type { Fields, SettingsOf } from './fields.ts'
import { prefersReducedMotion } from './scrolling.ts'
import { createStripChart, type StripChart, type StripChartOptions } from './strip-chart.ts'
import { createWorkedSteps, type WorkedSteps } from './worked-steps.ts'

/** The default export of a tab's `index.ts`; made by `defineTab`. */
export type PhysicsTab = (api: TgApi<Record<string, unknown>>, id: string) => TgTab

/**
 * What a tab is built with. Whatever it makes here is looked after: clocks stop when the tab is hidden and answer to
 * Enter, planes get their keys and save their style, and all is destroyed with the tab.
 */
export interface Lab<F extends Fields> extends Controls<F> {
  ctx: AppContext
  /** The tab's live record, checked against its fields. The controls write it; so does `assign`. */
  settings: SettingsOf<F>
  /** After a change made by hand deep inside `settings`. */
  persist(): void
  reducedMotion: boolean
  /**
   * With `autoplay` it plays whenever the tab is shown, unless the user has paused it or wants no motion. It rests while
   * its `scene` is out of sight.
   */
  clock(options: SimClockOptions & { autoplay?: boolean; scene?: Element }): SimClock
  /** A plane that leaves swipes and the wheel to the page. Give it a `style` out of `settings` to have that saved. */
  plane<Handle = string>(options: ToolPlaneOptions<Handle>): ToolPlane
  chart(options: StripChartOptions): StripChart
  steps(write: () => readonly StepRecord[]): WorkedSteps
  /** For what else must end with the tab: a canvas of its own, a sound, a timer. */
  onDestroy(end: () => void): void
}

/** What a tab's `build` gives. Without a `compute`, Enter outside the fields starts and pauses the clock. */
export interface TabView extends Partial<Omit<TgTab, 'el' | 'destroy' | 'answer'>> {
  content: Children
  /** What Enter brings into view. */
  answer?: HTMLElement | (() => HTMLElement)
}

/**
 * Makes a tab of its subject (as the breadcrumb ends), the fields of its saved record and what builds it. `renew` brings what an
 * older version has saved to those fields.
 *
 *     export default defineTab('caída libre', { h: ranged(10, 1, 100, 1) }, (lab) => {
 *       const clock = lab.clock({ step, render })
 *       return simulationView({ controls: lab.slider('h', 'h (m)', restart), scene, transport, output })
 *     })
 */
export function defineTab<F extends Fields>(
  subject: string,
  fields: F,
  build: (lab: Lab<F>) => TabView,
  renew = (saved: Record<string, unknown>) => saved,
): PhysicsTab {
  return ({ ctx, state, persist }, id) => {
    const settings = ctx.store.reading('physics', () => {
      const settings = saved.record(fields).after(renew).restoreIn(state, id) as SettingsOf<F>
      persist()
      return settings
    })
    const reducedMotion = prefersReducedMotion()
    const clocks: { clock: SimClock; autoplay: boolean }[] = []
    const planes: Pick<ToolPlane, 'handleKey'>[] = []
    const endings: (() => void)[] = []
    function own<Part extends { destroy(): void }>(part: Part): Part {
      endings.push(part.destroy)
      return part
    }
    function withKeys<Part extends Pick<ToolPlane, 'handleKey' | 'destroy'>>(plane: Part): Part {
      planes.push(plane)
      return own(plane)
    }

    const { content, answer, ...view } = build({
      ...bindControls(fields, settings, persist),
      ctx,
      settings,
      persist,
      reducedMotion,
      clock({ autoplay = false, scene, readouts, ...options }) {
        function writeReadouts() {
          readouts?.()
          skipRunningNumbers(el)
        }
        const clock = own(createSimClock({ ...options, readouts: writeReadouts }))
        clocks.push({ clock, autoplay })
        clock.hold('tab', true)
        if (autoplay && !reducedMotion) clock.play()
        if (scene) {
          const observer = new IntersectionObserver((entries) =>
            clock.hold('scene', !entries.at(-1)!.isIntersecting),
          )
          observer.observe(scene)
          endings.push(() => observer.disconnect())
        }
        return clock
      },
      plane: (options) =>
        withKeys(createToolPlane({ pageScroll: true, coma: true, onStyle: persist, ...options })),
      chart: (options) => withKeys(createStripChart(options)),
      steps: (write) => own(createWorkedSteps(ctx, write)),
      onDestroy: (end) => void endings.push(end),
    })

    const el = h('.tg-view', {}, h('p.tg-crumb', {}, `Física › ${subject}`), content)
    readByOneWriter(el, { takesNumbers, tell: ctx.toast })
    return {
      compute: () => clocks[0]?.clock.toggle(),
      computesApart: true,
      ...view,
      get answer() {
        return typeof answer === 'function' ? answer() : answer
      },
      el,
      render() {
        view.render?.()
        for (const { clock } of clocks) clock.hold('tab', false)
      },
      onHide() {
        for (const { clock, autoplay } of clocks) {
          clock.hold('tab', true)
          if (!autoplay) clock.pause()
        }
        view.onHide?.()
      },
      handleKey: (key) => view.handleKey?.(key) || planes.some((plane) => plane.handleKey(key)),
      destroy() {
        for (const end of endings) end()
      },
    }
  }
}

/** A wide field is searched with, or takes a list, whose reader asks what 100,220 means. */
const takesNumbers = (field: HTMLInputElement) => !field.matches('.tg-wide') || field.value.includes(';')

/**
 * The usual tab: controls, the scene, then readouts, charts and steps. On a wide screen the scene stands beside the rest
 * and stays while that scrolls. Enter brings it into view, but after a value the output, where `isCalculator` says that the
 * numbers are what is asked for.
 */
export function simulationView({
  controls,
  scene,
  transport,
  output,
  isCalculator = false,
}: {
  controls: Children
  scene: HTMLElement
  /** What stands right under the scene: `transportRow`, a legend. */
  transport?: Children
  output: Children
  isCalculator?: boolean
}): TabView {
  const details = h('.tg-out', {}, output)
  // The charts below them need not be in view.
  const numbers = () => details.querySelector<HTMLElement>(':scope > :not(.given)')!
  const content = formAndFigure({
    form: h('.ph-controls', {}, controls),
    figure: h('.ph-scene', {}, scene, transport),
    details,
  })
  return { content, answer: () => (isCalculator && isTextField(document.activeElement) ? numbers() : scene) }
}

/** Play, the speed, and what stands between them; a function there is what "Reiniciar" does. */
export function transportRow(clock: SimClock, ...between: (Children | (() => void))[]): HTMLElement {
  const buttons = between.map((part) => (typeof part === 'function' ? tgButton('↺ Reiniciar', part) : part))
  return h('.row.ph-transport', {}, clock.playBtn, ...buttons, clock.speedSl)
}

import type { StepRecord } from '../../../engines/engine.ts'
import { runAtOnce, runInSlices } from '../../../engines/slices.ts'
import { tgFill } from '../../../kit/frames/tool-parts.ts'
import { createLatest } from '../../../kit/latest.ts'
import { createStepList } from '../../../kit/steps.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'

type Typesetter = Pick<AppContext, 'renderLatex'>

/** Worked steps that follow a slider. Typesetting is too slow for each move: they fade, and are written when it rests. */
export interface WorkedSteps {
  el: HTMLElement
  /** The data have changed. The first call writes at once. */
  refresh(): void
  destroy(): void
}

export function createWorkedSteps(ctx: Typesetter, write: () => readonly StepRecord[]): WorkedSteps {
  const el = h('.ph-steps')
  const latest = createLatest()
  let timer: number | undefined

  function show(list: HTMLElement) {
    tgFill(el, list.hasChildNodes() && list)
    el.ariaBusy = 'false'
  }
  function stop() {
    clearTimeout(timer)
    latest.cancel()
  }
  return {
    el,
    refresh() {
      if (el.ariaBusy === null) return show(runAtOnce(typesetSteps(ctx, write())))
      el.ariaBusy = 'true'
      stop()
      timer = window.setTimeout(
        () => latest.run((signal) => runInSlices(typesetSteps(ctx, write()), signal), show, console.error),
        REST_MS,
      )
    },
    destroy: stop,
  }
}

/** The list of the steps, one at a time: all together they take too long for one task. */
export function* typesetSteps(ctx: Typesetter, steps: readonly StepRecord[]): Generator<void, HTMLElement> {
  const list = createStepList([], ctx)
  for (const step of steps) {
    list.append(...createStepList([step], ctx).children)
    yield
  }
  return list
}

const REST_MS = 160

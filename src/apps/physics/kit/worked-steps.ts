import type { StepRecord } from '../../../engines/engine.ts'
import { tgFill, tgSteps } from '../../../kit/frames/tool-parts.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'

/** Worked steps that follow a slider. Typesetting is too slow for each move: they fade, and are written when it rests. */
export interface WorkedSteps {
  el: HTMLElement
  /** The data have changed. The first call writes at once. */
  refresh(): void
  destroy(): void
}

export function createWorkedSteps(
  ctx: Pick<AppContext, 'renderLatex'>,
  write: () => readonly StepRecord[],
): WorkedSteps {
  const el = h('.ph-steps')
  let timer: number | undefined

  function typeset() {
    tgFill(el, tgSteps(ctx, write()))
    el.ariaBusy = 'false'
  }
  return {
    el,
    refresh() {
      if (el.ariaBusy === null) return typeset()
      el.ariaBusy = 'true'
      clearTimeout(timer)
      timer = window.setTimeout(typeset, REST_MS)
    },
    destroy: () => clearTimeout(timer),
  }
}

const REST_MS = 160

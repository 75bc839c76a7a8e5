import type { StepRecord } from '../../../engines/engine.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import type { Children } from '../../../kit/frames/controls.ts'
import { nxBox } from '../../../kit/frames/numeric/numeric-parts.ts'
import { tgError, tgFill, tgLatex, tgSection, tgSteps } from '../../../kit/frames/tool-parts.ts'
import { createLatest } from '../../../kit/latest.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'

export { nxFormatNumber as odeFormat } from '../../../kit/frames/table.ts'

export const numberLatex = (value: number, digits = 5) => writeNumber(value, digits).latex
export const odeWarnings = (texts: string[]) => texts.map((text) => nxBox('warn', text))

/** A formula that breaks into lines where it is too wide. */
export const longFormula = (ctx: AppContext, latex: string) =>
  h('.math', {}, tgLatex(ctx, `\\displaystyle ${latex}`))

export const captioned = (ctx: AppContext, caption: string, latex?: string) =>
  latex && h('div', {}, h('p.note', {}, caption), longFormula(ctx, latex))

export const odeSteps = (ctx: AppContext, steps: StepRecord[], open = true) =>
  steps.length > 0 && Object.assign(tgSection('Pasos', tgSteps(ctx, steps)), { open })

/** Where a tab says what it has found. Only its newest computation counts; one that is left unfinished runs again. */
export function createOutput(planes: { update(figure: null): void; stop(): void; redraw(): void }[]) {
  const [answer, details] = [h('.ode-stack'), h('.ode-stack')]
  const latest = createLatest()
  let isDone = false
  function fill(summary: Children, more?: Children) {
    tgFill(answer, summary)
    tgFill(details, more)
  }
  return {
    answer,
    details,
    /** Nothing of an older input stays on the screen when this one fails. */
    run<Result>(
      work: (signal: AbortSignal) => Result | Promise<Result>,
      show: (result: Result) => [summary: Children, details?: Children],
      busyText?: string,
    ) {
      isDone = false
      answer.ariaBusy = 'true'
      if (busyText) fill(h('p.note.busy', {}, busyText))
      const end = (summary: Children, more?: Children) => {
        isDone = true
        answer.ariaBusy = 'false'
        fill(summary, more)
      }
      latest.run(
        work,
        (result) => end(...show(result)),
        ({ message }) => {
          for (const plane of planes) plane.update(null)
          end(tgError(message))
        },
      )
    },
    /** The members of a tab that starts `compute` when it is shown without an answer. */
    lifecycle: (compute: () => void) => ({
      compute,
      render() {
        for (const plane of planes) plane.redraw()
        if (!isDone) compute()
      },
      onHide() {
        latest.cancel()
        for (const plane of planes) plane.stop()
      },
    }),
  }
}

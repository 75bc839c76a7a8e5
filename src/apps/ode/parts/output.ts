import type { StepRecord } from '../../../engines/engine.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import type { Children } from '../../../kit/frames/controls.ts'
import { saidAs } from '../../../kit/frames/given.ts'
import { nxBox } from '../../../kit/frames/numeric/numeric-parts.ts'
import { tgError, tgFill, tgLatex, tgSection, tgSteps } from '../../../kit/frames/tool-parts.ts'
import { writePrime } from '../../../kit/keys.ts'
import { createLatest } from '../../../kit/latest.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { Controls, Field } from './controls.ts'
import type { createOdePlane } from './plane.ts'

export { nxFormatNumber as odeFormat } from '../../../kit/frames/table.ts'

export const numberLatex = (value: number, digits = 5) => writeNumber(value, digits).latex
export const odeWarnings = (texts: string[]) => texts.map((text) => nxBox('warn', text))

/** A formula that breaks into lines where it is too wide. */
export const longFormula = (ctx: AppContext, latex: string) =>
  h('.math', {}, tgLatex(ctx, `\\displaystyle ${withOpenBrackets(latex)}`))

export const captioned = (ctx: AppContext, caption: string, latex?: string) =>
  latex && h('div', {}, h('p.note', {}, caption), longFormula(ctx, latex))

export const odeSteps = (ctx: AppContext, steps: StepRecord[], open = true) =>
  steps.length > 0 && Object.assign(tgSection('Pasos', tgSteps(ctx, steps)), { open })

/** Where a tab says what it has found. Only its newest computation counts; one that is left unfinished runs again. */
export function createOutput(
  controls: Pick<Controls, 'settle' | 'atFault'>,
  planes: ReturnType<typeof createOdePlane>[],
) {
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
      controls.settle()
      answer.ariaBusy = 'true'
      if (busyText) fill(h('p.note.busy.for-algebra', {}, busyText))
      const end = (summary: Children, more?: Children) => {
        isDone = true
        answer.ariaBusy = 'false'
        fill(summary, more)
      }
      latest.run(
        work,
        (result) => end(...show(result)),
        (error) => {
          for (const plane of planes) plane.update(null)
          end(tgError(error.message, controls.atFault(error)))
        },
      )
    },
    /** The members of a tab that starts `compute` when it is shown without an answer. Primes go into the `equation`. */
    lifecycle: (compute: () => void, equation?: Field) => ({
      compute,
      handleKey: (key: KeyEvent) =>
        planes.some((plane) => plane.handleKey(key)) ||
        (equation !== undefined && writePrime(equation.control, key)),
      render() {
        for (const plane of planes) plane.redraw()
        if (!isDone) compute()
      },
      onHide() {
        latest.cancel()
        for (const plane of planes) plane.stop()
      },
      destroy() {
        for (const plane of planes) plane.destroy()
      },
    }),
  }
}

/** Details that are the answer of their tab: they begin with the texts, by their names, that they are about. */
export function answerBelow(details: HTMLElement, texts: Record<string, () => string>): HTMLElement {
  details.ariaLive = 'polite'
  const given = Object.entries(texts).map(([name, value]) => saidAs(h('span'), { name, value }))
  return h('div', {}, given, details)
}

/** Outer brackets of the height that they need, but such that a long line can break between them. */
function withOpenBrackets(latex: string): string {
  let [written, done, depth, start] = ['', 0, 0, 0]
  for (const { 0: sign, index } of latex.matchAll(/\\(?:left|right)(?:\(|\))?|(?<!\\)[{}]/g)) {
    const opens = sign === '{' || sign.startsWith('\\left')
    if (opens && depth++ === 0) start = index
    if (opens || --depth > 0 || sign !== '\\right)' || index - start < 60) continue
    const inside = latex.slice(start + '\\left('.length, index)
    const size = inside.includes('\\frac') ? 'bigg' : 'big'
    written += `${latex.slice(done, start)}\\${size}l(${inside}\\${size}r)`
    done = index + sign.length
  }
  return written + latex.slice(done)
}

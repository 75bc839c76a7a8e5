import type { ConicAnalysis, GeneralConic } from '../../../domain/geometry/conics.ts'
import type { Children } from '../../../kit/frames/controls.ts'
import { tgError, tgFill, tgLatex, tgLatexTable, tgSection, tgSteps } from '../../../kit/frames/tool-frame.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { conicLatex } from '../toolkit/writing.ts'

export type Typesetter = Pick<AppContext, 'renderLatex'>
type Writer = (typesetter: Typesetter) => Children[]

/** What a tab says: in short, before the figure, and at length after it. */
export interface Result {
  answer: Writer
  details?: Writer
}

export function createOutput(ctx: Typesetter) {
  const [answer, details] = [createRegion(ctx), createRegion(ctx)]
  let timer = 0
  return {
    answer: answer.el,
    details: details.el,
    /**
     * With `isMoving`, as in a drag, the details wait for a pause: they are a dozen formulas. The answer then keeps its
     * height, or the figure below it would slip away under the finger.
     */
    show(result: Result, isMoving = false) {
      clearTimeout(timer)
      const { style, offsetHeight } = answer.el
      style.blockSize = isMoving ? `${offsetHeight}px` : ''
      style.overflow = isMoving ? 'hidden' : ''
      answer.fill(result.answer)
      if (!isMoving) return details.fill(result.details)
      details.el.ariaBusy = 'true'
      timer = window.setTimeout(() => details.fill(result.details), 120)
    },
  }
}

export const failure = (message: string): Result => ({ answer: () => [tgError(message)] })

export const headline = (text: string): HTMLElement => h('p.tg-big', {}, text)

/** The type of a conic, its equations, its elements and how they are found. */
export function conicResult(analysis: ConicAnalysis, q: GeneralConic): Result {
  if (!analysis.ok) return failure(analysis.error)
  const { type, canonical, elements, steps } = analysis
  const formula = (ctx: Typesetter, latex: string) =>
    h('.con-formula', {}, tgLatex(ctx, `\\displaystyle ${latex}`))
  return {
    answer: (ctx) => [headline(type), formula(ctx, `\\text{General: } \\allowbreak ${conicLatex(q)}`)],
    details: (ctx) => [
      formula(ctx, `\\text{Reducida${q.B ? ' (ejes girados)' : ''}: } \\allowbreak ${canonical}`),
      elements.length > 0 && tgSection('Elementos', tgLatexTable(ctx, elements)),
      tgSection('Cómo se identifica', tgSteps(ctx, steps)),
    ],
  }
}

/** A place that is written anew often. Formulas that it held are not typeset again, and closed sections stay closed. */
function createRegion(ctx: Typesetter) {
  const el = h('.tg-out.con-result')
  let formulas = new Map<string, HTMLElement>()
  function fill(write?: Writer) {
    const before = formulas
    formulas = new Map()
    const closed = [...el.querySelectorAll('.tg-sec:not([open]) > summary')].map((title) => title.textContent)
    const nodes = write?.({
      renderLatex(element, latex, display) {
        const key = `${display} ${latex}`
        const typeset = before.get(key)?.firstElementChild
        if (typeset) element.append(typeset)
        else ctx.renderLatex(element, latex, display)
        formulas.set(key, element)
      },
    })
    tgFill(el, ...(nodes ?? []))
    for (const section of el.querySelectorAll<HTMLDetailsElement>('.tg-sec')) {
      section.open = !closed.includes(section.firstElementChild!.textContent)
    }
    el.ariaBusy = null
  }
  return { el, fill }
}

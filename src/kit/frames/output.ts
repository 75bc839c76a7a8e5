import type { AppContext } from '../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import type { Child, Children } from './controls.ts'
import { tgError, tgFill, tgNote } from './tool-parts.ts'

export type Typesetter = Pick<AppContext, 'renderLatex'>
type Writer = (typesetter: Typesetter) => Child | Children[]

/** What a tab says. It is written when it is shown: a test can ask for its conclusion without a page. */
export interface Output {
  /** Its conclusion, or why there is none. */
  title?: string
  isError?: true
  /** How numbers such as 1.500 were read. */
  notes?: readonly string[]
  /** What else stands before the figure. */
  answer?: Writer
  /** What follows the figure: tables and steps. */
  details?: Writer
}

export const failure = (title: string): Output => ({ title, isError: true })

/** The places where a tab says its output. */
export function createOutput(ctx: Typesetter) {
  const [answer, details] = [createRegion(ctx), createRegion(ctx)]
  let timer = 0
  return {
    answer: answer.el,
    details: details.el,
    /**
     * With `isMoving`, as in a drag, the details wait for a pause: they are a dozen formulas.
     */
    show({ title, isError, notes = [], ...output }: Output, isMoving = false) {
      clearTimeout(timer)
      const conclusion = title && (isError ? tgError(title) : h('p.tg-big', {}, title))
      answer.fill([conclusion, ...notes.map(tgNote)], output.answer)
      if (!isMoving) return details.fill([], output.details)
      details.el.ariaBusy = 'true'
      timer = window.setTimeout(() => details.fill([], output.details), 120)
    },
  }
}

/** A place that is written anew often. Formulas that it held are not typeset again, and closed sections stay closed. */
function createRegion(ctx: Typesetter) {
  const el = h('.tg-out')
  let formulas = new Map<string, HTMLElement>()
  function fill(first: Child[], write?: Writer) {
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
    tgFill(el, ...first, ...[nodes].flat())
    for (const section of el.querySelectorAll<HTMLDetailsElement>('.tg-sec')) {
      section.open = !closed.includes(section.firstElementChild!.textContent)
    }
    el.ariaBusy = null
  }
  return { el, fill }
}

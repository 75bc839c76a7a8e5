import type { Children } from '../../../../../kit/frames/controls.ts'
import { ElementBuilder as h } from '../../../../../shell/ui/dom.ts'
import type { Lab } from '../../../kit/lab.ts'
import type { NetworkAnalysis } from '../circuits/network-analysis.ts'
import type { FilterDesign } from '../designer/design.ts'
import type { FILTER_FIELDS } from '../settings.ts'
import type { Warning } from '../warning.ts'

export type FilterLab = Lab<typeof FILTER_FIELDS>

export type Filter = FilterDesign | NetworkAnalysis

export interface FilterView {
  el: HTMLElement
  /** Shows a filter, or nothing. One that works on for long gives a promise, and ends when it is aborted. */
  pon(filter: Filter | undefined, signal: AbortSignal): unknown
}

/** A view under a title that folds it. Folded, it computes nothing. `build` gets what redraws it alone. */
export function createFold(title: string, build: (again: () => void) => FilterView, open = true) {
  let filter: Filter | undefined
  let work = new AbortController()
  const view = build(() => {
    expire(filter)
    catchUp()
  })
  const el = h(
    'details.fold.tg-sec.fl-bloque',
    { open, ontoggle: catchUp },
    h('summary.tg-h', {}, title),
    view.el,
  )
  let isDue = false
  let isInSight = true
  new IntersectionObserver((entries) => (isInSight = entries.at(-1)!.isIntersecting)).observe(el)

  /** The filter has changed; the view follows at `catchUp`. */
  function expire(next: Filter | undefined) {
    work.abort()
    filter = next
    isDue = true
    el.ariaBusy = String(el.open)
  }
  async function catchUp() {
    if (!isDue || !el.open) return
    isDue = false
    work = new AbortController()
    const { signal } = work
    try {
      await view.pon(filter, signal)
      if (!signal.aborted) el.ariaBusy = 'false'
    } catch (error) {
      if (!signal.aborted) throw error
    }
  }
  return { el, expire, catchUp, isInSight: () => isInSight }
}

export const stack = (...children: Children[]) => h('.fl-pila', {}, ...children)

export const warningNote = ({ texto, grave }: Warning) =>
  h('p.verdict', { role: 'note', 'data-ok': grave && 'false' }, texto)

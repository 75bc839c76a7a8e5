/*
 * Shows either a worked answer or an error message in one and the same element. `show` puts the
 * fixed parts in place if they are not there and hands each line to `write`, which compares it
 * with what the element last held. `fail` swaps the parts for the message, but they keep their
 * content for the next answer.
 */
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { displayStyleLatex } from '../../../shell/ui/latex.ts'
import type { Step } from '../operations/result.ts'
import { setText } from './parts.ts'

/**
 * A worked answer, and what can be done with it before its steps; or the reason why there is none. It follows a drag, so
 * only the lines that changed are typeset.
 */
export function createResultView({ renderLatex }: AppContext, ...actions: HTMLElement[]) {
  const title = h('p.vx-res-title')
  const summary = h('.vx-sum')
  const verdict = h('p.vx-verdict')
  const steps = h('ol.vx-steps')
  const notes = h('ul.vx-notes')
  const parts = [
    title,
    summary,
    verdict,
    ...actions,
    h('details.fold.vx-det', { open: true }, h('summary', {}, 'Paso a paso'), steps),
    notes,
  ]
  const el = h('.vx-result')
  // The source last written to each line element. Being weak, it lets go of list items that were
  // removed.
  const shown = new WeakMap<Element, string>()

  function write(target: HTMLElement, line: Step) {
    // Compared as text, since equal lines may arrive as different objects.
    const source = JSON.stringify(line)
    if (shown.get(target) === source) return
    shown.set(target, source)
    const content = 'tex' in line ? h('.math.vx-tex') : h('span.vx-steptext', {}, line.t)
    if ('tex' in line) renderLatex(content, displayStyleLatex(line.tex))
    target.replaceChildren(content)
  }

  function fill(list: HTMLElement, lines: readonly Step[]) {
    // Going from 5 steps to 3 drops the last two items and reuses the others; missing ones are
    // appended below.
    while (list.children.length > lines.length) list.lastChild!.remove()
    for (const [i, line] of lines.entries())
      write((list.children[i] ?? list.appendChild(h('li'))) as HTMLElement, line)
  }

  return {
    el,
    show(result: { title: string; tex: string; steps: Step[]; notes?: string[]; verdict?: string }) {
      if (!title.parentNode) el.replaceChildren(...parts)
      setText(title, result.title)
      setText(verdict, result.verdict ?? '')
      write(summary, { tex: result.tex })
      fill(steps, result.steps)
      fill(notes, result.notes?.map((t) => ({ t })) ?? [])
    },
    fail(message: string) {
      // Repeating the same message would insert a new alert, which screen readers could announce
      // again.
      if (el.textContent !== message) el.replaceChildren(h('p.error.vx-error', { role: 'alert' }, message))
    },
  }
}

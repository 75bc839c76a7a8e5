/*
 * Shows the chemistry tools one at a time under a strip of chips. Clicks, menu entries, arrow keys
 * and a tool handing over an equation all go through `choose`, which swaps the visible tool, saves
 * the choice and keeps `chosen` in step with it. `built` holds the tools made so far at their
 * positions in the list, so one that is left is hidden with its contents, not made anew.
 */
import { bringIntoView } from '../../../kit/frames/answer.ts'
import { applyDpad } from '../../../kit/frames/d-pad.ts'
import { ElementBuilder as h, hideElement } from '../../../shell/ui/dom.ts'
import { createScrollRow } from '../../../shell/ui/scroll-row.ts'
import type { PeriodicTab, PeriodicTabContext } from '../frame.ts'
import { createBalanceTool } from './balance.ts'
import { createGasTool } from './gas.ts'
import { createMolarMassTool } from './molar-mass.ts'
import { createPhTool } from './ph.ts'
import { createSolutionsTool } from './solutions.ts'
import { createStoichiometryTool } from './stoichiometry.ts'
import type { ChemTool } from './tool.ts'

const CHEMISTRY_TOOLS = [
  { id: 'molar', label: 'Masa molar', make: createMolarMassTool },
  { id: 'balanceo', label: 'Balanceo', make: createBalanceTool },
  { id: 'estequiometria', label: 'Estequiometría', make: createStoichiometryTool },
  { id: 'disoluciones', label: 'Disoluciones', make: createSolutionsTool },
  { id: 'ph', label: 'pH', make: createPhTool },
  { id: 'gas', label: 'Gas ideal', make: createGasTool },
] as const

/** A strip of tools, each built when it is first chosen. */
export function createChemistryTab(context: PeriodicTabContext): PeriodicTab {
  const { quimica } = context.state
  const built: ChemTool[] = []
  // `quimica.tool` has to be one of the ids above, because `choose` uses this position without
  // checking it.
  let chosen = CHEMISTRY_TOOLS.findIndex(({ id }) => id === quimica.tool)
  const buttons = CHEMISTRY_TOOLS.map(({ label }, at) =>
    h('button.chip', { type: 'button', role: 'tab', onclick: () => choose(at) }, label),
  )
  const strip = createScrollRow(
    h('div', { role: 'tablist', 'aria-label': 'Herramientas de química' }, buttons),
    {
      prev: 'Herramientas anteriores',
      next: 'Más herramientas',
    },
  )
  const el = h('.pt-chemistry', {}, strip.el)

  function choose(at: number) {
    const { id, label, make } = CHEMISTRY_TOOLS[at]!
    // The old tool is hidden while `chosen` still points to it. On the first call both positions
    // are equal and nothing is built yet, so the test also keeps that call from reaching into an
    // empty slot.
    if (at !== chosen) hideElement(built[chosen]!.el)
    chosen = at
    quimica.tool = id
    if (!built[at]) {
      built[at] = make(context, weigh)
      el.append(Object.assign(built[at].el, { ariaLabel: label }))
    }
    built[at].el.hidden = false
    for (const [other, button] of buttons.entries()) button.ariaSelected = String(other === at)
    strip.reveal(buttons[at]!)
    // The first call comes before `el` has been returned and placed, so there may be no parent to
    // scroll.
    el.parentElement?.scrollTo(0, 0)
    context.persist()
  }
  // `choose` must go first: it builds the tool if need be and makes `built[chosen]` the one to
  // receive the equation.
  function weigh(equation: string) {
    choose(CHEMISTRY_TOOLS.findIndex(({ id }) => id === 'estequiometria'))
    built[chosen]!.weigh?.(equation)
  }
  choose(chosen)

  return {
    el,
    // Made on request, so the menu is that of the tool chosen at that moment.
    entries: () => [
      {
        label: 'Herramienta',
        children: CHEMISTRY_TOOLS.map(({ label }, at) => ({ label, run: () => choose(at) })),
      },
      ...(built[chosen]!.menu ?? []),
    ],
    // True means that the key was used. Left and right are refused while the focus is inside the
    // tool, which leaves them to the field being written in.
    onKey(key, pane) {
      const { action } = key
      const tool = built[chosen]!.el
      const active = document.activeElement as HTMLElement
      if (applyDpad(pane, key)) return true
      if (action === 'enter') revealAnswer(pane, tool, active)
      else if (action === 'esc' && el.contains(active)) active.blur()
      else if ((action === 'left' || action === 'right') && !tool.contains(active)) {
        // Wraps around at both ends: with six tools, left from 0 gives (0 + 5) % 6 = 5, and right
        // from 5 gives 0.
        choose((chosen + (action === 'left' ? buttons.length - 1 : 1)) % buttons.length)
      } else return false
      return true
    },
  }
}

/** Tools compute as they are typed in, so all that Enter has left to do is to show the answer after the focus. */
function revealAnswer(pane: HTMLElement, tool: HTMLElement, active: Element) {
  const answers = [...tool.querySelectorAll<HTMLElement>('.tg-out')]
  // A tool may have several answers, as stoichiometry does. The first one after the focus in
  // document order is that of the section being filled in; past the last one, nothing moves.
  const next = answers.find(
    (answer) => active.compareDocumentPosition(answer) & Node.DOCUMENT_POSITION_FOLLOWING,
  )
  if (next) bringIntoView(pane, next)
}

import type { CasDefinition, CasSuccess } from '../../../engines/engine.ts'
import { decimalBeside } from '../../../engines/text/cas-text.ts'
import { casValueToPlain } from '../../../engines/text/command-bridge.ts'
import { shownFormula } from '../../../engines/text/shown-formula.ts'
import { ANGLE_NAMES } from '../../../engines/text/wording.ts'
import { createStepList } from '../../../kit/steps.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import {
  HOME_ICONS,
  type IconNode,
  iconClose,
  iconCopy,
  iconElement,
  iconPencil,
  iconPlot,
  iconRedo,
  iconTrash,
  iconWarning,
} from '../../../shell/ui/icons.ts'
import { displayStyleLatex } from '../../../shell/ui/latex.ts'
import { type CasEntry, entryPlotText, remarksOn } from './entries.ts'

export type EntryAction =
  | 'cancel'
  | 'delete'
  | 'steps'
  | 'copy-input'
  | 'copy-latex'
  | 'copy-text'
  | 'reuse-input'
  | 'reuse-result'
  | 'plot'
  | 'calculator'

export interface EntryCell {
  el: HTMLElement
  /** Shows how the entry stands now; what has not changed is not typeset again. */
  update(): void
}

export interface CellParts {
  renderLatex: AppContext['renderLatex']
  /** The user's own variables and functions. */
  definitions(): readonly CasDefinition[]
}

/** One entry on the screen: what was asked, the answer, and what can be done with it. */
export function renderCasEntry(
  entry: CasEntry,
  { renderLatex, definitions }: CellParts,
  onAction: (action: EntryAction, entry: CasEntry) => void,
): EntryCell {
  const input = h('.nb-in', {
    dataset: { part: 'input' },
    title: 'Entrada (Enter la copia a la línea de edición)',
  })
  const output = h('.nb-out', { dataset: { part: 'result' }, 'aria-live': 'polite' })
  let extras = h('.nb-extras')
  const arrow = h('span.nb-arrow', { 'aria-hidden': 'true' }, '▸')
  const el = h(
    'li.nb-entry',
    { role: 'listitem', dataset: { id: entry.id } },
    h('.nb-line', {}, input, arrow, output),
    extras,
  )
  let shownInput: string | undefined
  let shownResult: CasEntry['result']
  let steps: HTMLElement | undefined

  const button = (action: EntryAction, icon: IconNode | null, title: string, label?: string) =>
    h(
      label ? 'button.btn.ghost.nb-action' : 'button.btn.icon.ghost.nb-action',
      { type: 'button', title, 'aria-label': title, onclick: () => onAction(action, entry) },
      icon && iconElement(icon, { size: 16 }),
      label,
    )

  function showInput() {
    const { result } = entry
    const latex = entry.srcLatex ?? (result?.ok ? result.inputLatex : undefined)
    if (shownInput === (latex ?? entry.input)) return
    shownInput = latex ?? entry.input
    input.classList.toggle('mono', !latex)
    if (latex) renderLatex(input, displayStyleLatex(shownFormula(latex, definitions())))
    else input.textContent = entry.input
  }

  function showOutput() {
    const { status, result } = entry
    output.classList.toggle('nb-failed', result?.ok === false)
    if (!result) {
      output.replaceChildren(
        h('span.busy.for-algebra', {}, status === 'queued' ? 'En cola…' : 'Calculando…'),
        button('cancel', iconClose, 'Cancelar cálculo'),
      )
    } else if (result.ok) {
      const answer = h('.exact')
      if (result.latex) renderLatex(answer, displayStyleLatex(result.latex))
      else answer.textContent = result.text
      output.replaceChildren(answer)
      if (result.angle) output.append(h('span.nb-unit', {}, `en ${ANGLE_NAMES[result.angle]}`))
    } else {
      output.replaceChildren(iconElement(iconWarning, { size: 17 }), h('span', {}, result.error || 'Error'))
    }
  }

  function showExtras() {
    const { result } = entry
    const shown = h('.nb-extras', {}, result && (result.ok ? detailsOf(result) : repairs()))
    extras.replaceWith(shown)
    extras = shown
    steps = undefined
  }

  const repairs = () =>
    h(
      '.nb-actions',
      {},
      button('reuse-input', iconPencil, 'Editar entrada', 'Editar entrada'),
      button('delete', iconTrash, 'Borrar línea'),
    )

  function detailsOf(result: CasSuccess) {
    const { text, steps } = result
    const decimals = decimalBeside(result)
    const remarks = remarksOn(entry, definitions())
    return [
      decimals && h('p.nb-approx', { title: 'Valor decimal' }, decimals),
      remarks.length > 0 &&
        h(
          'ul.nb-warnings',
          {},
          remarks.map((remark) => h('li', {}, iconElement(iconWarning, { size: 15 }), h('span', {}, remark))),
        ),
      h(
        '.nb-actions',
        {},
        steps.length > 0 &&
          h('button.btn.ghost.nb-steps', {
            type: 'button',
            title: 'Ver pasos de la solución',
            onclick: () => onAction('steps', entry),
          }),
        h(
          '.nb-tools',
          {},
          button('copy-text', iconCopy, 'Copiar texto'),
          button('copy-latex', null, 'Copiar LaTeX', 'TeX'),
          button('reuse-result', iconRedo, 'Reutilizar resultado'),
          entryPlotText(entry) !== null && button('plot', iconPlot, 'Graficar'),
          casValueToPlain(text) !== null &&
            button('calculator', HOME_ICONS.Calculator, 'Llevar a la calculadora'),
          button('delete', iconTrash, 'Borrar línea'),
        ),
      ),
    ]
  }

  function showSteps() {
    const { result, open = false } = entry
    const toggle = extras.querySelector('.nb-steps')
    if (!toggle || !result?.ok) return
    toggle.textContent = open ? 'Ocultar pasos' : `Ver pasos (${result.steps.length})`
    toggle.setAttribute('aria-expanded', String(open))
    if (open && !steps) {
      steps = createStepList(result.steps, { renderLatex })
      extras.append(steps)
    }
    if (steps) steps.hidden = !open
  }

  function update() {
    el.dataset.status = entry.status
    showInput()
    if (!entry.result || entry.result !== shownResult) {
      shownResult = entry.result
      showOutput()
      showExtras()
    }
    showSteps()
  }

  update()
  return { el, update }
}

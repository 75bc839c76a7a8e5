/*
 * Shows the current field as a script for SymPy, MATLAB or Wolfram, and copies it on request. The
 * buttons, the left and right keys and the menu all go through choose, which sets the target,
 * marks its button and writes the text again from the model.
 */
import { optionsOf } from '../../../kit/frames/controls.ts'
import { type TgTab, tgButton, tgRow, tgSegmented } from '../../../kit/frames/tool-frame.ts'
import { copyToClipboard } from '../../../shell/ui/clipboard.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { VectorTabContext } from '../state.ts'
import type { Target } from '../writing/code.ts'
import { matlabScript, sympyScript, wolframScript } from '../writing/scripts.ts'

const TARGETS = optionsOf({ python: 'Python / SymPy', matlab: 'MATLAB', wolfram: 'Wolfram' })
const WRITERS = { python: sympyScript, matlab: matlabScript, wolfram: wolframScript }

/** The operators of the field as a script for another algebra system. */
export function createCodeTab({ ctx, model }: VectorTabContext): TgTab {
  let target: Target = 'python'
  const code = h('pre.vc-code.scrolls', { tabindex: 0, role: 'region', 'aria-label': 'Código generado' })
  const buttons = tgSegmented('Lenguaje', TARGETS, target, choose)

  function choose(next: Target) {
    target = next
    buttons.set(target)
    // A writer that throws leaves its message in the pane, so the tab stays usable and another
    // language can still be chosen.
    try {
      code.textContent = WRITERS[target](model)
    } catch (error) {
      code.textContent = `# No se pudo generar el código: ${(error as Error).message}`
    }
  }

  async function copy() {
    if (await copyToClipboard(code.textContent)) ctx.toast('Código copiado', 'ok')
    else ctx.toast('No se pudo copiar el código.', 'error')
  }

  return {
    el: h('.vc-stack', {}, tgRow(buttons, tgButton('Copiar código', copy)), code),
    // Choosing the same target again rewrites the script, which picks up edits made to the model
    // in other tabs.
    render: () => choose(target),
    handleKey({ action }) {
      if (action !== 'left' && action !== 'right') return false
      const at = TARGETS.findIndex(([id]) => id === target) + (action === 'left' ? -1 : 1)
      // The choice wraps at both ends: left from Python gives -1, which `at` reads as the last,
      // Wolfram; right from Wolfram gives 3 % 3 = 0, Python.
      choose(TARGETS.at(at % TARGETS.length)![0])
      return true
    },
    menu: () => [
      ...TARGETS.map(([id, label]) => ({ label, run: () => choose(id) })),
      { label: 'Copiar', run: copy },
    ],
  }
}

import type { ClassifiedConic, ConicAnalysis } from '../../../domain/geometry/conics.ts'
import { pointText } from '../../../domain/geometry/read-numbers.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { tgButton, tgCheckbox, tgRow } from '../../../kit/frames/tool-frame.ts'
import { analysisBounds, type ConicShowFlags } from '../../../kit/plot/painters/conic.ts'
import type { ToolPlane } from '../../../kit/plot/tool-plane.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import { copyToClipboard } from '../../../shell/ui/clipboard.ts'
import { conicGraphText, formatConicEquation } from '../toolkit/writing.ts'
import type { ConicsApi } from './parts.ts'

/** Switches that change the flags in place. */
export function showSwitches(
  { persist }: ConicsApi,
  show: Required<ConicShowFlags>,
  plane: ToolPlane,
): HTMLElement {
  return tgRow(
    SWITCHES.map(([flag, label]) =>
      tgCheckbox(label, show[flag], (isOn) => {
        show[flag] = isOn
        persist()
        plane.redraw()
      }),
    ),
  )
}

/** Buttons that take the conic elsewhere. */
export function conicActions({ bus, toast }: AppContext, current: () => ConicAnalysis | null): HTMLElement {
  function action(label: string, run: (conic: ClassifiedConic) => void) {
    const button = tgButton(label, () => {
      const conic = current()
      // Beside a text that was refused stands the answer to an earlier one.
      const isOld = button.closest('[role=tabpanel]')?.querySelector('[data-edited]')
      if (conic?.ok && !isOld) run(conic)
      else toast('Primero hace falta una cónica válida.', 'error')
    })
    return button
  }
  return tgRow(
    action('Copiar ecuación', async ({ q }) => {
      if (await copyToClipboard(formatConicEquation(q))) toast('Copiado', 'ok')
      else toast('No se pudo copiar.', 'error')
    }),
    action('Ver en Gráficas 2D', (conic) => {
      // No curve is found where an equation holds at a single point.
      const [only] = conic.shape || conic.lines.length ? [] : conic.points
      const expr = only ? `(${pointText(only.p)})` : conicGraphText(conic.q)
      bus.emit('expr:plot', { expr, fit: analysisBounds(conic) })
      bus.emit('app:open', { id: 'graph2d' })
    }),
  )
}

const SWITCHES = optionsOf({
  foci: 'Focos y vértices',
  directrix: 'Directrices',
  asym: 'Asíntotas',
  axes: 'Eje',
})

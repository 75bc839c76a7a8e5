import type { EngineStatus } from '../../../shell/bus.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import type { NotebookState } from './state.ts'

export type NotebookBar = ReturnType<typeof createNotebookBar>

/** The row above the notebook: its two menus, exact or decimal, and how the engine is doing. */
export function createNotebookBar(on: { openMenu(): void; openNames(): void; switchMode(): void }) {
  const button = (label: string, title: string, onclick: () => void) =>
    h('button.btn.ghost', { type: 'button', title, onclick }, label)
  const modeButton = button('', 'Cambiar entre exacto y decimal (tecla S⇔D)', on.switchMode)
  const status = h('span.nb-status', { role: 'status' })
  return {
    el: h(
      '.nb-bar',
      {},
      button('Comandos', 'Comandos (tecla menu)', on.openMenu),
      button('Definiciones', 'Definiciones (tecla var)', on.openNames),
      modeButton,
      status,
    ),
    showMode(mode: NotebookState['mode']) {
      modeButton.textContent = mode === 'exact' ? 'Exacto' : 'Decimal'
    },
    /** `arrived` is how much of the engine has been downloaded, while that lasts. */
    showStatus(next: EngineStatus, arrived?: string) {
      status.dataset.status = next
      status.textContent = arrived ? `Descargando SymPy: ${arrived}` : CAS_STATUS_TEXTS[next]
    },
  }
}

const CAS_STATUS_TEXTS: Record<EngineStatus, string> = {
  idle: 'CAS en espera',
  loading: 'Cargando SymPy… (1.ª vez ~10 s)',
  ready: 'CAS listo',
  error: 'CAS no disponible',
}

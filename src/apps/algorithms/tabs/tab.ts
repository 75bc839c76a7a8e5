import { textButton } from '../../../kit/frames/controls.ts'
import type { TabPage } from '../../../kit/frames/tabbed-screen.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import type { Settings } from '../../../shell/settings.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { iconElement, iconPlay } from '../../../shell/ui/icons.ts'
import type { AlgorithmProgram, TestValues } from '../program/program.ts'
import type { RunResult } from '../run/run.ts'

export interface TabContext {
  ctx: AppContext
  /** Shows the program with that block, branch or case selected. */
  goToBlock(id: string): void
  run(): void
}

export interface TabState {
  /** Of the saved program. */
  id: string
  prog: AlgorithmProgram
  prueba: TestValues
  result?: RunResult
  /** The program has changed since `result`. */
  stale: boolean
  angle: Settings['angle']
  /** The other saved programs, by name. */
  library: Record<string, AlgorithmProgram>
}

/** Its `el` fills a pane that has no padding and does not scroll. */
export interface AlgorithmsTab extends TabPage {
  /** For the status line, when the tab is entered. */
  help?: string
  /** Called before `onShow`, and after every change and every run while it is shown. */
  update?(state: TabState): void
  onShow?(): void
  onKey?(key: KeyEvent): boolean
}

/** What a tab shows in place of `what` while there is no fresh result; null when there is one. */
export function TabEmptyState(
  { result, stale }: TabState,
  run: () => void,
  what: string,
): HTMLElement | null {
  if (result && !stale) return null
  const text = result
    ? `El programa cambió después de la última ejecución: ejecútalo otra vez para ver ${what}.`
    : `Aún no hay resultados: ejecuta el programa para ver ${what}.`
  return h('.alg-empty', { role: 'status' }, h('p', {}, text), runButton(run))
}

export const runButton = (run: () => void): HTMLElement =>
  textButton([iconElement(iconPlay, { size: 14 }), ' Ejecutar (shift + enter)'], run, { primary: true })

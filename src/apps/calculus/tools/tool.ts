import type { GetCas } from '../../../kit/frames/tool-frame.ts'
import type { AppContext } from '../../../shell/apps/contract.ts'
import type { KeyEvent } from '../../../shell/keys/model.ts'
import type { CalcPlane } from '../plane/plane.ts'

/** The open tab, the open tool of each tab, and one record for each tool: `schema.restoreIn(store, 'newton')`. */
export type CalculusState = { tab: string } & Record<string, unknown>

/** What a tool may ask of the app. */
export interface CalcTabContext {
  ctx: AppContext
  /** The live record: change it in place, then call `persist`. */
  store: Record<string, unknown>
  persist(): void
  getCas: GetCas
  /** Before a computation that neither Enter nor the primary button started: its answer will come into view. */
  expectAnswer(): void
  goTool(tab: string, tool: string): void
}

/** One row of a tab's list of tools. */
export interface CalcToolEntry {
  id: string
  /** In the chooser and in the menu. */
  label: string
  /** Called when the tool is first shown. */
  make(context: CalcTabContext): CalcToolView
}

export interface CalcToolView {
  /** Its first field is the one that the keypad types into. */
  el: HTMLElement
  /** What Enter does. */
  run(): void
  /** They take the keys while they have the focus, and are destroyed with the view. */
  planes: readonly CalcPlane[]
  /** What ◀ and ▶ do; true when they did something. */
  nudge?(step: -1 | 1): boolean
  /** For what takes keys besides the planes; true when it did. */
  handleKey?(key: KeyEvent): boolean
  /** Nobody sees it any more: the moment to stop timers and animations. */
  onHide?(): void
}

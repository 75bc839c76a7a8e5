import type { TabPage } from '../../kit/frames/tabbed-screen.ts'
import type { AppContext } from '../../shell/apps/contract.ts'
import type { KeyEvent } from '../../shell/keys/model.ts'
import type { StatsState } from './state.ts'

/** What every tab is built from. */
export interface StatsApi {
  /** The live record: change it in place, then call `persist`. */
  state: StatsState
  persist(): void
  ctx: AppContext
}

/** What a command that replaces the user's own data says. */
export const UNDO_HINT = 'La tecla deshacer recupera tus datos.'

export interface StatsTab extends TabPage {
  /** The tab has become visible; the lists and its settings may have changed since. */
  render(): void
  /** Sees the keys before the fields do; true when it has handled one. */
  handleKey?(key: KeyEvent): boolean
}

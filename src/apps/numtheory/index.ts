/*
 * Mounts the app: one saved state and one worker-backed solver are shared by the panels of all
 * tabs, which the frame shows and the returned handle exposes.
 */
import './style.css'
import { createKitFrame } from '../../kit/frames/kit/kit-frame.ts'
import { createSavedState } from '../../kit/frames/saved-state.ts'
import { createSolver } from '../../kit/solver.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { type Answer, type Request, TABS } from './operations/tabs.ts'
import { stateSchema } from './state.ts'
import { TAB_NAMES } from './tab-names.ts'
import { createOperationPanel, type PanelContext } from './views/panel.ts'

export default {
  mount(host, ctx) {
    const saved = createSavedState(ctx.store, 'numtheory', stateSchema)
    const solver = createSolver<Request, Answer>(
      () => new Worker(new URL('./worker.ts', import.meta.url), { type: 'module' }),
    )
    // The panels need this context and the frame needs the panels, so frame is reached through a
    // closure; calling expectAnswer before the next statement finishes would throw.
    const context: PanelContext = { ctx, ...saved, solver, expectAnswer: () => frame.expectAnswer() }
    const frame = createKitFrame<string>(host, {
      ctx,
      ...saved,
      cls: 'nt',
      tabs: TAB_NAMES,
      views: Object.fromEntries(TABS.map(({ id, ops }) => [id, createOperationPanel(id, ops, context)])),
    })
    return {
      ...frame.handle,
      // Replaces the frame's own unmount so that the solver ends with it.
      unmount() {
        frame.handle.unmount()
        solver.dispose()
      },
    }
  },
} satisfies AppModule

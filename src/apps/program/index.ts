/*
 * Mounts the Python app: it creates the workspace, starts its workers, and connects keyboard, bus
 * and shell to it. What is registered on the document or the bus is undone in `unmount`, before
 * the workspace itself is disposed of.
 */
import './style.css'
import type { AppModule } from '../../shell/apps/contract.ts'
import { onDeviceKey, onPhysicalKey } from './keys.ts'
import { Workspace } from './workspace.ts'

export default {
  mount(host, context) {
    const workspace = new Workspace(context)
    const { panes, flow, menus } = workspace
    host.append(panes.el)
    workspace.startWorkers()

    const onKeyDown = (event: KeyboardEvent) => onPhysicalKey(workspace, event)
    document.addEventListener('keydown', onKeyDown)
    const subscriptions = [
      context.bus.on('program:open', menus.receive, { replay: true }),
      context.bus.on('theme:change', () => flow.view.redraw()),
    ]

    return {
      handlesPhysicalKeys: true,
      hasOwnSteps: true,
      isBusy: () => workspace.isRunning,
      takeOver: () => workspace.takeOver(),
      onKey: (key) => onDeviceKey(workspace, key),
      onShow() {
        // Measuring comes first because it sets `isWide`, on which `isSideInUse` below depends.
        panes.measure()
        workspace.editor.layout()
        // Edits made while the flowchart was hidden only marked it stale, so it is refreshed here.
        if (panes.tab === 'flow') flow.onShow()
        if (workspace.overlay) workspace.overlay.focus()
        else if (!panes.isSideInUse) workspace.editor.focus()
      },
      unmount() {
        document.removeEventListener('keydown', onKeyDown)
        for (const leave of subscriptions) leave()
        workspace.dispose()
      },
    }
  },
} satisfies AppModule

import './style.css'
import { createTabbedScreen, type TabbedScreen } from '../../kit/frames/tabbed-screen.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { ElementBuilder as h } from '../../shell/ui/dom.ts'
import { createKeyHelp } from './key-help.ts'
import { createKeyRouter, productText } from './keys.ts'
import { buildVectorsMenu } from './menu.ts'
import { createExamplesPanel } from './panels/examples.ts'
import { createVectorListPanel } from './panels/list.ts'
import { createOperationsPanel } from './panels/operations.ts'
import type { Zone } from './state.ts'
import { TAB_NAMES } from './tab-names.ts'
import { createStage } from './views/stage.ts'
import { createWorkspace, type Panel, type VectorsPanelContext } from './workspace.ts'

const PANELS = { list: createVectorListPanel, ops: createOperationsPanel, examples: createExamplesPanel }

export default {
  mount(host, ctx) {
    const context: VectorsPanelContext = createWorkspace(ctx, {
      render: () => screen.page()?.render(),
      redraw: () => stage.redraw(),
      setZone: (zone) => screen.select(zone),
      fit: () => stage.view().fit(),
      fitIfNeeded: () => stage.fitIfNeeded(),
    })
    const { model } = context
    const { state } = model
    const stage = createStage(context)
    const keyHelp = createKeyHelp()
    let shownZone = state.zone

    const screen: TabbedScreen<Panel> = createTabbedScreen<Panel>(host, {
      prefix: 'tg',
      className: 'vx',
      tabs: TAB_NAMES,
      state: {
        get tab() {
          return state.zone
        },
        set tab(zone) {
          state.zone = zone as Zone
        },
      },
      persist: model.persist,
      bus: ctx.bus,
      eager: true,
      // The tab key also stops at the drawing.
      tabKey: false,
      build: (zone) => PANELS[zone as Zone](context),
      show() {
        const entersOperations = state.zone === 'ops' && shownZone !== 'ops'
        shownZone = state.zone
        if (entersOperations) context.runOp()
        else context.refresh()
      },
      realKey: (key) => (key.action !== 'tab' && keys.onKey(key)) || screen.handle.writing.type(key),
      characters: true,
      writing: { textOf: productText },
      menu: () => buildVectorsMenu(context, { showHelp: keyHelp.show, walk: keys.walk }),
    })
    for (const tab of screen.root.querySelectorAll<HTMLElement>('[role=tab]'))
      tab.title = `${tab.textContent} (tab)`
    screen.root.dataset.holds = 'vectors'
    const body = screen.root.querySelector('.tg-body')!
    const main = h('.vx-main', {}, stage.el)
    body.replaceWith(main)
    main.append(body)
    screen.root.append(keyHelp.el)

    const keys = createKeyRouter(context, screen, stage, keyHelp)
    const leaveAngle = ctx.bus.on('settings:angle', () => model.recompute())
    screen.select(state.zone)

    return {
      ...screen.handle,
      onKey: keys.onKey,
      takeOver() {
        context.takeOver()
        if (state.zone !== shownZone) screen.select(state.zone)
      },
      onHide() {
        screen.handle.onHide()
        context.finishAnimation()
      },
      unmount() {
        context.finishAnimation()
        leaveAngle()
        stage.destroy()
        screen.handle.unmount()
        context.close()
      },
    }
  },
} satisfies AppModule

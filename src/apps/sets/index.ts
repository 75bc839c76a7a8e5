import './style.css'
import { createKitFrame } from '../../kit/frames/kit-frame.ts'
import { createSavedState } from '../../kit/frames/saved-state.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import {
  FUNCTION_EXAMPLES,
  INTERVAL_EXAMPLES,
  OPERATION_EXAMPLES,
  RELATION_EXAMPLES,
  VENN_EXAMPLES,
} from './examples.ts'
import { type SetsState, type SetsTab, type SetsTabContext, setsSchema } from './state.ts'
import { createFunctionsTab } from './tabs/functions.ts'
import { createIntervalsTab } from './tabs/intervals.ts'
import { createOperationsTab } from './tabs/operations.ts'
import { createRelationsTab } from './tabs/relations.ts'
import { createVennTab } from './tabs/venn.ts'

export default {
  mount(host, ctx) {
    const { state, persist, flush } = createSavedState(ctx.store, 'sets', setsSchema)
    const context: SetsTabContext = { ctx, state, persist, symbolTarget: () => frame.target() }
    const tabs: [id: string, label: string, tab: SetsTab][] = [
      ['ops', 'Operaciones', createOperationsTab(context)],
      ['venn', 'Venn', createVennTab(context)],
      ['iv', 'Intervalos', createIntervalsTab(context)],
      ['rel', 'Relaciones', createRelationsTab(context)],
      ['fun', 'Funciones', createFunctionsTab(context)],
    ]
    const loading = (label: string, id: string, fields: Partial<SetsState>) => ({
      label,
      run() {
        Object.assign(state, fields)
        persist()
        tabs.find(([tab]) => tab === id)![2].load()
        frame.setTab(id)
        frame.expectAnswer()
      },
    })
    const examples = (label: string, id: string, table: Record<string, Partial<SetsState>>) => ({
      label: `Ejemplos: ${label}`,
      children: Object.entries(table).map(([name, fields]) => loading(name, id, fields)),
    })
    const frame = createKitFrame(host, {
      ctx,
      state,
      persist,
      cls: 'st',
      tabs,
      menu: () => [
        examples('operaciones', 'ops', OPERATION_EXAMPLES),
        examples('Venn', 'venn', VENN_EXAMPLES),
        examples('intervalos', 'iv', INTERVAL_EXAMPLES),
        examples('relaciones', 'rel', RELATION_EXAMPLES),
        examples('funciones', 'fun', FUNCTION_EXAMPLES),
        loading('Dibujar la expresión en Venn', 'venn', { vennExpr: state.expr, vennSets: '' }),
      ],
    })
    return {
      ...frame.handle,
      unmount() {
        flush()
        frame.handle.unmount()
      },
    }
  },
} satisfies AppModule

import './style.css'
import { createKitFrame } from '../../kit/frames/kit-frame.ts'
import { createSavedState } from '../../kit/frames/saved-state.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import {
  ARGUMENT_EXAMPLES,
  DERIVATION_EXAMPLES,
  PREDICATE_EXAMPLES,
  SIMPLIFY_EXAMPLES,
  TABLE_EXAMPLES,
} from './examples.ts'
import { type LogicState, logicSchema } from './state.ts'
import { createArgumentsTab } from './tabs/arguments.ts'
import { createCircuitTab } from './tabs/circuit.ts'
import type { LogicTab, LogicTabContext } from './tabs/parts.ts'
import { createPredicatesTab } from './tabs/predicates.ts'
import { createSimplifyTab } from './tabs/simplify.ts'
import { createTableTab } from './tabs/table.ts'

export default {
  mount(host, ctx) {
    const { state, persist, flush } = createSavedState(ctx.store, 'logic', logicSchema)
    const context: LogicTabContext = { ctx, state, persist, symbolTarget: () => frame.target() }
    const tabs: [id: string, label: string, tab: LogicTab][] = [
      ['table', 'Tabla', createTableTab(context)],
      ['simp', 'Simplificar', createSimplifyTab(context)],
      ['arg', 'Argumentos', createArgumentsTab(context)],
      ['circ', 'Circuito', createCircuitTab(context)],
      ['pred', 'Predicados', createPredicatesTab(context)],
    ]
    const loading = (label: string, id: string, fields: Partial<LogicState>) => ({
      label,
      run() {
        Object.assign(state, fields)
        persist()
        tabs.find(([tab]) => tab === id)![2].load(fields)
        frame.setTab(id)
        frame.expectAnswer()
      },
    })
    const examples = (label: string, id: string, table: Record<string, Partial<LogicState>>) => ({
      label: `Ejemplos: ${label}`,
      children: Object.entries(table).map(([name, fields]) => loading(name, id, fields)),
    })
    const frame = createKitFrame(host, {
      ctx,
      state,
      persist,
      cls: 'lg',
      tabs,
      menu: () => [
        examples('tabla y equivalencias', 'table', TABLE_EXAMPLES),
        examples('simplificar', 'simp', SIMPLIFY_EXAMPLES),
        examples('argumentos', 'arg', ARGUMENT_EXAMPLES),
        examples('deducción natural', 'arg', DERIVATION_EXAMPLES),
        examples('predicados', 'pred', PREDICATE_EXAMPLES),
        {
          label: 'Llevar la fórmula a…',
          children: [
            loading('Simplificar', 'simp', { simpMode: 'formula', simpFormula: state.formula, simpDcs: '' }),
            loading('Circuito', 'circ', { circFormula: state.formula }),
          ],
        },
        loading(`Orden de la tabla: ${state.order === 'VF' ? 'V/F' : '0/1'} (cambiar)`, 'table', {
          order: state.order === 'VF' ? '01' : 'VF',
        }),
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

/*
 * Mounts the app by handing the shared example-app frame its state schema, tabs, views and menu.
 * The keys ops, venn, iv, rel and fun join these parts: the labels, the tab makers and the menu
 * entries all refer to a tab by them.
 */
import './style.css'
import { mountExampleApp } from '../../kit/frames/kit/example-app.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import {
  FUNCTION_EXAMPLES,
  INTERVAL_EXAMPLES,
  OPERATION_EXAMPLES,
  RELATION_EXAMPLES,
  VENN_EXAMPLES,
} from './examples.ts'
import { setsSchema } from './state.ts'
import { TAB_NAMES } from './tab-names.ts'
import { createFunctionsTab } from './tabs/functions.ts'
import { createIntervalsTab } from './tabs/intervals.ts'
import { createOperationsTab } from './tabs/operations.ts'
import { createRelationsTab } from './tabs/relations.ts'
import { createVennTab } from './tabs/venn.ts'

export default {
  mount: (host, ctx) =>
    mountExampleApp(host, ctx, {
      key: 'sets',
      schema: setsSchema,
      cls: 'st',
      tabs: TAB_NAMES,
      views: {
        ops: createOperationsTab,
        venn: createVennTab,
        iv: createIntervalsTab,
        rel: createRelationsTab,
        fun: createFunctionsTab,
      },
      // The last entry carries the expression of the operations tab over to Venn. It empties
      // vennSets, so that the diagram takes its sets from that expression and not from names typed
      // before.
      menu: ({ state, loading, examples }) => [
        examples('operaciones', 'ops', OPERATION_EXAMPLES),
        examples('Venn', 'venn', VENN_EXAMPLES),
        examples('intervalos', 'iv', INTERVAL_EXAMPLES),
        examples('relaciones', 'rel', RELATION_EXAMPLES),
        examples('funciones', 'fun', FUNCTION_EXAMPLES),
        loading('Dibujar la expresión en Venn', 'venn', { vennExpr: state.expr, vennSets: '' }),
      ],
    }),
} satisfies AppModule

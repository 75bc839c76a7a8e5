/*
 * Puts the logic app together: the saved state, the five tabs and the menu go to
 * `mountExampleApp`, which gets one factory per tab. The keys of `views` are those of `TAB_NAMES`,
 * and the menu names its target tabs by the same keys.
 */
import './style.css'
import { mountExampleApp } from '../../kit/frames/kit/example-app.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import {
  ARGUMENT_EXAMPLES,
  DERIVATION_EXAMPLES,
  PREDICATE_EXAMPLES,
  SIMPLIFY_EXAMPLES,
  TABLE_EXAMPLES,
} from './examples.ts'
import { logicSchema } from './state.ts'
import { TAB_NAMES } from './tab-names.ts'
import { createArgumentsTab } from './tabs/arguments.ts'
import { createCircuitTab } from './tabs/circuit.ts'
import { createPredicatesTab } from './tabs/predicates.ts'
import { createSimplifyTab } from './tabs/simplify.ts'
import { createTableTab } from './tabs/table.ts'

export default {
  mount: (host, ctx) =>
    mountExampleApp(host, ctx, {
      key: 'logic',
      schema: logicSchema,
      cls: 'lg',
      tabs: TAB_NAMES,
      views: {
        table: createTableTab,
        simp: createSimplifyTab,
        arg: createArgumentsTab,
        circ: createCircuitTab,
        pred: createPredicatesTab,
      },
      // Built from the current state, so the order entry shows the value in use and carries the
      // other one. Both argument lists lead to 'arg', whose `load` picks the section by the fields
      // it receives. Taking a formula to 'simp' also sets `simpMode`, or the tab could stay on
      // minterms.
      menu: ({ state, loading, examples }) => [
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
    }),
} satisfies AppModule

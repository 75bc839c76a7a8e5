/*
 * Joins the tabs, state schema, views and menu of the matrices app into one module with a `mount`
 * function. The host and context go straight through to the numeric frame, which builds the app
 * from this description; the bare import loads the stylesheet for its side effect alone.
 */
import './style.css'
import { createNxApp } from '../../kit/frames/numeric/numeric-frame.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { matricesMenu } from './menu.ts'
import { matricesSchema } from './state.ts'
import { TAB_NAMES } from './tab-names.ts'
import { createDecompositionView } from './tabs/decompositions.ts'
import { createEditorView } from './tabs/editor.ts'
import { createEigenView } from './tabs/eigenvalues.ts'
import { createEliminationView } from './tabs/elimination.ts'
import { createExpressionView } from './tabs/expression.ts'
import { createOperationsView } from './tabs/operations.ts'
import { createSpacesView } from './tabs/spaces.ts'
import { createSystemsView } from './tabs/systems.ts'

export default {
  mount: (host, ctx) =>
    createNxApp(host, ctx, {
      id: 'matrices',
      label: 'Matrices',
      tabs: TAB_NAMES,
      schema: matricesSchema,
      // Every view is made from the same `api` object, and not before the frame calls this
      // function.
      views: (api) => ({
        editor: createEditorView(api),
        expr: createExpressionView(api),
        ops: createOperationsView(api),
        elim: createEliminationView(api),
        sys: createSystemsView(api),
        spaces: createSpacesView(api),
        eigen: createEigenView(api),
        decomp: createDecompositionView(api),
      }),
      menu: matricesMenu,
    }),
} satisfies AppModule

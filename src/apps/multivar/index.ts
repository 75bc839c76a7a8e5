/*
 * Mounts the app and builds its menu. The same five ids name the tabs, their factories and their
 * parts of the saved state, so a new tab has to be added under one id in all three. Menu entries
 * that load something write to that state, then have the tab rebuilt and shown.
 */
import './style.css'
import { optionsOf } from '../../kit/frames/controls.ts'
import { createTgApp } from '../../kit/frames/tool-frame.ts'
import type { MenuItem } from '../../kit/menu.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { KINDS } from './analysis/integrals.ts'
import { splitList } from './analysis/reading.ts'
import { DERIVATIVE_EXAMPLES, EXTREMA_EXAMPLES, LAGRANGE_EXAMPLES, LIMIT_EXAMPLES } from './examples.ts'
import { type Api, type MultivarState, schema } from './state.ts'
import { TAB_NAMES } from './tab-names.ts'
import { createDerivativesTab } from './tabs/derivatives.ts'
import { createExtremaTab } from './tabs/extrema.ts'
import { createIntegralsTab } from './tabs/integrals.ts'
import { createLagrangeTab } from './tabs/lagrange.ts'
import { createLimitsTab } from './tabs/limits.ts'
import type { MultivarTab } from './tabs/tab.ts'

type TabId = MultivarState['tab']

export default {
  mount: (host, ctx) =>
    createTgApp(host, ctx, {
      id: 'multivar',
      schema,
      characters: true,
      tabs: TAB_NAMES,
      views: {
        deriv: createDerivativesTab,
        ext: createExtremaTab,
        lag: createLagrangeTab,
        int: createIntegralsTab,
        lim: createLimitsTab,
      },
      // The cast is unchecked: the menu calls `compute` and `to3D`, so the factories in `views`
      // have to return tabs that have them.
      menu: (api, open) => menuOf(api, open as MultivarTab),
    }),
} satisfies AppModule

function menuOf(api: Api, open: MultivarTab): MenuItem[] {
  // The type parameter ties the patch to its tab. Fields not in the patch stay: an example of
  // extrema leaves `region` as it was.
  const loading = <Id extends TabId>(label: string, id: Id, patch: Partial<MultivarState[Id]>): MenuItem => ({
    label,
    run() {
      // Changed in place, because a tab keeps a reference to its part of the state; the rebuild
      // follows so that the fields show the new text.
      Object.assign(api.state[id], patch)
      api.rebuildTab(id)
      api.setTab(id)
    },
  })
  const { tab } = api.state
  // The point of an example sets the size of the other lists: '1, 2, 3' gives the direction '1, 1,
  // 1' and the increment '0.1, 0.1, 0.1', while '1, 2' gives '3, 4' and '0.1, 0.1'.
  return [
    {
      label: 'Ejemplos de derivadas',
      children: DERIVATIVE_EXAMPLES.map(([label, f, point]) =>
        loading(label, 'deriv', {
          f,
          point,
          dir: splitList(point).length === 3 ? '1, 1, 1' : '3, 4',
          spec: '',
          delta: splitList(point).fill('0.1').join(', '),
        }),
      ),
    },
    {
      label: 'Ejemplos de extremos',
      children: EXTREMA_EXAMPLES.map(([label, f]) => loading(label, 'ext', { f, box: '' })),
    },
    {
      label: 'Ejemplos de Lagrange',
      children: LAGRANGE_EXAMPLES.map(([label, f, cons]) => loading(label, 'lag', { f, cons, box: '' })),
    },
    {
      label: 'Tipo de integral',
      children: optionsOf(KINDS).map(([kind, label]) => loading(label, 'int', { kind })),
    },
    {
      label: 'Ejemplos de límites',
      children: LIMIT_EXAMPLES.map(([label, f]) => loading(label, 'lim', { f, point: '' })),
    },
    {
      label: 'Calcular (enter)',
      run() {
        api.expectAnswer()
        open.compute()
      },
    },
    { label: 'Ver en 3D', run: open.to3D },
    loading('Restablecer la pestaña', tab, schema.defaults()[tab]),
  ]
}

// Wrong uses of the kit that the compiler has to refuse. The type check fails when one of them is accepted.
import { createKitFrame, kitField } from '../../src/kit/frames/kit/kit-frame.ts'
import { createNxApp, type NxView, nxForm } from '../../src/kit/frames/numeric/numeric-frame.ts'
import { createSavedState } from '../../src/kit/frames/saved-state.ts'
import * as saved from '../../src/kit/frames/schema.ts'
import { createTgApp, tgSegmented } from '../../src/kit/frames/tool-frame.ts'
import { createFieldPlot } from '../../src/kit/plot/field/field-plot.ts'
import type { AppContext } from '../../src/shell/apps/contract.ts'

export function misuse(host: HTMLElement, ctx: AppContext, view: NxView, plot: HTMLCanvasElement) {
  const schema = saved.record({ tab: 'a', text: '', size: 2 })
  const app = { id: 'finance', label: 'Finanzas', schema } as const

  createNxApp(host, ctx, {
    ...app,
    tabs: { a: 'A', b: 'B' },
    // @ts-expect-error a tab without a view
    views: () => ({ a: view }),
  })
  createNxApp(host, ctx, {
    ...app,
    tabs: { a: 'A' },
    // @ts-expect-error a tab that does not exist
    views: (api) => ({ a: { ...view, run: () => api.setTab('b') } }),
  })
  // @ts-expect-error a state that cannot hold the open tab
  createTgApp(host, ctx, { id: 'conics', schema: saved.record({ size: 2 }), tabs: {}, views: {} })

  // @ts-expect-error a list without a bound
  saved.record({ rows: [1, 2] })
  // @ts-expect-error a default that is none of the choices
  saved.choice(['deg', 'rad'], 'gra')

  // @ts-expect-error a text field for a number
  nxForm([{ key: 'size', label: 'Lado' }], schema.defaults(), () => {})
  // @ts-expect-error a list without choices
  nxForm([{ key: 'text', label: 'Modo', type: 'select' }], schema.defaults(), () => {})
  // @ts-expect-error none of the choices
  tgSegmented('Modo', [['deg', 'Grados']], 'rad', () => {})

  const { state, persist } = createSavedState(ctx.store, 'logic', schema)
  // @ts-expect-error symbols of no kind
  kitField({ label: 'Fórmula', key: 'text', state, persist, sym: 'logica' })
  // @ts-expect-error a tab that does not tell its fields
  createKitFrame(host, { ctx, state, persist, cls: 'lab', tabs: { a: 'A' }, views: { a: { el: host } } })

  // @ts-expect-error a colour map that does not exist
  createFieldPlot(plot).draw([{ type: 'heat', f: Math.hypot, cmap: 'virides' }])
}

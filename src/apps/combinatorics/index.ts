/*
 * Mounts the counting app: it restores the saved state, builds the calculator, Pascal and wizard
 * views, and hands them with a menu to the kit frame. The calculator and Pascal share one state
 * object, changed in place and then persisted. Calculator and wizard are created before the frame,
 * so the callbacks they receive name `frame` ahead of its declaration and must not run until it
 * exists.
 */
import './style.css'
import { COUNT_TYPES, type CountTypeId } from '../../domain/counting/count-types.ts'
import { groupDigits } from '../../domain/counting/numbers.ts'
import { createKitFrame } from '../../kit/frames/kit/kit-frame.ts'
import { createSavedState } from '../../kit/frames/saved-state.ts'
import type { AppModule } from '../../shell/apps/contract.ts'
import { createCountingForm } from './calculate/form.ts'
import { CATEGORIES, ELEMENT_CATEGORIES } from './elements.ts'
import { createPascalTab } from './pascal.ts'
import { type CombinatoricsContext, combinatoricsSchema, LIMITS } from './state.ts'
import { TAB_NAMES } from './tab-names.ts'
import { createCountWizard } from './wizard.ts'

export default {
  mount(host, ctx) {
    const saved = createSavedState(ctx.store, 'combinatorics', combinatoricsSchema)
    const { state, persist } = saved
    const context: CombinatoricsContext = { ctx, state, persist, symbolTarget: () => frame.target() }
    // The key 2 is fed to the menu just opened as if typed, so reordering the entries of `menu`
    // can change what this callback does. The second entry there is the list of count types.
    const calculator = createCountingForm(context, () => {
      frame.menu.open()
      frame.menu.handleKey({ id: '2', shift: false, alpha: false })
    })
    // `on` is declared further down, which works because `use` runs only on a later call. The last
    // pair of parentheses runs the handler at once instead of returning it.
    const use = (type: CountTypeId) => on('calc', () => calculator.use(type))()
    const wizard = createCountWizard(ctx, use)
    // Returns a handler, so menu entries can take it as `run`. The tab changes before `act` runs;
    // without `act` it only changes the tab.
    const on = (tab: string, act?: () => void) => () => {
      frame.setTab(tab)
      act?.()
    }
    // The tick is decided when the entry is built. `menu` is a function, so each call of it
    // compares the limits with the current state again.
    const limitEntry = (limit: (typeof LIMITS)[number]) => ({
      label: `${groupDigits(BigInt(limit))} casos${limit === state.limit ? ' ✓' : ''}`,
      run() {
        state.limit = limit
        persist()
        ctx.toast(`Se listarán hasta ${groupDigits(BigInt(limit))} casos.`)
      },
    })
    const frame = createKitFrame(host, {
      ctx,
      ...saved,
      cls: 'cmb',
      tabs: TAB_NAMES,
      views: { calc: calculator, pascal: createPascalTab(context), wizard },
      // `on` calls `act` bare, so `wizard.reset` and `calculator.openAudit`, passed without their
      // object, must not rely on `this`.
      menu: () => [
        {
          label: 'Calcular',
          run: on('calc', () => {
            frame.expectAnswer()
            calculator.run()
          }),
        },
        {
          label: 'Tipo de conteo',
          children: COUNT_TYPES.map(({ id, name }) => ({ label: name, run: () => use(id) })),
        },
        {
          label: 'Elementos',
          children: CATEGORIES.map((key) => ({
            label: ELEMENT_CATEGORIES[key][0],
            run: on('calc', () => calculator.setCategory(key)),
          })),
        },
        { label: 'Tope del listado', children: LIMITS.map(limitEntry) },
        { label: 'Triángulo de Pascal', run: on('pascal') },
        { label: '¿Cuál uso? (asistente)', run: on('wizard', wizard.reset) },
        { label: 'Verificar mi fórmula', run: on('calc', calculator.openAudit) },
      ],
    })
    return {
      ...frame.handle,
      // The frame has the first say. Only an esc it did not take, on a tab other than the
      // calculator, leads back there; on the calculator the answer is false and the key stays free
      // for the caller.
      onKey(key) {
        if (frame.handle.onKey(key)) return true
        if (state.tab === 'calc' || key.action !== 'esc') return false
        frame.setTab('calc')
        return true
      },
    }
  },
} satisfies AppModule

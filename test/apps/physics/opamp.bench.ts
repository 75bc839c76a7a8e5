/*
 * Measures the work the page does to show a newly chosen op-amp circuit, and the cost of a frame
 * through the physics lab's own timer. The circuit timer waits for the first sweep to settle
 * before it reads the meter, so opening the app is not counted.
 */
import type { BrowserContext } from '@playwright/test'
import { App } from '../../app.ts'
import { workMeter } from '../../timing.ts'
import { timeTurn } from './lab.bench.ts'

/** The work from the choice of a circuit until its first sweep is on the screen. */
const timeCircuit = (id: string) => async (context: BrowserContext) => {
  const app = new App(await context.newPage())
  // Idle callbacks are dropped before the page loads, so that background work does not enter the
  // reading.
  await app.page.addInitScript('requestIdleCallback = () => 0')
  await app.save('physics', { tab: 'opamp' })
  await app.open('physics')
  await app.screen.locator('.ph-scope[aria-busy=false]').waitFor()
  const worked = await workMeter(app.page)
  const before = await worked()
  await app.screen.getByLabel('Configuración del amplificador').evaluate(async (select, value) => {
    Object.assign(select, { value }).dispatchEvent(new Event('change', { bubbles: true }))
    // A frame passes before the first look, as the scope may not be marked busy right after the
    // change.
    do await new Promise(requestAnimationFrame)
    while (document.querySelector('.ph-scope[aria-busy=true]'))
  }, id)
  return 1000 * ((await worked()) - before)
}

export default {
  'the instrumentation amplifier appears (aim: 150 ms)': timeCircuit('instrumentacion'),
  'the integrator appears (aim: 150 ms)': timeCircuit('integrador'),
  'the ringing derivator appears (aim: 1000 ms)': timeCircuit('derivador'),
  'a frame of the op-amp laboratory (aim: 16 ms)': timeTurn({
    tab: 'opamp',
    opamp: { cfg: 'schmitt', xy: true },
  }),
}

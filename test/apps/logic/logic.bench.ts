import type { BrowserContext } from '@playwright/test'
import { App } from '../../app.ts'
import { workMeter } from '../../timing.ts'

/** The main thread's work for one click, painting included. */
const timeClick = (record: object, name: string) => async (context: BrowserContext) => {
  const app = new App(await context.newPage())
  const { page } = app
  await page.setViewportSize({ width: 1366, height: 800 })
  await app.save('logic', record)
  await app.open('logic')
  await page.waitForLoadState('networkidle')
  const target = (await app.screen.getByRole('button', { name, exact: true }).elementHandle())!
  const worked = await workMeter(page)
  const before = await worked()
  await target.evaluate((el) => {
    el.dispatchEvent(new MouseEvent('click', { bubbles: true }))
    return new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
  })
  return ((await worked()) - before) * 1000
}

export default {
  'a truth table of 12 variables (aim: 200 ms)': timeClick(
    { formula: [...'abcdefghijkl'].join(' ⊻ ') },
    'Tabla',
  ),
  'a click on a dense map of six variables (aim: 50 ms)': timeClick(
    { tab: 'simp', simpVars: '6', simpOnes: '1-20, 22-62' },
    'Celda 21: 0',
  ),
  'simplifying a disjunction of ten variables (aim: 200 ms)': timeClick(
    { tab: 'simp', simpMode: 'formula', simpFormula: [...'abcdefghij'].join(' ∨ ') },
    'Simplificar',
  ),
}

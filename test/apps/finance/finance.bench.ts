import type { BrowserContext } from '@playwright/test'
import { App } from '../../app.ts'
import { moveMeter } from '../../timing.ts'

/** The median of the main thread's work for one move of the pointer over a chart, with its painting. */
const timePan = (tab: string, record: object) => async (context: BrowserContext) => {
  const app = new App(await context.newPage())
  await app.save('finance', { tab, [tab]: record })
  await app.open('finance')
  // A price that is in no field yet waits for somebody to ask.
  if (tab === 'bonds') await app.screen.getByRole('button', { name: 'Calcular precio' }).click()
  await app.screen.locator('.summary:visible').first().waitFor()
  await app.screen.locator('.nx-canvas:visible').hover()
  const box = (await app.screen.locator('.nx-canvas:visible').boundingBox())!
  await app.page.mouse.down()
  const medianMove = await moveMeter(app.page)
  await app.page.mouse.move(box.x + box.width / 2 + 42, box.y + box.height / 2, { steps: 21 })
  return medianMove()
}

export default {
  'panning the bars of 100 000 payments (aim: 16 ms)': timePan('amort', { n: '100000', rate: '0.01' }),
  'panning the price of a bond with 360 coupons (aim: 16 ms)': timePan('bonds', { freq: '12', years: '30' }),
}

import type { BrowserContext } from '@playwright/test'
import { App } from './app.ts'

/** A benchmark: the main thread's work for a click in the open tab of an app with that record, up to the next frame. */
export const timeClick = (id: string, saved: object, selector: string) => async (context: BrowserContext) => {
  const app = new App(await context.newPage())
  await app.save(id, saved)
  await app.open(id)
  const target = (await app.screen.getByRole('tabpanel').locator(selector).last().elementHandle())!
  await app.page.evaluate(() => document.fonts.ready.then(() => new Promise(requestAnimationFrame)))
  const session = await context.newCDPSession(app.page)
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  const worked = async () =>
    (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'TaskDuration')!.value
  const before = await worked()
  await target.evaluate((el: HTMLElement) => {
    el.click()
    return new Promise(requestAnimationFrame)
  })
  return ((await worked()) - before) * 1000
}

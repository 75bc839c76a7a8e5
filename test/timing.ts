import type { BrowserContext, Page } from '@playwright/test'
import { App } from './app.ts'

/** Gives the seconds that the page's main thread has worked, which a busy machine does not lengthen. */
export async function workMeter(page: Page) {
  const session = await page.context().newCDPSession(page)
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  return async () =>
    (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'TaskDuration')!.value
}

/** A benchmark: the main thread's work for a click in the open tab of an app with that record, up to the next frame. */
export const timeClick = (id: string, saved: object, selector: string) => async (context: BrowserContext) => {
  const app = new App(await context.newPage())
  await app.save(id, saved)
  await app.open(id)
  const target = (await app.screen.getByRole('tabpanel').locator(selector).last().elementHandle())!
  await app.page.evaluate(() => document.fonts.ready.then(() => new Promise(requestAnimationFrame)))
  const worked = await workMeter(app.page)
  const before = await worked()
  await target.evaluate((el: HTMLElement) => {
    el.click()
    return new Promise(requestAnimationFrame)
  })
  return ((await worked()) - before) * 1000
}

/**
 * A benchmark: the longest time for which the page does not answer, from a click in the open tab of an app with that
 * record until what `answer` selects has come and is painted.
 */
export const timePause =
  (id: string, saved: object, answer: string, selector = '.btn.primary') =>
  async (context: BrowserContext) => {
    const app = new App(await context.newPage())
    // Else the algebra engine starts meanwhile.
    await app.page.addInitScript('requestIdleCallback = () => 0')
    await app.save(id, saved)
    await app.open(id)
    await app.page.waitForLoadState('networkidle')
    const pane = app.screen.getByRole('tabpanel')
    return pane.evaluate(
      async (pane, [answer, selector]) => {
        let [longest, last] = [0, performance.now()]
        pane.querySelector<HTMLElement>(selector)!.click()
        for (let turns = 0; turns < 50; turns += pane.querySelector(answer) ? 1 : 0) {
          await new Promise((resolve) => setTimeout(resolve))
          longest = Math.max(longest, performance.now() - last)
          last = performance.now()
        }
        return longest
      },
      [answer, selector] as const,
    )
  }

/** From now on, times the main thread's work for each move of the pointer, with its painting. Gives their median. */
export async function moveMeter(page: Page) {
  const times = await page.evaluateHandle(() => {
    const times: number[] = []
    let began = 0
    addEventListener('pointermove', () => (began = performance.now()), true)
    addEventListener('pointermove', () => requestAnimationFrame(() => times.push(performance.now() - began)))
    return times
  })
  return () => times.evaluate((times) => times.sort((a, b) => a - b)[times.length >> 1]!)
}

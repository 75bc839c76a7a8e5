/*
 * Times a first visit through the shared slow line, from the first navigation until a derivative's
 * result shows, either straight through or with the page loaded again after a minute. Each run
 * opens a line of its own, so its byte count starts at zero.
 */
import type { BrowserContext } from '@playwright/test'
import { openSlowLine } from './slow-line.ts'

/** A first visit, until the derivative that it was made for stands there. */
function firstVisit({ isReloaded }: { isReloaded: boolean }) {
  const measure = async (context: BrowserContext) => {
    const line = await openSlowLine((await context.request.get('/')).url())
    const page = await context.newPage()
    page.setDefaultTimeout(600_000)
    const ask = async () => {
      await page.goto(line.address)
      await page.locator('[role=option][data-id="calculator"]').click()
      await page.locator('math-field:focus').waitFor()
      await page.keyboard.type('derivar(x^2,x)\n')
    }
    const began = performance.now()
    await ask()
    if (isReloaded) {
      // This minute counts in the time taken. At 87.5 kB a second it lets at most 5.25 MB through
      // before the second visit.
      await page.waitForTimeout(60_000)
      await ask()
    }
    await page.locator('.calc-res[title*="2"]').last().waitFor()
    const taken = performance.now() - began
    const { bytes, ms } = line.sent()
    line.close()
    return { 'until the answer': taken, 'what the bytes alone take': ms, 'bytes [kB]': bytes / 1000 }
  }
  return Object.assign(measure, { times: 1 })
}

export default {
  'first symbolic answer at 0.7 Mb/s': firstVisit({ isReloaded: false }),
  'the same with a reload in the middle': firstVisit({ isReloaded: true }),
}

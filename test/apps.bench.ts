import type { BrowserContext, Page } from '@playwright/test'
import { App } from './app.ts'
import { workMeter } from './timing.ts'

/** The home screen after a first visit: every file is in the offline copy, and the algebra engine waits to be asked. */
async function visited(context: BrowserContext) {
  const page = await context.newPage()
  await page.goto('/')
  await page.getByText('Listo para usarse sin conexión.').waitFor({ timeout: 120_000 })
  await page.addInitScript('requestIdleCallback = () => 0')
  await page.reload()
  const tiles = page.locator('[role=option][data-id]')
  return { page, ids: await tiles.evaluateAll((all) => all.map((tile) => tile.dataset.id!)) }
}

/** Milliseconds from a click on the tile until the app has been painted with its first tab. */
function timeOpening(page: Page, id: string) {
  return page.locator(`[role=option][data-id="${id}"]`).evaluate(async (tile: HTMLElement) => {
    const frame = () => new Promise(requestAnimationFrame)
    const began = performance.now()
    tile.click()
    do await frame()
    while (document.querySelector('.app-host:not([hidden]) .app-note'))
    await frame()
    return performance.now() - began
  })
}

export default {
  'opened as the first app of a visit': async (context: BrowserContext) => {
    const { page, ids } = await visited(context)
    const times: Record<string, number> = {}
    for (const id of ids) {
      await page.reload()
      times[id] = await timeOpening(page, id)
    }
    return times
  },
  'work in five idle seconds, with all apps opened and hidden': async (context: BrowserContext) => {
    const { page, ids } = await visited(context)
    const app = new App(page)
    for (const id of ids) await app.switchTo(id)
    await app.press('home')
    const worked = await workMeter(page)
    await page.waitForTimeout(5000) // last answers arrive, and records are saved
    const before = await worked()
    await page.waitForTimeout(5000)
    return ((await worked()) - before) * 1000
  },
}

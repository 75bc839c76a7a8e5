/*
 * Times the page's animation callbacks while the mouse drags a plot, and gives the median in
 * milliseconds. The tab is saved before the app opens, its first formula is awaited, and
 * `requestAnimationFrame` is wrapped before the button goes down, so the samples begin with the
 * drag.
 */
import type { BrowserContext } from '@playwright/test'
import { App } from '../../app.ts'

/** The median of the work of a frame while the tab's plot is dragged. */
const timePanning = (tab: string) => async (context: BrowserContext) => {
  const app = new App(await context.newPage())
  await app.save('multivar', { tab })
  await app.open('multivar')
  await app.screen.locator('.tg-cas .katex').first().waitFor({ timeout: 60_000 })
  const canvas = app.screen.locator('.mv-canvas:visible').first()
  await canvas.hover()
  const { x, y, width, height } = (await canvas.boundingBox())!
  const times = await app.page.evaluateHandle(() => {
    const [times, request] = [[] as number[], requestAnimationFrame.bind(window)]
    // The native function was bound beforehand, so the wrapper calls that and not itself.
    window.requestAnimationFrame = (draw) =>
      request((now) => {
        const began = performance.now()
        draw(now)
        times.push(performance.now() - began)
      })
    return times
  })
  await app.page.mouse.down()
  await app.page.mouse.move(x + width / 2 + 80, y + height / 2, { steps: 21 })
  // The sort is numeric; 21 samples would give index 10, the middle one.
  return times.evaluate((times) => times.sort((a, b) => a - b)[times.length >> 1]!)
}

export default {
  'a frame of panning, level curves (aim: 16 ms)': timePanning('deriv'),
  'a frame of panning, heat map and level curves (aim: 16 ms)': timePanning('ext'),
}

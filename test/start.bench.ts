/*
 * Measures the home screen in a real page: what it downloads, when its first content is painted,
 * and how long a key press keeps the main thread busy. Both timings slow the processor through a
 * DevTools session and read the clock inside the page, so the way to the test process is not
 * counted.
 */
import type { BrowserContext } from '@playwright/test'
import { homeBytes } from './home-size.ts'

/** Milliseconds until the home screen is painted, and it is built in one go: from then on it answers. */
function homePainted(slowdown: number) {
  return async (context: BrowserContext) => {
    const page = await context.newPage()
    const browser = await context.newCDPSession(page)
    await browser.send('Emulation.setCPUThrottlingRate', { rate: slowdown })
    await page.goto('/')
    return page.evaluate(
      () =>
        new Promise<number>((resolve) => {
          // With `buffered`, a paint that came before this observer is still reported; without it
          // the promise might never resolve.
          new PerformanceObserver((entries) => {
            for (const { name, startTime } of entries.getEntries())
              if (name === 'first-contentful-paint') resolve(startTime)
          }).observe({ type: 'paint', buffered: true })
        }),
    )
  }
}

/** Milliseconds from the press of a key until the next frame has been painted. */
async function keyPainted(context: BrowserContext) {
  const page = await context.newPage()
  const browser = await context.newCDPSession(page)
  await page.goto('/', { waitUntil: 'load' })
  // Slowed only after the load, which is not what is timed here.
  await browser.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  return page.evaluate(async () => {
    const key = document.querySelector('.keypad [data-dir="right"]')!
    const times: number[] = []
    for (let i = 0; i < 20; i++) {
      await new Promise(requestAnimationFrame)
      const began = performance.now()
      key.dispatchEvent(new PointerEvent('pointerdown', { button: 0, bubbles: true, cancelable: true }))
      key.dispatchEvent(new PointerEvent('pointerup', { bubbles: true }))
      // Reading a box forces pending layout to run now, within the measured time.
      document.body.getBoundingClientRect()
      times.push(performance.now() - began)
    }
    // Of 20 sorted times, index 10 is the upper of the two middle ones, so a few slow presses
    // hardly move it.
    return times.sort((a, b) => a - b)[10]!
  })
}

export default {
  'script and styles of the home screen, compressed [kB]': async ({ request }: BrowserContext) =>
    (await homeBytes(request)) / 1000,
  'home screen painted': homePainted(1),
  'home screen painted, processor slowed 4 times': homePainted(4),
  'a key press handled and laid out, processor slowed 4 times': keyPainted,
}

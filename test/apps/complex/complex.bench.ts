/*
 * Measures the complex app while its planes are dragged and while the colours are sharpened. The
 * timers and animation frames of the page are wrapped before its own scripts run, and their
 * durations gather in a global that the benchmarks empty just before the phase they care about.
 * The results are medians for frames and a maximum for the slices of sharpening.
 */
import type { BrowserContext } from '@playwright/test'
import { App } from '../../app.ts'

/** A tab on a page whose timers and animation frames are timed: `taken` gathers their milliseconds. */
async function openTimed(context: BrowserContext, tab: string) {
  const page = await context.newPage()
  await page.setViewportSize({ width: 1500, height: 900 })
  // An init script runs before the scripts of the page, so whatever they schedule passes through
  // the wrappers.
  await page.addInitScript(`
    window.taken = { setTimeout: [], requestAnimationFrame: [] }
    for (const name in taken) {
      const schedule = window[name]
      window[name] = (work, ...rest) => schedule((...given) => {
        const began = performance.now()
        work(...given)
        // After the promises that the work has settled.
        queueMicrotask(() => taken[name].push(performance.now() - began))
      }, ...rest)
    }`)
  const app = new App(page)
  await app.save('settings', { layout: 'desktop' })
  await app.save('complex', { tab })
  await app.open('complex')
  await page.locator('.pm-plane:not([aria-busy=true])').first().waitFor()
  const box = (await page.locator('.pm-canvas').first().boundingBox())!
  async function drag(x: number, y: number) {
    await page.mouse.move(x, y)
    await page.mouse.down()
    // Emptied after the press, so that only frames from the drag on are counted.
    await page.evaluate('taken.requestAnimationFrame = []')
    await page.mouse.move(x - 200, y + 100, { steps: 60 })
    await page.mouse.up()
  }
  // The name of the list is pasted into the code run in the page. Sorting changes the list itself,
  // and an even length gives the upper of the two middle values.
  const median = (list: string) => page.evaluate<number>(`${list}.sort((a, b) => a - b)[${list}.length >> 1]`)
  return { page, app, box, drag, median }
}

async function panColours(context: BrowserContext) {
  const tab = await openTimed(context, 'domain')
  await tab.drag(tab.box.x + 400, tab.box.y + 100)
  return tab
}

export default {
  async 'a frame of an Argand drag: formulas, layout and drawing'(context: BrowserContext) {
    const { page, app, box, drag, median } = await openTimed(context, 'argand')
    await app.press('menu 4')
    // On the window, the capturing listener runs before the handlers of the app and the bubbling
    // one after them. Forcing the layout in the second makes the span cover both handlers and
    // layout.
    await page.evaluate(`{
      let began
      window.moves = []
      addEventListener('pointermove', () => { began = performance.now() }, true)
      addEventListener('pointermove', () => {
        document.body.getBoundingClientRect()
        moves.push(performance.now() - began)
      })
    }`)
    // The plane is 8 units wide with 0 in its middle, so 2+i lies at three quarters of the width
    // and an eighth of the width above the centre.
    await drag(box.x + 0.75 * box.width, box.y + box.height / 2 - box.width / 8)
    if ((await page.getByLabel('Valor de z1').inputValue()) === '2+i') throw new Error('The drag missed z1.')
    return (await median('moves')) + (await median('taken.requestAnimationFrame'))
  },

  async 'a frame while the coloured plane is dragged'(context: BrowserContext) {
    return (await panColours(context)).median('taken.requestAnimationFrame')
  },

  async 'the longest slice of sharpening the colours'(context: BrowserContext) {
    const { page } = await panColours(context)
    // Drops the timers of the drag, so that the maximum covers only what runs until the plane is
    // no longer busy.
    await page.evaluate('taken.setTimeout = []')
    await page.locator('.pm-plane[aria-busy=false]').waitFor()
    return page.evaluate<number>('Math.max(...taken.setTimeout)')
  },
}

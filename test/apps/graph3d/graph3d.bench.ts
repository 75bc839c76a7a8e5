/*
 * Times the 3D graphs in a real page. `sphere` enters a larger implicit sphere beside a smaller
 * one and returns three figures, of which each benchmark takes one, running the whole scene anew.
 * The last entry counts frames while the scene is at rest.
 */
import type { BrowserContext } from '@playwright/test'
import { App, DESKTOP } from '../../app.ts'
import { openSpace } from './space.ts'

/** Enters a sphere around a smaller one, and times it until the frame that shows it. */
async function sphere(context: BrowserContext) {
  const app = new App(await context.newPage())
  await app.save('settings', DESKTOP.settings)
  const space = await openSpace(app, { items: [{ src: 'x^2 + y^2 + z^2 = 1', mesh: false }] })
  await space.notes.getByText('Superficie implícita', { exact: true }).waitFor()
  await space.still()
  await space.entry.fill('x^2 + y^2 + z^2 = 9')
  const session = await context.newCDPSession(app.page)
  await session.send('Performance.enable')
  // ScriptDuration is a running total in seconds, hence the factor 1000 and the difference of two
  // readings.
  const scriptTime = async () =>
    1000 *
    (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'ScriptDuration')!
      .value
  const scriptBefore = await scriptTime()
  const times = await space.entry.evaluate(async (entry) => {
    const [began, before] = [performance.now(), drawing.log.at(-1)!.corners]
    let [last, held] = [began, 0]
    entry.dispatchEvent(new Event('change'))
    for (let isShown = false; !isShown; last = performance.now()) {
      // An idle page runs this timeout almost at once, so a long gap between turns means that
      // other work held the thread.
      await new Promise((done) => setTimeout(done))
      held = Math.max(held, performance.now() - last)
      // The new sphere adds corners to those of the old one, so the first frame with more than
      // before is the one that shows it.
      isShown = drawing.log.at(-1)!.corners > before
    }
    return { shown: last - began, held }
  })
  return { ...times, script: (await scriptTime()) - scriptBefore }
}

export default {
  'an implicit sphere, from Enter to its frame (aim: 300 ms)': async (context: BrowserContext) =>
    (await sphere(context)).shown,
  'the longest that the page is held meanwhile, WebGL in software included (aim: 50 ms)': async (
    context: BrowserContext,
  ) => (await sphere(context)).held,
  'all the script that the page runs meanwhile': async (context: BrowserContext) =>
    (await sphere(context)).script,
  async 'frames drawn while nothing moves (a count; aim: 0)'(context: BrowserContext) {
    const space = await openSpace(new App(await context.newPage()))
    await space.still()
    return (await space.framesDrawn()) + (await space.framesDrawn())
  },
}

/*
 * Measures a slider step inside the page: the sheet opens on its `rev` tab, a menu entry is chosen
 * and settles, and then 31 steps give a median that a single slow frame can't shift.
 */
import type { BrowserContext } from '@playwright/test'
import { App } from '../../app.ts'
import { sheetOf } from './sheet.ts'

/** The median of the work for one step of the slider: the meshes, and the frame that draws them. */
async function sliceStep(context: BrowserContext) {
  const app = new App(await context.newPage())
  await app.save('geometry', { tab: 'rev' })
  await app.open('geometry')
  const { pane, choose, settled } = sheetOf(app)
  await choose(2, 6)
  await settled()
  return pane.getByRole('slider', { name: 'rebanada' }).evaluate(async (slider: HTMLInputElement) => {
    const frame = () =>
      new Promise<number>((resolve) => requestAnimationFrame(() => resolve(performance.now())))
    const times: number[] = []
    for (let i = 0; i < 31; i++) {
      const frameBegins = frame()
      const began = performance.now()
      slider.stepUp()
      slider.dispatchEvent(new Event('input'))
      const moving = performance.now() - began
      // Both callbacks run in one frame, in the order of their requests: one before what the input
      // event asked for, one after it. So `to - from` is the drawing alone.
      const [from, to] = await Promise.all([frameBegins, frame()])
      times.push(moving + to - from)
    }
    return times.sort((a, b) => a - b)[15]!
  })
}

export default { 'a step of the slice of the torus (aim: 30 ms)': sliceStep }

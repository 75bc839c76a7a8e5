/*
 * Times what the trig app does while something is dragged: a vertex of the triangle with its
 * notable lines shown, and the sliders of two other tabs. The vertex is moved with the real mouse
 * and measured by moveMeter; the sliders are stepped inside the page, where event and layout can
 * be timed directly.
 */
import type { BrowserContext } from '@playwright/test'
import { App } from '../../app.ts'
import { moveMeter } from '../../timing.ts'

/** The median of the main thread's work for one move of the pointer, with the painting that it asks for. */
async function timeDrag(context: BrowserContext) {
  const app = new App(await context.newPage())
  const show = Object.fromEntries(
    'medians altitudes mediatrices bisectors euler nine circum incircle'
      .split(' ')
      .map((flag) => [flag, true]),
  )
  await app.save('trig', { tri: { mode: 'vertices', pts: { A: [0, 0], B: [2, 0], C: [1, 5] }, show } })
  await app.open('trig')
  const canvas = app.screen.locator('canvas')
  // Must come before the box is read, because scrolling changes the coordinates that the mouse
  // needs.
  await canvas.scrollIntoViewIfNeeded()
  const box = (await canvas.boundingBox())!
  // C is the highest point, and the margin above it is 0.12 of a view 1.24 high, so it sits about
  // 9.7 % down the canvas.
  const [x, y] = [box.x + box.width / 2, box.y + (box.height * 0.12) / 1.24]
  await app.page.mouse.move(x, y)
  await app.page.mouse.down()
  // Started once the button is down, so that the press is not among the measured moves.
  const medianMove = await moveMeter(app.page)
  await app.page.mouse.move(x + 60, y + 30, { steps: 21 })
  await app.page.mouse.up()
  // If the grab misses the vertex, the moves are cheap and the time would look good; the unchanged
  // corner gives that away.
  if ((await app.screen.getByLabel('C', { exact: true }).inputValue()) === '1, 5')
    throw new Error('Nothing was dragged.')
  return medianMove()
}

/** The median of a step of a slider, with its layout. */
const timeSlider = (tab: string, label: string) => async (context: BrowserContext) => {
  const app = new App(await context.newPage())
  await app.save('trig', { tab })
  await app.open('trig')
  return app.screen.getByLabel(label, { exact: true }).evaluate(async (slider: HTMLInputElement) => {
    const times: number[] = []
    for (let i = 0; i < 21; i++) {
      await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
      const began = performance.now()
      slider.stepUp()
      slider.dispatchEvent(new Event('input'))
      // Forces the layout inside the measured time.
      slider.getBoundingClientRect()
      times.push(performance.now() - began)
    }
    return times.sort((a, b) => a - b)[10]!
  })
}

export default {
  'a drag step of a vertex, with all notable lines (aim: 16 ms)': timeDrag,
  'a step of the unit circle (aim: 16 ms)': timeSlider('circ', 'θ'),
  'a step of the sinusoid (aim: 16 ms)': timeSlider('wav', 'C (desfase)'),
}

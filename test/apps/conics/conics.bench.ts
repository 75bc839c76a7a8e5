/*
 * Reports the main thread's mean work in milliseconds for one step of the conics app. A timer gets
 * a fresh browser context, saves a state before the app opens so that it starts on the wanted tab,
 * and then drags or animates for 40 steps between two readings of one meter.
 */
import type { BrowserContext } from '@playwright/test'
import { App } from '../../app.ts'
import { workMeter } from '../../timing.ts'

/** The main thread's work for each frame of an animation, or for each step of dragging the point in the middle. */
const timeStep = (state: object, what: 'drag' | 'animation') => async (context: BrowserContext) => {
  const app = new App(await context.newPage())
  const { page } = app
  await page.setViewportSize({ width: 1366, height: 800 })
  await app.save('conics', state)
  await app.open('conics')
  await page.waitForLoadState('networkidle')
  const worked = await workMeter(page)
  const { x, y, width, height } = (await app.screen.locator('canvas').boundingBox())!
  await page.mouse.move(x + width / 2, y + height / 2)
  await (what === 'drag' ? page.mouse.down() : app.press('enter'))
  // The first reading comes after the press, so loading and starting stay out of the difference.
  const before = await worked()
  for (let i = 1; i <= 40; i++) {
    // The last of the 40 moves ends 120 px right of the middle and 80 px below it.
    if (what === 'drag') await page.mouse.move(x + width / 2 + 3 * i, y + height / 2 + 2 * i)
    else await page.evaluate(() => new Promise(requestAnimationFrame))
  }
  return (((await worked()) - before) * 1000) / 40
}

/**
 * The drag takes hold of the middle of the canvas, so the cross needs its point at the origin.
 */
const CROSS = [
  [0, 0],
  [1, 1],
  [-1, -1],
  [1, -1],
  [-1, 1],
]

export default {
  'a drag step in Construir (aim: 16 ms)': timeStep(
    { tab: 'build', build: { type: 'hyperbola', th: '30' } },
    'drag',
  ),
  'a drag step in Puntos (aim: 16 ms)': timeStep({ tab: 'pts', pts: { pts: CROSS } }, 'drag'),
  'a frame of the locus (aim: 16 ms)': timeStep({ tab: 'locus' }, 'animation'),
  'a frame of the polar conic (aim: 16 ms)': timeStep({ tab: 'polar' }, 'animation'),
  'a frame of the orbit (aim: 16 ms)': timeStep({ tab: 'orbit' }, 'animation'),
}

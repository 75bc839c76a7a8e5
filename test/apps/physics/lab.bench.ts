/*
 * Measures the mean work of the main thread for one turn in many tabs of the physics app, a turn
 * being a frame of an animation or one input followed by a frame. timeTurn takes a stored state
 * and an optional turn, and returns the function that does the measuring in a given browser
 * context. The helpers after it build turns that type into a field, drag a charge or just wait for
 * a frame. The default export pairs each label, with its aim, with such a function.
 */
import type { BrowserContext, Page } from '@playwright/test'
import { App } from '../../app.ts'
import { workMeter } from '../../timing.ts'

/** The main thread's work for each of sixty turns, each of which ends with a frame. */
export const timeTurn =
  (state: object, turn?: (page: Page, at: number) => Promise<unknown>) => async (context: BrowserContext) => {
    const app = new App(await context.newPage())
    const { page } = app
    // A fixed size keeps the drawn area, and so the work, the same from run to run.
    await page.setViewportSize({ width: 1366, height: 800 })
    await app.save('physics', state)
    await app.open('physics')
    await app.screen.locator('.tg-crumb').waitFor({ state: 'attached' })
    // What the tab still has to do for its first showing is no part of a turn.
    await page.waitForFunction(() => !document.querySelector('details[open][aria-busy=true]'))
    // Without a turn of its own, a bench watches a simulation that Enter has to start. This comes
    // before the meter is read, so the start is left out of the count.
    if (!turn) await app.press('enter')
    const worked = await workMeter(page)
    const before = await worked()
    if (turn) for (let at = 0; at < 60; at++) await turn(page, at)
    else {
      // Counted inside the page: the simulation would go on drawing between two calls from outside.
      await page.evaluate(async () => {
        for (let at = 0; at < 60; at++) await new Promise(requestAnimationFrame)
      })
    }
    // The difference of two readings is spread over sixty turns and scaled to milliseconds: 0.48
    // gives 8.
    return (((await worked()) - before) * 1000) / 60
  }

/**
 * The value is worked out on the test's side, as a function cannot be passed into the page, and
 * travels with the label in one array because evaluate takes a single argument.
 */
const entering = (label: string, value: (at: number) => string) => (page: Page, at: number) =>
  page.evaluate(
    ([label, value]) => {
      // The label goes between double quotes in the selector, so it must not contain one. If no
      // input matches, Object.assign throws on null and the bench fails.
      const input = document.querySelector(`input[aria-label="${label}"]`)!
      Object.assign(input, { value }).dispatchEvent(new Event('input', { bubbles: true }))
      return new Promise(requestAnimationFrame)
    },
    [label, value(at)],
  )

/** For a tab that starts by itself, where Enter would pause it. */
const nextFrame = (page: Page) => page.evaluate(() => new Promise(requestAnimationFrame))

const DRIVEN = { tab: 'spring', spring: { forced: true, b: 0.5 } }
const PULLED = { tab: 'incline', incline: { L: 20, s0: 0, polea: true, fuerza: true, F: 5 } }
/**
 * Types the word letter by letter, then empties the field and begins again. For 'planck' the cycle
 * is seven turns long: '' at 0, 'p' at 1, 'planck' at 6, '' at 7.
 */
const typing = (word: string) => entering('Buscar', (at) => word.slice(0, at % (word.length + 1)))

/** For scenes that start by themselves, which Enter would pause. */
const watching = (page: Page) => page.evaluate(() => new Promise(requestAnimationFrame))

/**
 * The charges stand 15° apart on a circle of radius 3, with signs that alternate: id 0 is positive
 * at (3, 0), id 6 positive at the top.
 */
const RING = Array.from({ length: 24 }, (_, id) => {
  const angle = (id * Math.PI) / 12
  return { id, q: id % 2 ? -1e-6 : 1e-6, x: 3 * Math.cos(angle), y: 3 * Math.sin(angle) }
})

/** Drags the charge at the centre of the plane, whose place is looked up once: that is work for the page too. */
let centre = { x: 0, y: 0 }
/**
 * Turn 0 measures the place and presses the button; later turns move one pixel further right each,
 * up to 59, with the button still down. The turns must therefore start at 0 and run in order, and
 * two runs must not overlap, since they share centre.
 */
async function dragging(page: Page, at: number) {
  if (!at) {
    const { x, y, width, height } = (await page.locator('.tg-canvas').boundingBox())!
    centre = { x: x + width / 2, y: y + height / 2 }
  }
  // The pointer has to be over the charge before the button goes down.
  await page.mouse.move(centre.x + at, centre.y)
  if (!at) await page.mouse.down()
  await page.evaluate(() => new Promise(requestAnimationFrame))
}

/**
 * A bench with no second argument is started by Enter; those with watching or nextFrame are for
 * tabs that already run. For the drag, with returns a copy of RING whose second charge sits at the
 * origin, where dragging takes hold, and leaves RING as it was. String passed alone as the value
 * turns the turn number into text: '0', '1' and so on to '59'. Other entries shift or scale it, as
 * at / 2 does to go from 0 to 29.5.
 */
export default {
  'a move of one of 24 charges, with the map (aim: 16 ms)': timeTurn(
    {
      tab: 'charges',
      charges: {
        list: RING.with(1, { id: 1, q: 1e-6, x: 0, y: 0 }),
        snap: false,
        show: { map: 'V', equi: true },
      },
    },
    dragging,
  ),
  'a frame of the alternating circuit (aim: 16 ms)': timeTurn({
    tab: 'rlc',
    rlc: { fuente: 'ac', partes: true },
  }),
  'a frame of the gas (aim: 8 ms)': timeTurn({ tab: 'gases', gases: { V1: '500', V2: 0.5 } }, watching),
  'a frame of the pipe (aim: 8 ms)': timeTurn({ tab: 'brn' }, watching),
  'a frame of the draining tank (aim: 8 ms)': timeTurn({ tab: 'brn', brn: { modo: 'torricelli' } }, watching),
  'a frame of the floating cube (aim: 8 ms)': timeTurn({ tab: 'arq', arq: { y: 0 } }, watching),
  'a move of the probe in the vessels (aim: 16 ms)': timeTurn(
    { tab: 'hid' },
    entering('Sonda a', (at) => String(at / 2)),
  ),
  'a frame of the double pendulum (aim: 8 ms)': timeTurn({ tab: 'pend', pend: { mode: 'double' } }),
  'a frame of the driven spring (aim: 8 ms)': timeTurn(DRIVEN),
  'a move of a slider of the spring (aim: 16 ms)': timeTurn(
    DRIVEN,
    entering('k (N/m)', (at) => String(at + 1)),
  ),
  'a frame of the incline with pulley and force (aim: 8 ms)': timeTurn(PULLED),
  'a move of a slider of the incline (aim: 16 ms)': timeTurn(PULLED, entering('θ (°)', String)),
  'a move of a slider of the race (aim: 16 ms)': timeTurn(
    { tab: 'desc' },
    entering('Δx (m)', (at) => String(1 + at / 10)),
  ),
  'a move of a slider of a flight in air (aim: 16 ms)': timeTurn(
    { tab: 'proj', proj: { drag: 'quad', quad: 0.1, v0: 100, h0: 100, g: 1 } },
    entering('θ', (at) => String(at + 30)),
  ),
  "a frame of Kepler's second law (aim: 8 ms)": timeTurn({
    tab: 'kepler',
    kepler: { law: 'l2', sectors: 24 },
  }),
  'a frame of all the planets (aim: 8 ms)': timeTurn({ tab: 'kepler', kepler: { law: 'l3', group: 'all' } }),
  'a key in the search for constants (aim: 16 ms)': timeTurn({ tab: 'tbl' }, typing('planck')),
  'a key in the search for materials (aim: 16 ms)': timeTurn(
    { tab: 'tbl', tbl: { mode: 'mat' } },
    typing('acero'),
  ),
  'a frame of the Doppler fronts (aim: 8 ms)': timeTurn({ tab: 'doppler' }),
  'a frame of the oscilloscope (aim: 8 ms)': timeTurn(
    { tab: 'liss', liss: { a: Math.SQRT2, b: 1 } },
    nextFrame,
  ),
  'a frame of the ripple tank (aim: 8 ms)': timeTurn({ tab: 'ripple' }, nextFrame),
  'a move of the ripple sources (aim: 16 ms)': timeTurn(
    { tab: 'ripple' },
    entering('Separación a', (at) => String(4 + at / 5)),
  ),
  'a change of diffraction, white light on a grating (aim: 50 ms)': timeTurn(
    { tab: 'dif', dif: { mode: 'grating', src: 'blanca', N: 60 } },
    entering('d, separación (µm)', (at) => String(100 + 10 * at)),
  ),
  'a change of diffraction, an overexposed white disc (aim: 50 ms)': timeTurn(
    { tab: 'dif', dif: { mode: 'circular', src: 'blanca', expo: 1.7 } },
    entering('D, diámetro (µm)', (at) => String(20 + at)),
  ),
}

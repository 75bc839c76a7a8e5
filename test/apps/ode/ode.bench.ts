/*
 * Times the ode app where it has most to do: redrawing curves as the plane moves, taking very many
 * steps with eight methods, and solving its own examples exactly. The first two open the app from
 * a saved state and use the canvas's `data-curves` to know when curves are there. The examples
 * come from the app's source, so a new one is timed without a change here.
 */
import type { BrowserContext } from '@playwright/test'
import { IVP_EXAMPLES, TRANSFER_EXAMPLES } from '../../../src/apps/ode/tabs/laplace/examples.ts'
import { SOLVE_EXAMPLES } from '../../../src/apps/ode/tabs/solve/examples.ts'
import { timeSlowest } from '../../algebra.ts'
import { App } from '../../app.ts'

/** The median of the work of a frame while the plane is moved. */
const timePanning = (state: object) => async (context: BrowserContext) => {
  const app = new App(await context.newPage())
  await app.save('ode', state)
  await app.open('ode')
  return app.screen
    .locator('canvas[data-curves]:not([data-curves="0"])')
    .evaluate(async (canvas: HTMLCanvasElement) => {
      const frame = () =>
        new Promise<number>((resolve) => requestAnimationFrame(() => resolve(performance.now())))
      const times: number[] = []
      canvas.focus()
      for (let i = 0; i < 21; i++) {
        // Callbacks of one frame run in the order they were requested. This one is requested
        // before the key is sent and the other after it, so drawing that the key requests falls
        // between the two times.
        const began = frame()
        // Right and left alternate, so the view stays near its start and each frame draws about
        // the same.
        canvas.dispatchEvent(
          new KeyboardEvent('keydown', { key: i % 2 ? 'ArrowLeft' : 'ArrowRight', bubbles: true }),
        )
        const ended = frame()
        times.push((await ended) - (await began))
      }
      // Of 21 sorted times, index 10 is the median.
      return times.sort((a, b) => a - b)[10]!
    })
}

/** The longest that the page does not answer while eight methods take 200 000 steps each. */
async function timeLongestPause(context: BrowserContext) {
  const app = new App(await context.newPage())
  const methods = Object.fromEntries(
    'euler heun midpoint rk4 ab2 ab4 abm4 rk45'.split(' ').map((id) => [id, true]),
  )
  await app.save('ode', { tab: 'num', num: { h: '1e-5', methods } })
  await app.open('ode')
  return app.screen.evaluate(async (screen) => {
    let longest = 0
    // The loop runs until the canvas reports nine curves, so it covers the whole computation.
    while (!screen.querySelector('canvas[data-curves="9"]')) {
      const began = performance.now()
      // A timeout of zero returns late when a long task holds the page, and that delay is the
      // pause.
      await new Promise((resolve) => setTimeout(resolve))
      longest = Math.max(longest, performance.now() - began)
    }
    return longest
  })
}

/**
 * Ten starting points on a line, from (−1, −2) to about (1.7, 1.6).
 */
const seeds = Array.from({ length: 10 }, (_, k) => [0.3 * k - 1, 0.4 * k - 2])

export default {
  'a frame of panning, ten solutions (aim: 16 ms)': timePanning({ tab: 'field', field: { seeds } }),
  'a frame of panning, ten orbits of Van der Pol (aim: 16 ms)': timePanning({
    tab: 'phase',
    phase: { g: '(1 - x^2) y - x', seeds },
  }),
  'a frame of panning, Bessel J and Y to n = 8 (aim: 16 ms)': timePanning({
    tab: 'special',
    special: { nmax: '8', kind: 'JY' },
  }),
  'the longest pause of eight methods with 200 000 steps (aim: 50 ms)': timeLongestPause,
  'the slowest exact answer of the examples (aim: 3 s)': timeSlowest([
    ...SOLVE_EXAMPLES.map(([, expr]) => ({ op: 'edo', sub: 'solve', expr })),
    ...IVP_EXAMPLES.map(([, expr]) => ({ op: 'edo', sub: 'laplace', expr })),
    ...TRANSFER_EXAMPLES.map(([, expr]) => ({ op: 'edo', sub: 'transfer', expr })),
  ]),
}

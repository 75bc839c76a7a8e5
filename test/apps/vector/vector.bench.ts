/*
 * Measures the painting of a panned slice and the slowest of several groups of engine requests.
 * The exported object maps the label of a measurement to the function that takes it. The painting
 * is timed inside the page, so that the traffic between test and browser doesn't count.
 */
import type { BrowserContext } from '@playwright/test'
import { initialModel } from '../../../src/apps/vector/fields/model.ts'
import { buildVectorOp } from '../../../src/apps/vector/fields/request.ts'
import { timeSlowest } from '../../algebra.ts'
import { App, expect } from '../../app.ts'
import { defaultRequest, EXAMPLE_MODELS } from './requests.ts'

/** The median time of a frame's painting while the densest slice is panned. */
async function timePan(context: BrowserContext) {
  const app = new App(await context.newPage())
  await app.save('vector', { model: { kind: 'scalar' }, plot: { density: 32 } })
  await app.open('vector')
  await app.screen.getByRole('button', { name: 'Graficar campo' }).click()
  // The first plot must be finished, or its remaining work would fall into the measured frames.
  await expect(app.screen.locator('.pm-plane')).toHaveAttribute('aria-busy', 'false', { timeout: 60_000 })
  return app.screen.locator('canvas').evaluate(async (canvas: HTMLCanvasElement) => {
    const times: number[] = []
    const nextFrame = () =>
      new Promise<number>((done) => requestAnimationFrame(() => done(performance.now())))
    for (let i = 0; i < 21; i++) {
      // Both callbacks land in the same frame: this one is queued before the key event, the second
      // one after it. What the key handler queues for that frame runs between them, so the
      // difference is its cost and not the interval between two frames.
      const before = nextFrame()
      // Alternating directions keep the slice near its starting place.
      canvas.dispatchEvent(
        new KeyboardEvent('keydown', { key: i % 2 ? 'ArrowLeft' : 'ArrowRight', bubbles: true }),
      )
      times.push((await nextFrame()) - (await before))
    }
    // Index 10 of 21 sorted times is the median.
    return times.sort((a, b) => a - b)[10]!
  })
}

export default {
  'a frame of panning at density 32 (aim: 16 ms)': timePan,
  'the slowest analysis of an example (aim: 2 s)': timeSlowest(
    EXAMPLE_MODELS.map((model) => buildVectorOp(model, 'analyze')),
  ),
  // The field of the first start, and one whose closed forms use up the engine's patience.
  'the slowest default theorem (aim: 4 s)': timeSlowest(
    [{}, { system: 'toroidal', F: ['1', '1', '0'] }]
      .map(initialModel)
      .flatMap((model) => [defaultRequest(model, 'stokes'), defaultRequest(model, 'gauss')]),
  ),
}

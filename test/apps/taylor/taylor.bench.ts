/*
 * Times the Taylor app in a real page and the exact calculations behind its catalogue and
 * examples. timeStep moves the centre slider and measures either the drawing that the input event
 * causes or the delayed update of the panel; timeSlowest gets requests built from the app's own
 * lists, so new entries are timed as well.
 */
import type { BrowserContext } from '@playwright/test'
import { MACLAURIN_CATALOG } from '../../../src/apps/taylor/approximation/maclaurin.ts'
import { SERIES_EXAMPLES } from '../../../src/apps/taylor/series/examples.ts'
import { timeSlowest } from '../../algebra.ts'
import { App } from '../../app.ts'

/** The median of a step of the centre: of its two plots, or of the panel's update that follows, with its layout. */
const timeStep = (what: 'plots' | 'panel', expr: string, N: number) => async (context: BrowserContext) => {
  const app = new App(await context.newPage())
  await app.save('taylor', { t: { expr, N } })
  await app.open('taylor')
  return app.screen.getByLabel('Centro a (◀▶)').evaluate(async (slider: HTMLInputElement, what) => {
    const times: number[] = []
    const timed = (work: () => void) => {
      const began = performance.now()
      work()
      // Reading the geometry forces the pending layout, which would otherwise fall outside the
      // measured time.
      slider.getBoundingClientRect()
      return performance.now() - began
    }
    for (let i = 0; i < 21; i++) {
      // Waits for a frame and then for a task after it, so that one step's painting does not run
      // into the next measurement.
      await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
      const { setTimeout: realTimeout } = window
      let update = () => {}
      // While the event is handled, setTimeout only catches the callback with the delay of 160 and
      // drops the others. The panel's update can then be run and timed by itself; the delay here
      // must equal the app's.
      Object.assign(window, {
        setTimeout: (work: () => void, ms: number) => {
          if (ms === 160) update = work
        },
      })
      slider.stepUp()
      const plots = timed(() => slider.dispatchEvent(new Event('input')))
      Object.assign(window, { setTimeout: realTimeout })
      times.push(what === 'plots' ? plots : timed(update))
    }
    // Index 10 is the middle of 21 sorted times.
    return times.sort((a, b) => a - b)[10]!
  }, what)
}

export default {
  'a drag step of the centre, sin x with 30 polynomials (aim: 16 ms)': timeStep('plots', 'sin(x)', 30),
  'a drag step of the centre, sin(x)/x (aim: 16 ms)': timeStep('plots', 'sin(x)/x', 5),
  'an update of the panel, e^(sin x)·atan x of degree 10 (aim: 50 ms)': timeStep(
    'panel',
    'e^(sin(x))*atan(x)',
    10,
  ),
  'an update of the panel, sin(x)/x of degree 30 (aim: 50 ms)': timeStep('panel', 'sin(x)/x', 30),
  'the slowest exact form of the catalogue (aim: 3 s)': timeSlowest(
    MACLAURIN_CATALOG.map(({ expr }) => ({ op: 'taylor_info', expr, point: '0', order: 5, term: true })),
  ),
  'the slowest exact sum of the examples (aim: 3 s)': timeSlowest(
    SERIES_EXAMPLES.map(([, { expr, n0 }]) => ({
      op: 'summation',
      expr,
      var: 'n',
      lower: String(n0),
      upper: 'oo',
    })),
  ),
}

/*
 * Times the numtheory app in two ways: how long an answer takes from the click to its layout, and
 * how long the page stops responding meanwhile. Both start from saved fields and know an answer by
 * its card.
 */
import type { BrowserContext } from '@playwright/test'
import { App } from '../../app.ts'
import { timePause } from '../../timing.ts'

/** Computes once more what was saved: the time until the answer is laid out. */
const timeAnswer = (saved: object) => async (context: BrowserContext) => {
  const app = new App(await context.newPage())
  await app.save('numtheory', saved)
  await app.open('numtheory')
  const pane = app.screen.getByRole('tabpanel')
  await pane.locator('.lgk-card').first().waitFor()
  return pane.evaluate(async (pane) => {
    const began = performance.now()
    // The loop below relies on the click removing the old card before it returns; otherwise it
    // would end at once.
    pane.querySelector<HTMLElement>('.btn.primary')!.click()
    // Each timeout gives the page a turn to work and draw.
    while (!pane.querySelector('.lgk-card')) await new Promise((resolve) => setTimeout(resolve))
    // Reading the box forces the layout, so its cost is counted.
    pane.getBoundingClientRect()
    return performance.now() - began
  })
}

const pause = (saved: object) => timePause('numtheory', saved, '.lgk-card')

export default {
  'factoring 2^64+1 (aim: 100 ms)': timeAnswer({ primosOp: 'fact' }),
  'π(50 000 000) (aim: 1 s)': timeAnswer({ primosOp: 'nth', f_nth_x: '5e7' }),
  'the longest pause of F(1 000 000) and 2000 terms (aim: 50 ms)': pause({
    tab: 'clas',
    clasOp: 'fib',
    f_fib_n: '1e6',
    f_fib_k: '2000',
  }),
  'the longest pause of the factors of 5000! (aim: 50 ms)': pause({ primosOp: 'fact', f_fact_n: '5000!' }),
  'the longest pause of a sieve of 400 (aim: 50 ms)': pause({ primosOp: 'criba', f_criba_n: '400' }),
}

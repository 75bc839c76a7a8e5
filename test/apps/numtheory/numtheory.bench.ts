import type { BrowserContext } from '@playwright/test'
import { App } from '../../app.ts'

/** Computes once more what was saved: the time until the answer is laid out, and the longest hold-up of the page. */
const measure = (figure: 'answer' | 'holdUp', saved: object) => async (context: BrowserContext) => {
  const app = new App(await context.newPage())
  await app.save('numtheory', saved)
  await app.open('numtheory')
  const pane = app.screen.getByRole('tabpanel')
  await pane.locator('.lgk-card').first().waitFor()
  const figures = await pane.evaluate(async (pane) => {
    const began = performance.now()
    let [last, holdUp] = [began, 0]
    const tick = async () => {
      await new Promise((resolve) => setTimeout(resolve))
      pane.getBoundingClientRect()
      holdUp = Math.max(holdUp, performance.now() - last)
      last = performance.now()
    }
    pane.querySelector<HTMLElement>('.btn.primary')!.click()
    while (!pane.querySelector('.lgk-card')) await tick()
    const answer = last - began
    for (let more = 0; more < 30; more++) await tick()
    return { answer, holdUp }
  })
  return figures[figure]
}

export default {
  'factoring 2^64+1 (aim: 100 ms)': measure('answer', { primosOp: 'fact' }),
  'π(50 000 000) (aim: 1 s)': measure('answer', { primosOp: 'nth', f_nth_x: '5e7' }),
  'the page is held up by F(1 000 000) and 2000 terms (aim: 50 ms)': measure('holdUp', {
    tab: 'clas',
    clasOp: 'fib',
    f_fib_n: '1e6',
    f_fib_k: '2000',
  }),
  'by the factors of 5000!': measure('holdUp', { primosOp: 'fact', f_fact_n: '5000!' }),
  'by a sieve of 400': measure('holdUp', { primosOp: 'criba', f_criba_n: '400' }),
}

import type { BrowserContext } from '@playwright/test'
import { App } from '../../app.ts'

/** The longest that the page does not answer while the saved problem is worked out again. */
const timeLongestPause = (tab: string, fields: object) => async (context: BrowserContext) => {
  const app = new App(await context.newPage())
  await app.save('numerical', { tab, [tab]: fields })
  await app.open('numerical')
  const answer = app.screen.locator('.beside-answer:visible > [aria-busy=false]')
  return answer.evaluate(async (answer) => {
    let [longest, began] = [0, performance.now()]
    answer.closest('.beside')!.querySelector<HTMLElement>('.btn.primary')!.click()
    do {
      await new Promise((resolve) => setTimeout(resolve))
      longest = Math.max(longest, performance.now() - began)
      began = performance.now()
    } while (answer.ariaBusy === 'true')
    return longest
  })
}

export default {
  'the longest pause of 100 000 iterations of Newton (aim: 200 ms)': timeLongestPause('roots', {
    f: 'x^2 + 1',
    maxIter: '100000',
  }),
  'the longest pause of adaptive Simpson on sin(1/x) (aim: 200 ms)': timeLongestPause('calc', {
    method: 'adapt',
    f: 'sin(1/x)',
    a: '1e-9',
    tol: '1e-12',
  }),
  'the longest pause of 200 000 steps of RK4 (aim: 200 ms)': timeLongestPause('ode', { h: '1e-5' }),
}

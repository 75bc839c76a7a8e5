/*
 * Measures what the filter tab costs the page's main thread. One figure is the longest single task
 * after a change of bandwidth, read from a browser trace; the other two are the mean work of a
 * slider move and of a pointer move, counted by timeTurn. The default export maps a label, which
 * states the aim, to a function that takes a browser context and resolves to milliseconds.
 */
import type { BrowserContext } from '@playwright/test'
import { App } from '../../app.ts'
import { timeTurn } from './lab.bench.ts'

const HEAVY = {
  tipo: 'bpf',
  aprox: 'ellip',
  n: 8,
  comparar: true,
  aproxB: 'cheby2',
  redondeo: true,
  retardo: true,
}

/** By the thread's own clock, which a busy machine does not lengthen. */
async function longestTask(context: BrowserContext) {
  const app = new App(await context.newPage())
  const { page } = app
  // Idle callbacks are accepted and dropped, so idle work adds no tasks to the trace. Init scripts
  // run as a page loads, so this has to precede the opening.
  await page.addInitScript('requestIdleCallback = () => 0')
  await app.save('physics', { tab: 'filtros', filtros: HEAVY })
  await app.open('physics')
  await app.screen.getByText('Versión digital').click()
  await app.screen.locator('.steps').waitFor()
  await context.browser()!.startTracing(page, { categories: ['disabled-by-default-devtools.timeline'] })
  for (const value of ['50', '200', '20']) {
    await app.screen.getByLabel('Ancho de banda B').evaluate(async (field, value) => {
      Object.assign(field, { value }).dispatchEvent(new Event('change', { bubbles: true }))
      // One frame goes by before the first look, to give the app time to mark its blocks busy.
      do await new Promise(requestAnimationFrame)
      while (document.querySelector('.fl-bloque[aria-busy=true]'))
    }, value)
  }
  const events: { name: string; tdur?: number }[] = JSON.parse(
    String(await context.browser()!.stopTracing()),
  ).traceEvents
  // tdur is in microseconds: a RunTask of 52000 counts as 52 ms. With no such event the result is
  // 0.
  return events.reduce(
    (most, { name, tdur = 0 }) => (name === 'RunTask' ? Math.max(most, tdur / 1000) : most),
    0,
  )
}

export default {
  'the longest task after a change of an elliptic band-pass of order 8 (aim: 50 ms)': longestTask,
  'a move of a slider of a basic filter (aim: 16 ms)': timeTurn(
    { tab: 'filtros', filtros: { modo: 'basico', basico: { red: 'piLP', Rs: '50', RL: '1k' } } },
    (page, at) =>
      page.evaluate(
        (value) => {
          // Sixty turns give −3, −2.95 and so on up to −0.05, a new value each time.
          const slider = document.querySelector('[aria-label="Inductancia L: deslizador"]')!
          Object.assign(slider, { value }).dispatchEvent(new Event('input', { bubbles: true }))
          return new Promise(requestAnimationFrame)
        },
        at / 20 - 3,
      ),
  ),
  'a move of the pointer over a Bode plot (aim: 4 ms)': timeTurn(
    { tab: 'filtros', filtros: HEAVY },
    (page, at) =>
      page.evaluate(
        (clientX) => {
          document.querySelector('.fl-lienzo')!.dispatchEvent(new PointerEvent('pointermove', { clientX }))
          return new Promise(requestAnimationFrame)
        },
        560 + 4 * at,
      ),
  ),
}

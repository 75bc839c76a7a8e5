/*
 * Times the Python app from outside: first output, later runs, stopping, completion and the
 * smoothness of the page under a flood of output. A shared wrapper opens a fresh page with a given
 * program already stored, switches to the app and hands over to the measurement. Most measurements
 * click buttons inside the page and watch the console frame by frame, so the trips between test
 * and browser are not counted.
 */
import type { BrowserContext } from '@playwright/test'
import { App } from '../../app.ts'
import { programOf, withCode } from './program.ts'

/** Milliseconds from a click until the console shows the text; the click is made in the page, where the clock is. */
const clickUntil = ({ page }: App, button: string, text: string) =>
  page.evaluate(
    async ([button, text]) => {
      const click = (label: string) =>
        document.querySelector<HTMLElement>(`.py [aria-label^="${label}"]`)!.click()
      // The console is emptied before the clock starts, or the text of an earlier run would end
      // the wait at once.
      click('Limpiar')
      const began = performance.now()
      // The labels are separated by spaces: 'Detener Ejecutar' presses Stop and then Run, and the
      // timeout between them lets the page handle the first click.
      for (const label of button.split(' ')) {
        click(label)
        await new Promise((resolve) => setTimeout(resolve))
      }
      // The console is looked at once a frame, so a result can be late by up to about one frame.
      while (!document.querySelector('.py-output')!.textContent!.includes(text))
        await new Promise(requestAnimationFrame)
      return performance.now() - began
    },
    [button, text] as const,
  )

const withProgram =
  (code: string, measure: (app: App, opened: number) => Promise<number>) =>
  async (context: BrowserContext) => {
    const app = new App(await context.newPage())
    // Without idle callbacks and without a service worker, nothing is prepared ahead of time, and
    // the first case really starts cold.
    await app.page.addInitScript('requestIdleCallback = () => 0; delete Navigator.prototype.serviceWorker')
    await app.save('program', withCode(code))
    await app.page.goto('/')
    await app.page.getByRole('listbox').waitFor()
    // This clock is the test's own, and the first case reads the same one at its end. It cannot be
    // mixed with the times taken inside the page.
    const opened = performance.now()
    await app.switchTo('program')
    return measure(app, opened)
  }

export default {
  'from opening the app to the output of print(1), nothing started (aim: 2500 ms)': withProgram(
    'print(1)',
    async (app, opened) => {
      await clickUntil(app, 'Ejecutar', '\n1\n')
      return performance.now() - opened
    },
  ),

  'a later run (aim: 100 ms)': withProgram('print(1)', async (app) => {
    // This run pays for the start of Python and its time is thrown away.
    await clickUntil(app, 'Ejecutar', 'Terminado')
    return clickUntil(app, 'Ejecutar', 'Terminado')
  }),

  'from Stop, after two seconds, to the next run (aim: 1000 ms)': withProgram(
    'import time\nprint("inicio")\ntime.sleep(2)\nprint("bucle")\nwhile True: pass',
    async (app) => {
      // The word appears just before the endless loop, two seconds into the program. The second
      // call clears the console, so 'inicio' can then come only from the new run.
      await clickUntil(app, 'Ejecutar', 'bucle')
      return clickUntil(app, 'Detener Ejecutar', 'inicio')
    },
  ),

  'a warm completion (aim: 200 ms)': withProgram('', async (app) => {
    const option = (name: RegExp) =>
      app.screen.getByRole('option', { name }).first().waitFor({ timeout: 60_000 })
    // A first completion and its explanation warm things up, and the second program then waits for
    // its dot.
    await programOf(app).write('import math\nmath.s')
    await option(/^sqrt/)
    await app.page.keyboard.press('ArrowDown')
    await app.screen.locator('.cm-completionInfo').waitFor()
    await app.page.keyboard.press('Escape')
    await programOf(app).write('import math\nmath.sqrt(2) + math')
    return app.screen.locator('.py-code').evaluate(async ({ shadowRoot }) => {
      await new Promise((resolve) => setTimeout(resolve, 1000))
      const began = performance.now()
      // The dot goes in the way typing does, which makes the editor react. The popup is looked for
      // in the shadow root, and 'acos' is a member of math that the program does not mention.
      document.execCommand('insertText', false, '.')
      while (!shadowRoot!.querySelector('[role=listbox]')?.textContent?.includes('acos'))
        await new Promise(requestAnimationFrame)
      return performance.now() - began
    })
  }),

  'the longest frame while a program prints without end (aim: 50 ms)': withProgram(
    'while True: print(1)',
    async (app) => {
      await clickUntil(app, 'Ejecutar', '1')
      return app.page.evaluate(async () => {
        let longest = 0
        // Over two seconds the longest wait for a frame is kept, which shows how far the flood
        // blocks the page.
        for (let began = performance.now(), last = began; last - began < 2000; last = performance.now()) {
          await new Promise(requestAnimationFrame)
          longest = Math.max(longest, performance.now() - last)
        }
        return longest
      })
    },
  ),

  'from a press of Stop to its line in the console, while a program prints without end (aim: 100 ms)':
    withProgram('while True: print(1)', async (app) => {
      await clickUntil(app, 'Ejecutar', '1\n1')
      return clickUntil(app, 'Detener', 'detenida')
    }),
}

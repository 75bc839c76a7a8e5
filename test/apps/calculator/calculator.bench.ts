/*
 * Measures how quickly the calculator answers a key when its history is long. A history is put
 * into storage before the page loads, and the app is opened and its input clicked. Keypad presses
 * are then imitated inside the page, so that the time of the test's own calls is not counted.
 */
import type { BrowserContext } from '@playwright/test'

/** The calculator with 200 lines in its history, some of them tall or with steps. */
async function openFull(context: BrowserContext) {
  // Runs before the page's own scripts, so the app finds the history when it starts.
  await context.addInitScript(() => {
    const history = Array.from({ length: 200 }, (_, i) => ({
      id: String(i + 1),
      latex: `\\frac{${i}}{${i + 7}}+\\sqrt{${i + 2}}`,
      linear: `(${i})/(${i + 7})+sqrt(${i + 2})`,
      mode: 'exact',
      angle: 'rad',
      rev: 0,
      ...(i % 10 === 0 && { kind: 'cas' }),
      result: {
        text: `${i}/${i + 7}+sqrt(${i + 2})`,
        latex: `\\frac{${i}+${i + 7}\\sqrt{${i + 2}}}{${i + 7}}`,
        numeric: String(i / (i + 7) + Math.sqrt(i + 2)),
        approx: false,
        warnings: [],
        ...(i % 10 === 0 && { steps: Array(12).fill({ title: 'Paso', latex: 'x^2+1', why: 'Porque sí.' }) }),
      },
    }))
    localStorage.setItem('tavelo:calculator', JSON.stringify({ history }))
  })
  const page = await context.newPage()
  await page.goto('/')
  await page.getByRole('option', { name: '. Calculadora ·' }).click()
  // Measuring must not begin while rows are still being added.
  await page.waitForFunction(() => document.querySelectorAll('.calc-entry').length === 200)
  await page.locator('.calc-input math-field').click()
  return page
}

/** Milliseconds from a key of the keypad to the frame that shows what it did; the median of 15 presses. */
async function keyToFrame(context: BrowserContext, keys: string[], last: string) {
  const page = await openFull(context)
  return page.evaluate(
    async ([keys, last]) => {
      const press = (id: string) => {
        const key = document.querySelector(`.keypad :is([data-id="${id}"], [data-dir="${id}"])`)!
        key.dispatchEvent(new PointerEvent('pointerdown', { button: 0, bubbles: true, cancelable: true }))
        key.dispatchEvent(new PointerEvent('pointerup', { bubbles: true }))
      }
      // The frame callback runs before the frame is drawn; the message it posts arrives as a task
      // of its own, once that frame's work is done.
      const painted = () =>
        new Promise<void>((resolve) => {
          const { port1, port2 } = new MessageChannel()
          port1.onmessage = () => resolve()
          requestAnimationFrame(() => port2.postMessage(0))
        })
      const newest = () => document.querySelector('.calc-list')!.lastElementChild
      const chosen = () => document.querySelector('.calc-entry[aria-selected="true"]')
      const times: number[] = []
      for (let i = 0; i < 15; i++) {
        for (const key of keys) press(key)
        // Two frames let the work of the preparing keys finish, so that only the last key is
        // timed.
        await painted()
        await painted()
        const [row, selected] = [newest(), chosen()]
        const began = performance.now()
        press(last)
        // enter adds a new last row and up selects another one, so either change ends the wait.
        // The key measured must cause one of them.
        do await painted()
        while (newest() === row && chosen() === selected)
        times.push(performance.now() - began)
      }
      return times.sort((a, b) => a - b)[7]!
    },
    [keys, last] as const,
  )
}

export default {
  'enter to the painted result, 200 lines in the history': (context: BrowserContext) =>
    keyToFrame(context, ['1', '/', '3', '+', '2'], 'enter'),
  'one line up in a history of 200': (context: BrowserContext) => keyToFrame(context, [], 'up'),
}

/*
 * Measures in the browser how long the periodic table page keeps the main thread busy, and exports
 * each measurement under a name that states its aim. Every run opens a new page from a stored
 * record, dispatches events inside the page and reads the clock around them, so the travel of
 * commands between test and browser is not counted.
 */
import type { BrowserContext } from '@playwright/test'
import { App } from '../../app.ts'

/** The median of the main thread's work for an event on a control, with its layout. */
const timeEvent =
  (record: object, selector: string, type: 'keydown' | 'wheel' | 'input') =>
  async (context: BrowserContext) => {
    const app = new App(await context.newPage())
    await app.save('periodic', record)
    await app.open('periodic')
    return app.screen
      .locator(selector)
      .last()
      .evaluate(async (control, type) => {
        const times: number[] = []
        for (let i = 0; i < 21; i++) {
          // Waits for a frame and then for a new task, so the painting left over from the round
          // before falls outside the measured time.
          await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
          // The direction alternates, so the cursor and the zoom swing about their start and do
          // not run into a limit where nothing is left to do.
          const init = { bubbles: true, key: i % 2 ? 'ArrowUp' : 'ArrowDown', deltaY: i % 2 ? 1 : -1 }
          const began = performance.now()
          control.dispatchEvent(
            type === 'wheel'
              ? new WheelEvent(type, { ...init, ctrlKey: true })
              : new KeyboardEvent(type, init),
          )
          // Asking for the box forces the layout to be worked out now, within the measured time.
          control.getBoundingClientRect()
          times.push(performance.now() - began)
        }
        // Index 10 of 21 sorted times is the middle one.
        return times.sort((a, b) => a - b)[10]!
      }, type)
  }

/** From the tap on its tab, which builds it, to its layout. */
async function timeTable(context: BrowserContext) {
  const app = new App(await context.newPage())
  // Starts on another tab, since the table must not be built before the click.
  await app.save('periodic', { tab: 'comparar' })
  await app.open('periodic')
  return app.screen.getByRole('tab', { name: 'Tabla' }).evaluate((tab: HTMLElement) => {
    const began = performance.now()
    tab.click()
    document.querySelector('#pt-z118')!.getBoundingClientRect()
    return performance.now() - began
  })
}

const eq = 'KMnO4 + HCl -> KCl + MnCl2 + Cl2 + H2O'
/**
 * The tool's name is used twice, as the one chosen and as the key of its own record: balanceo gets
 * { tool: 'balanceo', balanceo: { eq } }.
 */
const timeTool = (tool: string) =>
  timeEvent({ tab: 'quimica', quimica: { tool, [tool]: { eq } } }, 'input', 'input')

export default {
  'building the table (aim: 100 ms)': timeTable,
  'a move of the cursor (aim: 16 ms)': timeEvent({}, '.pt-grid', 'keydown'),
  'a zoom step (aim: 16 ms)': timeEvent({ tabla: { zoom: 45 } }, '.pt-grid', 'wheel'),
  'a key in the balancing tool (aim: 16 ms)': timeTool('balanceo'),
  'a key in the stoichiometry tool (aim: 16 ms)': timeTool('estequiometria'),
}

/*
 * Times three actions in the stats app: a large paste, the change to the descriptive tab, and the
 * drag of a point in a fit. The app is opened with saved lists, and for a drag the real mouse
 * takes hold of the point first. Seven rounds then run inside the page, each with a pause, the
 * action, the wait for its frame and a check that the shown text has changed, so that a round
 * without effect fails instead of counting as fast.
 */
import type { BrowserContext } from '@playwright/test'
import { App } from '../../app.ts'

type Action = 'paste' | 'describe' | 'drag'

/** Milliseconds from an action to the frame that shows it; the median of seven. */
async function timeOf(context: BrowserContext, action: Action, saved: object) {
  const app = new App(await context.newPage())
  await app.save('stats', saved)
  await app.open('stats')
  const canvas = app.screen.locator('canvas:visible')
  if (action === 'drag') {
    await canvas.scrollIntoViewIfNeeded()
    const box = (await canvas.boundingBox())!
    // The last point is the highest, a twelfth of the view from its corner.
    await app.page.mouse.move(box.x + (box.width * 11) / 12, box.y + box.height / 12)
    // The button stays down: the rounds below only send moves, which need a drag that has begun.
    await app.page.mouse.down()
  }
  return app.page.evaluate(async (action) => {
    const find = (selector: string) => document.querySelector<HTMLElement>(`.sta ${selector}`)!
    const frameBegins = () => new Promise(requestAnimationFrame)
    // Frame callbacks run before styles, layout and paint. A message posted from there is handled
    // as a task of its own, after them.
    const frameEnds = () =>
      new Promise((resolve) => {
        const { port1, port2 } = new MessageChannel()
        port1.onmessage = resolve
        port2.postMessage(0)
      })
    // The round shifts the first column, so each paste differs from the last: the second row
    // begins with 919,1 in round 0 and with 920,1 in round 1. The comma is a decimal one, and the
    // tab parts the columns.
    const rows = (round: number) =>
      Array.from({ length: 100_000 }, (_, i) => `${(i * 7919 + round) % 1000},${i % 97}\t${i}`)
    const shown = { paste: '.sta-grid tbody', describe: '.sta-describe', drag: '[data-tab=reg] .nx-kpis' }[
      action
    ]
    const times: number[] = []
    for (let round = 0; round < 7; round++) {
      // The same list gives the same description each time, so there the check is only that some
      // text appears.
      const before = action === 'describe' ? '' : find(shown).textContent
      const clipboardData = new DataTransfer()
      if (action === 'paste') clipboardData.setData('text/plain', rows(round).join('\n'))
      // Leaves the descriptive tab, so that the timed click has to bring it up again.
      if (action === 'describe') find('[title^=Datos]').click()
      // Lets the last round be saved.
      await new Promise((resolve) => setTimeout(resolve, 800))
      let began = performance.now()
      // Asked for before the action, so this callback runs ahead of one that the action itself
      // asks for.
      const frame = frameBegins().then(() => {
        // A drag does its work in the next frame.
        if (action === 'drag') began = performance.now()
      })
      if (action === 'paste') document.dispatchEvent(new ClipboardEvent('paste', { clipboardData }))
      else if (action === 'describe') find('[title^=Descriptiva]').click()
      else {
        const canvas = find('[data-tab=reg] canvas')
        const { right, top } = canvas.getBoundingClientRect()
        // Each round goes 5 pixels further down, so the point really moves and the fit has to
        // change.
        canvas.dispatchEvent(
          new PointerEvent('pointermove', {
            pointerId: 1,
            buttons: 1,
            clientX: right - 40,
            clientY: top + 40 + 5 * round,
          }),
        )
      }
      await frame
      await frameEnds()
      times.push(performance.now() - began)
      // The summary of a dragged fit follows its curve a little later.
      await new Promise((resolve) => setTimeout(resolve, 200))
      if (find(shown).textContent === before) throw new Error(`Nothing changed in ${shown}.`)
    }
    return times.sort((a, b) => a - b)[3]!
  }, action)
}

const L1 = Array.from({ length: 60 }, (_, i) => 1 + i / 4)
/**
 * The curve with its ripple stays below 20.8, so the 22 at the end is the highest point, the one
 * that the mouse takes hold of.
 */
const L2 = L1.map((t, i) => (i === 59 ? 22 : 20 / (1 + Math.exp(-0.7 * (t - 8))) + (i % 5) / 5))
const dragging = (reg: object) => ({ lists: { L1, L2 }, tab: 'reg', reg: { edit: true, ...reg } })
/**
 * A hundred times the tangent, to two decimals: 155.74 for i = 1. The values are unsorted and some
 * lie very far out.
 */
const measurements = Array.from({ length: 100_000 }, (_, i) => Math.round(1e4 * Math.tan(i)) / 100)

/** A hundred thousand rows: under 200 ms. A dragged point: under 16 ms. */
export default {
  'pasting 100 000 rows of two columns': (context: BrowserContext) => timeOf(context, 'paste', { lists: {} }),
  'describing 100 000 values': (context: BrowserContext) =>
    timeOf(context, 'describe', { lists: { L3: measurements } }),
  'dragging a point among 60, logistic': (context: BrowserContext) =>
    timeOf(context, 'drag', dragging({ model: 'logistic' })),
  'dragging a point among 60, the eight models': (context: BrowserContext) =>
    timeOf(context, 'drag', dragging({ compare: true })),
}

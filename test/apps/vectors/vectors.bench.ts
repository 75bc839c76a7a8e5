/*
 * Measures the work that one pointer move causes while u is dragged and 48 other vectors depend on
 * u and v. The objects are stored before the app opens, a handle is searched for on the canvas,
 * and the drag then runs with timing listeners in the page. The result is the median over the
 * moves.
 */
import type { BrowserContext } from '@playwright/test'
import { App } from '../../app.ts'

/** u, v, and 48 vectors that follow both. */
const items = Array.from({ length: 50 }, (_, i) => ({
  id: `o${i + 1}`,
  name: ['u', 'v'][i] ?? `w${i}`,
  kind: 'vec',
  color: i % 6,
  ...(i < 2
    ? { comps: i ? ['1', '-4'] : ['3', '2'] }
    : { def: i % 4 ? `(${i}u + v)/60` : `proj(u, v) + unit(u)/${i}` }),
}))

export default {
  async 'a step of a drag with 50 objects: values, rows and layout'(context: BrowserContext) {
    const page = await context.newPage()
    await page.setViewportSize({ width: 1500, height: 900 })
    const app = new App(page)
    await app.save('settings', { layout: 'desktop' })
    await app.save('vectors', { items, snap: false })
    await app.open('vectors')
    const box = (await app.screen.locator('canvas').boundingBox())!
    const [x, y] = await app.screen.locator('canvas').evaluate((canvas, { x, y, width }) => {
      // Scans rows from the top right until the canvas sets a cursor, its sign that something can
      // be dragged. There is no lower limit, so a handle must exist. The 6 pixels lead from the
      // rim of the sensitive area into it.
      for (let down = y; ; down += 4) {
        for (let across = x + width; across > x; across -= 4) {
          canvas.dispatchEvent(new PointerEvent('pointermove', { clientX: across, clientY: down }))
          if (canvas.style.cursor) return [across, down + 6] as const
        }
      }
    }, box)
    await page.mouse.move(x, y)
    await page.mouse.down()
    // The capturing listener on the window runs before those of the app, the bubbling one after
    // them. Asking for a rectangle forces the pending layout, which would otherwise fall outside
    // the measured time.
    await page.evaluate(`{
      let began
      window.moves = []
      addEventListener('pointermove', () => { began = performance.now() }, true)
      addEventListener('pointermove', () => {
        document.body.getBoundingClientRect()
        moves.push(performance.now() - began)
      })
    }`)
    await page.mouse.move(x - 300, y + 300, { steps: 30 })
    await page.mouse.up()
    // u starts with x = 3; if that still stands, something else was grabbed or nothing moved, and
    // the times would mean nothing.
    if ((await page.getByLabel('Componente x de u').inputValue()) === '3')
      throw new Error('The drag missed u.')
    return page.evaluate<number>('moves.sort((a, b) => a - b)[moves.length >> 1]')
  },
}

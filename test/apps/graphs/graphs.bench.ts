import type { BrowserContext } from '@playwright/test'
import { App } from '../../app.ts'
import { timePause, workMeter } from '../../timing.ts'

const nodes = Array.from({ length: 50 }, (_, v) => ({
  label: `v${v}`,
  x: 40 + 58 * (v % 10),
  y: 40 + 75 * Math.floor(v / 10),
}))
const edges = Array.from({ length: 150 }, (_, e) => ({
  u: e % 50,
  v: (7 * e + 1 + Math.floor(e / 50)) % 50,
  w: e % 9,
}))

/** The main thread's work for each step of dragging a vertex. */
async function timeDrag(context: BrowserContext) {
  const app = new App(await context.newPage())
  const { page } = app
  await page.setViewportSize({ width: 1366, height: 800 })
  await app.save('graphs', { graph: { nodes, edges } })
  await app.open('graphs')
  await page.waitForLoadState('networkidle')
  const worked = await workMeter(page)
  const { x, y, width } = (await app.screen.locator('[data-node="12"] circle').boundingBox())!
  await page.mouse.move(x + width / 2, y + width / 2)
  await page.mouse.down()
  const before = await worked()
  for (let i = 1; i <= 40; i++) await page.mouse.move(x + 3 * i, y + 2 * i)
  return (((await worked()) - before) * 1000) / 40
}

/** As many vertices and edges as a graph may have. */
const largest = {
  nodes: Array.from({ length: 100 }, (_, v) => ({
    label: `v${v}`,
    x: 40 + 58 * (v % 10),
    y: 30 + 35 * Math.floor(v / 10),
  })),
  edges: Array.from({ length: 1000 }, (_, e) => ({
    u: e % 100,
    v: (7 * e + 1 + Math.floor(e / 100)) % 100,
    w: 1 + (e % 9),
  })),
}

export default {
  'a drag step with 50 vertices and 150 edges (aim: 8 ms)': timeDrag,
  'the longest pause of Floyd-Warshall with 100 vertices and 1000 edges (aim: 50 ms)': timePause(
    'graphs',
    { graph: largest, algo: 'floyd' },
    '.gr-states td',
  ),
}

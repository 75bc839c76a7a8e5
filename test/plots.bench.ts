/*
 * Measures how long one frame of two kinds of plot takes in a real browser. Each benchmark hands a
 * setup function to the shared timer, which opens a page on a development server, runs the setup
 * there and times the frame function it returns. The server is started by the first benchmark that
 * needs it and used again by the next.
 */
import type { BrowserContext, Page } from '@playwright/test'
import { createServer } from 'vite'

// The plots are tried on the development server, where a page can import them without an app around them.
let address: Promise<string> | undefined
const serve = async () => {
  const server = await createServer({
    root: `${import.meta.dirname}/..`,
    cacheDir: 'node_modules/.vite-plots-bench',
    logLevel: 'error',
    optimizeDeps: { entries: ['test/lab/index.html'] },
    server: { host: '127.0.0.1', port: 5390, hmr: false, watch: null },
  })
  // The resolved addresses exist only once the server listens, so the return below must come after
  // this.
  await server.listen()
  return `${server.resolvedUrls!.local[0]}test/lab/index.html`
}

// biome-ignore lint/suspicious/noExplicitAny: the page's own modules, which this file only names
type Load = (path: string) => Promise<any>

/** The median time of `frame`, which `prepare` makes on a canvas of 1200 × 800; painting is waited for. */
async function timeFrames(
  context: BrowserContext,
  prepare: (canvas: HTMLCanvasElement, load: Load) => Promise<() => void>,
) {
  // The promise is kept, not its result, so calls that overlap wait for the same start and do not
  // compete for the port.
  address ??= serve()
  const page: Page = await context.newPage()
  await page.goto(await address)
  await page.waitForSelector('.statusbar')
  // The setup travels as source text: the template writes out the function, and the page evaluates
  // it. It can therefore use only its two arguments and the page's globals, nothing from this
  // module. Reading one pixel back makes the drawing finish before the clock is read. Of 60 sorted
  // times, index 30 is taken, the upper of the two middle ones.
  return page.evaluate(`(async () => {
    const canvas = document.createElement('canvas')
    canvas.style.cssText = 'position: fixed; inset: 0; inline-size: 1200px; block-size: 800px'
    document.body.append(canvas)
    const frame = await (${prepare})(canvas, (path) => import(path))
    const times = []
    for (let i = 0; i < 60; i++) {
      const began = performance.now()
      frame()
      canvas.getContext('2d').getImageData(0, 0, 1, 1)
      times.push(performance.now() - began)
      await new Promise(requestAnimationFrame)
    }
    return times.sort((a, b) => a - b)[30]
  })()`) as Promise<number>
}

export default {
  'one frame of a drag: grid, axes and three curves of 960 points': (context: BrowserContext) =>
    timeFrames(context, async (canvas, load) => {
      // Modules are loaded through the argument, since an import of this module would not exist in
      // the page.
      const { createPlotCanvas } = await load('/src/kit/plot/plot-canvas.ts')
      const { drawCurve } = await load('/src/kit/plot/painters/curve.ts')
      const { readFormula } = await load('/src/engines/numeric/formula.ts')
      const curves = ['x^3/4 - x', 'sin(3x)/x', 'exp(-x^2)*cos(9x)'].map((text) => readFormula(text).fn)
      const plot = createPlotCanvas(canvas)
      plot.fit(-5, 5, -3, 3)
      // Only this inner function is timed; loading, reading formulas and fitting are done before.
      // The pan gives each frame another view to draw.
      return () => {
        plot.vp.pan(3, 1)
        plot.draw((ctx: unknown, vp: unknown, { series }: { series: string[] }) => {
          for (const [i, f] of curves.entries()) drawCurve(ctx, vp, f, series[i])
        })
      }
    }),

  'one frame of a moving field: heat map, contours and an implicit curve': (context: BrowserContext) =>
    timeFrames(context, async (canvas, load) => {
      const { createFieldPlot } = await load('/src/kit/plot/field/field-plot.ts')
      const { readFormula } = await load('/src/engines/numeric/formula.ts')
      const { fn: f } = readFormula('(x^2 - y^2)*exp(-(x^2 + y^2)/6)', ['x', 'y'])
      const { fn: g } = readFormula('x^2 + y^2 - 4', ['x', 'y'])
      const plot = createFieldPlot(canvas)
      plot.draw([
        { type: 'heat', f, cmap: 'viridis' },
        { type: 'contours', f },
        { type: 'implicit', f: g, css: '--plot-1' },
      ])
      // Kept outside the frame function, so the window moves on by 0.01 a frame and covers 0.6 in
      // 60 frames.
      let at = 0
      // An image is painted at once; its encoding is no part of a frame.
      canvas.toDataURL = () => ''
      return () => {
        at += 0.01
        plot.setView({ x: [at - 3, at + 3], y: [-2, 2] })
        plot.toDataURL()
      }
    }),
}

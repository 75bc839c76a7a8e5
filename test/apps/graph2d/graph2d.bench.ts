/*
 * Times the 2D graphs in a real page, from saved lines on a canvas of fixed size. Pans and playing
 * sliders go through `frameTime`, which wraps the page's requestAnimationFrame and takes a median
 * over frames; single lines go through `enter`, which watches the gaps between frames after Enter.
 * Both need the page settled and the algebra engine ready, which `openWith` waits for.
 */
import type { BrowserContext } from '@playwright/test'
import { App } from '../../app.ts'
import { graphOf } from './graph.ts'

/** The app with these lines on a canvas of 1200 × 800. */
async function openWith(context: BrowserContext, lines: string[]) {
  const app = new App(await context.newPage())
  await app.page.setViewportSize({ width: 2100, height: 1000 })
  await app.save('settings', { layout: 'desktop' })
  await app.save('graph2d', { objects: lines.map((src) => ({ src })) })
  await app.open('graph2d')
  const graph = graphOf(app)
  await graph.canvas.evaluate(({ style }) =>
    Object.assign(style, { inlineSize: '1200px', blockSize: '800px' }),
  )
  await graph.settled()
  // The algebra engine starts in the background, and would be measured too.
  await app.page.getByTitle('CAS listo').waitFor({ timeout: 60_000 })
  return { ...graph, app }
}

/** The script's time in each of 120 frames; with `painting`, also that of turning it into pixels without a graphics card. */
async function frameTime(
  { app, canvas }: Awaited<ReturnType<typeof openWith>>,
  painting: boolean,
  move?: (k: number) => Promise<void>,
) {
  const timing = canvas.evaluate(async (canvas: HTMLCanvasElement, painting) => {
    const request = window.requestAnimationFrame
    const times = new Map<number, number>()
    // Callbacks that the page requests from here on are timed. The loop below waits with the saved
    // native function, so its own waiting is not counted.
    window.requestAnimationFrame = (callback) =>
      request((now) => {
        const began = performance.now()
        callback(now)
        // Reading one pixel back makes the canvas finish its queued drawing, so that work falls
        // within the measured time.
        if (painting) canvas.getContext('2d')!.getImageData(0, 0, 1, 1)
        // Callbacks of one frame get the same `now`, so their times add up under one key: 3 ms and
        // 4 ms count as one frame of 7 ms.
        times.set(now, (times.get(now) ?? 0) + performance.now() - began)
      })
    // A frame in which the page requested nothing adds no entry, so this ends only if something
    // keeps the graph drawing.
    while (times.size < 120) await new Promise(request)
    return [...times.values()].sort((a, b) => a - b)[60]!
  }, painting)
  let isOver = false
  // The moves run beside the measurement and stop once it ends, also when it fails; without the
  // flag the loop would go on.
  timing.finally(() => {
    isOver = true
  })
  for (let k = 0; move && !isOver; k++) await move(k)
  return timing.finally(() => app.page.close())
}

const TEN_CURVES = [
  'sin x',
  'x^3/9 - x',
  'tan x',
  '1/x',
  'e^(-x^2)',
  'ln x',
  'sqrt(25 - x^2)',
  'floor x',
  'x sin(3x)',
  'abs(x) - 4',
]
const WITH_SLIDER = ['a sin x', 'x^2/4 - a', 'e^(a x/5)', 'x^2 + a x y + 2y^2 = 16', 'x^2 + y^2 < 9 + a']

const WILD = [
  'sin(1e6 x)',
  'tan(x^5)',
  'sin(40 x y) = cos(30 x + y^3)',
  'sin(9 x y) > tan(x + y) && gcd(round(99x), round(99y)) < 9',
  `derivada(${'sin(cos(9x) + '.repeat(40)}x${')'.repeat(40)}, 6)`,
  `${Array.from({ length: 300 }, (_, k) => `sin(${k}x y)`).join('+')} = 1`,
  'area(sin(1/x)/x, 0, 9)',
  '{sin(x^3) > 0: 1, tan(99x) < 0: 2}',
  'riemann(x!, 0, 9, 1e9, simpson)',
  'taylor(tan(e^x), 0, 99)',
]

/** From Enter to the end of the frame that draws the line, and the longest that the page is held until all is drawn. */
async function enter({ entry }: Awaited<ReturnType<typeof openWith>>, line: string) {
  return entry.evaluate(async (entry: HTMLInputElement, line) => {
    // A timeout set within a frame callback runs after that callback has ended, so the frame's own
    // work is included.
    const painted = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
    await painted()
    let before = performance.now()
    entry.value = line
    entry.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))
    const waits: number[] = []
    // The first wait includes the key's handler, which runs within `dispatchEvent`. Fifteen waits
    // are the limit for a line that stays busy.
    do {
      await painted()
      waits.push(performance.now() - before)
      before = performance.now()
    } while (document.querySelector('.g2d-canvas')!.ariaBusy === 'true' && waits.length < 15)
    return { first: waits[0]!, longest: Math.max(...waits) }
  }, line)
}

const pan = (painting: boolean) => async (context: BrowserContext) => {
  const graph = await openWith(context, TEN_CURVES)
  const [x, y] = await graph.at(-3, 4)
  const { mouse } = graph.app.page
  await mouse.move(x, y)
  await mouse.down()
  // The button stays down, so each move pans. The sine swings 100 px to either side, while y
  // climbs 49 px and jumps back.
  return frameTime(graph, painting, (k) => mouse.move(x + 100 * Math.sin(k / 9), y + (k % 50)))
}

const play = (painting: boolean) => async (context: BrowserContext) => {
  const graph = await openWith(context, WITH_SLIDER)
  await graph.app.screen.getByRole('button', { name: 'Animar a' }).click()
  return frameTime(graph, painting)
}

export default {
  'one frame of a pan with ten curves (16 is 60 a second)': pan(false),
  'the same, painted in software': pan(true),
  'one frame of a playing slider: three curves, an implicit one and a region': play(false),
  'the same, also painted in software': play(true),
  'from Enter to the drawn curve, for the first line (under 50)': async (context: BrowserContext) => {
    const graph = await openWith(context, [])
    await graph.entry.pressSequentially('x^2 sen x', { delay: 60 })
    return (await enter(graph, 'x^2 sen x')).first
  },
  'the longest that one of ten wild lines holds the page (under 200)': async (context: BrowserContext) => {
    const graph = await openWith(context, [])
    let longest = 0
    for (const line of WILD) {
      longest = Math.max(longest, (await enter(graph, line)).longest)
      // The next line then starts on an empty graph. The click also needs the line to have been
      // accepted, as a refused one would have no such button.
      await graph.app.screen.getByRole('button', { name: /^Borrar [a-z]\d/i }).click()
    }
    return longest
  },
}

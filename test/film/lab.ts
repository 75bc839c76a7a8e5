import { chromium } from '@playwright/test'
import { createServer } from 'vite'
import { launchOptions } from '../chromium.ts'
import type { probes } from '../lab/film/probes.ts'
import { workMeter } from '../timing.ts'

type Probes = typeof probes
export type FilmLab = Awaited<ReturnType<typeof openFilmLab>>

/** The film's laboratory page on a development server, in a browser of its own. */
export async function openFilmLab() {
  const server = await createServer({
    root: `${import.meta.dirname}/../..`,
    cacheDir: `node_modules/.vite-film-${process.env.TEST_PARALLEL_INDEX ?? 0}`,
    logLevel: 'error',
    // A search for libraries would follow the plugins into every app.
    optimizeDeps: { noDiscovery: true, include: ['lucide', 'katex', 'mathjs'] },
    server: { host: '127.0.0.1', port: 5400, hmr: false, watch: null },
  })
  await server.listen()
  const browser = await chromium.launch(launchOptions)
  const page = await browser.newPage()
  const broken = new Promise<never>((_, reject) => {
    page.on('pageerror', reject)
    page.on(
      'response',
      (answer) => answer.status() >= 500 && reject(new Error(`${answer.url()} does not compile`)),
    )
  })
  const address = `${server.resolvedUrls!.local[0]}test/lab/film/index.html?still`
  await Promise.race([
    broken,
    page.goto(address).then(() => page.waitForFunction('window.probes', null, { timeout: 120_000 })),
  ])

  const ask = <Name extends keyof Probes>(name: Name, ...values: Parameters<Probes[Name]>) =>
    page.evaluate<ReturnType<Probes[Name]>>(`probes.${name}(...${JSON.stringify(values)})`)
  const worked = await workMeter(page)

  return {
    ask,
    /** Milliseconds of the main thread's work for a frame, over fifty instants of the chapter. */
    async frameTimes(name: string) {
      // The background is painted once for the whole film.
      await ask('frame', name, 0)
      const times: number[] = []
      let before = await worked()
      for (let i = 0; i < 50; i++) {
        await ask('frame', name, i / 49)
        const after = await worked()
        times.push(1000 * (after - before))
        before = after
      }
      return { mean: times.reduce((sum, ms) => sum + ms) / times.length, worst: Math.max(...times) }
    },
    async close() {
      await browser.close()
      await server.close()
    },
  }
}

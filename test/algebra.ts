import type { BrowserContext, JSHandle, Page } from '@playwright/test'
import type CasEngine from '../src/engines/cas/engine.ts'
import type { CasRequest } from '../src/engines/engine.ts'

/** An algebra engine that has not started yet, on a blank page of the built application. */
export async function openAlgebra(context: BrowserContext) {
  await context.route('**/blank', (route) =>
    route.fulfill({ contentType: 'text/html', body: '<!doctype html>' }),
  )
  const page = await context.newPage()
  const address = await engineAddress(context)
  await page.goto('/blank')
  return { page, engine: await createEngine(page, address) }
}

export function createEngine(page: Page, address: string): Promise<JSHandle<CasEngine>> {
  return page.evaluateHandle(`import('${address}').then(({ default: Engine }) => new Engine())`)
}

/** The engines are files of their own, named by the build. */
export async function engineAddress({ request }: BrowserContext): Promise<string> {
  const text = async (address: string) => (await request.get(address)).text()
  const [main] = (await text('/')).match(/assets\/start-[\w-]+\.js/)!
  for (const [file] of (await text(main!)).matchAll(/engine-[\w-]+\.js/g)) {
    if ((await text(`/assets/${file}`)).includes('setTimeoutMs')) return `/assets/${file}`
  }
  throw new Error('The built application has no algebra engine.')
}

/** A benchmark: the slowest of these answers, from a warm engine. */
export function timeSlowest(requests: CasRequest[]) {
  return async (context: BrowserContext) => {
    const { engine } = await openAlgebra(context)
    return engine.evaluate(async (engine, requests) => {
      await engine.run(requests[0]!)
      let slowest = 0
      for (const request of requests) {
        const began = performance.now()
        const answer = await engine.run(request)
        if (!answer.ok) throw new Error(answer.error)
        slowest = Math.max(slowest, performance.now() - began)
      }
      return slowest
    }, requests)
  }
}

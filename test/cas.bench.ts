/*
 * Times the start of the symbolic engine, its restart and a derivative. Each measurement opens its
 * own page through `openAlgebra` and reads the clock inside it; `started` leaves the loading of
 * the engine out of the time.
 */
import type { BrowserContext } from '@playwright/test'
import { openAlgebra } from './algebra.ts'

/** Milliseconds from opening the page to the first symbolic answer. */
async function firstAnswer(context: BrowserContext) {
  const { engine } = await openAlgebra(context)
  return engine.evaluate(async (engine) => {
    await engine.init()
    await engine.integrate('x^2*sin(x)', 'x')
    // The clock of the page starts with its navigation, so the loading of the page and the engine
    // is included.
    return performance.now()
  })
}

async function started(context: BrowserContext) {
  const { engine } = await openAlgebra(context)
  await engine.evaluate((engine) => engine.init())
  return engine
}

export default {
  'first symbolic answer after opening the page': firstAnswer,
  'the same on a second visit': async (context: BrowserContext) => {
    // The first visit is not reported; it only leaves the shared browser context with whatever it
    // has cached.
    await firstAnswer(context)
    return firstAnswer(context)
  },
  'an ended worker replaced': async (context: BrowserContext) =>
    (await started(context)).evaluate(async (engine) => {
      const began = performance.now()
      await engine.restart()
      return performance.now() - began
    }),
  'a derivative with its steps': async (context: BrowserContext) =>
    (await started(context)).evaluate(async (engine) => {
      const began = performance.now()
      // n runs from 2 to 11, ten different expressions, hence the division by 10.
      for (let n = 2; n < 12; n++) await engine.diff(`x^${n}*sin(${n}*x)`, 'x')
      return (performance.now() - began) / 10
    }),
}

/*
 * Tests the symbolic engine in a real browser: offline use, time limits, cancellation, dead
 * workers and broken downloads. The pattern is to start the engine, cause a fault through a
 * network route or in the worker, and then demand a correct answer from the same engine. Answers
 * are compared in part, by `toMatchObject`, so further fields don't matter.
 */
import { expect, test } from '@playwright/test'
import { createEngine, engineAddress, openAlgebra } from './algebra.ts'

/**
 * Takes long enough to be still running when a limit of one second or a cancellation reaches it.
 */
const HARD = { op: 'integrate', expr: 'x^2*log(x)*sqrt(1-x^2)', var: 'x' }
/** It needs a module that the picture of the memory does not hold. */
const LATE_IMPORT = { op: 'integrate', expr: 'sqrt(1 + cos(x)^2)', var: 'x', lower: '0', upper: 'pi' }
const ANTIDERIVATIVE = { ok: true, text: '2*x*sin(x) + (2 - x^2)*cos(x)' }

test('after one visit, SymPy answers on a new page without a network', async ({ context, page }) => {
  // The address is obtained while there is a network; the engine is later created from it without
  // one.
  const address = await engineAddress(context)
  await page.goto('/')
  // This text must appear before the network goes, or the files for offline use might be
  // incomplete.
  await expect(page.getByText('Listo para usarse sin conexión.')).toBeVisible()
  await context.setOffline(true)
  await page.reload()
  const engine = await createEngine(page, address)
  await engine.evaluate((engine) => engine.init())
  expect(await engine.evaluate((engine) => engine.info.sympy)).toMatch(/^1\.\d/)
  const answer = await engine.evaluate((engine) => engine.integrate('x^2*sin(x)', 'x'))
  expect(answer).toMatchObject(ANTIDERIVATIVE)
  // Integration by parts lowers the power of x by one, so x² needs it twice.
  expect(answer.steps.filter(({ title }) => title === 'Integración por partes')).toHaveLength(2)
})

test.describe(() => {
  test.use({ serviceWorkers: 'block' }) // its requests would pass by the faults that are made here

  test('a hard request ends at its limit or when it is cancelled, and the next one is answered', async ({
    context,
  }) => {
    const { page, engine } = await openAlgebra(context)
    await engine.evaluate((engine) => engine.init())
    // The worker interrupts itself, unless a busy machine leaves it no time to.
    await expect(async () => {
      const workers = page.workers()
      const outcome = await engine.evaluate(async (engine, hard) => {
        const late = engine.run(hard, { timeoutMs: 1000 })
        return [await late, await engine.diff('x^2', 'x')]
      }, HARD)
      expect(outcome).toMatchObject([{ ok: false, timeout: true }, { text: '2*x' }])
      // The same workers before and after: the limit interrupted the computation without replacing
      // the one that ran it. The surrounding `toPass` repeats the attempt when this fails.
      expect(page.workers()).toEqual(workers)
    }).toPass()
    const [first] = page.workers()

    const cancelled = await engine.evaluate(async (engine, hard) => {
      const job = engine.submit(hard)
      // Submitted while the hard job is still pending; cancelling by id must leave this one to be
      // answered.
      const next = engine.diff('x^3', 'x')
      setTimeout(() => engine.cancel(job.id), 100)
      return [await job.promise, await next]
    }, HARD)
    expect(cancelled).toMatchObject([{ ok: false, cancelled: true }, { text: '3*x^2' }])
    // Unlike the time limit, cancelling here ends the worker. It disappears with some delay, hence
    // the polling.
    await expect.poll(() => page.workers()).not.toContain(first)
  })

  test('a worker that dies is replaced by the next request', async ({ context }) => {
    const { page, engine } = await openAlgebra(context)
    await engine.evaluate((engine) => engine.init())
    const [worker] = page.workers()
    // The wait begins before the fault, so that the event cannot be missed.
    const closed = worker!.waitForEvent('close')
    // Thrown from a timer, the error is uncaught in the worker instead of merely rejecting this
    // call.
    await worker!.evaluate(() => void setTimeout(() => JSON.parse('broken'), 0))
    await closed
    expect(await engine.evaluate((engine) => engine.diff('x^2', 'x'))).toMatchObject({ text: '2*x' })
  })

  for (const state of ['missing', 'damaged']) {
    test(`with the picture of the memory ${state}, Python starts in the ordinary way`, async ({
      context,
    }) => {
      await context.route('**/python/memory-*', async (route) => {
        if (state === 'missing') return route.fulfill({ status: 404 })
        const response = await route.fetch()
        const body = await response.body()
        // One flipped bit in the middle leaves the length as it was, so the damage shows only in
        // the content.
        body[body.length >> 1]! ^= 1
        await route.fulfill({ response, body })
      })
      const { page, engine } = await openAlgebra(context)
      // Not awaited yet: the message comes during the start below.
      const warning = page.waitForEvent('console', (message) => message.text().includes('ordinary way'))
      await engine.evaluate((engine) => engine.init())
      await warning
      const answer = await engine.evaluate((engine) => engine.integrate('x^2*sin(x)', 'x'))
      expect(answer).toMatchObject(ANTIDERIVATIVE)
    })
  }

  for (const fault of ['breaks off', 'is refused', 'is cancelled']) {
    test(`when the late download of a module ${fault}, the next request is answered`, async ({ context }) => {
      const { page, engine } = await openAlgebra(context)
      await engine.evaluate((engine) => engine.init())
      const logged: string[] = []
      page.on('console', (message) => message.type() === 'error' && logged.push(message.text()))
      await context.route(
        '**/python/{site,stdlib}-*',
        async (route) => {
          // When cancelling, the route is neither answered nor aborted, so the cancellation alone
          // has to end the request.
          if (fault === 'is cancelled') await engine.evaluate((engine) => engine.cancelAll())
          else await (fault === 'is refused' ? route.fulfill({ status: 503 }) : route.abort())
        },
        { times: 1 },
      )
      // The same request is asked twice. The route applies once, so the second attempt gets the
      // real file and must succeed in the same engine.
      const ask = () => engine.evaluate((engine, request) => engine.run(request), LATE_IMPORT)
      expect(await ask()).toMatchObject({
        ok: false,
        error: expect.stringMatching(
          fault === 'is cancelled' ? /cancelado/ : /la descarga de .* se interrumpió/,
        ),
      })
      expect(await ask()).toMatchObject({ ok: true })
      // A failed download should reject the request without bringing down the interpreter, which
      // would log a fatal error.
      expect(logged.join()).not.toContain('fatal')
    })
  }

  for (const [fault, files, reason] of [
    [
      'an interrupted download',
      /python\/runtime-.*bin/,
      /^No se pudo cargar SymPy: la descarga de .* se int/,
    ],
    ['Python missing', /python\/manifest/, /^No se pudo cargar SymPy: falta el archivo manifest.json/],
  ] as const) {
    test(`${fault} is told, and a new try works`, async ({ context }) => {
      const { engine } = await openAlgebra(context)
      await context.route(files, (route) =>
        fault === 'Python missing' ? route.fulfill({ status: 404 }) : route.abort('connectionreset'),
      )
      // Turns a failure into its bare message inside the page; an error passing through `evaluate`
      // gets a prefix that the anchored patterns would not match.
      const start = () =>
        engine.evaluate((engine) =>
          engine.init().then(
            () => 'ready',
            (error: Error) => error.message,
          ),
        )
      expect(await start()).toMatch(reason)
      await context.unroute(files)
      // The same engine is started again: a failed start must not be remembered as the final
      // result.
      expect(await start()).toBe('ready')
      expect(await engine.evaluate((engine) => engine.diff('x^2', 'x'))).toMatchObject({ text: '2*x' })
    })
  }
})

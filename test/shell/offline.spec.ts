import { expect, test } from '@playwright/test'
import { VERSION } from '../../src/shell/version.ts'
import { APP_IDS, App } from '../app.ts'
import { programOf } from '../apps/program/program.ts'
import { serveTwoVersions } from './two-versions.ts'

const READY = 'Listo para usarse sin conexión.'

async function compute(app: App, line: string) {
  await expect(app.screen.locator('math-field')).toBeFocused()
  await app.page.keyboard.type(`${line}\n`)
}

test('the page that says so works without a connection, before any reload', async ({ page, context }) => {
  const app = new App(page)
  await page.goto('/')
  await expect(page.getByText(READY)).toBeVisible()
  await context.setOffline(true)
  await app.switchTo('calculator')
  await compute(app, '2+2')
  await expect(page.locator('.calc-res').last()).toHaveAttribute('title', '4')
  await compute(app, 'integrar(x*cos(x),x)')
  await expect(page.locator('.calc-res').last()).toHaveAttribute('title', /sin/)
})

test('after an update taken in one tab, the other goes on in the new version', async ({ page, context }) => {
  await page.goto('/')
  await expect(page.getByText(READY)).toBeVisible()
  // Nothing may be fetched as the versions change: a request wakes the old worker, and the browser then waits until it
  // falls asleep again, which one under a test's control does not. Idle pages would fetch the algebra engine.
  await context.addInitScript('requestIdleCallback = () => 0')
  const other = new App(await context.newPage())
  await other.open('calculator')
  await expect(other.screen.locator('math-field')).toBeFocused()
  await other.page.waitForLoadState('networkidle')
  // Another address is another version to the browser.
  await page.evaluate(() => navigator.serviceWorker.register('./sw.js?next'))
  await expect(other.page.getByRole('button', { name: 'Recargar' })).toBeVisible()
  await Promise.all([page.waitForEvent('load'), page.getByRole('button', { name: 'Recargar' }).click()])
  await Promise.all([other.page.waitForEvent('load'), other.page.keyboard.press('Shift')])
  await compute(other, '2+2')
  await expect(other.page.locator('.calc-res')).toHaveAttribute('title', '4')
})

test.describe(() => {
  test.use({ serviceWorkers: 'block' })
  test('a part that did not arrive is not blamed on the expression', async ({ page, context }) => {
    const app = new App(page)
    await context.route(/assets\/detect-/, (route) => route.abort())
    await app.open('calculator')
    await compute(app, '2+2')
    await expect(app.screen.getByRole('alert')).toContainText('No se pudo descargar')
  })
})

test('after one visit everything works without a connection, the algebra too', async ({ page, context }) => {
  test.slow()
  await page.goto('/')
  await expect(page.getByText(READY)).toBeVisible()
  await context.setOffline(true)
  await page.reload()
  await expect(page.getByRole('listbox', { name: 'Biblioteca de apps' })).toBeVisible()
  await expect(page.getByText('SIN RED')).toBeVisible()
  const missing = await page.evaluate(async () => {
    const base = new URL('./python/', location.href)
    const { files } = await (await fetch(new URL('manifest.json', base))).json()
    const answers = await Promise.all(
      Object.values<{ pieces: string[]; bytes: number }>(files).map(async ({ pieces, bytes }) => {
        const parts = await Promise.all(
          pieces.map(async (name) => (await fetch(new URL(name, base))).arrayBuffer()),
        )
        return parts.reduce((sum, { byteLength }) => sum + byteLength, 0) === bytes ? [] : pieces
      }),
    )
    return answers.flat()
  })
  expect(missing).toEqual([])

  const app = new App(page)
  const failed: string[] = []
  page.on('requestfailed', (request) => failed.push(request.url()))
  for (const id of APP_IDS) await app.switchTo(id)
  await page.getByRole('button', { name: /^Manual/ }).click()
  await page.getByRole('button', { name: 'Las apps' }).click()
  await expect(page.getByRole('dialog')).toContainText('Fourier. Series de Fourier de señales')
  expect([...failed, ...app.errors]).toEqual([])
})

test('a new version takes over once all of it has come, the algebra too', async ({ context, baseURL }) => {
  test.slow()
  const site = await serveTwoVersions(baseURL!)

  /** With all other windows closed, which lets a version that waits take over. */
  async function visit() {
    for (const page of context.pages()) await page.close()
    const page = await context.newPage()
    // Where the copy's worker starts too slowly, the browser asks the network, as on any busy machine.
    await expect(() => page.goto(site.address)).toPass()
    return page
  }

  async function worksWholeOffline(version: string) {
    await context.setOffline(true)
    let page = await visit()
    // A new one takes over only when the one before has answered all that it was asked.
    const isWaiting = () =>
      page.evaluate(async () => Boolean((await navigator.serviceWorker.getRegistration())!.waiting))
    while (await isWaiting()) page = await visit()
    await page.getByRole('button', { name: /^Manual/ }).click()
    await page.getByRole('button', { name: 'Créditos' }).click()
    await expect(page.getByRole('dialog')).toContainText(`Tavelo CAS v${version}`)
    await page.keyboard.press('Escape')
    const app = new App(page)
    await app.switchTo('cas')
    await compute(app, 'integrar(x*cos(x),x)')
    await expect(app.screen.locator('.nb-out').last()).toContainText('sin')
    await app.switchTo('program')
    await programOf(app).run('import sympy\nprint(sympy.factor("x**2-1"))')
    await programOf(app).says('(x - 1)*(x + 1)')
    expect(app.errors).toEqual([])
    await context.setOffline(false)
  }

  await expect((await visit()).getByText(READY)).toBeVisible({ timeout: 120_000 })
  // A line that breaks as soon as the new version has been heard of.
  const missed: string[] = []
  site.publishNext((file) => file === '/sw.js' || !missed.push(file))
  await visit()
  await expect.poll(() => missed.some((file) => file !== '/')).toBe(true)

  let pieces = 0
  site.publishNext((file) => !file.includes('/next-') || ++pieces < 20)
  const page = await visit()
  await expect.poll(() => pieces).toBeGreaterThanOrEqual(20)
  await expect(page.getByText('Nueva versión disponible')).toBeHidden()
  await worksWholeOffline(VERSION)

  site.publishNext(() => true)
  const last = await visit()
  // All of it may have come before this window was open: then it has taken over, and nothing newer is to be had.
  const isCurrent = () =>
    last.evaluate(async () => {
      const registration = (await navigator.serviceWorker.getRegistration())!
      await registration.update()
      return !registration.installing && !registration.waiting
    })
  await expect
    .poll(async () => (await last.getByText('Nueva versión disponible').isVisible()) || isCurrent(), {
      timeout: 120_000,
    })
    .toBe(true)
  await worksWholeOffline('99.0')
  site.close()
})

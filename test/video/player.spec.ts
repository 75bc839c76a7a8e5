/*
 * Drives the tutorial's player in a real page by buttons, keys, mouse and the browser's history,
 * on a phone, on a desktop and without a connection. The tests open it from the device, the help
 * or the manual, then read its state from the page: the mode in `data-modo`, the second in
 * `aria-valuenow`, and the sentences in `standIn.said`. What must be in place before the page's
 * own scripts, such as the voice or the clock, is installed before the app is opened.
 */
import type { Page } from '@playwright/test'
import { installStandInVoice } from '../../src/video/narration/stand-in-voice.ts'
import { DESKTOP, expect, PHONE, test } from '../app.ts'

const player = (page: Page) => page.getByRole('dialog', { name: 'Video tutorial · Tavelo CAS' })
const button = (page: Page, name: string | RegExp) => player(page).getByRole('button', { name })
const expectMode = (page: Page, mode: string) =>
  expect(page.locator('.vt-raiz:visible')).toHaveAttribute('data-modo', mode)
const seconds = async (page: Page) => Number(await page.locator('.vt-linea').getAttribute('aria-valuenow'))
/**
 * The result is a copy made at the time of the call, so an earlier one can be compared with a
 * later one.
 */
const said = (page: Page) => page.evaluate(() => standIn.said)

async function openFromDevice(page: Page) {
  await page.getByRole('button', { name: 'Video tutorial: cómo usar' }).click()
  await expectMode(page, 'grande')
}

/**
 * Unlike `openFromDevice`, this way in starts the film: it is playing once the button offers to
 * pause.
 */
async function openFromHelp(page: Page) {
  await page.keyboard.press('F1')
  await page.getByRole('button', { name: 'Ver el capítulo de esta app' }).click()
  await expect(page.locator('.vt-play')).toHaveAccessibleName('Pausar')
}

test.describe('on a phone', () => {
  test.use(PHONE)

  test('made small in mid-sentence it speaks on, the keypad works, and back shrinks and closes it', async ({
    app,
    page,
  }) => {
    await page.addInitScript(installStandInVoice, ['es-MX'])
    // Before the page loads: installed later, it would set the page's time back.
    await page.clock.install()
    await app.open('calculator')
    await openFromHelp(page)
    // Each control must lie wholly on the narrow screen. The trial click checks that nothing
    // covers it, without pressing it.
    for (const control of await page.locator('.vt-cab button:visible, .vt-ctrl > :not(span)').all()) {
      await expect(control).toBeInViewport({ ratio: 1 })
      await control.click({ trial: true })
    }
    await expect(page.locator('.vt-cc')).toHaveText(/\w+ \w+/)
    await expect(page.locator('.vt-cc')).toHaveCSS('font-size', '15px')
    await button(page, /Ver de lado/).tap()
    const turned = (await page.locator('.vt canvas').boundingBox())!
    expect(turned.height).toBeGreaterThan(0.9 * page.viewportSize()!.height)
    await button(page, 'Salir').tap()
    const start = await seconds(page)
    await expect.poll(() => seconds(page)).toBeGreaterThan(start + 1)

    // Else a slow machine would reach the next sentence.
    await page.clock.pauseAt(Date.now() + 60_000)
    // With the time held, this copy is what had been said before the chapters are hidden and the
    // player shrinks. An equal list afterwards, whose last entry has no `end`, means that the
    // sentence was neither cut nor begun again.
    const before = await said(page)
    await button(page, /ocultar los capítulos/).tap()
    await page.goBack()
    await expectMode(page, 'mini')
    // Timers and frames stand still while the clock is paused. This gives the change of mode 100
    // ms in which a wrong restart of the voice would show.
    await page.clock.runFor(100)
    expect(await said(page)).toEqual(before)
    expect(before.at(-1)).not.toHaveProperty('end')
    await page.clock.resume()

    await app.press('7 * 8 enter')
    await expect(page.locator('.calc-res').last()).toHaveAttribute('title', '56')
    await page.goBack()
    await expect(player(page)).toBeHidden()
    await expect(app.screen).toBeVisible()
    expect((await said(page)).at(-1)!.end).toBe('cut')
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('the keyboard drives it, and place and choices outlive the page', async ({ app, page }) => {
    await app.open('calculator')
    await expect(app.screen.locator('math-field')).toBeFocused()
    await openFromDevice(page)
    await expect(page.locator('.vt-grande')).toBeFocused()
    // Three steps of 5 seconds forward and one back give 15 - 5 = 10. The 7 must change nothing
    // here, nor reach the calculator behind, whose field is found empty at the end.
    for (const key of ['ArrowRight', 'ArrowRight', 'ArrowRight', 'ArrowLeft', '7'])
      await page.keyboard.press(key)
    await expect(page.locator('.vt-tiempo')).toHaveText(/^0:10 \//)
    await expect(page.locator('.vt-salto')).toHaveText('⟲ 5')
    await page.getByRole('combobox', { name: 'Velocidad' }).selectOption('1,25×')
    await button(page, 'Subtítulos').click()
    await page.keyboard.press('Space')
    await expect(page.locator('.vt-play')).toHaveAccessibleName('Pausar')
    await page.keyboard.press('Space')
    await expect(page.locator('.vt-tiempo')).toHaveText(/^0:1\d \//)
    // The film has played on for a moment, so its place is no longer exact. Going back stops at
    // zero, which makes it so again: from 12 the steps are 7, 2, 0, 5, 10.
    for (const key of ['ArrowLeft', 'ArrowLeft', 'ArrowLeft', 'ArrowRight', 'ArrowRight'])
      await page.keyboard.press(key)
    // Tab from the last chapter must come round to a control of the player, and not leave it for
    // the page behind.
    await page.locator('.vt-capitulos button').last().focus()
    await page.keyboard.press('Tab')
    await expect(page.locator('.vt-ver-caps')).toBeFocused()
    await page.keyboard.press('Escape')
    await expect(app.screen.locator('math-field')).toBeFocused()
    await expect(app.screen.locator('math-field')).toHaveJSProperty('value', '')
    // Going back in the history ends some time after the key. A reload before that would start
    // from the player's entry instead of the app's.
    await page.waitForFunction(() => history.state === null)

    await page.reload()
    await openFromDevice(page)
    await expect(page.locator('.vt-tiempo')).toHaveText(/^0:10 \//)
    await expect(page.getByRole('combobox', { name: 'Velocidad' })).toHaveValue('1.25')
    await expect(button(page, 'Subtítulos')).toHaveAttribute('aria-pressed', 'false')
    await page.keyboard.press('Space')
    await expect(page.locator('.vt-play')).toHaveAccessibleName('Pausar')
    await page.keyboard.press('Space')
    await expect(page.locator('.vt-play')).toHaveAccessibleName('Reproducir')
  })

  test('the small player leaves the keys to the calculator, is dragged to a corner, and grows by a click', async ({
    app,
    page,
  }) => {
    await app.open('calculator')
    await expect(app.screen.locator('math-field')).toBeFocused()
    await openFromHelp(page)
    // Typed while the player is large, these digits must be lost. Had they reached the field, the
    // next line would compute 997*8 and not 56.
    await page.keyboard.type('99')
    await button(page, /^Minimizar/).click()
    await expect(app.screen.locator('math-field')).toBeFocused()
    await page.keyboard.type('7*8\n', { delay: 30 })
    await expect(page.locator('.calc-res').last()).toHaveAttribute('title', '56')

    await page.locator('.vt canvas').hover()
    await page.mouse.down()
    await page.mouse.move(1000, 600, { steps: 3 })
    await page.mouse.up()
    // Letting go after a drag must not count as the click that makes the player grow, which is
    // tried further down.
    await expectMode(page, 'mini')
    const { x, y, width, height } = (await player(page).boundingBox())!
    // Dropped at (1000, 600) in a window of 1366 by 800, it goes to the lower right corner and
    // keeps 12 pixels from both edges.
    expect([1366 - x - width, 800 - y - height].map(Math.round)).toEqual([12, 12])
    await button(page, /^Contraer/).click()
    await expect(page.locator('.vt canvas')).toBeHidden()
    await button(page, 'Mostrar el video').click()
    await page.locator('.vt canvas').click()
    await expectMode(page, 'grande')
  })

  test('it opens without the catalog, whose lesson gets its picture when that has come', async ({
    app,
    page,
  }) => {
    let letThrough = () => {}
    // The function given to a promise runs at once, so `letThrough` is the real one before any
    // request can wait for it.
    const wanted = new Promise<void>((resolve) => {
      letThrough = resolve
    })
    await page.route(/assets\/entries-/, (route) => wanted.then(() => route.continue()))
    await app.open('calculator')
    await openFromDevice(page)
    // The handle keeps the list in the page, where it goes on growing. Each `jsonValue` reads it
    // as it is by then.
    const written = await page.locator('.vt canvas').evaluateHandle((canvas: HTMLCanvasElement) => {
      const texts: string[] = []
      canvas.getContext('2d')!.fillText = (text) => void texts.push(text)
      return texts
    })
    await button(page, /El catálogo y la ayuda/).click()
    await page.locator('.vt-play').click()
    await page.keyboard.press('ArrowRight')
    await expect(page.locator('.vt-capitulo')).toContainText('El catálogo y la ayuda')
    expect(await written.jsonValue()).not.toContain('Categorías')
    letThrough()
    await expect.poll(() => written.jsonValue()).toContain('abs')
  })

  test('a chapter of the manual plays from its start; paused, nothing is painted', async ({ app, page }) => {
    await app.open('calculator')
    await page.getByRole('button', { name: 'Manual de usuario' }).click()
    await page.getByRole('button', { name: 'Video tutorial', exact: true }).click()
    const last = page.locator('.manual-chapters button').last()
    // The button also shows the length, which the chapter's heading is not expected to have:
    // «Título · 1:20» becomes «Título».
    const title = (await last.textContent())!.replace(/ · [\d:]+$/, '')
    await last.click()
    await expect(page.locator('.vt-capitulo')).toContainText(title)
    await expect(page.locator('.vt-capitulos button').last()).toHaveAttribute('aria-current', 'true')
    await expect(page.locator('.vt-capitulos button').last()).toBeInViewport()

    // The first two frames let a paint that was already due go by. Then a `fillRect` of the
    // context's own hides the inherited one and notes a call. Deleting it brings the real one
    // back, so the helper can be used again.
    const paintedInTwoFrames = () =>
      page.locator('.vt canvas').evaluate(async (canvas: HTMLCanvasElement) => {
        const frame = () => new Promise(requestAnimationFrame)
        await frame().then(frame)
        let isPainted = false
        const context = canvas.getContext('2d')!
        context.fillRect = () => {
          isPainted = true
        }
        await frame().then(frame)
        Reflect.deleteProperty(context, 'fillRect')
        return isPainted
      })
    expect(await paintedInTwoFrames()).toBe(true)
    await page.locator('.vt canvas').click()
    await expect(page.locator('.vt-grande')).toBeVisible()
    expect(await paintedInTwoFrames()).toBe(false)
  })
})

test.describe('after one visit', () => {
  test.use({ serviceWorkers: 'allow' })

  test('it plays to its end without a connection and without a voice, and says nothing in the console', async ({
    page,
    context,
  }) => {
    const complaints: string[] = []
    page.on('console', (message) => complaints.push(message.text()))
    page.on('pageerror', (error) => complaints.push(error.message))
    await page.addInitScript(installStandInVoice, [])
    await page.goto('/')
    await expect(page.getByText('Listo para usarse sin conexión.')).toBeVisible()
    // Added after the first visit, this counts from the reload on: nothing left for idle time will
    // run, and the film has to open without it.
    await page.addInitScript('requestIdleCallback = () => 0')
    await context.setOffline(true)
    await page.reload()
    await openFromDevice(page)
    await page.locator('.vt-grande').click()
    await expect(page.getByText('Sin voz para esta frase')).toBeVisible()

    const { x, y, width, height } = (await page.locator('.vt-linea').boundingBox())!
    await page.mouse.move(x + width / 2, y + height / 2)
    await page.mouse.down()
    await expect(page.locator('.vt-globo')).toHaveText(/^\d+:\d\d · ./)
    // The pointer ends 20 pixels beyond the line, which must count as its end. The film is then
    // over and back at 0:00.
    await page.mouse.move(x + width + 20, y)
    await page.mouse.up()
    await expect(page.locator('.vt-grande')).toBeVisible()
    await expect(page.locator('.vt-tiempo')).toHaveText(/^0:00 \//)
    expect(complaints).toEqual([])
  })
})

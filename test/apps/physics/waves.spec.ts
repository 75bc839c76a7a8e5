/*
 * Tries the wave and optics tabs at three screen sizes: Doppler, Lissajous, the ripple tank,
 * diffraction and lenses. Presets are pressed one after another through a shared helper, mostly to
 * see that they are there and can follow each other. The longer tests carry their state from step
 * to step, so the order of their lines matters.
 */
import type { Locator } from '@playwright/test'
import { DESKTOP, expect, PHONE, test } from '../../app.ts'

async function pressEach(buttons: Locator, count: number) {
  // The count is awaited first because all() takes the buttons present at that moment and does not
  // wait.
  await expect(buttons).toHaveCount(count)
  // The event goes straight to the button, so one that is scrolled away or covered gets its click
  // as well.
  for (const button of await buttons.all()) await button.dispatchEvent('click')
}

test.describe('on a laptop', () => {
  test.use({ viewport: { width: 1366, height: 768 } })

  test('Doppler: the sliders of both speeds have a track to drag along', async ({ app }) => {
    await app.save('physics', { tab: 'doppler' })
    await app.open('physics')
    for (const name of ['vₛ fuente', 'vₒ observadores A y B']) {
      const { width } = (await app.screen.getByRole('slider', { name }).boundingBox())!
      expect(width, name).toBeGreaterThan(64)
    }
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('Doppler: a preset, a refused speed, and no sound from a hidden tab', async ({ app }) => {
    await app.save('physics', { tab: 'doppler' })
    await app.open('physics')
    await app.screen.getByRole('button', { name: 'Barrera (M = 1)' }).click()
    await expect(app.screen.locator('.dp-analysis')).toContainText('∞ (barrera)')
    await app.screen.getByLabel('v de la onda (m/s)').fill('0')
    await app.page.keyboard.press('Enter')
    await expect(app.screen.getByRole('alert')).toContainText('tiene que ser positiva')
    await app.screen.getByRole('button', { name: 'La pasada' }).click()
    await expect(app.screen.locator('.dp-sonido')).toContainText('Suena la pasada')
    await app.tab('Lissajous')
    // The Doppler panel stays in the page while its tab is hidden, so its text can still be read.
    await expect(app.screen.locator('.dp-sonido')).toHaveText('Sonido detenido.')

    await pressEach(app.screen.getByRole('group', { name: 'Figuras de partida' }).getByRole('button'), 8)
    const ratio = app.screen.getByLabel(/^Razón a:b/)
    await ratio.fill('√2:1')
    await ratio.press('Enter')
    // √2 is irrational, so the two oscillations never come back to their start together.
    await expect(app.screen.getByText('la figura no se cierra')).toBeVisible()
    await app.screen.getByRole('slider', { name: 'b (ωy)' }).fill('2')
    // Moving b leaves a as it was typed, √2, rather than turning it into a decimal.
    await expect(ratio).toHaveValue('√2:2')
  })

  test('a source of the tank is dragged, and the lines are counted again', async ({ app, page }) => {
    await app.save('physics', { tab: 'ripple' })
    await app.open('physics')
    await pressEach(app.screen.getByRole('group', { name: 'Montajes de partida' }).getByRole('button'), 5)
    await app.screen.getByRole('button', { name: 'En fase' }).click()
    const cards = app.screen.locator('.rp-cards b')
    await expect(cards).toHaveText(['4,00', '7', '8', 'fase fija'])
    const { x, y, width } = (await app.screen.locator('.rp-canvas').boundingBox())!
    // Converts tank units to page pixels: the canvas is 40 units wide and its top edge lies at
    // height 12. On a canvas 800 px wide, (5, 4) is 100 px from the left and 160 px from the top.
    // Both axes use the width, so the scale is the same.
    const at = (across: number, up: number) =>
      [x + (across * width) / 40, y + ((12 - up) * width) / 40] as const
    await page.mouse.move(...at(5, 4))
    await page.mouse.down()
    await page.mouse.move(...at(5, -1.5))
    await page.mouse.up()
    // The sources are now closer, so the first figure falls from 4,00 to 1,2 and something, and
    // both counts fall with it.
    await expect(cards).toHaveText([/^1,2/, '3', '2', 'fase fija'])
  })

  test('diffraction: slits that never overlap, P on its screen, and the doublet', async ({ app }) => {
    await app.save('physics', { tab: 'dif', dif: { mode: 'young', yP: 900 } })
    await app.open('physics')
    const results = app.screen.locator('.df-results')
    const choose = (name: string) => app.screen.getByRole('button', { name, exact: true }).click()
    await expect(app.screen.getByText(/P está en y = \d,\d+\smm/)).toBeAttached()
    const [width, spacing] = ['a, ancho (µm)', 'd, separación (µm)'].map((name) =>
      app.screen.getByRole('slider', { name }),
    ) as [Locator, Locator]
    await width.fill('300')
    // The spacing stays at least 1 µm above the slit width: a width of 300 pushes it to 301, and
    // later a spacing of 10 squeezes the width to 9.
    await expect(spacing).toHaveValue('301')
    await choose('Red')
    await spacing.fill('10')
    await choose('Doble rendija')
    await expect(width).toHaveValue('9')
    // A fine grating has no say in the next slits.
    await spacing.fill('500')
    await expect(width).toHaveValue('300')
    // The choices build on one another. The sodium doublet, 589.0 and 589.6 nm, needs a resolving
    // power of about 1000. Order 2 gives 1200, so N is 600, and order 1 falls short.
    for (const [name, text] of [
      ['Espectrómetro', 'Poder de resolución'],
      ['Hg', '546,07'],
      ['Doblete del sodio', 'No resueltas'],
      ['m = 2', 'Resueltas: m·N = 1200'],
    ] as const) {
      await choose(name)
      await expect(results).toContainText(text)
    }
  })
})

test.describe('on a phone', () => {
  test.use(PHONE)

  test('the object is brought to the focus with the keypad', async ({ app }) => {
    await app.save('physics', { tab: 'opt', opt: { p: 10.5 } })
    await app.open('physics')
    // 1/10.5 + 1/210 = 1/10, so the focal length is 10 cm. Moving the object to 10 cm puts it in
    // the focus and its image at infinity.
    await expect(app.screen.getByText('dᵢ = 210 cm')).toBeAttached()
    await app.press('down down down left')
    await expect(app.screen.locator('.tg-big')).toContainText('imagen en el infinito')
    await pressEach(app.screen.getByRole('group', { name: 'Ejemplos' }).getByRole('button'), 6)
    // The text is that of the last of the six examples, as they are pressed in order.
    await expect(app.screen.locator('.tg-big')).toHaveText('Imagen virtual, derecha y menor')
  })
})

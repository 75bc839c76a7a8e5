/*
 * Drags, zooms and hides the complex plane of the laboratory page and reads the labels that tell
 * its result and its horizontal range. `at` turns numbers of the plane into mouse positions, which
 * holds only for the first view, so every test starts by waiting for that view.
 */
import type { Page } from '@playwright/test'
import { Device, expect, test } from '../device/fixture.ts'

const canvas = (page: Page) => page.getByRole('img', { name: 'Plano complejo' })
const result = (page: Page) => page.getByLabel('Resultado')
const view = (page: Page) => page.getByLabel('Vista')

test.beforeEach(async ({ page, address }) => {
  await page.goto(new URL('../lab/index.html?open=complex-plane&layout=desktop', address).href)
  await expect(view(page)).toHaveText('-4.00 4.00')
})

/** A place of the plane on the page, as long as the view is the first one. */
async function at(page: Page, x: number, y: number) {
  const box = (await canvas(page).boundingBox())!
  // Eight units span the width, and heights use the same scale, upwards being less on the page:
  // 2+1i lies at three quarters of the width, an eighth of the width above the middle.
  return [box.x + (0.5 + x / 8) * box.width, box.y + box.height / 2 - (y / 8) * box.width] as const
}

async function drag(page: Page, from: readonly [number, number], to: readonly [number, number]) {
  await page.mouse.move(...from)
  await page.mouse.down()
  await page.mouse.move(...to, { steps: 4 })
  await page.mouse.up()
}

test('a drag moves the handle under it, or else the plane', async ({ page }) => {
  const sum = async () => Number(await result(page).textContent())
  await page.getByLabel('f(z)').fill('re(z)')
  await expect.poll(sum).toBe(1)
  await drag(page, await at(page, 2, 1), await at(page, 3, -1))
  await expect.poll(sum).toBeCloseTo(2, 1)
  await expect(view(page)).toHaveText('-4.00 4.00')

  // No handle lies here, so the plane moves two units right and the result stays.
  await drag(page, await at(page, -2, -1), await at(page, 0, -1))
  await expect(view(page)).toHaveText('-6.00 2.00')
  await expect.poll(sum).toBeCloseTo(2, 1)
})

test('the view that was chosen stays while the plane is hidden, until the menu resets it', async ({
  page,
  address,
}) => {
  const device = new Device(page, address)
  await page.mouse.move(...(await at(page, 0, 0)))
  // Zooming about the origin keeps the range centred.
  await page.mouse.wheel(0, -Math.log(2) / 0.0015) // twice as large
  await expect(view(page)).toHaveText('-2.00 2.00')
  await device.press('home')
  await expect(canvas(page)).toBeHidden()
  await device.open('complex plane')
  await expect(canvas(page)).toBeVisible()
  await expect(view(page)).toHaveText('-2.00 2.00')

  await device.press('menu')
  await expect(page.getByRole('dialog', { name: 'Menú' })).toContainText('Vista estándar')
  await device.press('1')
  await expect(view(page)).toHaveText('-4.00 4.00')
})

test('what cannot be read is told', async ({ page }) => {
  await page.getByLabel('f(z)').fill('2)')
  await expect(result(page)).toHaveText('Sobra un ")" de cierre.')
})

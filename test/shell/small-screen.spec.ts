import { expect, PHONE, test } from '../app.ts'

test.use(PHONE)

test('the title is whole, and the catalog shows three rows beside what they are', async ({ app, page }) => {
  await app.open('calculator')
  expect(await page.locator('.sb-app').evaluate((el) => el.scrollWidth - el.clientWidth)).toBe(0)
  await app.press('shift menu')
  await expect(page.locator('.cat-row').nth(2)).toBeInViewport({ ratio: 1 })
  await expect(page.getByText('Valor absoluto:')).toBeInViewport()
})

test('the switch that the d-pad has reached shows a ring', async ({ app, page }) => {
  await page.goto('/')
  await app.press('shift home')
  await page.getByRole('button', { name: 'Activar modo examen…' }).click()
  await expect(page.getByText('PIN del docente (opcional)')).toHaveCount(1)
  await app.press('down')
  await expect(page.locator('.switch:focus')).toHaveCSS('outline-style', 'solid')
})

for (const id of ['calculator', 'cas']) {
  test(`the down key reads through open steps in ${id}`, async ({ app, page }) => {
    await app.open(id)
    await expect(app.screen.locator('math-field')).toBeFocused()
    await page.keyboard.type('integrar(x^2*cos(x),x)\n')
    await page.getByText(/Ver pasos \(/).click()
    const last = app.screen.locator('.steps > *').last()
    await expect(last).not.toBeInViewport()
    await expect(async () => {
      await app.press('down down down')
      await expect(last).toBeInViewport({ timeout: 100 })
    }).toPass({ intervals: [0], timeout: 20_000 })
  })
}

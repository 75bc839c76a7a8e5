/*
 * Runs the app with the PHONE options and checks what the viewport shows without being cut off.
 * The tests open an app, send keys or a touch, and then ask whether given elements are in view; a
 * ratio of 1 demands the whole element. The second half keeps those options but lowers the
 * viewport to 553 pixels, so less fits and scrolling matters more.
 */
import { expect, PHONE, test } from '../app.ts'

test.use(PHONE)

test('the title is whole, and the catalog shows three rows beside what they are', async ({ app, page }) => {
  await app.open('calculator')
  // Content wider than its box makes scrollWidth exceed clientWidth, so 0 means that nothing
  // overflows sideways.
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
    // Shows that the steps reach beyond the viewport; otherwise the loop below would prove no
    // scrolling.
    await expect(last).not.toBeInViewport()
    await expect(async () => {
      await app.press('down down down')
      await expect(last).toBeInViewport({ timeout: 100 })
    }).toPass({ intervals: [0], timeout: 20_000 })
  })
}

test.describe('on a phone with the bars of its browser', () => {
  test.use({ viewport: { width: 375, height: 553 } })

  test('a finger scrolls a form from its formula fields too, and all that a triangle lacks is seen', async ({
    app,
    page,
  }) => {
    await app.open('calculator')
    await app.screen.getByRole('button', { name: /^Operaciones/ }).click()
    for (const name of ['Trigonometría', 'Triángulos', 'Resolver triángulo']) {
      await app.screen.getByText(name, { exact: true }).click()
    }
    const { x, y } = (await app.screen.locator('math-field').first().boundingBox())!
    const touch = await page.context().newCDPSession(page)
    const send = (
      type: 'touchStart' | 'touchMove' | 'touchEnd',
      ...touchPoints: { x: number; y: number }[]
    ) => touch.send('Input.dispatchTouchEvent', { type, touchPoints })
    await send('touchStart', { x: x + 90, y: y + 30 })
    // Offsets count from the start, not from the previous point: the finger goes from y + 30 to y
    // − 50, 80 pixels up, which scrolls the form down.
    for (const by of [10, 30, 50, 80]) await send('touchMove', { x: x + 90, y: y + 30 - by })
    await send('touchEnd')
    await expect(app.screen.locator('math-field').nth(1)).toBeInViewport({ ratio: 1 })
    await app.press('5 down 6 down 7 enter')
    const values = app.screen.locator('.calc-res .katex-html > .base, .calc-res .katex-html > .katex-base')
    // Waits for the fourth value, because all() takes what is there at that moment and does not
    // wait.
    await expect(values.nth(3)).toBeVisible()
    for (const value of await values.all()) await expect(value).toBeInViewport({ ratio: 1 })
  })

  test('an answer of the notebook stands above the way to its steps', async ({ app }) => {
    await app.open('cas')
    await app.press('ddx x pow 3 right * sin x enter')
    await expect(app.screen.getByText(/Ver pasos \(/)).toBeInViewport({ ratio: 1 })
    await expect(app.screen.locator('.nb-out')).toBeInViewport({ ratio: 1 })
  })
})

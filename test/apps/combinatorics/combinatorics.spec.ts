/*
 * Checks the combinatorics app on two screens: on a phone mostly that the keypad suffices and that
 * results stay in view, on a desktop the numbers and the arrow keys. Where a test needs a certain
 * start, it saves that state before the app opens.
 */
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

const pane = (app: App) => app.screen.getByRole('tabpanel')
const total = (app: App) => pane(app).locator('.cmb-big')

test.describe('on a phone', () => {
  test.use(PHONE)

  test('the keypad alone counts poker hands, checks a formula and lists 50 000 of them', async ({ app }) => {
    // Empty fields make sure that the numbers come from the keys pressed below.
    await app.save('combinatorics', { n: '', r: '', selected: [] })
    await app.open('combinatorics')
    await app.press('menu 4 4 5 2 tab 5 enter')
    await expect(total(app)).toHaveText('2 598 960')
    await expect(total(app)).toBeInViewport()
    // The distance is far beyond the end, and the browser stops at the last position, where case
    // 50 000 must stand.
    await pane(app)
      .locator('.cmb-cases')
      .evaluate((el) => el.scrollTo(0, 1e9))
    await expect(pane(app).getByText('#50000')).toBeVisible()
    await app.press('menu 7')
    await app.keyIn('52!/(5!*47!)')
    await app.press('enter')
    await expect(pane(app).getByText('✓ Coincide.')).toBeInViewport()
  })

  test('the triangle gets the room of its controls, and the selection stays above the identity', async ({
    app,
  }) => {
    await app.save('combinatorics', { tab: 'pascal' })
    await app.open('combinatorics')
    await expect(pane(app).getByLabel('Patrón')).toBeInViewport({ ratio: 1 })
    await app.press('down down')
    await expect(pane(app).getByLabel('C(3, 1) = 3')).toBeInViewport({ ratio: 0.9 })
    // A trial tap checks that the cell can be reached, with nothing lying over it, but does not
    // tap.
    await pane(app).locator('.is-selected').tap({ trial: true })
    await expect(pane(app).locator('.cmb-identity')).toBeInViewport({ ratio: 0.9 })
  })

  test("the wizard's answer calculates", async ({ app }) => {
    await app.open('combinatorics')
    await app.press('menu 6 1 2 1 2 enter enter')
    await expect(total(app)).toHaveText('120')
  })

  test("the wizard's buttons stay under a quick finger", async ({ app, page }) => {
    await app.save('combinatorics', { tab: 'wizard' })
    await app.open('combinatorics')
    await app.press('1 1 1')
    // The place is measured once, so the three taps hit the same spot even if the layout changes
    // in between. They lead back to the first question only if the button stays there.
    const { x, y } = (await pane(app).getByText('← Volver').boundingBox())!
    for (let taps = 0; taps < 3; taps++) await page.touchscreen.tap(x + 20, y + 10)
    await expect(pane(app).getByRole('heading')).toHaveText(/^¿Importa el orden/)
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('a fraction beyond the range of doubles has its decimal', async ({ app }) => {
    // The numerator and denominator both exceed the largest double, about 1.8e308, so dividing
    // them as doubles would give no number.
    await app.save('combinatorics', { type: 'binom', alpha: '0,5', k: '600' })
    await app.open('combinatorics')
    await app.press('enter')
    await expect(pane(app)).toContainText('≈ −0.0000192061261623')
  })

  test('beside another α, the k of the last binomial stays', async ({ app }) => {
    await app.save('combinatorics', { type: 'binom' })
    await app.open('combinatorics')
    const field = (name: string) => pane(app).getByLabel(name, { exact: true })
    await field('α (arriba)').fill('1/2')
    await field('k').fill('3')
    await app.page.keyboard.press('Enter')
    // (1/2)(-1/2)(-3/2)/3! is 1/16.
    await expect(pane(app)).toContainText('0.0625')
    await field('α (arriba)').fill('-3')
    await app.page.keyboard.press('Enter')
    // With k still 3, (-3)(-4)(-5)/3! is -10. Another k would give another number.
    await expect(total(app)).toHaveText('-10')
  })

  test('the arrows move through the triangle and make it grow', async ({ app }) => {
    await app.save('combinatorics', { tab: 'pascal', pascal: { rows: 4 } })
    await app.open('combinatorics')
    await app.press('down right')
    await expect(pane(app).locator('.is-selected')).toHaveAccessibleName('C(5, 3) = 10')
    // The marked cells are the two that add up to the selected one: 6 + 4 = 10.
    await expect(pane(app).locator('.is-marked')).toHaveText(['6', '4'])
    await app.press('tab tab right right esc esc')
    await expect(app.screen.getByRole('tab', { selected: true })).toHaveText('Calcular')
  })
})

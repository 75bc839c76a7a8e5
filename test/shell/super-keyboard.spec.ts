/*
 * Drives the panel `.superkb` in a real page and checks what its keys do to the formula and to the
 * focus. The hook opens the calculator, waits until the formula has the focus and presses shift
 * and alpha, and the tests then take the panel as open. Keys are found by their accessible names,
 * and what they wrote is read from the `math-field` itself.
 */
import { expect, test } from '../device/fixture.ts'

test.beforeEach(async ({ device }) => {
  await device.open('Calculadora')
  await expect(device.page.getByRole('textbox', { name: 'Fórmula' })).toBeFocused()
  await device.press('shift', 'alpha')
})

test('a key writes its template into the formula, which keeps the focus', async ({ device }) => {
  const { page } = device
  const panel = page.locator('.superkb')
  // Reads the value once and does not retry, unlike the locator assertions around it.
  const written = () => page.locator('math-field').evaluate((element: HTMLInputElement) => element.value)
  await panel.getByRole('tab', { name: 'Cálculo' }).click()
  await panel.getByRole('button', { name: 'límite', exact: true }).click()
  await expect(page.getByRole('textbox', { name: 'Fórmula' })).toBeFocused()
  // The 2 lands behind the arrow, which shows that the key left the caret in the gap of the limit
  // and not after the template.
  await page.keyboard.type('2')
  expect(await written()).toBe('\\lim_{x\\to2}\\placeholder{}')
  await panel.getByRole('button', { name: 'Borrar' }).click()
  expect(await written()).toContain('x\\to')

  await panel.getByRole('searchbox').fill('raíz cub')
  await panel.getByRole('button', { name: 'raíz cúbica' }).click()
  await expect(page.getByRole('textbox', { name: 'Fórmula' })).toBeFocused()
  expect(await written()).toContain('\\sqrt[3]')
})

test('a touch on a key is for that key, also beside fractions and matrices', async ({ device }) => {
  const { page } = device
  await page.setViewportSize({ width: 375, height: 553 })
  for (const tab of ['Básico', 'Cálculo', 'Matrices', 'Probabilidad']) {
    await page.locator('.superkb').getByRole('tab', { name: tab }).click()
    await expect(page.locator('.superkb .katex').first()).toBeVisible()
    const missed = await page.locator('.superkb [role=tabpanel] .kp-key:visible').evaluateAll((keys) =>
      keys.flatMap((key) => {
        // Outside the viewport `elementFromPoint` gives null, and `contains(null)` is false, so a
        // key out of view would count as missed.
        key.scrollIntoView({ block: 'center' })
        const { x, y, width, height } = key.getBoundingClientRect()
        const hit = document.elementFromPoint(x + width / 2, y + height / 2)
        // `flatMap` drops the empty arrays, which leaves the labels of the keys whose centre
        // belongs to another element.
        return key.contains(hit) ? [] : key.ariaLabel
      }),
    )
    expect(missed, tab).toEqual([])
  }
})

test('only the tab that is shown is typeset', async ({ device }) => {
  const formulas = device.page.locator('.superkb .katex')
  // `toHaveCount` counts hidden elements too, so 10 after 41 means that the formulas of the first
  // tab have left the page.
  await expect(formulas).toHaveCount(41)
  await device.page.getByRole('tab', { name: 'Complejos' }).click()
  await expect(formulas).toHaveCount(10)
})

test('favourites, recent keys and the tab are there after a reload', async ({ device }) => {
  const { page } = device
  const panel = page.locator('.superkb')
  await panel.getByRole('tab', { name: 'Griego' }).click()
  await panel.getByRole('button', { name: 'beta minúscula' }).click()
  await panel.getByRole('button', { name: 'Marcar favoritas' }).click()
  // While favourites are being marked, a click is no use of the key: alfa must be missing from the
  // recent keys below.
  await panel.getByRole('button', { name: 'alfa minúscula' }).click()

  await device.start()
  await page.locator('.sb-skb').click()
  await expect(panel.getByRole('tab', { name: 'Griego' })).toHaveAttribute('aria-selected', 'true')
  await panel.getByRole('tab', { name: 'Favoritas' }).click()
  const names = panel.locator('.skb-section')
  // This assertion fails on a locator that matches several elements, so it also proves that the
  // section holds one button.
  await expect(names.nth(0).getByRole('button')).toHaveAccessibleName('alfa minúscula')
  await expect(names.nth(1).getByRole('button')).toHaveAccessibleName('beta minúscula')
})

test('a real keyboard moves through it, and Escape gives the focus back', async ({ device }) => {
  const { page } = device
  const panel = page.locator('.superkb')
  await panel.getByRole('searchbox').click()
  await page.keyboard.press('ArrowDown')
  await expect(panel.getByRole('button', { name: 'dígito 7' })).toBeFocused()
  await page.keyboard.press('ArrowRight')
  await expect(panel.getByRole('button', { name: 'dígito 8' })).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(panel).toBeHidden()
  await expect(page.getByRole('textbox', { name: 'Fórmula' })).toBeFocused()
})

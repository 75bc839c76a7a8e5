/*
 * Searches the table of constants with the keypad, copies a value, sends one to the calculator,
 * and sorts the materials.
 */
import { expect, PHONE, test } from '../../app.ts'

// The test reads the clipboard back, which the browser allows only with these permissions.
test.use({ ...PHONE, permissions: ['clipboard-read', 'clipboard-write'] })

test('a constant is searched letter by letter, copied whole and sent to the calculator', async ({
  app,
  page,
}) => {
  await app.save('physics', { tab: 'tbl' })
  await app.open('physics')
  await expect(app.screen.getByText('115 de 115 constantes')).toBeVisible()
  await app.keyIn('planck')
  await expect(app.screen.getByLabel('Buscar')).toHaveValue('planck')
  const first = app.screen.locator('tbody tr:visible').first()
  await expect(first).toContainText('J·s')
  await first.getByTitle('Copiar el valor').click()
  // The copy is a plain number with a decimal point, ready for other programs.
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe('6.62607015e-34')

  await app.screen.getByLabel('Categoría').selectOption('Protón')
  // Changing the category keeps the search text, so the two together match nothing.
  await expect(app.screen.getByText('Ninguna constante de «Protón» coincide con «planck»')).toBeVisible()
  await app.screen.getByLabel('Categoría').selectOption('Todas')
  await app.screen.getByLabel('Buscar').fill('gravitación universal')
  // The locator is looked up anew, so this is the first row of the new search.
  await first.getByText('→ Calc').click()
  await expect(app.screen.locator('math-field')).toBeFocused()
  await app.press('enter')
  await expect(app.screen.locator('.calc-res').last()).toContainText('6.6743')
})

test('materials are sorted, and a row opens its properties', async ({ app }) => {
  await app.save('physics', { tab: 'tbl', tbl: { mode: 'mat' } })
  await app.open('physics')
  await app.screen.locator('th').getByText('T ebull.').click()
  // Helium has the lowest boiling point, so rising order puts it on top.
  await app.screen.locator('tbody tr').first().getByText('−268,9').click()
  await expect(app.screen.getByText('Helio · He (Gases)')).toBeInViewport()
})

/*
 * Checks how the device treats its apps when they are hidden, load late, fail or take keys. The
 * tests drive it through the home screen and the keypad, and read the diary, a list where an app
 * notes what it hears, in order. Because whole lists are compared, a missing, doubled or misplaced
 * entry fails a test too.
 */
import { expect, test } from './device/fixture.ts'

test('an app stays as it was while others are open, and hears when it comes and goes', async ({ device }) => {
  await device.open('Matrices')
  await device.press('7')
  await device.press('home')
  await device.open('Vectores')
  await device.press('home')
  await device.open('Matrices')
  // The first entries are still there, so the app was hidden and not built anew: opening it gave
  // visible, the 7 gave 7 7, home gave oculta, and the second opening added the last visible.
  await expect(device.diary).toHaveText(['visible', '7 7', 'oculta', 'visible'])
})

test('an app that is loaded after the user went home stays out of sight until it is opened', async ({
  device,
}) => {
  const { page } = device
  await device.open('Gráficas 2D')
  await expect(page.getByText('Cargando…')).toBeVisible()
  await device.press('home')
  await page.evaluate(() => dispatchEvent(new Event('open-graph2d')))
  // This wait has to come before the check for an empty diary, which would pass at once if the app
  // were not built yet. Counting, unlike a check for visibility, also finds a heading that is out
  // of sight.
  await expect(page.locator('[data-app="graph2d"] h2')).toHaveCount(1)
  await expect(device.status).toContainText('Inicio')
  await expect(device.diary).toHaveCount(0)
  await device.open('Gráficas 2D')
  await expect(device.diary).toHaveText(['visible'])
})

test('an app that cannot be fetched or built says so, and is tried again', async ({ device }) => {
  const { page } = device
  await device.open('Física')
  await expect(page.getByRole('alert')).toContainText('No se pudo descargar «Física».')
  await expect(page.getByRole('button', { name: 'Recargar' })).toBeVisible()
  await device.press('home')
  await device.open('Física')
  await expect(device.diary).toHaveText(['visible'])

  await device.press('home')
  await device.open('Finanzas')
  await expect(page.getByText('No se pudo abrir «Finanzas»: sin capital')).toBeVisible()
  // A failed build offers no reload, unlike the failed download above.
  await expect(page.getByRole('button', { name: 'Recargar' })).toHaveCount(0)
})

test('an app that stumbles leaves the device whole', async ({ device }) => {
  const { page } = device
  await device.open('CAS')
  await expect(page.getByText('Frágil')).toBeVisible()
  await device.press('7', 'home')
  await expect(page.getByRole('listbox', { name: 'Biblioteca de apps' })).toBeVisible()
})

test('keys that an app leaves alone edit its formula, which keeps the focus', async ({ device }) => {
  const { page } = device
  await device.open('Calculadora')
  const field = page.locator('math-field')
  const formula = () => field.evaluate((element) => (element as HTMLInputElement).value)
  await expect(field).toBeFocused()
  // sin, x and sq write sin(x²), shift esc takes back the square, del removes the x, and 3 takes
  // its place.
  await device.press('sin', 'x', 'sq', 'shift', 'esc', 'del', '3')
  await expect(field).toBeFocused()
  // Reading the value does not wait for the field, so poll repeats it until it matches.
  await expect.poll(formula).toBe('\\sin\\left(3\\right)')
  await page.keyboard.press('Backspace')
  await page.keyboard.type('8')
  await expect.poll(formula).toBe('\\sin\\left(8\\right)')
  await device.press('shift', 'del')
  await expect.poll(formula).toBe('')
})

test('a formula is ready to be typed in whenever its app comes back', async ({ device }) => {
  const { page } = device
  const field = page.getByRole('textbox', { name: 'Fórmula' })
  const open = async () => {
    await device.open('Calculadora')
    await expect(field).toBeFocused()
  }
  await open()
  await device.press('home')
  await open()
  await page.getByRole('button', { name: 'Tema' }).click()
  await page.getByRole('menuitemradio', { name: 'Nord' }).click()
  await expect(field).toBeFocused()
  await device.press('shift', 'home')
  await expect(page.getByRole('dialog', { name: 'Ajustes' })).toBeVisible()
  await device.press('home')
  await open()
})

test('an app may have the real keyboard to itself, but for the way home', async ({ device }) => {
  const { page } = device
  await device.open('Hoja de cálculo')
  const heard = page.getByRole('status', { name: 'Oído' })
  await expect(heard).toBeFocused()
  for (const key of ['Enter', 'Escape', '5']) await page.keyboard.press(key)
  await expect(heard).toHaveText('Enter Escape 5')
  await page.keyboard.press('Alt+h')
  await expect(device.status).toContainText('Inicio')
})

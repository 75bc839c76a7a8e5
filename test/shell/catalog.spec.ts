/*
 * Drives the catalog dialog from opening and searching to inserting a function or opening an app.
 * The tests on the device fixture use its keys or the computer keyboard, while the last one uses
 * the app fixture to check which tab a tool lands on. Selection, query and category carry over
 * between the steps of a test, so their order matters.
 */
import { test as appTest } from '../app.ts'
import { expect, test } from '../device/fixture.ts'

test('an entry is found, read and inserted with the keypad alone', async ({ device }) => {
  const { page } = device
  const catalog = page.getByRole('dialog', { name: 'Catálogo' })
  const list = page.getByRole('listbox', { name: 'Catálogo' })
  const chosen = list.getByRole('option', { selected: true })
  await device.press('shift', 'menu')
  await expect(list.getByRole('option').first()).toBeVisible()
  // Alpha is pressed before each letter. The second letter is erased by del, which leaves p and
  // then q.
  await device.press('alpha', 'pi', 'alpha', 'int', 'del', 'alpha', 'e')
  await expect(catalog.getByRole('combobox', { name: 'Buscar función' })).toHaveValue('pq')
  await expect(catalog.getByText('Nada coincide con «pq».')).toBeVisible()
  // Shift with del empties the whole query, and the selection then stands on abs.
  await device.press('shift', 'del')
  await expect(chosen).toContainText('abs')
  // Two down and one up is a net step of one, from abs to round.
  await device.press('down', 'down', 'up')
  await expect(chosen).toContainText('round')

  // Not awaited here: the promise resolves only on the event that enter causes below, so awaiting
  // it first would hang.
  const inserted = page.evaluate(async () => {
    // Holding the path in a variable keeps TypeScript from resolving it, since the import runs in
    // the browser.
    const path = '/src/shell/bus.ts'
    const { bus } = await import(/* @vite-ignore */ path)
    return new Promise((resolve) => bus.on('calc:insert', resolve))
  })
  await device.press('enter')
  expect(await inserted).toEqual({ latex: '\\operatorname{round}\\left(#0\\right)' })
  await expect(catalog).toBeHidden()
  await expect(device.status).toContainText('Calculadora')
})

test('the search forgives accents and knows other names; a category narrows it', async ({ device }) => {
  const { page } = device
  await device.press('shift', 'menu')
  const options = page.getByRole('listbox', { name: 'Catálogo' }).getByRole('option')
  await expect(page.getByRole('combobox', { name: 'Buscar función' })).toBeFocused()
  await page.keyboard.type('RAIZ')
  await expect(options.first()).toContainText('sqrt')
  await page.keyboard.press('ArrowDown')
  await expect(page.getByRole('dialog').getByText('cbrt(-27)')).toBeVisible()
  // The query RAIZ is still in place, so the category filters its matches and leaves none.
  await page.getByRole('combobox', { name: 'Categoría' }).selectOption('Apps')
  await expect(options).toHaveCount(0)
  await page.getByRole('combobox', { name: 'Buscar función' }).fill('grafos')
  await expect(options.first()).toHaveText(/^Grafos/)
  await page.getByRole('button', { name: 'Abrir la app' }).click()
  await expect(device.status).toContainText('Grafos')
})

test('F1 explains the function that is being written', async ({ device }) => {
  const { page } = device
  await device.open('Calculadora')
  await expect(page.getByRole('textbox', { name: 'Fórmula' })).toBeFocused()
  // The parenthesis stays open, so the cursor is inside the argument of cos when F1 is pressed.
  await page.keyboard.type('2+cos(x')
  await page.keyboard.press('F1')
  await expect(
    page.getByRole('listbox', { name: 'Catálogo' }).getByRole('option', { selected: true }),
  ).toContainText('cos')
})

appTest('a tool and a topic of Operaciones open their app at their tab', async ({ app, page }) => {
  // The locator is looked up anew at each expectation, so it follows the change from one app to
  // another. If several tabs are selected, the first in document order counts.
  const openTab = app.screen.getByRole('tab', { selected: true }).first()
  await app.open('calculator')
  await app.press('menu')
  // Each click opens the menu that holds the next name, and the last one leads to the tool.
  for (const name of ['Operaciones', 'Métodos numéricos', 'Optimización', 'Transporte']) {
    await app.screen.getByRole('menuitem', { name }).click()
  }
  await expect(openTab).toHaveText('Transporte')
  // In the app that is open, and in one that is not loaded yet.
  for (const [tool, tab] of [
    ['Ramificación', 'Entera'],
    ['Efecto Doppler', 'Efecto Doppler'],
  ] as const) {
    // For a tool, enter opens its app at the right tab, whose label can differ from the search
    // term, as Ramificación and Entera show.
    await app.press('shift menu')
    await page.getByRole('combobox', { name: 'Buscar función' }).fill(tool)
    await app.press('enter')
    await expect(openTab).toHaveText(tab)
  }
})

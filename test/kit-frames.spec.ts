/*
 * Works the menu and the tabbed frames of the laboratory page, with the device's keypad as well as
 * with a real keyboard and mouse. `open` starts the device, opens an exhibit and waits until its
 * notes are gone, so that keys meet a finished screen. The tests then read what a user would
 * notice: field values, the selected tab, the focus and the text of results. For the tool frame
 * the algebra engine is replaced by one that only writes down what it is asked.
 */
import type { Page } from '@playwright/test'
import { test as base, Device, expect } from './device/fixture.ts'

/** The device with the laboratory's exhibits for apps. */
const test = base.extend<{ device: Device }>({
  // Points the device at the laboratory page. The device is handed over unstarted, so a test goes
  // through `open` before it presses keys.
  async device({ page, address }, use) {
    await use(new Device(page, new URL('../lab/index.html', address).href))
  },
})

/**
 * `exact` matters because names otherwise match by any part of them.
 */
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true })
const menu = (page: Page) => page.locator('.g2d-menu:visible')

async function open(device: Device, exhibit: string) {
  await device.start()
  await device.open(exhibit)
  await expect(device.page.locator('.app-note')).toHaveCount(0, { timeout: 15_000 })
}

test.describe('menu', () => {
  test.beforeEach(({ device }) => open(device, 'menu'))

  test('the keypad reaches every entry', async ({ device, page }) => {
    const chosen = page.getByLabel('Elegido')
    const current = menu(page).locator('[aria-current=true]')
    await device.press('menu', '3')
    await expect(chosen).toHaveText('Entrada 3, menú cerrado')
    // Up from the first entry goes round to the last. The text read is the entry's number followed
    // by its name.
    await device.press('menu', 'up')
    await expect(current).toHaveText('12Última')
    await expect(current).toBeInViewport({ ratio: 1 })
    await device.press('right') // opens submenus only
    await expect(current).toHaveText('12Última')
    await device.press('ok')
    await expect(chosen).toHaveText('Última, menú cerrado')

    // 1 opens the submenu, and 7, which has no entry there, must change nothing.
    await device.press('menu', '1', '7') // the submenu has two entries
    await expect(menu(page)).toContainText('Ejemplos')
    await device.press('down', 'right')
    await expect(menu(page)).toContainText('Más')
    // Each of the two keys goes back one level: from Más to Ejemplos, then to the main menu.
    await device.press('del', 'esc')
    await expect(menu(page)).toContainText('Menú')
    // The same path by number: 1 opens Ejemplos, 2 opens Más, and enter takes the entry that is
    // current there.
    await device.press('1', '2', 'enter')
    await expect(chosen).toHaveText('Hondo, menú cerrado')
  })

  test('a press outside closes it, also on the button that opens it', async ({ page }) => {
    const button = page.getByRole('button', { name: 'Abrir' })
    await button.click()
    await expect(menu(page)).toBeVisible()
    // The status bar does not count as outside, so the menu stays.
    await page.locator('.statusbar').click({ position: { x: 5, y: 5 } })
    await expect(menu(page)).toBeVisible()
    await page.getByLabel('Elegido').click()
    await expect(menu(page)).toBeHidden()
    // Click and check are repeated together until a click leaves the menu open.
    await expect(async () => {
      await button.click()
      await expect(menu(page)).toBeVisible({ timeout: 100 })
    }).toPass()
    // Both events are sent in one go inside the page. The pointer press closes the menu, and the
    // click that follows must not open it again.
    await button.evaluate((element: HTMLElement) => {
      element.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
      element.click()
    })
    await expect(menu(page)).toBeHidden()
  })

  test('a real keyboard picks entries from inside a field', async ({ device, page }) => {
    const field = page.getByLabel('Texto')
    await device.press('menu')
    await field.focus()
    await page.keyboard.press('ArrowDown')
    await expect(menu(page).locator('[aria-current=true]')).toHaveText('2Entrada 2')
    // The open menu takes the digit, although the field has the focus. Once it is closed the same
    // key writes into the field, which ends with a single 4.
    await page.keyboard.press('4')
    await expect(page.getByLabel('Elegido')).toHaveText('Entrada 4, menú cerrado')
    await page.keyboard.press('4')
    await expect(field).toHaveValue('4')
  })

  test('a tab beyond the edge is brought into view', async ({ page }) => {
    await page.getByRole('button', { name: 'Mostrar la 16' }).click()
    await expect(page.getByRole('button', { name: 'Pestaña 16' })).toBeInViewport({ ratio: 1 })
  })
})

// The keys open the menu, then a submenu, then pick an entry; the last column is the tab this must
// show.
for (const [exhibit, keys, opened] of [
  ['kit frame', ['menu', '2', '1'], 'Resultados'],
  ['numeric frame', ['menu', '1', '2'], 'Matriz'],
  ['tool frame', ['menu', '1', '2'], 'Controles'],
] as const) {
  test(`${exhibit}: menu, submenu and entry with the keypad, and the tab is there again later`, async ({
    device,
    page,
  }) => {
    await open(device, exhibit)
    await device.press(...keys)
    await expect(tab(page, opened)).toHaveAttribute('aria-selected', 'true')
    // The panel has to take its name from the tab just chosen.
    await expect(page.getByRole('tabpanel')).toHaveAccessibleName(opened)
    // Sooner than the state is saved by itself.
    await open(device, exhibit)
    await expect(tab(page, opened)).toHaveAttribute('aria-selected', 'true')
  })
}

test('kit frame: the keypad writes the symbols of each field', async ({ device, page }) => {
  await open(device, 'kit frame')
  for (const [field, written] of [
    ['Fórmula', '7∨'],
    ['Conjunto', '7∪'],
    ['Intervalo', '7∪'],
    ['Predicados', '7+'],
  ] as const) {
    // Down enters the next field, shift and del empty it, and the plus key then writes the symbol
    // that suits the field: ∨ in a formula, ∪ in a set or an interval, a plain + in predicates.
    await device.press('down', 'shift', 'del', '7', '+')
    await expect(page.getByRole('textbox', { name: field })).toHaveValue(written)
  }
  await device.press('esc', '8') // back to the field that was left last
  await expect(page.getByLabel('Predicados')).toHaveValue('7+8')
  await page.getByRole('button', { name: 'Insertar ∃' }).click()
  await expect(page.getByLabel('Predicados')).toHaveValue('7+8∃')

  // One enter from the keypad and one from the keyboard: each has to count once, which makes 2.
  await device.press('enter')
  await page.keyboard.press('Enter')
  await expect(page.getByLabel('Veces')).toHaveText('2')
  await device.press('left') // moves the caret
  await expect(tab(page, 'Campos')).toHaveAttribute('aria-selected', 'true')
  // Once esc has left the field, left changes the tab, and from the first one it goes round to the
  // last.
  await device.press('esc', 'left') // past the first tab
  await expect(tab(page, 'Resultados')).toHaveAttribute('aria-selected', 'true')
  await device.press('5') // the last field is on a hidden tab
  await expect(page.getByLabel('Nodos')).toHaveValue(/5/)
})

test('numeric frame: a form filled in and computed with the keypad', async ({ device, page }) => {
  await open(device, 'numeric frame')
  const figures = page.locator('.nx-kpi').first()
  // x³ − 2x − 5, Wallis's example; the first figure waits for the numeric engine.
  await expect(figures).toHaveText('Raíz2.0945515', { timeout: 15_000 })
  // Empties the field and writes x² - 9, whose root found here is 3.
  await device.press('down', 'shift', 'del', 'x', 'sq', '-', '9', 'enter')
  await expect(figures).toHaveText('Raíz3')

  // Down reaches the method's list, and right picks the next method in it.
  await device.press('down', 'right')
  await expect(page.getByRole('combobox')).toHaveValue('secant')
  // A heading, the first 35 rows, one row for the gap and the last 4. With the 22 left out that
  // makes the 61 rows of the button.
  await expect(page.getByRole('row')).toHaveCount(1 + 35 + 1 + 4)
  await expect(page.getByRole('cell', { name: '… 22 filas más …' })).toBeVisible()
  await page.getByRole('button', { name: 'Ver las 61 filas' }).click()
  // All 61 rows and the heading.
  await expect(page.getByRole('row')).toHaveCount(62)

  // On a real keyboard Tab goes on to the next field, and Enter computes from inside one.
  await page.getByLabel('Valor inicial x₀').fill('-2')
  await page.keyboard.press('Enter')
  // The start at -2 leads to the other root of x² - 9.
  await expect(figures).toHaveText('Raíz-3')
  await page.keyboard.press('Tab')
  await expect(page.getByLabel('Pasos')).toBeFocused()
})

test.describe('tool frame', () => {
  /** What the algebra engine has been asked, in the place of the engine: it never answers by itself. */
  const asked = (page: Page) => page.evaluate(() => (window as unknown as { asked: string[] }).asked)

  test.beforeEach(async ({ device, page }) => {
    await open(device, 'tool frame')
    await page.evaluate(async (path) => {
      const asked: string[] = []
      const { engineManager } = await import(path)
      // Replaces the method on the page's shared object, so it has to come after `open` has loaded
      // the page and before the first question.
      engineManager.get = async () => ({
        submit({ expr }: { expr: string }) {
          // `push` returns the new length, so the id is the question's own index. Cancelling adds
          // a line too, which leaves earlier ids valid: '7' has id 0, and cancelling it adds 'no
          // 7'.
          const id = asked.push(expr) - 1
          // A promise that never settles keeps the question pending, so that there is something to
          // cancel.
          return { id, promise: new Promise(() => {}) }
        },
        cancel: (id: number) => asked.push(`no ${asked[id]}`),
      })
      Object.assign(window, { asked })
    }, '/src/shell/apps/engines.ts')
  })

  test('Enter after an edit asks once, and a newer question cancels the older one', async ({
    device,
    page,
  }) => {
    const field = page.getByLabel('f(x)')
    await device.press('x') // the keypad writes into the main field
    await expect(field).toHaveValue('x·sen(x)x')
    await device.press('shift', 'del', '7', 'enter')
    await expect.poll(() => asked(page)).toEqual(['7'])

    await field.click()
    await page.keyboard.type('x')
    await page.keyboard.press('Enter')
    await page.getByLabel('Desde').click() // leaving the field tells of the edit again
    // The exact list also shows the order, the older question being cancelled before the new one
    // is asked, and that leaving the field asked nothing more.
    await expect.poll(() => asked(page)).toEqual(['7', 'no 7', '7x'])
  })

  test('what the keypad wrote counts when the field is left', async ({ device, page }) => {
    await page.getByLabel('Hasta').click()
    await device.press('shift', 'del', '2')
    await page.getByLabel('Desde').click()
    // The integral of x·sen(x) from 0.
    await expect(page.getByText('Área ≈')).toHaveText('Área ≈ 1.7416') // sen 2 − 2 cos 2
  })

  test('a real keyboard works while nothing has the focus', async ({ page }) => {
    // Without a focused element the keys go to the page itself: Enter has to compute, and Tab to
    // change the tab.
    await page.evaluate(() => (document.activeElement as HTMLElement).blur())
    await page.keyboard.press('Enter')
    await expect.poll(() => asked(page)).toHaveLength(1)
    await page.keyboard.press('Tab')
    await expect(tab(page, 'Controles')).toHaveAttribute('aria-selected', 'true')
    await page.keyboard.press('Shift+Tab')
    await expect(tab(page, 'Integral')).toHaveAttribute('aria-selected', 'true')
  })
})

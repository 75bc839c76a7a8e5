import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

const pane = (app: App) => app.screen.getByRole('tabpanel')
const field = (app: App, name: string) => pane(app).getByRole('textbox', { name, exact: true })

test.describe('on a phone', () => {
  test.use(PHONE)

  test('esc lets go of a button, so that the arrows change the tab again', async ({ app }) => {
    await app.save('logic', { tab: 'circ' })
    await app.open('logic')
    await app.press('down down')
    await expect(pane(app).locator('button[data-walked]')).toBeFocused()
    await app.press('esc right')
    await expect(app.screen.getByRole('tab', { selected: true })).toHaveText('Predicados')
  })

  test('with the keypad, S = A + BC is a function of A, B and C', async ({ app }) => {
    await app.save('logic', { tab: 'simp', simpMode: 'formula', simpFormula: '' })
    await app.open('logic')
    await app.keyIn('S=A+BC')
    await app.press('enter')
    await expect(pane(app)).toContainText('SOP A + BC')
  })

  test('the keypad alone writes a formula, compares it, and edits its map', async ({ app }) => {
    await app.save('logic', { formula: '', formula2: '' })
    await app.open('logic')
    await app.keyIn('p/q')
    await app.press('enter')
    await expect(pane(app)).toContainText('Contingencia 3 de 4 filas verdaderas · 2 variables · 1 subfórmula')
    await app.press('tab')
    await app.keyIn('q/p')
    await app.press('down right enter')
    await expect(
      pane(app).getByText('Contraejemplo: p = F, q = V hace verdadera la primera'),
    ).toBeInViewport()
    await app.press('menu 6 1')
    await pane(app).getByRole('button', { name: 'Recorrer las celdas' }).waitFor()
    for (let presses = 0; presses < 12; presses++) {
      if (await pane(app).locator('button:focus', { hasText: 'Recorrer' }).count()) break
      await app.press('down')
    }
    await app.press('enter down')
    for (const [value, sum] of [
      ['1', 'SOP 1'],
      ['X', 'SOP 1'],
      ['0', "SOP p' + q"],
    ]) {
      await app.press('enter')
      await expect(pane(app).getByRole('button', { name: `Celda 2: ${value}` })).toBeFocused()
      await expect(pane(app)).toContainText(sum!)
    }
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('the menu brings an example to each tab', async ({ app }) => {
    await app.open('logic')
    const results = ['Tautología', "SOP B'C' + CD' + A'BD", 'Válido', '¬r ⊢ ¬p', 'Contraejemplo: x = 10.']
    for (const [menu, text] of results.entries()) {
      await app.press(`menu ${menu + 1} 1`)
      await expect(pane(app)).toContainText(text)
    }
  })

  test('a real keyboard and the mouse change a cell; wrapped groups show in all four maps', async ({
    app,
    page,
  }) => {
    await app.save('logic', {
      tab: 'simp',
      simpVars: '6',
      simpOnes: '0 2 8 10 16 18 24 26 32 34 40 42 48 50 56 58',
    })
    await app.open('logic')
    await expect(pane(app).locator('.lg-groups rect')).toHaveCount(16)
    await pane(app).getByRole('button', { name: 'Celda 63: 0' }).click()
    await page.keyboard.press('Enter')
    await expect(field(app, 'Indiferencias X')).toHaveValue('63')
    await page.keyboard.press('Space')
    await expect(pane(app).getByRole('button', { name: 'Celda 63: 0' })).toBeFocused()
  })

  test('where nothing is left to compare with, Enter asks for the table', async ({ app, page }) => {
    await app.open('logic')
    const second = field(app, 'Comparar con (opcional)')
    for (const [text, shown] of [
      ['p ∧ ¬p', 'No equivalentes'],
      ['', 'Tautología'],
    ] as const) {
      await second.fill(text)
      await page.keyboard.press('Enter')
      await expect(pane(app).locator('[aria-live]').filter({ hasText: /./ }).first()).toContainText(shown)
    }
  })

  test('the switches light a circuit, and stay with another formula', async ({ app }) => {
    await app.save('logic', { tab: 'circ', circFormula: 'A ⊻ B ⊻ C ⊻ D', circSimplify: true })
    await app.open('logic')
    await expect(pane(app).locator('[data-type=AND]')).toHaveCount(8)
    await pane(app).getByTitle('Entrada C').click()
    await expect(pane(app).locator('[data-type=AND].is-on')).toHaveCount(1)
    await expect(pane(app)).toContainText('Salida S = 1')
    await pane(app).getByLabel('Fórmula').fill('A ∨ C')
    await app.page.keyboard.press('Enter')
    await expect(pane(app)).toContainText('C = 1Salida S = 1')
  })
})

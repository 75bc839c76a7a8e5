import { readFile } from 'node:fs/promises'
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

const answer = (app: App) => app.screen.locator('.beside-answer:visible')
const pane = (app: App) => app.screen.getByRole('tabpanel')
const field = (app: App, label: string) =>
  app.screen
    .locator('.nx-field', { has: app.page.getByText(label, { exact: true }) })
    .locator('.nx-in:visible')
const section = (app: App, name: string) => app.screen.getByRole('button', { name, exact: true }).click()

async function compute(app: App, fields: Record<string, string>) {
  for (const [label, text] of Object.entries(fields)) await field(app, label).fill(text)
  await app.page.keyboard.press('Enter')
}

/** With its steps typeset, and no formula of them refused. */
async function expectAnswer(app: App, text: string) {
  await expect.soft(answer(app)).toContainText(text)
  await expect(pane(app).locator('.katex:visible').first()).toBeVisible()
  expect.soft(await pane(app).locator('.katex-error').allTextContents()).toEqual([])
}

test.describe('on a phone', () => {
  test.use(PHONE)

  test('the keypad alone solves the empty key, and goes through modes, tabs and sections', async ({
    app,
  }) => {
    await app.save('finance', { tvm: { N: '', IY: '', PV: '1200', PMT: '-100' } })
    await app.open('finance')
    await expect(answer(app)).toContainText('Falta N.')
    await app.keyIn('12')
    await app.press('enter')
    await expect(field(app, 'I/Y')).toHaveValue('0')
    await app.press('tab tab tab tab tab')
    await app.keyIn('4')
    await expect(field(app, 'C/Y')).toHaveValue('4')
    await app.press('tab down right')
    await expect(pane(app)).toContainText('modo BEGIN, S = 1')
    await app.press('menu 1 2 left left down right')
    await expect(answer(app)).toContainText('Valor efectivo')
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('what was written is not overwritten: the old value is the one to look for', async ({ app }) => {
    await app.open('finance')
    await expect(answer(app)).toContainText('−1199.10')
    await compute(app, { N: '48', PV: '25000', PMT: '-450', FV: '-8000' })
    await expect(answer(app)).toContainText('6.741929')
    await pane(app).getByRole('button', { name: /BEGIN/ }).click()
    await expect(answer(app)).toContainText('6.920436')
    await expect(field(app, 'PMT')).toHaveValue('-450')
    await pane(app).getByTitle('Calcular FV con').click()
    await expect(answer(app)).toContainText('Cuenta con I/Y = 6.92')
  })

  test('every example gives its result', async ({ app }) => {
    await app.open('finance')
    for (const [tab, menu, results] of [
      ['TVM', 2, ['−1199.10', '31 056.46', '9.939', 'completos9', '15 841.33', '−581.60']],
      ['Tasas', 2, ['12.682503 %', '27.434521 %', '27.115989 %', '12.616242 %', '10.517092 %']],
      ['Amortización', 3, ['888.49', '(decrece)350.00', 'intereses100.00', 'Periodos360', '888.49']],
      ['Flujos', 2, ['8.8963 %', '18.7', '12.6094 %', '100 % · 200 %', '−773.55']],
      ['Depreciación', 2, ['1800.00', '3000.00', '4000.00', 'Unidades producidas']],
      ['Bonos', 2, ['885.3008', '4.2814 años', '6.913', '712.9862']],
    ] as const) {
      await app.tab(tab)
      for (const [at, result] of results.entries()) {
        await app.press(`menu ${menu} ${at + 1}`)
        await expectAnswer(app, result)
      }
      if (tab === 'Amortización') await expect(pane(app)).toContainText('Ahorro total91.23')
    }
    await expect(pane(app).locator('tbody tr')).toHaveCount(1)
    await field(app, 'Precio').fill('1000')
    await app.page.keyboard.press('Enter')
    await expect(field(app, 'Rendimiento YTM (%)')).toHaveValue('0')
  })

  test('every section computes; a reset refills them all, and later edits are kept', async ({ app }) => {
    await app.save('finance', { tab: 'more', more: { interest: { P: '7' }, currency: { amount: '7' } } })
    await app.open('finance')
    await app.press('menu 3')
    for (const [name, list, results] of [
      ['Interés', 'Régimen', ['1500.00', '1628.89', '1648.72']],
      ['Descuento', 'Método', ['800.00', '833.33']],
      ['Anualidades', 'Calcular', ['379.08', '610.51', '263.80', '1000.00']],
      ['Gradientes', 'Gradiente', ['447.70', '415.06']],
      ['Inflación', 'Calcular', ['4.7619 %', '8.15 %', '162.89', '11.4947 %']],
    ] as const) {
      await section(app, name)
      for (const [index, result] of results.entries()) {
        await field(app, list).selectOption({ index })
        await expectAnswer(app, result)
      }
    }
    await section(app, 'Divisas')
    await compute(app, { De: 'eur', A: 'mxn', 'Comisión (%)': '1,5 %' })
    await expectAnswer(app, '1873.64 MXN')
    await expect(app.screen.locator('.summary:visible')).toHaveCount(1)
    await app.open('finance')
    await expectAnswer(app, '1873.64 MXN')
  })

  test('rounding decides nothing, and what is not a number is no result', async ({ app }) => {
    await app.open('finance')
    await compute(app, { 'P/Y': '1', 'I/Y': '2^3', PV: '−100', PMT: '0', FV: '116,64', N: '' })
    await expect(field(app, 'N')).toHaveValue('2')
    await expect(answer(app)).not.toContainText('completos')
    await compute(app, { N: '1e9', FV: '' })
    await expectAnswer(app, 'e33423757')
    await compute(app, { N: '1e30', FV: '' })
    await expect(answer(app)).toContainText('no es un número finito')
    await expect(field(app, 'FV')).toHaveValue('')

    await app.tab('Flujos')
    await app.screen.getByRole('button', { name: 'Quitar el flujo 0' }).click()
    await app.screen.getByLabel('Flujo en t = 0').fill('-2200')
    await app.screen.getByLabel('Repeticiones del flujo 1').fill('3')
    await compute(app, { 'Tasa de descuento (%)': '-100' })
    await expect(answer(app)).toHaveText('La tasa de descuento debe ser mayor que −100 %.')
    await app.screen.getByRole('button', { name: 'Añadir flujo' }).click()
    await app.page.keyboard.type('300')
    await expect(app.screen.getByLabel('Flujo en t = 6')).toHaveValue('300')
    await compute(app, { 'Tasa de descuento (%)': '0' })
    await expect(answer(app)).toContainText('VPN = 0')
  })

  test('money is read as people write it, and a guess is told', async ({ app }) => {
    await app.open('finance')
    for (const PV of ['$ 200.000,00', '2 * 100 000', '200,000']) {
      await compute(app, { PV, PMT: '' })
      await expect(field(app, 'PMT')).toHaveValue(/^-1199\.10/)
    }
    await expect(answer(app)).toContainText('«200,000» se lee como 200000')
    await compute(app, { PV: '200000', 'I/Y': '6,000' })
    await expect(answer(app)).not.toContainText('se lee como')
    await expect(answer(app)).toContainText('−1199.10')

    await app.tab('Más')
    await section(app, 'Divisas')
    await pane(app).getByLabel('Tasas: unidades').fill('USD 1\nCOP 4.100\nEUR 0.920')
    await compute(app, { A: 'COP' })
    await expect(answer(app)).toContainText(
      '«4.100» se lee como 4.1, con separador de decimales. Si es de miles, escribe 4100.',
    )
    await pane(app).getByLabel('Tasas: unidades').fill('USD 1\nCOP 4 100')
    await compute(app, { A: 'COP' })
    await expect(answer(app)).toContainText('410 000.00 COP')
  })

  test('only a declining balance is advised to change its rate', async ({ app }) => {
    await app.save('finance', {
      tab: 'deprec',
      deprec: { method: 'unidades', totalUnits: '20.000', factor: '1' },
    })
    await app.open('finance')
    await expect(answer(app)).toContainText('(5500.00) no llega al salvamento.')
    await field(app, 'Método').selectOption('saldo')
    await expect(answer(app)).toContainText('(3276.80) no llega al salvamento: con esta tasa')
    await compute(app, { 'Costo inicial C': '0' })
    await expect(answer(app)).toHaveText('El costo debe ser positivo.')
  })

  test('a mortgage is exported, and 100 000 payments scroll to their end', async ({ app }) => {
    await app.save('finance', { tab: 'amort', amort: { P: '200000', rate: '6', n: '360', k: '120' } })
    await app.open('finance')
    const table = app.screen.getByRole('region', { name: 'Tabla de amortización' })
    await table.scrollIntoViewIfNeeded()
    await expect(table.locator('.is-last th')).toHaveText('120')
    await expect(table.locator('.is-last')).toBeInViewport()
    const saving = app.page.waitForEvent('download')
    await app.press('menu 2')
    const file = await saving
    expect(file.suggestedFilename()).toBe('amortizacion-frances.csv')
    expect(await readFile(await file.path(), 'utf8')).toMatch(/^\uFEFFPeriodo;.*\r\n360;1200\.14;/s)

    await compute(app, { 'Número de cuotas n': '100000' })
    await expect(answer(app)).toContainText('Periodos100000')
    await table.evaluate((el) => el.scrollTo(0, el.scrollHeight))
    await expect(table.getByRole('rowheader', { name: '100000' })).toBeVisible()
    expect(await table.locator('tr').count()).toBeLessThan(40)
  })
})

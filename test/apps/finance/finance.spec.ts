/*
 * Checks the finance app from the outside: what is typed, which value gets solved, what the answer
 * says it was computed from, and what survives a reload. The helpers find fields by their visible
 * label, and compute fills some of them and presses Enter as a user would. Many expected figures
 * can be worked out by hand. Within a test, each step starts from the values that the earlier ones
 * left.
 */
import { readFile } from 'node:fs/promises'
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

const answer = (app: App) => app.screen.locator('.beside-answer:visible')
const pane = (app: App) => app.screen.getByRole('tabpanel')
/**
 * The line that names the values an answer rests on; a solved value is missing from it.
 */
const given = (app: App) => answer(app).locator('.given')
/**
 * The label has to match exactly, since one label can be part of another. Only a visible input
 * counts, because other tabs or sections may hold a field of the same name.
 */
const field = (app: App, label: string) =>
  app.screen
    .locator('.nx-field', { has: app.page.getByText(label, { exact: true }) })
    .locator('.nx-in:visible')
const section = (app: App, name: string) => app.screen.getByRole('button', { name, exact: true }).click()

/**
 * Fields are filled in the order in which they are written. Enter goes to whatever has the focus,
 * which is the last field filled.
 */
async function compute(app: App, fields: Record<string, string>) {
  for (const [label, text] of Object.entries(fields)) await field(app, label).fill(text)
  await app.page.keyboard.press('Enter')
}

/** With its steps typeset, and no formula of them refused. */
async function expectAnswer(app: App, text: string) {
  // Soft, so that a wrong figure does not hide a refused formula. The wait for a visible formula
  // has to come before the errors are read: that reading does not retry, and an empty panel would
  // pass it.
  await expect.soft(answer(app)).toContainText(text)
  await expect(pane(app).locator('.katex:visible').first()).toBeVisible()
  expect.soft(await pane(app).locator('.katex-error').allTextContents()).toEqual([])
}

test.describe('on a phone', () => {
  test.use(PHONE)

  test('the keypad alone solves the empty key, and goes through modes, tabs and sections', async ({
    app,
  }) => {
    // Two keys are empty, so nothing can be solved until N is typed. Twelve payments of 100 then
    // repay exactly 1200, which leaves a rate of 0.
    await app.save('finance', { tvm: { N: '', IY: '', PV: '1200', PMT: '-100' } })
    await app.open('finance')
    await expect(answer(app)).toContainText('Falta N.')
    await app.keyIn('12')
    await app.press('enter')
    await expect(field(app, 'I/Y')).toHaveValue('0')
    await app.press('tab tab tab tab tab')
    await app.keyIn('4')
    await expect(field(app, 'C/Y')).toHaveValue('4')
    await app.press('shift esc')
    await expect(field(app, 'C/Y')).toHaveValue('12')
    await app.press('shift tab')
    await expect(field(app, 'C/Y')).toHaveValue('4')
    await app.press('tab down right')
    await expect(pane(app)).toContainText('modo BEGIN, S = 1')
    await app.press('menu 1 2 left left down right')
    await expect(answer(app)).toContainText('Valor efectivo')
  })

  test('a refusal comes into view with the values that it is about', async ({ app }) => {
    await app.open('finance')
    await compute(app, { PMT: '-100' })
    // A ratio of 1 asks for the whole element in view, so a button or a line of values cut off by
    // the edge fails.
    await expect(answer(app).getByRole('button', { name: 'FV' })).toBeInViewport({ ratio: 1 })
    await expect(given(app)).toBeInViewport({ ratio: 1 })
  })
})

// The window is the same for both layouts, so a difference between them comes from the layout
// alone.
for (const layout of ['handheld', 'desktop'] as const)
  test.describe(`on a laptop, as a ${layout}`, () => {
    test.use({ viewport: { width: 1366, height: 768 }, settings: { layout } })

    test('the lists of a form have room for each of their choices', async ({ app }) => {
      await app.open('finance')
      for (const tab of ['Tasas', 'Amortización', 'Depreciación', 'Bonos', 'Más']) {
        await app.tab(tab)
        if (tab === 'Más') await section(app, 'Descuento')
        // Soft, with the tab as its message, so that one run names every tab whose lists are cut.
        expect.soft(await app.cutLists(), tab).toEqual([])
      }
    })
  })

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('what is calculated is written into its field, and another mode computes again', async ({ app }) => {
    await app.open('finance')
    // I/Y already holds a value, so all five keys are filled and the app has to ask which one is
    // wanted.
    await compute(app, { N: '48', PV: '25000', PMT: '-450', FV: '-8000' })
    await expect(answer(app)).toContainText('¿Cuál buscas?')
    await answer(app).getByRole('button', { name: 'I/Y' }).click()
    await expectAnswer(app, '6.741929')
    await expect(given(app)).toHaveText(/^N 48 pagos · PV 25000 · PMT -450 · FV -8000 · P\/Y 12/)
    await pane(app).getByRole('button', { name: /BEGIN/ }).click()
    // The switch to BEGIN alone has to solve the rate anew, without another press of a button.
    await expect(field(app, 'I/Y')).toHaveValue(/^6\.9204/)
    await pane(app).getByTitle('Calcular FV con').click()
    // After PMT comes P/Y directly: FV is now the unknown and must not be listed among the given
    // values.
    await expect(given(app)).toContainText(/I\/Y 6\.92\d+ % · PV 25000 · PMT -450 · P/)
    await expect(answer(app).locator('.fi-out')).toHaveCSS('opacity', '1')
    await expect(field(app, 'FV')).toHaveCSS('font-weight', '600')
    await field(app, 'N').fill('60')
    // Moving the focus on finishes the edit of N without computing. The old FV then fades and
    // loses the bold type that marks a calculated value.
    await field(app, 'PV').focus()
    await expect(answer(app).locator('.fi-out')).toHaveCSS('opacity', '0.35')
    await expect(field(app, 'FV')).toHaveCSS('font-weight', '400')

    await app.tab('Amortización')
    await app.press('menu 3 5')
    // The label and its number stand in separate elements, so their texts join without a space.
    await expect(pane(app)).toContainText('Ahorro total91.23')
    await expect(pane(app)).toContainText('Nueva tasa 6 % · Nuevo plazo 6 cuotas')
    await app.press('menu 3 4 menu 3 2')
    await expect(answer(app)).toContainText('350.00')
    await expect(answer(app).locator('[role="alert"], .error')).toHaveCount(0)
    await app.tab('Bonos')
    await app.press('menu 2 4')
    await expect(pane(app).locator('tbody tr')).toHaveCount(1)
    await field(app, 'Precio').fill('1000')
    await app.page.keyboard.press('Enter')
    await expect(field(app, 'Rendimiento YTM (%)')).toHaveValue('0')
    // Price and yield determine each other, so a typed price has to push the earlier yield of 7 %
    // out of the given values, and the answer says so.
    await expect(given(app)).toContainText('Precio 1000. Ya no cuenta: YTM 7 %.')
  })

  test('a loan stays as it was typed while one value after the other is changed', async ({ app }) => {
    await app.open('finance')
    await app.tab('Amortización')
    await field(app, 'Tipo de tasa').selectOption('Por periodo')
    await field(app, 'Abonos extraordinarios (uno por línea: periodo monto plazo|cuota)').fill('3 2000 cuota')
    // 20000·0.12/(1 − 1.12⁻²⁴)
    for (const [label, text, payment] of [
      ['Tasa (%)', '8', '1326.95'],
      ['Capital prestado', '20000', '2653.90'],
      ['Número de cuotas n', '24', '1899.56'],
      ['Tasa (%)', '12', '2569.27'],
    ] as const) {
      await compute(app, { [label]: text })
      await expect(answer(app)).toContainText(payment)
    }
    await expect(given(app)).toContainText('Tasa 12 % por periodo')
    await expect(given(app)).toContainText('Abonos 3 2000 cuota')
    // Payment 30 is none of a shorter loan, and back with a longer one.
    await compute(app, { 'Saldo tras el pago k': '30' })
    await expect(pane(app)).toContainText('No hay pago 30: el préstamo acaba con el 24.')
    // The 30 was refused for a loan of 24 payments but has to stay in its field: with 36 payments
    // it is valid again without being retyped.
    await compute(app, { 'Número de cuotas n': '36' })
    await expect(pane(app)).toContainText('tras el pago 30.')
  })

  test('a time that the comma of a rate has settled stays so when that rate is asked for', async ({
    app,
  }) => {
    // The comma in 3,125 marks the decimals, so the point in 1.825 groups thousands and N is 1825
    // days, or five years. That gives about 11691.1; 1.825 days would give hardly more than 10000.
    await app.save('finance', {
      tvm: { N: '1.825', IY: '3,125', PV: '10000', PMT: '0', PY: '365', CY: '365' },
    })
    await app.open('finance')
    // FV has to be solved first, while the rate still has its comma. Solving I/Y then writes 3.125
    // with a point, and the rate comes out right only if N still counts as 1825.
    for (const [key, value] of [
      ['FV', /^-11691\.1/],
      ['I/Y', /^3\.125/],
    ] as const) {
      await pane(app).getByTitle(`Calcular ${key} con`).click()
      await expect(field(app, key)).toHaveValue(value)
    }
    // The next one is being written before the answer is there.
    await app.tab('Bonos')
    // Beside 3,5 the 1.125 means 1125 years. So long a coupon is worth practically 35/0.12 =
    // 291.6667.
    await compute(app, { 'Tasa cupón anual (%)': '3,5', 'Años al vencimiento': '1.125' })
    // Typed at once after Enter. The digit replaces the old text, and the answer that arrives
    // later must not write over it.
    await app.page.keyboard.type('2')
    await expect(answer(app)).toContainText('291.6667')
    await expect(field(app, 'Años al vencimiento')).toHaveValue('2')
  })

  test('a reset refills every section, and later edits are kept', async ({ app }) => {
    // Two sections start with a 7 that the reset has to remove. The 1628.89 equals 1000·1.05¹⁰ and
    // cannot come from the saved 7.
    await app.save('finance', { tab: 'more', more: { interest: { P: '7' }, currency: { amount: '7' } } })
    await app.open('finance')
    await app.press('menu 3')
    await expectAnswer(app, '1628.89')
    await section(app, 'Inflación')
    await field(app, 'Calcular').selectOption({ index: 1 })
    await expectAnswer(app, '8.15 %')
    await section(app, 'Divisas')
    // Currency codes in small letters are accepted, and so is a rate with a decimal comma and its
    // own percent sign.
    await compute(app, { De: 'eur', A: 'mxn', 'Comisión (%)': '1,5 %' })
    await expectAnswer(app, '1873.64 MXN')
    await expect(app.screen.locator('.summary:visible')).toHaveCount(1)
    // Opening the app again has to bring back both the section and the values edited after the
    // reset.
    await app.open('finance')
    await expectAnswer(app, '1873.64 MXN')
  })

  test('a page that is loaded anew shows what was saved, and computes over nothing that was typed', async ({
    app,
  }) => {
    await app.open('finance')
    // The rows share one saved record, so their order counts: the second expects the N of 240 that
    // the first one typed. In the first, PMT keeps its −1199.10 although N has changed.
    for (const [tab, label, text, computed, value, note] of [
      ['TVM', 'N', '240', 'PMT', /^-1199\.10/, ''],
      ['TVM', 'PMT', '-1000', 'N', '240', /Los cinco valores están/],
      ['Bonos', 'Precio', '900', 'Rendimiento YTM (%)', '', ''],
    ] as const) {
      await app.tab(tab)
      await field(app, label).fill(text)
      // Tab leaves the field without the request for a result that Enter would make.
      await app.page.keyboard.press('Tab')
      await app.open('finance')
      // The note is read only once the answer is no longer busy; an empty string here demands that
      // there is no text at all.
      await expect(pane(app).locator('[aria-busy="false"]')).toHaveText(note)
      await expect(field(app, label)).toHaveValue(text)
      await expect(field(app, computed)).toHaveValue(value)
    }
  })

  test('flows are removed and added, and one that cannot be read is marked', async ({ app }) => {
    await app.save('finance', { tab: 'flows' })
    await app.open('finance')
    await app.screen.getByRole('button', { name: 'Quitar el flujo 0' }).click()
    await app.screen.getByLabel('Flujo en t = 0').fill('-2200')
    await app.screen.getByLabel('Repeticiones del flujo 1').fill('3')
    await app.screen.getByRole('button', { name: 'Añadir flujo' }).click()
    // No field is clicked first: adding a flow has to put the focus into the new one.
    await app.page.keyboard.type('3x')
    await app.page.keyboard.press('Enter')
    await expect(app.screen.getByLabel('Flujo en t = 6')).toHaveAttribute('aria-invalid', 'true')
    // Flow 1 counts three times and takes up t = 1 to 3, so the new flow stands at t = 6. At a
    // rate of 0 the net present value is the plain sum, which 300 brings to 0.
    await app.screen.getByLabel('Flujo en t = 6').fill('300')
    await compute(app, { 'Tasa de descuento (%)': '0' })
    await expect(answer(app)).toContainText('VPN = 0')
  })

  test('a mortgage is exported, and 100 000 payments scroll to their end', async ({ app }) => {
    await app.save('finance', { tab: 'amort', amort: { P: '200000', rate: '6', n: '360', k: '120' } })
    await app.open('finance')
    const table = app.screen.getByRole('region', { name: 'Tabla de amortización' })
    await table.scrollIntoViewIfNeeded()
    await expect(table.locator('.is-last th')).toHaveText('120')
    await expect(table.locator('.is-last')).toBeInViewport()
    // The wait has to begin before the key is pressed, or a quick download could be missed. It is
    // awaited only afterwards.
    const saving = app.page.waitForEvent('download')
    await app.press('menu 2')
    const file = await saving
    expect(file.suggestedFilename()).toBe('amortizacion-frances.csv')
    // The file opens with a byte order mark, separates with semicolons and ends its lines with CR
    // and LF. The last payment is 1200.14 instead of the regular 1199.10, since it takes up what
    // rounding left over.
    expect(await readFile(await file.path(), 'utf8')).toMatch(/^\uFEFFPeriodo;.*\r\n360;1200\.14;/s)

    await compute(app, { 'Número de cuotas n': '100000' })
    await expect(answer(app)).toContainText('Periodos100000')
    await table.evaluate((el) => el.scrollTo(0, el.scrollHeight))
    await expect(table.getByRole('rowheader', { name: '100000' })).toBeVisible()
    // Rows are created only around the visible part, so even 100 000 payments must leave fewer
    // than 40 in the page.
    expect(await table.locator('tr').count()).toBeLessThan(40)
  })
})

/*
 * Checks that the physics tabs can be worked from the keypad of a phone: walking to a control with
 * the d-pad, changing it by arrows, and having Enter bring a result into view. Tests open a tab
 * with a stored record, act, and read what the page shows.
 */
import { type App, expect, PHONE, test } from '../../app.ts'

test.use(PHONE)

async function openTab(app: App, tab: string, record = {}) {
  await app.save('physics', { tab, [tab]: record })
  await app.open('physics')
  // Keys may follow at once, so the tab has to be in the document first.
  await app.screen.locator('.tg-crumb').waitFor({ state: 'attached' })
}

async function walkTo(app: App, label: string) {
  const control = app.screen.getByLabel(label, { exact: true })
  // Focus is checked before each press, so a control that already has it costs none.
  for (let presses = 0; presses < 12; presses++) {
    if (await control.evaluate((el) => el === document.activeElement)) return
    await app.press('down')
  }
  throw new Error(`The d-pad does not reach "${label}".`)
}

test('a point of the pipe is narrowed and raised with the d-pad', async ({ app }) => {
  await openTab(app, 'brn')
  await walkTo(app, 'Punto')
  // The speed is 0.02 / (π · 0.024²) = 11.05 m/s, shown as 11,1.
  await app.press('right right down left down right')
  // 20 L/s through a radius of 2.4 cm, 10 cm above an inlet of 6 cm at 200 kPa.
  await expect(app.screen.getByRole('row', { name: /^3 / })).toContainText(
    /2,4\scm.*0,1\sm.*11,1\sm\/s.*139,6\skPa/,
  )
})

// The capacitors count in series: 2 · 3 / (2 + 3) = 1.2 µF.
for (const [tab, record, field, text, result] of [
  ['pend', {}, 'Valor de L (m)', '2', ':text("Periodo exacto T")'],
  ['incline', {}, 'Valor de θ (°)', '40', '.pi-status'],
  ['kepler', { law: 'l3' }, 'T (años)', '8', '.kp-result'],
  ['res', {}, 'Resistencias (Ω)', '4;6;12', '.rs-totals'],
  ['cap', {}, 'Condensadores (F)', '2u;3u', ':text("C equivalente = 1,2 µF")'],
] as const) {
  test(`Enter in a field of ${tab} shows that field's result, and starts nothing`, async ({ app }) => {
    await openTab(app, tab, record)
    await app.screen.getByLabel(field, { exact: true }).fill(text)
    await app.press('enter')
    await expect(app.screen.locator(result)).toBeInViewport({ ratio: 0.6 })
    // No pause button means that Enter did not start a simulation.
    await expect(app.screen.getByRole('button', { name: 'Pausa' })).toHaveCount(0)
  })
}

test('the quadrupole, whose centre is a charge, leaves the test charge beside it', async ({ app }) => {
  // Here 2kq/d² is 8988 N/C, for 2 µC and 2 m, and 8988 · 0.6464 = 5810.
  await openTab(app, 'charges', { preset: { kind: 'quad', q: 2, d: 2, center: true } })
  await app.screen.getByRole('button', { name: 'Colocar' }).click()
  // 2kq/d² · (1 − 1/√8), towards the negative charge.
  await expect(app.screen.locator('.tg-big')).toContainText(/E\s=\s5810\sN\/C/)
})

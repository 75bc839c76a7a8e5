/*
 * Fills pairs of number fields, one text with an ambiguous point (1.234) and one with a clear
 * decimal comma (2,5), and checks that the app reads both by one convention. Each table row names
 * an app, its saved record, the fields and an answer that comes out only when 1.234 means 1234. A
 * second test covers undoing the rewrite of an earlier field.
 */
import { DESKTOP, expect, test } from '../app.ts'

test.use(DESKTOP)

const PARABOLA = { type: 'parabola', mode: { parabola: 'fd' } }
const AREA = { A: '0; 0', B: '1.234; 0', C: '2,5; 1.000' }

// The answers tell the two readings apart: d = 1234 − 2.5 = 1231.5, and the triangle has 1234 ·
// 1000 / 2 = 617000.
for (const [id, record, fields, answer] of [
  ['geometry', { tab: 'ana' }, { P: '(1.234; 0)', Q: '(2,5; 0)' }, 'd = 1231.5'],
  ['geometry', { tab: 'rev' }, { hasta: '1.234', 'y = f(x)': '2,5x' }, 'V ≈ 1.2298555757'],
  ['trig', { tab: 'tri', tri: { mode: 'vertices' } }, AREA, 'Área = 617000'],
  ['trig', { tab: 'ang' }, { Ángulo: '1.234', 'Valor v': '2,5' }, '1234°'],
  ['complex', { tab: 'ac' }, { R: '1.234', L: '2,5' }, 'Z≈1234+'],
  ['conics', { tab: 'build' }, { F1: '-1.234; 0', F2: '1.234; 2,5', '2a (suma)': '3.000,5' }, 'Elipse'],
  ['conics', { tab: 'build', build: PARABOLA }, { F: '1.234; 0', directriz: 'x = 2,5' }, 'Parábola'],
] as const) {
  test(`${Object.values(fields).join(' and ')} are of one writer, whichever comes first: ${answer}`, async ({
    app,
  }) => {
    await app.save(id, record)
    // In the reversed pass the ambiguous text may come last, so the convention has to work in both
    // directions.
    for (const entries of [Object.entries(fields), Object.entries(fields).toReversed()]) {
      await app.open(id)
      const pane = app.screen.locator('[role=tabpanel]:visible')
      for (const [name, text] of entries) {
        // Without exact, a name such as A would match as a substring of other labels.
        await pane.getByRole('textbox', { name, exact: true }).fill(text)
        await app.page.keyboard.press('Enter')
      }
      await expect(pane.locator('.tg-big, .tg-table, .math').first()).toContainText(answer)
      await expect(pane.getByText('se lee como')).toHaveText(/«1.234» se lee como 1234,/)
    }
  })
}

test('what was entered anew is taken back by itself, with a word on how it is read now', async ({ app }) => {
  await app.save('geometry', { tab: 'ana' })
  await app.open('geometry')
  const field = (name: string) => app.screen.getByRole('textbox', { name, exact: true })
  for (const [name, text] of [
    ['P', '1.234; 0'],
    ['Q', '2,5; 0'],
  ] as const) {
    await field(name).click()
    await field(name).pressSequentially(text)
    await field(name).press('Enter')
  }
  // Entering Q with its comma settles the point in P as a thousands mark, so P is rewritten
  // without it.
  await expect(field('P')).toHaveValue('1234; 0')
  await app.page.keyboard.press('Control+z')
  await expect(field('P')).toHaveValue('1.234; 0')
  await expect(app.screen.getByText('«1.234» se lee como 1.234,')).toBeVisible()
})

// What stands beside a value that is refused belongs to another one.
import { DESKTOP, expect, test } from './app.ts'

test.use(DESKTOP)

// Each row names an app, a tab, a field, a text it must refuse and one it must take. An empty text
// can be refused too, as for the exact voltage.
for (const [id, tab, name, refused, taken] of [
  ['stats', 'Distrib.', 'σ (desviación)', '-3', '2'],
  ['finance', 'TVM', 'I/Y% anual', 'abc', '5'],
  ['conics', 'Lugar geométrico', 'F1', 'abc', '-2, 0'],
  ['physics', 'Gases', 'V₂ exacto', 'abc', '20'],
  ['physics', 'Efecto Doppler', 'f fuente (Hz)', '-3', '600'],
  ['physics', 'Lissajous', 'Razón a:b; admite decimales, fracciones y √', '1/0', '3:4'],
  ['physics', 'Condensadores', 'V exacto (V)', '', '20'],
  ['physics', 'Cargas eléctricas', 'x de q1', 'abc', '-1'],
] as const) {
  test(`${id}, ${tab}: the drawing fades while «${refused}» is refused`, async ({ app }) => {
    await app.open(id)
    await app.tab(tab)
    // Names are matched whole and only among visible fields, since short ones such as F1 could
    // match others.
    const field = app.screen.getByLabel(name, { exact: true }).filter({ visible: true })
    const drawing = app.screen.locator('.beside-figure canvas').filter({ visible: true }).first()
    // The refused text comes first, so the second round also proves that the full opacity returns.
    for (const [text, opacity] of [
      [refused, '0.35'],
      [taken, '1'],
    ] as const) {
      await field.fill(text)
      await field.press('Enter')
      await expect(drawing).toHaveCSS('opacity', opacity)
      // It fades while one writes, too: the caret goes to what is refused only with the answer.
      await app.finishWork()
    }
  })
}

// Here the form is repaired by a button and not by typing.
test('charges that are placed anew leave nothing of a refused coordinate', async ({ app }) => {
  await app.open('physics')
  await app.tab('Cargas eléctricas')
  const place = app.screen.getByRole('button', { name: 'Colocar', exact: true }).filter({ visible: true })
  const x = app.screen.getByLabel('x de q1', { exact: true })
  await place.click()
  // Read after the first placing, so it is the value that the same button must bring back.
  const before = await x.inputValue()
  await x.fill('abc')
  await x.press('Enter')
  // Nothing but this click can replace the refused text, which the last line would otherwise still
  // find.
  await place.click()
  await expect(x).toHaveValue(before)
})

/*
 * Drives the app in a desktop browser through copying and pasting, and checks both the text on the
 * clipboard and what the receiving line, field or cell makes of it. The clipboard is the state
 * that carries a value from one app to the next, so the order of copies and pastes within a test
 * matters. Expected texts are exact where the value is exact: a fraction stays a fraction, even if
 * the screen shows rounded digits.
 */
import type { Locator } from '@playwright/test'
import { DESKTOP, expect, test } from '../app.ts'

test.use({ ...DESKTOP, permissions: ['clipboard-read', 'clipboard-write'] })

test('a formula selected in an answer is pasted as a line of the same value', async ({ app, page }) => {
  await app.open('complex')
  const field = app.screen.locator('math-field')
  await expect(field).toBeFocused()
  await page.keyboard.type('(1+i)/(3-2i)\n')
  const answer = app.screen.locator('.exact .katex')
  await expect(answer).toBeVisible()
  const before = await answer.textContent()
  const { x, y, width, height } = (await answer.boundingBox())!
  // The drag runs from one pixel inside the left edge to one pixel inside the right edge, so the
  // selection is made by the pointer over the drawn formula. (1+i)(3+2i)/13 gives (1+5i)/13, hence
  // the clipboard text expected below.
  await page.mouse.move(x + 1, y + height / 2)
  await page.mouse.down()
  await page.mouse.move(x + width - 1, y + height / 2, { steps: 20 })
  await page.mouse.up()
  await page.keyboard.press('Control+c')
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('1/13+5/13*i')
  await field.click()
  // The formula editor takes the focus a moment after the click; what is typed before that is lost.
  await expect(field).toBeFocused()
  await page.keyboard.press('Control+a')
  await page.keyboard.press('Control+v')
  await page.keyboard.press('Enter')
  await expect(answer).toHaveText(before!)
})

test('Ctrl+C takes the chosen row of a history, and an empty line leaves the clipboard alone', async ({
  app,
  page,
}) => {
  // Presses the keys again on each call. Under expect.poll a copy that came before the row was
  // chosen is therefore followed by another, until the right text is there.
  const copied = async () => {
    await page.keyboard.press('Control+c')
    return page.evaluate(() => navigator.clipboard.readText())
  }
  for (const [id, line, answer] of [
    ['calculator', '2/6', '1/3'],
    ['cas', '(x+1)^2-2x', 'x^2 + 1'],
  ] as const) {
    await app.open(id)
    await expect(app.screen.locator('math-field')).toBeFocused()
    // A marker on the clipboard: if Ctrl+C on the empty line wrote anything, even an empty text,
    // the marker would be gone.
    await page.evaluate(() => navigator.clipboard.writeText('before'))
    await app.press('shift ans')
    await page.keyboard.type(`${line}\n`)
    await expect(app.screen.locator('[data-status=done], .calc-entry').last()).toBeVisible()
    expect(await copied()).toBe('before')
    await page.keyboard.press('ArrowUp')
    await expect.poll(copied).toBe(answer)
    if (id === 'calculator') {
      await app.press('menu 1 6 4 1')
      await page.keyboard.type('x+4')
      await expect.poll(copied, 'in a form').toBe('x+4')
      await app.press('esc')
    } else {
      // One row further up is the typed line, not its answer. It is copied with the product
      // written out, 2x as 2*x.
      await page.keyboard.press('ArrowUp')
      await expect.poll(copied).toBe('(x+1)^2-2*x')
      await app.screen.getByRole('button', { name: 'Comandos' }).click()
      await page.keyboard.type('der')
      // By now the clipboard holds the copied row, so the marker has to be set again before the
      // dialog can be checked.
      await page.evaluate(() => navigator.clipboard.writeText('before'))
      expect(await copied(), 'in a dialog').toBe('before')
      await page.keyboard.press('Escape')
    }
    // With something on the line, Ctrl+C takes the line and no longer a row of the history.
    await page.keyboard.type('7')
    await expect.poll(copied).toBe('7')
  }
})

test('what was copied here keeps its value beside a decimal comma, and a matrix its rows', async ({
  app,
  page,
}) => {
  const answers = app.screen.locator('.calc-res')
  // Counts the answers before typing, because ArrowUp must not be pressed until the new one is
  // there: it would choose the answer before it. The notice shows that the copy is done, and
  // Escape comes last so that callers can go on typing in the line.
  const copyAnswerOf = async (line: string) => {
    const count = await answers.count()
    await page.keyboard.type(`${line}\n`)
    await expect(answers).toHaveCount(count + 1)
    await page.keyboard.press('ArrowUp')
    await page.keyboard.press('Control+c')
    await expect(page.getByText('Resultado copiado')).toBeVisible()
    await page.keyboard.press('Escape')
  }
  await app.open('calculator')
  await expect(app.screen.locator('math-field')).toBeFocused()
  await copyAnswerOf('6,25/2')
  await page.keyboard.type('2,5+')
  await page.keyboard.press('Control+v')
  await page.keyboard.press('Enter')
  // 6,25/2 is 3,125, and 2,5 more makes 5,625. A pasted decimal point has to get along with the
  // comma typed before it.
  await expect(answers.last()).toHaveAttribute('title', '5.625')

  await app.switchTo('numtheory')
  const whole = app.screen.locator('input').first()
  // The field is emptied first, so the pasted 3.125 stands alone and is refused as no whole
  // number.
  await whole.fill('')
  await page.keyboard.press('Control+v')
  await page.keyboard.press('Enter')
  await expect(app.screen.getByText('Aquí van números enteros')).toBeVisible()

  await app.switchTo('calculator')
  await expect(app.screen.locator('math-field')).toBeFocused()
  await copyAnswerOf('[[1,2],[3,4]]^-1')
  await app.switchTo('sheet')
  await page.keyboard.press('Control+v')
  // Keys are row and column, counted from 0. The determinant is −2, so the inverse is [[−2, 1],
  // [3/2, −1/2]], and each entry needs its own cell.
  for (const [place, value] of Object.entries({ '0,0': '−2', '0,1': '1', '1,0': '3/2', '1,1': '−1/2' })) {
    const [row, column] = place.split(',')
    await expect(app.screen.locator(`.sh-cell[data-r="${row}"][data-c="${column}"]`)).toHaveText(value)
  }
  // Nothing is selected between paste and copy: the block just pasted is what gets copied, as the
  // doubled matrix below shows.
  await page.keyboard.press('Control+c')
  await app.switchTo('calculator')
  await expect(app.screen.locator('math-field')).toBeFocused()
  await page.keyboard.type('2*')
  await page.keyboard.press('Control+v')
  await page.keyboard.press('Enter')
  await expect(answers.last()).toHaveAttribute('title', '[[-4, 2], [3, -1]]')

  // What is typed behind a copied answer meets all of it.
  await copyAnswerOf('-5/4')
  await page.keyboard.press('Control+v')
  await page.keyboard.type('^2\n')
  // (−5/4)^2 is 25/16. Were the square to meet the 4 alone, the result would be −5/16.
  await expect(answers.last()).toHaveAttribute('title', '25/16')
})

test('a copied answer has all its digits in plain fields, too', async ({ app, page }) => {
  // Two fixed digits make the screen show 0.02 for 0,81/50, while the value is 0.0162. The copy
  // must carry the latter.
  await app.save('calculator', { modes: { angle: 'rad', mode: 'decimal', notation: 'fix', digits: 2 } })
  await app.open('calculator')
  await expect(app.screen.locator('math-field')).toBeFocused()
  await page.keyboard.type('0,81/50\n')
  await expect(app.screen.locator('.calc-res')).toHaveText(/0[.,]02/)
  await page.keyboard.press('ArrowUp')
  await page.keyboard.press('Control+c')
  await expect(page.getByText('Resultado copiado')).toBeVisible()
  await app.switchTo('trig')
  await app.tab('Triángulo')
  const side = app.screen.getByLabel('lado a', { exact: true })
  await side.click()
  await page.keyboard.press('Control+v')
  await expect(side).toHaveValue('0.0162')
  await app.switchTo('sheet')
  await page.keyboard.press('Control+v')
  await expect(app.screen.locator('.sh-cell[data-r="0"][data-c="0"]')).toHaveText('0.0162')
})

test('a result that a triple click selects is pasted as its exact value, without the keys and the apps around it', async ({
  app,
  page,
}) => {
  const copied = async (target: Locator) => {
    await target.click({ clickCount: 3 })
    await page.keyboard.press('Control+c')
    return page.evaluate(() => navigator.clipboard.readText())
  }
  await app.open('geometry')
  await app.tab('Entre curvas')
  const area = app.screen.locator('.katex', { hasText: '0.16666667' })
  expect(await copied(area)).toBe('1/6 ≈ 0.16666667')
  await app.switchTo('trig')
  await app.tab('Ecuaciones')
  const value = app.screen.getByLabel('= k', { exact: true })
  await value.click()
  await page.keyboard.press('Control+v')
  // The clipboard holds "1/6 ≈ 0.16666667", but the field keeps the exact part.
  await expect(value).toHaveValue('1/6')

  await app.switchTo('combinatorics')
  const hint = 'Elige el tipo, escribe los datos'
  // The pattern has no multiline flag, so its end is the end of the whole text: a line break, and
  // with it text from a neighbouring element, makes it fail.
  expect(await copied(app.screen.getByText(hint))).toMatch(new RegExp(`^${hint}[^\\n]*$`))
})

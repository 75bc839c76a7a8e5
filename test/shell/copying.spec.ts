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
      await page.keyboard.press('ArrowUp')
      await expect.poll(copied).toBe('(x+1)^2-2*x')
      await app.screen.getByRole('button', { name: 'Comandos' }).click()
      await page.keyboard.type('der')
      await page.evaluate(() => navigator.clipboard.writeText('before'))
      expect(await copied(), 'in a dialog').toBe('before')
      await page.keyboard.press('Escape')
    }
    await page.keyboard.type('7')
    await expect.poll(copied).toBe('7')
  }
})

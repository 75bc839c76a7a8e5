/*
 * Checks what users without a mouse or with other aids depend on: that the focus can leave large
 * widgets and reach the menu, that answers are put into words in a status element, and that forced
 * colours leave the chosen item outlined.
 */
import { DESKTOP, expect, test } from '../app.ts'

test.use(DESKTOP)

for (const [id, part] of [
  ['sheet', '.sh-grid'],
  ['stats', '.sta-grid'],
  ['graph3d', 'canvas'],
  ['algorithms', '.alg-rows'],
] as const) {
  test(`${id}: Esc and then the tab key lead out of ${part}`, async ({ app, page }) => {
    await app.open(id)
    const own = app.screen.locator(part).filter({ visible: true }).first()
    await own.focus()
    await expect(own).toBeFocused()
    await page.keyboard.press('Escape')
    await page.keyboard.press('Tab')
    await expect(own).not.toBeFocused()
    // `toBeFocused` looks at the element itself, so this also rules out that the focus went to
    // something inside it.
    expect(await own.evaluate((el) => el.contains(document.activeElement))).toBe(false)
  })
}

test('the tab key reaches the menu of Gráficas 2D from its picture', async ({ app, page }) => {
  await app.open('graph2d')
  await app.screen.locator('canvas').first().focus()
  const menu = app.screen.getByRole('button', { name: /^Menú/ })
  await expect
    .poll(async () => {
      // The key is pressed once per round of the poll, so the number of stops before the menu does
      // not matter, as long as the menu is reached in time.
      await page.keyboard.press('Tab')
      return menu.evaluate((el) => el === document.activeElement)
    })
    .toBe(true)
})

test('the first answer is said like the next, in words', async ({ app, page }) => {
  await app.open('calculator')
  await expect(app.screen.locator('math-field')).toBeFocused()
  // The second line shows that the status is replaced and not added to, as `toHaveText` compares
  // the whole text.
  for (const [line, said] of [
    ['sqrt(50)', 'Resultado: 5 por raíz de 2'],
    ['2+2', 'Resultado: 4'],
  ]) {
    await page.keyboard.type(`${line}\n`)
    await expect(page.locator('body > .sr-only[role=status]')).toHaveText(said!)
  }
})

test('in high contrast, what is chosen has a line around it', async ({ app, page }) => {
  // Forced colours replace the page's own backgrounds, so a choice shown by colour alone could
  // vanish.
  await page.emulateMedia({ forcedColors: 'active' })
  await page.goto('/')
  await page.keyboard.press('ArrowRight')
  const outline = (selector: string) =>
    page
      .locator(selector)
      .filter({ visible: true })
      .first()
      .evaluate((el) => getComputedStyle(el).outline)
  expect(await outline('[role=option][aria-selected=true]')).toMatch(/ solid (2|3)px/)
  await app.switchTo('sheet')
  expect(await outline('.sh-cell.is-act')).toMatch(/ solid 2px/)
  expect(await outline('[role=tab][aria-selected=true]')).toMatch(/ solid 2px/)
})

/*
 * Uses the calculus app and the video dialog with `Element.prototype.checkVisibility` taken away
 * before the page's own scripts run, so code that calls it without asking whether it exists fails
 * here.
 */
import { expect, test } from '../app.ts'

test('in a Safari of 2023 an answer comes, the keypad types, and the film closes', async ({ app, page }) => {
  test.slow()
  await page.addInitScript(() => {
    Reflect.deleteProperty(Element.prototype, 'checkVisibility')
  })
  await app.open('calculus')
  await app.press('x sq')
  await app.press('enter')
  await expect(app.screen.locator('.busy').filter({ visible: true })).toHaveCount(0)
  await page.getByRole('button', { name: 'Video tutorial: cómo usar' }).click()
  const film = page.getByRole('dialog', { name: /Video tutorial/ })
  await film.getByRole('button', { name: 'Cerrar el video (Esc)' }).click()
  await expect(film).toBeHidden()
})

/*
 * Drives the physics app in a browser to check what it loads, what it keeps in storage, and that
 * its clock stops when left.
 */
import { expect, test } from '../../app.ts'

test('one tab is fetched, and what the others saved is kept', async ({ app, page }) => {
  const others = { spring: { k: 77 }, filtros: { order: 4 } }
  await app.save('physics', { tab: 'gone', ...others })
  const code: Promise<string>[] = []
  // The listener has to be in place before the app opens, or scripts fetched early would be
  // missed. A body that cannot be read counts as empty text.
  page.on(
    'response',
    (response) => response.url().endsWith('.js') && code.push(response.text().catch(() => '')),
  )
  await app.open('physics')
  await expect(app.screen.getByText('Física › péndulos')).toBeVisible()
  const fetched = (await Promise.all(code)).join()
  expect(
    ['Periodo medido', 'Curva de resonancia', 'Sustancia'].map((text) => fetched.includes(text)),
  ).toEqual([true, false, false])
  await page.reload()
  expect(await page.evaluate(() => JSON.parse(localStorage['tavelo:physics']))).toMatchObject(others)
})

test('a clock answers to Enter, and stops when its tab or the app is left', async ({ app }) => {
  const button = app.screen.locator('.ph-transport .primary:visible')
  await app.open('physics')
  // The second round begins where the first way of leaving ended, so its opening check also proves
  // that the clock had stopped.
  for (const leave of [() => app.press('tab shift tab'), () => app.switchTo('physics')]) {
    await expect(button).toHaveText('Iniciar')
    await app.press('enter')
    await expect(button).toHaveText('Pausa')
    await leave()
  }
  await expect(button).toHaveText('Iniciar')
})

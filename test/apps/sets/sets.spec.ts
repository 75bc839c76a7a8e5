/*
 * Drives the sets app as its user does: by touch and keypad in the phone group, by mouse,
 * clipboard and real keyboard in the desktop group. A test that needs a starting state saves it
 * before it opens the app, and then works through the tab panel on show. The expected texts are
 * worked-out answers, so a wrong key, a lost tap or a stale result shows up as another text.
 */
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

/**
 * Roles skip hidden elements and a locator is looked up anew at each use, so this follows the tab
 * that is on show.
 */
const pane = (app: App) => app.screen.getByRole('tabpanel')

test.describe('on a phone', () => {
  test.use(PHONE)

  test('the keypad writes set operations, and arithmetic between braces', async ({ app }) => {
    await app.save('sets', { expr: '' })
    await app.open('sets')
    await app.press('tab tab')
    await app.keyIn('A*')
    await pane(app).getByTitle('Insertar {').click()
    await app.keyIn('x/2*x+1<8')
    await pane(app).getByTitle('Insertar }').click()
    await app.press('enter')
    await expect(pane(app).locator('.st-large')).toHaveText('{1, 2, 3}')
    // Having the text is not enough: an answer below the edge of the small screen would pass the
    // check above.
    await expect(pane(app).locator('.st-large')).toBeInViewport()
  })

  test('all sixteen regions of four sets can be picked, by touch and with the keypad', async ({ app }) => {
    await app.save('sets', { tab: 'venn', vennExpr: 'A', vennSets: 'A, B, C, D' })
    await app.open('sets')
    const regions = pane(app).locator('.st-venn button')
    // The first one lies where the app's tile was: a quick tap there would be the second of a double tap.
    for (const region of (await regions.all()).reverse()) await region.tap()
    // Each region is in or out of each of four sets, which makes 2⁴ = 16. Only with all of them
    // picked is the union U.
    await expect(pane(app).locator('.st-large')).toHaveText('U')
    await pane(app).getByText('Borrar selección').tap()
    // The arrow keys count from the focused region, so the presses need a known start.
    await regions.first().focus()
    await app.press('right enter right right enter')
    // The two picked regions differ only in B, so they join into one term without it.
    await expect(pane(app).locator('.st-large')).toHaveText('A ∩ Cᶜ ∩ Dᶜ')
    await app.press('down enter')
    await expect(pane(app)).toContainText('2 de 16 regiones')
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('a copied column is pasted between braces as its elements', async ({ app, page }) => {
    await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
    await app.open('sets')
    await page.evaluate(() => navigator.clipboard.writeText('1\n2\n3,5\n'))
    const sets = pane(app).getByLabel('Conjuntos (uno por línea')
    // Filling leaves the caret after the open brace, where the paste then lands. The elements are
    // joined by semicolons because 3,5 has a decimal comma, and the last line break adds none.
    await sets.fill('U = {1}\nA = {')
    await page.keyboard.press('Control+v')
    await expect(sets).toHaveValue('U = {1}\nA = {1; 2; 3,5')
  })

  test('a set stays beside other pairs, and is named where it lacks one', async ({ app }) => {
    await app.save('sets', { tab: 'rel', relSub: '' })
    await app.open('sets')
    const answer = pane(app).locator('[aria-live]')
    const relation = pane(app).getByLabel('Relación: pares')
    await pane(app).getByLabel('Conjunto A').fill('{1, 2, 3}')
    // The set must stay as typed in both rounds. It holds 1 and 2 but not 5, so the second answer
    // names that pair and that element. No space stands before "En" because the texts of
    // neighbouring elements are read as one.
    for (const [pairs, told] of [
      ['(1,2)', 'A = {1, 2, 3}'],
      ['(5,7)', 'A {1, 2, 3}En (5, 7): 5 no está'],
    ] as const) {
      await relation.fill(pairs)
      await relation.press('Enter')
      await expect(answer).toContainText(told)
    }
  })

  test('the menu brings an example to each tab', async ({ app }) => {
    await app.open('sets')
    const results = ['{7, 11}', '1 de 4', '{−5} ∪ (1, 3)', 'Supremo6', '(4, 4)}Primero']
    // The index starts at 0 and the menu at 1, so '{7, 11}' belongs to the keys `menu 1 1` and the
    // last text to `menu 5 1`.
    for (const [menu, text] of results.entries()) {
      await app.press(`menu ${menu + 1} 1`)
      await expect(pane(app).locator('[aria-live]').first()).toContainText(text)
    }
  })

  test('a real keyboard types its own brackets, wherever the caret is', async ({ app }) => {
    await app.open('sets')
    // No field is clicked first, so the text has to find its own way there. A bracket closed
    // automatically would leave one too many in the value.
    await app.page.keyboard.type(']1, 2[')
    await expect(pane(app).locator('textarea')).toHaveValue(']1, 2[')
  })

  test('regions that were chosen in one diagram are none of the next', async ({ app }) => {
    await app.save('sets', { tab: 'venn', vennExpr: 'A ∩ B' })
    await app.open('sets')
    const chosen = pane(app).getByText('Regiones elegidas')
    await pane(app).locator('.st-venn button').first().click()
    await expect(chosen).toBeVisible()
    await pane(app).getByLabel('Expresión a sombrear').fill('A − B')
    await app.page.keyboard.press('Enter')
    // A − B is the one region in A and outside B. Waiting for this answer ties the next check to
    // the new diagram.
    await expect(pane(app)).toContainText('1 de 4 regiones (A ∩ Bᶜ)')
    await expect(chosen).toBeHidden()
  })

  test('an answer stands back while the fields that it was made of say something else', async ({ app }) => {
    await app.open('sets')
    const [answer, field] = [pane(app).locator('[aria-live]').first(), pane(app).getByLabel('Expresión')]
    const old = await field.inputValue()
    // Enter is not pressed, so the answer remains that of the old text. It dims for A and is clear
    // again once the old text is back, without being worked out anew.
    for (const [text, opacity] of [
      ['A', '0.35'],
      [old, '1'],
    ] as const) {
      await field.fill(text)
      await expect(answer).toHaveCSS('opacity', opacity)
    }
    await pane(app).getByText('Leyes del álgebra de conjuntos').click()
    await pane(app).getByLabel('Identidad: izquierda').fill('A')
    await expect(answer).toHaveCSS('opacity', '1')
  })
})

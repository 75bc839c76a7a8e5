/*
 * Drives the units app in the browser, once with the phone settings and once with the desktop
 * ones. On the phone, input comes from the app's keypad or a tap; on the desktop, mostly from the
 * real keyboard, direct filling and menu shortcuts. The steps of a test build on each other: the
 * history, the open tab and the text in the input line carry over, so reordering them changes what
 * later assertions see. Results are read from the newest history entry, from the live conversion
 * or from the output of the dimensional tab.
 */
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

const lastEntry = (app: App) => app.screen.locator('.un-entry').last()
const line = (app: App) => app.screen.getByLabel('Expresión con unidades')

test.describe('on a phone', () => {
  test.use(PHONE)

  test('the keypad alone converts, keeps a favourite and goes on in Calcular; a reload loses nothing', async ({
    app,
  }) => {
    await app.open('units')
    const result = app.screen.locator('.un-answer')
    await expect(result).toContainText('1 m = 3.280839895 ft')
    await app.keyIn('1/2')
    // Half of 3.280839895 is 1.6404199475, which appears rounded to ten significant digits.
    await expect(result).toContainText('1.640419948 ft')
    await expect(result.locator('.un-result')).toBeInViewport()
    await app.press('menu 3 menu 4')
    // The quotient gets parentheses on its way into the line, so that the unit belongs to the
    // whole of 1/2.
    await expect(line(app)).toHaveValue('(1/2) m → ft')
    await app.press('enter')
    await expect(lastEntry(app)).toContainText('1.640419948')
    await app.press('ans')
    await app.keyIn('*2')
    await app.press('shift var')
    await app.keyIn('cm')
    // The app is opened again with the expression still unfinished; Enter can give an answer only
    // if both the line and the previous answer were kept.
    await app.open('units')
    await app.press('enter')
    // The previous answer is half a metre, though shown in feet; doubled it is 1 m, hence 100 cm.
    await expect(lastEntry(app)).toContainText('100\\,\\mathrm{cm}')
    // The history holds two entries by now, so the second "up" reaches the older one.
    await app.press('up up')
    await expect(line(app)).toHaveValue('(1/2) m → ft')
    await app.press('shift tab')
    await expect(app.screen.getByTitle('Usar este favorito')).toHaveText('m → ft')
    await app.press('down right')
    await expect(app.screen.getByLabel('Magnitud')).not.toHaveValue('longitud')
  })

  test('a suggestion is taken with a finger, and the result is copied', async ({ app, page, context }) => {
    await context.grantPermissions(['clipboard-read', 'clipboard-write'])
    await app.open('units')
    await app.tab('Calcular')
    await app.keyIn('2k')
    // The anchors pick the chip whose whole text is k_B, not one that merely contains it.
    await app.screen.locator('.chip', { hasText: /^k_B$/ }).tap()
    // The typed "k" is replaced, not extended, and a multiplication sign separates the factor from
    // the constant.
    await expect(line(app)).toHaveValue('2*k_B')
    await app.press('enter shift ans')
    await expect(page.getByText('Copiado')).toBeVisible()
    // Twice 1.380649×10⁻²³. Reading it back needs the clipboard permission granted at the start.
    expect(await page.evaluate('navigator.clipboard.readText()')).toBe('2.761298×10⁻²³ J/K')
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('a constant arrives as that constant, in Calcular and in the calculator', async ({ app, page }) => {
    await app.open('units')
    await app.tab('Calcular')
    await line(app).fill('5e14 Hz')
    await app.tab('Constantes')
    // Nothing is clicked before typing: the opened tab must have put the focus in its search, and
    // Enter must hand it back to the expression line.
    await page.keyboard.type('h')
    await page.keyboard.press('Enter')
    await page.keyboard.type(' -> eV\n')
    // h · 5×10¹⁴ Hz is about 3.313×10⁻¹⁹ J, and dividing by 1.602×10⁻¹⁹ J per eV gives 2.0678.
    await expect(lastEntry(app)).toContainText('2.067833848')
    await page.keyboard.press('ArrowUp')
    await expect(line(app)).toHaveValue(/^5e14 Hz\*\(/)
    await app.tab('Constantes')
    await app.screen.getByLabel('Buscar constante').fill('m_p_e')
    await app.screen.getByRole('option', { selected: true }).getByText('Insertar').click()
    await expect(app.screen).toHaveAttribute('data-app', 'calculator')
    // The Enter that follows goes to whatever has the focus, so the formula field must have it
    // first.
    await expect(app.screen.locator('math-field').first()).toBeFocused()
    await app.press('enter')
    await expect(app.screen.locator('.calc-res').last()).toContainText('1836.15')
  })

  test('an example of the menu is computed, and a wrong declaration is told', async ({ app }) => {
    await app.open('units')
    await app.tab('Calcular')
    await app.press('menu 2 6')
    await expect(lastEntry(app).locator('> p')).toContainText(['375'])
    await line(app).fill('³√27')
    await expect(line(app)).toHaveValue('³√27') // no power of the answer
    await app.tab('Dimensional')
    await app.press('menu 4 8')
    await expect(app.screen.locator('.tg-out .verdict')).toHaveAttribute('data-ok', 'false')
    await app.press('menu 5 4')
    await expect(app.screen.locator('.tg-out .un-result')).toHaveCount(3)
    // The same variable is declared twice with different units, and the message has to say so.
    await app.screen.getByLabel('Variables y sus unidades').fill('T: s; T: K')
    await app.press('enter')
    await expect(app.screen.getByRole('alert')).toContainText('dos veces')
  })

  test('the units of an example go with its formula, and come back with it', async ({ app, page }) => {
    await app.open('units')
    await app.tab('Dimensional')
    // Exact names are needed because a role query otherwise accepts any name that contains the
    // text.
    const [formula, units] = ['Fórmula', 'Unidades de las variables'].map((name) =>
      app.screen.getByRole('textbox', { name, exact: true }),
    )
    await formula!.click()
    await page.keyboard.type('E = F/q')
    // Changing the formula empties the units of the example, so the verdict below is reached
    // without declared units.
    await expect(units!).toHaveValue('')
    await page.keyboard.press('Enter')
    await expect(app.screen.locator('.tg-out .verdict')).toHaveAttribute('data-ok', 'true')
    // A single undo has to restore both fields, although only the formula was typed.
    await page.keyboard.press('Control+z')
    await expect(formula!).toHaveValue('E = m*c^2')
    await expect(units!).toHaveValue('E: J; m: kg')
  })
})

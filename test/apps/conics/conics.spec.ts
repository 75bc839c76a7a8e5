/*
 * Drives the conics app in a real browser, on a phone through its keypad and on a desktop through
 * fields, lists and the mouse. Most checks read the headline or the text of the one visible tab
 * panel, and they retry until the app has caught up. A state that a test needs is saved before the
 * app is opened, and the steps within a test build on each other.
 */
import { GENERAL_EXAMPLES, POLAR_EXAMPLES } from '../../../src/apps/conics/examples.ts'
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

/**
 * Limited to the visible panel, since a hidden one in the page could match the same selectors.
 */
const pane = (app: App) => app.screen.locator('[role=tabpanel]:visible')
const headline = (app: App) => pane(app).locator('.tg-big').first()

test.describe('on a phone', () => {
  test.use(PHONE)

  test('the keypad alone works every tab', async ({ app }) => {
    await app.open('conics')
    const answer = pane(app).locator('.beside-answer > *').first()
    await app.keyIn('xy=1')
    // Typing alone only fades the old answer to 0.35; Enter computes and brings it back to 1.
    await expect(answer, 'what was said of the old equation stands back').toHaveCSS('opacity', '0.35')
    await app.press('enter')
    await expect(headline(app)).toHaveText('Hipérbola')
    await expect(answer).toHaveCSS('opacity', '1')
    await app.press('tab')
    await app.keyIn('(3,0)')
    await app.press('enter')
    await expect(headline(app)).toHaveText('Circunferencia')
    await app.press('tab enter')
    await expect(headline(app)).not.toContainText('4.073')
    await expect(headline(app)).toContainText('suma = 10.000 = 2a')
    await app.press('tab')
    // The text opens one parenthesis and closes two, so the cos key has to bring its own. The
    // result, 4/(1 + cos t), has eccentricity 1 and is therefore a parabola.
    await app.keyIn('4/(1+')
    await app.press('cos')
    await app.keyIn('t))')
    await app.press('enter')
    await expect(headline(app)).toHaveText('Parábola')
    await expect(pane(app).getByText('Animar', { exact: true })).toBeAttached()
    await app.press('tab down enter')
    await expect(headline(app)).toHaveText('Circunferencia')
    await app.press('tab down down right')
    await expect(headline(app)).toHaveText('2 tangentes de pendiente 1')
    await app.press('tab down right')
    await expect(pane(app).getByRole('row').first()).toContainText('(3,\\ 4)')
    await app.press('tab enter')
    // The clock has to leave 0.000 by itself, which shows that Enter set the orbit going. After
    // the tab is left and entered again, the button has to offer the start once more.
    await expect(headline(app)).not.toContainText('t = 0.000')
    await app.press('tab shift tab')
    await expect(pane(app).getByText('Animar', { exact: true })).toBeAttached()
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('every example is typeset, and a conic reaches the graphs', async ({ app }) => {
    // The record holds extremes on purpose, a single point and 1e9 sectors, and the app still has
    // to open and work with them.
    await app.save('conics', { tab: 'polar', pts: { pts: [[0, 0]] }, orbit: { sectors: 1e9 } })
    await app.open('conics')
    for (const equation of POLAR_EXAMPLES) {
      // The event is sent straight to the element, so the example need not be scrolled into view
      // or uncovered first.
      await app.screen.getByTitle(`Ejemplo: ${equation}`, { exact: true }).dispatchEvent('click')
      await expect(pane(app).locator('.katex-error, [role=alert]')).toHaveCount(0)
    }
    await app.screen.getByLabel('e', { exact: true }).fill('0.5')
    await expect(app.screen.getByLabel('Ecuación polar r')).toHaveValue('r = 3/(1 + 0.5 cos θ)')
    await app.screen.getByLabel('Valor de p', { exact: true }).fill('30')
    // The numerator is e·p. With p = 30, e = 3 gives 90 and e = 0.98 gives 29.4; a decimal comma
    // is accepted and comes back as a point.
    for (const [e, equation] of [
      ['3', 'r = 90/(1 + 3 cos θ)'],
      ['0,98', 'r = 29.4/(1 + 0.98 cos θ)'],
    ] as const) {
      await app.screen.getByLabel('Valor de e', { exact: true }).fill(e)
      await app.screen.getByLabel('Valor de e', { exact: true }).press('Enter')
      await expect(app.screen.getByLabel('Ecuación polar r'), 'as written').toHaveValue(equation)
    }
    await app.tab('General')
    const field = pane(app).getByLabel('Ecuación', { exact: true })
    // Going backwards leaves the first example in the field at the end, and its circle is the
    // equation looked for in the storage of the 2D graphs below.
    for (const [name, equation] of GENERAL_EXAMPLES.toReversed()) {
      await field.fill(equation)
      await field.press('Enter')
      await expect(headline(app)).toContainText(name.split(' ')[0]!)
      await expect(pane(app).locator('.katex-error')).toHaveCount(0)
    }
    await pane(app).getByText('Ver en Gráficas 2D').click()
    await expect(app.screen).toHaveAttribute('data-app', 'graph2d')
    await expect
      .poll(() => app.page.evaluate(() => localStorage.getItem('tavelo:graph2d')))
      .toContain('x^2 + y^2 - 4x + 6y - 12 = 0')
  })

  test('a construction follows the drag of its centre', async ({ app }) => {
    await app.save('conics', { tab: 'build', build: { type: 'circle', P: { C: [0, 0] } } })
    await app.open('conics')
    await expect(pane(app)).toContainText('x^2 + y^2 - 9 = 0')
    const { x, y, width, height } = (await pane(app).locator('canvas').boundingBox())!
    await app.page.mouse.move(x + width / 2, y + height / 2)
    await app.page.mouse.down()
    await app.page.mouse.move(x + width / 2 + 60, y + height / 2, { steps: 3 })
    await expect(pane(app)).not.toContainText('x^2 + y^2 - 9 = 0')
    await app.page.mouse.up()
    const centre = pane(app).getByLabel('C', { exact: true })
    // A drag of 60 px to the right has to land between 0.9 and 1.95, and the second coordinate
    // stays exactly 0 because the pointer never moved vertically.
    await expect(centre).toHaveValue(/^(?:0\.9\d?|1(?:\.\d5?)?), 0$/)

    // No conic of an earlier centre goes elsewhere.
    await centre.fill('7')
    await pane(app).getByText('Ver en Gráficas 2D').click()
    await expect(app.page.getByText('Primero hace falta una cónica válida.')).toBeVisible()
    await centre.fill('7, 1')
    await pane(app).getByText('Ver en Gráficas 2D').click()
    await expect(app.screen).toHaveAttribute('data-app', 'graph2d')
  })
  test('a typed 2a stays when the curve becomes another one', async ({ app }) => {
    await app.open('conics')
    await app.tab('Construir')
    const type = pane(app).getByRole('combobox', { name: 'Tipo de cónica' })
    const byFoci = pane(app).getByRole('button', { name: 'Focos y 2a' })
    await type.selectOption('hyperbola')
    await byFoci.click()
    await expect(headline(app), 'each has an example of its own').toHaveText('Hipérbola')
    await type.selectOption('ellipse')
    await pane(app).getByLabel('2a (suma)').fill('10')
    await type.selectOption('hyperbola')
    // The foci are 6 apart. A sum of 10 is fine for an ellipse, which needs more than 6, but a
    // difference has to be less, so the kept 10 is refused instead of being replaced by an
    // example.
    await expect(pane(app).getByLabel('2a (diferencia)')).toHaveValue('10')
    await expect(pane(app).getByRole('alert')).toContainText('0 < 2a < distancia entre focos (6.000)')
  })
})

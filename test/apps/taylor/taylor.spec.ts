/*
 * Browser tests of the Taylor app: its polynomials, convergence, remainder bound, catalogue and
 * series, on a phone and on a desktop. They enter functions by keypad or field and compare the
 * sections with results known from calculus. Formulas are matched by their TeX source, which KaTeX
 * keeps in the page beside the drawn formula. The loops over the catalogue and the examples import
 * the app's own lists, so they grow with them.
 */
import type { Locator } from '@playwright/test'
import { MACLAURIN_CATALOG } from '../../../src/apps/taylor/approximation/maclaurin.ts'
import { SERIES_EXAMPLES } from '../../../src/apps/taylor/series/examples.ts'
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

const section = (app: App, title: string) =>
  app.screen.locator('.tg-sec', { has: app.page.getByText(title, { exact: true }) })

/**
 * fill alone only changes the text; Enter makes the app take it.
 */
async function write(field: Locator, text: string) {
  await field.fill(text)
  await field.press('Enter')
}

test.describe('on a phone', () => {
  test.use(PHONE)

  test('the keypad alone writes a function, moves degree and centre, and all of it is kept', async ({
    app,
  }) => {
    await app.open('taylor')
    await app.keyIn('1/(1+x^2)')
    // Two steps up raise the degree from 5 to 7 and one to the right moves the centre to 0.1. The
    // polynomial then starts with 1/(1 + 0.01) = 100/101.
    await app.press('enter up up right')
    await expect(section(app, 'Polinomio de Taylor')).toContainText('T_{7}(x) \\approx \\frac{100}{101}')
    // The poles at ±i are √1.01 ≈ 1.005 away from the centre 0.1, which is shown as 1.
    await expect(section(app, 'Convergencia')).toContainText('R ≈ 1;')
    await app.press('enter')
    await expect(app.screen.getByLabel('Grado N')).toHaveValue('8')
    // Leaves the tab and comes back, after which the button must again offer to start the
    // animation.
    await app.press('tab shift tab')
    await expect(app.screen.getByTitle('Animar: aumentar N')).toBeVisible()
    await app.open('taylor')
    await expect(app.screen.getByLabel('Función f(x)')).toHaveValue('1/(1+x^2)')
    await expect(app.screen.getByLabel('Centro a', { exact: true })).toHaveValue('0.1')
    await app.press('menu 7')
    await expect(app.screen.getByLabel('Función f(x)')).toHaveValue('sin(x)')
    await write(app.screen.getByLabel('Extremo derecho'), '0.5')
    await expect(section(app, 'Resto de Lagrange').locator('.tay-part .katex').first()).toBeInViewport({
      ratio: 1,
    })
  })

  test('every entry of the catalogue opens, with its exact polynomial', async ({ app }) => {
    test.slow()
    await app.save('taylor', { tab: 'cat', t: { cas: true } })
    await app.open('taylor')
    await app.press('up enter')
    await expect(app.screen.getByLabel('Función f(x)')).toHaveValue('erf(x)')
    for (const { label } of MACLAURIN_CATALOG) {
      await app.tab('Catálogo')
      await app.screen.getByTitle(`Abrir ${label} en`).click()
      // Waits for the engine to finish; before that the section could still show the polynomial of
      // the previous entry.
      await expect(app.screen.locator('[aria-busy=true]')).toHaveCount(0)
      await expect(section(app, 'Polinomio de Taylor'), label).toContainText('exacto (CAS)')
      await expect(app.screen.locator('.katex-error')).toHaveCount(0)
    }
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('ln x has no series at 0; at 1 the engine gives its term, radius and ends', async ({ app }) => {
    test.slow()
    await app.open('taylor')
    await write(app.screen.getByLabel('Función f(x)'), 'ln x')
    await expect(app.screen.getByRole('alert')).toContainText('no tiene polinomio de Taylor')
    await write(app.screen.getByLabel('Centro a', { exact: true }), '1')
    await app.screen.getByRole('button', { name: 'Exacto (CAS)' }).click()
    await expect(section(app, 'Término general')).toContainText('\\sum_{k=1}')
    // ln x around 1 has radius 1. At x = 0 the series is the negative harmonic one and diverges;
    // at x = 2 it is the alternating one and converges.
    await expect(section(app, 'Convergencia')).toContainText(
      /R = 1.*x=0:\\ \\text{diverge}.*x=2:\\ \\text{converge}/,
    )
    await write(app.screen.getByLabel('Centro a', { exact: true }), 'pi/2')
    await expect(section(app, 'Polinomio de Taylor')).toContainText('\\frac{\\pi}{2}')
    // An end that was written with the next centre stays, though ln x has no derivatives there.
    await app.screen.getByLabel('Extremo izquierdo').fill('0')
    // The left end 0 was typed while the centre was pi/2. Moving the centre to 1 must not replace
    // it with an end of the app's choosing.
    await write(app.screen.getByLabel('Centro a', { exact: true }), '1')
    await expect(app.screen.getByLabel('Extremo izquierdo')).toHaveValue('0')
    // So does the centre, where the next function has no series.
    await write(app.screen.getByLabel('Función f(x)'), '1/(1-x)')
    // 1/(1−x) has its pole exactly at the centre, so the refusal is right, and the centre may not
    // jump elsewhere to avoid it.
    await expect(app.screen.getByRole('alert')).toContainText('de grado 5 en a = 1')
    await expect(app.screen.getByLabel('Centro a', { exact: true })).toHaveValue('1')
  })

  test('dragging the centre takes the interval along; a corner voids the bound', async ({ app, page }) => {
    // The view is centred on the origin at 50 pixels per unit, so the middle of the canvas is the
    // centre of the expansion and a drag of 100 pixels moves it by 2.
    await app.save('taylor', { t: { expr: 'abs(x)', view: { cx: 0, cy: 0, sx: 50, sy: 50 } } })
    await app.open('taylor')
    const box = (await app.screen.getByLabel('Función y polinomios').boundingBox())!
    const [x, y] = [box.x + box.width / 2, box.y + box.height / 2]
    await page.mouse.move(x, y)
    await page.mouse.down()
    await page.mouse.move(x + 100, y)
    await page.mouse.up()
    // The right end goes from 1 to 3 with the centre. A hundredth either way is allowed for
    // rounding to pixels.
    await expect(app.screen.getByLabel('Extremo derecho')).toHaveValue(/^(3|2\.99|3\.01)$/)
    await expect(section(app, 'Resto de Lagrange')).toContainText('≤ cota ✓')
    await write(app.screen.getByLabel('Precisión ε'), '1e-4')
    // Stretches the interval across 0, where abs(x) has no derivative. Lagrange's bound held on
    // the former interval, right of the corner, but has no meaning on this one.
    await write(app.screen.getByLabel('Extremo izquierdo'), '-0,7')
    await expect(app.screen.getByLabel('Precisión ε')).toHaveValue('1e-4')
    await expect(section(app, 'Resto de Lagrange')).toContainText('no se aplica')
    await expect(section(app, 'Grado necesario')).toContainText('no da un grado')
  })

  test('every example series has its verdict, and the engine agrees', async ({ app }) => {
    test.slow()
    // One entry for each example, in the order of the imported list; null marks a series that
    // diverges. A new example needs its entry here at the same place.
    const sums = ['\\frac{\\pi^{2}}{6}', null, '\\ln', '= 2', '= 1', '1.87985', null, null, '0.60489']
    await app.save('taylor', { tab: 'series', s: { cas: true } })
    await app.open('taylor')
    for (const [index, [label]] of SERIES_EXAMPLES.entries()) {
      await app.screen.getByRole('combobox').selectOption({ label })
      const sum = sums[index]
      await expect(app.screen.locator('.verdict')).toContainText(sum ? 'converge' : 'diverge')
      // The engine may answer a divergent series with the word or with infinity. The lookahead
      // skips the \infty} that closes the upper limit of the sum sign, which is there for
      // convergent series, too.
      await expect(app.screen.locator('.tg-cas')).toContainText(sum ?? /diverge|\\infty(?!})/)
    }
    const count = app.screen.getByLabel('Valor de Términos')
    // The point is read as a thousands separator: 1200 exceeds the limit, where 1.2 would not.
    await write(count, '1.200')
    await expect(count).toHaveValue('máx. 1000')
    // 3² − 9 = 0, so the term with n = 3 divides by zero.
    await write(app.screen.getByLabel('Término general'), '1/(n^2-9)')
    await expect(app.screen.getByRole('alert')).toContainText('no está definido en n = 3')
  })
})

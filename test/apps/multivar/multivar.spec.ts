/*
 * Drives the multivar app through its keypad, fields and menus, on a phone and on a desktop, and
 * compares the text of the visible pane with known results. Most tests save a state first and then
 * open the app, which starts from it. The pane is looked up afresh at each check, so the same
 * helper serves whichever tab is shown.
 */
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

const pane = (app: App) => app.screen.locator('.tg-pane:visible')

/**
 * Waits for the busy marks to go and a formula to appear before it looks for errors, as an error
 * could still arrive while work is running. The label names the example in a failure.
 */
async function settled(app: App, label: string) {
  await expect(pane(app).locator('.tg-busy, [aria-busy=true]'), label).toHaveCount(0)
  await expect(pane(app).locator('.tg-cas .katex').first(), label).toBeVisible()
  await expect(pane(app).locator('.tg-error, .katex-error'), label).toHaveCount(0)
  await expect(pane(app), label).not.toContainText(/No se (pudo|encontró|obtuvieron)|Sin decidir|no fiable/)
}

test.describe('on a phone', () => {
  test.use(PHONE)

  test('the keypad writes a function, which is kept; the sections answer', async ({ app }) => {
    await app.open('multivar')
    await app.keyIn('x^2+y^2')
    await app.press('enter')
    await expect(pane(app)).toContainText('f_{x} = 2 x')
    await pane(app).getByLabel('Punto P', { exact: true }).fill('1, 1')
    await app.press('enter')
    // The tangent plane at (1, 1): the value is 2 and both slopes are 2, so z = 2 + 2(x − 1) + 2(y
    // − 1) = 2x + 2y − 2.
    await expect(pane(app)).toContainText('z = 2x + 2y − 2')
    await pane(app).getByLabel('Incremento Δ').fill('0.1, 0.2')
    await app.press('enter')
    await expect(pane(app).getByText('Δ 0.1, 0.2')).toBeInViewport({ ratio: 1 })
    await pane(app).getByLabel('Funciones separadas por ;').press('Enter')
    await pane(app).getByRole('button', { name: 'Aplicar' }).click()
    await expect(pane(app)).toContainText('\\det J = r')
    await expect(pane(app).getByText('coincide con la sustitución directa')).toHaveCount(2)
    await app.tab('Extremos')
    await expect(pane(app)).toContainText('Máximo absoluto 3 en (2, −1), (2, 1), (−1, −1) y (−1, 1);')
    await app.tab('Derivadas')
    // Opened again with nothing saved by the test, so the function can only come from what the app
    // kept.
    await app.open('multivar')
    await expect(pane(app).getByLabel('Función f(x,y) o f(x,y,z)')).toHaveValue('x^2+y^2')
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('every example and every kind of integral has its numbers and its exact form', async ({ app }) => {
    test.slow()
    await app.save('multivar', { int: { cfg: { sph: { density: 'x^2' } } } })
    await app.open('multivar')
    // List 5 comes last because the two checks after the loop read the pane as example 5.6 leaves
    // it.
    for (const list of [2, 3, 4, 6, 5]) {
      for (let entry = 1; entry <= 6; entry++) {
        await app.press(`menu ${list} ${entry}`)
        await settled(app, `${list}.${entry}`)
      }
    }
    // The decimal and the exact form are one number: 4π/15 = 0.837758041, the integral of the
    // saved density x² over the unit ball.
    await expect(pane(app)).toContainText('0.837758041')
    await expect(pane(app)).toContainText(/M = \\frac\{4 ?\\pi\}\{15\}/)
  })

  test('an extreme that is reached all along the edge is not placed at one point', async ({ app }) => {
    await app.save('multivar', { tab: 'ext', ext: { f: 'x^2 + y^2', region: 'disk' } })
    await app.open('multivar')
    await expect(pane(app)).toContainText(
      'Máximo absoluto 4 en infinitos puntos (curvas o segmentos enteros), como (2, 0); mínimo absoluto 0 en (0, 0).',
    )
    // A constant reaches its extremes at every point, so the answer must give the one value and
    // name no maximum.
    await pane(app).getByLabel('Función f(x,y) o f(x,y,z)').fill('0x + 2')
    await app.press('enter')
    await expect(pane(app)).toContainText('f vale 2 en toda la región')
    await expect(pane(app)).not.toContainText('Máximo absoluto')
  })

  test('limits that do not fit their order are pointed out, with their region', async ({ app }) => {
    await app.save('multivar', { tab: 'int' })
    await app.open('multivar')
    await pane(app).getByRole('button', { name: 'dx dy' }).click()
    await expect(pane(app)).toContainText('y entre dos números')
    await expect(pane(app).getByLabel('Región de integración')).toBeVisible()
    await pane(app).getByLabel('y desde').fill('0')
    await pane(app).getByLabel('y hasta').fill('1')
    await pane(app).getByLabel('x desde').fill('y')
    await pane(app).getByLabel('x hasta').fill('sqrt(y)')
    await app.press('enter')
    // The region lies between x = y and x = √y for y from 0 to 1, and the expected value is 1/24.
    await expect(pane(app)).toContainText('I ≈ 0.041666')
  })

  test('each tab sends a scene that the 3D app draws', async ({ app }) => {
    test.slow()
    await app.open('multivar')
    const scenes = {
      '2 1': 4,
      '3 1': 3,
      '4 2': 4,
      '4 6': 4,
      '5 1': 2,
      '5 2': 2,
      '5 5': 2,
      '5 6': 1,
      '6 1': 1,
    }
    // The first `menu` loads an example and the second sends it to the 3D app. The count covers
    // only notes that begin with one of the four words.
    for (const [keys, count] of Object.entries(scenes)) {
      await app.press(`menu ${keys} menu 8`)
      await expect(app.screen).toHaveAttribute('data-app', 'graph3d')
      const drawn = app.screen.locator('.graph-note', { hasText: /^(Superficie|Plano|Curva|Punto)/ })
      await expect(drawn, keys).toHaveCount(count)
      // The next round's menu keys are meant for this app, so it has to be in front again.
      await app.switchTo('multivar')
    }
  })
})

/*
 * Tests the other views of a program: its trace, the table and chart of its loops, its Python and
 * the assistant that writes programs. Two tests start from an example that is found in the gallery
 * and run, and are repeated for phone and desktop. The last one carries a stored program over to
 * the Python app and runs it there.
 */
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'
import { programOf } from '../program/program.ts'

const status = (app: App) => app.screen.locator('.alg-status')

async function runExample(app: App, search: string) {
  await app.open('algorithms')
  await app.screen.getByRole('button', { name: 'Galería de ejemplos' }).click()
  await app.keyIn(search)
  // ok takes the example found by the search, and shift enter runs it, so callers begin with a
  // result and a trace.
  await app.press('ok shift enter')
}

for (const [device, options] of Object.entries({ phone: PHONE, desktop: DESKTOP })) {
  test.describe(device, () => {
    test.use(options)

    test('an example is followed through its trace, its tables and its Python, with the keypad', async ({
      app,
    }) => {
      await runExample(app, 'parabolico')
      await expect(status(app)).toContainText('4.73033905933 m')

      await app.press('var')
      // The same locator serves the trace and later the table of the loop; :visible leaves out a
      // current row in a view that is hidden.
      const current = app.screen.locator('tr[aria-current]:visible')
      await expect(current).toContainText('v := 20 m/s')
      await app.press('shift down')
      await expect(current).toContainText('y := 4.73033905933 m')
      await app.press('ok')
      await expect(current).toContainText('g := 9.8')

      await app.press('tab')
      const chart = app.screen.getByRole('img', { name: /^Gráfica de/ })
      await expect(chart).toHaveAccessibleName('Gráfica de y en m frente a la vuelta')
      // From 0 to 2.5 in steps of 0.5, both ends included, makes 6 rows. Two steps down from the
      // first is therefore 1 s.
      await expect(app.screen.getByRole('option', { selected: true }).filter({ visible: true })).toHaveText(
        /desde.*hasta.*paso.*6 filas/,
      )
      await app.press('down down')
      await expect(current).toContainText('1 s')
      await app.press('left')
      await expect(chart).toHaveAccessibleName('Gráfica de x en m frente a la vuelta')
      await app.press('ok')
      await expect(current).toHaveCount(0)
      await app.press('esc')
      await expect(app.screen.locator('.alg-row[aria-selected=true]')).toContainText('desde')

      await app.tab('Python')
      await expect(app.screen.getByLabel('El programa en Python')).toContainText(
        'for t in rango(0, 2.5, 0.5):',
      )
    })

    test('the assistant tries what is typed, asks before replacing, and is undone', async ({ app, page }) => {
      await runExample(app, 'saludo')
      await app.screen.getByRole('button', { name: 'Asistente' }).click()
      await app.press('right right right ok')
      await expect(app.screen.getByLabel('el término')).toBeFocused()
      await app.press('right') // keeps the example
      await page.keyboard.type(' + k')
      // The example's terms add up to 1.6349839 for 100, and the added k brings 1 + 2 + … + 100 =
      // 5050 more. Undo and redo then switch between the two sums.
      await expect(app.screen.getByText('Al probarlo: suma(100) = 5051.6349839')).toBeInViewport()
      await app.press('shift esc')
      await expect(app.screen.getByText('Al probarlo: suma(100) = 1.6349839')).toBeInViewport()
      await app.press('shift tab')
      await expect(app.screen.getByText('Al probarlo: suma(100) = 5051.6349839')).toBeInViewport()
      await page.keyboard.press('Control+Enter')
      await expect(app.screen.getByRole('alertdialog')).toContainText('¿Reemplazar «saluda»')
      await app.press('ok shift enter')
      await expect(status(app)).toContainText('5051.6349839')

      // This undoes the whole replacement, so «saluda» is back, but without a valid run until ok
      // in the trace runs it again.
      await app.press('shift esc')
      // The result of the other program would stand behind this one's call.
      await expect(app.screen.locator('[data-stop=test]')).toHaveText(/"Ana"\)? cambió: ejecuta otra vez/)
      await app.press('var')
      await expect(app.screen.getByText('El programa cambió después de la última ejecución')).toBeVisible()
      await app.press('ok')
      await expect(status(app)).toContainText('¡Hola, Ana!')
    })
  })
}

test('the script is copied, and runs in the Python app, with the keypad', async ({ app, page, context }) => {
  test.slow()
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  const cuerpo = [{ t: 'devolver', txt: 'det(2 * [[1, 2], [3, a]]) + 0.25' }]
  // The default a = 9 lets the program run without a test value: det [[2, 4], [6, 18]] is 36 − 24
  // = 12, and 0.25 makes it 12.25.
  await app.save('algorithms', { programs: [{ prog: { nombre: 'p', params: 'a = 9', cuerpo } }] })
  await app.open('algorithms')
  await app.tab('Python')
  await app.press('shift ans')
  await expect(app.screen.getByText('¡Copiado!')).toBeVisible()
  const script = await app.screen.getByLabel('El programa en Python').textContent()
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(script)

  await app.press('menu 1')
  const program = programOf(app)
  await expect(program.editor).toContainText('import numpy as np')
  await program.run()
  // Floating-point elimination may end just below the exact value, so 12.2499… is accepted as
  // well.
  await program.says(/12\.2(5|499)/)
})

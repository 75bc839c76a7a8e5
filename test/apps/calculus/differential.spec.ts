/*
 * Tests the calculus lab's tabs for functions, limits and derivatives on a desktop and with a
 * phone's keypad. A helper gives each test the locators of the open tool and a function that fills
 * in fields and computes; some tests save a record before opening the app, to start at a certain
 * tool. Two kinds of output are told apart: a live line, which follows the inputs at once, and the
 * worked-out result. One round goes through every example, the other tests look at single rules.
 */
import { DESKTOP, expect, PHONE, test } from '../../app.ts'
import { labOf } from './lab.ts'

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  for (const tab of ['Funciones', 'Límites', 'Derivadas']) {
    test(`every example of ${tab} gives an answer with steps and a drawing`, async ({ app }) => {
      // One test goes through all tools and examples of its tab, so it gets five minutes.
      test.setTimeout(300_000)
      await app.open('calculus')
      await app.tab(tab)
      const { pane, chooser, examples, settled, toolIds, result } = labOf(app)
      // Waits until the answer has settled, since the counts and texts below are read only once.
      // The checks are soft: a failing example is reported under its name and the round goes on.
      async function expectAnswer(name: string) {
        await settled()
        expect.soft(await pane.locator('[role=alert], .katex-error').allTextContents(), name).toEqual([])
        await expect.soft(pane.locator('canvas').first(), name).toBeVisible()
        expect.soft(await pane.locator('.steps > li, tbody tr').count(), name).toBeGreaterThan(1)
        // The tools whose name begins with newton are exempt from having exactly one result.
        if (!name.startsWith('newton')) await expect.soft(result, name).toHaveCount(1)
      }
      for (const tool of await toolIds()) {
        await chooser.selectOption(tool)
        await pane.locator('.btn.primary').click()
        await expectAnswer(tool)
        for (const example of await examples.all()) {
          await example.click()
          await expectAnswer(`${tool}: ${await example.textContent()}`)
        }
        const problems = pane.getByRole('combobox', { name: 'Plantilla de optimización' })
        // A tool without this list has 0 options, so the loop does nothing there.
        for (let index = 0; index < (await problems.locator('option').count()); index++) {
          await problems.selectOption({ index })
          await expectAnswer(`problem ${index}`)
        }
      }
    })
  }

  test('an answer begins with its question as it was read, until the next answer comes', async ({ app }) => {
    await app.open('calculus')
    await app.tab('Derivadas')
    const { pane, field, compute } = labOf(app)
    const question = pane.locator('.asked annotation')
    await compute({ 'f(x) =': 'x e^-2x' })
    await expect(question).toContainText('e^{-2x}')
    // Filling in alone computes nothing: the answer on show still belongs to the old question, so
    // that one stays above it.
    await field('f(x) =').fill('1/2x')
    await expect(question).toContainText('e^{-2x}')
    // Computes with the fields as they are. 1/2x is read as one half times x, and the question
    // shows this reading.
    await compute({})
    await expect(question).toContainText('\\frac{1}{2}x')
    // An unfinished power cannot be read, so the old answer goes together with its question.
    await compute({ 'f(x) =': 'x^' })
    await expect(question).toHaveCount(0)
  })

  test('a curve fades while another formula is refused', async ({ app }) => {
    await app.open('calculus')
    const { pane, chooser, field } = labOf(app)
    for (const [tab, tool] of [
      ['Derivadas', 'tangent'],
      ['Derivadas', 'newton'],
      ['Integrales', 'riemann'],
      ['Integrales', 'numint'],
    ] as const) {
      await app.tab(tab)
      await chooser.selectOption(tool)
      // The a has no value, so the first formula is refused and the old curve stays, but dimmed.
      // The second one is accepted and must bring back full opacity.
      for (const [formula, opacity] of [
        ['x + a', '0.35'],
        ['x^2', '1'],
      ] as const) {
        await field('f(x) =').fill(formula)
        await field('f(x) =').press('Enter')
        await expect(pane.locator('canvas').filter({ visible: true }), tool).toHaveCSS('opacity', opacity)
      }
    }
  })

  test('the tangent follows a drag, and is worked out exactly where it is let go', async ({ app, page }) => {
    // Must be saved before the app is opened, which reads the record then.
    await app.save('calculus', { tab: 'dv', dvTool: 'tangent', tangent: { expr: 'sin(x)/1000', x0: '0' } })
    await app.open('calculus')
    const { pane, field, live, result, compute, settled } = labOf(app)
    await settled()
    // The curve is all but the x axis, and the view is centred on the point.
    const box = (await pane.locator('canvas').boundingBox())!
    await page.mouse.move(box.x + box.width / 2, box.y + box.height / 2)
    await page.mouse.down()
    await page.mouse.move(box.x + 0.7 * box.width, box.y + box.height / 2, { steps: 4 })
    // Falling and concave downward means that the sine's point lies between pi/2 and pi. While the
    // button is held only the live line follows; the exact result is absent until it is let go.
    await expect(live).toContainText('f decrece en x₀ · cóncava hacia abajo')
    await expect(result).toHaveCount(0)
    await page.mouse.up()
    await expect(result).toContainText('Tangente')
    expect(Number(await field('x₀ =').inputValue())).toBeGreaterThan(2)

    await compute({ 'f(x) =': 'sen x', 'x₀ =': 'pi/2' })
    await expect(live).toContainText('tangente horizontal (punto crítico)')
    await expect(result).toContainText('x = \\frac{\\pi}{2}')
    // log is the decimal logarithm: its slope at 10 is 1/(10·ln 10) = 0.0434294.
    await compute({ 'f(x) =': 'log(x)', 'x₀ =': '10' })
    await expect(live).toContainText('0.0434294')
    await expect(result).toContainText('\\ln 10')

    // A point that was moved shows no decimal mark of its user: 1,125 stays what it was.
    await compute({ 'f(x) =': '1,125x^2', 'x₀ =': '1' })
    // The key moves the point from 1 to 1.1, where the slope is 2·1.125·1.1 = 2.475. Read as a
    // list or as 1125, the coefficient would give another number.
    await app.press('right')
    await compute({})
    await expect(live).toContainText('2.475')
  })

  test('problems are refused, or answered alike by numbers and by algebra', async ({ app }) => {
    await app.save('calculus', { tab: 'dv', dvTool: 'optim' })
    await app.open('calculus')
    const { pane, chooser, field, live, result, compute } = labOf(app)
    // The numbers fit a sheet of 30 × 20: 30 - 2·3.92375 = 22.1525 and 20 - 2·3.92375 = 12.1525.
    await expect(live).toContainText('Corte x ≈ 3.92375; caja de 22.1525 × 12.1525 × 3.92375')
    await compute({ 'largo L': '-3' })
    await expect(pane.getByRole('alert')).toHaveText('«largo L» debe ser un número positivo.')
    await expect(field('largo L')).toHaveAttribute('aria-invalid', 'true')

    const problems = pane.getByRole('combobox', { name: 'Plantilla de optimización' })
    await problems.selectOption('distancia')
    await compute({ 'punto y': '200' })
    await expect(live).toContainText('14.1244')
    await expect(result).toContainText('14.1244')
    await problems.selectOption('libre')
    // The function grows without bound near 1, inside the interval, so neither way of solving may
    // name a maximum.
    await compute({ 'f(x) =': '1/(x-1)^2', b: '3' })
    await expect(live).toContainText('no está acotada')
    await expect(result).toContainText('no está acotada')

    await chooser.selectOption('kin')
    await compute({ 's(t) =': '5t', 't₁': '2,5' })
    await expect(live).toContainText('Avanza (v > 0), sin aceleración (a = 0).')
    await expect(result).toContainText('12.5')
    // t₁ is still 2.5, so the two times are equal; an interval of length 0 is refused too.
    await compute({ 't₀': '2,5' })
    await expect(pane.getByRole('alert')).toHaveText('Se necesita t₀ < t₁.')
  })

  test('inputs, boxes and the open tool come back; a broken record does no harm', async ({ app, page }) => {
    // Each part is wrong in its own way: a number for the tab, an unknown tool, a formula that is
    // no text, and null for a tool. The app must open with its defaults.
    await app.save('calculus', { tab: 7, fnTool: 'gone', analyze: { expr: 5 }, newton: null })
    await app.open('calculus')
    const { pane, chooser, field, result, compute } = labOf(app)
    await expect(field('f(x) =')).toHaveValue('x^3-3x')
    // The slope of x^(2/3) has no value at 0, yet the minimum is there: it has to be found as a
    // cusp and not as a zero of the derivative.
    await compute({ 'f(x) =': 'x^(2/3)', a: '-1', b: '8' })
    await expect(pane.getByRole('heading', { name: 'Mínimo en una cúspide' })).toBeVisible()
    await expect(pane.locator('.legend')).toHaveText('f')
    await pane.getByRole('checkbox', { name: "f'", exact: true }).check()
    // The labels are read without a gap, so f and f' give ff'.
    await expect(pane.locator('.legend')).toHaveText("ff'")
    await app.tab('Límites')
    await chooser.selectOption('lateral')
    await compute({ 'f(x) =': '1/x^2' })
    await expect(pane).toContainText('el límite es infinito, no un número')

    await page.reload()
    await app.open('calculus')
    // The app opens at the tool used last, on the limits tab. The function entered on the other
    // tab must have been kept separately, as the result below shows.
    await expect(field('f(x) =')).toHaveValue('1/x^2')
    await app.tab('Funciones')
    await compute({})
    await expect(result).toContainText('x^{\\frac{2}{3}}')
    await expect(pane.locator('.legend')).toHaveText("ff'")
  })
})

test.describe('on a phone', () => {
  test.use(PHONE)

  test('the keypad alone chooses tools, writes, computes and steps', async ({ app }) => {
    await app.open('calculus')
    const { chooser, field, live, result, settled } = labOf(app)
    await app.press('tab')
    // Typed behind the example without replacing it. The fraction reduces to x+2, so the doubled
    // limit at 2 is 8.
    await app.keyIn('*2')
    await expect(field('f(x) =')).toHaveValue('(x^2-4)/(x-2)*2')
    await app.press('enter')
    await settled()
    await expect(result).toContainText('= 8')
    await expect(result.locator('xpath=ancestor::*[@class="result"]')).toBeInViewport()
    // After an answer, down reads on; after esc it goes to the next tool.
    await app.press('down')
    await expect(chooser).toHaveValue('limit')
    await app.press('esc tab up')
    await expect(chooser).toHaveValue('newton')
    await expect(live).toContainText('2.09455148154')
    // In this tool the arrow steps through the iterations: one press goes from the last, the
    // fifth, back to the fourth.
    await app.press('left')
    await expect(live).toContainText('Paso 4 de 5 · Convergió.')
    // Here the same arrow moves the point instead. The field and the exact result must agree on
    // where the five presses have brought it.
    await app.press('menu 3 2 left left left left left')
    await expect(field('x₀ =')).toHaveValue('1')
    await expect(result).toContainText('y = -2')
  })
})

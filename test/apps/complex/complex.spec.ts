/*
 * Takes the complex app through its tabs, on a desktop with mouse and keyboard and on a phone with
 * the keypad. Answers are read from the LaTeX annotations of the visible tab, since hidden tabs
 * may hold formulas too. Several tests carry state from one tab to another: the numbers of the
 * Argand plane serve as variables in the calculator, and the angle unit changes answers already
 * given. Calculations are sent without waiting, so the expectations do the waiting.
 */
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

/** The LaTeX of the formulas inside something of the open tab. */
const formulas = (app: App, selector = '') =>
  app.screen.locator(`[role=tabpanel]:visible ${selector} annotation`)
const answer = (app: App) => formulas(app, '.exact')
const field = (app: App, name: string) => app.screen.getByLabel(name, { exact: true })

/**
 * Returns as soon as Enter is pressed. Two calls in a row therefore send the second line while the
 * first may still be unanswered.
 */
async function calculate(app: App, text: string) {
  await app.press('esc')
  await expect(app.screen.locator('math-field')).toBeFocused()
  await app.page.keyboard.type(text)
  await app.page.keyboard.press('Enter')
}

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('numbers are shown in their forms, and equations solved in ℂ', async ({ app }) => {
    await app.open('complex')
    await expect(app.screen.getByTitle('Usar este ejemplo')).toHaveCount(8)
    await calculate(app, '1/(2+3i)')
    // Multiplying by the conjugate gives (2-3i)/(4+9).
    await expect(answer(app)).toHaveText(/\\frac\{2\}\{13\}-\\frac\{3\}\{13\}i$/)
    await expect(app.screen.getByText('División por el conjugado')).toBeVisible()
    await calculate(app, 'z1*z2')
    // The numbers of the Argand plane are not known here until its tab has been opened, which
    // happens further down.
    await expect(app.screen.getByRole('alert')).toHaveText('Variable no definida: «z1». Disponibles: ans.')
    await calculate(app, 'z^2+2iz-1=0')
    // Its answer is still to come.
    await app.page.keyboard.type('5')
    // Recalling the line before its answer arrives must not lose the answer. It is (z+i)^2 = 0, so
    // -i is the only root.
    await app.page.keyboard.press('ArrowUp')
    await expect(app.screen.locator('math-field')).toHaveJSProperty('value', 'z^{2}+2iz-1=0')
    await expect(answer(app)).toHaveText(/z = - ?i$/)
    await expect(app.screen.getByText('Teorema fundamental')).toBeVisible()

    await app.tab('Argand')
    await app.tab('Calcular')
    await calculate(app, 'z*z1=z2')
    // With z1 = 2+i and z2 = 1+2i, the quotient is (1+2i)(2-i)/5 = (4+3i)/5.
    await expect(answer(app)).toHaveText(/\\frac\{4\}\{5\} \+ \\frac\{3 i\}\{5\}$/)
    await calculate(app, 'z1+2∠90')
    await expect(app.screen.getByText('Con z1 = 2+i.')).toBeVisible()
    await app.tab('Argand')
    await field(app, 'Valor de z1').fill('7')
    await app.page.keyboard.press('Enter')
    await app.page.locator('.statusbar').getByText('DEG').click()
    await app.tab('Calcular')
    // The last line is computed again with what changed meanwhile: z1 is now 7, and 90 is now in
    // degrees, so 2∠90 is 2i.
    await expect(answer(app), 'the line as it is now').toHaveText('\\displaystyle 7+2i')
    await app.press('up up up up up enter')
    await expect(answer(app)).toHaveText(/\\frac\{2\}\{13\}/)
    await expect(app.screen.getByTitle('Volver a usar')).toHaveCount(4)

    await calculate(app, 'z^3=8')
    await calculate(app, '1+i')
    // The equation was followed at once by another line, yet its answer must still arrive at its
    // own place in the history.
    await expect(formulas(app, '.cx-history li:nth-child(2)'), 'overtaken').toHaveText(/^z\^\{3\}=8.*z = 2/)
    await app.press('up')
    await expect(app.screen.locator('math-field')).toHaveJSProperty('value', 'z^{3}=8')

    await calculate(app, 'z^5+e^z=7')
    await expect(app.screen.getByRole('alert')).toContainText('despejar')
    await expect(formulas(app, '.cx-history li:first-child'), 'refused').toHaveText(/^z\^\{5\}/)
  })

  test('a number is dragged, typed and moved by keys, in the angle unit of the moment', async ({
    app,
    page,
  }) => {
    await app.open('complex')
    await app.tab('Argand')
    // The sum of 2+i and 1+2i, with modulus √18 = 3√2.
    await expect(formulas(app, '.tg-out')).toHaveText('= 3+3i = 3\\sqrt{2}\\angle \\frac{\\pi}{4}')
    const box = (await app.screen.getByRole('img', { name: 'Plano de Argand' }).boundingBox())!
    await app.press('menu 4')
    // Turns a complex number into a point on the screen. The plane is 8 units wide, and the width
    // scales both axes, so a unit is equally long in each. The y axis is reversed because screen
    // coordinates grow downwards.
    const at = (x: number, y: number) =>
      [box.x + (0.5 + x / 8) * box.width, box.y + box.height / 2 - (y / 8) * box.width] as const
    await page.mouse.move(...at(2, 1))
    await page.mouse.down()
    await page.mouse.move(...at(-1, 1), { steps: 3 })
    await page.mouse.up()
    // The pixels of the mouse do not hit -1 exactly, so a hundredth either way is accepted.
    await expect(field(app, 'Valor de z1')).toHaveValue(/^-(1|0\.99|1\.01)\+/)
    await expect(formulas(app, '.tg-out')).toHaveText(/3i = .*\\angle/)

    await field(app, 'Valor de z1').fill('1,5+2i')
    await page.keyboard.press('Enter')
    await expect(field(app, 'Valor de z1')).toBeFocused()
    await expect(formulas(app, '.tg-out')).toHaveText(/^= 2\.5\+4i/)
    await app.press('esc enter left')
    // The arrow now moves z2 and not z1: its real part falls below 1, while the 2i stays.
    await expect(field(app, 'Valor de z2')).toHaveValue(/^0\.\d+\+2i$/)
    await page.locator('.statusbar').getByText('DEG').click()
    await expect(formulas(app, '.tg-out')).toHaveText(/\\circ/)
  })

  test('the next matrix is asked for what the last one was', async ({ app }) => {
    await app.open('complex')
    await app.tab('Matrices')
    await app.screen.getByRole('button', { name: 'det A' }).click()
    await expect(formulas(app).first()).toHaveText(/^\\det A/)
    await field(app, 'A fila 1 columna 1').fill('5')
    // Enter in a cell of A repeats the last question, the determinant, while Enter in a cell of b
    // asks for the solution of the system.
    await app.page.keyboard.press('Enter')
    await expect(formulas(app).first()).toHaveText(/^\\det A/)
    await field(app, 'b fila 1').fill('5')
    await app.page.keyboard.press('Enter')
    await expect(formulas(app).first()).toHaveText(/^A\\mathbf\{x\}/)
  })

  test('a function is coloured, and a wrong one leaves the plane empty', async ({ app, page }) => {
    const redRightOfOrigin = () =>
      field(app, 'Plano z').evaluate((canvas: HTMLCanvasElement) => {
        // Reads a single pixel right of the centre and a little above the middle line. An empty
        // canvas gives zeros, which count as not red.
        const [red, green] = canvas
          .getContext('2d')!
          .getImageData(canvas.width * 0.72, canvas.height / 2 - 9, 1, 1).data
        return red! - green! > 100
      })
    await app.open('complex')
    await app.tab('Dominio')
    await app.press('menu 3 1')
    await expect.poll(redRightOfOrigin).toBe(true)
    await expect(app.screen.locator('[aria-busy=true]')).toHaveCount(0)
    // Asked again once the plane is no longer busy, so the finished picture must agree with the
    // first one.
    expect(await redRightOfOrigin()).toBe(true)
    await field(app, 'f(z)').fill('w')
    await page.keyboard.press('Enter')
    await expect(page.locator('.toast')).toHaveText('Variable no definida: «w». Usa z.')
    await expect.poll(redRightOfOrigin).toBe(false)
  })
})

test.describe('with the keypad of a phone', () => {
  test.use(PHONE)

  test('every tab can be worked, and is found again after a reload', async ({ app }) => {
    await app.open('complex')
    await expect(app.screen.locator('math-field')).toBeFocused()
    await app.keyIn('(1,5+i)*2')
    await app.press('enter')
    await expect(answer(app)).toHaveText(/ 3\+2i$/)
    // The operator continues from the last answer: 3+2i plus 5.
    await app.press('+ 5 enter')
    await expect(answer(app)).toHaveText(/ 8\+2i$/)

    await app.press('tab tab del')
    await app.keyIn('16∠0')
    await app.press('enter up')
    // One of the fourth roots of 16, a quarter turn on from 2.
    await expect(formulas(app, '.tg-out').nth(2)).toHaveText('w_{1} = 2i = 2\\angle \\frac{\\pi}{2}')

    await app.press('tab tab menu 7 2')
    await app.keyIn('2')
    // Down goes through the row of A and its b before the next row, so the first 4 belongs to b. A
    // has the rows 2, 1-i and 1+i, 3.
    for (const text of ['1-i', '4', '1+i', '3']) {
      await app.press('down')
      await app.keyIn(text)
    }
    await app.press('menu 6')
    // The trace is 5 and the determinant 6-2 = 4, so the eigenvalues are 1 and 4, accepted in
    // either order.
    await expect(answer(app)).toHaveText(/1.*4|4.*1/)
    await expect(app.screen.locator('.exact:visible')).toBeInViewport()

    await app.press('tab')
    await app.keyIn('47,5')
    await app.press('enter')
    await expect(formulas(app).first()).toHaveText(/^Z \\approx 47\.5-161\.23i/)
    await expect(app.screen.locator('.math:visible').first()).toBeInViewport()

    // Opening the app again stands for the reload: the open tab and what was typed in the others
    // must have been kept.
    await app.open('complex')
    await expect(field(app, 'R')).toHaveValue('47,5')
    await app.press('shift tab')
    await expect(field(app, 'A fila 1 columna 2')).toHaveValue('1-i')
    // Two steps on from the matrices lead past the last tab to the first, where both calculations
    // are in the history.
    await app.press('tab tab')
    await expect(app.screen.getByTitle('Volver a usar')).toHaveCount(2)
  })

  test('a number that is typed after «=» begins another line, and an operator goes on from the last', async ({
    app,
  }) => {
    await app.open('complex')
    const line = app.screen.locator('math-field')
    const equals = app.screen.getByRole('button', { name: '=', exact: true })
    await app.press('7 + 5')
    // The rounds build on each other. After «=», an operator or a deletion goes on with the line,
    // so 7+5+1 becomes 7+5+2, but a digit replaces it.
    for (const [keys, value] of [
      ['+ 1', '7+5+1'],
      ['del 2', '7+5+2'],
      ['3', '3'],
    ] as const) {
      await equals.click()
      await app.press(keys)
      await expect(line).toHaveJSProperty('value', value)
    }
    // The line that it took the place of comes back.
    await app.press('shift esc')
    await expect(line).toHaveJSProperty('value', '7+5+2')
  })

  test('resonance without a resistance is said', async ({ app }) => {
    // The frequency is 1/(2π), so with L = C = 1 both reactances are 1 and cancel. Without a
    // resistance the impedance is zero, and a message stands in place of the formulas.
    await app.save('complex', { tab: 'ac', ac: { R: '0', L: '1', C: '1', f: '0.15915494309189535' } })
    await app.open('complex')
    await expect(app.screen.getByText('Resonancia sin resistencia')).toBeAttached()
    await expect(formulas(app)).toHaveCount(0)
  })
})

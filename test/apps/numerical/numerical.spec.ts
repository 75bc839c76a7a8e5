/*
 * Checks the numerical app by what a user reads in its answer panel. The helpers find the visible
 * answer, find a field by its exact label, and run a method with some fields changed. Fields that
 * a test does not name keep their earlier text, so within a test the order of the computations
 * matters. Several checks wait for a text that the previous answer did not have, which keeps them
 * from passing on an old result.
 */
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

const answer = (app: App) => app.screen.locator('.beside-answer').filter({ visible: true })
/**
 * The label picks the wrapper and `:visible` the input in it, so a hidden input under the same
 * label is passed over.
 */
const field = (app: App, label: string) =>
  app.screen
    .locator('.nx-field', { has: app.page.getByText(label, { exact: true }) })
    .locator('.nx-in:visible')

/**
 * The method is chosen first, so the fields are looked up in the form as that method leaves it. An
 * empty `fields` changes the method alone.
 */
async function compute(app: App, method: string, fields: Record<string, string>) {
  await field(app, 'Método').selectOption(method)
  for (const [label, text] of Object.entries(fields)) await field(app, label).fill(text)
  await app.screen.getByRole('button', { name: /\(enter\)/ }).click()
}

test.describe('on a phone', () => {
  test.use(PHONE)

  test('the keypad alone writes a function, chooses a method and replays it', async ({ app }) => {
    await app.save('numerical', { roots: { f: '' } })
    await app.open('numerical')
    await app.keyIn('x^2-7')
    await app.press('enter')
    await expect(answer(app)).toContainText('2.64575131106459')
    await app.press('menu 2 1')
    // The label and its value are separate elements, so their texts join without a space.
    await expect(answer(app)).toContainText('Iteraciones27')
    // The nine downs lead to the control of the iterations, and left takes one away: 27 becomes
    // 26.
    await app.press('down down down down down down down down down left')
    await expect(app.screen.getByRole('textbox', { name: 'Valor de Iteraciones' })).toHaveValue('26')
    await app.screen.getByRole('textbox', { name: 'Valor de Iteraciones' }).click()
    await app.press('3 enter')
    await expect(app.screen.getByRole('slider')).toHaveValue('3')
    await app.open('numerical')
    await expect(field(app, 'Método')).toHaveValue('bisection')
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('every example gives its result', async ({ app }) => {
    await app.open('numerical')
    // The place of a result in its list, counted from 1, is the number of the example in menu 3.
    for (const [tab, results] of Object.entries({
      Raíces: ['2.09455148154233', '0.7390851', '0.6190612', 'No convergió: Máximo de iteraciones'],
      Sistemas: ['x1 = 2 x2 = 3 x3 = −1', 'x1 = 1 x2 = 2 x3 = 3', 'x1 ≈ 1', 'y ≈ 0.5176380'],
      Interpolación: ['Fenómeno de Runge', '0.02197', '-\\frac{1}{2}x^{4}', 'grado 3'],
      'Deriv./Integ.': ['22.16716', '3.13898849', 'Se alcanzó', '0.666666'],
      EDO: ['y(1) ≈ 2.59374246', 'y(2) ≈ 5.305363', 'y(10) ≈ −0.8095049', 'x(10) ≈ 1.026'],
    })) {
      await app.tab(tab)
      for (const [at, result] of results.entries()) {
        // A soft check notes a wrong result and goes on, so one run reports every example that
        // fails.
        await app.press(`menu 3 ${at + 1}`)
        await expect.soft(answer(app), `${tab} ${at + 1}`).toContainText(result)
      }
    }
  })

  test('points that were copied as two columns fill both lists', async ({ app, page }) => {
    await app.open('numerical')
    await app.tab('Interpolación')
    await field(app, 'Nodos xᵢ').click()
    await page.evaluate(() => {
      const clipboardData = new DataTransfer()
      // The text has a heading row, tabs between the columns and decimal commas. The points (0.5,
      // 1) and (1.5, 3) lie on p(x) = 2x.
      clipboardData.setData('text/plain', 'x\ty\n0,5\t1\n1,5\t3\n')
      const paste = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true })
      // The event goes to the field that was clicked, and bubbles so that a listener on a parent
      // gets it too.
      document.activeElement!.dispatchEvent(paste)
    })
    await page.keyboard.press('Enter')
    await expect(field(app, 'Valores yᵢ')).toHaveValue('1; 3')
    await expect(answer(app)).toContainText('p(x) = 2x')
  })

  test('the slider replays every root method', async ({ app }) => {
    await app.open('numerical')
    const picture = () =>
      app.screen.locator('canvas:visible').evaluate((el: HTMLCanvasElement) => el.toDataURL())
    for (const method of [
      'bisection',
      'falsePosition',
      'brent',
      'fixedPoint',
      'newton',
      'secant',
      'muller',
    ]) {
      await field(app, 'Método').selectOption(method)
      // The slider is moved only once this method has its answer; all seven look for the same
      // root.
      await expect(answer(app)).toContainText('2.0945514')
      const pictures = new Set<string>()
      for (const shown of ['0', '1', '2']) {
        await app.screen.getByRole('slider').fill(shown)
        pictures.add(await picture())
      }
      // A set drops equal pictures, so a size of 3 means that steps 0, 1 and 2 were all drawn
      // differently.
      expect(pictures.size, method).toBe(3)
    }
  })

  test('a fixed point needs g alone, which may stand in its equation', async ({ app }) => {
    await app.open('numerical')
    for (const [g, root] of [
      ['x = cos(x)', '0.7390851'],
      ['e^-x = x', '0.5671432'],
    ] as const) {
      // f is emptied so that g alone must do. The bare x may stand on either side of the equation:
      // e^-0.5671432 ≈ 0.5671432.
      await compute(app, 'fixedPoint', { 'f(x) =': '', 'g(x) = (x = g(x))': g, 'x₀': '1' })
      await expect(answer(app)).toContainText(root)
    }
    // The example brings back an f, and only g is replaced after it. At 0.739 that f is about −6,
    // so the fixed point is no root and the answer has to say so.
    await app.press('menu 3 1')
    await compute(app, 'fixedPoint', { 'g(x) = (x = g(x))': 'cos(x)' })
    await expect(answer(app)).toContainText('Punto fijo de g0.7390851')
    await expect(answer(app)).toContainText(
      'Solo cuenta g: su punto fijo no es una raíz de f(x) = x^3 - 2x - 5.',
    )
  })

  test('the unknowns are what the equations name so', async ({ app }) => {
    await app.open('numerical')
    // Here e is Euler's number and x the unknown, so x = e/2 ≈ 1.359140914.
    await compute(app, 'newton', { 'f(x) =': 'e = 2x', 'x₀': '1' })
    await expect(answer(app)).toContainText('1.359140914')
    await app.tab('Sistemas')
    // In the first system e is an unknown: 3e + e = 48 gives e = 12 and p = 36. Names of two
    // letters are shown with a subscript.
    for (const [equations, solution] of [
      ['p = 3e; p + e = 48', 'e ≈ 12 p ≈ 36'],
      ['RA + RB = 10; RA - RB = 2', 'R_A ≈ 6 R_B ≈ 4'],
    ] as const) {
      await compute(app, 'newton', {
        'Ecuaciones (separadas por «;» o en líneas)': equations,
        'Punto inicial': '1 1',
      })
      await expect(answer(app)).toContainText(solution)
    }
    await app.tab('EDO')
    await compute(app, 'rk4', {
      'y′ = f(t, y) (en un sistema, separadas por «;»)': 'dθ/dt = -2θ',
      Incógnitas: 'θ',
    })
    await expect(answer(app)).toContainText('θ(2) ≈ 0.0091')
  })

  test('a number that is no answer is not shown as one', async ({ app }) => {
    await app.open('numerical')
    await app.tab('Deriv./Integ.')
    // Four subintervals of [−1, 1] have the width 0.5, so the nodes are −1, −0.5, 0, 0.5 and 1,
    // and 1/x fails at the middle one.
    await compute(app, 'trap', { 'f(x) =': '1/x', a: '-1', b: '1', Subintervalos: '4' })
    await expect(answer(app)).toContainText('b 1 · Subintervalos 4f no está definida en el nodo x = 0.')
    await compute(app, 'gauss', {})
    await expect(answer(app)).toContainText('La integral diverge')
    await compute(app, 'adapt', { 'f(x) =': '10^9 e^x' }) // doubles of that size are further apart than 1e-8
    await expect(answer(app)).toContainText('No se alcanzó la tolerancia')
    await compute(app, 'adapt', { 'f(x) =': '√x', a: '0', b: '1', Tolerancia: '0,001' }) // its error is 0.003
    // The previous answer had the same message about the tolerance, so the new function is awaited
    // first.
    await expect(answer(app)).toContainText('√x')
    await expect(answer(app)).toContainText('No se alcanzó la tolerancia')
    await compute(app, 'adapt', { Tolerancia: '0,0001' })
    // The capital S matters: the comparison heeds case, so "No se alcanzó" would not match.
    await expect(answer(app)).toContainText('Se alcanzó la tolerancia')
    // The slopes on the two sides of 0 are −1 and 1, so a symmetric difference gives 0 where no
    // derivative exists.
    await compute(app, 'diff', { 'f(x) =': 'abs(x)', 'En x =': '0' })
    await expect(answer(app)).toContainText('Puede que f′(0) no exista')
    for (const [x, opacity] of [
      ['0', '1'], // the same text once more
      ['1', '0.35'],
    ] as const) {
      await field(app, 'En x =').fill(x)
      await field(app, 'f(x) =').focus()
      // The answer fades when a field no longer holds what was computed. Writing 0 again leaves it
      // at full opacity; 1 dims it, as nothing is computed anew.
      await expect(answer(app).locator('.num-out')).toHaveCSS('opacity', opacity)
    }
    await app.tab('EDO')
    const equation = 'y′ = f(t, y) (en un sistema, separadas por «;»)'
    await compute(app, 'rk4', {
      [equation]: '1/(x-1)',
      'Valores iniciales': '1,5',
      'Paso h': '0,3',
      tf: '2,1',
    })
    await expect(answer(app)).toContainText('no llega hasta el final')
    // The step 0.3 remains from the run before, so Euler multiplies y by 1 − 50 · 0.3 = −14 at
    // each step and grows, while the true solution decays.
    await compute(app, 'euler', { [equation]: '-50y' })
    await expect(answer(app)).toContainText('El error es tan grande como la solución')
    await compute(app, 'rk4', { 'Paso h': '1e-5', tf: '2' })
    // 2 / 1e-5 = 200 000 steps, and the starting point adds one row.
    await app.screen.getByRole('button', { name: 'Ver las 200001 filas' }).click()
    // Only a small part of the rows may be in the page at once, whatever the length of the table.
    expect(await app.screen.locator('tr').count()).toBeLessThan(300)
  })
})

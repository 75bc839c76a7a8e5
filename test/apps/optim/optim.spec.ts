/*
 * Drives the optimization page from a model or an example to its tables, graph, tree and dual, and
 * compares each with results that can be worked out by hand. A model is written on one tab and
 * read on the others, so most checks write or load first and then change tab. Records stored with
 * app.save have to be there before the page is opened. The phone tests use the keypad and the
 * focus, the desktop ones go through the models and the wording of their results.
 */
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

const pane = (app: App) => app.screen.getByRole('tabpanel')
/**
 * A label matches by a part of its text, so 'Modelo (max/min' needs no closing bracket. The filter
 * leaves out fields that are not shown.
 */
const field = (app: App, label: string) => pane(app).getByLabel(label).filter({ visible: true })

/**
 * Ends on the model's own tab, so a caller has to open the tab whose result it wants. No Enter is
 * pressed: the model counts as soon as it is filled in.
 */
async function write(app: App, model: string) {
  await app.tab('Modelo')
  await field(app, 'Modelo (max/min').fill(model)
}

test.describe('on a phone', () => {
  test.use(PHONE)

  test('the keypad alone loads an example and steps through its tables', async ({ app }) => {
    await app.open('optim')
    await app.press('down down right right right')
    // The arrows only go through the names: one's own model stays until Enter.
    await expect(field(app, 'Modelo (max/min')).toHaveValue(/3x \+ 5y/)
    await app.press('enter')
    await expect(field(app, 'Modelo (max/min')).toHaveValue(/3x1 \+ x2 = 3/)
    // The first Enter loaded the example, this one solves it.
    await app.press('enter')
    await expect(pane(app)).toContainText('z* = 17/5')
    await app.press('up right') // the answer stands under the controls
    await expect(pane(app)).toContainText('Tabla 1 de 4')
    await app.press('enter')
    await expect(pane(app)).toContainText('Tabla 2 de 4')
    // This switches the numbers to decimals and must not move the step: table 2 stays in view with
    // 0.33333333 in it.
    await app.press('menu 3')
    await expect(pane(app)).toContainText('Tabla 2 de 4')
    await expect(pane(app)).toContainText('0.33333333')
    await app.press('menu 4')
    await expect(pane(app)).toContainText('z* = 17/5')
  })

  test('the keypad alone writes a model and moves its level line', async ({ app }) => {
    await app.save('optim', { model: { text: '' } })
    await app.open('optim')
    await app.keyIn('min x')
    await app.press('enter')
    // Read as x − y ≥ 4, which takes one surplus and one artificial variable. The least x is 4, at
    // y = 0, so the level line starts at 4 and an arrow to the left takes it just below.
    await app.keyIn('4<=x-y')
    await expect(pane(app)).toContainText('excesos: 1 · artificiales: 1')
    await app.press('tab')
    await expect(pane(app)).toContainText('1·x + 0·y = 4')
    await app.press('down left')
    await expect(pane(app)).toContainText(/1·x \+ 0·y = 3\.\d/)
  })

  test('a tree without end stops at its limit, scrolls, and gives its nodes to the keyboard', async ({
    app,
  }) => {
    // The left side is even for integers and the right side is 1, so no integer solution exists,
    // yet the relaxation always finds another fractional point on the line. Only the limit of
    // nodes ends the search.
    await app.save('optim', { tab: 'integer', model: { text: 'min z = x + y; 2x - 2y = 1; entera x, y' } })
    await app.open('optim')
    await expect(pane(app)).toContainText('Se alcanzó el límite de nodos sin solución entera.')
    const tree = pane(app).getByRole('group', { name: /Árbol/ })
    // The tree is wider than its own box while the box is narrower than the phone, so the tree
    // scrolls by itself.
    expect(await tree.evaluate((el) => el.scrollWidth > el.clientWidth && el.clientWidth < 360)).toBe(true)
    await tree.getByRole('button', { name: /^Nodo 0:/ }).focus()
    // The root has its optimum at x = 1/2, y = 0, hence the branches x ≤ 0 and x ≥ 1. Tab goes
    // from node to node, and both Enter keys, of the keyboard and of the keypad, open one.
    await app.page.keyboard.press('Tab')
    await app.page.keyboard.press('Enter')
    await expect(pane(app)).toContainText('Nodo P1Restricciones añadidas: x ≤ 0')
    await app.page.keyboard.press('Tab')
    await app.press('enter')
    await expect(pane(app)).toContainText('Nodo P2Restricciones añadidas: x ≥ 1')
    await app.tab('Simplex')
    await app.press('right')
    expect(
      await pane(app)
        .locator('.table-scroll')
        .first()
        .evaluate((el) => el.scrollLeft),
    ).toBeGreaterThan(0)
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('every model gives its result', async ({ app }) => {
    await app.open('optim')
    // The rows follow the order of the list: row 0 loads option 1, since option 0 is no example.
    for (const [at, [tab, result]] of [
      ['Dual/Sens.', 'R12204[2, +∞)'],
      ['Gráfico', 'z* = 7440/17'],
      ['Dual/Sens.', 'Dualidad fuerte: z* = w* = 17/5.'],
      ['Simplex', 'x = −8/7'],
      ['Gráfico', 'múltiple (segmento)'],
      ['Simplex', 'Hay degeneración'],
      ['Dual/Sens.', 'Primal no acotado ⇒'],
      ['Gráfico', 'La región factible es vacía'],
      ['Simplex', 'z* = 9/2'],
      ['Entera', 'Óptimo entero: z = 23.'],
      ['Entera', 'Óptimo entero: z = 21.'],
    ].entries()) {
      await app.tab('Modelo')
      await field(app, 'Cargar un ejemplo').selectOption({ index: at + 1 })
      await expect(pane(app).locator('.katex')).toHaveCount(2)
      await app.tab(tab!)
      // A soft check lets the remaining models run after one has failed.
      await expect.soft(pane(app)).toContainText(result!)
    }
  })

  test('the level line follows its slider, and only an empty region is called empty', async ({ app }) => {
    await app.save('optim', { tab: 'graph' })
    await app.open('optim')
    await expect(pane(app).getByRole('slider')).toHaveValue(/^833/)
    // The number on the slider is a position and not z: 500 puts the line at 18, and the menu then
    // takes it to 36.
    await pane(app).getByRole('slider').fill('500')
    await expect(pane(app)).toContainText('3·x + 5·y = 18')
    await app.press('menu 2')
    await expect(pane(app)).toContainText('3·x + 5·y = 36')
    // With free variables every point of x + y = 4 is optimal, and that line has no ends, so the
    // optimum must not be called a segment.
    await write(app, 'max z = x + y + 7; x + y <= 4; libre x, y')
    await expect(pane(app)).toContainText('La constante 7')
    await app.tab('Gráfico')
    await expect(pane(app)).toContainText('contiene rectas enteras')
    await expect(pane(app)).not.toContainText('segmento')
    // The two constraints contradict each other. Each tab has to say so under its own heading,
    // which is why the pattern allows three.
    await write(app, 'max z = x + y; x - y <= -1; x - y >= 1; entera x')
    for (const tab of ['Gráfico', 'Simplex', 'Dual/Sens.', 'Entera']) {
      await app.tab(tab)
      await expect(pane(app)).toContainText(/(Estado|Resultado|Primal): Infactible/)
    }
  })

  test('integer variables that a model does not have are refused by name', async ({ app, page }) => {
    await app.open('optim')
    await app.tab('Entera')
    await field(app, 'Variables enteras').fill('x')
    await page.keyboard.press('Enter')
    await expect(pane(app)).toContainText('Variables enteras x')
    // The x asked for above is kept although the new model has only a and b, and it is named as
    // unknown.
    await write(app, 'max z = 3a + 2b; a + b <= 4.5; entera a')
    await app.tab('Entera')
    await expect(pane(app)).toContainText('Variables desconocidas: x.')
  })

  test('the page of the dual has one price for each constraint, and says when there are others', async ({
    app,
  }) => {
    await app.open('optim')
    // The first optimum, x = 3, y = 1, meets all three constraints, and the prices 0, 2/3, 7/3
    // would give 11 as well as 2, 0, 1 do. The second is degenerate too, but its dual has one
    // solution, so only the ranges get a remark. In the third, x = 3, y = 1 gives 9 = 4·5/2 −
    // 2·1/2.
    for (const [model, prices, remarks] of [
      ['max 3x + 2y; x + y <= 4; x + 3y <= 6; x <= 3', ['2', '0', '1'], [/el dual tiene otras soluciones/]],
      ['max y; y <= 1; y - x <= 1', ['1', '0'], [/: los rangos/]],
      ['min 2x + 3y; x + y >= 4; x - y = 2', ['5/2', '−1/2'], []],
    ] as const) {
      await write(app, model)
      await app.tab('Dual/Sens.')
      const column = (table: string, at: number) =>
        pane(app).getByRole('table').filter({ hasText: table }).locator(`tbody td:nth-child(${at})`)
      // A list of texts also fixes their number and order: one row for each constraint, and for an
      // empty list no element at all.
      await expect(column('Holgura bᵢ', 3)).toHaveText(prices)
      await expect(column('Precio sombra', 4)).toHaveText(prices)
      await expect(pane(app).getByText('Óptimo degenerado')).toHaveText(remarks)
    }
  })

  test('a simplex that runs out of iterations proves nothing about the dual', async ({ app }) => {
    // Klee and Minty's cube: Dantzig's rule visits all its 1024 corners.
    const sum = (count: number, top: number) =>
      Array.from({ length: count }, (_, j) => `+ ${2 ** (top - j)}x${j}`).join(' ')
    // Row 2, for example, is x2 + 8x0 + 4x1 <= 125. Row 0 has no sum and bounds x0 by 5.
    const rows = Array.from({ length: 10 }, (_, i) => `x${i} ${sum(i, i + 1)} <= ${5 ** (i + 1)}`)
    await app.save('optim', { tab: 'dual', model: { text: `max ${sum(10, 9)}; ${rows.join(';')}` } })
    await app.open('optim')
    await expect(pane(app)).toContainText('Primal: Sin terminar')
    await expect(pane(app)).toContainText('Se superó el número máximo de iteraciones.')
    // The origin meets all the constraints, so running out of iterations must not be reported as
    // having no solution.
    await expect(pane(app)).not.toContainText(/infactible/i)
  })

  test('transport, assignment and the nonlinear examples', async ({ app }) => {
    await app.save('optim', { tab: 'transport' })
    await app.open('optim')
    await expect(pane(app)).toContainText('Óptimo (costo 435)')
    await field(app, 'Ofertas').fill('15 25 25')
    await app.press('enter')
    // The supplies add up to 65 and the demands to 50, so 15 are left for the extra destination.
    // With 1000 in place of the last 25 the surplus is 1040 − 50 = 990.
    await expect(pane(app)).toContainText('un destino ficticio con costo 0 y demanda 15')
    await field(app, 'Ofertas').fill('15 25 1.000')
    await app.press('enter')
    await expect(pane(app)).toContainText(/«1.000» se lee como 1000.*demanda 990/)
    await app.press('menu 3')
    // The text of neighbouring elements is joined without a space, here and in the patterns below.
    await expect(pane(app)).toContainText('Costo mínimo21')
    await app.tab('No lineal')
    for (const [at, result] of [
      /Mínimo local.*x = 0.70710/,
      /Máximo local.*f = 128/,
      /Mínimo localx = (1|0\.99999)/,
      /Mínimo local.*f = −14/,
      /Mínimo localx = 1 +y = 1/,
      /Punto de silla/,
    ].entries()) {
      await app.press(`menu 3 ${at + 1}`)
      await expect.soft(pane(app)).toContainText(result)
    }
    // The commas have two meanings here: one parts the arguments x and y, the other is the decimal
    // sign of 1,5.
    await field(app, 'f =').fill('f(x, y) = (x - 1,5)^2 + y^2')
    await app.press('enter')
    await expect(pane(app)).toContainText('Mínimo localx = 1.5')
  })
})

/*
 * Tests the app of plane and space vectors by typing commands, dragging on the canvas and choosing
 * operations. The helpers find fields by their Spanish labels and drag handles by the cursor that
 * the canvas shows. Most expected numbers follow from u = (3, 2) and v = (1, -4), the vectors a
 * fresh app starts with, or from those a test defines. Commands are entered in order, since
 * definitions refer to earlier names and the default operands depend on what was written last.
 */
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

const field = (app: App, name: string) => app.screen.getByLabel(name, { exact: true })
/**
 * A row is recognised by its colour control, whose label contains the name of the vector.
 */
const row = (app: App, name: string) =>
  app.screen.locator('.vx-row').filter({ has: app.page.getByLabel(`Color de ${name}`) })
const answer = (app: App) => app.screen.locator('.vx-sum:visible annotation')
const line = (app: App) => field(app, 'Línea de comandos de vectores')

/**
 * Enters the lines one after another, so that a later one may use the names defined by an earlier
 * one.
 */
async function run(app: App, ...lines: string[]) {
  for (const text of lines) {
    await line(app).fill(text)
    await line(app).press('Enter')
  }
}

/**
 * Checks as many axes as there are texts: two texts say nothing about z.
 */
async function expectComponents(app: App, name: string, ...texts: string[]) {
  for (const [axis, text] of texts.entries()) {
    await expect(field(app, `Componente ${'xyz'[axis]} de ${name}`)).toHaveValue(text)
  }
}

/** Where the drawing offers something to drag, searched from its top right corner. */
async function firstHandle(app: App) {
  return app.screen.locator('canvas:visible').evaluate((canvas) => {
    const box = canvas.getBoundingClientRect()
    for (let y = box.top; y < box.bottom; y += 5) {
      for (let x = box.right; x > box.left; x -= 5) {
        canvas.dispatchEvent(new PointerEvent('pointermove', { clientX: x, clientY: y }))
        // The hit is on the rim of the sensitive area; the small shift left and down leads inside.
        if (canvas.style.cursor) return { x: x - 2, y: y + 8 }
      }
    }
    throw new Error('Nothing to drag.')
  })
}

async function drag({ page }: App, { x, y }: { x: number; y: number }, dx: number, dy: number) {
  await page.mouse.move(x, y)
  await page.mouse.down()
  // Intermediate steps give the app a series of moves, as a hand would, instead of one jump.
  await page.mouse.move(x + dx, y + dy, { steps: 8 })
  await page.mouse.up()
}

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('what is defined follows drags, sliders and names; one undo takes back a drag', async ({
    app,
    page,
  }) => {
    await app.open('vectors')
    // The handle is searched for before w exists, so the tip of w cannot be found in place of that
    // of u.
    const tip = await firstHandle(app)
    await run(app, 'w = (u + v)/2')
    await drag(app, tip, -200, 150)
    await expect(field(app, 'Componente x de u')).not.toHaveValue('3')
    // Half of (3, 2) + (1, -4) is (2, -1), the value of w before the drag.
    await expect(row(app, 'w')).not.toContainText('(2, −1)')
    // The drag consisted of eight moves, and one undo has to take back all of them.
    await page.keyboard.press('Control+z')
    await expectComponents(app, 'u', '3', '2')

    // A line that writes over the last one has its answer, too.
    await run(app, 'w = u', 'w = 2v')
    // Twice v = (1, -4) is (2, -8); the answer to the first definition, u itself, has no -8.
    await expect(answer(app)).toContainText('-8')
    await run(app, 'k = 0', 'w = 2u - v + k u')
    await field(app, 'Cerrar el resultado').click()
    const slider = (await field(app, 'Deslizador de k').boundingBox())!
    // From the middle, where k is 0, to the right end.
    await drag(app, { x: slider.x + slider.width / 2, y: slider.y + slider.height / 2 }, slider.width / 2, 0)
    // 2u - v is (5, 8). The right end of the slider is k = 5, which adds 5u = (15, 10) and gives
    // (20, 18).
    await expect(row(app, 'w')).toContainText('= (20, 18)')
    await field(app, 'Deshacer').click()
    await row(app, 'u').getByTitle('Renombrar').click()
    // A second click on the same button must still leave the name open for typing.
    await row(app, 'u').getByTitle('Renombrar').click()
    await page.keyboard.type('F1\n')
    // Renaming rewrites the definitions that use the name, and the product "k u" stays a product
    // of two names.
    await expect(field(app, 'Definición')).toHaveValue('2F1 - v + k F1')
    // The undo has put k back to 0, so w is 2(3, 2) - (1, -4) = (5, 8).
    await expect(row(app, 'w')).toContainText('= (5, 8)')

    // Neither this line nor the 9 below is confirmed; Escape must discard both, so v is still (1,
    // -4) at the end.
    await line(app).fill('v = 2')
    await page.keyboard.press('Escape')
    await field(app, 'Componente x de v').fill('9')
    await page.keyboard.press('Escape')
    await page.getByTitle('Dibujar un vector').click()
    // A vector drawn straight down has x = 0. The name u has been free since the renaming, and the
    // new vector takes it.
    await drag(app, { x: tip.x - 300, y: tip.y }, 0, 200)
    await app.open('vectors')
    await expectComponents(app, 'v', '1', '-4')
    await expectComponents(app, 'u', '0')
  })

  test('Enter of a real keyboard goes on to the next component, and to the next vector', async ({
    app,
    page,
  }) => {
    await app.open('vectors')
    await field(app, 'Componente x de u').click()
    for (const text of ['5', '6', '7', '8']) {
      // Selects the old text, so that typing replaces it.
      await page.keyboard.press('Control+a')
      await page.keyboard.type(text)
      // Enter alone moves the focus: from x to y of u, then to x and y of v.
      await page.keyboard.press('Enter')
    }
    await expectComponents(app, 'u', '5', '6')
    await expectComponents(app, 'v', '7', '8')
  })

  test('in space a tip is dragged upright, and the other components keep their text', async ({
    app,
    page,
  }) => {
    await app.open('vectors')
    await run(app, 'u = (1/3, 2, 3)')
    await app.screen.getByRole('button', { name: 'Pasar a 3D' }).click()
    // A vector of the plane gets z = 0 in space.
    await expectComponents(app, 'v', '1', '-4', '0')
    // One frame lets the canvas draw the scene in space before its handles are searched for.
    await page.evaluate(() => new Promise(requestAnimationFrame))
    const tip = await firstHandle(app)
    await page.keyboard.down('Shift')
    await drag(app, tip, 0, 100)
    await expect(field(app, 'Componente z de u')).not.toHaveValue('3')
    // The components that are not dragged keep their text: 1/3 must not turn into a decimal.
    await expectComponents(app, 'u', '1/3', '2')
  })

  test('the dependence is that of the vectors written together', async ({ app }) => {
    await app.open('vectors')
    // v is twice u, so the two are dependent.
    await run(app, 'u = (1, 2)', 'v = (2, 4)')
    await app.tab('Operar')
    await app.screen.getByRole('button', { name: 'dependencia' }).click()
    await expect(app.screen).toContainText('u, v: linealmente DEPENDIENTES.')
    await app.tab('Vectores')
    // The determinant becomes 1·5 - 2·2 = 1, and the open question is answered anew without
    // another click.
    await run(app, 'v = (2, 5)')
    await app.tab('Operar')
    await expect(app.screen).toContainText('u, v: linealmente INDEPENDIENTES.')
    // The next question is about others.
    await app.tab('Vectores')
    await run(app, 'a = (1, 2)', 'b = (3, 1)')
    await app.tab('Operar')
    await expect(app.screen).toContainText('a, b: linealmente INDEPENDIENTES.')
  })

  test('those of the plane are no operands beside new vectors of space', async ({ app }) => {
    await app.open('vectors')
    await run(app, 'a = (1, 1, 2)', 'b = (2, 0, 1)', 'c = (0, 3, 1)')
    await app.tab('Operar')
    await app.screen.locator('[data-op=triple]').click()
    // b×c = (-3, -2, 6), and its product with a = (1, 1, 2) is -3 - 2 + 12 = 7. This holds only if
    // u and v of the plane are passed over.
    await expect(answer(app)).toContainText('= 7')
    // Chosen by hand, one of them stays.
    await field(app, 'w').selectOption('u')
    await expect(app.screen.getByRole('alert')).toContainText('misma dimensión')
  })

  test('the operands are the vectors written last, until others are chosen', async ({ app }) => {
    await app.open('vectors')
    await run(app, 'a = (1, 0)', 'b = (3, 4)')
    await app.tab('Operar')
    await app.screen.locator('[data-op=proj]').click()
    // a·b = 3 and |b|² = 25, so the projection of a on b is 3/25 · (3, 4), whose first component
    // is 9/25.
    await expect(answer(app)).toContainText('\\frac{9}{25}')
    await field(app, 'proyectar').selectOption('b')
    await field(app, 'sobre').selectOption('a')
    await app.tab('Vectores')
    // Writing b again would make it the last vector, but the operands chosen by hand must stay:
    // (5, 4) on (1, 0) gives (5, 0).
    await run(app, 'b = (5, 4)')
    await app.tab('Operar')
    await expect(field(app, 'proyectar')).toHaveValue('b')
    await expect(answer(app)).toContainText('(5,\\ 0')
    await app.tab('Vectores')
    await run(app, 'B(4, 5)', 'A(0, 1)')
    await app.tab('Operar')
    await app.screen.locator('[data-op=ab]').click()
    // The vector runs from A to B although B was written first: (4, 5) - (0, 1) = (4, 4).
    await expect(answer(app)).toContainText('(4,\\ 4')
  })

  test('the vector that was defined last stands in a triple product once', async ({ app }) => {
    await app.open('vectors')
    await run(app, 'w = (0, 0, 1)')
    await app.screen.getByRole('button', { name: 'Pasar a 3D' }).click()
    await app.screen.getByRole('tab', { name: 'Operar' }).click()
    await app.screen.getByRole('button', { name: '|u|', exact: true }).click()
    // An operation with one operand takes the vector defined last, here w of length 1.
    await expect(answer(app)).toHaveText(/vec\{w\}\\right\| = 1/)
    await app.screen.getByRole('button', { name: 'u·(v×w)' }).click()
    // With u, v and w the product is 3·(-4) - 2·1 = -14; with w in two places it would be 0.
    await expect(answer(app)).toHaveText(/= -14$/)
  })
})

test.describe('on a phone', () => {
  test.use(PHONE)

  test('in the plane, an answer names the z that its vectors have kept from space', async ({ app }) => {
    await app.open('vectors')
    await run(app, 'u = (1, 2, 3)', 'v = (4, 5, 6)')
    await app.tab('Operar')
    await app.screen.locator('[data-op=dot]').click()
    await expect(app.screen.getByText('u (1, 2, 3) · v (4, 5, 6)')).toBeInViewport()
    await app.screen.getByRole('button', { name: '3D', exact: true }).click()
    // 4 + 10 + 18 = 32: the z components were kept while the app showed the plane.
    await expect(answer(app)).toContainText('= 32')
  })

  test('the keypad alone writes, edits, moves, operates and saves', async ({ app }) => {
    await app.open('vectors')
    await app.press('enter 1 tab 1 / 3 enter esc tab tab tab right tab')
    // The keys enter 1 and 1/3; the 2 comes from the later "right", which moves the vector by one
    // along x.
    await expectComponents(app, 'u', '2', '1/3')
    await app.press('menu 5 1')
    await app.keyIn('u*v')
    // Between two vectors the star of the keypad becomes a cross product.
    await expect(line(app)).toHaveValue('u×v')
    await app.press('enter')
    // The z component is 2·(-4) - (1/3)·1 = -25/3.
    await expect(answer(app)).toHaveText(/0,\\ 0,\\ -\\frac\{25\}\{3\}/)

    await app.press('tab right right var down 3 enter')
    // Three times (2, 1/3) is (6, 1): the third is kept exact.
    await expect(answer(app)).toHaveText(/\(6,\\ 1,\\ 0/)
    await app.press('down down down down down right enter esc tab tab tab')
    await expect(field(app, 'Definición')).toHaveValue('3*u')
    await app.press('tab tab right down down enter')
    await expect(answer(app)).toHaveText(/\(3,\\ -3/)
  })
})

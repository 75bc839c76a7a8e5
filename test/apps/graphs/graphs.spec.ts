import { GRAPH_EXAMPLES } from '../../../src/apps/graphs/examples.ts'
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

const pane = (app: App) => app.screen.locator('[role=tabpanel]:visible')
const button = (app: App, name: string) => pane(app).getByRole('button', { name })
const counter = (app: App) => app.screen.locator('.gr-count')
const drawing = (app: App) => app.screen.locator('.gr-editor')
const expectSize = (app: App, vertices: number, edges: number) =>
  expect(drawing(app)).toHaveAttribute('aria-label', new RegExp(`${vertices} vértices y ${edges} aristas`))

async function chooseExample(app: App, label: string) {
  await app.press('menu 1')
  await app.screen.getByRole('menuitem').getByText(label, { exact: true }).click()
}

test.describe('on a phone', () => {
  test.use(PHONE)

  test('a finger edits the graph; each edit drops the result, is saved and can be undone', async ({
    app,
  }) => {
    const nodes = [150, 450].map((x, v) => ({ label: 'AB'[v], x, y: 120 }))
    await app.save('graphs', { graph: { nodes, edges: [] }, dst: '' })
    await app.open('graphs')
    const vertex = (v: number) => drawing(app).locator(`[data-node="${v}"] circle`)
    await app.press('enter')
    await expect(counter(app)).toHaveText('Paso 1/3')
    await button(app, 'Añadir vértices').tap()
    await drawing(app).tap({ position: { x: 150, y: 110 } })
    await expect(counter(app)).toHaveText('—')
    await expect(pane(app).locator('.is-src, .lgk-card')).toHaveCount(0)
    await button(app, 'Añadir aristas').tap()
    for (const v of [0, 1, 0, 1, 2, 2]) await vertex(v).tap()
    await expectSize(app, 3, 3)

    await pane(app).getByLabel('Pesos', { exact: true }).tap()
    await button(app, 'Editar pesos').tap()
    await drawing(app).locator('.gr-w').first().tap()
    await app.keyIn('-2')
    await app.press('enter')
    await expect(drawing(app).locator('.gr-w')).toHaveText(['−2', '1', '1'])

    await button(app, 'Mover y seleccionar').tap()
    await vertex(0).scrollIntoViewIfNeeded()
    const { x, y, width } = (await vertex(0).boundingBox())!
    const touch = await app.page.context().newCDPSession(app.page)
    for (const [type, down] of [
      ['touchStart', 0],
      ['touchMove', 25],
      ['touchMove', 50],
    ] as const) {
      await touch.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: [{ x: x + width / 2, y: y + width / 2 + down }],
      })
    }
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
    await expect(vertex(0).locator('..')).toHaveAttribute('transform', /150.0 2\d\d/)

    await app.press('shift esc')
    await expect(vertex(0).locator('..')).toHaveAttribute('transform', /150.0 120.0/)
    await app.press('shift esc shift esc')
    await expect(drawing(app).locator('.gr-w')).toHaveText(['1', '1'])
    await app.open('graphs')
    await expectSize(app, 3, 2)
  })

  test('the keypad alone plays the steps and works the other tabs', async ({ app }) => {
    await app.open('graphs')
    await app.press('enter right + + - left')
    await expect(counter(app)).toHaveText('Paso 2/8')
    await expect(pane(app).locator('.gr-states tbody tr')).toHaveCount(2)
    await app.press('tab up right enter right')
    await expect(pane(app).locator('.gr-msg')).toContainText('Ronda 1')
    await app.press('esc right tab tab shift del')
    await app.keyIn('0,1;1,0')
    await app.press('enter')
    await expect(pane(app).locator('.gr-facts')).toContainText('2 = 2·1')
    await app.press('shift esc')
    await expect(pane(app).locator('.gr-facts')).toContainText('18 = 2·9')
    await app.press('esc right menu 1 2')
    await expect(pane(app)).toContainText('Φ((18 − 19.50)/1.280) = 12.07 %')
    await app.press('right')
    await expect(pane(app)).toContainText('A ↦ 1, B ↦ 3, C ↦ 2, D ↦ 4')
  })
})

test.describe('on a low phone', () => {
  test.use({ ...PHONE, viewport: { width: 375, height: 553 } })

  test('the graph is seen whole and large while its steps are played', async ({ app }) => {
    await app.open('graphs')
    await button(app, 'Ejecutar').tap()
    await button(app, 'Paso siguiente').tap()
    await expect(pane(app).locator('.gr-msg')).toBeInViewport({ ratio: 0.9 })
    await expect(drawing(app)).toBeInViewport({ ratio: 0.95 })
    const heights = await Promise.all([drawing(app), pane(app)].map((part) => part.boundingBox()))
    expect(heights[0]!.height).toBeGreaterThan(0.45 * heights[1]!.height)
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('a real keyboard drives the player, and leaving the tab stops it', async ({ app }) => {
    const { page } = app
    await page.clock.install()
    await app.open('graphs')
    await button(app, 'Ejecutar').click()
    for (const key of ['ArrowRight', '+', '+', '-', 'ArrowLeft']) await page.keyboard.press(key)
    await expect(counter(app)).toHaveText('Paso 2/8')
    await page.keyboard.press('*')
    await page.clock.runFor(8 * 650)
    await expect(pane(app).locator('.gr-msg')).toContainText('(longitud 20)')
    await page.keyboard.press('*')
    await app.tab('Datos')
    const stoppedAt = await counter(app).textContent()
    await page.clock.runFor(8 * 650)
    expect([stoppedAt, await counter(app).textContent()]).not.toContain('Paso 8/8')
  })

  test('a drag from vertex to vertex draws that edge, also when it ends beside it', async ({ app }) => {
    await app.save('graphs', {
      graph: { nodes: [100, 300, 500].map((x, v) => ({ label: 'ABC'[v], x, y: 200 })), edges: [] },
    })
    await app.open('graphs')
    await button(app, 'Añadir aristas').click()
    const { mouse } = app.page
    for (const [from, to, beside] of [
      [0, 1, 0],
      [1, 2, 16],
      [2, 1, 60],
      [1, 0, 0],
    ] as const) {
      const [start, end] = await Promise.all(
        [from, to].map((v) => drawing(app).locator(`[data-node="${v}"] circle`).boundingBox()),
      )
      await mouse.move(start!.x + start!.width / 2, start!.y + start!.height / 2)
      await mouse.down()
      await mouse.move(end!.x + end!.width / 2, end!.y + end!.height / 2 + beside, { steps: 3 })
      await mouse.up()
    }
    await expectSize(app, 3, 3)
    await app.press('shift esc')
    await expectSize(app, 3, 2)
  })

  test('the list of «Datos» is that of the graph that stands there now', async ({ app }) => {
    const nodes = ['A', 'B'].map((label, v) => ({ label, x: 100 + 200 * v, y: 200 }))
    await app.save('graphs', { tab: 'data', graph: { nodes, edges: [{ u: 0, v: 1, w: 1 }] } })
    await app.open('graphs')
    const list = app.screen.getByRole('textbox', { name: /^Lista de aristas/ })
    await expect(list).toHaveValue('A B')
    await app.open('graphs')
    await app.tab('Grafo')
    await app.screen.getByRole('checkbox', { name: 'Dirigido', exact: true }).check()
    await app.tab('Datos')
    await expect(list).toHaveValue('A->B')
  })

  test('the ends of a path and «Dirigido» stay when the list is typed anew with another weight', async ({
    app,
  }) => {
    await app.open('graphs')
    const apply = async (list: string) => {
      await app.tab('Datos')
      const field = app.screen.getByRole('textbox', { name: /^Lista de aristas/ })
      await field.press('ControlOrMeta+a')
      await field.pressSequentially(list)
      await button(app, 'Aplicar lista').click()
      await app.tab('Grafo')
    }
    await app.tab('Datos')
    await app.screen.getByRole('checkbox', { name: 'Forzar grafo dirigido' }).check()
    await apply('A B 4\nB C 1\nC A 2')
    await app.screen.getByLabel('Origen').fill('B')
    await apply('A B 4\nB C 1\nC A 5')
    await button(app, 'Ejecutar').click()
    await expect(pane(app).locator('.lgk-card')).toContainText('B → C → A')
  })

  test('every example runs when it is chosen', async ({ app }) => {
    await app.open('graphs')
    for (const { label } of GRAPH_EXAMPLES) {
      await chooseExample(app, label)
      await expect(counter(app)).toContainText('Paso 1/')
      await button(app, 'Último paso').click()
      await expect(pane(app).locator('.lgk-card')).not.toContainText(/undefined|NaN|\?/)
    }
  })

  test('a large matrix of distances follows the steps, and stays where it was scrolled to', async ({
    app,
  }) => {
    const nodes = Array.from({ length: 60 }, (_, v) => ({ label: `${v}`, x: 10 * v, y: 100 }))
    const edges = nodes.slice(1).map((_, u) => ({ u, v: u + 1, w: 1000 }))
    await app.save('graphs', { graph: { nodes, edges }, algo: 'floyd' })
    await app.open('graphs')
    // Leaving before the answer has come, and coming back to it.
    await app.screen.evaluate((screen) => {
      const buttons = [...screen.querySelectorAll('button')]
      for (const name of ['Ejecutar', 'Datos']) buttons.find((el) => el.textContent === name)!.click()
    })
    await app.tab('Grafo')
    await button(app, 'Último paso').click()
    const matrix = pane(app).locator('.gr-states .lgk-table-wrap')
    await matrix.evaluate((el) => el.scrollTo(3000, el.scrollHeight))
    await expect(matrix.locator('tr[aria-rowindex="61"] td').nth(1)).toHaveText('59000')
    await app.keyIn('-')
    await expect(counter(app)).toContainText('61/62')
    expect(await matrix.evaluate((el) => el.scrollLeft)).toBe(3000)
  })

  test('all of a thousand edges are drawn, and follow their vertices', async ({ app }) => {
    const nodes = Array.from({ length: 40 }, (_, v) => ({ label: `${v}`, x: 10 * v, y: 100 }))
    const edges = Array.from({ length: 1000 }, (_, e) => ({ u: e % 40, v: (e + 1 + (e >> 6)) % 40, w: 1 }))
    await app.save('graphs', { graph: { nodes, edges } })
    await app.open('graphs')
    const lines = drawing(app).locator('.gr-line')
    await expect(lines).toHaveCount(1000)
    const place = (await lines.last().getAttribute('d'))!
    await button(app, 'Colocar en círculo').click()
    await expect(lines.last()).not.toHaveAttribute('d', place)
  })

  test("a project's boxes and their texts fit, and a long one has few ticks", async ({ app }) => {
    const pertText = [...'ABCDEFGHIJKL'].map((id) => `${id} 1000000.5 -`).join('\n')
    await app.save('graphs', { tab: 'pert', pertText })
    await app.open('graphs')
    expect(await pane(app).locator('.gr-gantt line').count()).toBeLessThan(15)
    const [first, second] = [1, 2].map((at) => pane(app).locator('.gr-pert > g').nth(at))
    const [box, times, next] = await Promise.all(
      [first!.locator('rect'), first!.locator('.gr-times'), second!].map((part) => part.boundingBox()),
    )
    expect(times!.width).toBeLessThan(box!.width)
    expect(box!.y + box!.height).toBeLessThan(next!.y)
  })
})

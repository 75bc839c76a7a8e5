/*
 * Exercises the geometry app on its plane figures, lattice polygons, solids, integrals, solids of
 * revolution and analytic plane. After a page is opened, sheetOf supplies the locators and actions
 * shared by the tests, such as the large result, the exact answer and the filling of fields. Drags
 * and clicks work with pixels computed from the canvas, so they depend on how the view is fitted
 * to the figure. Nearly all expected values can be checked by hand.
 */
import { DESKTOP, expect, PHONE, test } from '../../app.ts'
import { sheetOf } from './sheet.ts'

test.describe('on a phone', () => {
  test.use(PHONE)

  test('figures, polygons and solids from the keypad, after a spoilt record', async ({ app }) => {
    // Every object inherits a property called constructor, so a careless lookup would find a
    // figure of that name. The polygon is no list and the lattice point lies far out; the app
    // still has to start with usable values.
    await app.save('geometry', { area: { fig: 'constructor', poly: 'x' }, pick: { pts: [[1e9, 0]] } })
    await app.open('geometry')
    const { pane, big, choose } = sheetOf(app)
    await expect(big).toHaveText('A = 28 · P = 24')
    await choose(3, 1)
    await app.keyIn('40')
    await app.press('enter')
    await expect(big).toHaveText('A = 1600 · P = 160')
    await choose(2, 4)
    await expect(big).toHaveText('Área total ≈ 20.858407')

    await app.press('tab')
    await expect(pane).toContainText('Marca al menos 3 vértices.')
    await app.keyIn('0,0;7,2;2,6')
    await app.press('enter')
    // Pick's theorem: 18 + 4/2 − 1 = 19. The four boundary points are the three corners and (1,
    // 3), halfway along the side from (2, 6) to (0, 0).
    await expect(big).toHaveText('I = 18 · B = 4 · A = 19')

    await app.press('tab')
    await choose(3, 4)
    await expect(pane.locator('annotation').last()).toHaveText('C + V - A = 12 + 20 - 30 = 2')
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('a lattice vertex is added, dragged and taken away; a bow tie has no area', async ({ app, page }) => {
    await app.save('geometry', {
      tab: 'pick',
      pick: {
        pts: [
          [0, 0],
          [6, 0],
        ],
      },
      area: { mode: 'irregular' },
    })
    await app.open('geometry')
    const { pane, big, field, enter } = sheetOf(app)
    const { x, y, width, height } = (await pane.locator('canvas').boundingBox())!
    // The view is about [−1, 7] × [−1, 6], with a margin.
    const unit = Math.min(width / 8, height / 7) / 1.24
    // Turns lattice coordinates into pixels. The middle of the view is (3, 2.5) and pixels count
    // downwards, so (3, 3) lies half a unit above the middle of the canvas.
    const at = (u: number, w: number) =>
      [x + width / 2 + (u - 3) * unit, y + height / 2 - (w - 2.5) * unit] as const
    // With a base of 6 and a height of 3, the new vertex makes a triangle of area 9.
    await page.mouse.click(...at(3, 3))
    await expect(big).toContainText('A = 9')
    // The pointer still rests on the vertex that was just added, so pressing takes hold of it.
    await page.mouse.down()
    await page.mouse.move(...at(3, 2), { steps: 3 })
    await page.mouse.up()
    await expect(field('Vértices')).toHaveValue('0, 0; 6, 0; 3, 2')
    // A click on free lattice adds a vertex, while one on an existing vertex removes it.
    await page.mouse.click(...at(3, 2))
    await expect(field('Vértices')).toHaveValue('0, 0; 6, 0')

    await app.tab('Áreas')
    // The two halves of a bow tie cancel in the signed sum, which would give 0; the app has to
    // name the crossing instead of showing an area.
    await enter({ 'Vértices (x, y; …)': '0,0; 2,2; 2,0; 0,2' })
    await expect(pane).toContainText('Los lados se cruzan')
    await expect(big).toContainText('A = —')
    await pane.getByRole('button', { name: 'Figura', exact: true }).click()
    // Lengths in mixed units are brought to one: (70 + 30)/2 · 150 = 7500 in cm². In the next
    // entry the bare 3 and 2 count as metres, like the 5 m beside them: (5 + 3)/2 · 2 = 8.
    await enter({ 'base B': '70 cm', 'base b': '30 cm', 'altura h': '1,5 m' })
    await expect(big).toContainText('A = 7500 cm²')
    await enter({ 'base B': '5 m', 'base b': '3', 'altura h': '2' })
    await expect(big).toContainText('A = 8 m²')
  })

  test('there is no solid to see while its measure is refused', async ({ app }) => {
    await app.open('geometry')
    await app.tab('Sólidos')
    const { enter } = sheetOf(app)
    const isDrawn = () =>
      app.screen.locator('.tg-3dview canvas').evaluate((canvas: HTMLCanvasElement) => {
        const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height)
        // Read as 32-bit numbers, the bytes give one value per pixel. A blank canvas has a single
        // value, and anything drawn adds others.
        return new Set(new Uint32Array(data.buffer)).size > 1
      })
    await expect.poll(isDrawn).toBe(true)
    await enter({ 'lado ℓ': 'abc' })
    await expect.poll(isDrawn).toBe(false)
    await enter({ 'lado ℓ': '3' })
    await expect.poll(isDrawn).toBe(true)
  })

  test('every solid of revolution is exact, and the 3D graphs draw it without sliders', async ({ app }) => {
    await app.save('geometry', { tab: 'rev' })
    await app.open('geometry')
    const { pane, exact, choose, settled } = sheetOf(app)
    const lastFormula = exact.locator('> .tg-disp annotation').last()
    // In the order of the choices in the app, which are counted from 1.
    const volumes = [
      '4 \\pi',
      '\\frac{4 \\pi}{3}',
      '\\frac{2 \\pi}{15}',
      '\\frac{\\pi}{6}',
      '\\frac{40 \\pi}{3}',
      '6 \\pi^{2}',
      '8 \\pi',
    ]
    for (const [i, volume] of volumes.entries()) {
      await choose(2, i + 1)
      // Without this wait the formula of the solid before could still be the one that is read.
      await settled()
      await expect(lastFormula).toContainText(`= ${volume}`)
    }
    await choose(2, 4)
    // The fourth solid again, by the other method: the volume has to come out as π/6 once more.
    await pane.getByRole('button', { name: 'Discos / arandelas' }).click()
    await settled()
    await expect(exact).toContainText('Exacto por discos/arandelas')
    await expect(lastFormula).toContainText('= \\frac{\\pi}{6}')

    await pane.getByRole('button', { name: 'Ver sólido en 3D' }).click()
    await expect(app.screen).toHaveAttribute('data-app', 'graph3d')
    await expect(app.screen.getByText('Superficie paramétrica')).toHaveCount(2)
    // A slider would mean that some letter of the formulas was taken for a free parameter.
    await expect(app.screen.getByRole('slider')).toHaveCount(0)
  })

  test('the exact area is that of the curves as they were read', async ({ app }) => {
    await app.save('geometry', { tab: 'intg', intg: { f: 'log(x)', g: '', a: '1', b: '10', auto: false } })
    await app.open('geometry')
    const { pane, exact, faults, field, enter, settled } = sheetOf(app)
    await settled()
    // The logarithm is the one to base 10: the area from 1 to 10 is 10 − 9/ln 10 = 6.09134966,
    // whereas the natural one would give about 14.03.
    await expect(pane).toContainText('6.09134966')
    await expect(exact.first()).toContainText('Área exacta')
    // Keeps hold of the element itself and not of a selector, so that a replacement with the same
    // text would be noticed.
    const shown = await exact.first().locator('.verdict').elementHandle()
    await app.press('tab shift tab')
    await expect(exact.first()).toBeVisible()
    expect(await shown!.evaluate((el) => el.isConnected), 'an unchanged tab asks nothing anew').toBe(true)
    await enter({ 'g(x)': 'cos(x)' })
    await enter({ b: '7,5' })
    await expect(exact.first()).toContainText('solo se conoce con decimales')
    await expect(field('b')).toBeFocused()
    // The interval from 1 to 7.5 contains π/2, where the tangent has a pole.
    await enter({ 'f(x)': 'tan(x)', a: '1' })
    await expect(faults).toContainText('diverge')
  })

  // With r = −0.5 the dividing point is (0 − 0.5·4)/(1 − 0.5) = −4, as far to the left of P as Q
  // is to the right.
  test('a point and a vertex follow a drag', async ({ app, page }) => {
    // Both figures lie evenly about the point that is dragged, which is thus in the middle of the view.
    await app.save('geometry', {
      ana: { P: [0, 0], Q: [4, 0], r: '-0.5' },
      area: {
        mode: 'irregular',
        poly: [
          [-4, -4],
          [4, -4],
          [4, 4],
          [0, 0],
          [-4, 4],
        ],
      },
    })
    await app.open('geometry')
    const { pane, big, field } = sheetOf(app)
    async function dragFromMiddle() {
      const { x, y, width, height } = (await pane.locator('canvas').boundingBox())!
      await page.mouse.move(x + width / 2, y + height / 2)
      await page.mouse.down()
      // Three tenths of the width are 3 units, so both views have to be 10 units wide.
      await page.mouse.move(x + width / 2, y + height / 2 - (3 * width) / 10, { steps: 3 })
      await page.mouse.up()
    }
    await dragFromMiddle()
    await expect(field('Vértices (x, y; …)')).toHaveValue(/; 0, 3; /)
    // The square of 64 loses a notch 8 wide and now only 1 deep, which leaves 60. In the analytic
    // plane P then lies at (0, 3) and Q at (4, 0), hence the distance 5.
    await expect(big).toContainText('A = 60')
    await app.tab('Analítica')
    await dragFromMiddle()
    await expect(field('P')).toHaveValue('0, 3')
    await expect(big).toHaveText('d = 5')
  })

  test('the tools of the analytic plane', async ({ app }) => {
    await app.save('geometry', { tab: 'ana' })
    await app.open('geometry')
    const { pane, big, faults, field, choose, enter } = sheetOf(app)
    await expect(big).toHaveText('d = 7.5')
    // Three numbers are no point of the plane. The text stays for correction, and the old distance
    // is only faded, not removed.
    await enter({ P: '1, 1, 1' })
    await expect(field('P'), 'a refused text keeps its mark').toHaveAttribute('aria-invalid', 'true')
    await expect(big.locator('..'), 'and the answer to the old one stands back').toHaveCSS('opacity', '0.35')
    await enter({ P: '4, 0.5' })
    await expect(big).toHaveText('d = 3')
    await expect(big.locator('..')).toHaveCSS('opacity', '1')
    await choose(2, 2)
    await expect(big).toHaveText('d = 4')
    await choose(2, 3)
    await enter({ 'Recta 1: A, B, C': '1, 1, 0', 'Recta 2: A, B, C': '2, 2, 4' })
    // Halved, the second line is x + y + 2 = 0 and thus parallel to the first, at a distance of
    // 2/√2 = 1.414214.
    await expect(pane).toContainText('Distancia entre ellas: 1.414214')
    await enter({ 'Recta 2: A, B, C': '0, 0, 4' })
    await expect(faults).toHaveText('A y B no pueden ser ambos 0.')
    await choose(3, 3)
    await expect(big).toContainText('Hipérbola')
  })
})

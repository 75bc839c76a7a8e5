/*
 * Checks the vector field app against the engine and through its forms. The first test sends line
 * integrals straight to the engine to compare coordinate systems; the others work in the page, on
 * a desktop with labels and buttons and on a phone with the keypad. They follow long chains of
 * edits, because what is tested is largely what survives a change of tab, system or field. The
 * order of the steps is therefore part of each test.
 */
import { initialModel } from '../../../src/apps/vector/fields/model.ts'
import { buildVectorOp } from '../../../src/apps/vector/fields/request.ts'
import { SYSTEM_IDS, SYSTEMS } from '../../../src/apps/vector/fields/systems.ts'
import { openAlgebra } from '../../algebra.ts'
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

/**
 * Restricts queries to the visible panel, so that a field or button with the same label in a
 * hidden tab is not matched.
 */
const pane = (app: App) => app.screen.locator('[role=tabpanel]:visible')
/**
 * Matches the LaTeX source that accompanies a rendered formula, which is steadier than the text of
 * its separate glyphs.
 */
const formula = (app: App, latex: RegExp) =>
  pane(app).locator('.vc-card > :is(.tg-disp, .vc-fact) annotation').filter({ hasText: latex })
const button = (app: App, name: string) => pane(app).getByRole('button', { name, exact: true })

test('the app and the engine have the same coordinates and scale factors', async ({ context }) => {
  // Along a line on which only one coordinate grows by 1, the field ê/h does a work of 1.
  const requests = SYSTEM_IDS.flatMap((system) => {
    const { h, dims } = SYSTEMS[system]
    const model = initialModel({ system, a: '2', F: h.map((factor) => `1/(${factor})`) })
    // A system of two dimensions gets two requests, one of three gets three. For i = 0 the curve
    // is (t, 2/3, 3/4) with t from 1 to 2: the length element h dt cancels the component 1/h, and
    // the other components do no work as their coordinates stand still.
    return h.slice(0, dims).map((_, i) => {
      const curve = ['1/2', '2/3', '3/4'].with(i, 't')
      return buildVectorOp(model, 'line', () => ({ curve, range_t: ['1', '2'] }))
    })
  })
  const { engine } = await openAlgebra(context)
  // The requests are sent together, and Promise.all keeps the answers in their order.
  const answers = await engine.evaluate(
    (engine, all) => Promise.all(all.map((one) => engine.run(one))),
    requests,
  )
  for (const answer of answers)
    expect(answer).toMatchObject({ data: { line: { numeric: expect.closeTo(1) } } })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('a point charge is conservative and breaks Gauss; another system drops what was asked', async ({
    app,
  }) => {
    await app.open('vector')
    await button(app, 'Calcular').click()
    // The derivative of -kq/r is kq/r², the radial component of the field.
    await expect(formula(app, /varphi = - ?\\frac\{k q\}\{r\}/)).toHaveCount(1)
    // An answer to other data stands back, until they are the same again.
    const first = (name: string) => pane(app).getByLabel(name, { exact: true })
    const outdated = pane(app).locator('.vc-out[data-outdated]')
    for (const [text, count] of [
      ['k*q*r', 1],
      ['k q/r^2', 0],
    ] as const) {
      await first('Componente r').fill(text)
      await expect(outdated).toHaveCount(count)
    }
    await app.tab('Teoremas')
    await pane(app).getByLabel('Teorema', { exact: true }).selectOption('gauss')
    await button(app, 'Verificar').click()
    await expect(pane(app).getByText('Los miembros NO coinciden')).toBeVisible()
    // The flux of k q/r² through a sphere around the charge is 4πkq whatever the radius, here 4π.
    // Away from r = 0 the divergence vanishes, so the volume side cannot match it.
    await expect(formula(app, /= 4 \\pi \\approx 12\.566/)).toHaveCount(1)
    await expect(pane(app).getByText('singular donde r = 0')).toBeVisible()

    // Merely visiting another tab keeps the answer; changing the field, as below, empties it.
    await app.tab('Campo')
    await app.tab('Teoremas')
    await expect(pane(app).getByText('Los miembros NO coinciden')).toBeVisible()
    await app.tab('Campo')
    await pane(app).getByLabel('Componente r', { exact: true }).fill('k*q*r')
    await app.tab('Teoremas')
    await expect(pane(app).locator('.vc-out')).toBeEmpty()

    await app.tab('Campo')
    await button(app, 'Calcular').click()
    await pane(app).getByLabel('Sistema de coordenadas').selectOption('cartesian')
    await expect(pane(app).locator('.vc-out').first()).toBeEmpty()
    // There is no r among x, y and z: the field waits for its own system.
    await expect(first('Componente x')).toHaveValue('0')
    await expect(pane(app).getByText('Ya no cuenta: F k*q*r, 0, 0.')).toBeVisible()
    // Polar coordinates have an r as well, but the field was written for the spherical system and
    // returns only there.
    await pane(app).getByLabel('Sistema de coordenadas').selectOption('polar')
    await expect(first('Componente r')).toHaveValue('0')
    await pane(app).getByLabel('Sistema de coordenadas').selectOption('spherical')
    await expect(first('Componente r')).toHaveValue('k*q*r')
    await pane(app).getByLabel('Sistema de coordenadas').selectOption('cartesian')
    // Written by hand in Cartesian coordinates, r is a parameter like k and q, and the plot cannot
    // start without its value.
    await first('Componente x').fill('k*q*r')
    await button(app, 'Graficar campo').click()
    await expect(pane(app).getByText('Falta el valor de r.')).toBeVisible()

    // The theorem stays chosen in the other system.
    await app.tab('Teoremas')
    await expect(first('Teorema')).toHaveValue('gauss')
    await first('Teorema').selectOption('green')

    // What repeats the field is that of the field, also after it has changed, until something else is written there.
    for (const text of ['-y', 'x*y']) {
      await app.tab('Campo')
      await first('Componente x').fill(text)
      await expect(first('Identidades: F x')).toHaveValue(text)
      await app.tab('Teoremas')
      await expect(first('P')).toHaveValue(text)
    }
    // Writing in P detaches Q too: Q keeps its 0 below although the y component becomes 5x.
    await first('P').fill('y^2')
    await app.tab('Campo')
    await first('Componente x').fill('5x')
    await first('Componente y').fill('5x')
    await app.tab('Teoremas')
    await expect(first('P')).toHaveValue('y^2')
    await expect(first('Q')).toHaveValue('0')

    await app.tab('Ejemplos')
    await pane(app).getByText('Flujo de Poiseuille').click()
    await button(app, 'Graficar campo').click()
    await expect(pane(app).getByText('F — corte y = 0')).toBeVisible()
  })

  test('the point of a directional derivative and what x, y and z are in other coordinates stay, and are said', async ({
    app,
  }) => {
    await app.open('vector')
    const field = (name: string) => pane(app).getByLabel(name, { exact: true })
    await field('Sistema de coordenadas').selectOption('cartesian')
    await field('Tipo de campo').selectOption('scalar')
    await pane(app).getByText('Derivada direccional D_u f').click()
    // Fills just the given fields and asks again, so that the omitted ones show what the form has
    // kept.
    async function derive(fields: Record<string, string>) {
      for (const [name, text] of Object.entries(fields)) await field(name).fill(text)
      await button(app, 'Derivada direccional').click()
    }
    const place = pane(app).getByText('En el punto')
    await derive({ 'Campo f': 'x*y*z', 'Punto x': '1', 'Punto y': '1', 'Punto z': '2' })
    await expect(place).toHaveText('En el punto (1, 1, 2):')
    // The direction (3, 4) has length 5 and the gradient is (2x, 2y), so the derivative is (3·2x +
    // 4·2y)/5 = 6x/5 + 8y/5. The point is not written again and must still be (1, 1, 2).
    await derive({ 'Campo f': 'x^2 + y^2', 'Dirección x': '3', 'Dirección y': '4' })
    await expect(
      pane(app).getByText('D_{\\hat u} f = \\frac{6 x}{5} + \\frac{8 y}{5}').first(),
    ).toBeAttached()
    await expect(place).toHaveText('En el punto (1, 1, 2):')
    // Only x and y are given; the 2 of z comes from the first request.
    await derive({ 'Punto x': '1', 'Punto y': '2' })
    await expect(place).toHaveText('En el punto (1, 2, 2):')

    await field('Sistema de coordenadas').selectOption('custom')
    // The custom system starts with a definition of its own for x, and the answer has to state it
    // along with the scale factor typed next.
    await expect(field('x')).toHaveValue('u*cos(v)')
    await field('h1').fill('sqrt(u^2 + v^2)')
    await button(app, 'Calcular').click()
    await expect(
      pane(app).getByText('Con h₁ = sqrt(u^2 + v^2), h₂ = u, x = u*cos(v), y = u*sin(v) y z = w.'),
    ).toBeVisible()
  })
})

test.describe('on a phone', () => {
  test.use(PHONE)

  test('with the keypad, a wire with a current is loaded, integrated, plotted and scripted', async ({
    app,
  }) => {
    // The stored density is far beyond any usual value, yet the plot below has to finish within
    // the ordinary wait.
    await app.save('vector', { tab: 'examples', plot: { density: 1e6 } })
    await app.open('vector')
    // The search text arrives in two pieces; the second must continue the first instead of
    // replacing it.
    await app.keyIn('amp')
    await app.keyIn('ere')
    await app.press('enter')
    await expect(pane(app).locator('.vc-badge[data-ok=false]')).toHaveText(/conservativo/)
    await app.press('tab enter')
    // Once around the wire, the length 2πρ cancels the denominator of mu0*vI/(2πρ), so the result
    // does not depend on the radius.
    await expect(formula(app, /d\\mathbf r = 1$/)).toHaveCount(1)
    await app.press('shift tab menu 5')
    // The keys that follow act on the finished plot, so its computation has to be over.
    await expect(pane(app).locator('.pm-plane')).toHaveAttribute('aria-busy', 'false')
    await app.press('up')
    await expect(pane(app).getByRole('textbox', { name: 'Valor de Corte c' })).toHaveValue('c = 0.1')
    await app.press('enter right')
    await expect(pane(app).getByText('F — corte y = 0')).toBeVisible()
    await app.press('tab tab left')
    await expect(pane(app).getByLabel('Código generado')).toContainText('F = {0, mu0*vI/(2*Pi*rho), 0};')
  })
})

/*
 * Drives the differential equations page in a browser and compares what it shows with known
 * answers. A test stores a record with app.save where it needs one, opens the page, acts on the
 * visible tab panel and waits for text, curves or errors in it; the save has to come before the
 * open that is to read it. Choices from a list pass through one loop, which waits for the end of
 * the computation before the caller's own check. The desktop tests use pointer and keyboard, the
 * phone test only the keypad.
 */
import type { Locator } from '@playwright/test'
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

/**
 * A locator is resolved at each use, so after a change of tab the same call means the panel now
 * shown.
 */
const pane = (app: App) => app.screen.getByRole('tabpanel').filter({ visible: true })
const plane = (app: App) => pane(app).locator('canvas').first()

/** The computation has ended without an error, and every formula could be typeset. */
async function expectAnswer(app: App, what?: string) {
  // A count of 1 fails both while the element still says busy and when the panel holds no such
  // element. It has to be awaited before the errors are counted, since an unfinished computation
  // may simply not have failed yet.
  await expect(pane(app).locator('[aria-busy=false]'), what).toHaveCount(1)
  await expect(pane(app).locator('[role=alert], .katex-error'), what).toHaveCount(0)
}

/**
 * The label may match in part and more than once, hence the first field. Filling replaces the
 * whole text, and Enter hands it over.
 */
async function write(app: App, label: string, text: string) {
  const field = pane(app).getByLabel(label).first()
  await field.fill(text)
  await field.press('Enter')
}

/**
 * Presses down until the control has the focus, one press for each attempt, with no pause between
 * attempts. The press comes before the check, so a control that has the focus already is left and
 * must be reached again.
 */
const walkTo = (app: App, control: Locator) =>
  expect(async () => {
    await app.press('down')
    expect(await control.evaluate((el) => el === document.activeElement)).toBe(true)
  }).toPass({ intervals: [0] })

async function forEachChoice(app: App, label: string, check: (name: string) => Promise<void>) {
  const list = pane(app).getByRole('combobox', { name: label, exact: true })
  // The names are read once, before any choice is made. The entry 'Ejemplos…' is the caption of
  // the list and loads nothing to check.
  for (const name of await list.locator('option').allTextContents()) {
    if (name === 'Ejemplos…') continue
    await list.selectOption({ label: name })
    await expectAnswer(app, name)
    await check(name)
  }
}

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('every example of Resolver is solved by every type that fits it', async ({ app }) => {
    // Triples the time limit, for every example is solved once for each type that fits it.
    test.slow()
    await app.open('ode')
    const used = new Set<string>()
    await forEachChoice(app, 'Ejemplos', async (name) => {
      await expect(pane(app).locator('.nx-legend'), name).toBeAttached()
      // These locators go by position among the enabled chips and are looked up again at each use,
      // so that set must stay the same while its chips are clicked in turn.
      for (const chip of await pane(app).locator('.chip:enabled').all()) {
        // Sent straight to the chip, so it needs neither scrolling nor a free spot under the
        // pointer.
        await chip.dispatchEvent('click')
        await expectAnswer(app, name)
        await expect(chip, name).toHaveAttribute('aria-pressed', 'true')
        await expect(pane(app).locator('.nx-warn'), name).toHaveCount(0)
        used.add(await chip.innerText())
      }
    })
    // The set counts a type once however many examples it fits, so 15 is reached only if the
    // examples together offer 15 different types.
    expect(used.size).toBe(15)
  })

  test('the other tabs run all their examples and topics', async ({ app }) => {
    test.slow()
    await app.save('ode', { tab: 'field' })
    await app.open('ode')
    const isDrawn = (name: string) => expect(pane(app).locator('.nx-legend').first(), name).toBeAttached()
    for (const tab of ['Pendientes', 'Fase', 'Numérico', 'Laplace']) {
      await app.tab(tab)
      await forEachChoice(app, 'Ejemplos', async (name) => {
        await isDrawn(name)
        if (tab === 'Laplace') await expect(pane(app), name).toContainText('✓ Verificada')
      })
    }
    await pane(app).getByRole('button', { name: 'Función de transferencia' }).click()
    await forEachChoice(app, 'Ejemplos', isDrawn)
    await app.tab('Especiales')
    await forEachChoice(app, 'Tema', isDrawn)
    // The topic of series has examples of its own, buttons whose names end in '= 0', which the
    // loop over the topics does not press.
    await pane(app).getByLabel('Tema').selectOption('series')
    for (const example of await pane(app).getByRole('button', { name: /= 0$/ }).all()) {
      await example.click()
      await expectAnswer(app)
      await expect(pane(app)).toContainText('y₂ (serie truncada)')
    }
  })

  test('what is drawn and what is kept belong to the equation', async ({ app }) => {
    // The conditions stand at two points, 0 and 1, so a request for both at one point is the
    // answer. The stored result, whose data is a bare number, must not keep the page from saying
    // so.
    await app.save('ode', { solve: { expr: "y'' = -y^3 + x, y(0)=0, y(1)=1", last: { data: 7 } } })
    await app.open('ode')
    await expect(pane(app)).toContainText('necesita y, y′ en un mismo punto')
    await write(app, 'EDO y condiciones', 'dy/dt = log(t) y, y(2)=50')
    await pane(app).getByText('Abrir en Pendientes').click()
    // The independent variable t has become x, and log is decimal: log(t) turns into ln(x)/ln(10).
    // The spaces in the pattern are optional.
    await expect(pane(app).getByLabel('y′ = f(x, y) =')).toHaveValue(/^y ?\* ?ln\(x\) ?\/ ?ln\(10\)$/)
    // Three isoclines, and the solution that was asked for
    await expect(plane(app)).toHaveAttribute('data-curves', '4')
    await app.tab('Resolver')
    await write(app, 'EDO y condiciones', "y'' + 4y = sen 2x")
    await expect(pane(app).locator('.asked annotation')).toHaveText(/^y/)
    await write(app, 'EDO y condiciones', "y' = (")
    await expect(pane(app).getByRole('alert')).toBeVisible()
    // After reopening, the equation that failed must show its error again and not the solution of
    // an earlier one.
    await app.open('ode')
    await expect(pane(app).getByRole('alert')).toBeVisible()
    await expect(pane(app)).not.toContainText('Solución general')
  })

  test('a tap adds a curve and a double click none; an autonomous equation has its phase line', async ({
    app,
  }) => {
    // Only the first seed is a pair of numbers. One tap brings the count to 2, so the entry 'x'
    // draws nothing.
    await app.save('ode', { tab: 'field', field: { showIso: false, seeds: [[0, 1], 'x'] } })
    await app.open('ode')
    await plane(app).click({ position: { x: 60, y: 60 } })
    await expect(plane(app)).toHaveAttribute('data-curves', '2')
    // Had the double click added a curve, one undo would leave 2 and not 1.
    await plane(app).dblclick({ position: { x: 120, y: 90 } })
    await pane(app).getByText('Deshacer').click()
    await expect(plane(app)).toHaveAttribute('data-curves', '1')
    // The slope is zero at y = π/2 = 1.5708 and positive on both sides: solutions approach from
    // below and leave above. The derivative −cos(y) is zero there too, so its sign cannot decide
    // the stability.
    await write(app, 'y′ = f(x, y) =', '1 - sin(y)')
    await expect(pane(app)).toContainText('y = 1.5708: f′(y*) = 0 → semiestable')
    // The curve through the same point, for another equation.
    await expect(plane(app)).toHaveAttribute('data-curves', '1')
    // The semicolon parts the coordinates, which leaves the comma free to be the decimal sign of
    // 0,5.
    await write(app, 'Trazar por el punto', '1; 0,5')
    await expect(plane(app)).toHaveAttribute('data-curves', '2')
    // The field now reads 1 - sin(y)*2, which vanishes at sin(y) = 1/2, y = π/6 = 0.523599, with
    // the derivative −2·cos(π/6) = −1.732.
    await pane(app).getByLabel('y′ = f(x, y) =').press('End')
    await app.page.keyboard.type('*2')
    await app.page.keyboard.press('Enter')
    await expect(pane(app)).toContainText('y = 0.523599: f′(y*) = −1.732')
    await expect(plane(app)).toHaveAttribute('data-curves', '2')
    // The field is empty again, and the curve far off.
    await write(app, 'Trazar por el punto', '1.500; 0,5')
    await expect(pane(app)).toContainText('«1.500» se lee como 1500')
    await app.tab('Fase')
    // Beside −0,5 the point of 1.200 marks thousands. The determinant is 0·0 − 1200·(−0.5) = 600;
    // read as 1.2 it would be 0.6.
    await write(app, 'x′ = f(x, y) =', '1.200y')
    await write(app, 'y′ = g(x, y) =', '-0,5x')
    await expect(pane(app)).toContainText('Δ=600')
    await expect(pane(app)).toContainText('«1.200» se lee como 1200')
  })
})

test.describe('on a phone', () => {
  test.use(PHONE)

  test('the keypad alone writes an equation, chooses its method and traces a curve', async ({ app }) => {
    // With no seeds and no isoclines the plane starts without curves, so the single one counted at
    // the end is the one typed here.
    await app.save('ode', { solve: { expr: '' }, field: { showIso: false, seeds: [] } })
    await app.open('ode')
    await app.press('shift x ddx eq x shift x enter')
    await expect(pane(app)).toContainText('Método: Variables separables')
    // This equation is both separable and linear. The walk stops on the chip of the first method,
    // and one step to the right with Enter picks the other.
    await walkTo(app, pane(app).getByTitle('Resolver como Separable'))
    await app.press('right enter')
    await expect(pane(app)).toContainText('Método: Lineal de primer orden')
    await app.press('tab')
    await walkTo(app, pane(app).getByLabel('Trazar por el punto'))
    await app.press('1 comma 2 enter')
    await expect(plane(app)).toHaveAttribute('data-curves', '1')
    await expect(plane(app)).toBeInViewport({ ratio: 1 })
  })
})

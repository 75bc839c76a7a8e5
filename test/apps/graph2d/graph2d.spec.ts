/*
 * Drives the 2D graphs as a user does: by keypad and touch on a phone, by mouse and keyboard on a
 * desktop. Most tests open the app, enter lines through the helpers of `graphOf`, and compare the
 * status, the list or the axis ranges with values that follow from the lines. Awaited expectations
 * retry until they hold, but `ranges()` is read once, after the canvas has come to rest. Positions
 * from `at()` assume the standard view, x from −10 to 10, even after a test has changed the view.
 */
import { readFileSync } from 'node:fs'
import { DESKTOP, expect, PHONE, test } from '../../app.ts'
import { graphOf } from './graph.ts'

test.describe('on a phone', () => {
  test.use(PHONE)

  test('by keypad alone: a line, its trace, an integral and the ranges', async ({ app }) => {
    const { status, lines, ranges } = graphOf(app)
    await app.open('graph2d')
    await app.press('x sq enter ok right right right right right')
    await expect(status).toContainText(/x = 1\s*y = 1/)
    // The first bound is the traced x = 1, and five more steps lead to 2. The integral of x²
    // between them is (8 − 1)/3 = 2.3333333.
    await app.press(`menu 3 4 ok ${'right '.repeat(5)}ok`)
    await expect(status).toContainText('∫[1, 2] f(x) dx = 2.3333333')
    // x mín becomes 5 and x máx 2, so the dialog refuses and stays open, with the focus where the
    // next keys can correct x máx.
    await app.press('menu 1 1 5 down 2 ok')
    await expect(app.screen.getByRole('dialog').getByRole('alert')).toHaveText(
      '«x mín» tiene que ser menor que «x máx».',
    )
    // The 8 replaces the refused 2, and the fraction −1/2 is taken as −0.5. The 5 from the first
    // attempt is kept.
    await app.press('8 down neg 1 frac 2 down 9 ok')
    expect(await ranges()).toEqual([5, 8, -0.5, 9])

    await app.keyIn('a')
    await app.press('sin x rpar enter')
    await expect(lines).toHaveText(['x^2', 'a sin(x)'])
    await expect(app.screen.getByRole('slider', { name: 'Parámetro a' })).toBeInViewport()
  })

  test('by keypad alone: a slider is moved, a line corrected and deleted, the table read', async ({
    app,
  }) => {
    const { lines } = graphOf(app)
    await app.open('graph2d')
    await app.keyIn('ax')
    // The 8 goes into the slider's maximum, and the two steps to the right leave a at 1.2, which
    // the table below depends on.
    await app.press('enter up 8 ok up right right')
    await expect(app.screen.getByLabel('Valor de Parámetro a')).toHaveValue('1.2')
    await expect(app.screen.getByLabel('Máximo de a')).toHaveValue('8')
    await app.press('up up up up up right ok ok right sq ok')
    await expect(lines).toHaveText(['ax^2'])
    await app.press('menu 4 tab right 3 ok left 3 0 ok')
    // The cells of a row join without a space: x = 33 and 1.2 · 33² = 1306.8. The 33 is one step
    // of 3 after 30.
    await expect(app.screen.locator('tbody tr').filter({ hasText: /^331306.8$/ })).toBeInViewport()
    await app.press('tab up up up up up up up left ok')
    await expect(lines).toHaveCount(0)
  })

  test('extrema, intersections, lengths and polar areas', async ({ app }) => {
    const { add, status } = graphOf(app)
    await app.open('graph2d')
    await add('(x-1)^4 + 5')
    await app.press('menu 3 2')
    await expect(status).toContainText('Mínimo: (1, 5)')
    await app.press('2 1 enter menu 3 3')
    // The second line is y = 21, and (x − 1)⁴ + 5 = 21 gives x − 1 = ±2, so either −1 or 3 may be
    // reported.
    await expect(status).toContainText(/Intersección y1: \((−1|3), 21\)/)
    await app.press('tab')
    await add('r = sqrt(4cos(2θ))')
    await app.press(`menu 3 6 ok ${'right '.repeat(10)}ok`)
    await expect(status).toContainText('r² dθ = 0.5')
    await app.press('menu 3 7')
    // The whole curve r² = 4cos(2θ) is a lemniscate, whose length is 2 · 5.24411… = 10.4882…;
    // further digits may follow in the text.
    await expect(status).toContainText('dθ = 10.4882')
  })

  test('two fingers side by side stretch the x axis alone', async ({ app, page }) => {
    const { at, ranges } = graphOf(app)
    await app.open('graph2d')
    await app.press('x enter')
    const before = await ranges()
    const device = await page.context().newCDPSession(page)
    const touch = async (type: 'touchStart' | 'touchMove' | 'touchEnd', ...xs: number[]) => {
      // The index serves as the finger's id, so a finger keeps its identity from start to move.
      // Both lie at the same height, y = 3, which leaves the y axis nothing to stretch by.
      const touchPoints = (await Promise.all(xs.map((x) => at(x, 3)))).map(([x, y], id) => ({ x, y, id }))
      await device.send('Input.dispatchTouchEvent', { type, touchPoints })
    }
    await touch('touchStart', -3.5, 3.5)
    // The fingers go from 7 to 14 units apart around x = 0, so the 20 units of the x axis shrink
    // to 10, from −5 to 5.
    await touch('touchMove', -7, 7)
    await touch('touchEnd')
    expect(await ranges()).toEqual([expect.closeTo(-5, 1), expect.closeTo(5, 1), before[2], before[3]])
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('a slider is kept, and plots from the calculator and the notebook join in order', async ({
    app,
    page,
  }) => {
    const { add, lines } = graphOf(app)
    await app.open('graph2d')
    await add('a x')
    await app.screen.getByRole('slider', { name: 'Parámetro a' }).fill('3')
    await app.open('calculator')
    // The result must have arrived before the entry is recalled, so its decimals are awaited. They
    // are cut, not rounded: log 5 is 0.69897, which contains 0.698. String keys keep their order,
    // and with it the order of the lines below.
    for (const [keys, decimal] of Object.entries({ 'ln 2 rpar': '0.693', 'log 5 rpar': '0.698' })) {
      await app.screen.locator('math-field').click()
      await app.press(`${keys} enter`)
      await expect(app.screen.locator('.calc-entry').last()).toContainText(decimal)
      await app.press('up')
      await app.screen.getByRole('button', { name: 'Graficar' }).click()
      await expect(app.screen).toHaveAttribute('data-app', 'graph2d')
      await app.switchTo('calculator')
    }
    await app.switchTo('cas')
    await app.screen.locator('math-field').first().click()
    await app.press('ln x rpar enter')
    await page.getByRole('button', { name: 'Graficar' }).filter({ visible: true }).click()
    await expect(lines).toHaveText(['a x', 'ln(2)', 'log10(5)', 'ln(x)'])
    // The plots that joined must not reset the slider that was moved to 3 before them.
    await expect(app.screen.getByLabel('Valor de Parámetro a')).toHaveValue('3.0')
  })

  test('how 1.234 was read beside 2,5 is told under its line, and of several points at once', async ({
    app,
    page,
  }) => {
    const { add, lines } = graphOf(app)
    const notes = page.getByText('«1.234» se lee como 1234,')
    await app.open('graph2d')
    // The comma in 2,5 is a decimal one, so the point in 1.234 can only group thousands, and the
    // semicolons separate the coordinates.
    await add('A(1.234; 0), B(2,5; 0)')
    await expect(notes).toBeVisible()
    await expect(lines).toHaveText(['A = (1234; 0)', 'B = (2,5; 0)'])
    // The note about several points goes away by itself. The one for a single line, below, belongs
    // to that line.
    await expect(notes).toHaveCount(0)
    await add('A(1,250), B(2,500)', 'y = 2,5x + 1.234')
    await expect(notes).toHaveCount(1)
    // This counts notes about any number, so the points with 1,250 and 2,500 must have caused
    // none.
    await expect(page.getByText('se lee como')).toHaveCount(1)
  })

  test('a letter takes a fraction also where its slider has whole steps', async ({ app }) => {
    // The saved slider has whole steps, so 3/2 lies between two of them. It must be neither
    // rounded nor rewritten as a decimal.
    await app.save('graph2d', {
      objects: [{ src: 'a x' }],
      sliders: { a: { value: 1, min: -50, max: 50, step: 1 } },
    })
    await app.open('graph2d')
    const value = app.screen.getByLabel('Valor de Parámetro a')
    await value.fill('3/2')
    await value.press('Enter')
    await expect(value).toHaveValue('3/2')
  })

  test('a line that was sent is edited where one clicks into it', async ({ app, page }) => {
    const { add, lines } = graphOf(app)
    await app.open('graph2d')
    await add('x^2+3')
    await lines.dblclick()
    const line = app.screen.getByLabel('Editar y1')
    // The click has to put the caret behind the 3, so that Backspace removes it and the 4 takes
    // its place. A caret elsewhere would give another line.
    await line.click({ position: { x: 100, y: 10 } })
    await page.keyboard.press('Backspace')
    await page.keyboard.type('4\n')
    await expect(lines).toHaveText(['x^2+4'])
  })

  test('the data and the fit of a sheet arrive, and fill the view', async ({ app }) => {
    const { lines, ranges } = graphOf(app)
    await app.open('sheet')
    await app.press('menu')
    for (const name of ['Ejemplos', 'Péndulo simple'])
      await app.screen.getByRole('menuitem', { name }).click()
    await app.tab('Gráfica')
    await app.screen.getByRole('button', { name: 'Enviar datos y ajuste' }).click()
    await expect(lines).toHaveText([/^datos/, /^ajuste/])
    await expect(app.screen.getByText(/Lineal: y = .* R² = 0.9999/)).toBeVisible()
    // The second number is x máx. In the standard view it would be 10, so a value under 2 shows
    // that the view was fitted to the data.
    expect((await ranges())[1]).toBeLessThan(2)
  })

  test('lines are refused, corrected and limited; the table and an area follow a playing slider', async ({
    app,
  }) => {
    const { add, entry, lines, menu, settled } = graphOf(app)
    const { screen, page } = app
    await app.open('graph2d')
    await add('foo(x)')
    // A refused line stays in the field for correction; the next `add` overwrites it, since `fill`
    // replaces the whole text.
    await expect(entry).toHaveValue('foo(x)')
    await add('a x', 'area(y1, 0, 2)')
    await lines.first().dblclick()
    await page.keyboard.type('^2\n')
    await screen.getByLabel('Mínimo de x').fill('-0,5')
    await page.keyboard.press('Tab')
    // Leaving the field rewrites the line with its new bound, and that must not take the focus
    // from the next field.
    await expect(screen.getByLabel('Máximo de x')).toBeFocused()
    await expect(lines.first()).toHaveText('a x^2, x >= -0.5')

    await menu('Tabla de valores')
    await screen.getByLabel('Incremento de x').fill('0,25')
    await page.keyboard.press('Enter')
    // The cells join again. At −0.75 the line is undefined, as x starts at −0.5, hence the dash;
    // at 0.25 it is 0.25² = 0.0625 with a = 1.
    await expect(screen.locator('tbody tr').filter({ hasText: /^(−0.75|0.25)/ })).toHaveText([
      '−0.75—',
      '0.250.0625',
    ])

    const value = screen.getByLabel('Valor de Parámetro a')
    await screen.getByRole('button', { name: 'Animar a' }).click()
    await expect(value).toHaveValue(/^[2-5]/)
    await screen.getByRole('button', { name: 'Pausar a' }).click()
    await settled()
    // The value is read only after the pause, when it no longer changes. The typographic minus has
    // to be replaced, or `Number` would give NaN.
    const a = Number((await value.inputValue()).replace('−', '-'))
    // The area of a x² from 0 to 2 is 8a/3, so a = 3 would give 8. `Number` drops the trailing
    // zeros that `toPrecision` adds.
    await expect(screen.getByText('|A| =')).toContainText(
      `|A| = ${Number(Math.abs((8 * a) / 3).toPrecision(8))}`,
    )
  })

  test('the mouse traces, seeds a field, pans, stretches an axis and zooms', async ({
    app,
    page: { mouse },
  }) => {
    const { add, at, status, ranges, menu, settled } = graphOf(app)
    const drag = async (from: [number, number], to: [number, number]) => {
      await mouse.move(...from)
      await mouse.down()
      await mouse.move(...to, { steps: 3 })
      await mouse.up()
    }
    await app.open('graph2d')
    await add('x^2/4', "y' = x - y")
    await settled()
    await mouse.click(...(await at(4, 4)))
    await expect(status).toContainText(/y1\s*x = 4\s*y = 4/)
    // At x = −4 the curve is at 4, far from this click at −3, so the click seeds a solution
    // instead of tracing.
    await mouse.click(...(await at(-4, -3)))
    await expect(app.screen.getByText('Toca el plano')).toBeHidden()
    await menu('Borrar curvas solución')
    await expect(app.screen.getByText('Toca el plano')).toBeVisible()

    // The y range depends on the canvas's proportions, so it is read rather than assumed.
    const [, , bottom = 0, top = 0] = await ranges()
    const near = (...values: number[]) => values.map((value) => expect.closeTo(value, 1))
    // A drag along the axis from −3 to −6 doubles the scale around 0: x shrinks to −5 to 5 and y
    // stays.
    await drag(await at(-3, 0), await at(-6, 0))
    expect(await ranges()).toEqual(near(-5, 5, bottom, top))
    // The view is now twice as wide on the page, so 2 standard units to the left are 1 unit of x,
    // while 1 downwards is still 1 of y. Both ranges rise by 1.
    await drag(await at(4, 4), await at(2, 3))
    expect(await ranges()).toEqual(near(-4, 6, bottom + 1, top + 1))
    await mouse.move(...(await at(0, 0)))
    await mouse.wheel(0, 2000)
    // The wheel doubles the ranges around the pointer, which lies at (1, 1) since the drag: x goes
    // from 1 ± 5 to 1 ± 10, that is −9 to 11.
    expect(await ranges()).toEqual(near(-9, 11, 2 * bottom + 1, 2 * top + 1))
  })

  test('the SVG is made of paths and texts and looks like the PNG; LaTeX is saved and copied', async ({
    app,
    page,
  }) => {
    const { add, menu } = graphOf(app)
    await page.context().grantPermissions(['clipboard-write'])
    await app.open('graph2d')
    await add('y > x^2 + 3', 'x^2 + y^2 <= 4', 'area(sin x, -9, -3)', 'v = (6, -4)', '(5, 2)', 'tan(x/3)')
    const exported = async (label: string) => {
      // The wait for the download starts before the click, or a quick one could be missed.
      const [download] = await Promise.all([page.waitForEvent('download'), menu('Exportar', label)])
      return readFileSync(await download.path())
    }
    const [png, svg, tex] = [await exported('PNG'), await exported('SVG'), await exported('LaTeX')]
    expect(String(tex)).toContain('\\addlegendentry{$y1$}')
    await expect(page.getByText('Código LaTeX (pgfplots) descargado y copiado.')).toBeVisible()
    // Dashes and texts may come in either order, and the `s` flag lets the pattern run across line
    // breaks.
    expect(String(svg)).toMatch(/stroke-dasharray.*<text|<text.*stroke-dasharray/s)
    expect(String(svg)).not.toMatch(/<image|NaN/)

    const sources = [
      `data:image/png;base64,${png.toString('base64')}`,
      `data:image/svg+xml;base64,${svg.toString('base64')}`,
    ]
    const blank = await page.context().newPage()
    const unlike = await blank.evaluate(async (sources) => {
      const images = sources.map((src) => Object.assign(new Image(), { src }))
      await Promise.all(images.map((image) => image.decode()))
      const { width, height } = images[0]!
      const [a, b] = images.map((image) => {
        const ctx = new OffscreenCanvas(width, height).getContext('2d')!
        ctx.drawImage(image, 0, 0, width, height)
        return ctx.getImageData(0, 0, width, height).data
      })
      // Lines of the grid fall on other half pixels; a missing shade differs over whole rows.
      const differs = (k: number) => Math.abs(a![k]! - b![k]!) > 20
      // A pixel has four bytes, so the second place is four rows down and four pixels to the
      // right. A thin line that is slightly displaced seldom differs at both, while a missing area
      // does. The result is a share of all bytes.
      return a!.filter((_, k) => differs(k) && differs(k + 16 * width + 16)).length / a!.length
    }, sources)
    expect(unlike).toBeLessThan(0.003)
  })

  test('a real keyboard types from the graph, zooms, and traces on a logarithmic axis', async ({
    app,
    page: { keyboard },
  }) => {
    const { canvas, status, ranges, menu } = graphOf(app)
    await app.open('graph2d')
    await keyboard.type('x+1\n')
    await canvas.press('-')
    // One press of the minus key widens the view by half: x máx goes from 10 to 15.
    expect((await ranges())[1]).toBe(15)
    await menu('Estilos')
    await app.screen.getByLabel('Eje x logarítmico').check()
    for (const key of ['Escape', 'Enter', 'ArrowRight']) await keyboard.press(key)
    await expect(status).toContainText(/x = 10.5\s*y = 11.5/)
  })

  test('a constant from the catalog is written into the line', async ({ app, page }) => {
    await app.open('graph2d')
    await app.press('2 shift menu')
    await page.locator('.overlay input').fill('tau')
    await page.keyboard.press('Enter')
    // The 2 was typed before the catalog opened, so the constant has to land behind it and not
    // replace it.
    await expect(graphOf(app).entry).toHaveValue('2tau')
  })
})

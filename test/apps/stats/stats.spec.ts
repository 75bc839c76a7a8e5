/*
 * Browser tests that drive the statistics app through its screen on a phone, a laptop and a
 * desktop, and check the text, the charts and the storage that result. Many tests seed a state
 * with app.save before app.open, because the app starts from what is stored; they then act by
 * keypad, keyboard, touch or menu. Helpers look for what is on screen, while savedLists reads
 * localStorage and so sees what was persisted. The expected texts are Spanish and often run a
 * label and its value together, as in "n8x̄5", since neighbouring elements are joined without a
 * space.
 */
import type { Locator } from '@playwright/test'
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

/**
 * An exact label keeps 'a' and 'b' from matching every label that contains the letter. Hidden
 * fields are dropped because Playwright refuses to act on a locator that matches more than one
 * element.
 */
const field = (app: App, name: string) =>
  app.screen.getByLabel(name, { exact: true }).filter({ visible: true })
const pane = (app: App) => app.screen.getByRole('tabpanel')
const toast = (app: App, text: string) => expect(app.page.getByText(text).first()).toBeVisible()
/**
 * Both indices count from 0, so (7, 0) is the eighth value of the first list.
 */
const cell = (app: App, r: number, c: number) => app.screen.locator(`td[data-r="${r}"][data-c="${c}"]`)
/**
 * Reads the storage once and does not wait, so callers wrap it in expect.poll. With nothing stored
 * the result is undefined, not an empty object.
 */
const savedLists = (app: App) =>
  app.page.evaluate(() => JSON.parse(localStorage.getItem('tavelo:stats') ?? '{}').lists)

/**
 * Labels go from the outer entry inwards, and each click has to reveal the next one. hasText
 * matches part of a text, so first() decides when one label is contained in another.
 */
async function fromMenu(app: App, ...labels: string[]) {
  await app.press('menu')
  for (const label of labels) await app.screen.locator('.g2d-menu-item', { hasText: label }).first().click()
}

/** How many pixels have a colour: paper, grid and axes are grey. */
const inkOf = (canvas: Locator) =>
  canvas.evaluate((canvas: HTMLCanvasElement) => {
    const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height)
    let coloured = 0
    // Four bytes make a pixel: red, green, blue and alpha. Alpha is not looked at.
    for (let i = 0; i < data.length; i += 4) {
      const channels = [data[i]!, data[i + 1]!, data[i + 2]!]
      // The spread of the channels tells colour from grey at any brightness: (120, 120, 120) gives
      // 0, while (200, 40, 40) gives 160 and counts.
      if (Math.max(...channels) - Math.min(...channels) > 50) coloured++
    }
    return coloured
  })

test.describe('on a phone', () => {
  test.use(PHONE)

  test('on a low one, a distribution is asked and answered without scrolling', async ({ app, page }) => {
    // Set before the app opens, so that the first layout is already made for the low screen.
    await page.setViewportSize({ width: 375, height: 553 })
    await app.open('stats')
    await app.tab('Distrib.')
    for (const name of ['Distribución', 'μ (media)', 'σ (desviación)', 'Calcular', 'a', 'b'])
      await expect(field(app, name)).toBeInViewport({ ratio: 1 })
    await expect(pane(app).locator('.sta-formula').first()).toBeInViewport({ ratio: 0.9 })
  })

  test('a list typed on the keypad is described and drawn, and outlives a reload', async ({ app }) => {
    await app.open('stats')
    // Seven values are entered, then an eighth is begun and wiped. Here shift del clears only the
    // entry being typed: the mean of 5 below needs all seven values before it.
    await app.press('2 enter 4 enter 4 enter 4 enter 5 enter 5 enter 7 enter 1 shift del')
    await app.press('sqrt 9 rpar enter')
    await toast(app, '«sqrt(9)» no es un número válido.')
    // The last value is written as 18/2, which is taken as 9, while the root above was refused.
    // The eight values add up to 40, so the mean is 5; their squared deviations add up to 32, so σ
    // = √(32/8) = 2 and s = √(32/7) = 2.1380899.
    await app.press('shift del 1 8 frac 2 tab')
    for (const row of ['Media x̄5', 'Desviación σ2σx', 'Desviación s2.1380899'])
      await expect(pane(app)).toContainText(row)
    // From L1 a step to the left wraps round to L6, which is empty; the step to the right then has
    // to bring L1 back for the rest of the test.
    await app.press('down left')
    await expect(pane(app).getByRole('alert')).toContainText('La lista L6 está vacía.')
    await app.press('right')

    await app.tab('Inferencia')
    await expect(pane(app)).toContainText('Lista L1, 8 datos · μ₀ 165')
    await field(app, 'μ₀ (valor de H₀)').click()
    // The typed 4 must replace the default 165 rather than be appended to it.
    await app.press('4 enter')
    await expect(pane(app)).toContainText('Lista L1, 8 datos · μ₀ 4')
    await expect(pane(app)).toContainText('n8x̄5')
    await app.tab('Descriptiva')
    await app.press('tab down')
    // The order matters: each press of the right key moves on one kind, so this list has to follow
    // the order in which the app offers them.
    for (const kind of [
      'Histograma',
      'Polígono de frecuencias',
      'Ojiva (acumulada)',
      'Caja y bigotes',
      'Barras (valores)',
      'Dispersión',
    ]) {
      // Polled, because the canvas can be in the page before its chart is drawn.
      await expect.poll(() => inkOf(pane(app).getByRole('img', { name: kind }))).toBeGreaterThan(50)
      await app.press('right')
    }
    // Opening the app again stands for the reload. The 9 typed as 18/2 has to come back from
    // storage in its row.
    await app.open('stats')
    await app.tab('Datos')
    await expect(cell(app, 7, 0)).toHaveText('9')
  })

  test('the keypad writes a variable with its uncertainty', async ({ app }) => {
    const v = { 'gum-prop': { vars: '', expr: 'x^2' } }
    await app.save('stats', { lists: {}, tab: 'inf', inf: { proc: 'gum-prop', v } })
    await app.open('stats')
    // The keys spell x = 3 ± 1/4. For x² the uncertainty is 2·3·0.25 = 1.5, and the compact
    // notation writes 9.0 ± 1.5 as 9.0(15).
    await app.press('down down x eq 3 shift - 1 frac 4')
    await expect(pane(app)).toContainText('Notación compacta9.0(15)')
  })

  test('a finger drags, adds and removes the points of a regression', async ({ app, page }) => {
    // The row with the null is incomplete and makes no point, so the fit starts from (0, 0) and
    // (10, 10) alone, with slope 1.
    await app.save('stats', { lists: { L1: [0, null, 10], L2: [0, 1, 10] }, tab: 'reg' })
    await app.open('stats')
    await pane(app).getByRole('button', { name: 'Editar puntos' }).tap()
    const canvas = pane(app).getByRole('img')
    await canvas.evaluate((el) => el.scrollIntoView())
    const box = (await canvas.boundingBox())!
    // The view leaves a twelfth of itself beyond the last point.
    const corner = { x: box.x + (box.width * 11) / 12, y: box.y + box.height / 12 }
    // Playwright's touchscreen can only tap, so the drag is sent as raw touch events over the
    // DevTools protocol, which needs a Chromium browser.
    const touch = await page.context().newCDPSession(page)
    await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [corner] })
    for (const dy of [20, 40, 80]) {
      await touch.send('Input.dispatchTouchEvent', {
        type: 'touchMove',
        touchPoints: [{ ...corner, y: corner.y + dy }],
      })
    }
    // Checked before the finger is lifted: the formula has to follow during the drag. Pulling the
    // last point down brings the slope from 1 to below 1.
    await expect(pane(app).locator('.sta-formula annotation').first()).toHaveText(/y = 0\.\d+x/)
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
    // Index 2 is the dragged point, as the incomplete row keeps its place in the lists. Its y was
    // 10 before the drag.
    await expect.poll(async () => (await savedLists(app)).L2[2]).toBeLessThan(8)

    // Halfway across lies x = 5. With the new point there are n = 3 points and, for a line with
    // two parameters, 3 − 2 = 1 degree of freedom.
    await page.touchscreen.tap(box.x + box.width / 2, corner.y)
    await expect(pane(app)).toContainText('n · gl3 · 1')
    // Two taps add nothing where no point is, and remove the new one, which is now the highest.
    await page.mouse.dblclick(corner.x, corner.y)
    await page.mouse.dblclick(box.x + box.width / 2, box.y + box.height / 12)
    await expect(pane(app)).not.toContainText('n · gl3 · 1')
    // The null is still in its row, so removing a point has not shifted the others. closeTo(10, 0)
    // allows a difference below 0.5, for an x that may have moved slightly under the finger.
    await expect.poll(async () => (await savedLists(app)).L1).toEqual([0, null, expect.closeTo(10, 0)])
  })
})

for (const layout of ['handheld', 'desktop'] as const)
  test.describe(`on a laptop, as a ${layout}`, () => {
    // Both layouts get the same window, so the setting alone makes the difference between the two
    // runs.
    test.use({ viewport: { width: 1366, height: 768 }, settings: { layout } })

    test('the lists have room for each of their choices', async ({ app }) => {
      await app.open('stats')
      for (const [tab, name] of [
        ['Descriptiva', 'Regla de intervalos'],
        ['Gráficos', 'Regla de intervalos'],
        ['Regresión', 'Modelo'],
      ] as const) {
        await app.tab(tab)
        await expect(field(app, name)).toBeVisible()
        // A soft expectation records its failure and goes on, so one run reports on all three
        // tabs, and the message names the tab.
        expect.soft(await app.cutLists(), tab).toEqual([])
      }
    })
  })

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('a deviation of 0,5 typed over another one is taken, also after a slip, and the mean stays', async ({
    app,
    page,
  }) => {
    await app.open('stats')
    await app.tab('Distrib.')
    // The third entry is the slip: the letter o in place of a zero. The entry after it must still
    // be taken, and none of the three deviations may disturb the mean typed first.
    for (const [name, text] of [
      ['μ (media)', '2'],
      ['σ (desviación)', '8'],
      ['σ (desviación)', '1o'],
      ['σ (desviación)', '0,5'],
    ] as const) {
      await field(app, name).click()
      // Selecting everything first makes the typed text replace the old value; the line break at
      // its end then commits it.
      await page.keyboard.press('ControlOrMeta+a')
      await page.keyboard.type(`${text}\n`)
    }
    await expect(pane(app)).toContainText('μ 2 · σ 0,5')
    // What is left empty counts, too, and what a refusal is about is named beside it.
    await field(app, 'σ (desviación)').fill('')
    // An emptied deviation is calculated as 1, and the line above the result has to say so instead
    // of keeping the former 0,5.
    await expect(pane(app)).toContainText('μ 2 · σ 1')
    await app.tab('Inferencia')
    await field(app, 'α (significación)').fill('5')
    await expect(pane(app).locator('.sta-result')).toContainText(
      'μ₀ 165 · α 5α (significación) debe ser menor',
    )
  })

  test('every list that is read is named with its size, and so are its frequencies, of which some may be missing', async ({
    app,
    page,
  }) => {
    const lists = { L1: [5, 4, 6, 5, 4], L2: [1, 2, 1, 1, 3] }
    // L1 is saved with L2 as its frequencies, both with five values, so no row is incomplete at
    // the start.
    await app.save('stats', { lists, tab: 'desc', frequencies: { L1: 'L2' } })
    await app.open('stats')
    await expect(pane(app)).toContainText('Datos L1, 5 datos · Frecuencias L2, 5 datos')
    await app.tab('Datos')
    // Row 5 is the first free one of L1. The new value has no partner in L2, which gives the sizes
    // 6 and 5 and the one incomplete row reported below.
    await cell(app, 5, 0).click()
    await page.keyboard.type('12\n')
    await app.tab('Inferencia')
    await expect(pane(app)).toContainText('Lista L1, 6 datos (frec. L2, 5 datos) · μ₀ 165')
    await expect(pane(app)).toContainText('Sin contar 1 fila incompleta de L1 y L2.')
    // With two samples L2 becomes a sample of its own, so the link to L1 as its frequencies must
    // be set aside and the screen must say so.
    await field(app, 'Procedimiento').selectOption('t2')
    await expect(pane(app)).toContainText('Lista ₁ L1, 6 datos · Lista ₂ L2, 5 datos')
    await expect(pane(app)).toContainText('L2 no cuenta aquí como frecuencias de L1.')
  })

  test('a pasted column is exported and imported unchanged', async ({ app, page, context }) => {
    await context.grantPermissions(['clipboard-read', 'clipboard-write'])
    await app.open('stats')
    // The title holds a semicolon inside quotes and the data hold a blank row, two things that a
    // careless export would turn into extra columns or lose. The three rows counted in the message
    // include the blank one but not the title.
    await page.evaluate(() => navigator.clipboard.writeText('"a;b"\n1,5\n\n2,25'))
    await page.keyboard.press('Control+V')
    await toast(app, 'Pegado: 1 columna(s), 3 fila(s); se quitaron los datos de ejemplo.')
    // A double click edits the value that is there, so the 5 is appended and 2.25 becomes 2.255.
    // The export must carry this edit, not the pasted text.
    await cell(app, 2, 0).dblclick()
    await page.keyboard.type('5\n')

    // The wait begins before the click that causes the event; started afterwards, it could miss a
    // fast download. The file chooser below is handled in the same way.
    const download = page.waitForEvent('download')
    await fromMenu(app, 'Datos', 'Exportar CSV')
    const path = await (await download).path()
    // With the lists emptied, what is found at the end can only have come from the file.
    await fromMenu(app, 'Datos', 'Borrar todas las listas')
    const chooser = page.waitForEvent('filechooser')
    await fromMenu(app, 'Datos', 'Importar CSV')
    await (await chooser).setFiles(path)
    await expect(app.screen.locator('td[data-c="0"]:not(:empty)')).toHaveText(['1.5', '2.255'])
    await expect(cell(app, 1, 0)).toBeEmpty()
    await expect(app.screen.getByTitle('Lista L1')).toHaveText('L1a;b')
  })

  test('beside a pasted column of names, all columns with numbers are compared', async ({
    app,
    page,
    context,
  }) => {
    await context.grantPermissions(['clipboard-read', 'clipboard-write'])
    await app.open('stats')
    const table = 'Parcela\tA\tB\tC\nnorte\t20\t25\t31\nsur\t21\t27\t30\neste\t19\t26\t32'
    await page.evaluate((text) => navigator.clipboard.writeText(text), table)
    await page.keyboard.press('Control+V')
    await toast(app, '«Parcela» queda sin datos')
    await app.tab('Regresión')
    // L1 holds just names, so the first list offered for x has to be L2.
    await expect(field(app, 'Lista X')).toHaveValue('L2')
    await app.tab('Inferencia')
    await field(app, 'Procedimiento').selectOption('anova1')
    // The means 20, 26 and 31 make 182 between the groups, over 2, and there is 1 within them.
    await expect(pane(app)).toContainText('F = 91')
    for (const name of ['L2 · A', 'L3 · B', 'L4 · C'])
      await expect(pane(app).getByRole('button', { name, pressed: true })).toBeVisible()
  })

  test('data that a key or an example replaced come back', async ({ app, page }) => {
    await app.save('stats', { lists: { L1: [1, 2, 3], L2: [2, 4, 7] }, titles: { L1: 'mía' } })
    await app.open('stats')
    // The state to return to, title included. Each replacement below is followed by one undo and
    // this check.
    const own = async () => {
      await expect(app.screen.locator('td[data-c="0"]:not(:empty)')).toHaveText(['1', '2', '3'])
      await expect(app.screen.getByTitle('Lista L1')).toHaveText('L1mía')
    }
    await app.press('shift del')
    await toast(app, 'Lista L1 borrada. La tecla deshacer recupera tus datos.')
    // Undo from the keypad; Control+z further down is the same step from the keyboard.
    await app.press('shift esc')
    await own()
    await fromMenu(app, 'Datos', 'Cargar los datos de ejemplo')
    await page.keyboard.press('Control+z')
    await own()
    await app.tab('Regresión')
    await field(app, 'Ejemplos (104)').selectOption('Corriente alterna')
    await page.keyboard.press('Control+z')
    await app.tab('Datos')
    await own()
    // To look at the other tabs is nothing to take back.
    await cell(app, 1, 0).click()
    // The 9 overwrites the 2 in the second row. Had the visits to the tabs been recorded as steps,
    // the single undo after them would take back a visit and leave the 9.
    await app.press('9 enter')
    for (const tab of ['Descriptiva', 'Gráficos', 'Distrib.', 'Inferencia', 'Datos']) await app.tab(tab)
    await expect(cell(app, 1, 0)).toHaveText('9')
    await app.press('shift esc')
    await own()
  })

  test('a fit is compared, questioned and sent to the graphs', async ({ app }) => {
    await app.open('stats')
    await app.tab('Regresión')
    await expect(pane(app)).toContainText('ajuste muy bueno')
    await field(app, 'Ejemplos (104)').selectOption('Corriente alterna')
    // An exponential keeps one sign, while the example's alternating values have both, so this
    // model has to be refused with its reason.
    await field(app, 'Modelo').selectOption('exponential')
    await expect(pane(app).getByRole('alert')).toContainText('todas las y del mismo signo')
    await fromMenu(app, 'Regresión', 'Comparar los 8 modelos')
    await pane(app).getByRole('button', { name: '1. Sinusoidal' }).click()
    await expect(field(app, 'Modelo')).toHaveValue('sinusoidal')
    // Each section is opened by its summary. The pattern is anchored at the start so that a title
    // mentioned later in another summary does not match.
    for (const title of ['ANOVA', 'Procedimiento', 'Predicción', 'Magnitud derivada']) {
      await pane(app)
        .locator('summary', { hasText: new RegExp(`^${title}`) })
        .click()
    }
    await field(app, 'Valor de x para predecir').fill('100,5')
    await expect(pane(app)).toContainText('es una extrapolación')
    // The period that follows from the fitted ω, about 20, has to come with its uncertainty.
    await field(app, 'Magnitud derivada de los parámetros').fill('2*pi/ω')
    await app.press('enter')
    await expect(pane(app)).toContainText(/2\*pi\/ω = (19\.9|20\.0)\d* ± 0\.0/)
    await expect(pane(app).locator('.katex-error')).toHaveCount(0)
    await pane(app).getByRole('button', { name: 'Graficar en Gráficas 2D' }).click()
    await expect(app.screen).toHaveAttribute('data-app', 'graph2d')
    // Polled, since the other app has to store its state first. The s flag lets the dot cross line
    // breaks between the data and the fitted sine.
    await expect
      .poll(() => app.page.evaluate(() => localStorage.getItem('tavelo:graph2d')))
      .toMatch(/datos\(.*32\d\.\d+\*sin/s)
  })

  test('a long list is fitted off the main thread, and a newer choice wins', async ({ app }) => {
    const L1 = Array.from({ length: 20_000 }, (_, i) => 1 + i / 100)
    // The points lie on y = 3 + 2x with a disturbance that runs through −1, 0 and 1 and nearly
    // cancels out, so the prediction at 100 has to be about 203.
    await app.save('stats', {
      lists: { L1, L2: L1.map((x, i) => 3 + 2 * x + (i % 3) - 1) },
      tab: 'reg',
      reg: { compare: true },
    })
    await app.open('stats')
    // The model is chosen right after opening, when the saved comparison may still be running. The
    // answer for the line, with 20000 − 2 = 19998 degrees of freedom, must be the one that stays.
    await field(app, 'Modelo').selectOption('linear')
    await expect(pane(app)).toContainText('n · gl20000 · 19998')
    await pane(app).getByText('Predicción', { exact: true }).click()
    await field(app, 'Valor de x para predecir').fill('100')
    await expect(pane(app)).toContainText(/ŷ\(100\) = 20(3|2\.999)/)
  })

  test('every distribution is shaded, and the keypad edits its question', async ({ app }) => {
    await app.open('stats')
    await app.tab('Distrib.')
    await field(app, 'σ (desviación)').fill('15')
    // A new deviation must leave the limit b as it was.
    await expect(field(app, 'b')).toHaveValue('1.96')
    await fromMenu(app, 'Distribución binomial')
    await field(app, 'a').click()
    await app.press('shift del')
    await app.keyIn('2,5')
    // 5.46875 % is (1 + 10 + 45)/1024, the chance of at most 2 successes in 10 even trials: a
    // limit of 2,5 counts as 2 for whole numbers.
    await expect(pane(app)).toContainText('5.46875 %')
    // The names are read from the app's own list, so a distribution added there is tested without
    // a change here.
    for (const name of await field(app, 'Distribución').locator('option').allTextContents()) {
      await field(app, 'Distribución').selectOption({ label: name })
      await expect(pane(app).locator('.sta-summary .katex'), name).toBeVisible()
      // inkOf is called once, without polling, and so relies on the shading being drawn by the
      // time the formula is visible. Multinomial is exempt from this check.
      if (name !== 'Multinomial') expect(await inkOf(pane(app).getByRole('img')), name).toBeGreaterThan(50)
    }
  })

  test('every procedure answers with its defaults and draws its charts', async ({ app }) => {
    // slow() triples the time limit, as the loop goes through all the procedures in a single test.
    test.slow()
    const L1 = [1, 1, 1, 1, 2, 2, 2, 2]
    // L1 and L2 cross two groups with two, twice each, so they serve as factors for the
    // measurements in L3. The percent sign in the title starts a comment in TeX, which would break
    // a formula that did not escape it.
    const lists = { L1, L2: [1, 1, 2, 2, 1, 1, 2, 2], L3: [160, 163, 166, 171, 164, 169, 177, 182], L4: L1 }
    await app.save('stats', { lists, titles: { L1: '% grasa' }, tab: 'inf' })
    await app.open('stats')
    const result = pane(app).locator('.sta-result')
    let charts = 0
    for (const label of await field(app, 'Procedimiento').locator('option').allTextContents()) {
      await field(app, 'Procedimiento').selectOption({ label })
      await expect(result.locator('b').first(), label).toBeVisible()
      await expect(result, label).not.toContainText(/NaN|undefined|Infinity/)
      // Catches both a formula that was left as plain text and one that KaTeX rejected.
      await expect(result.locator('.sta-formula:not(:has(.katex)), .katex-error'), label).toHaveCount(0)
      for (const canvas of await result.locator('canvas').all()) {
        await expect.poll(() => inkOf(canvas), label).toBeGreaterThan(50)
        charts++
      }
    }
    // Without this total the test would pass even if no procedure had a canvas, since the loop
    // over them would simply be empty.
    expect(charts).toBeGreaterThan(20)
  })

  test('a saved bootstrap of 200 000 leaves the form working, and each procedure keeps its values', async ({
    app,
  }) => {
    const L3 = Array.from({ length: 5000 }, (_, i) => i % 97)
    // 200 000 resamples of 5000 values are 10⁹ draws, enough for the notice of the running
    // calculation to be seen. The smaller number then has to be answered without waiting for them.
    await app.save('stats', {
      lists: { L3 },
      tab: 'inf',
      inf: { proc: 'boot', v: { boot: { B: '200000' } } },
    })
    await app.open('stats')
    await expect(pane(app).getByText('Calculando…')).toBeVisible()
    await field(app, 'Remuestras B').fill('100')
    await expect(pane(app)).toContainText('B = 100 · n = 5000')

    await field(app, 'Procedimiento').selectOption('chitable')
    // A new column starts out empty and so has the total 0, which is refused until a count is
    // filled in. The 5 brings the table from 100 to 105.
    await pane(app).getByRole('button', { name: '+ columna' }).click()
    await expect(pane(app).getByRole('alert')).toContainText('una columna con total 0')
    await field(app, 'Fila 2, columna 3').fill('5')
    await expect(pane(app)).toContainText('N (total)105')
    // The return shows the 100 typed last, not the saved 200 000 and not a default.
    await field(app, 'Procedimiento').selectOption('boot')
    await expect(field(app, 'Remuestras B')).toHaveValue('100')
  })
})

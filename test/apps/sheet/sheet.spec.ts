/*
 * Checks the sheet app from typed cells to the results, the graph, the statistics, the clipboard
 * and CSV files. The first group uses mouse and keyboard, the second the app's keypad and a
 * finger, and both open the app before each test. Small helpers find a cell by its address, type
 * into a column and walk the menu. Many expected values are worked out from the numbers typed just
 * before, so those inputs and the order of the steps belong to the expectation.
 */
import { readFile } from 'node:fs/promises'
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

/**
 * The address is one capital letter and a row counted from 1, while the attributes count from 0:
 * B3 is column 1, row 2.
 */
const cell = (app: App, address: string) =>
  app.screen.locator(
    `.sh-cell[data-c="${address.charCodeAt(0) - 65}"][data-r="${Number(address.slice(1)) - 1}"]`,
  )

/**
 * Each line break is an Enter, which moves the cursor down, so '3', '4' from A1 fill A1 and A2.
 * Afterwards the cursor is below the last line.
 */
async function write(app: App, address: string, ...lines: string[]) {
  await cell(app, address).click()
  for (const line of lines) await app.page.keyboard.type(`${line}\n`)
}

/**
 * Each label opens the next level or does the work, so the labels go from the outside in.
 */
async function choose(app: App, ...labels: string[]) {
  await app.press('menu')
  for (const name of labels) await app.screen.getByRole('menuitem', { name }).click()
}

test.describe('with mouse and keyboard', () => {
  test.use({ ...DESKTOP, permissions: ['clipboard-read', 'clipboard-write'] })
  test.beforeEach(({ app }) => app.open('sheet'))

  test('measures carry their units and tell which one dominates', async ({ app }) => {
    await write(app, 'A1', '9,81 ± 0,02 m/s^2', '=A1*B1', '=1/0')
    await write(app, 'B1', '70 kg')
    await expect(cell(app, 'A1')).toHaveText('9,81 ± 0,02 m/s^2')
    // 9.81 · 70 = 686.7, and 0.02 · 70 = 1.4. The typed cell keeps its comma, while a result has a
    // point until the menu option below is chosen.
    await expect(cell(app, 'A2')).toHaveText('686.7 ± 1.4 N')
    await write(app, 'B1', '70 ± 0.1 kg')
    await cell(app, 'A2').click()
    // B1 now adds 9.81 · 0.1 = 0.98 to the 1.4 of A1. Their squares, 1.96 and 0.96, add up to
    // 2.92: the root is 1.7, and the shares are 67 % and 33 %.
    await expect(app.screen.locator('.sh-result')).toHaveText(
      'A2 = 686.7 ± 1.7 N · aportes a u: A1 67 %, B1 33 %',
    )
    await app.page.keyboard.press('ArrowDown')
    await expect(app.screen.locator('.sh-result')).toHaveText('#DIV/0!: División entre cero.')
    await choose(app, 'Mostrar decimales con coma')
    await expect(cell(app, 'A2')).toHaveText('686,7 ± 1,7 N')
  })

  test('one step back too many loses nothing, and what is typed over a cell comes back', async ({
    app,
    page,
  }) => {
    const bar = app.screen.getByLabel('Contenido de la celda')
    await write(app, 'A1', '123', '45')
    await write(app, 'A1', '678')
    await cell(app, 'A1').click()
    await page.keyboard.type('90')
    // The 90 was not confirmed with Enter, so this step only gives back the content that it
    // covered.
    await page.keyboard.press('Control+z')
    await expect(bar).toHaveValue('678')
    // Three edits were confirmed: 123, 45 and 678. Six steps back are three more than there are,
    // and three steps forward must still restore everything, so the surplus ones may not count.
    for (let at = 0; at < 6; at++) await page.keyboard.press('Control+z')
    await expect(cell(app, 'A1')).toHaveText('')
    await expect(bar).toHaveValue('')
    for (let at = 0; at < 3; at++) await page.keyboard.press('Control+y')
    await expect(cell(app, 'A1')).toHaveText('678')
    await expect(cell(app, 'A2')).toHaveText('45')
  })

  test('a formula takes the cells that are pointed at, whatever sign waits for them', async ({
    app,
    page,
  }) => {
    await write(app, 'A1', '3', '4')
    await cell(app, 'B1').click()
    // Each sign leaves the formula waiting for a value, so the click adds an address instead of
    // leaving the cell. The result is =A1 x A2&A1: 3 · 4 = 12, joined with 3 to 123.
    for (const [sign, address] of [
      ['=', 'A1'],
      [' x ', 'A2'],
      ['&', 'A1'],
    ] as const) {
      await page.keyboard.type(sign)
      await cell(app, address).click()
    }
    await page.keyboard.press('Enter')
    await expect(cell(app, 'B1')).toHaveText('123')
  })

  test('a real Tab key goes from cell to cell', async ({ app, page }) => {
    await cell(app, 'A1').click()
    // Tab confirms and goes right, Shift+Tab confirms and goes left: from C1 two steps lead back
    // to A1, and the 7 is kept on the way.
    for (const key of ['5', 'Tab', '6', 'Tab', '7', 'Shift+Tab', 'Shift+Tab']) await page.keyboard.press(key)
    await expect(cell(app, 'A1')).toHaveClass(/is-act/)
    for (const [address, text] of [
      ['A1', '5'],
      ['B1', '6'],
      ['C1', '7'],
    ] as const)
      await expect(cell(app, address)).toHaveText(text)
  })

  test('the pendulum keeps its g through a new row, a new name, undoing and reloading', async ({
    app,
    page,
  }) => {
    await choose(app, 'Ejemplos', 'Péndulo simple')
    await expect(cell(app, 'G3')).toHaveText(/^9\.7651/)
    await cell(app, 'A3').click()
    await choose(app, 'Filas y columnas', 'Insertar filas arriba')
    await app.screen.getByRole('tab', { name: 'Hoja1' }).dblclick()
    await page.keyboard.type('Mis datos\n')
    await expect(app.screen.getByRole('tab', { name: 'Mis datos' })).toBeVisible()
    // The new row pushes the formula from G3 to G4. Its value stays only if its references follow
    // both the moved rows and the new sheet name.
    await expect(cell(app, 'G4')).toHaveText(/^9\.7651/)
    // Two steps undo two changes, the name first and then the row. Opening the app again shows
    // that the undone state is the one that was saved.
    await page.keyboard.press('Control+z')
    await page.keyboard.press('Control+z')
    await app.open('sheet')
    await expect(app.screen.getByRole('tab', { name: 'Hoja1' })).toBeVisible()
    await expect(cell(app, 'G3')).toHaveText(/^9\.7651/)

    await app.tab('Gráfica')
    await expect(app.screen.getByRole('row', { name: 'pendiente m' })).toContainText('4.043 ± 0.016')
    await app.screen.getByLabel('Ajuste (1.ª serie)').selectOption('potencial')
    // The data are nearly proportional, so the power comes out as 1.00 and the factor close to the
    // slope of the straight line.
    await expect(app.screen.locator('.tg-big')).toHaveText(/^Potencial: y = 4\.0\d*·x\^1\.00/)
    await app.tab('Estadística')
    // The slope is that of the graph, but its uncertainty is about 3.2 times as large, the size of
    // a 95 % t factor with three degrees of freedom.
    await expect(app.screen.getByRole('row', { name: 'pendiente m' })).toContainText('4.043 ± 0.051')
    await expect(app.screen.getByRole('row', { name: /^0\.2 0\.801025/ })).toBeVisible()
  })

  test('a column is summed up in its first unit, and not at all when its kinds differ', async ({ app }) => {
    await write(app, 'A1', 'L', '2,03 m', '198 cm', '2.01 m', '2.05 m', '1990 mm')
    await app.screen.locator('.sh-colh[data-c="0"]').click()
    // In metres: 2.03 + 1.98 + 2.01 + 2.05 + 1.99 = 10.06, and a fifth of it is 2.012. The title L
    // is not counted.
    await expect(app.screen.locator('.sh-summary')).toHaveText('Σ 10.06 · x̄ 2.012 · n 5')
    await app.tab('Estadística')
    // The standard deviation is 0.0286. Divided by √5 and multiplied by the t factor 2.776 it
    // gives 0.036.
    await expect(app.screen.locator('.tg-big').first()).toHaveText('media = 2.012 ± 0.036 m  (95 %, n = 5)')
    await app.tab('Hoja')
    // Seconds cannot be turned into metres, so no mean at all may be shown, not even one of the
    // lengths.
    await write(app, 'A7', '3 s')
    await app.tab('Estadística')
    await expect(app.screen.getByText('La columna A · L mezcla unidades').first()).toBeVisible()
    await expect(app.screen.locator('.tg-big')).toHaveCount(0)
  })

  test('a total below its own data is named where it counts, beside the mean of the data alone', async ({
    app,
  }) => {
    await write(app, 'A1', '12', '15', '18', '=SUMA(A1:A3)')
    await app.tab('Estadística')
    await expect(app.screen.locator('.nx-warn').first()).toContainText('A4 (=SUMA(A1:A3))')
    // The total of 45 would lift the mean to 22.5. Without it 12, 15 and 18 give 15, with 3 / √3 ·
    // 4.303 = 7.5 around it.
    await expect(app.screen.locator('.nx-warn').first()).toContainText('media = 15.0 ± 7.5  (95 %, n = 3)')
  })

  test('beside a column of names, the first two with numbers are x and y', async ({ app }) => {
    await write(app, 'A1', 'Eva', 'Luis', 'Ana')
    await write(app, 'B1', '1', '2', '3')
    await write(app, 'C1', '2', '4', '6')
    await app.tab('Gráfica')
    await expect(app.screen.getByRole('checkbox', { name: 'C' })).toBeChecked()
    // Column values count from 0, so 1 is column B.
    await expect(app.screen.getByLabel('Eje x')).toHaveValue('1')
    await app.tab('Estadística')
    await expect(app.screen.getByText('Ajuste: C frente a B')).toBeVisible()
  })

  test('blocks are dragged, filled, and moved to another sheet', async ({ app, page }) => {
    await app.screen.getByRole('button', { name: 'Nueva hoja' }).click()
    await app.tab('Hoja1')
    await write(app, 'A1', '1', '=A1*2')
    await cell(app, 'A2').dragTo(cell(app, 'A4'))
    await page.keyboard.press('Control+d')
    // The formula of A2 is filled down to A4, each cell doubling the one above: 2 + 4 + 8 = 14.
    await expect(app.screen.locator('.sh-summary')).toHaveText('Σ 14 · x̄ 4.666666667 · n 3')
    await app.screen.locator('.sh-colh[data-c="0"]').click()
    await page.keyboard.press('Control+x')
    // The clipboard is written asynchronously, so it is asked until the text is there.
    await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe('1\n2\n4\n8')
    await app.tab('Hoja2')
    await cell(app, 'B2').click()
    await page.keyboard.press('Control+v')
    // A4 held =A3*2. The block moves one column right and one row down, so that cell is now B5 and
    // its reference B4.
    await expect(app.screen.getByRole('textbox')).toHaveValue('=B4*2')
    await app.tab('Hoja1')
    await expect(cell(app, 'A4')).toBeEmpty()
  })

  test('a column with decimals, a hole and an awkward title is exported and imported again', async ({
    app,
    page,
  }) => {
    await write(app, 'A1', 'a;b', '1,5')
    await write(app, 'A4', '2,25')
    // The wait has to begin before the menu is used, or the download could start unnoticed.
    const [download] = await Promise.all([page.waitForEvent('download'), choose(app, 'Exportar CSV')])
    const buffer = await readFile(await download.path())
    // The title contains the separator and is therefore quoted, while the decimal comma needs no
    // quotes. The empty line keeps the hole at A3, so that 2,25 returns to row 4.
    expect(buffer.toString()).toBe('\uFEFF"a;b"\n1,5\n\n2,25')
    const [chooser] = await Promise.all([page.waitForEvent('filechooser'), choose(app, 'Importar CSV')])
    await chooser.setFiles({ name: download.suggestedFilename(), mimeType: 'text/csv', buffer })
    await expect(app.screen.getByRole('tab', { name: 'hoja-tavelo', selected: true })).toBeVisible()
    // The numbers come back as values and are shown with a point, no longer as they were typed.
    await expect(app.screen.locator('.sh-cell').filter({ hasText: /./ })).toHaveText(['a;b', '1.5', '2.25'])
    await expect(cell(app, 'A3')).toBeEmpty()
  })
})

test.describe('on a phone', () => {
  test.use(PHONE)
  test.beforeEach(({ app }) => app.open('sheet'))

  test('the keypad alone writes, edits, selects, copies and undoes', async ({ app }) => {
    await app.keyIn('2,5')
    await app.press('enter 4 shift - 1 enter')
    await app.keyIn('=suma(a1')
    await app.press('shift var alpha ddx 2 rpar enter')
    // 2.5 + (4 ± 1) = 6.5 ± 1.0. Doubling it below also doubles the uncertainty.
    await expect(cell(app, 'A3')).toHaveText('6.5 ± 1.0')
    await app.press('up enter * 3 del 2 enter')
    await expect(cell(app, 'A3')).toHaveText('13.0 ± 2.0')
    await app.press('up shift up shift up')
    await expect(app.screen.locator('.sh-name')).toHaveText('A1:A3')
    await app.press('shift ans right shift sd')
    // The copy lies one column to the right, so the sum over A1:A2 has become one over B1:B2.
    await expect(app.screen.getByRole('textbox')).toHaveValue('=suma(B1:B2)*2')
    await app.press('del shift esc')
    await expect(cell(app, 'B3')).toHaveText('13.0 ± 2.0')
    await app.press('7 esc')
    await expect(cell(app, 'B1')).toHaveText('2,5')
    // What the function keys write is a formula, in the sheet's own names.
    for (const [at, [keys, value]] of [
      ['fact 5 rpar', '120'],
      ['eq 8 shift sqrt', '2'],
      ['shift / 7 shift comma 4 rpar', '3'],
      ['sqrt 9 rpar', '3'],
      ['eq 5 fact', '120'],
      ['eq 7 shift / 4', '3'],
      ['shift sqrt 8 rpar', '2'],
      ['shift lim 5 comma 2 rpar', '10'],
    ].entries()) {
      // Only the first round goes right, into column C. Each enter then moves down, so round 0 is
      // read in C1 and round 7 in C8. A function key works before its number and after it: `fact 5
      // rpar` and `eq 5 fact` both give 120.
      await app.press(`${at ? '' : 'right '}${keys} enter`)
      await expect(cell(app, `C${at + 1}`)).toHaveText(value!)
    }
  })

  test('the keypad fills a template, and answers the question before a sheet is deleted', async ({ app }) => {
    await choose(app, 'Plantillas de laboratorio', 'Péndulo simple')
    await app.press('. 2 enter . 6 enter 1 enter')
    // The cursor is below the last length, so the second column is filled from the bottom up:
    // 20.11 belongs to 1, and 8.95 to .2. An arrow confirms what was typed, as enter does.
    await app.press('right up 2 0 . 1 1 up 1 5 . 5 8 up 8 . 9 5 enter')
    // With the times as ten swings, T² goes from 0.801 to 4.044 over 0.8 m, a slope of 4.054, and
    // 4π² / 4.054 = 9.738.
    await expect(cell(app, 'H2')).toHaveText('9.738 ± 0.017 m/s²')
    await choose(app, 'Hojas', 'Eliminar esta hoja')
    await expect(app.screen.getByRole('dialog')).toContainText('¿Eliminar la hoja «Datos»?')
    // Esc refuses and enter agrees, so the first round must leave the sheet and its data alone.
    await app.press('esc')
    await expect(cell(app, 'A2')).toHaveText('.2')
    await choose(app, 'Hojas', 'Eliminar esta hoja')
    await app.press('enter')
    await expect(app.screen.getByRole('tab', { name: 'Datos' })).toHaveCount(0)
    await app.press('shift esc')
    await expect(cell(app, 'A2')).toHaveText('.2')
  })

  test('a finger scrolls the sheet, selects from the active cell, and reaches the last cell', async ({
    app,
    page,
  }) => {
    // Playwright's touchscreen can only tap, so the swipe is sent through the browser's own
    // protocol.
    const touch = await page.context().newCDPSession(page)
    async function swipe(from: string, to: string) {
      // Both boxes are read before the finger goes down, since scrolling would move the cells
      // under it.
      const [a, b] = [(await cell(app, from).boundingBox())!, (await cell(app, to).boundingBox())!]
      for (let step = 0; step <= 8; step++) {
        const point = { x: a.x + 20 + ((b.x - a.x) * step) / 8, y: a.y + 12 + ((b.y - a.y) * step) / 8 }
        await touch.send('Input.dispatchTouchEvent', {
          type: step ? 'touchMove' : 'touchStart',
          touchPoints: [point],
        })
      }
      await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
    }
    const [name, grid] = [app.screen.locator('.sh-name'), app.screen.getByRole('grid')]
    // The distance is far beyond the end, and the browser stops at the last row and column.
    await grid.evaluate((el) => el.scrollTo(1e6, 1e6))
    await cell(app, 'Z1000').tap()
    await app.press('7 enter')
    await expect(cell(app, 'Z1000')).toHaveText('7')
    // A swipe that starts on the active cell selects. Z1000 is still active because enter finds no
    // row below it.
    await swipe('Z1000', 'Y998')
    await expect(name).toHaveText('Y998:Z1000')
    const bottom = await grid.evaluate((el) => el.scrollTop)
    // This one starts outside the active cell, so it scrolls: the sheet follows the finger down,
    // the offset shrinks, and the selection stays.
    await swipe('X998', 'X1000')
    await expect.poll(() => grid.evaluate((el) => el.scrollTop)).toBeLessThan(bottom)
    await expect(name).toHaveText('Y998:Z1000')
  })
})

/*
 * Drives the periodic table page through its table, element cards, property plots, search and
 * chemistry tools. Values are read from tiles found by their caption, and the amounts in use from
 * a line that also names those that no longer count. Many steps build on the ones before them in
 * the same test, because the page keeps what was typed and decides anew which of it applies, so
 * their order matters. The phone tests cover keypad and touch, the desktop ones mouse, contrast
 * and the longer calculations.
 */
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

const pane = (app: App) => app.screen.locator('[role=tabpanel]:visible')
const field = (app: App, label: string) => pane(app).getByLabel(label, { exact: true })
const card = (app: App) => app.screen.locator('.pt-card')
const cell = (app: App, z: number) => app.screen.locator(`#pt-z${z}`)
/**
 * Finds the visible tile that holds exactly this caption and gives its bold part, the value, so a
 * check does not depend on the rest of the tile.
 */
const tile = (app: App, caption: string) =>
  pane(app)
    .locator('.pt-tile:visible', { has: app.page.getByText(caption, { exact: true }) })
    .locator('b')

/**
 * The box is taken anew at each call, because zooming and dragging move the cells. The cell has to
 * be rendered, or there is no box to take apart.
 */
async function centreOf(app: App, z: number) {
  const { x, y, width, height } = (await cell(app, z).boundingBox())!
  return { x: x + width / 2, y: y + height / 2, width }
}

test.describe('on a phone', () => {
  test.use(PHONE)

  test('the keypad walks the table, finds an element and follows it to its tab', async ({ app }) => {
    await app.open('periodic')
    await app.press('right right down')
    await expect(pane(app).locator('.pt-info')).toContainText('10 Ne neón')
    await app.keyIn('cal')
    await expect(pane(app).locator('.chip')).toHaveText(['Ca · calcio', 'Cf · californio'])
    // Which of them is not said yet, and neither is it the element of the first letters.
    await app.press('enter')
    await expect(card(app)).toBeHidden()
    // Typing 46 and Enter picks palladium, and one step to the right is 47, silver.
    await app.press('esc 4 6 enter right')
    await expect(card(app)).toHaveAccessibleName('Ficha de la plata')
    await app.press('menu 1 menu 3')
    await expect(pane(app)).toContainText('plata es una EXCEPCIÓN')
    await app.open('periodic')
    await app.tab('Tabla')
    // Silver is still the chosen element after reopening, so Enter opens its card without a
    // search.
    await app.press('enter')
    await expect(card(app)).toContainText('[Kr] 5s¹ 4d¹⁰')
    await expect(card(app).getByText('Regla de Hund')).toBeHidden()
    // Puts the atomic mass into the math field, where the decimal point is wrapped in a command.
    await app.press('menu 2')
    await expect(app.screen.locator('math-field')).toHaveJSProperty('value', '107\\mathrm{.}8682')
  })

  test('the table fits, and a pinch zooms about the fingers and opens no card', async ({ app, page }) => {
    await app.open('periodic')
    // Hydrogen and helium hold the upper corners, and 103 closes the lower rows, so these three
    // stand for the whole table.
    for (const z of [1, 2, 103]) await expect(cell(app, z)).toBeInViewport({ ratio: 1 })
    await expect(pane(app).locator('.pt-zoom')).toBeInViewport({ ratio: 1 })
    await expect(pane(app).locator('.pt-info')).toBeInViewport({ ratio: 0.9 })
    const before = await centreOf(app, 44)
    // A pinch takes two touches at once, which a plain tap cannot give, so they are sent through
    // the browser's debugging protocol.
    const touch = await page.context().newCDPSession(page)
    // Each number is half the distance between the fingers. From 20 to 60 the distance grows from
    // 40 to 120, three times, and so must the width of a cell. The fixed ids tell the browser that
    // the same two fingers have moved.
    for (const [at, apart] of [20, 30, 45, 60].entries()) {
      const touchPoints = [-apart, apart].map((dx, id) => ({ x: before.x + dx, y: before.y, id }))
      await touch.send('Input.dispatchTouchEvent', { type: at ? 'touchMove' : 'touchStart', touchPoints })
    }
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
    await expect.poll(async () => (await centreOf(app, 44)).width).toBeCloseTo(3 * before.width, 0)
    const after = await centreOf(app, 44)
    // The fingers were centred on this cell, so zooming about them leaves it nearly where it was.
    expect(Math.hypot(after.x - before.x, after.y - before.y)).toBeLessThan(6)
    await expect(card(app)).toBeHidden()
    await cell(app, 44).tap()
    await expect(card(app)).toHaveAccessibleName('Ficha del rutenio')
  })

  test('the keypad reaches every control of the plot and of the search', async ({ app }) => {
    await app.save('periodic', { tab: 'propiedades' })
    await app.open('periodic')
    await expect(tile(app, 'máximo')).toHaveText('F = 3.98')
    // The digits set the upper end to 40 and the group to 1. Rubidium, 37, is the last of that
    // group within the range; caesium, 55, lies outside it.
    await app.press('down right 4 0 right 1 right enter')
    await expect(tile(app, 'máximo')).toHaveText('Rb = 220 pm')
    await expect(pane(app).getByRole('checkbox')).not.toBeChecked()
    await app.press('tab')
    // The difference of the electronegativities, 3.98 − 0.82.
    await expect(pane(app)).toContainText('entre F y K = 3.16')
    // Leaves the range at 20 to 1, which is reported as reversed. The two zeros typed next turn
    // the 1 into 100 and the range is in order again.
    await app.press('tab down right right right down 2 0 right 1')
    await expect(pane(app)).toContainText('están al revés')
    await app.press('0 0')
    await expect(tile(app, 'salen')).toHaveText('3')
    // Clears the conditions, so all 118 elements come out.
    await app.press('menu 1')
    await expect(tile(app, 'salen')).toHaveText('118')
  })

  test('on the lowest screen, a balanced equation leads to its masses', async ({ app, page }) => {
    await page.setViewportSize({ width: 375, height: 553 })
    await app.save('periodic', { tab: 'quimica', quimica: { tool: 'balanceo' } })
    await app.open('periodic')
    await field(app, 'Ecuación química').fill('Mg + N2 -> Mg3N2')
    await app.press('enter')
    const masses = pane(app).getByRole('button', { name: 'Calcular masas' })
    // Checked before the tap, which would scroll the button into view by itself.
    await expect(masses).toBeInViewport({ ratio: 1 })
    await masses.tap()
    await app.press('2 0 enter')
    // 20 g ÷ 24.305 g/mol ÷ 3 × 100.929 g/mol
    await expect(tile(app, 'Mg₃N₂ que se forma')).toBeInViewport({ ratio: 1 })
    await expect(tile(app, 'Mg₃N₂ que se forma')).toHaveText(/^27\.68/)
  })

  test('the keypad alone works the chemistry tools, and they are kept', async ({ app }) => {
    await app.save('periodic', { tab: 'quimica' })
    await app.open('periodic')
    await app.press('shift del')
    await app.keyIn('H2SO4')
    await expect(pane(app)).toContainText('M(H₂SO₄) = 98.072 g/mol')
    // One mole at 1 atm and 25 °C: 0.082057 × 298.15 = 24.465 L.
    await app.press('menu 1 6 up right up 2 5')
    await expect(tile(app, 'V')).toHaveText('24.465 L')
    await app.press('menu 1 3')
    const hydrogen = field(app, 'Cantidad de H2')
    // Walks down until the hydrogen field has the focus. After 20 presses it gives up without an
    // error, and the checks that follow would fail instead.
    for (
      let presses = 0;
      presses < 20 && !(await hydrogen.and(app.page.locator(':focus')).count());
      presses++
    ) {
      await app.press('down')
    }
    // A zero is an amount and not an empty field, so the tool says that there is no oxygen.
    await app.press('1 down right down 0')
    await expect(pane(app)).toContainText('No hay nada de O₂')
    await app.press('del 6 4')
    await app.open('periodic')
    // One mole of H₂ over its coefficient 2 lets the reaction run 0.5 times, and the oxygen is
    // more than enough. The numbers are read after reopening, so they come from what was kept.
    await expect(pane(app)).toContainText('H₂O teórico: 2 × 0.5 = 1 mol = 18.015 g')
    await app.press('left left')
    await expect(field(app, 'Fórmula química')).toHaveValue('H2SO4')
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('a drag opens no card, and all 118 cards are sound', async ({ app, page }) => {
    await app.save('periodic', { tabla: { zoom: 90 } })
    await app.open('periodic')
    const from = await centreOf(app, 22)
    await page.mouse.move(from.x, from.y)
    await page.mouse.down()
    // Moving in steps gives the page several move events, as a hand would. The table has to follow
    // the pointer by the same 100 pixels.
    await page.mouse.move(from.x - 100, from.y, { steps: 3 })
    await page.mouse.up()
    expect((await centreOf(app, 22)).x).toBeCloseTo(from.x - 100, 0)
    await expect(card(app)).toBeHidden()
    await page.keyboard.press('Enter')
    // The whole round runs inside the page, with no wait between a key and the next reading, so
    // the card has to be redrawn before dispatchEvent returns.
    const texts = await card(app).evaluate((card) =>
      Array.from({ length: 118 }, () => {
        const text = [...card.querySelectorAll('b, p')].map((el) => el.textContent).join('\n')
        card.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowRight', bubbles: true }))
        return text
      }),
    )
    // Equal texts would fall together in the set, so a step that stays on the same element is
    // noticed.
    expect(new Set(texts).size).toBe(118)
    // The m flag makes ^ and $ hold for each line: a quantity of plain 0 with a unit, or an empty
    // line, counts as a value that was not filled in.
    expect(texts.join('\n')).not.toMatch(/undefined|NaN|null|^0 (K|pm|g|kJ|u)|^$/m)
    // The texts start at hydrogen, so index 5 is carbon, Z = 6, and index 49 is tin, Z = 50.
    expect(texts[5]).toContain('sublima')
    expect(texts[49]).toContain('5 de 10 isótopos')
  })

  test('the text of every cell stands out from its colour, in every theme', async ({ app }) => {
    await app.open('periodic')
    for (const colouring of ['familia', 'estado', 'bloque', 'fusion']) {
      await field(app, 'Colorear por').selectOption(colouring)
      const least = await pane(app).evaluate((pane) => {
        // Relative luminance with the 0.05 of the contrast ratio already added as the starting
        // value, so white gives 1.05. It expects three numbers: a fourth, for transparency, would
        // have no weight and make the result NaN, which fails the comparison at the end.
        const luminance = (colour: string) =>
          colour
            .match(/\d+/g)!
            .reduce(
              (sum, value, at) =>
                sum + [0.2126, 0.7152, 0.0722][at]! * ((Number(value) / 255 + 0.055) / 1.055) ** 2.4,
              0.05,
            )
        const contrasts = ['pizarra', 'grafito', 'plata', 'aurora', 'nord'].flatMap((theme) => {
          document.documentElement.dataset.theme = theme
          // Computed styles reflect the theme set just above, so no wait is needed. Cells marked
          // as without data are left out.
          return [...pane.querySelectorAll('.pt-cell:not([data-colour=sindato])')].map((cell) => {
            const { color, backgroundColor } = getComputedStyle(cell)
            const ratio = luminance(color) / luminance(backgroundColor)
            // The inverse covers dark text on a light cell, so the ratio is at least 1 either way.
            return Math.max(ratio, 1 / ratio)
          })
        })
        return Math.min(...contrasts)
      })
      // 4.5 is the least contrast that the web accessibility guidelines ask of normal text at
      // level AA.
      expect(least, colouring).toBeGreaterThan(4.5)
    }
  })

  test('a property rises or falls along a group only where every step does', async ({ app }) => {
    await app.save('periodic', { tab: 'propiedades', propiedades: { prop: 'fusion', grupo: '1' } })
    await app.open('periodic')
    // Hydrogen melts far below lithium, so the fall begins only with the second element.
    // Electronegativity falls from hydrogen on and needs no such limit.
    await expect(tile(app, 'bajando por el grupo 1')).toHaveText('disminuye desde el litio')
    await field(app, 'Propiedad').selectOption('electronegatividad')
    await expect(tile(app, 'bajando por el grupo 1')).toHaveText('disminuye')
    await field(app, 'Solo el grupo').fill('13')
    await expect(tile(app, 'bajando por el grupo 13')).toHaveText('sube y baja')
    await field(app, 'Hasta Z').fill('500')
    await expect(pane(app)).toContainText('cuenta como 118')
  })

  test('amounts and units stay as they were typed, and go only with what they are of', async ({ app }) => {
    const given = pane(app).locator('.given:visible').last()
    await app.save('periodic', { tab: 'quimica', quimica: { tool: 'estequiometria' } })
    await app.open('periodic')
    await field(app, 'Cantidad').fill('3e23')
    await field(app, 'Unidad').selectOption('part')
    // 3e23 particles are 0.49816 mol, times 18.015 g/mol of water 8.9744 g. The unit stays chosen
    // when the amount is doubled below.
    await expect(tile(app, 'masa')).toHaveText('8.9744 g')
    await field(app, 'Cantidad').fill('6e23')
    await expect(tile(app, 'masa')).toHaveText('17.949 g')
    await field(app, 'Cantidad de H2').fill('20')
    await expect(given).toHaveText('H₂ 20 g · O₂ 16 g')
    await field(app, 'Cantidad de O2').fill('mucho')
    await expect(pane(app).getByRole('alert')).toHaveText('Cantidad de O₂: «mucho» no es un número.')
    // A point with three digits beside a decimal comma is not settled by guessing: the alert
    // quotes the text as it was typed.
    await field(app, 'Cantidad de O2').fill('1.345*2,5')
    await expect(pane(app).getByRole('alert')).toContainText('«1.345*2,5»')
    await field(app, 'Cantidad de O2').fill('')
    await field(app, 'Masa real de producto').fill('170')
    await field(app, 'Ecuación').fill('CH4 + O2 -> CO2 + H2O')
    // Amounts belong to a formula and not to a row. Hydrogen is not in the new equation, and the
    // real mass was that of water from the old one.
    await expect(given).toHaveText('Ya no cuenta: H₂ 20 g, masa real de H₂O 170 g.')
    await field(app, 'Cantidad de CH4').fill('4')
    await expect(given).toHaveText('CH₄ 4 g')
    await field(app, 'Producto obtenido').selectOption('H₂O')
    await field(app, 'Masa real de producto').fill('4,5')
    // 4 g of CH₄ are 0.2493 mol and give twice as much water, 8.983 g; 4.5 of these are 50.09 %.
    // The factor 2 shows that the equation is balanced before it is used.
    await expect(tile(app, 'rendimiento')).toHaveText('50.09 %')
    // A mass of water is none of carbon dioxide, and is back with water.
    await field(app, 'Producto obtenido').selectOption('CO₂')
    await expect(given).toHaveText('CH₄ 4 g')
    await field(app, 'Producto obtenido').selectOption('H₂O')
    // The same substances in another order: the amounts have to follow their formulas.
    await field(app, 'Ecuación').fill('O2 + CH4 -> H2O + CO2')
    await expect(tile(app, 'rendimiento')).toHaveText('50.09 %')
    // The first equation brings back its own 20 g and 170 g, while those of methane are set aside
    // in their turn.
    await field(app, 'Ecuación').fill('2H2 + O2 -> 2H2O')
    await expect(given).toHaveText(
      'H₂ 20 g · producto obtenido H₂O · masa real 170 g. Ya no cuenta: CH₄ 4 g, masa real de H₂O 4,5 g.',
    )
    // The example of «Balanceo» burns propane in as much oxygen as it takes.
    await app.tab('Balanceo')
    await pane(app).getByRole('button', { name: 'Calcular masas' }).click()
    // Typed without choosing a field, so the button must have put the focus on the amount. 44 g of
    // propane are 0.998 mol and give three times as much CO₂, 131.7 g.
    await app.page.keyboard.type('44')
    await expect(tile(app, 'CO₂ que se forma')).toHaveText(/^131\.7/)
    await app.tab('Disoluciones')
    // The masses and the density tell the volume.
    await field(app, 'g de soluto').fill('26')
    await field(app, 'g de disolvente').fill('74')
    await field(app, 'g/mL').fill('1,2')
    // 100 g at 1.2 g/mL fill 83.33 mL, and 26 g of NaCl are 0.4449 mol, which makes 5.3388 mol/L.
    // The stored 250 mL would contradict this and is set aside.
    await expect(tile(app, 'molaridad')).toHaveText('5.3388 M')
    await expect(given).toContainText('Ya no cuenta: volumen 250 mL.')
    await field(app, 'Qué calcular').selectOption('dil')
    await expect(tile(app, 'V₁')).toHaveText('25')
    await field(app, 'C₁').fill('12 M')
    await field(app, 'C₂').fill('600 mM')
    await field(app, 'V₂').fill('250 mL')
    // C₂·V₂/C₁ = 0.6 × 250 / 12 = 12.5 mL, with 600 mM taken as 0.6 M.
    await expect(tile(app, 'V₁')).toHaveText('12.5 mL')
    await field(app, 'C₂').fill('600 mL')
    await expect(pane(app).getByRole('alert')).toHaveText('C₂: el valor va en mol/L, no en mL.')
    await app.tab('pH')
    await field(app, 'Concentración').fill('0,2')
    await field(app, 'pK').fill('3,75')
    // Takes the full quadratic: x² + Kx = 0.2·K with K = 10^−3.75 gives x = 0.005876. The shortcut
    // √(0.2·K) would show 2.225.
    await expect(tile(app, 'pH')).toHaveText('2.231')
    await field(app, 'Concentración').fill('0,1')
    await expect(tile(app, 'pH')).toHaveText('2.384')
    // An acid's constant is none of a base, and comes back in the same step.
    await field(app, 'Tipo').focus()
    await field(app, 'Tipo').selectOption('base-debil')
    await expect(pane(app).getByRole('alert')).toHaveText('Falta la constante Kb (o pKb).')
    await app.page.keyboard.press('Control+z')
    await expect(tile(app, 'pH')).toHaveText('2.384')
    // A strong base needs no constant, so the unreadable one must not stand in the way: 0.1 mol/L
    // gives pH 13.
    await field(app, 'Constante').fill('x')
    await field(app, 'Tipo').selectOption('base-fuerte')
    await expect(tile(app, 'pH')).toHaveText('13')
    await app.tab('Gas ideal')
    await field(app, 'Unidad de temperatura').selectOption('°C')
    // Volumes follow the absolute temperature: 573.15 K against 298.15 K makes 47.031 L out of
    // 24.465 L.
    for (const [temperature, volume] of [
      ['25', '24.465 L'],
      ['300', '47.031 L'],
    ]) {
      await field(app, 'Temperatura').fill(temperature!)
      await expect(tile(app, 'V')).toHaveText(volume!)
    }
    await expect(given).toHaveText(/^presión P 1 atm · moles n 1 · temperatura T 300 °C$/)
    await app.tab('Buscar')
    // The lower limit 10 belongs to the mass. Applied to electronegativity, whose largest value is
    // 3.98, it would leave nothing, so it is set aside there and returns with the mass.
    await field(app, 'Desde').fill('10')
    await field(app, 'Propiedad').selectOption('masa')
    await expect(tile(app, 'menor')).toHaveText('B = 10.81')
    await field(app, 'Propiedad').selectOption('electronegatividad')
    await expect(given).toHaveText('propiedad Electronegatividad')
    await expect(tile(app, 'mayor')).toHaveText('F = 3.98')
    await field(app, 'Propiedad').selectOption('masa')
    await expect(tile(app, 'menor')).toHaveText('B = 10.81')
  })
})

/*
 * Browser tests of the trig app: triangles, angles, applications, waves, equations and identities,
 * on a phone and on a desktop. The helpers search only the visible tab panel, because the labels
 * of one tab can occur in another. Expected values are textbook results, and expectExamples walks
 * through a menu whose order the lists of texts have to follow. The later tests also wait for the
 * symbolic engine, whose answers appear in an area of their own.
 */
import type { Locator } from '@playwright/test'
import { TRIG_IDENTITIES } from '../../../src/apps/trig/identities/catalogue.ts'
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

const pane = (app: App) => app.screen.locator('[role=tabpanel]:visible')
const field = (app: App, label: string) => pane(app).getByLabel(label, { exact: true })
/**
 * Matches any part of the row's text, so a row can be found by its value as well as by its name.
 */
const row = (app: App, name: string) => pane(app).locator('tr', { hasText: name }).first()

async function write(input: Locator, text: string) {
  await input.fill(text)
  await input.press('Enter')
}

/** Runs the entries of the open tab's first submenu, each of which must show its text. */
async function expectExamples(app: App, texts: string[]) {
  for (const [index, text] of texts.entries()) {
    // Menu entries are numbered from 1, the texts from 0. An entry added in the middle of the menu
    // shifts all the texts after it.
    await app.press(`menu 2 ${index + 1}`)
    await expect(pane(app)).toContainText(text)
    await expect(pane(app).locator('.katex-error')).toHaveCount(0)
  }
}

test.describe('on a phone', () => {
  test.use(PHONE)

  test('the keypad alone solves the ambiguous case, and it is kept', async ({ app }) => {
    await app.open('trig')
    // Enters a = 6, b = 10 and A = 30° and empties c. Then sin B = 10·0.5/6 = 0.8333, which fits
    // both 56.4427° and 180° − 56.4427° = 123.5573°.
    await app.press('6 down 1 0 down del down 3 0 enter')
    await expect(row(app, '56.4427°')).toContainText('B')
    await app.press('down right')
    await expect(row(app, '123.5573°')).toContainText('B')
    // The focus has to follow the choice, or the next arrow key would start from somewhere else.
    await expect(pane(app).getByRole('button', { name: 'Solución 2 (B obtuso)' })).toBeFocused()
    await app.press('menu 4')
    await app.open('trig')
    await expect(row(app, '123.5573°')).toContainText('B')
    // The chosen solution and all eight lines, switched on from the menu just before, have to
    // survive the second opening.
    await expect(pane(app).locator('.trg-checks :checked')).toHaveCount(8)
  })

  test('every triangle, angle, problem and wave of the menus gives its result', async ({ app }) => {
    test.slow()
    await app.open('trig')
    const triangles = [
      '81.7868°',
      'escaleno y rectángulo',
      '11.357817',
      '74° 30′ 0″',
      'DOS soluciones',
      '25.374°',
    ]
    await expectExamples(app, [...triangles, 'a = h: una solución', 'Sin solución. a < h'])
    await app.tab('Ángulos')
    await expectExamples(app, [
      '233.33333333 grad',
      '315° 0′ 0″',
      '150° 0′ 0″',
      '30.25555556°',
      '0.375 rev',
      '150 grad',
    ])
    await app.tab('Aplicaciones')
    await expectExamples(app, ['14.0042', '107.2253', '33.5965', '93.9693', '11.9303'])
    await app.tab('Sinusoide')
    await expectExamples(app, ['π ≈ 3.1416', 'se refleja', '\\mathbb{R}', '[1,\\ \\infty)'])
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('fields in degrees take a degree sign for what it is', async ({ app }) => {
    await app.save('trig', { tab: 'circ' })
    await app.open('trig')
    // 112°30' is 112.5°, and 112.5/180 = 5/8 of π.
    await write(field(app, 'θ (grados, DMS o «rad: pi/3»)'), "112°30'")
    await expect(row(app, 'Radianes')).toContainText('\\frac{5\\pi}{8}')
    // The prefix is accepted in capitals and with spaces. 37π/2 is nine full turns and a quarter,
    // where the tangent has no value.
    await write(field(app, 'θ (grados, DMS o «rad: pi/3»)'), 'RAD : 37pi/2')
    await expect(row(app, 'tan θ')).toContainText('no definida')
    await app.tab('Aplicaciones')
    await write(field(app, 'Elevación (°)'), '45°')
    await expect(row(app, 'Línea visual')).toContainText('28.2843')
  })

  test('a unit holds until another is chosen, and the answer names it', async ({ app }) => {
    await app.save('trig', { tab: 'ang' })
    await app.open('trig')
    await pane(app).getByLabel('Unidad').selectOption('rad')
    await write(field(app, 'Ángulo'), '2')
    await expect(row(app, 'DMS')).toContainText('114° 35′')
    // 120 looks like degrees, yet the unit chosen before must hold: 120 rad are about 6875.49°.
    await write(field(app, 'Ángulo'), '120')
    await expect(row(app, 'DMS')).toContainText('6875° 29′')
    await expect(pane(app).locator('.given').first()).toHaveText('Ángulo 120 · Unidad radianes')
  })

  test('dragging a vertex turns a solved triangle into coordinates', async ({ app, page }) => {
    // The sides 5, 5 and 2 put the apex above the middle of the base, at a height of √24 ≈ 4.9.
    await app.save('trig', { tri: { d: { a: '5', b: '5', c: '2', A: '', B: '', C: '' } } })
    await app.open('trig')
    const box = (await pane(app).locator('canvas').boundingBox())!
    // The apex of a tall isosceles triangle stands in the middle, under the view's margin.
    const [x, y] = [box.x + box.width / 2, box.y + (box.height * 0.12) / 1.24]
    await page.mouse.move(x, y)
    await page.mouse.down()
    await page.mouse.move(x + 160, y + 60, { steps: 4 })
    await page.mouse.up()
    // The side c = 2 has become the corner B on the axis. C has moved right and down, hence an x
    // of 2 or more and a y that starts with 3 or 4.
    await expect(field(app, 'B')).toHaveValue('2, 0')
    await expect(field(app, 'C')).toHaveValue(/^[2-9][.\d]*, [34][.\d]*$/)
    await expect(pane(app)).toContainText('escaleno y obtusángulo')
    // Corners may be typed, too.
    for (const [corner, at] of Object.entries({ A: '0, 0', B: '4, 0', C: '0, 3' })) {
      await field(app, corner).fill(at)
      await page.keyboard.press('Enter')
    }
    await expect(pane(app)).toContainText('Área = 6')
  })

  test('equations have their solutions, and the engine adds the general one, once', async ({ app }) => {
    test.slow()
    await app.save('trig', { tab: 'eq' })
    await app.open('trig')
    // The number in brackets after the interval is the count of solutions in one turn, up to 2π ≈
    // 6.2832.
    await expectExamples(app, ['6.2832] (2)', '6.2832] (6)', '6.2832] (4)', '6.2832] (3)', '3.92699082'])
    const general = pane(app).locator('.tg-cas')
    await expect(general).toContainText(/Solución general \(SymPy\).*\\pi k/)
    // Keeps hold of the element itself. If it is still in the page after leaving the tab and
    // returning, the answer was not built anew.
    const shown = await general.locator('.verdict').elementHandle()
    await app.press('tab shift tab')
    expect(await shown!.evaluate((el) => el.isConnected)).toBe(true)
    // The root of 10 shows that log is taken to base 10.
    await write(field(app, 'Ecuación'), 'log(x) = 1/2')
    await expect(general).toContainText('\\sqrt{10}')
    await write(field(app, 'Ecuación'), 'sen(1/x) = 0')
    await expect(general).toContainText('Soluciones aproximadas (SymPy)')
    await app.press('menu 2 6')
    // The last example is answered with an interval, and the engine's area must be emptied of the
    // previous general solution.
    await expect(pane(app)).toContainText('\\left[0,\\ \\frac{\\pi}{3}\\right)')
    await expect(general).toBeEmpty()
  })

  test('every identity of the catalogue passes, and a false one is refuted', async ({ app }) => {
    test.slow()
    await app.save('trig', { tab: 'idn' })
    await app.open('trig')
    const exact = pane(app).locator('.tg-cas')
    for (const name of ['Catálogo de identidades', ...TRIG_IDENTITIES.map(({ name }) => name)]) {
      // Opens the catalogue and then each of its groups. The click is dispatched to the element
      // directly, so it need not be visible or scrolled to first.
      await pane(app).getByText(name, { exact: true }).dispatchEvent('click')
    }
    for (const [index, { lhs }] of TRIG_IDENTITIES.flatMap(({ items }) => items).entries()) {
      // The index counts through all the groups, so the buttons in the page must stand in the
      // order of the flattened catalogue.
      await pane(app).getByTitle('Comprobar esta identidad').nth(index).dispatchEvent('click')
      await expect(exact.getByText('Identidad demostrada'), lhs).toBeVisible()
      // Every proof has a move in it, and none is "A = A".
      const moves = await exact.locator('.steps annotation').allTextContents()
      expect(moves.length, lhs).toBeGreaterThan(0)
      // The backreference finds a step whose two sides are the same text. The display prefix goes
      // first, or it would make the left side differ.
      for (const move of moves) expect(move.replace(/^\\displaystyle /, '')).not.toMatch(/^(.+) = \1$/)
    }
    await expect(pane(app).locator('.katex-error')).toHaveCount(0)
    // Still works on the last identity of the loop: with 1 on its right side it no longer holds,
    // and a counterexample must be given.
    await write(field(app, 'Derecha'), '1')
    await expect(exact).toHaveText('No es identidad: basta un contraejemplo.')
    await pane(app).getByRole('button', { name: 'Simplificar', exact: true }).click()
    // log(100) = 2 and tg(x)·cos(x) = sin(x), so the simplified form has to be 2·sin(x).
    await write(field(app, 'Expresión'), 'log(100) tg(x) cos(x)')
    await expect(exact).toContainText(/= 2 ?\\sin.*Comprobado numéricamente en 60 puntos/)
  })
})

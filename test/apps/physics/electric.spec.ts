/*
 * Drives the physics page on a phone screen: charges, circuits, gases, pendulums, fluids and a
 * capacitor. Most tests store which tab to open, enter values on the keypad and read the answer
 * line or the fields themselves. Several follow one rule through the tabs: a number such as 1.200
 * can be a decimal or thousands, and a value typed with a decimal comma, before or after it, may
 * decide which. The order of the entries is therefore part of what is tested.
 */
import { type App, expect, PHONE, test } from '../../app.ts'

test.use(PHONE)

const field = (app: App, name: string) => app.screen.getByRole('textbox', { name, exact: true })
const button = (app: App, name: string) => app.screen.getByRole('button', { name, exact: true })

/**
 * Selecting the text first gives the field the focus and makes the keypad replace the old value,
 * not add to it.
 */
async function enter(app: App, name: string, text: string) {
  await field(app, name).selectText()
  await app.keyIn(text)
  await app.press('enter')
}

test('charges are dragged, moved with the arrows, added and replaced', async ({ app, page }) => {
  // The field at the origin is 2 × 8.98755e9 × 1e−6 / 1² = 17975 N/C, pointing from the positive
  // to the negative charge. Charge 2 lies on the test point itself, but with q = 0 it must add
  // nothing, not a division by zero.
  const list = [
    { id: 1, q: 1e-6, x: -1, y: 0 },
    { id: 2, q: 0, x: 0, y: 0 },
    { id: 3, q: -1e-6, x: 1, y: 0 },
  ]
  await app.save('physics', { tab: 'charges', charges: { list, test: { x: 0, y: 0, q: 1e-6 } } })
  await app.open('physics')
  const answer = app.screen.locator('.tg-big')
  await expect(answer).toHaveText('E = 17975 N/C · θ = 0°')
  const canvas = app.screen.locator('canvas')
  // Puts the pointer on the middle of the canvas, where the press takes hold of q₀ and not of the
  // charge lying at the same place.
  await canvas.hover()
  const { x, y, width, height } = (await canvas.boundingBox())!
  await page.mouse.down()
  await page.mouse.move(x + width / 2, y + height / 2 - 60, { steps: 3 })
  await page.mouse.up()
  await expect(field(app, 'y de q₀')).not.toHaveValue('0')
  await app.press('right')
  await expect(field(app, 'x de q₀')).not.toHaveValue('0')

  // Charges added one after the other must not land on the same spot.
  for (const _ of 'ab') await button(app, '+ Añadir carga').click()
  expect(await field(app, 'x de q3').inputValue()).not.toBe(await field(app, 'x de q4').inputValue())
  await app.press('del')
  await expect(field(app, 'x de q4')).toHaveCount(0)

  await button(app, 'centímetros').click()
  await enter(app, 'radio R (cm)', '3')
  await button(app, 'Colocar').click()
  await expect(answer).toHaveText('E = 0 N/C en P')
  // The fields cancel at the centre while the potentials add up: 8 µC in all at 3 cm give
  // 8.98755e9 × 8e−6 / 0.03 = 2.397×10⁶ V.
  await expect(app.screen.getByText('V = 2,397×10⁶ V')).toBeVisible()

  const placed = field(app, 'Valor de q1 en µC')
  await field(app, 'q (µC)').fill('60 W')
  await button(app, 'Colocar').click()
  // A wrong unit is refused as a whole, so the charges already placed keep their 2 µC.
  await expect(app.screen.getByText('«60 W»: el valor va en C, no en W.')).toBeVisible()
  await expect(placed).toHaveValue('2')
  await field(app, 'q (µC)').fill('3000 nC')
  await button(app, 'Colocar').click()
  // 3000 nC are 3 µC, the unit of the field that shows them.
  await expect(placed).toHaveValue('3')
})

test('values are typed on the keypad as on a schematic', async ({ app }) => {
  await app.save('physics', { tab: 'dy' })
  await app.open('physics')
  await enter(app, 'Rab (Ω)', '4k7')
  await enter(app, 'Rbc (Ω)', '470R')
  // The letter stands where the decimal sign would: 4k7 is 4700 and 470R is 470. With Rca at 30
  // the sum is 5200, and Rb, for example, is 4700 × 470 / 5200 = 424.8.
  await expect(app.screen.locator('.tg-big')).toHaveText('Ra = 27,12 Ω · Rb = 424,8 Ω · Rc = 2,712 Ω')
  await app.tab('Resistencias')
  await enter(app, 'Valor (Ω)', '1.15')
  // Brown, red, gold is 12 × 0.1 = 1.2 Ω: 1.15 lies halfway between 1.1 and 1.2, and the upper one
  // is taken.
  await expect(app.screen.getByText('marrón, rojo, oro, oro')).toBeVisible()
})

test('who writes 2,2 means thousands by a point, whichever comes first', async ({ app, page }) => {
  await app.save('physics', { tab: 'rlc' })
  await app.open('physics')
  // Nothing tells yet what the point means, so it is read as a decimal and a note says so. The
  // comma in 2,2u settles it afterwards, and the field is changed to 1200.
  await enter(app, 'R (Ω)', '1.200')
  await expect(field(app, 'R (Ω)')).toHaveValue('1,2')
  await expect(page.getByText('«1.200» se lee como 1.2,')).toBeVisible()
  await enter(app, 'C (F)', '2,2u')
  await expect(field(app, 'R (Ω)')).toHaveValue('1200')
  await expect(page.getByText('«1.200» se lee como 1200,')).toBeVisible()
  // What an example has written tells nothing.
  await button(app, 'Crítico').click()
  await enter(app, 'R (Ω)', '1.200')
  await expect(field(app, 'R (Ω)')).toHaveValue('1,2')

  await app.tab('Plano inclinado')
  const [mass, angle] = ['Valor de m (kg)', 'Valor de θ (°)']
  // The mass comes first and the angle, which decides how to read it, second.
  await enter(app, mass, '1.250')
  await enter(app, angle, '22,5')
  await expect(field(app, mass)).toHaveValue('1250')
  await app.tab('Difracción')
  await button(app, 'Espectrómetro').click()
  await enter(app, 'Valor de N iluminadas', '2.000')
  await expect(field(app, 'Valor de N iluminadas')).toHaveValue('2000')
  await expect(page.getByText('«2.000»')).toHaveCount(0)
})

test('a number that proves to be thousands is entered anew as if typed so', async ({ app }) => {
  await app.save('physics', { tab: 'gases' })
  await app.open('physics')
  await enter(app, 'P₁', '1.200')
  await enter(app, 'V₁', '2,5')
  await expect(field(app, 'P₁')).toHaveValue('1200')
  await enter(app, 'T₁', '20')
  await enter(app, 'n (mol)', '0,5')
  // The one written longest ago follows from the others.
  await expect(field(app, 'P₁')).toHaveValue('4,811')

  await app.tab('Péndulos')
  await enter(app, 'Valor de L (m)', '1.250')
  await enter(app, 'Valor de θ₀', '22,5')
  await expect(field(app, 'Valor de θ₀')).toHaveValue('22,5°')
  // A length stays 1.25 here although 22,5 was written beside it; the same digits became 1250 for
  // the mass on the inclined plane.
  await expect(field(app, 'Valor de L (m)')).toHaveValue('1,25')

  await app.tab('Circuito RLC')
  await enter(app, 'R (Ω)', '1.200')
  await enter(app, 'C (F)', '2,2u')
  await expect(field(app, 'R (Ω)')).toHaveValue('1200')
  // The new reading is a step of its own. The first undo takes it back, the second removes the
  // entry of C and leaves R alone, and the third restores the 20 from before.
  for (const text of ['1,2', '1,2', '20']) {
    await app.page.keyboard.press('Control+z')
    await expect(field(app, 'R (Ω)')).toHaveValue(text)
  }
})

test('a point that stays decimal beside 2,5 is told of, after a reload and taken back', async ({ app }) => {
  const note = app.page.getByText('«1.013» se lee como 1.013,')
  await app.save('physics', { tab: 'dy' })
  await app.open('physics')
  await enter(app, 'Rab (Ω)', '1.013')
  // Reopening between the two entries leaves 1.013 as a kept value, which the later comma no
  // longer changes; the note tells how it is read.
  await app.open('physics')
  await enter(app, 'Rbc (Ω)', '2,5')
  await expect(note).toBeVisible()
  await expect(field(app, 'Rab (Ω)')).toHaveValue('1.013')

  await app.open('physics')
  await enter(app, 'Rca (Ω)', '1.234')
  await expect(app.page.getByText('«1.234» se lee como 1.234,')).toBeVisible()

  await app.tab('Gases')
  await enter(app, 'P₁', '1.013')
  await enter(app, 'V₁', '2,5')
  await expect(field(app, 'P₁')).toHaveValue('1013')
  await expect(note).toHaveCount(0)
  // Undo returns to the decimal reading, and the note has to come back with it.
  await app.page.keyboard.press('Control+z')
  await expect(field(app, 'P₁')).toHaveValue('1.013')
  await expect(note).toBeVisible()
})

test('a probe beside 2,5 cm of water is 1.234 cm deep, for it cannot be 1234', async ({ app }) => {
  await app.save('physics', { tab: 'hid' })
  await app.open('physics')
  await enter(app, 'Valor de Altura del líquido', '2,5')
  // 1234 cm would lie below the bottom of 2.5 cm of water, so only the decimal reading is
  // possible. Once the water is 2500.5 cm high, the same digits fit as thousands.
  await enter(app, 'Valor de Sonda a', '1.234')
  await expect(field(app, 'Valor de Sonda a')).toHaveValue(/^1\.234\s/)
  await enter(app, 'Valor de Altura del líquido', '2.500,5')
  await expect(field(app, 'Valor de Sonda a')).toHaveValue(/^1234\s/)
})

test('two resistors in parallel are a tap, their values and enter', async ({ app }) => {
  await app.save('physics', { tab: 'res' })
  await app.open('physics')
  await button(app, 'Serie y paralelo').tap()
  // Typed right after the tap, so the tap must have put the focus on the list of values. In
  // parallel, 4.7 × 10 / 14.7 = 3.197 kΩ.
  await app.keyIn('4k7;10k')
  await app.press('enter')
  const parallel = app.screen.getByRole('row', { name: /^Paralelo/ })
  await expect(parallel).toContainText('3,197 kΩ')
  await expect(parallel).toBeInViewport()
})

test('a flip in mid-charge goes on from there, whatever is ticked', async ({ app }) => {
  await app.save('physics', { tab: 'rlc', rlc: { kind: 'rc' } })
  await app.open('physics')
  // The switch is thrown right after opening, when the capacitor has hardly any charge. The
  // discharge therefore starts from 0 V and not from a full one.
  await button(app, 'Conmutador: carga o descarga').press('Enter')
  await button(app, 'Pausa').click()
  await app.screen.getByRole('checkbox', { name: 'Amperímetro' }).click()
  await expect(app.screen.locator('.tg-big')).toHaveText('Descarga · circuito RC')
  await expect(app.screen.locator('.ph-live')).toContainText('v_C = 0 V')
})

test('isolated plates keep their charge, and Enter in a field leaves their switch alone', async ({ app }) => {
  // Neither 'X' nor 'x' is a usable setting, and the page still opens with the battery connected.
  await app.save('physics', { tab: 'cap', cap: { f: 0, modo: 'X', d: 'x' } })
  await app.open('physics')
  const live = app.screen.locator('.ph-live').first()
  await enter(app, 'C (F)', '2u2')
  await expect(app.screen.getByRole('row', { name: 'τ = RC' })).toContainText('22 ms')
  await expect(live).toContainText('Pila conectada')
  // The button has the focus now, so Enter belongs to it. Only with the focus on the canvas,
  // below, does Enter throw the switch.
  await app.screen.getByRole('button', { name: 'C según d', exact: true }).click()
  await app.press('enter')
  await expect(live).toContainText('Pila conectada')
  await app.screen.locator('.cap-canvas').focus()
  await app.press('enter')
  await expect(live).toHaveText('Aislado · f = 0 % · Q = 1,063 nC · V = 12 V · U = 6,375 nJ')
  for (let press = 0; press < 20; press++) await app.page.keyboard.press('ArrowLeft')
  // Twenty presses take f from 0 to 100 %. The charge stays at 1.063 nC while the voltage falls
  // from 12 to 2.449 V, and the energy QV/2 falls by the same factor, 4.9.
  await expect(live).toHaveText('Aislado · f = 100 % · Q = 1,063 nC · V = 2,449 V · U = 1,301 nJ')
})

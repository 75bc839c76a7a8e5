/*
 * Tries the pendulum on a desktop, and with it the text fields that stand beside sliders
 * throughout the physics app. The bob is dragged with the mouse to a place worked out from the
 * size of the canvas. The field tests type a text, press Enter and read back what the field makes
 * of it, then compare it with the slider or undo it. The last test walks through many tabs in one
 * session, and its closing checks rely on the values typed there.
 */
import { DESKTOP, expect, test } from '../../app.ts'

test.use(DESKTOP)

test('a dragged bob is released from there, and its period is measured', async ({ app, page }) => {
  // At angle 0 the bob hangs one rod under the pivot, which is where the mouse goes to grab it.
  await app.save('physics', { pend: { th0: 0 } })
  await app.open('physics')
  const scene = app.screen.locator('.ph-scene canvas')
  const { x, y, width, height } = (await scene.boundingBox())!
  // The scene is 2.1 rods wide with a margin of 6 %, and its middle is half a rod under the pivot.
  const rod = width / (2.1 * 1.12)
  // The bob at rest is half a rod below the middle of the canvas. For a canvas 588 px wide, the
  // rod is 588 / 2.352 = 250 px and the bob lies 125 px below the middle.
  await page.mouse.move(x + width / 2, y + height / 2 + rod / 2)
  await page.mouse.down()
  // One rod to the right and half a rod above the middle is level with the pivot, hence the 90°
  // expected.
  await page.mouse.move(x + width / 2 + rod, y + height / 2 - rod / 2, { steps: 4 })
  await page.mouse.up()
  await expect(app.screen.getByRole('slider', { name: 'θ₀' })).toHaveValue('90')

  await app.screen.getByRole('slider', { name: 'velocidad' }).fill('3')
  await app.press('enter')
  // For a rod of 1 m at 9.81 m/s² small swings take 2.0061 s; released from 90° the period is
  // about 1.1803 times as long, 2.3678 s. The speed of 3 shortens the wait but must not change the
  // measured value.
  await expect(app.screen.getByRole('row', { name: /Periodo medido/ })).toContainText('2,3678 s')
  await app.screen.getByLabel('Lugar').selectOption('Luna')
  await expect(app.screen.getByRole('slider', { name: 'g (m/s²)' })).toHaveValue('1.62')
  // This is the period of small swings, 2π·√(1 / 1.62) = 4.9365 s.
  await expect(app.screen.locator('.ph-steps')).toContainText('4,9365')
})

test('a speed to the left comes back beside its slider', async ({ app, page }) => {
  await app.open('physics')
  await app.tab('Efecto Doppler')
  const speed = app.screen.getByLabel('Valor de vₛ fuente')
  for (const typed of ['30+5', '-20', '25']) {
    await speed.fill(typed)
    await page.keyboard.press('Enter')
  }
  await expect(speed).toHaveValue('→ 25 m/s')
  // One undo takes back the whole last entry, from 25 to −20, which shows as an arrow to the left
  // instead of a sign.
  await page.keyboard.press('Control+z')
  await expect(speed).toHaveValue('← 20 m/s')
  await expect(speed).not.toHaveAttribute('data-edited')
  await expect(speed).not.toHaveAttribute('aria-invalid')
})

test('an example takes the place of a refused text beside a slider, and its mark away', async ({
  app,
  page,
}) => {
  await app.open('physics')
  await app.tab('Efecto Doppler')
  const speed = app.screen.getByLabel('Valor de vₛ fuente')
  await speed.fill('abc')
  await page.keyboard.press('Enter')
  await expect(speed).toHaveAttribute('data-edited')
  await app.screen.getByRole('button', { name: 'Supersónico (M = 2)' }).click()
  // The example's Mach number 2 gives 2 · 343 = 686 m/s.
  await expect(speed).toHaveValue('→ 686 m/s')
  await expect(speed).not.toHaveAttribute('data-edited')
  await expect(speed).not.toHaveAttribute('aria-invalid')
})

test('the value beside a slider is written as a problem gives it; past its end, the end is named', async ({
  app,
  page,
}) => {
  await app.open('physics')
  // Numbers, fractions and units come back as they were typed, with a unit or an arrow added where
  // the field shows one. Two cases differ: 2500 is past the end and names the limit of 1000, and
  // −20 for |f| loses its sign.
  for (const [tab, slider, typed, shown] of [
    ['Péndulos', 'L (m)', '0,83', '0,83'],
    ['Péndulos', 'L (m)', '2/3', '2/3'],
    ['Péndulos', 'L (m)', '80 cm', '80 cm'],
    ['Péndulos', 'L (m)', '25', '25'],
    ['Péndulos', 'L (m)', '2500', 'máx. 1000'],
    ['Tiro parabólico', 'θ', '36,9', '36,9°'],
    ['Tiro parabólico', 'θ', 'π/4', 'π/4'],
    ['Tiro parabólico', 'g (m/s²)', '1,62 m/s²', '1,62 m/s²'],
    ['Efecto Doppler', 'vₛ fuente', '27,8', '→ 27,8 m/s'],
    ['Efecto Doppler', 'vₛ fuente', '-30', '← 30 m/s'],
    ['Efecto Doppler', 'vₛ fuente', '← 35 m/s', '← 35 m/s'],
    ['Efecto Doppler', 'vₛ fuente', '→ 20 m/s', '→ 20 m/s'],
    ['Efecto Doppler', 'vₛ fuente', '←25', '← 25 m/s'],
    ['Efecto Doppler', 'vₒ observadores A y B', '← 20 m/s', '← 20 m/s'],
    ['Plano inclinado', 'v₀ (m/s, + sube)', '3', '3,0 ↗'],
    ['Plano inclinado', 'v₀ (m/s, + sube)', '-14,4 km/h', '-14,4 km/h'],
    ['Espejos y lentes', '|f| (cm)', '-20', '20'],
    ['Difracción', 'a, ancho (µm)', '1 mm', '1 mm'],
    ['Condensadores', 'Separación d', '1,52', '1,52 mm'],
    ['Lissajous', 'δ', '-90', '-90°'],
    ['Hidrostática', 'Altura del líquido', '0,35 m', '0,35 m'],
    ['Hidrostática', 'Altura del líquido', '450 mm', '450 mm'],
    ['Difracción', 'exposición', '-5', '-5'],
  ] as const) {
    await app.tab(tab)
    // The filter leaves out a field with the same label in a hidden tab, which would make the
    // locator ambiguous.
    const value = app.screen.getByLabel(`Valor de ${slider}`, { exact: true }).filter({ visible: true })
    await value.fill(typed)
    await page.keyboard.press('Enter')
    await expect(value).toHaveValue(shown)
  }
  // The field still reads −5, but its slider stays at its end, 0. The loop ended on this tab; the
  // next checks have to change tabs first, because role queries skip hidden elements.
  await expect(app.screen.getByRole('slider', { name: 'exposición' })).toHaveValue('0')
  await app.tab('Péndulos')
  await expect(app.screen.getByRole('slider', { name: 'L (m)' })).toHaveValue('1000')
  await app.tab('Tiro parabólico')
  await expect(app.screen.getByRole('slider', { name: 'θ' })).toHaveValue('45')
  await expect(app.screen.getByRole('slider', { name: 'g (m/s²)' })).toHaveValue('1.62')
})

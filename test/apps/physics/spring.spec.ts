import { expect, PHONE, test } from '../../app.ts'

test.use(PHONE)

test('the spring is set with the keypad alone, and its texts follow', async ({ app }) => {
  await app.save('physics', { tab: 'spring', spring: { k: 24, forced: true, w: 5 } })
  await app.open('physics')
  const runaway = app.screen.getByText('la amplitud crece con el tiempo')
  await expect(runaway).toBeHidden()
  // The force keeps its frequency, which is that of the stiffer spring.
  await app.press('down down down right')
  await expect(runaway).toBeVisible()
  await expect(app.screen.getByLabel('Valor de ω (rad/s)')).toHaveValue('5')
  await app.press('down down down down enter')
  await expect(app.screen.getByText('críticamente amortiguado (γ = 5 s⁻¹ = ω₀ = 5 rad/s)')).toBeVisible()
  await expect(app.screen.getByRole('slider', { name: 'b (kg/s)' })).toHaveValue('10')
  await expect(runaway).toBeHidden()
  // It is driven: the period without damper and force goes by its own name.
  await expect(app.screen.locator('.tg-big')).toContainText('T₀ = 1,2566 s · f₀ = ')
})

// ω₀ = √20, γ = 2, so ω_d = 4 and T = π/2.
test('the period is that of the damped motion, where there is one', async ({ app }) => {
  await app.save('physics', { tab: 'spring', spring: { m: 1, k: 20, b: 4 } })
  await app.open('physics')
  const period = app.screen.locator('.tg-big')
  await expect(period).toContainText('T = 1,5708 s · f = 0,6366 Hz · T₀ = 1,405 s')
  await app.screen.getByRole('button', { name: 'b = b_c' }).click()
  await expect(period).toContainText('No oscila: no tiene periodo · T₀ = 1,405 s')
})

import { expect, PHONE, test } from '../../app.ts'

test.use(PHONE)

test('the spring is set with the keypad alone, and its texts follow', async ({ app }) => {
  await app.save('physics', { tab: 'spring', spring: { k: 24, forced: true, wr: 1 } })
  await app.open('physics')
  const runaway = app.screen.getByText('la amplitud crece con el tiempo')
  await expect(runaway).toBeVisible()
  await app.press('down down down right')
  await expect(app.screen.getByLabel('Valor de ω / ω₀')).toHaveValue(/^1,00 → 5\srad\/s$/)
  await app.press('down down down down enter')
  await expect(app.screen.getByText('críticamente amortiguado (γ = 5 s⁻¹ = ω₀ = 5 rad/s)')).toBeVisible()
  await expect(app.screen.getByRole('slider', { name: 'b (kg/s)' })).toHaveValue('10')
  await expect(runaway).toBeHidden()
})

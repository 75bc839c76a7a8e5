/*
 * Checks that the lit option of the angle switch agrees with the unit the open screen works in.
 * Starting from a degrees setting, the first test walks through tabs and apps in one session, so
 * each expectation depends on the clicks before it. The second runs at phone size and checks
 * computed results instead of the switch.
 */
import { expect, PHONE, test } from '../app.ts'

test.use({ settings: { angle: 'deg' } })

/**
 * Matches just the checked option, so a count of zero means that no unit is lit.
 */
const unit = '.sb-angle [role=radio][aria-checked=true]'

test('the switch shows what angles are in, keeps the setting and says why', async ({ app, page }) => {
  const shown = page.locator(unit)
  await app.open('trig')
  for (const [tab, lit] of [
    ['Identidades', ['DEG']],
    ['Ecuaciones', ['RAD']],
    ['Triángulo', ['DEG']],
    ['Ángulos', ['DEG']],
    ['Aplicaciones', ['DEG']],
    ['Sinusoide', ['RAD']],
  ] as const) {
    await app.tab(tab)
    await expect(shown, tab).toHaveText([...lit])
  }
  await app.tab('Ángulos')
  await app.screen.getByLabel('Unidad').selectOption({ label: 'radianes' })
  await expect(shown).toHaveText('RAD')
  // Revolutions light none of the options, so the locator must find nothing.
  await app.screen.getByLabel('Unidad').selectOption({ label: 'revoluciones' })
  await expect(shown).toHaveCount(0)
  await app.tab('Sinusoide')
  // On this tab the click brings up the explanation and RAD stays lit; DEG shows again only after
  // home.
  await page.getByRole('radio', { name: /Grados sexagesimales/ }).click()
  await expect(page.getByText('Aquí los ángulos van siempre en radianes')).toBeVisible()
  await expect(shown).toHaveText('RAD')

  await app.switchTo('program')
  await expect(shown).toHaveText('RAD')
  await app.press('home')
  await expect(shown).toHaveText('DEG')
  await page.getByRole('radio', { name: /Gradianes/ }).click()
  await expect(shown).toHaveText('GRA')
})

test.describe('on a phone', () => {
  test.use(PHONE)

  test('an identity and an uncertainty are in the unit of the switch, also after it changes', async ({
    app,
    page,
  }) => {
    await app.open('trig')
    await app.tab('Identidades')
    // True only if 90 is in degrees: at x = 0 the left side is 1 in degrees but about 0.894 in
    // radians, while cos 0 is 1.
    await app.screen.getByLabel('Izquierda').fill('sen(90 − x)')
    await app.screen.getByLabel('Derecha').fill('cos x')
    await app.screen.getByRole('button', { name: 'Verificar (enter)' }).click()
    await expect(app.screen.getByText(/Numéricamente cierta/)).toBeVisible()
    // Verify is not pressed again, so the verdict has to follow the switch by itself.
    await page.getByRole('radio', { name: /Radianes/ }).click()
    await expect(app.screen.getByText(/FALSA/)).toBeVisible()
    await expect(app.screen.getByText(/pero sí en grados/)).toBeVisible()

    await app.switchTo('stats')
    await app.tab('Inferencia')
    await app.screen.getByLabel('Procedimiento').selectOption({ label: 'Incertidumbre: propagación (GUM)' })
    await app.screen.getByLabel(/^Variables/).fill('α = 45 ± 1\nβ = 28 ± 1')
    await app.screen.getByLabel('Fórmula del resultado').fill('sen(α)/sen(β)')
    // The formula was filled in with radians still set. In degrees it gives 0.70711 / 0.46947 =
    // 1.50617, in radians about 3.14.
    await page.getByRole('radio', { name: /Grados sexagesimales/ }).click()
    await expect(app.screen.getByText(/^1[.,]50617/)).toBeVisible()
  })
})

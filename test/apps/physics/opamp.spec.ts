/*
 * Tries the op-amp laboratory: typed component values on a phone, and the reference slider and a
 * choice of circuits on a desktop. Each test stores the state of the tab before the app opens.
 * Names and variants of the circuits come from the app's own table, so the labels looked for
 * follow it.
 */
import { OpAmpConfigTable } from '../../../src/domain/physics/op-amp/configurations.ts'
import { DESKTOP, expect, PHONE, test } from '../../app.ts'

test.describe('on a phone', () => {
  test.use(PHONE)

  test('a value that cannot be read leaves its part there, and the keypad mends it', async ({ app }) => {
    await app.save('physics', { tab: 'opamp', opamp: { datos: { inversor: { p: { R2: 'abc' } } } } })
    await app.open('physics')
    await expect(app.screen.getByRole('alert')).toContainText('Revisa R₂: no entiendo «abc»')
    const part = app.screen.getByLabel('Componente')
    // Down is pressed again until the part picker has the focus, so the number of stops on the way
    // does not matter. The 1 ms timeout and the zero interval keep the tries short.
    await expect(async () => {
      await app.press('down')
      await expect(part).toBeFocused({ timeout: 1 })
    }).toPass({ intervals: [0] })
    await app.press('right down')
    // The letter stands where the decimal point would be: 4k7 is 4.7 kΩ, and 470R further down is
    // 470 Ω.
    await app.keyIn('4k7')
    await app.press('enter')
    await expect(app.screen.getByText('4,7 V · −4,7 V')).toHaveCount(2)
    await app.screen.getByRole('button', { name: /^Entrada Vi/ }).tap()
    await app.press('down')
    await app.keyIn('100k')
    await app.press('enter')
    await expect(app.screen.getByText('1,21 V · −1,21 V')).toBeVisible()
    await expect(app.screen.getByText('El slew rate limita')).toBeVisible()
    const resistor = app.screen.getByRole('button', { name: /^R₁/ })
    await resistor.tap()
    await app.keyIn('470R')
    await app.press('enter')
    await expect(resistor).toContainText('470 Ω')
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('the reference shows its value, and slides from rail to rail', async ({ app }) => {
    await app.save('physics', { tab: 'opamp', opamp: { cfg: 'comparador', Vcc: '5', caida: '0' } })
    await app.open('physics')
    const [source, slider] = [
      app.screen.getByRole('button', { name: /^Tensión de referencia/ }),
      app.screen.getByLabel('Vref (deslizador)'),
    ]
    await expect(source).toContainText('500 mV')
    // A supply of 5 V with no drop at the output lets the slider reach 5, so −1.5 lies within its
    // range.
    await expect(slider).toHaveAttribute('max', '5')
    await slider.fill('-1.5')
    await expect(source).toContainText('−1,5 V')
  })

  test('circuits of every kind are drawn, and run', async ({ app }) => {
    await app.save('physics', { tab: 'opamp', opamp: { xy: true } })
    await app.open('physics')
    for (const [id, variant] of [
      ['instrumentacion'],
      ['schmitt'],
      ['howland', 1],
      ['rectificador', 1],
      ['antilog'],
    ] as const) {
      const { name, variants } = OpAmpConfigTable[id]
      await app.screen.getByLabel('Configuración del amplificador').selectOption(id)
      // The variant is an index into the table's list. Index 0 would be skipped here just like a
      // missing one, so the list above names a variant only where it is 1.
      if (variant) await app.screen.getByRole('button', { name: variants![variant], exact: true }).click()
      await expect(app.screen.getByRole('group', { name: `Esquema: ${name}` })).toBeVisible()
      // The sweep has to be over before alerts are counted, since one could still come out of it.
      await expect(app.screen.locator('[aria-busy=true]')).toHaveCount(0)
      await expect(app.screen.locator('[role=alert]')).toHaveCount(0)
    }
    await app.screen.getByLabel('Configuración del amplificador').selectOption('inversor')
    await app.screen.getByRole('button', { name: /Iniciar/ }).click()
    const live = app.screen.locator('.ph-live')
    await expect(live).toContainText(/t.=.\d{3}.µs/)
  })
})

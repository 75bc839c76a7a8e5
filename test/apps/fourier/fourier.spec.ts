/*
 * Checks the Fourier app's coefficients, closed forms, epicycles and discrete transforms against
 * values known from theory. Settings come from a saved record or are typed, and the assertions
 * wait for answers that may arrive late. Several tests replace one input by another to make sure
 * that no result of the earlier one stays on the screen.
 */
import type { Locator } from '@playwright/test'
import { DFT_EXAMPLES } from '../../../src/apps/fourier/dft/examples.ts'
import { PRESET_IDS } from '../../../src/apps/fourier/harmonics/presets.ts'
import { DESKTOP, expect, PHONE, test } from '../../app.ts'

/**
 * Filling alone does not hand the text over; Enter does.
 */
async function write(field: Locator, text: string) {
  await field.fill(text)
  await field.press('Enter')
}

test.describe('on a phone', () => {
  test.use(PHONE)

  test('the keypad alone writes x² on [0, 2π): table and closed form agree, and it is kept', async ({
    app,
  }) => {
    // Triples the time allowed, because the closed forms take long.
    test.slow()
    await app.save('fourier', { f: { cas: true } })
    await app.open('fourier')
    await app.press('right menu 6')
    await app.keyIn('x^2')
    await app.press('down 0 down 2')
    await app.keyIn('pi')
    await app.press('enter')
    // Row 0 is the header, so row 3 belongs to n = 2. Its cells join without spaces: 2, then a =
    // 4/2² = 1, then b = −4π/2 = −6.28319, the same values that the closed form gives.
    await expect(app.screen.getByRole('row').nth(3)).toContainText('21−6.28319')
    const exact = app.screen.locator('.tg-cas')
    await expect(exact).toContainText('a_n = \\frac{4}{n^{2}}')
    await expect(exact).toContainText('b_n = - \\frac{4 \\pi}{n}')
    await app.open('fourier')
    await expect(app.screen.getByRole('row').nth(3)).toContainText('21−6.28319')
  })

  test('the square wave overshoots; the epicycles stop when their tab is left', async ({ app }) => {
    // No signal is called gone, so the app also has to cope with a saved choice that it does not
    // know.
    await app.save('fourier', { f: { N: 94, preset: 'gone' } })
    await app.open('fourier')
    await app.press('up enter')
    // The overshoot beside a jump does not vanish with more harmonics; it tends to about 8.95 % of
    // the jump.
    await expect(app.screen).toContainText('junto al salto: 8.95 %')
    await expect(app.screen.getByRole('button', { name: 'Epiciclos', exact: true })).toHaveAttribute(
      'aria-pressed',
      'true',
    )
    await expect(app.screen.getByTitle('Pausar')).toBeVisible()
    // Two tabs on, the epicycles are in view again, and their button has to offer the start rather
    // than the pause.
    await app.press('tab tab')
    await expect(app.screen.getByTitle('Animar epiciclos')).toBeVisible()
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('every ready signal has a closed form', async ({ app }) => {
    test.slow()
    await app.open('fourier')
    await write(app.screen.getByLabel('Semiperiodo L (periodo 2L)'), '1,5')
    await app.screen.getByRole('button', { name: 'Forma cerrada (CAS)' }).click()
    for (const id of PRESET_IDS) {
      await app.screen.getByRole('combobox', { name: 'Señal' }).selectOption(id)
      // This wait comes first, because the checks for absent text below would also pass on a block
      // that is still empty.
      await expect(app.screen.locator('.tg-cas'), id).toContainText('Forma trigonométrica')
      await expect(app.screen.locator('.tg-cas')).not.toContainText('forma cerrada')
      await expect(app.screen.locator('.katex-error')).toHaveCount(0)
    }
  })

  test('formulas are those of the current signal, and a refused one has none', async ({ app }) => {
    test.slow()
    const custom = [{ expr: 'x sen x', a: '-pi', b: 'pi' }]
    await app.save('fourier', { f: { cas: true, preset: 'custom', custom } })
    await app.open('fourier')
    const exact = app.screen.locator('.tg-cas')
    // For x sin x the general a_n has n² − 1 in its denominator, so n = 1 needs a value of its
    // own, −1/2. That term makes it easy to see whose formulas are shown.
    await expect(exact).toContainText('a_{1} = - \\frac{1}{2}')
    const signals = app.screen.getByRole('combobox', { name: 'Señal' })
    await signals.selectOption('sawtooth')
    await expect(exact).not.toContainText('a_{1}')
    await signals.selectOption('custom')
    await expect(exact).toContainText('a_{1} = - \\frac{1}{2}')
    // The integral of 1/x² diverges at 0, inside the interval, so the formulas of the former
    // signal have to go.
    await write(app.screen.getByLabel('f(x) del tramo'), '1/x^2')
    await expect(app.screen.getByRole('alert')).toContainText('diverge')
    await expect(exact).toBeHidden()
  })

  test('every DFT example shows its peaks; the longest transform gives way to newer input', async ({
    app,
  }) => {
    // Matched to the examples by position, so both lists need the same order and length.
    const peaks = ['5 Hz (1), 12 Hz (0.5).', '14 Hz (1).', '10 Hz', '4 Hz (1.27', '20 Hz (1), ', '15 Hz']
    await app.save('fourier', { tab: 'dft', d: { window: 'hann' } })
    await app.open('fourier')
    for (const [index, [label]] of DFT_EXAMPLES.entries()) {
      await app.screen.getByRole('combobox', { name: 'Ejemplos' }).selectOption({ label })
      await expect(app.screen).toContainText(`Picos: ${peaks[index]}`)
    }
    // The record asked for the Hann window; choosing an example has to set the window too.
    await expect(app.screen.getByRole('combobox', { name: 'Ventana' })).toHaveValue('rect')
    const count = app.screen.getByLabel('Número de muestras N')
    await app.screen.getByRole('combobox', { name: 'Relleno de ceros' }).selectOption('16')
    await write(count, '65535')
    // Follows at once, while the transform of 65535 samples may still be running. Its late result
    // must not cover the refusal of 1.
    await write(count, '1')
    await expect(app.screen.getByRole('alert')).toContainText('N debe estar entre 2 y 65536.')
    await write(count, '100')
    // 100 samples filled ×16 make 1600 points. The chirp-z convolution needs at least 2·1600 − 1 =
    // 3199, and the next power of 2 is 4096.
    await expect(app.screen).toContainText('N = 1600 no es potencia de 2: chirp-z con FFT de 4096')
  })
})

/*
 * Checks the filter tab through its page, once with phone settings and once with desktop ones.
 * Each test saves a state for the tab before opening the app, then acts by keys, pointer or lists
 * and reads the outcome from texts, roles and accessible names. Results may arrive late, in blocks
 * marked busy, so the tests lean on retrying expectations and, where they sample the page
 * directly, first wait for settled.
 */
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

/**
 * Retries until no block is marked busy. It also passes at once when none has been marked yet, so
 * a caller that has just changed something should let a frame go by first.
 */
const settled = (app: App) => expect(app.screen.locator('.fl-bloque[aria-busy=true]')).toHaveCount(0)

test.describe('on a phone', () => {
  test.use(PHONE)

  test('a bad cut-off empties every view, and the keypad brings them back', async ({ app }) => {
    // Values are stored as the text a user would type, decimal comma included: the noise of 0,1 is
    // read back below as 100 mV.
    const filtros = { fc: '0', tipo: 'constructor', senal: { ruido: '0,1' } }
    await app.save('physics', { tab: 'filtros', filtros })
    await app.open('physics')
    await expect(app.screen.getByRole('alert')).toHaveText('La frecuencia de corte fc debe ser positiva.')
    await expect(app.screen.locator('table, .ph-circ, .steps')).toHaveCount(0)
    // Typed with no field in use, it replaces the cut-off.
    await app.press('5 0 0 enter')
    await expect(app.screen.getByLabel(/^Frecuencia de corte/)).toHaveValue('500')
    await app.keyIn('1k')
    await app.press('enter')
    await expect(app.screen.getByRole('img', { name: /módulo en decibelios/ })).toBeInViewport()
    // The pole pair shows the order and the scale: a fourth-order Butterworth at 1 kHz has one at
    // 2π · (−cos 67.5° ± j sin 67.5°) = −2.404 ± j5.805 krad/s. Order 4 also accounts for the two
    // cascaded stages.
    for (const text of [
      'sobrepico 10,83 % · subida 387,1 µs · establecimiento 1,571 ms',
      '−2,404 ± j5,805',
      '2 etapas en cascada · 2 op-amps',
      'sale 640 µV',
      'Ruido blanco de σ = 100 mV',
      'Pendiente lejos del corte',
    ])
      await expect(app.screen.getByText(text)).toBeVisible()
    // The difference equation is absent until the digital version is opened by the click that
    // follows.
    await expect(app.screen.getByText('y[n] =')).toHaveCount(0)
    await app.screen.getByText('Versión digital').click()
    await expect(app.screen.getByText('Estable: todos los polos')).toBeVisible()
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('a chart is read, zoomed without end and put back; a field keeps its focus', async ({ app, page }) => {
    await app.save('physics', { tab: 'filtros' })
    await app.open('physics')
    const cutoff = app.screen.getByLabel(/^Frecuencia de corte/)
    await cutoff.fill('10 kHz')
    await cutoff.press('Enter')
    // Rise time goes as the inverse of the cut-off: 387.1 µs at 1 kHz becomes 38.71 µs at 10 kHz.
    await expect(app.screen.getByText('subida 38,71 µs')).toBeVisible()
    await expect(cutoff).toBeFocused()
    const chart = app.screen.getByRole('img', { name: /módulo en decibelios/ })
    const reading = app.screen.locator('.fl-lectura').first()
    const atLeftEdge = { position: { x: 5, y: 60 } }
    await chart.hover(atLeftEdge)
    await expect(reading).toHaveText('f = 100 Hz\nButterworth: 0 dB')
    // The notches are sent from inside the page in one go. A wheel event with ctrlKey is also how
    // browsers report a pinch. Three hundred of them go far past any useful range, and the left
    // edge must then stand at 10 mHz.
    await chart.evaluate((canvas) => {
      const turn = { deltaY: 100, ctrlKey: true, clientX: innerWidth }
      for (let notch = 0; notch < 300; notch++) canvas.dispatchEvent(new WheelEvent('wheel', turn))
    })
    // The pointer leaves the chart so that the next hover enters it anew and the reading is taken
    // at the new scale.
    await page.mouse.move(0, 0)
    await chart.hover(atLeftEdge)
    await expect(reading).toContainText('f = 10 mHz')
    await chart.dblclick()
    await chart.hover(atLeftEdge)
    await expect(reading).toContainText('f = 100 Hz')
  })

  test('a slider stays under the pointer, and the dots stop with the tab', async ({ app, page }) => {
    await app.save('physics', { tab: 'filtros', filtros: { modo: 'basico', basico: { C: '1u' } } })
    await app.open('physics')
    // Beside the form, the ground of the held chart would hide it.
    await expect(app.screen.locator('.fl-bode .held')).toHaveCSS('border-image-source', 'none')
    const slider = app.screen.getByLabel('Resistencia R: deslizador')
    await slider.hover()
    await page.mouse.down()
    // The box is measured once, with the button already down. If the results pushed the slider
    // elsewhere during the drag, the later moves would miss its ends.
    const { x, y, width } = (await slider.boundingBox())!
    // With C = 1 µF, fc = 1 / (2πRC): the right end, 1 MΩ, gives 159.2 mHz and the left end, 1 Ω,
    // gives 159.2 kHz. The left end comes last, so the checks after the release expect 1 Ω.
    for (const [to, corner] of [
      [x + width, '159,2 mHz'],
      [x, '159,2 kHz'],
    ] as const) {
      await page.mouse.move(to, y, { steps: 3 })
      await expect(app.screen.getByRole('row', { name: /^fc real/ })).toContainText(corner)
    }
    await page.mouse.up()
    await expect(app.screen.getByLabel('Resistencia R (Ω)')).toHaveValue('1')
    await expect(app.screen.locator('.fl-valor:visible')).toHaveText(['1 Ω', '1 µF'])
    // For one RC pair the rise from 10 % to 90 % takes ln 9 · RC = 2.197 · 1 µs.
    await expect(app.screen.getByText('subida 2,197 µs')).toBeVisible()
    await settled(app)
    // Compares the dash offset across five frames. The path must still be in the document after
    // the tab is left, or reading its style would throw.
    const dotsMove = () =>
      page.evaluate(async () => {
        const dots = document.querySelector<SVGElement>('.fl-ancho path[aria-hidden]')!
        const before = dots.style.strokeDashoffset
        for (let frame = 0; frame < 5; frame++) await new Promise(requestAnimationFrame)
        return dots.style.strokeDashoffset !== before
      })
    expect(await dotsMove()).toBe(true)
    await app.press('tab')
    expect(await dotsMove()).toBe(false)
  })

  test('every circuit is drawn with its labels apart, and explained', async ({ app }) => {
    test.slow()
    const basico = { Rs: '47,5', RL: '4,75k' }
    await app.save('physics', { tab: 'filtros', filtros: { n: 3, basico } })
    await app.open('physics')
    async function inspect() {
      // A change made just before may not have marked its blocks busy yet, and settled would then
      // pass too early.
      await app.page.evaluate(() => new Promise(requestAnimationFrame))
      await settled(app)
      // Each formula must have been rendered by KaTeX, and without an error.
      await expect(app.screen.locator('.steps .math:not(:has(.katex)), .katex-error')).toHaveCount(0)
      const touching = await app.screen.locator('.ph-circ:visible').evaluateAll((drawings) =>
        drawings.flatMap((drawing) => {
          const labels = [...drawing.querySelectorAll('text')].map((text) => ({
            name: text.textContent,
            box: text.getBBox(),
          }))
          // Each pair is compared once, in the drawing's own units. Labels at x 0 and 15, 20 and
          // 10 wide, at y 40 and 46, touch: 0 < 25, 15 < 20 and 6 < 10. Were the second at x 20,
          // they would merely meet, which is allowed.
          return labels.flatMap(({ name, box: a }, at) =>
            labels
              .slice(at + 1)
              .filter(({ box: b }) => a.x < b.x + b.width && b.x < a.x + a.width && Math.abs(a.y - b.y) < 10)
              .map((other) => `${drawing.ariaLabel}: ${name}, ${other.name}`),
          )
        }),
      )
      // Comparing with an empty list, and not a count, makes a failure name the drawing and both
      // labels.
      expect(touching).toEqual([])
    }
    const choose = (label: string, id: string) =>
      app.screen.getByLabel(label, { exact: true }).selectOption(id)
    for (const [tipo, top] of [
      ['lpf', 'mfb'],
      ['hpf', 'sk'],
      ['allpass', 'tt'],
      ['bpf', 'khn'],
    ] as const) {
      await choose('Tipo', tipo)
      await choose('Topología', top)
      await inspect()
    }
    for (const name of [
      'Pasivo (R, L, C)',
      'Filtro básico',
      'Pi pasa bajos',
      'RLC rechaza banda',
      'Doble T',
    ]) {
      await app.screen.getByRole('button', { name }).click()
      await inspect()
    }
  })
})

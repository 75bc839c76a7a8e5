/*
 * Tests the calculus lab's tabs for integrals, volumes, series, transforms and sequences, on a
 * desktop and with a phone's keypad. As a first round, every example of a tab is tried and must
 * give one answer with steps. The other tests save a record to start at a certain tool, change a
 * few inputs and check the exact result, the live line or the refusal. What is typed is stored by
 * the app itself, which one test uses to see its inputs return.
 */
import { DESKTOP, expect, PHONE, test } from '../../app.ts'
import { labOf } from './lab.ts'

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  for (const tab of ['Integrales', 'Áreas y volúmenes', 'Series', 'Transformadas', 'Sucesiones']) {
    test(`every example of ${tab} gives an answer with steps and a drawing`, async ({ app }) => {
      test.setTimeout(300_000)
      await app.open('calculus')
      await app.tab(tab)
      const { pane, chooser, examples, settled, toolIds } = labOf(app)
      async function tryExamples(tool: string) {
        for (const example of await examples.all()) {
          const name = `${tool}: ${await example.textContent()}`
          await example.click()
          // Choosing an example of this tool is not enough for a worked-out result, so the button
          // is pressed as well.
          if (tool === 'riemann') await pane.locator('.btn.primary').click()
          await settled()
          expect.soft(await pane.locator('[role=alert], .katex-error').allTextContents(), name).toEqual([])
          // The live line has the same class as a result, so it is left out of the count.
          expect.soft(await pane.locator('.result:not(.calc-live)').count(), name).toBe(1)
          expect.soft(await pane.locator('.steps > li').count(), name).toBeGreaterThan(0)
          // Compares both ways: ztr must show no drawing, all others must show one.
          expect.soft(await pane.locator('canvas').first().isVisible(), name).toBe(tool !== 'ztr')
        }
      }
      for (const tool of await toolIds()) {
        await chooser.selectOption(tool)
        await tryExamples(tool)
        // Sequences have a second kind with examples of its own, which appear after the kind is
        // switched.
        if (tool !== 'seq') continue
        await pane.getByRole('combobox', { name: 'Tipo de sucesión' }).selectOption('rec')
        await tryExamples('recurrence')
      }
    })
  }

  test('a link leads to the volumes, whose solid turns and closes; the inputs survive a reload', async ({
    app,
    page,
  }) => {
    await app.save('calculus', { tab: 'in', inTool: 'definite' })
    await app.open('calculus')
    const { pane, field, compute, result } = labOf(app)
    await pane.getByRole('button', { name: 'Sólidos de revolución' }).click()
    await pane.getByRole('combobox', { name: 'método' }).selectOption('oblique')
    await compute({ eje: 'y = x' })
    await expect(result).toContainText('\\frac{\\pi \\sqrt{2}}{60}')

    const solid = pane.getByRole('img', { name: /^Sólido de revolución/ })
    // The drawing has no text to check, so its pixels are compared as a data URL. It is polled
    // after the key, because the redraw may come later.
    const picture = () => solid.evaluate((canvas: HTMLCanvasElement) => canvas.toDataURL())
    // The click gives the picture the focus, so that the arrow key turns it.
    await solid.click()
    const before = await picture()
    await app.press('right')
    await expect.poll(picture).not.toBe(before)
    await pane.getByRole('button', { name: 'Formar el sólido' }).click()
    await expect(pane.getByRole('slider', { name: 'Apertura del giro en grados' })).toHaveValue('360')

    await compute({ eje: 'z = 2' })
    await expect(pane.getByRole('alert')).toContainText('Escribe el eje como una recta')
    await expect(solid).toHaveCount(0)
    // The record may be written some time after the input. Opening the app before that would bring
    // back the older axis.
    await page.waitForFunction(() => localStorage.getItem('tavelo:calculus')?.includes('z = 2'))
    await app.open('calculus')
    await expect(field('eje')).toHaveValue('z = 2')
  })

  test('the methods are compared only with a reference that can be trusted', async ({ app }) => {
    await app.save('calculus', { tab: 'in', inTool: 'numint' })
    await app.open('calculus')
    const { pane, compute } = labOf(app)
    // The integral of the squared sine from 0 to 4·pi is half the length, 2·pi = 6.2831853071.
    await compute({ 'f(x) =': 'sen^2 x', b: '4pi' })
    await expect(pane).toContainText('6.2831853071')
    await compute({ 'f(x) =': '1/x^2', a: '-1', b: '2' })
    await expect(pane).toContainText('No hay una referencia fiable')
    // 1/x^2 has a pole at 0 within -1 to 2, so there is no value to measure errors by. The list
    // demands exactly six rows, each with a dash in its last column.
    await expect(pane.locator('tbody td:last-child')).toHaveText(Array(6).fill('—'))
    await compute({ b: 'x+1' })
    await expect(pane.getByRole('alert')).toHaveText('«b» debe ser un número.')
  })
})

test.describe('on a phone, with the keypad', () => {
  test.use(PHONE)

  test('a Riemann sum follows the arrows, and Enter takes its limit', async ({ app }) => {
    await app.save('calculus', { tab: 'in', inTool: 'riemann' })
    await app.open('calculus')
    const { pane, live, result, settled } = labOf(app)
    await expect(live).toContainText('S_{8} = 0.3984375')
    await app.press('enter')
    await settled()
    // The sum fits (n+1)(2n+1)/(6n²): for n = 8 that is 9·17/384 = 0.3984375, the live value
    // above.
    await expect(result).toContainText('\\left(2 n + 1\\right)}{6 n^{2}}')
    await pane.getByRole('combobox', { name: 'Tipo de suma' }).selectOption('simpson')
    // Goes from n = 8 to 7. Simpson's rule needs an even number of strips, so 8 is used and the
    // line says so.
    await app.press('left')
    await expect(live).toContainText('(Simpson necesita n par: se usa n = 8.)')
  })

  test('a progression names both of its solutions', async ({ app }) => {
    // Only the step and the sum are known, one fewer than the three that are needed. The record
    // sets all five, so no default can fill a gap.
    const know = { a1: '', step: '-2', n: '', an: '', Sn: '28' }
    await app.save('calculus', { tab: 'sq', prog: { vals: { know } } })
    await app.open('calculus')
    const { pane, result } = labOf(app)
    await expect(pane.getByRole('alert')).toContainText('Indica al menos 3')
    // Becomes the first term. 10+8+6+4 = 28 gives n = 4, and the next three terms, 2+0-2, add
    // nothing, so n = 7 fits as well.
    await app.keyIn('10')
    await app.press('enter')
    await expect(result.last()).toContainText('a_{4} = 4')
    await expect(pane).toContainText('También vale n = 7.')
  })
})

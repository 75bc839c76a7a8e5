/*
 * Clicks twice in quick succession, by touch on a phone and by mouse on a desktop, and checks that
 * both clicks count where the first was made. The answers, plain fields and buttons tested here
 * may change on the first click, so clickQuickly works with a point instead of an element. The
 * point is found once, then pressed twice with a pause in which the page can draw.
 */
import type { Locator, Page } from '@playwright/test'
import { type App, DESKTOP, expect, PHONE, test } from '../app.ts'

for (const [size, options] of Object.entries({ phone: PHONE, desktop: DESKTOP })) {
  test.describe(size, () => {
    test.use(options)

    test('on an answer writes it again, whatever appears over it by the first click', async ({
      app,
      page,
    }) => {
      await app.open('calculator')
      for (const [line, answer] of [
        ['2+2', '4'],
        ['2^100', '1267650600228229401496703205376'],
      ]) {
        await expect(app.screen.locator('math-field')).toBeFocused()
        await page.keyboard.type(`${line}\n`)
        const rows = app.screen.locator('.calc-entry')
        await expect(rows.last().locator('.calc-res')).toHaveAttribute('title', answer!)
        const count = await rows.count()
        await clickQuickly(page, rows.last().locator('.calc-formula').last(), size)
        await expect.poll(() => written(app)).toBe(answer)
        // The answer is to be written on the line, not calculated again, so no row may be added.
        await expect(rows).toHaveCount(count)
        // The line must be empty again before the next calculation is typed.
        await page.keyboard.press('Control+a')
        await page.keyboard.press('Delete')
      }
    })

    test('on a number in a plain field leaves the letter after it, and on a letter the number', async ({
      app,
      page,
    }) => {
      await app.open('calculus')
      await app.tab('Derivadas')
      const field = app.screen.locator('input').filter({ visible: true }).first()
      // Each row has the text, the sign that is clicked and the text once a 5 has replaced the
      // selection. A number goes as a whole, so a click on the comma of 3,5 leaves 5x+2. So does a
      // name with its index: x_1 in 3x_1+2 gives 35+2. But 2x is no unit: a click on its x leaves
      // the 2.
      for (const [text, sign, written] of [
        ['2x^2+3x+1', '3', '2x^2+5x+1'],
        ['sen(2x)', 'x', 'sen(25)'],
        ['3,5x+2', ',', '5x+2'],
        ['3x_1+2', 'x', '35+2'],
        ['a·b+2', 'b', 'a·5+2'],
      ] as const) {
        await field.fill(text)
        const at = await field.evaluate((input: HTMLInputElement, sign) => {
          const { font, paddingLeft } = getComputedStyle(input)
          // An input does not tell where its letters are, so the text before the sign is measured
          // on a canvas in the same font. indexOf finds the first occurrence, which has to be the
          // one that is meant.
          const brush = Object.assign(document.createElement('canvas').getContext('2d')!, { font })
          const before = brush.measureText(input.value.slice(0, input.value.indexOf(sign))).width
          const { left, top, height } = input.getBoundingClientRect()
          const x = left + input.clientLeft + Number.parseFloat(paddingLeft) + before
          // Beyond the middle of the sign, the nearest place for the caret is behind it, next to
          // its neighbour. The sign under the pointer must be selected all the same.
          return { x: x + 0.7 * brush.measureText(sign).width, y: top + height / 2 }
        }, sign)
        // Sooner, they would be the third and the fourth click.
        await page.waitForTimeout(500)
        await clickQuickly(page, at, size)
        await page.keyboard.type('5')
        await expect(field, text).toHaveValue(written)
      }
    })

    // The last entry is how much the number of matching things differs after both clicks. Two
    // added rows show that neither click was lost; 0 for the folded program means that the second
    // click took back the first.
    for (const [id, tab, button, things, change] of [
      ['complex', 'Argand', /^Quitar z1/, '[aria-label^="Quitar z"]', -1], // its row is used again
      ['matrices', 'Editor', /^Añadir una fila|^Filas \+/, 'tr', 2],
      // These are built anew by the first click.
      ['stats', 'Regresión', /^Banda/, 'button:text-is("Sin banda")', 1],
      ['combinatorics', '¿Cuál uso?', /Sí$/, 'li > b', 2],
      ['algorithms', 'Programa', /^Plegar/, '.alg-row', 0],
    ] as const) {
      test(`${id}: two quick clicks on ${button.source} change ${change}`, async ({ app, page }) => {
        await app.open(id)
        await app.tab(tab)
        const shown = app.screen.locator(things).filter({ visible: true })
        const count = await shown.count()
        await clickQuickly(page, app.screen.getByRole('button', { name: button }).first(), size)
        await expect(shown).toHaveCount(count + change)
      })
    }
  })
}

/**
 * The formula is a property of the custom element, not text in the page.
 */
const written = (app: App) =>
  app.screen.locator('math-field').evaluate((field: HTMLElement & { value: string }) => field.value)

async function middleOf(target: Locator) {
  // Mouse and touch work in coordinates of the window, so the target has to be in view before it
  // is measured.
  await target.scrollIntoViewIfNeeded()
  const { x, y, width, height } = (await target.boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}

/** As fast as a hand does it, also on a busy machine: the browser is told the times. The screen changes in between. */
async function clickQuickly(page: Page, target: Locator | { x: number; y: number }, size: string) {
  // Settled before the first click: the second must go to the same point even if the element has
  // moved or been replaced by then.
  const { x, y } = 'x' in target ? target : await middleOf(target)
  const browser = await page.context().newCDPSession(page)
  const start = Date.now() / 1000
  for (const clickCount of [1, 2]) {
    // The times are in seconds. The two touches begin 0.15 apart and last 0.05 each, however long
    // the commands really take. The mouse needs no times, since clickCount says outright which
    // click it is.
    const timestamp = start + clickCount * 0.15
    if (size === 'phone') {
      await browser.send('Input.dispatchTouchEvent', {
        type: 'touchStart',
        touchPoints: [{ x, y }],
        timestamp,
      })
      await browser.send('Input.dispatchTouchEvent', {
        type: 'touchEnd',
        touchPoints: [],
        timestamp: timestamp + 0.05,
      })
    } else {
      await page.mouse.move(x, y)
      await page.mouse.down({ clickCount })
      await page.mouse.up({ clickCount })
    }
    await page.waitForTimeout(100)
  }
}

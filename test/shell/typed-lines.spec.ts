/*
 * Sends lines to the visible `math-field` by keypad, keyboard and clipboard, and compares the
 * answers or what the field then holds. Most tests open an app once and run a table through it, so
 * names defined in one row are known in the next. `expectAnswer` enters the line and waits for an
 * empty field, which is where the next row begins. Texts that must be refused go round the `paste`
 * helper, because it waits for something to appear.
 */
import type { Page } from '@playwright/test'
import { type App, expect, test } from '../app.ts'

test.use({ permissions: ['clipboard-read', 'clipboard-write'] })

const field = (page: Page) => page.locator('math-field').filter({ visible: true })
const latex = (page: Page) => field(page).evaluate((element: HTMLInputElement) => element.value)

async function open(app: App, id: string) {
  await app.open(id)
  await expect(field(app.page)).toBeFocused()
}

async function paste(page: Page, text: string) {
  await page.evaluate((text) => navigator.clipboard.writeText(text), text)
  await page.keyboard.press('Control+V')
  // The field must be empty beforehand, or this wait would pass before the text has arrived.
  await expect(field(page)).not.toHaveJSProperty('value', '')
}

async function expectAnswer(app: App, answer: string) {
  await app.press('enter')
  // The emptied field shows that the line was taken. Without this wait, an equal answer of the row
  // before could pass for the new one.
  await expect(field(app.page)).toHaveJSProperty('value', '')
  await expect(app.screen.locator('.calc-res').last()).toHaveAttribute('title', answer)
}

test('on the keypad EE ends with its digits, and ) and the comma step out', async ({ app }) => {
  await open(app, 'calculator')
  // The answers tell where the caret stood. `6 / 2 ee 3 + 1` is 6/2000 + 1 = 1003/1000, so +
  // leaves the exponent of EE, while `2 pow 1 + 2` is 2^(1+2) = 8, so it stays in that of a power.
  // `4 ee 0 . 5 sq` squares the whole number: 16 · 10 = 160.
  for (const [keys, answer] of [
    ['1 . 6 ee neg 1 9 * 2', '3.2e-19'],
    ['6 ee 3 / 2', '3000'],
    ['6 / 2 ee 3 + 1', '1003/1000'],
    ['2 ee 3 sq', '4000000'],
    ['ee 3 - 1', '999'],
    ['4 ee 0 . 5 sq', '160'],
    ['sin 0 rpar + 1', '1'],
    ['sqrt 9 rpar + 7', '10'],
    ['lpar sqrt 9 rpar + 7', '10'],
    ['log 1 0 pow 3 rpar + 1', '4'],
    ['log lpar 2 + 3 rpar * 2 rpar + 1', '2'],
    ['lpar frac 1 right 2 rpar * 4', '2'],
    ['2 pow 1 + 2', '8'],
    ['log 2 pow 6 shift comma 4 rpar', '3'],
  ] as const) {
    await app.press(keys)
    await expectAnswer(app, answer)
  }
})

test('a line gives the same typed as pasted', async ({ app, page }) => {
  await open(app, 'calculator')
  // The order of the rows matters: `1/pib+1` needs the 4 given to `pib` just before, and `f(3)/3`
  // is (2^3+1)/3 = 3 by the definition above it.
  for (const [text, answer] of [
    ['raíz(8)', '2*sqrt(2)'],
    ['sen^2(1)+cos^2(1)', '1'],
    ['pib:=4', '4'],
    ['1/pib+1', '5/4'],
    ['f(x):=2^x+1', 'f(x) = 2^x+1'],
    ['f(3)/3', '3'],
    ['36 km/h -> m/s', '10 m/s'],
    ['derivar(e^x,x)', 'exp(x)'],
    ['d/dx(x^3)', '3*x^2'],
    ['∫_0^1x² dx', '1/3'],
  ] as const) {
    await paste(page, text)
    const pasted = await latex(page)
    // The pasted line is discarded unanswered, so that the same text can be typed into an empty
    // field.
    await app.press('esc')
    await page.keyboard.type(text)
    expect(await latex(page)).toBe(pasted)
    await expectAnswer(app, answer)
  }
})

test('the calculator reads decimal commas, and names both readings of an unclear one', async ({
  app,
  page,
}) => {
  await open(app, 'calculator')
  // A comma between digits is a decimal one here: `1/2,5+√2,25` is 0.4 + 1.5 = 1.9. Arguments are
  // then parted by a semicolon, as in `max(1/2,5;0,3)`, whereas in `{1/2,3/4}` the comma parts two
  // elements.
  for (const [text, answer] of [
    ['3,5+2,25', '5.75'],
    ['derivar(0,5x^2,x)', 'x'],
    ['max(1,5;2,5)', '2.5'],
    ['1/2,5+√2,25', '1.9'],
    ['4^0,5/0,5', '4'],
    ['max(1/2,5;0,3)', '0.4'],
    ['{1/2,3/4}', '[1/2, 3/4]'],
    ['5nCr2', '10'],
    ['sen⁻¹(sen 0,5)', '0.5'],
    // Another exponent, and no digit of the first
    ['2e3²', '4000000'],
    // The name that a formula gives is known from then on.
    ['FR=3·4', '12'],
    ['FR/2', '6'],
    ['2+3=', '5'],
    ['derivar x^2', '2*x'],
  ] as const) {
    await page.keyboard.type(text)
    await expectAnswer(app, answer)
  }
  for (const [keys, answer] of [
    ['3 comma 5 + 2 comma 2 5', '5.75'],
    ['frac 1 down 2 comma 5', '0.4'],
    ['sqrt 2 comma 2 5', '1.5'],
    ['4 pow 0 comma 5', '2'],
  ] as const) {
    await app.press(keys)
    await expectAnswer(app, answer)
  }
  // From here on, one line is begun on the keypad and finished on the keyboard. The template of
  // the log key takes the typed semicolon as the step to the base: log of 2^6 to base 4 is 3.
  await app.press('log')
  await page.keyboard.type('2^6;4')
  await expectAnswer(app, '3')
  await app.press('1 comma 5')
  await page.keyboard.type('/2,5')
  await expectAnswer(app, '0.6')
  await app.press('lpar 1 + 5 rpar')
  await page.keyboard.type('/2')
  await expectAnswer(app, '3')
  // This could be the log of 2.5 or that of 2 to base 5. It gets an alert with both spellings
  // instead of an answer, so `expectAnswer` does not fit.
  await page.keyboard.type('log(2,5)\n')
  await expect(app.screen.getByRole('alert')).toContainText('Escribe log(2.5) o log(2; 5)')
  await page.keyboard.press('Escape')
  await app.press('log 2 pow 0 comma 5 enter')
  await expect(app.screen.getByRole('alert')).toContainText('Escribe log(2^0.5) o log(2^0; 5)')
})

test('the notebook reads typed equations and degrees, and decimal commas', async ({ app, page }) => {
  await open(app, 'cas')
  // The notebook answers exactly: the sum that gives 5.75 in the calculator is 23/4 here.
  for (const [text, shown] of [
    ['resolver(2^x=8,x)', 'x = 3'],
    ['sin(30°)', '\\frac{1}{2}'],
    ['3,5+2,25', '\\frac{23}{4}'],
    ['laplace(x^i)', 'Gamma'],
    ['resolver(0,5x=2,x)', 'x = 4'],
    ['n!=120', 'n = 5'],
  ] as const) {
    await page.keyboard.type(text)
    await page.keyboard.press('Enter')
    await expect(page.locator('.nb-out').last()).toContainText(shown)
  }
})

test('typing goes on from what stands in the field, and from a waiting ^ or accent', async ({
  app,
  page,
}) => {
  await open(app, 'calculator')
  await app.press('1 2')
  // The typed 3 joins the 12 from the keypad, so the fraction is 123/41 = 3. Backspace takes the
  // last +, the arrow steps before the 3 in the exponent, and `1+` makes it 2^(1+3) = 16, together
  // 19.
  await page.keyboard.type('3/41+2^3+')
  await page.keyboard.press('Backspace')
  await page.keyboard.press('ArrowLeft')
  await page.keyboard.type('1+')
  await expectAnswer(app, '19')

  // Rubbing out all that was typed leaves the template in which it stood.
  await app.press('sqrt')
  await page.keyboard.type('(')
  await page.keyboard.press('Backspace')
  await page.keyboard.type('9')
  await expectAnswer(app, '3')

  // Playwright's keyboard has no dead keys, so the DevTools protocol first shows the waiting sign
  // as a composition and then inserts the finished character. The line becomes 1/2² + raíz(4) =
  // 1/4 + 2 = 9/4.
  const keyboard = await page.context().newCDPSession(page)
  const compose = async (waiting: string, text: string) => {
    await keyboard.send('Input.imeSetComposition', { text: waiting, selectionStart: 1, selectionEnd: 1 })
    await keyboard.send('Input.insertText', { text })
  }
  await page.keyboard.type('1/2')
  await compose('^', '²')
  await page.keyboard.type('+ra')
  await compose('´', 'í')
  await page.keyboard.type('z(4)')
  await expectAnswer(app, '9/4')
})

test('deletions in a row are one step back, on either keyboard, and can be made again', async ({
  app,
  page,
}) => {
  await open(app, 'calculator')
  const { keyboard } = page
  for (const type of [
    () => app.press('1 2 del del x'),
    () =>
      keyboard
        .type('12')
        .then(() => keyboard.press('Backspace'))
        .then(() => keyboard.press('Backspace'))
        .then(() => keyboard.type('x')),
  ]) {
    await type()
    // The first undo takes back the x and the second both deletions, which gives 12. One redo
    // empties the field again and another brings the x. The capital Y is there because an object
    // cannot hold the key `y` twice; it is pressed as a small one.
    for (const [key, value] of Object.entries({ zz: '12', y: '', Y: 'x' })) {
      for (const letter of key.toLowerCase()) await keyboard.press(`ControlOrMeta+${letter}`)
      await expect(field(page)).toHaveJSProperty('value', value)
    }
    await app.press('shift del')
  }
})

test('a pasted formula brings no link along', async ({ app, page }) => {
  await open(app, 'calculator')
  // The commands go but their contents stay, so the sum is still 1 + 2.
  await paste(page, '\\href{https://example.org}{1}+\\class{dev}{2}')
  expect(await latex(page)).not.toMatch(/href|class/)
  await expectAnswer(app, '3')
})

test('a pasted column of numbers is not one number', async ({ app, page }) => {
  await open(app, 'calculator')
  await paste(page, '100\n200\n300')
  expect(await latex(page)).toBe('100;200;300')
})

test('many brackets are pasted and computed at once, and what is too deep or too long is refused', async ({
  app,
  page,
}) => {
  const nested = (depth: number) => `${'('.repeat(depth)}1${')'.repeat(depth)}`
  for (const id of ['calculator', 'complex']) {
    await open(app, id)
    // The first text is too deep with 1000 brackets, the second too long with 100,001 characters.
    // Both must leave the field empty.
    for (const text of [nested(1000), `${'1+'.repeat(50_000)}1`]) {
      await page.evaluate((text) => navigator.clipboard.writeText(text), text)
      await page.keyboard.press('Control+V')
      await expect(page.locator('.toast').last()).toContainText(/anidados|demasiado larga/)
      expect(await latex(page)).toBe('')
    }
    // A depth of 24 is still accepted, and the line must give 1 + 1 = 2.
    await paste(page, `${nested(24)}+1`)
    await app.press('enter')
    await expect(app.screen).toContainText(/\)\+1\s*(?:exacto\s*)?=?\s*2/)
  }
})

test('a text field refuses what is too long for a line', async ({ app, page }) => {
  await page.goto('/')
  await page.evaluate((text) => navigator.clipboard.writeText(text), '1+'.repeat(50_000))
  await app.open('finance')
  const field = app.screen.getByRole('textbox').first()
  // Kept for comparison: a refused paste must leave the earlier value whole, not cut it or empty
  // it.
  const value = await field.inputValue()
  await field.click()
  await page.keyboard.press('Control+V')
  await expect(page.locator('.toast')).toContainText('demasiado larga')
  await expect(field).toHaveValue(value)
})

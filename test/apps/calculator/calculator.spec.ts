/*
 * Drives the calculator in a browser, through its emulated keypad and through the real keyboard,
 * and checks the answers that the history shows. A page object wraps the input line, the history
 * rows and the alert; a hook builds a new one before each test and opens the app, so a test begins
 * with the focus in the line. Several tests run through a table of keys and answers in order,
 * where a later entry counts on the answer of the one before. Answers are compared by the title
 * attribute of the result, refusals by the text of the alert.
 */
import { expect, type Page, test } from '@playwright/test'

/** The calculator as its user sees it. */
class Calculator {
  readonly field
  readonly rows
  readonly error

  constructor(readonly page: Page) {
    this.field = page.getByRole('textbox', { name: 'Línea de entrada de la calculadora' })
    this.rows = page.getByRole('listbox', { name: 'Historial de cálculos' }).getByRole('option')
    this.error = page.getByRole('alert')
  }

  /**
   * May be called again in the middle of a test: it loads the page anew, so whatever is still
   * there afterwards was stored outside the page. The wait for the focus matters because
   * page.keyboard sends its keys to whatever is focused.
   */
  async open() {
    await this.page.goto('/')
    await this.page.getByRole('option', { name: '. Calculadora ·' }).click()
    await expect(this.field).toBeFocused()
  }

  /** Presses keys of the emulated keypad by their ids. */
  async press(ids: string) {
    // The ids are parted by single spaces. Each is looked up both as data-id and as data-dir, so
    // one string can mix both kinds of key.
    for (const id of ids.split(' ')) {
      await this.page.locator(`.keypad :is([data-id="${id}"], [data-dir="${id}"])`).click()
    }
  }

  /** Writes a line of LaTeX, as a template or the clipboard would, and computes it. */
  async enter(latex: string) {
    const field = this.page.locator('.calc-input math-field')
    // This function runs in the page, where latex from the outer scope does not exist, so the text
    // is handed over as an argument.
    await field.evaluate((field: HTMLInputElement, text) => {
      field.value = text
    }, latex)
    await this.press('enter')
    // The line is taken when its field is empty.
    await expect(field).toHaveJSProperty('value', '')
  }

  /** The answers as text, from the first to the last. */
  answers() {
    // Reads the rows once, without waiting for any. A caller has to poll it, or wait for a sign
    // that the last computation is over.
    return this.rows.locator('.calc-res').evaluateAll((all) => all.map((el) => (el as HTMLElement).title))
  }

  /**
   * Retries until the last row has this title, and looks up which row is the last at each try. A
   * string must equal the whole title; a pattern may match a part of it.
   */
  async expectLast(answer: string | RegExp) {
    await expect(this.rows.last().locator('.calc-res')).toHaveAttribute('title', answer)
  }
}

let calc: Calculator

test.beforeEach(async ({ page }) => {
  calc = new Calculator(page)
  await calc.open()
})

test('an answer taken back into the line keeps its value, and is edited as one number', async ({ page }) => {
  await calc.enter('12.5/4')
  await calc.expectLast('3.125')
  await calc.press('up enter')
  // The answer 3.125 is in the line as an ordinary number, and the typed comma is a decimal mark:
  // 3.125/4 + 2.5 = 0.78125 + 2.5 = 3.28125.
  await page.keyboard.type('/4+2,5')
  await calc.press('enter')
  await calc.expectLast('3.28125')
})

test('a real keyboard chooses between a line and its answer, as the keypad does', async ({ page }) => {
  await calc.enter('7+5')
  // Left takes the formula: 7+5 with *2 behind it is 7+10 = 17. Right takes the answer of that new
  // row: 17*2 = 34. The order of the two therefore matters.
  for (const [side, answer] of [
    ['ArrowLeft', '17'],
    ['ArrowRight', '34'],
  ] as const) {
    for (const key of ['ArrowUp', side, 'Enter']) await page.keyboard.press(key)
    await page.keyboard.type('*2\n')
    await calc.expectLast(answer)
  }
  // Pointing into the formula gives it the keys back.
  await page.keyboard.type('12+34')
  await page.keyboard.press('ArrowUp')
  await page.locator('.calc-input math-field').click()
  // From the end of the line two steps left lead to the place before 34, so the 5 makes 12+534 =
  // 546. Had the arrows still moved through the history, the line would not change like this.
  for (const key of ['ArrowLeft', 'ArrowLeft', '5', 'Enter']) await page.keyboard.press(key)
  await calc.expectLast('546')
})

test('names that one has defined hold after the page was loaded anew, in forms, too', async ({ page }) => {
  for (const line of ['ab:=3', 'ab+20%']) {
    await page.keyboard.type(line)
    await page.keyboard.press('Enter')
  }
  // A percentage after a plus is taken of what stands before it: 3 + 20% of 3 = 3.6 = 18/5.
  await calc.expectLast('18/5')
  await calc.open()
  await expect(calc.rows.last()).toContainText('20% de ab')
  await calc.press('menu 1 2 2 1') // Álgebra → Ecuaciones → Resolver ecuación
  await expect(page.locator('#calc-op-solve-eq')).toBeFocused()
  // With ab still 3 this is 3x = 6, hence the plain {2}; without the definition the solution could
  // not be a number.
  await page.keyboard.type('ab·x=6')
  await calc.press('enter')
  await calc.expectLast('{2}')
})

test('«Resolver» finds where the derivative of one’s own function is 0, and what y is, whatever x holds', async ({
  page,
}) => {
  // The derivative of 2x^2-4x is 4x-4, which is 0 at x=1. The 7 stored in x must not be put in,
  // since x is the unknown here.
  for (const line of ['x:=7', 'c:=2', 'f(x):=c·x^2-4x', "f'(x)=0"]) {
    await page.keyboard.type(line)
    await page.keyboard.press('Enter')
  }
  const solve = page.getByRole('button', { name: 'Resolver', exact: true })
  // Locators are looked up at each use, so this one and the button serve all three rounds,
  // although the page is loaded again between them.
  const answers = page.locator('.app-host:visible .exact')
  await solve.click()
  await expect(answers.last()).toHaveText(/x=1$/)
  await calc.open()
  await page.keyboard.type("y'=2x")
  await page.keyboard.press('Enter')
  await solve.click()
  // The text of a formula loses its raised position: x squared reads as x2. With 7 put in for x
  // the right side would have been 14.
  await expect(answers.last()).toHaveText(/y=C\+x2$/)
  await calc.open()
  // Once d has a value, dx is a product and no differential: 5x = 10 gives x=2.
  for (const line of ['d:=5', 'dx=10']) {
    await page.keyboard.type(line)
    await page.keyboard.press('Enter')
  }
  await solve.click()
  await expect(answers.last()).toHaveText(/x=2$/)
})

test('keys that are about an answer wait for it', async ({ page }) => {
  let arrive = () => {}
  let arrived: Promise<void>
  // Holds back the engine's assets, except those whose name goes on with text, until the promise
  // is resolved. The handler reads arrived when a request comes, so the promise of the current
  // round counts.
  await page.route(/assets\/engine-(?!text)/, (route) => arrived.then(() => route.continue()))
  for (const keys of [
    '7 + 5 Enter ArrowUp ArrowLeft Enter * 3 Backspace 2 Enter ArrowUp Enter + 1 Home 2 * Enter',
    // Without that answer they would take the one before.
    '1 / 0 Enter ArrowUp Enter * 2 Enter',
  ]) {
    // Has to be set before the page is opened, because loading it can already start the requests
    // that wait for it.
    arrived = new Promise((resolve) => {
      arrive = resolve
    })
    await calc.open()
    // All keys are sent while the engine is held back. The first round means 7+5 = 12, then the
    // formula again with *2 (the 3 is deleted) = 17, then that answer as 2*17+1 = 35.
    for (const key of keys.split(' ')) await page.keyboard.press(key)
    arrive()
    await expect.poll(() => calc.answers()).toEqual(['12', '17', '35'])
  }
  await expect(calc.error).toContainText('No se puede dividir entre 0')
  // The three answers are already there from the first round, so the poll alone proves little in
  // the second. Compared again after the error, they show that no row such as 35*2 = 70 was added
  // from the older answer.
  expect(await calc.answers()).toEqual(['12', '17', '35'])
})

test('a session with the keypad alone', async ({ page }) => {
  // One session, so the order counts: 5 is stored in x, and ans + 1 makes 6 of it. The sd key
  // switches between exact and decimal form, which changes nothing for a whole number, but turns
  // 1/3 into 0.333333333333 and back.
  for (const [keys, answer] of [
    ['frac 1 right 3 right + frac 1 right 6 right enter', '1/2'],
    ['sqrt 5 0 right enter', '5*sqrt(2)'],
    ['5 shift var alpha x enter', '5'],
    ['ans + 1 enter', '6'],
    ['sd', '6'],
    ['sd', '6'],
    ['1 / 3 enter', '1/3'],
    ['sd', '0.333333333333'],
    ['sd', '1/3'],
    // The row above is written into the line again, and its result after it.
    ['up left ok + up ok enter', '2/3'],
  ] as const) {
    await calc.press(keys)
    await calc.expectLast(answer)
  }
  await calc.press('1 / 0 enter')
  await expect(calc.error).toContainText('No se puede dividir entre 0')
  await calc.press('esc')
  await expect(calc.error).toBeHidden()
  // Six entries gave an answer: 1/2, 5*sqrt(2), 5, 6, 1/3 and 2/3. The sd key rewrites the last
  // row and adds none, and the refused division leaves none either.
  await expect(calc.rows).toHaveCount(6)

  await calc.press('menu 4 2')
  await expect(page.getByRole('button', { name: 'Formato numérico: FIX 10' })).toBeVisible()
  // Read after the format was changed, so that the comparison covers the history as it is shown in
  // that format.
  const before = await calc.answers()
  await page.reload()
  await calc.open()
  expect(await calc.answers()).toEqual(before)
})

test('after an answer, an operator goes on from it', async ({ page }) => {
  // The chain is 2, then 2*10+1 = 21, then 21-1 = 20. The neg key is a sign and not an operator,
  // so it starts afresh with -1.
  for (const [keys, answer] of [
    ['+ 2 enter', '2'], // the first line has nothing to go on from
    ['* 1 0 + 1 enter', '21'],
    ['- 1 enter', '20'],
    ['neg 1 enter', '-1'],
  ] as const) {
    await calc.press(keys)
    await calc.expectLast(answer)
  }
  // Goes on from -1: -1+5 = 4, then 4/8 = 1/2. The minus of the keypad continued the answer above,
  // the typed one does not, so the last is -3 and not 1/2-3.
  for (const [typed, answer] of [
    ['+5\n', '4'],
    ['/8\n', '1/2'],
    ['-3\n', '-3'], // typed, a minus is a sign
  ] as const) {
    await page.keyboard.type(typed)
    await calc.expectLast(answer)
  }

  const field = page.locator('.calc-input math-field')
  await calc.press('fact shift esc')
  await expect(field).toHaveJSProperty('value', '')
  await page.keyboard.type('+')
  await expect(field).toHaveJSProperty('value', '\\mathrm{ans}+')
  // The inserted ans goes as one piece: the first del takes the plus, the second the whole name.
  await calc.press('del del')
  await expect(field).toHaveJSProperty('value', '')
  await calc.press('shift alpha')
  await page.getByRole('button', { name: 'al cuadrado', exact: true }).click()
  await expect(field).toHaveJSProperty('value', '\\mathrm{ans}^{2}')
})

test('typed commands, calculus signs and counts are answered with their steps', async ({ page }) => {
  // x:=5 stands before the derivative on purpose of the order: the variable of differentiation
  // stays a name, so the answer is 2*x and not 10. In the same way the user's D takes precedence,
  // and D(2) is 2+1 = 3.
  for (const [typed, answer] of [
    ['integrate(x^2,x)', 'x^3/3'],
    ['limite(sin(x)/x,x,0)', '1'],
    ['suma(n,n,1,10)', '55'],
    ['sum([1,2,3])', '6'],
    ['x:=5', '5'],
    ['derivar(x^2,x)', '2*x'],
    ['D(t):=t+1', 'D(t) = t+1'],
    ['D(2)', '3'],
  ] as const) {
    await page.keyboard.type(typed)
    await page.keyboard.press('Enter')
    await calc.expectLast(answer)
  }
  // x still holds 5 here, yet it is the variable of integration: the integral of x·sin x from 0 to
  // pi is pi.
  await calc.enter('\\int_0^{\\pi}x\\sin\\left(x\\right)\\,dx')
  await calc.expectLast('pi')
  const row = calc.rows.last()
  await row.getByRole('button', { name: /^Ver pasos \(\d+\)$/ }).click()
  await expect(row.getByRole('heading', { name: 'Integración por partes' })).toBeVisible()
  await row.getByText('¿Por qué?').first().click()
  await expect(row.locator('details[open] p')).toBeVisible()
})

test('the steps and their reasons are opened with the keypad, and the next key writes again', async () => {
  await calc.press('shift lim 5 down 2 enter')
  await calc.expectLast('10')
  await calc.press('up tab ok down ok')
  await expect(calc.rows.locator('details[open] p')).toContainText('Número de grupos')
  await expect(calc.rows.locator('details[open] p')).toBeInViewport()
  // No key leads back to the line first. The 7 goes there although the focus was among the steps,
  // and the answer 7 shows that nothing else got into the line.
  await calc.press('7 enter')
  await calc.expectLast('7')
})

test('the next line can be written while the first one is computed', async ({ page }) => {
  // Each line break is an Enter. 12*7 and 5+5 make two rows, while 8* stays in the line
  // unfinished. The Enter below is refused without emptying the line, so a 2 completes it to 8*2 =
  // 16.
  await page.keyboard.type('12*7\n5+5\n8*')
  await calc.expectLast('10')
  await expect(calc.rows).toHaveCount(2)
  await page.keyboard.type('\n')
  await expect(calc.error).toContainText('falta algo')
  await page.keyboard.type('2\n')
  await calc.expectLast('16')
})

test('an exam without algebra leaves determinants, inverses and divisors', async ({ page }) => {
  await calc.press('shift home')
  await page.getByRole('button', { name: 'Activar modo examen…' }).click()
  await page.getByPlaceholder('4 a 8 cifras').fill('1234')
  await page.getByLabel('Repite el PIN').fill('1234')
  await page.getByLabel('Repite el PIN').press('Enter')
  await expect(page.getByText('EXAMEN')).toBeVisible()
  // Starting the exam leaves the calculator, so it is opened again and must take the focus before
  // anything is typed.
  await page.getByRole('option', { name: '. Calculadora ·' }).click()
  await expect(calc.field).toBeFocused()
  // Still allowed: the determinant 1·4-2·3 = -2 and the greatest common divisor 6. The derivative
  // below is refused with a message of its own.
  for (const [typed, answer] of [
    ['det([[1,2],[3,4]])', '-2'],
    ['mcd(12,18)', '6'],
  ] as const) {
    await page.keyboard.type(typed)
    await page.keyboard.press('Enter')
    await calc.expectLast(answer)
  }
  await page.keyboard.type('diff(x^2,x)')
  await page.keyboard.press('Enter')
  await expect(calc.error).toContainText('bloqueado en modo examen')
})

test('the keypad leaves the app its part of a phone, and the first answer is seen whole', async ({
  page,
}) => {
  const calculator = new Calculator(page)
  await calculator.open()
  // The third number is the least share of the height that the app must keep: at 360 × 740 that is
  // 0.42·740, about 311 pixels. The smallest screen comes last and stays set for the checks after
  // the loop.
  for (const [width, height, least] of [
    [360, 740, 0.42],
    [390, 664, 0.4],
    [375, 553, 0.32],
  ] as const) {
    await page.setViewportSize({ width, height })
    const room = (await page.locator('.app-host:visible').boundingBox())!
    expect(room.height / height, `${width} × ${height}`).toBeGreaterThanOrEqual(least)
  }
  await calculator.press('1 / 3 enter')
  await expect(page.locator('.calc-res')).toBeInViewport({ ratio: 1 })

  // An equation is not for this line, but one button solves it.
  await calculator.press('x sq - 5 x + 6 eq 0 enter')
  await expect(page.locator('.calc-enter')).toBeInViewport({ ratio: 1 })
  await page.getByRole('button', { name: 'Resolver', exact: true }).click()
  // x^2-5x+6 is (x-2)(x-3); the pattern also fixes the order, 3 before 2.
  await expect(page.locator('.app-host:visible .exact')).toHaveText(/x=3.*x=2/)
})

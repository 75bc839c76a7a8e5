/*
 * Tests the operations that the calculator offers in its menu: their forms, their templates and
 * the way keys reach them. Menu paths are pressed as digits on the emulated keypad, the form's
 * controls are found by ids made of the operation and the field, and the answer is read from the
 * last row of the history. A hook opens the calculator before each test. Several tests open the
 * same form twice, because the values of the last use are kept and the second answer depends on
 * them.
 */
import { expect, type Locator, type Page, test } from '@playwright/test'
import { operations } from '../../../src/apps/calculator/operations/catalog.ts'
import { latexToEngineText } from '../../../src/engines/text/engine-text.ts'
import type { MathField } from '../../../src/shell/formula/caret.ts'

const menu = (page: Page) => page.getByRole('dialog').filter({ visible: true })
const rows = (page: Page) => page.locator('.calc-entry')
/**
 * Looked up anew at each check, so after another computation it means the new row.
 */
const lastAnswer = (page: Page) => rows(page).last().locator('.calc-res')
const field = (page: Page) => page.locator('.calc-input math-field')

/** Presses keys of the emulated keypad by their ids. */
async function press(page: Page, keys: string) {
  for (const id of keys.split(' ')) {
    await page.locator(`.keypad :is([data-id="${id}"], [data-dir="${id}"])`).click()
  }
}

/** The same without a moment between them. */
const pressAtOnce = (page: Page, keys: string) =>
  page.evaluate((keys) => {
    // The clicks come in one go inside the page, without the waiting that press does for each key,
    // so nothing asynchronous can finish between them. Only data-id is searched, and an id without
    // a key throws.
    for (const id of keys) document.querySelector<HTMLElement>(`.keypad [data-id="${id}"]`)!.click()
  }, keys.split(' '))

test.beforeEach(async ({ page }) => {
  await page.goto('/')
  await page.getByRole('option', { name: '. Calculadora ·' }).click()
  await expect(field(page)).toBeFocused()
})

test('the formula editor keeps the meaning of every example and template', async ({ page }) => {
  // Collects the LaTeX to try: the template where an operation has one, otherwise the values of
  // its fields. Fields with options hold a choice and no formula, so they are left out.
  const written = operations.flatMap(
    ({ insert, fields = {} }) =>
      // The 0.1(6) of a numeral has a notation of its own.
      insert ??
      Object.values(fields).flatMap(({ value, options, isNumeral }) => (options || isNumeral ? [] : value)),
  )
  const held = await field(page).evaluate(
    (field: MathField, written) =>
      written.map((latex) => {
        // The field is emptied first, as insert adds to what is there. Reading the value
        // afterwards gives the editor's own spelling, which may differ from what was inserted.
        field.value = ''
        field.insert(latex, { format: 'latex', selectionMode: 'placeholder' })
        return field.value
      }),
    written,
  )
  // Compares meanings, since the spelling may change. Empty places are filled with 7 so that a
  // template can be read at all: \sqrt{#?} and \sqrt{\placeholder{}} both become \sqrt{{7}}.
  const meaning = (latex: string) =>
    latexToEngineText(latex.replace(/#[?0]|\\placeholder\{\}/g, '{7}'), { line: 'list' })
  expect(held.map(meaning)).toEqual(written.map(meaning))
})

test('what is typed goes into the formula beside which one has pressed', async ({ page }) => {
  await press(page, 'menu 1 6 4 1') // Cálculo → Aplicaciones de la integral → Área entre curvas
  const [f, g] = ['f', 'g'].map((key) => page.locator(`#calc-op-areacurves-${key}`)) as [Locator, Locator]
  await expect(f).toBeFocused()
  await press(page, '4 x')
  const { width, height } = (await g.boundingBox())!
  // The click lands at four fifths of the width, beside the short formula and not on it. The field
  // must still take the focus, with the caret at the end.
  await g.click({ position: { x: 0.8 * width, y: height / 2 } })
  await expect(g).toBeFocused()
  // An operator goes on from the example, x^2 to x^2+1, whereas the 4 in the other field replaced
  // it.
  await press(page, '+ 1')
  await expect(f).toHaveJSProperty('value', '4x')
  await expect(g).toHaveJSProperty('value', 'x^2+1')
})

test('who points into an example replaces it, and edits what he has written himself', async ({ page }) => {
  const [f, g] = ['f', 'g'].map((key) => page.locator(`#calc-op-areacurves-${key}`)) as [Locator, Locator]
  const holds = (formula: Locator, value: string) => expect(formula).toHaveJSProperty('value', value)
  const point = async (formula: Locator) => {
    const { width, height } = (await formula.boundingBox())!
    await formula.click({ position: { x: 0.8 * width, y: height / 2 } })
  }
  await press(page, 'menu 1 6 4 1')
  await expect(f).toBeFocused()
  // A typed minus counts as a sign here, so it replaces the example and is not subtracted from it.
  await page.keyboard.type('-x')
  await holds(f, '-x')
  await menu(page).getByRole('button', { name: 'Restablecer el ejemplo' }).click()
  await expect(f).toBeFocused()
  await point(f)
  await press(page, '4 x')
  await holds(f, '4x')

  await press(page, 'esc menu 1 6 4 1')
  await expect(f).toBeFocused()
  // The 4x was written by the user and kept when the form was closed, so it is no example any more
  // and pointing at it leads to editing.
  await point(f)
  await press(page, '+ 1')
  await holds(f, '4x+1')
  await point(g)
  await press(page, '7')
  await holds(g, '7')
  // Takes back the replacement: the 7 goes and x^2 is there again. Further down the same keys
  // bring back the squared formula after the 5 has replaced it.
  await press(page, 'shift esc')
  await holds(g, 'x^2')
  await point(f)
  await point(g)
  // The square applies to the example as a whole, hence the brackets: (x^2)^2 and not x^2 with a
  // second exponent.
  await press(page, 'sq')
  await holds(g, '\\left(x^2\\right)^2')
  await page.keyboard.press('Control+a')
  await press(page, '5 shift esc + 1')
  await holds(g, '\\left(x^2\\right)^2+1')
})

test('an entry of an example matrix can be pointed at, and beside it the matrix is replaced', async ({
  page,
}) => {
  await press(page, 'menu 1 3 1 1')
  const matrix = menu(page).locator('math-field').first()
  await expect(matrix).toBeFocused()
  const first = () =>
    matrix.evaluate((field: HTMLElement) => {
      // The digits are drawn in the shadow root of the field, so the glyph of the entry 4 is
      // looked for there. Its right edge is the target, which puts the caret behind it: a 7 then
      // makes 47.
      const entry = [...field.shadowRoot!.querySelectorAll('[part=content] .ML__cmr')].find(
        ({ textContent }) => textContent === '4',
      )
      const { x, y, width, height } = entry!.getBoundingClientRect()
      return [x + 0.9 * width, y + height / 2] as const
    })
  await page.mouse.click(...(await first()))
  await press(page, '7')
  await expect(matrix).toHaveJSProperty('value', String.raw`\begin{pmatrix}47 & 1\\ 2 & 3\end{pmatrix}`)
  await menu(page).getByRole('button', { name: 'Restablecer el ejemplo' }).click()
  const { width, height } = (await matrix.boundingBox())!
  // This point lies in the field but right of the matrix, so the 7 replaces the whole example.
  await matrix.click({ position: { x: 0.9 * width, y: height / 2 } })
  await press(page, '7')
  await expect(matrix).toHaveJSProperty('value', '7')
})

test('a form is filled in with the keypad alone', async ({ page }) => {
  const control = (key: string) => page.locator(`#calc-op-bases-${key}`)
  await press(page, 'menu 1 1 5 1') // Aritmética → Bases y bits → Conversión de bases
  await expect(control('n')).toBeFocused()
  await press(page, 'del del del alpha lpar enter') // M is no digit
  await expect(page.getByRole('alert')).toHaveText('«m» no es una cifra válida en base 10.')
  await press(page, 'del 3 1 tab')
  await expect(control('from')).toBeFocused()
  // More presses than there are options: the four to the right end at the last one, 16, and do not
  // start over.
  await press(page, 'left right right right right down') // stops at both ends
  await expect(control('to')).toBeFocused()
  await press(page, 'left up up up down down right enter')
  // 31 read in base 16 is 3·16+1 = 49, which is 110001 in base 2.
  await expect(lastAnswer(page)).toHaveAttribute('title', '110001')

  // What was typed is there again, until the example is wanted back.
  await press(page, 'menu 1 1 5 1')
  await expect(control('from')).toHaveValue('16')
  await menu(page).getByRole('button', { name: 'Restablecer el ejemplo' }).click()
  await expect(control('from')).toHaveValue('10')
  await press(page, 'esc')
  await expect(field(page)).toBeFocused()
})

test('a unit chosen with the keypad stays with the numbers that are written after it', async ({ page }) => {
  // 45 degrees are pi/4. The second entry goes down to the unit, switches it and returns: 2
  // radians are 114.59 degrees. The third types only a 3 and gets 171.89, so the unit was kept.
  const answers = [
    ['4 5', '0.785398163397'],
    ['down right up 2', '114.591559026'],
    ['3', '171.887338539'],
  ]
  for (const [keys, answer] of answers) {
    await press(page, 'menu 1 4 3 1') // Trigonometría → Ángulos → Conversión de ángulos
    await expect(page.locator('#calc-op-angconv-x')).toBeFocused()
    await press(page, `${keys} enter`)
    await expect(lastAnswer(page)).toHaveAttribute('title', answer!)
  }
})

test('a variable that the next function does not have is told of', async ({ page }) => {
  const begin = async () => {
    await press(page, 'menu 1 6 2 2') // Cálculo → Derivadas → Derivada de orden n
    await expect(page.locator('#calc-op-diffn-f')).toBeFocused()
  }
  await begin()
  await press(page, 'x pow 5 right tab')
  await expect(page.locator('#calc-op-diffn-x')).toBeFocused()
  await press(page, 'x enter')
  // The third derivative of x^5 is 60x^2.
  await expect(lastAnswer(page)).toContainText('60')
  await begin()
  // Enter may come before the editor has told of the last key.
  await pressAtOnce(page, 'neg shift theta pow 4 enter')
  // The new function has theta in it, but the form still differentiates by x from the last time.
  // The result is 0, and the note says why.
  await expect(lastAnswer(page)).toHaveAttribute('title', '0')
  await expect(rows(page).last()).toContainText('x no aparece en la función.')
})

test('what was chosen and typed for one function stays with the next', async ({ page }) => {
  // Turned about the y axis, x from 0 to 3 gives 2·pi times the integral of x·x, which is 18·pi.
  // The second entry changes f alone: 36·pi comes out only if bounds and axis were kept.
  const problems = [
    [{ f: 'x', a: '0', b: '3', axis: 'y' }, '18*pi'],
    [{ f: '2x' }, '36*pi'],
  ] as const
  for (const [fields, answer] of problems) {
    await press(page, 'menu 1 6 4 2') // Cálculo → Aplicaciones de la integral → Sólidos de revolución
    await expect(menu(page).locator('math-field').first()).toBeFocused()
    for (const [key, text] of Object.entries(fields)) {
      const control = page.locator(`#calc-op-revolution-${key}`)
      if (key === 'axis') {
        await control.selectOption(text)
        continue
      }
      await control.click()
      await expect(control).toBeFocused()
      // Selects what the field holds, so that the typed text replaces it instead of being added.
      await page.keyboard.press('Control+a')
      await page.keyboard.type(text)
    }
    await press(page, 'enter')
    await expect(lastAnswer(page)).toHaveAttribute('title', answer)
  }
})

test('measures stay with another figure, and the answer names them', async ({ page }) => {
  await press(page, 'menu 1 5 1 1') // Geometría plana → Áreas
  const [figure, measures] = ['fig', 'm'].map((key) => page.locator(`#calc-op-areas-${key}`))
  await figure!.selectOption('rectangulo')
  await measures!.click()
  await expect(measures!).toBeFocused()
  await page.keyboard.type('3,4')
  // The same 3,4 now means the two diagonals: 3·4/2 = 6.
  await figure!.selectOption('rombo')
  await expect(measures!).toHaveJSProperty('value', '3,4')
  await press(page, 'enter')
  await expect(lastAnswer(page)).toHaveAttribute('title', '6')
  await expect(rows(page).last()).toContainText('Rombo: D 3, d 4.')
  await press(page, 'menu 1 5 1 1')
  // A circle has one measure, so the 3,4 that was kept is now read as a decimal number, and the
  // answer names r 3.4.
  await figure!.selectOption('circulo')
  await press(page, 'enter')
  await expect(rows(page).last()).toContainText('Círculo: r 3.4.')
})

test('the keys pressed while the first menu loads go on in what they open', async ({ page }) => {
  // The menu is not loaded yet when these keys come. They have to be kept in order and given to
  // the form that opens: 7.346 to 2 places is 7.35, and below, 20% of 45 is 9.
  await pressAtOnce(page, 'menu 1 1 1 1 7 . 3 4 6 tab 2 enter') // the template of round
  await expect(lastAnswer(page)).toHaveAttribute('title', '7.35')
  await pressAtOnce(page, 'menu 1 1 1 6 2 0 tab 4 5 enter') // the form of percentages
  await expect(lastAnswer(page)).toHaveAttribute('title', '9')
})

test('a distribution asks for nothing that its question leaves out', async ({ page }) => {
  const [type, x, q] = ['type', 'x', 'q'].map((key) => page.locator(`#calc-op-dist-binomial-${key}`))
  const open = () => press(page, 'menu 1 up up up enter 1 1') // Probabilidad → Discretas → Binomial
  await open()
  await expect(q!).toBeHidden()
  // Tab goes on from the focused control, so the list must have the focus before the key is
  // pressed.
  await type!.focus()
  await type!.selectOption('quantile')
  await press(page, 'tab')
  await expect(q!).toBeFocused()
  await press(page, '. 9 enter')
  // The form opens with the quantile still chosen, which is why x is hidden now, until another
  // question is chosen.
  await open()
  await expect(x!).toBeHidden() // what is written there would count for nothing
  await type!.selectOption('ge')
  await expect(x!).toBeVisible()
})

test('a form can write its template into the input line instead', async ({ page }) => {
  await press(page, 'menu 1 5 1 1') // Geometría plana → Áreas
  await expect(menu(page).locator('math-field, select').first()).toBeFocused()
  await press(page, 'tab shift del 5')
  await menu(page).getByRole('button', { name: 'A la línea' }).click()
  await expect(field(page)).toHaveJSProperty('value', '\\pi\\left(5\\right)^{2}')
  // The template was only written into the line; nothing has been computed.
  await expect(rows(page)).toHaveCount(0)
})

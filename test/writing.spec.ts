// Where a key goes, in the apps as they are: with taps on a phone, and with the keypad.
import { type App, expect, PHONE, test } from './app.ts'

// `viewport` comes after the spread, so it replaces the one that `PHONE` may bring.
test.use({ ...PHONE, viewport: { width: 390, height: 664 } })

/**
 * Without `exact`, the name `a` would also find `lado a`. Fields of the same name in hidden tabs
 * are left out, since an action on more than one match fails.
 */
const field = (app: App, name: string) =>
  app.screen.getByLabel(name, { exact: true }).filter({ visible: true })

/**
 * The search box takes the focus, so what is chosen has to find its way back to the field that was
 * in use before.
 */
async function fromCatalog(app: App, name: string) {
  await app.press('shift menu')
  const search = app.page.getByRole('combobox', { name: 'Buscar' })
  await search.fill(name)
  await search.press('Enter')
}

test('the first digit takes the place of an example, and a tapped field too', async ({ app }) => {
  await app.open('combinatorics')
  const taken = field(app, 'r (se toman)')
  // No tap comes first: the app must have put the focus on the field when it opened. After Enter
  // the 2 is an old value, so the 3 replaces it and the 4 is added.
  await app.press('2 enter')
  await expect(taken).toHaveValue('2')
  await app.press('3 4')
  await expect(taken).toHaveValue('34')
  await app.press('esc')
  await taken.tap()
  await app.press('4')
  await expect(taken).toHaveValue('4')
  // A second tap sets the caret.
  await taken.tap()
  await app.press('7')
  // The tap may land on either side of the 4, so both orders are right. What counts is that the 4
  // is still there.
  await expect(taken).toHaveValue(/^(47|74)$/)

  await app.switchTo('numtheory')
  await app.press('9 7')
  await expect(app.screen.locator('input:focus')).toHaveValue('97')

  await app.switchTo('finance')
  await app.screen.getByRole('textbox', { name: 'PV' }).tap()
  // The arrow drops the selection and puts the caret at its end, so the 5 is added to 200000 and
  // does not replace it.
  await app.press('right 5')
  await expect(app.screen.getByRole('textbox', { name: 'PV' })).toHaveValue('2000005')

  // So does an example of several lines; a list of one's own is added to.
  await app.switchTo('optim')
  const model = app.screen.locator('textarea').first()
  await model.tap()
  await app.press('7')
  await expect(model).toHaveValue('7')

  await app.switchTo('logic')
  // In this app the keys for π and e give p and q after `alpha`, and the multiplication key writes
  // ∧.
  await app.press('shift del alpha pi * alpha e')
  await expect(app.screen.locator(':is(input, textarea):focus')).toHaveValue(/^p∧q$/i)
})

test('one value is selected by the first tap after its answer, and the next sets the caret; a formula keeps it', async ({
  app,
  page,
}) => {
  // The last column says whether the text is one value. `2+3i` is one, being a single complex
  // number, and so is the point `(0,0)`, but `7+2` is a sum and `x+1` a formula, in which a tap
  // only sets the caret.
  for (const [id, tab, name, written, isValue] of [
    // No triangle has it: it was refused, and the caret is still there.
    ['trig', 'Triángulo', 'lado a', '90', true],
    ['trig', 'Ecuaciones', '= k', '√3/2', true],
    ['calculus', 'Límites', 'x →', '3π/4', true],
    ['conics', 'Construir', 'F1', '(0,0)', true],
    ['complex', 'Argand', 'Valor de z1', '2+3i', true],
    ['calculus', 'Límites', 'f(x) =', 'x+1', false],
    ['complex', 'Argand', 'Valor de z1', '7+2', false],
  ] as const) {
    await app.open(id)
    await app.tab(tab)
    const input = field(app, name)
    await input.tap()
    await page.keyboard.press('ControlOrMeta+a')
    await page.keyboard.type(`${written}\n`)
    await app.finishWork()
    await expect(input).toHaveValue(written)
    // A bare caret has equal start and end, which gives an empty text.
    const selected = () =>
      input.evaluate((el: HTMLInputElement) => el.value.slice(el.selectionStart!, el.selectionEnd!))
    // Sooner it would be the second tap of a double one, which selects a word.
    const tapAgain = async () => {
      await page.waitForTimeout(400)
      await input.tap()
    }
    await tapAgain()
    expect(await selected(), written).toBe(isValue ? written : '')
    await tapAgain()
    expect(await selected(), `${written}, tapped again`).toBe('')
  }
})

test('what begins another text is not added to an example; an operator is', async ({ app, page }) => {
  // Each pair holds what is typed and what the field then shows. A sign can begin a number, so
  // `+3` replaces the example 2 in `x →`, while `*3` cannot begin anything and gives `2*3`. In
  // `f(x) =` the same `+3` is added to the formula.
  for (const [id, tab, name, ...cases] of [
    ['logic', 'Tabla', 'Fórmula', ['!p', '!p'], ['&r', '(p → q) ∧ p → q&r']],
    ['sets', 'Intervalos', 'Expresión', [']1,4]', ']1,4]']],
    ['calculus', 'Límites', 'f(x) =', ['+3', '(x^2-4)/(x-2)+3']],
    ['conics', 'Construir', 'F1', ['+2, 3', '+2, 3']],
    ['physics', 'Tiro parabólico', 'Valor de θ', ['+5', '+5']],
    ['calculus', 'Límites', 'x →', ['+ oo', '+ oo'], ['+3', '+3'], ['-1', '-1'], ['*3', '2*3'], ['!', '2!']],
  ] as const) {
    for (const [typed, held] of cases) {
      // Every case needs the example untouched. The storage is cleared and the app opened anew, or
      // the text of the case before could still be in the field.
      await page.goto('/')
      await page.evaluate(() => localStorage.clear())
      await app.open(id)
      await app.tab(tab)
      await field(app, name).tap()
      await page.keyboard.type(typed)
      await expect(field(app, name)).toHaveValue(held)
    }
  }
  // The last row of the table has left this field's tab open. Here the old value is one's own and
  // not an example, and a sign must begin a new one all the same.
  const point = field(app, 'x →')
  await point.fill('-oo')
  await point.blur()
  await point.tap()
  await page.keyboard.type('+oo')
  await expect(point).toHaveValue('+oo')
})

test('a line that was written earlier goes on where it is pointed at', async ({ app, page }) => {
  await app.open('matrices')
  await app.tab('Sistemas')
  const system = app.screen.locator('textarea').filter({ visible: true })
  await system.fill('x + y = 5')
  await system.blur()
  await system.tap()
  await page.keyboard.press('End')
  // End has dropped any selection, so Enter breaks the line where the caret stands and the first
  // equation is kept.
  await app.press('enter x')
  await expect(system).toHaveValue('x + y = 5\nx')

  await page.setViewportSize({ width: 1366, height: 768 })
  await app.switchTo('graph2d')
  await field(app, 'Nueva expresión').fill('x^2+3x')
  await app.press('enter')
  const line = app.screen.locator('.graph-source')
  // Offset 4 of `x^2+3x` is just before the 3. The point lies one pixel further, inside that
  // digit, so the caret must come to stand between the plus and the 3.
  const place = await line.evaluate(({ firstChild }) => {
    const range = document.createRange()
    range.setStart(firstChild!, 4)
    const { x, y, height } = range.getBoundingClientRect()
    return { x: x + 1, y: y + height / 2 }
  })
  await page.mouse.dblclick(place.x, place.y)
  // This deletes the plus before the caret and writes a minus. Had the double click selected the
  // 3, that would have gone and the plus stayed.
  await app.press('del -')
  await expect(app.screen.locator('input:focus')).toHaveValue('x^2-3x')
})

test('a double click takes a number without its letter, also on several lines, and one of a point', async ({
  app,
}) => {
  // A browser's own double click could take `2x` as one word. The comma counts in two ways: in the
  // point `2,3` it parts two numbers and the 2 alone goes, in `2,5u` it belongs to the decimal and
  // all of 2,5 goes.
  for (const [id, tab, text, held] of [
    ['matrices', 'Sistemas', '2x + y = 7', '4x + y = 7'],
    ['conics', 'Construir', '2,3', '4,3'],
    ['vectors', 'Vectores', '2,5u', '4u'],
  ] as const) {
    await app.open(id)
    await app.tab(tab)
    const field = app.screen.locator('textarea, input').filter({ visible: true }).first()
    await field.fill(text)
    // Four pixels past the padding lie within the first character, whatever the padding of the
    // app's field is.
    const x = await field.evaluate((el) => Number.parseFloat(getComputedStyle(el).paddingLeft) + 4)
    await field.dblclick({ position: { x, y: 18 } })
    await app.press('4')
    await expect(field).toHaveValue(held)
  }
})

test('what is being written stays below the lines that were sent before, and so does an old one that is changed', async ({
  app,
  page,
}) => {
  for (const [id, tab] of [['units', 'Calcular'], ['complex', 'Calcular'], ['vectors']] as const) {
    await app.open(id)
    if (tab) await app.tab(tab)
    const line = app.screen.locator('.un-line input, .cx-line math-field, .vx-cmd')
    await line.tap()
    // Now 3 is a sent line and 12 is being written below it, not yet sent.
    await app.press('3 enter 1 2')
    // The rows build on each other. Undo after ArrowUp returns to the 12, and ArrowDown has
    // nothing below it to go to. Once the 3 has been changed to 34, that takes the place of the 12
    // as the line being written, so the last row finds 34 there.
    for (const [keys, held] of [
      ['ArrowUp Control+z', '12'],
      ['ArrowDown', '12'],
      ['ArrowUp', '3'],
      ['ArrowDown', '12'],
      ['ArrowUp 4 ArrowDown', '34'],
      ['ArrowUp ArrowDown', '34'],
    ] as const) {
      for (const key of keys.split(' ')) await page.keyboard.press(key)
      // A `math-field` is no plain input, so the property is compared, which works for all three
      // apps.
      await expect(line, `${keys} in ${id}`).toHaveJSProperty('value', held)
    }
  }
})

test('an old line that was changed comes back after Escape has emptied it', async ({ app, page }) => {
  await app.open('units')
  await app.tab('Calcular')
  const line = field(app, 'Expresión con unidades')
  await line.tap()
  await page.keyboard.type('3\n12')
  // The old 3 becomes 34 and is then emptied. Undo must bring back the changed 34, neither the
  // sent 3 nor the 12 that was being written.
  for (const key of ['ArrowUp', '4', 'Escape']) await page.keyboard.press(key)
  await expect(line).toHaveValue('')
  await page.keyboard.press('Control+z')
  await expect(line).toHaveValue('34')
})

test('the keypad scrolls a field to what it writes', async ({ app, page }) => {
  await page.setViewportSize({ width: 375, height: 553 })
  await app.open('sets')
  const text = app.screen.locator('textarea').first()
  await text.fill('A = {1}\n'.repeat(20))
  // `fill` leaves the caret at the end. Scrolling to the top puts it out of sight, so the digit
  // would be written unseen if the keypad did not scroll.
  await text.evaluate((area) => area.scrollTo(0, 0))
  await app.press('5')
  // One pixel is allowed for, since the scroll position can be a fraction while the two heights
  // are rounded.
  const isAtEnd = (area: Element) => area.scrollTop + area.clientHeight >= area.scrollHeight - 1
  expect(await text.evaluate(isAtEnd)).toBe(true)
  const line = field(app, 'Expresión')
  await line.fill('A∪'.repeat(60))
  await line.evaluate((input) => input.scrollTo(0, 0))
  await app.press('5')
  expect(await line.evaluate((input) => input.scrollLeft)).toBeGreaterThan(300)
})

test('what the catalog and the super keyboard insert stands at the caret of the field in use', async ({
  app,
  page,
}) => {
  await app.open('taylor')
  await field(app, 'Centro a').tap()
  await app.press('2 *')
  await app.press('shift menu')
  const search = page.getByRole('combobox', { name: 'Buscar' })
  await search.fill('raíz cuadrada')
  await search.press('Enter')
  // The search was typed in another box, yet the root stands after `2*`, where the caret was. The
  // field that shows it must still be the one in use when the π comes from the other keyboard.
  await expect(field(app, 'Centro a')).toHaveValue('2*sqrt(')
  await app.press('shift alpha')
  await page.getByRole('searchbox').fill('pi')
  await page.locator('.skb-found .kp-key').first().tap()
  await expect(field(app, 'Centro a')).toHaveValue('2*sqrt(pi)')
})

test('what goes on from an old value does so from any panel, and takes a sum as one value', async ({
  app,
  page,
}) => {
  // The second tap on the same button closes the keyboard again, so each row of the table starts
  // without it.
  const fromKeys = async (name: string) => {
    await page.locator('.sb-skb').tap()
    await page.getByRole('searchbox').fill(name)
    await page.locator('.skb-found .kp-key').first().tap()
    await page.locator('.sb-skb').tap()
  }
  await app.open('calculus')
  await app.tab('Límites')
  const point = field(app, 'x →')
  // Enter has made the value an old one. What follows a value goes on from it and takes a sum
  // whole: `(3+2)!` is 120, where `3+2!` would be 5. A root stands before its value, so it begins
  // a new text instead.
  for (const [keys, act, held] of [
    ['3 6 0', () => fromKeys('grado'), '360°'],
    ['3 6 0', () => fromCatalog(app, 'grados'), '360°'],
    ['3 + 2', () => fromCatalog(app, 'factorial'), '(3+2)!'],
    ['3 + 2', () => fromKeys('al cuadrado'), '(3+2)^2'],
    ['3 + 2', () => fromKeys('raíz cuadrada'), 'sqrt('],
    ['3 + 2', () => app.press('shift /'), '(3+2) mod '],
  ] as const) {
    await point.fill('')
    await point.tap()
    await app.press(`${keys} enter`)
    // Who points into a sum of his own edits it.
    if (!keys.includes('+')) await point.tap()
    await act()
    await expect(point).toHaveValue(held)
  }
})

test('what a person has selected is taken by a power, a mark, a root and a command; an answer is a factor beside a digit', async ({
  app,
  page,
}) => {
  await app.open('calculator')
  const line = app.screen.locator('math-field').first()
  // Three steps to the left from the end select the 4, the plus and the 3, and leave `2*` outside.
  // `esc` first clears what the row before has left.
  const selectSum = async () => {
    await app.press('esc 2 * 3 + 4')
    for (let sign = 0; sign < 3; sign++) await page.keyboard.press('Shift+ArrowLeft')
  }
  const factored = '2\\times\\operatorname{factorizar}\\left(3+4\\right)'
  // A power or a mark puts the selected sum in brackets: 2·(3+4)² is 98, while 2·3+4² would be 22.
  // A root and a command have their own place for it, and a digit simply replaces it.
  for (const [act, held] of [
    [() => app.press('sq'), '2\\times\\left(3+4\\right)^2'],
    [() => app.press('shift fact'), '2\\times\\left(3+4\\right)\\%'],
    [() => app.press('sqrt'), '2\\times\\sqrt{3+4}'],
    [() => fromCatalog(app, 'factorizar'), factored],
    [() => app.press('7'), '2\\times7'],
  ] as const) {
    await selectSum()
    await act()
    await expect(line).toHaveJSProperty('value', held)
  }
  await app.press('esc 5 enter')
  await expect(app.screen.locator('.calc-res')).toHaveAttribute('title', '5')
  // `up` goes to the answer 5 and Enter brings it into the line. Without the sign of
  // multiplication, 12 and 5 would read as 125.
  await app.press('1 2 up enter')
  await expect(line).toHaveJSProperty('value', '12\\cdot5')
  await app.switchTo('calculus')
  await app.tab('Límites')
  const point = field(app, 'x →')
  await point.fill('')
  await app.press('1 2 ans')
  await expect(point).toHaveValue('12*5')
  // All of `12*5` is selected, so the factorial must be that of the product and needs the
  // brackets.
  await page.keyboard.press('Shift+Home')
  await app.press('fact')
  await expect(point).toHaveValue('(12*5)!')
  await app.switchTo('cas')
  await selectSum()
  await fromCatalog(app, 'factorizar')
  await expect(app.screen.locator('math-field')).toHaveJSProperty('value', factored)
  // Only the selected part goes to the command's own field: `3+4`, without the factor 2 before it.
  await selectSum()
  await app.press('menu')
  await page.keyboard.type('factorizar\n')
  await expect(app.screen.getByLabel('Expresión')).toHaveValue('3+4')
})

test('EE alone is that of 1, a comma and a digit begin a decimal, and an arrow goes on from a formula', async ({
  app,
  page,
}) => {
  await app.open('units')
  await app.tab('Calcular')
  const line = field(app, 'Expresión con unidades')
  await line.tap()
  // Here too the rows build on each other. A comma after Enter first goes on from the answer as
  // `ans,`, until the 5 shows that a decimal is meant and `ans` goes. `2e3` is one number, but a
  // bracket cannot take an exponent in that way, so `(2)` is multiplied by `1e3`.
  for (const [keys, held] of [
    ['5 enter comma', 'ans,'],
    ['5', ',5'],
    ['shift del ee 3', '1e3'],
    ['shift del 2 ee 3', '2e3'],
    ['shift del lpar 2 rpar ee 3', '(2)*1e3'],
  ] as const) {
    await app.press(keys)
    await expect(line).toHaveValue(held)
  }
  await app.switchTo('logic')
  const formula = field(app, 'Fórmula')
  await formula.tap()
  // After Enter a minus begins a new formula, but `->` joins two. When the `>` comes, the p that
  // the minus replaced must be back.
  await page.keyboard.type('p\n->q')
  await expect(formula).toHaveValue('p->q')
  await app.switchTo('sets')
  await app.tab('Operaciones')
  const set = field(app, 'Expresión')
  await set.tap()
  await page.keyboard.press('ControlOrMeta+a')
  await page.keyboard.type('A\n')
  // As a phone's keyboard sends it: a key without a name, and its text.
  for (const sign of '∪B') {
    // `insertText` sends the text without a key event, so Shift stands in for the key that says
    // nothing of what will be written.
    await page.keyboard.press('Shift')
    await page.keyboard.insertText(sign)
  }
  await expect(set).toHaveValue('A∪B')
  await page.keyboard.press('Enter')
  // Enter has made `A∪B` an old value, and the mark is then that of the whole union, not of B
  // alone.
  await app.screen.getByTitle('Insertar ᶜ').filter({ visible: true }).tap()
  await expect(set).toHaveValue('(A∪B)ᶜ')
})

test('Enter computes where an example of several lines is still selected, and a power in a cell is that of its number', async ({
  app,
  page,
}) => {
  await app.open('matrices')
  await app.tab('Sistemas')
  const system = app.screen.locator('textarea').filter({ visible: true })
  const example = await system.inputValue()
  await system.tap()
  // In a selected text of several lines a plain Enter would put a line break in place of all of
  // it. Here it must compute and leave the example as it was.
  await page.keyboard.press('Enter')
  await app.finishWork()
  await expect(system).toHaveValue(example)
  await app.switchTo('sheet')
  // Enter moves on from the cell, so `up` returns to the 5. Squaring has to make a formula of it,
  // with the equals sign.
  await app.press('5 enter up sq')
  await expect(field(app, 'Contenido de la celda')).toHaveValue('=5^2')
})

test('Enter on a real keyboard does not press again the button that was tapped', async ({ app, page }) => {
  await app.open('units')
  await app.screen.getByRole('button', { name: 'Intercambiar unidades' }).tap()
  // A tapped button can keep the focus, and Enter would then press it. A second exchange would
  // undo the first, and `ft` would not be the unit of origin any more.
  await page.keyboard.press('Enter')
  await expect(field(app, 'Unidad de origen')).toHaveValue('ft')
})

test('after Enter the next formula takes the place of the last; an operator and a tap go on from it', async ({
  app,
  page,
}) => {
  await app.open('logic')
  const formula = field(app, 'Fórmula')
  await formula.tap()
  await page.keyboard.type('p->q\n')
  // The count tells which formula was computed: `p->q` is true in 3 of the 4 rows, `p&q` in 1. The
  // second formula has therefore replaced the first and was not added to it.
  await expect(app.screen.getByText('3 de 4 filas')).toBeVisible()
  await page.keyboard.type('p&q\n')
  await expect(app.screen.getByText('1 de 4 filas')).toBeVisible()
  await page.keyboard.type('&r\n')
  await expect(formula).toHaveValue('p&q&r')
  await formula.tap()
  await page.keyboard.press('End')
  await page.keyboard.type('&')
  await expect(formula).toHaveValue('p&q&r&')
  // A formula that ends in an operator is refused, so Enter does not make it an old value and the
  // s is added.
  await page.keyboard.type('\ns')
  await expect(formula, 'a refused text goes on').toHaveValue('p&q&r&s')

  for (const [id, tab, name, sent, held] of [
    ['calculus', 'Límites', 'f(x) =', 'x+1', '-x'],
    ['sets', 'Operaciones', 'Expresión', 'A∪B', 'A∪B-x'],
  ] as const) {
    await app.switchTo(id)
    await app.tab(tab)
    await field(app, name).fill(sent)
    // Leaving the field and coming back by Tab makes its text one that can be replaced. In a set
    // the minus is the difference, which needs what stands before it.
    for (const key of ['Tab', 'Shift+Tab', '-', 'x']) await page.keyboard.press(key)
    await expect(field(app, name), 'a minus begins a formula, but no set').toHaveValue(held)
  }

  await app.switchTo('complex')
  const line = app.screen.locator('math-field').first()
  // The keypad tells the two minus signs apart: `-` subtracts from the old 3, `neg` begins -5. A
  // typed `-` can only be one of them and begins a new value, while a typed `+` goes on. With `*5`
  // the sum gets brackets, as (3+2)·5 is 25 and 3+2·5 is 13.
  for (const [sent, keys, typed, held] of [
    ['3', '+ 5', '', '3+5'],
    ['3', '- 5', '', '3-5'],
    ['3', 'neg 5', '', '-5'],
    ['3 + 2', 'neg 5', '', '-5'],
    ['3', '', '+5', '3+5'],
    ['3', '', '-5', '-5'],
    ['3 + 2', 'sq', '', '\\left(3+2\\right)^2'],
    ['3 + 2', '', '*5', '\\left(3+2\\right)\\cdot 5'],
  ] as const) {
    await app.press(`esc ${sent} enter ${keys}`.trim())
    await page.keyboard.type(typed)
    await expect(line, `${keys}${typed} after ${sent} was computed`).toHaveJSProperty('value', held)
  }
  // A look at another tab must change neither the caret nor whether the value is an old one. So `+
  // 7` stays inside the root, and a 3 begun after Enter becomes 35. In the last row `right left`
  // has put the caret before the 2, which gives `3+42`.
  for (const [before, after, held] of [
    ['3 enter', '+ 5', '3+5'],
    ['3 +', '5', '3+5'],
    ['sqrt 2', '+ 7', '\\sqrt{2+7}'],
    ['1 / 0 enter', '5', '5'],
    ['3 enter 3', '5', '35'],
    ['3 + 2 enter right left', '4', '3+42'],
  ] as const) {
    await app.press(`esc ${before}`)
    await app.tab('Argand')
    await app.tab('Calcular')
    await app.press(after)
    await expect(line, `${before}, a look at another tab, ${after}`).toHaveJSProperty('value', held)
  }
})

test('a key that follows Enter so closely that no timer has run between them begins the next value too', async ({
  app,
  page,
}) => {
  await page.clock.install()
  for (const id of ['complex', 'numtheory']) {
    await app.open(id)
    const line = app.screen.locator('math-field, input').filter({ visible: true }).first()
    await line.tap()
    await page.keyboard.press('8')
    await expect(line, id).toHaveJSProperty('value', '8')
    // The page's own time is asked for, as the clock can only be set forward. From here no timer
    // runs by itself, so anything that Enter puts off until later has not happened when the 5
    // arrives.
    await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 60_000)
    for (const key of ['Enter', '5']) await page.keyboard.press(key)
    await expect(line, id).toHaveJSProperty('value', '5')
    // The next app needs running timers again to open.
    await page.clock.resume()
  }
})

test('a refused text goes on after Enter, and a number that does not suit the others is written anew', async ({
  app,
}) => {
  for (const [id, tab] of [['conics'], ['ode'], ['multivar'], ['numtheory'], ['complex', 'Dominio']]) {
    await app.open(id!)
    if (tab) await app.tab(tab)
    // This text cannot be read at all, so it stays and the 3 is added to mend it. The message
    // quotes either the sign alone or all that comes before it too.
    await app.press('2 + * enter')
    await expect(
      app.page
        .getByText(/«(2\+)?\*»/)
        .filter({ visible: true })
        .first(),
    ).toBeVisible()
    await app.press('3')
    await expect(app.screen.locator('input:focus'), id).toHaveValue('2+*3')
  }
  await app.open('trig')
  // 99 is well written but does not fit the other sides of the triangle. There is nothing in it to
  // go on from, so the 6 replaces it.
  await app.press('9 9 enter')
  await expect(app.screen.getByRole('alert')).toBeVisible()
  await app.press('6')
  await expect(field(app, 'lado a')).toHaveValue('6')
})

test('a value may be written with the name of its field, and goes back in one step', async ({
  app,
  page,
}) => {
  // The name before the sign is dropped if it is that of the field, also when `P₁` is written as
  // `P_1`. The last row writes `b` in the field of `a`: that is another name, so the text is left
  // as it stands.
  for (const [id, tab, name, typed, value] of [
    ['trig', 'Triángulo', 'lado a', 'a = 6', '6'],
    ['calculus', 'Límites', 'x →', 'x=π/2', 'π/2'],
    ['calculus', 'Límites', 'x →', 'x → 3', '3'],
    ['physics', 'Gases', 'P₁', 'P_1 = 2', '2'],
    ['numtheory', 'MCD', 'a', 'b = 12', 'b = 12'],
  ] as const) {
    await app.open(id)
    await app.tab(tab)
    const before = await field(app, name).inputValue()
    await field(app, name).tap()
    await page.keyboard.type(`${typed}\n`)
    await expect(field(app, name)).toHaveValue(value)
    // One undo must take back both the typing and the dropped name, and not stop at `a = 6` on the
    // way.
    await app.press('shift esc')
    await expect(field(app, name)).toHaveValue(before)
  }
})

test('what a keyboard types while an app is loading waits for it; Tab and Enter fill a table row by row', async ({
  app,
  page,
}) => {
  await page.goto('/')
  await page.locator('[role=option][data-id=calculator]').click()
  // Nothing waits for the app after the click, so the first keys can come before its field exists.
  // They must arrive complete and in order.
  for (const key of 'x^2-5x') await page.keyboard.press(key)
  await expect(app.screen.locator('math-field')).toHaveJSProperty('value', 'x^{2}-5x')
  for (const [id, cells] of [
    ['sheet', '.sh-cell.is-num'],
    ['stats', 'td:not(:empty)'],
  ] as const) {
    await page.goto('/')
    await page.locator(`[role=option][data-id="${id}"]`).click()
    for (const key of ['4', '2', 'Enter', '7', 'Enter']) await page.keyboard.press(key)
    await expect(app.screen.locator(cells)).toHaveText(['42', '7'])
    // This goes on where the first two Enters have left the cursor: 1 and 2 side by side, then 3
    // after Enter. The cells are compared in document order, which is row by row.
    for (const key of ['1', 'Tab', '2', 'Enter', '3', 'Enter']) await page.keyboard.press(key)
    await expect(app.screen.locator(cells)).toHaveText(['42', '7', '1', '2', '3'])
  }
})

test('□/□ writes one fraction in a plain field, as in a formula', async ({ app, page }) => {
  await app.open('physics')
  await app.tab('Espejos y lentes')
  const distance = field(app, 'Valor de d₀ (cm)')
  const focus = field(app, 'Valor de |f| (cm)')
  await focus.tap()
  // `down` goes from the upper part to the lower one. The example of the field is replaced by the
  // fraction, and the other field keeps its 25.
  await app.press('frac 1 0 0 down 8')
  await expect(focus).toHaveValue('100/8')
  await expect(distance).toHaveValue('25')
  // A part gets brackets as soon as it needs them and loses them again: `5+` brought back to 4
  // leaves `10/4`. A root needs none, being closed already. `right` leaves the innermost fraction,
  // so the plus joins 1/2 and 1/3 in the lower part. A number before `frac` becomes its upper
  // part, and `del` in an empty fraction removes it.
  for (const [keys, text] of [
    ['shift del frac 3 + 2 down 2 pi', '(3+2)/(2pi)'],
    ['shift del frac 1 down frac 1 down 2 right + frac 1 down 3', '1/((1/2)+(1/3))'],
    ['shift del frac sqrt 9 down 2 right + 1', 'sqrt(9)/2+1'],
    ['shift del frac 1 0 down 5 + del del 4', '10/4'],
    ['shift del frac del 7', '7'],
    ['shift del 1 frac 6', '1/6'],
    ['shift del sqrt 3 right / 2', 'sqrt(3)/2'],
  ] as const) {
    await distance.tap()
    await app.press(keys)
    await expect(distance).toHaveValue(text)
  }
  // A real keyboard has the same way through it, and a typed bar goes on from an old value.
  await app.press('shift del frac')
  await page.keyboard.type('5')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.type('4\n')
  await expect(distance).toHaveValue('5/4')
  await distance.tap()
  // The typed bar goes on from the whole old value after the tap, and adds no brackets: `5/4/2` is
  // read from the left, as 0.625.
  await page.keyboard.type('/2')
  await expect(distance).toHaveValue('5/4/2')

  await app.switchTo('matrices')
  await field(app, 'A fila 1 columna 1').tap()
  // The second `down` leaves the fraction from its lower part and goes to the cell below, where
  // the next one begins.
  await app.press('frac 1 down 6 down frac 3 down 4 enter')
  await expect(field(app, 'A fila 1 columna 1')).toHaveValue('1/6')
  await expect(field(app, 'A fila 2 columna 1')).toHaveValue('3/4')

  await app.switchTo('sheet')
  await app.press('frac 1 down 8 enter')
  await expect(app.screen.getByText('0.125', { exact: true }).first()).toBeVisible()
})

test('a command of the catalog takes the line that somebody has typed, and in an empty one its example is typed over', async ({
  app,
  page,
}) => {
  const line = app.screen.locator('math-field').first()
  // The field is asked again until it agrees, since a command may be written into it a moment
  // after the catalog closes.
  const expectLine = (latex: string) =>
    expect
      .poll(async () => plain(await line.evaluate((field) => (field as HTMLInputElement).value)))
      .toBe(latex)
  // The names of commands and the brackets can be set in several ways in LaTeX. Dropping that
  // leaves what is meant: `\operatorname{factorizar}\left(x\right)` becomes `factorizar(x)`.
  const plain = (latex: string) =>
    latex.replace(/\\(?:operatorname|mathrm)\{(\w+)\}/g, '$1').replace(/\\(?:left|right)/g, '')
  for (const id of ['cas', 'calculator'] as const) {
    await app.open(id)
    await expect(line).toBeFocused()
    // A finished expression becomes what the command works on. `2+` is unfinished, so the command
    // is written after it and `x` replaces the example it brings. `mod` stands between two
    // numbers: 17 goes before it and the 5 after.
    for (const [typed, command, next, held] of [
      ['x^2-9', 'factorizar', '', 'factorizar(x^2-9)'],
      ['x^2=9', 'resolver', '', 'resolver(x^2=9)'],
      ['2+', 'factorizar', 'x', '2+factorizar(x)'],
      ['[[1,2],[3,4]]', 'inversa', '', 'inversa(\\begin{pmatrix}1 & 2\\\\ 3 & 4\\end{pmatrix})'],
      ['x^2', 'Define', '', 'Definef(x)=x^2'],
      ['', 'mcd', '4,6', '\\gcd(4,6)'],
      ['17', 'mod', '5', '17\\bmod5'],
    ] as const) {
      // The row with an empty line is tried in `cas` alone.
      if (!typed && id === 'calculator') continue
      await app.press('shift del')
      await page.keyboard.type(typed)
      await fromCatalog(app, command)
      // Until the catalog is gone, the next keys could still go to its search box.
      await expect(page.locator('.ov-catalog')).toHaveCount(0)
      await page.keyboard.type(next)
      await expectLine(held)
    }
  }
  await app.switchTo('cas')
  await app.press('shift del')
  await fromCatalog(app, 'factorizar')
  await app.press('sin x')
  await expectLine('factorizar(\\sin(x))')
  // A function that has a place for another number goes on there.
  await app.switchTo('calculator')
  await app.press('shift del')
  await fromCatalog(app, 'gcd')
  // The comma moves on to the function's second place and does not write another one, so 12 and 18
  // each fill their own.
  await app.press('1 2 comma 1 8')
  await expectLine('\\gcd(12,18)')
})

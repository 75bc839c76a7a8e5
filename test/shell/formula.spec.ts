/*
 * Presses, types, clicks and pastes in the calculator's formula field and compares the LaTeX that
 * it then holds. Most tests are tables: write sets a starting formula, keys from the keypad or a
 * real keyboard change it, and latex reads the result. The comparison is by exact text, so spare
 * braces and spaces count. Focus is asked of the textbox, while value and caret position are asked
 * of the math-field element. The caret and the memory of what was typed are state of the field, so
 * each row starts with a fresh write.
 */
import type { Page } from '@playwright/test'
import type { MathfieldElement } from 'mathlive'
import { type Device, expect, test } from '../device/fixture.ts'

const field = (page: Page) => page.getByRole('textbox', { name: 'Fórmula' })
const latex = (page: Page) =>
  page.locator('math-field').evaluate((element: HTMLInputElement) => element.value)
/**
 * Puts in a whole formula at once, with the caret at its end. The promise resolves with the next
 * frame; a callback of the first frame still runs before that frame is drawn, and the one of the
 * second runs after it.
 */
const write = (page: Page, value: string) =>
  page.locator('math-field').evaluate(async (element: HTMLInputElement, text) => {
    element.value = text
    // Its signs have no place until they are drawn, on a busy machine a while later.
    for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
  }, value)

test.beforeEach(async ({ device }) => {
  await device.open('Calculadora')
  await expect(field(device.page)).toBeFocused()
})

test('the keypad writes formulas, and the formula keeps its focus', async ({ device }) => {
  const { page } = device
  // Tab goes to a place that is still empty and leaves the template if there is none: "frac tab 2
  // tab 1" comes back to the numerator, while "frac 1 tab 2 tab + 3" goes on behind the fraction.
  // A second square goes into the exponent of the first, and an equals sign leaves the exponent.
  for (const [keys, written] of [
    ['x sq sq', 'x^{2^2}'],
    ['x sq sq + 1', 'x^{2^2}+1'],
    ['1 2 sq', '12^2'],
    ['x pow 1 0 right + 1', 'x^{10}+1'],
    ['x pow 2 eq 4', 'x^2=4'],
    ['frac 1 right 3 right + 1', '\\frac13+1'],
    ['sqrt 2 right × sin x', '\\sqrt2\\times\\sin\\left(x\\right)'],
    ['int 0 right 1 right x', '\\int_0^1x\\,dx'],
    ['frac 1 tab 2', '\\frac12'],
    ['frac tab 2 tab 1', '\\frac12'],
    ['frac 1 tab 2 tab + 3', '\\frac12+3'],
    ['sin frac 3 tab 4 shift var', '\\sin\\left(\\frac34\\right):='],
    ['5 fact neg ans', '5!-\\mathrm{ans}'],
    ['7 8 9 del del', '7'],
    ['7 8 shift del', ''],
    ['7 8 shift del shift esc', '78'],
    ['alpha 7 9', 's9'],
    ['2 shift log 3', '2\\cdot10^3'],
    ['2 e 3', '2e\\cdot3'],
    ['2 e shift log 2', '2e\\cdot10^2'],
    ['e pow x sq right sq', 'e^{x^{2^2}}'],
  ] as const) {
    await write(page, '')
    // The table has × for legibility, while the id of the key is *.
    await device.press(...keys.replace('×', '*').split(' '))
    expect(await latex(page), keys).toBe(written)
    await expect(field(page)).toBeFocused()
  }
})

test('⌫ takes away a template that holds nothing, and what others hold sign by sign', async ({ device }) => {
  const { page } = device
  // Each entry is put behind 7+5 and deleted again. With "int 1 del" the 1 is gone before the last
  // press, so the template is empty and goes as a whole.
  for (const keys of ['int', 'lim', 'pow', 'shift pow', 'frac', 'sq', 'int 1 del', 'log 1 del']) {
    await write(page, '7+5')
    await device.press(...keys.split(' '), 'del')
    expect(await latex(page), keys).toBe('7+5')
  }
  // The first text is the start, the others are what each further ⌫ leaves. In 7+\int_0^1 the
  // upper limit goes first, then the lower one, then the empty integral and then the plus sign.
  for (const [text, ...rest] of [
    ['7+\\int_0^1x^2\\,', '7+\\int_0^1x^{\\placeholder{}}', '7+\\int_0^1x', '7+\\int_0^1'],
    ['7+\\int_0^1', '7+\\int_0^{\\placeholder{}}', '7+\\int_{\\placeholder{}}^{\\placeholder{}}', '7+', '7'],
    ['\\begin{pmatrix}1 & 2\\end{pmatrix}', '\\begin{pmatrix}1 & \\placeholder{}\\end{pmatrix}'],
    ['17\\bmod5', '17\\bmod', '17'],
    ['7+\\log_2\\left(100\\right)', '7+\\log_2\\left(10\\right)'],
    ['\\left|12\\right|', '\\left|1\\right|', '\\left|\\right|', ''],
    ['\\int_0^1x^2\\,dx', '\\int_0^1x^{\\placeholder{}}\\,dx'],
    ['\\int_0^1x^2dx', '\\int_0^1x^{\\placeholder{}}dx', '\\int_0^1xdx'],
    ['C\\left(5;2\\right)', 'C\\left(5;\\right)'],
    ['7+\\int x\\,dt', '7+\\int\\,dt', '7+'],
    ['7+\\frac{d}{dx}\\left(5\\right)', '7+\\frac{d}{dx}\\left(\\right)', '7+'],
    // Who sets a bracket elsewhere takes away its end.
    ['2\\left(1+3\\right)', '2\\left(1+3\\right.'],
    ['S\\coloneqq0\\ne', 'S\\coloneqq0', 'S\\coloneqq', 'S'],
  ]) {
    await write(page, text!)
    // The formula is not written anew in between: each press goes on from what the last one left.
    for (const left of rest) {
      await device.press('del')
      expect(await latex(page)).toBe(left)
    }
  }
})

test('forgotten brackets can be put in, in either order, and are one thing to what follows', async ({
  device,
}) => {
  const { page } = device
  // The order of the keys decides what a slash takes. Once both brackets are there, "/ 2" puts
  // (8+4) into the numerator; if the opening one comes last, the slash had no pair to take and
  // stays a sign in the line. With a selection, an opening bracket goes around it. The last two
  // rows belong together: words typed in quotes must not turn the next formula into words.
  for (const [text, keys, written] of [
    ['2\\cdot\\frac13+4', 'Home ArrowRight ArrowRight ( End )', '2\\cdot(\\frac13+4)'],
    ['2\\cdot\\frac13+4', 'End ) Home ArrowRight ArrowRight (', '2\\cdot(\\frac13+4)'],
    ['8+4', 'Home ( End ) / 2', '\\frac{(8+4)}{2}'],
    ['8+4', 'End ) / 2 Home (', '(8+4)/2'],
    ['-3+5', 'Home ( End ) / 2', '\\frac{(-3+5)}{2}'],
    ['5-3', 'Home ArrowRight * ( 1 + 1', '5\\cdot\\left(1+1\\right)-3'],
    ['x-4', 'Home | End | / 2', '\\frac{|x-4|}{2}'],
    ['(9+16)+1', 'Home s q r t ( End ) / 2', '\\frac{\\operatorname{sqrt}((9+16)+1)}{2}'],
    ['2+3', 'Control+A ( ) / 2', '\\frac{2+3}{2}'],
    // Another formula that begins with a bracket.
    ['2+3', 'Control+A ( ( 4 + 5 ) * 2 )', '\\left(\\left(4+5\\right)\\cdot 2\\right)'],
    ['2+3', 'Control+A ( - 2 ) ^ 2', '\\left(-2\\right)^{2}'],
    ['5+x', 'Shift+ArrowLeft ( - 3 )', '5+\\left(x-3\\right)'],
    ['', '2 * s q r t Backspace', '2\\cdot'],
    ['', '2 p i Backspace 5', '25'],
    // What follows a line of words is no words, too.
    ['', '" a "', '\\text{a}'],
    ['', '2 * 3', '2\\cdot 3'],
  ] as const) {
    await write(page, text)
    for (const key of keys.split(' ')) await page.keyboard.press(key)
    expect(await latex(page), `${text} ${keys}`).toBe(written)
  }
})

test('a root or a function that is set before a bracket takes it in', async ({ device }) => {
  const { page } = device
  // A root needs no brackets and takes their content, a logarithm keeps them as its own, and a
  // limit stands before them without touching them.
  for (const [text, key, written] of [
    ['(9+16)+1', 'sqrt', '\\sqrt{9+16}+1'],
    ['\\left(9+16\\right)+1', 'ln', '\\ln\\left(9+16\\right)+1'],
    ['(9+16)+1', 'lim', '\\lim_{x\\to\\placeholder{}}(9+16)+1'],
  ] as const) {
    await write(page, text)
    await page.keyboard.press('Home')
    await device.press(key)
    expect(await latex(page)).toBe(written)
    // A single ⌫ has to bring back the formula as it was, including the brackets that the root had
    // replaced.
    await device.press('del')
    expect(await latex(page)).toBe(text)
  }
})

test('a selected number becomes the numerator of a new fraction', async ({ device }) => {
  const { page } = device
  await device.press('1', '2')
  await page.keyboard.press('Shift+Home')
  // The selected 12 goes to the numerator and the caret waits in the denominator, so the 5 needs
  // no key in between.
  await device.press('frac', '5')
  expect(await latex(page)).toBe('\\frac{12}{5}')
})

test('a press sets the caret beside the sign that it meets, in exponents, limits and fractions too', async ({
  device,
}) => {
  const { page } = device
  const formula = page.locator('math-field')
  for (const text of [
    '\\sqrt{13^2-5^2}+\\frac{x+1}{x^2}',
    '\\int_0^{10}x^2\\,dx',
    '\\log_2\\left(8\\right)+\\begin{pmatrix}1&2\\\\3&4\\end{pmatrix}^{-1}',
    '2\\coloneqq3+4\\bmod5\\ne6+7',
  ]) {
    await write(page, text)
    // Offsets count the places of the caret, and element n ends at offset n. The signs kept here
    // are single digits, x, plus and minus; each is pressed one pixel inside its right edge, at
    // half its height, which must put the caret at that same offset.
    const signs = await formula.evaluate((field: MathfieldElement) =>
      Array.from({ length: field.lastOffset }, (_, before) => {
        const { latex = '', bounds } = field.getElementInfo(before + 1)!
        // An element without a place gets an empty rectangle, so that its sides can be read
        // without a special case.
        const { right, top, height } = bounds ?? new DOMRect()
        return { at: before + 1, latex, x: right - 1, y: top + height / 2 }
      }).filter(({ latex }) => /^(?:[\dx+-])$/.test(latex)),
    )
    for (const { at, latex, x, y } of signs) {
      await page.mouse.click(x, y)
      await expect(formula, `${latex} in ${text}`).toHaveJSProperty('position', at)
    }
    // Far to the right of the first sign the press meets nothing, and the caret goes to the end.
    await page.mouse.click(signs[0]!.x + 250, signs[0]!.y)
    expect(await formula.evaluate((field: MathfieldElement) => field.position === field.lastOffset)).toBe(
      true,
    )
  }
})

test('a double press selects the number, the name or the sign that it meets', async ({ device }) => {
  const { page } = device
  const formula = page.locator('math-field')
  // The comma depends on its surroundings. In max(1,23) it separates two values, so a press on the
  // 2 selects 23; in max(1,23;4) the semicolon does that, and 1,23 is one number. Letters that
  // form a name, such as masa or km, go together, but in ax the x is alone.
  for (const [text, sign, written] of [
    ['8+7+2', '7', '8+5+2'],
    ['12.75+3', '7', '5+3'],
    ['3x^4', '4', '3x^5'],
    ['\\frac{3}{45+6}', '4', '\\frac{3}{5+6}'],
    ['\\max\\left(1,23\\right)', '2', '\\max\\left(1,5\\right)'],
    ['\\max\\left(1,23;4\\right)', '2', '\\max\\left(5;4\\right)'],
    ['2+\\sin\\left(x\\right)', '\\sin', '2+5\\left(x\\right)'],
    ['2+\\mathrm{ans}', '\\mathrm{n}', '2+5'],
    ['90\\,\\frac{km}{h}', 'm', '90\\,\\frac{5}{h}'],
    ['2\\cdot masa', 's', '2\\cdot5'],
    ['ax+1', 'x', 'a5+1'],
  ] as const) {
    await write(page, text)
    await page.waitForTimeout(400) // sooner, at the same point, it would be a third and a fourth press
    const left = await formula.evaluate((field: MathfieldElement, sign) => {
      const parts = Array.from({ length: field.lastOffset }, (_, before) => field.getElementInfo(before + 1)!)
      // The first element with this LaTeX is taken, so the sign must not occur earlier in the
      // formula.
      const { left, top, height } = parts.find(({ latex }) => latex === sign)!.bounds!
      return { x: left + 1, y: top + height / 2 }
    }, sign)
    await page.mouse.dblclick(left.x, left.y)
    await page.keyboard.type('5')
    expect(await latex(page), text).toBe(written)
  }
})

test('holding ⌫ for a second deletes ten times', async ({ device }) => {
  const { page } = device
  // Has to come before the clock is installed, because write waits for frames and a stopped clock
  // would not deliver them.
  await write(page, '123456789012')
  await page.clock.install()
  // The clock can be paused at a time ahead of it, not behind; ten seconds leave room for a slow
  // machine.
  await page.clock.pauseAt(Date.now() + 10_000)
  await device.key('del').hover()
  await page.mouse.down()
  await page.clock.runFor(1000)
  await page.mouse.up()
  // Twelve digits less ten leave the first two.
  expect(await latex(page)).toBe('12')
})

test('a typed line becomes the formula that it means', async ({ device }) => {
  const { page } = device
  // Brackets that merely group go away once a fraction, a root or an exponent holds their content,
  // and those of a function stay. One-digit parts are in braces here, \frac{1}{2}, where the
  // keypad gives \frac12: the same formula in another text.
  for (const [typed, written] of [
    ['2^10+1', '2^{10}+1'],
    ['x^(1/2)+1', 'x^{\\frac{1}{2}}+1'],
    ['sen(pi/6)', '\\sin\\left(\\frac{\\pi}{6}\\right)'],
    ['asin(x)', '\\arcsin\\left(x\\right)'],
    ['sqrt(4)+1', '\\sqrt{4}+1'],
    ['log10(100)+1', '\\log_{10}\\left(100\\right)+1'],
    ['max(1/2,3)', '\\max\\left(\\frac{1}{2},3\\right)'],
    // What follows the closing bracket was once lost.
    ['1/(2/3)*4', '\\frac{1}{\\frac{2}{3}}\\cdot 4'],
    ['1/3+1/6', '\\frac{1}{3}+\\frac{1}{6}'],
    ['2^10/5-1', '\\frac{2^{10}}{5}-1'],
    ['x<=2', 'x\\le 2'],
    ['6/h->m', '\\frac{6}{h}\\to m'],
    ['infinito', '\\infty'],
    ['a:=3', 'a:=3'],
  ] as const) {
    await write(page, '')
    await page.keyboard.type(typed)
    expect(await latex(page), typed).toBe(written)
  }
})

test('a typed bracket that is closed after an arrow leaves its root or fraction, as it does without', async ({
  device,
}) => {
  const { page } = device
  const moves = new Map([
    ['→', 'ArrowRight'],
    ['←', 'ArrowLeft'],
    ['⌫', 'Backspace'],
    ['↶', 'Control+z'],
  ])
  // The arrow after 3^2 leaves the exponent, or the rest would be written into it. The closing
  // bracket must then still find the root that its partner opened. In "√(3^2→+4)⌫5)+1" the ⌫ takes
  // back the closing, so the 5 joins the 4 inside the root. In "√(3^2→+4↶↶+5)+1" two steps of undo
  // take away the 4 and the plus.
  for (const [typed, written] of [
    ['√(3^2→+4^2→)+1', '\\sqrt{3^2+4^2}+1'],
    ['1/(2^2→+1)-5', '\\frac{1}{2^2+1}-5'],
    ['1/(2+√(3^2→+1)+4)-x', '\\frac{1}{2+\\sqrt{3^2+1}+4}-x'],
    ['2^(x←5→)+x', '2^{5x}+x'],
    ['√(3^2→+4↶↶+5)+1', '\\sqrt{3^2+5}+1'],
    ['(2)-(2)←←←←←+x)', '\\left(2+x\\right)-\\left(2\\right)'],
    ['√(3^2→+4)⌫5)+1', '\\sqrt{3^2+45}+1'],
    // The square is that of the bracket, and ends with it.
    ['3/(x^2→+1)^2+5', '\\frac{3}{\\left(x^2+1\\right)^{2}}+5'],
    ['3/e^(x^2→+1)^2+5', '\\frac{3}{e^{\\left(x^2+1\\right)^{2}}}+5'],
  ] as const) {
    await write(page, '')
    for (const sign of typed) await page.keyboard[moves.has(sign) ? 'press' : 'type'](moves.get(sign) ?? sign)
    expect(await latex(page), typed).toBe(written)
  }
  // A fraction that was set with its key holds more than one bracket.
  await write(page, '')
  // The fraction was not opened by a bracket, so closing the first one must not leave the
  // denominator: a second factor follows.
  await device.press('frac', '1', 'right')
  await page.keyboard.type('(x^2')
  await page.keyboard.press('ArrowRight')
  await page.keyboard.type('+1)(x-1)')
  expect(await latex(page)).toBe('\\frac{1}{\\left(x^2+1\\right)\\left(x-1\\right)}')
})

test('what was typed before the formula was replaced is forgotten', async ({ device }) => {
  const { page } = device
  await page.keyboard.type('5+si')
  await write(page, '')
  // If the field still remembered "si", this letter would complete the name of the sine.
  await page.keyboard.type('n')
  expect(await latex(page)).toBe('n')
})

test('plain text can be pasted, and a copy is plain LaTeX', async ({ device, context }) => {
  const { page } = device
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  // Dollar signs around a formula are dropped, but one behind an amount is kept and escaped.
  for (const [text, written] of [
    ['$ x^2 $', 'x^{2}'],
    // An amount, and no sign around a formula.
    ['12 € + 3 $', '12€+3\\$'],
    ['15%*sqrt(2)/3', '15\\%\\cdot \\frac{\\sqrt{2}}{3}'],
  ] as const) {
    await write(page, '')
    await page.evaluate((text) => navigator.clipboard.writeText(text), text)
    await page.keyboard.press('Control+V')
    // The page reads the pasted text in its own time, so the result is waited for.
    await expect.poll(() => latex(page)).toBe(written)
  }
  await page.keyboard.press('Control+A')
  await page.keyboard.press('Control+C')
  const copied = await page.evaluate(() => navigator.clipboard.readText())
  // Braces and spaces are taken out, as they do not change which formula was copied.
  expect(copied.replace(/[{} ]/g, '')).toBe('15\\%\\cdot\\frac\\sqrt23')
})

test('a screen reader hears Spanish', async ({ device }) => {
  const { page } = device
  await page.keyboard.type('x^2')
  await page.keyboard.press('Home')
  await page.keyboard.press('ArrowRight')
  await expect(page.getByRole('status').filter({ hasText: 'x' })).toHaveText('x')
  // The first press enters the exponent and the second passes the 2, where the end of the exponent
  // is announced along with the sign.
  for (let i = 0; i < 2; i++) await page.keyboard.press('ArrowRight')
  await expect(page.getByRole('status').filter({ hasText: 'final' })).toHaveText('2, final del exponente')
})

test('the phone keyboard stays closed in formulas unless it is asked for', async ({ device }) => {
  const wanted = (on: boolean) =>
    device.page.evaluate(async (flag) => {
      // The module is loaded inside the page by its path on the server, which sets the policy
      // without going through the settings panel.
      const path = '/src/shell/writing/phone-keyboard.ts'
      const { setOsKeyboardPolicy } = await import(/* @vite-ignore */ path)
      setOsKeyboardPolicy(flag)
    }, on)
  // The value none tells a phone to show no keyboard on focus; without the attribute it shows its
  // usual one.
  await expect(field(device.page)).toHaveAttribute('inputmode', 'none')
  await wanted(true)
  await expect(field(device.page)).not.toHaveAttribute('inputmode')
  await wanted(false)
  await expect(field(device.page)).toHaveAttribute('inputmode', 'none')
})

test.describe('with the keypad hidden', () => {
  test.use({ hasTouch: true, viewport: { width: 360, height: 740 } })

  test('touching a formula opens its own keyboard, which covers neither formula nor keys', async ({
    device,
  }) => {
    const { page } = device
    // Two clicks take the keypad from full to compact and from compact to hidden.
    for (let i = 0; i < 2; i++)
      await page.getByRole('button', { name: /^Teclado (completo|compacto)/ }).click()
    await page.locator('math-field').tap()
    // The keyboard may hold more than one key with this label, so the visible one is taken.
    const seven = page.locator('.ML__keyboard').getByLabel('7', { exact: true }).filter({ visible: true })
    await seven.tap()
    expect(await latex(page)).toBe('7')
    const enter = await boxOf(device, '.kp-strip')
    // y grows downwards: the lower edge of the strip must not be below the upper edge of the
    // keyboard.
    expect(enter.y + enter.height).toBeLessThanOrEqual((await boxOf(device, '.ML__keyboard')).y)
  })
})

async function boxOf({ page }: Device, selector: string) {
  // The box is measured in the window and is null for an element that is not visible, so callers
  // need one that is shown.
  return (await page.locator(selector).boundingBox())!
}

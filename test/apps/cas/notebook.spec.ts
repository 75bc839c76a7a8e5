/*
 * Drives the notebook of the CAS app from line to answer, with real keys, the keypad and the
 * buttons of its entries. A fixture wraps the app in a helper that holds the input line, finds
 * entries by their position and sends lines. The tests open the notebook first, because typing
 * goes to whatever has the focus. Sending a line does not wait for its answer, so a test waits by
 * expecting text in the entry, and some tests use this to queue or cancel work.
 */
import type { Page } from '@playwright/test'
import { ANSWERS } from '../../../src/apps/cas/commands/example-answers.ts'
import { casTextToLatex } from '../../../src/apps/cas/line/answer-latex.ts'
import { COMMANDS } from '../../../src/domain/cas-commands/catalog.ts'
import { latexToCasText } from '../../../src/domain/cas-line/read-latex.ts'
import { asTyped } from '../../../src/engines/text/command-bridge.ts'
import type { MathField } from '../../../src/shell/formula/caret.ts'
import { type App, test as base, expect } from '../../app.ts'

/**
 * The class is declared further down, which works because the fixture only runs when a test asks
 * for it, after the module has been evaluated.
 */
const test = base.extend<{ notebook: Notebook }>({
  notebook: ({ app }, use) => use(new Notebook(app)),
})

class Notebook {
  readonly page: Page
  readonly line

  constructor(private readonly app: App) {
    this.page = app.page
    // A locator is resolved at each use, so the same field serves the formula editor and the plain
    // text line that can replace it.
    this.line = this.page.getByRole('textbox', { name: /Línea de entrada/ })
  }

  /**
   * Counts from zero in the order of the list, so the first line sent is entry 0. A deleted entry
   * shifts the ones after it.
   */
  entry(at: number) {
    return this.page.getByRole('list', { name: 'Cuaderno' }).locator('.nb-entry').nth(at)
  }

  /**
   * Waits for the focus because enter() types blindly. Called a second time in a test, it serves
   * as the reload.
   */
  async openIt() {
    await this.app.open('cas')
    await expect(this.line).toBeFocused()
  }

  /**
   * The ids are joined with blanks, so one string with several ids, such as 'ddx x sq enter', does
   * the same as separate arguments.
   */
  press(...ids: string[]) {
    return this.app.press(ids.join(' '))
  }

  /**
   * Types into the focused element and goes on at once after Enter. A test that has clicked
   * elsewhere must bring the focus back to the line first.
   */
  async enter(...lines: string[]) {
    for (const line of lines) {
      await this.page.keyboard.type(line)
      await this.page.keyboard.press('Enter')
    }
  }
}

test('the formula editor keeps the meaning of the examples of the catalog and their answers', async ({
  notebook,
}) => {
  const typed = COMMANDS.flatMap(({ examples }) => examples.flatMap(({ values }) => Object.values(values)))
  const answers = Object.values(ANSWERS).flatMap((all) => all.filter((answer) => typeof answer === 'string'))
  // A text without a LaTeX form yields an empty list here and so drops out of the comparison.
  const formulas = [...typed, ...answers].flatMap((text) => casTextToLatex(asTyped(text)) ?? [])
  // Two empty lists would be equal, so the comparison below means something only if enough
  // formulas are left.
  expect(formulas.length).toBeGreaterThan(100)
  await notebook.openIt()
  // The whole list goes through the field in one call, which spares a round trip for each formula.
  const held = await notebook.page.locator('math-field').evaluate(
    (field: MathField, formulas) =>
      formulas.map((latex) => {
        field.value = latex
        return field.getValue('latex-expanded').trim()
      }),
    formulas,
  )
  // The field may write the same formula in other LaTeX, so both sides are compared by the CAS
  // text they are read as.
  const read = (latex: string) => latexToCasText(latex, [])
  expect(held.map(read)).toEqual(formulas.map(read))
})

test('after an answer, an operator goes on from it, also in plain text', async ({ notebook }) => {
  await notebook.openIt()
  const result = (at: number) => notebook.entry(at).locator('[data-part="result"] annotation')
  // The first line gives 2, and the operator that opens the second continues from it: 2 times x is
  // 2 x. In plain text, +1 then makes 2 x + 1, and the square key alone writes ans^2.
  await notebook.press('+', '2', 'enter', '*', 'x', 'enter')
  await expect(result(1)).toHaveText(/2 x$/)
  await notebook.page.getByRole('button', { name: 'Cambiar a texto lineal' }).click()
  await notebook.enter('+1')
  await expect(result(2)).toHaveText(/2 x \+ 1$/)
  await notebook.press('sq')
  await expect(notebook.line).toHaveValue('ans^2')
})

test('an integral written as in a book is answered with its steps, and each step with its reason', async ({
  notebook,
}) => {
  await notebook.openIt()
  await notebook.press('shift', 'ddx', 'x', 'sq', 'sin', 'x', 'enter')
  const entry = notebook.entry(0)
  await expect(entry.locator('[data-part="input"] annotation')).toHaveText(
    '\\displaystyle \\int x^2\\sin\\left(x\\right)\\,dx',
  )
  await expect(entry.locator('[data-part="result"] annotation')).toContainText('2 x \\sin x')
  await entry.getByRole('button', { name: /Ver pasos/ }).click()
  const steps = entry.getByRole('list', { name: 'Pasos' }).locator(':scope > li')
  await expect(steps.first()).toContainText('Elegir u y dv')
  const reason = steps.first().locator('details')
  // The reason sits in a closed details element: it is in the page but hidden until its summary is
  // clicked.
  await expect(reason.locator('p')).toBeHidden()
  await reason.getByText('¿Por qué?').click()
  await expect(reason.locator('p')).toBeVisible()
  await expect(steps.last().locator('annotation')).toContainText('+ C')
})

test('the keypad reaches the steps of an answer, their reasons and its buttons', async ({ notebook }) => {
  await notebook.openIt()
  await notebook.press('ddx x sq enter')
  const entry = notebook.entry(0)
  // The keys below walk through the finished answer, so they must not be pressed while it is still
  // being computed.
  await expect(entry).toHaveAttribute('data-status', 'done')
  await notebook.press('up tab ok down down ok')
  await expect(entry.locator('details[open] p')).toBeVisible()
  await notebook.press('up left')
  await expect(entry.getByRole('button', { name: 'Borrar línea' })).toBeFocused()
  await notebook.press('ok')
  // The button that had the focus disappears with its entry, so the focus has to return to the
  // line for typing to go on.
  await expect(entry).toHaveCount(0)
  await expect(notebook.line).toBeFocused()
})

test('a calculation is cancelled while SymPy loads and while it runs; the next line is answered', async ({
  notebook,
}) => {
  const { page } = notebook
  let goOn = () => {}
  // The executor runs at once, so goOn is already the resolver of this promise when the route
  // below starts to wait for it.
  const held = new Promise<void>((resolve) => {
    goOn = resolve
  })
  // Holding back the manifest keeps SymPy loading for as long as the test wants. The route must be
  // set before the page opens, or the request could slip past it.
  await page.route('**/python/manifest.json', async (route) => {
    await held
    await route.continue()
  })
  await notebook.openIt()
  await notebook.enter('1+1')
  await expect(notebook.entry(0)).toContainText('En cola…')
  await notebook.entry(0).getByRole('button', { name: 'Cancelar cálculo' }).click()
  await expect(notebook.entry(0)).toContainText('Cálculo cancelado.')
  // Loading may finish only now, after the cancellation has been seen, which proves that the first
  // line was cancelled during the loading.
  goOn()

  // The click on the cancel button took the focus away from the line.
  await notebook.line.focus()
  // A number of 155 digits keeps the factoring busy long enough to be cancelled while it runs.
  await notebook.enter('factorint(2^512+1)')
  await expect(notebook.entry(1)).toContainText('Calculando…')
  await notebook.entry(1).getByRole('button', { name: 'Cancelar cálculo' }).click()
  await expect(notebook.entry(1)).toContainText('Cálculo cancelado.')
  await notebook.line.focus()
  await notebook.enter('2+3')
  await expect(notebook.entry(2).locator('[data-part="result"]')).toContainText('5')
  // Asked again at the end, because a late answer to the cancelled line must not replace its
  // message.
  await expect(notebook.entry(0)).toContainText('Cálculo cancelado.')
})

test('definitions hold for the lines after them, also after a reload, and the answers are still there', async ({
  notebook,
}) => {
  const { page } = notebook
  await notebook.openIt()
  // The second line is sent before the first has its answer.
  await notebook.enter('f(x):=x^2+1', 'f(3)', 'ans*2')
  // f(3) is 3^2+1 = 10, and twice that is 20. The result is right only if the queued lines run in
  // order, each seeing what the one before it left.
  await expect(notebook.entry(2).locator('[data-part="result"]')).toContainText('20')
  // A handle keeps hold of this very node, whereas a locator would quietly find a new one. If the
  // formula were typeset again, the old node would no longer be connected.
  const formula = await notebook.entry(1).locator('.katex').first().elementHandle()
  await notebook.enter('f(4)')
  await expect(notebook.entry(3).locator('[data-part="result"]')).toContainText('17')
  // What has not changed has not been typeset again.
  expect(await formula!.evaluate((element) => element.isConnected)).toBe(true)

  // The answer of the last line must come back with the page, and the definition must still work:
  // f(5) is 26, and 520/26 is 20.
  await notebook.openIt()
  await expect(notebook.entry(3).locator('[data-part="result"]')).toContainText('17')
  await notebook.enter('520/f(5)')
  await expect(notebook.entry(4).locator('[data-part="result"]')).toContainText('20')
  await notebook.press('var')
  await expect(page.getByRole('dialog', { name: 'Definiciones' })).toContainText('f(x)= x^2+1')
})

test('what is typed after an answer was chosen goes on with the line, and Enter computes it', async ({
  notebook,
}) => {
  await notebook.openIt()
  await notebook.enter('7*3')
  await expect(notebook.entry(0)).toHaveAttribute('data-status', 'done')
  await notebook.page.keyboard.press('ArrowUp')
  await expect(notebook.entry(0).locator('.is-selected')).toBeVisible()
  // The entry is still selected here, so the first character must find its way back to the line,
  // and Enter must compute instead of acting on the selection.
  await notebook.enter('2+2')
  await expect(notebook.entry(1).locator('[data-part="result"]')).toContainText('4')
})

test('an answer keeps its value inside another expression', async ({ notebook }) => {
  await notebook.openIt()
  await notebook.enter('(x+1)+(y-2)')
  // Waits for the answer x + y - 1, which the next line takes up as ans.
  await expect(notebook.entry(0).locator('[data-part="result"]')).toContainText('1')
  await notebook.press('2', '*', 'ans', 'enter')
  // The sum must stay in brackets when it is doubled. Without them only its first term would be
  // multiplied.
  await expect(notebook.entry(1).locator('[data-part="result"] annotation')).toContainText(
    '2 \\left(x + y - 1\\right)',
  )
})

test('a command is found by its English name and filled in with the keypad, which leaves the line alone', async ({
  notebook,
}) => {
  const { page } = notebook
  await notebook.openIt()
  // The 7 in the line becomes the first value of the function field, and it must still be in the
  // line when the dialog has closed.
  await notebook.press('7', 'menu')
  await page.keyboard.type('limit')
  await page.keyboard.press('Enter')
  const dialog = page.getByRole('dialog', { name: 'Límite' })
  await expect(dialog.getByLabel('Función')).toBeFocused()
  await notebook.press('1', 'frac', 'x', 'sd')
  await expect(dialog.getByLabel('Función')).toHaveValue('1/x')
  // One undo takes back the whole replacement of 7 by 1/x, and one redo restores it.
  await notebook.press('shift esc') // deshacer
  await expect(dialog.getByLabel('Función')).toHaveValue('7')
  await notebook.press('shift tab') // rehacer
  await expect(dialog.getByLabel('Función')).toHaveValue('1/x')
  await dialog.getByLabel('Lado').selectOption('+')
  await notebook.press('enter')
  await expect(dialog).toBeHidden()
  await expect(notebook.entry(0).locator('[data-part="result"]')).toContainText('∞')
  expect(await page.locator('math-field').evaluate((field: HTMLInputElement) => field.value)).toBe('7')
})

test('after a command, what stands in the line is old: what is typed takes its place, an operator goes on from it', async ({
  notebook,
}) => {
  const { page } = notebook
  const written = () => page.locator('math-field').evaluate((field: HTMLInputElement) => field.value)
  await notebook.openIt()
  // A row holds what is typed after the command, the line expected, and what is typed after an
  // undo, if there is one. In the second row 7 replaces x, the undo brings x back, and +2 makes
  // x+2. A round adds one entry, so the index of the row is also that of its entry.
  for (const [at, [next, line, afterUndo]] of [
    ['7+5', '7+5'],
    ['7', 'x+2', '+2'],
    ['+1', 'x+1'],
  ].entries()) {
    await notebook.press('shift del x menu')
    await page.keyboard.type('factorizar')
    await page.keyboard.press('Enter')
    await page.getByRole('dialog').getByRole('button', { name: 'Aceptar' }).click()
    await expect(notebook.entry(at)).toBeVisible()
    await page.keyboard.type(next!)
    if (afterUndo) {
      await page.keyboard.press('ControlOrMeta+z')
      await page.keyboard.type(afterUndo)
    }
    expect(await written()).toBe(line)
  }
  // Whoever moves the caret in it has not done with it.
  await notebook.press('left 3')
  expect(await written()).toBe('x+31')
})

test('lines mean what students write: commas, blanks, lone equations, counts and letters of physics', async ({
  notebook,
}) => {
  await notebook.openIt()
  await notebook.press('3', 'comma', '5', '+', '2', 'enter')
  const lines = {
    '2x^2-5x+3=0': 'x = \\frac{3}{2}\\quad\\text{o}\\quad x = 1',
    'resolver 0,5x=2': 'x = 4',
    'simplificar (x^2-1)/(x-1)': 'x + 1',
    'C(10,3)': '120',
    'V=I*R': 'I = \\frac{V}{R}',
  }
  await notebook.enter(...Object.keys(lines))
  for (const [at, answer] of ['\\frac{11}{2}', ...Object.values(lines)].entries()) {
    await expect(notebook.entry(at).locator('[data-part="result"] annotation')).toContainText(answer)
  }
})

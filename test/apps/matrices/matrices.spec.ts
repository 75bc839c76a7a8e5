import type { Locator } from '@playwright/test'
import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

const cells = (text: string) => ({ cells: text.split(';').map((row) => row.trim().split(' ')) })
const pane = (app: App) => app.screen.locator('.nx-pane:visible')
const choose = (app: App, label: string, value: string) =>
  pane(app).getByRole('combobox', { name: label }).selectOption(value)

/** The LaTeX that is typeset inside an element. */
const formulas = (place: Locator) => place.locator('annotation')
const rows = (text: string) => text.replaceAll(' ', ' & ').replaceAll(';', ' \\\\ ')

test.describe('on a phone', () => {
  test.use(PHONE)

  test('with the keypad alone: fill a matrix, step through its elimination, and find it all after a reload', async ({
    app,
  }) => {
    await app.open('matrices')
    for (const cell of ['0', '2', '1', '1', '1,5', '0', '2', '-1']) {
      await app.keyIn(cell)
      await app.press('enter')
    }
    await app.press('1 frac 2 enter')
    await expect(app.screen.getByLabel('A fila 1 columna 1')).toBeFocused()
    await app.press('up left')
    await expect(app.screen.getByLabel('A fila 2 columna 3')).toBeFocused()
    await expect(formulas(pane(app))).toContainText(rows('0 2 1;1 \\frac{3}{2} 0;2 -1 \\frac{1}{2}'))

    // An open menu has the arrows before the cell does.
    await app.press('menu down down down down enter 2 menu 3 enter')
    const step = pane(app).getByRole('region', { name: 'Paso 1' })
    await expect(step).toContainText('En la columna 1 la fila 1 tiene un cero: se intercambia con la fila 2.')
    await expect(step.locator('.mx-formula')).toBeInViewport({ ratio: 0.9 })
    await app.press('enter right left')
    await expect(pane(app)).toContainText('Paso 2 de 8')

    await app.open('matrices')
    await expect(pane(app)).toContainText('Paso 2 de 8')
    await app.press('enter enter enter enter enter enter enter')
    await expect(pane(app)).toContainText(
      '8 operaciones elementales · rango = 3 · columnas pivote: 1, 2, 3 · 1 intercambio.',
    )
    await app.screen.getByRole('combobox', { name: 'Matriz', exact: true }).selectOption('H')
    await expect(pane(app), 'another matrix').toContainText('Paso 0 de 15')
  })

  test('a wide matrix scrolls in its card, and late steps are typeset when they are reached', async ({
    app,
  }) => {
    await app.save('matrices', { mats: { A: { cells: Array(10).fill(['1']) } } })
    await app.open('matrices')
    await choose(app, 'Plantilla', 'hilbert')
    await app.press('menu 4 2')
    await expect(pane(app)).toContainText('Comprobación: A·A⁻¹ = I ✓')
    const overflow = (place: Locator) => place.evaluate((el) => el.scrollWidth - el.clientWidth)
    expect(await overflow(pane(app).locator('.mx-card .math'))).toBeGreaterThan(300)
    expect(await overflow(pane(app))).toBe(0)

    await pane(app).getByText('Gauss-Jordan sobre [A | I]: 99 operaciones').click()
    const last = pane(app).locator('.steps > li').last()
    await expect(formulas(pane(app).locator('.steps > li').first())).toHaveCount(1)
    await expect(formulas(last)).toHaveCount(0)
    await last.scrollIntoViewIfNeeded()
    await expect(formulas(last)).toContainText('44914183600')
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('a line keeps matrices, and its result evaluates in the calculator', async ({ app, page }) => {
    await app.open('matrices')
    await app.tab('Expresión')
    const line = app.screen.getByLabel('Expresión matricial')
    for (const typed of ['P := [1,1;0,1]', 'D := [2,0;0,3]', 'det(P) → D', 'PDP^-1']) {
      await line.fill(typed)
      await line.press('Enter')
      if (typed.includes('→'))
        await expect(pane(app).getByRole('alert')).toContainText('Solo se pueden guardar')
    }
    const entries = pane(app).locator('.mx-card')
    await expect(entries).toHaveCount(3)
    await expect(formulas(entries.first())).toContainText(rows('2 1;0 3'))
    await entries.first().getByText('Guardar…').click()
    await expect(page.getByText('Guardada como E.')).toBeVisible()
    await entries.first().getByText('→ Calculadora').click()
    await expect(page.locator('.calc-input math-field')).toHaveJSProperty(
      'value',
      '\\begin{pmatrix}2&1\\\\0&3\\end{pmatrix}',
    )
    await app.press('enter')
    await expect(page.locator('.calc-res').last()).toHaveAttribute('title', /\[\[2, ?1\], ?\[0, ?3\]\]/)
  })

  test('an answer whose matrix was written over says so', async ({ app }) => {
    await app.open('matrices')
    await app.tab('Expresión')
    await app.screen.getByLabel('Expresión matricial').fill('tr(A)')
    await app.press('enter')
    await expect(formulas(pane(app))).toHaveText(/3/)
    await expect(pane(app)).not.toContainText('de antes')
    await app.tab('Editor')
    await app.screen.getByLabel('A fila 1 columna 1').fill('7')
    await app.tab('Expresión')
    await expect(pane(app)).toContainText('Con la matriz A de antes.')
    for (const line of ['det(A)', 'A := C']) {
      await app.screen.getByLabel('Expresión matricial').fill(line)
      await app.press('enter')
    }
    await expect(pane(app).locator('section', { hasText: 'det(A)' })).toContainText('de antes')
  })

  test('a result goes to the notebook, and by the clipboard back into the editor', async ({
    app,
    context,
  }) => {
    await context.grantPermissions(['clipboard-read', 'clipboard-write'])
    await app.save('matrices', { tab: 'ops', ops: { name: 'C', op: 'inv' } })
    await app.open('matrices')
    await pane(app).getByText('Copiar').click()
    await pane(app).getByText('→ CAS').click()
    await expect(app.screen).toHaveAttribute('data-app', 'cas')
    await expect(formulas(app.screen).last()).toContainText('\\frac{3}{10}')
    await app.switchTo('matrices')
    await app.press('menu 7')
    await expect(formulas(pane(app)).first()).toContainText(rows('0.3 -0.1;-0.2 0.4'))
    await app.tab('Editor')
    await pane(app).getByText('Pegar', { exact: true }).click()
    await expect(app.screen.getByLabel('A fila 2 columna 2')).toHaveValue('2/5')
  })

  test('pasting grows the matrix and keeps empty cells', async ({ app, page }) => {
    await app.open('matrices')
    await app.screen.getByTitle('Editar C').click()
    const cell = app.screen.getByLabel('C fila 2 columna 1')
    const paste = (text: string) =>
      page.evaluate((text) => {
        const clipboardData = new DataTransfer()
        clipboardData.setData('text', text)
        const event = new ClipboardEvent('paste', { clipboardData, cancelable: true })
        document.activeElement!.dispatchEvent(event)
      }, text)
    await cell.focus()
    await paste('1\t\t3\n4,5\t5\t6\n')
    await expect(formulas(pane(app))).toContainText(rows('4 1 0;1 0 3;\\frac{9}{2} 5 6'))
    await expect(cell).toBeFocused()
    await pane(app).getByText('Nueva').click()
    await app.screen.getByLabel('D fila 1 columna 1').focus()
    await paste('[1, 2; 3, 4]')
    await expect(formulas(pane(app))).toContainText(rows('1 2;3 4'))
  })

  test('closed forms, exact here and with roots and sines from the algebra engine', async ({ app }) => {
    const mats = { A: cells('3 2; 0 2'), F: cells('1 1; 1 0'), R: cells('0 -1; 1 0') }
    await app.save('matrices', { tab: 'eigen', mats, eigen: { name: 'A', op: 'power' } })
    await app.open('matrices')
    await expect(formulas(pane(app))).toContainText('2 \\cdot 3^{n} - 2 \\cdot 2^{n}')
    await choose(app, 'Matriz', 'R')
    await choose(app, 'Cálculo', 'exp')
    await expect(formulas(pane(app))).toContainText(/\\cos t & - \\sin t\\\\\\sin t & \\cos t/)
    await choose(app, 'Matriz', 'F')
    await choose(app, 'Cálculo', 'eigen')
    const vectors = pane(app).getByRole('region', { name: 'Autovalores y autovectores de F (CAS)' })
    await expect(formulas(vectors)).toContainText('1 + \\sqrt{5}\\\\2')
  })

  test('every tab begins with the matrix that was edited last, until another one is chosen there', async ({
    app,
  }) => {
    await app.open('matrices')
    await app.screen.getByTitle('Editar S').click()
    const matrix = pane(app).getByRole('combobox', { name: 'Matriz', exact: true })
    for (const tab of ['Operaciones', 'Eliminación', 'Espacios', 'Autovalores', 'Descomposiciones']) {
      await app.tab(tab)
      await expect(matrix).toHaveValue('S')
    }
    await matrix.selectOption('H')
    await app.tab('Editor')
    await app.screen.getByTitle('Editar J').click()
    await app.tab('Descomposiciones')
    await expect(matrix).toHaveValue('H')
    await app.tab('Autovalores')
    await expect(matrix).toHaveValue('J')
  })

  test('a system keeps its b, and a matrix its numbers, while their sizes change', async ({ app }) => {
    await app.save('matrices', { tab: 'sys', sys: { src: 'matrix' } })
    await app.open('matrices')
    const solution = pane(app).getByRole('region', { name: 'Solución única' })
    await expect(formulas(solution)).toContainText(rows('2;3;-1'))
    const resize = async (letter: string, ...buttons: string[]) => {
      await app.tab('Editor')
      await app.screen.getByTitle(`Editar ${letter}`).click()
      for (const name of buttons) await app.screen.getByRole('button', { name }).click()
      await app.tab('Sistemas')
    }
    await resize('B', 'Añadir una columna')
    await expect(pane(app)).toContainText('b debe ser una sola columna (B tiene 2).')
    await resize('B', 'Quitar una columna')
    await resize('A', 'Quitar una fila', 'Quitar una columna', 'Añadir una fila', 'Añadir una columna')
    await expect(formulas(solution)).toContainText(rows('2;3;-1'))
  })

  test('no factor of a matrix D is called D, too', async ({ app }) => {
    await app.save('matrices', { tab: 'eigen', mats: { D: cells('2 1; 1 2') }, eigen: { op: 'diag' } })
    await app.open('matrices')
    const diagonal = pane(app).getByRole('region', { name: "Matriz diagonal: D = PD'P⁻¹" })
    await expect(formulas(diagonal)).toContainText("D' = ")
  })

  test('fractions too long for exact eigenvalues get them in decimals', async ({ app }) => {
    const entry = (i: number, j: number) => (i === j ? `${i + 1}` : i < j ? `1/${1009 + 10 * i + j}` : '0')
    const side = [...Array(10).keys()]
    const mats = { A: { cells: side.map((i) => side.map((j) => entry(i, j))) } }
    await app.save('matrices', { tab: 'eigen', mats })
    await app.open('matrices')
    await expect(pane(app)).toContainText('fracciones demasiado largas')
    await expect(formulas(pane(app)).first()).toContainText('\\approx 1')
  })

  test('matrices with symbols go to the algebra engine, with its conditions', async ({ app, page }) => {
    const mats = { S: cells('a 1; 1 a'), Z: cells('2,5 i; 0 1-2i') }
    await app.save('matrices', {
      tab: 'ops',
      mats,
      ops: { name: 'S', op: 'inv' },
    })
    await app.open('matrices')
    await expect(pane(app)).toContainText('Existe solo si')
    await choose(app, 'Matriz', 'Z')
    await choose(app, 'Operación', 'conj')
    await expect(formulas(pane(app))).toContainText(/frac\{5\}\{2\} & 0\\\\- i & 1 \+ 2 i/)
    await pane(app).getByText('→ Calculadora').click()
    await app.press('enter')
    await expect(page.locator('.calc-res').last()).toHaveAttribute('title', /^\[\[.*-i.*\]\]$/)
    await app.switchTo('matrices')
    await app.tab('Expresión')
    await pane(app).getByLabel('Expresión matricial').fill('rango(S)')
    await app.press('enter')
    await expect(formulas(pane(app))).toContainText(/2.*a.*1/)
    await expect(pane(app).locator('.mx-card')).toHaveCount(1)
  })

  test('every choice of every form answers, typesets and passes its own check', async ({ app }) => {
    test.slow()
    const mats = {
      A: cells('2 1 0; 1 2 0; 0 0 3'),
      B: cells('1; 2; 3'),
      D: cells('sqrt(2)*1e8 2e7 0; 2e7 1.1e8 1e7; 0 1e7 3e8'),
    }
    await app.save('matrices', { mats, spaces: { op: 'basis', B: 'A' }, sys: { src: 'matrix' } })
    await app.open('matrices')
    const refused: string[] = []
    for (const [tab, operand, choice] of [
      ['Operaciones', 'Matriz', 'Operación'],
      ['Eliminación', 'Matriz', 'Pivote'],
      ['Sistemas', 'A (o', 'Método'],
      ['Espacios', 'Matriz', 'Cálculo'],
      ['Autovalores', 'Matriz', 'Cálculo'],
      ['Descomposiciones', 'Matriz', 'Descomposición'],
    ] as const) {
      await app.tab(tab)
      const select = pane(app).getByRole('combobox', { name: choice })
      const values = await select.evaluate((el: HTMLSelectElement) =>
        [...el.options].map(({ value }) => value),
      )
      for (const letter of 'AD') {
        await select.selectOption(values[0]!)
        await choose(app, operand, letter)
        await select.focus()
        for (const value of values) {
          await expect(select).toHaveValue(value)
          const out = pane(app).locator('[aria-live]').first()
          await expect(out).not.toContainText(/^$|✗|revisar|NaN|undefined/)
          await expect(out.locator('.katex-error')).toHaveCount(0)
          if (await out.getByRole('alert').count()) refused.push(`${letter} ${value}`)
          await app.press('right')
        }
      }
    }
    // Decimals have no exact eigenvalues, and e^D overflows.
    expect(refused).toEqual(['D orthogonal', 'D jordan', 'D ch', 'D power', 'D exp'])
  })
})

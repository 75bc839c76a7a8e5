import { type App, DESKTOP, expect, PHONE, test } from '../../app.ts'

const pane = (app: App) => app.screen.getByRole('tabpanel')

test.describe('on a phone', () => {
  test.use(PHONE)

  test('the keypad writes set operations, and arithmetic between braces', async ({ app }) => {
    await app.save('sets', { expr: '' })
    await app.open('sets')
    await app.press('tab tab')
    await app.keyIn('A*')
    await pane(app).getByTitle('Insertar {').click()
    await app.keyIn('x/2*x+1<8')
    await pane(app).getByTitle('Insertar }').click()
    await app.press('enter')
    await expect(pane(app).locator('.st-large')).toHaveText('{1, 2, 3}')
    await expect(pane(app).locator('.st-large')).toBeInViewport()
  })

  test('all sixteen regions of four sets can be picked, by touch and with the keypad', async ({ app }) => {
    await app.save('sets', { tab: 'venn', vennExpr: 'A', vennSets: 'A, B, C, D' })
    await app.open('sets')
    const regions = pane(app).locator('.st-venn button')
    for (const region of await regions.all()) await region.tap()
    await expect(pane(app).locator('.st-large')).toHaveText('U')
    await pane(app).getByText('Borrar selección').tap()
    await regions.first().focus()
    await app.press('right enter right right enter')
    await expect(pane(app).locator('.st-large')).toHaveText('A ∩ Cᶜ ∩ Dᶜ')
    await app.press('down enter')
    await expect(pane(app)).toContainText('2 de 16 regiones')
  })
})

test.describe('on a desktop', () => {
  test.use(DESKTOP)

  test('every example gives its result', async ({ app }) => {
    await app.open('sets')
    const results = [
      ['{7, 11}', '{1, 3, 5, 8, 10, 12}', 'cardinal 8', '(3, b)}', '{12, 15, 18}', 'Verdadero', 'Verdadero'],
      ['1 de 4', '(Aᶜ ∩ Bᶜ)', '2 de 8', '4 de 8', '= {1, 4, 6, 8, 10, 12}', '10 de 16'],
      [
        '{−5} ∪ (1, 3)',
        '(−∞, 0) ∪ [1, 2] ∪ (4, ∞)',
        '[0, 3] ∪ (5, 10]',
        '(−1, 0) ∪ (0, 3]',
        '(3/2, π]',
        '3 componentes',
      ],
      [
        'Supremo6',
        '3 clase(s)',
        'Es un orden total',
        'No es retículo',
        '(a, b) y (b, c) están, pero (a, c) no',
        '(1, 4) y (4, 1) están',
      ],
      [
        '(4, 4)}Primero',
        'f(2) = f(3) = 4',
        '{0, 1, 4}',
        'c ∈ B no tiene preimagen',
        'f(4) = 5 no está',
        'dos imágenes',
      ],
    ]
    for (const [menu, texts] of results.entries()) {
      for (const [at, text] of texts.entries()) {
        await app.press(`menu ${menu + 1} ${at + 1}`)
        await expect.soft(pane(app).locator('[aria-live]').first()).toContainText(text)
      }
    }
  })

  test('a set that leaves its universe is drawn whole, with a warning', async ({ app }) => {
    await app.save('sets', {
      tab: 'venn',
      defs: 'U = {1..5}\nA = {4, 6}',
      vennExpr: 'A',
      vennSets: 'A, U, A',
    })
    await app.open('sets')
    await expect(pane(app).getByRole('button', { name: 'A', exact: true })).toHaveText('4,6')
    await expect(pane(app)).toContainText('A se sale de U')
  })
})

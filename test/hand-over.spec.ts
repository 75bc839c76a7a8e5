/*
 * Drives the running app in a browser and checks what one app hands to another: calculator,
 * notebook, graph, matrices, spreadsheet, algorithms and Python. The first test fires events on
 * the page's own bus before the notebook is opened. The others run in degrees: `enter` and
 * `chooseInMenu` work the source app, then a test reads the receiving app's screen or, through
 * `graphLines`, the lines that the graph has stored. What is sent must keep the values, names and
 * angle unit it had where it was typed, even if the unit or a variable changes afterwards.
 */
import { type App, test as appTest, DESKTOP } from './app.ts'
import { Device, expect, test } from './device/fixture.ts'

// On the development server, where a test can reach the event bus.
test('work that arrives while the notebook is loading is done once, in order', async ({ page, address }) => {
  const device = new Device(page, new URL('/', address).href)
  await device.start()
  await page.evaluate(
    async (events) => {
      // The browser imports this from the server. Modules are kept by URL, so a second import of
      // the same URL gives the same `bus` object.
      const path = '/src/shell/bus.ts'
      const { bus } = await import(/* @vite-ignore */ path)
      // All four are sent before the notebook is opened. The blank one must leave no result, and
      // the one with `insert` must wait in the input line.
      for (const event of events) bus.emit('cas:input', event)
    },
    [{ expr: 'diff(x^2, x)' }, { expr: ' ' }, { expr: 'nthRoot(8, 3)' }, { expr: 'x+1', insert: true }],
  )
  await device.open('CAS')
  await expect(page.getByRole('textbox', { name: /Línea de entrada/ })).toBeFocused()
  const results = page.locator('.nb-entry [data-part="result"]')
  await expect(results).toContainText(['2x', '2'])
  // The list above would also pass with further results after or between its two; the count rules
  // out a repeat.
  await expect(results).toHaveCount(2)
  // Enter works out the inserted `x+1`, which becomes the third result.
  await device.press('enter')
  await expect(results.nth(2)).toContainText('x+1')
})

appTest.describe('in degrees', () => {
  // `use` replaces `settings` as a whole, so the desktop ones are spread in again beside the
  // angle.
  appTest.use({ ...DESKTOP, settings: { ...DESKTOP.settings, angle: 'deg' } })

  // Types the lines one by one and waits for the answer to each before typing the next. Keys go to
  // whatever has the focus, hence the first check. Each line must add exactly one element that
  // matches `answers`: with two there already, two lines wait for 3 and then 4.
  async function enter(app: App, lines: string[], answers: string) {
    await expect(app.screen.locator('math-field')).toBeFocused()
    const before = await app.screen.locator(answers).count()
    for (const [at, line] of lines.entries()) {
      await app.page.keyboard.type(`${line}\n`)
      await expect(app.screen.locator(answers)).toHaveCount(before + at + 1)
    }
  }

  async function chooseInMenu(app: App, ...names: string[]) {
    await app.press('menu')
    for (const name of names) await app.screen.getByRole('menuitem', { name }).click()
  }

  // Hands back a poll without a matcher, so the caller adds one and awaits it. With nothing stored
  // yet the list is empty and the poll goes on. Spaces are dropped, so expected lines are written
  // without them.
  const graphLines = ({ page }: App) =>
    expect.poll(async () => {
      const record = await page.evaluate(() => localStorage.getItem('tavelo:graph2d'))
      return [...(record ?? '').matchAll(/"src":"(.*?)"/g)].map(([, line]) => line!.replaceAll(' ', ''))
    })

  appTest("the calculator's lines take their variables and their angles along", async ({ app }) => {
    await app.open('calculator')
    await enter(app, ['a:=-3', 'f(x):=a*sin(x+30°)+log(x)'], '.calc-res')
    await chooseInMenu(app, 'Entrada seleccionada', 'Graficar')
    // The value of `a` goes in with brackets that keep its sign, the degree sign counts as 1, and
    // the whole angle is turned into radians. The calculator's `log` arrives as `log10`.
    await graphLines(app).toEqual(['(-3)*sin((x+(30*1))*pi/180)+log10(x)'])

    await app.switchTo('calculator')
    await expect(app.screen.locator('math-field')).toBeFocused()
    // `ans` is still -3, since defining f gave no new value: 9 - 3 + 2 + 0.5 = 17/2.
    await app.page.keyboard.type('a*a+ans+log(100)+sin(30)\n')
    await expect(app.screen.locator('.calc-res').last()).toHaveAttribute('title', '17/2')
    // Changed before sending: with 30 read as radians the notebook would show about 7.01, not 8.5.
    await app.page.getByRole('radio', { name: /Radianes/ }).click()
    await chooseInMenu(app, 'Entrada seleccionada', 'Enviar al CAS')
    await expect(app.screen.locator('.nb-approx')).toHaveText(['= 8.5'])
  })

  appTest(
    'a line that only the notebook answers means there what it did in the calculator',
    async ({ app }) => {
      await app.open('cas')
      await enter(app, ['ab:=5', 'x:=9'], '.nb-out .exact')
      await app.switchTo('calculator')
      await enter(app, ['ab:=3'], '.calc-res')
      await app.page.keyboard.type('abx\n')
      await app.screen.getByRole('button', { name: 'Abrir en el CAS' }).click()
      // The calculator's `ab` is 3 and its `x` has no value yet. The notebook's own 5 and 9 must
      // not slip in.
      await expect(app.screen.locator('.nb-out .exact').nth(2)).toContainText(/3 ?x/)

      // What is asked for has no value, whatever was stored under its name; the answer is the calculator's.
      await app.switchTo('calculator')
      await enter(app, ['x:=7', '2+1'], '.calc-res')
      // `ans` is 3 from the line before, so 3x=6 gives 2.
      await app.page.keyboard.type('ans*x=6\n')
      await app.screen.getByRole('button', { name: 'Resolver' }).click()
      await expect(app.screen.locator('.nb-out .exact').nth(3)).toContainText('x=2')
    },
  )

  appTest("so do the notebook's", async ({ app }) => {
    await app.open('cas')
    await enter(app, ['a:=-3', 'g(t):=a*cos(t)+ln(t)', 'sin(1)'], '.nb-out .exact')
    await app.screen.locator('.nb-entry [title=Graficar]').dispatchEvent('click')
    // The parameter `t` becomes the graph's `x`, and `ln` stays `ln`.
    await graphLines(app).toEqual(['(-3)*cos(x*pi/180)+ln(x)'])

    await app.switchTo('cas')
    await app.page.getByRole('radio', { name: /Radianes/ }).click()
    await app.screen.getByRole('button', { name: 'Llevar a la calculadora' }).last().click()
    await expect(app.screen.locator('math-field')).toBeFocused()
    await app.press('enter')
    // The sine of one degree. Read in radians it would be 0.841471.
    await expect(app.screen.locator('.calc-entry')).toContainText('0.0174524')
  })

  appTest("solutions and matrices of the notebook are values in the calculator's line", async ({ app }) => {
    await app.open('cas')
    const field = app.screen.locator('math-field')
    for (const [line, answer] of [
      ['2x=3', '27/8'],
      ['ln(x)=2', '403.428793493'],
      ['[[1,2],[3,4]]^-1', '[[-59/4, 27/4], [81/8, -37/8]]'],
    ] as const) {
      if (line !== '2x=3') await app.switchTo('cas')
      await enter(app, [line], '.nb-out .exact')
      await app.screen.getByRole('button', { name: 'Llevar a la calculadora' }).last().click()
      await expect(app.screen).toHaveAttribute('data-app', 'calculator')
      await expect(field).toBeFocused()
      // The cube must take the whole value: 3/2 gives 27/8, whereas 3/2^3 without brackets would
      // be 3/8. The second answer is e^6.
      await app.page.keyboard.type('^3\n')
      await expect(app.screen.locator('.calc-res').last()).toHaveAttribute('title', answer)
    }
  })

  appTest('the notebook draws a sine typed without brackets in degrees', async ({ app }) => {
    await app.open('cas')
    await enter(app, ['g(t):=2t+sin t'], '.nb-out .exact')
    await app.screen.locator('.nb-entry [title=Graficar]').dispatchEvent('click')
    await graphLines(app).toEqual([expect.stringMatching(/^2\*?x\+sin\(x\*pi\/180\)$/)])
  })

  appTest('a matrix of formulas keeps its radians', async ({ app }) => {
    const cells = ['0 -1', '1 0'].map((row) => row.split(' '))
    await app.save('matrices', { tab: 'eigen', mats: { A: { cells } }, eigen: { name: 'A', op: 'exp' } })
    await app.open('matrices')
    await app.screen.getByText('→ CAS').click()
    // The exponential of t times this matrix is a rotation by t radians. In degrees the same angle
    // has to be written as 180t/π.
    await expect(app.screen.locator('.nb-out .exact')).toContainText('\\frac{180 t}{\\pi}')
  })

  appTest("the spreadsheet's tiny and negative data arrive with their fit", async ({ app, page }) => {
    await app.open('sheet')
    // Each line break ends a cell and goes one row down. The first row holds the heading, and
    // decimals are typed with a comma.
    for (const [column, lines] of ['x\n0,5\n1\n2\n', 'y\n-1e-9\n-2e-9\n-4e-9\n'].entries()) {
      await app.screen.locator(`.sh-cell[data-c="${column}"][data-r="0"]`).click()
      await page.keyboard.type(lines)
    }
    await app.tab('Gráfica')
    await app.screen.getByLabel('Ajuste (1.ª serie)').selectOption('lineal')
    await app.screen.getByRole('button', { name: 'Enviar datos y ajuste' }).click()
    // Decimal points replace the commas, and the tiny values keep their exponents instead of being
    // rounded to zero.
    const points = '(0.5,-1e-9),(1,-2e-9),(2,-4e-9)'
    await graphLines(app).toEqual([`datos(${points})`, `ajuste(${points},lineal)`])
  })

  appTest('an algorithm opens in Python once, however often it is sent', async ({ app, page }) => {
    await app.open('algorithms')
    const files = async () =>
      JSON.parse((await page.evaluate(() => localStorage.getItem('tavelo:program'))) ?? '{}').files?.length
    const send = async () => {
      await app.switchTo('algorithms')
      await app.tab('Python')
      await app.screen.getByRole('button', { name: 'Abrir en Programación' }).click()
      await expect(app.screen).toHaveAttribute('data-app', 'program')
      await expect(app.screen.locator('.cm-content')).toContainText('print(')
    }
    await send()
    await expect.poll(files).toBe(2)
    await send()
    // Polling for 2 would pass at once on the count left by the first sending. The reload comes
    // first, and the record is then read a single time.
    await page.reload()
    expect(await files()).toBe(2)
  })
})

/*
 * Opens the same app in two pages of one browser context, which share `localStorage`, and checks
 * what the common record `tavelo:<id>` holds after both have worked on it. In the usual course
 * `app` begins something, `other` saves something meanwhile, and `app` finishes; `turnTo` stands
 * for the user's change of window. The apps in `WORK` must keep the work of both, while inputs
 * that are given as a whole replace what was there. Saving may come a little after the input, so
 * the record is mostly polled.
 */
import type { Locator, Page } from '@playwright/test'
import { App, DESKTOP, expect, test } from '../app.ts'

test.use(DESKTOP)

const press = async ({ page }: App, ...keys: string[]) => {
  for (const key of keys) await page.keyboard.press(key)
}
const type = ({ page }: App, text: string) => page.keyboard.type(text)
const turnTo = async ({ page }: App) => {
  await page.bringToFront()
  await page.mouse.move(0, 0)
  // Two different points make sure that the page is told of a movement, wherever the mouse was
  // before.
  await page.mouse.move(400, 300)
}
/** What a browser does then. One that is driven by a test always takes its page for the one in use. */
const lookElsewhere = (field: Locator) =>
  field.evaluate((field) => {
    // As in a browser, `change` bubbles while `blur` and `focus` do not.
    const tell = (...types: string[]) => {
      for (const type of types) field.dispatchEvent(new Event(type, { bubbles: type === 'change' }))
    }
    // An own property hides the `hasFocus` of the prototype. It has to be false before the events
    // go out, because handlers may ask for it while they run.
    Object.assign(document, { hasFocus: () => false })
    tell('change', 'blur')
    Object.assign(document, { hasFocus: () => true })
    tell('focus')
  })
/**
 * Gives null until the app has saved for the first time, despite the `!`.
 */
const saved = (page: Page, id: string) => page.evaluate((id) => localStorage.getItem(`tavelo:${id}`)!, id)

interface Work {
  begin(app: App): Promise<void>
  /** What another window does meanwhile, with all that it leaves there. */
  meanwhile(app: App): Promise<void>
  finish: string
  /** What the record then holds of both. */
  theirs: string
  ours: string
  /** Of theirs, on the screen. */
  seen: string
}

/**
 * The work of the two is chosen so that it can stand side by side: in the sheet, the other window
 * moves to column B before it types, and A1 is left to the first. `begin` stops where the input is
 * incomplete or would mean something else, as in algorithms, where `0+7` only becomes `0+71` with
 * `finish`.
 */
const WORK: Record<string, Work> = {
  sheet: {
    begin: (app) => type(app, '=2+'),
    async meanwhile(app) {
      await press(app, 'ArrowRight')
      await type(app, '11\n12\n13\n')
    },
    finish: '3\n',
    theirs: '"B1":"11","B2":"12","B3":"13"',
    ours: '"A1":"=2+3"',
    seen: '13',
  },
  algorithms: {
    async begin(app) {
      await press(app, 'Enter')
      await type(app, '+7')
    },
    async meanwhile(app) {
      await app.screen.locator('[data-type=add]').last().click()
      await type(app, 'b:=41\n')
    },
    finish: '1\n',
    theirs: '"txt":"b:=41"',
    ours: '"txt":"S := 0+71"',
    seen: '41',
  },
  stats: {
    begin: (app) => type(app, '2.'),
    // The other window's numbers are saved first, so 2.5 has to come behind them in the same list.
    meanwhile: (app) => type(app, '11\n12\n13\n'),
    finish: '5\n',
    theirs: '"L1":[11,12,13',
    ours: ',2.5]',
    seen: '13',
  },
  program: {
    async begin(app) {
      await press(app, 'Control+Home')
      await type(app, 'x = 2 +')
    },
    async meanwhile(app) {
      await press(app, 'Control+End')
      await type(app, '\ny = 4')
    },
    finish: ' 3\n',
    theirs: '\\ny = 4"',
    ours: '"code":"x = 2 + 3\\n',
    seen: 'y = 4',
  },
  units: {
    async begin(app) {
      await app.tab('Calcular')
      await type(app, '2 m +')
    },
    async meanwhile(app) {
      await app.tab('Calcular')
      await type(app, '11 m + 1 m\n')
    },
    finish: ' 3 m\n',
    theirs: '"input":"11 m + 1 m"',
    ours: '"input":"2 m + 3 m"',
    seen: '12 m',
  },
}

for (const [id, { begin, meanwhile, finish, theirs, ours, seen }] of Object.entries(WORK)) {
  test(`${id}: what one window saves stays, and what is half written in another goes on`, async ({
    app,
    page,
    context,
  }) => {
    const other = new App(await context.newPage())
    for (const window of [app, other]) {
      await window.open(id)
      // Both windows must have their first record behind them, or a late one could be taken for an
      // effect of the work below.
      await expect.poll(() => saved(window.page, id)).toBeTruthy()
    }
    await turnTo(app)
    await begin(app)
    await turnTo(other)
    await meanwhile(other)
    await expect.poll(() => saved(other.page, id)).toContain(theirs)
    await turnTo(app)
    await type(app, finish)
    // Finding both parts proves that finishing here neither overwrote the other window's work nor
    // lost its own.
    for (const part of [theirs, ours]) await expect.poll(() => saved(page, id)).toContain(part)
    await expect(app.screen.getByText(seen).first()).toBeVisible()
    // Opening again must not bring back an older state either. The other window goes first, since
    // its view dates from before the last save.
    for (const window of [other, app]) await window.open(id)
    for (const part of [theirs, ours]) expect(await saved(page, id)).toContain(part)
  })
}

test('a window that lies open writes nothing, whatever is done in others', async ({ app, page, context }) => {
  test.slow()
  const other = new App(await context.newPage())
  for (const [id, { meanwhile, theirs }] of Object.entries(WORK)) {
    await app.open(id)
    const leave = () => page.evaluate(() => dispatchEvent(new Event('blur')))
    // Whatever is still waiting to be saved should go out now, before the writes are counted.
    await leave()
    // The handle refers to the live array in the page, so `jsonValue` later reads the keys added
    // since. The replaced `setItem` belongs to this page alone: what the other window writes is
    // not recorded, though it reaches the same storage.
    const written = await page.evaluateHandle(() => {
      const keys: string[] = []
      const { setItem } = Storage.prototype
      Storage.prototype.setItem = function (key, text) {
        keys.push(key)
        setItem.call(this, key, text)
      }
      return keys
    })
    await other.open(id)
    await turnTo(other)
    await meanwhile(other)
    await expect.poll(() => saved(page, id)).toContain(theirs)
    // Leaving is a moment at which an app may save, so it is tried once more now that the record
    // has changed.
    await leave()
    expect(await written.jsonValue(), id).toEqual([])
  }
})

// `multivar` stands here twice, and its label in the title keeps the two test names apart, as
// Playwright demands. Rows without a label use the first visible input.
for (const [id, answer, label = ''] of [
  ['numtheory', 'Compuesto'],
  ['finance', '−2740.99'],
  ['ode', 'Escribe una ecuación diferencial'],
  ['calculus', 'Rango'],
  ['multivar', 'Comprobación numérica', 'z ='],
  ['multivar', 'No es cuadrada', 'Funciones separadas por ;'],
] as const) {
  test(`${id} ${label}: Enter answers what stands in the field, whatever another window has saved meanwhile`, async ({
    app,
    page,
    context,
  }) => {
    const other = new App(await context.newPage())
    const field = (of: App) =>
      (label ? of.screen.getByLabel(label, { exact: true }) : of.screen.locator('input:visible')).first()
    const write = async (window: App, text: string) => {
      await field(window).fill(text)
      // A section further down saves only what it is asked.
      if (!label) await expect.poll(() => saved(page, id)).toContain(`"${text}"`)
    }
    for (const window of [app, other]) await window.open(id)
    await turnTo(app)
    await write(app, '91')
    // A window that is driven by a test always takes itself for the one in use.
    await page.evaluate(() => Object.assign(document, { hasFocus: () => false }))
    await turnTo(other)
    await write(other, '77')
    await press(other, 'Enter')
    // The record now says 77 while the first window still shows 91. Enter there has to answer 91
    // and save it in place of the 77.
    await expect.poll(() => saved(page, id)).toContain('"77"')
    await turnTo(app)
    await page.evaluate(() => Object.assign(document, { hasFocus: () => true }))
    await press(app, 'Enter')
    await expect.poll(() => saved(page, id)).toContain('"91"')
    await expect(field(app)).toHaveValue('91')
    expect(await saved(page, id)).not.toContain('"77"')
    await expect(app.screen.getByText(answer).first()).toBeVisible()
  })
}

// Each pair holds what is filled in and a part of the record that proves it was saved.
for (const [id, tab, theirs, ours] of [
  ['graphs', 'Datos', ['B X', '"X"'], ['P Q', '"Q"']],
  ['matrices', 'Expresión', ['C := [4, 99; 2, 3]', '"99"'], ['C := [7, 1; 8, 9]', '"7"']],
  ['geometry', 'Pick', ['0, 0; 9, 0; 9, 8; 0, 8', '[9,8]'], ['0, 0; 4, 0; 4, 3', '[4,3]']],
] as const) {
  test(`${id}: what is given as a whole takes in nothing that another window has given meanwhile`, async ({
    app,
    page,
    context,
  }) => {
    const other = new App(await context.newPage())
    const field = (of: App) => of.screen.locator('input:visible, textarea:visible').first()
    // In a list, Enter begins the next line.
    const list = (of: App) => of.screen.getByRole('button', { name: 'Aplicar lista' })
    const give = (of: App) => (id === 'graphs' ? list(of).click() : of.press('enter'))
    for (const window of [app, other]) {
      await window.open(id)
      await window.tab(tab)
    }
    await turnTo(app)
    // This is filled in but not yet given, so the other window's save falls between the writing
    // and the giving.
    await field(app).fill(ours[0])
    await turnTo(other)
    await field(other).fill(theirs[0])
    await give(other)
    await expect.poll(() => saved(page, id)).toContain(theirs[1])
    await turnTo(app)
    await give(app)
    await expect.poll(() => saved(page, id)).toContain(ours[1])
    // Here the later one wins as a whole; a mixture of both would be a list or matrix that nobody
    // has entered.
    expect(await saved(page, id)).not.toContain(theirs[1])
  })
}

for (const [id, tab, label] of [
  ['matrices', 'Editor', 'A fila 1 columna 1'],
  ['trig', 'Círculo', 'Valor de θ'],
  ['graph3d', '', 'Nuevo objeto 3D'],
] as const) {
  test(`${id}: whoever looks at another window in the middle of a number goes on with it`, async ({
    app,
  }) => {
    await app.open(id)
    if (tab) await app.tab(tab)
    const field = app.screen.getByLabel(label, { exact: true })
    await field.click()
    // Selects the old content so that the 1 replaces it. After the look elsewhere nothing may be
    // selected or reset: the 5 has to follow the 1, or the field would not hold 15.
    await press(app, 'Control+a')
    await type(app, '1')
    await lookElsewhere(field)
    await type(app, '5')
    await expect(field).toHaveValue('15')
  })
}

test('graph3d: an object that was written before a look at another window is there when its field is left', async ({
  app,
}) => {
  await app.open('graph3d')
  const field = app.screen.getByLabel('Nuevo objeto 3D')
  await field.click()
  // Browsers tell of a text once, which is then: of one that a program has written, this one tells no second time.
  await field.evaluate((field: HTMLInputElement) => Object.assign(field, { value: 'z = x^2' }))
  await lookElsewhere(field)
  await press(app, 'Tab')
  await expect(app.screen.getByRole('button', { name: 'z = x^2', exact: true })).toBeVisible()
})

test('with a full storage neither of two windows loses an answer, nor says that it is saved', async ({
  app,
  page,
  context,
}) => {
  const other = new App(await context.newPage())
  for (const window of [app, other]) await window.open('calculator')
  // The titles are sorted as strings, hence 10 before 2 in the lists below. The order on the
  // screen is not checked.
  const answers = (of: App) =>
    of.page.locator('.calc-res').evaluateAll((all) => all.map((el) => (el as HTMLElement).title).sort())
  await page.evaluate(() => {
    // Fills the storage by halves, from 4,194,304 characters down to 1. A size that does not fit
    // throws and is passed over, and smaller ones fill what is left. `filler 0` is the largest,
    // and its removal later makes room again.
    for (let size = 2 ** 22, n = 0; size >= 1; size /= 2) {
      try {
        localStorage.setItem(`filler ${n++}`, 'x'.repeat(size))
      } catch {}
    }
  })
  for (const [window, lines] of [
    [app, '1+1\n2+2\n'],
    [other, '3+3\n4+4\n'],
    [app, '5+5\n'],
  ] as const) {
    await turnTo(window)
    await type(window, lines)
    await expect(window.page.getByText('SIN GUARDAR')).toBeVisible()
  }
  // While nothing can be saved, each window shows its own answers and knows nothing of the
  // other's.
  await expect.poll(() => answers(app)).toEqual(['10', '2', '4'])
  await expect.poll(() => answers(other)).toEqual(['6', '8'])
  await page.evaluate(() => localStorage.removeItem('filler 0'))
  // The first window has two turns, because what the other one saves in its turn is not yet there
  // in the first.
  for (const window of [app, other, app]) {
    await turnTo(window)
    await window.page.evaluate(() => dispatchEvent(new Event('blur')))
  }
  for (const window of [app, other]) {
    await expect.poll(() => answers(window)).toEqual(['10', '2', '4', '6', '8'])
    await expect(window.page.getByText('SIN GUARDAR')).toBeHidden()
  }
})

test('a new window begins with an empty line, and the half-written one goes on in its own', async ({
  app,
  page,
  context,
}) => {
  const line = ({ screen }: App) => screen.locator('math-field').filter({ visible: true })
  await app.open('calculator')
  await line(app).focus()
  await page.keyboard.type('120+3', { delay: 60 })
  // `sessionStorage` belongs to a single tab, unlike `localStorage`, so the draft is not seen by
  // the second window.
  const drafts = () => page.evaluate(() => sessionStorage.getItem('tavelo-drafts'))
  await expect.poll(drafts).toContain('120+3')
  const other = new App(await context.newPage())
  await other.open('calculator')
  await expect(line(other)).toHaveJSProperty('value', '')
  // Opening the app anew in the same tab must bring the draft back. Enter then answers 120+3 =
  // 123, and the draft has to go.
  await app.open('calculator')
  await expect(line(app)).toHaveJSProperty('value', '120+3')
  await line(app).press('End')
  await press(app, 'Enter')
  await expect.poll(() => saved(page, 'calculator')).toContain('"123"')
  expect(await drafts()).not.toContain('120')
})

test('what was selected to be typed over still is, after news of another window', async ({
  app,
  page,
  context,
}) => {
  const other = new App(await context.newPage())
  for (const window of [app, other]) await window.open('matrices')
  const cell = ({ screen }: App, name: string) => screen.getByLabel(name, { exact: true })
  await turnTo(app)
  await cell(app, 'A fila 2 columna 1').click()
  await turnTo(other)
  await cell(other, 'A fila 1 columna 1').click()
  await type(other, '5\n')
  await expect.poll(() => saved(page, 'matrices')).toContain('[["5"')
  await turnTo(app)
  // Sent by hand, as a driven page may not get this event when it is brought to the front.
  await page.evaluate(() => dispatchEvent(new Event('focus')))
  await expect(cell(app, 'A fila 1 columna 1')).toHaveValue('5')
  // The 5 above shows that the news has come in. The typed 77 must still replace the whole old
  // value; with the selection lost, it would be added to it.
  await type(app, '77\n')
  await expect(cell(app, 'A fila 2 columna 1')).toHaveValue('77')
})

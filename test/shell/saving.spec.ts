/*
 * Follows a user's work through several windows, reloads, slow downloads, and a storage that is
 * full, emptied or damaged. `answers` reads what a window shows and `stored` what localStorage
 * holds, so a test can tell the two apart. Pages of one browser context share that storage, which
 * is how a second window changes the records of the first. Calling `app.open` again for the same
 * app serves as loading the page anew, often on purpose with the caret still in a field.
 */
import type { Page } from '@playwright/test'
import { App, expect, test } from '../app.ts'

const answers = (page: Page) =>
  page.locator('.calc-res').evaluateAll((all) => all.map((el) => (el as HTMLElement).title))
const stored = (page: Page, key: string) => page.evaluate((key) => localStorage.getItem(`tavelo:${key}`), key)

/**
 * Waits for the last result only, so earlier lines may stand above it. The keys continue whatever
 * is already in the field.
 */
async function compute(app: App, keys: string, answer: string) {
  await app.press(`${keys} enter`)
  await expect(app.page.locator('.calc-res').last()).toHaveAttribute('title', answer)
}

test('two windows show each other’s answers, and neither loses a line that is being written', async ({
  app,
  page,
  context,
}) => {
  const other = new App(await context.newPage())
  const field = (of: App) => of.screen.locator('math-field')
  for (const window of [app, other]) {
    await window.open('calculator')
    await expect(field(window)).toBeFocused()
  }
  // Counted only once both windows are open, so the 0 at the end shows that the answers came
  // across without a reload.
  let loads = 0
  page.on('load', () => loads++)
  await compute(app, '1 + 1', '2')
  await expect.poll(() => answers(other.page)).toEqual(['2'])
  // Left without enter: this line must outlast the arrival of 4 and 6 from the other window. The
  // later `+ 1` completes it to 7 · 5 + 1 = 36.
  await app.press('7 * 5')
  for (const sum of ['2 + 2', '3 + 3']) await other.press(`${sum} enter`)
  await expect.poll(() => answers(page)).toEqual(['2', '4', '6'])
  await other.page.locator('.dev-tools button').first().click()
  await page.mouse.move(400, 300)
  await expect(field(app)).toHaveJSProperty('value', '7\\times5')
  await compute(app, '+ 1', '36')
  await expect.poll(() => answers(other.page)).toEqual(['2', '4', '6', '36'])
  expect(loads).toBe(0)
})

test('an app is found as it was left in another window', async ({ app, page, context }) => {
  const other = new App(await context.newPage())
  for (const window of [app, other]) await window.open('sheet')
  const enter = async (window: App, keys: string) => {
    await window.press(`${keys} enter`)
    // Playwright lets each page believe it has the focus, so going over to the other window has to
    // be announced by hand.
    await window.page.evaluate(() => dispatchEvent(new Event('blur')))
  }
  await enter(app, '1 1')
  await page.mouse.move(0, 0)
  await other.page.mouse.move(400, 300)
  await expect(other.screen).toContainText('11')
  // Without this step 22 could replace 11 in the same cell, and the end of the test needs both.
  await other.press('down')
  await enter(other, '2 2')
  await page.mouse.move(400, 300)
  for (const number of ['11', '22']) await expect(app.screen).toContainText(number)
})

test('a line given to the notebook before its engine has started is there after a reload, and once it was deleted', async ({
  app,
  page,
}) => {
  // A handler that neither answers nor continues leaves the request hanging, so the engine cannot
  // start and the line stays unfinished.
  await page.route('**/python/**', () => {})
  await app.open('cas')
  await expect(app.screen.locator('math-field')).toBeFocused()
  await app.press('2 + 3 enter')
  await expect(page.locator('.nb-entry')).toHaveCount(1)
  await app.open('cas')
  // Two ways to undo a deletion, each after its own deletion. The top of the second round checks
  // the first way, the line after the loop checks the second.
  for (const takeBack of [() => app.press('shift esc'), () => page.keyboard.press('Control+z')]) {
    await expect(page.locator('.nb-entry')).toContainText('no terminó')
    await app.screen.getByRole('button', { name: 'Borrar línea' }).first().click()
    await expect(page.locator('.nb-entry')).toHaveCount(0)
    await takeBack()
  }
  await expect(page.locator('.nb-entry')).toHaveCount(1)
})

test('as long as something is unsaved, the status bar says so', async ({ app, page }) => {
  await app.open('calculator')
  await page.evaluate(() => {
    // Fills the storage from 4,194,304 characters downwards, halving each time; what no longer
    // fits throws and is passed over. `n++` has run by then, so `filler 0` is the name of the
    // largest piece.
    for (let size = 2 ** 22, n = 0; size >= 1; size /= 2) {
      try {
        localStorage.setItem(`filler ${n++}`, 'x'.repeat(size))
      } catch {}
    }
  })
  await compute(app, '1 + 1', '2')
  await expect(page.locator('.toast')).toContainText('Exporta')
  const [notice, angle] = await Promise.all(
    ['.toast', '.sb-angle'].map((el) => page.locator(el).boundingBox()),
  )
  // The notice has to begin below the lower edge of the angle display, so that it does not cover
  // it.
  expect(notice!.y).toBeGreaterThan(angle!.y + angle!.height)
  await app.switchTo('units')
  await expect(page.getByText('SIN GUARDAR')).toBeVisible()
  // Makes room again, but the mark is expected to go only after the next computation. The reload
  // then shows 2 as well, which was computed while the storage was full.
  await page.evaluate(() => localStorage.removeItem('filler 0'))
  await app.switchTo('calculator')
  await compute(app, '2 + 2', '4')
  await expect(page.getByText('SIN GUARDAR')).toBeHidden()
  await app.open('calculator')
  await expect.poll(() => answers(page)).toEqual(['2', '4'])
})

test('what is open survives a storage that is emptied, unless the user erases it', async ({
  app,
  page,
  context,
}) => {
  await app.open('calculator')
  await compute(app, '1 + 1', '2')
  const other = await context.newPage()
  await other.goto('/')
  // The browser reports this to the other windows of the same origin, not to the one that clears.
  // The first window must then write its record back.
  await other.evaluate(() => localStorage.clear())
  await expect.poll(() => stored(page, 'calculator')).toContain('"ans":"2"')
  expect(await answers(page)).toEqual(['2'])
  await app.switchTo('taylor')
  const centre = app.screen.getByLabel('Centro a', { exact: true })
  await centre.click()
  // An unfinished value with the caret in it: after the erasing it must not be written back as the
  // page unloads, hence the 0 at the end.
  await page.keyboard.type('pi/')

  await other.getByRole('button', { name: 'Ajustes' }).first().click()
  await other.getByRole('button', { name: 'Borrar todos los datos…' }).click()
  // The click is made in one window and the load happens in the other, so the wait must begin
  // before the click.
  await Promise.all([
    page.waitForEvent('load'),
    other.getByRole('button', { name: 'Sí, borrar todo' }).click(),
  ])
  await app.switchTo('calculator')
  expect(await answers(page)).toEqual([])
  await app.switchTo('taylor')
  await expect(centre).toHaveValue('0')
})

/** Keeps a part of the program from arriving until the result is called. */
async function holdBack(page: Page, files: RegExp) {
  // Listening starts before the page is opened, so the request cannot slip by unnoticed.
  const asked = page.waitForRequest(files)
  let arrive = () => {}
  const arrived = new Promise<void>((resolve) => {
    arrive = resolve
  })
  await page.route(files, (route) => arrived.then(() => route.continue()))
  // Lets go only after the file has been asked for; otherwise the keys might have met a program
  // that was not held back at all.
  return () => asked.then(arrive)
}

test('keys pressed while an app loads are not lost', async ({ app, page }) => {
  const arrive = await holdBack(page, /assets\/katex.*\.js/)
  await page.goto('/')
  await page.locator('[role=option][data-id="calculator"]').click()
  await app.press('1 2 +')
  // Order counts as much as the keys: 12+ gets a 3 in front, and after End another 3 behind, which
  // makes 312+3 = 315.
  for (const key of ['Home', '3', 'End']) await page.keyboard.press(key)
  await arrive()
  await compute(app, '3', '315')
})

test('keys pressed while a tab or a panel loads wait for it', async ({ app, page }) => {
  const formula = app.screen.locator('math-field')
  const arriveTab = await holdBack(page, /assets\/calc-.*\.js/)
  await app.open('complex')
  await app.press('lpar 3 + 4 rpar /')
  await page.keyboard.type('2i')
  await arriveTab()
  await expect(formula).toHaveJSProperty('value', '(3+4)\\div2i')

  const arrivePanel = await holdBack(page, /assets\/panel-.*\.js/)
  await app.press('shift menu')
  await app.press('7')
  // The 7 from the keypad and the typed letters must both reach the search field in order, and the
  // formula below must stay as it was.
  await page.keyboard.type('grafos')
  await arrivePanel()
  await expect(page.getByRole('combobox', { name: 'Buscar función' })).toHaveValue('7grafos')
  await expect(formula).toHaveJSProperty('value', '(3+4)\\div2i')
})

test('a formula or a value is kept when the page is loaded anew with the caret in it', async ({
  app,
  page,
}) => {
  for (const [id, tab] of [
    ['numerical', 'Raíces'],
    ['optim', 'No lineal'],
    ['trig', 'Ecuaciones'],
    ['taylor', 'Taylor'],
    ['graph2d', ''],
    ['complex', 'Calcular'],
  ] as const) {
    await app.open(id)
    if (tab) await app.tab(tab)
    const field = app.screen.locator('input, math-field').filter({ visible: true }).first()
    await field.click()
    await page.keyboard.press('Control+a')
    await page.keyboard.type('3')
    // Neither enter nor a click elsewhere comes before this, so a field that saves only when it is
    // left would lose the 3.
    await app.open(id)
    await expect(field).toHaveJSProperty('value', '3')
  }
})

test('the new line of a graph goes on behind its last sign when the page is loaded anew', async ({
  app,
  page,
}) => {
  for (const [id, label] of [
    ['graph2d', 'Nueva expresión'],
    ['graph3d', 'Nuevo objeto 3D'],
  ] as const) {
    await app.open(id)
    const field = app.screen.getByLabel(label)
    await field.click()
    await page.keyboard.type('x^2+')
    await app.open(id)
    await expect(field).toHaveValue('x^2+')
    // Typed without a click: the focus must have come back, with the caret at the end. At the
    // start it would give 7x^2+.
    await page.keyboard.type('7')
    await expect(field).toHaveValue('x^2+7')
  }
})

test('a text that is no value yet, a cell and a block go on when the page is loaded anew', async ({
  app,
  page,
}) => {
  for (const [id, label, text] of [
    ['taylor', 'Centro a', 'pi/'],
    ['fourier', 'Valor de N', '2+'],
  ] as const) {
    await app.open(id)
    const field = app.screen.getByLabel(label, { exact: true })
    await field.click()
    await page.keyboard.press('Control+a')
    await page.keyboard.type(text)
    await app.open(id)
    await expect(field).toHaveValue(text)
    await page.keyboard.type('2')
    await expect(field).toHaveValue(`${text}2`)
  }
  // No field is clicked here; the keys go to whatever has the focus after opening. The `\n` is
  // typed as Enter, and no second one confirms the +7.
  for (const [id, text, part] of [
    ['stats', '7', '"L1":[7]'],
    ['algorithms', '\n+7', 'S := 0+7'],
  ] as const) {
    await app.open(id)
    await page.keyboard.type(text)
    await app.open(id)
    expect(await stored(page, id)).toContain(part)
  }
})

test('several lines are kept as they are typed, also when the page is loaded anew with the caret in them', async ({
  app,
  page,
}) => {
  for (const [id, tab] of [
    ['matrices', 'Sistemas'],
    ['numerical', 'Sistemas'],
    ['optim', 'Transporte'],
  ] as const) {
    await app.open(id)
    await app.tab(tab)
    const lines = app.screen.locator('textarea').filter({ visible: true }).first()
    await lines.click()
    // The second row is one number short, and has to be kept as it stands rather than put in order
    // or refused.
    await page.keyboard.type('1 2\n3')
    await app.open(id)
    await expect(lines).toHaveValue('1 2\n3')
  }
})

test('a record that cannot be read is announced', async ({ app, page }) => {
  await app.save('calculator', 'half a record')
  await app.open('calculator')
  await expect(page.locator('.toast')).toContainText('dañados')
})

/** Copies of a record, each with one of its values, at any depth, missing or of another kind. */
function damaged(sound: unknown): unknown[] {
  // Plain values and null have no parts to damage, which ends the recursion.
  if (typeof sound !== 'object' || sound === null) return []
  // Four bad values per key, then the damaged copies of the value itself, each put back into a
  // fresh clone: `{a: {b: 1}}` gives 4 + 4 = 8. An object whose `toString` is 1 throws as soon as
  // it is turned into text.
  return Object.entries(sound).flatMap(([key, value]) =>
    [undefined, null, 7, { toString: 1 }, ...damaged(value)].map((bad) =>
      Object.assign(structuredClone(sound), { [key]: bad }),
    ),
  )
}

for (const { id, list, rows, lines, names } of [
  {
    id: 'calculator',
    list: 'history',
    rows: '.calc-entry',
    lines: ['a:=3', '2m+3m'],
    names: { vars: { a: null } },
  },
  {
    id: 'cas',
    list: 'entries',
    rows: '.nb-entry',
    lines: ['f(x):=x^2'],
    names: { definitions: [{ name: 7 }] },
  },
]) {
  test(`no damaged entry locks ${id}, and the sound ones stay`, async ({ app, page }) => {
    await app.open(id)
    await expect(app.screen.locator('math-field')).toBeFocused()
    for (const [at, line] of lines.entries()) {
      await page.keyboard.type(`${line}\n`)
      await expect(page.locator(rows)).toHaveCount(at + 1)
    }
    // The texts are compared after the reload, so they may be read only when nothing is still
    // being computed.
    await expect(page.locator('.busy')).toHaveCount(0)
    const before = await page.locator(rows).allTextContents()
    await page.reload()
    const record = JSON.parse((await stored(page, id))!)
    for (const sound of record[list]) {
      // The new id is set last and replaces a damaged one, so the copies stay distinct from each
      // other and from the sound entries.
      const broken = damaged(sound).map((entry, at) => ({ ...(entry as object), id: `broken ${at}` }))
      // The sound entries come last, so the last row must read as before if they survived. `names`
      // also spoils the stored names beside the list.
      await app.save(id, { ...record, ...names, [list]: [...broken, null, ...record[list]] })
      await app.open(id)
      await expect(page.locator(rows).last()).toHaveText(before.at(-1)!)
      await app.press('2 + 2 enter')
      await expect(page.locator(rows).last()).toContainText('4')
    }
  })
}

import type { Page } from '@playwright/test'
import { App, expect, test } from '../app.ts'

const answers = (page: Page) =>
  page.locator('.calc-res').evaluateAll((all) => all.map((el) => (el as HTMLElement).title))
const stored = (page: Page, key: string) => page.evaluate((key) => localStorage.getItem(`tavelo:${key}`), key)

async function compute(app: App, keys: string, answer: string) {
  await app.press(`${keys} enter`)
  await expect(app.page.locator('.calc-res').last()).toHaveAttribute('title', answer)
}

test('two tabs keep each other’s work', async ({ app, page, context }) => {
  const isSaved = (answer: string) =>
    expect.poll(() => stored(page, 'calculator')).toContain(`"ans":"${answer}"`)
  await app.open('calculator')
  await compute(app, '1 + 1', '2')
  await isSaved('2')
  const other = new App(await context.newPage())
  await other.open('calculator')
  await compute(other, '2 + 2', '4')
  await isSaved('4')

  await Promise.all([page.waitForEvent('load'), page.mouse.move(400, 300)])
  await expect.poll(() => answers(page)).toEqual(['2', '4'])
  await compute(app, '3 + 3', '6')
  await isSaved('6')
  await other.open('calculator')
  await expect.poll(() => answers(other.page)).toEqual(['2', '4', '6'])
})

test('a full storage is said once, and the work is saved when there is room again', async ({ app, page }) => {
  await app.open('calculator')
  await page.evaluate(() => {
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
  expect(notice!.y).toBeGreaterThan(angle!.y + angle!.height)
  await page.evaluate(() => localStorage.removeItem('filler 0'))
  await compute(app, '2 + 2', '4')
  await app.open('calculator')
  await expect.poll(() => answers(page)).toEqual(['2', '4'])
})

test('keys pressed while an app loads are not lost', async ({ app, page }) => {
  let arrive = () => {}
  const arrived = new Promise<void>((resolve) => {
    arrive = resolve
  })
  await page.route(/assets\/katex.*\.js/, (route) => arrived.then(() => route.continue()))
  await page.goto('/')
  await page.locator('[role=option][data-id="calculator"]').click()
  await app.press('1 2 +')
  arrive()
  await compute(app, '3', '15')
})

test('a record that cannot be read is announced', async ({ app, page }) => {
  await app.save('calculator', 'half a record')
  await app.open('calculator')
  await expect(page.locator('.toast')).toContainText('dañados')
})

/** Copies of a record, each with one of its values, at any depth, missing or of another kind. */
function damaged(sound: unknown): unknown[] {
  if (typeof sound !== 'object' || sound === null) return []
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
    await expect(page.locator('.busy')).toHaveCount(0)
    const before = await page.locator(rows).allTextContents()
    await page.reload()
    const record = JSON.parse((await stored(page, id))!)
    for (const sound of record[list]) {
      const broken = damaged(sound).map((entry, at) => ({ ...(entry as object), id: `broken ${at}` }))
      await app.save(id, { ...record, ...names, [list]: [...broken, null, ...record[list]] })
      await app.open(id)
      await expect(page.locator(rows).last()).toHaveText(before.at(-1)!)
      await app.press('2 + 2 enter')
      await expect(page.locator(rows).last()).toContainText('4')
    }
  })
}

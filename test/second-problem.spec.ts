// The second problem in a form is answered as if it were the first. What is left in the fields was typed for another one.
import { DESKTOP, expect, test } from './app.ts'

test.use(DESKTOP)

type Problem = [fields: Record<string, string>, answer: string]

/** Both answers begin with the optional values that count. */
const FORMS: [app: string, tab: string, first: Problem, second: Problem][] = [
  [
    'numerical',
    'Raíces',
    [{ 'f(x) =': 'x^2 - 2', "f'(x) =": '2x' }, "Con f'(x) = 2x.Raíz aproximada1.4142135623731"],
    [{ 'f(x) =': 'x^3 - 7' }, 'Raíz aproximada1.91293118277239'],
  ],
]

for (const [id, tab, ...problems] of FORMS) {
  test(`${id}, ${tab}`, async ({ app }) => {
    await app.open(id)
    await app.tab(tab)
    const answer = app.screen.locator('[aria-live], .tg-out').filter({ visible: true })
    for (const [fields, text] of problems) {
      for (const [name, value] of Object.entries(fields)) {
        const field = app.screen.getByLabel(name, { exact: true }).filter({ visible: true })
        if (await field.evaluate((el) => el.localName === 'select')) await field.selectOption(value)
        else await field.fill(value)
      }
      await app.page.keyboard.press('Enter')
      await expect
        .poll(async () => (await answer.allTextContents()).some((shown) => shown.trim().startsWith(text)))
        .toBe(true)
    }
  })
}

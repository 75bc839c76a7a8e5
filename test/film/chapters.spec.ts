// FILM=03-calculator npm test -- test/film/chapters.spec.ts tries only the chapters whose file has that in its name.

import type { WorkedStep } from '../../src/video/kit/device/presses.ts'
import { type App, expect, test } from '../app.ts'
import { type FilmLab, openFilmLab } from './lab.ts'

const chosen = (name: string) => name.includes(process.env.FILM ?? '')
let lab: FilmLab

test.describe.configure({ mode: 'default', timeout: 600_000 })
test.beforeAll(async () => {
  lab = await openFilmLab()
})
test.afterAll(() => lab.close())

test('every chapter is a sound picture of its instant alone', async () => {
  const names = (await lab.ask('chapters')).filter(chosen)
  expect(names).not.toEqual([])
  for (const name of names) expect.soft(await lab.ask('faults', name), name).toEqual([])
})

test('the keys that a lesson presses give the lines that it shows', async ({ app, page }) => {
  const lastFormulas = async () => (await app.screen.locator('.katex annotation').allTextContents()).map(bare)
  for (const [name, session] of (await lab.ask('typed')).filter(([name]) => chosen(name))) {
    await app.open(session.app)
    await expect(app.screen.locator('math-field').first()).toBeFocused()
    for (const { keys, text, input, result, steps } of session.lines) {
      for (const key of keys.split(' ').filter(Boolean))
        await (key === 'pc' ? page.keyboard.type(':=') : app.press(key))
      if (text) await page.keyboard.type(text)
      const shown = [input, result].flatMap((tex) => (tex ? bare(tex) : []))
      if (shown.length)
        await expect
          .poll(async () => (await lastFormulas()).slice(-shown.length), `${name}: ${keys}`)
          .toEqual(shown)
      if (steps) await expectSteps(app, steps)
    }
    // The next lesson begins with an empty history. The page saves as it is left, so it is left first.
    await page.goto('/icon.svg')
    await page.evaluate(() => localStorage.clear())
  }
})

/** Opens the steps of the last answer, compares them and folds them away. */
async function expectSteps({ screen }: App, steps: readonly WorkedStep[]) {
  await screen.getByText(`Ver pasos (${steps.length})`).last().click()
  const list = screen.getByRole('list', { name: 'Pasos' })
  await expect(list.locator('h4')).toHaveText(steps.map(([title]) => title))
  const formulas = await list.locator('.katex annotation').allTextContents()
  // The film may pass over a link of a chain of equalities.
  for (const [i, [title, tex]] of steps.entries())
    for (const side of bare(tex).split('=')) expect.soft(bare(formulas[i]!), title).toContain(side)
  await screen.getByText('Ocultar pasos').click()
}

/** A formula without what only spaces, sizes or groups it. */
function bare(tex: string): string {
  return tex
    .replace(/\\\\(\[\d+pt\])?|&|\\quad/g, '')
    .replace(/\\(left|right|nobreak|allowbreak|mathrm|text|operatorname|displaystyle)\b|\\[,;:! ]/g, '')
    .replace(/\\[dt]frac/g, '\\frac')
    .replace(/\\coloneqq?/g, ':=')
    .replace(/[\s{}~]/g, '')
}

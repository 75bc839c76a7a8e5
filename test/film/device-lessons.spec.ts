/*
 * Holds the closing lessons against the app. One test compares the program of the film with the
 * gallery and its Python translation, without a page; the other repeats the touches of the lessons
 * in the calculator and the CAS and reads the last visible formula.
 */
import { exampleToProgram, galleryExamples } from '../../src/apps/algorithms/examples/gallery.ts'
import { toPython } from '../../src/apps/algorithms/python/script.ts'
import { SUM } from '../../src/video/lessons/10-closing/programs.ts'
import { expect, test } from '../app.ts'

test('the algorithm of the film is one of the gallery, translated as the app does', () => {
  const example = galleryExamples.find(({ titulo }) => titulo === SUM.title)!
  // Only the words are trimmed, not the indentation: a block at depth 1 without text keeps its two
  // spaces in front and loses the one behind.
  const blocks = SUM.blocks.map(({ word, text, depth }) => '  '.repeat(depth) + `${word} ${text}`.trim())
  expect(example.codigo.trim().split('\n')).toEqual(blocks)
  const { prog, prueba } = exampleToProgram(example)
  const lines = toPython(prog, { prueba }).code.split('\n')
  // Comments and blank lines of the script don't count, nor do the blank lines of the film.
  expect(lines.filter((line) => line && !line.startsWith('#'))).toEqual(SUM.python.filter(Boolean))
})

test('what the lessons on the device do by touch gives what they show', async ({ app, page }) => {
  const result = app.screen.locator('.katex').filter({ visible: true }).last().locator('annotation')
  const type = async (keys: string) => {
    // An app just opened may not have its field ready, so the keys wait until it has the focus.
    await expect(app.screen.locator('math-field').filter({ visible: true }).first()).toBeFocused()
    for (const key of keys.split(' ')) await app.press(key)
  }
  await app.open('calculator')
  await type('shift alpha')
  const panel = page.getByRole('region', { name: 'Súper teclado' })
  await panel.getByRole('searchbox').fill('cosh')
  await panel.getByRole('button', { name: 'coseno hiperbólico', exact: true }).click()
  await panel.getByRole('button', { name: 'Cerrar' }).click()
  await type('1 enter')
  await expect(result).toHaveText(/ 1\.54308063482$/)

  await page.getByText('DEG', { exact: true }).first().click()
  await type('sin 9 0 enter')
  // The sine of 90 is 1 in degrees but 0.894 in radians. The space in the pattern keeps a number
  // that merely ends in 1 from passing.
  await expect(result).toHaveText(/ 1$/)
  await app.switchTo('cas')
  // DEG is not touched again here: the same 1 shows that the CAS reckons in degrees, too.
  await type('sin 9 0 enter')
  await expect(result).toHaveText(/(^| )1$/, { timeout: 60_000 })
})

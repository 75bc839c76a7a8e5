// Data as a spreadsheet gives them, in the two apps that take tables: in, read the other way, and out again.
import { DESKTOP, expect, test } from './app.ts'

// The test itself fills and reads the clipboard, which the browser must permit.
test.use({ ...DESKTOP, permissions: ['clipboard-read', 'clipboard-write'] })

for (const id of ['sheet', 'stats']) {
  test(`${id}: pasted numbers keep their value on the way to a Spanish spreadsheet`, async ({
    app,
    page,
  }) => {
    // Saved before either app opens, and under the sheet's name for both.
    await app.save('sheet', { sheet: { decimalComma: true } })
    await app.open(id)
    const paste = async (text: string) => {
      await page.evaluate((text) => navigator.clipboard.writeText(text), text)
      await page.keyboard.press('ControlOrMeta+v')
    }
    // The clipboard is emptied first, so a poll cannot succeed with an earlier copy.
    const copied = async () => {
      await page.evaluate(() => navigator.clipboard.writeText(''))
      await page.keyboard.press('ControlOrMeta+a')
      await page.keyboard.press('ControlOrMeta+c')
      return page.evaluate(() => navigator.clipboard.readText())
    }

    await paste('Importe\tPeso\n1.250 €\t7,5\nNP\t\n12,50 €\t0,125')
    // A list holds numbers only.
    const absent = id === 'sheet' ? 'NP' : ''
    // The point in 1.250 € groups thousands, so it gives 1250; 12,50 € gives 12,5 with its comma
    // kept.
    await expect.poll(copied).toBe(`Importe\tPeso\n1250\t7,5\n${absent}\t\n12,5\t0,125`)

    // Without a currency sign 1.250 is ambiguous: it is first read as 1.25, and the button turns
    // both rows into thousands.
    await page.keyboard.press('ControlOrMeta+z')
    await paste('1.250\n1.300')
    await expect(app.screen.getByText('«1.250» se lee como 1.25')).toBeVisible()
    await app.screen.getByRole('button', { name: 'Son miles' }).click()
    await expect.poll(copied).toBe('1250\n1300')
  })
}

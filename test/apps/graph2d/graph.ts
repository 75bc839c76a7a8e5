import { type App, expect } from '../../app.ts'

/** The 2D graphs, as their user handles them. */
export function graphOf({ screen, page }: App) {
  const canvas = screen.locator('.g2d-canvas')
  const entry = screen.getByLabel('Nueva expresión')
  const settled = () => expect(canvas).toHaveAttribute('aria-busy', 'false')
  return {
    canvas,
    entry,
    settled,
    status: screen.locator('.g2d-status'),
    lines: screen.locator('.graph-source'),

    async add(...lines: string[]) {
      for (const line of lines) {
        // On a phone a field takes nothing for a moment after the focus, so that no keyboard opens.
        await entry.focus()
        await expect(entry).toBeEditable()
        await entry.fill(line)
        await entry.press('Enter')
      }
    },

    async menu(...labels: string[]) {
      await screen.getByRole('button', { name: /^Menú/ }).click()
      for (const label of labels)
        await screen.getByRole('menuitem').filter({ hasText: label }).first().click()
    },

    /** Where a point of the standard view lies on the page. */
    async at(x: number, y: number): Promise<[number, number]> {
      const box = (await canvas.boundingBox())!
      return [box.x + box.width * (0.5 + x / 20), box.y + box.height / 2 - (box.width * y) / 20]
    },

    /** x mín, x máx, y mín and y máx, as the dialog tells them once the view has come to rest. */
    async ranges(): Promise<number[]> {
      await page.evaluate(
        () => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done))),
      )
      await settled()
      await screen.getByRole('button', { name: /^Rangos de los ejes/ }).click()
      const texts = await screen
        .locator('.g2d-bounds input')
        .evaluateAll((all) => all.map((one) => (one as HTMLInputElement).value))
      await screen.getByRole('button', { name: 'Cancelar' }).click()
      return texts.map((text) => Number(text.replace('−', '-')))
    },
  }
}

import { type App, expect } from '../../app.ts'

/** The open tab of the geometry app, as its user handles it. */
export function sheetOf(app: App) {
  const pane = app.screen.getByRole('tabpanel').filter({ visible: true })
  const field = (name: string) => pane.getByRole('textbox', { name, exact: true })
  return {
    pane,
    field,
    big: pane.locator('.tg-big'),
    exact: pane.locator('.tg-cas'),
    faults: pane.locator('[role=alert], .katex-error'),
    settled: () => expect(pane.locator('.tg-busy')).toHaveCount(0, { timeout: 90_000 }),
    /** Picks entries of the menu by their numbers, on the keypad. */
    choose: (...numbers: number[]) => app.press(`menu ${numbers.join(' ')}`),
    async enter(values: Record<string, string>) {
      for (const [name, text] of Object.entries(values)) await field(name).fill(text)
      await app.page.keyboard.press('Enter')
    },
  }
}

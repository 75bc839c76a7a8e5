import { type App, expect } from '../../app.ts'

/** The calculus lab as its user handles it. */
export function labOf({ screen }: App) {
  const pane = screen.getByRole('tabpanel').filter({ visible: true })
  const chooser = pane.getByRole('combobox', { name: 'Herramienta' })
  const settled = () => expect(pane.locator('.busy')).toHaveCount(0, { timeout: 90_000 })
  const field = (name: string) => pane.getByRole('textbox', { name, exact: true })
  return {
    pane,
    chooser,
    field,
    settled,
    live: pane.locator('.calc-live'),
    examples: pane.locator('.tg-examples .chip'),
    toolIds: () =>
      chooser.locator('option').evaluateAll((all) => all.map((one) => one.getAttribute('value')!)),
    /** The LaTeX of the result. */
    result: pane.locator('.result:not(.calc-live) annotation'),
    /** Fills fields by their names, computes, and waits for the answer. */
    async compute(values: Record<string, string>) {
      for (const [name, text] of Object.entries(values)) await field(name).fill(text)
      await pane.locator('.btn.primary').click()
      await settled()
    },
  }
}

import { type App, expect } from '../../app.ts'

/** The Python app as its user sees it. */
export function programOf({ screen, page }: App) {
  const editor = screen.getByRole('textbox', { name: 'Editor de código Python' })
  const output = screen.getByRole('log')
  return {
    editor,
    output,
    stop: screen.getByRole('button', { name: 'Detener' }),
    lines: () => editor.locator('.cm-line').allTextContents(),
    selected: () => page.evaluate(() => String(getSelection())),
    /** Python is slow to start on a busy machine. */
    says: (text: string | RegExp) => expect(output).toContainText(text),
    async write(code: string) {
      // Without leaving the editor: 10 ms after that it closes its suggestions, on a busy machine those for the next text.
      if (await editor.isHidden()) await screen.getByRole('tab', { name: 'Código' }).click()
      await editor.focus()
      await page.keyboard.press('Control+a')
      await page.keyboard.insertText(code)
    },
    /** In an emptied console. */
    async run(code?: string) {
      if (code) await this.write(code)
      await screen.locator('[aria-label="Limpiar consola"]').dispatchEvent('click')
      await page.keyboard.press('F5')
    },
  }
}

export const withCode = (code: string) => ({
  files: [{ id: 'a', name: 'a.py', code, updated: 1 }],
  currentId: 'a',
})

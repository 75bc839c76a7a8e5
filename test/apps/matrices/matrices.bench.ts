import type { BrowserContext } from '@playwright/test'
import { App } from '../../app.ts'

const HILBERT = Array.from({ length: 10 }, (_, i) => Array.from({ length: 10 }, (_, j) => `1/${i + j + 1}`))

/** Milliseconds from a tap on a tab to the frame that shows its answer for the Hilbert matrix of order 10. */
const answerOf = (tab: string, fields: object) => async (context: BrowserContext) => {
  const app = new App(await context.newPage())
  await app.save('matrices', { mats: { A: { cells: HILBERT } }, ...fields })
  await app.open('matrices')
  await app.screen.locator('.katex').waitFor()
  await app.page.locator('[data-status="ready"]').waitFor()
  return app.screen.getByRole('tab', { name: tab }).evaluate(async (button: HTMLElement) => {
    const began = performance.now()
    button.click()
    await new Promise((shown) => requestAnimationFrame(() => setTimeout(shown)))
    return performance.now() - began
  })
}

export default {
  'Hilbert 10×10: inverse (under 200 ms)': answerOf('Operaciones', { ops: { op: 'inv' } }),
  'Hilbert 10×10: eigenvalues (under 200 ms)': answerOf('Autovalores', {}),
  'Hilbert 10×10: SVD (under 200 ms)': answerOf('Descomposiciones', { decomp: { op: 'svd' } }),
  'Hilbert 10×10: first steps of Gauss-Jordan (under 100 ms)': answerOf('Eliminación', {}),
}

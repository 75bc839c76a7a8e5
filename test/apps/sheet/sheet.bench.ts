/*
 * Measures how long the sheet app is busy with one key press in a large book. The book is built as
 * plain cell texts and saved before the app opens, and the keys are then sent and timed inside the
 * page, so that the traffic between test and browser is not counted.
 */
import type { BrowserContext } from '@playwright/test'
import { addressOf } from '../../../src/apps/sheet/language/address.ts'
import { App } from '../../app.ts'

/** A column of readings and ten columns of formulas, all of which depend on A1. */
function book(reading: (row: number) => string) {
  const cells: Record<string, string> = {}
  for (let r = 0; r < 1000; r++) {
    cells[addressOf(0, r)] = reading(r)
    // The mean takes the whole column, so one changed reading reaches all thousand rows. From
    // there each row is a chain: C1 is =ABS(B1)/3, D1 is =C1*2+$A$1, and so on to K1.
    cells[addressOf(1, r)] = `=A${r + 1}-PROMEDIO(A:A)`
    for (let c = 2; c <= 10; c++) {
      const left = addressOf(c - 1, r)
      cells[addressOf(c, r)] = c % 2 ? `=${left}*2+$A$1` : `=ABS(${left})/3`
    }
  }
  return { book: { sheets: [{ name: 'Hoja1', cells }] } }
}

/** The median of the time that a key takes, with the styles and the layout after it. */
const timeKey =
  (key: 'Enter' | 'ArrowDown', reading: (row: number) => string) => async (context: BrowserContext) => {
    const app = new App(await context.newPage())
    await app.save('sheet', book(reading))
    await app.open('sheet')
    return app.screen.getByRole('grid').evaluate(async (grid, key) => {
      const press = (key: string) =>
        document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
      const times: number[] = []
      for (let i = 0; i < 21; i++) {
        if (key === 'Enter') {
          press('F2')
          const input = document.activeElement as HTMLInputElement
          // A leading 1 makes 10.125 of 0.125, so Enter has a changed value to work through.
          input.value = `1${input.value}`
        }
        // Lets the frame of the last key pass, so that its work is not counted with this one.
        await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
        const began = performance.now()
        press(key)
        // Asking for a box forces the pending styles and layout to be done within the timed span.
        grid.getBoundingClientRect()
        times.push(performance.now() - began)
      }
      return times.sort((a, b) => a - b)[10]!
    }, key)
  }

const number = (row: number) => `${row / 8}`

export default {
  'an edit in a book of 10 000 formulas (aim: 50 ms)': timeKey('Enter', number),
  'the same over 1000 measures with uncertainties': timeKey('Enter', (row) => `${row / 8} ± 0.1 m`),
  'a cursor move in that book (aim: 16 ms)': timeKey('ArrowDown', number),
}

/*
 * Times single keys in the algorithm editor. Each case stores the same program, opens it, presses
 * one keypad key to set the starting state, then sends its keydown nine times within the page.
 */
import type { BrowserContext } from '@playwright/test'
import { App } from '../../app.ts'

const line = (n: number) => ({ t: 'linea', txt: `x${n % 20} := sqrt(${n})/(k + 1) + k^2` })
/**
 * Each n gives five blocks: a line, a loop, and inside it a line and a condition that holds one
 * more line; 40 × 5 = 200.
 */
const cuerpo = Array.from({ length: 40 }, (_, n) => [
  line(n),
  { t: 'para', cuerpo: [line(n), { t: 'si', ramas: [{ txt: 'k > 2', cuerpo: [line(n)] }] }] },
]).flat()

/** The median time of a real keyboard's key in a program of 200 blocks, with the styles and the layout after it. */
const timeKeys =
  (before: string, key: { key: string; shiftKey?: boolean }) => async (context: BrowserContext) => {
    const app = new App(await context.newPage())
    await app.save('algorithms', { programs: [{ prog: { nombre: 'p', cuerpo } }] })
    await app.open('algorithms')
    await app.press(before)
    return app.screen.getByRole('tree').evaluate(async (tree, key) => {
      const times: number[] = []
      for (let n = 0; n < 9; n++) {
        // A timeout set in a frame callback runs after that frame, so what the last key left to
        // draw is not timed with the next.
        await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
        const began = performance.now()
        tree.dispatchEvent(new KeyboardEvent('keydown', { ...key, bubbles: true, cancelable: true }))
        // Asking for the box forces pending styles and layout to be worked out before the clock is
        // read.
        tree.getBoundingClientRect()
        times.push(performance.now() - began)
      }
      return times.sort((a, b) => a - b)[4]!
    }, key)
  }

export default {
  'moving the selection among 200 blocks (aim: 16 ms)': timeKeys('down', { key: 'ArrowDown' }),
  'moving a block there': timeKeys('esc', { key: 'ArrowDown', shiftKey: true }),
  'a character in one of its formulas': timeKeys('ok', { key: '1' }),
  'a new line, opened for writing': timeKeys('ok', { key: 'Enter' }),
}

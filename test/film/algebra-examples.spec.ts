/*
 * Holds the numbers that the algebra and calculus lessons show against those that the apps
 * compute: Newton's iterates and the Gibbs overshoot of a square wave.
 */
import { expect, test } from '@playwright/test'
import { newtonIterate } from '../../src/apps/calculus/tabs/derivatives/methods.ts'
import { gibbsOvershoot } from '../../src/apps/fourier/harmonics/coefficients.ts'
import { presetPieces } from '../../src/apps/fourier/harmonics/presets.ts'
import { analyseSignal } from '../../src/apps/fourier/harmonics/signal.ts'
import * as shown from '../../src/video/lessons/06-algebra-calculus/examples.ts'

test('the iterates and the overshoots are those of the apps', () => {
  // Value and slope come as a pair: at 1.5 they are −1.125 and 3.75, so the next iterate is 1.8.
  const { rows } = newtonIterate((x) => [x ** 3 - 3 * x, 3 * x * x - 3], 1.5, shown.NEWTON.length)
  expect(shown.NEWTON).toEqual(rows.map(({ x }) => Number(x.toPrecision(12))))
  const { c, f, jumps } = analyseSignal({ pieces: presetPieces('square', 'pi'), L: 'pi', kind: 'full' })
  for (const N of [9, 19])
    expect(shown.gibbsPeak(N).percent).toBe(gibbsOvershoot(c, f, jumps[0]!, N).toFixed(2))
})

/*
 * Times the Fourier app where it has most to do: changing the signal, finding closed forms, and
 * the longest discrete transform. Two of the timers run inside the page itself, so traffic between
 * the test and the browser is not counted.
 */
import type { BrowserContext } from '@playwright/test'
import { PRESET_IDS, presetPieces } from '../../../src/apps/fourier/harmonics/presets.ts'
import { timeSlowest } from '../../algebra.ts'
import { App } from '../../app.ts'

/** 65 535 samples filled ×16: three transforms of 2²¹ points. */
const timeLongest = (what: 'whole' | 'pause') => async (context: BrowserContext) => {
  const app = new App(await context.newPage())
  await app.save('fourier', { tab: 'dft', d: { pad: 16, window: 'hann' } })
  await app.open('fourier')
  return app.screen.getByLabel('Número de muestras N').evaluate(async (field: HTMLInputElement, what) => {
    const began = performance.now()
    let [last, pause] = [began, 0]
    field.value = '65535'
    field.dispatchEvent(new Event('change'))
    // The loop relies on the busy mark being there as soon as the event returns. Each turn yields
    // once, so a long gap between two turns means that the page was blocked; the first gap
    // includes the event's own handlers.
    while (document.querySelector('.tg-busy')) {
      await new Promise((resolve) => setTimeout(resolve))
      pause = Math.max(pause, performance.now() - last)
      last = performance.now()
    }
    return what === 'whole' ? last - began : pause
  }, what)
}

async function timeSignalChange(context: BrowserContext) {
  const app = new App(await context.newPage())
  await app.save('fourier', { f: { N: 100 } })
  await app.open('fourier')
  return app.screen.getByRole('combobox', { name: 'Señal' }).evaluate((select: HTMLSelectElement) => {
    const times = [...select.options].map(({ value }) => {
      const began = performance.now()
      // Handlers run before dispatchEvent returns, so the time covers their synchronous work but
      // no later painting.
      Object.assign(select, { value }).dispatchEvent(new Event('change'))
      return performance.now() - began
    })
    return Math.max(...times)
  })
}

export default {
  'the slowest change of signal, 100 harmonics (aim: 50 ms)': timeSignalChange,
  'the slowest closed form of a ready signal (aim: 3 s)': timeSlowest(
    PRESET_IDS.map((id) => ({ op: 'fourier_coeffs', pieces: presetPieces(id, 'pi'), L: 'pi', kind: 'full' })),
  ),
  'the longest DFT': timeLongest('whole'),
  'the longest pause of the page during it (aim: 50 ms)': timeLongest('pause'),
}

import { expect, test, vi } from 'vitest'
import { record } from '../../../kit/frames/schema.ts'
import { paintWithLabels } from '../../../kit/plot/labels/painting.ts'
import type { ThemeColors } from '../../../kit/plot/theme-colors.ts'
import { Viewport } from '../../../kit/plot/viewport.ts'
import { drawCaptions } from '../kit/painters/captions.ts'
import type { Sheet } from '../kit/painters/lines.ts'
import { drawSpectroscope } from './dif/bench/spectroscope.ts'
import { FIELDS as DIFFRACTION } from './dif/settings.ts'
import { momentOf, planPass } from './doppler/pass.ts'
import { drawScene } from './doppler/scene.ts'
import { FIELDS as DOPPLER } from './doppler/settings.ts'
import { drawPhasorDiagram } from './rlc/phasors.ts'
import { type AcRun, buildRlcScenario } from './rlc/scenario.ts'
import { FIELDS as RLC } from './rlc/settings.ts'
import { startRun } from './spring/run.ts'
import { drawScene as drawSpring, sceneBounds } from './spring/scene.ts'
import { FIELDS as SPRING } from './spring/settings.ts'

/** What a scene writes on a canvas of this size, in its order, with the left end of each text. */
function written([width, height]: [number, number], draw: (sheet: Sheet) => void, view: object = {}) {
  const texts: { text: string; x: number; y: number }[] = []
  const gradient = { addColorStop() {} }
  // A name not set on the target reads as a function that returns the dummy gradient, so drawing
  // calls do nothing. Assignments reach the target and read back as written. `globalAlpha` needs a
  // real number here, or arithmetic on it would meet a function.
  const canvas = new Proxy({ globalAlpha: 1 } as Record<string, unknown>, {
    get: (known, name: string) => known[name] ?? (() => gradient),
  })
  canvas.canvas = { clientWidth: width, clientHeight: height }
  canvas.getTransform = () => ({ a: 1, d: 1, e: 0, f: 0 })
  canvas.measureText = (text: string) => ({ width: 6 * text.length })
  canvas.fillText = (text: string, x: number, y: number) => texts.push({ text, x, y })
  const ctx = canvas as unknown as CanvasRenderingContext2D
  const series = Array.from({ length: 6 }, () => '#000')
  // Any colour a painter asks for falls back to black; `textScale` and `series` are given because
  // they are not single colours.
  const colors = new Proxy({ textScale: 1, series } as unknown as ThemeColors, {
    get: (known, name) => Reflect.get(known, name) ?? '#000',
  })
  const vp = new Viewport({ width, height, ...view })
  vi.stubGlobal('Path2D', class {})
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => ({}) }) })
  paintWithLabels(ctx, colors, vp, () => draw({ ctx, vp, colors, labels: true }))
  vi.unstubAllGlobals()
  return texts
}

const defaults = <Fields extends Parameters<typeof record>[0]>(fields: Fields) => record(fields).defaults()

test('the index of a voltage stands at its V, however the phasors have turned', () => {
  const run = buildRlcScenario({ ...defaults(RLC), fuente: 'ac' }) as AcRun
  for (let k = 0; k < 24; k++) {
    const texts = written([311, 204], (sheet) => drawPhasorDiagram(sheet, run, (k * run.W) / 24), {
      sx: 82,
      sy: 82,
    })
    for (const part of ['R', 'L', 'C']) {
      // The V and its index are separate texts, written one right after the other, so the letter
      // is the entry just before the index.
      const at = texts.findIndex(({ text }) => text === part)
      const [letter, index] = [texts[at - 1]!, texts[at]!]
      expect(letter.text).toBe('V')
      expect(Math.hypot(index.x - letter.x, index.y - letter.y)).toBeLessThan(10)
    }
  }
})

test.each([320, 600])('with %d lines in a millimetre, the orders are named in their order', (lpmm) => {
  const state = { ...defaults(DIFFRACTION), mode: 'spectro', src: 'Hg', lpmm } as const
  const texts = written([748, 267], (sheet) => {
    // `say` only collects the captions; `drawCaptions` writes them once the spectroscope is drawn.
    const captions: Parameters<typeof drawCaptions>[1][number][] = []
    const say = (
      text: string,
      at: readonly [number, number],
      color = '',
      align: CanvasTextAlign = 'center',
    ) => captions.push({ text, at, color, align, size: 11 })
    const palette = new Proxy({}, { get: () => '#000' })
    drawSpectroscope({ ...sheet, palette, state, light: '#000', say } as never)
    drawCaptions(sheet, captions, 34)
  })
  // Around the grating, from the top.
  const angleOf = ({ x, y }: (typeof texts)[0]) => Math.atan2(y - 4 - 0.5 * 267, x + 18 - 0.42 * 748)
  // The y axis points down, so a rising angle runs from the top, past the right, to the bottom.
  // Adding 18 to x reaches the middle of a six-character text such as 'm = −1', which is 36 wide.
  const orders = texts
    .filter(({ text }) => text.startsWith('m = '))
    .toSorted((a, b) => angleOf(a) - angleOf(b))
  expect(orders.map(({ text }) => text.slice(4))).toEqual(['3', '2', '1', '−1', '−2', '−3'])
})

test('the name of the source’s velocity stands on nobody', () => {
  const state = defaults(DOPPLER)
  const scene = planPass(state)
  // Makes the 134 pixels of width span 30 times `lam`.
  const scale = 134 / (30 * scene.lam)
  for (let k = 0; k < 40; k++) {
    const moment = momentOf(scene, state, (k * scene.tEnd) / 40)
    const texts = written([134, 212], (sheet) => drawScene(sheet, scene, moment, state, true), {
      sx: scale,
      sy: scale,
    })
    const name = texts.find(({ text }) => text === 'vₛ')
    // `lam` cancels out against the scale: with `dL` at 3 the point lies 3 · 134 / 30 = 13.4
    // pixels above the centre, at y = 92.6.
    const [x, y] = [67, 106 - state.dL * scene.lam * scale]
    // The name is 12 wide, so adding 6 gives its middle. It may be near the point on one axis but
    // not on both, and a moment without the name passes.
    if (name) expect(Math.abs(name.x + 6 - x) > 8 || Math.abs(name.y - 4 - y) > 8, `${k}`).toBe(true)
  }
})

test('the force on a hanging mass is named over its arrow, not on the spring', () => {
  const run = startRun({ ...defaults(SPRING), mode: 'vertical' })
  const vp = new Viewport({ width: 713, height: 295 })
  vp.fit(...sceneBounds(run), 0.1)
  // One scale for both axes, the smaller of the two, so that the fitted bounds still fit.
  vp.sx = vp.sy = Math.min(vp.sx, vp.sy)
  const texts = written([713, 295], (sheet) => drawSpring(sheet, run, true), { ...vp })
  const name = texts.find(({ text }) => text === 'Fₑ')!
  // Two characters are 12 wide, so this is the right end of the name, which must stop 4 pixels
  // short of the screen position of x = 0.
  expect(name.x + 12).toBeLessThan(vp.toScreenX(0) - 4)
})

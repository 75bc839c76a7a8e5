import { expect, test } from 'vitest'
import { traceInterferenceLines } from '../../../../domain/physics/waves/interference.ts'
import { record } from '../../../../kit/frames/schema.ts'
import { layOutLabels } from './labels.ts'
import { toCanvas } from './marks.ts'
import { startRun } from './run.ts'
import { FIELDS, moveSource, sanitizeRippleState, separation, setSeparation, TANK } from './settings.ts'
import { describeProbe, fringeTable } from './texts.ts'
import type { TankFace } from './water.ts'

const stateOf = (saved: object) => record(FIELDS).restore(saved)

test.each([true, false])('the screen converges on the theory; coherent: %s', (coh) => {
  let seed = 1
  const run = startRun(stateOf({ coh, fase: 1 }), () => {
    seed = (seed * 16807) % 2147483647
    return seed / 2147483647
  })
  for (let step = 0; step < 240 * 120; step++) run.step(1 / 240)
  const { measured, theory } = run.readScreen()
  expect(Math.max(...measured.map((value, row) => Math.abs(value - theory[row]!)))).toBeLessThan(0.04)
  expect(Math.max(...measured) - Math.min(...measured) > 0.5).toBe(coh)
})

test('a saved state is repaired, and the sources stay apart and in the tank', () => {
  const state = stateOf({ lam: 10, fase: -Math.PI / 2, f1: [50, 0], f2: [60, 0.3] })
  sanitizeRippleState(state)
  expect(state).toMatchObject({ lam: 6, fase: 1.5 * Math.PI, f1: [5, -3.5], f2: [5, 3.5] })
  expect(moveSource(state, 'f1', [5, 3.3])).toEqual({})
  expect(separation(setSeparation({ f1: [4, -1], f2: [6, 1] }, 22))).toBeCloseTo(8.8 * Math.SQRT2)
})

test('with a lead the reading keeps its sign and order 0 has an error', () => {
  const state = stateOf({ fase: Math.PI })
  expect(describeProbe(state, [5, -1.5]).paths).toMatch(/r₁ − r₂ = −3.00 cm.*= −1.00\)/)
  const errorOfZero = (saved: object) => fringeTable(stateOf(saved)).rows.find(([m]) => m === '0')![3]
  expect([errorOfZero({}), errorOfZero({ fase: Math.PI })]).toEqual(['—', expect.stringContaining('%')])
})

test.each([
  { f1: [5, -3.5], f2: [5, 11] },
  { f1: [5, -11], f2: [5, 11] },
  { f1: [30.5, 11], f2: [30.5, 11.4] },
])('on a phone no label covers a source or another label, wherever the probe is: %o', (sources) => {
  const state = stateOf(sources)
  const face = {
    vp: { width: 320, height: 192 },
    ctx: { save() {}, restore() {}, measureText: (text: string) => ({ width: 6 * text.length }) },
    colors: {},
    palette: {},
  } as unknown as TankFace
  const labelsWith = layOutLabels(face, state, traceInterferenceLines(state, TANK))
  const marks = [state.f1, state.f2].map((source) => toCanvas(face.vp, source))
  for (let k = 0; k < 81; k++) {
    const labels = labelsWith([4 * (k % 9), 3 * Math.floor(k / 9) - 12])
    const clashes = labels.filter(
      (a) =>
        marks.some(([x, y]) => x > a.x && x < a.x + a.width && y > a.y && y < a.y + a.height) ||
        labels.some(
          (b) =>
            a !== b &&
            a.x < b.x + b.width &&
            b.x < a.x + a.width &&
            a.y < b.y + b.height &&
            b.y < a.y + a.height,
        ),
    )
    expect(clashes).toEqual([])
    expect(labels.map(({ text }) => text).join()).toMatch(/^F₁,F₂,λ 2.*Δr/)
  }
})

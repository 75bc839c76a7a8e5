/*
 * Checks the tank without a browser: the gathered screen against the theory, the repair and
 * movement of the sources, the signs of the readings with a lead, and the placing of labels on a
 * small canvas. States are built from partial saved objects, so each case names just the fields
 * that matter to it.
 */
import { expect, test } from 'vitest'
import { traceInterferenceLines } from '../../../../domain/physics/waves/interference.ts'
import { record } from '../../../../kit/frames/schema.ts'
import { writeOnWater } from './labels.ts'
import { toCanvas } from './marks.ts'
import { startRun } from './run.ts'
import { FIELDS, moveSource, sanitizeRippleState, separation, setSeparation, TANK } from './settings.ts'
import { describeProbe, fringeTable } from './texts.ts'
import type { TankFace } from './water.ts'

const stateOf = (saved: object) => record(FIELDS).restore(saved)

test.each([true, false])('the screen converges on the theory; coherent: %s', (coh) => {
  // A small seeded generator replaces Math.random, so that the jumps of phase are the same in each
  // run.
  let seed = 1
  const run = startRun(stateOf({ coh, fase: 1 }), () => {
    seed = (seed * 16807) % 2147483647
    return seed / 2147483647
  })
  // 28800 steps of 1/240 s are 120 s of tank time, far past the 2.5 s in which the screen fills.
  for (let step = 0; step < 240 * 120; step++) run.step(1 / 240)
  const { measured, theory } = run.readScreen()
  expect(Math.max(...measured.map((value, row) => Math.abs(value - theory[row]!)))).toBeLessThan(0.04)
  // The contrast must pass 0.5 exactly when the sources are coherent, so flat fringes fail one
  // case and lasting ones the other.
  expect(Math.max(...measured) - Math.min(...measured) > 0.5).toBe(coh)
})

test('a saved state is repaired, and the sources stay apart and in the tank', () => {
  // Clamping takes the sources to (30.5, 0) and (30.5, 0.3). Being 0.3 cm apart is too close, so
  // both return to their defaults.
  const state = stateOf({ lam: 10, fase: -Math.PI / 2, f1: [50, 0], f2: [60, 0.3] })
  sanitizeRippleState(state)
  expect(state).toMatchObject({ lam: 6, fase: 1.5 * Math.PI, f1: [5, -3.5], f2: [5, 3.5] })
  expect(moveSource(state, 'f1', [5, 3.3])).toEqual({})
  // The middle is (5, 0) and the left limit 0.6 leaves 4.4 cm on x. On a diagonal that allows a
  // half separation of 4.4√2, well under the 11 wanted.
  expect(separation(setSeparation({ f1: [4, -1], f2: [6, 1] }, 22))).toBeCloseTo(8.8 * Math.SQRT2)
})

test('with a lead the reading keeps its sign and order 0 has an error', () => {
  const state = stateOf({ fase: Math.PI })
  // Here r₁ = 2 and r₂ = 5, so Δr/λ = −1.5, and the half turn of lead adds 0.5 to give −1.00.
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
  const lines = traceInterferenceLines(state, TANK)
  const sheet = { width: 320, height: 192 }
  for (let k = 0; k < 81; k++) {
    const plates: [x: number, y: number, width: number, height: number][] = []
    const written = new Set<string>()
    const nothing = () => {}
    const ctx = {
      ...{ save: nothing, restore: nothing, beginPath: nothing, fill: nothing, stroke: nothing },
      ...{ moveTo: nothing, lineTo: nothing, setLineDash: nothing, strokeText: nothing, globalAlpha: 1 },
      // Text has a made-up width of 6 pixels a character, enough for the placing to work without
      // fonts.
      measureText: (text: string) => ({ width: 6 * text.length }),
      roundRect: (...plate: (typeof plates)[0]) => plates.push(plate),
      fillText: (text: string) => written.add(text),
    }
    const face = {
      ctx,
      vp: sheet,
      labels: true,
      colors: { textScale: 1 },
      palette: {},
    } as unknown as TankFace
    // The 81 probes form a grid of 9 by 9: x from 0 to 32 in steps of 4, y from −12 to 12 in steps
    // of 3.
    writeOnWater(face, state, lines, [4 * (k % 9), 3 * Math.floor(k / 9) - 12])
    const marks = [state.f1, state.f2].map((source) => toCanvas(sheet, source))
    // A plate clashes if it holds the centre of a source or overlaps another plate. Edges that
    // just touch do not count.
    const clashes = plates.filter(
      ([x, y, width, height], at) =>
        marks.some(([px, py]) => px > x && px < x + width && py > y && py < y + height) ||
        plates.some(
          (other, i) =>
            i !== at &&
            x < other[0] + other[2] &&
            other[0] < x + width &&
            y < other[1] + other[3] &&
            other[1] < y + height,
        ),
    )
    expect(clashes).toEqual([])
    expect([...written].join()).toMatch(/Δr.*F₁,F₂/)
  }
})

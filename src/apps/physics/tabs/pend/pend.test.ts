/*
 * Runs both pendulums without a screen and compares them with known physics: exact periods,
 * conserved energy, normal modes and chaotic growth. Each test releases a swing from altered
 * defaults, advances it through run and reads the same Swing interface that the tab uses.
 */
import { expect, test } from 'vitest'
import * as saved from '../../../../kit/frames/schema.ts'
import { releaseDouble } from './double.ts'
import { EXAMPLES, FIELDS, type Settings } from './settings.ts'
import { releaseSimple } from './simple.ts'
import { angleBetween, PIVOT, type Swing } from './swing.ts'

const settingsWith = (changes: Partial<Settings>) => ({ ...saved.record(FIELDS).defaults(), ...changes })

/**
 * Advances the given swing from where it stands, so a run of 1 s followed by one of 7 s ends at 8
 * s. Rows that are false are dropped, and the no-break space before the unit becomes a plain one
 * to match the expected text.
 */
function run(swing: Swing, seconds: number, look?: () => void): Record<string, string> {
  for (let i = 0; i < 240 * seconds; i++) {
    swing.step(1 / 240)
    look?.()
  }
  return Object.fromEntries(
    swing.readouts().flatMap((row) => (row ? [[row[0], row[1].replace('\u00A0', ' ')]] : [])),
  )
}

// From −179° two full swings take 15.65 s, so 17 s suffice. From 90° the tension peaks at 3mg =
// 29.43 N.
test.each([
  [90, '2,3678 s', '29,43 N'],
  [-179, '7,8258 s', '49,05 N'],
])('from %d° the measured period is the exact one', (th0, T, tension) => {
  expect(run(releaseSimple(settingsWith({ th0 })), 17)).toMatchObject({
    'Periodo T₀ (ángulo pequeño)': '2,0061 s',
    'Periodo exacto T': T,
    'Periodo medido': T,
    'Tensión máxima': tension,
  })
})

// A value above 0 means more than one radian apart, from a start of 1.75e-4.
test('the double pendulum follows its equations, and its twin leaves it', () => {
  const swing = releaseDouble(settingsWith(EXAMPLES.Caos))
  expect(run(swing, 1)).toMatchObject({ 'Ángulo θ₁': '−16,82°', 'Ángulo θ₂': '−53,71°' })
  let widest = -Infinity
  run(swing, 7, () => {
    widest = Math.max(widest, swing.charted()[0]!)
  })
  expect(widest).toBeGreaterThan(0)
})

test.each([
  { m1: 0.5, m2: 5, L1: 0.3, L2: 0.3, th1: 179, th2: 180 },
  { m1: 0.5, m2: 5, L1: 0.3, L2: 2, th1: 170, th2: -175 },
  { m1: 0.5, m2: 5, L1: 2, L2: 0.3, th1: 178, th2: 150 },
  { m1: 0.1, m2: 10, L1: 30, L2: 1, th1: 170, th2: -175 },
])('the energy drifts by under 0.1 %% in a minute: %o', { timeout: 30_000 }, (extreme) => {
  // Energies come as kinetic, then potential; at release the second is the total.
  const swing = releaseDouble(settingsWith({ ...extreme, g: 25 }))
  const [, E0] = swing.energies()
  run(swing, 60)
  const [K, U] = swing.energies()
  expect(Math.abs((K + U) / E0 - 1)).toBeLessThan(0.001)
})

// The modes are exact for tiny angles alone, hence the margin of 2.5° at amplitudes of 12° and
// 17°.
test.each([
  ['Modo en fase', Math.SQRT2],
  ['Modo en contrafase', -Math.SQRT2],
] as const)('%s keeps its shape', (name, ratio) => {
  const swing = releaseDouble(settingsWith(EXAMPLES[name]))
  run(swing, 10, () => {
    const [upper, lower] = swing.bobs()
    expect(Math.abs(angleBetween(upper!, lower!) - ratio * angleBetween(PIVOT, upper!))).toBeLessThan(2.5)
  })
})

// An angle near ±180° puts the lower bob right above the upper one.
test('in the somersault, the lower bob soon goes over the upper', () => {
  const swing = releaseDouble(settingsWith(EXAMPLES.Voltereta))
  let highest = 0
  run(swing, 2, () => {
    const [upper, lower] = swing.bobs()
    highest = Math.max(highest, Math.abs(angleBetween(upper!, lower!)))
  })
  expect(highest).toBeGreaterThan(177)
})

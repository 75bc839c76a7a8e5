/*
 * Checks the analysis of a wave against the function that the analysis itself returns: key points
 * must lie on it and asymptotes must be where it explodes. Constants and the note about degrees
 * are checked on their own.
 */
import { expect, test } from 'vitest'
import { analyzeSinusoid, type Sinusoid } from './analysis.ts'

function analyse(changes: Partial<Sinusoid>) {
  // Unit sine unless changed. A failure is thrown, which also narrows the result to a successful
  // analysis.
  const analysis = analyzeSinusoid({ f: 'sin', A: 1, B: 1, C: 0, D: 0, ...changes })
  if (!analysis.ok) throw new Error(analysis.error)
  return analysis
}

test.each<Partial<Sinusoid>>([{ A: 3, B: 2, C: 1, D: 1 }, { B: -2 }, { f: 'cos', A: -2, B: -0.5, C: -1 }])(
  'the key points of %o lie on the curve, in order, and are what they are called',
  (wave) => {
    const { keyPoints, fn, period } = analyse(wave)
    expect(keyPoints[4]!.x - keyPoints[0]!.x).toBeCloseTo(period!, 12)
    for (const { x, y, kind } of keyPoints) {
      expect(fn(x)).toBeCloseTo(y, 12)
      expect([kind === 'mínimo', kind === 'máximo']).toEqual([y < (wave.D ?? 0), y > (wave.D ?? 0)])
    }
  },
)

test.each(['tan', 'cot', 'sec', 'csc'] as const)('the asymptotes of %s are its poles', (f) => {
  // With B = −2 the poles lie π/2 apart, so one turn holds four of them; C = 0.3 keeps them off
  // its ends.
  const { asymptotes, fn } = analyse({ f, B: -2, C: 0.3 })
  expect(asymptotes(0, 2 * Math.PI).map((x) => Math.abs(fn(x)) > 1e12)).toEqual([true, true, true, true])
})

test('with A = 0 it is a constant', () => {
  const flat = analyse({ f: 'sec', A: 0, D: 2 })
  expect([flat.range, flat.asymptotes(-9, 9), analyse({ A: 0 }).keyPoints]).toEqual(['\\{2\\}', [], []])
})

test.each([
  [45, true],
  [Math.PI / 4, false],
  [2, false],
])('whether a shift of %d may be in degrees: %s', (C, isDoubtful) => {
  expect(analyse({ C }).notes.some((note) => note.includes('Si son grados'))).toBe(isDoubtful)
})

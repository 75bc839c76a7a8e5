/*
 * Exercises the study through its own methods, on a fresh default state for each case. The checks
 * cover refused input, the reading of ambiguous numbers, the note about unfilled periods, and what
 * survives a change of signal. Both the state and the study are looked at, since the study writes
 * into the state it was given.
 */
import { expect, test } from 'vitest'
import { fourierSchema } from '../state.ts'
import { createStudy } from './study.ts'

/**
 * `f` is the very object that the study changes. The empty change makes the first analysis,
 * because a new study has no signal.
 */
const studyOf = (fields = {}) => {
  const { f } = fourierSchema.defaults()
  const study = createStudy(Object.assign(f, fields))
  study.change({})
  return { f, study }
}

test('what has no series is refused, and the drawing stays that of the last signal that had one', () => {
  const { study } = studyOf()
  // Kept to compare by identity: a refused change must leave this same object, a successful one
  // puts a new one in its place.
  const drawn = study.signal
  study.change({ preset: 'custom', custom: [{ expr: '1/x^2', a: '-1', b: '1' }] })
  expect(study.problem).toContain('diverge')
  expect(study.signal).toBe(drawn)
  study.change({ preset: 'sawtooth' })
  expect(study.problem).toBe('')
  expect(study.signal).not.toBe(drawn)
})

test('the ends of the pieces and the half-period are read by one another', () => {
  // "1.250" alone could be read in two ways. The comma in "2,5" marks the decimals, so the point
  // groups thousands; below, "0.5" makes the comma in `max` a separator.
  const custom = [{ expr: '2,5', a: '0', b: '1.250' }]
  const { study } = studyOf({ preset: 'custom', custom, L: '1.250' })
  expect(study.signal!.c.L).toBe(1250)
  expect(study.signal!.f(1000)).toBe(2.5)
  expect(study.notes).toEqual([expect.stringContaining('como 1250')])
  study.change({ custom: [{ expr: '0.5', a: '0', b: 'max(10,250)' }], L: '250' })
  expect(study.signal!.f(200)).toBe(0.5)
})

test.each([
  ['full', '-1', '1', 'pi', 'Con L = pi'],
  ['full', '-1', '1', '1', ''],
  ['full', '0', '2pi', 'pi', ''],
  ['sin', '0', '2', 'pi', 'Con L = pi'],
  ['sin', '0', '2', '2', ''],
  ['cos', '-1', '1', '1', 'La serie e'],
])('a %s series of x in [%s, %s) with L = %s tells of what may be another signal’s', (kind, a, b, L, gap) => {
  // A full series needs pieces of total length 2L, the others only L: a length of 2 is short of 2π
  // and of π, but fills L = 2. The cosine case is long enough, yet starts left of 0. Ten
  // characters tell the messages apart.
  const { study } = studyOf({ preset: 'custom', custom: [{ expr: 'x', a, b }], kind, L })
  expect(study.gap.slice(0, 10)).toBe(gap)
})

test('own pieces and the half-period stay as they were written', () => {
  const custom = [{ expr: 'x', a: '0', b: '1' }]
  const { f, study } = studyOf({ preset: 'custom', custom })
  study.typeHalfPeriod('2')
  study.change({ preset: 'square' })
  study.change({ preset: 'custom', kind: 'sin' })
  expect(f).toMatchObject({ L: '2', custom })
  // The length 6 exceeds the period 2L = 4, which shows that the typed half-period is still in
  // force.
  study.change({ kind: 'full', custom: [{ expr: 'x', a: '0', b: '6' }] })
  expect(study.problem).toContain('más de un periodo')
})

// Refused texts leave the half-period at π, the value it had before.
test.each([
  ['1,5', true, 1.5],
  ['pi/2', true, Math.PI / 2],
  ['0', false, Math.PI],
  ['-2', false, Math.PI],
  ['x', false, Math.PI],
])('the half-period %s', (text, isTaken, L) => {
  const { study } = studyOf()
  expect(study.typeHalfPeriod(text)).toBe(isTaken)
  expect(study.signal!.c.L).toBeCloseTo(L, 14)
})

test('the arrows go round the ready signals, and from an own one to the first', () => {
  const { f, study } = studyOf()
  const seen = []
  do {
    seen.push(f.preset)
    study.change({ preset: study.neighbour(1) })
  } while (f.preset !== 'square')
  expect(seen).toHaveLength(8)
  // One step back from the first signal gives index −1, which `at` takes as the last.
  expect(study.neighbour(-1)).toBe(seen.at(-1))
  expect(studyOf({ preset: 'custom' }).study.neighbour(-1)).toBe('square')
})

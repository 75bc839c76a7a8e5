/*
 * Checks the report of each case through one telling fragment of its text, which covers the
 * formulas, the rounding and the Spanish number format together.
 */
import { expect, test } from 'vitest'
import { record } from '../../../../kit/frames/schema.ts'
import { reportOf } from './report.ts'
import { type DiffractionState, FIELDS } from './settings.ts'

/**
 * `d` is 1 µm more than `a`, the least that the tab's own limits allow for slits this wide.
 */
const WIDE = { a: 300, D: 300, d: 301 }

test.each<[Partial<DiffractionState>, string]>([
  [{ ...WIDE, mode: 'single' }, '2y₁ = 6 mm'],
  [{ ...WIDE, mode: 'double' }, 'Δy = 2,99 mm'],
  [{ ...WIDE, mode: 'grating' }, 'N − 1 = 4'],
  [{ ...WIDE, mode: 'rect' }, '6 mm × 22,5 mm'],
  [{ ...WIDE, mode: 'circular' }, 'r₁ = 3,659 mm'],
  [{ ...WIDE, mode: 'rayleigh' }, '73,5 %'],
  [{ ...WIDE, mode: 'rayleigh', sep: 0.5 }, 'no hay valle'],
  [{ mode: 'spectro', src: 'Hg' }, '546,07'],
  [{ mode: 'spectro', src: 'Na', lpmm: 600, Nsp: 600, ms: 1 }, 'No resueltas'],
  [{ mode: 'spectro', src: 'Na', lpmm: 600, Nsp: 600, ms: 2 }, 'Resueltas: m·N = 1200'],
])('%o: the report says %s', (changes, text) => {
  const { headline, rows, notes } = reportOf({ ...record(FIELDS).defaults(), ...changes })
  // Non-breaking spaces become plain ones, so the expected texts can be typed normally.
  expect([headline, rows, notes].join().replaceAll('\u00A0', ' ')).toContain(text)
})

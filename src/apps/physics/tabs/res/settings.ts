/*
 * Declares what the resistor tab saves and the choices that it offers. Tolerances and temperature
 * coefficients come from the colour table itself, so each option has a band to show it.
 */
import {
  type BandCount,
  bandChoices,
  formatTolerance,
} from '../../../../domain/physics/electricity/color-code.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import { named } from '../../kit/fields.ts'
import type { Lab } from '../../kit/lab.ts'

/** What a band can say, ascending, as a list keeps it. */
const bandValues = (role: 'tol' | 'tc', count: BandCount): string[] =>
  bandChoices(role, count)
    .map((color) => color[role]!)
    .sort((a, b) => a - b)
    .map(String)

/**
 * Ids are strings, which the encoder turns back into numbers, so `initial` has to match one
 * exactly: '5', not '5 %'.
 */
const tolerances = (count: BandCount, initial: string) =>
  named(
    bandValues('tol', count).map((tol) => ({
      id: tol,
      name: formatTolerance(Number(tol)) + (tol === '20' ? ' (sin banda)' : ''),
    })),
    initial,
  )

export const FIELDS = {
  n: saved.choice([4, 5, 6]),
  bands: saved.cells('', 6, ['amarillo', 'violeta', 'rojo', 'oro', 'marron', 'marron']),
  value: saved.text('4,7k', 100),
  tol4: tolerances(4, '5'),
  tol5: tolerances(5, '1'),
  tc: named(
    bandValues('tc', 6).map((tc) => ({ id: tc, name: `${tc} ppm/K` })),
    '100',
  ),
  list: saved.text('100; 220; 4,7k', 4000),
  V: '12',
}

export type ResistorsLab = Lab<typeof FIELDS>

import { type BandCount, bandChoices } from '../../../../domain/physics/electricity/color-code.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import type { Lab } from '../../kit/lab.ts'

/** What a band can say, ascending, as a list keeps it. */
export const bandValues = (role: 'tol' | 'tc', count: BandCount): string[] =>
  bandChoices(role, count)
    .map((color) => color[role]!)
    .sort((a, b) => a - b)
    .map(String)

export const FIELDS = {
  n: saved.choice([4, 5, 6]),
  bands: saved.cells('', 6, ['amarillo', 'violeta', 'rojo', 'oro', 'marron', 'marron']),
  value: saved.text('4,7k', 100),
  tol4: saved.choice(bandValues('tol', 4), '5'),
  tol5: saved.choice(bandValues('tol', 5), '1'),
  tc: saved.choice(bandValues('tc', 6), '100'),
  list: saved.text('100; 220; 4,7k', 4000),
  V: saved.text('12', 100),
}

export type ResistorsLab = Lab<typeof FIELDS>

/*
 * Fixes what the Fourier app stores: the open tab, the harmonic series inputs under `f` and the
 * sampled signal's under `d`. The state types are derived from the schema, so a field added there
 * reaches them by itself.
 */
import * as saved from '../../kit/frames/schema.ts'
import { MOST_HARMONICS } from './harmonics/coefficients.ts'
import { PRESET_IDS } from './harmonics/presets.ts'
import { WINDOW_IDS } from './spectrum/windows.ts'

export const MOST_PIECES = 12
export const ZERO_FILLS = [1, 2, 4, 8, 16] as const

/**
 * With fs = 64 and N = 64 the bins are 1 Hz apart, so the default tones at 5 and 12 Hz fall on
 * bins.
 */
export const fourierSchema = saved.record({
  tab: saved.place('serie'),
  f: {
    preset: saved.choice(PRESET_IDS),
    custom: saved.list({ expr: '0', a: '0', b: '1' }, MOST_PIECES),
    L: 'pi',
    kind: saved.choice(['full', 'cos', 'sin']),
    N: saved.whole(7, 1, MOST_HARMONICS),
    showOrig: saved.view(true),
    showHarm: saved.view(false),
    view2: saved.view(saved.choice(['amp', 'phase', 'energy', 'epi'])),
    cas: false,
  },
  d: {
    expr: 'sin(2pi*5t) + 0.5sin(2pi*12t)',
    fs: 64,
    N: saved.whole(64, 0, Infinity),
    window: saved.choice(WINDOW_IDS),
    pad: saved.choice(ZERO_FILLS),
    db: false,
  },
})

export type FourierAppState = saved.StateOf<typeof fourierSchema>
export type FourierSeriesState = FourierAppState['f']

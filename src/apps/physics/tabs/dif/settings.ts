/*
 * Declares the stored fields of the diffraction tab and derives from them the state type, the key
 * of the pattern and the texts for source and exposure. A saved record with a round mode and no D
 * has its a moved to D; other records keep a where it was.
 */
import type { SourceId } from '../../../../domain/physics/diffraction/light.ts'
import { isRound, type Mode, sourceOf } from '../../../../domain/physics/diffraction/setup.ts'
import { formatDecimal } from '../../../../domain/physics/electricity/electric-values.ts'
import * as saved from '../../../../kit/frames/schema.ts'
import { planeStyleSchema } from '../../../../kit/plot/plane-style.ts'
import { clamped } from '../../kit/clamped.ts'
import { named, ranged, type SettingsOf } from '../../kit/fields.ts'

/**
 * Where clamped is given its own pair of bounds, that pair is at least as wide as the one inside
 * ranged: a has 5 to 300 inside and 0.2 to 1e7 outside.
 */
export const FIELDS = {
  mode: named<Mode>({
    single: 'Una rendija',
    young: 'Young',
    double: 'Doble rendija',
    grating: 'Red',
    rect: 'Rectángulo',
    circular: 'Círculo',
    rayleigh: 'Rayleigh',
    spectro: 'Espectrómetro',
  }),
  src: named<SourceId>({ mono: 'Láser', dos: 'Dos λ', blanca: 'Blanca', H: 'H', Na: 'Na', Hg: 'Hg' }),
  nm: clamped(ranged(600, 380, 780, 1)),
  nm2: clamped(ranged(450, 380, 780, 1)),
  a: clamped(ranged(40, 5, 300, 1), 0.2, 1e7),
  b: clamped(ranged(80, 5, 300, 1), 0.2, 1e4),
  D: clamped(ranged(40, 5, 300, 1), 0.2, 1e7),
  d: clamped(ranged(200, 10, 1000, 1), 0.5, 1e4),
  N: clamped(ranged(5, 2, 60, 1), 2, 60, true),
  L: clamped(ranged(1.5, 0.2, 5, 0.1), 0.1, 10),
  expo: clamped(ranged(0, 0, 1.7, 0.05)),
  lpmm: clamped(ranged(600, 100, 1200, 10), 50, 1800),
  Nsp: clamped(ranged(1000, 50, 5000, 10), 20, 20_000, true),
  ms: clamped(ranged(1, 1, 3, 1), 1, 3, true),
  sep: clamped(ranged(1, 0, 2.5, 0.01), 0, 3),
  /** The height of P on Young's screen, in mm. */
  yP: saved.between(0, -1e5, 1e5),
  log: false,
  halo: true,
  marks: true,
  waves: true,
  style: planeStyleSchema,
  lstyle: planeStyleSchema,
}

/** Once, the diameter stood in the place of the slit's width. */
export const withDiameter = ({ a, ...older }: Record<string, unknown>) =>
  'D' in older || !isRound(older as { mode: Mode }) ? { a, ...older } : { ...older, D: a }

export type DiffractionState = SettingsOf<typeof FIELDS>

/** All that the light on the screen depends on. */
export function patternKey({ yP, marks, waves, ms, style, lstyle, ...pattern }: DiffractionState) {
  // Whatever is not picked out by name in the parameter stays in the key. A new field therefore
  // counts as part of the pattern until it is listed there.
  return pattern
}

export function sourceLabel(state: DiffractionState): string {
  const { nm, nm2 } = state
  // This mode is settled before the source is looked at, so the chosen lamp has no effect on its
  // label.
  if (state.mode === 'rayleigh') return `dos estrellas · λ = ${formatDecimal(nm, 6)} nm`
  return {
    mono: `λ = ${formatDecimal(nm, 6)} nm`,
    dos: `λ₁ = ${formatDecimal(nm, 6)} nm · λ₂ = ${formatDecimal(nm2, 6)} nm`,
    blanca: 'luz blanca',
    H: 'lámpara de hidrógeno',
    Na: 'lámpara de sodio',
    Hg: 'lámpara de mercurio',
  }[sourceOf(state)]
}

/**
 * The exposure is stored as a power of ten: 0 gives a gain of 1, 0.3 about 2 and 1.7 about 50.
 */
export const formatGain = (expo: number): string => `×${formatDecimal(10 ** expo, 2)}`

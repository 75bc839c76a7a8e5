import { AIRY_ZERO, airy, gratingFactor, sincSquared } from './factors.ts'
import { LAMPS, type SourceId, type SpectralLine, spectralLine, whiteLight } from './light.ts'

export type Mode = 'single' | 'young' | 'double' | 'grating' | 'rect' | 'circular' | 'rayleigh' | 'spectro'

/** Wavelengths in nm, apertures in µm, L in m. A place on the screen is in mm; for the spectroscope it is θ in degrees. */
export interface DiffractionSetup {
  mode: Mode
  src: SourceId
  nm: number
  nm2: number
  /** Width of a slit or of the rectangle. */
  a: number
  b: number
  /** Diameter of the round opening. */
  D: number
  /** From one slit's middle to the next. */
  d: number
  N: number
  L: number
  /** The spectroscope's lines per mm, its lit slits, and the order that is looked at. */
  lpmm: number
  Nsp: number
  ms: number
  /** Between the two stars, in Rayleigh angles. */
  sep: number
}

type Moded = Pick<DiffractionSetup, 'mode'>
export const isArea = ({ mode }: Moded) => mode === 'rect' || isRound({ mode })
export const isRound = ({ mode }: Moded) => mode === 'circular' || mode === 'rayleigh'
/** What the light goes through is so wide. */
export const openingOf = ({ mode, a, D }: Pick<DiffractionSetup, 'mode' | 'a' | 'D'>) =>
  isRound({ mode }) ? D : a
export const hasSlits = ({ mode }: Moded) => mode === 'young' || mode === 'double' || mode === 'grating'

/** Young's slits and the two stars have the one wavelength `nm`. */
export const offersSources = ({ mode }: Moded) => mode !== 'young' && mode !== 'rayleigh'
export const sourceOf = (setup: DiffractionSetup): SourceId => (offersSources(setup) ? setup.src : 'mono')

export function sourceLines(setup: DiffractionSetup): SpectralLine[] {
  const src = sourceOf(setup)
  if (src === 'mono') return [spectralLine(setup.nm)]
  if (src === 'dos') return [spectralLine(setup.nm), spectralLine(setup.nm2)]
  if (src === 'blanca') return whiteLight(isArea(setup) ? 24 : 56)
  return LAMPS[src].map(([nm, w, label]) => spectralLine(nm, w, label))
}

/** The strongest line; for white light, the middle of what the eye sees. */
export const representativeWavelength = (setup: DiffractionSetup): number =>
  sourceOf(setup) === 'blanca' ? 550 : sourceLines(setup).toSorted((one, other) => other.w - one.w)[0]!.nm

/** The period in nm and the number of slits that interfere. */
export function gratingOf({ mode, d, N, lpmm, Nsp }: DiffractionSetup) {
  if (mode === 'spectro') return { period: 1e6 / lpmm, N: Nsp }
  return { period: 1000 * d, N: mode === 'grating' ? N : hasSlits({ mode }) ? 2 : 1 }
}

export function sineAt({ mode, L }: DiffractionSetup, x: number): number {
  if (mode === 'spectro') return Math.sin((Math.max(-90, Math.min(90, x)) * Math.PI) / 180)
  return x / Math.sqrt(x * x + 1e6 * L * L)
}

/** Where the direction with this sine lands; NaN when there is no such direction. */
export function placeOfSine({ mode, L }: DiffractionSetup, sine: number): number {
  if (!(Math.abs(sine) < 1)) return NaN
  return mode === 'spectro' ? (Math.asin(sine) * 180) / Math.PI : 1000 * L * Math.tan(Math.asin(sine))
}

/** β or φ for each unit of sin θ. */
export const phaseRate = (micrometres: number, nm: number): number => (1000 * Math.PI * micrometres) / nm

/** I/I₀ of one wavelength along the screen's middle line. */
export function lineIntensity(setup: DiffractionSetup, nm: number): (x: number) => number {
  const rate = phaseRate(openingOf(setup), nm)
  const { period, N } = gratingOf(setup)
  const centre = imageCentre(setup)
  const disc = (x: number) => airy(rate * sineAt(setup, x))
  const slits = (sine: number) => gratingFactor((Math.PI * period * sine) / nm, N)
  if (isRound(setup)) return (x) => (disc(x - centre) + disc(x + centre)) / 2
  if (setup.mode === 'spectro') return (x) => (Math.abs(x) > 90 ? 0 : slits(sineAt(setup, x)))
  return (x) => {
    const sine = sineAt(setup, x)
    return slits(sine) * sincSquared(rate * sine)
  }
}

export const rayleighSeparation = ({ sep, nm, D }: DiffractionSetup): number =>
  sep * Math.asin(Math.min(0.999, (AIRY_ZERO * nm) / (1000 * D)))

/** The stars' images lie so far to either side; 0 in every other set-up. */
export const imageCentre = (setup: DiffractionSetup): number =>
  setup.mode === 'rayleigh' ? 1000 * setup.L * Math.tan(rayleighSeparation(setup) / 2) : 0

/** Half the width that shows the pattern best. */
export function diffractionHalfRange(setup: DiffractionSetup): number {
  const { mode, a, b, d, L, sep, lpmm } = setup
  const longest = Math.max(...sourceLines(setup).map(({ nm, band }) => band?.[1] ?? nm)) / 1000
  if (mode === 'spectro')
    return Math.min(90, placeOfSine(setup, Math.min(0.999, (3.15 * longest * lpmm) / 1000)) + 4)
  const minimum =
    ((isRound(setup) ? AIRY_ZERO : 1) * longest) / (mode === 'rect' ? Math.min(a, b) : openingOf(setup))
  let [sine, times] = [minimum, 3.2]
  if (mode === 'rayleigh') [sine, times] = [minimum * (1 + sep / 2), 2.2]
  else if (mode === 'young') [sine, times] = [(6 * longest) / d, 1]
  else if (hasSlits(setup)) [sine, times] = [Math.max(1.7 * minimum, (4.5 * longest) / d), 1]
  return Math.min(500, Math.max(2, times * Math.min(0.9, sine) * L * 1000))
}

/** (r₂ − r₁)/λ at the height y, r₁ from the upper slit; written so that nothing cancels. */
export function youngPathDifference({ d, L, nm }: DiffractionSetup, y: number): number {
  const [gap, far] = [d / 1000, 1000 * L]
  return (2e6 * y * gap) / (Math.hypot(far, y - gap / 2) + Math.hypot(far, y + gap / 2)) / nm
}

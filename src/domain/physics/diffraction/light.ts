export type Rgb = readonly [red: number, green: number, blue: number]
export type SourceId = 'mono' | 'dos' | 'blanca' | keyof typeof LAMPS

export interface SpectralLine {
  nm: number
  /** Relative weight. */
  w: number
  label?: string
  /** What it adds to a screen at full intensity, in linear light. */
  light: Rgb
  /** In a continuum, the wavelengths that it stands for. */
  band?: readonly [shortest: number, longest: number]
}

export const VISIBLE = [380, 780] as const

/** Wavelengths in air. */
export const LAMPS = {
  H: [
    [410.17, 0.15, 'Hδ'],
    [434.05, 0.25, 'Hγ'],
    [486.13, 0.5, 'Hβ'],
    [656.28, 1, 'Hα'],
  ],
  Na: [
    [588.995, 1, 'D₂'],
    [589.592, 0.5, 'D₁'],
  ],
  Hg: [
    [404.66, 0.5],
    [435.83, 0.9],
    [546.07, 1],
    [576.96, 0.35],
    [579.07, 0.35],
  ],
} as const

export function spectralLine(nm: number, w = 1, label?: string): SpectralLine {
  return { nm, w, label, light: mapRgb(wavelengthWeights(nm), (weight) => w * weight) }
}

/** The visible range in bands of equal width in 1/λ, balanced to add up to white. */
export function whiteLight(count: number): SpectralLine[] {
  const edge = (k: number) => 1 / (1 / VISIBLE[0] + (k / count) * (1 / VISIBLE[1] - 1 / VISIBLE[0]))
  const bands = Array.from({ length: count }, (_, k) => spectralLine(edge(k + 0.5)))
  const total = totalLight(bands)
  return bands.map((line, k) => ({
    ...line,
    band: [edge(k), edge(k + 1)],
    light: mapRgb(line.light, (weight, channel) => weight / total[channel]!),
  }))
}

/** As a display shows it, each channel from 0 to 255. */
export const wavelengthColour = (nm: number): Rgb => displayColour(wavelengthWeights(nm))

export const mixtureColour = (lines: readonly SpectralLine[]): Rgb => displayColour(totalLight(lines))

/** The hue of some linear light, at full brightness. */
export function displayColour(light: Rgb): Rgb {
  const highest = Math.max(...light)
  return mapRgb(light, (part) => (highest > 1e-6 ? Math.round(255 * (part / highest) ** (1 / GAMMA)) : 0))
}

/** In linear light; it fades towards both ends of the visible range. */
export function wavelengthWeights(nm: number): Rgb {
  const next = Math.max(
    1,
    HUES.findIndex(([at]) => at >= Math.min(nm, VISIBLE[1])),
  )
  const [[from, before], [to, after]] = [HUES[next - 1]!, HUES[next]!]
  const part = Math.max(0, Math.min(1, (nm - from) / (to - from)))
  return mapRgb(before, (value, channel) => (value + part * (after[channel]! - value)) ** GAMMA)
}

export const GAMMA = 2.2

export const mapRgb = ([red, green, blue]: Rgb, change: (value: number, channel: number) => number): Rgb => [
  change(red, 0),
  change(green, 1),
  change(blue, 2),
]

const totalLight = (lines: readonly SpectralLine[]) =>
  mapRgb([0, 0, 0], (_, channel) => lines.reduce((sum, { light }) => sum + light[channel]!, 0))

const HUES: readonly (readonly [nm: number, display: Rgb])[] = [
  [380, [0.25, 0, 0.4]],
  [410, [0.5, 0, 0.9]],
  [445, [0.15, 0.1, 1]],
  [488, [0, 0.85, 1]],
  [515, [0, 1, 0.2]],
  [550, [0.5, 1, 0]],
  [577, [1, 1, 0]],
  [600, [1, 0.62, 0]],
  [645, [1, 0, 0]],
  [700, [0.85, 0, 0]],
  [780, [0.35, 0, 0]],
]

/*
 * Turns wavelengths and mixtures into CSS colours and names the palette entries the drawings use.
 * Screen colours are kept as computed, while those for curves are adapted to the theme.
 */
import {
  mapRgb,
  mixtureColour,
  type Rgb,
  wavelengthColour,
} from '../../../../domain/physics/diffraction/light.ts'
import { type DiffractionSetup, sourceLines } from '../../../../domain/physics/diffraction/setup.ts'
import type { ThemeColors } from '../../../../kit/plot/theme-colors.ts'
import type { Face } from '../../kit/instrument.ts'
import { isDarkTheme } from '../../kit/tones.ts'

export const PALETTE = {
  prefix: 'df',
  names: [
    'fondo',
    'hueco',
    'tinta',
    'suave',
    'reticula',
    'metal',
    'metal-2',
    'maximo',
    'ausente',
    'minimo',
    'rayo-1',
    'rayo-2',
    'camino',
    'angulo',
    'laton',
  ],
} as const

export type DarkRoom = Face<(typeof PALETTE.names)[number]>

export const cssColour = (rgb: Rgb, alpha = 1): string => `rgba(${rgb.join(', ')}, ${alpha})`
export const lineColour = (nm: number): string => cssColour(wavelengthColour(nm))
export const lightColour = (setup: DiffractionSetup): string => cssColour(mixtureColour(sourceLines(setup)))

/** Yellow and cyan are darkened to be seen on light paper. */
export function graphLineColour(nm: number, colors: ThemeColors): string {
  const rgb = wavelengthColour(nm)
  // Perceived brightness from 0 to 1. Pure cyan has 0.787, so on light paper it is scaled by
  // 0.42/0.787 ≈ 0.53 and 255 becomes 136; pure red, at 0.213, stays as it is.
  const luminance = (0.2126 * rgb[0] + 0.7152 * rgb[1] + 0.0722 * rgb[2]) / 255
  const scale = isDarkTheme(colors) ? 1 : Math.min(1, 0.42 / luminance)
  return cssColour(mapRgb(rgb, (value) => Math.round(value * scale)))
}

/**
 * Uses the typographic minus, and no sign for positive orders.
 */
export const signed = (m: number): string => (m < 0 ? `−${-m}` : String(m))

import { Color, SRGBColorSpace } from 'three'
import type { Rgb } from '../../../kit/plot/field/color-maps.ts'
import { parseColor, readThemeColors, type ThemeColors } from '../../../kit/plot/theme-colors.ts'

/** The theme, with the colours of the map `tema`: from blue for low to red for high. */
export type Palette = ThemeColors & { stops: Rgb[] }

/** The series colours of that map. */
export const THEME_MAP = [0, 5, 2, 4, 1]

export function readPalette(): Palette {
  const theme = readThemeColors()
  return { ...theme, stops: THEME_MAP.map((at) => brightened(rgbOf(theme.series[at]!))) }
}

/** Red, green, blue and alpha from 0 to 1; grey for a text that is no colour. */
export function cssColorToRgba(text: string): [number, number, number, number] {
  if (!CSS.supports('color', text)) return [0.5, 0.5, 0.5, 1]
  const [r, g, b, a] = parseColor(text)
  return [r / 255, g / 255, b / 255, a]
}

export const colorOf = (color: string | Rgb) =>
  new Color().setRGB(...(typeof color === 'string' ? rgbOf(color) : color), SRGBColorSpace)

function rgbOf(text: string): Rgb {
  const [r, g, b] = cssColorToRgba(text)
  return [r, g, b]
}

/** A colour for thin curves on white paper is too dark for a surface in the shade. */
function brightened(color: Rgb): Rgb {
  const gain = Math.max(1, 0.88 / Math.max(...color, 0.1))
  const [r, g, b] = color.map((channel) => 0.12 + 0.88 * gain * channel)
  return [r!, g!, b!]
}

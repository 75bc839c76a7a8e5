import { mixColors, parseColor, type ThemeColors } from '../../../kit/plot/theme-colors.ts'

/** A colour of the theme by its name in the styles, so that a drawing and its legend cannot differ. */
export type Tone = `plot-${1 | 2 | 3 | 4 | 5 | 6}` | 'ink' | 'muted' | 'accent' | 'good' | 'bad' | 'warn'

export function toneColor(colors: ThemeColors, tone: Tone): string {
  return tone.startsWith('plot-') ? colors.series[Number(tone.at(-1)) - 1]! : colors[tone as 'ink']
}

export const toneCss = (tone: Tone): string => `var(--${tone})`

/** On a dark paper, shadows and hatching are drawn stronger. */
export function isDarkTheme({ bg }: ThemeColors): boolean {
  const [red, green, blue] = parseColor(bg)
  return 0.299 * red + 0.587 * green + 0.114 * blue < 128
}

/** Lighter towards white for an amount up to 1, darker towards black down to −1. */
export function shadeColor(color: string, amount: number, alpha = 1): string {
  return mixColors(color, amount > 0 ? '#fff' : '#000', Math.abs(amount), alpha)
}

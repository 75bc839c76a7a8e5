import type { ThemeColors } from '../plot/theme-colors.ts'

/** The theme's colours with a name for each of the six that tell curves apart. */
export interface PlaneColors extends ThemeColors, Record<'p1' | 'p2' | 'p3' | 'p4' | 'p5' | 'p6', string> {}

export function planeColors(theme: ThemeColors): PlaneColors {
  const [p1 = '', p2 = '', p3 = '', p4 = '', p5 = '', p6 = ''] = theme.series
  return { ...theme, p1, p2, p3, p4, p5, p6 }
}

/** Red, green and blue of a colour written as #rgb, #rrggbb or rgb(…); grey for any other. */
export function parseCssColor(text: string): [red: number, green: number, blue: number] {
  const color = text.trim()
  const digits = /^#[\da-f]{3}$/i.test(color) ? color.replace(/[\da-f]/gi, '$&$&') : color
  const hex = /^#([\da-f]{6})/i.exec(digits)
  if (hex) {
    const rgb = Number.parseInt(hex[1]!, 16)
    return [rgb >> 16, (rgb >> 8) & 255, rgb & 255]
  }
  const [red, green, blue] =
    /rgba?\(([^)]*)/
      .exec(color)?.[1]
      ?.match(/[^\s,/]+/g)
      ?.map(Number) ?? []
  return blue === undefined ? [128, 128, 128] : [red!, green!, blue]
}

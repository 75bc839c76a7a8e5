/** How an object is drawn. Lengths are pixels. */
export interface PlotStyle {
  width: number
  dash: keyof typeof DASHES
  opacity: number
  /** Of inequalities and areas. */
  fillOpacity: number
  arrow: keyof typeof ARROW_HEADS
  arrowSize: number
  pointShape: keyof typeof POINT_SHAPES
  /** The radius of a marker. */
  pointSize: number
  /** Shows the velocity of a point that runs along the curve. */
  velocity: boolean
}

export const BASE_STYLE: PlotStyle = {
  width: 2.5,
  dash: 'solid',
  opacity: 1,
  fillOpacity: 0.2,
  arrow: 'triangle',
  arrowSize: 12,
  pointShape: 'circle',
  pointSize: 5,
  velocity: true,
}

export const DASHES = {
  solid: 'Continua',
  dashed: 'Discontinua',
  dotted: 'De puntos',
  dashdot: 'Raya y punto',
}
export const ARROW_HEADS = { triangle: 'Rellena', open: 'Abierta', none: 'Sin punta' }
export const POINT_SHAPES = { circle: 'Círculo', square: 'Cuadrado', diamond: 'Rombo', cross: 'Aspa' }

/** The least, the greatest and the step of each number of a style. */
export const STYLE_RANGES = {
  width: [1, 8, 0.5],
  opacity: [0.1, 1, 0.05],
  fillOpacity: [0, 1, 0.05],
  arrowSize: [6, 28, 1],
  pointSize: [2, 12, 0.5],
} as const

/** For lines with round caps, which lengthen each dash by the width. */
export function dashPattern(dash: PlotStyle['dash'], width: number): number[] {
  const lengths = { solid: [], dashed: [2.4, 2.4], dotted: [0, 1.8], dashdot: [3, 2, 0, 2] }[dash]
  return lengths.map((length) => length * (width + 1) || 0.01)
}

/** The theme's colours, by the names of their properties. */
export const PALETTE = [1, 2, 3, 4, 5, 6].map((n) => `--plot-${n}`)

/** The first of those that are used least. */
export function nextColor(inUse: readonly string[]): string {
  const uses = PALETTE.map((color) => inUse.filter((used) => used === color).length)
  return PALETTE[uses.indexOf(Math.min(...uses))]!
}

/** A stored colour for a style sheet, and for a canvas. */
export const cssColor = (color: string) => (PALETTE.includes(color) ? `var(${color})` : color)
export const themeColor = (color: string, series: readonly string[]) =>
  series[PALETTE.indexOf(color)] ?? color

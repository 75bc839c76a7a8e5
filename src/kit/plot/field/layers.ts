import type { ColorMapId, Rgb } from './color-maps.ts'

/** The visible part of the plane: [from, to] on each axis. */
export interface FieldView {
  x: [number, number]
  y: [number, number]
}

/**
 * What a field plot draws. Colours are names of the theme's properties (`--plot-2`) or literal colours. Functions give
 * NaN where they are not defined.
 */
export type FieldLayer =
  | ({ type: 'heat'; f: Field; range?: readonly [number, number] } & ColorMap)
  | ({
      type: 'contours'
      f: Field
      levels?: readonly number[]
      count?: number
      css?: string
      width?: number
      labels?: boolean
    } & Partial<ColorMap>)
  /** The curve f(x, y) = 0. */
  | { type: 'implicit'; f: Field; css: string; width?: number; dash?: number[] }
  | { type: 'region'; inside: (x: number, y: number) => unknown; css: string; alpha?: number }
  | { type: 'curve'; pts: readonly (Place | null)[]; css: string; width?: number; dash?: number[] }
  | { type: 'arrow'; from: Place; to: Place; css: string; label?: string }
  | { type: 'points'; pts: readonly { x: number; y: number; css?: string; label?: string }[] }

export type LayerOf<Type extends FieldLayer['type']> = Extract<FieldLayer, { type: Type }>
export type Field = (x: number, y: number) => number
export type Place = readonly [x: number, y: number]

interface ColorMap {
  cmap: ColorMapId
  /** The theme's colours, for the map `tema`. */
  stops?: readonly Rgb[]
}

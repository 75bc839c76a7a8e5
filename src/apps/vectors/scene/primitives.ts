import type { ThemeColors } from '../../../kit/plot/theme-colors.ts'
import type { Point } from './space.ts'

/** A place in the theme's palette, or the grey of auxiliary lines. */
export type Ink = number | 'muted'

export interface Look {
  col: Ink
  alpha?: number
  dash?: number[]
  /** Width in pixels. */
  w?: number
  label?: string
}

export interface Arrow extends Look {
  k: 'arrow'
  a: Point
  b: Point
  /** The object that it draws, whether that is selected, and whether it has a definition. */
  id?: string
  sel?: boolean
  dep?: boolean
}

/** What the plane and the view of space both know how to draw. */
export type Primitive =
  Arrow | (Look & ({ k: 'line' | 'poly'; pts: Point[] } | { k: 'dot' | 'text'; p: Point }))

export interface VectorScene {
  /** In drawing order. */
  prims: Primitive[]
  /** What a fitted view shows. An animation does not move them. */
  pts: Point[]
  /** An operation is being drawn, and names make way for it. In a drag they stay, or they would leap about. */
  isGrowing?: boolean
}

export const colorOf = (ink: Ink, { series, muted }: ThemeColors) => (ink === 'muted' ? muted : series[ink]!)

/** The arrows that can be taken hold of: those of objects, unless a construction has faded them. */
export const grabbableArrows = ({ prims }: VectorScene) =>
  prims.filter(
    (prim): prim is Arrow & { id: string } => prim.k === 'arrow' && !!prim.id && (prim.alpha ?? 1) > 0.5,
  )

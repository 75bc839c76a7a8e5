import type { Point } from '../../../kit/painters/lines.ts'
import type { Tone } from '../../../kit/tones.ts'

/** What a chart shows, in the units of its data. */
export interface ChartSpec {
  titulo?: string
  /** Frequencies in Hz where it is logarithmic, and else times in s. */
  x: Axis & { log?: boolean }
  /** With `fase`, in degrees and marked at parts of a turn. */
  y: Axis & { fase?: boolean }
  /** On the right, for the layers with `eje2`. */
  y2?: Axis
  /** Drawn in this order. */
  capas: ChartLayer[]
  /** The lines that are shown with the pointer at x, under its own. */
  lectura(x: number): string[]
}

export interface Axis {
  min: number
  max: number
  titulo: string
  /** The size of the unit in which its numbers are written. */
  unit?: number
}

export type ChartLayer = { tone: Tone; alpha?: number; ancho?: number; trazos?: number[] } & (
  | { tipo: 'banda'; x: readonly [number, number]; y: readonly [number, number] }
  | Line
  | { tipo: 'vline'; x: number; rotulo?: string }
  | { tipo: 'hline'; y: number; rotulo?: string }
  | { tipo: 'barras'; pts: readonly Point[]; dx: number; nombre: string }
  | { tipo: 'flecha'; at: Point; rotulo: string }
  /** Its label stands `offset` pixels away and runs on in that direction. */
  | { tipo: 'punto'; at: Point; forma?: 'ring' | 'dot'; rotulo: string; offset: Point }
)

export interface Line {
  tipo: 'linea'
  /** In order of x; a NaN breaks the line. A function is asked for what is in view, and for so many columns. */
  pts: readonly Point[] | ((from: number, to: number, columns: number) => readonly Point[])
  /** For the legend. */
  nombre?: string
  /** A greater step in y is a jump, and is not joined. */
  saltoY?: number
  eje2?: boolean
}

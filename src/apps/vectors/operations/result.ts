import type { Components, VectorValue } from '../algebra/components.ts'
import { VectorError } from '../algebra/error.ts'
import { bars, symbolTex, wrap } from '../algebra/latex.ts'
import type { SurdNumber } from '../algebra/surd.ts'

/** A formula or a sentence. */
export type Step = { tex: string } | { t: string }

export interface OperationResult {
  title: string
  /** The tests have none. */
  value?: VectorValue
  steps: Step[]
  notes: string[]
  /** The answer in one line, as a formula and as text. */
  tex: string
  text: string
  /** What the construction and the command language need beside the value. */
  extra?: {
    /** The multiples that a combination adds, or the one that a scaling gives, with their factors. */
    multiples?: { k: SurdNumber; c: Components }[]
    /** Two points: the first, and the way to the second. */
    tail?: Components
    r?: Components
    /** The parts of u along v and across it, and the signed length of the first. */
    proj?: Components
    perp?: Components
    comp?: SurdNumber
    area?: SurdNumber
    /** As they are written beside their arcs. */
    angles?: string[]
    independent?: boolean
  }
}

/** An operand: an object, or an expression that is named by its text. */
export interface NamedVector {
  name: string
  c: Components
  /** Of an expression: its LaTeX, and whether it needs brackets beside a sign of operation. */
  written?: { tex: string; compound: boolean }
}

/** What stands for an operand where nothing binds to it, as between bars. */
export const bareTex = (u: NamedVector) => u.written?.tex ?? symbolTex(u.name, 'vec')
export const vectorSymbolTex = (u: NamedVector) => (u.written?.compound ? wrap(u.written.tex) : bareTex(u))
export const pointSymbolTex = (u: NamedVector) => (u.written ? vectorSymbolTex(u) : symbolTex(u.name))
export const normTex = (u: NamedVector) => bars(bareTex(u))
export const operandText = (u: NamedVector) => (u.written?.compound ? `(${u.name})` : u.name)

export const formulas = (...lines: string[]): Step[] => lines.map((tex) => ({ tex }))

/** One of three things, for a negative number, for zero and for a positive one. */
export const bySign = <T>(x: SurdNumber, negative: T, zero: T, positive: T): T =>
  x.isZero() ? zero : x.sign() < 0 ? negative : positive

export function requireSameDimension(u: NamedVector, ...others: NamedVector[]): void {
  const v = others.find(({ c }) => c.length !== u.c.length)
  if (!v) return
  throw new VectorError(
    `${u.name} tiene ${u.c.length} componentes y ${v.name} tiene ${v.c.length}: deben ser de la misma dimensión.`,
  )
}

import type { Tree } from './tree.ts'

/** A piece of a line, for the grammar. */
export interface Token {
  kind:
    | 'number'
    | 'name'
    | 'function'
    | 'root'
    /** What is one thing by itself: a text, an angle, and a fraction that a field has drawn. */
    | 'operand'
    | 'sign'
    /** What belongs to the operand before it: ! % ° ′ */
    | 'mark'
    | 'open'
    | 'close'
    | 'bar'
    | 'comma'
    | 'end'
  /**
   * As the tree has it: `sin` for sen, `theta` for θ. Numbers stay as they were written, and an exponent that a field has
   * drawn shows its digits, beside which a comma may be a decimal one that fell out of it.
   */
  text: string
  /** A blank stands before it. */
  isApart?: boolean
  /** How a function or a separator stood in the line. */
  written?: string
  /** Of a function. */
  takes?: Takes
  tree?: Tree
  /** Why it has no reading, unless the line is still being written. */
  refused?: string
  /** The dialect has this name. */
  isOwn?: true
}

/**
 * What a call, a bracket or a line takes: one item, a list of any length, so many items as one of the numbers says, or items
 * of a certain shape. `parted` are those that there are when every comma separates that can.
 */
export type Takes = 'one' | 'list' | readonly number[] | ((items: Token[][], parted: Token[][]) => boolean)

/** Whether an operand ends here. */
export const endsOperand = (token: Token | undefined): boolean => token !== undefined && ENDS.has(token.kind)
const ENDS = new Set<Token['kind']>(['number', 'name', 'operand', 'mark', 'close'])

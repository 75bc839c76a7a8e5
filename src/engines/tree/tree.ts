/**
 * What a line says. Typed text and the LaTeX of a formula field are read into the same tree, and every text that is drawn or
 * computed is written from it, so that a line means one thing everywhere.
 */
export type Tree =
  /** `digits` has a decimal point and no groups; `written` is how it stood in the line. */
  | { kind: 'number'; digits: string; written: string; isOwn?: true }
  /** The degrees, minutes and seconds of 45°30′15″. */
  | { kind: 'angle'; parts: string[] }
  /** A variable, a constant or another name; `theta` for θ, `x_1` for x₁. */
  | { kind: 'name'; name: string }
  | { kind: 'text'; text: string }
  | Operation
  | Call
  /** `rows` has one row, but for a matrix. Around the items of a line there is no sign: `open` is empty. */
  | { kind: 'bracket'; open: Opening; rows: Tree[][] }
  /** An entry of a list or matrix: v[1]. */
  | { kind: 'entry'; of: Tree; places: Tree[] }
  /** What is still to be written. */
  | { kind: 'gap' }

export interface Operation {
  kind: 'operation'
  /** As it was written: ÷ and : both divide. A product without a sign has none; ° % ! ′ stand behind their operand. */
  sign: string
  /** Of a root, the index is second. */
  parts: Tree[]
  /** A product that was written with a blank: 2 x. */
  isApart?: boolean
  /** Was written as a value and a percentage of it: 200 + 15%. */
  isPercentage?: boolean
}

export interface Call {
  kind: 'call'
  /** `sin` for sen. */
  name: string
  /** How the line had it, where that is another word. */
  written?: string
  parts: Tree[]
  /** Of sin²x. */
  power?: Tree
  /** Written without brackets: sin x. */
  isBare?: boolean
  /** The base of a logarithm, its last part, stood at it and not in the brackets: log_2 8. */
  hasBase?: boolean
  /** A function of the dialect, whatever others call by its name. */
  isOwn?: boolean
}

export type Opening = '' | '(' | '[' | '{' | '|' | '‖' | '⌊' | '⌈'

export const CLOSING: Readonly<Record<string, string>> = {
  ...{ '(': ')', '[': ']', '{': '}', '|': '|', '‖': '‖', '⌊': '⌋', '⌈': '⌉' },
}

export const operation = (sign: string, ...parts: Tree[]): Operation => ({ kind: 'operation', sign, parts })

/** The only item of a bracket that groups, else undefined. */
export function grouped(tree: Tree): Tree | undefined {
  const only = tree.kind === 'bracket' && tree.rows.length === 1 && tree.rows[0]!.length === 1
  return only ? tree.rows[0]![0] : undefined
}

/** A tree without the brackets around it, which a fraction, a root or an exponent need no more. */
export function ungrouped(tree: Tree): Tree {
  const inside = tree.kind === 'bracket' && tree.open === '(' ? grouped(tree) : undefined
  return inside ? ungrouped(inside) : tree
}

/** The parts of a tree, whatever its kind. */
export function partsOf(tree: Tree): Tree[] {
  if (tree.kind === 'operation') return tree.parts
  if (tree.kind === 'call') return tree.power ? [...tree.parts, tree.power] : tree.parts
  if (tree.kind === 'bracket') return tree.rows.flat()
  return tree.kind === 'entry' ? [tree.of, ...tree.places] : []
}

/** A tree whose parts are changed. */
export function withParts(tree: Tree, change: (part: Tree) => Tree): Tree {
  if (tree.kind === 'operation') return { ...tree, parts: tree.parts.map(change) }
  if (tree.kind === 'call')
    return { ...tree, parts: tree.parts.map(change), ...(tree.power && { power: change(tree.power) }) }
  if (tree.kind === 'bracket') return { ...tree, rows: tree.rows.map((row) => row.map(change)) }
  return tree.kind === 'entry' ? { ...tree, of: change(tree.of), places: tree.places.map(change) } : tree
}

/** A tree with others in the place of names. */
export function substitute(tree: Tree, values: Readonly<Record<string, Tree>>): Tree {
  if (tree.kind === 'name') return Object.hasOwn(values, tree.name) ? values[tree.name]! : tree
  return withParts(tree, (part) => substitute(part, values))
}

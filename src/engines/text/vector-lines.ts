import { readLine } from '../tree/grammar.ts'
import { grouped, partsOf, type Tree, withParts } from '../tree/tree.ts'
import { writeText } from '../tree/write-text.ts'

/** Points, lines and planes as books write them: `r: (x, y, z) = (1, 2, 3) + t(1, 0, 1)`. */

/** A line without the name that books put before it: `π: x + y = 1`, `r ≡ y = 2x`. */
export const withoutLabel = (text: string): string =>
  text.replace(/^\s*\p{L}[\d₀-₉'′]*\s*[:≡]\s*/u, '').trim()

/** What `(1, 2) + t(3, 4)` is in each coordinate. */
export interface VectorSum {
  /** `1+t*3` and `2+t*4`. */
  coordinates: string[]
  /** The same with 1 in the place of each vector: its letters are what the vectors are multiplied by. */
  factors: string
  /** How many vectors there are. Without the head of an equation, 2(1,5) is more likely twice 1.5. */
  count: number
}

/** Null for a text that is no sum of vectors with the same number of coordinates. */
export function readVectorSum(text: string | null): VectorSum | null {
  const tree = text === null ? null : treeOf(text)
  const size = tree ? sizeOf(tree) : 0
  if (!tree || !(size > 1)) return null
  return {
    coordinates: Array.from({ length: size }, (_, k) => writeText(withEach(tree, (vector) => vector[k]!))),
    factors: writeText(withEach(tree, () => ONE)),
    count: vectorsIn(tree),
  }
}

/**
 * The right side of `(x, y) = …`, with or without the name of a line before it, and of `x = 1 + t, y = 2 - t` the two
 * sides as one pair; null for any other text. `axes` are the coordinates in their order.
 */
export function readVectorEquation(text: string, axes: readonly string[]): string | null {
  const line = withoutLabel(text).replaceAll('\n', ';')
  // x(t) = 1 + t is x = 1 + t.
  const tree = text.includes('=') ? treeOf(line.replace(/\b([xyz]) *\( *t *\)/g, '$1')) : null
  const equations = tree ? (tree.kind === 'bracket' && !tree.open ? tree.rows.flat() : [tree]) : []
  const sides = equations.map((one) => (one.kind === 'operation' && one.sign === '=' ? one.parts : []))
  const areAxes = (trees: readonly (Tree | undefined)[]) =>
    trees.length === axes.length && trees.every((one, k) => one?.kind === 'name' && one.name === axes[k])
  const [head, right] = sides[0] ?? []
  if (sides.length === 1 && head && areAxes(coordinatesOf(head))) return writeText(right!)
  return areAxes(sides.map(([left]) => left))
    ? `(${sides.map(([, one]) => writeText(one!)).join('; ')})`
    : null
}

function treeOf(text: string): Tree | null {
  try {
    return readLine(text, {
      hasPoints: true,
      line: 'list',
      names: /[xyz]1(?!\d)/.test(text) ? isNumbered : [],
    })
  } catch {
    // What is wrong with it is said by whoever draws it.
    return null
  }
}

const isNumbered = (word: string) => /^[xyz]\d+$/.test(word)

const ONE: Tree = { kind: 'number', digits: '1', written: '1' }

/** The coordinates of (1, 2); none of any other tree. */
const coordinatesOf = (tree: Tree): readonly Tree[] =>
  tree.kind === 'bracket' && tree.open === '(' && !grouped(tree) ? tree.rows.flat() : []

/** How many coordinates a value has: 0 for a number, NaN for what is neither a number nor a vector. */
function sizeOf(tree: Tree): number {
  const coordinates = coordinatesOf(tree)
  // si(x < 0, -x, x^2) is no product with a vector.
  if (coordinates.length) return coordinates.every(isNumber) ? coordinates.length : Number.NaN
  const sizes = partsOf(tree).map(sizeOf)
  const [first = 0, second = first] = sizes
  if (sizes.every((size) => size === 0)) return 0
  if (tree.kind === 'bracket') return sizes.length === 1 ? first : Number.NaN
  if (tree.kind !== 'operation') return Number.NaN
  if (/^[-+]$/.test(tree.sign)) return first === second ? first : Number.NaN
  if (/^[*·×]?$/.test(tree.sign)) return first && second ? Number.NaN : first + second
  return /^[/÷:]$/.test(tree.sign) && !second ? first : Number.NaN
}

const isNumber = (tree: Tree) =>
  sizeOf(tree) === 0 && !(tree.kind === 'operation' && /^[<>]=?$/.test(tree.sign))

function withEach(tree: Tree, change: (vector: readonly Tree[]) => Tree): Tree {
  const coordinates = coordinatesOf(tree)
  return coordinates.length ? change(coordinates) : withParts(tree, (part) => withEach(part, change))
}

const vectorsIn = (tree: Tree): number =>
  coordinatesOf(tree).length ? 1 : partsOf(tree).reduce((sum, part) => sum + vectorsIn(part), 0)

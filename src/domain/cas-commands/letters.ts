import { partsOf, type Tree } from '../../engines/tree/tree.ts'

/** The letters of a formula that stand for no value, each once: of a·x² + 3 they are a and x. `defined` have theirs. */
export function lettersIn(tree: Tree, defined: readonly string[] = []): string[] {
  const letters =
    tree.kind === 'name' ? [tree.name] : partsOf(tree).flatMap((part) => lettersIn(part, defined))
  return [...new Set(letters)].filter((letter) => !defined.includes(letter) && !VALUES.has(letter))
}

const VALUES = new Set('pi e i Infinity nan zoo True False ans'.split(' '))

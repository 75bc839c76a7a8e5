/** Identities are computed in x and y. Books write them in α and β, or in a and b. */

import { isLetter } from '../../../engines/numeric/formula/parsing.ts'
import { readLine } from '../../../engines/tree/grammar.ts'
import { withGreekSigns } from '../../../engines/tree/names.ts'
import { partsOf, substitute, type Tree } from '../../../engines/tree/tree.ts'
import { writeText } from '../../../engines/tree/write-text.ts'

export interface Letters {
  /** The text with x and y in the place of its letters. */
  read(text: string): string
  /** The letter that stands for x or y. */
  nameOf(variable: string): string
  /** A formula in x and y, in the letters and degrees that were typed. */
  show(latex: string): string
}

/** The letters of the texts that belong together, in the order in which they appear. Those beyond two stay as they are; e and i are numbers. */
export function lettersOf(...texts: string[]): Letters {
  const found = new Set(texts.flatMap((text) => namesIn(treeOf(text))))
  const free = ['x', 'y'].filter((variable) => !found.delete(variable))
  const letters = new Map([...found].slice(0, free.length).map((letter, i) => [free[i]!, letter]))
  const variables = Object.fromEntries(
    [...letters].map(([name, letter]) => [letter, { kind: 'name', name } as const]),
  )
  const nameOf = (variable: string) => withGreekSigns(letters.get(variable) ?? variable)
  return {
    nameOf,
    read(text) {
      const tree = letters.size ? treeOf(text) : undefined
      return tree ? writeText(substitute(tree, variables)) : text
    },
    show: (latex) =>
      latex
        .replace(/(?<![\\a-zA-Z])[xy](?![a-zA-Z])/g, nameOf)
        .replace(/(\d+) \\cdot \\frac\{\\pi\}\{180\}/g, '$1^{\\circ}'),
  }
}

/** Undefined for what cannot be read: whoever computes with it says why. */
function treeOf(text: string): Tree | undefined {
  try {
    return readLine(text)
  } catch {
    return undefined
  }
}

function namesIn(tree: Tree | undefined): string[] {
  if (tree?.kind === 'name') return isLetter(tree.name) && !/^[ei]$/.test(tree.name) ? [tree.name] : []
  return tree ? partsOf(tree).flatMap(namesIn) : []
}

import type { CasRequest } from '../../engines/engine.ts'
import { countOf, countsAsWritten, writeCasText } from '../../engines/text/cas-text.ts'
import { partsOf, type Tree } from '../../engines/tree/tree.ts'
import { lettersIn } from '../cas-commands/letters.ts'

/**
 * A line that is one count, C(10, 3), or an equation of counts, V(n, 2) = 56 or n!/(n − 2)! = 20: these are answered with
 * their formulas, in natural numbers. Null for any other line. `defined` are names that the user has given another meaning.
 */
export function countRequest(tree: Tree, defined: readonly string[]): CasRequest | null {
  const write = (part: Tree) => writeCasText(part, countsAsWritten)
  const kind = countOf(tree)
  if (kind) {
    const [n, ...others] = partsOf(tree).map(write)
    const r = kind === 'PR' ? `[${others.join(', ')}]` : others[0]
    return { op: 'comb', sub: 'count', expr: kind, n, ...(r && { r }) }
  }
  const [unknown, another] = lettersIn(tree, defined)
  const isEquation = tree.kind === 'operation' && tree.sign === '='
  if (!isEquation || !unknown || another || !hasCounts(tree)) return null
  return { op: 'comb', sub: 'solve', expr: write(tree), var: unknown }
}

const hasCounts = (tree: Tree): boolean =>
  countOf(tree) !== undefined ||
  (tree.kind === 'operation' && tree.sign === '!') ||
  partsOf(tree).some(hasCounts)

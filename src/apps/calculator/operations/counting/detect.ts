import { countOf } from '../../../../engines/text/cas-text.ts'
import type { DefinedNames } from '../../../../engines/text/defined-names.ts'
import { dialectOf, latexToEngineText } from '../../../../engines/text/engine-text.ts'
import { readLatex } from '../../../../engines/text/read-latex.ts'
import { FormulaError } from '../../../../engines/tree/formula-error.ts'
import { partsOf, type Tree } from '../../../../engines/tree/tree.ts'
import { namesOf, type Scope } from '../../line/scope.ts'
import type { Answer, LocalSubmission } from '../submissions.ts'
import { bigIntResult } from '../topics/whole-numbers.ts'
import { countExact } from './count.ts'
import { symbolicCount } from './formula.ts'
import { listGroupings } from './groupings.ts'
import { type CountArgument, type CountLine, isSet, readCountArgument, readCountLine } from './read-line.ts'

/**
 * What answers a line that is one counting operation in textbook notation, such as C_{5,2}: with numbers the exact
 * count, with letters the formula, with a set the groupings themselves. Null for any other line; a `FormulaError` says
 * what is wrong with one. `scope` holds the user's definitions.
 */
export function answerCount(latex: string, scope: Scope): Pick<LocalSubmission, 'command' | 'answer'> | null {
  if (!/[CVP]|binom/.test(latex)) return null
  const own = namesOf(scope)
  const written = latex.replace(/(?:\\?\s|=)+$/, '')
  const tree = treeOf(written, own)
  const line = tree && readCountLine(tree)
  if (line) {
    const answer = answerLine(line, scope)
    return answer && { command: latexToEngineText(written, { own }), answer }
  }
  if (!tree || !listsGroupings(tree)) return null
  throw new FormulaError(
    'La lista de agrupaciones se obtiene con la operación sola en la línea (p. ej. C_{{a,b,c},2}); dentro de una expresión usa números.',
  )
}

function treeOf(latex: string, own: DefinedNames): Tree | null {
  try {
    return readLatex(latex, dialectOf(latex, own))
  } catch (error) {
    // What is wrong with it is said by whoever computes it.
    if (error instanceof FormulaError) return null
    throw error
  }
}

const listsGroupings = (tree: Tree): boolean =>
  partsOf(tree).some((part) => listsGroupings(part) || (isSet(part) && countOf(tree) !== undefined))

function answerLine(line: CountLine, scope: Scope): Answer | null {
  const { kind, warn, fn } = line
  const labels = line.args.length > 1 ? ['m', 'n'] : ['n']
  const args = line.args.map((arg, i) => readCountArgument(arg, scope, labels[i]!))
  const sup = line.sup.map((item) => readCountArgument(item, scope, 'cada repetición'))
  const all = [...args, ...sup]
  const bad = all.find((arg) => arg.type === 'bad')
  if (bad && (fn || kind === 'binom')) return null
  if (bad) throw bad.error
  const isNumeric = all.every((arg) => arg.type === 'num')
  // The numeric engine computes calls exactly too, also within a longer line.
  if (isNumeric && fn) return null

  if (all.some((arg) => arg.type === 'set')) return listGroupings(line, args, sup)
  if (!isNumeric) return symbolicCount(kind, args.filter(isQuantity), sup.filter(isQuantity), warn)
  const numbers = (list: typeof args) => list.flatMap((arg) => (arg.type === 'num' ? arg.value : []))
  return { ...bigIntResult(countExact(kind, numbers(args), numbers(sup))), warnings: warn ? [warn] : [] }
}

const isQuantity = (arg: CountArgument): arg is Extract<CountArgument, { type: 'num' | 'sym' }> =>
  arg.type === 'num' || arg.type === 'sym'

import { CombinatoricsError } from '../../../../engines/exact/counts.ts'
import {
  FormulaError,
  findNotations,
  parseBraceList,
  setUserFunctionNames,
  splitTopLevelCommas,
} from '../../../../engines/text/latex-to-text.ts'
import type { LocalResult, LocalSubmission } from '../submissions.ts'
import { bigIntResult } from '../topics/whole-numbers.ts'
import { countExact } from './count.ts'
import { symbolicCount } from './formula.ts'
import { listGroupings } from './groupings.ts'
import { type CountLine, parseCombinatoricsLine, plainText, readCountArgument } from './read-line.ts'

/**
 * What computes a line that is one counting operation in textbook notation, such as C_{5,2}: with numbers the exact
 * count, with letters the formula, with a set the groupings themselves. Null for any other line. `scope` holds the
 * user's definitions.
 */
export function detectLocalCombinatorics(
  latex: string,
  scope: Readonly<Record<string, string>>,
): Pick<LocalSubmission, 'command' | 'compute'> | null {
  if (!/[CVP]|binom/.test(latex)) return null
  setUserFunctionNames(Object.keys(scope))
  const line = parseCombinatoricsLine(latex)
  if (line) return submissionOf(line, latex, scope)
  const lists = findNotations(latex).some(({ args, sup }) =>
    [...args, ...splitTopLevelCommas(sup ?? '')].some((item) => parseBraceList(item)),
  )
  return lists
    ? failing(
        latex,
        'La lista de agrupaciones se obtiene con la operación sola en la línea (p. ej. C_{{a,b,c},2}); dentro de una expresión usa números.',
      )
    : null
}

function submissionOf(line: CountLine, latex: string, scope: Readonly<Record<string, string>>) {
  const { kind, warn, fn } = line
  const labels = line.args.length > 1 ? ['m', 'n'] : ['n']
  let args: ReturnType<typeof readCountArgument>[]
  let sup: typeof args
  try {
    args = line.args.map((arg, i) => readCountArgument(arg, scope, labels[i]!))
    sup = (line.sup ?? []).map((item) => readCountArgument(item, scope, 'cada repetición'))
  } catch (error) {
    if (error instanceof CombinatoricsError || error instanceof FormulaError) {
      return failing(latex, error.message)
    }
    throw error
  }
  const all = [...args, ...sup]
  const bad = all.find((arg) => arg.type === 'bad')
  if (bad) return fn || kind === 'binom' ? null : failing(latex, bad.error)
  const isNumeric = all.every((arg) => arg.type === 'num')
  // The numeric engine computes calls exactly too, also within a longer line.
  if (isNumeric && fn) return null

  const compute = (): LocalResult => {
    if (all.some((arg) => arg.type === 'set')) return listGroupings(line, args, sup)
    if (!isNumeric) return symbolicCount(kind, args.filter(isQuantity), sup.filter(isQuantity), warn)
    const numbers = (list: typeof args) => list.flatMap((arg) => (arg.type === 'num' ? arg.value : []))
    return { ...bigIntResult(countExact(kind, numbers(args), numbers(sup))), warnings: warn ? [warn] : [] }
  }
  return { command: plainText(latex), compute }
}

type Argument = ReturnType<typeof readCountArgument>

const isQuantity = (arg: Argument): arg is Extract<Argument, { type: 'num' | 'sym' }> =>
  arg.type === 'num' || arg.type === 'sym'

function failing(latex: string, error: string) {
  return { command: plainText(latex), compute: (): LocalResult => ({ ok: false, error }) }
}

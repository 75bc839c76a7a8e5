/*
 * Evaluates an expression of real intervals and shows it as a set, as inequalities, with its
 * length, and on a number line. The definitions are read first, because the expression is parsed
 * against their names. Those that the expression mentions are listed and drawn above the result.
 */
import { badge, card, code, drawing, paragraph } from '../../../kit/frames/kit/blocks.ts'
import { parseIntervalDefinitions, parseIntervalExpr } from '../algebra/interval-expression.ts'
import { formatRealSet, formatRealSetAsInequalities, realSetLength } from '../algebra/real-sets.ts'
import { drawNumberLine } from '../drawings/number-line.ts'
import { large, numeralsOf, type SetsAnswer } from './parts.ts'

export const intervalAnswer: SetsAnswer = ({ ivDefs, ivExpr }, read) => {
  // These words decide both which failed definitions matter and which sets are shown. An
  // expression without words gives null, hence the empty list.
  const words: string[] = ivExpr.match(/\w+/g) ?? []
  const names = read('ivDefs', (text) => {
    const { names, errors, failed } = parseIntervalDefinitions(text)
    // A name that this expression does without may be of the last one.
    if (failed.has('') || words.some((word) => failed.has(word))) throw new Error(errors.join(' · '))
    return names
  })
  const set = read('ivExpr', (text) => parseIntervalExpr(text, names))
  const rows = [...names].filter(([name]) => words.includes(name)).map(([name, pieces]) => ({ name, pieces }))
  const length = realSetLength(set)
  // Short lengths keep six significant digits: 0.000012345678 becomes 0.0000123457, where six
  // decimals would leave 0.000012. `Number` drops trailing zeros.
  const rounded = Number(length < 1 ? length.toPrecision(6) : length.toFixed(6))
  return [
    card(
      'Resultado',
      // Those may be of the last expression.
      rows.length > 0 &&
        code(rows.map(({ name, pieces }) => `${name} = ${formatRealSet(pieces)}`).join(', ')),
      large(formatRealSet(set)),
      code(formatRealSetAsInequalities(set)),
      paragraph(
        badge(`longitud ${Number.isFinite(length) ? rounded : 'infinita'}`),
        ' ',
        badge(`${set.length} componente${set.length === 1 ? '' : 's'}`),
      ),
      numeralsOf(ivDefs, ivExpr),
      drawing(() => drawNumberLine([...rows, { name: '=', pieces: set }])),
    ),
  ]
}

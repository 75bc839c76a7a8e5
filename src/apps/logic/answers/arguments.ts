/*
 * Answers whether an argument is valid and whether a typed derivation is correct. For an argument,
 * the premises are split and parsed, then the conclusion, and checkArgument yields the verdict,
 * the counterexamples and the columns from which the truth table is drawn. A derivation is left to
 * checkDerivation, and its lines are drawn whether or not they are all correct.
 */
import { readPart } from '../../../domain/logic/connectives.ts'
import {
  type Formula,
  formulaReader,
  formulaToText,
  type parseFormula,
} from '../../../domain/logic/formula.ts'
import { bitOf, checkArgument } from '../../../domain/logic/truth.ts'
import { placesOf } from '../../../engines/text/items.ts'
import { card, code, drawing, fold, note, verdict } from '../../../kit/frames/kit/blocks.ts'
import { checkDerivation } from '../deduction/derivation.ts'
import { drawProof } from '../drawings/proof.ts'
import { assignmentText, type LogicAnswer, truthGrid } from './parts.ts'

export const validityAnswer: LogicAnswer = ({ premises: typed, conclusion: aim }, read) => {
  // One parser is made from both texts, so premises and conclusion are read in the same way.
  const parse = formulaReader(typed, aim)
  const premises = read('premises', (text) => readPremises(text, parse))
  const conclusion = read('conclusion', parse)
  const { vars, valid, consistent, counterexamples, assumed, valuesOf } = checkArgument(premises, conclusion)
  // Premises such as p and ¬p are true together in no row, so no row can refute the argument; this
  // kind of validity gets its own explanation.
  const reason = !valid
    ? `Hay ${counterexamples.length} fila(s) con premisas verdaderas y conclusión falsa.`
    : consistent
      ? 'En toda fila en que las premisas son verdaderas, la conclusión también lo es.'
      : 'Las premisas son inconsistentes (nunca son verdaderas a la vez): el argumento es válido de forma trivial.'
  const [texts, concluded] = [premises.map(formulaToText), formulaToText(conclusion)]
  const table = () => {
    // The conclusion has to stay last, because values.at(-1) below picks it to tell a confirming
    // row from a refuting one among the rows where assumed is 1.
    const values = [...premises, conclusion].map(valuesOf)
    // Reversed so that the row with all variables true comes first: for two variables 3, 2, 1, 0.
    const rows = [...assumed.keys()].reverse()
    return [
      truthGrid(
        [...vars, ...texts.map((text, at) => `P${at + 1}: ${text}`), `C: ${concluded}`],
        rows.map((m) => [
          ...vars.map((_, k) => bitOf(m, k, vars.length)),
          ...values.map((column) => column[m]!),
        ]),
        { rowClasses: rows.map((m) => assumed[m] === 1 && (values.at(-1)![m] ? 'is-hl' : 'is-refuting')) },
      ),
      note('Resaltadas: filas con todas las premisas verdaderas (en rojo, las que refutan el argumento).'),
    ]
  }
  return [
    card(
      'Resultado',
      code(`${texts.join(', ') || '∅'} ⊢ ${concluded}`),
      verdict(valid, ['Válido', 'No válido'], reason),
    ),
    !valid && card('Contraejemplo', code(assignmentText(vars, counterexamples[0]!))),
    vars.length <= 8 && fold('Tabla de verdad del argumento', table, !valid),
  ]
}

export const derivationAnswer: LogicAnswer = (_, read) => {
  const { ok, summary, lines } = read('derivation', checkDerivation)
  return [
    card(
      'Verificación',
      verdict(ok, ['Correcta', 'Revisar'], summary),
      drawing(() => drawProof(lines)),
    ),
  ]
}

/**
 * Splits the text into rows, and rows at semicolons and commas, skipping blank pieces. A leading
 * number is replaced by as many spaces instead of being cut, which keeps the places in the row: in
 * «2. ¬q» the formula still begins at 3, and that start is handed to readPart.
 */
function readPremises(text: string, parse: typeof parseFormula): Formula[] {
  // Books number them: «2. p ∨ q».
  const rows = text
    .split('\n')
    .map((row) => row.replace(/^\s*\d+[.)]\s/, (number) => ' '.repeat(number.length)))
  const premises = rows.flatMap((row, at) => {
    const parts = row.split(/[;,]/)
    const read = (part: string, start: number) => {
      try {
        return readPart(start, () => parse(part))
      } catch (error) {
        // The row is named only when there are several; blank rows count too, so the number
        // matches what was typed.
        throw rows.length > 1 ? new Error(`Línea ${at + 1}: ${(error as Error).message}`) : error
      }
    }
    return placesOf(row, parts).flatMap((start, k) => (parts[k]!.trim() ? read(parts[k]!, start) : []))
  })
  if (premises.length > 50) throw new Error('Máximo 50 premisas.')
  return premises
}

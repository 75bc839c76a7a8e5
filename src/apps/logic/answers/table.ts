/*
 * Builds the truth table of one formula and the comparison of two. tableAnswer evaluates the
 * formula once, and its rows and canonical forms are all read from that result; a conditional also
 * gets its related forms. comparison reads both formulas with a shared parser and leaves the
 * verdict to the chosen entry of QUESTIONS. The order field decides the signs in both, and in the
 * table also the direction of the rows.
 */
import {
  type Formula,
  formulaReader,
  formulaToLatex,
  formulaToText,
  parseFormula,
} from '../../../domain/logic/formula.ts'
import { normalForm } from '../../../domain/logic/minimize.ts'
import {
  checkArgument,
  checkEquivalence,
  conditionalVariants,
  rowsWhere,
  truthTable,
} from '../../../domain/logic/truth.ts'
import { counted } from '../../../engines/text/wording.ts'
import {
  badge,
  card,
  code,
  fold,
  list,
  note,
  pairs,
  paragraph,
  verdict,
} from '../../../kit/frames/kit/blocks.ts'
import { assignmentText, type LogicAnswer, type Signs, someOf, truthGrid, typeset } from './parts.ts'

const MOST_ROWS = 1024
const BADGES = {
  tautología: badge('Tautología', 'ok'),
  contradicción: badge('Contradicción', 'bad'),
  contingencia: badge('Contingencia', 'warn'),
}

export const tableAnswer: LogicAnswer = ({ order }, read) => {
  const formula = read('formula', parseFormula)
  const { vars, columns, result, trueCount, kind } = truthTable(formula)
  // The formula itself counts as a subformula: p → q has three columns, and without its two
  // variables one is left.
  const sizes = `${counted(vars.length, 'variable')} · ${counted(columns.length - vars.length, 'subfórmula')}`
  // Four rows run 3, 2, 1, 0 by default and 0, 1, 2, 3 in the order 01. The numbers stay indices
  // into result and the columns. When a table is cut, the order also decides which half of, say,
  // 2048 rows is seen.
  const rows = Array.from({ length: Math.min(result.length, MOST_ROWS) }, (_, at) =>
    order === '01' ? at : result.length - 1 - at,
  )
  return [
    paragraph(BADGES[kind], ` ${trueCount} de ${result.length} filas verdaderas · ${sizes}`),
    truthGrid(
      columns.map(({ text }) => text),
      rows.map((m) => columns.map(({ values }) => values[m]!)),
      { signs: signsOf(order), rowClasses: rows.map((m) => result[m] === 1 && 'is-hl') },
    ),
    result.length > MOST_ROWS && note(`Se muestran ${MOST_ROWS} de ${result.length} filas.`),
    card('Fórmula', typeset(formula)),
    fold('Formas normales canónicas (FND / FNC)', () => canonicalForms(vars, result)),
    variants(formula),
  ]
}

const signsOf = (order: string): Signs => (order === '01' ? '01' : 'FV')

function canonicalForms(vars: string[], result: Uint8Array) {
  // For p → q the rows 0, 1 and 3 are true and row 2 is false, which gives Σm(0, 1, 3) and ΠM(2).
  const [minterms, maxterms] = [rowsWhere(result, 1), rowsWhere(result, 0)]
  // A mask of 0 leaves no variable out, so each row becomes a full term with all variables, as a
  // canonical form requires.
  const implicants = (rows: number[]) => rows.map((value) => ({ value, mask: 0 }))
  // No rows means a constant, which has no terms to write, and more than 16 are only counted; in
  // between, the form is typeset.
  const written = (rows: number[], kind: 'sop' | 'pos', none: string, many: string) =>
    !rows.length
      ? note(none)
      : rows.length > 16
        ? note(many)
        : typeset(normalForm(implicants(rows), vars, kind))
  return [
    code(`FND = Σm(${someOf(minterms)})`),
    written(
      minterms,
      'sop',
      'Sin mintérminos: la FND es ⊥.',
      `${minterms.length} mintérminos (demasiados para escribirlos).`,
    ),
    code(`FNC = ΠM(${someOf(maxterms)})`),
    written(maxterms, 'pos', 'Sin maxtérminos: la FNC es ⊤.', `${maxterms.length} maxtérminos.`),
    note(
      'Mintérmino mₖ: fila k con la primera variable como bit más significativo (V = 1). Para la forma mínima, usa la pestaña Simplificar.',
    ),
  ]
}

function variants(formula: Formula) {
  // A formula without such variants yields an empty object, and the section is left out. The later
  // assertions rely on the inverse and contrapositive coming together with the converse.
  const { converse, inverse, contrapositive } = conditionalVariants(formula) ?? {}
  if (!converse) return null
  // Worked out for each formula, since the converse can happen to be equivalent, as in p → p; for
  // p → q it is not.
  const isEquivalent = checkEquivalence(formula, converse).equivalent
  const forms = {
    Condicional: formula,
    Recíproco: converse,
    Inverso: inverse!,
    Contrarrecíproco: contrapositive!,
  }
  return fold(
    'Condicional asociado',
    () => [
      pairs(Object.entries(forms).map(([name, variant]) => [name, { latex: formulaToLatex(variant) }])),
      list(
        [
          'El contrarrecíproco es equivalente al condicional.',
          `El recíproco ${isEquivalent ? 'es (en este caso)' : 'no es'} equivalente al condicional.`,
          'El recíproco y el inverso son siempre equivalentes entre sí.',
        ],
        'note lgk-list',
      ),
    ],
    true,
  )
}

/** What can be asked of two formulas. */
const QUESTIONS = {
  // The counterexample is a row where the two differ, so the second value is 1 - first. For p → q
  // and q → p at p = V, q = F, first is 0, which reads F for one and V for the other.
  equivalence(one: Formula, other: Formula, signs: Signs) {
    const { equivalent, vars, counterexample, first = 0 } = checkEquivalence(one, other)
    const values = `la primera vale ${signs[first]} y la segunda ${signs[1 - first]}`
    return verdict(
      equivalent,
      ['Equivalentes', 'No equivalentes'],
      equivalent
        ? `${formulaToText(one)} ≡ ${formulaToText(other)}`
        : `${formulaToText(one)} ≢ ${formulaToText(other)}. Contraejemplo: ${assignmentText(vars, counterexample, signs)} → ${values}.`,
    )
  },
  // Implication is checked as an argument with a single premise. When it is not valid there is at
  // least one counterexample, so the first can be taken.
  implication(one: Formula, other: Formula, signs: Signs) {
    const { valid, vars, counterexamples } = checkArgument([one], other)
    return verdict(
      valid,
      ['Sí implica', 'No implica'],
      valid
        ? `${formulaToText(one)} ⊨ ${formulaToText(other)}: siempre que la primera es verdadera, la segunda también.`
        : `${formulaToText(one)} ⊭ ${formulaToText(other)}. Contraejemplo: ${assignmentText(vars, counterexamples[0]!, signs)} hace verdadera la primera y falsa la segunda.`,
    )
  },
}
export type Question = keyof typeof QUESTIONS

/**
 * The question is a function called at each run, so one builder follows a choice that changes
 * after it was made.
 */
export const comparison =
  (question: () => Question): LogicAnswer =>
  ({ order, formula, formula2 }, read) => {
    const parse = formulaReader(formula, formula2)
    const one = read('formula', parse)
    const other = read('formula2', (text) => {
      // A blank second field gets its own message before the parser sees it.
      if (!text.trim()) throw new Error('Escribe la fórmula con la que se compara.')
      return parse(text)
    })
    return [card(null, QUESTIONS[question()](one, other, signsOf(order)))]
  }

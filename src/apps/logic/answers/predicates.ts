/*
 * Judges a first-order formula in the world that the definitions describe. The definitions are
 * read before the formula; one evaluator then looks up the free names, gives the verdict through
 * explain and is asked last for an undefined term. The negation and the reading in Spanish are
 * derived from the formula itself, while instances tabulates its body with a separate evaluator.
 */
import { type FolContext, parseFolDefinitions } from '../../../domain/logic/first-order/definitions.ts'
import { type Bindings, evalFol, type FolEvaluator } from '../../../domain/logic/first-order/evaluate.ts'
import {
  type FolFormula,
  freeNames,
  parseFolFormula,
  remainderNotes,
} from '../../../domain/logic/first-order/syntax.ts'
import { formatSetValue as show } from '../../../domain/sets/finite-set.ts'
import { settleItems } from '../../../engines/text/items.ts'
import { badge, card, code, fold, list, note, paragraph, warning } from '../../../kit/frames/kit/blocks.ts'
import { folFormulaToText, folTermToText, negateFol, readFolSpanish } from '../first-order-text.ts'
import { type LogicAnswer, someOf, truthGrid } from './parts.ts'

export const predicatesAnswer: LogicAnswer = ({ folDefs, folFormula }, read) => {
  const world = read('folDefs', (text) => {
    const { errors, ...defined } = parseFolDefinitions(text)
    // All errors of the definitions are reported together, and from inside the reader, so nothing
    // is evaluated in a world that is only partly defined.
    if (errors.length) throw new Error(errors.join(' · '))
    return defined
  })
  const formula = read('folFormula', parseFolFormula)
  const evaluator = evalFol(world)
  // A false ∀x P(x) would decide ∀x P(x) → Q(x) without a look at its last x, which is free.
  for (const name of freeNames(formula)) evaluator.term({ t: 'id', name })
  const { value, why } = explain(evaluator, formula, new Map())
  // Asked after explain, once the formula has been evaluated. What is said of an undefined term
  // counts as false, so a formula and its negation may both come out false; that is why the
  // negation below is given no value when a term is missing.
  const [missing, { domain }] = [evaluator.undefinedTerm(), world]
  // Only a leading word of the sentence gets a capital. A reading that begins with a name from the
  // formula keeps it as it is, since x and X can be different names.
  const reading = readFolSpanish(formula).replace(
    /^(para|existe|si|no|ni|o)\b/,
    (word) => word[0]!.toUpperCase() + word.slice(1),
  )
  // Thirteen values are formatted although twelve are shown: the thirteenth makes someOf add its
  // sign for more, without formatting a whole large domain.
  const where = domain
    ? ` en D = {${someOf(domain.slice(0, 13).map(show), 12)}} (${domain.length} elementos)`
    : ''
  return [
    card(
      'Resultado',
      code(folFormulaToText(formula)),
      paragraph(badge(value ? 'Verdadera' : 'Falsa', missing ? 'warn' : value ? 'ok' : 'bad'), where),
      list(why),
      [...settleItems(folDefs).notes, ...[folDefs, folFormula].flatMap(remainderNotes)].map((text) =>
        note(text),
      ),
      missing &&
        warning(
          `El término ${folTermToText(missing)} no está definido para algún valor. Donde falta, lo que se afirma de él se ha tomado como falso.`,
        ),
    ),
    card(
      'Negación',
      code(folFormulaToText(negateFol(formula))),
      note(
        `Se empuja ¬ hacia dentro: ¬∀ ≡ ∃¬, ¬∃ ≡ ∀¬, De Morgan y ¬(p → q) ≡ p ∧ ¬q.${missing ? '' : ` Su valor: ${value ? 'falsa' : 'verdadera'}.`}`,
      ),
    ),
    card('Lectura', paragraph(`«${reading}».`)),
    instances(world, formula),
  ]
}

/** The verdict, with the witness or counterexample of each leading quantifier. */
function explain(
  evaluator: FolEvaluator,
  node: FolFormula,
  bindings: Bindings,
): { value: boolean; why: string[] } {
  // The recursion ends at the first node that is not a quantifier, so quantifiers deeper inside
  // the formula get no witness of their own.
  if (node.type !== 'quant') return { value: evaluator.evaluate(node, bindings), why: [] }
  const { q, v, over, body } = node
  const values = evaluator.collection(over, bindings)
  const name = !over ? 'D' : 'name' in over ? over.name : 'el conjunto'
  // Each value gets a copy of the bindings, so trying one leaves nothing behind for the next or
  // for the caller.
  const at = (value: (typeof values)[number]) => new Map(bindings).set(v, value)
  const within = (value: (typeof values)[number]) => explain(evaluator, body, at(value)).why
  if (q === 'all') {
    // The search stops at the first value that fails. An empty collection has none, so the formula
    // is true for its 0 values.
    const failing = values.find((value) => !evaluator.evaluate(body, at(value)))
    return failing === undefined
      ? { value: true, why: [`Se cumple para los ${values.length} valores de ${v} en ${name}.`] }
      : { value: false, why: [`Contraejemplo: ${v} = ${show(failing)}.`, ...within(failing)] }
  }
  // Every value is tried here because the count is needed. For x > 1 in {1, 2, 3} the witnesses
  // are 2 and 3, which reads «x = 2 (y 1 más)»; for the quantifier of uniqueness the same two make
  // the formula false.
  const witnesses = values.filter((value) => evaluator.evaluate(body, at(value)))
  const [first, ...others] = witnesses
  if (first === undefined)
    return { value: false, why: [q === 'ex' ? `Ningún ${v} de ${name} lo cumple.` : 'Ninguno lo cumple.'] }
  if (q === 'ex')
    return {
      value: true,
      why: [
        `Testigo: ${v} = ${show(first)}${others.length ? ` (y ${others.length} más)` : ''}.`,
        ...within(first),
      ],
    }
  return others.length
    ? {
        value: false,
        why: [`Lo cumplen ${witnesses.length} valores: ${someOf(witnesses.slice(0, 9).map(show), 8)}.`],
      }
    : { value: true, why: [`Solo ${v} = ${show(first)} lo cumple.`] }
}

/** The body's value for each value of the first variable, or of the first two. */
function instances(world: FolContext, outer: FolFormula) {
  if (outer.type !== 'quant') return null
  const { collection, evaluate } = evalFol(world)
  // The columns must be the same for every row, as their collection is asked for without bindings.
  // A set with its items written out is therefore not used, and the table shows the outer variable
  // alone.
  const inner =
    outer.body.type === 'quant' && !(outer.body.over && 'items' in outer.body.over) ? outer.body : undefined
  const rows = collection(outer.over)
  // Without an inner quantifier a single dummy column makes the mapping below run once for each
  // row.
  const columns = inner && rows.length ? collection(inner.over) : [0]
  // The limits count cells, or rows when there is one column: 50 × 50 is still shown, 51 × 50 is
  // not.
  if (!rows.length || (inner ? rows.length * columns.length > 2500 : rows.length > 400)) return null
  const title = inner
    ? `Tabla ${outer.v} (filas) × ${inner.v} (columnas)`
    : `Instancias del cuerpo para cada ${outer.v}`
  return fold(title, () => {
    try {
      const cells = rows.map((row) =>
        columns.map((column) => {
          const bindings = new Map([[outer.v, row]])
          // Numbers are what truthGrid writes as V and F. The row labels are formatted as text, so
          // a value 0 or 1 of the domain is not taken for a truth value.
          return Number(
            inner ? evaluate(inner.body, bindings.set(inner.v, column)) : evaluate(outer.body, bindings),
          )
        }),
      )
      const headers = inner ? [`${outer.v} \\ ${inner.v}`, ...columns.map(show)] : [outer.v, 'valor']
      return [
        truthGrid(
          headers,
          rows.map((row, at) => [show(row), ...cells[at]!]),
        ),
      ]
    } catch (error) {
      // A failure while the table is built costs only the table: its message takes that place.
      return [note((error as Error).message)]
    }
  })
}

import { type Formula, formulaToText, parseFormula } from '../../../domain/logic/formula.ts'
import { normalForm } from '../../../domain/logic/minimize.ts'
import {
  checkArgument,
  checkEquivalence,
  conditionalVariants,
  rowsWhere,
  truthTable,
} from '../../../domain/logic/truth.ts'
import { counted } from '../../../engines/text/wording.ts'
import { heading, optionsOf } from '../../../kit/frames/controls.ts'
import {
  createKitForm,
  createKitOutput,
  kitButton,
  kitCode,
  kitSplit,
} from '../../../kit/frames/kit/kit-form.ts'
import { kitBadge, kitCard, kitFold, kitLazyFold, kitNote } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import {
  assignmentText,
  CONNECTIVE_KEYS,
  type LogicTab,
  type LogicTabContext,
  readingNotes,
  someOf,
  truthGrid,
  typeset,
} from './parts.ts'

const MOST_ROWS = 1024
const BADGES = {
  tautología: ['Tautología', 'ok'],
  contradicción: ['Contradicción', 'bad'],
  contingencia: ['Contingencia', 'warn'],
} as const

export function createTableTab(context: LogicTabContext): LogicTab {
  const { ctx, state } = context
  const form = createKitForm(context, 'logic')
  const signs = () => (state.order === '01' ? '01' : 'FV')
  let question = equivalence
  const comparisonNotes = () => readingNotes(context, ['formula2'], () => compare(question))
  const comparison = createKitOutput(
    () => [
      kitCard(
        null,
        h('p', {}, question(form.read('formula', parseFormula), form.read('formula2', parseFormula))),
      ),
    ],
    comparisonNotes,
  )

  const notes = () => readingNotes(context, ['formula'], load)
  const table = createKitOutput(() => {
    const formula = form.read('formula', parseFormula)
    const { vars, columns, result, trueCount, kind } = truthTable(formula)
    const sizes = `${counted(vars.length, 'variable')} · ${counted(columns.length - vars.length, 'subfórmula')}`
    const [name, tone] = BADGES[kind]
    const isAscending = state.order === '01'
    const row = (at: number) => {
      const m = isAscending ? at : result.length - 1 - at
      return { cells: columns.map(({ values }) => values[m]), cls: result[m] === 1 && 'is-hl' }
    }
    const summary = kitCard(
      'Fórmula',
      typeset(ctx, formula),
      h('p', {}, kitBadge(name, tone), ` ${trueCount} de ${result.length} filas verdaderas · ${sizes}`),
    )
    // A short table is seen whole when it comes first.
    const isShort = result.length <= 8
    return [
      !isShort && summary,
      heading('Tabla de verdad'),
      truthGrid(
        columns.map(({ text }) => text),
        Math.min(result.length, MOST_ROWS),
        row,
        signs(),
      ),
      result.length > MOST_ROWS && kitNote(`Se muestran ${MOST_ROWS} de ${result.length} filas.`),
      isShort && summary,
      kitLazyFold('Formas normales canónicas (FND / FNC)', () => canonicalForms(vars, result)),
      variants(formula),
    ]
  }, notes)

  function canonicalForms(vars: string[], result: Uint8Array) {
    const [minterms, maxterms] = [rowsWhere(result, 1), rowsWhere(result, 0)]
    const written = (rows: number[], kind: 'sop' | 'pos', none: string, many: string) =>
      !rows.length
        ? kitNote(none)
        : rows.length > 16
          ? kitNote(many)
          : typeset(
              ctx,
              normalForm(
                rows.map((value) => ({ value, mask: 0 })),
                vars,
                kind,
              ),
            )
    return [
      kitCode(`FND = Σm(${someOf(minterms)})`),
      written(
        minterms,
        'sop',
        'Sin mintérminos: la FND es ⊥.',
        `${minterms.length} mintérminos (demasiados para escribirlos).`,
      ),
      kitCode(`FNC = ΠM(${someOf(maxterms)})`),
      written(maxterms, 'pos', 'Sin maxtérminos: la FNC es ⊤.', `${maxterms.length} maxtérminos.`),
      kitNote(
        'Mintérmino mₖ: fila k con la primera variable como bit más significativo (V = 1). Para la forma mínima, usa la pestaña Simplificar.',
      ),
    ]
  }

  function variants(formula: Formula) {
    const { converse, inverse, contrapositive } = conditionalVariants(formula) ?? {}
    if (!converse) return null
    const forms = {
      Condicional: formula,
      Recíproco: converse,
      Inverso: inverse!,
      Contrarrecíproco: contrapositive!,
    }
    const notes = [
      'El contrarrecíproco es equivalente al condicional.',
      `El recíproco ${checkEquivalence(formula, converse).equivalent ? 'es (en este caso)' : 'no es'} equivalente al condicional.`,
      'El recíproco y el inverso son siempre equivalentes entre sí.',
    ]
    return kitFold(
      'Condicional asociado',
      true,
      h(
        'dl.lgk-terms',
        {},
        Object.entries(forms).flatMap(([name, variant]) => [
          h('dt', {}, name),
          h('dd', {}, typeset(ctx, variant)),
        ]),
      ),
      h(
        'ul.note.lgk-list',
        {},
        notes.map((note) => h('li', {}, note)),
      ),
    )
  }

  function equivalence(one: Formula, other: Formula) {
    const { equivalent, vars, counterexample, first = 0 } = checkEquivalence(one, other)
    if (equivalent)
      return [kitBadge('Equivalentes', 'ok'), ` ${formulaToText(one)} ≡ ${formulaToText(other)}`]
    const values = `la primera vale ${signs()[first]} y la segunda ${signs()[1 - first]}`
    return [
      kitBadge('No equivalentes', 'bad'),
      ` Contraejemplo: ${assignmentText(vars, counterexample, signs())} → ${values}.`,
    ]
  }

  function implication(one: Formula, other: Formula) {
    const { valid, vars, counterexamples } = checkArgument([one], other)
    return valid
      ? [
          kitBadge('Sí implica', 'ok'),
          ` ${formulaToText(one)} ⊨ ${formulaToText(other)}: siempre que la primera es verdadera, la segunda también.`,
        ]
      : [
          kitBadge('No implica', 'bad'),
          ` Contraejemplo: ${assignmentText(vars, counterexamples[0]!, signs())} hace verdadera la primera y falsa la segunda.`,
        ]
  }

  function load() {
    form.sync()
    table.show()
  }

  function compare(asked: typeof question) {
    question = asked
    form.sync()
    comparison.show()
    comparison.el.scrollIntoView({ block: 'nearest' })
  }

  const first = form.field('formula', 'Fórmula', '(p → q) ∧ p → q')
  const second = form.field('formula2', 'Comparar con (opcional)', '¬p ∨ q')
  const el = kitSplit(
    [
      first,
      form.symbols(CONNECTIVE_KEYS),
      h(
        '.row',
        {},
        form.choice(
          'order',
          'Orden de las filas',
          optionsOf({ VF: 'V/F (V primero)', '01': '0/1 (0 primero)' }),
          table.show,
        ),
        kitButton('Tabla', table.show, 'primary'),
      ),
      second,
      h(
        '.row',
        {},
        kitButton('≡ ¿Equivalentes?', () => compare(equivalence), '', '¿Son lógicamente equivalentes?'),
        kitButton('⊨ ¿Implica?', () => compare(implication), '', '¿La primera implica la segunda?'),
      ),
      comparison.el,
      kitNote(
        'Precedencia: ¬ > ∧ ↑ > ∨ ↓ > ⊻ > → > ↔. El → asocia por la derecha. Alias: ~ & | xor -> <-> nand nor.',
      ),
    ],
    table.el,
  )
  // A verdict does not stay beside other formulas.
  for (const field of [first, second]) field.addEventListener('input', () => comparison.el.replaceChildren())

  return {
    el,
    fields: form.fields,
    run: () => (second.contains(document.activeElement) ? compare(equivalence) : table.show()),
    onShow: table.showOnce,
    load({ formula, formula2 }) {
      load()
      if (formula) comparison.el.replaceChildren()
      if (formula2) compare(equivalence)
    },
  }
}

/*
 * Shows the table of one formula and, on request, a verdict on how it relates to a second one.
 * Both outputs belong to one form, and the `data-stale` attribute tells whether either has fallen
 * behind. Asking for the table drops a stale verdict, while asking for a verdict renews a stale
 * table, so the two go on describing the same input.
 */
import { bringIntoView } from '../../../kit/frames/answer.ts'
import { optionsOf } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { createKitForm, type KitOutput, kitButton, kitSplit } from '../../../kit/frames/kit/kit-form.ts'
import { kitNote } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { comparison, type Question, tableAnswer } from '../answers/table.ts'
import { CONNECTIVE_KEYS, type LogicTab, type LogicTabContext, readingNotes } from './parts.ts'

export function createTableTab(context: LogicTabContext): LogicTab {
  const form = createKitForm(context, 'logic')
  const table = form.output(tableAnswer, () => readingNotes(context, ['formula'], load))
  const isOld = ({ el }: KitOutput) => el.hasAttribute('data-stale')
  // Read through a closure each time the verdict runs, so it must be set before `verdict.show()`.
  let question: Question = 'equivalence'
  const verdict = form.output(
    comparison(() => question),
    () =>
      readingNotes(context, ['formula', 'formula2'], () => {
        // The table comes first, then the last question is asked again, since either formula may
        // have changed.
        showTable()
        compare(question)
      }),
  )

  function load() {
    form.sync()
    showTable()
  }

  /** What was found about another formula doesn't stand beside it. */
  function showTable() {
    table.show()
    if (isOld(verdict)) verdict.el.replaceChildren()
  }

  function compare(asked: Question) {
    question = asked
    form.sync()
    verdict.show()
    // A table that is still current is left alone, not computed twice.
    if (isOld(table)) table.show()
    bringIntoView(verdict.el.closest('[role=tabpanel]')!, verdict.el)
  }

  const first = form.field('formula', 'Fórmula', '(p → q) ∧ p → q')
  const orders = optionsOf({ VF: 'V/F (V primero)', '01': '0/1 (0 primero)' })
  const second = form.field('formula2', 'Comparar con (opcional)', '¬p ∨ q')
  const order = form.choice('order', 'Orden de las filas', orders, showTable)
  // The table and the verdict have them in their heads.
  for (const given of [first, second, order]) unsaid(given)
  return {
    el: kitSplit(
      [
        first,
        form.symbols(CONNECTIVE_KEYS),
        h('.row', {}, order, kitButton('Tabla', showTable, 'primary')),
        second,
        h(
          '.row',
          {},
          kitButton('≡ ¿Equivalentes?', () => compare('equivalence'), '', '¿Son lógicamente equivalentes?'),
          kitButton('⊨ ¿Implica?', () => compare('implication'), '', '¿La primera implica la segunda?'),
        ),
        verdict.el,
        kitNote(
          'Precedencia: ¬ > ∧ ↑ > ∨ ↓ > ⊻ > → > ↔. El → asocia por la derecha. Alias: ~ & | xor -> <-> nand nor.',
        ),
      ],
      table.el,
    ),
    fields: form.fields,
    // A second formula of blanks alone counts as none: then only the table is shown.
    run: () => (context.state.formula2.trim() ? compare('equivalence') : showTable()),
    onShow: table.showOnce,
    load({ formula, formula2 }) {
      // This calls the function `load` above, not the method itself, whose name is not in scope
      // here.
      load()
      // A new first formula removes the verdict even if it is not marked stale; a second formula
      // then brings a new one.
      if (formula) verdict.el.replaceChildren()
      if (formula2) compare('equivalence')
    },
  }
}

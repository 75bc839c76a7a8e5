import { optionsOf } from '../../../kit/frames/controls.ts'
import { createKitForm, kitButton, kitSplit } from '../../../kit/frames/kit/kit-form.ts'
import { kitNote } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { comparison, type Question, tableAnswer } from '../answers/table.ts'
import { CONNECTIVE_KEYS, type LogicTab, type LogicTabContext, readingNotes } from './parts.ts'

export function createTableTab(context: LogicTabContext): LogicTab {
  const form = createKitForm(context, 'logic')
  const table = form.output(tableAnswer, () => readingNotes(context, ['formula'], load))
  let question: Question = 'equivalence'
  const verdict = form.output(
    comparison(() => question),
    () =>
      readingNotes(context, ['formula', 'formula2'], () => {
        table.show()
        compare(question)
      }),
  )

  function load() {
    form.sync()
    table.show()
  }

  function compare(asked: Question) {
    question = asked
    form.sync()
    verdict.show()
    verdict.el.scrollIntoView({ block: 'nearest' })
  }

  const first = form.field('formula', 'Fórmula', '(p → q) ∧ p → q')
  const second = form.field('formula2', 'Comparar con (opcional)', '¬p ∨ q')
  const orders = optionsOf({ VF: 'V/F (V primero)', '01': '0/1 (0 primero)' })
  return {
    el: kitSplit(
      [
        first,
        form.symbols(CONNECTIVE_KEYS),
        h(
          '.row',
          {},
          form.choice('order', 'Orden de las filas', orders, table.show),
          kitButton('Tabla', table.show, 'primary'),
        ),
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
    run: () => (second.contains(document.activeElement) ? compare('equivalence') : table.show()),
    onShow: table.showOnce,
    load({ formula, formula2 }) {
      load()
      if (formula) verdict.el.replaceChildren()
      if (formula2) compare('equivalence')
    },
  }
}

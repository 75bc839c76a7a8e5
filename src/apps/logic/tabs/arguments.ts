/*
 * Builds the tab with two independent sections, the validity of an argument and the check of a
 * derivation, which share one form. `last` remembers the section used most recently; the tab's
 * `answer` and `run` follow it, so Enter acts on what the user was working on.
 */
import { heading } from '../../../kit/frames/controls.ts'
import { unsaid } from '../../../kit/frames/given.ts'
import { createKitForm, type KitOutput, kitButton, kitSplit } from '../../../kit/frames/kit/kit-form.ts'
import { kitFold, kitNote, kitTable } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { derivationAnswer, validityAnswer } from '../answers/arguments.ts'
import { deductionRules } from '../deduction/rules.ts'
import { CONNECTIVE_KEYS, type LogicTab, type LogicTabContext, readingNotes } from './parts.ts'

export function createArgumentsTab(context: LogicTabContext): LogicTab {
  const form = createKitForm(context, 'logic')
  // The callback runs after a note's button has rewritten the state, so the fields are synced
  // before the answer is computed again. The derivation below passes none, and so gets no offer to
  // write products.
  const validity = form.output(validityAnswer, () =>
    readingNotes(context, ['premises', 'conclusion'], () => {
      form.sync()
      validity.show()
    }),
  )
  const derivation = form.output(derivationAnswer, () => readingNotes(context, ['derivation']))
  /** What Enter does outside the fields, and what comes into view. */
  let last = validity
  function show(output: KitOutput) {
    last = output
    output.show()
  }
  const section = (output: KitOutput, ...parts: HTMLElement[]) => {
    const el = kitSplit(parts, output.el)
    // `focusin` catches moves by key, and `pointerdown` also catches taps on parts that take no
    // focus.
    for (const type of ['focusin', 'pointerdown']) {
      el.addEventListener(type, () => {
        last = output
      })
    }
    return el
  }
  // A function, because an element can stand in one place only and both sections need a row of
  // symbols.
  const keys = () => form.symbols([...CONNECTIVE_KEYS, '↵'])
  const rules = kitFold(
    'Reglas disponibles',
    false,
    kitTable(
      ['Regla', 'Nombre', 'Forma'],
      deductionRules.map(({ id, title, form }) => [id, title, form]),
    ),
    kitNote(
      'Sup abre una subprueba; PC i-j y RAA i-j la cierran. Las reglas de reemplazo (DN, DM, Conm, …) se verifican por equivalencia lógica con la línea citada.',
    ),
  )
  const steps = '1. p → q   Premisa\n2. ¬q   Premisa\n3. ¬p   MT 1, 2'
  return {
    el: h(
      'div',
      {},
      section(
        validity,
        heading('Validez de un argumento'),
        // They begin the answer.
        unsaid(form.field('premises', 'Premisas (una por línea)', 'p → q\n¬q', { rows: 3 })),
        unsaid(form.field('conclusion', 'Conclusión', '¬p')),
        keys(),
        kitButton('¿Es válido?', () => show(validity), 'primary'),
      ),
      section(
        derivation,
        heading('Deducción natural'),
        unsaid(form.field('derivation', 'Derivación (n. fórmula   Regla refs)', steps, { rows: 7 })),
        keys(),
        kitButton('Verificar derivación', () => show(derivation), 'primary'),
        rules,
      ),
    ),
    // A getter, since `last` changes after the tab has been returned.
    get answer() {
      return last.el
    },
    fields: form.fields,
    run: () => last.show(),
    onShow() {
      validity.showOnce()
      derivation.showOnce()
    },
    load(fields) {
      // The loaded values are already in the state; the fields must take them over before the
      // answer is shown. An example with a derivation opens that section, any other the validity.
      form.sync()
      show(fields.derivation ? derivation : validity)
    },
  }
}

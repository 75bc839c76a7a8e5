/*
 * Builds the operations tab, where three questions share one form: the value of an expression,
 * whether an identity holds, and a union counted by inclusion-exclusion. Each has its own output.
 * Buttons and run go through ask, which stores the fields, brings the form up to date and shows
 * the output, while load shows the value directly. The variable asked remembers the last output,
 * and the tab reports that one as its answer.
 */
import { unsaid } from '../../../kit/frames/given.ts'
import { createKitForm, type KitOutput, kitButton, kitSplit } from '../../../kit/frames/kit/kit-form.ts'
import { kitFold, kitNote } from '../../../kit/frames/kit/kit-frame.ts'
import { tgExamples } from '../../../kit/frames/tool-parts.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { lawAnswer, unionAnswer, valueAnswer } from '../answers/operations.ts'
import { LAWS } from '../examples.ts'
import { SET_KEYS, SET_OPERATORS, type SetsState, type SetsTab, type SetsTabContext } from '../state.ts'

const QUICK = ['A ∪ B', 'A ∩ B', 'A − B', 'A Δ B', 'Aᶜ', 'A × B', '𝒫(A)', '|A ∪ B|', 'A ⊆ B']

export function createOperationsTab(context: SetsTabContext): SetsTab {
  const { state, persist } = context
  const form = createKitForm(context, 'sets')
  // Handed to unionAnswer inside a function, so a change made after the output was created still
  // counts.
  let countsSets = false
  const result = form.output(valueAnswer)
  const law = form.output(lawAnswer)
  const union = form.output(unionAnswer(() => countsSets))

  /** The output that was last asked for. */
  let asked = result
  // The given fields go into the state first, so that saving, the form and the answer all see the
  // new values.
  function ask(output: KitOutput, fields: Partial<SetsState> = {}) {
    Object.assign(state, fields)
    persist()
    form.sync()
    asked = output
    output.show()
    output.el.scrollIntoView({ block: 'nearest' })
  }
  function count(ofSets: boolean) {
    // Set before ask, which shows the union at once.
    countsSets = ofSets
    ask(union)
  }

  const sets = form.field(
    'defs',
    'Conjuntos (uno por línea; U es el universo)',
    'U = {1..10}\nA = {1, 2, 3, 4}\nB = {x | x par}',
    { rows: 4 },
  )
  const expression = form.field('expr', 'Expresión', '(A ∪ B)ᶜ ∩ C')
  const left = form.field('lawL', 'Identidad: izquierda', 'A − (B ∪ C)')
  const right = form.field('lawR', 'derecha', '(A − B) ∩ (A − C)')
  const cardinals = form.field('cards', 'Cardinales (si no usas los conjuntos)', '|A|=20, |B|=15, |A∩B|=5')
  // The answers have them, and of the sets those that the expression names.
  for (const given of [sets, expression, left, right, cardinals]) unsaid(given)
  const main = kitSplit(
    [
      sets,
      expression,
      form.symbols(SET_KEYS),
      kitButton('Calcular', () => ask(result), 'primary'),
      tgExamples(
        QUICK.map((expr) => ({ label: expr, title: `Calcular ${expr}`, run: () => ask(result, { expr }) })),
      ),
      kitNote(
        "Precedencia: ᶜ > × > ∩ > ∪ = − = Δ. Alias: u n - delta ' x P() |A| n(A). Comprensión: {x ∈ U | x > 3 ∧ par(x)}.",
      ),
    ],
    result.el,
  )
  // A law from the list replaces what was typed in lawL and lawR, and is then checked like any
  // other identity.
  const known = LAWS.map(([name, lawL, lawR]) =>
    h(
      'li',
      {},
      kitButton(`${name}: ${lawL} = ${lawR}`, () => ask(law, { lawL, lawR }), 'ghost', 'Comprobar esta ley'),
    ),
  )
  const laws = kitFold(
    'Leyes del álgebra de conjuntos',
    false,
    kitSplit(
      [left, right, form.symbols(SET_OPERATORS), kitButton('¿Es una ley?', () => ask(law)), law.el],
      h('ol.st-laws', {}, known),
    ),
  )
  const principle = kitFold(
    'Principio de inclusión-exclusión',
    false,
    kitSplit(
      [
        cardinals,
        h(
          '.row',
          {},
          kitButton('Con los cardinales', () => count(false)),
          kitButton('Con los conjuntos definidos', () => count(true)),
        ),
      ],
      union.el,
    ),
  )
  // Goes back to the value of the expression, even if a law or a union was asked for last.
  function load() {
    form.sync()
    asked = result
    result.show()
  }

  return {
    el: h('div', {}, main, laws, principle),
    // A getter, since asked changes from one request to the next.
    get answer() {
      return asked.el
    },
    fields: form.fields,
    // The focus picks the question: in the inclusion-exclusion fold it is the union from the
    // written cardinals, in the laws fold the identity, and elsewhere the expression.
    run() {
      if (principle.contains(document.activeElement)) count(false)
      else ask(laws.contains(document.activeElement) ? law : result)
    },
    // An example of the Venn tab may have brought other sets.
    onShow: load,
    load,
  }
}

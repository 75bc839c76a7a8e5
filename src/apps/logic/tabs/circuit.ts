/*
 * Turns a formula into a circuit whose inputs can be switched by hand. Each run of the output
 * parses the formula, minimises it if asked, lays out and draws the gates, and then `refresh`
 * lights them. Switching an input goes through `flip` and `refresh` alone, so the drawing is not
 * rebuilt. The set `on` outlives the runs, and an input keeps its position by name when the
 * formula changes.
 */
import { type Formula, formulaToText, formulaVariables, parseFormula } from '../../../domain/logic/formula.ts'
import { normalForm, quineMcCluskey } from '../../../domain/logic/minimize.ts'
import { createValuation, formulaMinterms } from '../../../domain/logic/truth.ts'
import { checkBox } from '../../../kit/frames/controls.ts'
import { saidAs } from '../../../kit/frames/given.ts'
import { card, drawing, note, warning } from '../../../kit/frames/kit/blocks.ts'
import { createKitForm, formBehaviour, kitButton, kitSplit } from '../../../kit/frames/kit/kit-form.ts'
import { kitBadge } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { drawCircuit } from '../drawings/circuit.ts'
import { layoutCircuit } from '../drawings/circuit-layout.ts'
import { CONNECTIVE_KEYS, type LogicTab, type LogicTabContext, readingNotes } from './parts.ts'

export function createCircuitTab(context: LogicTabContext): LogicTab {
  const { state, persist } = context
  const form = createKitForm(context, 'logic')
  /** The inputs that are switched on. */
  const on = new Set<string>()

  // `behaviour` is declared further down, so it has to be read inside a function that runs later;
  // naming it directly here would throw.
  const notes = () => readingNotes(context, ['circFormula'], behaviour.load)
  const output = form.output((_, read) => {
    const typed = read('circFormula', parseFormula)
    const given = formulaVariables(typed)
    // The limit applies to the formula as typed, even if simplifying would drop inputs. Ten inputs
    // already mean 1024 rows.
    if (given.length > 10) throw new Error('Máximo 10 entradas.')
    // A formula made of constants has no variables to minimise over, so it is drawn as typed.
    const minimal =
      state.circSimplify && given.length
        ? quineMcCluskey(given.length, formulaMinterms(typed, given), [])
        : undefined
    const formula = minimal ? normalForm(minimal.chosen, given, 'sop') : typed
    // Collected again because minimising can lose inputs: (A ∧ B) ∨ (A ∧ ¬B) becomes A, and B then
    // gets no switch.
    const vars = formulaVariables(formula)
    const layout = layoutCircuit(formula, vars)
    const { el, light } = drawCircuit(layout, formula)
    const valuesOf = createValuation(vars)
    const badge = kitBadge('')

    const flip = (name: string) => {
      // `delete` tells whether the name was there, so one call both switches off and detects that
      // it was off.
      if (!on.delete(name)) on.add(name)
      refresh()
    }
    const switches = vars.map((name) => kitButton('', () => flip(name), 'lg-switch', `Entrada ${name}`))
    function refresh() {
      // The switches are read as a binary number with the first variable as its highest bit: A =
      // 1, B = 0, C = 1 gives row 5. Names left in `on` from an earlier formula are not counted.
      const row = vars.reduce((bits, name) => 2 * bits + Number(on.has(name)), 0)
      // `valuesOf` yields a value for each row of the table, and the current row picks the one to
      // light.
      const isTrue = (part: Formula) => valuesOf(part)[row] === 1
      light(isTrue)
      badge.textContent = `Salida S = ${Number(isTrue(formula))}`
      badge.dataset.kind = isTrue(formula) ? 'ok' : 'info'
      for (const [k, name] of vars.entries()) {
        Object.assign(switches[k]!, {
          textContent: `${name} = ${Number(on.has(name))}`,
          ariaPressed: String(on.has(name)),
        })
      }
    }
    // The switches and the badge are created without text and get it here for the first time.
    refresh()
    const types = layout.gates.map(({ type }) => type).reverse()
    // The set keeps each gate type once, in order of first appearance, so AND, OR, AND gives "2
    // AND · 1 OR".
    const counts = [...new Set(types)].map(
      (type) => `${types.filter((other) => other === type).length} ${type}`,
    )
    return [
      // The row stands alone in the group: there the d-pad would take one pressed button for a choice among them.
      drawing(() =>
        h('div', { role: 'group', 'aria-label': 'Entradas' }, h('.row.lg-switches', {}, switches, badge)),
      ),
      card(
        minimal ? `Circuito de ${formulaToText(formula)}` : 'Circuito',
        minimal?.rest?.isMinimal === false &&
          warning('Esta suma de productos es correcta, pero puede no ser mínima.'),
        drawing(() => h('.lgk-scroll', {}, el)),
        note(
          `${counts.join(' · ') || 'sin compuertas'}. → se traduce como ¬p ∨ q; ↔ como XNOR. Toca las entradas para ver la señal.`,
        ),
      ),
    ]
  }, notes)

  const simplify = saidAs(
    checkBox('Simplificar antes (SOP mínima)', state.circSimplify, (isOn) => {
      // The output reads this field when it runs, so it is set before `show`.
      state.circSimplify = isOn
      persist()
      output.show()
    }),
    { name: 'Simplificar antes' },
  )
  const behaviour = formBehaviour(form, output)
  return {
    el: kitSplit(
      [
        form.field('circFormula', 'Fórmula', '(A ∧ B) ∨ ¬C', { sym: 'switching' }),
        form.symbols(CONNECTIVE_KEYS),
        h('.row', {}, simplify, kitButton('Dibujar', output.show, 'primary')),
      ],
      output.el,
    ),
    ...behaviour,
  }
}

/*
 * Puts a form for minimising a logical function, given as a formula or as a list of minterms,
 * beside a map whose cells can be tapped. A run solves the input, keeps the result in `solution`,
 * draws the map and returns the minimal forms. A tap turns that same `solution` into new field
 * values, saves them and loads the form again.
 */
import { optionsOf } from '../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import { createKitForm, kitButton, kitSplit } from '../../../kit/frames/kit/kit-form.ts'
import { kitNote } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { afterTap, minimalForms, type Solution, solveMinimization } from '../answers/simplify.ts'
import { createMapCard } from '../drawings/map-card.ts'
import { CONNECTIVE_KEYS, type LogicTab, type LogicTabContext, readingNotes } from './parts.ts'

export function createSimplifyTab(context: LogicTabContext): LogicTab {
  const { state, persist } = context
  const form = createKitForm(context, 'logic')
  let solution: Solution
  const map = createMapCard((row) => {
    Object.assign(state, afterTap(solution, row))
    persist()
    load()
  })
  // Only a formula has a reading to explain, so lists of minterms get no notes.
  const notes = () => (state.simpMode === 'formula' ? readingNotes(context, ['simpFormula'], load) : [])
  const output = form.output((asked, read) => {
    try {
      solution = solveMinimization(asked, read)
    } catch (error) {
      // A failed solve leaves the earlier `solution` assigned, so the map is emptied lest old
      // cells stand beside the error. Throwing again hands the error on to the output.
      map.clear()
      throw error
    }
    map.show(solution, state.simpShow)
    return minimalForms(solution)
  }, notes)

  // It uses `byFormula` and `byMinterms`, constants declared further down, so it must not run
  // before they are assigned.
  function load() {
    form.sync()
    byFormula.hidden = state.simpMode !== 'formula'
    // Derived from the other one, so exactly one of the two stacks is visible.
    byMinterms.hidden = !byFormula.hidden
    output.show()
  }

  const plain = { sym: 'plain' } as const
  const formula = form.field('simpFormula', 'Fórmula', '¬A ∧ ¬B ∨ A ∧ B ∧ C', { sym: 'switching' })
  const variables = form.field('simpVars', 'Variables (o su número)', 'A, B, C, D', plain)
  const ones = saidAs(form.field('simpOnes', 'Mintérminos Σm', '0, 1, 2, 5-7', plain), { name: 'Σm' })
  const free = saidAs(form.field('simpDcs', 'Indiferencias X', 'ninguna', plain), { name: 'X' })
  const byFormula = h('.lgk-stack', {}, formula, form.symbols(CONNECTIVE_KEYS))
  const byMinterms = h('.lgk-stack', {}, variables, ones)
  const modes = optionsOf({ formula: 'Desde una fórmula', minterms: 'Desde mintérminos' })
  const groups = optionsOf({ sop: 'Agrupar unos (SOP)', pos: 'Agrupar ceros (POS)' })
  return {
    el: kitSplit(
      [
        h(
          '.row',
          {},
          unsaid(form.choice('simpMode', 'Entrada', modes, load)),
          unsaid(form.choice('simpShow', 'Agrupar', groups, output.show)),
        ),
        byFormula,
        byMinterms,
        h('.row', {}, free, kitButton('Simplificar', output.show, 'primary')),
        kitNote(
          'Toca una celda del mapa para cambiarla (0 → 1 → X). Numeración: la primera variable es el bit más significativo.',
        ),
      ],
      map.el,
      output.el,
    ),
    fields: form.fields,
    run: output.show,
    onKey: map.onKey,
    // An output that already has content is kept when the tab is shown again; only an empty one
    // loads.
    onShow: () => void (output.el.hasChildNodes() || load()),
    load,
  }
}

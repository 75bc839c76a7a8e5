/*
 * Draws a Venn diagram from the form's fields and lets its regions be picked to make an
 * expression. Each drawing stores its set names and its marking function in variables of the
 * closure; picks go through toggle and showSelection, which read them. useSelection writes the
 * picked regions into the state and loads the form again, which draws anew. Picks last only as
 * long as the names and the expression stay the same.
 */
import { optionsOf } from '../../../kit/frames/controls.ts'
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import { card, drawing } from '../../../kit/frames/kit/blocks.ts'
import { createKitForm, kitButton, kitSplit } from '../../../kit/frames/kit/kit-form.ts'
import { kitCard, kitNote, saidInRefusal } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { isExample } from '../../../shell/writing/examples.ts'
import { expressionOfRegions } from '../algebra/regions.ts'
import { ownExample, vennOf, withRegions } from '../answers/venn.ts'
import { drawVennDiagram } from '../drawings/venn.ts'
import { SET_OPERATORS, type SetsTab, type SetsTabContext, VENN_EXPRESSION } from '../state.ts'

export function createVennTab(context: SetsTabContext): SetsTab {
  const { state, persist } = context
  const form = createKitForm(context, 'sets')
  /** The regions that were chosen in the diagram of `question`. */
  const selection = new Set<number>()
  let question = ''
  let names: string[] = []
  // Does nothing until the first drawing, and from then on is the marking function of the latest
  // diagram.
  let mark = (_chosen: ReadonlySet<number>) => {}

  const output = form.output((asked, read) => {
    const venn = vennOf(asked, read)
    names = venn.names
    // Regions were picked under these names and this expression, so a change of either drops them.
    // A change of labels alone redraws the diagram and keeps the picks.
    if (question !== `${names}: ${asked.vennExpr}`) selection.clear()
    question = `${names}: ${asked.vennExpr}`
    const { el, select } = drawVennDiagram({ ...venn, onRegion: toggle })
    mark = select
    // Comes after names and mark are replaced, so that kept picks are marked in the new diagram.
    showSelection()
    return [
      card(
        `Venn de ${names.join(', ')}`,
        drawing(() => el),
        drawing(() => chosen),
        venn.about,
      ),
    ]
  })

  function toggle(region: number) {
    // Set.delete returns false for a region that was not picked, so one tap adds it and the next
    // removes it.
    if (!selection.delete(region)) selection.add(region)
    showSelection()
  }
  function showSelection() {
    mark(selection)
    chosen.hidden = !selection.size
    expression.textContent = expressionOfRegions([...selection], names)
  }
  function useSelection() {
    // The regions must be read into the state before the selection is cleared, and the state set
    // before load syncs the form.
    Object.assign(state, withRegions(selection, names))
    persist()
    selection.clear()
    load()
  }
  function clearSelection() {
    selection.clear()
    showSelection()
  }
  function load() {
    if (isExample(shaded.control as HTMLInputElement)) state.vennExpr = ownExample(state)
    form.sync()
    output.show()
  }
  // The functions above use this constant and the next ones, so nothing may be drawn before they
  // exist.
  const expression = h('p.st-large')
  const chosen = kitCard(
    'Regiones elegidas',
    expression,
    h(
      '.row',
      {},
      kitButton('Usar como expresión', useSelection),
      kitButton('Borrar selección', clearSelection),
    ),
  )
  const labels = optionsOf({ elements: 'Ver elementos', count: 'Ver cardinales', none: 'Sin rótulos' })
  const shaded = saidAs(form.field('vennExpr', 'Expresión a sombrear', VENN_EXPRESSION), {
    name: 'Expresión',
  })
  return {
    el: kitSplit(
      [
        shaded,
        form.symbols(SET_OPERATORS),
        saidInRefusal(form.field('vennSets', 'Conjuntos del diagrama', 'los de la expresión'), 'Conjuntos'),
        unsaid(form.choice('vennMode', 'Rótulos', labels, output.show)),
        kitButton('Dibujar', output.show, 'primary'),
        kitNote(
          'Hasta 4 conjuntos (con 4 se usan elipses: 16 regiones). Los elementos salen de los conjuntos definidos en «Operaciones». Toca regiones para construir una expresión.',
        ),
      ],
      output.el,
    ),
    fields: form.fields,
    run: output.show,
    onShow: load,
    load,
  }
}

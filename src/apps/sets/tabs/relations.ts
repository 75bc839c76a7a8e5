/*
 * Lays out the form in which a set, a relation on it and a subset are written, and leaves the
 * answer to relationAnswer through formTab.
 */
import { unsaid } from '../../../kit/frames/given.ts'
import { formTab } from '../../../kit/frames/kit/kit-form.ts'
import { kitNote, saidInRefusal } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { relationAnswer } from '../answers/relations.ts'
import type { SetsTab, SetsTabContext } from '../state.ts'

/**
 * The fields are made before the list is returned because their order on screen differs: the
 * subset goes in one row with the button, after the symbols.
 */
export const createRelationsTab = (context: SetsTabContext): SetsTab =>
  formTab(context, 'fol', relationAnswer, (form, button) => {
    const set = form.field('relA', 'Conjunto A', '{1, 2, 3, 4, 6, 12}')
    const relation = form.field('relRule', 'Relación: pares o regla en x, y', 'x ∣ y   o   (1,2), (2,3)')
    const subset = form.field('relSub', 'Subconjunto para cotas', 'ninguno')
    for (const given of [relation, subset]) unsaid(given)
    saidInRefusal(set, 'A')
    return [
      set,
      relation,
      form.symbols([...'∣≤≥>≠∧∨¬{}', ' mod ']),
      h('.row', {}, subset, button('Analizar')),
      kitNote(
        'Reglas: x ∣ y (divide), x ≤ y, (x − y) mod 3 = 0, x + y = 5… o pares (1,2), (2,3). A admite rangos: {1..10}.',
      ),
    ]
  })

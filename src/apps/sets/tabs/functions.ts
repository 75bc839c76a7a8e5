import { unsaid } from '../../../kit/frames/given.ts'
import { formTab } from '../../../kit/frames/kit/kit-form.ts'
import { kitNote } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { functionAnswer } from '../answers/functions.ts'
import type { SetsTab, SetsTabContext } from '../state.ts'

export const createFunctionsTab = (context: SetsTabContext): SetsTab =>
  formTab(context, 'fol', functionAnswer, (form, button) => {
    const domain = form.field('funA', 'Dominio A', '{0, 1, 2, 3, 4}')
    const rule = form.field('funRule', 'f: regla en x o pares', '2x mod 5   o   (1,a), (2,b)')
    // The pairs begin the answer.
    unsaid(rule)
    return [
      h('.row', {}, domain, form.field('funB', 'Codominio B', 'f(A)')),
      rule,
      form.symbols([...'{}|', ' mod ']),
      h('.row', {}, form.field('funG', 'g (para g ∘ f)', 'ninguna'), button('Analizar')),
      kitNote(
        'Regla con x: 2x + 1, x^2 mod 5, abs(x − 2)… g se aplica sobre las imágenes de f (su codominio se calcula).',
      ),
    ]
  })

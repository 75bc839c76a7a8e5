/*
 * Builds the tab for functions between sets: a form of four fields, which formTab joins with
 * functionAnswer.
 */
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import { formTab } from '../../../kit/frames/kit/kit-form.ts'
import { kitNote } from '../../../kit/frames/kit/kit-frame.ts'
import { ElementBuilder as h } from '../../../shell/ui/dom.ts'
import { functionAnswer } from '../answers/functions.ts'
import type { SetsTab, SetsTabContext } from '../state.ts'

/**
 * The fields funA, funB, funRule and funG are also what FUNCTION_EXAMPLES sets and the schema
 * holds, so a new name has to reach all three.
 */
export const createFunctionsTab = (context: SetsTabContext): SetsTab =>
  formTab(context, 'fol', functionAnswer, (form, button) => {
    const domain = saidAs(form.field('funA', 'Dominio A', '{0, 1, 2, 3, 4}'), { name: 'A' })
    const codomain = saidAs(form.field('funB', 'Codominio B', 'f(A)'), { name: 'B' })
    return [
      h('.row', {}, domain, codomain),
      // The answer has the pairs of both functions.
      unsaid(form.field('funRule', 'f: regla en x o pares', '2x mod 5   o   (1,a), (2,b)')),
      form.symbols([...'{}|', ' mod ']),
      h('.row', {}, unsaid(form.field('funG', 'g (para g ∘ f)', 'ninguna')), button('Analizar')),
      kitNote(
        'Regla con x: 2x + 1, x^2 mod 5, abs(x − 2)… g se aplica sobre las imágenes de f (su codominio se calcula).',
      ),
    ]
  })

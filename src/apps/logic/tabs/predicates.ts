/*
 * Builds a tab with two text fields, one for a domain with its definitions and one for a
 * quantified formula, and leaves the running of it to `formTab`, with `predicatesAnswer` supplying
 * the answer.
 */
import { saidAs, unsaid } from '../../../kit/frames/given.ts'
import { formTab } from '../../../kit/frames/kit/kit-form.ts'
import { kitNote } from '../../../kit/frames/kit/kit-frame.ts'
import { predicatesAnswer } from '../answers/predicates.ts'
import type { LogicTab, LogicTabContext } from './parts.ts'

export const createPredicatesTab = (context: LogicTabContext): LogicTab =>
  formTab(context, 'fol', predicatesAnswer, (form, button) => {
    // It begins the answer.
    const formula = unsaid(form.field('folFormula', 'Fórmula', '∀x ∃y (y > x)'))
    // This array sets the order on screen: the formula is created first yet stands below the
    // definitions.
    return [
      saidAs(form.field('folDefs', 'Dominio y definiciones', 'D = {1, …, 10}\nP(x) := x > 2', { rows: 4 }), {
        name: 'Con',
      }),
      formula,
      form.symbols(['∀', '∃', '∃!', ...'¬∧∨→↔∈∉∣≠≤≥>{}:↵']),
      button('Evaluar'),
      kitNote(
        '«∀x P(x)» liga solo lo siguiente; con punto o dos puntos («∀x ∈ D: …») llega hasta el final. Predicados ya hechos: par, impar, primo, divide(a,b) o a ∣ b, cuadrado. Funciones: abs, mod, mcd, mcm, sqrt, min, max.',
      ),
    ]
  })

/*
 * Builds the intervals tab: a form for named intervals and an expression over them, which formTab
 * joins with intervalAnswer.
 */
import { unsaid } from '../../../kit/frames/given.ts'
import { formTab } from '../../../kit/frames/kit/kit-form.ts'
import { kitNote } from '../../../kit/frames/kit/kit-frame.ts'
import { intervalAnswer } from '../answers/intervals.ts'
import type { SetsTab, SetsTabContext } from '../state.ts'

/**
 * The interval examples set the same two fields, ivDefs and ivExpr. Definitions go one to a line,
 * hence the three rows.
 */
export const createIntervalsTab = (context: SetsTabContext): SetsTab =>
  formTab(context, 'interval', intervalAnswer, (form, button) => [
    // The answer has those that the expression names.
    unsaid(form.field('ivDefs', 'Intervalos con nombre (opcional)', 'A = [-2, 3)\nB = (1, ∞)', { rows: 3 })),
    form.field('ivExpr', 'Expresión', 'A ∩ B ∪ {−5}'),
    form.symbols([...'∪∩−ᶜ∞ℝ∅[]{}≤≥>≠↵']),
    button('Calcular'),
    kitNote(
      "Escribe [a, b], (a, b), [a, b), {a, b} (puntos), ℝ, ∅ o desigualdades (−1 < x ≤ 3, x ≠ 0). Operaciones ∪ ∩ − ᶜ (alias u n - '). Los extremos admiten √2, π, 1/3.",
    ),
  ])

/*
 * Declares the fields that the logic app saves, with their starting texts, and derives the state
 * type from them.
 */
import * as saved from '../../kit/frames/schema.ts'
import { DERIVATION_EXAMPLES } from './examples.ts'

export const logicSchema = saved.record({
  tab: saved.place('table'),
  order: saved.choice(['VF', '01']),
  formula: '(p → q) ∧ p → q',
  formula2: '¬p ∨ q',
  simpMode: saved.choice(['minterms', 'formula']),
  simpFormula: '(A ∧ B) ∨ (¬A ∧ C) ∨ (B ∧ C)',
  simpVars: 'A, B, C, D',
  simpOnes: '0, 1, 2, 5, 6, 7, 8, 9, 10, 14',
  simpDcs: '',
  simpShow: saved.choice(['sop', 'pos']),
  premises: 'p → q\n¬q',
  conclusion: '¬p',
  derivation: DERIVATION_EXAMPLES['Prueba condicional (SH)'].derivation,
  circFormula: '(A ∧ B) ∨ ¬C → A ⊻ B',
  circSimplify: false,
  folDefs: 'D = {1, …, 10}\nP(x) := x > 2',
  folFormula: '∀x ∃y (y > x)',
})
/**
 * Derived from the schema, so a field added there is known to the tabs without a second
 * declaration.
 */
export type LogicState = saved.StateOf<typeof logicSchema>

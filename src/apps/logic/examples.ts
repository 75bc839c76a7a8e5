/** Each example is the fields that it sets. */

const table = (formula: string, formula2 = '') => ({ formula, formula2 })

/**
 * `formula2` is set even where an entry names one formula, so an example also replaces the second
 * formula of the one before.
 */
export const TABLE_EXAMPLES = {
  'Modus ponens (tautología)': table('(p → q) ∧ p → q'),
  'De Morgan': table('¬(p ∧ q)', '¬p ∨ ¬q'),
  Contrarrecíproco: table('p → q', '¬q → ¬p'),
  'Recíproco (no equivale)': table('p → q', 'q → p'),
  Exportación: table('(p ∧ q) → r', 'p → (q → r)'),
  Absorción: table('p ∨ (p ∧ q)', 'p'),
  Distributiva: table('p ∧ (q ∨ r)', '(p ∧ q) ∨ (p ∧ r)'),
  Contradicción: table('p ∧ ¬p'),
  'Contingencia con XOR': table('(p ∨ q) → (p ⊻ q)'),
  'NAND universal': table('p ↑ p', '¬p'),
}

/**
 * `as const` keeps `simpMode` the literal that the schema's choice lists; without it the type
 * would widen to string.
 */
const minterms = (simpVars: string, simpOnes: string, simpDcs = '') =>
  ({ simpMode: 'minterms', simpVars, simpOnes, simpDcs }) as const

/**
 * The free rows 10-15 let 1, 3, 5, 7 and 9 join 11, 13 and 15 in one group, D. Rows 0, 2, 8 and 10
 * are the corners, which meet across the edges as ¬B ∧ ¬D. In the majority formula the last
 * product is absorbed by A ∧ B.
 */
export const SIMPLIFY_EXAMPLES = {
  '4 variables clásico': minterms('A, B, C, D', '0, 1, 2, 5, 6, 7, 8, 9, 10, 14'),
  'Con indiferencias (BCD)': minterms('A, B, C, D', '1, 3, 5, 7, 9', '10-15'),
  'Esquinas (vuelta)': minterms('A, B, C, D', '0, 2, 8, 10'),
  '5 variables': minterms('A, B, C, D, E', '0, 2, 4, 6, 9, 13, 21, 23, 25, 29, 31'),
  '6 variables': minterms('6', '0, 2, 8, 10, 32, 34, 40, 42, 63'),
  'Mayoría de 3': {
    simpMode: 'formula',
    simpDcs: '',
    simpFormula: '(A ∧ B) ∨ (A ∧ C) ∨ (B ∧ C) ∨ (A ∧ B ∧ C)',
  } as const,
}

const argument = (premises: string[], conclusion: string) => ({ premises: premises.join('\n'), conclusion })

/**
 * Both fallacies fail at p false, q true: there the premises hold and the conclusion does not.
 */
export const ARGUMENT_EXAMPLES = {
  'Modus tollens': argument(['p → q', '¬q'], '¬p'),
  'Silogismo hipotético': argument(['p → q', 'q → r'], 'p → r'),
  'Silogismo disyuntivo': argument(['p ∨ q', '¬p'], 'q'),
  'Dilema constructivo': argument(['p → q', 'r → s', 'p ∨ r'], 'q ∨ s'),
  'Falacia: afirmar el consecuente': argument(['p → q', 'q'], 'p'),
  'Falacia: negar el antecedente': argument(['p → q', '¬p'], '¬q'),
}

/**
 * Numbers come from the position, so inserting a step shifts the lines that later steps cite. The
 * fourth step 'q: MP 1, 3' becomes '4. q   MP 1, 3'.
 */
const steps = (...lines: string[]) => ({
  derivation: lines.map((line, at) => `${at + 1}. ${line.replace(': ', '   ')}`).join('\n'),
})

export const DERIVATION_EXAMPLES = {
  'MP y MT encadenados': steps(
    'p → q: Premisa',
    'q → r: Premisa',
    '¬r: Premisa',
    '¬q: MT 2, 3',
    '¬p: MT 1, 4',
  ),
  'Prueba condicional (SH)': steps(
    'p → q: Premisa',
    'q → r: Premisa',
    'p: Sup',
    'q: MP 1, 3',
    'r: MP 2, 4',
    'p → r: PC 3-5',
  ),
  'Reducción al absurdo': steps(
    'p → q: Premisa',
    'p → ¬q: Premisa',
    'p: Sup',
    'q: MP 1, 3',
    '¬q: MP 2, 3',
    'q ∧ ¬q: Conj 4, 5',
    '¬p: RAA 3-6',
  ),
  'De Morgan y SD': steps('¬(p ∧ q): Premisa', 'p: Premisa', '¬p ∨ ¬q: DM 1', '¬¬p: DN 2', '¬q: SD 3, 4'),
  'Con un error': steps('p → q: Premisa', 'q: Premisa', 'p: MP 1, 2'),
}

const over = (folDefs: string, folFormula: string) => ({ folDefs, folFormula })

/**
 * The first is false on its finite domain, as nothing exceeds x = 10. In 'Predicado propio' the
 * witness is 6, the one multiple of 3 above 4 up to 8.
 */
export const PREDICATE_EXAMPLES = {
  'Para todo x existe y mayor': over('D = {1, …, 10}', '∀x ∃y (y > x)'),
  'Existe un mínimo': over('D = {1, …, 10}', '∃x ∀y (x ≤ y)'),
  'Pares no primos (salvo 2)': over('D = {1, …, 20}', '∀x (par(x) ∧ x ≠ 2 → ¬primo(x))'),
  Divisibilidad: over('D = {1, 2, 3, 4, 6, 12}', '∀x ∃y (x ∣ y ∧ y ∣ 12)'),
  'Predicado propio': over('D = {1, …, 8}\nP(x) := x mod 3 = 0\nQ(x) := x > 4', '∃x (P(x) ∧ Q(x))'),
  'Relación por extensión': over(
    'D = {a, b, c}\nR = {(a,b), (b,c), (a,c)}',
    '∀x ∀y ∀z (R(x,y) ∧ R(y,z) → R(x,z))',
  ),
  'Existe uno solo': over('D = {-3, …, 3}', '∃!x (x * x = 0)'),
}

/** Each example is the fields that it sets. */

const DEFAULT_SETS = 'U = {1..12}\nA = {1..6}\nB = {x | x par}\nC = {x | x primo}'

const operation = (expr: string, defs = DEFAULT_SETS) => ({ defs, expr })

/**
 * The schema in state.ts takes its starting values from the first entry by its key, so that key
 * has to be renamed in both places.
 */
export const OPERATION_EXAMPLES = {
  'Complemento de una unión': operation('(A ∪ B)ᶜ ∩ C'),
  'Diferencia simétrica': operation('A Δ B'),
  'Conjunto potencia': operation('𝒫(A)', 'A = {a, b, c}'),
  'Producto cartesiano': operation('A × B', 'A = {1, 2, 3}\nB = {a, b}'),
  'Por comprensión': operation('{x ∈ U | x mod 3 = 0 ∧ x > 10}', 'U = {1..20}'),
  '¿Es un subconjunto?': operation('A ∩ B ⊆ A ∪ C'),
  'Un conjunto como elemento': operation('{∅} ∈ 𝒫(A)', 'A = {∅, {∅}}'),
}

/**
 * Without defs the key is left out altogether, so the example brings no sets of its own. vennSets
 * is given even when empty, which replaces names from before.
 */
const venn = (vennExpr: string, vennSets = '', defs?: string) => ({
  vennExpr,
  vennSets,
  ...(defs && { defs }),
})

/**
 * The difference of A and B lists all three sets, as its expression alone would give a diagram of
 * two.
 */
export const VENN_EXAMPLES = {
  Intersección: venn('A ∩ B'),
  'De Morgan': venn('(A ∪ B)ᶜ'),
  'Diferencia entre tres conjuntos': venn('A − B', 'A, B, C'),
  'Al menos dos de tres': venn('(A ∩ B) ∪ (A ∩ C) ∪ (B ∩ C)'),
  'Pares, primos y pequeños': venn('(A ∪ B) ∩ Cᶜ', '', DEFAULT_SETS),
  'Cuatro conjuntos': venn(
    '(A ∩ B) Δ (C ∪ D)',
    '',
    'U = {1..20}\nA = {1..10}\nB = {x | x par}\nC = {x | 3 ∣ x}\nD = {x | x primo}',
  ),
}

const interval = (ivExpr: string, ivDefs = '') => ({ ivDefs, ivExpr })

/**
 * The first key is also read by state.ts. Its intersection is [-2, 3) ∩ (1, ∞) = (1, 3), to which
 * the point −5 is added.
 */
export const INTERVAL_EXAMPLES = {
  'Intersección y un punto': interval('A ∩ B ∪ {−5}', 'A = [-2, 3)\nB = (1, ∞)'),
  Complemento: interval('Aᶜ', 'A = [0, 1) ∪ (2, 4]'),
  Diferencia: interval('A − B', 'A = [0, 10]\nB = (3, 5]'),
  Desigualdades: interval('−1 < x ≤ 3 ∩ x ≠ 0'),
  'Extremos irracionales': interval('[√2, π] ∩ (3/2, 4)'),
  'La recta sin dos puntos': interval('ℝ − {−1, 1}'),
}

const relation = (relA: string, relRule: string, relSub = '') => ({ relA, relRule, relSub })

/**
 * The first key is also read by state.ts. In the last entry, 1 goes with 4 and 4 with 1, but 1 not
 * with itself, which breaks transitivity.
 */
export const RELATION_EXAMPLES = {
  'Divisores de 12': relation('{1, 2, 3, 4, 6, 12}', 'x ∣ y', '{2, 3}'),
  'Congruencia módulo 3': relation('{1..9}', '(x − y) mod 3 = 0'),
  'Un orden total': relation('{1..5}', 'x ≤ y', '{2, 4}'),
  'Un orden que no es retículo': relation('{2, 3, 4, 5, 60}', 'x divide a y', '{2, 3}'),
  'Por pares': relation('{a, b, c}', '(a,b), (b,c)'),
  'Simétrica, no transitiva': relation('{1..4}', 'x + y = 5'),
}

const map = (funA: string, funB: string, funRule: string, funG = '') => ({ funA, funB, funRule, funG })

/**
 * The first key is also read by state.ts: 2x mod 5 sends 0 to 4 to 0, 2, 4, 1, 3, so nothing
 * repeats or is left out, whereas x^2 mod 5 gives 0, 1, 4, 4, 1.
 */
export const FUNCTION_EXAMPLES = {
  'Una biyección': map('{0..4}', '{0..4}', '2x mod 5', 'x + 1'),
  'Ni inyectiva ni sobreyectiva': map('{0..4}', '{0..4}', 'x^2 mod 5'),
  'Sobreyectiva sobre su imagen': map('{-2..2}', '', 'x^2'),
  'Inyectiva, por pares': map('{1, 2}', '{a, b, c}', '(1,a), (2,b)'),
  'Se sale del codominio': map('{0..4}', '{0..4}', 'x + 1'),
  'Dos imágenes': map('{1, 2}', '{a, b}', '(1,a), (1,b), (2,b)'),
}

/**
 * Name, left side and right side, in the order in which the operations tab takes them apart to
 * fill lawL and lawR; as const keeps them tuples of three.
 */
export const LAWS = [
  ['Conmutativa', 'A ∪ B', 'B ∪ A'],
  ['Asociativa', '(A ∩ B) ∩ C', 'A ∩ (B ∩ C)'],
  ['Distributiva de ∩', 'A ∩ (B ∪ C)', '(A ∩ B) ∪ (A ∩ C)'],
  ['Distributiva de ∪', 'A ∪ (B ∩ C)', '(A ∪ B) ∩ (A ∪ C)'],
  ['De Morgan (unión)', '(A ∪ B)ᶜ', 'Aᶜ ∩ Bᶜ'],
  ['De Morgan (intersección)', '(A ∩ B)ᶜ', 'Aᶜ ∪ Bᶜ'],
  ['Absorción', 'A ∪ (A ∩ B)', 'A'],
  ['Idempotencia', 'A ∩ A', 'A'],
  ['Identidad', 'A ∪ ∅', 'A'],
  ['Complemento', 'A ∪ Aᶜ', 'U'],
  ['Involución', '(Aᶜ)ᶜ', 'A'],
  ['Diferencia', 'A − B', 'A ∩ Bᶜ'],
  ['Diferencia de una unión', 'A − (B ∪ C)', '(A − B) ∩ (A − C)'],
  ['Diferencia simétrica', 'A Δ B', '(A ∪ B) − (A ∩ B)'],
] as const

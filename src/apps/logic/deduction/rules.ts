/*
 * Holds the table of deduction rules and decides whether a rule of inference leads from cited
 * formulas to a conclusion. checkRuleApplication tries the cited formulas in every order against
 * the rule's `follows`, which compares shapes and not truth values. Rules of replacement have no
 * `follows` and are left to the caller, as are those that open or close subproofs or state a
 * premise.
 */
import type { Connective } from '../../../domain/logic/connectives.ts'
import { formulasEqual as equal, type Formula, formulaToText } from '../../../domain/logic/formula.ts'

export interface DeductionRule {
  /**
   * derivation.ts treats 'P', 'Sup', 'PC' and 'RAA' specially by these ids, so renaming one here
   * means changing it there too.
   */
  id: string
  title: string
  form: string
  /** What a line may call it besides its id and its title. */
  names?: string[]
  /** How many lines it cites. */
  refs: number
  /** For a rule of inference: whether the conclusion follows from the cited formulas in this order, and what it needs. */
  follows?(conclusion: Formula, ...cited: Formula[]): boolean
  /**
   * The message when no order fits. The two dilemmas have none and get one worked out in
   * checkRuleApplication.
   */
  needs?: string
  /** A rule of replacement is judged by equivalence alone. */
  replacement?: true
}

const replacement = (id: string, title: string, form: string, ...names: string[]): DeductionRule => ({
  id,
  title,
  form,
  names,
  refs: 1,
  replacement: true,
})

/**
 * The order matters to the random test, which takes rules out of this table by position.
 */
export const deductionRules: DeductionRule[] = [
  { id: 'P', title: 'Premisa', form: '—', names: ['prem', 'pr'], refs: 0 },
  {
    id: 'Sup',
    title: 'Supuesto (abre subprueba)',
    form: '—',
    names: ['supuesto', 'hip', 'hipótesis'],
    refs: 0,
  },
  {
    id: 'MP',
    title: 'Modus ponens',
    form: 'A → B, A ⊢ B',
    names: ['mpp', 'pp', 'modus ponendo ponens', 'e→'],
    refs: 2,
    // `is` must come first: it narrows the type, so that `a` and `b` can be read from the
    // conditional.
    follows: (to, arrow, a) => is('imp', arrow) && equal(arrow.a, a) && equal(arrow.b, to),
    needs: 'MP necesita A → B y A para concluir B.',
  },
  {
    id: 'MT',
    title: 'Modus tollens',
    form: 'A → B, ¬B ⊢ ¬A',
    names: ['mtt', 'tt', 'modus tollendo tollens'],
    refs: 2,
    // Both denials must be written with ¬, though `opposed` alone would accept less: from p → ¬q
    // and q, this refuses ¬p until q has been turned into ¬¬q.
    follows: (to, arrow, notB) =>
      is('imp', arrow) &&
      notB.type === 'not' &&
      to.type === 'not' &&
      opposed(arrow.b, notB) &&
      opposed(arrow.a, to),
    needs: 'MT necesita A → B y ¬B para concluir ¬A.',
  },
  {
    id: 'SH',
    title: 'Silogismo hipotético',
    form: 'A → B, B → C ⊢ A → C',
    names: ['sil hip', 'hs'],
    refs: 2,
    follows: (to, p, q) =>
      is('imp', to) &&
      is('imp', p) &&
      is('imp', q) &&
      equal(p.b, q.a) &&
      equal(to.a, p.a) &&
      equal(to.b, q.b),
    needs: 'SH necesita A → B y B → C para concluir A → C.',
  },
  {
    id: 'SD',
    title: 'Silogismo disyuntivo',
    form: 'A ∨ B, ¬A ⊢ B',
    names: ['sil dis', 'mtp', 'tp', 'modus tollendo ponens'],
    refs: 2,
    // Here the denied formula need not begin with ¬: ¬p ∨ q with p gives q.
    follows: (to, either, denied) =>
      is('or', either) &&
      ((opposed(either.a, denied) && equal(either.b, to)) ||
        (opposed(either.b, denied) && equal(either.a, to))),
    needs: 'SD necesita A ∨ B y la negación de uno de los dos para concluir el otro.',
  },
  {
    id: 'Simp',
    title: 'Simplificación',
    form: 'A ∧ B ⊢ A',
    names: ['e∧'],
    refs: 1,
    follows: (to, both) => is('and', both) && (equal(both.a, to) || equal(both.b, to)),
    needs: 'Simp necesita A ∧ B y concluye A o B.',
  },
  {
    id: 'Conj',
    title: 'Conjunción',
    form: 'A, B ⊢ A ∧ B',
    names: ['adj', 'adjunción', 'i∧'],
    refs: 2,
    // Because the cited lines are tried in both orders, A and B also yield B ∧ A.
    follows: (to, a, b) => is('and', to) && equal(to.a, a) && equal(to.b, b),
    needs: 'Conj une las dos líneas citadas: A, B ⊢ A ∧ B.',
  },
  {
    id: 'Ad',
    title: 'Adición',
    form: 'A ⊢ A ∨ B',
    names: ['i∨'],
    refs: 1,
    follows: (to, a) => is('or', to) && (equal(to.a, a) || equal(to.b, a)),
    needs: 'Ad concluye A ∨ B a partir de A.',
  },
  {
    id: 'DC',
    title: 'Dilema constructivo',
    form: 'A → B, C → D, A ∨ C ⊢ B ∨ D',
    refs: 3,
    follows: (to, p, q, either) => isDilemma(p, q, either, to, equal),
  },
  {
    id: 'DD',
    title: 'Dilema destructivo',
    form: 'A → B, C → D, ¬B ∨ ¬D ⊢ ¬A ∨ ¬C',
    refs: 3,
    // The roles are swapped compared with DC: the conclusion denies the antecedents and the cited
    // disjunction denies the consequents, hence `opposed` in place of `equal`.
    follows: (to, p, q, either) => isDilemma(p, q, to, either, opposed),
  },
  {
    id: 'Res',
    title: 'Resolución',
    form: 'A ∨ B, ¬A ∨ C ⊢ B ∨ C',
    refs: 2,
    follows: resolves,
    needs: 'Res: elimina un literal y su negación de dos disyunciones y une el resto.',
  },
  {
    id: 'Reit',
    title: 'Reiteración',
    form: 'A ⊢ A',
    refs: 1,
    follows: equal,
    needs: 'Reit copia la fórmula tal cual.',
  },
  { id: 'PC', title: 'Prueba condicional', form: '[A … B] ⊢ A → B', names: ['cp', 'ti'], refs: 2 },
  { id: 'RAA', title: 'Reducción al absurdo', form: '[A … ⊥] ⊢ ¬A', names: ['absurdo'], refs: 2 },
  replacement('DN', 'Doble negación', '¬¬A ⇔ A'),
  replacement('DM', 'De Morgan', '¬(A ∧ B) ⇔ ¬A ∨ ¬B'),
  replacement('Conm', 'Conmutativa', 'A ∧ B ⇔ B ∧ A'),
  replacement('Asoc', 'Asociativa', '(A ∨ B) ∨ C ⇔ A ∨ (B ∨ C)'),
  replacement('Dist', 'Distributiva', 'A ∧ (B ∨ C) ⇔ (A ∧ B) ∨ (A ∧ C)'),
  replacement(
    'Contrap',
    'Contraposición',
    'A → B ⇔ ¬B → ¬A',
    'contrarrecíproca',
    'contrarrecíproco',
    'transposición',
    'trans',
  ),
  replacement('Impl', 'Implicación material', 'A → B ⇔ ¬A ∨ B', 'implicación', 'im', 'imp'),
  replacement(
    'Bicond',
    'Equivalencia (bicondicional)',
    'A ↔ B ⇔ (A → B) ∧ (B → A)',
    'equivalencia',
    'equiv',
    'bicondicional',
    'bic',
  ),
  replacement('Exp', 'Exportación', '(A ∧ B) → C ⇔ A → (B → C)'),
  replacement('Idem', 'Idempotencia', 'A ∨ A ⇔ A', 'tautología', 'taut'),
  replacement('Abs', 'Absorción', 'A ∨ (A ∧ B) ⇔ A'),
]

/** Empty when the rule of inference applies with the cited formulas in some order; else what it needs. */
export function checkRuleApplication(
  { id, follows, needs, form }: DeductionRule,
  conclusion: Formula,
  cited: Formula[],
): string {
  // Expects a rule that has `follows`; for the others the call would throw. With at most three
  // references there are no more than six orders to try.
  if (orders(cited).some((order) => follows!(conclusion, ...order))) return ''
  if (needs) return needs
  // Reached for the dilemmas. With two conditionals, a disjunction among the cited lines and a
  // disjunction as conclusion, the ingredients are there and only their arrangement is wrong;
  // otherwise the message lists what must be cited.
  const count = (op: Connective) => cited.filter((formula) => is(op, formula)).length
  return count('imp') === 2 && count('or') && is('or', conclusion)
    ? `La forma no coincide con ${form}.`
    : `${id} necesita dos condicionales y una disyunción.`
}

/** One is the negation of the other. */
export function opposed(one: Formula, other: Formula): boolean {
  // A single ¬ must make the difference: ¬¬p and ¬p are opposed, while ¬¬p and p are not.
  return (one.type === 'not' && equal(one.a, other)) || (other.type === 'not' && equal(other.a, one))
}

function is(op: Connective, formula: Formula): formula is Formula & { type: 'bin' } {
  return formula.type === 'bin' && formula.op === op
}

/**
 * Builds all permutations by putting each item first in turn. An empty list gives one empty order,
 * which ends the recursion; toSpliced copies, so the input stays as it is.
 */
const orders = <Item>(items: Item[]): Item[][] =>
  items.length
    ? items.flatMap((item, at) => orders(items.toSpliced(at, 1)).map((rest) => [item, ...rest]))
    : [[]]

/**
 * The left disjuncts go with `p` and the right ones with `q`. For r ∨ p and s ∨ q, the order that
 * fits has r → s as `p` and p → q as `q`; citing the conditionals the other way round works
 * because the caller permutes them.
 */
function isDilemma(p: Formula, q: Formula, antecedents: Formula, consequents: Formula, match: typeof equal) {
  if (!(is('imp', p) && is('imp', q) && is('or', antecedents) && is('or', consequents))) return false
  return (
    match(antecedents.a, p.a) &&
    match(antecedents.b, q.a) &&
    match(consequents.a, p.b) &&
    match(consequents.b, q.b)
  )
}

function resolves(conclusion: Formula, one: Formula, other: Formula): boolean {
  // Flattens nested disjunctions, so grouping does not matter: (p ∨ q) ∨ r gives p, q, r.
  const disjuncts = (formula: Formula): Formula[] =>
    is('or', formula) ? [...disjuncts(formula.a), ...disjuncts(formula.b)] : [formula]
  // A text that is the same for disjunctions differing only in order, repetition or ⊥. Dropping ⊥
  // makes p and ¬p resolve to it: nothing is left over, which equals the empty text of a lone ⊥.
  const asSet = (formulas: Formula[]) =>
    [...new Set(formulas.map(formulaToText))]
      .filter((text) => text !== '⊥')
      .sort()
      .join()
  const [left, right, wanted] = [disjuncts(one), disjuncts(other), asSet(disjuncts(conclusion))]
  // Exactly one opposed pair is removed at a time. From p ∨ q and ¬p ∨ ¬q this accepts q ∨ ¬q or p
  // ∨ ¬p but not ⊥, which does not follow.
  return left.some((a, i) =>
    right.some(
      (b, j) => opposed(a, b) && asSet([...left.toSpliced(i, 1), ...right.toSpliced(j, 1)]) === wanted,
    ),
  )
}

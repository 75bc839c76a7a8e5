/** What an error is about: by this, and never by its sentence, the calculator chooses what else it says and offers. */
export type ErrorCode =
  | 'syntax'
  | 'no-value'
  | 'no-definition'
  | 'equation'
  | 'function-equation'
  | 'inequality'
  | 'probability'
  | 'congruence'
  | 'exam'
  | 'log-zero'
  | 'singular'
  | 'resource-limit'
  | 'zero-over-zero'
  | 'division-zero'
  | 'undefined'
  | 'overflow'

/** A formula that cannot be read as a calculation, with the Spanish sentence that says why. */
export class FormulaError extends Error {
  override name = 'FormulaError'

  constructor(
    message: string,
    readonly code?: ErrorCode,
  ) {
    super(message)
  }
}

/** What 3x ≡ 4 (mod 7) and 17⁻¹ mod 3120 are about, wherever they are typed. */
export const congruence = () =>
  new FormulaError(
    'Las congruencias y los inversos módulo m se calculan en Teoría de números, en Modular.',
    'congruence',
  )

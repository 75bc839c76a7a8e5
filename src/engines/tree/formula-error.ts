/** A formula that cannot be read as a calculation, with the Spanish sentence that says why. */
export class FormulaError extends Error {
  override name = 'FormulaError'
}

import { evaluateExactly } from '../../engines/exact/evaluate.ts'

/**
 * The exact value of a formula that the user writes to check a count, with warnings where it can be read two ways.
 * What cannot be read throws a `CombinatoricsError` with the sentence to show.
 */
export function auditFormula(text: string): { num: bigint; den: bigint; warnings: string[] } {
  return evaluateExactly(text)
}

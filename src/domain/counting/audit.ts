import { evaluateExactly } from '../../engines/exact/evaluate.ts'
import { plainSigns } from '../../engines/typed/signs.ts'

/**
 * The exact value of a formula that the user writes to check a count, with warnings where it can be read two ways.
 * What cannot be read throws a `CombinatoricsError` with the sentence to show.
 */
export function auditFormula(text: string): { num: bigint; den: bigint; warnings: string[] } {
  return evaluateExactly(
    plainSigns(text)
      // In PR(3; 2, 1) the sign says more than a comma.
      .replace(/(?<!PR)(\(\s*\d+\s*);(?=\s*\d+\s*\))/gi, '$1,')
      .replace(/(?<=\d)\s*x\s*(?=\d)/gi, '*'),
  )
}

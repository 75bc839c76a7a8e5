import { isDoubtful } from '../tree/number-marks.ts'

/**
 * What this program writes into a plain field: beside 2,5 its 3.125 would become thousands, and 3.1250 doesn't. Where somebody has
 * `typed` 1,234, its 12.25 would make that a thousand: 12.2500 tells nothing of who writes. A formula field has points of its own.
 */
export function withoutDoubt(text: string, typed = ''): string {
  const isBesideDoubt = /\d,\d/.test(typed) && typed.match(/[\d.,]+/g)?.some(isDoubtful)
  return text.replace(
    /(?<![\w.])(\d+\.(\d+))(e[-+]?\d+)?(?![\d.])/g,
    (numeral, digits: string, decimals: string, power = '') =>
      isBesideDoubt || isDoubtful(numeral)
        ? digits + '0'.repeat(Math.max(1, 4 - decimals.length)) + power
        : numeral,
  )
}

/**
 * LaTeX that this program puts into a formula field. Its points are set in a way of their own: they say nothing of how the user
 * writes numbers, and 3.125 stays what it is beside 2,5.
 */
export const withOwnPoints = (latex: string) => latex.replace(/(?<=\d)\.(?=\d)/g, OWN_POINT)
export const withPlainPoints = (latex: string) => latex.replaceAll(OWN_POINT, '.')
const OWN_POINT = String.raw`\mathrm{.}`

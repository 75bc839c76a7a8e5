import { readNumber } from '../../engines/typed/numbers.ts'

/** Powers of ten of a metre, by the prefix. */
const POWERS: Record<string, number> = { k: 3, '': 0, d: -1, c: -2, m: -3 }

/** Reads the lengths of one figure, which may have their units: all count in that of the first, as the answers do. */
export function lengthReader(): (text: string) => number | null {
  let first: number | undefined
  return (text) => {
    const [, number = text, prefix] = /^(.*[\d)])\s*([kdcm]?)m\.?\s*$/.exec(text) ?? []
    const value = readNumber(number)
    if (value === null || prefix === undefined) return value
    first ??= POWERS[prefix]!
    return Number((value * 10 ** (POWERS[prefix]! - first)).toPrecision(15))
  }
}

import { readNumber } from '../../engines/typed/numbers.ts'

/** Powers of ten of a metre, by the prefix. */
const POWERS: Record<string, number> = { k: 3, '': 0, d: -1, c: -2, m: -3 }

const WITH_UNIT = /^(.*[\d)])\s*([kdcm]?)m\.?\s*$/

/** Somebody's height of 1,6 beside 2 km is none of km, and a distance of 30 beside his 160 cm none of cm. */
export function lackUnits(texts: readonly string[]): boolean {
  const prefixes = texts.filter((text) => Number(text) !== 0).map((text) => WITH_UNIT.exec(text)?.[2])
  return prefixes.includes(undefined) && prefixes.some(Boolean)
}

/** The unit of the answers about a figure with these lengths: that of the first that has one. */
function lengthUnit(texts: readonly string[]): string | undefined {
  const prefix = texts.map((text) => WITH_UNIT.exec(text)?.[2]).find((found) => found !== undefined)
  return prefix === undefined ? undefined : `${prefix}m`
}

/** What follows the lengths, areas and volumes of its answers: « cm²», or nothing. */
export function unitEndings(texts: readonly string[]) {
  const unit = lengthUnit(texts)
  const power = (sign: string) => (unit ? ` ${unit}${sign}` : '')
  return { length: power(''), area: power('²'), volume: power('³') }
}

/** Reads the lengths of one figure, which may have their units: all count in that of the first, as the answers do. */
export function lengthReader(): (text: string) => number | null {
  let first: number | undefined
  return (text) => {
    const [, number = text, prefix] = WITH_UNIT.exec(text) ?? []
    const value = readNumber(number)
    if (value === null || prefix === undefined) return value
    first ??= POWERS[prefix]!
    return Number((value * 10 ** (POWERS[prefix]! - first)).toPrecision(15))
  }
}

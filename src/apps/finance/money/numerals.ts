/** Numbers as people type them, read without passing through a double. */
import { type DecimalNumber, decimal } from './decimal.ts'

/** `−1,5`, `200 000`, `2e-3`: a comma is the decimal mark. Undefined for anything else. */
export function parseNumeral(text: string): DecimalNumber | undefined {
  const plain = text
    .trim()
    .replace(/[−–]/g, '-')
    .replace(/(?<=\d)\s(?=\d{3}(?!\d))/g, '')
    .replace(',', '.')
  return /^[+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?\d+)?$/i.test(plain)
    ? decimal(plain).toSignificantDigits()
    : undefined
}

/** An amount in a list, where a comma before exactly three digits groups them: `2,000.50`, `2000,50`. */
export function parseListedAmount(text: string): DecimalNumber | undefined {
  return parseNumeral(/^[+-]?[1-9]\d*(,\d{3})+(\.\d*)?$/.test(text) ? text.replaceAll(',', '') : text)
}

/** The entries of a list: one in each line, or between semicolons. */
export const entriesOf = (text: string) =>
  text
    .split(/[\n;]/)
    .map((entry) => entry.trim())
    .filter(Boolean)

/** Numbers as people type them, read without passing through a double. */
import { settleAmount } from '../../../engines/tree/number-marks.ts'
import { joinThousands, withoutGroups as withoutSureGroups } from '../../../engines/tree/plain-numeral.ts'
import { type DecimalNumber, decimal } from './decimal.ts'

/** `−1,5`, `200 000`, `1.000.000`, `1,500.25`, `2e-3`: a lone comma is the decimal mark. Undefined for anything else. */
export function parseNumeral(text: string): DecimalNumber | undefined {
  const plain = withoutGroups(text.trim()).replace(/[−–]/g, '-').replace(',', '.')
  return /^[+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?\d+)?$/i.test(plain)
    ? decimal(plain).toSignificantDigits()
    : undefined
}

/** A text without those marks between thousands that cannot be decimal marks. */
export const withoutGroups = (text: string) => joinThousands(text).replace(/[\d.,]+/g, withoutSureGroups)

/** Money, where the one mark of `12.345` parts thousands. */
export const parseAmount = (text: string): DecimalNumber | undefined => parseNumeral(settleAmount(text).text)

/** The entries of a list: one in each line, or between semicolons. */
export const entriesOf = (text: string) =>
  text
    .split(/[\n;]/)
    .map((entry) => entry.trim())
    .filter(Boolean)

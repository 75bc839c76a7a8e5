import { listMean, listSum } from '../../../domain/statistics/lists.ts'
import { convertedLike } from '../book/columns.ts'
import type { ComputedSheet } from '../book/exchange.ts'
import { leftOutRemarks, uncountedRemark } from '../book/left-out.ts'
import { formulaRemarks, numeralRemark, type Remark } from '../book/remarks.ts'
import { addressOf, placesIn, type Rectangle } from '../language/address.ts'
import { formatCellValue } from '../values/format.ts'
import { isAmount, isMeasure, numericValue, type SheetMeasure } from '../values/measure.ts'
import { isSheetError } from '../values/value.ts'

/** What a cell computes, with more digits than the grid has room for, and what is to be said of it; or what is wrong. */
export function resultLine(sheet: ComputedSheet, address: string, decimalComma: boolean): Remark {
  const { name, values } = sheet
  const { value = null, formula = false } = values.get(address) ?? {}
  if (isSheetError(value)) return { text: `${value.error}: ${value.msg}` }
  const uncounted = !formula && isAmount(value) ? uncountedRemark(sheet, address) : undefined
  if (!formula && !isMeasure(value)) return numeralRemark(sheet, address) ?? uncounted ?? { text: '' }
  const shares = isMeasure(value) && largestShares(value, name)
  const remarks = [
    ...(uncounted ? [uncounted] : []),
    ...leftOutRemarks(sheet, address),
    ...formulaRemarks(sheet, address),
  ]
  const parts = [
    `${address} = ${formatCellValue(value, { decimalComma })}`,
    shares && `aportes a u: ${shares}`,
    ...remarks.map(({ text }) => text),
  ]
  return {
    text: parts.filter(Boolean).join(' · '),
    objection: remarks.find(({ objection }) => objection)?.objection,
  }
}

/** The sum, the mean and the count of a block with several numbers. Measures of the first one's kind count in its unit. */
export function selectionSummary({ values }: ComputedSheet, block: Rectangle, decimalComma: boolean): string {
  const amounts = [...placesIn(block)].map(({ c, r }) => values.get(addressOf(c, r))?.value).filter(isAmount)
  if (amounts.length < 2) return ''
  const first = amounts.filter(isMeasure).find(({ q }) => q.unit)
  const numbers = amounts.map((amount) => numericValue((first && convertedLike(amount, first)) ?? amount)!)
  const [sum, mean] = [listSum(numbers), listMean(numbers)].map((x) => formatCellValue(x, { decimalComma }))
  return `Σ ${sum} · x̄ ${mean} · n ${numbers.length}`
}

/** Which readings make the squared uncertainty, when there are several: "A1 67 %, B1 33 %". */
function largestShares({ d, u }: SheetMeasure, sheetName: string): string {
  if (d.size < 2) return ''
  const prefix = `${sheetName}!`
  return [...d]
    .map(([id, size]) => ({
      id: id.startsWith(prefix) ? id.slice(prefix.length) : id,
      percent: 100 * (size / u) ** 2,
    }))
    .filter(({ percent }) => percent >= 0.5)
    .sort((a, b) => b.percent - a.percent)
    .slice(0, 3)
    .map(({ id, percent }) => `${id.replace(/#\d+$/, '')} ${Math.round(percent)} %`)
    .join(', ')
}

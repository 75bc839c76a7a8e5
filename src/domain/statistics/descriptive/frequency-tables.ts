import { extent, finiteNumbers, listSum, type Numbers, sampleSd, sortedCopy } from '../lists.ts'
import { StatsError } from '../stats-error.ts'
import { quartiles } from './quartiles.ts'
import { forEachRun } from './summary.ts'

/** Frequency tables: of distinct values, and of class intervals chosen by a rule or a width. */

export interface FrequencyRow {
  /** The value itself, or the middle of the class. */
  value: number
  f: number
  /** f accumulated. */
  F: number
  /** f relative to n. */
  h: number
  /** F relative to n. */
  H: number
}

/** The class [lower, upper); the last one is closed. */
interface ClassRow extends FrequencyRow {
  lower: number
  upper: number
}

export type ClassRule = 'sturges' | 'scott' | 'fd' | 'rice' | 'sqrt'

export interface ClassTable {
  rows: ClassRow[]
  n: number
  width: number
  k: number
  start: number
  /** Each class has a single value, in its middle. */
  isCentred: boolean
  /** `manual` when the width was given. */
  rule: ClassRule | 'manual'
}

export function frequencyTable(values: Numbers): { rows: FrequencyRow[] } {
  const rows: FrequencyRow[] = []
  let F = 0
  forEachRun(sortedCopy(values), (value, f) => {
    F += f
    rows.push({ value, f, F, h: f / values.length, H: F / values.length })
  })
  return { rows }
}

export function classCount(list: readonly unknown[], rule: ClassRule = 'sturges') {
  const values = groupable(list)
  const [min, max] = extent(values)
  const range = max - min || 1
  const wanted = Math.ceil((CLASS_COUNTS[rule] ?? sturges)(values, range))
  const k = Math.min(100, Math.max(1, wanted))
  return { k, width: range / k }
}

/**
 * Without a width, it follows from `k` or the rule, as a multiple of the data's last decimal place. Few whole numbers, equal
 * ones, or the marks of classes, stand in the middle of a class each: 1 … 6 in [0.5, 1.5), …
 */
export function frequencyClasses(
  list: readonly unknown[],
  options: { rule?: ClassRule; width?: number; k?: number; start?: number } = {},
): ClassTable {
  const values = groupable(list)
  const [min, max] = extent(values)
  const decimals = decimalPlaces(values)
  const rule = options.rule ?? 'sturges'
  const isManual = options.width !== undefined && options.width > 0
  const wanted = options.k && options.k > 0 ? Math.max(1, Math.round(options.k)) : classCount(values, rule).k
  const hasStart = options.start !== undefined && Number.isFinite(options.start)
  if (hasStart && options.start! > min) {
    throw new StatsError(`El inicio (${options.start}) no puede ser mayor que el dato mínimo (${min}).`)
  }

  const step = hasStart || options.k ? 0 : stepOf(values, min, decimals)
  const places = step && Math.round((max - min) / step) + 1
  // With fewer than two places for each class, some would hold two and others one.
  const isFine = places > 0 && places < 2 * wanted
  const range = max - (hasStart ? options.start! : min)
  const width = isManual ? options.width! : isFine ? step : roundedWidth(range / wanted, decimals)
  const isCentred = !hasStart && (max === min || isNear(width, step))
  const start = hasStart ? options.start! : isCentred ? min - width / 2 : min
  // The last class is closed. Where classes have few places, the greatest value opens one more instead.
  const opensOne = places > 1 && width < 4 * step
  const k = Math.max(
    1,
    Math.ceil((max - start) / width - 1e-9) + Number(opensOne && isWhole((max - start) / width)),
  )
  if (k > 1000) {
    throw new StatsError(`Con ese ancho saldrían ${k} clases (máximo 1000): elige uno mayor.`)
  }

  const counts = new Array<number>(k).fill(0)
  for (const x of values) {
    // A value on a bound belongs to the class that it opens, whatever the division made of it.
    const i = Math.floor((x - start) / width + 1e-9)
    counts[Math.min(k - 1, Math.max(0, i))]!++
  }
  const bound = (i: number) => Number((start + i * width).toFixed(Math.min(100, decimals + 3)))
  let F = 0
  const rows = counts.map((f, i) => {
    F += f
    const [lower, upper] = [bound(i), bound(i + 1)]
    return { lower, upper, value: (lower + upper) / 2, f, F, h: f / values.length, H: F / values.length }
  })
  return { rows, n: values.length, width, k, start, isCentred, rule: isManual ? 'manual' : rule }
}

/** The statistics that grouped data still give; median and mode are interpolated in their classes. */
export function groupedStats({ rows, n, width }: Pick<ClassTable, 'rows' | 'n' | 'width'>) {
  const marks = rows.map((row) => row.value)
  const mean = listSum(marks, (value, i) => value * rows[i]!.f) / n
  const variance = listSum(marks, (value, i) => rows[i]!.f * (value - mean) ** 2) / (n - 1)

  const half = rows.find((row) => row.F >= n / 2)!
  const median = half.lower + ((n / 2 - (half.F - half.f)) / half.f) * width

  const top = rows.reduce((best, row, i) => (row.f > rows[best]!.f ? i : best), 0)
  const above = (i: number) => rows[top]!.f - (rows[i]?.f ?? 0)
  const [d1, d2] = [above(top - 1), above(top + 1)]
  const mode = rows[top]!.lower + (d1 + d2 ? d1 / (d1 + d2) : 0.5) * width
  return { mean, median, mode, variance, sd: Math.sqrt(variance) }
}

const sturges = (values: Numbers) => 1 + Math.log2(values.length)

const CLASS_COUNTS: Record<ClassRule, (values: Numbers, range: number) => number> = {
  sturges,
  scott: (values, range) => {
    const sd = sampleSd(values)
    return sd ? range / (3.49 * sd * values.length ** (-1 / 3)) : 1
  },
  fd: (values, range) => {
    const { q1, q3 } = quartiles(values, 'r7')
    return q3 > q1 ? range / (2 * (q3 - q1) * values.length ** (-1 / 3)) : sturges(values)
  },
  rice: (values) => 2 * Math.cbrt(values.length),
  sqrt: (values) => Math.sqrt(values.length),
}

function groupable(list: readonly unknown[]): number[] {
  const values = finiteNumbers(list)
  if (values.length < 2) throw new StatsError('Hacen falta al menos 2 datos para agrupar en intervalos.')
  return values
}

/** The decimal places of the data, to ten significant digits: 0.1 + 0.2 has one, not seventeen. */
function decimalPlaces(values: Numbers): number {
  const [min, max] = extent(values)
  const leading = Math.floor(Math.log10(Math.max(Math.abs(min), Math.abs(max)) || 1))
  const most = Math.min(97, Math.max(0, 9 - leading))
  let places = 0
  for (const x of values) {
    if (places >= most) return most
    if (Number.isInteger(x)) continue
    const [digits = '', exponent = '0'] = x.toExponential(9).split('e')
    places = Math.max(places, digits.replace(/^-?\d\.|0+$/g, '').length - Number(exponent))
  }
  return Math.min(most, places)
}

const isNear = (a: number, b: number) => Math.abs(a - b) <= 1e-9 * b
const isWhole = (x: number) => Math.abs(x - Math.round(x)) < 1e-9

/** The greatest step that leads from the least value to all others. */
function stepOf(values: Numbers, min: number, decimals: number): number {
  const unit = 10 ** -decimals
  let step = 0
  for (const x of values) {
    let rest = Math.round((x - min) / unit)
    while (rest) [step, rest] = [rest, step % rest]
    if (step === 1) break
  }
  return Number((step * unit).toFixed(Math.min(100, decimals)))
}

function roundedWidth(width: number, decimals: number): number {
  const unit = 10 ** -decimals
  const units = Math.max(1, Math.ceil(width / unit - 1e-9))
  return Number((units * unit).toFixed(Math.min(100, decimals + 2)))
}

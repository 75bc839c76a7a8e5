import { groupsWith } from '../../engines/tree/plain-numeral.ts'

/** What sets the fields of a text apart. A space stands for any run of blanks; with ", " the commas between digits are decimal. */
export type Delimiter = '\t' | ';' | ',' | ', ' | ' '

const QUOTED_FIELD = /(^|[\t;,\n])"[^"]*(?:""[^"]*)*"/g

/**
 * The separator of a table's text; a single column is reported as ";". A comma between two numbers is the decimal one,
 * unless the lines show that commas part their fields.
 */
export function detectDelimiter(text: string): Delimiter {
  const lines = text
    .replace(QUOTED_FIELD, '$1""')
    .split('\n', MOST_LINES)
    .filter((line) => line.includes('\t') || line.trim())
  const head = lines.slice(0, 10).join('\n')
  if (head.includes('\t')) return '\t'
  const semicolons = count(head, ';')
  const areShared = agreement(lines.map((line) => count(line, ';'))) === 1
  if (semicolons > 0 && (areShared || semicolons >= count(head, ',') / 2)) return ';'
  if (groupedColumn(lines)) return ';'
  return commaDelimiter(lines) ?? (isSetApartByBlanks(lines) ? ' ' : ';')
}

/** Where the decimal commas of a text stand: between the only two numbers of a field. */
export const decimalCommas = (text: string) =>
  new Set([...text.matchAll(DECIMAL_COMMA)].map(({ 0: found, index }) => index + found.length - 1))

/**
 * Whether lines such as 1,250,300 and 1,250.75 are single numbers, whose commas part thousands. Values of three digits that
 * nothing else tells apart are several: 152,158,160.
 */
export function groupedColumn(lines: readonly string[]): 'sure' | 'likely' | undefined {
  const found = lines.filter((line) => line.includes(','))
  const groups = found.map((line) => GROUPED_LINE.exec(line)?.[1])
  if (!found.length || groups.some((digits) => !digits)) return undefined
  const isSure =
    new Set(groups.map((digits) => count(digits!, ','))).size > 1 ||
    found.some((line) => /,0|\p{Sc}/u.test(line)) ||
    lines.some((line) => /^\s*[-+−]?\d+(?:\.\d+)?\s*$/.test(line))
  return isSure ? 'sure' : groups.some((digits) => /^\d\d?,/.test(digits!)) ? 'likely' : undefined
}

/** Two marks, or one and a decimal part: with a lone one, 1,250 is a number anyway. */
const GROUPED_LINE = new RegExp(
  String.raw`^\s*(?:\p{Lu}{0,3}\p{Sc}\s*)?[-+−–]?\s*(?:\p{Sc}\s*)?(${groupsWith(',')}(?:\.\d+)?)(?:\s*[^\s\d.,]\S*)?\s*$`,
  'u',
)

const MOST_LINES = 1000
const DECIMAL_COMMA = new RegExp(
  String.raw`(?<![\d.]|\d,|\d[eE][-+]?)(?:${groupsWith('.')}|\d+),(?=\d+(?![\d.]|,\d))`,
  'g',
)

const count = (text: string, sign: string) => text.split(sign).length - 1

/** Undefined where the commas are decimal ones, or those of a sentence. */
function commaDelimiter(lines: readonly string[]): Delimiter | undefined {
  const commas = lines.map((line) => count(line, ','))
  const separating = lines.map((line, i) => commas[i]! && commas[i]! - decimalCommas(line).size)
  const isListed = separating.filter(Boolean).length > commas.filter(Boolean).length / 2
  // "x,y" over 1,2 and 3,4 is a table; "masa, kg" over 1,5 and 2,5 a column.
  if (lines.some((line) => /,\s/.test(line))) {
    const isNumeric = lines.some((line) => /\d\s*,\s|,\s+[-+−]?\d/.test(line))
    return isListed && isNumeric && agreement(separating) > 0.5 ? ', ' : undefined
  }
  if (!separating.some(Boolean)) return undefined
  const [all, some] = [agreement(commas), agreement(separating)]
  if (all === 1) return ','
  return isListed && Math.max(all, some) > 0.5 ? (some > all ? ', ' : ',') : undefined
}

/** The share of the lines that have as many separators as most. */
function agreement(counts: readonly number[]): number {
  const times = new Map<number, number>()
  for (const n of counts) if (n) times.set(n, (times.get(n) ?? 0) + 1)
  return Math.max(0, ...times.values()) / counts.length
}

const NUMBER = String.raw`[-+−]?(?:${groupsWith('.')},\d+|\d+(?:[.,]\d+)?|\.\d+)(?:[eE][-+]?\d+)?(?:/\d+)?`
const ERROR_CODE = '#(?:N/[AD]|[¡¿]?[A-Z][A-Z/0]*[!?])'
const DATUM = `(?:${NUMBER}|${ERROR_CODE})`
const SEVERAL_NUMBERS = new RegExp(String.raw`^\s*${DATUM}(?:\s+${DATUM})+\s*$`)
/** 10 000 and 1 250 000: no number begins with a zero but as a group of thousands. */
const GROUPED_NUMBER = /^\s*[-+−]?[1-9]\d{0,2}(?: \d{3})* 0\d\d(?: \d{3})*(?:[.,]\d+)?\s*$/

/** Most lines below the titles hold several numbers. */
function isSetApartByBlanks(lines: readonly string[]): boolean {
  const data = SEVERAL_NUMBERS.test(lines[0] ?? '') ? lines : lines.slice(1)
  const several = data.filter((line) => SEVERAL_NUMBERS.test(line))
  return several.length > data.length / 2 && !several.some((line) => GROUPED_NUMBER.test(line))
}

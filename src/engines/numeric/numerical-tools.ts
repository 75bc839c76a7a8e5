/** What the root-finding and linear-algebra tools share: stopping, judging convergence, reading typed matrices. */

/** Why an iteration may stop, in words; '' when it has not converged yet. */
export function stopCriterionText(
  criterion: string,
  x: number,
  fx: number,
  tol: number,
  err: number,
): string {
  if (criterion === 'f') return Math.abs(fx) < tol ? `|f(x)| < ${tol}` : ''
  if (criterion === 'rel') return x !== 0 && err / Math.abs(x) < tol ? `error relativo < ${tol}` : ''
  return err < tol ? `error absoluto < ${tol}` : ''
}

/** The order of convergence seen in the last three errors, or null when they do not show one. */
export function convergenceOrder(errors: number[]): number | null {
  const last: number[] = []
  for (let at = errors.length - 1; at >= 0 && last.length < 3; at--) {
    if (Number.isFinite(errors[at]) && errors[at]! > 1e-14) last.unshift(errors[at]!)
  }
  const [e1, e2, e3] = last
  if (e1 === undefined || e2 === undefined || e3 === undefined) return null
  const order = Math.log(e3 / e2) / Math.log(e2 / e1)
  return Number.isFinite(order) && order > 0 ? order : null
}

export function derivative5Point(
  f: (x: number) => number,
  x: number,
  h = 0.001 * Math.max(1, Math.abs(x)),
): number {
  return (8 * (f(x + h) - f(x - h)) - (f(x + 2 * h) - f(x - 2 * h))) / (12 * h)
}

export function maxAbs(v: number[]): number {
  return v.reduce((largest, entry) => Math.max(largest, Math.abs(entry)), 0)
}

export function cloneMatrix(A: number[][]): number[][] {
  return A.map((row) => [...row])
}

/**
 * A typed matrix: rows end at a line break, a semicolon or "],[". In several lines such as 1;2;3 the semicolons part the
 * entries. Where blanks part the entries of a row, a comma between digits is decimal. Throws what is wrong, in Spanish. By
 * default entries are numerals and fractions.
 */
export function parseMatrixText<Entry = number>(
  text: string,
  readEntry = parseEntry as (entry: string) => Entry,
): Entry[][] {
  const lines = text.trim().split('\n')
  const isTable = lines.length > 1 && lines.every((line) => /^\s*[^\s;]+(?:\s*;\s*[^\s;]+)+\s*$/.test(line))
  const rows = (isTable ? text.replaceAll(';', ' ') : text)
    .trim()
    .split(/\s*(?:[\n;]|\]\s*,\s*\[)\s*/)
    .map((row) => splitEntries(row.replace(/[[\]]/g, '')))
    .filter((row) => row.length)
  if (!rows.length) throw new Error('Matriz vacía.')
  if (rows.some((row) => row.length !== rows[0]!.length)) {
    throw new Error('Todas las filas deben tener el mismo número de elementos.')
  }
  return rows.map((row) => row.map((entry) => readEntry(entry)))
}

/** A row, a column, or a point in parentheses. */
export function parseVectorText<Entry = number>(text: string, readEntry?: (entry: string) => Entry): Entry[] {
  return parseMatrixText(text.replace(/^\s*\(([^()]*)\)\s*$/, '$1').replace(/[\n;[\]]/g, ' '), readEntry)[0]!
}

/** Never inside parentheses. */
function splitEntries(row: string): string[] {
  const split = (separator: RegExp) => row.split(separator).filter((entry) => entry)
  const spaced = split(/,?\s[\s,]*(?![^()]*\))/)
  const hasDecimalCommas = spaced.length > 1 && spaced.every((entry) => !/,.*,|,$|\..*,|,.*\./.test(entry))
  return hasDecimalCommas ? spaced : split(/[\s,]+(?![^()]*\))/)
}

function parseEntry(entry: string): number {
  const parts = entry.replaceAll('−', '-').replace(',', '.').split('/')
  const isNumber =
    parts.length <= 2 && parts.every((part) => /^[+-]?(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?$/i.test(part))
  const value = isNumber ? Number(parts[0]) / Number(parts[1] ?? 1) : Number.NaN
  if (!Number.isFinite(value)) throw new Error(`«${entry}» no es un número.`)
  return value
}

/** Far more than anybody writes. Drawing a longer line would hold the page for seconds. */
const MOST_SIGNS = 5000
const MOST_NESTED = 100

/**
 * Why a line, plain text or LaTeX, is refused before it is read or drawn, as a sentence for the user; null for one of
 * ordinary size.
 */
export function oversize(line: string): string | null {
  let signs = 0
  let depth = 0
  for (const [sign] of line.matchAll(/\\[A-Za-z]+|\S/g)) {
    if (++signs > MOST_SIGNS) return `La expresión es demasiado larga: admite hasta ${MOST_SIGNS} signos.`
    if (sign === '(' || sign === '[' || sign === '{') depth++
    else if (depth && (sign === ')' || sign === ']' || sign === '}')) depth--
    if (depth > MOST_NESTED) return `Hay demasiados paréntesis anidados: admite hasta ${MOST_NESTED}.`
  }
  return null
}

/*
 * Turns the record of a Quine-McCluskey run into explanatory paragraphs and tables. It goes
 * through the columns of combined terms, the prime implicants, their chart against the minterms,
 * the essential ones and what was added to cover the rest, and ends with the chosen sum. Nothing
 * is computed anew except which rows a term covers. Long lists are cut, and a note says so.
 */
import {
  countOnes,
  covers,
  type Implicant,
  implicantPattern,
  type QmResult,
} from '../../../domain/logic/minimize.ts'
import { type Block, note, type Parts, paragraph as say, table } from '../../../kit/frames/kit/blocks.ts'
import { someOf } from './parts.ts'

/** Of one table: more would take long to show, and longer to read. */
const MOST = { rows: 80, minterms: 64 }

/** How the method of Quine and McCluskey came to its sum of products. */
export function minimizeSteps(
  { columns, primes, essential, rest, chosen }: QmResult,
  n: number,
  minterms: number[],
): Parts<Block> {
  const pattern = (implicant: Implicant) => implicantPattern(implicant, n)
  const code = (text: string) => ({ text, cls: 'lgk-code' })
  const patterns = (list: Implicant[]) => someOf(list.map(pattern), 100)
  const cut = (count: number, most: number, what: string) =>
    count > most && note(`Se muestran ${most} de ${count} ${what}.`)
  const result = say(`Resultado: ${chosen.map(pattern).join(' + ') || '0'}`)
  // With no columns there was nothing to combine, and the function is constant: a chosen implicant
  // means 1, none means 0.
  if (!columns.length) {
    const constant = chosen.length
      ? 'La función vale 1 en todas las filas (contando indiferencias): es 1.'
      : 'La función no tiene mintérminos: vale 0 siempre.'
    return [say(constant), result]
  }
  // Numbers of all rows, 0 to 2 ** n - 1. Terms are compared with these and not with minterms, so
  // the tables of columns also list free rows that a term covers.
  const allRows = [...Array(2 ** n).keys()]
  const tables = columns.flatMap((column, at) => {
    // toSorted leaves the column of the given result in its order. Sorting comes before the cut,
    // so the terms dropped are those with the most ones.
    const terms = column
      .toSorted((one, other) => countOnes(one.value) - countOnes(other.value))
      .slice(0, MOST.rows)
    // The number of ones is written just where a group begins: terms with 1, 1 and 2 ones show 1,
    // a blank and 2.
    const rows = terms.map((term, i) => [
      i && countOnes(terms[i - 1]!.value) === countOnes(term.value) ? '' : countOnes(term.value),
      code(pattern(term)),
      someOf(
        allRows.filter((row) => covers(term, row)),
        16,
      ),
      term.used ? '✓' : '★',
    ])
    const options = { caption: `Columna ${at + 1}`, rowClasses: terms.map(({ used }) => !used && 'is-hl') }
    return [
      table(['unos', 'implicante', 'mintérminos', ''], rows, options),
      cut(column.length, MOST.rows, 'términos'),
    ]
  })
  // The caller passes the minterms without the free rows, so the chart has no column for a row
  // that need not be covered.
  const [listed, shown] = [primes.slice(0, MOST.rows), minterms.slice(0, MOST.minterms)]
  const chart = listed.map((prime) => [
    code(pattern(prime) + (essential.includes(prime) ? ' *' : '')),
    ...shown.map((row) => (covers(prime, row) ? '×' : '')),
  ])
  // When rest is missing this falls to the second wording, which does no harm because the sentence
  // that uses it is then left out.
  const method =
    rest?.method === 'petrick'
      ? 'por el método de Petrick'
      : 'por cobertura voraz, mejorada por ramificación y poda,'
  return [
    say('Agrupar por número de unos y combinar los que difieren en un solo bit (✓ = se combinó).'),
    tables,
    say(`Implicantes primos (no se combinaron): ${patterns(primes)}.`),
    say(
      'Tabla de implicantes primos: × marca qué mintérminos cubre cada uno; una columna con una sola × señala un esencial.',
    ),
    table(['primo', ...shown], chart, {
      caption: '* = esencial',
      rowClasses: listed.map((prime) => essential.includes(prime) && 'is-hl'),
    }),
    cut(primes.length, MOST.rows, 'implicantes primos'),
    cut(minterms.length, MOST.minterms, 'mintérminos'),
    say(essential.length ? `Esenciales: ${patterns(essential)}.` : 'No hay implicantes esenciales.'),
    rest &&
      say(`Quedan sin cubrir ${someOf(rest.minterms, 100)}: ${method} se añaden ${patterns(rest.added)}.`),
    result,
  ]
}

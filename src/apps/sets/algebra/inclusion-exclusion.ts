/*
 * Turns the known sizes of intersections into the size of a union, with the worked lines to show
 * for it. The parser reads typed cardinals into sorted names, a lookup by bit pattern and perhaps
 * a universe size, which are the three arguments the calculation takes. Both sides rely on bit i
 * of a pattern standing for the i-th name. The total is summed region by region, so impossible
 * input is caught on the way, while the alternating formula only supplies the written steps.
 */
import { countOnes } from '../../../domain/logic/minimize.ts'
import { joinThousands } from '../../../engines/tree/plain-numeral.ts'
import { allRegions, isInside, regionLabel } from './regions.ts'

/** The cardinal of the intersection of the sets whose bits are given; undefined when it is not known. */
export type Cardinals = (bits: number) => number | undefined

/**
 * The cardinal of a union, and the lines that lead to it; with the size of the universe also what lies outside. Throws
 * when a cardinal is missing, or they cannot all be.
 */
export function inclusionExclusion(
  names: string[],
  card: Cardinals,
  universe?: number,
): { total: number; steps: string[] } {
  if (names.length < 1 || names.length > 6) throw new Error('Inclusión-exclusión: de 1 a 6 conjuntos.')
  const label = (bits: number) => `|${names.filter((_, i) => isInside(bits, i)).join(' ∩ ')}|`
  // A set that is present writes 0, so among pairs of A, B, C the keys 001, 010, 100 put A∩B
  // before A∩C before B∩C.
  const order = (bits: number) => names.map((_, i) => (isInside(bits, i) ? 0 : 1)).join('')
  const subsets = allRegions(names.length)
    .slice(1)
    .sort((one, other) => countOnes(one) - countOnes(other) || order(one).localeCompare(order(other)))
  const missing = subsets.find((bits) => card(bits) === undefined)
  // Zero cannot be the pattern found, since `slice(1)` dropped the empty selection; a plain truth
  // test is enough.
  if (missing) throw new Error(`Falta el cardinal de ${label(missing)}.`)
  let total = 0
  for (const region of subsets) {
    const within = subsets.filter((bits) => (bits & region) === region)
    // Counts the elements in exactly these sets by adding and subtracting the intersections that
    // contain them. With |A| = 20, |B| = 15 and |A∩B| = 5, A alone has 20 − 5 = 15, B alone 10 and
    // both 5, which makes a total of 30.
    const count = within.reduce((sum, bits) => sum + (-1) ** countOnes(bits ^ region) * card(bits)!, 0)
    if (count < 0)
      throw new Error(
        `Esos cardinales son imposibles: ${regionLabel(region, names)} tendría −${-count} elementos.`,
      )
    total += count
  }
  const terms = names.map((_, k) => subsets.filter((bits) => countOnes(bits) === k + 1))
  const alternating = (write: (term: number[]) => string | number) =>
    terms.map((term, k) => `${k ? (k % 2 ? ' − ' : ' + ') : ''}${write(term)}`).join('')
  const union = names.join(' ∪ ')
  if (universe !== undefined && universe < total) {
    throw new Error(`Esos cardinales son imposibles: |${union}| = ${total}, y U solo tiene ${universe}.`)
  }
  const steps = [
    `|${union}| = ${alternating((term) => `(${term.map(label).join(' + ')})`)}`,
    `= ${alternating((term) => `(${term.map(card).join(' + ')})`)}`,
    `= ${alternating((term) => term.reduce((sum, bits) => sum + card(bits)!, 0))}`,
    `= ${total}`,
    ...(universe === undefined
      ? []
      : [`|(${union})ᶜ| = |U| − ${total} = ${universe} − ${total} = ${universe - total}`]),
  ]
  return { total, steps }
}

/** Reads "|A| = 20, n(B) = 15, AB = 5". U is the universe: |A ∩ U| is |A|. */
export function parseCardinalList(text: string): {
  names: string[]
  card: Cardinals
  universe?: number | undefined
} {
  const known = new Map<string, number>()
  // 1.250 or 1 250 pupils.
  for (const entry of joinThousands(text, '. \u00a0\u202f')
    .split(/[,;\n]|(?<=\d)\s+(?:y\s+)?(?=[^\s\d])/)
    .map((piece) => piece.trim())
    .filter(Boolean)) {
    const [, letters, count] =
      /^(?:\||n\s*\(|#)?\s*([A-Z](?:[\s∩n&]*[A-Z])*)\s*[|)]?\s*=\s*(\d{1,12})$/.exec(entry) ?? []
    if (!letters) throw new Error(`No entiendo «${entry}». Usa |A∩B| = 5 o AB = 5.`)
    if (/[A-Z]\s*U\s*[A-Z]/.test(letters))
      throw new Error(`«${entry}» es de una unión: aquí van los cardinales de las intersecciones, |A∩B| = 5.`)
    // U is dropped and the letters are sorted, so "BA" and "A∩B" share one key and a later entry
    // replaces an earlier one. "U = 40" leaves the empty key, which is read below as the universe.
    known.set([...new Set(letters.match(/[A-TV-Z]/g))].sort().join(''), Number(count))
  }
  const names = [...new Set([...known.keys()].join(''))].sort()
  return {
    names,
    // `names` is sorted, so the joined letters come out in the same order as the stored keys.
    card: (bits) => known.get(names.filter((_, i) => isInside(bits, i)).join('')),
    universe: known.get(''),
  }
}

import { quantityNamed } from '../../engines/tree/names.ts'

/**
 * Words that would put the same factor twice into a product, or above and below a bar, which nobody writes: Mc·Vc is no M·V·c², AB/BC
 * no A/C, na/(na + nb) no a/(a + b) and a·ha no a²·h. They are names. But mv²/mr and ax/bx are usual.
 */
export function factorsTwice(equation: string): string[] {
  const line = equation
    .replace(/\/(?={)/g, '')
    .replaceAll('}{', '/{')
    // CiVi = CfVf
    .replace(/(?<!\p{L})(?:\p{Lu}\p{Ll}){2,}(?!\p{L})/gu, (word) => word.replace(/..(?=.)/gu, '$& '))
  const words = wordsOfTwo(line)
  // What stands below a bar belongs to its term.
  const terms = line
    .replace(/\/ *[({][^(){}]*/g, (below) => below.replace(/[-+−]/g, ' '))
    .split(/[-+−=<>≤≥;,]/)
  const found = [
    ...terms.flatMap((term) =>
      wordsOfTwo(term).filter(
        (word, _, all) =>
          isBesideIndex(word, term, words) ||
          all.some((other) => haveFactor(word, other, term.includes('/'))),
      ),
    ),
    // What both sides of fi = ni/N and pA = XA·P have would have gone.
    ...words.filter(
      (word) =>
        OF_PARTS.test(word) &&
        words.some((other) => other[1] === word[1] && other !== word && OF_PARTS.test(other)),
    ),
  ]
  const pairs = words.filter((word) => /^(?!PQ)[A-Z]{2}$/.test(word))
  const areNames =
    found.some((word) => pairs.includes(word)) ||
    isTriangle(pairs) ||
    // AB/DE = BC/EF
    (pairs.length === 4 && /^[^-+−]*\/[^-+−]*$/.test(line)) ||
    (line.match(ECONOMIC) ?? []).some((word) => quantityNamed(word) === word)
  return [...found, ...(areNames ? pairs : [])].filter((word) => !quantityNamed(word))
}

/** Without pi and mu, and without the dA of a derivative. */
const wordsOfTwo = (text: string): string[] =>
  text.match(/(?<!\p{L})(?!d|(?:pi|mu|nu)(?!\p{L}))\p{L}{2}(?!\p{L})/gu) ?? []

/** a·ha and px·x + py·y, but ax·x */
function isBesideIndex(word: string, term: string, words: string[]): boolean {
  const [first = '', index = ''] = word
  const beside = new RegExp(`(?<!\\p{L})(?:${index}[ ·*{]+${word}|${word}[ ·*]+${index})(?!\\p{L})`, 'u')
  const isUsual = /[xyzt]/.test(index) && !words.some((other) => other !== word && other[0] === first)
  return /^[a-w]\p{Ll}$/u.test(word) && !isUsual && beside.test(term)
}

function haveFactor([a = '', b = '']: string, [c = '', d = '']: string, isQuotient: boolean): boolean {
  const areCapitals = /[A-Z]{2}/.test(a + c)
  if (a === c && b === d) return false
  if (a === c) return areCapitals ? !/g/.test(b + d) : /[mn]/.test(a) && /[abcdrst]{2}/.test(b + d)
  if (b === d) return !/[xyzt]/.test(b) && (areCapitals || !isQuotient)
  return areCapitals && (a === d) !== (b === c)
}

/** Values and frequencies of a table, amounts and pressures of a mixture. */
const OF_PARTS = /^(?:[fhnxFHNXL]i|[nPpxX][A-D]|[nPxX][ads])$/

/** AB, BC and AC */
const isTriangle = (sides: string[]) =>
  new Set(sides.join('')).size === 3 && new Set(sides.map((side) => [...side].sort().join(''))).size === 3

/** Beside these, PC and AT are names, too. */
const ECONOMIC = /(?<!\p{L})(?:[A-Z]{3,}|[BCI]T|CF|[BP]N|FV)(?!\p{L})/gu

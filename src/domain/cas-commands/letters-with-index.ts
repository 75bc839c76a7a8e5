import { greekNames, quantityNamed } from '../../engines/tree/names.ts'
import type { Token } from '../../engines/tree/token.ts'

/** Words with the names that they are, or the question to ask. */
export type NamesShown = [word: string, name: Pick<Token, 'text' | 'refused'> | 'product'][]

/** Indices that belong together: initial and final, bodies, the coils of a transformer, two angles, solute and solvent, … */
const INDICES = ['ifo0', 'ABCDGMT', 'ops', 'ir', 'ds', 'nt', 'NT', '12TtmMG', 'FTV']
/** Capitals that books multiply. */
const PRODUCTS = new Set('BA BI BL BS CV GM IL IR IV IZ LC LI MR MV NI PM PQ PV QV RC RI RT VI ZI'.split(' '))
/** A capital and a small letter that is no usual factor: Pu and Ec, but F·d, M·g, R·i and P·t. */
const CAPITAL_WITH_INDEX = /^[A-LN-Z][abcefkmnopsu]$/
/** Alone before the =, these may be what a formula gives, as in ac = v²/r, where other letters than those of algebra stand behind it. */
const MAYBE_GIVEN = /^(?:a[cmnptNT]|f[enp]|q[dos]|t[msv]|v[prs]|rn|Fx|Fy)$/
const OF_ALGEBRA = /^[^\p{L}]*(?:[a-dkmnpqxyz][^\p{L}]*)*$/u
/** The sides of figures. */
const SIDE = /^[A-HMO]{2}$/

interface Word {
  word: string
  first: string
  index: string
}

/**
 * The words of two letters in an equation that are a letter with its index. Most are shown by another one, which has the same letter, as
 * in xf − xi, or the same index, as in mA·vA.
 */
export function lettersWithIndex(line: string, asked: string): NamesShown {
  const words = wordsOf(line)
  const given = /^ *(\p{L}\p{L}) *=/u.exec(line)?.[1]
  // Whoever asks for the R of FR = ma has a product.
  const isAskedIn = (word: string) => asked.length === 1 && word.includes(asked) && !hasLetter(line, asked)
  const sides = words.filter(({ word }) => SIDE.test(word) && !hasLetter(line, `[A-D${word}]`))
  const areSides = new Set(sides.map(({ word }) => [...word].sort().join(''))).size > 1
  return words.flatMap((one): NamesShown => {
    const { word, first, index } = one
    if (/\d/.test(index) || quantityNamed(word)) return []
    const isShown = words.some((other) => isShownBy(one, other))
    const isTerm = !isShown && words.some((other) => areTerms(one, other))
    // Small words are products, or functions.
    const product: NamesShown = /^[A-Z]/.test(word) ? [[word, 'product']] : []
    if (isAskedIn(word) || isTerm || isDerived(line, one)) return product
    if (areSides && sides.includes(one)) return [[word, { text: word }]]
    // CV is written as CF is.
    const isWhole = words.some((other) => other.first === first && quantityNamed(other.word) === other.word)
    const name = { text: isWhole ? word : `${greekNames.get(first) ?? first}_${index}` }
    const refused = `¿${name.text} o ${first}·${index}? Escribe uno de los dos.`
    if (word === asked) return [[word, name]]
    if (isProduct(line, one, words)) return []
    const drawn = { Pi: 'Π', pi: 'π' }[word]
    if (isTwice(line, one) || isShown)
      return [[word, name], ...(drawn ? [[drawn, name] as NamesShown[0]] : [])]
    if (/^[A-Z][a-z]$/.test(word) && isWholeSide(line, one)) return product
    if (CAPITAL_WITH_INDEX.test(word) && !line.includes(`${word}^`)) {
      // A = Pa/2 is about a polygon, and W = Fs − T about a way. But Sn is a sum.
      const isDoubtful =
        hasLetter(line, index) || (/[abs]$|[^S]n$/.test(word) && word !== given && !hasLetter(line, first))
      return [[word, { ...name, ...(isDoubtful && { refused }) }]]
    }
    if (word !== given || PRODUCTS.has(word)) return []
    const behind = line.slice(line.indexOf('=') + 1)
    if (MAYBE_GIVEN.test(word) && (!OF_ALGEBRA.test(behind) || (index === 'n' && hasLetter(behind, 'n'))))
      return [[word, { ...name, refused }]]
    // FR = ma, but QR = A is about matrices.
    return /^[A-Z][A-UWYZ]$/.test(word) && /[^A-Z =0]/.test(behind) ? [[word, name]] : []
  })
}

/** The words of two letters or a letter and a digit, also those of GMT, and of mAvA, whose letters have one index each. */
function wordsOf(line: string): Word[] {
  const typed = line
    .replaceAll('Π', 'Pi')
    // A field draws π for the pi beside pf.
    .replaceAll('π', /(?<!\p{L})pf/u.test(line) ? 'pi' : ' ')
    .replace(/(?<!\p{L})(G(?=M\p{L}(?!\p{L}))|\p{L}(\p{L})(?=(?:\p{L}\2)+(?!\p{L})))/gu, '$1 ')
  return (
    [...typed.matchAll(/(?<!\p{L})(\p{L})(\p{L}(?![\p{L}\d])|\d(?!\d))/gu)]
      .map(([word, first = '', index = '']) => ({ word, first, index }))
      // The dx of an integral and the dA of a derivative are none.
      .filter(({ first }) => first !== 'Δ' && (first !== 'd' || !/[/∫]/.test(line)))
  )
}

/** As in k(L + C) = kL + kC, in mA + mB = C, which is about matrices, and in AP = PD. */
const isProduct = (line: string, { word, first, index }: Word, words: Word[]) =>
  (hasLetter(line, first) && hasLetter(line, index)) ||
  (/[A-D]$|[A-D][A-Z]/.test(word) && hasLetter(line, '[A-D]')) ||
  (/[A-Z]{2}/.test(word) && words.some((other) => other.first === index || other.index === first))

/** The i of Li' + Ri = E, and the N of dN/dt = rN − hN */
const isDerived = (line: string, { word, index }: Word) =>
  !/[A-Z]{2}/.test(word) &&
  new RegExp(`(?<!\\p{Ll}\\d?)${index}'|(?<!\\p{L})d${index}(?!\\p{L})`, 'u').test(line)

/** As in aQ² + bQ, and in Aa + Bb */
const areTerms = (one: Word, other: Word) =>
  one.first !== other.first &&
  (one.index === other.index
    ? /^(?:[a-ekp]{2}|[A-D]{2}[a-z])/.test(one.first + other.first + one.index)
    : /^[A-Z]{2}(?:[abc]{2}|[mn]{2}|[pq]{2}|[uv]{2})$/.test(
        one.first + other.first + one.index + other.index,
      ))

/** Nobody names a letter anew: F = Pa and M = Fb are products, but F = Fb is about two forces. */
const isWholeSide = (line: string, { word, first }: Word) =>
  new RegExp(`^ *(?:(?!${first})\\p{L} *= *${word}|${word} *= *(?!${first})\\p{L}) *$`, 'u').test(line)

/** Nobody writes the same factor twice: a·ha */
const isTwice = (line: string, { word, index }: Word) =>
  new RegExp(`(?<!\\p{L})(?:${index}[·* /{]*${word}|${word}[·* /{]+${index})(?!\\p{L})`, 'u').test(line)

function isShownBy(one: Word, other: Word): boolean {
  const { word, first, index } = one
  const areUsual = PRODUCTS.has(word) || PRODUCTS.has(other.word)
  const indices = index + other.index
  // xi beside xf, and Ct beside Co. Forces and the like have parts along x and y.
  if (first === other.first && index !== other.index)
    return (
      INDICES.some((group) => [...indices].every((index) => group.includes(index))) ||
      (/[A-LN-Z]/.test(first) && !areUsual && !(/[EFPRSV]/.test(first) ? /[1-9]/ : /[1-9xyz]/).test(indices))
    )
  // vA beside mA, and ni beside fi. But ac + bc has a factor c, and aQ² + bQ a factor Q.
  if (
    first === other.first ||
    index !== other.index ||
    (areUsual && other.first !== 'M') ||
    areTerms(one, other)
  )
    return false
  return /[A-Z]/.test(first + index)
    ? (/[A-Z]/.test(index) ? /^[A-Za-z]{2}$/ : /^[A-Z]{2}$/).test(first + other.first) &&
        !/[ghqtxyzX]/.test(index)
    : /^[fhnpx]{2}$/.test(first + other.first)
}

/** Whether a letter stands in the line by itself. */
export const hasLetter = (line: string, letter: string) =>
  new RegExp(`(?<!\\p{L})${letter}(?![\\p{L}'])`, 'u').test(line)

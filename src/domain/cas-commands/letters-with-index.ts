import { hasLetter, termsOf } from '../../engines/text/terms.ts'
import { countingLetterNames, greekNames, quantityNamed } from '../../engines/tree/names.ts'
import type { Token } from '../../engines/tree/token.ts'
import { apart, type Word, wordsOf } from './words-of-letters.ts'

/** Words with the names that they are, or the question to ask. */
export type NamesShown = [word: string, name: Pick<Token, 'text' | 'refused'> | 'product'][]

/** What books multiply. */
const PRODUCTS = new Set(
  (
    'AE AK AR DE DS EI ES FL GJ GM GT IR KL KQ KT LI ML MP MQ MR MV NI PL PM PQ PV PY QV RA RC RS RT TL TS UI VI ZI ' +
    'Ae Ah Dd Et Fd Fs Ft Fv Gm Hd Ir It Kq Kt Ma Mc Mg Pt Rr Rt Sv ' +
    'bh eV gD gh gt hc hf in it kA kT kx kt mb mc mg mv nF nR np nt nv pV qB qE qV qv rN rt vt ma εI ωC ωL ΠV'
  ).split(' '),
)
/** These are products, too, but no formula gives one: Q = CV, but CV = σ/μ. */
const FACTORS = new Set('An BA BI BL BR BS Bn CV EA Ed Fa Fb IB IL IV IZ KD LC MC Pa Pb RI TV at'.split(' '))
/** Lines with no other letters are about algebra. */
const OF_ALGEBRA = /^(?:[^\p{L}]|[a-fhk-np-suw-z])*$/u
/** A capital and a small letter that is no usual factor: Pu and Ec, but F·d, M·g, R·i and P·t. */
const CAPITAL_WITH_INDEX = /^(?:[CEGH-QS-Z][acefopsu]|θ[^it])$/
const TWO_CAPITALS = /^[A-Z][A-W]$/
/** The sides of figures. */
const SIDE = /^[A-HMO]{2}$/

/**
 * The words of two letters in an equation that are a letter with its index, as in mA·vA = mB·vB and CT = CF + CV, and those that are a
 * product. What may be either is refused.
 */
export function lettersWithIndex(typed: string, asked: string): NamesShown {
  const line = apart(typed)
  const found = wordsOf(line)
  const factors = found.filter((one) => isFactor(line, one, found))
  const all = found.filter((one) => !factors.includes(one))
  const words = all.filter((one) => !isName(one))
  const sides = sidesAmong(line, words)
  const areAsked = areUnknowns(line)
  const certain = words.filter(
    (one) => areAsked || one.word === asked || isTerm(line, one) || isBesideItsLetter(line, one),
  )
  const products = new Set(words.filter((one) => !certain.includes(one) && isProduct(line, one, all, asked)))
  const names = new Set([
    ...all.filter(isName),
    ...sides,
    ...certain,
    ...words.filter((one) => !products.has(one) && isShown(line, one, all)),
  ])
  // What has a letter or an index of theirs is a name, too, and so are small words beside one: m = ns/md.
  const areSmall = (one: Word, other: Word) =>
    /^[a-z]{4}$/.test(one.word + other.word) &&
    !isName(other) &&
    (other.word !== asked || isGiven(line, other))
  for (const one of words) {
    const isRelated = [...names].some(
      (other) =>
        other.first === one.first ||
        // But R_T = R0(1 + αT); λA is the constant of NA.
        (other.index === one.index && /[A-Za-zλ]/.test(one.first)) ||
        areSmall(one, other),
    )
    if (isRelated && !products.has(one) && !isUsual(one.word)) names.add(one)
  }
  // CV is written as CF is.
  const isWhole = (one: Word) =>
    !countingLetterNames.includes(one.word) &&
    (sides.includes(one) ||
      all.some(({ word, first }) => first === one.first && quantityNamed(word) === word))
  const letters = words.flatMap((one): NamesShown => {
    const { word, first, index } = one
    const name = { text: isWhole(one) ? word : nameOf(one) }
    if (names.has(one)) return [[word, name]]
    const refused = `¿${name.text} o ${first}·${index}? Escribe uno de los dos.`
    const isLikely = CAPITAL_WITH_INDEX.test(word) && !hasLetter(line, index)
    if ((TWO_CAPITALS.test(word) || isLikely) && !products.has(one) && !isUsual(word))
      return [[word, { ...name, refused }]]
    // Small words are products, or functions.
    return /^[A-Z]/.test(word) ? [[word, 'product']] : []
  })
  return [
    ...longNames(line, asked),
    ...letters,
    ...all.filter(({ isHidden }) => isHidden).map((one): NamesShown[0] => [one.word, { text: nameOf(one) }]),
    ...factors.map(({ word }): NamesShown[0] => [word, 'product']),
  ]
}

/**
 * The ROI of ROI = (G − I)/I, the εr beside ε0, the ECA of a body, the TAB of a rope, the hA of PA = P0 + ρghA (F = ρghA is about an
 * area), and what is asked for, also the Mm of PMm = dRT.
 */
const longNames = (line: string, asked: string): NamesShown =>
  [
    ...(isAboutAccounts(line) ? line.matchAll(/(?<!\p{L})[A-Z]{3,}(?!\p{L})/gu) : []),
    asked,
    ...(line.match(/[εμ](?=0)/g) ?? []).map((letter) => `${letter}r`),
    ...(line.match(/(?<!\p{L})(?:E[CPM]|T[A-D])[A-D](?!\p{L})/gu) ?? []),
    ...((/^\W*[Pp][AB](?!\p{L})/u.test(line) && line.match(/(?<=[dρ]g)h[AB]/g)) || []),
  ]
    .map(String)
    .filter((word) => !/PV|IR|NI/.test(word))
    .filter((word) => /^\p{L}{2,}$/u.test(word) && (!quantityNamed(word) || /[εμ]/.test(word)))
    .map((word) => [
      word,
      {
        text: /^[A-Z]{3,}$/.test(word) ? word : `${greekNames.get(word[0]!) ?? word[0]}_${word.slice(1)}`,
      },
    ])

const nameOf = ({ word, first, index }: Word) =>
  quantityNamed(word) ?? `${greekNames.get(first) ?? first}_${index}`

/** Whether the line shows that a word is a name. */
function isShown(line: string, one: Word, all: readonly Word[]): boolean {
  const { word, index } = one
  if ([isDatum, hasFactorTwice, hasIndices].some((shows) => shows(line, one, all))) return true
  if (TWO_CAPITALS.test(word) && !/^(?:DE|PQ)$/.test(word) && isAboutAccounts(line)) return true
  const isAlgebra = OF_ALGEBRA.test(line.replace(/[it]/g, ''))
  if (
    !isAlgebra &&
    (/^[mn][ds]$/.test(word) || // solute and solvent
      (word === 'hf' && /^ *hf *= *f/.test(line)) || // the height lost in a pipe
      VARIABLE_WITH_INDEX.test(word) ||
      isRadius(line, one) ||
      (!PRODUCTS.has(word) && isGiven(line, one)))
  )
    return true
  return (
    !isUsual(word) &&
    ((!isAlgebra && isBesideDot(line, one)) ||
      (TWO_CAPITALS.test(word) && GIVES_CAPITALS.test(line)) ||
      (CAPITAL_WITH_INDEX.test(word) && !hasLetter(line, index) && !hasLetter(line, `${one.first}(?!\\d)`)))
  )
}

/**
 * A linear system has an equation for each of its unknowns, as Tx + Ty = 10, Tx − Ty = 2 has. Where a letter stands by itself, too, others
 * may be its factors: Tx + T = 5, Tx − T = 1.
 */
function areUnknowns(line: string): boolean {
  const equations = line.split('=').length - 1
  const words = [...new Set(line.match(/\p{L}+\d*/gu))]
  return (
    equations > 1 &&
    words.length <= equations &&
    words.every(
      (word) =>
        /^\p{L}{1,2}\d*$/u.test(word) &&
        !words.some((one) => one !== word && word.includes(one)) &&
        // at, but vx beside vy
        (!/^[a-z][txy]$/.test(word) || words.some((one) => one !== word && one[0] === word[0])),
    ) &&
    /\p{L}\d* *[-+−]|[-+−] *[\d.,]*[ ·*]*\p{L}/u.test(line) &&
    !/\p{L}\d*[ )}]*(?:[²³^(]|[·*/{ ]+[\p{L}(]|(?<=[ )}])\p{L})/u.test(line)
  )
}

/** The term of a sequence, given by its place, as in an = 3n − 1, or by another one: an+1 = 2an */
function isTerm(line: string, { word }: Word): boolean {
  if (!/^[a-cruxST]n$/.test(word)) return false
  const terms = line.match(new RegExp(`(?<!\\p{L})${word}(?!\\p{L})(?:[-+−][12](?![\\d.,]))?`, 'gu'))
  return (
    new Set(terms).size > 1 ||
    (word !== 'xn' && new RegExp(`^ *${word} *=[^=;,]*(?<!\\p{L})n(?!\\p{L})[^=;,]*$`, 'u').test(line))
  )
}

/** k(T − Ta) and (Lm − L)/L: whoever means T·a takes it out of the bracket. */
const isBesideItsLetter = (line: string, { word, first, index }: Word) =>
  (!OF_ALGEBRA.test(line) || line.includes("'")) &&
  /[a-su-wE-Z]/.test(index) &&
  new RegExp(`[({] *(?:${first} *[-−] *${word}|${word} *[-−] *${first}) *[)}]`, 'u').test(line)

/** A factor stands before its variable: ax, and no xa. But (x + h)² has a 2xh. */
const VARIABLE_WITH_INDEX = /^[xy][a-dfgkmnprsA-Z]$/

/** What numbers alone give, but for products of small letters: hf = 12 and vA = 3, and not xy = 12. */
const isDatum = (line: string, { word }: Word) =>
  new RegExp(`^ *${word} *=\\P{L}*$`, 'u').test(line) &&
  !/^(?:[ckm]g|[^dhrxy]i|[a-z][^fgi\P{Ll}]|IR|[MPQ]V|[λμρω][fgNrTtV]|qE)$/u.test(word)

/** Beside ROE, VAN or PIB, capitals are initials. So are those that a line gives: EBITDA = V − CV − GF. */
const isAboutAccounts = (line: string) =>
  /^[ (]*(?!P\wV)[A-Z]{3,} *=(?! *[A-Z]+ *$)/.test(line) ||
  !!line
    .match(/(?<!\p{L})[A-Z]{2,}[a-z]*(?!\p{L})/gu)
    ?.some((word) => /^(?:[CI]T|XN|NX|.{3,})$/.test(word) && quantityNamed(word) === word)

/** RF = BN/FP */
const GIVES_CAPITALS = /^ *[A-Z]{2}[A-Za-z]* *=/

export const isUsual = (word: string) => PRODUCTS.has(word) || FACTORS.has(word)

const isName = ({ word, index, isHidden }: Word) => isHidden || /\d/.test(index) || !!quantityNamed(word)

/** The vy of ux + vy = w, and the Px of Px + Qy = R: in algebra, the names of quantities are products, too. */
const isFactor = (line: string, { word, first, index }: Word, all: readonly Word[]) =>
  !!quantityNamed(word) &&
  !/\d/.test(index) &&
  !hasFactorTwice(line, { word, first, index }) &&
  // The moment of a force
  ((word === 'Fr' && /^ *[Mτ] *=/.test(line)) ||
    (word === 'Mm' && /G/.test(line)) ||
    areBothApart(line, { word, first, index }) ||
    (!isBesideDot(line, { word, first, index }) &&
      !new RegExp(`^ *${word} *=`).test(line) &&
      !all.some((other) => other.first === first && other.word !== word) &&
      (/^c[ep]$|^ti$/.test(word)
        ? /^(?:[^\p{L}]|[a-fhikmnp-uw-z])*$/u.test(line)
        : !hasLetter(line, first) &&
          (/^(?:[^\p{L}]|[a-fhkmnp-su-z]|(?<!\p{L})[A-Z](?!\p{L}))*$/u.test(line) ||
            (/[xyz]/.test(index) && all.some((other) => /^[a-dquA-DQ][xyz]$/.test(other.word)))))))

/** Whether two words or more are the sides of figures. */
function sidesAmong(line: string, words: readonly Word[]): Word[] {
  const sides = /(?<![\p{L}¦]|¦ *\(? *)[A-Z](?!\p{L})/u.test(line)
    ? []
    : words.filter(({ word }) => SIDE.test(word))
  return new Set(sides.map(({ word }) => [...word].sort().join(''))).size > 1 ? sides : []
}

/**
 * Where both letters stand by themselves, as in k(L + C) = kL + kC, where one is derived, where a letter equals
 * it, and among matrices.
 */
const isProduct = (line: string, one: Word, all: readonly Word[], asked: string) => {
  const { word, first } = one
  const other = `[\\d.,]*[ *]*(?!${first})\\p{L}`
  return (
    areBothApart(line, one) ||
    isDerived(line, one) ||
    // Whoever asks for the R of FR = ma has a product.
    (asked.length === 1 && word.includes(asked) && !line.replaceAll(word, '').includes(asked)) ||
    new RegExp(`^ *(?:${word} *= *(?:${other}|0)|(?:${other}|0) *= *${word}) *$`, 'u').test(line) ||
    areTwoProducts(line) ||
    (!isBalance(line) &&
      !isAboutAccounts(line) &&
      ((/^[A-DX]{2}$/.test(word) && hasLetter(line, '[A-DX](?!\\d)')) || isAboutMatrices(line, all)))
  )
}

/** Whether both letters stand by themselves, too, or each with an index: mv = m1v1 + m2v2. */
const areBothApart = (line: string, { first, index }: Word) =>
  [first, index].every((letter) => hasLetter(line, `${letter}(?!\\d)`)) ||
  new RegExp(`${first}\\d[ ·*]*${index}\\d`).test(line)

/** MV = PT, Fa = Pb, ta = tb and AX = λX, but not FR = ma */
const areTwoProducts = (line: string) => {
  const [, left = '', right = ''] = /^ *([A-Za-z]{2}) *= *([A-Za-zλ][ *]?[A-Za-z]) *$/.exec(line) ?? []
  return (
    isUsual(left) ||
    (!!left && /^[kλ]/.test(right) && left[1] === right.at(-1)) ||
    (/^[a-z]{3}[ *]?[a-z]$/.test(left + right) && !INDICES.test(left[1]! + right.at(-1)))
  )
}

/** The BC of BC = X − M: what a sum of capitals gives, unless all of them may be matrices, as in AB = C + D and AX = M − B. */
const isBalance = (line: string) => /^ *[A-WYZ]{2} *=(?=.*[E-HJ-OR-W])[ A-Z]+(?:[-+−] *[A-Z] *)+$/.test(line)

const isAboutMatrices = (line: string, all: readonly Word[]) =>
  !all.some(isName) &&
  /^(?:[\d\s=+\-−()²]|[a-dkmn]?[A-Z]+(?![a-z]))*$/.test(line) &&
  (hasLetter(line, '[A-DX](?!\\d)') ||
    (/^ *[A-Z]{2,} *= *[A-Z]{2,} *$/.test(line) &&
      all.some(({ first }) => all.some((other) => other.index === first))))

/** The i of Li' + Ri = E, and the N of dN/dt = rN − hN */
const isDerived = (line: string, { word, index }: Word) =>
  !/[A-Z]{2}/.test(word) &&
  new RegExp(`(?<!\\p{Ll}\\d?)${index}'|(?<!\\p{L})d${index}[ }]*[/{]+ *d(?!o)`, 'u').test(line)

/** Nobody writes a factor twice in a term, as n·A in n·NA, or on both sides, as in m = mp + mn. */
function hasFactorTwice(line: string, { word, first, index }: Word): boolean {
  const isInTerm =
    /[A-Za-z]/.test(first) &&
    termsOf(line).some((term) => {
      if (!hasLetter(term, word)) return false
      // The C of RC·dvC/dt is no factor of it, nor the T of RT²·dT.
      const rest = term
        .replace(new RegExp(`(?<!\\p{L})${word}(?!\\p{L})`, 'u'), ' ')
        .replace(/(?<!\p{L})d\p{L}{1,2}(?!\p{L})|\p{L}+'+/gu, ' ')
      return (
        (rest.includes(first) && !hasLetter(line, index)) || (rest.includes(index) && !hasLetter(line, first))
      )
    })
  // But ax = x + 1 and x² = ax
  const [left = '', right = ''] = line.split('=').map((side) => side.trim())
  const isSplit = (one: string, other: string) =>
    /^\p{L}[ ^²2{}]*$/u.test(one) &&
    (one[0] === first || one[0] === index) &&
    (!OF_ALGEBRA.test(line) || /^m[dnps]$/.test(word)) &&
    /[-+−/{]/.test(other) &&
    other.split(/[-+−]/).every((term) => term.includes(one[0]!))
  // na/(na + nb)
  const isShare =
    !/^[a-d]{2}$/.test(word) &&
    new RegExp(`${word}[ })]*[/{(]+ *${word} *\\+ *${first}\\p{L}(?!\\p{L})`, 'u').test(line)
  return isInTerm || isShare || isSplit(left, right) || isSplit(right, left)
}

/** Initial and final, and bodies */
const INDICES = /^(?:[fio0]{2}|[ir]{2}|[ABCT]{2})$/

/** A letter that stands only with indices has one everywhere: the RT of RT = R1 + R2. */
const hasIndices = (line: string, { word, first, index }: Word, all: readonly Word[]) =>
  !OF_ALGEBRA.test(word) &&
  !hasLetter(line, `${first}(?!\\d)`) &&
  all.some(
    (other) =>
      other.first === first &&
      other.word !== word &&
      (isName(other) ||
        (/[^A-Za-z]/.test(first) && !isUsual(word)) ||
        (/[A-Z]/.test(first) &&
          new RegExp(`^ *(?:${other.word}|${word}) *=`).test(line) &&
          !(PRODUCTS.has(word) && PRODUCTS.has(other.word))) ||
        /^(?:AB|BA|[BA]C|C[AB])$/.test(index + other.index) ||
        (!isUsual(word) &&
          !isUsual(other.word) &&
          (INDICES.test(index + other.index) || /^[A-Z][a-w]{2}$/.test(first + index + other.index)))),
  )

/** The sides of each equation */
const equationsOf = (line: string) =>
  line.split(/[;\n]|, (?=[^=,]*=)/).map((equation) => equation.split('=').map((side) => side.trim()))

/** Alone before the =, with a formula behind it: FR = ma, but not at = v − u and ta = tb. */
function isGiven(line: string, { word, first, index }: Word): boolean {
  const right = equationsOf(line).find(([left]) => left === word)?.[1] ?? ''
  return (
    /[\p{L}\d].*[\p{L}¦]/u.test(right) &&
    !(/^[a-z]t$/.test(word) && !/[α-ω]/.test(right) && !right.includes(first)) &&
    (!/[xyz]/.test(index) ||
      hasLetter(right, first) ||
      (/[AFHNRT]/.test(first) && new RegExp(`¦|\\p{L}[\\dA-D]${index}(?!\\p{L})`, 'u').test(right)))
  )
}

/** Who writes a · between letters writes no others together: V = AB·h. */
const isBesideDot = (line: string, { word }: Word) =>
  !/^[a-d]{2}$/.test(word) &&
  new RegExp(
    `\\p{L}[²³\\d]* *[·*][ /{]*${word}(?!\\p{L})|(?<!\\p{L})${word}[ }²³]*[·*][ /{]*[\\p{L}(]`,
    'u',
  ).test(line)

/** The RT of gases stands beside no G, and nobody adds a letter to it, as in RT + h. */
const isRadius = (line: string, { word }: Word) =>
  /^R[Tt]$/.test(word) &&
  (/(?<!\p{L})G/u.test(line) ||
    new RegExp(`(?<!\\p{L})r *[-−] *${word}|${word} *\\+ *\\p{Ll}(?!\\p{L})`, 'u').test(line))

import type { DefinedNames } from '../../engines/text/defined-names.ts'
import { hasLetter } from '../../engines/text/terms.ts'
import { greekNames, quantityNamed, withGreekSigns } from '../../engines/tree/names.ts'
import { factorsOfUnknown } from './factors-of-unknown.ts'
import { isUsual, lettersWithIndex, type NamesShown } from './letters-with-index.ts'
import { namesOfBodies } from './names-of-bodies.ts'
import { wordsWritten } from './words-of-letters.ts'

/**
 * What a line shows to be one name, though each of its letters could be one: the xi beside xf, the s' of 1/s' = 1/f − 1/s, and the
 * ac that it asks for. The line may be LaTeX, too, and the equations of a system may stand on lines of their own.
 */
export function namesShownIn(text: string, own: DefinedNames = []): ReadonlyMap<string, NamesShown[0][1]> {
  const line = text.replace(/\s*\n\s*/g, '; ')
  const plain = plainLetters(line)
  const known = new Set(own.map(({ name }) => withGreekSigns(name).replace('_', '')))
  const names = namesIn(line, plain)
  const named = new Set([
    ...names.flatMap(([word, name]) => (name === 'product' ? [] : [word])),
    ...wordsWritten(plain).filter((word) => quantityNamed(word) && !names.some(([other]) => other === word)),
  ])
  // FM may be F_M, but for whoever has given F a value.
  const answered = names.filter(
    ([word, name]) =>
      typeof name === 'object' &&
      name.refused &&
      !/\d/.test(word) &&
      [...word].some((letter) => known.has(letter)),
  )
  return new Map([
    ...names,
    ...[...answered.map(([word]) => word), ...productsKnown(plain, known, named)].map(
      (word) => [word, 'product'] as const,
    ),
  ])
}

/**
 * A line with an index to the names that it derives: dv_x/dt for dvx/dt, and T_m for Tm in Tm' = −k(Tm − 20). But xy' = xy and
 * Li' = −Li are about products.
 */
export function withDerivedNames(line: string): string {
  const derived = [
    ...[...line.matchAll(/(?<!\p{L})d(\p{L}[A-Za-z\d])\}? *(?:\/|\{) *d\p{L}(?!\p{L})/gu)].map(
      ([, word = '']) => word,
    ),
    ...[...line.matchAll(/(?<!\p{L})(\p{L}[A-Za-z])(?:'|’|′|\^\{? *\\prime)/gu)].flatMap(([, word = '']) =>
      new RegExp(`(?<!\\p{L})${word}(?![\\p{L}'’′^])`, 'u').test(line) &&
      (!/[ixy]$/.test(word) || quantityNamed(word))
        ? [word]
        : [],
    ),
  ].filter((word) => !isUsual(word) && (!/[xyzt]$/.test(word) || quantityNamed(word)))
  const [open, close] = line.includes('\\') ? ['{', '}'] : ['', '']
  return derived.reduce((text, word) => {
    // Beside C_B, CA0 is C_A0.
    const other = /[A-Z]/.test(word[1]!) ? '|[A-Z](?=_?\\{?[\\d₀])' : ''
    const name = `(?<!\\p{L}|\\\\)(d?)${word[0]}(${word[1]}${other})(?:_?\\{?([\\d₀])\\}?)?(?!\\p{L})`
    return text.replace(
      new RegExp(name, 'gu'),
      (_, d: string, index: string, digit = '') =>
        `${d}${word[0]}_${open}${index}${digit.replace('₀', '0')}${close}`,
    )
  }, line)
}

/**
 * Letters with a value are factors where no word of the line has one: the T of GMT² after M := 5 and T := 2. FR = ma still gives F_R its
 * value, while AB = CD is about products.
 */
function productsKnown(line: string, known: ReadonlySet<string>, names: ReadonlySet<string>): string[] {
  const words = wordsWritten(line)
  const isKnown = (word: string) => [...word].every((letter) => known.has(letter))
  if (words.some((word) => known.has(word)) || !words.some(isKnown)) return []
  const capitals = words.filter((word) => /^[A-Z]{2}$/.test(word))
  const [, given = ''] = /^ *(\p{L}+) *=/u.exec(line) ?? []
  // ax = 6 compares, and vx = 20 and hf = 12 give names their values.
  const isGivenNumber = /^[^=]*=\P{L}*$/u.test(line)
  const isProduct =
    isKnown(given) &&
    (isGivenNumber ? !names.has(given) : isUsual(given) || capitals.some((word) => word !== given))
  return words.filter((word) =>
    word === given ? isProduct : isKnown(word) || (isProduct && capitals.includes(word)),
  )
}

function namesIn(line: string, plain: string): NamesShown {
  const [said = '', asked = ''] = ASKED_FOR.exec(plain) ?? []
  const names = primed(plain, asked)
  // Px + 1 is a polynomial, and no weight.
  if (!isEquation(plain))
    return [
      ...names,
      ...(plain.match(/(?<!\p{L})[A-Z][xyz](?!\p{L})/gu) ?? []).map((word): NamesShown[0] => [
        word,
        'product',
      ]),
    ]
  const [, halfLife] = /(?<!\p{L})([tT]1)(?:\/|\}+\{)2(?!\d)/u.exec(plain) ?? []
  // Beside ln 2 or λ, and in 2^(−t/T1/2)
  const isDecay = /ln|lambda|λ|0\W*69/.test(line) || /[25]\W*\^\W*[tx]/.test(plain)
  if (halfLife && isDecay && !/[tT]_?2/.test(line))
    names.push([halfLife, { text: halfLife, refused: HALF_LIFE }])
  // GMm(1/R − 1/r)
  for (const [, word = ''] of plain.matchAll(/(?<!\p{L})(\p{L}{3}) *\((?=[^()]*[-+−])(?![^()]*[xt])/gu))
    if (!quantityNamed(word)) names.push([word, 'product'])
  // VR(5, 2) counts, and VR1/(R1 + R2) is a part of V.
  if (/VR(?! ?\(|\d[ }]*[/{(]+ *R\d? *\+)/.test(plain)) names.push(['VR', { text: 'V_R' }])
  // A sum is one value.
  for (const [word, letters] of plain.matchAll(/Σ(\p{L}{1,3})(?!\p{L})/gu))
    names.push([word, { text: `Sigma_${letters}` }])
  return [
    ...names,
    ...lettersWithIndex(plain.slice(said.length).replace(SOLVE, ''), asked),
    ...planetsIn(plain),
    ...namesOfBodies(plain),
    ...factorsOfUnknown(plain).map((word): NamesShown[0] => [word, 'product']),
  ]
}

const SOLVE = /^\W*(?:resolver|solve)(?!\p{L})/iu

/** GMT is about the mass of the Earth, and the GMT² of an orbit about its time. */
const planetsIn = (line: string): NamesShown =>
  [...line.matchAll(/GM([A-Z])(?!\p{L})( *(?:²|\^))?/gu)].map(([, index, isSquare]) => [
    `M${index}`,
    isSquare ? 'product' : { text: `M_${index}` },
  ])

/** The letters of a line and what stands between them: Greek ones as signs, x_f as xf, and s' for what a field draws. */
const plainLetters = (line: string): string =>
  line
    .replace(/\^\s*(?:\{\s*)?\\prime(?![A-Za-z])(?:\s*\})?|[′’´]/g, "'")
    .replace(/\\[,;:! ]/g, ' ')
    .replace(/\\cdot(?![A-Za-z])/g, '·')
    .replace(/\\?([A-Za-z]{2,}) ?/g, (word, name) => {
      const sign = withGreekSigns(name)
      if (greekNames.has(sign) && name !== 'xi') return sign
      if (FUNCTION.test(name)) return word.replace('\\', '').trimEnd().replace(FUNCTION, ' ¦ ')
      return word.startsWith('\\') ? (BARS.has(name) ? '/' : ' ') : word
    })
    .replace(/(?<=\p{L})_(?:\{(\w+)\}|\((\w+)\)|(\w+))/gu, '$1$2$3')
const BARS = new Set(['frac', 'dfrac', 'tfrac', 'int'])
/** What stands in a function is no factor of what stands before it. */
const FUNCTION = /(?:sen|sin|cos|tan|tg|ln|log|exp)$/

const HALF_LIFE = '¿El periodo de semidesintegración o la mitad de T1? Escribe T_s o 0,5·T1.'

const isEquation = (line: string) => /(?<!:)=/.test(line)

/** The ac of «despejar ac de ac = v²/r» */
const ASKED_FOR = /^.*despej\p{L}+[ (]+([\p{L}\d]+'?) *(?:de|en|:)/iu

/**
 * Nobody derives t, λ or Δt. Where neither x nor t stands, f' and s' are a second frequency and distance, and so is any primed letter that is asked for. Where one
 * is a name, the others are, too: n/s = n'/s'. But f' = f·340/320 may be about a derivative.
 */
function primed(line: string, asked: string): NamesShown {
  const names = [...line.matchAll(/(?<!\p{L})(Δ?\p{L})(\d?)'(?!['(])/gu)].map(
    ([, first = '', index = '']) => ({
      first,
      index,
    }),
  )
  const seconds = names.filter(({ first, index }) => index || /[fstλΔ]/.test(first))
  const isVariable = names.some(({ first }) => /[tλΔ]/.test(first))
  // Also that of vt
  const hasVariable = /(?<!\p{L})\p{L}?[xt](?!\p{L})/u.test(line)
  if (!asked.endsWith("'") && ((hasVariable && !isVariable) || !seconds.length)) return []
  /** Nobody derives v₁, or writes a derivative below a bar. */
  const isClear = ({ first, index }: (typeof names)[0]) =>
    index ||
    /[tλΔ]/.test(first) ||
    !hasLetter(line, first) ||
    new RegExp(`(?:/\\(?|}{)[^(){}/=]*${first}'`).test(line)
  const isDoubtful = isEquation(line) && !asked && !seconds.some(isClear)
  return names.map(({ first, index }) => {
    const refused = `¿${first}′ es otra magnitud o la derivada de ${first}? Escribe ${first}_2 o d${first}/dt.`
    const text = `${greekNames.get(first) ?? first}prime${index && `_${index}`}`
    return [`${first}${index}'`, { text, ...(isDoubtful && { refused }) }]
  })
}

import type { DefinedNames } from '../../engines/text/defined-names.ts'
import { hasLetter } from '../../engines/text/terms.ts'
import {
  builtinFunctionNames,
  countingLetterNames,
  greekNames,
  quantityNamed,
  withGreekSigns,
} from '../../engines/tree/names.ts'
import { hasMeaning, type NameShown, type Shown, takenBy } from '../../engines/tree/words.ts'
import { isIndexed, lettersOf, withoutDifference, withoutSigns } from '../letters/formulas.ts'
import { readLetters } from '../letters/reading.ts'

/**
 * What the words of a line are: FR and ma, the s' of 1/s' = 1/f − 1/s, and the ac that it asks for. The line may be LaTeX, too, and the
 * equations of a system may stand on lines of their own.
 */
export function namesShownIn(text: string, own: DefinedNames = []): ReadonlyMap<string, Shown> {
  const line = plainLetters(text.replace(/\s*\n\s*/g, '; '))
  const { asked, equation } = askedIn(line)
  const shown = new Map<string, Shown>(primed(line, asked))
  const isAlone = !isEquation(line)
  // Px + 1 is a polynomial, and no weight.
  if (isAlone)
    for (const [word] of line.matchAll(/(?<!\p{L})[A-Z][xyz](?!\p{L})/gu))
      shown.set(word, { factors: [...word] })
  const [, halfLife] = /(?<!\p{L})([tT]1)(?:\/|\}+\{)2(?!\d)/u.exec(line) ?? []
  // Beside ln 2 or λ, and in 2^(−t/T1/2)
  const isDecay = /ln/.test(text) || /λ|0\W*69/.test(line) || /[25]\W*\^\W*[tx]/.test(line)
  if (halfLife && !isAlone && isDecay && !/[tT]_?2/.test(line))
    shown.set(halfLife, { text: halfLife, refused: HALF_LIFE })
  // A sum is one value.
  for (const [word, letters] of line.matchAll(/Σ(\p{L}{1,3})(?!\p{L})/gu))
    shown.set(word, { text: `Sigma_${letters}` })
  const lowered = (text.match(LOWERED) ?? []).map((name) =>
    withGreekSigns(name.replace(/^d(?=\p{L}_)/u, '')).replace(/[_{}()]/g, ''),
  )
  const given = new Set([...own.map(({ name }) => withGreekSigns(name).replace('_', '')), ...lowered])
  const readings = readLetters(lettersAlone(equation), { asked, given })
  const textOf = namer(
    [...readings.values()].flatMap(({ names }) => names),
    lowered,
  )
  for (const [word, { names, other }] of readings) {
    if (isAlone && !isClearAlone(word, names, !!other)) continue
    if (names.length > 1) shown.set(word, { factors: names })
    for (const name of names) if (isIndexed(name)) shown.set(name, { text: textOf(name) })
    if (!other || isAlone) continue
    const both = [names, other]
      .sort((one, two) => one.length - two.length)
      .map((names) => withGreekSigns(names.map(textOf).join('·')))
    shown.set(word, { text: word, refused: `¿${both.join(' o ')}? Escribe uno de los dos.` })
  }
  // A field draws Π and π.
  for (const [word, one] of [...shown])
    if (/pi/i.test(word)) shown.set(word.replace('Pi', 'Π').replace('pi', 'π'), one)
  return shown
}

/** Without an = two letters are a product, and so are capitals or small letters alone, but for quantities: ABC, akx, and IXL, mvf. */
const isClearAlone = (word: string, names: readonly string[], isDoubtful: boolean) => {
  const indexed = names.filter(isIndexed)
  return (
    lettersOf(word).length > 2 &&
    !quantityNamed(word) &&
    (!/^(?:[A-Z\d]+|[A-Z]?[a-z\d]+)$/.test(word) ||
      (indexed.length > 0 && indexed.every(quantityNamed) && !isDoubtful))
  )
}

/** A line without what is no letter of it: commands, functions, and the signs of derivatives. */
const lettersAlone = (line: string) =>
  withoutSigns(line)
    // A field draws Π and π for the Pi and pi beside Pf and pf.
    .replace(/[Ππ](?=.*(?<!\p{L})[Pp]f)|(?<=(?<!\p{L})[Pp]f.*)[Ππ]/gu, (sign) => (sign === 'π' ? 'pi' : 'Pi'))
    .replace(/¦[ (]*[α-ω](?!\p{L})/gu, ' ')
    .replace(SAYING, ' ')
    // max without a bracket is m·a_x.
    .replace(/(\p{L}{3,})( *\()?/gu, (all, word, bracket = '') =>
      hasMeaning(word) || (builtinFunctionNames.has(word) && (bracket || takenBy(word) === 'one'))
        ? ` ¦ ${bracket}`
        : all,
    )

/** x_f and \lambda_{A}, where somebody says that it is one name */
const LOWERED = /\p{L}+_(?:\{\w+\}|\(\w+\)|\w+)/gu
/** Words of a sentence: «Calcula x:», «en los complejos» and «en x = 3», the oo of −oo < x, and 5 nCr 2 */
const SAYING =
  /^[\p{L} ]+:(?!=)|(?<!\p{L})(?:(?:oo|to|n[CP]r)(?!\p{L})|(?:al?|de[l]?|el|en|es|las?|los|se|una?) +(?=[\p{L}|]))|(?<!\p{L})(?=[\p{L} ]*(?<!\p{L})\p{Ll}{3,}(?!\p{L}))\p{L}+(?: +\p{L}+)+|\p{L}{8,}/gu
/** The names of the tree: vf is v_f, WACC stays WACC, and so do the sides of figures, and CV beside CF. */
const namer = (all: readonly string[], lowered: readonly string[]) => {
  const areSides =
    all.every((name) => !isIndexed(name) || (SIDE.test(name) && !lowered.includes(name))) &&
    new Set(all.filter(isIndexed)).size > 1
  const textOf = (name: string): string => {
    if (!isIndexed(name)) return name
    const plain = withoutDifference(name)
    if (plain !== name)
      return `Delta${textOf(plain).replace(/^[Α-ω]/u, (letter) => greekNames.get(letter) ?? letter)}`
    if (/^\p{L}prime\d*$/u.test(name)) return name.replace(/(?=\d)/, '_')
    const isWhole =
      /^[A-Z]{3,}$/.test(name) ||
      (/^[A-Z]{2}$/.test(name) &&
        !countingLetterNames.includes(name) &&
        (areSides || all.some((other) => other[0] === name[0] && quantityNamed(other) === other)))
    return quantityNamed(name) ?? (isWhole ? name : `${greekNames.get(name[0]!) ?? name[0]}_${name.slice(1)}`)
  }
  return textOf
}
const SIDE = /^[A-HMO]{2}$/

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
  ]
  if (!derived.length) return line
  const readings = readLetters(lettersAlone(plainLetters(line)))
  const [open, close] = line.includes('\\') ? ['{', '}'] : ['', '']
  return derived.reduce((text, word) => {
    if (readings.get(word)?.names.length !== 1) return text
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

/** The letters of a line and what stands between them: Greek ones as signs, x_f as xf, and s' for what a field draws. */
const plainLetters = (line: string): string =>
  line
    .replace(/\^\s*(?:\{\s*)?\\prime(?![A-Za-z])(?:\s*\})?|[′’´]/g, "'")
    .replace(/\\cdot(?![A-Za-z])/g, '·')
    .replace(/\\?([A-Za-z]{2,}) ?/g, (word, name) => {
      const sign = withGreekSigns(name)
      if ((greekNames.has(sign) || /^Δ|\u0304$/.test(sign)) && name !== 'xi') return sign
      if (FUNCTION.test(name)) return word.replace('\\', '').trimEnd().replace(FUNCTION, ' ¦ ')
      return word.startsWith('\\') ? (BARS.has(name) ? '/' : ' ') : word
    })
    .replace(/\\[,;:! ]/g, ' ')
    .replace(/(?<=\p{L})_(?:\{(\w+)\}|\((\w+)\)|(\w+))/gu, '$1$2$3')
const BARS = new Set(['frac', 'dfrac', 'tfrac', 'int'])
/** What stands in a function is no factor of what stands before it. */
const FUNCTION = /(?:sen|sin|cos|tan|tg|ln|log|exp)$/

const HALF_LIFE = '¿El periodo de semidesintegración o la mitad de T1? Escribe T_s o 0,5·T1.'

const isEquation = (line: string) => /(?<!:)=/.test(line)

/** The ac and the equation of «despejar ac de ac = v²/r» and «resolver(ac = v²/r; ac)» */
function askedIn(line: string): { asked: string; equation: string } {
  const [said = '', first = ''] = ASKED_FOR.exec(line) ?? SOLVE.exec(line) ?? []
  const equation = line.slice(said.length)
  const [behind = '', last = ''] = (said && !first && ASKED_LAST.exec(equation)) || []
  return { asked: first || last, equation: equation.slice(0, equation.length - behind.length) }
}
const ASKED_FOR = /^.*despej\p{L}+[ (]+([\p{L}\d]+'?) *(?:de|en|:)/iu
const SOLVE = /^\W*(?:resolver|solve|despejar)(?!\p{L})[ (}]*/iu
const ASKED_LAST = /[,;] *([\p{L}\d]+'?)[ )]*$/u

/**
 * Nobody derives t, λ or Δt. Where neither x nor t stands, f' and s' are a second frequency and distance, and so is any primed letter that is asked for. Where one
 * is a name, the others are, too: n/s = n'/s'. But f' = f·340/320 may be about a derivative.
 */
function primed(line: string, asked: string): [string, NameShown][] {
  const names = [...line.matchAll(/(?<!\p{L})(Δ?\p{L})(\d?)'(?! *['(])/gu)].map(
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

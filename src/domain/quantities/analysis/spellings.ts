/** How the text of a formula is meant: what people write in one way and the language of quantities in another. */
import { UNITS_FUNCTIONS } from '../language/parser.ts'
import { findUnit } from '../units/unit.ts'

/** The members of a formula, with names and measures that end where their reader ends them. */
export const membersOf = (formula: string): string[] =>
  withWholeNames(formula)
    .split('=')
    .map((member) => withLettersApart(sumOfSides(withoutArguments(member.trim()))))

/** A book's line of a fraction or of a root goes on over letters that a typed one leaves outside. */
export const asPrinted = (member: string): string =>
  member.replace(LONG_DENOMINATOR, '/($1)').replace(LONG_ROOT, 'sqrt($1$2)')

const FACTOR = String.raw`(?:sqrt\([^()]*\)|\p{L}[\w₀-₉]*(?:\^\d+)?(?![\w(]))`
/** v^2/2 g */
const LONG_DENOMINATOR = new RegExp(String.raw`/(\d+(?:[ *]${FACTOR})+)`, 'gu')
/** sqrt(2) g h and sqrt(l)/g */
const LONG_ROOT = new RegExp(String.raw`sqrt\(([^()]*)\)((?:[ */]${FACTOR})+)`, 'gu')

/** x(t), y(x, t) and T(°C) are x, y and T. */
const withoutArguments = (member: string): string =>
  member.replace(/(?<![\p{L}\w])(\p{L}[\w₀-₉]*) ?\((?:t|x, ?t|K|°[CF])\)/gu, (all, name) =>
    UNITS_FUNCTIONS.has(name) ? all : name,
  )

/** In x máx and t vuelo, the word says which x and which t. */
const withWholeNames = (formula: string): string =>
  formula.replace(/(?<![\p{L}\w])(\p{L}) (m[aá]x|m[ií]n|\p{Ll}{4,})(?![\p{L}\w(])/gu, (all, letter, word) =>
    word.length > 3 && findUnit(word) ? all : `${letter}_${word}`,
  )

/** In 2m + 2n are no metres, for there is no unit n. Nor has ½ C·V coulombs and volts, which are joules. */
const sumOfSides = (member: string): string =>
  /^(?:\d+ \p{L}(?: ?\+ ?|$)){2,}$/u.test(member) &&
  member.match(/\p{L}/gu)!.some((letter) => !findUnit(letter))
    ? member.replace(/(?<=\d) (?=\p{L})/gu, '*')
    : member.replace(/(?<=\d) (?=C[ *]V(?!\p{L}))/gu, '*')

/** F = m x a */
export const withTimesSigns = (member: string): string =>
  member.replace(/(?<=[\p{L}\d)]) x (?=[\p{L}\d(])/gu, '*')

/** v′ is another v, d²x/dt² is measured as x/t² is, (mv)² is the square of both, and Ae^(−λt) is A·e^(−λt). */
export const withPlainNames = (text: string): string =>
  text
    .replace(/(?<=\p{L}[\w₀-₉]*)′/gu, '')
    .replace(/d\^2 ?(?=\p{L}\w*\/\(?d\p{L}\w*\^2)/gu, 'd')
    .replace(/\((\p{L}[\w₀-₉]*)\)(?=\^)/gu, '(1*$1)')
    .replace(/(?<=\p{L}[\w₀-₉]*)e(?=\^\(?-)/gu, '*e')

/** 1/2 a t² as 1/2*a t²: a number behind which are more letters has no unit. 3 s alone stays three seconds. */
export const separateNumbers = (text: string, isLetter: (name: string) => boolean): string =>
  text
    .replace(BEFORE_FACTORS, (all, number, name) => (isLetter(name) ? `${number}*` : all))
    .replace(ALONE_IN_BRACKETS, (all, number, name) => (isLetter(name) ? `${number}*` : all))

const BEFORE_FACTORS =
  /(?<![\p{L}\d_.])(\d+\.?\d*)\s*(?=(\p{L}[\w₀-₉]*)\s*(?:\^\s*[\d.]+|[²³])?\s*[*·/]?\s*[\p{L}(])/gu
/** v²/(2g) */
const ALONE_IN_BRACKETS = /(?<=\(\s*)(\d+\.?\d*)\s*(?=(\p{L}[\w₀-₉]*)\s*\))/gu

const RATE = String.raw`(?<![\p{L}\d_.^])(\d+\.?\d* \p{L}+/\p{L}+(?:\^\d)?)\*`
/** In 9.8 m/s²·h is no hour. */
const BEFORE_LETTER = new RegExp(String.raw`${RATE}(?=[adght](?!\p{L}))`, 'gu')
const withLettersApart = (text: string): string => text.replace(BEFORE_LETTER, '($1)*')

/** In 2 m/s·K the K may be no part of the unit. */
export const bracketMeasures = (text: string): string =>
  text.replace(new RegExp(String.raw`${RATE}(?=\p{L})`, 'gu'), '($1)*')

/** x′ and x″ as rates of change. */
export const withDerivatives = (text: string): string =>
  text.replaceAll('′', '/(1 s)').replaceAll('″', '/(1 s)^2')

/** The 4a of a perimeter is no four years, nor the 2T of a pulley two teslas. But x = 3 s and x = 3 m are measures. */
export const separateLetters = (text: string, isLetter: (name: string) => boolean): string =>
  text.replace(/(?<![\p{L}\d_.])(\d+\.?\d*) ([a-zA-Z])(?![\p{L}\w])/gu, (all, number, letter) =>
    (all === text && /[ms]/.test(letter)) || !isLetter(letter) ? all : `${number}*${letter}`,
  )

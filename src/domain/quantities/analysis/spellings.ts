/** How the text of a formula is meant: what people write in one way and the language of quantities in another. */
import { UNITS_FUNCTIONS } from '../language/parser.ts'
import { findUnit } from '../units/unit.ts'

/** The members of a formula, with names and measures that end where their reader ends them. */
export const membersOf = (formula: string): string[] =>
  withWholeNames(formula)
    .split('=')
    .filter((member, _, all) => all.length < 2 || !/^ *(?:cte|const(?:ante)?)\.? *$/.test(member))
    .map((member) => withoutArguments(member.trim()))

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

/**
 * The ways in which a formula may be meant. v′ is another v, as behind a collision, or its derivative, in time or, of a beam's y, along
 * it; x″ is always one.
 */
export function spellingsOf(members: readonly string[]): string[][] {
  const [others, derived] = [
    members.join().includes('″') ? [] : [''],
    ['s', 'm'].map((unit) => `/(1 ${unit})`),
  ]
  return [...others, ...(PRIMED.test(members.join()) ? derived : [])].flatMap((below) =>
    measuresOf(
      members.map((member) =>
        member.replace(PRIMED, (_, name, primes) =>
          below ? `(${name}${below.repeat(orderOf(primes))})` : name,
        ),
      ),
    ),
  )
}

const PRIMED = /(\p{L}[\w₀-₉]*)([′″]+)/gu
const orderOf = (primes: string) => primes.replaceAll('″', '′′').length

/**
 * The ways in which the measures of a formula may be meant: in 9.8 m/s² are metres, in 2 g h no grams, and in 12 V/R only volts. A term
 * such as 3 s is a measure; in ½ C·V are no coulombs.
 */
function measuresOf(members: readonly string[]): string[][] {
  const text = members.map(withPlainNames).map(withWholeNumbers).join('=')
  const terms = text.split(/[-=+]/)
  let spellings = ['']
  let end = 0
  for (const { 0: measure, 1: number = '', 2: unit = '', index } of text.matchAll(MEASURE)) {
    const before = text.slice(end, index)
    end = index + measure.length
    const after = text.slice(end)
    const isOverUnit = OVER_UNIT.test(after)
    const isUnit = isOverUnit || terms.some((term) => TERM.test(term) && term.includes(measure))
    const isFactor = !isUnit && /(?:1\/2|0\.5) \p{L}[ *]$/u.test(before + measure + after.charAt(0))
    const ways = [
      ...(isFactor ? [] : [measure]),
      ...(after.startsWith('/') && !isOverUnit ? [`(${measure})`] : []),
      ...(isUnit ? [] : [`${number}*${unit}`]),
    ]
    spellings = ways.flatMap((way) => spellings.map((start) => start + before + way)).slice(0, 27)
  }
  return spellings.map((start) => (start + text.slice(end)).split('='))
}

const MEASURE = /(?<![\p{L}\d_.^])(\d+\.?\d*(?:\^\(?-?\d+\)?)?) ?([\p{L}°]+(?:\^\d)?)(?![\p{L}\d(_])/gu
/** 5 m/s and 4180 J/(kg·K) */
const OVER_UNIT = /^\/\(?(?:kg|mol|m?s)(?!\p{L})/u
/** 3 s and 2 h, but not the 4 a of a perimeter. */
const TERM = /^(?:[\d.]+ [msh](?:[*/]|$))+$/

/** 9·10⁹ is one number. */
const withWholeNumbers = (text: string): string =>
  text.replace(
    /(?<![\p{L}\d_.^])(\d+\.?\d*)\*10\^(?:\((-?\d+)\)|(\d+))(?! [\p{L}°])/gu,
    (_, digits, power, plain) => String(Number(`${digits}e${power ?? plain}`)),
  )

/** What books write otherwise than the language of quantities has it. */
const withPlainNames = (text: string): string =>
  SPELLINGS.reduce((changed, [from, to]) => changed.replace(from, to), text)

const SPELLINGS: readonly (readonly [RegExp, string])[] = [
  // 2π is no measure, and in π d² are no days.
  [/(?<=\d) (?=π(?!\p{L}))|(?<=π|(?<!\p{L})pi) (?=\p{L})(?!rad(?!\p{L}))/gu, '*'],
  // A member that is a unit: N = kg·m/s²
  [/^(?=kg|m\/s|m?g\/(?:L|kg))/u, '1 '],
  // F = m x a is a product, and Σ F one quantity.
  [/(?<=[\p{L}\d)]) x (?=[\p{L}\d(])/gu, '*'],
  [/Σ (?=\p{L})/gu, 'Σ'],
  // In dx/dt are no distances; d²x/dt² is measured as x/t² is.
  [/d\^2 ?(?=\p{L}\w*\/\(?d\p{L}\w*\^2)/gu, 'd'],
  [/(?<!\p{L})d(?=[\p{L}[][^*/ ]*\/\(?d(?!o)\p{L})/gu, 'Δ'],
  [/(?<=Δ[^*/ ]*\/\(?)d(?=\p{L})/gu, 'Δ'],
  // (mv)² is the square of both, and Ae^(−λt) is A·e^(−λt).
  [/\((\p{L}[\w₀-₉]*)\)(?=\^)/gu, '(1*$1)'],
  [/(?<=\p{L}[\w₀-₉]*)e(?=\^\(?-)/gu, '*e'],
  // N·m²/C² and J·s are one unit, J/mol·K divides by both, and in 3 m/s t are no tonnes.
  [/(?<=\d\)? (?:J|N|k?W|Pa|eV|m|atm))\*(?=[smhKL](?!\p{L}))/gu, ' '],
  [/(?<=\d [\p{L}*]+\/)(mol|kg)\*(K|°C)/gu, '($1 $2)'],
  [/(?<=\d m\/s(?:\^2)?) (?=\p{L})/gu, '*'],
]

import { fromSubscript, fromSuperscript } from './scripts.ts'

/**
 * A typed line in the characters of a keyboard: what looks alike is alike, raised and lowered signs stand behind ^ and _, and
 * what people write by habit has the notation of this calculator. Texts in quotation marks stay.
 */
export function plainLine(line: string): string {
  if (ORDINARY.test(line) && !HAS_HABIT.test(line)) return line
  return line
    .replace(ALIKE_SIGNS, (sign) => ALIKE.get(sign)!)
    .split(QUOTED)
    .map((part) =>
      part.startsWith('"')
        ? part
        : HABITS.reduce((text, [habit, plain]) => text.replace(habit, plain as string), part),
    )
    .join('')
}

const ORDINARY = /^[ -~]*$/
const QUOTED = /((?<![\d'] ?)"[^"]*")/

const ALIKE = new Map(
  (
    [
      [
        '\u00a0\u2000\u2001\u2002\u2003\u2004\u2005\u2006\u2007\u2008\u2009\u200a\u202f\u205f\u3000\t\n\r',
        ' ',
      ],
      ['\u200b\u200c\u200d\u200e\u200f\u2060\u2061\u2062\u2063\u2064\ufeff', ''],
      ['−–—﹣', '-'],
      ['⋅∙∗•', '·'],
      ['∕⁄', '/'],
      ['≤', '<='],
      ['≥', '>='],
      ['≠', ' != '],
      ['∣ǀ', '|'],
      ['‖', '||'],
      ['“”', '"'],
      ['″', "''"],
      ['‘’´′', "'"],
      ['º˚', '°'],
      ['µ', 'μ'],
      ['→', '->'],
      ['ⅇℯ', ' e '],
      ['ⅈ', 'i'],
    ] as const
  ).flatMap(([signs, plain]) => [...signs].map((sign) => [sign, plain] as const)),
)
const ALIKE_SIGNS = new RegExp(`[${[...ALIKE.keys()].join('')}]`, 'g')

const LETTERS_ABOVE: Record<string, string> = { ˣ: 'x', ʸ: 'y', ⁿ: 'n', ᵗ: 't', ᵏ: 'k', ᵐ: 'm', ᵃ: 'a' }
const LETTERS_BELOW: Record<string, string> = { ₐ: 'a', ₙ: 'n', ₓ: 'x', ₖ: 'k', ᵢ: 'i' }
const enlarge = (text: string, letters: Record<string, string>) =>
  text.replace(/[^-+\d]/g, (letter) => letters[letter] ?? letter)

/** Before an angle its marks are read as such. */
const HABITS: [RegExp, string | ((found: string, ...parts: string[]) => string)][] = [
  [/ra[ií]z +c[uú]bica +(?:de +)?/g, '∛'],
  [/ra[ií]z +(?:cuadrada +(?:de +)?|de +)/g, '√'],
  [/(?<!\p{L})arc +(?=(?:sen|sin|cos|tan|tg|ctg|cotg?|sec|cosec)(?!\p{L}))/gu, 'arc'],
  [/(?<!\p{L})(sen|sin|cos|tan|tg)-1(?= *\()/gu, '$1^(-1)'],
  [/% *de +(?=[\d(])/g, '%·'],
  [/(?<=\d) *x *(?=10 *[\^⁰¹²³⁴-⁹⁻])/g, '·'],
  [/(?<=(?<!\p{L})[a-z])"(?= *[-+·*=(])/gu, "''"],
  [/⁽([¹²³⁴-⁹])⁾/g, (_, order) => "'".repeat(Number(order!.normalize('NFKC')))],
  [/(?![³⁴-⁹]√)[⁰¹²³⁴-⁹⁺⁻ˣʸⁿᵗᵏᵐᵃ]+/g, (raised) => `^(${enlarge(fromSuperscript(raised), LETTERS_ABOVE)})`],
  [/[₀-₉ₐₙₓₖᵢ]+/g, (lowered) => `_(${enlarge(fromSubscript(lowered), LETTERS_BELOW)})`],
]
const HAS_HABIT = /ra[ií]z +|arc +|-1 *\(|% *de |\d *x *10|[a-z]"/

import { fromSuperscript } from './scripts.ts'

/** A text with the signs of a keyboard in place of those that look like them: − ≤ “ ” ′ and rare blanks. */
export const withoutLookAlikes = (text: string): string =>
  text
    .replace(DEAD_KEY, (sign) => (sign === '⁽' ? '^(' : '^-'))
    .replace(DOTTED, primed)
    .replace(ALIKE_SIGNS, (sign) => ALIKE.get(sign)!)

/** The same for a number, with * and / for × and ÷, and ^2 for ². */
export function plainSigns(text: string): string {
  if (PLAIN.test(text)) return text
  return withoutLookAlikes(text)
    .replace(/[×·]/g, '*')
    .replaceAll('÷', '/')
    .replace(/[⁰¹²³⁴-⁹⁺⁻]+(?=([\d.])?)/g, (raised, digit) => `^${fromSuperscript(raised)}${digit ? ' ' : ''}`)
}

/** With the ^ of some keyboards, e^-x and e^(2x) become e⁻x and e⁽2x). What is raised as a whole stays: x⁻¹, f⁽³⁾. */
const DEAD_KEY = /(?<![⁰¹²³⁴-⁹])⁻(?![⁰¹²³⁴-⁹ˣʸⁿᵗᵏᵐᵃ])|⁽(?![¹²³⁴-⁹]⁾)/g

/** ẋ and θ̈, as physicists write x′ and θ″. The ü of a Spanish word has a letter behind it. */
const DOTTED = /\p{L}[\u0307\u0308]|[À-ỿ](?!\p{L})/gu
const primed = (written: string) => {
  const [letter, dots = '', ...more] = written.normalize('NFD')
  const primes = more.length ? undefined : { '\u0307': "'", '\u0308': "''" }[dots]
  return primes ? letter + primes : written
}

const PLAIN = /^[ -~]*$/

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
      ['‴', "'''"],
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

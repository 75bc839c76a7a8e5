import { cutAt, placesOutside } from './brackets.ts'
import { withPlainPoints } from './own-numbers.ts'

/** What else a field takes as one value. */
interface Taken {
  /** Amounts: 50 cm, 4k7. Elsewhere 5m may be 5·m. */
  units?: boolean
  /** Points without brackets: 1, -2. Elsewhere that is a list. */
  points?: boolean
}

/**
 * Whether a text, or the LaTeX of a formula field, is one value as an answer shows it: a number in any form, such as 2/3, −√2,
 * (1+√5)/2, 2+3i, 1e-6, 7π/6, 45° or 12:30, a date, or a point or vector of such numbers. What still has to be computed is a
 * formula, and so is whatever has a letter; lists, sets and matrices hold several values.
 */
export function isOneValue(text: string, { units = false, points = false }: Taken = {}): boolean {
  if (text.length > LONGEST) return /^\s*[-−+]?\d+\s*$/.test(text)
  const value = units ? text.replace(SLIDER_MARK, '') : text
  let line = PLAIN.reduce((line, [sign, plain]) => line.replace(sign, plain), withPlainPoints(value)).trim()
  for (let before = ''; before !== line; ) {
    before = line
    for (const [form, shorter] of FORMS) line = line.replace(form, shorter)
  }
  return VALUE.test(line) || (units && AMOUNT.test(line)) || (points && BARE_POINT.test(line))
}

const LONGEST = 200

/** A slider's value may be its last one, or have a direction: máx. 1.00, ← 20 m/s. */
const SLIDER_MARK = /^(?:m[áí][xn]\.|[←→·]) /

/** How formula fields write the signs of a value. Any other command stays, and no value has one. */
const PLAIN: [RegExp, string][] = [
  [/\\(?:left|right|displaystyle)(?![a-z])|\\[,;:! ]/g, ''],
  [/\\pi(?![a-z])|(?<![a-z])pi(?![a-z])/gi, 'π'],
  [/\\infty(?![a-z])|(?<![a-z])(?:oo|inf)(?![a-z])/gi, '∞'],
  [/\\(?:cdot|times)(?![a-z])|[*×]/g, '·'],
  [/\\imaginaryI(?![a-z])/g, 'i'],
  [/\\exponentialE(?![a-z])/g, 'e'],
  [/\\lbrack(?![a-z])/g, '['],
  [/\\rbrack(?![a-z])/g, ']'],
  [/\^\{?\\(?:circ|degree)\}?|\\degree|º/g, '°'],
  [/\\[dt]?frac\s*(\d)(\d)/g, '$1/$2'],
  [/\\sqrt(?![a-z])|sqrt|ra[ií]z/gi, '√'],
  [/\{,\}/g, ','],
  [/[−–]/g, '-'],
  // Of 1,2,3 no comma is a decimal one.
  [/(?<=\d,\d+),(?=\d)|,(?=\d+,\d)/g, ';'],
  [
    /\b0(?:x[\da-f]+|b[01]+|o[0-7]+)(?!\w)|\d{4}-\d\d-\d\d|(?:\d+(?:[ .’\u00a0\u2009\u202f]\d{3}(?!\d))*(?:[.,]\d+)?|[.,]\d+)(?:e[-+]?\d+|\s?·\s?10\^?[({]?[-⁻]?[\d⁰¹²³⁴-⁹]+[)}]?)?/gi,
    '1',
  ],
]

/** A plain number is written 1 here, and what no numeral says, such as √3, 2π or 1+i, is π. Two plain numbers are left to be computed. */
const FORMS: [RegExp, string][] = [
  [/(?:1\s?(?:[°′’″”"]|''?)\s?)+/g, '1'],
  [/√\s?(?:1|\{1\}|\(1\))|(?<!\p{L})[eij](?!\p{L})/gu, 'π'],
  [/\\[dt]?frac\{([^{}]*)\}\{([^{}]*)\}/g, '($1)/($2)'],
  [/π\^(?:[1π]|[({]-?[1π][)}])/g, 'π'],
  [/(?:1\s?·?\s?)?π(?:\s?·?\s?π)*/g, 'π'],
  [/1\s?\/\s?1/g, '1'],
  [/1\s?\/\s?π|π\s?\/\s?[1π]/g, 'π'],
  [/(?<=^|[({])-?(?:[1π]\s?[-+]\s?π|π\s?[-+]\s?1)(?=$|[)}])/g, 'π'],
  [/(?<![1π)=\p{L}]\s?)\((-?[1π])\)(?!\s?[1π(·^])/gu, '$1'],
]

const ITEM = String.raw`\s*[-+]?[1π]\s*`
const OTHERS = `(?:(?:[,;]${ITEM}){1,2})`
/** 1.5, 2/3 or √3, perhaps with a mark behind it. */
const NUMBER = String.raw`[-+]?\s?[1π∞](?:\s?[%€$]|\s?rad)?`
/** In (3,4) the comma has passed for a decimal one. */
const POINT = String.raw`(?:\p{Lu}['′₀-₉\d]*\s*=?\s*)?(?:\(${ITEM}${OTHERS}?\)|\[${ITEM}${OTHERS}\])`
const VALUE = new RegExp(String.raw`^(?:${NUMBER}|1\s?∠\s?-?[1π]|1(?::1)+|${POINT})$`, 'u')
const BARE_POINT = new RegExp(`^${ITEM}${OTHERS}$`)
/** 50 cm, 90 km/h, 4k7, √3/2 cm; but πr² is a formula. */
const AMOUNT = /^[-+]?(?:1\s?|π\s)[\p{L}%°][\p{L}\d°²³/·^⁻-]*$/u

interface Place {
  /** What it calls u·v = 13 is 13: an answer of this program, or any text where only a value can stand. */
  isAnswer: boolean
  /** It takes the place of one value: x = 3 is 3 there, and elsewhere a line. */
  isValue: boolean
}

/**
 * A result as it is pasted: the value that it shows, without its name, and the exact one where both stand there. So 1/6 ≈ 0.1667 is
 * 1/6, and θ ≈ 53.13° is 53.13°. Equations and formulas stay.
 */
export function valueShown(text: string, { isAnswer, isValue }: Place): string {
  if (text.length > 500 || /[\n\t]/.test(text.trim())) return text
  const shown = isAnswer ? text.replace(LABEL, '') : text
  if (!/[=≈]|\\approx/.test(shown)) return shown
  const commas = placesOutside(shown, ',').filter((at) => /\s/.test(shown[at + 1] ?? ''))
  const results = cutAt(shown, commas)
  const values = results.map((result) => {
    const [exact = '', ...others] = result.split(/\s*(?:≈|\\approx(?![a-z]))\s*/)
    const sides = exact.split(/\s*(?<![:<>!])=(?![=>])\s*/)
    if (!others.length && (!isAnswer || sides.length < 2)) return result
    const name = sides[0]!
    if (COORDINATES.test(name.replace(CALL, '')) && !(isValue && /^[xyz]$/.test(name)))
      return sides.length > 1 ? exact : `${exact} = ${others[0]}`
    const last = sides.at(-1)!
    const isExact =
      isOneValue(last, { units: isAnswer }) ||
      (/\d|π|pi/.test(last) && !/\p{L}/u.test(last.replace(EXACT_WORDS, '')))
    return (
      sides.find((side) => isOneValue(side) && !CALL.test(side)) ?? (isExact ? last : (others[0] ?? result))
    )
  })
  return String(values) === String(results) ? shown : values.join(', ')
}

/** General: x²+y² = 4 */
const LABEL = /^\p{L}{3}[^:=≈]*:\s+/u
const COORDINATES = /(?<!\p{L})[xyz](?![\p{L}_₀-₉\d])/u
/** The x of f(x) = 3 and of ∫ x dx = 2 is no coordinate, but that of sen(x) = 1/2 is unknown. */
const CALL = /^(?:\p{L}'*\([^()]*\)|(?:[∫∑]|(?:integrate|limit|sum)\().*)$/u
const EXACT_WORDS =
  /sqrt|cbrt|ra[ií]z|ln|log|exp|(?:arc|a)?(?:sen|sin|cos|tan|tg)h?|pi|π|(?<!\p{L})[ei](?!\p{L})/giu

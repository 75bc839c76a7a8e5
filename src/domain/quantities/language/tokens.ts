import { normalizeUnitText } from '../units/unit.ts'

export interface UnitsToken {
  t: 'num' | 'ident' | 'op'
  v: string
  /** Blanks stood before it. */
  sp: boolean
  /** Its place in the normalised text. */
  pos: number
}

/** Cuts an expression with units into numbers, names and signs. Throws a Spanish sentence for any other character. */
export function tokenizeUnits(source: string): UnitsToken[] {
  const text = normalizeUnitText(source)
    .replaceAll('**', '^')
    .replace(POWER_OF_TEN, (_, mantissa = '1', group, exponent) => `${mantissa}e${group ?? exponent}`)
  const tokens: UnitsToken[] = []
  let sp = false
  for (let pos = 0; pos < text.length; ) {
    const match = KINDS.map(([t, pattern]) => {
      pattern.lastIndex = pos
      return [t, pattern.exec(text)?.[0] ?? ''] as const
    }).find(([, found]) => found)
    if (!match) {
      const sign = String.fromCodePoint(text.codePointAt(pos) ?? 0)
      if (/[!|<>∠[\]{}∀-⋿]/.test(sign))
        throw new SyntaxError(`El signo «${sign}» no tiene sentido con magnitudes.`)
      throw new SyntaxError(`Carácter inesperado «${sign}» en la posición ${pos + 1}.`)
    }
    const [t, v] = match
    const last = tokens.at(-1)
    // Neither 1.2.3 nor 1 000 is a product; in 5 1/min the 1 belongs to the unit.
    if (t === 'num' && last?.t === 'num' && tokens.at(-2)?.v !== '^' && !/^1\/\D/.test(text.slice(pos))) {
      throw new SyntaxError(`Falta un operador entre «${last.v}» y «${v}».`)
    }
    if (t !== 'blank') tokens.push({ t, v: v === ';' ? ',' : v, sp, pos })
    sp = t === 'blank'
    pos += v.length
  }
  return tokens
}

const letter = 'A-Za-z_µ\\u00C0-\\u00D6\\u00D8-\\u00F6\\u00F8-\\u024F\\u0370-\\u03FF'

const KINDS: readonly (readonly [UnitsToken['t'] | 'blank', RegExp])[] = [
  ['blank', /\s+/y],
  ['num', /(?:\d+(?:\.\d*)?|\.\d+)(?:[eE][-+]?\d+)?/y],
  [
    'ident',
    new RegExp(
      `[Δd]?\\[[A-Z][^\\][]*\\]|Δ°?[${letter}]+|°[${letter}]*|[′″%‰]|[${letter}][${letter}\\d₀-₉]*`,
      'y',
    ),
  ],
  ['op', /[-+*/^(),;]/y],
]

/**
 * 2*10^3 is one number, so that "2×10³ h" are hours as "2000 h" are, and not 2000 times Planck's constant.
 * Not where the mantissa belongs to what stands before it: 1/2*10^3, x^2*10^3.
 */
const POWER_OF_TEN =
  /(?<![\p{L}\d_.)^/]\s*|\^\s*-\s*)(?:(\d+\.?\d*)\s*\*\s*)?(?<![\d.])10\s*\^\s*(?:\(\s*([-+]?\d+)\s*\)|([-+]?\d+)(?![\d.]))(?!\s*\^)/gu

import { isConstantName } from '../language/evaluate.ts'
import type { UnitsNode } from '../language/parser.ts'
import type { Chapter, Meaning } from './default-symbols.ts'
import { prettyVariableName } from './variable-names.ts'

/** How a name is meant: as a quantity, as the product of its letters, or as the power that a typed c2 stands for. */
export type Reading = Meaning | 'product' | 'power'

/** All that a name may mean in a formula of this chapter, the usual first. Nothing for constants and for words. */
export function readingsOf(name: string, chapter: Chapter): readonly Reading[] {
  const plain = plainName(name)
  if (ONLY_UNITS.test(plain)) return []
  const own = chapter(plain)
  const isOwn = own.some(({ isForeign }) => !isForeign)
  if (isOwn || plain.length === 1 || isConstantName(plain) || (own.length && LIKE_INDEXED.test(plain)))
    return own
  const kind = kindOf(plain, chapter)
  const whole = kind === plain ? [] : chapter(kind)
  // ΔEc is no ΔE·c.
  const isProduct = letters(plain).length > 1 && !/^[ΔΣδ∂]/.test(plain) && areFactors(letters(plain), chapter)
  const product = isProduct ? (['product'] as const) : []
  const power = /^\D[23]$/u.test(plain) && whole.length ? (['power'] as const) : []
  const readings = LIKE_INDEXED.test(plain)
    ? [...whole, ...product, ...power]
    : [...product, ...whole, ...power]
  return readings.length ? readings : own
}

/** What has one meaning in a formula: that of P1 and ΔP is that of P. */
export function kindOf(name: string, chapter: Chapter): string {
  const plain = plainName(name)
  if (chapter(plain).length || isConstantName(plain)) return plain
  const [, difference] = /^(?:[ΔΣδ∂]|d(?=(?:\p{Lu}|\[.*)$))(.+)$/u.exec(plain) ?? []
  if (difference) return kindOf(difference, chapter)
  const [base = ''] = /^\p{L}{2,}?(?=(?:\d+|[ifAB]|m[aá]x|m[ií]n)$)/u.exec(plain) ?? []
  if (chapter(base).length) return base
  const [letter = ''] = plain
  return chapter(letter).length && INDEXED.test(plain) ? letter : plain
}

/** Whether the chapter doesn't have the name, nor its letters. */
export function isForeign(name: string, chapter: Chapter): boolean {
  const [first] = readingsOf(name, chapter)
  if (typeof first === 'string') return factorsOf(name, first).some((letter) => isForeign(letter, chapter))
  return !!first?.isForeign
}

/** A name, perhaps with an exponent, as it is read: mv² as m·v², c2 as c². */
export function spellOut(name: string, reading: Reading, exponent?: UnitsNode): UnitsNode {
  const raised = (a: UnitsNode): UnitsNode => (exponent ? { t: 'bin', op: '^', a, b: exponent } : a)
  if (typeof reading !== 'string') return raised({ t: 'qty', v: 1, unit: reading.unit })
  const factors = factorsOf(name, reading).map((letter): UnitsNode => ({ t: 'name', name: letter }))
  if (reading === 'power')
    return raised({ t: 'bin', op: '^', a: factors[0]!, b: { t: 'num', v: Number(name.at(-1)) } })
  const last = raised(factors.pop()!)
  return factors.reduceRight((b, a): UnitsNode => ({ t: 'bin', op: '*', a, b }), last)
}

/** The names that a product, or a power, is made of. */
export const factorsOf = (name: string, reading: 'product' | 'power') =>
  reading === 'power' ? [plainName(name).slice(0, -1)] : letters(plainName(name))

/** v₀ and v_0 are v0, and mu_0 is μ0. All concentrations are one kind of name. */
const plainName = (name: string) => {
  const plain = name.replace(/\[.*\]/, '[]').normalize('NFKC')
  return plain.includes('_') ? prettyVariableName(plain).replace('_', '') : plain
}

/** In 2 kg·ΔT is no k·g, where mg may well be m·g. */
const ONLY_UNITS = /^(?:kg|[kcm]m|Hz|mol|rad)$/

/** v0, Ftot and vmáx, but no masa. */
const INDEXED =
  /^(?:\p{L}\d*(?:\p{Ll}?|[A-FLMNRSTXY]{1,3}|\p{Lu}\p{Ll})\d*|\p{Lu}\p{Ll}{2,3}\d*|\p{L}(?:m[aá]x|m[ií]n|cm|rms|atm|total|medi[ao]|inicial|final|vuelo|orb|esc|rel))$/u

/** Fr, vx, v1 and vmax are likelier quantities than products. */
const LIKE_INDEXED = /^(?:\p{Lu}\p{Ll}|\p{L}\p{Lu}$|[vpxmnfμ]\d*[xyzifosdkn]$|\p{L}(?:\d+|\p{Ll}{3,})$)/u

/** The letters of mgh, and the first velocity of v0t. */
const letters = (word: string) => word.match(/Δ?(?:v[fi]$|\p{L}\d*)/gu) ?? []

/** Words repeat their letters, and nobody writes t·v for v·t: tv is a time. */
const areFactors = (letters: readonly string[], chapter: Chapter) =>
  letters[0] !== 't' &&
  new Set(letters).size === letters.length &&
  letters.every((letter) => isConstantName(letter) || chapter(kindOf(letter, chapter)).length > 0)

import { isConstantName } from '../language/evaluate.ts'
import type { UnitsNode } from '../language/parser.ts'
import type { Quantity } from '../quantity.ts'
import { findUnit } from '../units/unit.ts'
import { type Meaning, meaningsOf, USUAL_NAMES } from './default-symbols.ts'
import { quantitiesOf } from './law-quantities.ts'
import { isOneLaw } from './laws.ts'
import { prettyVariableName } from './variable-names.ts'

/** What the reading of a name depends on: what else stands in the formula, and what is declared. */
export interface Surroundings {
  formula: string
  vars: Readonly<Record<string, Quantity>>
  /** There is no other quantity that tells which this is: E = 12 V. */
  isAlone?: boolean
}

/** How a name is meant: as a quantity, as the product of its letters, or as the power that a typed c2 stands for. */
export type Reading = Meaning | 'product' | 'power'

/** All that a name of a formula may mean when it is not declared, the usual first. Nothing for constants and for words. */
export function readingsOf(name: string, around: Surroundings): readonly Reading[] {
  const plain = usualName(name)
  const listed = meaningsOf(plain, around.formula, around.isAlone)
  // In b² − 4ac is no acceleration.
  if (plain === 'ac' && /b\^2/.test(around.formula)) return ['product', ...listed]
  if (plain.length === 1 || USUAL_NAMES.has(plain) || isConstantName(name)) return listed
  if (/^\p{L}+$/u.test(plain) && findUnit(plain) && !isProduct(plain, around)) return listed

  const [, mark, difference = ''] = DIFFERENCE.exec(plain) ?? []
  const [, letter = ''] = INDEXED.exec(plain) ?? []
  const isPoint = isOfPoint(plain, around.formula)
  const isInfinitesimal = mark === 'd' && !isPoint && OF_INFINITESIMALS.test(around.formula)
  const wholes = isInfinitesimal ? [difference] : isPoint ? [letter] : [difference, letter]
  const meanings = wholes.flatMap((whole) => (whole ? readingsOf(whole, around) : []))
  const readings: Reading[] = [...listed, ...meanings.filter((reading) => typeof reading !== 'string')]
  // ΔTc is no ΔT·c, the time tv no t·v, nor ΔVab a product, for Vab is none.
  const isWhole =
    isInfinitesimal ||
    isPoint ||
    /^(?:Δ\p{Lu}|t)\p{Ll}$/u.test(plain) ||
    (!!mark && mark !== 'd' && !meanings.includes('product'))
  if (!isWhole && isProduct(plain, around))
    readings.splice(isPoint || LIKE_INDEXED.test(plain) ? readings.length : 0, 0, 'product')
  if (isPower(plain, around)) readings.push('power')
  return readings
}

/** Beside a pB, pA is the pressure in A. */
const isOfPoint = (name: string, formula: string) =>
  /^\p{L}[AB]$/u.test(name) && ['A', 'B'].every((point) => formula.includes(name[0] + point))

/** What has one meaning in a formula: that of P1 is that of P2, and of P. */
export function kindOf(name: string): string {
  const plain = usualName(name)
  const [, letter, index = ''] = INDEXED.exec(plain) ?? []
  // The pi of p = 2·pi·r is no p.
  return letter && !USUAL_NAMES.has(plain) && !isConstantName(name) && SAME_KIND.test(index) ? letter : plain
}

/**
 * Whether a name may well be a quantity that is not in the tables, such as the constant Kx. Px is one of those that P may be, and
 * the k of P·V = k any constant.
 */
export function isUncertain(name: string, formula: string): boolean {
  const plain = usualName(name).replace(DIFFERENCE, '$2')
  if (/^(?:[kK]|cte|const.*)$/.test(plain)) return !OF_KNOWN_CONSTANTS.test(formula)
  const [, , index = ''] = INDEXED.exec(plain) ?? []
  return (
    !!index &&
    !USUAL_NAMES.has(plain) &&
    !/^t[a-z]/.test(plain) &&
    (!SAME_KIND.test(index) || /^[CK][a-z]/.test(plain))
  )
}

/** Whether the names belong together, so that each has one of the meanings in the tables. */
export function areOfOneLaw(names: readonly string[]): boolean {
  const plain = names.map((name) => usualName(name).replace(DIFFERENCE, '$2'))
  const others = plain.filter((name) => !USUAL_NAMES.has(name) && !/^(?:pi|π)$/.test(name))
  // ROI and IVA are words.
  const hasWord = others.some((name) => /^\p{Lu}{3}/u.test(name))
  return !hasWord && isOneLaw(others.map((name) => name[0]!))
}

/** The quantities of each law in which the names may stand together: P1 and ΔV are a P and a V. */
export const lawsOf = (names: readonly string[]): string[][] =>
  quantitiesOf(
    names.map((name) => prettyVariableName(usualName(name).replace(DIFFERENCE, '$2'))[0]!.replace('w', 'ω')),
  )

/** What a name may mean in a law of these quantities. */
export function readingsIn(quantities: readonly string[], readings: readonly Reading[]): readonly Reading[] {
  const spelled = readings.filter((reading) => typeof reading === 'string')
  const meanings = readings.filter((reading) => typeof reading !== 'string')
  const meant = quantities.flatMap((name) => meanings.filter(({ description }) => description === name))
  const ofLaw = meant.length ? meant : meanings.slice(0, 1)
  return readings[0] === spelled[0] ? [...spelled, ...ofLaw] : [...ofLaw, ...spelled]
}

/** A name, perhaps with an exponent, as it is read: mv² as m·v², c2 as c². */
export function spellOut(name: string, reading: Reading, exponent?: UnitsNode): UnitsNode {
  const raised = (a: UnitsNode): UnitsNode => (exponent ? { t: 'bin', op: '^', a, b: exponent } : a)
  if (typeof reading !== 'string') return raised({ t: 'qty', v: 1, unit: reading.unit })
  if (reading === 'power') {
    const [base, power] = [plainName(name).slice(0, -1), Number(name.at(-1))]
    return raised({ t: 'bin', op: '^', a: { t: 'name', name: base }, b: { t: 'num', v: power } })
  }
  const letters = lettersOf(plainName(name)).map((letter): UnitsNode => ({ t: 'name', name: letter }))
  const last = raised(letters.pop()!)
  return letters.reduceRight((b, a): UnitsNode => ({ t: 'bin', op: '*', a, b }), last)
}

/** The same in writing. */
export const spelledText = (name: string, reading: 'product' | 'power') =>
  reading === 'power'
    ? `${name.slice(0, -1)}${name.endsWith('2') ? '²' : '³'}`
    : lettersOf(plainName(name)).join('·')

/** v₀ and v_0 are v0, and hmáx is hmax. */
const plainName = (name: string) =>
  name
    .normalize('NFKC')
    .replace(/_(?!\p{Ll}{4})/u, '')
    .replace('máx', 'max')
    .replace('mín', 'min')

/** Ec1 and Ecf are an Ec, which is in the tables. */
function usualName(name: string): string {
  if (name.includes('[')) return 'concentración'
  const plain = plainName(name)
  const [, base = ''] = /^(\p{L}{2,}?)(?:\d+|[xyzifAB]|max|min)$/u.exec(plain) ?? []
  return USUAL_NAMES.has(base) && !USUAL_NAMES.has(plain) ? base : plain
}

/** ΔT, ΣF and dT. */
const DIFFERENCE = /^([ΔΣd])(\p{L}.*)$/u
/** In dx/dt and dU = T·dS are no distances, as there are in di/do. */
const OF_INFINITESIMALS =
  /^(?!.*do(?!\p{L})).*(?:d[^=+/]*\/ ?\(?d\p{L}|d\p{L} ?=.*(?<!\p{L})d[C-Zxt](?!\p{L}))/u
/** Ce, v0x, m12, Ecmax, and the WFr of a work of friction. But kQ and MV are products. */
const INDEXED =
  /^(?!k[A-Z]|M[GV])(\p{L})(\d*(?:F?[a-z]{1,3}(?:max|min)?|[A-Z]{1,2}|_\p{Ll}{4,}|total|medi[ao]|inicial|final|[uú]til)?\d*)$/u
/** Ce, vx, v1f, pf, ns and AL are likelier quantities than products. */
const LIKE_INDEXED =
  /^(?!M[gv])(?:Δ?\p{Lu}[a-z]|Δ[a-z]|[pvx]\d*[xyzif]$|n[ds]$|ke$|f[ks]$|μ[cdeks]$|[AP][BL]$)/u
/** The k of springs and of charges stands beside x, m or q. */
const OF_KNOWN_CONSTANTS = /(?<!\p{L})Δ?[mqQ]\d?(?!\p{L})|[FEUW].*x|x.*[FEUW]/u
/** What says which quantity it is, and not of what kind: its number, direction, beginning and end. */
const SAME_KIND = /^\d*(?:[xyziof]|max|min)?\d*$/

/** The letters of mgh, and the last velocity of mvf. */
const lettersOf = (word: string) => word.match(/Δ?(?:v[fi]$|\p{L}(?:\d+|o(?!o))?)/gu) ?? []

/** In 2 kg·ΔT is no k·g, where mg may well be m·g. */
const ONLY_UNITS = /^(?:kg|[kc]m|Hz|mol|rad)$/

/** More letters are a word. */
const MOST_LETTERS = 3

function isProduct(word: string, around: Surroundings): boolean {
  if (ONLY_UNITS.test(word)) return false
  const letters = lettersOf(word)
  const isKnown = (letter: string) =>
    Object.hasOwn(around.vars, letter) || isConstantName(letter) || readingsOf(letter, around).length > 0
  return letters.length > 1 && letters.length <= MOST_LETTERS && letters.every(isKnown)
}

/** Where there are r1 and r2, r2 is no r². */
function isPower(word: string, around: Surroundings): boolean {
  const [, base] = /^(\D+)[23]$/.exec(word) ?? []
  return (
    !!base && !new RegExp(`${base}_?[0145-9₀₁]`).test(around.formula) && readingsOf(base, around).length > 0
  )
}

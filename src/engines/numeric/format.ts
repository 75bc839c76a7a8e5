import type { Complex, MathJsInstance } from 'mathjs'
import { isShownWhole, type Notation, type Writable, writeNumber } from '../text/write-number.ts'
import { continuedFractionApprox, recognizeClosedForm } from './closed-form.ts'

export interface FormatOptions {
  mode?: 'exact' | 'decimal'
  notation?: Notation
  digits?: number
}

/** A result in every form that is shown or kept. */
export interface FormattedValue {
  text: string
  latex: string
  /** The decimal value as text. */
  numeric: string
  /** What gives the same value when it is evaluated again. */
  store: string
  /** It was rounded, or an exact form was wanted, and there is only a decimal one. */
  approx?: true
}

interface NumberText {
  text: string
  latex: string
}

/** Writes any value of the expression library `math`. Throws a Spanish sentence for what cannot be shown. */
export function formatValue(value: unknown, options: FormatOptions, math: MathJsInstance): FormattedValue {
  if (typeof value === 'bigint') return formatBigInt(value, options)
  if (math.isResultSet(value))
    return formatValue((value as { entries: unknown[] }).entries.at(-1), options, math)
  if (typeof value === 'boolean') {
    return { ...sameText(String(value)), latex: value ? '\\text{verdadero}' : '\\text{falso}' }
  }
  if (math.isMatrix(value)) return formatArray(value.toArray() as unknown[], options, math)
  if (Array.isArray(value)) return formatArray(value, options, math)
  if (math.isUnit(value)) return sameText(String(value))
  if (typeof value === 'string') {
    const quoted = JSON.stringify(value)
    const latex = `\\text{${value.replace(/[\\{}$&#^_%~]/g, '')}}`
    return { text: quoted, latex, numeric: value, store: quoted }
  }
  if (typeof value === 'function') throw new Error('El resultado es una función: faltan sus argumentos.')
  if (value === null || value === undefined) throw new Error('La expresión no produjo ningún valor.')
  return formatScalar(value, options, math)
}

/** Writes a real number in a notation, to be read back. `digits` are decimals for `fix`, and significant digits otherwise. */
export function formatReal(x: Writable, notation: Notation = 'auto', digits = 12): NumberText {
  const { typed, latex } = writeNumber(x, { notation, digits })
  return { text: typed, latex: typed === 'NaN' ? '\\text{indefinido}' : latex }
}

/** Writes a whole number of any size from its digits alone. */
export function formatBigInt(n: bigint, { digits = 12 }: { digits?: number } = {}): FormattedValue {
  const text = String(n)
  const [sign, all] = n < 0n ? ['-', text.slice(1)] : ['', text]
  const shown = Math.min(17, Math.max(1, Math.round(digits)))
  // An ellipsis says that these very digits go on, so they are cut and not rounded.
  const start = writeNumber(`${sign}${all[0]}.${all.slice(1, shown)}`, shown).typed
  const latex =
    all.length <= 40 ? text : `${start}\\ldots\\times10^{${all.length - 1}}\\;\\text{(${all.length} cifras)}`
  return { text, latex, numeric: writeNumber(n, { digits: shown, notation: 'sci' }).typed, store: text }
}

/** Sets to zero the part of a complex number that is only rounding noise beside the other. */
export function cleanComplexParts(re: number, im: number): [number, number] {
  const noise = Math.hypot(re, im) * 1e-14
  return [Math.abs(re) < noise ? 0 : re, Math.abs(im) < noise ? 0 : im]
}

export const DEG_TO_RAD = Math.PI / 180
export const RAD_TO_DEG = 180 / Math.PI

/** A multiple of π with a small denominator, as LaTeX; null when `x` is none. */
export function piMultipleLatex(x: number, maxDenominator = 24): string | null {
  const found = piMultiple(x, maxDenominator)
  if (!found) return null
  const [sign, p, q] = found
  if (p === 0) return '0'
  const top = `${p === 1 ? '' : p}\\pi`
  return sign + (q === 1 ? top : `\\frac{${top}}{${q}}`)
}

/** A multiple of π with a small denominator, as text ("−3π/4"); null when `x` is none. */
export function piMultipleText(x: number, maxDenominator = 24): string | null {
  const found = piMultiple(x, maxDenominator)
  if (!found) return null
  const [sign, p, q] = found
  if (p === 0) return '0'
  return `${sign && '−'}${p === 1 ? '' : p}π${q === 1 ? '' : `/${q}`}`
}

export function exactOrDecimalLatex(x: number, decimals = 6): { latex: string; exact: boolean } {
  const form = (Math.abs(x) > 1e-9 && piMultipleLatex(x, 60)) || recognizeClosedForm(x)?.latex
  return form
    ? { latex: form, exact: true }
    : { latex: writeNumber(x, { atMost: decimals }).latex, exact: false }
}

export function degreesLatex(radians: number, decimals = 4): string {
  return `${writeNumber(radians * RAD_TO_DEG, { atMost: decimals }).latex}^{\\circ}`
}

const sameText = (text: string): FormattedValue => ({ text, latex: text, numeric: text, store: text })

/** The shortest text that reads back as the same double. */
function shortestText(x: number): string {
  return Object.is(x, -0) ? '0' : String(x)
}

/** [sign, p, q] for x = ±p·π/q. */
function piMultiple(x: number, maxDenominator: number): [string, number, number] | null {
  if (!Number.isFinite(x)) return null
  if (Math.abs(x) < 1e-12) return ['', 0, 1]
  const turns = Math.abs(x) / Math.PI
  // Large numbers have no digits left for a denominator: any would fit.
  const found = continuedFractionApprox(turns, Math.min(maxDenominator, Math.sqrt(1e9 / turns)), 1e-10)
  return found?.[0] ? [x < 0 ? '-' : '', ...found] : null
}

function formatScalar(value: unknown, options: FormatOptions, math: MathJsInstance): FormattedValue {
  const { mode = 'decimal', notation = 'auto', digits = 12 } = options
  if (math.isComplex(value)) return formatComplex(value, options, math)
  if (math.isFraction(value)) return formatFraction(value as unknown as ExactValue, notation, digits)
  if (math.isBigNumber(value)) {
    const { text, latex } = formatReal(value, notation, digits)
    const isRounded = !isShownWhole(value.toNumber(), { notation, digits })
    return {
      text,
      latex,
      numeric: text,
      store: value.toString(),
      ...(isRounded && { approx: true as const }),
    }
  }
  if (typeof value !== 'number') throw new Error('Tipo de resultado no soportado.')

  const decimal = formatReal(value, notation, digits)
  const shared = { numeric: decimal.text, store: shortestText(value) }
  const form = mode === 'exact' ? recognizeClosedForm(value) : null
  if (form) return { ...form, ...shared }
  const isRounded = Number.isFinite(value) && (mode === 'exact' || !isShownWhole(value, { notation, digits }))
  return {
    ...decimal,
    ...shared,
    ...(isRounded && { approx: true as const }),
  }
}

/** An exact fraction as the library keeps it: sign, numerator and denominator. */
interface ExactValue {
  s: bigint
  n: bigint
  d: bigint
}

function formatFraction({ s, n, d }: ExactValue, notation: Notation, digits: number): FormattedValue {
  const signed = s < 0n ? -n : n
  const numeric = formatReal(quotient(signed, d), notation, digits).text
  if (d === 1n) return { ...formatBigInt(signed, { digits }), numeric }
  const sign = s < 0n ? '-' : ''
  const text = `${sign}${n}/${d}`
  return { text, latex: `${sign}\\frac{${n}}{${d}}`, numeric, store: text }
}

/** The decimal value of n/d, to more digits than can be asked for. */
function quotient(n: bigint, d: bigint): string {
  const shift = Math.max(0, 60 - String(n).length + String(d).length)
  return `${(n * 10n ** BigInt(shift)) / d}e-${shift}`
}

function formatComplex(value: Complex, options: FormatOptions, math: MathJsInstance): FormattedValue {
  const [re, im] = cleanComplexParts(value.re, value.im)
  if (Number.isNaN(re) || Number.isNaN(im)) throw new Error('Resultado indefinido.')
  if (im === 0) return formatScalar(re, options, math)
  const real = formatScalar(re, options, math)
  const imaginary = formatScalar(Math.abs(im), options, math)

  const join = (first: string, piece: string) =>
    re === 0 ? `${im < 0 ? '-' : ''}${piece}` : `${first}${im < 0 ? '-' : '+'}${piece}`
  const isSum = /[^(e][+-]/.test(imaginary.text) && !imaginary.text.includes('/')
  const inText = isSum ? `(${imaginary.text})` : imaginary.text
  const inLatex = isSum ? `\\left(${imaginary.latex}\\right)` : imaginary.latex
  const isUnit = imaginary.text === '1'
  const times = /[/*e]/.test(inText) ? '*' : ''
  return {
    text: join(real.text, isUnit ? 'i' : `${inText}${times}i`),
    latex: join(real.latex, isUnit ? 'i' : `${inLatex}\\,i`),
    numeric: join(real.numeric, isUnit ? 'i' : `${imaginary.numeric}i`),
    store: join(
      shortestText(re),
      Math.abs(im) === 1 ? 'i' : `${shortestText(Math.abs(im))}${String(im).includes('e') ? '*' : ''}i`,
    ),
    ...((real.approx || imaginary.approx) && { approx: true as const }),
  }
}

/** The typesetter needs a second for a matrix of some thousand cells. */
const mostTypesetCells = 400

function formatArray(value: unknown[], options: FormatOptions, math: MathJsInstance): FormattedValue {
  const isTable = value.length > 0 && value.every(Array.isArray)
  const rows = (isTable ? value : [value]) as unknown[][]
  const cells = rows.map((row) =>
    row.map((entry) => {
      if (Array.isArray(entry)) throw new Error('Solo se muestran matrices de 1 o 2 dimensiones.')
      return formatValue(entry, options, math)
    }),
  )
  const write = (field: 'text' | 'numeric' | 'store') => {
    const lines = cells.map((row) => `[${row.map((cell) => cell[field]).join(', ')}]`)
    return isTable ? `[${lines.join(', ')}]` : lines.join('')
  }
  const count = cells.flat().length
  const body = cells.map((row) => row.map((cell) => cell.latex).join(' & ')).join(' \\\\ ')
  const latex =
    count > mostTypesetCells
      ? `\\text{${isTable ? `Matriz de ${rows.length} × ${rows[0]!.length}` : `Lista de ${count} elementos`}}`
      : `\\begin{bmatrix}${body}\\end{bmatrix}`
  return {
    text: write('text'),
    latex,
    numeric: write('numeric'),
    store: write('store'),
    ...(cells.flat().some((cell) => cell.approx) && { approx: true as const }),
  }
}

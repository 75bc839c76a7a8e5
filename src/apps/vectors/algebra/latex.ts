import { writeApprox } from '../../../engines/exact/fraction.ts'
import { type Components, type VectorValue, vectorText } from './components.ts'
import { SurdNumber } from './surd.ts'

export const wrap = (tex: string) => `\\left(${tex}\\right)`
export const bars = (tex: string) => `\\left|${tex}\\right|`
export const fraction = (top: string | SurdNumber, bottom: string | SurdNumber) =>
  `\\frac{${latexOf(top)}}{${latexOf(bottom)}}`

/** A name whose digits, and the x of v0x, are a subscript, with an accent such as `\vec` over its letters. */
export function symbolTex(name: string, accent?: 'vec' | 'hat'): string {
  const [, letters = '', digits] = /^(\D*)(\d*\D*)$/.exec(name) ?? []
  const command = accent && letters.length > 1 ? { vec: 'overrightarrow', hat: 'widehat' }[accent] : accent
  return (command ? `\\${command}{${letters}}` : letters) + (digits ? `_{${digits}}` : '')
}

export const componentsTex = (entries: readonly (SurdNumber | string)[]) =>
  wrap(entries.map(latexOf).join(',\\ '))

export const vectorValueLatex = (value: VectorValue) =>
  value.t === 's' ? value.v.toLatex() : componentsTex(value.c)

/** A number after a sign of operation. */
export function factorTex(x: SurdNumber): string {
  const tex = x.toLatex()
  return /^-|\\times/.test(tex) ? wrap(tex) : tex
}

function squareTex(x: SurdNumber): string {
  const tex = x.toLatex()
  return `${/^[\d.]+$/.test(tex) ? tex : wrap(tex)}^{2}`
}

export const squaresTex = (u: Components) => u.map(squareTex).join(' + ')

export const termwiseTex = (u: Components, sign: string, v: Components) =>
  componentsTex(u.map((x, i) => `${x.toLatex()} ${sign} ${factorTex(v[i]!)}`))

/** A result after its sign: "= (1, 2)", or "≈ 7.38906" where digits are missing. */
export function resultTex(result: SurdNumber | Components): string {
  return `${isWhole(result) ? '=' : '\\approx'} ${result instanceof SurdNumber ? result.toLatex() : componentsTex(result)}`
}

/** The same as plain text. */
export function resultText(result: SurdNumber | Components | VectorValue): string {
  if ('t' in result) return resultText(result.t === 's' ? result.v : result.c)
  return `${isWhole(result) ? '=' : '≈'} ${result instanceof SurdNumber ? result.toText() : vectorText(result)}`
}

/** "= 1/2 = 0.5", "= √2 ≈ 1.41421" or "≈ 7.38906": a result with its signs, and its decimal where that says more. */
export function equalTo(result: SurdNumber | Components | VectorValue): string {
  if ('t' in result) return equalTo(result.t === 's' ? result.v : result.c)
  const written = resultTex(result)
  const entries = result instanceof SurdNumber ? [result] : result
  if (entries.every(isPlain)) return written
  const decimals = entries.map(decimalTex)
  const sign = entries.every(isDecimalWhole) ? '=' : '\\approx'
  return `${written} ${sign} ${result instanceof SurdNumber ? decimals[0] : componentsTex(decimals)}`
}

const isWhole = (result: SurdNumber | Components) =>
  [result].flat().every((x) => x.exact || isDecimalWhole(x))

/** Whether no digit is missing in the decimal that is shown. */
const isDecimalWhole = (x: SurdNumber) =>
  Math.abs(Number(writeApprox(x.toNumber()).typed) - x.toNumber()) <= 4e-16 * Math.abs(x.toNumber())

export const decimalTex = (x: SurdNumber) => SurdNumber.approx(x.toNumber()).toLatex()

export const determinantTex = (rows: readonly (readonly (SurdNumber | string)[])[]) =>
  `\\begin{vmatrix}${rows.map((row) => row.map(latexOf).join(' & ')).join(' \\\\ ')}\\end{vmatrix}`

/** The determinant of columns i and j of the rows u and v, and the same multiplied out. */
export const det2Tex = (u: Components, v: Components, i: number, j: number) =>
  determinantTex([u, v].map((row) => [row[i]!, row[j]!]))

export const det2ExpansionTex = (u: Components, v: Components, i: number, j: number) =>
  `${productTex(u[i]!, v[j]!)} - ${productTex(u[j]!, v[i]!)}`

export const dotExpansionTex = (u: Components, v: Components) =>
  u.map((x, i) => productTex(x, v[i]!)).join(' + ')

export const productTex = (x: SurdNumber, y: SurdNumber) => `${factorTex(x)}\\cdot ${factorTex(y)}`

export const BASIS_TEX = ['\\hat{\\imath}', '\\hat{\\jmath}', '\\hat{k}']

const latexOf = (entry: SurdNumber | string) => (typeof entry === 'string' ? entry : entry.toLatex())
const isPlain = (x: SurdNumber) => !/\\frac|\\sqrt/.test(x.toLatex())

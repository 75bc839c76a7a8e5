import type { Integral } from '../../../engines/numeric/analysis/integral.ts'
import { piMultipleText } from '../../../engines/numeric/format.ts'
import { type Formula, readFormula } from '../../../engines/numeric/formula.ts'
import { namedText, writeNumber } from '../../../engines/text/write-number.ts'
import type { Children } from '../../../kit/frames/controls.ts'
import { compileInVariable } from '../../../kit/frames/math-text.ts'
import { type CasPanel, type GetCas, tgLatex, tgNote } from '../../../kit/frames/tool-frame.ts'
import { type ExactSum, NoExactForm } from '../regions/exact.ts'
import type { Region } from '../regions/region.ts'
import type { GeometryApi } from '../state.ts'

/** The two curves of a form; a blank g is 0. */
export function readCurves({ f, g }: { f: string; g: string }, variable: string) {
  const [F, G] = [f, g.trim() || '0'].map((text) => {
    const formula = compileInVariable(text, variable)
    if (!formula.ok) throw new Error(formula.error)
    return formula
  }) as [Formula, Formula]
  return { F, G }
}

/** A typed number that keeps its exact form. */
export function readConstant(text: string, refusal: string): Formula {
  const formula = readFormula(text, [])
  if (!formula.ok || !Number.isFinite(formula.fn())) throw new Error(refusal)
  return formula
}

/** Where a region begins and ends. */
export function spanText({ a, b }: Region, variable: string): string {
  const [from, to] = [a, b].map((end) => {
    const turns = piMultipleText(end)
    return turns ? `${variable} = ${turns}` : namedText(variable, end, 6)
  })
  return `de ${from} a ${to}`
}

const NO_VALUE = {
  diverges: 'diverge',
  undefined: 'no está definida',
  unreliable: 'no se pudo calcular con precisión',
}

/** With so many decimals, or with as many digits as are known to be right. */
export function writeIntegral(integral: Integral, decimals: number): { text: string; latex: string } {
  if (integral.kind !== 'value') {
    const text = NO_VALUE[integral.kind]
    return { text, latex: `\\text{${text}}` }
  }
  const { value, error } = integral
  const size = Math.abs(value)
  const wanted = Math.max(4, Math.floor(Math.log10(size)) + 1 + decimals)
  const known = Math.max(1, Math.floor(-Math.log10(error / size)))
  return writeNumber(value, { digits: Math.min(wanted, known), full: [-6, 9] })
}

export const integralText = (integral: Integral, decimals: number) => writeIntegral(integral, decimals).text

/** Shows an exact form in its panel, or as a note the reason why there is none. */
export function seekExact(
  { cas }: GeometryApi,
  panel: CasPanel,
  work: (cas: GetCas) => Promise<Children>,
  busyText?: string,
): void {
  const withReason = (error: unknown) => {
    if (error instanceof NoExactForm) return tgNote(error.message)
    throw error
  }
  void panel.run(cas, (engine) => work(engine).catch(withReason), busyText)
}

export const exactLines = ({ ctx }: GeometryApi, symbol: string, { items, sum }: ExactSum) =>
  [
    ...items.map(({ inputLatex, latex }) => `${inputLatex} = ${latex}`),
    ...(sum ? [`${symbol} = ${sum.latex}`] : []),
  ].map((latex) => tgLatex(ctx, latex, true))

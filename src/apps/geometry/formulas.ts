import { equalsLatex, exactLatex, operandLatex } from '../../domain/geometry/coordinate-latex.ts'
import { asOperand, isShownWhole } from '../../engines/text/write-number.ts'

/** LaTeX as it is written, with each number put in as an operand: in brackets where it needs them. */
export const tex = (parts: TemplateStringsArray, ...values: (number | string)[]): string =>
  String.raw(
    parts,
    ...values.map((value, i) =>
      typeof value === 'number' ? operand(value, parts.raw[i + 1]!.startsWith('^')) : value,
    ),
  )

/** As it was typed, such as 2.5; but π/3 and 6√3 rather than their first digits. */
function operand(x: number, isBase: boolean): string {
  if (isShownWhole(x, { atMost: 4 })) return operandLatex(x)
  const latex = exactLatex(x)
  return /[+-]/.test(latex) || (isBase && latex.includes('\\')) ? `(${latex})` : asOperand(latex)
}

/** A quantity, and its formula in letters and in numbers. */
export type Worked = readonly [value: number, letters: string, numbers: string]

export const workedLatex = (symbol: string, [value, letters, numbers]: Worked): string =>
  tex`\begin{aligned}${symbol} &= ${letters}\\[4pt] &= ${numbers}\\[4pt] &${equalsLatex(value)}\end{aligned}`

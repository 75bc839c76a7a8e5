import { equalsLatex, operandLatex } from '../../domain/geometry/coordinate-latex.ts'

/** LaTeX as it is written, with each number put in as an operand: in brackets where it needs them. */
export const tex = (parts: TemplateStringsArray, ...values: (number | string)[]): string =>
  String.raw(parts, ...values.map((value) => (typeof value === 'number' ? operandLatex(value) : value)))

/** A quantity, and its formula in letters and in numbers. */
export type Worked = readonly [value: number, letters: string, numbers: string]

export const workedLatex = (symbol: string, [value, letters, numbers]: Worked): string =>
  tex`\begin{aligned}${symbol} &= ${letters}\\[4pt] &= ${numbers}\\[4pt] &${equalsLatex(value)}\end{aligned}`

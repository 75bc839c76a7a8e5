import type { CasSuccess } from '../../../engines/engine.ts'
import { asTyped } from '../../../engines/text/command-bridge.ts'
import { withOwnLetters } from '../../../engines/text/defined-names.ts'
import { inAngleUnit } from '../../../engines/text/hand-over.ts'
import { asOneValue } from '../../../engines/text/one-value.ts'
import { withOwnPoints, withoutDoubt, withPlainMatrices } from '../../../engines/text/own-numbers.ts'
import { currentSettings } from '../../../shell/settings.ts'
import type { CopiedValue } from '../../../shell/ui/clipboard.ts'
import type { CasEntry, Selection } from '../notebook/entries.ts'
import { casTextToLatex } from './answer-latex.ts'
import type { InputLine } from './input-line.ts'

/**
 * An input takes the place of the line; a result is written at the caret, held together by parentheses.
 * Gives the reason when it does not fit there.
 */
export function reuseInLine(
  line: Pick<InputLine, 'textMode' | 'read' | 'set' | 'insert'>,
  { entry, part }: Selection,
  names: string[],
): string | undefined {
  const { input, srcLatex, result, req } = entry
  if (part === 'input' || !result?.ok)
    line.set({ latex: srcLatex ?? casTextToLatex(input, names), text: input })
  else if (req.op === 'define') line.set({ latex: casTextToLatex(input, names), text: input })
  else {
    const { text: before } = line.read()
    const answer = answerAsTyped(entry, result, names)
    // An equation is a line by itself.
    const text = !before && /[=<>≤≥]/.test(answer) ? answer : asOneValue(answer)
    const latex = withOwnPoints(casTextToLatex(text, names) ?? '')
    if (!latex && before && !line.textMode)
      return 'Esta respuesta no es una fórmula: no cabe dentro de la línea.'
    if (latex || before) line.insert({ latex, text: withoutDoubt(text, before) })
    else line.set({ text: withoutDoubt(text) })
  }
  return undefined
}

/** As what an answer enters a field; undefined for one that is no value. */
export function valueOfAnswer(entry: CasEntry, names: string[]): CopiedValue | undefined {
  const answer = entry.result?.ok ? answerAsTyped(entry, entry.result, names) : '='
  const latex = /[=<>≤≥∈]/.test(answer) ? null : casTextToLatex(asOneValue(answer), names)
  return latex === null ? undefined : { latex: withOwnPoints(latex), plain: withPlainMatrices(answer) }
}

function answerAsTyped(
  { angle = 'rad' }: CasEntry,
  { text, precise = text, letters }: CasSuccess,
  names: readonly string[],
): string {
  // In a line, the n of + 2πn would have the value of one that somebody has named, and the i of V/i would be √−1.
  const isTaken = letters?.split(', ').some((letter) => /^[ei]$/.test(letter) || names.includes(letter))
  const written = isTaken ? withOwnLetters(precise, { letters }) : precise
  const meant = inAngleUnit(written, angle, currentSettings().angle)
  return withoutSetOfOne(asTyped(meant))
}

/** f( and a place for its argument, or a alone. */
export function nameContent(name: string, params: string[]) {
  const [base, index] = name.split('_')
  const latex = index ? `${base}_{${index}}` : base!.length > 1 ? `\\operatorname{${base}}` : base!
  return params.length ? { latex: `${latex}\\left(#?\\right)`, text: `${name}(` } : { latex, text: name }
}

/** The only solution of an equation is a value. */
export const withoutSetOfOne = (answer: string) => answer.replace(/^\{([^{},;=]*)\}$/, '$1')

import { casInputWords } from '../../../domain/cas-line/read-latex.ts'
import { CAS_FUNCTIONS } from '../../../engines/text/cas-text.ts'
import { withPlainMatrices } from '../../../engines/text/own-numbers.ts'
import { textToLatex } from '../../../engines/text/text-to-latex.ts'
import { builtinFunctionNames, greekNames, quantityNamed } from '../../../engines/tree/names.ts'

/**
 * A line as text, typed or an answer as typed, as a formula that the input line reads back. Null when it says
 * something in words, as "97 es primo" does, or is no formula.
 */
export function casTextToLatex(text: string, names: readonly string[] = []): string | null {
  const known = new Set([...KNOWN, ...names])
  const words = text.match(/(?<!\w)[A-Za-z]{2,}(?!\w)/g) ?? []
  if (/[;|]|\so\s/.test(text) || !words.every((word) => known.has(word) || quantityNamed(word))) return null
  const renamed = withPlainMatrices(text).replace(
    /(?<!\w)(?:Abs|lamda|ceiling)(?!\w)/g,
    (name) => TYPED_NAMES[name]!,
  )
  const latex = textToLatex(renamed)
  return latex && withoutIdleSigns(latex)
}

const KNOWN = [
  ...casInputWords,
  ...Object.keys(CAS_FUNCTIONS),
  ...builtinFunctionNames,
  ...greekNames.values(),
  ...'lamda oo ans EulerGamma GoldenRatio Catalan'.split(' '),
]

const TYPED_NAMES: Record<string, string> = { Abs: 'abs', lamda: 'lambda', ceiling: 'ceil' }

/** 2x sin(x), as one writes it. Before e the sign stays: 2·e−3 is not 0.002. */
const withoutIdleSigns = (latex: string) =>
  latex.replace(
    /\\cdot (?=\\(?:sin|cos|tan|ln|sqrt)(?![a-z]))|(?<=\d)\\cdot (?=[a-df-zA-Z]|\\pi|\\left\()/g,
    '',
  )

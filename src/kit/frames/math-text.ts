import { compileExpression } from '../../engines/numeric/compile.ts'
import { builtinConstantNames } from '../../engines/numeric/names.ts'

const SIGNS: Record<string, string> = { '−': '-', '–': '-', π: 'pi', '·': '*', θ: 'x' }

/** Function names as they are written in Spanish, with those that every engine knows. */
const FUNCTIONS: Record<string, string> = {
  sen: 'sin',
  senh: 'sinh',
  tg: 'tan',
  ctg: 'cot',
  cotg: 'cot',
  cosec: 'csc',
  arcsen: 'asin',
  arccos: 'acos',
  arctan: 'atan',
  arctg: 'atan',
}

/** Typed mathematics as text that the engines read: `2sen(θ)·π` becomes `2sin(x)*pi`. */
export function normalizeMathText(text: string | null | undefined): string {
  return (text ?? '')
    .replace(/[−–π·θ]/g, (sign) => SIGNS[sign]!)
    .replace(/(?<![\p{L}_])\p{L}+(?![\p{L}\p{N}_])/gu, (word) =>
      Object.hasOwn(FUNCTIONS, word) ? FUNCTIONS[word]! : word,
    )
}

/** The same, with `√` written as `sqrt`: `√2x` becomes `sqrt(2)x`, `√sen(x)` becomes `sqrt(sin(x))`. */
export function normalizeRoots(text: string | null | undefined): string {
  let written = normalizeMathText(text)
  // From the last root to the first, so that what a root covers holds no root signs any more.
  for (let at = written.lastIndexOf('√'); at >= 0; at = written.lastIndexOf('√')) {
    const rest = written.slice(at + 1).replace(/^\s+(?=\()/, '')
    const end = coveredByRoot(rest)
    written = `${written.slice(0, at)}sqrt${end ? `(${rest.slice(0, end)})` : ''}${rest.slice(end)}`
  }
  return written
}

/** How much of the text a root sign before it covers: a number, a call or a name. Parentheses are its own. */
function coveredByRoot(text: string): number {
  const called = /^[a-z]{2,}\d*(?=\()/i.exec(text)?.[0]
  if (called && !builtinConstantNames.has(called)) return endOfParenthesis(text, called.length)
  return /^(\d+(\.\d+)?|[a-z]+)/i.exec(text)?.[0].length ?? 0
}

/** Who types log(x) means the decimal logarithm, while the compiler, which also reads answers, takes the natural one. */
function decimalLogarithms(text: string): string {
  return text.replace(/(?<![\p{L}_])log(?![\w])/gu, (name, at: number) => {
    const open = /^\s*\(/.exec(text.slice(at + name.length))?.[0].length
    if (!open) return 'log10'
    const start = at + name.length + open - 1
    return hasTopComma(text.slice(start + 1, endOfParenthesis(text, start) - 1)) ? name : 'log10'
  })
}

function hasTopComma(text: string): boolean {
  let depth = 0
  for (const sign of text) {
    if ('(['.includes(sign)) depth++
    else if (')]'.includes(sign)) depth--
    else if (sign === ',' && !depth) return true
  }
  return false
}

function endOfParenthesis(text: string, from: number): number {
  let depth = 0
  for (let at = from; at < text.length; at++) {
    if (text[at] === '(') depth++
    if (text[at] === ')' && --depth === 0) return at + 1
  }
  return text.length
}

const NUMERAL = /^[+-]?(\d+(\.\d+)?|\.\d+)(e[+-]?\d+)?$/i

/** Reads a typed number, with a decimal point or comma, also one written as `pi/2`; null when it is none. */
export function parseNumberText(text: string): number | null {
  const written = normalizeMathText(text.trim()).replaceAll(',', '.')
  if (!written) return null
  if (NUMERAL.test(written)) return Number(written)
  const compiled = compileExpression(decimalLogarithms(written), [])
  if (!compiled.ok || compiled.params.length) return null
  const value = compiled.bind()()
  return Number.isFinite(value) ? value : null
}

/** A typed function of one variable, ready to be sampled (NaN where it fails), or the sentence that says why it is none. */
export function compileInVariable(
  text: string,
  variable = 'x',
): { ok: true; fn: (value: number) => number; text: string } | { ok: false; error: string } {
  const compiled = compileExpression(decimalLogarithms(normalizeMathText(text)), [variable])
  if (!compiled.ok) return compiled
  const [stray] = compiled.params
  if (stray) return { ok: false, error: `Sobra la letra «${stray}»: usa solo ${variable}.` }
  return { ok: true, fn: compiled.bind(), text: compiled.text }
}

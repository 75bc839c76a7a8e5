import type { MathField } from '../../../../shell/formula/math-field.ts'

/**
 * A formula's LaTeX, with its texts spelt out again letter by letter. The formula editor writes `{x} m` and `{x}m`
 * alike, since a blank after a command does not count, and writes `!` as the command for a narrow space.
 */
export function formulaValue(formula: MathField): string {
  const { value, lastOffset } = formula
  if (!value.includes('\\text{')) return value
  const texts: string[] = []
  let isInText = false
  for (let offset = 1; offset <= lastOffset; offset++) {
    const letter = /^\\text\{(.+)\}$/s.exec(formula.getElementInfo(offset)?.latex ?? '')?.[1]
    if (letter) texts.push((isInText ? texts.pop() : '') + spelt(letter))
    isInText = Boolean(letter)
  }
  if (value.match(TEXT)?.length !== texts.length) return value
  return value.replace(TEXT, () => `\\text{${texts.shift()}}`)
}

const TEXT = /\\text\{(?:\\.|[^\\{}])*\}/g

function spelt(latex: string): string {
  const sign = latex.replace(/^(\\[a-z]+) $/i, '$1')
  return SIGNS.get(sign) ?? (/^\\[a-z]+$/i.test(sign) ? `${sign} ` : sign)
}

const SIGNS = new Map(
  Object.entries({
    '\\!': '!',
    '\\textbraceleft': '\\{',
    '\\textbraceright': '\\}',
    '\\lbrack': '[',
    '\\rbrack': ']',
    '\\degree': '°',
    '\\euro': '€',
    '\\ldots': '…',
    '\\textasteriskcentered': '*',
  }),
)

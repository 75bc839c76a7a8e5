export interface Token {
  t: 'num' | 'id' | 'op'
  v: string
  /** Where it starts in the line, from 0. */
  pos: number
}

/**
 * Each capital is a matrix of its own, unless it begins the name of a function: PDP^-1 is P·D·P⁻¹.
 * A comma between digits is decimal, except where commas separate: in a literal, or between arguments.
 */
export function tokenizeMatrixLine(line: string, isFunction: (name: string) => boolean): Token[] {
  const tokens: Token[] = []
  const separating: boolean[] = []
  for (let pos = line.search(/\S|$/); pos < line.length; pos += line.slice(pos).search(/\S|$/)) {
    const rest = line.slice(pos)
    const number = (separating.at(-1) ? NUMBER : NUMBER_WITH_COMMA).exec(rest)?.[0]
    const written = number ?? name(rest, isFunction) ?? OPERATOR.exec(rest)?.[0]
    if (!written) throw new Error(`Carácter no válido en la posición ${pos + 1}: «${[...rest][0]}».`)
    if (written === '(' || written === '[') {
      const isCall = tokens.at(-1)?.t === 'id' && isFunction(tokens.at(-1)!.v.toLowerCase())
      separating.push(written === '[' || isCall)
    }
    if (written === ')' || written === ']') separating.pop()
    tokens.push({
      t: number ? 'num' : /^[A-Za-z∞]/.test(written) ? 'id' : 'op',
      v: SAME[written] ?? written,
      pos,
    })
    pos += written.length
  }
  return tokens
}

const NUMBER = /^(\d+\.?\d*|\.\d+)(e[+-]?\d+)?/
const NUMBER_WITH_COMMA = /^(\d+(,\d+|\.\d*)?|\.\d+)(e[+-]?\d+)?/
const OPERATOR = /^(⁻¹|[-+*/^()[\],;'ᵀ∘⊗·×÷−²³∞])/
const SAME: Record<string, string> = { '·': '*', '×': '*', '÷': '/', '−': '-', '∞': 'inf' }

function name(text: string, isFunction: (name: string) => boolean): string | undefined {
  const [, word, call] = /^([A-Za-z][A-Za-z\d]*)(\s*\()?/.exec(text) ?? []
  if (!word || !/^[A-Z][A-Za-z]/.test(word)) return word
  return isFunction(word.toLowerCase()) && (call || /[a-z]/.test(word)) ? word : word[0]
}

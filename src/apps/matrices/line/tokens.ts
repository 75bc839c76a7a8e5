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
  const open: ('literal' | 'call' | 'group')[] = []
  for (let pos = line.search(/\S|$/); pos < line.length; pos += line.slice(pos).search(/\S|$/)) {
    const rest = line.slice(pos)
    const number = ((open.at(-1) ?? 'group') === 'group' ? NUMBER_WITH_COMMA : NUMBER).exec(rest)?.[0]
    const written = number ?? name(rest, isFunction) ?? OPERATOR.exec(rest)?.[0]
    if (!written) throw new Error(`Carácter no válido en la posición ${pos + 1}: «${[...rest][0]}».`)
    // Read as products and differences, [1 2; 3 -4] would be another matrix.
    if (open.at(-1) === 'literal' && /[\d)]\s+$/.test(line.slice(0, pos)) && /^([\d.(]|[-−]\S)/.test(rest)) {
      throw new Error('Separa las entradas con comas y las filas con punto y coma: [1,2;3,4].')
    }
    if (number && tokens.at(-1)?.t === 'num') throw new Error(`Falta un operador antes de «${number}».`)
    if (written === '[') open.push('literal')
    if (written === '(') {
      open.push(tokens.at(-1)?.t === 'id' && isFunction(tokens.at(-1)!.v.toLowerCase()) ? 'call' : 'group')
    }
    if (written === ')' || written === ']') open.pop()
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

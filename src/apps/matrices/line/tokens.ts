import { canonicalText } from '../../../engines/typed/canonical.ts'
import { functionNamed } from './functions.ts'

export interface Token {
  t: 'num' | 'id' | 'op'
  v: string
  /** Where it starts in the line, from 0. */
  pos: number
}

/** Each capital is a matrix of its own, unless it begins the name of a function: PDP^-1 is P·D·P⁻¹. */
export function tokenizeMatrixLine(typed: string): Token[] {
  const line = plainLine(typed)
  const tokens: Token[] = []
  let literals = 0
  for (let pos = line.search(/\S|$/); pos < line.length; pos += line.slice(pos).search(/\S|$/)) {
    const rest = line.slice(pos)
    const number = NUMBER.exec(rest)?.[0]
    const written = number ?? name(rest) ?? OPERATOR.exec(rest)?.[0]
    if (!written) throw new Error(`Carácter no válido en la posición ${pos + 1}: «${[...rest][0]}».`)
    // Read as products and differences, [1 2; 3 -4] would be another matrix.
    if (literals && /[\d)]\s+$/.test(line.slice(0, pos)) && /^([\d.(]|-\S)/.test(rest)) {
      throw new Error('Separa las entradas con comas y las filas con punto y coma: [1,2;3,4].')
    }
    if (number && tokens.at(-1)?.t === 'num') throw new Error(`Falta un operador antes de «${number}».`)
    if (written === '[') literals++
    if (written === ']') literals--
    tokens.push({ t: number ? 'num' : /^[A-Za-z]/.test(written) ? 'id' : 'op', v: written, pos })
    pos += written.length
  }
  return tokens
}

/** The line as the shared reader spells it; but rows of as many whole numbers, as in [1,2;3,4], are no decimals here. */
function plainLine(typed: string): string {
  const line = typed
    .replaceAll('∞', 'inf')
    .replaceAll('ᵗ', 'ᵀ')
    .replace(/\[[\d,;\s]+\]/g, (literal) =>
      new Set(literal.split(';').map((row) => row.split(',').length)).size === 1 && !/,\s/.test(literal)
        ? literal.replaceAll(',', ', ')
        : literal,
    )
  return canonicalText(line, {
    names: (word) => /^[A-Z]+$/.test(word) || functionNamed(word)?.of === 'matrices',
    rows: true,
  })
}

const NUMBER = /^(\d+\.?\d*|\.\d+)(e[+-]?\d+)?/
const OPERATOR = /^[-+*/^()[\],;'ᵀ∘⊗|!%°]/

function name(text: string): string | undefined {
  const [, word, call] = /^([A-Za-z][A-Za-z\d]*)(\s*\()?/.exec(text) ?? []
  if (!word || (functionNamed(word) && (call || /[a-z]/.test(word)))) return word
  return /^([A-Z]|[a-z\d]+)/.exec(word)![0]
}

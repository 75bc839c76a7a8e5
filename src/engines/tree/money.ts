import { FormulaError } from './formula-error.ts'
import { wholeNumeral } from './number-marks.ts'
import type { Token } from './token.ts'

export const isCurrency = (sign: string) => /^[€$£¥]$/.test(sign)
export const hasCurrency = (line: string) => /[€$£¥]/.test(line)

/**
 * Amounts without the signs of their currency: 1.234,50 € is pasted from a bill. Money has no third decimal, so a mark before
 * three digits parts thousands; only beside € a comma does not.
 */
export function withoutCurrency(tokens: readonly Token[]): Token[] {
  const [one, other] = new Set(tokens.map(({ text }) => text).filter(isCurrency))
  if (other)
    throw new FormulaError(`«${one}» y «${other}» son monedas distintas: cambia antes una a la otra.`)
  const plain: Token[] = []
  let sign: string | undefined
  for (const [at, token] of tokens.entries()) {
    if (isCurrency(token.text) && token.kind === 'mark') plain.push(amount(plain.pop()!, token.text))
    else if (isCurrency(token.text) && tokens[at + 1]?.kind === 'number') sign = token.text
    else {
      plain.push(sign ? amount(token, sign) : token)
      sign = undefined
    }
  }
  return plain
}

const amount = (number: Token, sign: string): Token =>
  sign === '€' && number.text.includes(',') ? number : { ...number, text: wholeNumeral(number.text) }

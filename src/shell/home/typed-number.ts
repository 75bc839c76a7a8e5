export interface TypedNumber {
  /** The digits that wait for another one. */
  buffer: string
  /** The tile that the digits name so far, counting from 1. */
  pick?: number
  /** Another digit could still name another tile. */
  wait?: true
  /** What was typed, when there is no such tile. */
  invalid?: string
}

/** Reads a tile number digit by digit, waiting only when a longer number is possible. */
export function typedTileNumber(buffer: string, digit: string, count: number): TypedNumber {
  const text = buffer + digit
  if (!/^\d$/.test(digit) || count < 1 || text === '0') return { buffer: '' }
  const number = Number(text)
  if (number < 1 || number > count) return { buffer: '', invalid: text }
  if (text.length > 1 || number * 10 > count) return { buffer: '', pick: number }
  return { buffer: text, pick: number, wait: true }
}

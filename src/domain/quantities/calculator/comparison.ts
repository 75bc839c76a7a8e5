/** The sides of a comparison such as 2 m > 30 cm, with the signs between them; undefined for any other line. */
export function comparedIn(line: string): readonly string[] | undefined {
  const parts = line.split(SIGNS)
  if (parts.length === 1) return undefined
  if (parts.every(isWhole)) return parts
  const inside = /^\((.*)\)$/s.exec(line)?.[1]
  return inside ? comparedIn(inside) : undefined
}

/** The sides alone. */
export const sidesOf = (compared: readonly string[]) => compared.filter((_, at) => at % 2 === 0)

/** 2 m > 30 cm is read as 2 m − 30 cm is. */
export const differenceOf = (compared: readonly string[]) =>
  sidesOf(compared)
    .map((side) => `(${side})`)
    .join('-')

/** No arrow is one. */
const SIGNS = /\s*(<=|>=|!=|==|(?<!-)>|<|=(?!>))\s*/

const isWhole = (side: string) => side.split('(').length === side.split(')').length

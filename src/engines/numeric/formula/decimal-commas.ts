import { functionAliases } from '../names.ts'

const TAKE_SEVERAL = new Set('nthRoot atan2 mod nCr nPr gcd lcm'.split(' '))
const TAKE_ANY_NUMBER = new Set('log max min hypot If'.split(' '))

/** A comma between digits is decimal, unless it stands between the arguments of a function. */
export function readDecimalCommas(text: string): string {
  const callers: string[] = []
  const pieces = /([A-Za-z]\w*)?\s?\(|\)|[A-Za-z]\w*|(\d+),(?=(\d+))/g
  return text.replace(pieces, (found, name = '', whole?: string, decimals?: string) => {
    if (found === ')') callers.pop()
    else if (found.endsWith('(')) callers.push(calledIn(name))
    const caller = callers.at(-1) ?? ''
    if (!whole || TAKE_SEVERAL.has(caller)) return found
    if (!TAKE_ANY_NUMBER.has(caller)) return `${whole}.`
    throw new Error(
      `«${whole},${decimals}» puede ser un decimal o dos argumentos: escribe ${whole}.${decimals}, o deja un espacio tras la coma.`,
    )
  })
}

/** The function that a word ends in, when it takes several arguments: xlog is x·log. */
function calledIn(word: string): string {
  const endings = [...word.slice(-12)].map((_, k) => word.slice(-k - 1))
  const names = endings.map((ending) => functionAliases.get(ending) ?? ending)
  return names.find((name) => TAKE_SEVERAL.has(name) || TAKE_ANY_NUMBER.has(name)) ?? ''
}

import { variableFactors } from '../../engines/tree/variable-factors.ts'

/**
 * The products of a differential equation that would be names elsewhere: what is written to its unknown or to the place is multiplied by
 * it, as in EI y″ + Py = 0, EI y″ = −Px and m v′ = mg − cv². But vx is a component of a velocity, as Px is beside Py, vi is a first
 * value, and the Ks of Ks + s a constant.
 */
export function factorsOfUnknown(line: string): string[] {
  const variables = [...line.matchAll(QUOTIENT), ...line.matchAll(PRIMED)].flatMap(
    ([, unknown = '', place = 'x']) => (/[xyz]/.test(place) ? [unknown, place] : [unknown]),
  )
  if (!variables.length) return []
  const words = [...variableFactors(line.replace(QUOTIENT, '1').replace(PRIMED, '1'), variables).keys()]
  return words.filter(
    (word) =>
      !/^v0?[ixyz]$/i.test(word) &&
      !words.some((other) => other !== word && other[0] === word[0]) &&
      !isSummed(line, word),
  )
}

/** Whoever means K·s + s takes s out of it. */
const isSummed = (line: string, word: string) => {
  const letter = word.at(-1)
  return new RegExp(
    `(?:^|[({=]) *(?:${word} *[-+−] *${letter}|${letter} *[-+−] *${word}) *(?:[)}=,;]|$)`,
  ).test(line)
}

/** dv/dt and d²y/dx², also as a field draws them */
const QUOTIENT =
  /(?<!\p{L})d(?:[²³⁴]|\^ *\{?\d\}?)? *(\p{L})[ }]*[/{]+ *d(\p{L})(?!\p{L})(?:[²³⁴]|\^ *\{?\d\}?)?/gu
/** y′, and the v′ of mv′. A primed f or s may be another frequency or distance. */
const PRIMED = /(?<!\p{L})(?:[mx](?=[vy]))?([^\P{L}fs])'+/gu

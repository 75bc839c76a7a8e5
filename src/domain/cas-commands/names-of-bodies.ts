import { hasLetter } from '../../engines/text/terms.ts'
import type { NamesShown } from './letters-with-index.ts'

/**
 * Letters with the number or capital of a body and a second index: the v1i and v1f of m1v1i = m1v1f, the T2x of T1x = T2x, RAy and vAo.
 * In W = F1x, R1i + R2i = V and a line with an x of its own, the last letter is a factor.
 */
export function namesOfBodies(line: string): NamesShown {
  const rest = line.replace(NAME, ' ')
  return [...line.matchAll(NAME)]
    .filter(([, letter = '', body = '', last = '']) => {
      if (last === 'o') return true
      if (
        hasLetter(rest, /[xy]/.test(last) ? '[xy]' : last) ||
        (!/\d/.test(body) && !/[FHNRTVv]/.test(letter))
      )
        return false
      if (letter === 'v') return true
      return /[if]/.test(last)
        ? [...'if'].every((other) => new RegExp(`${letter}[\\dA-D]?${other}(?!\\p{L})`, 'u').test(line))
        : /[FHNRTV]/.test(letter) && !GIVES_PRODUCT.test(line)
    })
    .map(([, letter, body, last]) => [`${letter}${body}${last}`, { text: `${letter}_${body}${last}` }])
}

const NAME = /(?<=(?<!\p{L})(?:m[A-D])?)(\p{L})([\dA-D])([fioxy])(?![\p{L}\d'])/gu
/** Work and moments are forces times distances. */
const GIVES_PRODUCT = /^ *[EMUWτ]\p{L}? *=|= *[EMUWτ]\p{L}? *$/u

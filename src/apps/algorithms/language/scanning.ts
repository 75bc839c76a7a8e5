import { splitItems } from '../../../engines/text/items.ts'
import { cutAfter, fail } from './errors.ts'
import { NAME, WORD_OPERATORS } from './names.ts'

/** A text in quotes. */
export const QUOTED = /"[^"]*"|“[^”"]*[”"]/g

const HIDDEN = '░'

/** The text, as long as it was, with what stands in quotes blotted out: a place found in it is a place in the text. */
export const outsideQuotes = (text: string) =>
  text.replace(QUOTED, (quoted) => `"${HIDDEN.repeat(quoted.length - 2)}"`)

/** As `outsideQuotes`, with the inside of every bracket blotted out too. */
export function topLevel(text: string): string {
  let depth = 0
  return outsideQuotes(text).replace(/./gs, (sign) => {
    if (')]}'.includes(sign)) depth = Math.max(0, depth - 1)
    const shown = depth ? HIDDEN : sign
    if ('([{'.includes(sign)) depth++
    return shown
  })
}

/** The pieces between the separators that stand outside quotes and brackets, blanks kept. */
export function splitOutside(text: string, separator: RegExp): string[] {
  let start = 0
  const pieces = [...topLevel(text).matchAll(new RegExp(separator, 'gu'))].map((found) => {
    const piece = text.slice(start, found.index)
    start = found.index + found[0].length
    return piece
  })
  return [...pieces, text.slice(start)]
}

/** The items of a written list, trimmed and without the empty ones: `1,5; 2`, `"a, b", "c"`. */
export function splitList(text: string): string[] {
  const quoted = text.match(QUOTED) ?? []
  let at = 0
  return splitItems(text.replace(QUOTED, HIDDEN))
    .map((item) => item.replaceAll(HIDDEN, () => quoted[at++]!))
    .filter(Boolean)
}

/** The two ends of "a..b", or null. */
export function splitRange(text: string): [string, string] | null {
  const [a, b, ...more] = splitOutside(text, /\.{2,3}|…/).map((end) => end.trim())
  return a && b && !more.length ? [a, b] : null
}

export const isQuoted = (text: string) => /^"░*"$/.test(outsideQuotes(text.trim()))

export function withoutOuterParentheses(text: string): string {
  const trimmed = text.trim()
  return /^\(░*\)$/.test(topLevel(trimmed)) ? withoutOuterParentheses(trimmed.slice(1, -1)) : trimmed
}

/** A word that stands alone, as a pattern. */
export const wordPattern = (word: string) => `(?<![\\p{L}\\p{N}_′])(?:${word})(?![\\p{L}\\p{N}_′])`

/** "target := expr". `name` is missing when the target is no variable, element or function head. */
export interface Assignment {
  target: string
  expr: string
  name?: string
  /** Of a function head, f(x, y). */
  params?: string[]
  /** Of an element, v[i] or A[i, j]. */
  index?: string[]
}

const targetShape = new RegExp(`^(${NAME}) ?(\\(░*\\)|\\[░*\\])?$`)

export function splitAssignment(text: string): Assignment | null {
  const sign = /:=|←/.exec(topLevel(text))
  if (!sign) return null
  const target = text.slice(0, sign.index).replace(/\s+/g, ' ').trim()
  const expr = text.slice(sign.index + sign[0].length).trim()
  const [, name, group] = targetShape.exec(topLevel(target)) ?? []
  if (!group) return { target, expr, name }
  const inside = splitList(target.slice(1 - group.length, -1))
  return group.startsWith('(')
    ? { target, expr, name, params: inside }
    : { target, expr, name, index: inside }
}

/** An "=" that is no part of another sign. */
export const SINGLE_EQUALS = /(?<![:<>=!])=(?![=>])/

const endingName = new RegExp(`(${NAME})\\s*$`)
const argumentName = new RegExp(`[(,]\\s*${NAME}\\s*$`)

/** Every single "=" as "==", but the one of a named argument: f(x, paso = 2). */
export function equalsToComparison(text: string): string {
  const plain = outsideQuotes(text)
  const inCall: boolean[] = []
  let result = ''
  let copied = 0
  for (const { 0: sign, index } of plain.matchAll(new RegExp(`[()[\\]{}]|${SINGLE_EQUALS.source}`, 'g'))) {
    const before = plain.slice(Math.max(0, index - 80), index)
    if (')]}'.includes(sign)) inCall.pop()
    else if (sign !== '=') {
      const callee = sign === '(' && endingName.exec(before)?.[1]
      inCall.push(!!callee && !WORD_OPERATORS.has(callee))
    } else if (!(inCall.at(-1) && argumentName.test(before))) {
      result += `${text.slice(copied, index)}=`
      copied = index
    }
  }
  return result + text.slice(copied)
}

export type TemplatePart = { lit: string } | { expr: string }

/** The literal and the computed parts of a text such as "x = {x}". Doubled braces are literal. */
export function parseTextTemplate(text: string): TemplatePart[] {
  const parts: TemplatePart[] = []
  const where = `en el texto «${cutAfter(text, 40)}».`
  let lit = ''
  for (let at = 0; at < text.length; at++) {
    const sign = text[at]!
    if (sign !== '{' && sign !== '}') lit += sign
    else if (text[at + 1] === sign) lit += text[at++]
    else if (sign === '}') fail(`Sobra una llave «}» ${where}`)
    else {
      const start = at + 1
      for (let depth = 1; depth; depth += Number(text[at] === '{') - Number(text[at] === '}')) {
        if (++at >= text.length) fail(`Falta cerrar la llave «}» ${where}`)
      }
      const expr = text.slice(start, at).trim()
      if (!expr) {
        fail(
          'Hay unas llaves vacías «{}» en el texto: dentro va lo que quieres que se calcule, por ejemplo {x}.',
        )
      }
      if (lit) parts.push({ lit })
      parts.push({ expr })
      lit = ''
    }
  }
  return lit || !parts.length ? [...parts, { lit }] : parts
}

/** What a «para cada» walks: a range, a written list or the value of an expression. */
export type LoopDomain = { a: string; b: string } | { partes: string[] } | { txt: string }

export function parseLoopDomain(txt: string): LoopDomain {
  const partes = splitList(txt)
  if (partes.length > 1) return { partes }
  const range = splitRange(txt)
  return range ? { a: range[0], b: range[1] } : { txt }
}

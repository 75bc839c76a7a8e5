import type { MathfieldElement } from 'mathlive'
import type { DefinedNames } from '../../engines/text/defined-names.ts'
import { holdsItems } from '../../engines/text/word-at.ts'

/** What a student writes a formula in; made by `createMathField`. */
export type MathField = MathfieldElement

/** Fields where the user may use what he has defined, each with what tells the names that there are. */
export const definedNames = new WeakMap<MathField, () => DefinedNames>()

export const namesFor = (field: MathField): DefinedNames => definedNames.get(field)?.() ?? []

/** A part of a formula, and the places of the caret before and after it. */
export interface Part {
  latex: string
  from: number
  to: number
}

/**
 * A closing bracket steps over the one that stands next, also out of the exponents, fractions and roots that end
 * there; without one, ) leaves a root. False when there is neither, or when it is needed for a bracket that was opened by itself.
 */
export function stepOverBracket(field: MathField, sign: string): boolean {
  const closing = CLOSING.get(sign)
  if (!closing || !field.selectionIsCollapsed) return false
  const [opener, right] = closing
  const ending = endingAtCaret(field)
  for (let steps = 0; steps <= ending.length; steps++) {
    const at = field.position + steps
    const written = partsBefore(field, at).map(({ latex }) => latex)
    const count = (bracket: string) => written.filter((latex) => latex === bracket).length
    if (count(opener) > count(sign)) {
      field.position = at
      return false
    }
    const isWrittenNext = steps === ending.length && count(opener) === 0 && latexAt(field, at + 1) === sign
    if (isWrittenNext || right.test(ending[steps] ?? '')) {
      field.position = at + 1
      return true
    }
  }
  // Other calculators open a bracket with the root, so that people close one: √ 9 ) + 7.
  const root = sign === ')' ? ending.findIndex((latex) => latex.startsWith('\\sqrt')) : -1
  if (root >= 0) field.position += root + 1
  return root >= 0
}

/**
 * Leaves the exponents, fractions and roots that end at the caret, as a separator does before the next item. After a digit
 * a comma stays, for the decimals, unless several items stand in the brackets around. True when the sign was there already, with a gap
 * for the next item behind it, which is selected.
 */
export function leaveItem(field: MathField, sign: string): boolean {
  if (!field.selectionIsCollapsed) return isGap(field, field.position) && enterNextItem(field, sign)
  if (sign === ',' && /^\d$/.test(latexAt(field, field.position)) && !isInList(field)) return false
  const ending = endingAtCaret(field)
  const stays = ending.findIndex((latex) => sign !== ':=' && !/^(?:\\[dt]?frac|\\sqrt|\^)/.test(latex))
  field.position += stays < 0 ? ending.length : stays
  return enterNextItem(field, sign)
}

function enterNextItem(field: MathField, sign: string): boolean {
  const at = Math.max(...field.selection.ranges[0]!)
  const separator = partAfter(field, at)
  const isThere = /^[,;]$/.test(sign) && separator?.latex === ',' && isGap(field, separator.to + 1)
  if (isThere) field.selection = { ranges: [[separator.to, separator.to + 1]] }
  return isThere
}

/** Whether the nearest bracket around the caret holds a list, or what a function of several arguments takes. */
export function isInList(field: MathField): boolean {
  let at = field.position
  for (let depth = depthAt(field, at); at <= field.lastOffset; depth--) {
    const before = partsBefore(field, at).map(({ latex }) => latex)
    let closed = 0
    for (const [k, latex] of before.entries()) {
      if (/^(?:[)\]]|\\[}]|\\rbrace)$/.test(latex)) closed++
      else if (/^(?:[([]|\\[{]|\\lbrace)$/.test(latex) && closed-- === 0)
        return holdsList(field, latex, before[k + 1])
    }
    while (at <= field.lastOffset && depthAt(field, at) >= depth) at++
    const around = latexAt(field, at)
    if (around.startsWith('\\left'))
      return holdsList(field, around.slice(5), partsBefore(field, at)[1]?.latex)
  }
  return false
}

function holdsList(field: MathField, bracket: string, before = ''): boolean {
  const called = /^(?:\\operatorname\{)?\\?([a-zA-Z]\w*)\}?$/.exec(before)?.[1]
  const isOwnList = namesFor(field).some(({ name, params }) => name === called && params.length > 1)
  return isOwnList || holdsItems(bracket[0]!, called)
}

/** What ends where the caret stands, innermost first. Each step of one position to the right leaves one of them. */
export function endingAtCaret(field: MathField): string[] {
  const ending: string[] = []
  for (let at = field.position; at < field.lastOffset && depthAt(field, at + 1) < depthAt(field, at); at++) {
    ending.push(latexAt(field, at + 1))
  }
  return ending
}

/** What stands before a place within the same bracket, exponent or side of a fraction, nearest first. */
export function partsBefore(field: MathField, place: number): Part[] {
  const parts: Part[] = []
  const depth = depthAt(field, place)
  for (let to = place; to > 0 && latexAt(field, to); ) {
    let from = to - 1
    while (from > 0 && depthAt(field, from) > depth) from--
    parts.push({ latex: latexAt(field, to), from, to })
    to = from
  }
  return parts
}

/** What stands right after a place within the same bracket, exponent or side of a fraction. */
export function partAfter(field: MathField, place: number): Part | undefined {
  const depth = depthAt(field, place)
  let to = place + 1
  while (to <= field.lastOffset && depthAt(field, to) > depth) to++
  const latex = to <= field.lastOffset && depthAt(field, to) === depth ? latexAt(field, to) : ''
  return latex ? { latex, from: place, to } : undefined
}

/** The brackets that begin right after a place, with what they hold as `latex`. The keypad writes their signs one by one. */
export function bracketAfter(field: MathField, place: number): Part | undefined {
  const first = partAfter(field, place)
  if (first?.latex.startsWith('\\left(')) return { ...first, latex: first.latex.slice(6, -7) }
  let depth = 0
  for (let part = first; part && first!.latex === '('; part = partAfter(field, part.to)) {
    depth += Number(part.latex === '(') - Number(part.latex === ')')
    if (!depth) return { latex: field.getValue(first!.to, part.from), from: place, to: part.to }
  }
  return undefined
}

/**
 * Moves the caret up or down within a formula: between the sides of a fraction, the rows of a matrix, and the limits of an
 * integral or a sum. False where there is no way.
 */
export function moveUpright(field: MathField, direction: 'up' | 'down'): boolean {
  // To leave a selection at one of its ends is no way up.
  const ends = [field.position, ...field.selection.ranges.flat()]
  field.executeCommand(direction === 'up' ? 'moveUp' : 'moveDown')
  return !ends.includes(field.position) || moveToOtherLimit(field, direction === 'up' ? -1 : 1)
}

/** The editor has no way between a subscript and a superscript, whose places follow each other. */
function moveToOtherLimit(field: MathField, sign: 1 | -1): boolean {
  const { position } = field
  const depth = depthAt(field, position)
  const here = field.getElementInfo(position)?.bounds
  if (!depth || !here) return false
  let [start, end] = [position, position]
  while (depthAt(field, start - 1) >= depth) start--
  while (end < field.lastOffset && depthAt(field, end + 1) >= depth) end++
  for (let at = end; at >= start; at--) {
    const bounds = field.getElementInfo(at)?.bounds
    const away = bounds ? sign * (bounds.top + bounds.bottom - here.top - here.bottom) : 0
    if (depthAt(field, at) !== depth || away < here.height) continue
    field.selection = { ranges: [[isGap(field, at) ? at - 1 : at, at]] }
    return true
  }
  return false
}

const CLOSING = new Map<string, [opener: string, right: RegExp]>([
  [')', ['(', /\\right[)?]$/]],
  [']', ['[', /\\right(?:\]|\\rbrack)$/]],
  ['}', ['{', /\\right\\(?:\}|rbrace)$/]],
  ['|', ['', /\\right\|$/]],
])

/** Whether the blank before a place is only there to be looked at: that before dx, and those between thousands. */
export function isAfterUnseenBlank(field: MathField, place: number): boolean {
  if (latexAt(field, place) !== '\\,') return false
  const next = partAfter(field, place)?.latex ?? 'd'
  return next === 'd' || (/\d/.test(next) && /^\d$/.test(latexAt(field, place - 1)))
}

/** An arrow key passes such a blank together with the sign behind it: called before the caret moves. */
export function passUnseenBlank(field: MathField, step: 1 | -1): void {
  if (field.selectionIsCollapsed && isAfterUnseenBlank(field, field.position + step)) field.position += step
}

/** Selects the next gap, to be filled. Without another, leaves the fraction or the like around the caret; false outside of all. */
export function enterNextGap(field: MathField): boolean {
  const { position, lastOffset } = field
  const others = Array.from(
    { length: Math.max(0, lastOffset - 1) },
    (_, k) => ((position + k) % lastOffset) + 1,
  )
  const at = others.find((place) => isGap(field, place))
  const depth = depthAt(field, position)
  if (at !== undefined) field.selection = { ranges: [[at - 1, at]] }
  else if (depth) field.position = others.find((place) => place > position && depthAt(field, place) < depth)!
  return at !== undefined || depth > 0
}

/** Whether an empty place of a template stands before the caret. */
export const isGap = (field: MathField, offset: number): boolean =>
  latexAt(field, offset).startsWith('\\placeholder')

export const depthAt = (field: MathField, offset: number) => field.getElementInfo(offset)?.depth ?? 0
export const latexAt = (field: MathField, offset: number) => field.getElementInfo(offset)?.latex?.trim() ?? ''

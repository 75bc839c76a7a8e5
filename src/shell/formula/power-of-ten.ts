import type { MathField } from './caret.ts'
import { endingAtCaret, partsBefore } from './caret.ts'

/** The template of the EE key. It is part of a number: its exponent takes a sign and digits, and any other key ends it. */
export const POWER_OF_TEN = '\\times10^{#?}'

export function beginPowerOfTen(field: MathField): void {
  const before = field.selectionIsCollapsed ? partsBefore(field, field.position) : []
  const digits = before.findIndex(({ latex }) => !/^[\d.]$/.test(latex))
  const mantissa = before.slice(0, digits < 0 ? undefined : digits)
  const sign = before[mantissa.length]?.latex
  const isAlone = !mantissa.length && (sign === undefined || SIGN.test(sign))
  const number = (isAlone ? '1' : mantissa.reduce((all, { latex }) => latex + all, '')) + POWER_OF_TEN
  // 6 ÷ 2×10³ would be read as 3×10³.
  const isDivisor = /\\div|\\bmod|^[/:]/.test(
    sign === '-' ? (before[mantissa.length + 1]?.latex ?? '') : (sign ?? ''),
  )
  if (mantissa.length) field.selection = { ranges: [[mantissa.at(-1)!.from, field.position]] }
  const from = Math.min(...field.selection.ranges[0]!)
  field.insert(isDivisor ? `\\left(${number}\\right)` : number, {
    format: 'latex',
    selectionMode: 'placeholder',
  })
  open.set(field, { from, exponent: Math.min(...field.selection.ranges[0]!), isDivisor })
}

/** Takes the caret out of the exponent of EE, unless what is about to be written belongs there. */
export function followPowerOfTen(field: MathField, next: string): void {
  const number = open.get(field)
  if (!number) return
  const written = field.selectionIsCollapsed ? partsBefore(field, field.position) : []
  const start = written.at(-1)?.from ?? Math.min(...field.selection.ranges[0]!)
  const isInside = start === number.exponent && endingAtCaret(field)[0]?.startsWith('^')
  // A point that stepped out would make 2×10³ · 0.5 of what looks like one number.
  if (isInside && (/^[\d.]$/.test(next) || (/^[-+]$/.test(next) && !written.length))) return
  open.delete(field)
  if (!isInside || !written.length) return
  field.position += number.isDivisor ? 2 : 1
  if (number.isDivisor || !/^(?:#@|[!^])/.test(next)) return
  // The square of 2×10³ is the square of all of it.
  field.selection = { ranges: [[number.from, field.position]] }
  field.insert('\\left(#0\\right)', { format: 'latex', selectionMode: 'after' })
}

/** Where the number and its exponent begin, in each field whose last template was this one. */
const open = new WeakMap<MathField, { from: number; exponent: number; isDivisor: boolean }>()

const SIGN = /^(?:[-+=<>,;([/:]|\\(?:times|cdot|div|bmod|pm|le|ge))$/

import { ANS } from '../keys/going-on.ts'
import {
  depthAt,
  isAfterUnseenBlank,
  isGap,
  type MathField,
  namesFor,
  type Part,
  partAfter,
  partsBefore,
} from './caret.ts'
import { historyOf } from './sent-lines.ts'

/**
 * Takes away one thing that one sees before the caret. A template that was written by mistake, or that holds nothing any more,
 * goes as a whole; of others the last sign goes, wherever it stands in them.
 */
export function deleteBackward(field: MathField): void {
  const template = templates.get(field)
  templates.delete(field)
  asDeletion(field, () => {
    if (template?.written === lookOf(field)) modelOf(field).setState(template.before)
    else deleteSign(field)
  })
}

/** Takes away what is selected, or the last sign before the caret. */
export function deleteSign(field: MathField): void {
  const [start, end] = field.selection.ranges[0]!
  if (start === end || (end === start + 1 && isGap(field, end))) deleteBefore(field, end)
  else field.executeCommand('deleteBackward')
}

/** Remembers what stood there before a key writes its template. */
export function asTemplate(field: MathField, write: () => void): void {
  const before = modelOf(field).getState()
  write()
  templates.set(field, { before, written: lookOf(field) })
}

interface Model {
  getState(): unknown
  setState(state: unknown): void
}

type Editor = { _mathfield: { model: Model } }

const modelOf = (field: MathField) => (field as unknown as Editor)._mathfield.model

const lookOf = (field: MathField) => `${field.selection.ranges} ${field.value}`

const templates = new WeakMap<MathField, { before: unknown; written: string }>()

function deleteBefore(field: MathField, place: number): void {
  const [part, previous] = partsBefore(field, place)
  const differential = startOfDifferential(field, place)
  if (differential !== undefined) deleteBefore(field, differential)
  else if (isGap(field, place)) {
    const around = compoundAround(field, place)
    if (around && isEmpty(around.latex)) removeTemplate(field, around)
    else {
      // An integral keeps the gap for its function as long as it has limits.
      if (previous && !isCompound(previous)) remove(field, place - 1, place)
      deleteBefore(field, place - 1)
    }
  } else if (!part) leaveBackward(field, place)
  else if (isAfterUnseenBlank(field, place)) {
    if (!partAfter(field, place)) remove(field, part.from, place)
    deleteBefore(field, part.from)
  } else if (isCompound(part) ? isEmpty(part.latex) || SIGN.test(part.latex) : INTEGRAL.test(part.latex))
    removeTemplate(field, part)
  else if (isCompound(part) && !isLooseBracket(field, part)) deleteBefore(field, place - 1)
  else {
    field.position = place
    selectAnswer(field)
    // The editor would take the logarithm along with a digit of its base.
    const isInBase = compoundAround(field, place)?.latex.startsWith('\\log')
    if (isInBase && field.selectionIsCollapsed) remove(field, part.from, place)
    else field.executeCommand('deleteBackward')
    showGap(field)
  }
}

/** Where the dx begins that closes an integral, if the caret stands behind its d or its x. */
function startOfDifferential(field: MathField, place: number): number | undefined {
  const parts = partsBefore(field, place)
  const next = partAfter(field, place)
  const [d, ...before] = parts.slice(parts[0]?.latex === 'd' && next ? 0 : 1)
  if (d?.latex !== 'd' || !before.some(({ latex }) => INTEGRAL.test(latex))) return undefined
  if (before[0]!.latex === '\\,') return before[0]!.from
  // Typed by hand, it stands close to what is integrated.
  const isTight = !next && /^\\?[a-z]+$/.test(parts[0]!.latex) && !INTEGRAL.test(before[0]!.latex)
  return isTight ? d.from : undefined
}

/**
 * Whether a bracket stands for itself, so that its end can be taken away and set elsewhere: not that of ln(x), f(x) or C(5; 2),
 * nor |x|.
 */
function isLooseBracket(field: MathField, { latex, from }: Part): boolean {
  const name = partsBefore(field, from)[0]?.latex ?? ''
  const isOwn = namesFor(field).some((own) => own.name === name && own.params.length > 0)
  const isCalled = isOwn || /^[A-Z]$/.test(name) || FUNCTION_NAME.test(name) || DERIVATIVE.test(name)
  return /^\\left(?:[([]|\\(?:\{|lbrace))/.test(latex) && !isCalled
}

/** Nothing stands before the caret in its exponent, limit or side of a fraction. */
function leaveBackward(field: MathField, place: number) {
  const isHollow = !partAfter(field, place) || isGap(field, place + 1)
  const around = isHollow ? compoundAround(field, place) : undefined
  const isFirst = depthAt(field, place - 1) < depthAt(field, place)
  if (around && isEmpty(around.latex)) removeTemplate(field, around)
  else if (around && !isFirst && !UNWRAPPED.test(around.latex)) deleteBefore(field, place - 1)
  else {
    field.selection = { ranges: [[place, isGap(field, place + 1) ? place + 1 : place]] }
    field.executeCommand('deleteBackward')
  }
}

/** With an empty template goes what its key has written beside it: the name of a function, or the gap and dx of an integral. */
function removeTemplate(field: MathField, { latex, from, to }: Part) {
  const name = latex.startsWith('\\left') ? partsBefore(field, from)[0] : undefined
  let end = to
  if (HAS_BODY.test(latex)) {
    const body = partAfter(field, end)
    if (body && body.latex !== '\\,' && isEmpty(body.latex)) end = body.to
    while (/^\\,d[\w\\]/.test(field.getValue(end, end + 3))) end += 3
  }
  const isNamed =
    name &&
    (DERIVATIVE.test(name.latex) ||
      (FUNCTION_NAME.test(name.latex) && (!isCompound(name) || isEmpty(name.latex))))
  remove(field, isNamed ? name.from : from, end)
}

function remove(field: MathField, from: number, to: number) {
  field.selection = { ranges: [[from, to]] }
  // To delete all that an exponent or a root holds would take that along.
  if (!partsBefore(field, from).length && !partAfter(field, to) && depthAt(field, from)) {
    field.insert('\\placeholder{}', { format: 'latex', selectionMode: 'item' })
  } else field.executeCommand('deleteBackward')
}

/** An exponent, a limit or a side of a fraction that has become empty shows that something belongs there. */
function showGap(field: MathField) {
  const { position } = field
  const rest = partsBefore(field, position).map(({ latex }) => latex)
  const around = compoundAround(field, position)
  if (!around || around.latex.startsWith('\\left') || partAfter(field, position)) return
  if (/^(?:=n|\\tox)?$/.test(rest.join(''))) {
    field.insert('\\placeholder{}', { format: 'latex', selectionMode: 'item' })
  }
}

/** The fraction, root, power or the like in which a place lies. */
function compoundAround(field: MathField, place: number): Part | undefined {
  const depth = depthAt(field, place)
  let end = place
  while (end < field.lastOffset && depthAt(field, end) >= depth) end++
  return depth > 0 ? partsBefore(field, end)[0] : undefined
}

const isCompound = ({ from, to }: Part) => to - from > 1

/** Whether nobody has written anything into a template: x → and n = come with it, and no root is left without its radicand. */
const isEmpty = (latex: string) =>
  !latex.replace(FURNITURE, '') || /^\\sqrt.*\]\{\\placeholder\{\}\}$/.test(latex)

const FUNCTION = 'operatorname|(?:arc)?(?:sin|cos|tan|cot|sec|csc)h?|ln|log|exp|det|max|min|gcd|arg'
export const FUNCTION_NAME = new RegExp(`^\\\\(?:mathcal|${FUNCTION})(?![a-z])`)
const STRUCTURE =
  '[dt]?frac|d?binom|sqrt|overline|i*int|oint|sum|prod|lim|left|right|mid|[lr]?(?:floor|ceil|brace|[vV]ert)'
const FURNITURE = new RegExp(
  [
    String.raw`\\placeholder\{\}|\\(?:begin|end)\{\w+\}|\\operatorname\{(?:\\mathrm\{\w+\}|\w+)\}|x?\\to|n=`,
    String.raw`\\(?:${STRUCTURE}|${FUNCTION})(?![a-z])|\\[^a-zA-Z]|[^\w\\∞]|_`,
  ].join('|'),
  'g',
)
/** The editor draws ≔, mod and ≠ from parts, and could leave some of them. */
const SIGN = /^\\[a-z]+$/i
const INTEGRAL = /^\\(?:i*int|oint)(?![a-z])/
/** d/dx, ∂/∂x and d²/dx². */
const DERIVATIVE = /^\\frac\{(d|\\partial)(?![a-z]).*\}\{\1(?![a-z]{2})/
const HAS_BODY = /^\\(?:i*int|oint|sum|prod|lim|log)(?![a-z])/
/** Of these the editor leaves what is in their other part. */
const UNWRAPPED = /^\\(?:[dt]?frac|sqrt)/

/** `ans` before the caret is one thing to whoever deletes it: what is left of it would be other names. */
function selectAnswer(field: MathField): void {
  const { position } = field
  const from = position - 'ans'.length
  if (from < 0 || field.getValue(from, position, 'latex') !== ANS) return
  field.selection = { ranges: [[from, position]] }
}

const DELETION = 'deletion'

/**
 * Makes one step of all that is deleted in a row. By itself the editor keeps what stood there before the last sign went, and
 * not what was left: after 12, two deletions and x, a step back would give 1.
 */
export function asDeletion(field: MathField, edit: () => void): void {
  const history = historyOf(field)
  if (history.index < 0) history.snapshot('')
  const goesOn = history.lastOp === DELETION
  const kept = goesOn ? history.index : history.index + 1
  const before = field.value
  // Else a deletion that is drawn anew would be taken for more typing.
  history.lastOp = ''
  edit()
  history.stack.length = kept
  history.index = kept - 1
  history.lastOp = ''
  if (goesOn || field.value !== before) history.snapshot(DELETION)
}

import { wordAt } from '../../engines/text/word-at.ts'
import {
  depthAt,
  isAfterUnseenBlank,
  isGap,
  isInList,
  latexAt,
  type MathField,
  namesFor,
  partAfter,
  partsBefore,
} from './caret.ts'

/**
 * Sets the caret where a finger or the mouse points: beside the nearest sign, also in gaps, exponents and limits, where the
 * formula editor by itself takes the beginning of the group. It still does the rest: focus, menu and scrolling.
 */
export function followPointer(field: MathField): void {
  field.getOffsetFromPoint = (x, y) => placeAt(field, x, y)
  let anchor: number | null = null
  let last = { x: 0, y: 0, time: 0, count: 0 }
  let before = { isWhole: false, start: 0 }

  field.addEventListener(
    'pointerdown',
    () => {
      const [start, end] = field.selection.ranges[0]!
      before = { isWhole: start === 0 && end === field.lastOffset && end > 0, start }
    },
    { capture: true },
  )
  const press = (event: PointerEvent) => {
    const { clientX: x, clientY: y, timeStamp: time } = event
    if (event.buttons > 1) return
    const isAgain = time < last.time + AGAIN_MS && Math.hypot(x - last.x, y - last.y) < 5 && !before.isWhole
    last = { x, y, time, count: isAgain ? last.count + 1 : 1 }
    if (last.count > 2) return field.select()
    const place = placeAt(field, x, y)
    anchor = event.shiftKey ? before.start : place
    if (event.shiftKey) select(field, anchor, place)
    else setCaret(field, place)
    if (last.count < 2) return
    // A finger that lies still moves, too.
    anchor = null
    selectWord(field, place, x)
  }
  // The editor listens anew whenever it is put into the page, and must have had its turn.
  field.addEventListener('mount', () => {
    field.removeEventListener('pointerdown', press)
    field.addEventListener('pointerdown', press)
  })
  // It keeps to itself the moves of a finger that lies still.
  field.addEventListener('pointermove', ({ buttons, clientX, clientY }) => {
    if (anchor !== null && buttons) select(field, anchor, placeAt(field, clientX, clientY))
  })
  for (const end of ['pointerup', 'pointercancel'] as const)
    field.addEventListener(end, () => {
      anchor = null
    })
}

/** What follows a press sooner, at the same point, selects a number or a word, and then everything. */
const AGAIN_MS = 350

/** Puts the caret at a place; a gap there is selected, to be filled. */
function setCaret(field: MathField, place: number) {
  const gap = [place, place + 1].find((at) => isGap(field, at))
  field.selection = { ranges: [gap === undefined ? [place, place] : [gap - 1, gap]] }
}

/** Selects the number or the name that `x` meets beside a place, or the sign that belongs to neither. */
function selectWord(field: MathField, place: number, x: number) {
  const next = partAfter(field, place)
  const isOnNext = next && x >= (field.getElementInfo(next.to)?.bounds?.left ?? Infinity)
  const part = isOnNext ? next : (partsBefore(field, place)[0] ?? next)
  if (!part) return
  const signs = Array.from({ length: field.lastOffset + 1 }, (_, at) => {
    const latex = latexAt(field, at).replace(/^\\mathrm\{(.)\}$/, '$1')
    return latex === '\\,' ? ' ' : latex.length === 1 ? latex : '/'
  }).join('')
  const [apart, mark] = isInList(field) && !signs.includes(';') ? [/,/g, ';'] : [/(?<=\d) (?=\d{3})/g, '.']
  const { 0: word = '', index = 0 } = wordAt(signs.replace(apart, mark), part.to) ?? {}
  // Single letters are factors; those of a name, and of units as in 5 km, belong together.
  const isOwn = namesFor(field).some(({ name }) => name === word)
  const isWord = /^[\d.]|^ans$|.{4}/.test(word) || isOwn || /\d [\p{L}\d /]*$/u.test(signs.slice(0, index))
  field.selection = { ranges: [word && isWord ? [index - 1, index + word.length - 1] : [part.from, part.to]] }
}

/** Selects from one place to another, and the whole of every fraction, root or exponent that one of them lies in alone. */
function select(field: MathField, from: number, to: number) {
  let [start, end] = from < to ? [from, to] : [to, from]
  const groupOf = (place: number) => partsBefore(field, place).at(-1)?.from ?? place
  while (groupOf(start) !== groupOf(end)) {
    const depth = Math.max(depthAt(field, start), depthAt(field, end))
    while (depthAt(field, start) >= depth) start--
    while (depthAt(field, end) >= depth) end++
  }
  field.selection = { ranges: [[start, end]], direction: from < to ? 'forward' : 'backward' }
}

/** What is drawn for a place of the caret: whoever points nearest to it means that place. */
interface Target {
  left: number
  right: number
  top: number
  bottom: number
  place: number
}

function placeAt(field: MathField, x: number, y: number): number {
  const targets = [...targetsOf(field)]
  if (x < Math.min(...targets.map(({ left }) => left)) - BEYOND_PX) return 0
  if (x > Math.max(...targets.map(({ right }) => right)) + BEYOND_PX) return field.lastOffset
  let [nearest, least] = [field.lastOffset, Infinity]
  for (const { left, top, right, bottom, place } of targets) {
    const distance = Math.hypot(Math.max(left - x, 0, x - right), Math.max(top - y, 0, y - bottom))
    if (distance < least) [nearest, least] = [place, distance]
  }
  return nearest
}

/** Who points this far beside the exponent that ends a formula still means the exponent. */
const BEYOND_PX = 3

/**
 * The right half of a sign belongs to the place after it, the left half to the place before. Fractions, roots and brackets
 * have edges.
 */
function* targetsOf(field: MathField): Generator<Target> {
  const drawn = Array.from({ length: field.lastOffset + 1 }, (_, at) => field.getElementInfo(at))
  /** By depth, the group that is being passed: its last place so far, and the height of its digits. */
  const groups: { end: number; line: Height }[] = []
  for (const [at, info] of drawn.entries()) {
    const { latex = '', depth = 0, bounds } = info ?? {}
    const group = groups[depth]
    if (!latex.trim() || !group) {
      if (bounds) groups[depth] = { end: at, line: trim(bounds, 0.32, 0.17) }
      continue
    }
    const before = group.end
    // Nobody points behind a blank that he doesn't see.
    if (isAfterUnseenBlank(field, at)) continue
    group.end = at
    const inner = drawn.slice(before + 1, at).flatMap((part) => part?.bounds ?? [])
    const isSingle = (drawn[at - 1]?.depth ?? 0) <= depth
    if (isSingle && bounds) yield* halves(bounds, trim(bounds, 0.2, 0.23), before, at)
    else if (/^[\^_]/.test(latex)) {
      const right = Math.max(...inner.map((part) => part.right))
      yield { left: right, right, ...besideRaised(latex, group.line), place: at }
    } else if (bounds) {
      const { left, right } = bounds
      const height = /^\\(?:left|begin)/.test(latex) ? bounds : group.line
      yield { left, right: left, top: height.top, bottom: height.bottom, place: before }
      yield { left: right, right, top: height.top, bottom: height.bottom, place: at }
      if (HAS_NAME.test(latex)) {
        // The parts of ≔ and mod are not drawn by themselves.
        const first = Math.min(right, ...inner.map((part) => part.left))
        const end = first > left + 4 ? first : right
        yield* halves({ left, right: end }, group.line, before, at)
      }
    }
  }
}

type Height = Pick<Target, 'top' | 'bottom'>

function* halves(
  { left, right }: { left: number; right: number },
  { top, bottom }: Height,
  before: number,
  after: number,
) {
  const middle = (left + right) / 2
  yield { left, right: middle, top, bottom, place: before }
  yield { left: middle, right, top, bottom, place: after }
}

/** A letter is drawn in the middle part of its line. */
const trim = ({ top, height }: DOMRect, above: number, below: number): Height => ({
  top: top + above * height,
  bottom: top + (1 - below) * height,
})

/** The place after a power is what the exponent leaves free. */
function besideRaised(latex: string, { top, bottom }: Height): Height {
  const part = (bottom - top) / 5
  const [hasIndex, hasExponent] = [/^_|\}_/.test(latex), latex.includes('^')]
  if (hasIndex && hasExponent) return { top: (top + bottom) / 2, bottom: (top + bottom) / 2 }
  return hasIndex ? { top, bottom: top + part } : { top: bottom - part, bottom }
}

/** ∫, Σ, lim and log are signs themselves, with a formula beside, above or below them. */
const HAS_NAME = /^\\(?!(?:[dt]?frac|[dt]?binom|sqrt|left|begin)(?![a-z]))/

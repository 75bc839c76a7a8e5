/*
 * Turns bars into opening and closing brackets. Double bars are split first, then the positions of
 * bars are gathered in runs, one for each stretch between brackets and commas. A backtracking
 * search gives each run its sides, and nested pairs that touch are joined to ‖ at the end. The
 * runs hold indexes into `settled`, so emptied tokens stay in place until the last filter.
 */
import { FormulaError } from './formula-error.ts'
import { endsOperand, type Token } from './token.ts'

/** Tells which bars of |x| and ||v|| open and which close. They are matched within their own bracket and between commas. */
export function settleBars(tokens: readonly Token[], isDraft = false): Token[] {
  if (!tokens.some(({ kind }) => kind === 'bar')) return [...tokens]
  const settled = tokens.flatMap((token) =>
    token.text === '||' ? [{ ...token, text: '|' }, { kind: 'bar', text: '|' } as const] : [token],
  )
  // A stack with the current run of each open bracket; a closing bracket or a separating comma
  // moves its run to `runs`.
  const level: number[][] = [[]]
  const runs: number[][] = []
  settled.forEach(({ kind }, at) => {
    if (kind === 'open') level.push([])
    else if (kind === 'close') runs.push(level.pop() ?? [])
    else if (kind === 'comma' && !isDecimal(settled, at)) runs.push(level.splice(-1, 1, [])[0] ?? [])
    else if (kind === 'bar') level.at(-1)?.push(at)
  })
  for (const bars of [...runs, ...level]) {
    if (!bars.length) continue
    if (bars.length > MOST_BARS)
      throw new FormulaError(`Hay demasiadas barras «|»: admite hasta ${MOST_BARS}.`)
    const sides = pairs(settled, bars)
    if (!sides && !isDraft) throw new FormulaError('Falta cerrar una barra «|» del valor absoluto.')
    let open = 0
    bars.forEach((at, k) => {
      // An unbalanced draft is read from left to right: in |x| + |y the third bar opens, as none
      // is open then.
      const opens = sides ? sides[k] : !open || !endsOperand(settled[at - 1])
      open += opens ? 1 : -1
      settled[at] = { ...settled[at]!, kind: opens ? 'open' : 'close' }
    })
    if (sides) joinDoubles(settled, bars, sides)
  }
  return settled.filter(({ kind, text }) => text || kind === 'operand')
}

const MOST_BARS = 100

/** The comma of |2,5| parts no items, between which bars would be matched. */
const isDecimal = (tokens: readonly Token[], at: number) =>
  !tokens[at + 1]?.isApart && tokens[at - 1]?.kind === 'number' && tokens[at + 1]?.kind === 'number'

/** For each bar, whether it opens; null when no reading closes them all. */
function pairs(tokens: readonly Token[], bars: readonly number[]): boolean[] | null {
  const dead = new Set<string>()
  const read = (k: number, depth: number, afterOpening: boolean): boolean[] | null => {
    const at = bars[k]
    if (at === undefined) return depth === 0 ? [] : null
    const key = `${k} ${depth} ${afterOpening}`
    // More open bars than bars left can't all close, and a state that failed once fails again.
    if (depth > bars.length - k || dead.has(key)) return null
    const [before, after] = [tokens[at - 1], tokens[at + 1]]
    // A neighbouring bar has no side in `tokens` yet, so the choice just made for it counts; this
    // also refuses an empty pair.
    const touchesBar = k > 0 && bars[k - 1] === at - 1
    const canClose = depth > 0 && (touchesBar ? !afterOpening : endsOperand(before))
    const canOpen =
      after !== undefined &&
      (!/^(?:close|comma|mark|sign|end)$/.test(after.kind) || /^[-+]$/.test(after.text))
    // Closing is tried first, so |a|b|c| becomes |a|·b·|c| and not a nested pair.
    for (const opens of [false, true]) {
      if (opens ? !canOpen : !canClose) continue
      const rest = read(k + 1, depth + (opens ? 1 : -1), opens)
      if (rest) return [opens, ...rest]
    }
    dead.add(key)
    return null
  }
  return read(0, 0, false)
}

/** ||v|| has one pair of bars around another, with nothing between them. */
function joinDoubles(tokens: Token[], bars: readonly number[], sides: readonly boolean[]): void {
  const open: number[] = []
  const partner = new Map<number, number>()
  bars.forEach((at, k) => {
    if (sides[k]) open.push(at)
    else partner.set(open.pop() ?? -1, at)
  })
  // Outer pairs come first: |||x||| gives ‖|x|‖, since the emptied second pair is skipped.
  for (const [start, end] of [...partner].sort(([a], [b]) => a - b)) {
    if (partner.get(start + 1) !== end - 1 || !tokens[start]!.text) continue
    for (const at of [start, end]) tokens[at] = { ...tokens[at]!, text: '‖' }
    for (const at of [start + 1, end - 1]) tokens[at] = { ...tokens[at]!, text: '' }
  }
}

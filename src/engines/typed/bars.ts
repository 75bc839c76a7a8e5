/*
 * Turns `|` tokens into abs and norm calls. Bars are gathered by index into runs, each run is
 * paired by a backtracking search, and the pairs go into a copy under their old indices. Splitting
 * `abs(` into name and parenthesis comes last, because it shifts those indices.
 */
import { closing, endsOperand, id, isOp, type NameTests, opening, type Token } from './tokens.ts'

/**
 * Counted per run, not per text; it also bounds the recursion of pairBars, which goes one call
 * deeper for each bar.
 */
const mostBars = 100

/** `|x|` becomes abs(x) and `||v||` norm(v). Bars are matched within their own bracket and between commas. */
export function readBars(tokens: Token[], names: NameTests): Token[] {
  if (!tokens.some((token) => isOp(token, '|'))) return tokens
  const result = [...tokens]
  const level: number[][] = [[]]
  const runs: number[][] = []
  tokens.forEach(({ t }, at) => {
    if (t === '(' || t === '[') level.push([])
    else if (t === ')' || t === ']') runs.push(level.pop() ?? [])
    else if (t === ',') runs.push(level.splice(-1, 1, [])[0] ?? [])
    else if (isOp(tokens[at], '|')) level.at(-1)?.push(at)
  })
  runs.push(...level)
  for (const bars of runs) {
    if (!bars.length) continue
    if (bars.length > mostBars) throw new Error(`Hay demasiadas barras «|»: admite hasta ${mostBars}.`)
    const sides = pairBars(tokens, bars, names)
    if (!sides) throw new Error('Falta cerrar una barra «|» del valor absoluto.')
    bars.forEach((at, k) => {
      result[at] = sides[k] ? opening : closing
    })
    markFunctions(result, bars, sides)
  }
  return result.flatMap((token) =>
    token.v === 'abs(' ? [id('abs'), opening] : token.v === 'norm(' ? [id('norm'), opening] : [token],
  )
}

/** For each bar, whether it opens; null when no reading closes them all. */
function pairBars(tokens: Token[], bars: number[], { isFunc }: NameTests): boolean[] | null {
  const dead = new Set<string>()
  const read = (k: number, depth: number, afterOpening: boolean): boolean[] | null => {
    const at = bars[k]
    if (at === undefined) return depth === 0 ? [] : null
    const key = `${k} ${depth} ${afterOpening}`
    if (depth > bars.length - k || dead.has(key)) return null
    const before = tokens[at - 1]
    const touchesBar = k > 0 && bars[k - 1] === at - 1
    // In `sin|x|` the first bar follows a function name and cannot close. Right after another bar,
    // one closes only if that one closed too, so `||` is no empty pair.
    const canClose =
      depth > 0 &&
      (touchesBar
        ? !afterOpening
        : before !== undefined && endsOperand(before) && !(before.t === 'id' && isFunc(before.v)))
    const after = tokens[at + 1]
    const canOpen =
      after !== undefined && !')],'.includes(after.t) && (after.t !== 'op' || '|-+'.includes(after.v))
    // Closing is tried first: |a|b|c| is abs(a) b abs(c), not one abs inside another.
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

function markFunctions(result: Token[], bars: number[], sides: boolean[]): void {
  const open: number[] = []
  const partner = new Map<number, number>()
  bars.forEach((at, k) => {
    if (sides[k]) open.push(at)
    else partner.set(open.pop() ?? -1, at)
  })
  // Outer pairs go first, since an inner one looks at what its neighbour became. In `||v||`, pair
  // 0–4 becomes norm( and pair 1–3 a plain parenthesis.
  for (const [start, end] of [...partner].sort(([a], [b]) => a - b)) {
    const isDouble = partner.get(start + 1) === end - 1
    const isInner = partner.get(start - 1) === end + 1
    result[start] =
      isInner && result[start - 1]?.v === 'norm(' ? opening : { t: '(', v: isDouble ? 'norm(' : 'abs(' }
  }
}

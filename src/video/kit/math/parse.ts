/*
 * Turns the source of a formula into a tree of nodes by recursive descent. The text is cut into
 * tokens, and a row reads atoms one by one, giving each the scripts that follow it, while a
 * command reads its own arguments. All methods advance one shared cursor, so the order in which
 * they are called must be the order of the source. Input that ends early yields empty or shortened
 * nodes instead of an error, and names that are not known are collected as they are met.
 */
import { FUENTES, VIDEO_COLORS } from '../palette.ts'
import {
  ACCENTS,
  BIG_OPERATORS,
  ENVIRONMENTS,
  FUNCTIONS,
  GREEK,
  OPERATORS,
  SPACES,
  UPRIGHT,
} from './symbols.ts'

export type MathNode =
  /** `sig` is a plus or minus with nothing before it; `big`, the sign of an integral or a sum. */
  | { kind: 'num' | 'var' | 'fn' | 'op' | 'sig' | 'txt' | 'big'; t: string; font?: string }
  | { kind: 'esp'; em: number }
  | { kind: 'fila'; h: MathNode[] }
  | { kind: 'col'; h: MathNode; color: string }
  | { kind: 'k'; h: MathNode; n: string }
  | { kind: 'caja'; h: MathNode }
  | { kind: 'acento'; h: MathNode; t: string }
  | { kind: 'frac'; a: MathNode; b: MathNode; bar: boolean }
  | { kind: 'subpot'; b: MathNode; e?: MathNode; s?: MathNode }
  | { kind: 'raiz'; r: MathNode; i?: MathNode }
  /** A delimiter `.` is none. */
  | { kind: 'par'; h: MathNode; open: string; close: string }
  | { kind: 'mat'; f: MathNode[][]; flush: boolean }

/** Commands that were met and not understood. Each is printed as its name, which the film's test forbids. */
export const unknownCommands = new Set<string>()

/** Commands keep their backslash; blanks stay, for the sake of `\text`. The comma of `2{,}5` belongs to the number. */
export function vtTokenizeTex(tex: string): string[] {
  // The order of the alternatives matters: a decimal with `{,}` must be tried before plain digits,
  // or `2{,}5` would end at the 2. Anything not matched earlier becomes a token of one character.
  const tokens = tex.match(/\\[a-zA-Z]+|\\.|:=|\d+\{,\}\d+|\d*\.\d+|\d+|./gsu) ?? []
  return tokens.map((token) => token.replace('{,}', ','))
}

const TEXT_COMMANDS = ['text', 'textrm', 'mathrm']
/** Operators that a formula may hold as plain signs. */
const OPERATOR_SIGNS = new Set([...'+−=<>·', ...OPERATORS.values()])

export class TexSubsetParser {
  private at = 0

  constructor(private readonly tokens: string[]) {}

  /** Atoms with their scripts, up to one of `ends`, which is left unread. */
  fila(...ends: string[]): MathNode {
    const h: MathNode[] = []
    for (let next = this.ver(); next && !ends.includes(next); next = this.ver()) {
      const atom = this.atomo()
      // Spaces are skipped when looking back. The minus is an operator in `a-b`, but a sign in
      // `-x`, `(-x` and `a=-b`, where a start, a bracket or an operator comes before it.
      const before = h.findLast(({ kind }) => kind !== 'esp')
      const opens = !before || before.kind === 'op' || (before.kind === 'num' && '([{,;'.includes(before.t))
      const isSign = atom.kind === 'op' && '+−±∓'.includes(atom.t) && opens
      h.push(this.indices(isSign ? { kind: 'sig', t: atom.t } : atom))
    }
    return { kind: 'fila', h }
  }

  /**
   * Skips blanks by moving the cursor, so even a mere look at the next token loses them. At the
   * end it gives undefined.
   */
  private ver(): string | undefined {
    while (this.tokens[this.at]?.trim() === '') this.at++
    return this.tokens[this.at]
  }

  private tomar(): string {
    const token = this.ver() ?? ''
    this.at++
    return token
  }

  /** Takes the token if it is the next. */
  private es(token: string): boolean {
    const found = this.ver() === token
    if (found) this.at++
    return found
  }

  /**
   * A missing end is tolerated: the row then runs to the last token, as in `\sqrt{x`.
   */
  private hasta(end: string): MathNode {
    const row = this.fila(end)
    this.es(end)
    return row
  }

  /** A braced row, or one sign: `\frac12` is a half. */
  private grupo(): MathNode {
    const next = this.ver() ?? ''
    // Splits a longer number so that just its first digit is taken: `\frac12` reads 1 and then 2,
    // and `x^23` raises only the 2. This changes the token array the parser was given.
    if (/^\d./.test(next)) this.tokens.splice(this.at, 1, next[0]!, next.slice(1))
    return this.atomo()
  }

  /** The text of a braced group as it is written. */
  private crudo(): string {
    if (!this.es('{')) return ''
    let text = ''
    for (let depth = 1; this.at < this.tokens.length; ) {
      // Tokens are read directly, not through `ver`, which would drop the blanks. Inner braces are
      // counted and stay in the text; only the one that closes the group is left out.
      const token = this.tokens[this.at++]!
      depth += Number(token === '{') - Number(token === '}')
      if (!depth) break
      const name = token.slice(1)
      if (token[0] !== '\\') text += token
      else text += SPACES.has(name) ? ' ' : (UPRIGHT.get(name) ?? GREEK.get(name) ?? unknown(name))
    }
    return text
  }

  private indices(b: MathNode): MathNode {
    // Primes and powers share one upper row in source order, so `y'^2` puts the 2 after the prime.
    // A second subscript replaces the first.
    const above: MathNode[] = []
    let s: MathNode | undefined
    for (;;) {
      if (this.es("'")) above.push({ kind: 'num', t: '′' })
      else if (this.es('^')) above.push(this.grupo())
      else if (this.es('_')) s = this.grupo()
      else break
    }
    return above.length || s
      ? { kind: 'subpot', b, s, e: above.length ? { kind: 'fila', h: above } : undefined }
      : b
  }

  private atomo(): MathNode {
    const token = this.tomar()
    if (token === '{') return this.hasta('}')
    if (token[0] === '\\') return this.comando(token.slice(1))
    // From here on the typed hyphen is a true minus, the sign that the operator set and the check
    // in `fila` compare with.
    const t = token === '-' ? '−' : token
    if (OPERATOR_SIGNS.has(t)) return { kind: 'op', t: t === '·' ? '⋅' : t }
    return { kind: /^[a-zA-Zα-ω]$/.test(t) ? 'var' : 'num', t }
  }

  private comando(name: string): MathNode {
    switch (name) {
      case 'frac':
      case 'dfrac':
      case 'tfrac':
        // Object properties are evaluated as written, so `a` takes the first group and `b` the
        // second. Reordering them would swap numerator and denominator; the other nodes with
        // several arguments rely on this too.
        return { kind: 'frac', a: this.grupo(), b: this.grupo(), bar: true }
      case 'binom':
        return {
          kind: 'par',
          open: '(',
          close: ')',
          h: { kind: 'frac', a: this.grupo(), b: this.grupo(), bar: false },
        }
      case 'sqrt':
        return { kind: 'raiz', i: this.es('[') ? this.hasta(']') : undefined, r: this.grupo() }
      case 'left':
        // An inner `\left` takes its own `\right` while the body is read, so nested pairs match
        // up.
        return { kind: 'par', open: this.delimitador(), h: this.hasta('\\right'), close: this.delimitador() }
      case 'begin':
        return this.matriz()
      case 'lim':
        return { kind: 'fn', t: name }
      case 'operatorname':
        return { kind: 'fn', t: this.crudo() }
      case 'mathbb':
        return { kind: 'num', t: this.crudo(), font: FUENTES.matDouble }
      case 'mathcal':
        return { kind: 'num', t: this.crudo(), font: FUENTES.matScript }
      case 'k':
        return { kind: 'k', n: this.crudo(), h: this.grupo() }
      case 'hl':
        return { kind: 'caja', h: this.grupo() }
      case 'col':
        return { kind: 'col', color: colorNamed(this.crudo()), h: this.grupo() }
    }
    if (TEXT_COMMANDS.includes(name)) return { kind: 'txt', t: this.crudo() }
    if (FUNCTIONS.has(name)) return { kind: 'fn', t: name }
    if (SPACES.has(name)) return { kind: 'esp', em: SPACES.get(name)! }
    if (ACCENTS.has(name)) return { kind: 'acento', t: ACCENTS.get(name)!, h: this.grupo() }
    // The tables are tried in the order of `SIGNS`, and the first that has the name decides the
    // kind.
    for (const [kind, signs] of SIGNS) if (signs.has(name)) return { kind, t: signs.get(name)! }
    return { kind: 'txt', t: unknown(name) }
  }

  private delimitador(): string {
    const token = this.tomar()
    return token[0] === '\\' ? (UPRIGHT.get(token.slice(1)) ?? unknown(token.slice(1))) : token
  }

  private matriz(): MathNode {
    const name = this.crudo()
    if (!ENVIRONMENTS.has(name)) unknown(`begin{${name}}`)
    // The entry is split into its characters, the first opening and the second closing. Whichever
    // is lacking becomes `.`, so no delimiter is drawn on that side.
    const [open = '.', close = '.'] = ENVIRONMENTS.get(name) ?? ''
    const f: MathNode[][] = []
    while (this.ver() && !this.es('\\end')) {
      const cells: MathNode[] = []
      do cells.push(this.fila('&', '\\\\', '\\end'))
      while (this.es('&'))
      // The loop then looks for `\end` again, so a `\\` after the last row adds no empty one.
      this.es('\\\\')
      f.push(cells)
    }
    this.crudo()
    return { kind: 'par', open, close, h: { kind: 'mat', f, flush: name === 'cases' } }
  }
}

const SIGNS = [
  ['var', GREEK],
  ['num', UPRIGHT],
  ['op', OPERATORS],
  ['big', BIG_OPERATORS],
] as const

function unknown(name: string): string {
  unknownCommands.add(name)
  return name
}

function colorNamed(name: string): string {
  // A value with `#` is passed on unchecked. A name that is no role, or whose entry is not a
  // string, ends up as gold.
  const color = name.startsWith('#') ? name : VIDEO_COLORS[name as keyof typeof VIDEO_COLORS]
  return typeof color === 'string' ? color : VIDEO_COLORS.oro
}

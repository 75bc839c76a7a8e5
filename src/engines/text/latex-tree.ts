/*
 * Turns LaTeX into a tree of formula items in three steps. The text is first cut into tokens, then
 * one pass records for each opener the index of its closer, and last a recursive reader walks the
 * tokens with one shared cursor. The reader relies on the closers being known in advance: a group
 * is read as a range that ends at its closer. Scripts and marks stand after their operand, so they
 * take the last finished item off the list being built and wrap it. Content of name commands that
 * is no plain name is read again from the start as a formula of its own.
 */
import { eachFunction, spellingsOf } from '../functions.ts'
import { FormulaError } from '../tree/formula-error.ts'
import { greekNames } from '../tree/names.ts'
import { readBraceGroup } from './brackets.ts'

/** What a formula field's LaTeX says, with its short forms (\frac78, x^23) taken apart as they are drawn. */
export type Formula = FormulaItem[]

/**
 * For words, `upright` has three states: true for set names and unknown commands, false for Greek
 * letters, constants and function commands, and absent for letters simply typed. `isOwn` marks a
 * number with a digit that came from a name command, and `from` is the command that a sign was
 * written with.
 */
export type FormulaItem =
  | { kind: 'number'; text: string; isOwn?: boolean }
  /** Letters typed one after the other, or a name that was set as one (`upright`). */
  | { kind: 'word'; text: string; upright?: boolean; isScript?: true }
  | { kind: 'sign'; text: string; from?: string }
  | { kind: 'blank' }
  /** A text in words, not a name. */
  | { kind: 'quote'; text: string }
  | { kind: 'fence'; open: string; close: string; inside: Formula }
  | { kind: 'fraction'; top: Formula; bottom: Formula }
  | { kind: 'root'; inside: Formula; index?: Formula }
  | { kind: 'binomial'; top: Formula; bottom: Formula }
  | { kind: 'accent'; name: string; inside: Formula }
  | { kind: 'matrix'; bars: '' | '|' | '‖'; rows: Formula[][] }
  | { kind: 'system'; rows: Formula[] }
  | { kind: 'power'; base: FormulaItem; exponent: Formula }
  | { kind: 'subscript'; base: FormulaItem; sub: Formula }
  /** Factorials, primes, degrees and per cent, as many as follow their operand. */
  | { kind: 'mark'; base: FormulaItem; text: string }

/**
 * Each call makes a new reader, with its own tokens, cursor and nesting count. Throws FormulaError
 * when the nesting is too deep or a placeholder is empty.
 */
export function readFormula(latex: string): Formula {
  return new LatexReader(latex).whole()
}

interface Token {
  /** A command's name, a character, or the raw inside of a text command. */
  text: string
  /**
   * 'text' and 'name' hold a whole brace group as one unparsed token, so brackets inside them take
   * no part in the pairing.
   */
  kind: 'command' | 'char' | 'text' | 'name'
  /** A blank stands before it. */
  apart?: boolean
}

/** Of each entry, the sign and the names that it has. */
const named = (table: string): Record<string, string> =>
  Object.fromEntries(
    table.split(', ').flatMap((entry) => {
      // The first word is the sign and the rest are its names: '<= le leq leqslant' makes three
      // keys with the value '<='.
      const [sign, ...names] = entry.split(' ')
      return names.map((name) => [name, sign!])
    }),
  )

const SIGNS = named(
  '* cdot times ast bullet, / div, ± pm, ∓ mp, : colon, | mid vert, <= le leq leqslant, >= ge geq geqslant, ' +
    '< lt, > gt, ≠ ne neq, ≈ approx, ≡ equiv, ∼ sim, ≅ cong, ∝ propto, ≪ ll, ≫ gg, ' +
    ':= coloneqq coloneq colonequals Coloneqq, → to rightarrow longrightarrow, ← gets leftarrow longleftarrow, ' +
    '⇒ Rightarrow implies, ⇔ Leftrightarrow iff, ↔ leftrightarrow, ↦ mapsto, ∈ in, ∉ notin, ⊂ subset, ' +
    '⊆ subseteq, ⊃ supset, ⊇ supseteq, ∪ cup, ∩ cap, ∖ setminus, ∀ forall, ∃ exists, ∄ nexists, ¬ neg lnot, ' +
    '∧ land wedge, ∨ lor vee, ⊻ veebar, ⊕ oplus, ∴ therefore, ⊤ top, ⊥ bot, ∠ angle, … ldots cdots dots, ' +
    '⋮ vdots, ⋱ ddots, ∫ int, ∬ iint, ∭ iiint, ∮ oint, ∑ sum, ∏ prod, ∂ partial, ∅ varnothing emptyset, ' +
    'ℏ hbar, ℓ ell, ℘ wp, € euro, £ pounds, ¥ yen',
)

/** A formula with its signs for their commands: ¬ p → q. What is no sign stays. */
export const withSigns = (latex: string): string =>
  latex.replace(/\\([a-zA-Z]+)/g, (command, name) => SIGNS[name] ?? command)

/** The same signs typed as characters. `withoutLookAlikes` is for whole lines: here ≠ must stay one sign. */
const CHARS = named('* · × ⋅ ∙ ∗, / ÷, - − –, <= ≤, >= ≥, | ∣')

/**
 * Command keys carry a backslash, which keeps \% and a typed % apart from plain command names;
 * `mark` builds its key the same way. A double prime becomes two single ones, so x″ and x'' give
 * the same text.
 */
const MARKS = new Map(
  Object.entries({
    ...{ "'": "'", '′': "'", '″': "''", '!': '!', '%': '%', '°': '°' },
    ...{ '\\prime': "'", '\\doubleprime': "''", '\\%': '%', '\\degree': '°', '\\circ': '°' },
  }),
)

/**
 * The last two pairs have the same sign at both ends.
 */
const OPENERS: Record<string, string> = {
  ...{ '(': ')', '[': ']', '{': '}', '⌊': '⌋', '⌈': '⌉', '⟨': '⟩', '❘': '❘', '❙': '❙' },
}

/** Delimiters by command; the left and right bars that cannot be told apart otherwise have signs of their own. */
const DELIMITERS: Record<string, string> = {
  ...{ lparen: '(', rparen: ')', lbrack: '[', rbrack: ']', '{': '{', '}': '}', lbrace: '{', rbrace: '}' },
  ...{ lfloor: '⌊', rfloor: '⌋', lceil: '⌈', rceil: '⌉', langle: '⟨', rangle: '⟩', vert: '|', mid: '|' },
  ...{ lvert: '|', rvert: '|', Vert: '‖', '|': '‖', lVert: '‖', rVert: '‖' },
}

const TEXT_COMMANDS = new Set('text textrm textit textbf textup textsf texttt textnormal mbox'.split(' '))
const NAME_COMMANDS = new Set(
  'operatorname mathrm mathit mathsf mathbf mathtt mathnormal boldsymbol bm'.split(' '),
)
const ACCENTS = new Set(
  'overline bar vec overrightarrow hat widehat dot ddot tilde widetilde underline'.split(' '),
)
const SPACES = new Set([...',;: >', ...'quad qquad enspace thinspace medspace thickspace space'.split(' ')])
/**
 * Commands that change only the look. They produce no item and what follows is read as usual, so
 * \boxed{x} is simply the group {x}.
 */
const IDLE = new Set(
  (
    '! displaystyle textstyle scriptstyle scriptscriptstyle limits nolimits mathstrut strut nobreak allowbreak ' +
    'big Big bigg Bigg bigl Bigl biggl Biggl bigr Bigr biggr Biggr bigm Bigm middle boxed'
  ).split(' '),
)
/** Words of LaTeX that name themselves: functions, and letters without another spelling. */
const FUNCTION_WORDS = new Set([
  ...[...eachFunction('latex').keys()].flatMap(spellingsOf),
  ...'arg sh ch th lg lb det gcd lcm dim ker lim sup inf Pr Re Im'.split(' '),
])
const GREEK = new Set([...greekNames.values()])
const VARIANTS = named(
  'phi varphi, theta vartheta, epsilon varepsilon, rho varrho, varpi varpi, varsigma varsigma',
)
const BLACKBOARD: Record<string, string> = { N: 'ℕ', Z: 'ℤ', Q: 'ℚ', R: 'ℝ', C: 'ℂ', P: 'ℙ' }
/**
 * Limits how deep `range` may call itself within one reader.
 */
const MOST_NESTED = 150

class LatexReader {
  private readonly tokens: Token[]
  /** For each token that opens something, the index of the one that closes it. */
  private readonly closing: Map<number, number>
  /**
   * Index of the next unread token, shared by the reading methods. Each of them must leave it
   * behind what it took, or the loop in `range` would read the same token again.
   */
  private at = 0
  private depth = 0

  constructor(latex: string) {
    this.tokens = tokenize(latex)
    this.closing = pairs(this.tokens)
  }

  whole(): Formula {
    return this.range(this.tokens.length)
  }

  /** Reads from the current token up to `end`, which is passed over when it closes something. */
  private range(end: number): Formula {
    // The outermost range counts as the first, so 150 nested ranges pass and the next one throws.
    // The count is not lowered after a throw, since the reader is given up then.
    if (++this.depth > MOST_NESTED)
      throw new FormulaError('La fórmula tiene demasiadas partes, unas dentro de otras.')
    const items: Formula = []
    while (this.at < end) {
      const script = this.tokens[this.at]!
      if (script.kind === 'char' && (script.text === '^' || script.text === '_')) {
        this.at++
        // The argument is read before the base is taken off `items`. Scripts nest from left to
        // right: x_1^2 becomes a power whose base is the subscript x_1.
        const inside = this.argument(end)
        const base = operand(items)
        if (base)
          items.push(script.text === '_' ? { kind: 'subscript', base, sub: inside } : raised(base, inside))
        else items.push({ kind: 'sign', text: script.text }, ...inside)
        continue
      }
      // Marks are tried before atoms, because `atom` would turn ! or % into a plain sign that
      // takes no operand.
      const mark = this.mark()
      if (mark) {
        const base = operand(items)
        items.push(base ? marked(base, mark) : { kind: 'sign', text: mark })
      } else items.push(...this.atom(end, false))
    }
    this.depth--
    return items
  }

  /**
   * Needs an `open` that has an entry in `closing`. For a group that nobody closes, `close` can be
   * the token count or the closer of the group around it, so the cursor may end beyond the
   * caller's `end`; the loops compare with < and stop.
   */
  private between(open: number): Formula {
    const close = this.closing.get(open)!
    this.at = open + 1
    const inside = this.range(close)
    this.at = close + 1
    return inside
  }

  /**
   * Moves the cursor only when it finds a mark; otherwise returns '' and leaves the token for
   * `atom`.
   */
  private mark(): string {
    const { kind, text } = this.tokens[this.at]!
    const found = MARKS.get(kind === 'command' ? `\\${text}` : kind === 'char' ? text : '')
    if (found) this.at++
    return found ?? ''
  }

  /** What a command or script takes: a group, or the single sign that follows. */
  private argument(end: number): Formula {
    while (this.at < end && this.isSpace(this.at)) this.at++
    // Nothing is left before `end`, as in (x^): the argument is empty.
    if (this.at >= end) return []
    const { kind, text } = this.tokens[this.at]!
    if (kind === 'char' && text === '{') return this.between(this.at)
    // Typed as x^-1: the sign alone would make no exponent.
    if (
      kind === 'char' &&
      (text === '-' || text === '−') &&
      /\d/.test(this.tokens[this.at + 1]?.text ?? '')
    ) {
      // Only one digit follows the sign: x^-12 has the exponent -1, and the 2 is read after it as
      // a separate item.
      this.at++
      return [{ kind: 'sign', text: '-' }, ...this.atom(end, true)]
    }
    // Lets x^\circ and x^\prime have a mark as their exponent, which `raised` then turns into a
    // mark on the base.
    const mark = this.mark()
    return mark ? [{ kind: 'sign', text: mark }] : this.atom(end, true)
  }

  private isSpace(index: number) {
    const token = this.tokens[index]!
    return token.kind === 'command' && (SPACES.has(token.text) || IDLE.has(token.text))
  }

  /** The construct that starts here; `single` when only one digit or letter may be taken. */
  private atom(end: number, single: boolean): Formula {
    // The cursor moves on at once, but `closing` and the readers of numbers, words and bars need
    // the index of the first token.
    const open = this.at
    const { kind, text } = this.tokens[this.at++]!
    if (kind === 'text' || kind === 'name') return this.named(kind, text)
    if (kind === 'command') return this.command(text, end, open)
    if (text === '{') return this.between(open)
    // A closer or separator that belongs to nothing is dropped.
    if (text === '}' || text === '&') return []
    if (text === '~') return [{ kind: 'blank' }]
    // A lone point gives an empty number and falls through to the end, where it becomes a sign.
    if (/[\d.]/.test(text)) {
      const number = this.number(open, end, single)
      // `number` looks at the text of tokens and not their kind, so 1\mathrm{2} is read as 12 and
      // marked here.
      const isOwn = this.tokens.slice(open, this.at).some((token) => token.kind === 'name')
      if (number) return [{ kind: 'number', text: number, ...(isOwn && { isOwn }) }]
    }
    if (/[A-Za-z]/.test(text)) {
      const word = single ? text : this.letters(open, end)
      // Results write Euler's number apart, 2 e - 3: it is no power of ten.
      return [
        word === 'e' && this.tokens[open]!.apart
          ? { kind: 'word', text: word, upright: false }
          : { kind: 'word', text: word },
      ]
    }
    if (greekNames.has(text)) return [{ kind: 'word', text: greekNames.get(text)!, upright: false }]
    if (text === '∞') return [{ kind: 'word', text: 'Infinity' }]
    if (text === '∇') return this.command('nabla', end, open)
    if (text === '|') return this.bars(open, end, '|')
    // Only paired brackets have an entry; a lone ( falls through and stays a sign.
    if (this.closing.has(open)) {
      return [{ kind: 'fence', open: text, close: OPENERS[text]!, inside: this.between(open) }]
    }
    return [{ kind: 'sign', text: CHARS[text] ?? text }]
  }

  /**
   * Returns '' when there is no digit. A separator counts only if a digit follows: 1. gives 1 and
   * leaves the point unread, while .5 is taken whole.
   */
  private number(start: number, end: number, single: boolean): string {
    let text = ''
    let i = start
    const digits = () => {
      while (i < end && /^\d$/.test(this.tokens[i]!.text)) text += this.tokens[i++]!.text
    }
    if (single) return /\d/.test(this.tokens[start]!.text) ? this.tokens[start]!.text : ''
    digits()
    // 1{,}5 is how LaTeX writes a decimal comma.
    const comma = text && [0, 1, 2].map((k) => this.tokens[i + k]?.text).join('') === '{,}' ? 3 : 0
    const point = this.tokens[i]?.text === '.' ? 1 : comma
    if (point && i + point < end && /^\d$/.test(this.tokens[i + point]!.text)) {
      text += '.'
      i += point
      digits()
    }
    // For a lone point `i` is still `start`; without the maximum the cursor would step back onto
    // it and the loop would not end.
    this.at = Math.max(i, start + 1)
    return text
  }

  /**
   * Takes letters and then digits, so x12y is the word x12 followed by a separate y. The first
   * token is taken unchecked.
   */
  private letters(start: number, end: number): string {
    let i = start + 1
    const isRun = (pattern: RegExp) =>
      i < end && this.tokens[i]!.kind === 'char' && pattern.test(this.tokens[i]!.text)
    while (isRun(/^[A-Za-z]$/)) i++
    while (isRun(/^\d$/)) i++
    this.at = i
    return this.tokens
      .slice(start, i)
      .map((token) => token.text)
      .join('')
  }

  private named(kind: 'text' | 'name', text: string): Formula {
    if (kind === 'name' && /^\s*d\s*$/.test(text)) return [this.differential('d')]
    // Removes spacing commands, inner \text… and \math… commands, braces and blanks, so
    // \operatorname{arc\,sin} gives arcsin.
    const name = text.replace(/\\[,;:! ]|\\(?:text|math)[a-z]+(?![a-z])|[{}\s]/g, '')
    // A text command counts as a name only if its raw content is a single word; \text{if x} stays
    // a quote, although its letters would join to a valid name.
    if (/^[A-Za-z][A-Za-z0-9]*$/.test(name) && (kind === 'name' || /^\s*\w+\s*$/.test(text))) {
      return [{ kind: 'word', text: name, upright: true }]
    }
    if (kind === 'text') return text.trim() ? [{ kind: 'quote', text }] : [{ kind: 'blank' }]
    // Content such as that of \mathbf{x+1} is no name and is read as a formula, whose items take
    // the place of the command.
    return readFormula(text)
  }

  /**
   * Called with the cursor already behind the command; `open` is the command's own index. The
   * order of the checks matters, because the last line takes any name left over as a word.
   */
  private command(name: string, end: number, open: number): Formula {
    if (SPACES.has(name)) return [{ kind: 'blank' }]
    if (IDLE.has(name)) return []
    if (name === 'left') return [this.fence(open)]
    if (name === 'begin') return [this.environment(open)]
    if (name === 'frac' || name === 'dfrac' || name === 'tfrac' || name === 'cfrac') {
      // Properties are evaluated in the order written, so the top is read before the bottom.
      // Unbraced arguments take one digit each: \frac78 is 7 over 8.
      return [{ kind: 'fraction', top: this.argument(end), bottom: this.argument(end) }]
    }
    if (name === 'binom' || name === 'dbinom' || name === 'tbinom') {
      return [{ kind: 'binomial', top: this.argument(end), bottom: this.argument(end) }]
    }
    if (name === 'sqrt') {
      const index = this.optional()
      const inside = this.argument(end)
      // An empty option, \sqrt[]{x}, counts as no index.
      return [index?.length ? { kind: 'root', inside, index } : { kind: 'root', inside }]
    }
    if (name === 'placeholder') {
      // The option is read only to move the cursor past it. A filled placeholder is replaced by
      // its content.
      this.optional()
      const inside = this.argument(end)
      if (inside.length) return inside
      throw new FormulaError('Completa los huecos (□) de la plantilla antes de calcular.')
    }
    if (name === 'pmod' || name === 'bmod' || name === 'mod') {
      const mod: FormulaItem = { kind: 'word', text: 'mod', upright: true }
      return name === 'bmod'
        ? [mod]
        : [mod, { kind: 'fence', open: '(', close: ')', inside: this.argument(end) }]
    }
    if (name === 'mathbb') {
      const letter = plainText(this.argument(end))
      return [{ kind: 'sign', text: letter.length === 1 ? (BLACKBOARD[letter] ?? letter) : letter }]
    }
    if (name === 'mathcal' || name === 'mathscr' || name === 'mathfrak') {
      const inside = this.argument(end)
      // A power set is no permutation.
      const letter = plainText(inside)
      if (letter === 'P') return [{ kind: 'sign', text: '℘' }]
      return letter ? [{ kind: 'word', text: letter, isScript: true }] : inside
    }
    if (
      name === 'textcolor' ||
      name === 'colorbox' ||
      name === 'htmlData' ||
      name === 'class' ||
      name === 'cssId'
    ) {
      // The first argument is a colour, class or similar setting; it has to be read so that the
      // cursor reaches the second, the content.
      this.argument(end)
      return this.argument(end)
    }
    if (ACCENTS.has(name)) return [{ kind: 'accent', name, inside: this.argument(end) }]
    if (name === 'differentialD' || name === 'capitalDifferentialD') {
      return [this.differential(name === 'differentialD' ? 'd' : 'D')]
    }
    if (name === 'exponentialE' || name === 'imaginaryI' || name === 'imaginaryJ') {
      return [{ kind: 'word', text: name === 'exponentialE' ? 'e' : 'i', upright: false }]
    }
    if (name === 'infty') return [{ kind: 'word', text: 'Infinity' }]
    if (name === 'Vert' || name === '|') return this.bars(open, end, '‖')
    // Reached for openers like \lfloor or \{ that found their partner; unpaired ones become plain
    // signs below.
    if (this.closing.has(open)) {
      const delimiter = DELIMITERS[name]!
      const close = OPENERS[delimiter] ?? delimiter
      return [{ kind: 'fence', open: delimiter, close, inside: this.between(open) }]
    }
    // Object.hasOwn keeps a command like \constructor from matching what plain objects inherit.
    // \mid and \vert stand in both tables; with SIGNS asked first, they keep their command in
    // `from`.
    if (Object.hasOwn(SIGNS, name)) return [{ kind: 'sign', text: SIGNS[name]!, from: name }]
    if (Object.hasOwn(DELIMITERS, name)) return [{ kind: 'sign', text: DELIMITERS[name]! }]
    if (Object.hasOwn(VARIANTS, name)) return [{ kind: 'word', text: VARIANTS[name]!, upright: false }]
    if (GREEK.has(name)) return [{ kind: 'word', text: name, upright: false }]
    if (name.length === 1 && !/[A-Za-z]/.test(name)) return [{ kind: 'sign', text: name }]
    // \sin gives a word with `upright` false, an unknown command one with `upright` true.
    return [{ kind: 'word', text: name, upright: !FUNCTION_WORDS.has(name) }]
  }

  /** The d of dx is set upright: it belongs to the letter that follows. */
  private differential(letter: string): FormulaItem {
    const next = this.tokens[this.at]
    // The letters that follow go into the same word, so \mathrm{d}x becomes dx; with none behind
    // it, the letter stands alone.
    const joins = next?.kind === 'char' && /[A-Za-z]/.test(next.text)
    return { kind: 'word', text: joins ? letter + this.letters(this.at, this.tokens.length) : letter }
  }

  /** The bracketed option of a command, \sqrt[3]{8}. */
  private optional(): Formula | undefined {
    // The cursor stays where it is when no paired [ stands here.
    const open = this.at
    const close = this.tokens[open]?.text === '[' ? this.closing.get(open) : undefined
    return close === undefined ? undefined : this.between(open)
  }

  /**
   * The delimiters are the tokens after \left and \right. In \left( x \right) the tokens run from
   * 0 to 4: the inside is read from 2 up to 3, and the cursor ends at 5. A point or a missing
   * delimiter gives ''.
   */
  private fence(open: number): FormulaItem {
    const right = this.closing.get(open)!
    const delimiter = (index: number) => {
      const token = this.tokens[index]
      return !token || token.text === '.'
        ? ''
        : token.kind === 'char'
          ? token.text
          : Object.hasOwn(DELIMITERS, token.text)
            ? DELIMITERS[token.text]!
            : ''
    }
    this.at = open + 2
    const inside = this.range(right)
    this.at = right + 2
    return { kind: 'fence', open: delimiter(open + 1), close: delimiter(right + 1), inside }
  }

  /** Bars look alike at both ends: one opens where an operand may start and another bar follows. */
  private bars(open: number, end: number, bar: '|' | '‖'): Formula {
    const isBar = (i: number) => {
      const { kind, text } = this.tokens[i]!
      return bar === '|'
        ? kind === 'char' && text === '|'
        : kind === 'command' && (text === 'Vert' || text === '|')
    }
    // Looks ahead without moving the cursor. In ||x|+1| the second bar comes before any operand
    // and raises `nested` to 1, the bar after x lowers it to 0, and the last one, after the 1, is
    // the partner.
    let close = -1
    let nested = 0
    let afterOperand = false
    for (let i = open + 1; i < end && close < 0; i++) {
      if (isBar(i)) {
        if (!afterOperand) nested++
        else if (nested) nested--
        else close = i
        // A bar keeps the state: after an inner opening bar an operand is still awaited, after an
        // inner closing bar one has just ended.
        afterOperand = close < 0 && afterOperand
        continue
      }
      const { kind, text } = this.tokens[i]!
      if (this.closing.has(i)) {
        // A whole group counts as one operand, and bars inside it are not looked at. For \left the
        // jump goes one further, over the delimiter behind \right.
        i = this.closing.get(i)! + (text === 'left' ? 1 : 0)
        afterOperand = true
      } else if (!this.isSpace(i)) {
        // A command leaves an operand awaited only if it is in SIGNS, like \cdot. Spaces change
        // nothing.
        afterOperand = kind === 'command' ? !Object.hasOwn(SIGNS, text) : !/[-+*/^_=<>,:−·×÷]/.test(text)
      }
    }
    // Without a partner the bar is a sign, and reading goes on right behind it.
    if (close < 0) return [{ kind: 'sign', text: bar }]
    this.at = open + 1
    const inside = this.range(close)
    this.at = close + 1
    return [{ kind: 'fence', open: bar, close: bar, inside }]
  }

  private environment(open: number): FormulaItem {
    const close = this.closing.get(open)!
    const name = this.environmentName(open)
    // Jumps over the braces with the environment's name; an array has its column setting skipped
    // next.
    this.at = (this.closing.get(open + 1) ?? open) + 1
    if (name === 'array') this.at = (this.closing.get(this.at) ?? this.at) + 1
    const rows: Formula[][] = [[]]
    while (this.at < close) {
      let cellEnd = this.at
      while (cellEnd < close && !this.isSeparator(cellEnd))
        cellEnd = (this.closing.get(cellEnd) ?? cellEnd) + 1
      // A nested group without a closer can carry the jump beyond this environment's end.
      cellEnd = Math.min(cellEnd, close)
      rows.at(-1)!.push(this.range(cellEnd))
      // A command as separator is \\ or \cr and starts a new row; & only starts the next cell.
      if (cellEnd < close && this.tokens[cellEnd]!.kind === 'command') rows.push([])
      this.at = cellEnd + 1
    }
    this.at = (this.closing.get(close + 1) ?? close) + 1
    // A \\ after the last row leaves an empty row, which is dropped here.
    const filled = rows.filter((row) => row.some((cell) => cell.length))
    const bars = name.startsWith('v') ? '|' : name.startsWith('V') ? '‖' : ''
    return /matrix|array/.test(name)
      ? { kind: 'matrix', bars, rows: filled }
      : { kind: 'system', rows: filled.map((cells) => cells.flat()) }
  }

  private environmentName(begin: number): string {
    const close = this.closing.get(begin + 1) ?? begin
    return this.tokens
      .slice(begin + 2, close)
      .map((token) => token.text)
      .join('')
  }

  private isSeparator(index: number) {
    const { kind, text } = this.tokens[index]!
    // The tokenizer has already taken off the leading backslash, so \\ arrives as a single one.
    return kind === 'char' ? text === '&' : kind === 'command' && (text === '\\' || text === 'cr')
  }
}

/** The formulas of which a part is made. */
export function formulasIn(item: FormulaItem): Formula[] {
  switch (item.kind) {
    case 'fence':
    case 'accent':
      return [item.inside]
    case 'fraction':
    case 'binomial':
      return [item.top, item.bottom]
    case 'root':
      return item.index ? [item.inside, item.index] : [item.inside]
    case 'matrix':
      return item.rows.flat()
    case 'system':
      return item.rows
    case 'power':
      // The base is a single item, wrapped here so that callers get formulas throughout.
      return [[item.base], item.exponent]
    case 'subscript':
      return [[item.base], item.sub]
    case 'mark':
      return [[item.base]]
    default:
      return []
  }
}

/** The letters and digits of a formula that is nothing but a name or number, else ''. */
export function plainText(formula: Formula): string {
  // The null character stands for any item that is neither word nor number; one such item makes
  // the whole result ''.
  const texts = formula.map((item) => (item.kind === 'word' || item.kind === 'number' ? item.text : '\0'))
  return texts.includes('\0') ? '' : texts.join('')
}

function tokenize(latex: string): Token[] {
  const tokens: Token[] = []
  // No step in the loop head: both branches advance `i` by the length of what they read.
  for (let i = 0; i < latex.length; ) {
    const rest =
      latex[i] === '\\' ? (/^\\([A-Za-z]+\*?|[\s\S])/.exec(latex.slice(i, i + 40)) ?? undefined) : undefined
    if (rest) {
      const command = rest[1]!.replace(/(?<=.)\*$/, '') // \* is a product
      i += rest[0].length
      const isText = TEXT_COMMANDS.has(command)
      // The group's raw text goes into one token, and reading continues at the index returned with
      // it. Without a group the name stays a command.
      const group = isText || NAME_COMMANDS.has(command) ? readBraceGroup(latex, i) : null
      if (group) tokens.push({ kind: isText ? 'text' : 'name', text: group[0] })
      else tokens.push({ kind: 'command', text: command })
      if (group) i = group[1]
    } else {
      // Reads whole code points, so a character made of two UTF-16 units stays one token.
      const char = String.fromCodePoint(latex.codePointAt(i)!)
      // White space makes no token of its own; it survives only as `apart` on the character behind
      // it.
      if (!/\s/.test(char)) tokens.push({ kind: 'char', text: char, apart: /\s/.test(latex[i - 1] ?? '') })
      i += char.length
    }
  }
  return tokens
}

/** Finds what closes what in one pass; brackets pair only within the same group. */
function pairs(tokens: Token[]): Map<number, number> {
  const found = new Map<number, number>()
  // A stack of openers that still wait. '}group' for { and '\\}' for \{ differ, so a set brace
  // cannot close a group.
  const open: { index: number; closer: string }[] = []
  const isGroup = (closer: string) => closer === '}group' || closer === 'right' || closer === 'end'
  // A group that nobody closes ends with the one around it.
  const endGroups = (left: typeof open, index: number) => {
    for (const group of left) if (isGroup(group.closer)) found.set(group.index, index)
  }
  const close = (closer: string, index: number) => {
    let i = open.length - 1
    // A bracket left open inside a group stays unpaired; a bracket never closes across a group's edge.
    while (i >= 0 && open[i]!.closer !== closer && (isGroup(closer) || !isGroup(open[i]!.closer))) i--
    if (i < 0 || open[i]!.closer !== closer) return
    found.set(open[i]!.index, index)
    // Everything opened after the match leaves the stack too. In {(a} the } at 3 closes the { at
    // 0, the ( gets no entry and will be read as a sign; an inner group left open would end at 3
    // as well.
    endGroups(open.splice(i).slice(1), index)
  }
  for (let i = 0; i < tokens.length; i++) {
    const { kind, text } = tokens[i]!
    if (kind === 'text' || kind === 'name') continue
    if (kind === 'char') {
      if (text === '{') open.push({ index: i, closer: '}group' })
      else if (text === '}') close('}group', i)
      else if (text === '(' || text === '[') open.push({ index: i, closer: OPENERS[text]! })
      else if (text === ')' || text === ']') close(text, i)
    } else if (text === 'left' || text === 'right') {
      if (text === 'left') open.push({ index: i, closer: 'right' })
      else close('right', i)
      // Skips the delimiter after \left or \right, which would otherwise be paired as a bracket by
      // itself.
      i++
    } else if (text === 'begin') open.push({ index: i, closer: 'end' })
    else if (text === 'end') close('end', i)
    else if (/^(?:\{|lbrace|lfloor|lceil|langle|lparen|lbrack|lvert|lVert)$/.test(text)) {
      // The closer's name comes from the opener's: lfloor waits for rfloor.
      open.push({ index: i, closer: text === '{' ? '\\}' : `r${text.slice(1)}` })
    } else if (text === '}') close('\\}', i)
    else if (/^r(?:brace|floor|ceil|angle|paren|brack|vert|Vert)$/.test(text)) close(text, i)
  }
  // Groups still open end behind the last token; brackets still open stay unpaired.
  endGroups(open, tokens.length)
  return found
}

/**
 * Removes the operand from the caller's list, which must put it back wrapped. Blanks before a
 * script or mark are dropped even if no operand is found. Signs cannot be operands, except the
 * four here, so that \sum_{i=1} gets its subscript.
 */
function operand(items: Formula): FormulaItem | undefined {
  while (items.at(-1)?.kind === 'blank') items.pop()
  const last = items.at(-1)
  return last && (last.kind !== 'sign' || /[∫∑∏∂]/.test(last.text)) ? items.pop() : undefined
}

/** Primes and degrees are set as exponents. */
function raised(base: FormulaItem, exponent: Formula): FormulaItem {
  // An exponent made only of primes and degrees joins to their text, so x^{\prime\prime} becomes x
  // with the mark ''. Any other item adds a null character and keeps the power, as does an empty
  // exponent.
  const marks = exponent
    .map((item) => (item.kind === 'sign' && /^['°]+$/.test(item.text) ? item.text : '\0'))
    .join('')
  return marks && !marks.includes('\0') ? marked(base, marks) : { kind: 'power', base, exponent }
}

/**
 * Marks in a row collect in one item: n!! has the text !!. After a degree sign a new mark is
 * wrapped around the old one, so 30°' keeps the degree and the prime apart.
 */
function marked(base: FormulaItem, text: string): FormulaItem {
  return base.kind === 'mark' && base.text !== '°'
    ? { ...base, text: base.text + text }
    : { kind: 'mark', base, text }
}

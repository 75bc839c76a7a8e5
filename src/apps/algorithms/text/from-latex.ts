/*
 * Turns the LaTeX of an edited formula into one line of the algorithm language, then finds the
 * sides of an assignment and the names in it. Calculus is refused first; then quoted texts and
 * names with unusual letters are wrapped so that the formula reader takes each as one item.
 * `written` walks the resulting tree and asks `textOf` for each item, which calls `written` again
 * for nested formulas. Braces and backslashes inside texts travel as private-use characters and
 * are put back only after the walk.
 */
import { type Formula, type FormulaItem, plainText, readFormula } from '../../../engines/text/latex-tree.ts'
import { calculusInLatex } from '../../../engines/text/wording.ts'
import { withGreekSigns } from '../../../engines/tree/names.ts'
import { fail } from '../language/errors.ts'
import { NAME, WORD_OPERATORS } from '../language/names.ts'
import { equalsToComparison, outsideQuotes, splitAssignment } from '../language/scanning.ts'
import { SET_SIGNS } from '../language/set-notation.ts'
import type { FieldRole } from '../program/blocks.ts'

export interface FieldText {
  /** The whole text, as a field stores it. */
  txt: string
  /** Of an assignment, its two sides; else `expr` is the whole text. */
  target?: string
  expr: string
  /**
   * Distinct names outside quotes, in order of first appearance, without the word operators.
   */
  names: string[]
}

/** The text of a field that was edited as a formula. Throws a Spanish sentence for what has no reading. */
export function latexToAlgorithmText(latex: string, role: FieldRole = 'linea'): FieldText {
  // A condition is not split as an assignment: there `x = 2` compares, so its equals sign is
  // rewritten before names and sides are sought.
  const cond = role === 'cond'
  const plain = toText(latex)
  const txt = cond ? equalsToComparison(plain) : plain
  const used = outsideQuotes(txt).match(new RegExp(NAME, 'g')) ?? []
  const assignment = cond ? null : splitAssignment(txt)
  return {
    txt,
    ...(assignment && { target: assignment.target }),
    expr: assignment?.expr ?? txt,
    names: [...new Set(used)].filter((name) => !WORD_OPERATORS.has(name)),
  }
}

/**
 * Order matters: the longer `\textquotedblleft` goes before `\textquotedbl`, its prefix. A bare
 * `~` becomes a blank before `\textasciitilde` yields a real tilde, and backslashes come last so
 * that they start no new escape.
 */
const TEXT_ESCAPES: [RegExp, string][] = [
  [/\\textbraceleft ?|\\left\\lbrace ?|\\lbrace ?|\\\{/g, '{'],
  [/\\textbraceright ?|\\right\\rbrace ?|\\rbrace ?|\\\}/g, '}'],
  [/\\textasciicircum(?:\{\}| )?/g, '^'],
  [/\\textquotedblleft ?|``/g, '“'],
  [/\\textquotedblright ?|''/g, '”'],
  [/\\textquotedbl ?/g, '"'],
  [/\\textquoteleft ?/g, '‘'],
  [/\\textquoteright ?/g, '’'],
  [/\\([$&#_%])/g, '$1'],
  [/\\q?quad ?|\\[ ,;:!]|~/g, ' '],
  [/\\textasciitilde(?:\{\}| )?/g, '~'],
  [/\\textbackslash(?:\{\}| )?/g, '\\'],
]

/** What text-mode LaTeX says, without the quotes around it. */
function unescapeLatexText(latex: string): string {
  const text = TEXT_ESCAPES.reduce((all, [pattern, sign]) => all.replace(pattern, sign), latex)
  // Only a pair of quotes is cut off, one at each end; a single quote sign alone stays.
  return /^["“”'‘’«].*["“”'‘’»]$/s.test(text) ? text.slice(1, -1) : text
}

/** Texts, typed or set as such, and names that are more than plain letters and digits, as año is. */
const SET_AS_ONE =
  /(_\{?)?\\text(?:rm|normal)?\s*\{((?:\\.|[^{}\\]|\{(?:\\.|[^{}\\])*\})*)\}|("[^"]*"|“[^”]*”|«[^»]*»)|\\(?:mathrm|mathit|operatorname)\{((?:[^{}]|\{\\circ\})*)\}|(?<![\\A-Za-z])([A-Za-z]*[À-ÖØ-öø-ɏ][A-Za-z\dÀ-ÖØ-öø-ɏ]*)/g
/** Stands before the names among the texts. */
const NAME_MARK = '\u0001'
/** In a text they are no LaTeX. */
const hide = (text: string) => text.replace(/[{}\\]/g, (sign) => HIDDEN[SHOWN.indexOf(sign)]!)
const show = (text: string) => text.replace(/[\ue000-\ue002]/g, (sign) => SHOWN[HIDDEN.indexOf(sign)]!)
/**
 * Paired by position, so both strings must keep the same order. The two helpers above read them
 * only when called, after this line has run.
 */
const [SHOWN, HIDDEN] = ['{}\\', '\ue000\ue001\ue002']

function toText(latex: string): string {
  const calculus = calculusInLatex(latex)
  if (calculus) fail(calculus)
  const source = latex.replace(SET_AS_ONE, (whole, sub, text, quoted, set, typed) => {
    // A text in a subscript, as in `x_{\text{max}}`, is left for the formula reader, since it
    // belongs to the name before it.
    if (sub) return whole
    const name = set ?? typed
    // Double quotes within the text become ”, so that the outer pair remains its only delimiter.
    if (name === undefined) return `\\text{"${hide(unescapeLatexText(text ?? quoted).replaceAll('"', '”'))}"}`
    const plain = name
      .replace(/\\Omega ?/, 'Ω')
      .replace(/\\mu ?/, 'µ')
      .replace(/\^\{\\circ\}/, '°')
      .replaceAll('\\_', '_')
    // `año` and `x_max` need the mark, while `sin` is plain letters and goes on as it came.
    const isOther = /^[\p{L}\d_°]+$/u.test(plain) && !/^[A-Za-z\d]+$/.test(plain)
    return isOther ? `\\text{${NAME_MARK}${plain}}` : whole
  })
  return show(written(readFormula(source)))
}

/** A formula as the line that somebody could have typed. */
function written(formula: Formula): string {
  let line = ''
  formula.forEach((item, at) => {
    const before = formula[at - 1]
    const after = formula.slice(at + 1).find(({ kind }) => kind !== 'blank')
    // ΔT is one name.
    const isDifference = /(?<!\p{L})Delta$/u.test(line) && /^(?:word|power|subscript)$/.test(item.kind)
    if (isDifference) line = line.replace(/Delta$/, 'Δ')
    const plain = textOf(item, before, after)
    const text = isDifference ? withGreekSigns(plain) : plain
    // 2 and x may join as `2x`, but e alone stays apart: `2 e - 1` without the blank could be read
    // as the number 2e-1.
    const isCoefficient = before?.kind === 'number' && /^(?!e$)\p{L}/u.test(text)
    // Two names are no longer one.
    const isGlued =
      /[\p{L}\d′]$/u.test(line) && /^[\p{L}\d]/u.test(text) && !isCoefficient && text !== 'Ω' && !isDifference
    line += /\s$/.test(line) ? text.trimStart() : isGlued ? ` ${text}` : text
  })
  return line.trim()
}

/** 2½ is one number. */
const isMixed = (whole: FormulaItem | undefined, part: FormulaItem | undefined) =>
  whole?.kind === 'number' &&
  part?.kind === 'fraction' &&
  Number(plainText(part.top)) < Number(plainText(part.bottom))

function textOf(item: FormulaItem, before?: FormulaItem, after?: FormulaItem): string {
  switch (item.kind) {
    case 'number':
      // A 2 directly before one half opens a bracket here that the fraction closes: `(2+1/2)`.
      // With 3/2 after it, the number stays as it is.
      return isMixed(item, after) ? `(${item.text}+` : item.text
    case 'word':
      if (/^(?:mod|div|and|or|xor|not)$/.test(item.text)) return ` ${item.text} `
      // After a number or one of the prefixes k, M and G it is the unit, so `5\,k\Omega` gives `5
      // kΩ`; elsewhere it remains a name.
      if (item.text === 'Omega' && /^(?:\d.*|[kMG])$/.test(before ? plainText([before]) : '')) return 'Ω'
      return WORDS.get(item.text) ?? item.text
    case 'sign':
      return SIGNS.get(item.text) ?? item.text
    case 'blank':
      return ' '
    case 'quote':
      return item.text.startsWith(NAME_MARK) ? item.text.slice(1) : item.text
    case 'fence': {
      const name = FENCES[item.open]
      return name ? `${name}(${written(item.inside)})` : `${item.open}${written(item.inside)}${item.close}`
    }
    case 'fraction': {
      const text = `${held(item.top)}/${held(item.bottom)}`
      if (isMixed(before, item)) return `${text})`
      // The star keeps what follows out of the denominator: one half before `kg` must not turn
      // into 1 over 2 kg.
      return after && after.kind !== 'sign' && after.kind !== 'mark' ? `${text}*` : text
    }
    case 'root': {
      // A root without an index is a square root. Index 3 gives `cbrt`, and another index n gives
      // `nthRoot(…, n)`.
      const index = item.index ? plainText(item.index) || written(item.index) : '2'
      const name = { 2: 'sqrt', 3: 'cbrt' }[index]
      return name ? `${name}(${written(item.inside)})` : `nthRoot(${written(item.inside)}, ${index})`
    }
    case 'binomial':
      return `nCr(${written(item.top)}, ${written(item.bottom)})`
    case 'accent':
      return written(item.inside)
    case 'matrix': {
      const rows = item.rows.map((row) => `[${row.map(written).join(', ')}]`)
      return item.bars ? `det([${rows.join(', ')}])` : `[${rows.join(', ')}]`
    }
    case 'system':
      return item.rows.map(written).join(', ')
    case 'power':
      return `${textOf(item.base, before)}^${held(item.exponent)}`
    case 'subscript':
      return indexed(textOf(item.base, before), item.sub)
    case 'mark':
      // The blank makes `20 °C` a temperature, whereas `30°` keeps its sign attached.
      if (item.text === '°' && after?.kind === 'word' && /^[CF]$/.test(after.text))
        return `${textOf(item.base, before)} °`
      return textOf(item.base, before) + item.text.replaceAll("'", '′')
  }
}

/** In brackets, unless it is a number or a name. */
const held = (formula: Formula) => {
  const text = written(formula)
  // So `x^2` and `1/n` stay bare, but an exponent n+1 becomes `(n+1)`; a call such as f(1) is
  // bracketed too.
  return /^[\d.]+$/.test(text) || (formula.length === 1 && formula[0]!.kind === 'word') ? text : `(${text})`
}

/**
 * The cases go from special to general: a base gives `log_2`, a subscript with a comma turns into
 * arguments, and letters or digits extend the name. The rest, such as `v_{i+1}`, is refused with a
 * hint to write `v[i+1]`.
 */
function indexed(name: string, sub: Formula): string {
  const text = written(sub)
  if (/^(?:log|lg)$/.test(name)) return `log_${held(sub)}`
  if (/^[CVP]R?$/.test(name) && text.includes(',')) return `${name}(${text})`
  if (/^[\p{L}\d]+$/u.test(text)) return `${name}_${text}`
  return fail(
    `Un subíndice solo puede ser parte del nombre (x_1, x_max). Para el elemento ${text} usa ${name}[${text}].`,
  )
}

const FENCES: Record<string, string> = { '|': 'abs', '‖': 'norm', '⌊': 'floor', '⌈': 'ceil' }

/**
 * The first group keeps its signs and only gains blanks around them; the second is replaced by
 * what the language writes.
 */
const SIGNS: ReadonlyMap<string, string> = new Map([
  ...[...':= ∈ ∉ ⊂ ⊆ ⊃ ⊇ ⊈ ∪ ∩ ∖ △ →'.split(' ')].map((sign) => [sign, ` ${sign} `] as const),
  ...Object.entries({
    '←': ' := ',
    '¬': ' not ',
    '∧': ' and ',
    '∨': ' or ',
    '⊻': ' xor ',
    '⊕': ' xor ',
    '…': '..',
  }),
])

/** Signs that the reader of formulas knows by their names only. */
const WORDS: ReadonlyMap<string, string> = new Map([
  ...[...SET_SIGNS.values()].map(({ latex, sign }) => [latex.slice(1), ` ${sign} `] as const),
  ['barwedge', ' xor '],
])

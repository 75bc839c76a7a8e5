import { latexToPlainText, readBraceGroup } from '../../../engines/text/latex-to-text.ts'
import { calculusInLatex } from '../../../engines/text/wording.ts'
import { greekNames } from '../../../engines/tree/names.ts'
import { fail } from '../language/errors.ts'
import { LETTER, NAME, WORD_OPERATORS } from '../language/names.ts'
import { equalsToComparison, outsideQuotes, splitAssignment } from '../language/scanning.ts'
import { SET_SIGNS } from '../language/set-notation.ts'
import type { FieldRole } from '../program/blocks.ts'

export interface FieldText {
  /** The whole text, as a field stores it. */
  txt: string
  /** Of an assignment, its two sides; else `expr` is the whole text. */
  target?: string
  expr: string
  names: string[]
}

/** The text of a field that was edited as a formula. Throws a Spanish sentence for what has no reading. */
export function latexToAlgorithmText(latex: string, role: FieldRole = 'linea'): FieldText {
  const cond = role === 'cond'
  // «1,2» are two values to go through or to choose by, and «>2,5» is one.
  const isList =
    (role === 'en' || role === 'caso') &&
    !/[<>≤≥]|\\(?:le|ge|lt|gt)/.test(latex.replace(/\\left|\\lbrace/g, ''))
  const plain = toText(latex, { line: isList ? 'list' : 'one' })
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
  return /^["“”'‘’«].*["“”'‘’»]$/s.test(text) ? text.slice(1, -1) : text
}

const command = (names: string) => `\\\\(?:${names})(?![A-Za-z])`
const UPRIGHT = String.raw`\\(?:mathrm|mathit|operatorname)\{((?:[^{}]|\{\\circ\})*)\}`
const GREEK = command([...new Set(greekNames.values()), 'varphi', 'varepsilon', 'vartheta'].join('|'))
const SUBSCRIPTED = new RegExp(
  String.raw`\\(?:log|lg)(?![A-Za-z])|(${UPRIGHT}|${GREEK}|[${LETTER.replace('_', '')}]+)\s*_\s*(?:\{((?:[^{}]|\{[^{}]*\})*)\}|([A-Za-z\d]))|\\[A-Za-z]+`,
  'g',
)

/** Signs that the calculator's reading of a formula would change or take for something else. */
const SIGNS: [RegExp, string][] = [
  [new RegExp(`${command('gets|leftarrow|longleftarrow')}|←`, 'g'), ':='],
  [new RegExp(command('veebar|oplus|barwedge'), 'g'), '⊻'],
  [new RegExp(`${command('ldots|dots|cdots')}|\\.{2,3}`, 'g'), '…'],
  [
    new RegExp(String.raw`(?:\\left)?(?:\\\{|${command('lbrace')})`, 'g'),
    String.raw`\operatorname{TVSET}\left(`,
  ],
  [new RegExp(String.raw`(?:\\right)?(?:\\\}|${command('rbrace')})`, 'g'), String.raw`\right)`],
  [/,\s*\\[,;: ]/g, ',␣'],
  [/\\_/g, '‿'],
  // Before an operand it is the remainder, and no product is to be read between the two.
  [/\\%(?=\s*(?:[\p{L}\d(]|\\(?:left|frac|sqrt|mathrm|operatorname)(?![a-z])))/gu, '\\bmod '],
  // Brackets around a whole value make a vector, also of one element: they do not group.
  [/(?<=^|(?:=|\\coloneqq?)\s*)(?=\\left(?:\[|\\lbrack)[^,]*(?:\]|\\rbrack)\s*$)/g, '\\mathrm{TVLIST}'],
  ...[...SET_SIGNS.values()].map(({ latex, sign }): [RegExp, string] => [
    new RegExp(command(latex.slice(1)), 'g'),
    sign,
  ]),
]

const SPELLINGS: Record<string, string> = {
  '¬': ' not ',
  '∧': ' and ',
  '∨': ' or ',
  '⊻': ' xor ',
  '⊕': ' xor ',
  '…': '..',
  '␣': ' ',
  '‿': '_',
  "'": '′',
}

/** The sides of a fraction that need no parentheses. Below the bar a longer name keeps them: xy may be a product. */
const PLAIN_TOP = new RegExp(String.raw`(?<=^|[-+*(,[{=<>] ?|\d (?=\(\D))\(([\d.]+|${NAME})\)(?=/\()`, 'g')
const PLAIN_BOTTOM = /(?<=\/)\(([\d.]+|\p{L}|pi)\)(?=$|[-+*/),\]}=<>]|!=| (?:mod|and|or|→) )/gu

function toText(latex: string, commas?: Parameters<typeof latexToPlainText>[1]): string {
  const kept: string[] = []
  const keep = (text: string) => `{}\\mathrm{TVID${kept.push(text) - 1}X}{}`
  const quote = (text: string) => keep(`"${unescapeLatexText(text).replaceAll('"', '”')}"`)

  let source = replaceTextGroups(latex, quote).replace(/"[^"]*"|“[^”]*”|«[^»]*»/g, quote)
  const calculus = calculusInLatex(source)
  if (calculus) fail(calculus)
  source = source.replace(SUBSCRIPTED, (whole, base, _upright, braced, single) => {
    if (!base || base === 'log' || (/^[CVP]R?$/.test(base) && braced?.includes(','))) return whole
    const name = toText(base)
    const sub = (braced ?? single).replace(
      /\\(?:text|textrm|mathrm|mathit|operatorname)(?![a-z])|\\[,;:! ]|[{}\s]/g,
      '',
    )
    if (/^[\p{L}\d]+$/u.test(sub)) return keep(`${name}_${sub}`)
    const element = toText(braced ?? single)
    return fail(
      `Un subíndice solo puede ser parte del nombre (x_1, x_max). Para el elemento ${element} usa ${name}[${element}].`,
    )
  })
  source = source.replace(new RegExp(UPRIGHT, 'g'), (whole, inside: string) => {
    const name = inside
      .replace(/\\Omega ?/, 'Ω')
      .replace(/\\mu ?/, 'µ')
      .replace(/\^\{\\circ\}/, '°')
      .replaceAll('\\_', '_')
    return /^[\p{L}\d_°]+$/u.test(name) && !/^[A-Za-z\d]+$/.test(name) ? keep(name) : whole
  })
  // Here dy/dx is a quotient of two variables, not a derivative.
  source = source.replace(/(?<=\\frac\{)(?:(d[A-Za-z])|\\mathrm\{(d[A-Za-z])\})(?=\})/g, (_, a, b) =>
    keep(a ?? b),
  )
  source = SIGNS.reduce((all, [pattern, sign]) => all.replace(pattern, sign), source)

  return withSetBraces(latexToPlainText(source, commas))
    .replaceAll('TVLIST ', '')
    .replace(/[¬∧∨⊻⊕…␣‿']/g, (sign) => SPELLINGS[sign]!)
    .replace(/(\d) ?([kMG]?) ?Omega\b/g, '$1 $2Ω')
    .replace(/(\d)° ?([CF])\b/g, '$1 °$2')
    .replace(/:=|[∈∉⊂⊆⊃⊇⊈∪∩∖△→]/g, ' $& ')
    .replace(/\s+/g, ' ')
    .trim()
    .replace(PLAIN_TOP, '$1')
    .replace(PLAIN_BOTTOM, '$1')
    .replace(/TVID(\d+)X/g, (_, k) => kept[k]!)
}

function replaceTextGroups(latex: string, replace: (inside: string) => string): string {
  const opening = /\\text(?:rm|normal)?(?=\s*\{)/.exec(latex)
  const group = opening && readBraceGroup(latex, opening.index + opening[0].length)
  if (!group) return latex
  const [inside, end] = group
  const isSubscript = /_\{?$/.test(latex.slice(0, opening.index))
  const written = isSubscript ? `\\mathrm{${inside}}` : replace(inside)
  return latex.slice(0, opening.index) + written + replaceTextGroups(latex.slice(end), replace)
}

function withSetBraces(text: string): string {
  const isSet: boolean[] = []
  return text.replace(/TVSET ?\(|[()]/g, (sign) => {
    if (sign === ')') return isSet.pop() ? '}' : ')'
    isSet.push(sign !== '(')
    return sign === '(' ? sign : '{'
  })
}

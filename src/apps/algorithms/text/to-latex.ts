/*
 * Turns the text of an algorithm field into LaTeX by way of an expression tree. The role of the
 * field decides how the text is cut first: as an assignment, a loop domain, a list of case
 * patterns or one whole formula. Each piece is parsed by itself, and nodeToLatex walks its tree,
 * handing operators and calls to their own writers, which come back to it for the operands. The
 * tables only supply signs and delimiters, and nothing is remembered from one call to the next.
 */
import { replaceSuperscripts } from '../../../domain/quantities/dimensions.ts'
import { unitLatex } from '../../../domain/quantities/format.ts'
import { functionLatex } from '../../../engines/text/write-latex.ts'
import { writeNumber } from '../../../engines/text/write-number.ts'
import { greekNames } from '../../../engines/tree/names.ts'
import { type Comparison, parseCasePatterns } from '../language/case-patterns.ts'
import { fail } from '../language/errors.ts'
import {
  degreesOf,
  type Expression,
  type ExpressionOf,
  parseExpression,
  withoutGroups,
} from '../language/expression.ts'
import { NAME } from '../language/names.ts'
import { outsideQuotes, parseLoopDomain, splitAssignment } from '../language/scanning.ts'
import { SET_SIGNS } from '../language/set-notation.ts'
import { escapeLatexText } from '../language/values.ts'
import type { FieldRole } from '../program/blocks.ts'

/** A field's text as a book would print it, in LaTeX that reads back as the same formula. Throws when it has no reading. */
export function algorithmTextToLatex(
  text: string,
  { que = 'valor', names = [] }: { que?: FieldRole; names?: readonly string[] } = {},
): string {
  if (!text.trim()) return ''
  // Only a 'linea' is split as an assignment. The params found on its left join the given names
  // for both sides, because formula reads `given` for each piece.
  const assignment = que === 'linea' ? splitAssignment(text) : null
  const given = [...names, ...(assignment?.params ?? [])]
  function formula(part: string): string {
    // A name that always stands before a parenthesis is a function.
    const uses = [...outsideQuotes(part).matchAll(new RegExp(`(${NAME})(\\s*\\()?`, 'g'))]
    // A given name stays a variable if it is absent from this piece or stands at least once
    // without a parenthesis. With f and x given, "f(x)+x" keeps x and drops f, which is still
    // offered as a function.
    const vars = given.filter(
      (name) => !uses.some((use) => use[1] === name) || uses.some((use) => use[1] === name && !use[2]),
    )
    return nodeToLatex(parseExpression(part, { vars, functions: given }, { anyName: true }))
  }
  const range = (a: string, b: string) => `${formula(a)}..${formula(b)}`

  if (assignment)
    return `${formula(assignment.target)}\\coloneq ${assignment.expr && formula(assignment.expr)}`
  if (que === 'en') {
    // A domain with neither a and b nor partes falls through and is read below as one formula.
    const domain = parseLoopDomain(text)
    if ('a' in domain) return range(domain.a, domain.b)
    if ('partes' in domain) return domain.partes.map(formula).join(',\\,')
  }
  if (que !== 'caso') return formula(text)
  return parseCasePatterns(text)
    .map((pattern) => {
      // This text skips the parser. A bare underscore is escaped, since LaTeX would take it for
      // the start of a subscript.
      if (pattern.tipo === 'otro') return pattern.txt === '_' ? '\\_' : `\\mathrm{${pattern.txt}}`
      if (pattern.tipo === 'rango') return range(pattern.a, pattern.b)
      return (pattern.tipo === 'cmp' ? COMPARISONS[pattern.op] : '') + formula(pattern.txt)
    })
    .join(',\\,')
}

/**
 * Signs that are commands end in a space, so that a letter after them is not swallowed into the
 * command: `\le x`, not `\lex`. The same holds for OPERATORS.
 */
const COMPARISONS: Record<Comparison, string> = {
  '<': '<',
  '>': '>',
  '≤': '\\le ',
  '≥': '\\ge ',
  '=': '=',
  '≠': '\\ne ',
}

const OPERATORS: Record<string, string> = {
  add: '+',
  subtract: '-',
  mod: '\\bmod ',
  div: '\\,\\mathrm{div}\\,',
  equal: '=',
  unequal: '\\ne ',
  smaller: '<',
  larger: '>',
  smallerEq: '\\le ',
  largerEq: '\\ge ',
  and: '\\land ',
  or: '\\lor ',
  xor: '\\veebar ',
}

const FENCES: Record<string, [string, string]> = {
  sqrt: ['\\sqrt{', '}'],
  cbrt: ['\\sqrt[3]{', '}'],
  abs: ['\\left|', '\\right|'],
  floor: ['\\left\\lfloor ', '\\right\\rfloor '],
  ceil: ['\\left\\lceil ', '\\right\\rceil '],
}

/**
 * LaTeX has no `\omicron` command, so that name must fall through to upright text.
 */
const GREEK = new Set([...greekNames.values()].filter((name) => name !== 'omicron'))

const parenthesized = (latex: string) => `\\left(${latex}\\right)`
/**
 * For places whose braces or bars already group: (a+b)/2 becomes `\frac{a+b}{2}`, without
 * parentheses.
 */
const bare = (node: Expression) => nodeToLatex(withoutGroups(node))
const listed = (nodes: Expression[]) => nodes.map(nodeToLatex).join(',\\,')

/**
 * Parentheses come mostly from the group nodes in the tree. The writers add their own only where
 * an operand would otherwise read differently.
 */
function nodeToLatex(node: Expression): string {
  switch (node.kind) {
    case 'number':
      return numberLatex(node.value)
    case 'logical':
      return `\\mathrm{${node.value ? 'verdadero' : 'falso'}}`
    case 'text':
      return `\\text{“${escapeLatexText(node.value)}”}`
    case 'quantity':
      return (node.amount === null ? '' : `${numberLatex(node.amount)}\\,`) + unitProductLatex(node.unit)
    case 'name':
      return nameLatex(node.name)
    case 'group':
      return degreesOf(node.inside) ? bare(node) : parenthesized(nodeToLatex(node.inside))
    case 'operator':
      return operatorLatex(node)
    case 'chain':
      // Relation k follows argument k. Past the last relation there is nothing to add, hence the
      // empty string.
      return node.args.map((arg, k) => nodeToLatex(arg) + (OPERATORS[node.relations[k]!] ?? '')).join('')
    case 'call':
      return callLatex(node)
    case 'named':
      return `${nameLatex(node.name)}=${nodeToLatex(node.inside)}`
    case 'element':
      // A range used as a place is written without the brackets that the 'range' case adds, or
      // there would be two pairs.
      return `${nodeToLatex(node.inside)}\\left[${node.args.map((place) => (place.kind === 'range' ? rangeLatex(place) : nodeToLatex(place))).join(',')}\\right]`
    case 'list': {
      const rows = node.args.filter((row) => row.kind === 'list')
      // Only a non-empty list made up entirely of lists is a matrix. [[1,2],[3,4]] gets two rows,
      // while [1,[2]] stays a plain list.
      if (!rows.length || rows.length < node.args.length) return `\\left[${listed(node.args)}\\right]`
      return `\\begin{bmatrix}${rows.map((row) => row.args.map(nodeToLatex).join(' & ')).join(' \\\\ ')}\\end{bmatrix}`
    }
    case 'range':
      return `\\left[${rangeLatex(node)}\\right]`
    case 'choice':
      return `${nodeToLatex(node.condition)}\\;?\\;${nodeToLatex(node.yes)}:${nodeToLatex(node.no)}`
    case 'conversion':
      return `${nodeToLatex(node.inside)}\\to ${unitProductLatex(node.unit)}`
  }
}

const rangeLatex = ({ start, step, end }: ExpressionOf<'range'>) =>
  (step ? [start, step, end] : [start, end]).map(nodeToLatex).join(':')

function numberLatex(value: number): string {
  if (!Number.isFinite(value)) return '\\infty '
  const [mantissa] = value.toExponential().split('e')
  // From 1e7 on, a number with at most four significant digits goes to powers of ten: 12300000 has
  // the mantissa "1.23", but 12345678 is written out. An "e" in JavaScript's own text, as for
  // 1e-7, also leads there.
  const isLong = String(value).includes('e') || (value >= 1e7 && mantissa!.length < 6)
  return isLong ? writeNumber(value, { digits: 17, notation: 'sci' }).latex : String(value)
}

function nameLatex(name: string): string {
  if (name.endsWith('′')) return `${nameLatex(name.slice(0, -1))}'`
  const [, base, sub] = /^([A-Za-z]+)_([A-Za-z\d]+)$/.exec(name) ?? []
  // One character or digits alone stay plain below the base, as in x_12; a longer word is set
  // upright, as in v_max. The trim drops the space that a Greek base ends with.
  if (base && sub) return `${nameLatex(base).trim()}_{${/^(?:.|\d+)$/.test(sub) ? sub : `\\mathrm{${sub}}`}}`
  if (GREEK.has(name)) return `\\${name} `
  return /^[A-Za-z]$/.test(name) ? name : `\\mathrm{${name.replaceAll('_', '\\_')}}`
}

const unitProductLatex = (unit: string) =>
  replaceSuperscripts(unit, (exponent) => `^(${exponent})`).replace(
    /\^\(([^)]*)\)|\^(-?\d+)|\s*[*·⋅×∙]\s*|\s+|[\p{L}°\d_]+/gu,
    (piece, grouped, plain) => {
      // Exactly one capture is set: `grouped` for ^(-1), `plain` for ^2.
      if (piece[0] === '^') return `^{${grouped ?? plain}}`
      return /[\p{L}\d]/u.test(piece) ? unitLatex(piece) : piece.trim() ? '\\cdot ' : '\\,'
    },
  )

/** Whether its LaTeX is a product, although it is one value: 3×10⁸, 2 m. */
const looksLikeProduct = (node: Expression) =>
  (node.kind === 'quantity' && node.amount !== null) ||
  (node.kind === 'number' && numberLatex(node.value).includes('times'))

function operatorLatex(node: ExpressionOf<'operator'>): string {
  const [a, b] = node.args as [Expression, Expression]
  const held = (operand: Expression) =>
    looksLikeProduct(operand) ? parenthesized(nodeToLatex(operand)) : operandLatex(operand)
  const angle = degreesOf(node)
  if (angle) return `${nodeToLatex(angle)}^{\\circ}`
  switch (node.name) {
    case 'unaryMinus':
      return `-${nodeToLatex(a)}`
    case 'unaryPlus':
      return `+${nodeToLatex(a)}`
    case 'not':
      return `\\lnot ${held(a)}`
    case 'factorial':
      return `${held(a)}!`
    case 'divide':
      return `\\frac{${bare(a)}}{${bare(b)}}`
    case 'pow':
      // An operator as base gets parentheses, so 3! squared is not read as 3 with a squared
      // factorial. Degrees need them too, because their group prints none.
      return `${a.kind === 'operator' || degreesOf(a) ? parenthesized(bare(a)) : held(a)}^{${bare(b)}}`
    case 'multiply': {
      const factor = b.kind === 'operator' && b.name === 'pow' ? b.args[0]! : b
      // Tells whether the dot can go after a number: 2x and 2x^2 lose it, 2·3 keeps it. For a
      // power its base decides. Names such as e or E3 keep the dot, since 2e3 would read back as a
      // number.
      const follows =
        factor.kind === 'name'
          ? !/^[eE]\d*$/.test(factor.name)
          : factor.kind === 'call' || (factor.kind === 'group' && !degreesOf(factor))
      const isCoefficient = a.kind === 'number' && !looksLikeProduct(a) && follows
      return nodeToLatex(a) + (!isCoefficient ? '\\cdot ' : node.isApart ? '\\,' : '') + nodeToLatex(b)
    }
    default:
      return (
        nodeToLatex(a) +
        (OPERATORS[node.name] ?? fail(`sin LaTeX para ${node.name}`)) +
        (/mod|div/.test(node.name) ? held(b) : nodeToLatex(b))
      )
  }
}

const setPrecedence = (node: Expression) =>
  (node.kind === 'call' && SET_SIGNS.get(node.name)?.precedence) || 9

/** A set operation goes in parentheses when it binds less tightly than its place needs. */
const operandLatex = (node: Expression, needed = 9) =>
  setPrecedence(node) < needed ? parenthesized(nodeToLatex(node)) : nodeToLatex(node)

function callLatex({ name, args }: ExpressionOf<'call'>): string {
  const [a, b] = args as [Expression, Expression]
  const sign = SET_SIGNS.get(name)
  // The right side must bind tighter than the sign itself, so an operation of equal precedence is
  // parenthesized there but not on the left. This preserves the grouping of the tree.
  if (sign) return `${operandLatex(a, sign.precedence)}${sign.latex} ${operandLatex(b, sign.precedence + 1)}`
  if (name === 'tvSet') return args.length ? `\\left\\lbrace ${listed(args)}\\right\\rbrace ` : '\\emptyset '
  if (name === 'tvSetRange') return `\\left\\lbrace ${nodeToLatex(a)}..${nodeToLatex(b)}\\right\\rbrace `
  if (name === 'tvPolar') return `${nodeToLatex(a)}\\angle ${nodeToLatex(b)}`
  if (name === 'nthRoot' && args.length === 2) return `\\sqrt[${bare(b)}]{${bare(a)}}`
  // hasOwn keeps a function called, say, `constructor` from matching what the table inherits from
  // Object.
  if (Object.hasOwn(FENCES, name) && args.length === 1) return FENCES[name]![0] + bare(a) + FENCES[name]![1]
  const isWord = /^[A-Za-z][A-Za-z\d]+$/.test(name) && !GREEK.has(name)
  const head = isWord ? functionLatex(name) : nameLatex(name)
  return head + parenthesized(listed(args))
}

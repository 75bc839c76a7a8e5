import type { CasDefinition, CasRequest, CasResult, StepRecord } from '../engine.ts'
import { builtinFunctionNames, greekNames } from '../tree/names.ts'
import { fromSuperscript } from '../tree/scripts.ts'
import type { Takes, Token } from '../tree/token.ts'

/**
 * What users type, as text and requests that the algebra engine reads, and its answers as records that apps show.
 * Nothing here throws: a text that is no command gives null, a broken answer gives a failed result.
 */

const COMMANDS = {
  diff: [['diff', 'derivative', 'derivar', 'derivada', 'D'], { op: 'diff' }, ['expr', 'var', 'order']],
  integrate: [
    ['integrate', 'integral', 'integrar', 'int', 'Integrate'],
    { op: 'integrate' },
    ['expr', 'var', 'lower', 'upper'],
  ],
  solve: [['solve', 'resolver', 'Solve'], { op: 'solve' }, 'unknowns'],
  csolve: [['csolve'], { op: 'solve', domain: 'complex' }, 'unknowns'],
  limit: [['limit', 'lim', 'limite', 'Limit'], { op: 'limit' }, ['expr', 'var', 'point', 'dir']],
  series: [['series', 'serie', 'taylor', 'Series'], { op: 'series' }, ['expr', 'var', 'point', 'order']],
  dsolve: [['dsolve', 'edo', 'deSolve', 'DSolve'], { op: 'dsolve' }, 'list'],
  simplify: [['simplify', 'simplificar', 'Simplify'], { op: 'simplify' }, ['expr']],
  expand: [['expand', 'expandir', 'Expand'], { op: 'expand' }, ['expr']],
  factor: [['factor', 'factorizar', 'Factor'], { op: 'factor' }, ['expr']],
  apart: [['apart', 'fracciones', 'propFrac', 'Apart'], { op: 'apart' }, ['expr', 'var']],
  nsimplify: [['nsimplify', 'exacto', 'exact'], { op: 'nsimplify' }, ['expr']],
  laplace: [['laplace'], { op: 'transform', kind: 'laplace' }, ['expr', 'var']],
  ilaplace: [['ilaplace', 'invlaplace'], { op: 'transform', kind: 'ilaplace' }, ['expr', 'var']],
  fourier: [['fourier'], { op: 'transform', kind: 'fourier' }, ['expr', 'var']],
  z: [['ztrans', 'ztransform'], { op: 'transform', kind: 'z' }, ['expr', 'var']],
  det: [['det', 'determinante'], { op: 'matrix', sub: 'det' }, 'list'],
  inv: [['inv', 'inversa'], { op: 'matrix', sub: 'inv' }, 'list'],
  eigenvals: [['eigenvals', 'eigenvalues'], { op: 'matrix', sub: 'eigenvals' }, 'list'],
  eigenvects: [['eigenvects', 'eigenvectors'], { op: 'matrix', sub: 'eigenvects' }, 'list'],
  rref: [['rref'], { op: 'matrix', sub: 'rref' }, 'list'],
  transpose: [['transpose', 'traspuesta', 'transpuesta'], { op: 'matrix', sub: 'transpose' }, 'list'],
  rank: [['rank', 'rango'], { op: 'matrix', sub: 'rank' }, 'list'],
  adj: [['adj', 'adjunta', 'adjugate'], { op: 'matrix', sub: 'adj' }, 'list'],
  cofactors: [['cofactores', 'cofactors', 'cof'], { op: 'matrix', sub: 'cofactors' }, 'list'],
  minors: [['menores', 'minors'], { op: 'matrix', sub: 'minors' }, 'list'],
  charpoly: [['charpoly', 'polcar'], { op: 'matrix', sub: 'charpoly' }, 'list'],
  summation: [['sum', 'summation', 'suma', 'Sum'], { op: 'summation' }, ['expr', 'var', 'lower', 'upper']],
  product: [['product', 'producto', 'Product'], { op: 'product' }, ['expr', 'var', 'lower', 'upper']],
  gcd: [['gcd', 'mcd'], { op: 'gcd' }, 'list'],
  lcm: [['lcm', 'mcm'], { op: 'lcm' }, 'list'],
  isprime: [['isprime', 'esprimo', 'isPrime'], { op: 'isprime' }, ['expr']],
  factorint: [['factorint'], { op: 'factorint' }, ['expr']],
} satisfies Record<string, [string[], CasRequest, string[] | 'list' | 'unknowns']>

const commandOf = new Map<string, (typeof COMMANDS)[keyof typeof COMMANDS]>(
  Object.values(COMMANDS).flatMap((command) => command[0].map((word) => [word, command] as const)),
)

// The matrix words keep an order of their own: menus and completion lists show them so.
const MATRIX_WORDS = [
  ...[
    'det',
    'inv',
    'inversa',
    'eigenvals',
    'eigenvalues',
    'eigenvects',
    'eigenvectors',
    'rref',
    'transpose',
    'rank',
  ],
  ...[
    'determinante',
    'traspuesta',
    'transpuesta',
    'rango',
    'adj',
    'adjunta',
    'adjugate',
    'cofactores',
    'cofactors',
  ],
  ...['cof', 'menores', 'minors', 'charpoly', 'polcar'],
]

/** The words that start a typed command, Spanish and English. */
export const casCommandWords: readonly string[] = Object.freeze(
  Object.values(COMMANDS).flatMap(([words, request]) =>
    'sub' in request ? (request.sub === 'det' ? MATRIX_WORDS : []) : words,
  ),
)

/** What a command takes between its parentheses, for whoever reads the commas there; undefined for a word that is none. */
export function takenByCommand(word: string): Takes | undefined {
  const command = commandOf.get(word)
  if (!command) return undefined
  const [, { op }, shape] = command
  if (shape === 'list') return 'list'
  if (shape === 'unknowns') return (items) => !items.some(isLoneNumber)
  if (shape.length === 1) return 'one'
  return (items) => {
    const [first = [], second] = items
    // sum(1, 2, 3) adds numbers.
    if (op === 'summation' || op === 'product') if (items.every(isLoneNumber)) return true
    const namesVariable = second?.length === 1 && second[0]!.kind === 'name'
    const hasDifferential =
      op === 'integrate' &&
      (first.some(({ text }) => /^d[a-z]$/.test(text)) || (items.length === 3 && !namesVariable))
    const hasLimits = items.length === (hasDifferential ? 3 : 4)
    if (isLoneNumber(first) || items.length > shape.length) return false
    if (op === 'limit' && items[3]?.[0]?.kind === 'number') return false
    if (second && !hasDifferential && !namesVariable) return false
    return items.length < 3 || !/integrate|summation|product/.test(op) || hasLimits
  }
}

const isLoneNumber = (item: Token[]) => item.length === 1 && item[0]!.kind === 'number'

/** The operation behind a command word, with what is fixed for it. */
export const operationOf = (word: string): CasRequest | undefined => commandOf.get(word)?.[1]

/** A request with its texts cleaned and without the fields that say nothing. */
export function buildCasRequest(op: string, fields: Record<string, unknown> = {}): CasRequest {
  const request: CasRequest = { op }
  for (const [name, value] of Object.entries(fields)) {
    if (value === null || value === undefined || value === '' || Number.isNaN(value)) continue
    request[name] = TEXT_FIELDS.has(name) ? cleaned(value) : value
  }
  return request
}

/** The engine's answer as a record that callers can rely on. */
export function normalizeCasResult(answer: unknown): CasResult {
  let record = answer
  if (typeof answer === 'string') {
    try {
      record = JSON.parse(answer)
    } catch {
      return failure('Respuesta inválida del motor CAS.')
    }
  }
  if (!isRecord(record)) return failure('Respuesta vacía del motor CAS.')
  const { ok, error, ...rest } = record
  const warnings = Array.isArray(rest.warnings) ? rest.warnings.map(asText).filter((text) => !!text) : []
  if (!ok) {
    return {
      ...failure(asText(error) || 'Error desconocido del motor CAS.', warnings as string[]),
      ...(rest.timeout === true && { timeout: true }),
      ...(rest.cancelled === true && { cancelled: true }),
    }
  }
  // A false or empty decimal means that there is none.
  const numeric = rest.numeric === false ? undefined : asText(rest.numeric) || undefined
  return {
    ...rest,
    ok: true,
    text: asText(rest.text) ?? '',
    latex: asText(rest.latex) ?? '',
    numeric,
    inputLatex: asText(rest.inputLatex),
    steps: Array.isArray(rest.steps) ? rest.steps.filter(isRecord).map(stepRecord) : [],
    warnings: warnings as string[],
  }
}

/**
 * A result of the algebra engine as text for the numeric engine and for graph lines, or null when it is no single value.
 */
export function casTextToPlain(text: string): string | null {
  const trimmed = String(text ?? '').trim()
  if (!trimmed || /[[\]{};=<>]/.test(trimmed) || NOT_PLAIN.test(trimmed)) return null
  if (splitTopLevel(trimmed).length > 1) return null
  // Si(1) and the like: functions that only the algebra engine has.
  const calls = trimmed.matchAll(/(?<!\w)([A-Za-z]\w+)\s*\(/g)
  if ([...calls].some(([, name]) => !builtinFunctionNames.has(name!))) return null
  const renamed = trimmed
    .replaceAll('**', '^')
    .replace(/[A-Za-z_]\w*/g, (word) => (Object.hasOwn(PLAIN_NAMES, word) ? PLAIN_NAMES[word]! : word))
  return asTyped(renamed)
}

/** A text of the algebra engine as people write it: there `log` is decimal, and E and I are letters. */
export function asTyped(text: string): string {
  const small = text.replace(/(?<![A-Za-z_]\w*)[EI](?![\w(])/g, (constant) => constant.toLowerCase())
  return withNamedLogarithms(small)
}

/** The same for the answer to a typed line, whose constants are e and i already. */
export function withNamedLogarithms(text: string): string {
  return replaceCalls(text, 'log', (args) => `${args.length > 1 ? 'log' : 'ln'}(${args.join(', ')})`)
}

/** The definition in `define f(x) = …`, `f(x) := …` or `a := …`, else null. */
export function parseDefinition(text: string): CasDefinition | null {
  const trimmed = String(text ?? '').trim()
  const parts =
    /^(?:define|definir)\s+(.+?)\s*(?::=|=)\s*([^=\s].*)$/is.exec(trimmed) ??
    /^(.+?)\s*:=\s*([^=\s].*)$/s.exec(trimmed)
  const head = parts && /^([A-Za-z]\w*)\s*(?:\(([^()]*)\))?$/.exec(parts[1]!.trim())
  if (!head) return null
  const body = parts[2]!.trim()
  if (head[2] === undefined) return { name: head[1]!, params: [], body }
  const params = head[2].split(',').flatMap((piece) => piece.trim() || [])
  return params.length && params.every(isIdentifier) ? { name: head[1]!, params, body } : null
}

/** Text as users write it, with signs such as π, √, × and |x|, in the algebra engine's plain notation. */
export function normalizeCasText(text: unknown): string {
  let clean = String(text ?? '').trim()
  for (const [sign, plain] of SIGNS) clean = clean.replaceAll(sign, plain)
  clean = clean.replace(/:(?!=)/g, '/') // 6:2
  clean = clean.replace(/⁻?[⁰¹²³⁴⁵⁶⁷⁸⁹]+(\w)?/g, (run, next = '') => {
    const digits = fromSuperscript(run.slice(0, run.length - next.length))
    return `^${digits}${next && '*'}${next}`
  })
  clean = clean.replace(/\s+xx(?=\s)\s*/g, '*')
  clean = rewritePrefixed(clean, /(?<![A-Za-z])log\s*_\s*(?=\(|(\d+|[A-Za-z])\s*\()/, 'log')
  clean = rewritePrefixed(clean, /(?<![A-Za-z])root\s*(?=\()/, 'root')
  clean = rootsOf(barsToAbs(clean))
  return namedSigns(clean).replace(/\s+/g, ' ').trim()
}

/** The pieces of a text between separators that stand outside every bracket, trimmed; empty ones are left out. */
export function splitTopLevel(text: string, separator = ','): string[] {
  const pieces: string[] = []
  let depth = 0
  let start = 0
  for (let i = 0; i < text.length; i++) {
    const char = text[i]!
    if ('([{'.includes(char)) depth++
    else if (')]}'.includes(char)) depth--
    else if (char === separator && depth === 0) {
      pieces.push(text.slice(start, i))
      start = i + 1
    }
  }
  pieces.push(text.slice(start))
  return pieces.flatMap((piece) => piece.trim() || [])
}

/** Where the parenthesis that opens at `open` closes, or -1. */
export function closingAt(text: string, open: number): number {
  for (let i = open, depth = 0; i < text.length; i++) {
    if (text[i] === '(') depth++
    else if (text[i] === ')' && --depth === 0) return i
  }
  return -1
}

/** Rewrites every call of `name`, inner ones first; a call without its closing parenthesis stays. */
export function replaceCalls(text: string, name: string, rewrite: (args: string[]) => string): string {
  const call = new RegExp(`${name}(?<![A-Za-z_]\\w*${name})\\s*\\(`).exec(text)
  if (!call) return text
  const open = call.index + call[0].length - 1
  const close = closingAt(text, open)
  if (close < 0) return text
  const args = splitTopLevel(replaceCalls(text.slice(open + 1, close), name, rewrite))
  return text.slice(0, call.index) + rewrite(args) + replaceCalls(text.slice(close + 1), name, rewrite)
}

const TEXT_FIELDS = new Set(['expr', 'lower', 'upper', 'point', 'ics', 'body'])

const SIGNS: [string, string][] = [
  ...['×', '∗', '·', '⋅', '∙'].map((sign): [string, string] => [sign, '*']),
  ['÷', '/'],
  ['−', '-'],
  ['–', '-'],
  ['≤', '<='],
  ['≥', '>='],
  ['≠', '!='],
  ['′', "'"],
  ['″', "''"],
]

const NAMED_SIGNS: Record<string, string> = {
  ...Object.fromEntries(greekNames),
  '∞': 'oo',
  ⅇ: 'e',
  ⅈ: 'i',
}
const NAMED_SIGN = new RegExp(`[${Object.keys(NAMED_SIGNS).join('')}]`, 'g')

const NOT_PLAIN =
  /\b(?:Integral|Sum|Product|Limit|Derivative|Subs|Piecewise|Matrix|Interval|\w*Set|Union|Intersection|Complement|RootSum|O|zoo|nan|undefined|true|false)\b/

const PLAIN_NAMES: Record<string, string> = {
  Abs: 'abs',
  ceiling: 'ceil',
  conjugate: 'conj',
  Max: 'max',
  Min: 'min',
  Mod: 'mod',
  oo: 'Infinity',
}

function isIdentifier(text: string): boolean {
  return /^[A-Za-z]\w*$/.test(text)
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

function asText(value: unknown): string | undefined {
  return value === null || value === undefined ? undefined : String(value)
}

function cleaned(value: unknown): unknown {
  return Array.isArray(value)
    ? value.map(cleaned)
    : typeof value === 'string'
      ? normalizeCasText(value)
      : value
}

function failure(error: string, warnings: string[] = []): CasResult {
  return { ok: false, error, steps: [], warnings }
}

function stepRecord(step: Record<string, unknown>): StepRecord {
  const record: StepRecord = { title: asText(step.title) ?? '', latex: asText(step.latex) ?? '' }
  return step.why ? { ...record, why: String(step.why) } : record
}

/** log_(b)(x) and root(n)(x), whose first group or sign comes before the argument, as name(x, b). */
function rewritePrefixed(text: string, head: RegExp, name: string): string {
  const match = head.exec(text)
  if (!match) return text
  const start = match.index + match[0].length
  const before = text.slice(0, match.index)
  const parameterEnd = match[1] ? start + match[1].length : closingAt(text, start) + 1
  const open = parameterEnd + /^\s*/.exec(text.slice(parameterEnd))![0].length
  const close = parameterEnd && text[open] === '(' ? closingAt(text, open) : -1
  if (close < 0) return text.slice(0, start) + rewritePrefixed(text.slice(start), head, name)
  const parameter = match[1] ?? text.slice(start + 1, parameterEnd - 1)
  const inside = [text.slice(open + 1, close), parameter].map((part) =>
    rewritePrefixed(part.trim(), head, name),
  )
  return `${before}${name}(${inside.join(', ')})${rewritePrefixed(text.slice(close + 1), head, name)}`
}

function barsToAbs(text: string): string {
  let written = ''
  let open = 0
  for (const char of text) {
    const last = written.trimEnd().at(-1)
    if (char !== '|') written += char
    else if (!open || last === undefined || '+-*/^(,=<>[{√%'.includes(last)) {
      written += `${last && /\w/.test(last) ? ' ' : ''}Abs(`
      open++
    } else {
      written += ')'
      open--
    }
  }
  return written + ')'.repeat(open)
}

/** √ takes the number, name, call or group that follows it. */
function rootsOf(text: string): string {
  const at = text.lastIndexOf('√')
  if (at < 0) return text
  const rest = text.slice(at + 1).trimStart()
  const [operand = ''] = /^(?:\d+(?:\.\d+)?|\.\d+|[A-Za-z]\w*|[^\x20-\x7e])/.exec(rest) ?? []
  const isCall = /^(?:[fgh]|[A-Za-z]\w+)$/.test(operand) || !operand
  const end = isCall && rest[operand.length] === '(' ? closingAt(rest, operand.length) + 1 : operand.length
  const taken = rest.slice(0, end)
  const root = !taken ? 'sqrt' : operand ? `sqrt(${taken})` : `sqrt${taken}`
  return rootsOf(`${text.slice(0, at)}${/\w$/.test(text.slice(0, at)) ? ' ' : ''}${root}${rest.slice(end)}`)
}

/** πr² reads pi r^2, not pir^2: a name keeps its distance from letters and digits. */
function namedSigns(text: string): string {
  return text.replace(NAMED_SIGN, (sign, at: number) => {
    const before = /[A-Za-z0-9]/.test(text[at - 1] ?? '') ? ' ' : ''
    const after = /[\p{L}0-9∞]/u.test(text[at + 1] ?? '') ? ' ' : ''
    return before + NAMED_SIGNS[sign] + after
  })
}

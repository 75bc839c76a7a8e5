import type { CasDefinition, CasRequest } from '../engine.ts'
import { builtinFunctionNames, greekNames } from '../tree/names.ts'
import type { Takes, Token } from '../tree/token.ts'
import { rewriteCalls, splitTopLevel } from './brackets.ts'

/** The words that name the algebra engine's operations, and its texts as other readers take them. */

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
    // taylor(f, x, 0,4) means the order 4 at 0, not the point 0.4.
    if (op === 'series' && items.length === 3 && items[2]!.some(({ kind }) => kind === 'comma')) return false
    if (second && !hasDifferential && !namesVariable) return false
    return items.length < 3 || !/integrate|summation|product/.test(op) || hasLimits
  }
}

const isLoneNumber = (item: Token[]) => item.length === 1 && item[0]!.kind === 'number'

/** The operation behind a command word, with what is fixed for it. */
export const operationOf = (word: string): CasRequest | undefined => commandOf.get(word)?.[1]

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

/**
 * The same for a value of several parts, as the calculator holds it: a single solution is a number, several are a list, and a matrix
 * is its rows; of one row, it is a vector. Null where a part is no formula.
 */
export function casValueToPlain(text: string): string | null {
  const [, set, rows] = /^(?:\{(.+)\}|Matrix\(\[(.+)\]\))$/s.exec(text.trim()) ?? []
  if (!set && !rows) return casTextToPlain(text)
  const parts = splitTopLevel(set ?? rows!).map((part) => {
    const row = /^\s*\[(.+)\]\s*$/s.exec(part)?.[1]
    if (!row || set) return casTextToPlain(part)
    const cells = splitTopLevel(row).map(casTextToPlain)
    return cells.includes(null) ? null : `[${cells.join(', ')}]`
  })
  if (parts.includes(null)) return null
  return parts.length === 1 ? parts[0]! : `[${parts.join(', ')}]`
}

/** A text of the algebra engine as people write it: there `log` is decimal. */
export function asTyped(text: string): string {
  return rewriteCalls(withGreekXi(text), (name, inside) =>
    name === 'log' && splitTopLevel(inside).length < 2 ? `ln(${inside})` : `${name}(${inside})`,
  )
}

/** Typed as letters, xi is x·i. */
export const withGreekXi = (text: string): string => text.replace(/(?<![A-Za-z_\d])xi(?![A-Za-z\d])/g, 'ξ')

/** The definition in `define f(x) = …`, `f(x) := …` or `a := …`, else null. */
export function parseDefinition(text: string): CasDefinition | null {
  const trimmed = String(text ?? '').trim()
  const parts =
    /^(?:define|definir)\s+(.+?)\s*(?::=|=)\s*([^=\s].*)$/is.exec(trimmed) ??
    /^(.+?)\s*:=\s*([^=\s].*)$/s.exec(trimmed)
  if (!parts) return null
  const name = parts[1]!.trim().replace(/\p{Script=Greek}(?!\p{L})/gu, (letter) => greekNames.get(letter)!)
  const head = /^([A-Za-z]\w*)\s*(?:\(([^()]*)\))?$/.exec(name)
  if (!head) return null
  const body = parts[2]!.trim()
  if (head[2] === undefined) return { name: head[1]!, params: [], body }
  const params = head[2].split(',').flatMap((piece) => piece.trim() || [])
  return params.length && params.every(isIdentifier) ? { name: head[1]!, params, body } : null
}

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

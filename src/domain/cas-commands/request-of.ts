import type { CasRequest } from '../../engines/engine.ts'
import { countsAsWritten, writeCasText, writeEquation } from '../../engines/text/cas-text.ts'
import { takenByCommand } from '../../engines/text/command-bridge.ts'
import { refuseCongruences } from '../../engines/text/congruences.ts'
import { settleBars } from '../../engines/tree/bars.ts'
import { settleCommas } from '../../engines/tree/commas.ts'
import { FormulaError } from '../../engines/tree/formula-error.ts'
import { type Dialect, readTokens } from '../../engines/tree/grammar.ts'
import { wholeNumeral } from '../../engines/tree/number-marks.ts'
import type { Takes, Token } from '../../engines/tree/token.ts'
import type { Tree } from '../../engines/tree/tree.ts'
import { callsAsWritten, type Spelling } from '../../engines/tree/write-text.ts'
import type { Clauses } from './clauses.ts'
import { lettersIn, likeliestLetter } from './letters.ts'
import { isDifferential, isName, type Line, wordOf } from './line.ts'
import type { CasCommandSpec } from './spec.ts'

/**
 * The request for what stands between the brackets of a command, or behind its name. Null for what has no place in it, and
 * would be lost in silence, as in diff(x*y, x, 1, y): the whole line is evaluated instead.
 */
export function requestOf(
  command: CasCommandSpec,
  object: Line,
  clauses: Clauses,
  dialect: Dialect,
): CasRequest | null {
  const { op, fixed, fields, allInExpr } = command
  let writeTree = writerFor(op)
  const write = (line: Line) => writeTree(readTokens(line, dialect))
  const usual = takenByCommand(command.name) ?? (fields.length > 1 || allInExpr ? 'list' : 'one')
  const takes = EQUATIONS[op] ?? usual
  const parted = /^(?:solve|dsolve|laplace_steps|gcd|lcm)$/.test(op) ? withoutConjunctions(object) : object
  refuseStrayWord(parted)
  const items = itemsOf(settleCommas(settleBars(parted), { line: takes, hasMatrices: op === 'matrix' }))
  // Beside P' and dP/dt, P(t) is no permutation.
  if (op === 'solve' && /(?<![A-Za-z])(?:P'|dP\/d)/.test(items.map(write).join()))
    writeTree = writerFor('dsolve')
  const request: CasRequest = { op, ...fixed }
  if (op === 'solve') {
    refuseCongruences(items.map((item) => readTokens(item, dialect)))
    Object.assign(request, (!fixed && matrixEquation(items, write)) || equationsAndUnknowns(items, write))
  } else if (allInExpr || op === 'dsolve') request.expr = items.map(write).join(', ')
  else {
    const keys = fields.map(({ key }) => key)
    if (op === 'integrate') {
      takeDifferential(items)
      // integrar(x^2, 0, 1) and integrar(x^2, a, b) leave their variable to the engine; integrar(x^2, x, 3) lacks a bound.
      const [integrand, second] = items
      const name = isName(second) ? write(second!) : ''
      const isVariable =
        name &&
        ('xyzt'.includes(name) || name === likeliestLetter(lettersIn(readTokens(integrand!, dialect))))
      if (items.length === 3 && !isVariable) keys.splice(1, 1)
    }
    // lim(sen(x)/x, x -> 0)
    if (op === 'limit' && isName(items[1]?.slice(0, 1)) && /^(?:->|=)$/.test(items[1]![1]?.text ?? ''))
      items.splice(1, 1, items[1]!.slice(0, 1), items[1]!.slice(2))
    // suma(1, 2, 3) adds numbers.
    const addsList = items[0]![0]!.text === '[' || (items[1]?.length && !isName(items[1]))
    if (/^(?:summation|product)$/.test(op) && addsList)
      return { op: 'evaluate', expr: `${command.name}(${items.map(write).join(', ')})` }
    // A variable after a one-argument operation, factor(x^2-1, x), says nothing new.
    const letter = op === 'transform' && items.length === 3 && ANSWERS_IN[String(fixed?.kind)]
    if (letter) refuseOtherLetter(items.pop()!, letter)
    const extra = items.slice(keys.length)
    if (extra.length && (keys.length > 1 || !extra.every(isName))) return null
    const side = items[2]?.at(-1)?.text ?? ''
    if (op === 'limit' && !items[3] && /^[+-]$/.test(side) && items[2]!.length > 1) {
      items.splice(2, 1, items[2]!.slice(0, -1))
      request.dir = side as '+' | '-'
    }
    for (const [at, key] of keys.entries()) {
      const item = items[at]
      const raw = item?.map(({ text }) => text).join('')
      const { options } = fields.find((field) => field.key === key)!
      if (item?.length) request[key] = options?.includes(raw!) ? raw : write(item)
    }
  }
  for (const [key, value] of Object.entries(clauses))
    request[key] = typeof value === 'object' ? write(value) : value
  // límite de (2n + 1)/n
  if (op === 'limit' && !request.point) {
    const letters = lettersIn(readTokens(items[0]!, dialect))
    if (likeliestLetter(letters) === 'n') request.point = 'oo'
  }
  if (request.order === undefined) return request
  return Number.isFinite(Number(request.order)) ? { ...request, order: Number(request.order) } : null
}

/** The letter of each transform. People name it too: laplace(t^2, t, s). */
const ANSWERS_IN: Record<string, string> = { laplace: 's', ilaplace: 't', fourier: 'omega', z: 'z' }

function refuseOtherLetter(item: Token[], letter: string) {
  if (item.length !== 1 || item[0]!.text !== letter)
    throw new FormulaError(`La transformada se da siempre en ${letter}: quita lo que va tras la variable.`)
}

const hasRelation = (part: Line) => part.some(({ kind, text }) => kind === 'sign' && /[=<>]/.test(text))

/** In `0,5x+1,25=3` there is no equation 25=3, and in x=0,5x+3 and y'=0,5y none is 5x+3 or 5y. */
export const EQUATIONS: Readonly<Record<string, Takes>> = {
  solve: (items) =>
    items.every((item) => item.some(({ kind }) => kind === 'name')) &&
    (!items.some(hasRelation) || items.every((item) => hasRelation(item) || isName(item))),
  dsolve: (items) => items.every((item) => item.some(({ text }) => text === '=')),
}

/** There 5.040 can only be 5040. */
export const takesWholeNumbers = (op: string) => /^(?:isprime|factorint|gcd|lcm)$/.test(op)

/** How an operation wants its texts: counts and terms by their letters, equations with y′ and y(0), or 5.040 for 5040. */
export function writerFor(op: string): (tree: Tree) => string {
  if (op === 'dsolve' || op === 'laplace_steps') return writeEquation
  const own = takesWholeNumbers(op) ? wholeNumbers : OWN_SPELLINGS[op]
  return (tree) => {
    refuseCongruences([tree])
    return writeCasText(tree, (part, write) => own?.(part, write) ?? callsAsWritten(part, write))
  }
}

/** The last term of a progression and its sum, an = 50 and Sn = 275, are no products. */
const termsAsWritten: Spelling = (tree) => {
  if (tree.kind === 'name') return /^[aS]_n$/.test(tree.name) ? tree.name.replace('_', '') : undefined
  const factors = tree.kind === 'operation' && !tree.sign ? tree.parts : []
  const name = factors.map((part) => (part.kind === 'name' ? part.name : '…')).join('')
  return /^[aS]n$/.test(name) ? name : undefined
}

const wholeNumbers: Spelling = (tree) => (tree.kind === 'number' ? wholeNumeral(tree.digits) : undefined)

const OWN_SPELLINGS: Readonly<Record<string, Spelling>> = { comb: countsAsWritten, prog: termsAsWritten }

/** «suma de 1 a 100» is no product with an a. */
function refuseStrayWord(line: Line) {
  const stray = line.find(
    ({ text, isApart }, at) =>
      at && isApart && /^[aeoy]$/.test(text) && line[at + 1]?.kind === 'number' && line[at + 1]!.isApart,
  )
  if (stray) throw new FormulaError(`No entiendo «${stray.text}» entre dos valores.`)
}

function itemsOf(line: Line): Token[][] {
  const items: Token[][] = [[]]
  let depth = 0
  for (const token of line) {
    if (token.kind === 'open') depth++
    if (token.kind === 'close') depth--
    if (token.kind === 'comma' && !depth) items.push([])
    else items.at(-1)!.push(token)
  }
  if (items.length > 1 && !items.at(-1)!.length) items.pop()
  return items
}

/** The same for a line that asks for nothing in words: x+y=3 y x-y=1. */
export const equationsApart = (line: Line): Line =>
  line.filter(({ text }) => /^[=<>]/.test(text)).length > 1 ? withoutConjunctions(line) : line

/** `x+y=3 y x-y=1` and `12 y 18`: between two complete parts a word joins them, while the y of `2 y = 3` is an unknown. */
export function withoutConjunctions(line: Line): Line {
  const isWhole = hasRelation(line) ? hasRelation : (part: Line) => part.length > 0
  const joins = (at: number) => {
    const [before, after] = [line[at - 1], line[at + 1]]
    return (
      /^(?:[yeo]|con)$/.test(wordOf(line[at])) &&
      line[at]!.isApart &&
      after?.isApart &&
      !/^(?:sign|open|comma)$/.test(before?.kind ?? 'sign') &&
      !/^(?:sign|mark|close|comma)$/.test(after.kind)
    )
  }
  const parted: Token[] = []
  let start = 0
  for (let at = 1; at < line.length - 1; at++) {
    if (!joins(at) || !isWhole(line.slice(start, at))) continue
    const end = line.findIndex((_, next) => next > at && joins(next))
    if (!isWhole(line.slice(at + 1, end < 0 ? undefined : end))) {
      if (end < 0 || !isWhole(line.slice(at + 1))) continue
      throw new FormulaError('No se ve dónde acaba cada ecuación: sepáralas con punto y coma.')
    }
    if (wordOf(line[at]) === 'o')
      throw new FormulaError('Con «o» son dos preguntas: resuelve cada ecuación en su línea.')
    parted.push(...line.slice(start, at), { kind: 'comma', text: ';' })
    start = at + 1
  }
  return [...parted, ...line.slice(start)]
}

/** resolver(A, b) is about matrices. */
function matrixEquation(items: Token[][], write: (line: Line) => string): CasRequest | undefined {
  const [first = [], second] = items
  const isEquation = items.flat().some(({ text }) => text === '=')
  const isUnknown = isName(second) && first.some(({ text }) => text === second![0]!.text)
  if (items.length !== 2 || isEquation || isUnknown || !looksLikeMatrix(first)) return undefined
  return { op: 'evaluate', expr: `resolver(${items.map(write).join(', ')})` }
}

/** The last items may be the unknowns: solve(x+y=3, x-y=1, x, y), also in brackets. */
function equationsAndUnknowns(items: Token[][], write: (line: Line) => string) {
  const equations = [...items]
  const unknowns: string[] = []
  while (equations.length > 1) {
    const last = equations.at(-1)!
    const names = itemsOf(last[0]?.kind === 'open' ? last.slice(1, -1) : last)
    if (!names.every(isName)) break
    unknowns.unshift(...names.map(([name]) => name!.text))
    equations.pop()
  }
  const last = equations.at(-1)!
  if (hasRelation(equations[0]!) && last.every(({ kind }) => kind === 'name'))
    throw new FormulaError(
      `«${last.map(({ text }) => text).join('')}» es aquí un producto: escribe la incógnita con una sola letra, y separa varias con comas.`,
    )
  return { expr: equations.map(write).join(', '), ...(unknowns.length && { var: unknowns.join(', ') }) }
}

const looksLikeMatrix = (line: Line) =>
  (line[0]?.text === '[' && line[1]?.text === '[') ||
  (line.some(({ kind, text }) => kind === 'name' && /^[A-Z]/.test(text)) &&
    !line.some(({ kind, text }) => kind === 'name' && /^[a-z]/.test(text)))

/** integrar(x^2 dx, 0, 1), and dx/x for 1/x. */
function takeDifferential(items: Token[][]) {
  const [first] = items
  const at = first!.findLastIndex(isDifferential)
  if (at < 0) return
  const name: Token = { kind: 'name', text: first![at]!.text.slice(1) }
  const isLast = at === first!.length - 1 && at > 0
  first!.splice(at, 1, ...(isLast ? [] : [{ kind: 'number', text: '1' } as const]))
  if (items[1]?.[0]?.text !== name.text) items.splice(1, 0, [name])
}

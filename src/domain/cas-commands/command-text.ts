import type { CasRequest } from '../../engines/engine.ts'
import { readLine } from '../../engines/tree/grammar.ts'
import { COMMANDS } from './catalog.ts'
import { casDialect } from './dialect.ts'
import { lettersIn } from './letters.ts'

/** A preset variable gives way to the one that is written: the derivative of t² is 2t, not 0. */
export function variableIn(text = '', preset: string): string {
  const letters = lettersIn(readLine(text, casDialect()))
  const usual = [...(USUAL[preset] ?? preset)].find((letter) => letters.includes(letter))
  // Σ c for k from 1 to n is c·n.
  return usual ?? (preset === 'k' ? preset : (letters[0] ?? preset))
}

/** The letters that stand for a variable, by the preset one. */
const USUAL: Record<string, string> = { x: 'xyztuvwrsn', t: 'txyz', s: 'spzx', n: 'nkijmx', k: 'knijm' }

/** The line that stands for a request, as a user could have typed it. */
export function requestToCommandText(request: CasRequest): string {
  const { op, expr, order, lower, upper, point, dir, ics, kind, sub, domain } = request
  // What stands behind the variable needs its place.
  const by =
    request.var ??
    (order || point || dir || (lower && op !== 'integrate') ? variableIn(expr, lower ? 'k' : 'x') : undefined)
  const call = (name: string | undefined, ...args: unknown[]) =>
    `${name}(${args.filter((arg) => arg !== undefined && arg !== '').join(', ')})`
  switch (op) {
    case 'evaluate':
      return expr ?? ''
    case 'define': {
      const params = (request.params ?? []) as string[]
      return `Define ${request.name}${params.length ? `(${params.join(',')})` : ''}=${request.body}`
    }
    case 'diff':
      return `${call('diff', expr, by, order && order > 1 ? order : '')}${point ? ` en ${by}=${point}` : ''}`
    case 'integrate':
      return call('integrate', expr, request.var, lower, upper)
    case 'limit':
      return call('limit', expr, by, point, dir === '+-' ? '' : dir)
    case 'series':
      return call('series', expr, by, point ?? (order && '0'), order)
    case 'solve':
      return call(domain === 'complex' ? 'csolve' : 'solve', expr, request.var)
    case 'dsolve':
      return call('dsolve', expr, ics)
    case 'transform':
      return call(kind === 'z' ? 'ztrans' : kind, expr, request.var)
    case 'matrix':
      return call(sub, expr)
    default:
      return (
        catalogCommandText({ ...request, ...(by && { var: by }) }) ??
        call(op, expr, request.var, lower, upper)
      )
  }
}

/** The same through the catalog: the first command whose operation and fixed fields are those of the request. */
export function catalogCommandText(request: CasRequest): string | null {
  const command = COMMANDS.find(
    ({ op, fixed = {} }) =>
      op === request.op && Object.entries(fixed).every(([key, value]) => request[key] === value),
  )
  if (!command) return null
  const args = command.allInExpr ? [request.expr] : command.fields.map(({ key }) => request[key] ?? '')
  while (args.length > 1 && args.at(-1) === '') args.pop()
  return `${command.name}(${args.join(', ')})`
}

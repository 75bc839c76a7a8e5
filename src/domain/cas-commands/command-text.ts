import type { CasRequest } from '../../engines/engine.ts'
import { COMMANDS } from './catalog.ts'

/** The line that stands for a request, as a user could have typed it. */
export function requestToCommandText(request: CasRequest): string {
  const { op, expr, var: by, order, lower, upper, point, dir, ics, kind, sub, domain } = request
  const call = (name: string | undefined, ...args: unknown[]) =>
    `${name}(${args.filter((arg) => arg !== undefined && arg !== '').join(', ')})`
  if (!by && WITH_PLACES[op]) return `${call(WITH_PLACES[op], expr)}${inWords(request)}`
  switch (op) {
    case 'evaluate':
      return expr ?? ''
    case 'define': {
      const params = (request.params ?? []) as string[]
      return `Define ${request.name}${params.length ? `(${params.join(',')})` : ''}=${request.body}`
    }
    case 'diff':
      return `${call('diff', expr, by, order === 1 ? '' : order)}${point ? ` en ${by}=${point}` : ''}`
    case 'integrate':
      return call('integrate', expr, by, lower, upper)
    case 'limit':
      return call('limit', expr, by, point, dir === '+-' ? '' : dir)
    case 'series':
      return call('series', expr, by, point ?? (order && '0'), order)
    case 'solve':
      return call(domain === 'complex' ? 'csolve' : 'solve', expr, by)
    case 'dsolve':
      return call('dsolve', expr, ics)
    case 'transform':
      return call(kind === 'z' ? 'ztrans' : kind, expr, by)
    case 'matrix':
      return call(sub, expr)
    default:
      return catalogCommandText(request) ?? call(op, expr, by, lower, upper)
  }
}

/** Commands with places behind that of their variable. */
const WITH_PLACES: Readonly<Record<string, string>> = {
  diff: 'diff',
  limit: 'limit',
  series: 'series',
  summation: 'suma',
  product: 'producto',
}

/** The same without those places, where the engine finds the variable: limit(sin(t)/t) en 0 por la derecha. */
function inWords({ op, order, lower, upper, point, dir }: CasRequest): string {
  const said = [
    point && `en ${point}`,
    order && !(op === 'diff' && order === 1) && `de orden ${order}`,
    lower && upper && `desde ${lower} hasta ${upper}`,
    dir && dir !== '+-' && `por la ${dir === '+' ? 'derecha' : 'izquierda'}`,
  ]
  return said
    .filter(Boolean)
    .map((words) => ` ${words}`)
    .join('')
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

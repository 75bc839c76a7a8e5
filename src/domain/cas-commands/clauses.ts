import type { Token } from '../../engines/tree/token.ts'
import { closeOf, isDifferential, isName, type Line, wordOf } from './line.ts'
import type { CasCommandSpec } from './spec.ts'

/** What is said beside the object of a command, by the field of the request that it fills. */
export type Clauses = Readonly<Partial<Record<string, string | Line>>>

/**
 * How people say it. `a|b` is one of these words, `?` means that it may be missing, and a name in angle brackets is the field
 * that takes what stands there.
 */
const ANYWHERE = [
  'con? respecto a|de|al? <var>',
  'entre|desde|de|from <lower> y|hasta|a|to <upper>',
  'para|con|cuando <var> desde|entre|de|from <lower> y|hasta|a|to <upper>',
  'cuando|si|para|con? <var> tiende|tendiendo a <point>',
  'cuando|si|para|con? <var> -> <point>',
  'evaluada|evaluado? en|cuando|para|si el? punto? <point>',
  'alrededor|centrada|centrado|entorno de|en <point>',
  'en torno a <point>',
  'hasta|de? orden|grado <order>',
  'por la? <side>',
  'en los? <domain>',
]

const BEHIND = [...ANYWHERE, 'para|for|de <var>'].map(patternOf)
/** Before the object: int 0 to 1 x^2 dx, despejar x de y=2x+1. */
const BEFORE = [...ANYWHERE, '<lower> hasta|to <upper>', '<unknown> de|en|:'].map(patternOf)

type Pattern = readonly ({ field: string } | { words: readonly string[]; isOptional: boolean })[]

function patternOf(text: string): Pattern {
  return text.split(' ').map((part) => {
    const field = /^<(.+)>$/.exec(part)?.[1]
    return field ? { field } : { words: part.replace('?', '').split('|'), isOptional: part.endsWith('?') }
  })
}

/** The clauses that a text consists of; null when it says anything else, or what this command has no use for. */
export function readClauses(line: Line, command: CasCommandSpec, patterns = BEHIND): Clauses | null {
  if (!line.length) return {}
  for (const pattern of patterns) {
    for (const { end, clauses } of matches(pattern, line, command)) {
      const others = readClauses(line.slice(end), command)
      if (others) return { ...clauses, ...others }
    }
  }
  return null
}

/** The clauses that stand before the object, and where they end: `de 0 a 1 de x^2`, `x->0 sin(x)/x`. */
export function clausesBefore(line: Line, command: CasCommandSpec) {
  // cuando x tiende a 2 says more than cuando x.
  const isBegun = isName(line.slice(1, 2)) && !line[1]!.refused && saidBy(line[1]) !== 'de'
  for (let end = isBegun ? 3 : 2; end < line.length; end++) {
    const { kind, isApart } = line[end]!
    const isObject = isApart && !/^(?:sign|mark|close|comma)$/.test(kind)
    const clauses = isObject ? readClauses(line.slice(0, end), command, BEFORE) : null
    if (clauses) return { end, clauses }
  }
  return undefined
}

function* matches(
  pattern: Pattern,
  line: Line,
  command: CasCommandSpec,
): Generator<{ end: number; clauses: Clauses }> {
  const [part, ...others] = pattern
  if (!part) {
    yield { end: 0, clauses: {} }
    return
  }
  const go = function* (taken: number, clauses: Clauses) {
    for (const rest of matches(others, line.slice(taken), command))
      yield { end: taken + rest.end, clauses: { ...clauses, ...rest.clauses } }
  }
  if ('words' in part) {
    if (part.words.includes(saidBy(line[0]))) yield* go(1, {})
    if (part.isOptional) yield* go(0, {})
    return
  }
  for (let end = 1; end <= line.length; end++) {
    if (end > 1 && line[end - 1]!.refused) return
    if (line[end - 1]!.kind === 'open') end = closeOf(line, end - 1) + 1
    const clauses = fill(part.field, line.slice(0, end), command)
    if (clauses) yield* go(end, clauses)
  }
}

/** In «despejar m de de = m(z + 2)», de is a name, too. */
const saidBy = (token: Token | undefined) => wordOf(token).replace('_', '')

/** What a field takes; null for what does not fit there, or where the command has no such field. */
function fill(field: string, said: Line, command: CasCommandSpec): Clauses | null {
  const has = (key: string) => command.fields.some((other) => other.key === key)
  switch (field) {
    case 'var':
      return has('var') && areNames(said) ? { var: namesIn(said) } : null
    case 'unknown':
      return command.op === 'solve' && areNames(said) ? { var: namesIn(said) } : null
    case 'side': {
      const dir = ({ derecha: '+', izquierda: '-' } as Record<string, string>)[wordOf(said[0])]
      return dir && has('dir') ? { dir } : null
    }
    case 'domain':
      if (command.op !== 'solve') return null
      return /^complejos?$/.test(wordOf(said[0]))
        ? { domain: 'complex' }
        : wordOf(said[0]) === 'reales'
          ? {}
          : null
    default: {
      // A derivative may be asked for at a point.
      const isValueOf = field === 'point' && command.op === 'diff'
      if ((!has(field) && !isValueOf) || said[0]!.refused) return null
      if (isValueOf && isName(said)) return { var: namesIn(said) }
      // x = 3 also names the variable.
      const names = said[1]?.text === '=' && isName(said.slice(0, 1))
      const value = names ? said.slice(2) : said
      const side =
        field === 'point' && value.length > 1 && /^[+-]$/.test(value.at(-1)!.text) && value.at(-1)!.text
      return {
        ...(names && { var: said.slice(0, 1) }),
        [field]: side ? value.slice(0, -1) : value,
        ...(side && { dir: side }),
      }
    }
  }
}

/** x, or x e y. */
const areNames = (said: Line) =>
  said.length % 2 === 1 &&
  said.every((token, at) =>
    at % 2 ? /^[,;ye]$/.test(wordOf(token)) : isName([token]) && !token.refused && !isDifferential(token),
  )
const namesIn = (said: Line) =>
  said
    .filter((_, at) => at % 2 === 0)
    .map(({ text }) => text)
    .join(', ')

import type { CasRequest } from '../../../engines/engine.ts'
import { closingAt, replaceCalls, splitTopLevel } from '../../../engines/text/command-bridge.ts'
import { lettersIn } from './letters.ts'

/**
 * A line that is one count, C(10, 3), or an equation of counts, V(n, 2) = 56 or n!/(n − 2)! = 20: these are answered with
 * their formulas, in natural numbers. Null for any other line. `defined` are names that the user has given another meaning.
 */
export function countRequest(text: string, defined: readonly string[]): CasRequest | null {
  const [head, name = ''] = /^([A-Za-z]+)\s*\(/.exec(text) ?? ['']
  if (head && closingAt(text, head.length - 1) === text.length - 1) {
    const args = splitTopLevel(text.slice(head.length, -1))
    const kind = defined.includes(name) ? undefined : kindOf(name, args)
    const [n, ...others] = args
    const r = kind === 'PR' ? `[${others.join(', ')}]` : others[0]
    return kind ? { op: 'comb', sub: 'count', expr: kind, n, ...(r && { r }) } : null
  }
  const [unknown, another] = lettersIn(withCountNames(text, defined), defined)
  if (!unknown || another || !/^[^=<>]*[^=<>!]=[^=<>]+$/.test(text)) return null
  let counts = text.includes('!')
  const expr = rewriteCounts(text, defined, (kind) => {
    counts = true
    return kind
  })
  return counts ? { op: 'comb', sub: 'solve', expr, var: unknown } : null
}

/** The counts inside a formula by the names of the algebra engine, where C, V and P alone are letters. */
export function withCountNames(text: string, defined: readonly string[]): string {
  return rewriteCounts(text, defined, (kind) => ENGINE_NAMES[kind] ?? kind)
}

function rewriteCounts(text: string, defined: readonly string[], nameOf: (kind: string) => string): string {
  return Object.keys(KINDS)
    .filter((name) => !defined.includes(name))
    .reduce((rewritten, name) => {
      const rename = (args: string[]) => {
        const kind = kindOf(name, args)
        return `${kind ? nameOf(kind) : name}(${args.join(', ')})`
      }
      return replaceCalls(rewritten, name, rename)
    }, text)
}

/** C(x + 1), with one argument, is a product. P(n, k) counts variations. */
function kindOf(name: string, { length }: string[]): string | undefined {
  const kind = KINDS[name] === 'P' && length === 2 ? 'V' : KINDS[name]
  const fits = kind === 'PR' ? length > 1 : length === (kind === 'P' || kind === 'PC' ? 1 : 2)
  return fits ? kind : undefined
}

const KINDS: Record<string, string> = {
  ...{ C: 'C', V: 'V', P: 'P', CR: 'CR', VR: 'VR', PR: 'PR', PC: 'PC' },
  ...{ nCr: 'C', binomial: 'C', nPr: 'V' },
}
const ENGINE_NAMES: Record<string, string> = { C: 'nCr', V: 'nPr', P: 'factorial' }

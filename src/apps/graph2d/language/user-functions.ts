import { DERIVATIVE } from '../../../engines/numeric/jets.ts'
import { closingBracket } from '../../../engines/text/brackets.ts'
import {
  graphConstantNames,
  graphFunctionNames,
  normalizeGraphText,
  substituteName,
} from '../../../engines/text/graph-text.ts'
import { classifyGraphLine, type GraphLineClass, splitHead } from './classify.ts'
import { LONGEST_FORMULA, TOO_LONG } from './formula.ts'

/** The line, as typed, of the object with that name or label. */
export type Lookup = (name: string) => string | undefined

/**
 * A function of the list, as text: its value, or a derivative, at a place that is given as text. The derivative of
 * order 0 is the value continued through a hole: 1 for sin(x)/x at 0.
 */
export type UserFunction = (at: string, order?: number) => string

/** Writes the functions of other lines into one line. `expand` does the same, and their macros, for those lines. */
export function createInliner(lookup: Lookup, expand: (normalized: string) => string) {
  const known = new Map<string, GraphLineClass | null>()
  const underWay = new Set<string>()

  /** What the line of that name is; null when there is none. */
  function lineOf(name: string): GraphLineClass | null {
    if (underWay.has(name)) throw new Error('Referencia circular entre funciones definidas.')
    if (!known.has(name)) {
      const src = lookup(name)
      underWay.add(name)
      known.set(name, src === undefined ? null : classifyGraphLine(expand(normalizeGraphText(src))))
      underWay.delete(name)
    }
    return known.get(name)!
  }

  /** The text with `f(2x)` and `f'(x)` written out. `own` is the function that the line itself defines. */
  function inlineCalls(text: string, own?: string): string {
    const call = /(?<![\p{L}_]\d*)([a-zA-Z]\d*)(['′’]{0,3}) ?\(/gu
    let [written, from] = ['', 0]
    for (let found = call.exec(text); found; found = call.exec(text)) {
      const [, name = '', primes = ''] = found
      const line = name === own ? null : lineOf(name)
      const f = line && asUserFunction(line)
      if (!f && primes) {
        throw new Error(
          line || name === own
            ? `«${name}» no es una función de x definida antes: no se puede derivar aquí.`
            : `${name}${primes}(x): primero define ${name}, p. ej. ${name}(x) = x^2.`,
        )
      }
      // Left as it is, a piecewise f(2) would be a slider f times 2.
      if (!f && line?.kind === 'function') throw new Error(cannotUse(name))
      const end = closingBracket(text, call.lastIndex - 1)
      if (!f || end < 0) continue
      written +=
        text.slice(from, found.index) +
        f(inlineCalls(text.slice(call.lastIndex, end), own), primes.length || undefined)
      if (written.length > LONGEST_FORMULA) throw new Error(TOO_LONG)
      from = call.lastIndex = end + 1
    }
    return written + text.slice(from)
  }

  /** A whole line with its calls written out; the head of a definition is no call. */
  function inlineLine(text: string): string {
    const { name, body } = splitHead(text)
    return text.slice(0, text.length - body.length) + inlineCalls(body, name)
  }

  /** What a macro or an area is given as a curve: the name of a line, or a line of its own. */
  function curveOf(arg: string): { line: GraphLineClass; name?: string } {
    const name = /^([a-z]\w*)(?: ?\(x\))?$/i.exec(arg)?.[1]
    const isFree = name && name !== 'x' && !graphFunctionNames.has(name) && !graphConstantNames.has(name)
    const line = isFree ? lineOf(name) : null
    if (line) return { line, name }
    if (isFree && name === arg && name.length > 1) {
      throw new Error(
        `No hay ninguna función «${name}» en la lista. Escribe su expresión, p. ej. derivada(x^2), o defínela antes: f(x) = …`,
      )
    }
    return { line: classifyGraphLine(expand(arg)) }
  }

  function functionOf(arg: string): UserFunction {
    const { line, name } = curveOf(arg)
    const f = asUserFunction(line)
    if (!f) throw new Error(name ? cannotUse(name) : `«${arg}» no es una función de x.`)
    return f
  }

  return { inlineCalls, inlineLine, curveOf, functionOf }
}

export type Inliner = ReturnType<typeof createInliner>

const cannotUse = (name: string) => `«${name}» no es una función de x (y = …): no se puede usar aquí.`

function asUserFunction({ kind, parts }: GraphLineClass): UserFunction | null {
  if (kind !== 'function' || parts.branches[0]!.cond) return null
  const { expr } = parts.branches[0]!
  return (at, order) => {
    if (order !== undefined)
      return `(${DERIVATIVE.call}(${substituteName(expr, parts.v, DERIVATIVE.variable)}, ${order}, ${at}))`
    return `(${substituteName(expr, parts.v, at)})`
  }
}

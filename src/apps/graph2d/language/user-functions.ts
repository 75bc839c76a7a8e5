import { DERIVATIVE } from '../../../engines/numeric/jets.ts'
import { closingBracket } from '../../../engines/text/brackets.ts'
import {
  graphConstantNames,
  graphFunctionNames,
  normalizeGraphText,
  substituteName,
} from '../../../engines/text/graph-text.ts'
import { classifyGraphLine, type GraphLineClass, splitHead } from './classify.ts'
import { LONGEST_FORMULA, TOO_LONG, writeCases } from './formula.ts'

/** A function of that name has been deleted, and lines still use it. */
export const GONE = Symbol('gone')
/** More than one line answers to that name. */
export const SEVERAL = Symbol('several')

/** The line, as typed, of the object with that name or label. `r =` asks for the only curve that is written so. */
export type Lookup = (name: string) => string | undefined | typeof GONE | typeof SEVERAL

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
    if (underWay.has(name)) throw new Error(CIRCULAR)
    if (!known.has(name)) {
      const src = lookup(name)
      if (src === GONE) throw new Error(missing(name))
      if (src === SEVERAL) {
        throw new Error(`Hay varias curvas «${name} …»: escribe la etiqueta de una, p. ej. ${name[0]}1.`)
      }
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
      const end = closingBracket(text, call.lastIndex - 1)
      if (name === own) throw new Error(CIRCULAR)
      const line = lineOf(name)
      const f = line && asUserFunction(line)
      if (!line && (primes || isCall(name, text.slice(call.lastIndex, end).trim()))) {
        throw new Error(missing(name, primes ? '' : ` Un producto se escribe ${name}·(…).`))
      }
      if (!f && primes) throw new Error(cannotUse(name))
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
    const name = /^([a-z]\w*)(?: ?\((x|theta)\))?$/i.exec(arg)?.[1]
    const isProduct = name === arg && /^[a-z]*x[a-z]*$/.test(name)
    const isFree = name && !isProduct && !graphFunctionNames.has(name) && !graphConstantNames.has(name)
    const line = isFree ? (lineOf(name) ?? lineOf(`${name} =`)) : null
    if (line) return { line, name }
    if (isFree) throw new Error(missing(name, ` Una recta horizontal se escribe y = ${name}.`))
    return { line: classifyGraphLine(expand(arg)) }
  }

  function functionOf(arg: string): UserFunction {
    const { line, name } = curveOf(arg)
    const f = asUserFunction(line)
    if (!f) throw new Error(name ? cannotUse(name) : `«${arg}» no es una función de x.`)
    return f
  }

  /** A function's name alone is no number: it would become a slider of the same name. */
  function refuseBareFunctions({ params }: GraphLineClass) {
    const name = params.find(
      (param) => typeof lookup(param) === 'string' && lineOf(param)?.kind === 'function',
    )
    if (name) throw new Error(`«${name}» es una función: escribe ${name}(x).`)
  }

  return { inlineCalls, inlineLine, curveOf, functionOf, refuseBareFunctions }
}

export type Inliner = ReturnType<typeof createInliner>

const cannotUse = (name: string) => `«${name}» no es una función de x (y = …): no se puede usar aquí.`

const CIRCULAR = 'Referencia circular entre funciones definidas.'

const missing = (name: string, otherwise = '') =>
  name === 'r'
    ? 'No hay ninguna curva «r» en la lista: defínela antes, p. ej. r = 1 + cos θ.'
    : `No hay ninguna función «${name}» en la lista: defínela antes, p. ej. ${name}(x) = x^2.${otherwise}`

/** Whether `name(inside)` can only be meant as a call: `a(x + 1)` is a product. */
function isCall(name: string, inside: string): boolean {
  if (/^[xyt]$/.test(name) || graphConstantNames.has(name)) return false
  return /^[fgh]$|^[^eE]\d/.test(name) || /^(x|t|theta)$/.test(inside)
}

function asUserFunction({ kind, parts }: GraphLineClass): UserFunction | null {
  if (kind !== 'function') return null
  const text = writeCases(parts.branches)
  return (at, order) => {
    if (order !== undefined)
      return `(${DERIVATIVE.call}(${substituteName(text, parts.v, DERIVATIVE.variable)}, ${order}, ${at}))`
    return `(${substituteName(text, parts.v, at)})`
  }
}

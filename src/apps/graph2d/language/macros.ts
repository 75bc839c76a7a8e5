import { normalizeSearchText } from '../../../domain/quantities/search-text.ts'
import { leastSquaresFit } from '../../../domain/statistics/regression/graph-fit.ts'
import { clamp } from '../../../engines/numeric/clamp.ts'
import { normalizeGraphText } from '../../../engines/text/graph-text.ts'
import { readCall, readTuple } from './brackets.ts'
import { classifyGraphLine, type GraphLineClass, isAreaWord } from './classify.ts'
import { derivativeEquation, fitEquation, lineEquation, taylorEquation } from './equations.ts'
import { compileFormula, compileNumbers, readConstant, type Values } from './formula.ts'
import { riemannSum } from './riemann.ts'
import { createInliner, type Inliner, type Lookup } from './user-functions.ts'
import { refuseSpace } from './vector-line.ts'

/** A line with its macro and the functions of other lines written out. */
export interface MacroExpansion {
  /** Normalised. */
  src: string
  /** For the list, under the line. */
  note?: string
  /** Of the curve that the program has found; nothing where it cannot be written. */
  equation?(values: Values): string | undefined
  /** Of a Riemann sum: the shape is so many strips of equal width. */
  strips?: number
  /** Of a normal: it is the upright line x = `at` whenever `slope` is 0. */
  upright?: { slope: string; at: string }
}

/** Reads a typed line among the others. The `inliner` reads the arguments of an area in the same company. */
export function readGraphLine(
  text: string,
  lookup: Lookup,
): MacroExpansion & { line: GraphLineClass; inliner: Inliner } {
  refuseSpace(text)
  const inliner: Inliner = createInliner(lookup, (other) => expandGraphMacros(other, inliner).src)
  const expansion = expandGraphMacros(normalizeGraphText(text), inliner)
  const line = classifyGraphLine(expansion.src)
  inliner.refuseBareFunctions(line)
  return { ...expansion, line, inliner }
}

export const isMacroCall = (text: string) => !!macroOf(readCall(text.trim())?.word ?? '')

const macroOf = (word: string) => MACROS.find(({ words }) => words.includes(word.toLowerCase()))

function expandGraphMacros(normalized: string, inliner: Inliner): MacroExpansion {
  const { word = '', args = [] } = readCall(normalized) ?? {}
  // An area looks its curves up by itself: they may be piecewise or polar.
  if (isAreaWord(word)) return { src: normalized }
  const macro = macroOf(word)
  const [, name, primes] = /^(?:y ?= ?)?([a-z]\d*)(['′’]{1,3}) ?\(x\)$/i.exec(normalized) ?? []
  if (name && primes) return derivative(name, primes.length, inliner)
  if (!macro) return { src: inliner.inlineLine(normalized) }
  const [least, most] = macro.takes
  if (args.length < least || args.length > most) {
    const hint = args.length > most ? '. Con comas decimales, separa los argumentos con punto y coma.' : ''
    throw new Error(`Uso: ${macro.usage.replace('tangente', word)}${hint}`)
  }
  const [first = '', ...rest] = args
  return macro.expand([first, ...rest.map((arg) => inliner.inlineCalls(arg))], inliner)
}

interface Macro {
  words: string[]
  /** How many arguments. */
  takes: [least: number, most: number]
  usage: string
  expand(args: string[], inliner: Inliner): MacroExpansion
}

const FIT_USAGE = 'ajuste((x1,y1), (x2,y2), …, lineal|cuadratica|cubica|exponencial|potencial|logaritmica)'

const MACROS: Macro[] = [
  {
    words: ['derivada', 'derivative', 'diff'],
    takes: [1, 2],
    usage: 'derivada(f) o derivada(f, 2)',
    expand([f, order = '1'], inliner) {
      const n = wholeNumber(order, 'En derivada(f, n), n debe ser un número entero (no admite deslizadores).')
      const drawn = clamp(n, 1, 6)
      const note = drawn === n ? undefined : `El orden va de 1 a 6: se dibuja la derivada de orden ${drawn}.`
      return { ...derivative(f!, drawn, inliner), note }
    },
  },
  {
    words: ['tangente', 'tangent'],
    takes: [2, 2],
    usage: 'tangente(f, a)',
    expand([arg, a], { functionOf }) {
      const f = functionOf(arg!)
      const numbers = compileNumbers([f(a!), f(a!, 1), a!])
      return {
        src: `y = ${f(a!, 1)} * (x - (${a})) + ${f(a!)}`,
        equation: (values) => lineThrough(numbers(values)),
        ...noteWithoutSlope(`${f(a!)} + ${f(a!, 1)}`),
      }
    },
  },
  {
    words: ['normal'],
    takes: [2, 2],
    usage: 'normal(f, a)',
    expand([arg, a], { functionOf }) {
      const f = functionOf(arg!)
      const slope = f(a!, 1)
      if (readConstant(slope) === 0) return { src: `x = ${a}` }
      const numbers = compileNumbers([f(a!), `-1/${slope}`, a!])
      return {
        src: `y = -(x - (${a})) / ${slope} + ${f(a!)}`,
        upright: { slope, at: a! },
        equation: (values) => lineThrough(numbers(values)),
        ...noteWithoutSlope(`${f(a!)} + ${slope}`),
      }
    },
  },
  {
    words: ['taylor'],
    takes: [2, 3],
    usage: 'taylor(f, a, n)',
    expand([arg, a, degree = '3'], { functionOf }) {
      const f = functionOf(arg!)
      const refusal =
        'En taylor(f, a, n), n debe ser un número entero (no admite deslizadores). Si lo omites, n = 3.'
      const asked = wholeNumber(degree, refusal)
      const n = clamp(asked, 0, 12)
      const note = n === asked ? undefined : `El grado va de 0 a 12: se dibuja el polinomio de grado ${n}.`
      const terms = Array.from({ length: n }, (_, k) => `${f(a!, k + 1)} / ${k + 1}! * (x - (${a}))^${k + 1}`)
      const coefficients = compileNumbers(
        Array.from({ length: n + 1 }, (_, k) => `${f(a!, k)} / ${k}!`).concat(a!),
      )
      return {
        src: `y = ${[f(a!, 0), ...terms].join(' + ')}`,
        note,
        equation(values) {
          const numbers = coefficients(values)
          return taylorEquation(numbers.slice(0, -1), numbers.at(-1)!)
        },
        ...noteWithoutSlope(f(a!, n)),
      }
    },
  },
  {
    words: ['inversa', 'inverse'],
    takes: [1, 3],
    usage: 'inversa(f) o inversa(f, a, b)',
    expand: ([f, a = '-10', b = '10'], { functionOf }) => ({
      src: `(${functionOf(f!)('t')}, t), ${a} <= t <= ${b}`,
    }),
  },
  {
    words: ['riemann'],
    takes: [3, 5],
    usage: 'riemann(f, a, b, n, izq|der|medio|trapecio|simpson)',
    expand: ([f, a, b, n, kind], { functionOf }) => riemannSum(functionOf(f!), a!, b!, n, kind),
  },
  {
    words: ['ajuste', 'fit', 'regresion', 'regresión'],
    takes: [2, Infinity],
    usage: FIT_USAGE,
    expand(args) {
      const last = args.at(-1)!
      const model = last[0] === '(' ? 'lineal' : normalizeSearchText(last)
      const points = args.filter((arg) => arg[0] === '(').map((arg) => readTuple(arg)?.map(coordinate) ?? [])
      if (points.length < 2 || !points.every((point) => point.length === 2 && point.every(Number.isFinite))) {
        throw new Error(`Uso: ${FIT_USAGE}`)
      }
      const fit = leastSquaresFit(points, model)
      return {
        src: `y = ${fit.expr}`,
        note: `${fit.name}: ${fitEquation(fit, points)} · R² = ${fit.r2.toFixed(6)} (${points.length} puntos)`,
      }
    },
  },
]

function derivative(arg: string, order: number, { functionOf }: Inliner): MacroExpansion {
  const f = functionOf(arg)
  const drawn = f('x', order)
  return { src: `y = ${drawn}`, equation: (values) => derivativeEquation(f('x'), order, drawn, values) }
}

function lineThrough([y = 0, slope = 0, x = 0]: number[]) {
  const constant = y - slope * x
  return lineEquation(Math.abs(constant) < 1e-14 * Math.abs(y) ? 0 : constant, slope)
}

/** A sheet sends thousands of plain numbers. */
const coordinate = (text: string) => (/^-?[\d.]+(e[+-]?\d+)?$/.test(text) ? Number(text) : readConstant(text))

function wholeNumber(text: string, refusal: string): number {
  const value = readConstant(text)
  if (Number.isNaN(value)) throw new Error(refusal)
  return Math.round(value)
}

/** Says why nothing is drawn, when that does not hang on a slider. */
function noteWithoutSlope(derivative: string): { note?: string } {
  const isFixed = !classifyGraphLine(derivative).params.length
  const isMissing = isFixed && !Number.isFinite(compileFormula(derivative, ['x'])({})(0))
  return isMissing ? { note: 'La función no es derivable en ese punto.' } : {}
}

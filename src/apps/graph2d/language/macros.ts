import { normalizeSearchText } from '../../../domain/quantities/search-text.ts'
import { leastSquaresFit } from '../../../domain/statistics/regression/graph-fit.ts'
import { clamp } from '../../../engines/numeric/clamp.ts'
import { refuseLetterE } from '../../../engines/text/constant-as-letter.ts'
import { guessesIn, guessTexts } from '../../../engines/tree/number-marks.ts'
import { partsOf, type Tree } from '../../../engines/tree/tree.ts'
import { writeText } from '../../../engines/tree/write-text.ts'
import { classifyGraphLine, type GraphLineClass, isAreaWord, splitHead } from './classify.ts'
import { derivativeEquation, fitEquation, lineEquation, taylorEquation } from './equations.ts'
import { compileFormula, compileNumbers, readConstant, type Values } from './formula.ts'
import { collectNames, formula, itemsOf, normalizeGraphText } from './line.ts'
import { riemannSum } from './riemann.ts'
import { asEquation, calledIn, createInliner, type Inliner, type Lookup } from './user-functions.ts'
import { pointsOf, refuseSpace } from './vector-line.ts'

/** A line with its macro and the functions of other lines written out. */
export interface MacroExpansion {
  src: Tree
  /** For the list, under the line. */
  note?: string
  /** Of the curve that the program has found; nothing where it cannot be written. */
  equation?(values: Values): string | undefined
  /** Of a Riemann sum: the shape is so many strips of equal width. */
  strips?: number
  /** Of a normal: it is the upright line x = `at` whenever `slope` is 0. */
  upright?: { slope: Tree; at: Tree }
}

/** Reads a typed line among the others. The `inliner` reads the arguments of an area in the same company. */
export function readGraphLine(
  text: string,
  lookup: Lookup,
): MacroExpansion & { line: GraphLineClass; inliner: Inliner; numerals: string[] } {
  refuseSpace(text)
  if (pointsOf(text).length) throw new Error('Escribe cada punto en su propia línea.')
  const inliner: Inliner = createInliner(lookup, (other) => expandGraphMacros(other, inliner).src)
  const tree = normalizeGraphText(text, calledIn(lookup))
  const { body } = splitHead(tree)
  const isMacro = body.kind === 'call' && (macroOf(body.name) || isAreaWord(body.name))
  const expansion = expandGraphMacros(isMacro ? tree : asEquation(tree, text, lookup), inliner)
  const line = classifyGraphLine(expansion.src)
  inliner.refuseBareFunctions(line, line.kind === 'function' ? splitHead(tree).name : undefined)
  const letters = 'v' in line.parts ? [...line.params, line.parts.v] : line.params
  refuseLetterE(writeText(tree), letters)
  const { note = noteOfMotion(tree, line) } = expansion
  return { ...expansion, note, line, inliner, numerals: guessTexts(guessesIn(tree)) }
}

/** In y = 20t − 5t², t has a slider, and the line is as high as y is then. */
function noteOfMotion(tree: Tree, { params }: GraphLineClass): string | undefined {
  const [head, body] = tree.kind === 'operation' && tree.sign === '=' ? tree.parts : []
  const isMotion = head?.kind === 'name' && /^[xy]$/.test(head.name) && params.includes('t')
  if (!isMotion || ['x', 'y'].some((name) => collectNames(body!).has(name))) return undefined
  return `Aquí t es un deslizador. La gráfica en función de t es ${head.name}(t) = …`
}

export const isMacroCall = (text: string) => !!macroOf(/^\s*(\p{L}+) *\(/u.exec(text)?.[1] ?? '')

const macroOf = (word: string) => MACROS.find(({ words }) => words.includes(word.toLowerCase()))

function expandGraphMacros(line: Tree, inliner: Inliner): MacroExpansion {
  const { name: own, v, body } = splitHead(line)
  const isHeaded = body.kind === 'operation' && body.sign === '=' && writeText(body.parts[0]!) === 'y'
  const call = isHeaded ? body.parts[1]! : v === 'x' ? body : line
  if (call.kind !== 'call') return { src: inliner.inlineLine(line) }
  const { name: word, parts: args } = call
  // An area looks its curves up by itself: they may be piecewise or polar. It is no function F(x).
  if (isAreaWord(word)) return { src: v ? line : call }
  const primes = /^[a-z]\d*('{1,3})$/i.exec(word)?.[1]
  // f(x) = f′(x) asks for a function, and is no derivative of another f.
  if (primes && word !== `${own}${primes}` && writeText(args[0]!) === 'x')
    return derivative({ kind: 'name', name: word.slice(0, -primes.length) }, primes.length, inliner)
  const macro = macroOf(word)
  if (!macro) return { src: inliner.inlineLine(line) }
  const [least, most] = macro.takes
  if (args.length < least || args.length > most) {
    const hint = args.length > most ? '. Con comas decimales, separa los argumentos con punto y coma.' : ''
    throw new Error(`Uso: ${macro.usage.replace('tangente', word)}${hint}`)
  }
  const [first, ...rest] = args
  return macro.expand([first!, ...rest.map((arg) => inliner.inlineCalls(arg))], inliner)
}

interface Macro {
  words: string[]
  /** How many arguments. */
  takes: [least: number, most: number]
  usage: string
  expand(args: Tree[], inliner: Inliner): MacroExpansion
}

const FIT_USAGE = 'ajuste((x1,y1), (x2,y2), …, lineal|cuadratica|cubica|exponencial|potencial|logaritmica)'

const MACROS: Macro[] = [
  {
    words: ['derivada', 'derivative', 'diff', 'derivar'],
    takes: [1, 3],
    usage: 'derivada(f) o derivada(f, 2)',
    expand([f, ...others], inliner) {
      // diff(x^2, x) is written for the algebra engine.
      const [order = ONE, more] = others.filter((one, k) => k || writeText(one) !== 'x')
      if (more) throw new Error('Uso: derivada(f) o derivada(f, 2)')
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
      const [height, slope] = [f(a!), f(a!, 1)]
      const numbers = compileNumbers([height, slope, a!])
      return {
        src: formula('s*(x - a) + h', { s: slope, a: a!, h: height }),
        equation: (values) => lineThrough(numbers(values)),
        ...noteWithoutSlope(formula('h + s', { h: height, s: slope })),
      }
    },
  },
  {
    words: ['normal'],
    takes: [2, 2],
    usage: 'normal(f, a)',
    expand([arg, a], { functionOf }) {
      const f = functionOf(arg!)
      const [height, slope] = [f(a!), f(a!, 1)]
      if (readConstant(slope) === 0) return { src: formula('x = a', { a: a! }) }
      const numbers = compileNumbers([height, formula('-1/s', { s: slope }), a!])
      return {
        src: formula('-(x - a)/s + h', { s: slope, a: a!, h: height }),
        upright: { slope, at: a! },
        equation: (values) => lineThrough(numbers(values)),
        ...noteWithoutSlope(formula('h + s', { h: height, s: slope })),
      }
    },
  },
  {
    words: ['taylor'],
    takes: [2, 3],
    usage: 'taylor(f, a, n)',
    expand([arg, a, degree = THREE], { functionOf }) {
      const f = functionOf(arg!)
      const refusal =
        'En taylor(f, a, n), n debe ser un número entero (no admite deslizadores). Si lo omites, n = 3.'
      const asked = wholeNumber(degree, refusal)
      const n = clamp(asked, 0, 12)
      const note = n === asked ? undefined : `El grado va de 0 a 12: se dibuja el polinomio de grado ${n}.`
      const coefficients = Array.from({ length: n + 1 }, (_, k) => formula(`c/${k}!`, { c: f(a!, k) }))
      const numbers = compileNumbers([...coefficients, a!])
      return {
        src: coefficients.reduce((sum, c, k) => formula(`s + c*(x - a)^${k}`, { s: sum, c, a: a! })),
        note,
        equation(values) {
          const found = numbers(values)
          return taylorEquation(found.slice(0, -1), found.at(-1)!)
        },
        ...noteWithoutSlope(f(a!, n)),
      }
    },
  },
  {
    words: ['inversa', 'inverse'],
    takes: [1, 3],
    usage: 'inversa(f) o inversa(f, a, b)',
    expand: ([f, a = formula('-10'), b = formula('10')], { functionOf }) => ({
      src: formula('(f; t), a <= t <= b', { f: functionOf(f!)(formula('t')), a, b }),
    }),
  },
  {
    words: ['riemann'],
    takes: [3, 5],
    usage: 'riemann(f, a, b, n, izq|der|medio|trapecio|simpson)',
    expand: ([f, a, b, n, kind], { functionOf }) =>
      riemannSum(functionOf(f!), a!, b!, n, kind && wordsOf(kind)),
  },
  {
    words: ['ajuste', 'fit', 'regresion', 'regresión'],
    takes: [2, Infinity],
    usage: FIT_USAGE,
    expand(args) {
      const last = args.at(-1)!
      const isPoint = (arg: Tree) => arg.kind === 'bracket'
      // An «ajuste» is cuadrático, a «regresión» cuadrática.
      const model = isPoint(last) ? 'lineal' : normalizeSearchText(wordsOf(last)).replace(/co$/, 'ca')
      const points = args.filter(isPoint).map((arg) => itemsOf(arg, '(').map(readConstant))
      if (points.length < 2 || !points.every((point) => point.length === 2 && point.every(Number.isFinite))) {
        throw new Error(`Uso: ${FIT_USAGE}`)
      }
      const fit = leastSquaresFit(points, model)
      return {
        src: formula(fit.expr),
        note: `${fit.name}: ${fitEquation(fit)} · R² = ${fit.r2.toFixed(6)} (${points.length} puntos)`,
      }
    },
  },
]

const [ONE, THREE] = [formula('1'), formula('3')]

/** The words of an argument that says of what kind something is: punto medio. */
const wordsOf = (tree: Tree): string =>
  tree.kind === 'name' ? tree.name : partsOf(tree).map(wordsOf).join(' ')

function derivative(arg: Tree, order: number, { functionOf }: Inliner): MacroExpansion {
  const f = functionOf(arg)
  const x = formula('x')
  const drawn = f(x, order)
  return { src: drawn, equation: (values) => derivativeEquation(f(x), order, drawn, values) }
}

function lineThrough([y = 0, slope = 0, x = 0]: number[]) {
  const constant = y - slope * x
  return lineEquation(Math.abs(constant) < 1e-14 * Math.abs(y) ? 0 : constant, slope)
}

function wholeNumber(tree: Tree, refusal: string): number {
  const value = readConstant(tree)
  if (Number.isNaN(value)) throw new Error(refusal)
  return Math.round(value)
}

/** Says why nothing is drawn, when that does not hang on a slider. */
function noteWithoutSlope(derivative: Tree): { note?: string } {
  const isFixed = !classifyGraphLine(derivative).params.length
  const isMissing = isFixed && !Number.isFinite(compileFormula(derivative, ['x'])({})(0))
  return isMissing ? { note: 'La función no es derivable en ese punto.' } : {}
}

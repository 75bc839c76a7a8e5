import { integrate } from '../../../engines/numeric/analysis/integral.ts'
import { operation, type Tree } from '../../../engines/tree/tree.ts'
import { withinTime } from '../geometry/time-limit.ts'
import { formatNumber } from '../numbers.ts'
import { classifyGraphLine } from './classify.ts'
import { compileFormula, readConstant } from './formula.ts'
import { formula } from './line.ts'
import type { UserFunction } from './user-functions.ts'

/** The region under the steps, trapezoids or parabolas of a sum, and what the sum is worth. */
export function riemannSum(f: UserFunction, a: Tree, b: Tree, count?: Tree, word = 'izq') {
  const rule = RULES.find(({ words }) => words.includes(word.toLowerCase()))
  if (!rule) throw new Error('Tipo de suma: izq, der, medio, trapecio o simpson.')
  const typed = count ? readConstant(count) : 8
  if (!(typed >= 1 && Number.isFinite(typed))) {
    throw new Error(
      'En riemann(f, a, b, n, tipo), n debe ser un número entero ≥ 1 (no admite deslizadores). Si lo omites, n = 8.',
    )
  }
  const { name, nodes, span = 1 } = rule
  const strips = Math.ceil(Math.min(10_000, Math.round(typed)) / span)
  const width = formula(`(b - a)/${strips}`, { a, b })
  const strip = formula(`min(${strips - 1}, floor((x - a)/w))`, { a, w: width })
  const part = formula('(x - a)/w - s', { a, w: width, s: strip })
  // Lagrange's polynomial through the nodes of the strip that holds x.
  const terms = nodes.map(([place]) => {
    const factors = nodes
      .filter(([other]) => other !== place)
      .map(([other]) => `*(p - ${other})/(${place - other})`)
    const height = f(formula(`a + w*(s + ${place})`, { a, w: width, s: strip }))
    return formula(`h${factors.join('')}`, { h: height, p: part })
  })
  const hint = count === undefined ? ' (n = 8 por omisión: añade n como cuarto dato)' : ''
  return {
    src: formula('area(f; a; b)', { f: terms.reduce((sum, term) => operation('+', sum, term)), a, b }),
    note: `Suma de Riemann (${name}, n = ${strips * span})${values(f(formula('x')), readConstant(a), readConstant(b), strips, rule)}${hint}`,
    strips,
  }
}

interface Rule {
  words: string[]
  name: string
  /** Places within a strip, from 0 to 1, and their weights. */
  nodes: [place: number, weight: number][]
  /** Subintervals to a strip. */
  span?: number
}

// biome-ignore format: a table
const RULES: Rule[] = [
  { words: ['izq', 'izquierda', 'left'], name: 'izquierda', nodes: [[0, 1]] },
  { words: ['der', 'derecha', 'right'], name: 'derecha', nodes: [[1, 1]] },
  { words: ['medio', 'punto medio', 'mid', 'centro', 'central'], name: 'punto medio', nodes: [[0.5, 1]] },
  { words: ['trapecio', 'trapecios', 'trap'], name: 'trapecios', nodes: [[0, 1 / 2], [1, 1 / 2]] },
  { words: ['simpson'], name: 'Simpson', nodes: [[0, 1 / 6], [0.5, 4 / 6], [1, 1 / 6]], span: 2 },
]

/** Nothing when they hang on a slider, or cannot be computed. */
function values(height: Tree, a: number, b: number, strips: number, { nodes }: Rule): string {
  if (!Number.isFinite(b - a) || classifyGraphLine(height).params.length) return ''
  const computed = withinTime((timed) => {
    const f = timed(compileFormula(height, ['x'])({}))
    const width = (b - a) / strips
    let [sum, size] = [0, 0]
    for (let k = 0; k < strips; k++) {
      for (const [place, weight] of nodes) {
        const term = weight * width * f(a + width * (k + place))
        sum += term
        size += Math.abs(term)
      }
    }
    return { sum: Math.abs(sum) < 1e-14 * size ? 0 : sum, integral: integrate(f, a, b, { tol: 1e-12 }) }
  })
  if (!computed || !Number.isFinite(computed.sum)) return ''
  const { sum, integral } = computed
  const written = `: S = ${formatNumber(sum, 10)}`
  if (integral.kind !== 'value') return written
  const error =
    Math.abs(sum - integral.value) <= integral.error + 1e-14 * Math.abs(sum) ? 0 : sum - integral.value
  return `${written} · ∫ ≈ ${formatNumber(integral.value, 10)} · error = ${formatNumber(error, 3)}`
}

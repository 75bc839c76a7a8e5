/** The equation a·f(B·x + C) + D = k, solved as at school. */
import { netSum } from '../../../domain/geometry/cancellation.ts'
import { exactLatex, polynomialLatex } from '../../../domain/geometry/coordinate-latex.ts'
import type { Failure, StepRecord } from '../../../engines/engine.ts'
import { RAD_TO_DEG } from '../../../engines/numeric/format.ts'
import {
  angleLatex,
  equalToRadians,
  numberText,
  piLatex,
  radiansLatex,
  signBefore,
  signBeforeRadians,
} from '../numbers.ts'

/** No list of solutions is longer. */
export const MOST_SOLUTIONS = 200

export interface BasicEquation {
  f: 'sin' | 'cos' | 'tan'
  a: number
  B: number
  C: number
  D: number
  k: number
}

/** x = offset + period·k for every whole k. */
export interface Family {
  offset: number
  period: number
  latex: string
  inDegrees: string
}

export type TrigEquationResult = ({ ok: true; families: Family[] } | Failure) & { steps: StepRecord[] }

export function solveBasicTrigEquation({ f, a, B, C, D, k }: BasicEquation): TrigEquationResult {
  if (a === 0 || B === 0) return { ok: false, error: 'a y B deben ser distintos de cero.', steps: [] }
  const quotient = netSum(k, -D) / a
  const isExtreme = f !== 'tan' && Math.abs(Math.abs(quotient) - 1) <= 1e-12
  const w = isExtreme ? Math.sign(quotient) : quotient
  const { name, inverse, period, why, partner } = FUNCTIONS[f]
  // Next to 1, a few decimals would hide on which side of it the value lies.
  const isNearOne = !isExtreme && Math.abs(Math.abs(w) - 1) < 1e-4
  const wText = numberText(w, isNearOne ? 13 : 4)
  const wLatex = isNearOne ? wText.replace('−', '-') : exactLatex(w)
  const sum = (...terms: [number, string][]) => polynomialLatex(terms, ' ', coefficientLatex)
  const over = (top: string, bottom: number) =>
    bottom === 1 ? top : `\\frac{${top}}{${coefficientLatex(bottom)}}`
  const isPlain = B === 1 && C === 0
  const u = isPlain ? 'x' : 'u'
  const quotientLatex = over(D ? `${k ? exactLatex(k) : ''} - ${subtrahend(D)}` : exactLatex(k), a)
  const steps: StepRecord[] = [
    {
      title: 'Despejar la función',
      latex: `\\${f} ${u} = ${quotientLatex === wLatex ? '' : `${quotientLatex} = `}${wLatex}${isPlain ? '' : `,\\quad\\allowbreak u = ${sum([B, 'x'], [C, ''])}`}`,
    },
  ]
  if (f !== 'tan' && Math.abs(w) > 1) {
    steps.push({
      title: 'Sin solución',
      latex: `\\left|${wLatex}\\right| > 1`,
      why: `El ${name} solo toma valores en [−1, 1].`,
    })
    return { ok: false, error: `No hay solución: |${wText}| > 1.`, steps }
  }

  const first = inverse(w)
  const principal = partner && !isExtreme ? [first, partner(first)] : [first]
  const families = principal.map((value) => {
    const [offset, step] = [netSum(value, -C) / B, period / Math.abs(B)]
    return {
      offset,
      period: step,
      latex: `x ${equalToFamily(offset, step)}`,
      inDegrees: `x ${signBefore([offset * RAD_TO_DEG, step * RAD_TO_DEG])} ${offset ? `${angleLatex(offset * RAD_TO_DEG)} + ` : ''}${angleLatex(step * RAD_TO_DEG)}\\,k`,
    }
  })
  const inU = principal.map((value) => `${u} ${equalToFamily(value, period)}`)
  steps.push(
    {
      title: 'Valor principal',
      latex: `${u}_0 = \\arc${f}\\left(${wLatex}\\right) ${equalToRadians(first)}`,
      why,
    },
    {
      title: isPlain ? 'Solución general' : 'Solución general en u',
      latex: `${inU.join('\\quad\\text{o}\\quad ')},\\quad\\allowbreak k\\in\\mathbb{Z}`,
    },
  )
  if (!isPlain) {
    steps.push({
      title: 'Despejar x',
      latex: `x = ${over(sum([1, 'u'], [-C, '']), B)} \\Rightarrow ${families.map(({ latex }) => latex).join('\\ \\text{o}\\ ')},\\ k\\in\\mathbb{Z}`,
      why: 'Lo que se hace con el ángulo se hace también con el periodo.',
    })
  }
  return { ok: true, families, steps }
}

/** The smallest members of the families between lo and hi, in order, and how many there are in all. */
export function solutionsBetween(
  families: Family[],
  lo: number,
  hi: number,
): { smallest: number[]; count: number } {
  const found = new Set<number>()
  let count = 0
  for (const { offset, period } of families) {
    const slack = Math.min(1e-9, (1e-9 * (hi - lo)) / period)
    const first = Math.ceil((lo - offset) / period - slack)
    const members = Math.floor((hi - offset) / period + slack) - first + 1
    count += members
    for (let i = 0; i < Math.min(members, MOST_SOLUTIONS); i++)
      found.add(netSum(offset, (first + i) * period))
  }
  return { smallest: [...found].sort((x, y) => x - y).slice(0, MOST_SOLUTIONS), count }
}

/** `partner` gives the other angle of a period with the same value. */
const FUNCTIONS = {
  sin: {
    name: 'seno',
    inverse: Math.asin,
    period: 2 * Math.PI,
    partner: (u: number) => Math.PI - u,
    why: 'El seno es igual en α y en π − α.',
  },
  cos: {
    name: 'coseno',
    inverse: Math.acos,
    period: 2 * Math.PI,
    partner: (u: number) => -u,
    why: 'El coseno es igual en α y en −α.',
  },
  tan: {
    name: 'tangente',
    inverse: Math.atan,
    period: Math.PI,
    partner: null,
    why: 'La tangente tiene periodo π: una familia de soluciones.',
  },
}

/** A closed form that is a sum, such as 1 + √2, stands in brackets. */
function coefficientLatex(x: number): string {
  const latex = piLatex(x) ?? exactLatex(x)
  return /^-?\d+[+-]|\\times/.test(latex) ? `\\left(${latex}\\right)` : latex
}

const subtrahend = (x: number) => (x < 0 ? `\\left(${exactLatex(x)}\\right)` : coefficientLatex(x))

function equalToFamily(offset: number, period: number): string {
  const turns = `${radiansLatex(period)}\\,k`.replace(/^1\\,/, '')
  return `${signBeforeRadians([offset, period])} ${offset ? `${radiansLatex(offset)} + ` : ''}${turns}`
}

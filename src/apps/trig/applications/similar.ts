import type { Failure, StepRecord } from '../../../engines/engine.ts'
import { equalTo, numberLatex } from '../numbers.ts'
import { solveTriangle } from '../triangle/solver.ts'

/** `k` is the ratio of the second triangle to the first; null when they are not similar. */
export function compareSimilarTriangles(
  sides1: number[],
  sides2: number[],
): { ok: true; k: number | null; steps: StepRecord[] } | Failure {
  for (const [a, b, c] of [sides1, sides2]) {
    const solved = solveTriangle({ a, b, c })
    if (!solved.ok) return solved
  }
  const sorted = (sides: number[]) => [...sides].sort((x, y) => x - y)
  const [first, second] = [sorted(sides1), sorted(sides2)]
  const ratios = second.map((side, at) => side / first[at]!)
  const k = ratios[0]!
  const isSimilar = ratios.every((ratio) => Math.abs(ratio - k) < 1e-9 * k)
  const listed = (sides: number[]) => sides.map((side) => numberLatex(side)).join(',\\ ')
  const quotient = (ratio: number, at: number) =>
    `\\frac{${numberLatex(second[at]!)}}{${numberLatex(first[at]!)}} ${equalTo(ratio, 6)}`
  const steps = [
    {
      title: 'Lados ordenados',
      latex: `${listed(first)}\\quad\\text{y}\\quad ${listed(second)}`,
      why: 'Se emparejan de menor a mayor.',
    },
    {
      title: 'Razones',
      latex: ratios.map(quotient).join(',\\quad\\allowbreak '),
      why: isSimilar
        ? 'Las tres razones coinciden: son semejantes (LLL).'
        : 'Las razones no coinciden: no son semejantes.',
    },
  ]
  if (isSimilar) {
    steps.push({
      title: 'Consecuencias',
      latex: `k ${equalTo(k, 6)},\\quad\\allowbreak \\frac{P'}{P} = k,\\quad\\allowbreak \\frac{A'}{A} = k^2 ${equalTo(k * k, 6)}`,
      why: 'Los perímetros escalan con k y las áreas con k².',
    })
  }
  return { ok: true, k: isSimilar ? k : null, steps }
}

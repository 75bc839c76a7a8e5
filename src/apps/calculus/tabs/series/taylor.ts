import type { StepRecord } from '../../../../engines/engine.ts'
import type { GetCas } from '../../../../kit/frames/tool-frame.ts'
import { rangeAround } from '../../../../kit/plot/painters/data.ts'
import { calcTable } from '../../tools/controls.ts'
import { formatCalcNumber, withoutResidue } from '../../tools/numbers.ts'
import type { CalcResult } from '../../tools/output.ts'
import { engineFunction, engineNumber, readCount } from '../../tools/reading.ts'
import { runCasOp } from '../../tools/requests.ts'

/** What the engine knows of a Taylor series; all LaTeX but `polyText`. */
interface TaylorInfo {
  aLatex: string
  coeffs: string[]
  poly: string
  polyText: string
  sum?: string
  radius?: string
  /** A name, ": " and a formula. */
  radiusMethod?: string
  radiusNum?: number
  ends?: { x: string; conv: boolean | null }[]
}

export async function taylorSeriesRun(
  getCas: GetCas,
  { expr, point, order, x1 }: Record<'expr' | 'point' | 'order' | 'x1', string>,
): Promise<CalcResult> {
  const { count: n, remark } = readCount('grado n', order, 6, 0, 30)
  const answer = await runCasOp(getCas, {
    op: 'taylor_info',
    expr,
    point: point || '0',
    order: n,
    term: true,
  })
  const info: TaylorInfo = JSON.parse(answer.text)
  const centre = engineNumber(point || '0')
  const f = engineFunction(expr)
  const half = info.radiusNum ? Math.min(Math.max(2 * info.radiusNum, 3), 12) : 6
  const heights = f && rangeAround(f, centre, half)
  return {
    latex: `T_{${n}}(x) = ${info.poly}`,
    steps: [...coefficientSteps(info, n), ...seriesSteps(info)],
    warnings: [...answer.warnings, ...remark],
    extra: x1 ? errorTable(expr, info.polyText, n, engineNumber(x1)) : undefined,
    plot: {
      curves: [
        { expr, label: 'f' },
        { expr: info.polyText, label: `T${n}`, role: 'tan' },
      ],
      vlines: [{ x: centre }],
      xrange: [centre - half, centre + half],
      yrange: heights,
      ylimits: heights,
    },
  }
}

function coefficientSteps({ aLatex: a, coeffs }: TaylorInfo, n: number): StepRecord[] {
  const base = a === '0' ? 'x' : `\\left(x - ${/[+-]/.test(a) ? `\\left(${a}\\right)` : a}\\right)`
  const coefficient = (k: number | string) => `\\frac{f^{(${k})}\\left(${a}\\right)}{${k}!}`
  return [
    {
      title: 'Fórmula',
      latex: `T_{${n}}(x) = \\sum_{k=0}^{${n}} ${coefficient('k')} ${base}^k`,
      why: 'Cada coeficiente iguala la derivada k-ésima de f en a.',
    },
    ...coeffs.map((value, k) => ({ title: `k = ${k}`, latex: `${coefficient(k)} = ${value}` })),
  ]
}

function seriesSteps({ sum, radius, radiusMethod = '', ends }: TaylorInfo): StepRecord[] {
  const steps: StepRecord[] = sum
    ? [{ title: 'Término general (serie completa)', latex: `f(x) = ${sum}` }]
    : []
  const [method = '', detail = ''] = radiusMethod.split(': ')
  if (radius) {
    const why = `${method.replace('\\mathbb{C}', 'ℂ')}.`
    steps.push({ title: 'Radio de convergencia', latex: stacked([detail, `R = ${radius}`]), why })
  }
  if (ends) {
    const verdict = (conv: boolean | null) => (conv ? 'converge' : conv === false ? 'diverge' : 'no decidido')
    const latex = stacked(ends.map(({ x, conv }) => `x = ${x}:\\ \\text{${verdict(conv)}}`))
    steps.push({
      title: 'Extremos del intervalo',
      latex,
      why: 'El radio no dice qué pasa justo en el borde.',
    })
  }
  return steps
}

const stacked = (lines: string[]) => `\\begin{aligned}&${lines.join('\\\\[4pt] &')}\\end{aligned}`

function errorTable(expr: string, polyText: string, n: number, x: number): HTMLElement | undefined {
  const [f, polynomial] = [engineFunction(expr), engineFunction(polyText)]
  if (!f || !polynomial) return undefined
  const [exact, near] = [f(x), polynomial(x)]
  const row = [
    formatCalcNumber(x, 8),
    formatCalcNumber(exact, 12),
    formatCalcNumber(near, 12),
    formatCalcNumber(Math.abs(withoutResidue(exact - near, exact / 100)), 3),
  ]
  return calcTable(['x', 'f(x)', `T${n}(x)`, 'error |f − Tₙ|'], [row], 'Error de la aproximación')
}

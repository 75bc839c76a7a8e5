import type { CasPlotSpec, StepRecord } from '../../../../engines/engine.ts'
import { integrate } from '../../../../engines/numeric/analysis/integral.ts'
import { type GetCas, tgLatex } from '../../../../kit/frames/tool-frame.ts'
import { ElementBuilder as h } from '../../../../shell/ui/dom.ts'
import type { CalcResult } from '../../tools/output.ts'
import { engineFunction, engineNumber, readCount, renamed } from '../../tools/reading.ts'
import { runCasOp } from '../../tools/requests.ts'
import type { CalcTabContext } from '../../tools/tool.ts'

/** All LaTeX. The special cases are the n for which the general formula does not hold. */
type FourierInfo = Record<'a0' | 'an' | 'bn' | 'cn' | 'series', string> &
  Record<'anSpecial' | 'bnSpecial', [n: number, value: string][]>

/** `expr` from `from`·L to `to`·L. */
interface Piece {
  expr: string
  from: number
  to: number
}

export async function fourierSeriesRun(
  getCas: GetCas,
  { expr, expr2, kind, N, ...values }: Record<'expr' | 'expr2' | 'L' | 'kind' | 'N', string>,
  { ctx }: CalcTabContext,
): Promise<CalcResult> {
  const L = values.L || 'pi'
  if (!(engineNumber(L) > 0)) throw new Error('L debe ser un número positivo.')
  const pieces: Piece[] = [{ expr, from: kind === 'full' ? -1 : 0, to: expr2 ? 0 : 1 }]
  if (expr2) pieces.push({ expr: expr2, from: 0, to: 1 })
  const end = (times: number) => [`-(${L})`, '0', L][times + 1]
  const sent = pieces.map(({ expr, from, to }) => ({ expr, a: end(from), b: end(to) }))
  const answer = await runCasOp(getCas, { op: 'fourier_coeffs', pieces: sent, L, kind })
  const info: FourierInfo = JSON.parse(answer.text)
  const { count, remark } = readCount('N', N, 8, 1, 60)
  const plot = seriesPlot(pieces, engineNumber(L), kind, count)
  const note = ' (suma parcial dibujada); en los saltos converge al punto medio (Dirichlet)'
  const extra = plot && h('p.note', {}, tgLatex(ctx, `S_{${count}}(x)`), note)
  const warnings = [...answer.warnings, ...remark]
  return { latex: info.series, steps: coefficientSteps(info, kind), warnings, plot, extra }
}

function coefficientSteps(info: FourierInfo, kind: string): StepRecord[] {
  const integral = kind === 'full' ? '(1/L)∫₋ₗᴸ' : '(2/L)∫₀ᴸ'
  const special = (letter: string, cases: FourierInfo['anSpecial']) =>
    cases.map(([n, value]) => ({ title: `Caso especial n = ${n}`, latex: `${letter}_{${n}} = ${value}` }))
  const cosines = [
    { title: 'Coeficiente a₀', latex: `a_0 = ${info.a0}` },
    { title: 'Coeficientes aₙ', latex: `a_n = ${info.an}`, why: `aₙ = ${integral} f(x) cos(nπx/L) dx` },
  ]
  const sines = [
    { title: 'Coeficientes bₙ', latex: `b_n = ${info.bn}`, why: `bₙ = ${integral} f(x) sen(nπx/L) dx` },
  ]
  return [
    ...(kind === 'sin' ? [] : cosines),
    ...(kind === 'cos' ? [] : sines),
    ...special('a', info.anSpecial),
    ...special('b', info.bnSpecial),
    ...(kind === 'full' ? [{ title: 'Forma compleja', latex: `c_n = ${info.cn}` }] : []),
  ]
}

/** The partial sum over three periods of f; undefined when a coefficient cannot be computed. */
function seriesPlot(pieces: Piece[], L: number, kind: string, count: number): CasPlotSpec | undefined {
  const sum = partialSum(pieces, L, kind, count)
  if (sum === undefined) return undefined
  const params = [-2 * L, 0, 2 * L].flatMap((shift) =>
    pieces.flatMap(({ expr, from, to }) => {
      const y = renamed(expr, 'x', 't')
      const copy = { x: `${shift} + t`, y, t: [from * L, to * L] as [number, number], role: 'g' as const }
      return kind === 'full'
        ? [copy]
        : [copy, { ...copy, x: `${shift} - t`, y: kind === 'sin' ? `-(${y})` : y }]
    }),
  )
  return {
    curves: [{ expr: sum, label: `S_${count}` }],
    params: params.map((curve, at) => (at === 0 ? { ...curve, label: 'f' } : curve)),
    xrange: [-3 * L, 3 * L],
  }
}

function partialSum(pieces: Piece[], L: number, kind: string, count: number): string | undefined {
  const waves = (['cos', 'sin'] as const).filter((wave) => kind === 'full' || kind === wave)
  const compiled = pieces.map((piece) => ({ ...piece, f: engineFunction(piece.expr) }))
  const terms: string[] = []
  for (let n = 0; n <= count; n++) {
    for (const wave of n === 0 ? waves.filter((wave) => wave === 'cos') : waves) {
      const rate = (n * Math.PI) / L
      let size = 0
      for (const { f, from, to } of compiled) {
        if (!f) return undefined
        const part = integrate((x) => f(x) * Math[wave](rate * x), from * L, to * L, { tol: 1e-6 })
        if (part.kind !== 'value') return undefined
        size += (part.value * (kind === 'full' ? 1 : 2)) / L
      }
      terms.push(`(${n === 0 ? size / 2 : size})*${wave}(${rate}*x)`)
    }
  }
  return terms.join(' + ')
}

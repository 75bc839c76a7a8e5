import type { CasPlotSpec, CasSuccess } from '../../../engines/engine.ts'
import { readAnswer } from '../../../engines/numeric/formula.ts'
import { type GetCas, tgSection } from '../../../kit/frames/tool-frame.ts'
import { finiteRange } from '../../../kit/plot/painters/data.ts'
import { limitsAround } from '../plane/scene.ts'
import { calcTable } from '../tools/controls.ts'
import { formTool } from '../tools/form-tool.ts'
import { formatCalcNumber } from '../tools/numbers.ts'
import type { CalcResult } from '../tools/output.ts'
import {
  asBound,
  asFormula,
  asNumber,
  engineFunction,
  engineNumber,
  optional,
  splitSemicolonList,
} from '../tools/reading.ts'
import { runCasOp } from '../tools/requests.ts'

const expr = (def: string) => ({ key: 'expr', label: 'f(x) =', def, w: 'f', read: asFormula('x') }) as const

export const LIMIT_TOOLS = [
  formTool('Límite con pasos (en un punto o en ±∞)', {
    id: 'limit',
    label: 'Límite',
    help: 'Nombra la indeterminación (0/0, ∞/∞, 1^∞…) y aplica la técnica: factorizar, conjugado, mayor potencia, límites notables, L’Hôpital. Usa oo para ∞.',
    fields: [
      expr('(x^2-4)/(x-2)'),
      { key: 'point', label: 'x →', def: '2', w: 's', read: asBound },
      {
        key: 'dir',
        label: 'lado',
        options: [
          ['+-', 'ambos'],
          ['+', 'por la derecha'],
          ['-', 'por la izquierda'],
        ],
      },
    ],
    examples: [
      ['0/0 factorizar', '(x^2-4)/(x-2)', '2'],
      ['conjugado', '(sqrt(x+1)-1)/x', '0'],
      ['sen x / x', 'sin(x)/x', '0'],
      ['∞/∞', '(3x^2+1)/(2x^2-x)', 'oo'],
      ['1^∞', '(1+1/x)^x', 'oo'],
      ['L’Hôpital', '(exp(x)-1-x)/x^2', '0'],
      ['∞ − ∞', 'sqrt(x^2+x)-x', 'oo'],
      ['0⁰', 'x^x', '0', '+'],
    ],
    async run(getCas, values) {
      const answer = await ask(getCas, 'steps', values)
      return { ...answer, latex: stated(answer), plot: plotAround(values, { L: engineNumber(answer.text) }) }
    },
  }),
  formTool('Límites laterales (izquierda y derecha)', {
    id: 'lateral',
    label: 'Laterales',
    help: 'El límite existe solo si los dos laterales existen y coinciden. La tabla muestra cómo se acercan los valores.',
    fields: [expr('abs(x)/x'), { key: 'point', label: 'a =', def: '0', w: 's', read: asNumber }],
    examples: [
      ['|x|/x en 0', 'abs(x)/x', '0'],
      ['1/x en 0', '1/x', '0'],
      ['e^(1/x) en 0', 'exp(1/x)', '0'],
      ['parte entera en 2', 'floor(x)', '2'],
      ['(x²−1)/|x−1| en 1', '(x^2-1)/abs(x-1)', '1'],
      ['x² en 3 (existe)', 'x^2', '3'],
    ],
    async run(getCas, values) {
      const left = await ask(getCas, 'steps', { ...values, dir: '-' })
      const right = await ask(getCas, 'steps', { ...values, dir: '+' })
      return {
        ...bothSides(left, right),
        extra: approachTable(values.expr, engineNumber(values.point)),
        plot: plotAround(values, { 'L−': engineNumber(left.text), 'L+': engineNumber(right.text) }),
      }
    },
  }),
  formTool('Asíntotas verticales, horizontales y oblicuas', {
    id: 'asym',
    label: 'Asíntotas',
    help: 'Vertical: límite lateral infinito en x = a. Horizontal: límite finito en ±∞. Oblicua: m = lím f/x, b = lím (f − mx).',
    fields: [expr('(x^2+1)/(x-1)')],
    examples: [
      ['(x²+1)/(x−1)', '(x^2+1)/(x-1)'],
      ['(2x+1)/(x−3)', '(2x+1)/(x-3)'],
      ['1/(x²−4)', '1/(x^2-4)'],
      ['x·e^(−x)', 'x*exp(-x)'],
      ['√(x²+1)', 'sqrt(x^2+1)'],
      ['arctan x', 'atan(x)'],
    ],
    async run(getCas, values) {
      const answer = await ask(getCas, 'asym', values)
      const asymptotes = parseAsymptotes(answer.text)
      const places = asymptotes.flatMap((line) => (line.kind === 'v' ? [line.x] : []))
      const heights = asymptotes.flatMap((line) => (line.kind === 'h' ? [line.y] : []))
      return {
        ...answer,
        plot: { ...plotNear(values.expr, places, places.length ? 6 : 8, heights), asymptotes },
      }
    },
  }),
  formTool('Continuidad y tipos de discontinuidad', {
    id: 'cont',
    label: 'Continuidad',
    help: 'Compara f(a) con los dos límites laterales: evitable, de salto, infinita o esencial.',
    fields: [
      expr('(x^2-1)/(x-1)'),
      {
        key: 'point',
        label: 'punto x =',
        w: 's',
        read: optional(asNumber),
        empty: 'todos',
      },
    ],
    examples: [
      ['evitable', '(x^2-1)/(x-1)'],
      ['salto', 'abs(x)/x', '0'],
      ['infinita', '1/(x-2)^2'],
      ['esencial', 'sin(1/x)', '0'],
    ],
    async run(getCas, values) {
      const answer = await ask(getCas, 'disc', values)
      const places = [...answer.text.matchAll(/x=([^:;]+)/g)]
        .map(([, point]) => engineNumber(point))
        .filter(Number.isFinite)
      const vlines = places.map((x) => ({ x }))
      return { ...answer, plot: { ...plotNear(values.expr, places, places.length ? 4 : 6), vlines } }
    },
  }),
  formTool('Definición ε-δ', {
    id: 'epsdelta',
    label: 'ε-δ',
    help: 'Para cada ε > 0 se busca δ > 0 tal que 0 < |x − a| < δ ⇒ |f(x) − L| < ε.',
    fields: [
      expr('3x+1'),
      { key: 'point', label: 'a =', def: '2', w: 's', read: asNumber },
      { key: 'eps', label: 'ε =', def: '1/10', w: 's', read: asNumber },
    ],
    examples: [
      ['3x + 1 en 2', '3x+1', '2'],
      ['x² en 3', 'x^2', '3', '1/100'],
    ],
    async run(getCas, values) {
      const answer = await ask(getCas, 'epsdelta', values)
      const [a, delta] = [engineNumber(values.point), engineNumber(answer.text)]
      const vlines = [a - delta, a + delta].filter(Number.isFinite).map((x) => ({ x }))
      const yrange = finiteRange(vlines.map(({ x }) => functionOf(values.expr)(x)))
      return { ...answer, plot: { ...plotNear(values.expr, [a], 10 * delta || 3), vlines, yrange } }
    },
  }),
]

/** The lines of an answer such as `x=1; y=x+1`. */
function parseAsymptotes(text: string): NonNullable<CasPlotSpec['asymptotes']> {
  return splitSemicolonList(text).flatMap((part): NonNullable<CasPlotSpec['asymptotes']> => {
    const [, letter, side = ''] = /^([xy])\s*=(.*)/.exec(part) ?? []
    const line = readAnswer(side)
    if (!line.ok || !Number.isFinite(line.fn(0))) return []
    const b = line.fn(0)
    if (letter === 'x') return [{ kind: 'v', x: b }]
    return [line.uses.length ? { kind: 'o', m: line.fn(1) - b, b } : { kind: 'h', y: b }]
  })
}

/** What two one-sided limits say of the limit. */
function bothSides(left: CasSuccess, right: CasSuccess): CalcResult {
  const [from, to] = [engineNumber(left.text), engineNumber(right.text)]
  // One number may come in two forms.
  const agree =
    Math.abs(from - to) <= 1e-14 * Math.abs(to) || (left.text === right.text && left.text !== 'undefined')
  const limit = '\\lim_{x\\to a} f(x)'
  const verdict = !agree
    ? 'Los laterales son distintos (o alguno no existe): el límite bilateral no existe.'
    : /\boo\b/.test(right.text)
      ? 'Los dos laterales son el mismo infinito: el límite es infinito, no un número.'
      : 'Los laterales coinciden: el límite existe.'
  const lines = [
    stated(left),
    stated(right),
    `\\Rightarrow ${agree ? `${limit} = ${right.latex}` : `\\nexists ${limit}`}`,
  ]
  return {
    latex: `\\begin{aligned}${lines.map((line) => `&${line}`).join('\\\\[4pt]')}\\end{aligned}`,
    sections: [
      { title: 'Por la izquierda', steps: left.steps },
      { title: 'Por la derecha', steps: right.steps },
    ],
    warnings: [...new Set([...left.warnings, ...right.warnings]), verdict],
  }
}

const ask = (getCas: GetCas, sub: string, fields: Record<string, string>) =>
  runCasOp(getCas, { op: 'limits', sub, ...fields })

const stated = ({ inputLatex, text, latex }: CasSuccess) =>
  `${inputLatex} ${text === 'undefined' ? '\\ ' : '='} ${latex}`

const functionOf = (expr: string) => engineFunction(expr) ?? (() => Number.NaN)

/** The curve so far to each side of the places, or of 0, and not much higher than it is near them. */
function plotNear(expr: string, places: number[], reach: number, heights: number[] = []): CasPlotSpec {
  const centres = places.length ? places : [0]
  const f = functionOf(expr)
  return {
    curves: [{ expr, label: 'f' }],
    xrange: [Math.min(...centres) - reach, Math.max(...centres) + reach],
    ylimits: limitsAround([...heights, ...centres.flatMap((x) => [f(x - reach / 4), f(x + reach / 4)])]),
  }
}

/** The limits by their names: hollow points, or at infinity the line that the curve nears. */
function plotAround(
  { expr, point }: { expr: string; point: string },
  limits: Record<string, number>,
): CasPlotSpec {
  const a = engineNumber(point)
  const found = Object.entries(limits).filter(([, y]) => Number.isFinite(y))
  const heights = found.map(([, y]) => y)
  if (Number.isNaN(a)) {
    const asymptotes = heights.map((y) => ({ kind: 'h', y }) as const)
    return {
      ...plotNear(expr, [point === 'oo' ? 15 : -15], 15, heights),
      asymptotes,
      yrange: heights.length ? [heights[0]!, heights[0]!] : undefined,
    }
  }
  return {
    ...plotNear(expr, [a], 3, heights),
    points: found.map(([label, y]) => ({ x: a, y, label, kind: 'hole' })),
  }
}

function approachTable(expr: string, a: number): HTMLElement {
  const f = functionOf(expr)
  const rows = [0.1, 0.01, 0.001, 1e-4, 1e-5, 1e-6].map((h) =>
    [a - h, f(a - h), a + h, f(a + h)].map((value) => formatCalcNumber(value, 8)),
  )
  return tgSection(
    'Tabla de aproximación',
    calcTable(['x → a⁻', 'f(x)', 'x → a⁺', 'f(x)'], rows, `Valores de f cerca de x = ${formatCalcNumber(a)}`),
  )
}

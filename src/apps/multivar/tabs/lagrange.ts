import { heading } from '../../../kit/frames/controls.ts'
import { tgFieldsOf, tgNote, tgRow, tgSection, tgTable } from '../../../kit/frames/tool-frame.ts'
import type { FieldLayer } from '../../../kit/plot/field/layers.ts'
import { differentiable } from '../analysis/derivatives.ts'
import { type Range, readBox, readIn, variablesOf } from '../analysis/reading.ts'
import { type PointType, solveLagrange } from '../analysis/stationary.ts'
import { boxAround, cornersOf, FLAT, plainPoint, type Scene, surfaceBox } from '../scenes.ts'
import type { Api } from '../state.ts'
import { createExactPanel, curveNotes, noExactPoints, num, typeLabel, typesetters, vector } from './parts.ts'
import { type Answer, createOutput, createTab, type MultivarTab } from './tab.ts'

export function createLagrangeTab(api: Api) {
  const form = api.state.lag
  const field = tgFieldsOf(api, form)
  const output = createOutput('Restricción, curvas de nivel y curvas de nivel tangentes')
  const exact = createExactPanel(api)

  function* work(): Generator<void, Answer> {
    const { vars, formula, constraints } = readProblem(form)
    const [x, y] = readBox(form.box)
    const z: Range = [Math.min(x[0], y[0]), Math.max(x[1], y[1])]
    const isPlane = vars.length === 2
    const request = { f: formula.casText, cons: constraints.map(({ casText }) => casText), vars }
    exact.ask<ExactSolutions>('lagrange', request, (data) => exactSolutions(api, data))
    const gs = constraints.map((g) => differentiable(g, vars))
    const solutions = yield* solveLagrange(differentiable(formula, vars), gs, isPlane ? [x, y] : [x, y, z])

    const levels = [...new Set(solutions.map(({ f }) => Number(f.toPrecision(12))))].slice(0, 12)
    const layers: FieldLayer[] = [
      { type: 'contours', f: formula.fn, count: 14, cmap: 'tema', labels: false },
      ...levels.map(
        (level): FieldLayer => ({
          type: 'implicit',
          f: (x, y) => formula.fn(x, y) - level,
          css: '--plot-5',
          width: 2,
          dash: [6, 4],
        }),
      ),
      { type: 'implicit', f: constraints[0]!.fn, css: '--plot-2', width: 3 },
      {
        type: 'points',
        pts: solutions.map(({ p, f, type }) => ({
          x: p[0]!,
          y: p[1]!,
          css: '--plot-1',
          label: `${type} f=${num(f, 4)}`,
        })),
      },
    ]
    function scene(): Scene {
      const equations = constraints.map(({ graphText }) => `${graphText} = 0`)
      if (!isPlane) {
        const surfaces = equations.map((expr, k) => ({ expr, opacity: 0.55, color: k + 1 }))
        return {
          box: boxAround([...cornersOf({ x, y, z }), ...solutions.map(({ p }) => p)]),
          items: [...surfaces, ...solutions.map(({ p }) => ({ expr: plainPoint(p) }))],
        }
      }
      const span = (axis: number, otherwise: Range): Range => {
        const places = solutions.map(({ p }) => p[axis]!)
        return places.length ? [Math.min(...places) - 3, Math.max(...places) + 3] : otherwise
      }
      const cut = surfaceBox(formula.fn, span(0, x), span(1, y), (levels[0]! + levels.at(-1)!) / 2)
      return {
        box: boxAround([...cornersOf(cut), ...solutions.map(({ p, f }) => [...p, f])]),
        items: [
          { expr: `z = ${formula.graphText}`, opacity: 0.8 },
          { expr: equations[0]!, opacity: 0.45, ...FLAT },
          ...solutions.map(({ p, f }) => ({ expr: plainPoint([...p, f]), color: 2 })),
        ],
      }
    }
    const rows = solutions.map(({ p, lambdas, f, type }) => [
      vector(p),
      ...lambdas.map((lambda) => num(lambda)),
      num(f),
      typeLabel(type),
    ])
    const nodes = [
      heading(`Soluciones (numérico, ${solutions.length})`),
      rows.length
        ? tgTable(['punto', ...(gs.length === 1 ? ['λ'] : ['λ1', 'λ2']), 'f', 'tipo'], rows)
        : tgNote('Sin soluciones en la caja: amplíala.'),
      curveNotes(solutions),
      solutions.some(({ type }) => type === 'singular') &&
        tgNote(
          'En un punto singular ∇g = 0 (o los gradientes son dependientes): no hay multiplicador, pero también es candidato a extremo.',
        ),
      tgNote(
        isPlane
          ? 'Tipo según el hessiano orlado: |H̄| > 0 máximo local, |H̄| < 0 mínimo local.'
          : 'Si la restricción es compacta, el mayor valor es el máximo y el menor el mínimo.',
      ),
    ]
    return { nodes, picture: isPlane ? { view: [x, y], layers } : undefined, scene }
  }

  const onEdit = () => tab.compute()
  const tab: MultivarTab = createTab(api, {
    form: [
      tgRow(field('f', 'f =', { wide: true, title: 'Función f(x,y) o f(x,y,z)', onEdit })),
      tgRow(
        field('cons', 'sujeto a', {
          wide: true,
          title: 'Restricciones separadas por ; (p. ej. x + y + z = 12; z = x^2 + y^2)',
          onEdit,
        }),
        field('box', 'caja', { title: 'Caja de búsqueda xmin, xmax, ymin, ymax' }),
      ),
    ],
    details: [tgSection('Forma exacta (CAS)', exact.el)],
    outputs: [output],
    exact,
    work,
  })
  return tab
}

/** Each constraint is read as the function that must be 0. */
function readProblem({ f, cons }: Api['state']['lag']) {
  const typed = cons.split(';').flatMap((part) => part.trim() || [])
  const vars = variablesOf(f, ...typed.flatMap((text) => text.split('=')))
  const formula = readIn(f, vars)
  if (!typed.length || typed.length >= vars.length)
    throw new Error(`Escribe entre 1 y ${vars.length - 1} restricciones separadas por «;».`)
  const constraints = typed.map((text) => {
    const prefix = `Restricción «${text}»: `
    const [left, right = '0', extra] = text.split('=')
    if (extra !== undefined || /[<>≤≥≠]/.test(text)) throw new Error(`${prefix}debe ser una sola igualdad.`)
    for (const side of [left!, right]) readIn(side, vars, prefix)
    return readIn(`(${left}) - (${right})`, vars, prefix)
  })
  return { vars, formula, constraints }
}

interface ExactSolutions {
  L: string
  eqs: string[]
  complete: boolean
  points: { point: string; lams: string; f: string; type: PointType }[]
}

function exactSolutions(api: Api, { L, eqs, points, complete }: ExactSolutions) {
  const { inline, display } = typesetters(api)
  const rows = points.map(({ point, lams, f, type }) => [
    inline(point),
    lams ? inline(lams) : '—',
    inline(f),
    typeLabel(type),
  ])
  return [
    display(`\\mathcal{L} = ${L}`),
    display(`\\begin{cases}${eqs.join('\\\\')}\\end{cases}`),
    rows.length ? tgTable(['punto', 'λ', 'f', 'tipo'], rows) : noExactPoints(complete),
  ]
}

/*
 * Builds the tab that looks for extrema of f under one or two equality constraints by Lagrange
 * multipliers, numerically and through the CAS. `readProblem` turns the texts into formulas, each
 * constraint as a function that must be 0, and checks that their number suits the variables. Those
 * formulas go to the exact request and to the numeric search, and then, joined by a box, to the
 * drawings. Two variables give a plane picture and a surface cut by the constraint; three give
 * only a scene with the constraint surfaces.
 */
import { heading } from '../../../kit/frames/controls.ts'
import { tgFieldsOf, tgNote, tgRow, tgSection, tgTable } from '../../../kit/frames/tool-frame.ts'
import type { FieldLayer } from '../../../kit/plot/field/layers.ts'
import { differentiable } from '../analysis/derivatives.ts'
import {
  boxesFor,
  orderNotes,
  type Range,
  readDrawn,
  readForm,
  readIn,
  variablesOf,
} from '../analysis/reading.ts'
import { type PointType, type StationaryPoint, searchBoxes, solveLagrange } from '../analysis/stationary.ts'
import { boxAround, cornersOf, FLAT, plainPoint, type Scene, surfaceBox } from '../scenes.ts'
import { type Api, schema } from '../state.ts'
import {
  createExactPanel,
  curveNotes,
  noExactPoints,
  num,
  searchNote,
  typeLabel,
  typesetters,
  vector,
} from './parts.ts'
import { type Answer, createOutput, createTab, type MultivarTab } from './tab.ts'

export function createLagrangeTab(api: Api) {
  const form = api.state.lag
  const output = createOutput('Restricción, curvas de nivel y curvas de nivel tangentes')
  const exact = createExactPanel(api)

  const read = () => readForm(form, schema.defaults().lag)

  function* work(): Generator<void, Answer> {
    const { settled } = read()
    // Throws on a wrong number of constraints or one that is no equality, before the CAS is asked
    // or any box is searched.
    const { vars, formula, constraints } = readProblem(settled)
    const boxes = boxesFor(settled.box, vars, 6)
    const request = { f: formula.casText, cons: constraints.map(({ casText }) => casText), vars }
    exact.ask<ExactSolutions>('lagrange', request, (data) => exactSolutions(api, data))
    const gs = constraints.map((g) => differentiable(g, vars))
    const f = differentiable(formula, vars)
    const { found: solutions, searched } = yield* searchBoxes(boxes, (box) => solveLagrange(f, gs, box))
    // The drawings use the box the search reports when it found something, and otherwise the first
    // one.
    const problem = { vars, formula, constraints, box: solutions.length ? searched : boxes[0]! }
    return {
      nodes: [...numbers(problem, solutions), searchNote(settled.box, searched, vars)],
      picture:
        vars.length === 2
          ? { view: viewOf(problem, solutions), layers: layers(problem, solutions) }
          : undefined,
      scene: () => (vars.length === 2 ? heights(problem, solutions) : surfaces(problem, solutions)),
    }
  }

  const field = tgFieldsOf(api, form)
  const onEdit = () => tab.compute()
  const f = field('f', 'f =', { wide: true, title: 'Función f(x,y) o f(x,y,z)', onEdit })
  const constraints = field('cons', 'restricción', {
    wide: true,
    title: 'Restricciones separadas por ; (p. ej. x + y + z = 12; z = x^2 + y^2)',
    onEdit,
  })
  const title = 'Caja de búsqueda xmin, xmax, ymin, ymax'
  const box = field('box', 'caja', { title })
  const tab: MultivarTab = createTab(api, {
    form: [tgRow(f), tgRow(constraints, box)],
    details: [tgSection('Forma exacta (CAS)', exact.el)],
    outputs: [output],
    exact,
    work,
    notes: () => [...read().notes, ...orderNotes(variablesIn(form))],
  })
  return tab
}

type Problem = ReturnType<typeof readProblem> & { box: Range[] }
type Solution = StationaryPoint & { lambdas: number[] }

function numbers({ vars, constraints }: Problem, solutions: Solution[]) {
  // The heading has one λ column per constraint, one or two, so each solution must bring as many
  // lambdas as there are constraints or its cells would shift.
  const rows = solutions.map(({ p, lambdas, f, type }) => [
    vector(p),
    ...lambdas.map((lambda) => num(lambda)),
    num(f),
    typeLabel(type),
  ])
  // To see the sign rule, take f = xy with x + y = 2 at (1, 1): the bordered Hessian has rows (0,
  // 1, 1), (1, 0, 1), (1, 1, 0) and determinant 2 > 0, a local maximum. With three variables the
  // note only compares values.
  return [
    heading(`Soluciones (numérico, ${solutions.length})`),
    rows.length
      ? tgTable(['punto', ...(constraints.length === 1 ? ['λ'] : ['λ1', 'λ2']), 'f', 'tipo'], rows)
      : tgNote('No se encontraron soluciones.'),
    curveNotes(solutions),
    solutions.some(({ type }) => type === 'singular') &&
      tgNote(
        'En un punto singular ∇g = 0 (o los gradientes son dependientes): no hay multiplicador, pero también es candidato a extremo.',
      ),
    tgNote(
      vars.length === 2
        ? 'Tipo según el hessiano orlado: |H̄| > 0 máximo local, |H̄| < 0 mínimo local.'
        : 'Si la restricción es compacta, el mayor valor es el máximo y el menor el mínimo.',
    ),
  ]
}

/** The box, and the solutions that were reached outside it. */
const viewOf = ({ box }: Problem, solutions: Solution[]) =>
  box.map(([from, to], axis): Range => {
    // The factor 1.2 leaves a margin beyond the solution: with the range −6 to 6, one at 10
    // stretches the view to 12, while one at 4 gives 4.8 and changes nothing. The box itself never
    // shrinks.
    const places = solutions.map(({ p }) => 1.2 * p[axis]!)
    return [Math.min(from, ...places), Math.max(to, ...places)]
  })

/**
 * Rounding to 12 digits merges levels that differ only by rounding, so 2 and 2.0000000000000004
 * give one curve. The levels keep the order of the solutions.
 */
const levelsOf = (solutions: Solution[]) => [...new Set(solutions.map(({ f }) => Number(f.toPrecision(12))))]

function layers({ formula, constraints }: Problem, solutions: Solution[]): FieldLayer[] {
  const level = (value: number): FieldLayer => ({
    type: 'implicit',
    // The curve f = value is drawn as the zero set of f − value.
    f: (x, y) => formula.fn(x, y) - value,
    css: '--plot-5',
    width: 2,
    dash: [6, 4],
  })
  const mark = ({ p, f, type }: Solution) => ({
    x: p[0]!,
    y: p[1]!,
    css: '--plot-1',
    label: `${type} f=${num(f, 4)}`,
  })
  // At most 12 level curves are drawn. The first constraint is the only one here, because
  // `readProblem` admits just one with two variables.
  return [
    { type: 'contours', f: formula.fn, count: 14, cmap: 'tema', labels: false },
    ...levelsOf(solutions).slice(0, 12).map(level),
    { type: 'implicit', f: constraints[0]!.fn, css: '--plot-2', width: 3 },
    { type: 'points', pts: solutions.map(mark) },
  ]
}

/** The surfaces of the constraints, and the solutions on them. */
function surfaces({ constraints, box }: Problem, solutions: Solution[]): Scene {
  // Used with three variables, so the box has its three ranges. The solutions also enter
  // `boxAround`, which keeps those outside the searched box in the scene.
  const [x, y, z] = box as [Range, Range, Range]
  return {
    box: boxAround([...cornersOf({ x, y, z }), ...solutions.map(({ p }) => p)]),
    items: [
      ...constraints.map(({ graphText }, k) => ({ expr: `${graphText} = 0`, opacity: 0.55, color: k + 1 })),
      ...solutions.map(({ p }) => ({ expr: plainPoint(p) })),
    ],
  }
}

/** The surface z = f, cut by the wall over the constraint. */
function heights({ formula, constraints, box }: Problem, solutions: Solution[]): Scene {
  // Frames the solutions with a margin of 3: values of x from 1 to 4 give −2 to 7. Without
  // solutions the range of the box is used.
  const [x, y] = [0, 1].map((axis): Range => {
    const places = solutions.map(({ p }) => p[axis]!)
    return places.length ? [Math.min(...places) - 3, Math.max(...places) + 3] : box[axis]!
  })
  const levels = levelsOf(solutions)
  // Centres the box halfway between the first and the last level: 1 and 5 give 3, and a single
  // level 4 gives 4. Without solutions the sum is NaN, and that is what `surfaceBox` receives.
  const cut = surfaceBox(formula.fn, x!, y!, (levels[0]! + levels.at(-1)!) / 2)
  // The constraint has no z in it, so its graph is a vertical wall. The lifted solutions enter the
  // box in case they fall outside the cut.
  return {
    box: boxAround([...cornersOf(cut), ...solutions.map(({ p, f }) => [...p, f])]),
    items: [
      { expr: `z = ${formula.graphText}`, opacity: 0.8 },
      { expr: `${constraints[0]!.graphText} = 0`, opacity: 0.45, ...FLAT },
      ...solutions.map(({ p, f }) => ({ expr: plainPoint([...p, f]), color: 2 })),
    ],
  }
}

/**
 * The constraints count too: f = xy with x + z = 1 is a problem in three variables. They are split
 * at `;` and `=` so that each piece is an expression.
 */
const variablesIn = ({ f, cons }: Api['state']['lag']) =>
  variablesOf(f, ...cons.split(';').flatMap((text) => text.split('=')))

/** Each constraint is read as the function that must be 0. */
function readProblem(form: Api['state']['lag']) {
  const { f, cons } = form
  // Blank parts are dropped, so a trailing `;` adds no constraint.
  const typed = cons.split(';').flatMap((part) => part.trim() || [])
  const vars = variablesIn(form)
  const formula = readDrawn(f, vars)
  // There must be fewer constraints than variables: one for two variables, one or two for three.
  if (!typed.length || typed.length >= vars.length)
    throw new Error(
      vars.length === 2
        ? 'Con dos variables, escribe una sola restricción.'
        : 'Escribe entre 1 y 2 restricciones separadas por «;».',
    )
  const constraints = typed.map((text) => {
    const prefix = `Restricción «${text}»: `
    // A text without `=` is taken as equal to 0, so x + y − 1 means x + y = 1. A second `=` fills
    // `extra`. The pattern is needed as well, since `x <= 1` splits into just two sides.
    const [left, right = '0', extra] = text.split('=')
    if (extra !== undefined || /[<>≤≥≠]/.test(text)) throw new Error(`${prefix}debe ser una sola igualdad.`)
    // Each side is read alone, and the result discarded, because the parentheses added below could
    // balance a faulty text: `x) + (y = 1` would turn into the valid `(x) + (y) - (1)`.
    for (const side of [left!, right]) readIn(side, vars, prefix)
    return readDrawn(`(${left}) - (${right})`, vars, prefix)
  })
  return { vars, formula, constraints }
}

/**
 * The CAS reply to the `lagrange` request. `lams` is empty for a point without multipliers, which
 * the table shows as a dash.
 */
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

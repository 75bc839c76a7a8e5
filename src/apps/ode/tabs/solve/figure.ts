import { integrateAdaptive } from '../../../../domain/ode/adaptive.ts'
import { asSystem } from '../../../../domain/ode/runge-kutta.ts'
import { runAtOnce } from '../../../../engines/slices.ts'
import { contoursOf, spreadLevels } from '../../analysis/levels.ts'
import { type Box, widenBox } from '../../analysis/tracers.ts'
import {
  type Curve,
  colorOf,
  compileAnswer,
  drawDirections,
  type Figure,
  type Look,
  solutionThrough,
} from '../../parts/figure.ts'
import type { SolveData } from '../../replies.ts'

type RightSide = (x: number, ...derivatives: number[]) => number

/** Curves of one kind, with their entry in the legend. */
interface Layer {
  look: Look
  label: string
  shapes(window: Box): Iterable<{ graph: (x: number) => number } | { lines: number[][][] }>
}

/** The solutions of a reply, from their formulas or else numerically, and what must be said about what is not drawn. */
export function solutionFigure(
  data: SolveData,
  showsField: () => boolean,
): { figure: Figure; notes: string[] } {
  const derivatives = data.order === 1 ? ['y'] : Array.from({ length: data.order }, (_, k) => `y${k}`)
  const rhs = compileAnswer(data.rhsJs, ['x', ...derivatives])
  const notes: string[] = []
  const layers = [family(data, rhs), singular(data), particular(data, rhs, notes)].filter((layer) => !!layer)
  if (!layers.length && (data.generalJs.length || data.rhsJs)) {
    notes.push('No se pudo graficar: la fórmula usa funciones que no se saben dibujar.')
  }
  const [order, x0, value] = data.ics[0] ?? []
  const [x, y] = [x0 ?? 0, order === 0 ? (value ?? 0) : 0]
  const reach = Math.max(4, Math.abs(y) > 8 ? 1.5 * Math.abs(y) : 0)
  const figure: Figure = {
    bounds: [x - 6, x + 6, y - reach, y + reach],
    legend: layers.map(({ look, label }) => [look.ink, label]),
    under(ctx, vp, colors) {
      if (!rhs || data.order > 1 || !showsField()) return
      drawDirections(ctx, vp, colorOf(colors, 'muted', 0.45), (x, y) => [1, rhs(x, y)], 0)
    },
    *curves(window): Generator<Curve> {
      for (const { look, shapes } of layers) for (const shape of shapes(window)) yield { ...look, ...shape }
    },
  }
  return { figure, notes }
}

/** The point and y, y′… there; null unless the conditions are just those. */
function initialState({
  ics,
  order,
}: Pick<SolveData, 'ics' | 'order'>): { x: number; state: number[] } | null {
  const x = ics[0]?.[1] ?? null
  const state = Array.from(
    { length: order },
    (_, k) => ics.find(([of, at]) => of === k && at === x)?.[2] ?? null,
  )
  return x === null || ics.length !== order || state.includes(null) ? null : { x, state: state as number[] }
}

const FAMILY: Look = { ink: 0, alpha: 0.55, width: 1.4 }
const PARTICULAR: Look = { ink: 1, width: 2.8 }
const familyConstants = [-3, -2, -1, -0.5, 0, 0.5, 1, 2, 3]

function family(data: SolveData, rhs?: RightSide): Layer | undefined {
  const layer = (label: string, shapes: Layer['shapes']) => ({ look: FAMILY, label, shapes })
  const branches = compileAll(data.generalJs, ['x', ...data.consts])
  if (branches.length) {
    const others = data.consts.slice(1).map(() => 1)
    return layer(others.length ? 'Familia: C₁ = −3…3 (las demás C = 1)' : 'Familia: C = −3…3', () =>
      branches.flatMap((f) => familyConstants.map((C) => ({ graph: (x: number) => f(x, C, ...others) }))),
    )
  }
  const F = compileAnswer(data.implicitJs, ['x', 'y'])
  if (F) {
    return layer('Curvas de nivel F(x, y) = C', function* (window) {
      const contour = contoursOf(F, widenBox(window, 0.2))
      for (const level of spreadLevels(F, window, data.implicitC)) yield { lines: contour(level) }
    })
  }
  const curve = parametric(data.paramJs)
  if (curve) return layer('Curvas paramétricas (C = −3…3)', () => familyConstants.map(curve))
  if (!rhs) return undefined
  if (data.order === 1) {
    return layer('Curvas numéricas (RK4)', function* (window) {
      const [x0, x1, y0, y1] = window
      // Beside the middle, which is often the pole x = 0.
      const x = [0.5, 0.6].map((part) => x0 + part * (x1 - x0)).find((x) => Number.isFinite(rhs(x, y0))) ?? x0
      for (let k = 0; k < 11; k++)
        yield { lines: solutionThrough(rhs, [x, y0 + ((y1 - y0) * (k + 0.5)) / 11], window) }
    })
  }
  const resting = Array<number>(data.order - 1).fill(0)
  const x = Number.isFinite(rhs(0, 1, ...resting)) ? 0 : 1
  return layer('Curvas numéricas (RK45)', function* (window) {
    for (const C of familyConstants) yield { lines: integrated(rhs, x, [C, ...resting], window) }
  })
}

function singular({ singularJs }: SolveData): Layer | undefined {
  const shapes = compileAll(singularJs).map((graph) => ({ graph }))
  return shapes.length
    ? { look: { ink: 2, dash: [6, 4] }, label: 'Solución singular', shapes: () => shapes }
    : undefined
}

function particular(data: SolveData, rhs: RightSide | undefined, notes: string[]): Layer | undefined {
  const layer = (shapes: Layer['shapes'], label = 'Solución particular') => ({
    look: PARTICULAR,
    label,
    shapes,
  })
  const shapes = [
    ...compileAll(data.particularJs).map((graph, at) => ({ graph: only(graph, data.particularSpans[at]) })),
    ...data.particularParamJs.flatMap((texts) => parametric(texts)?.(0) ?? []),
  ]
  if (shapes.length) return layer(() => shapes)
  const [F, C] = [compileAnswer(data.implicitJs, ['x', 'y']), data.implicitC]
  if (F && C !== undefined) return layer((window) => [{ lines: contoursOf(F, widenBox(window, 0.2))(C) }])
  if (!rhs || !data.ics.length || data.ics.flat().includes(null)) return undefined
  const start = initialState(data)
  if (!start) {
    const wanted = Array.from({ length: data.order }, (_, k) => data.y + '′'.repeat(k)).join(', ')
    notes.push(
      `No se dibuja la solución particular: el método numérico necesita ${wanted} en un mismo punto, y nada más.`,
    )
    return undefined
  }
  // No curve leaves a point where the equation gives no slope.
  if (!Number.isFinite(rhs(start.x, ...start.state))) return undefined
  return layer(
    (window) => [{ lines: integrated(rhs, start.x, start.state, window) }],
    'Particular (numérica, RK45)',
  )
}

/** The graph where the formula is the solution. */
function only(graph: (x: number) => number, [low, high]: (number | null)[] = []) {
  return (x: number) => (x < (low ?? -Infinity) || x > (high ?? Infinity) ? Number.NaN : graph(x))
}

/** From x to both sides of the window, or to where it leaves for good. */
function integrated(rhs: RightSide, x: number, state: number[], window: Box): number[][][] {
  const [left, right, bottom, top] = widenBox(window, 0.3)
  const far = 1e4 * Math.max(Math.abs(bottom), Math.abs(top))
  const options = {
    tol: 1e-7,
    hMax: (right - left) / 400,
    maxSteps: 5000,
    stop: (_: number, y: readonly number[]) => Math.abs(y[0]!) > far,
  }
  return [Math.min(left, x), Math.max(right, x)].map((end) => {
    const { t, y } = runAtOnce(integrateAdaptive(asSystem(rhs), x, state, end, options))
    return t.map((at, n) => [at, y[n]![0]!])
  })
}

/** The curve of each C, for p from −6 to 6. It breaks where it leaps: there x(p) has a pole. */
function parametric(texts?: { x: string; y: string }) {
  const [x, y] = [texts?.x, texts?.y].map((text) => compileAnswer(text, ['p', 'C1']))
  if (!x || !y) return undefined
  const pointAt = (p: number, C: number) => {
    const isSmooth = Math.abs(x(p, C) - (x(p - 0.01, C) + x(p + 0.01, C)) / 2) < 0.5
    return isSmooth ? [x(p, C), y(p, C)] : [Number.NaN, Number.NaN]
  }
  return (C: number) => ({ lines: [Array.from({ length: 1201 }, (_, k) => pointAt((k - 600) / 100, C))] })
}

/** All of them, or none. */
function compileAll(texts: string[], variables?: string[]) {
  const compiled = texts.flatMap((text) => compileAnswer(text, variables) ?? [])
  return compiled.length === texts.length ? compiled : []
}

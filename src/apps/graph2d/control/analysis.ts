import { arcLength } from '../geometry/arc-length.ts'
import type { Point } from '../geometry/polylines.ts'
import { TOO_COSTLY, withinTime } from '../geometry/time-limit.ts'
import { formatNumber, integralText } from '../numbers.ts'
import type { FunctionFigure } from '../objects/figure.ts'
import { isLabelId } from '../objects/labels.ts'
import { polarAreaText } from '../objects/notes.ts'
import { analyzeRegion } from '../objects/region.ts'
import type { PlotRuntime } from '../objects/runtime.ts'
import type { Graph2dController } from './controller.ts'
import { type Mark, type PointKind, runPointAnalysis } from './point-analysis.ts'
import { curveOf, functionOf, hasFormula, isPolar, latest, pointAt, type Tracer } from './tracer.ts'

export type AnalysisKind = PointKind | 'area' | 'between' | 'polar-area' | 'arclength'

/** What an analysis has to show. In real coordinates. */
export interface AnalysisResult {
  message: string
  marks?: Mark[]
  /** The shade of an integral. */
  area?: { rt: PlotRuntime; limits: [number, number] }
  /** The bounds that are being asked for with the cursor. */
  pick?: { kind: PickKind; rt: PlotRuntime; first?: number }
}

type PickKind = 'area' | 'arc' | 'polar'

/** The questions of the menu about the traced object. An answer goes when any curve changes. */
export class Analysis {
  result: AnalysisResult | null = null

  constructor(
    private readonly graph: Graph2dController,
    private readonly tracer: Tracer,
  ) {
    graph.on(['curves'], () => this.escape())
    // The status bar puts the selected object's label before the message.
    graph.on(['list'], () => this.subject !== graph.selected && this.escape())
  }

  private subject?: PlotRuntime
  /** Of the marked points. */
  private kind: PointKind = 'root'

  run(kind: AnalysisKind) {
    const { graph, tracer } = this
    this.escape()
    const fits = kind === 'polar-area' ? isPolar : kind === 'arclength' ? hasFormula : functionOf
    // A circle that is selected has no roots: the latest function is meant.
    if (graph.selected && !fits(graph.selected)) graph.select(undefined)
    const result = tracer.start(fits)
      ? this.answer(kind)
      : { message: 'No hay ninguna gráfica que analizar.' }
    if (result) this.show(result)
  }

  show(result: AnalysisResult) {
    this.result = result
    this.subject = this.graph.selected
    this.graph.emit('markers')
  }

  /** Takes the cursor for the bound that is being asked for; false when none is. */
  confirm(): boolean {
    const pick = this.result?.pick
    const u = this.tracer.current?.u
    if (!pick || typeof u !== 'number') return false
    const { kind, rt, first } = pick
    // Enter after the tap that has placed the first bound.
    if (first === u) return true
    if (first !== undefined)
      this.show(measure(kind, rt, Math.min(first, u), Math.max(first, u), this.nameOf(rt)))
    else {
      const marks = kind === 'polar' ? [{ ...pointAt(rt, u), label: 'θ₁' }] : []
      this.show({
        message: ask(kind === 'polar' ? 'θ₂' : '∫ Límite superior'),
        marks,
        pick: { kind, rt, first: u },
      })
    }
    return true
  }

  /** False when there was nothing to clear. */
  escape(): boolean {
    if (!this.result) return false
    this.result = null
    this.graph.emit('markers')
    return true
  }

  /** Takes the cursor to a marked point under a finger, and tells of that one; false when there is none. */
  visit(at: Point): boolean {
    const { graph, tracer, subject, result } = this
    const { vp, axes } = graph
    const gap = ({ x, y }: Point) =>
      Math.hypot(vp.toScreenX(axes.fx(x)) - at.x, vp.toScreenY(axes.fy(y)) - at.y)
    const [nearest] = (result?.marks ?? []).toSorted((one, other) => gap(one) - gap(other))
    if (!subject || !functionOf(subject) || !nearest || gap(nearest) > MEETING_PX) return false
    tracer.place(subject, nearest.x)
    this.show(this.findPoints(this.kind, subject))
    return true
  }

  /** Near a crossing of the traced function with another, the cursor goes there and the crossing is told. */
  meet(at: Point) {
    const { graph, tracer } = this
    const { vp, axes } = graph
    const rt = tracer.current?.rt
    if (!rt || !functionOf(rt) || !this.functionsBut(rt).length) return
    const [from, to] = [-MEETING_PX, MEETING_PX].map((px) => axes.ix(vp.toWorldX(at.x + px)))
    const { jump, ...result } = this.search('intersection', rt, [[from!, to!]])
    if (jump === undefined) return
    if (!(Math.abs(vp.toScreenY(axes.fy(pointAt(rt, jump).y)) - at.y) <= MEETING_PX)) return
    tracer.place(rt, jump)
    const message = result.message.replace(' ', ` de ${graph.labelOf(rt)} con `)
    this.show({ ...result, message })
  }

  private answer(kind: AnalysisKind): AnalysisResult | null {
    const { rt } = this.tracer.current!
    const curve = curveOf(rt)
    if (kind === 'between') return this.addAreaBetween(rt)
    if (kind === 'polar-area') {
      return isPolar(rt)
        ? { message: ask('θ₁'), pick: { kind: 'polar', rt } }
        : { message: 'El área polar necesita una curva r = f(θ).' }
    }
    if (kind === 'arclength' && curve) {
      const integral = integralText(
        curve.r ? '√(r² + r′²)' : '√(x′² + y′²)',
        curve.tmin,
        curve.tmax,
        curve.r ? 'θ' : 't',
      )
      // Between the loops of a lemniscate there is no radius: the point waits at the pole.
      const path = curve.r ? { x: (t: number) => curve.x(t) || 0, y: (t: number) => curve.y(t) || 0 } : curve
      return { message: lengthText(path, curve.tmin, curve.tmax, integral, 'rango') }
    }
    if (!functionOf(rt))
      return { message: NEEDS_FUNCTION[kind] ?? 'El análisis necesita una función y = f(x).' }
    if (kind !== 'area' && kind !== 'arclength') return this.findPoints(kind, rt)
    return { message: ask('∫ Límite inferior'), pick: { kind: kind === 'area' ? 'area' : 'arc', rt } }
  }

  /** In the view, cut into stretches in each of which pixels are about evenly spread. */
  private stretches(): [number, number][] {
    const { vp, axes } = this.graph
    const count = axes.lx ? Math.min(20, Math.ceil(vp.xmax - vp.xmin)) : 1
    const border = (k: number) =>
      axes.ix(vp.xmin + ((vp.xmax - vp.xmin) * (k % count ? k + 0.0137 : k)) / count)
    return Array.from({ length: count }, (_, k) => [border(k), border(k + 1)])
  }

  private findPoints(kind: PointKind, rt: PlotRuntime): AnalysisResult {
    this.kind = kind
    const { jump, ...result } = this.search(kind, rt, this.stretches())
    if (jump !== undefined) this.tracer.place(rt, jump)
    return result
  }

  private search(kind: PointKind, rt: PlotRuntime, stretches: [number, number][]) {
    const { graph, tracer } = this
    return runPointAnalysis(kind, {
      ...(rt.figure as FunctionFigure),
      others: this.functionsBut(rt).map((other) => ({ label: graph.labelOf(other), f: functionOf(other)! })),
      stretches,
      cursor: tracer.current!.u as number,
      scalesAt: (point) => tracer.scalesAt(point),
    })
  }

  private addAreaBetween(traced: PlotRuntime): AnalysisResult | null {
    const { graph } = this
    const second = latest(this.functionsBut(traced))
    if (!second) return { message: 'Hacen falta dos funciones visibles para el área entre curvas.' }
    const pair = graph.drawn.filter((rt) => rt === traced || rt === second)
    const { rt, error } = graph.addExpr(`area(${pair.map((one) => graph.labelOf(one)).join(', ')})`)
    graph.select(rt)
    const message = error ?? rt?.note()?.text
    return message ? { message } : null
  }

  /** Any function alone is f; beside another one its own name tells which it is. */
  private nameOf(rt: PlotRuntime): string {
    const label = this.graph.labelOf(rt)
    return isLabelId(label) && !this.functionsBut(rt).length ? 'f' : label
  }

  private functionsBut(rt: PlotRuntime) {
    return this.graph.drawn.filter((other) => other !== rt && functionOf(other))
  }
}

/** So far from a crossing, a finger means it. */
const MEETING_PX = 18

const NEEDS_FUNCTION: Partial<Record<AnalysisKind, string>> = {
  area: 'Este análisis necesita una función y = f(x).',
  arclength: 'La longitud de arco necesita una función, una paramétrica o una polar.',
}

const ask = (bound: string) => `${bound}: toca la curva, o mueve el cursor y pulsa Enter`

function measure(kind: PickKind, rt: PlotRuntime, a: number, b: number, name: string): AnalysisResult {
  const f = functionOf(rt) ?? curveOf(rt)!.r!
  if (kind === 'arc') {
    const message = lengthText(
      { x: (x) => x, y: f },
      a,
      b,
      integralText(`√(1 + ${name}′²)`, a, b),
      'intervalo',
    )
    return { message, marks: [a, b].map((x) => ({ ...pointAt(rt, x), label: '' })) }
  }
  const polar = kind === 'polar'
  const found = analyzeRegion({ kind: 'region', polar, f, g: () => 0, limits: [a, b], texts: [] })
  if ('error' in found) return { message: found.error }
  const { signed, abs } = found
  // Below the axis the integral is no area.
  const size = abs > signed * (1 + 1e-9) ? ` · |A| = ${formatNumber(abs)}` : ''
  const message = polar
    ? polarAreaText(abs, a, b)
    : `${integralText(`${name}(x)`, a, b)} = ${formatNumber(signed)}${size}`
  return { message, area: { rt, limits: [a, b] } }
}

type Path = Record<'x' | 'y', (t: number) => number>

function lengthText({ x, y }: Path, a: number, b: number, integral: string, extent: string): string {
  const length = withinTime((timed) => arcLength(timed(x), timed(y), a, b))
  if (length === null) return TOO_COSTLY
  return Number.isFinite(length)
    ? `L = ${integral} = ${formatNumber(length, 7)}`
    : `La longitud no converge en ese ${extent}.`
}

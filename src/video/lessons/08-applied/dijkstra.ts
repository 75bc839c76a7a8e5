// The first example of the graphs app, step by step as the app tells it.
import { dijkstraTrace } from '../../../apps/graphs/algorithms/shortest-paths.ts'
import { tracePath } from '../../../apps/graphs/algorithms/trace.ts'
import { FIRST_GRAPH } from '../../../apps/graphs/examples.ts'
import { parseEdgeList } from '../../../apps/graphs/graph/text.ts'
import type { Ctx, Point } from '../../kit/canvas.ts'
import { drawIconRow } from '../../kit/icons.ts'
import { DEVICE_COLORS as D, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { etiqueta } from '../../kit/pointing.ts'
import { trazo, vtBox, vtDot, vtLine } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import { type SceneTime, vtRamp } from '../../kit/timing.ts'
import { drawFields, drawPressButton, NOTE } from '../stage/forms.ts'
import { VALUE } from '../stage/side-by-side.ts'

const PLACES: Record<string, Point> = {
  A: [40, 252],
  B: [130, 110],
  C: [190, 200],
  D: [350, 110],
  E: [490, 185],
  F: [340, 262],
}
const GRAPH = parseEdgeList(FIRST_GRAPH.edges)
const NAMES = GRAPH.nodes.map(({ label }) => label)
const [SOURCE, TARGET] = [FIRST_GRAPH.src, FIRST_GRAPH.dst!].map((name) => NAMES.indexOf(name)) as [
  number,
  number,
]
const TRACE = dijkstraTrace(GRAPH, SOURCE, TARGET)
const STEPS = TRACE.steps
const PATH = tracePath(TRACE, TARGET).nodes
const LAST = STEPS.length - 1

/** The step that the beat has reached, and how far into it. */
function stepAt(t: SceneTime, beat: number): [step: number, progress: number] {
  const position = STEPS.length * t.linear(beat, 0.08, 0.88)
  const step = Math.min(LAST, Math.floor(position))
  return [step, position - step]
}

const centre = (vertex: number): Point => PLACES[NAMES[vertex]!]!
const distanceAfter = (step: number, vertex: number) => STEPS[step]?.labels[vertex] ?? '∞'

export function drawDijkstraScreen(ctx: Ctx, t: SceneTime, beat: number): void {
  const [step, progress] = stepAt(t, beat)
  drawFields(ctx, [
    ['Algoritmo', 'Caminos mínimos: Dijkstra', 0, 2, 260, 'list'],
    ['Origen', 'A', 272, 2, 76],
    ['Destino', 'E', 360, 2, 76],
  ])
  for (const { u, v } of GRAPH.edges) vtLine(ctx, ...centre(u), ...centre(v), { color: D.tinta2, w: 2 })
  if (step === LAST) trazo(ctx, PATH.map(centre), progress, { color: D.bueno, w: 7 })
  for (const { u, v, w } of GRAPH.edges) {
    const [[x1, y1], [x2, y2]] = [centre(u), centre(v)]
    const [x, y] = [(x1 + x2) / 2, (y1 + y2) / 2]
    vtBox(ctx, x - 13, y - 11, 26, 22, { r: 4, fill: D.lcd })
    vtText(ctx, w, x, y + 1, { ...NOTE, w: 600, align: 'center' })
  }
  for (const vertex of NAMES.keys()) drawVertex(ctx, vertex, step, progress)
  const shortcut = step === 3 ? vtRamp(progress, 0.2, 0.4) : Number(step === 4)
  etiqueta(ctx, 'F: 14 → 11', 410, 282, 362, 268, shortcut, V.oro, { size: 16 })
  const player = ['skip-back', 'chevron-left', 'play', 'chevron-right', 'skip-forward'] as const
  drawIconRow(ctx, player, 12, 322, 34, 20, D.tinta)
  vtText(ctx, `Paso ${step + 1}/${STEPS.length}`, 185, 323, VALUE)
  drawPressButton(ctx, t, 'Ejecutar', 450, 14, [beat, 0.07])
}

function drawVertex(ctx: Ctx, vertex: number, step: number, progress: number) {
  const [x, y] = centre(vertex)
  const fixedAt = STEPS.findIndex(({ nodes }) => nodes[vertex] === 'cur')
  const strong = step === LAST && PATH.includes(vertex) ? D.bueno : fixedAt === step && D.aviso
  vtDot(ctx, x, y, 18, { fill: strong || (fixedAt < step ? D.acentoSuave : D.lcd), stroke: D.tinta })
  vtText(ctx, NAMES[vertex]!, x, y + 1, {
    size: 17,
    w: 700,
    color: strong ? D.tTinta : D.tinta,
    align: 'center',
  })

  const [before, now] = [distanceAfter(step - 1, vertex), distanceAfter(step, vertex)]
  const [gone, come] = before === now ? [1, 1] : [vtRamp(progress, 0.05, 0.25), vtRamp(progress, 0.25, 0.5)]
  const label = { ...VALUE, size: 18, w: 600, align: 'center' } as const
  vtText(ctx, before, x, y - 32 - 10 * gone, { ...label, color: D.malo, a: 1 - gone })
  vtText(ctx, now, x, y - 32 + 10 * (1 - come), { ...label, color: D.igual, a: come })
}

export function drawDijkstraSteps(ctx: Ctx, t: SceneTime, beat: number): void {
  const [step, progress] = stepAt(t, beat)
  vtBox(ctx, 672, 180 + 49 * step, 550, 44, { r: 8, fill: V.acento, a: 0.14 * vtRamp(progress, 0, 0.2) })
  for (const [n, { msg }] of STEPS.slice(0, step + 1).entries())
    vtText(ctx, `${n + 1}. ${msg}`, 686, 203 + 49 * n, {
      size: 19,
      color: n === LAST ? V.oro : n === step ? V.ink : V.mut,
    })
}

// The first example of the graphs app, step by step as the app tells it.
import type { Ctx, Point } from '../../kit/canvas.ts'
import { vtIcon } from '../../kit/icons.ts'
import { DEVICE_COLORS as D, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { etiqueta } from '../../kit/pointing.ts'
import { trazo, vtBox, vtDot, vtLine } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import { type SceneTime, vtRamp } from '../../kit/timing.ts'
import { drawFields, drawPressButton, NOTE } from '../stage/forms.ts'
import { VALUE } from '../stage/side-by-side.ts'

type Vertex = keyof typeof PLACES

const PLACES = {
  A: [40, 252],
  B: [130, 110],
  C: [190, 200],
  D: [350, 110],
  E: [490, 185],
  F: [340, 262],
} satisfies Record<string, Point>
const EDGES: [Vertex, Vertex, number][] = [
  ['A', 'B', 7],
  ['A', 'C', 9],
  ['A', 'F', 14],
  ['B', 'C', 10],
  ['B', 'D', 15],
  ['C', 'D', 11],
  ['C', 'F', 2],
  ['D', 'E', 6],
  ['E', 'F', 9],
]
const PATH: Vertex[] = ['A', 'C', 'F', 'E']
const STEPS: { text: string; fixes?: Vertex; lowers?: Partial<Record<Vertex, number>> }[] = [
  { text: 'Inicio: d(A) = 0, el resto ∞.', lowers: { A: 0 } },
  {
    text: 'Se fija A con d = 0. Se relaja: B = 7, C = 9, F = 14.',
    fixes: 'A',
    lowers: { B: 7, C: 9, F: 14 },
  },
  { text: 'Se fija B con d = 7. Se relaja: D = 22.', fixes: 'B', lowers: { D: 22 } },
  { text: 'Se fija C con d = 9. Se relaja: D = 20, F = 11.', fixes: 'C', lowers: { D: 20, F: 11 } },
  { text: 'Se fija F con d = 11. Se relaja: E = 20.', fixes: 'F', lowers: { E: 20 } },
  { text: 'Se fija D con d = 20.', fixes: 'D' },
  { text: 'Se fija E con d = 20.', fixes: 'E' },
  { text: 'Camino mínimo A → E: A → C → F → E (longitud 20).' },
]
const LAST = STEPS.length - 1

/** The step that the beat has reached, and how far into it. */
function stepAt(t: SceneTime, beat: number): [step: number, progress: number] {
  const position = STEPS.length * t.linear(beat, 0.08, 0.88)
  const step = Math.min(LAST, Math.floor(position))
  return [step, position - step]
}

const centre = (vertex: Vertex): Point => PLACES[vertex]
const distanceAfter = (step: number, vertex: Vertex) =>
  STEPS.slice(0, step + 1).findLast(({ lowers }) => lowers?.[vertex] !== undefined)?.lowers?.[vertex] ?? '∞'

export function drawDijkstraScreen(ctx: Ctx, t: SceneTime, beat: number): void {
  const [step, progress] = stepAt(t, beat)
  drawFields(ctx, [
    ['Algoritmo', 'Caminos mínimos: Dijkstra', 0, 2, 260, 'list'],
    ['Origen', 'A', 272, 2, 76],
    ['Destino', 'E', 360, 2, 76],
  ])
  for (const [from, to] of EDGES) vtLine(ctx, ...centre(from), ...centre(to), { color: D.tinta2, w: 2 })
  if (step === LAST) trazo(ctx, PATH.map(centre), progress, { color: D.bueno, w: 7 })
  for (const [from, to, weight] of EDGES) {
    const [x, y] = [(PLACES[from][0] + PLACES[to][0]) / 2, (PLACES[from][1] + PLACES[to][1]) / 2]
    vtBox(ctx, x - 13, y - 11, 26, 22, { r: 4, fill: D.lcd })
    vtText(ctx, weight, x, y + 1, { ...NOTE, w: 600, align: 'center' })
  }
  for (const vertex of Object.keys(PLACES) as Vertex[]) drawVertex(ctx, vertex, step, progress)
  const shortcut = step === 3 ? vtRamp(progress, 0.2, 0.4) : Number(step === 4)
  etiqueta(ctx, 'F: 14 → 11', 410, 282, 362, 268, shortcut, V.oro, { size: 16 })
  for (const [i, icon] of (
    ['skip-back', 'chevron-left', 'play', 'chevron-right', 'skip-forward'] as const
  ).entries())
    vtIcon(ctx, icon, 12 + 34 * i, 322, 20, D.tinta)
  vtText(ctx, `Paso ${step + 1}/${STEPS.length}`, 185, 323, VALUE)
  drawPressButton(ctx, t, 'Ejecutar', 450, 14, [beat, 0.07])
}

function drawVertex(ctx: Ctx, vertex: Vertex, step: number, progress: number) {
  const [x, y] = PLACES[vertex]
  const fixedAt = STEPS.findIndex(({ fixes }) => fixes === vertex)
  const strong = step === LAST && PATH.includes(vertex) ? D.bueno : fixedAt === step && D.aviso
  vtDot(ctx, x, y, 18, { fill: strong || (fixedAt < step ? D.acentoSuave : D.lcd), stroke: D.tinta })
  vtText(ctx, vertex, x, y + 1, { size: 17, w: 700, color: strong ? D.tTinta : D.tinta, align: 'center' })

  const [before, now] = [distanceAfter(step - 1, vertex), distanceAfter(step, vertex)]
  const [gone, come] = before === now ? [1, 1] : [vtRamp(progress, 0.05, 0.25), vtRamp(progress, 0.25, 0.5)]
  const label = { ...VALUE, size: 18, w: 600, align: 'center' } as const
  vtText(ctx, before, x, y - 32 - 10 * gone, { ...label, color: D.malo, a: 1 - gone })
  vtText(ctx, now, x, y - 32 + 10 * (1 - come), { ...label, color: D.igual, a: come })
}

export function drawDijkstraSteps(ctx: Ctx, t: SceneTime, beat: number): void {
  const [step, progress] = stepAt(t, beat)
  vtBox(ctx, 672, 180 + 49 * step, 550, 44, { r: 8, fill: V.acento, a: 0.14 * vtRamp(progress, 0, 0.2) })
  for (const [n, { text }] of STEPS.slice(0, step + 1).entries())
    vtText(ctx, `${n + 1}. ${text}`, 686, 203 + 49 * n, {
      size: 19,
      color: n === LAST ? V.oro : n === step ? V.ink : V.mut,
    })
}

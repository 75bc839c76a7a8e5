import { subscriptDigits } from '../../../engines/tree/scripts.ts'
import { type Ctx, layer, type Point } from '../../kit/canvas.ts'
import { vtChip, vtStamp } from '../../kit/cards.ts'
import { drawDarkPlot, drawPlotPolygon, drawSegment, vtGraphPoint, vtPlot } from '../../kit/figures/graph.ts'
import { vtTable } from '../../kit/figures/tables.ts'
import { DEVICE_COLORS as D, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { vtButton } from '../../kit/screen/controls.ts'
import { vtBox } from '../../kit/shapes.ts'
import { vtNumber, vtText, vtTextBlock } from '../../kit/text.ts'
import { type SceneTime, vtLerp, vtRamp } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { drawFields, drawPressButton, NOTE } from '../stage/forms.ts'
import { ANSWER, drawCard, drawResultBoxes, drawWindow, ROOM, VALUE } from '../stage/side-by-side.ts'

const PLOT = [680, 178, 534, 394] as const

const f = (x: number) => x * x - 2
const newtonStep = (x: number) => x - f(x) / (2 * x)
const iterate = (n: number): number => (n ? newtonStep(iterate(n - 1)) : 1)
const ITERATIONS = [0, 1, 2, 3, 4].map((n) => {
  const x = iterate(n)
  const value = n < 3 ? vtNumber(f(x), 6) : f(x).toExponential(2)
  return [String(n), vtNumber(x, 9), value, vtNumber(2 * x, 5), vtNumber(newtonStep(x), 9)]
})

const MODEL = ['max z = 3x + 5y', 'x <= 4', '2y <= 12', '3x + 2y <= 18']
const BORDERS: { from: Point; to: Point; color: string }[] = [
  { from: [4, -1], to: [4, 10], color: V.p1 },
  { from: [-1, 6], to: [8, 6], color: V.p4 },
  { from: [-1, 10.5], to: [7, -1.5], color: V.p6 },
]
// biome-ignore format: a polyline
const VERTICES: Point[] = [[0, 0], [4, 0], [4, 3], [2, 6], [0, 6]]
const OPTIMUM = 36
const PIVOTS = [
  ['Tabla 1', 'Entra y (zⱼ − cⱼ = −5, el más negativo); sale s2 (cociente mínimo 6).'],
  ['Tabla 2', 'Entra x (zⱼ − cⱼ = −3, el más negativo); sale s3 (cociente mínimo 2).'],
  ['Tabla 3', 'Todos los zⱼ − cⱼ ≥ 0: tabla óptima.'],
] as const

export default {
  ch: 'Métodos numéricos y optimización',
  icono: 'function-square',
  app: ['numerical', 'optim'],
  beats: [
    {
      t: 'En Métodos numéricos, busca una raíz de x² − 2 con Newton-Raphson, desde x₀ = 1.',
      v: 'En Métodos numéricos, busca una raíz de equis al cuadrado menos dos con el método de Niúton Rafson, partiendo de uno.',
    },
    {
      t: 'Cada tangente corta el eje más cerca de √2: 1.5, 1.416666667, 1.414215686…',
      v: 'Cada tangente corta el eje más cerca de la raíz de dos: primero en uno coma cinco, y luego con más y más cifras correctas.',
      atLeast: 10,
    },
    {
      t: 'En 5 iteraciones llega a 1.4142135623731. El orden es 2: cada paso duplica, más o menos, las cifras correctas.',
      v: 'En cinco iteraciones llega a la raíz. El orden de convergencia es dos: cada paso duplica, más o menos, las cifras correctas.',
    },
    {
      t: 'En Optimización, escribe el modelo: maximizar z = 3x + 5y con x ≤ 4, 2y ≤ 12, 3x + 2y ≤ 18. Las variables se suponen no negativas.',
      v: 'En Optimización, escribe el modelo: maximizar tres equis más cinco ye, con estas tres restricciones. Las variables se suponen no negativas.',
    },
    {
      t: '«Simplex» llega en 2 pivoteos al vértice óptimo: x = 2, y = 6, con z = 36.',
      v: 'El símplex llega en dos pivoteos al vértice óptimo: equis igual a dos, ye igual a seis, y zeta vale treinta y seis.',
    },
  ],

  draw(ctx, t) {
    drawWindow(ctx, 'numerical', 'roots', t.window(0, 3), () => drawRootForm(ctx, t))
    drawWindow(ctx, 'optim', t.beat < 4 ? 'model' : 'simplex', t.window(3), () => {
      layer(ctx, t.window(3, 4), () => drawModel(ctx, t))
      layer(ctx, t.window(4), () => drawSimplex(ctx, t))
    })
    drawCard(ctx, 'De tangente en tangente', t.window(0, 3), () => drawTangents(ctx, t))
    drawCard(ctx, 'La región factible', t.window(3), () => drawFeasibleRegion(ctx, t))
  },
} satisfies Scene

/** How far the tangent from an iterate has been drawn, and how far its cut has been told. */
const tangent = (t: SceneTime, n: number) => t.linear(1, 0.06 + 0.29 * n, 0.26 + 0.29 * n)
const told = (t: SceneTime, n: number) => t.cue(1, 0.24 + 0.29 * n, 0.05)

function drawRootForm(ctx: Ctx, t: SceneTime) {
  drawFields(ctx, [
    ['Método', 'Newton-Raphson', 0, -2, 180, 'list'],
    ['f(x) =', t.typed(0, 0.3, 0.55, 'x^2 - 2'), 190, -2, 170, t.after(0, 0.6) ? undefined : 'focus'],
    ['x₀', t.typed(0, 0.68, 0.72, '1'), 370, -2, 58],
    ['Tolerancia', '1e-8', 438, -2, 100],
  ])
  const rows = told(t, 0) + told(t, 1) + told(t, 2) + 2 * t.linear(2, 0.05, 0.3)
  vtTable(ctx, ['n', 'xₙ', 'f(xₙ)', "f'(xₙ)", 'xₙ₊₁'], ITERATIONS, 0, 98, {
    size: 15,
    claro: true,
    anchos: [38, 136, 124, 104, 136],
    filasVisibles: rows,
    resalta: Math.ceil(rows) - 1,
    a: t.cue(0, 0.88),
  })
  layer(ctx, t.cue(2, 0.36), () =>
    drawResultBoxes(ctx, 274, [
      ['Raíz aproximada', '1.4142135623731', 250],
      ['Iteraciones', '5', 122],
      ['Orden estimado', '2.000', 146],
    ]),
  )
  drawPressButton(ctx, t, 'Calcular (enter)', 0, 54, [0, 0.85])
}

function drawTangents(ctx: Ctx, t: SceneTime) {
  const zoom = t.cue(2, 0.05, 0.35)
  const [w, h] = [0.9 ** (1 - zoom) * 0.012 ** zoom, 2.4 ** (1 - zoom) * 0.032 ** zoom]
  // The root keeps its place in the plot while the view closes in on it.
  const g = drawDarkPlot(ctx, PLOT, [Math.SQRT2 - 0.62 * w, Math.SQRT2 + 0.38 * w, -0.56 * h, 0.44 * h], {
    targetPx: 110,
  })
  vtPlot(ctx, g, f, t.cue(0, 0.35, 0.35), { n: 60 })
  for (const n of [0, 1, 2]) {
    const [x, next, drawn] = [iterate(n), iterate(n + 1), tangent(t, n)]
    const line = (part: number): Point => [vtLerp(x, next, part), (1 - part) * f(x)]
    const color = n < 2 && tangent(t, n + 1) ? V.mut : V.p2
    drawSegment(ctx, g, [x, 0], [x, f(x)], vtRamp(drawn, 0, 0.3), { color: V.mut, w: 1.5, dash: [5, 5] })
    drawSegment(ctx, g, line(-0.25), line(1.35), vtRamp(drawn, 0.3, 1), { color, w: 2.5 })
    const inView = n < 2 ? 1 - t.cue(2, 0.05, 0.05) : 1
    vtGraphPoint(ctx, g, x, f(x), { color, r: 5, a: vtRamp(drawn, 0.2, 0.3) * inView })
    vtGraphPoint(ctx, g, next, 0, { r: 5, a: told(t, n) * (n ? 1 : inView) })
    vtChip(ctx, `x${subscriptDigits(n + 1)} = ${vtNumber(next, 9)}`, 760, 208 + 40 * n, {
      size: 17,
      fill: V.panel,
      stroke: color,
      a: told(t, n),
    })
  }
  vtGraphPoint(ctx, g, 1, 0, {
    color: V.p3,
    texto: 'x₀ = 1',
    dx: 8,
    a: t.cue(0, 0.7) * (1 - t.cue(2, 0, 0.05)),
  })
  vtGraphPoint(ctx, g, Math.SQRT2, 0, {
    texto: 'raíz ≈ 1.4142136',
    dy: -24,
    dx: -180,
    size: 20,
    colorTxt: V.oro,
    r: 7,
    a: t.cue(2, 0.4),
  })
}

const modelLine = (t: SceneTime, n: number) => t.linear(3, 0.1 + 0.16 * n, 0.22 + 0.16 * n)

function drawModel(ctx: Ctx, t: SceneTime) {
  vtTextBlock(
    ctx,
    'Modelo (max/min en la 1.ª línea; luego una restricción por línea o separadas por «;»)',
    0,
    6,
    ROOM,
    NOTE,
  )
  vtBox(ctx, 0, 48, ROOM, 190, { r: 7, stroke: D.acento })
  for (const [n, line] of MODEL.entries())
    vtText(ctx, line, 16, 82 + 40 * n, { ...VALUE, size: 22, p: modelLine(t, n) })
  vtButton(ctx, 'Método gráfico', 0, 262)
  vtButton(ctx, 'Dual y sensibilidad', 238, 262)
  vtButton(ctx, 'Entera', 408, 262)
  drawPressButton(ctx, t, 'Simplex', 144, 262, [3, 0.92], false)
}

function drawSimplex(ctx: Ctx, t: SceneTime) {
  for (const [i, [title, text]] of PIVOTS.entries())
    layer(ctx, t.cue(4, 0.04 + 0.2 * i), () => {
      vtText(ctx, title, 0, 10 + 70 * i, { size: 16, w: 700, color: D.acento })
      vtText(ctx, text, 0, 36 + 70 * i, { size: 16, color: D.tinta, max: ROOM })
    })
  layer(ctx, t.cue(4, 0.58), () => {
    vtText(ctx, 'z* = 36, x = 2, y = 6', 0, 232, ANSWER)
    drawResultBoxes(ctx, 268, [
      ['Resultado', 'Óptimo', 170],
      ['Pivoteos', '2', 130],
    ])
  })
}

function drawFeasibleRegion(ctx: Ctx, t: SceneTime) {
  const g = drawDarkPlot(ctx, PLOT, [-0.7, 7.4, -1, 10])
  const level = OPTIMUM * t.cue(4, 0.08, 0.5)
  const levelAt = (x: number) => (level - 3 * x) / 5
  drawPlotPolygon(ctx, g, VERTICES, { fill: V.bueno, a: 0.2 * t.cue(3, 0.7, 0.12) })
  for (const [n, { from, to, color }] of BORDERS.entries())
    drawSegment(ctx, g, from, to, modelLine(t, n + 1), { color, w: 2.5 })
  layer(ctx, t.cue(4, 0), () => {
    vtPlot(ctx, g, levelAt, 1, { color: V.oro, w: 3.5, n: 8 })
    const y = Math.min(g.Y(levelAt(5.6)) - 18, g.Y(0.8))
    vtText(ctx, `3x + 5y = ${Math.round(level)}`, g.X(5.6), y, { size: 17, w: 700, color: V.oro })
  })
  for (const [i, [x, y]] of VERTICES.entries()) {
    const z = 3 * x + 5 * y
    const best = z === OPTIMUM && level === OPTIMUM
    vtGraphPoint(ctx, g, x, y, {
      texto: `z(${x}, ${y}) = ${z}`,
      r: best ? 9 : 5,
      color: best ? V.oro : V.ink,
      colorTxt: best ? V.oro : V.ink,
      dx: 9,
      dy: x === 0 && y > 0 ? 18 : -16,
      a: t.cue(3, 0.78 + 0.02 * i),
    })
  }
  vtStamp(ctx, `z = ${OPTIMUM}`, g.X(5.8), g.Y(8), t.cue(4, 0.66, 0.1))
}

import { exampleDataset } from '../../../apps/stats/data/lists.ts'
import { distributionList } from '../../../domain/statistics/distributions/tables.ts'
import { normalCdf } from '../../../domain/statistics/functions/normal.ts'
import { type Ctx, layer } from '../../kit/canvas.ts'
import { vtChip } from '../../kit/cards.ts'
import { area, drawDarkPlot, vtPlot } from '../../kit/figures/graph.ts'
import { vtDrawTex } from '../../kit/math/draw.ts'
import { DEVICE_COLORS as D, RAYOS, VIDEO_COLORS as V, withAlpha } from '../../kit/palette.ts'
import { vtButton } from '../../kit/screen/controls.ts'
import { vtArrow, vtBox, vtDot, vtLine, vtPolygon } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import { type SceneTime, vtLerp } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { drawFields, NOTE } from '../stage/forms.ts'
import {
  CAPTION,
  drawBand,
  drawCard,
  drawWindow,
  FIGURE,
  MIDDLE,
  ROOM,
  VALUE,
} from '../stage/side-by-side.ts'

const DATA = [2, 4, 4, 4, 5, 5, 7, 9]
const EXAMPLE_LISTS = Object.values(exampleDataset().lists).map((list) => list.slice(0, DATA.length))
/** A row of one text is a heading. */
const SUMMARY: [label: string, value?: string, named?: boolean][] = [
  ['Centralización'],
  ['n', '8'],
  ['Media x̄', '5', true],
  ['Mediana', '4.5'],
  ['Moda', '4'],
  ['Dispersión'],
  ['Varianza s²', '4.5714286'],
  ['Desviación s', '2.1380899', true],
  ['Varianza σ²', '4'],
  ['Desviación σ', '2', true],
]
const GRAVITY = { typed: '9.81 ± 0.02 m/s^2', meant: '9.81 ± 0.02 m/s²' }
const WEIGHT = '686.7 ± 1.4 N'

export default {
  ch: 'Estadística y hoja de cálculo',
  icono: 'chart-column',
  app: ['stats', 'sheet'],
  beats: [
    {
      t: 'En Estadística, escribe 2, 4, 4, 4, 5, 5, 7 y 9 en L1: tus datos reemplazan a los de ejemplo.',
      v: 'En Estadística, escribe dos, cuatro, cuatro, cuatro, cinco, cinco, siete y nueve en la lista ele uno: tus datos reemplazan a los de ejemplo.',
      atLeast: 9,
    },
    {
      t: '«Descriptiva» resume L1: la media, 5, equilibra los datos; la desviación es σ = 2, o s ≈ 2.138 si son una muestra.',
      v: 'Descriptiva resume la lista: la media, cinco, equilibra los datos. La desviación es dos, o cerca de dos coma catorce si son una muestra.',
    },
    {
      t: `«Distrib.» calcula con ${distributionList.length} distribuciones: en la normal estándar, P(−1.96 ≤ X ≤ 1.96) ≈ 0.95.`,
      v: 'Tienes diecisiete distribuciones. En la normal estándar, entre menos uno coma noventa y seis y uno coma noventa y seis queda el noventa y cinco por ciento.',
    },
    {
      t: 'En la Hoja de cálculo, una celda guarda una medida con su incertidumbre y sus unidades: 9.81 ± 0.02 m/s².',
      v: 'En la Hoja de cálculo, una celda guarda una medida con su incertidumbre y sus unidades: aquí, la aceleración de la gravedad.',
    },
    {
      t: 'Multiplícala por 70 kg y la fórmula lo propaga todo: 686.7 ± 1.4 N.',
      v: 'Multiplícala por setenta kilogramos y la fórmula lo propaga todo: seiscientos ochenta y seis coma siete, más o menos uno coma cuatro niútons.',
    },
  ],

  draw(ctx, t) {
    drawWindow(ctx, 'stats', t.beat ? (t.beat > 1 ? 'dist' : 'desc') : 'data', t.window(0, 3), () => {
      layer(ctx, t.window(0, 1), () => drawLists(ctx, t))
      layer(ctx, t.window(1, 2), () => drawSummary(ctx, t))
      layer(ctx, t.window(2), () => drawDistribution(ctx, t))
    })
    drawWindow(ctx, 'sheet', 'hoja', t.window(3), () => drawSheet(ctx, t))
    drawCard(ctx, 'Los datos en una balanza', t.window(0, 2), () => drawBalance(ctx, t))
    drawCard(ctx, 'La probabilidad es un área', t.window(2, 3), () => drawBell(ctx, t))
    drawCard(ctx, 'Una medida en una celda', t.window(3, 4), () => drawMeasurement(ctx, t))
    drawCard(ctx, 'Lo que propaga la fórmula', t.window(4), () => drawPropagation(ctx, t))
  },
} satisfies Scene

/** The fraction of the first beat at which a value is typed. */
const typedAt = (n: number) => vtLerp(0.24, 0.9, n / DATA.length)

function drawLists(ctx: Ctx, t: SceneTime) {
  const own = DATA.filter((_, n) => t.after(0, typedAt(n)))
  const [notice, color] = own.length
    ? ['Se quitaron los datos de ejemplo; quedan solo los tuyos.', D.bueno]
    : ['Datos de ejemplo: al escribir o pegar los tuyos se reemplazan.', D.acento]
  vtBox(ctx, 0, -6, ROOM, 32, { r: 6, fill: withAlpha(color, 0.12) })
  vtText(ctx, notice, 12, 11, { size: 15, color })
  for (const [i, head] of ['#', 'L1', 'L2', 'L3', 'L4'].entries())
    vtText(ctx, head, 20 + 122 * i, 45, { ...NOTE, w: 600, align: 'right' })
  vtBox(ctx, 44, 60 + 28 * own.length, 108, 28, { r: 4, fill: D.acentoSuave, stroke: D.acento, lw: 1.5 })
  for (let row = 0; row < 9; row++) {
    vtLine(ctx, 0, 60 + 28 * row, ROOM, 60 + 28 * row, { color: D.linea })
    vtText(ctx, row + 1, 20, 75 + 28 * row, { ...NOTE, align: 'right' })
  }
  for (const [i, list] of (own.length ? [own] : EXAMPLE_LISTS).entries())
    for (const [row, value] of list.entries())
      vtText(ctx, value ?? '', 142 + 122 * i, 75 + 28 * row, {
        ...VALUE,
        align: 'right',
        a: own.length ? 1 : 0.6,
      })
  vtText(ctx, `L1(${own.length + 1}) =`, 0, 328, { ...VALUE, color: D.tinta2 })
}

function drawSummary(ctx: Ctx, t: SceneTime) {
  drawFields(ctx, [
    ['Datos', 'L1', 0, 2, 130, 'list'],
    ['Frecuencias', '— ninguna —', 146, 2, 170, 'list'],
  ])
  for (const [i, [label, value, named]] of SUMMARY.entries())
    layer(ctx, t.cue(1, 0.16 + 0.02 * i), () => {
      const y = 74 + 28 * i
      if (named) drawBand(ctx, [-6, y - 14, ROOM + 12, 26], t.cue(1, i < 5 ? 0.4 : 0.6))
      if (!value) return void vtText(ctx, label, 0, y, { size: 15, w: 700, color: D.acento })
      vtText(ctx, label, 10, y, { size: 16, color: D.tinta })
      vtText(ctx, value, ROOM - 10, y, { ...VALUE, w: 600, align: 'right' })
    })
}

/** The beam tips towards the heavier side until its fulcrum reaches the mean. */
function drawBalance(ctx: Ctx, t: SceneTime) {
  const X = (value: number) => MIDDLE + 50 * (value - 5.5)
  const fulcrum = vtLerp(2.4, 5, t.cue(1, 0.08, 0.34))
  const standing = t.cue(1, 0, 0.06)
  const settling = t.linear(1, 0.42, 0.8)
  const tilt = standing * (0.06 * (5 - fulcrum) + 0.04 * Math.sin(16 * settling) * (1 - settling))
  layer(ctx, 1, () => {
    ctx.translate(X(fulcrum), 440)
    ctx.rotate(tilt)
    ctx.translate(-X(fulcrum), -440)
    vtBox(ctx, X(0.5), 436, 500, 7, { r: 3, fill: V.mut })
    for (let value = 1; value <= 10; value++)
      vtText(ctx, value, X(value), 460, { ...FIGURE, size: 16, color: V.mut })
    for (const [n, value] of DATA.entries()) {
      const fallen = t.linear(0, typedAt(n), typedAt(n) + 0.06)
      const place = 419 - 34 * (n - DATA.indexOf(value))
      const fill = RAYOS[[...new Set(DATA)].indexOf(value)]
      vtDot(ctx, X(value), vtLerp(230, place, fallen ** 2), 16, { fill, a: 4 * fallen })
    }
  })
  vtPolygon(
    ctx,
    [
      [X(fulcrum), 444],
      [X(fulcrum) + 20, 492],
      [X(fulcrum) - 20, 492],
    ],
    { fill: V.oro, a: standing },
  )
  vtText(ctx, `L1 = {${DATA.filter((_, n) => t.after(0, typedAt(n))).join(', ')}}`, MIDDLE, 200, {
    ...FIGURE,
    size: 22,
    color: V.ink,
  })
  vtDrawTex(ctx, '\\bar{x}=5', X(5), 540, { size: 34, color: V.oro, align: 'center', a: t.cue(1, 0.42) })
  layer(ctx, t.cue(1, 0.6), () => {
    for (const end of [3, 7]) vtArrow(ctx, X(5), 300, X(end), 300, { color: V.acento, p: t.cue(1, 0.6, 0.1) })
    vtDot(ctx, X(5), 300, 5, { fill: V.oro })
    for (const middle of [4, 6])
      vtDrawTex(ctx, '\\sigma=2', X(middle), 284, { size: 24, color: V.acento, align: 'center' })
    vtDrawTex(ctx, 's\\approx2.1380899', X(7.4), 308, { size: 22, color: V.mut, a: t.cue(1, 0.75) })
  })
}

const NORMAL = distributionList.find(({ id }) => id === 'normal')!
const centralArea = (halfWidth: number) => 2 * normalCdf(halfWidth) - 1

function drawDistribution(ctx: Ctx, t: SceneTime) {
  drawFields(ctx, [
    ['Distribución', NORMAL.name, 0, 4, 220, 'list'],
    [NORMAL.params[0]!.label, '0', 236, 4, 143],
    [NORMAL.params[1]!.label, '1', 395, 4, 143],
    ['Calcular', 'P(a ≤ X ≤ b)', 0, 70, 220, 'list'],
    ['a', t.typed(2, 0.22, 0.36, '-1.96'), 236, 70, 143],
    ['b', t.typed(2, 0.44, 0.58, '1.96'), 395, 70, 143],
  ])
  layer(ctx, t.cue(2, 0.62), () => {
    const answer = `P(-1.96\\le X\\le1.96)=${centralArea(1.96).toFixed(10)}`
    vtBox(ctx, 0, 150, ROOM, 76, { r: 8, fill: D.lcd2, stroke: D.linea, lw: 1 })
    vtDrawTex(ctx, answer, ROOM / 2, 196, { size: 26, color: D.igual, align: 'center' })
    vtText(ctx, 'μ = 0 · σ² = 1 · σ = 1 · 95.0004 %', 0, 252, NOTE)
  })
}

function drawBell(ctx: Ctx, t: SceneTime) {
  const count = (kind: string) => distributionList.filter((spec) => spec.kind === kind).length
  const kinds = `${count('discrete')} discretas y ${count('continuous')} continuas`
  vtText(ctx, `${distributionList.length} distribuciones: ${kinds}`, MIDDLE, 566, CAPTION)
  const density = (x: number) => Math.exp((-x * x) / 2) / Math.sqrt(2 * Math.PI)
  const half = 1.96 * t.cue(2, 0.22, 0.4)
  const g = drawDarkPlot(ctx, [680, 178, 534, 316], [-3.6, 3.6, -0.06, 0.45], { sinNumeros: true })
  area(ctx, g, density, -half, half, { color: V.acento, a: 0.35 })
  vtPlot(ctx, g, density, t.cue(2, 0.02, 0.18), { w: 3.5 })
  layer(ctx, t.cue(2, 0.22), () => {
    for (const end of [-half, half]) {
      vtLine(ctx, g.X(end), g.Y(0), g.X(end), g.Y(density(end)), { color: V.acento, w: 2 })
      vtText(ctx, end.toFixed(2).replace('-', '−'), g.X(end), g.Y(0) + 19, {
        ...CAPTION,
        color: V.acento,
        a: t.cue(2, 0.34),
      })
    }
    vtText(ctx, centralArea(half).toFixed(t.after(2, 0.62) ? 10 : 4), MIDDLE, 526, FIGURE)
  })
}

function drawSheet(ctx: Ctx, t: SceneTime) {
  const cells = [
    [GRAVITY.typed, t.cue(3, 0.55), t.window(3, 4)],
    ['70 kg', t.cue(4, 0.04), 0],
    [WEIGHT, t.cue(4, 0.48), 1],
  ] as const
  const row = t.after(4, 0.2) ? 2 : t.beat - 3
  const input = [t.typed(3, 0.1, 0.48, GRAVITY.typed), '70 kg', t.typed(4, 0.24, 0.42, '=A1*A2')][row]
  vtText(ctx, `A${row + 1}`, 8, 17, { ...VALUE, w: 600 })
  vtText(ctx, 'fx', 50, 17, { ...NOTE, style: 'italic' })
  vtBox(ctx, 76, 0, ROOM - 126, 32, { r: 7, stroke: D.acento })
  vtText(ctx, input || 'número, texto o =fórmula', 86, 17, input ? VALUE : NOTE)
  vtButton(ctx, '', ROOM - 41, 0, { icono: 'check', primario: true })

  const edges = [0, 36, 300, 420, ROOM]
  vtBox(ctx, 0, 48, ROOM, 35, { r: 0, fill: D.lcd2 })
  vtBox(ctx, 0, 48, 36, 280, { r: 0, fill: D.lcd2 })
  for (const x of edges) vtLine(ctx, x, 48, x, 328, { color: D.linea })
  for (let i = 0; i <= 8; i++) vtLine(ctx, 0, 48 + 35 * i, ROOM, 48 + 35 * i, { color: D.linea })
  for (let i = 1; i <= 7; i++) vtText(ctx, i, 18, 66 + 35 * i, { ...NOTE, align: 'center' })
  for (const [i, name] of [...'ABC'].entries())
    vtText(ctx, name, (edges[i + 1]! + edges[i + 2]!) / 2, 66, { ...NOTE, w: 600, align: 'center' })
  for (const [i, [text, a, named]] of cells.entries()) {
    drawBand(ctx, [36, 83 + 35 * i, 264, 35], a * named)
    vtText(ctx, text, 290, 101 + 35 * i, { ...VALUE, size: 17, align: 'right', a })
  }
  vtBox(ctx, 36, 83 + 35 * row, 264, 35, { r: 2, stroke: D.acento })
}

function drawMeasurement(ctx: Ctx, t: SceneTime) {
  vtText(ctx, GRAVITY.typed, MIDDLE, 250, { ...FIGURE, size: 30, color: V.mut, p: t.linear(3, 0.1, 0.48) })
  vtArrow(ctx, MIDDLE, 290, MIDDLE, 350, { color: V.acento, p: t.cue(3, 0.5, 0.1) })
  vtText(ctx, GRAVITY.meant, MIDDLE, 400, { ...FIGURE, size: 42, a: t.cue(3, 0.56) })
  for (const [i, name] of ['valor', 'incertidumbre', 'unidades'].entries())
    vtChip(ctx, name, [796, 966, 1106][i]!, 462, { size: 17, center: true, a: t.cue(3, 0.64 + 0.07 * i) })
}

function drawPropagation(ctx: Ctx, t: SceneTime) {
  vtText(ctx, `(${GRAVITY.meant}) × (70 kg)`, MIDDLE, 216, {
    ...FIGURE,
    size: 24,
    color: V.mut,
    a: t.cue(4, 0.08),
  })
  const rows = [
    ['valor', '9.81 × 70 = 686.7'],
    ['incertidumbre', '0.02 × 70 = 1.4'],
    ['unidades', 'kg · m/s² = N'],
  ] as const
  for (const [i, [name, work]] of rows.entries())
    layer(ctx, t.cue(4, 0.26 + 0.12 * i), () => {
      vtText(ctx, name, 710, 296 + 56 * i, { size: 20, w: 600, color: V.acento })
      vtText(ctx, work, 1184, 296 + 56 * i, { ...FIGURE, size: 26, color: V.ink, align: 'right' })
    })
  vtText(ctx, WEIGHT, MIDDLE, 510, { ...FIGURE, size: 46, a: t.cue(4, 0.66) })
}

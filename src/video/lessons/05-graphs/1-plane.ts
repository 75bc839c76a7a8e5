import { formatTick, makeTicks, niceStep } from '../../../kit/plot/ticks.ts'
import { type Ctx, layer, type Point } from '../../kit/canvas.ts'
import { vtCard, vtChip, vtTitledCard } from '../../kit/cards.ts'
import { circleTrace } from '../../kit/figures/curves.ts'
import { type GraphFrame, vtPlot, vtPlotPath } from '../../kit/figures/graph.ts'
import { vtIcon } from '../../kit/icons.ts'
import { vtDrawTex } from '../../kit/math/draw.ts'
import { DEVICE_COLORS as D, FUENTES, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { etiqueta, highlight, vtPointerTour } from '../../kit/pointing.ts'
import { vtBox, vtDot, vtLine } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import { type SceneTime, vtKeyframes, vtLerp } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import {
  DOMAIN,
  drawExpressionList,
  drawGraphToolbar,
  drawGraphWindow,
  drawPlane,
  drawTrack,
  entered,
  PLANE_TOOLS as TOOLS,
  type Typing,
  typedLine,
} from './window.ts'

const SINE: Typing = ['sin(x)', 0, 0.04, 0.14]
const PARABOLA: Typing = ['y = x^2/4 - 2', 0, 0.28, 0.46]
const CIRCLE: Typing = ['x^2 + y^2 = 9', 0, 0.56, 0.74]

/** The tools that are clicked in beat 2, and when. */
const TOOL_TOUR = [
  [TOOLS.select, 'Seleccionar objetos y trazar', 0.1],
  [TOOLS.move, 'Mover el lienzo', 0.26],
  [TOOLS.zoomIn, 'Acercar (+)', 0.6],
  [TOOLS.zoomOut, 'Alejar (−)', 0.73],
  [TOOLS.reset, 'Restablecer vista', 0.86],
] as const

export default {
  ch: 'Gráficas en el plano',
  icono: 'chart-spline',
  app: 'graph2d',
  beats: [
    {
      t: 'En Gráficas 2D, escribe una línea y pulsa enter: una función como sen x, una parábola o la ecuación de una circunferencia.',
      v: 'En las gráficas del plano, escribe una línea y pulsa énter: una función como el seno, una parábola o la ecuación de una circunferencia.',
    },
    {
      t: 'Al acercar o alejar, el paso entre las marcas es 1, 2 o 5 por una potencia de diez: los ejes siempre se leen bien.',
      v: 'Al acercar o alejar, el paso entre las marcas es uno, dos o cinco por una potencia de diez: los ejes siempre se leen bien.',
    },
    {
      t: 'Con la barra de la derecha seleccionas curvas, mueves el lienzo, acercas, alejas y restableces la vista.',
      atLeast: 11,
    },
    { t: 'Arrastra los números de un eje para estirarlo: cada eje tiene su propio paso.', atLeast: 7 },
    {
      t: 'Selecciona una curva y abre los estilos para cambiar su color, su grosor y su tipo de línea.',
      atLeast: 10,
    },
  ],

  draw(ctx, t) {
    const style = sineStyle(t)
    const lines = [
      { label: 'y1:', ...entered(t, SINE), color: style.color, range: DOMAIN, selected: t.after(4, 0.1) },
      { label: 'y2:', ...entered(t, PARABOLA), color: D.curvas[1], range: DOMAIN },
      { label: 'c1:', ...entered(t, CIRCLE), color: D.curvas[2] },
    ]
    drawGraphWindow(ctx, t, 'graph2d', () => {
      const g = drawPlane(ctx, ...viewAt(t))
      const list = drawExpressionList(ctx, t.lt, lines, { typed: typedLine(t, [SINE, PARABOLA, CIRCLE]) })
      drawCurves(ctx, t, g, style)
      layer(ctx, t.window(1, 2), () => drawTickSteps(ctx, t, g))
      layer(ctx, t.window(3, 4), () => drawAxisSteps(ctx, t, g))
      const mode = t.after(2, 0.26) ? TOOLS.move : TOOLS.select
      drawGraphToolbar(ctx, TOOLS, [mode, TOOLS.grid, ...(t.after(4, 0.26) ? [TOOLS.styles] : [])])
      for (const [{ at }, tip, click] of TOOL_TOUR)
        vtChip(ctx, tip, 1154, at[1], {
          size: 16,
          right: true,
          fill: V.bg,
          a: t.span(2, click - 0.01, click + 0.07),
        })
      layer(ctx, t.ramp(4, 0.27, 0.31), () => drawStyles(ctx, style))
      drawPointer(ctx, t, g, list.lines[0]!.text, style)
    })
  },
} satisfies Scene

/** Centre, half width and half height. */
function viewAt(t: SceneTime) {
  return vtKeyframes<[number, number, number, number]>(t.p, [
    [t.at(1, 0.14), 0, 0, 10, 5],
    [t.at(1, 0.32), 0, 0, 5, 2.5],
    [t.at(1, 0.42), 0, 0, 5, 2.5],
    [t.at(1, 0.78), 0, 0, 25, 12.5],
    [t.at(1, 0.94), 0, 0, 25, 12.5],
    [t.at(2, 0.06), 0, 0, 10, 5],
    [t.at(2, 0.38), 0, 0, 10, 5],
    [t.at(2, 0.48), -2, 1, 10, 5],
    [t.at(2, 0.6), -2, 1, 10, 5],
    [t.at(2, 0.66), -2, 1, 20 / 3, 10 / 3],
    [t.at(2, 0.73), -2, 1, 20 / 3, 10 / 3],
    [t.at(2, 0.79), -2, 1, 10, 5],
    [t.at(2, 0.86), -2, 1, 10, 5],
    [t.at(2, 0.94), 0, 0, 10, 5],
    [t.at(3, 0.3), 0, 0, 10, 5],
    [t.at(3, 0.72), 0, 0, 4, 5],
  ])
}

function sineStyle(t: SceneTime) {
  return {
    color: D.curvas[t.after(4, 0.44) ? 3 : 0],
    w: 2.5 + Math.round(7 * t.ramp(4, 0.58, 0.7)) / 2,
    dash: t.after(4, 0.84) ? [14, 12] : undefined,
  }
}

type Style = ReturnType<typeof sineStyle>

function drawCurves(ctx: Ctx, t: SceneTime, g: GraphFrame, style: Style) {
  const drawn = t.ramp(0, 0.14, 0.4)
  const pen = vtLerp(g.o.xmin, g.o.xmax, drawn)
  vtPlot(ctx, g, Math.sin, Math.ceil(drawn), { ...style, hasta: pen })
  if (drawn > 0 && drawn < 1) vtDot(ctx, g.X(pen), g.Y(Math.sin(pen)), 7, { fill: style.color, glow: 18 })
  vtPlot(ctx, g, (x) => x ** 2 / 4 - 2, t.ramp(0, 0.42, 0.68), { color: D.curvas[1], desde: -8, hasta: 8 })
  vtPlotPath(ctx, g, circleTrace(3), t.ramp(0, 0.74, 0.94), { color: D.curvas[2] })
}

const ticksOf = ({ o, sx, sy }: GraphFrame) => ({
  x: makeTicks(o.xmin, o.xmax, sx, { targetPx: 70 }),
  y: makeTicks(o.ymin, o.ymax, sy, { targetPx: 70 }),
})

function drawTickSteps(ctx: Ctx, t: SceneTime, g: GraphFrame) {
  const { step, minors } = ticksOf(g).x
  const a = 1 - t.ramp(1, 0.4, 0.46)
  etiqueta(ctx, 'línea mayor', g.X(-4) + 50, 204, g.X(-4), 236, a)
  etiqueta(ctx, 'línea menor', g.X(-4) + 80, 548, g.X(minors.find((x) => x > -3.9)!), 516, a)
  vtTitledCard(ctx, [896, 446, 256, 130], 'Paso entre marcas', 1, () => {
    for (const [i, digit] of [1, 2, 5].entries()) {
      const on = digit === niceStep(step).mantissa
      vtBox(ctx, 916 + 46 * i, 492, 38, 34, {
        r: 8,
        fill: on ? V.oro : V.panel2,
        stroke: on ? V.oro : V.linea,
      })
      vtText(ctx, digit, 935 + 46 * i, 510, { size: 19, w: 700, color: on ? V.bg : V.mut, align: 'center' })
    }
    vtDrawTex(ctx, '\\times10^n', 1054, 517, { size: 22 })
    vtText(ctx, `paso = ${formatTick(step, step)}`, 916, 551, { size: 17, font: FUENTES.mono, color: V.oro })
  })
}

function drawAxisSteps(ctx: Ctx, t: SceneTime, g: GraphFrame) {
  highlight(ctx, t, [390, g.Y(0) - 4, 760, 28], t.ramp(3, 0.1, 0.2))
  vtText(ctx, '↔', g.X(GRIP), g.Y(0) - 24, {
    size: 28,
    w: 700,
    color: D.acento,
    align: 'center',
    a: t.cue(3, 0.24),
  })
  vtCard(ctx, 920, 490, 232, 86)
  for (const [i, [axis, { step }]] of Object.entries(ticksOf(g)).entries()) {
    const look = { size: 17, font: FUENTES.mono, color: i ? V.ink : V.oro }
    vtText(ctx, `eje ${axis} · paso ${formatTick(step, step)}`, 940, 517 + 33 * i, look)
  }
}

/** The number by which the x axis is dragged. */
const GRIP = 2
const [LEFT, TRACK_FROM, TRACK_TO] = [846, 934, 1074]
const swatchAt = (i: number): Point => [TRACK_FROM + 10 + 34 * i, 428]
const widthKnob = (w: number): Point => [vtLerp(TRACK_FROM, TRACK_TO, (w - 1) / 7), 467]
const dashAt = (i: number): Point => [TRACK_FROM + 22 + 52 * i, 506]

function drawStyles(ctx: Ctx, { color, w, dash }: Style) {
  const faint = { size: 15, color: D.tinta2 }
  vtBox(ctx, LEFT - 16, 344, 324, 232, { fill: D.lcd, stroke: D.linea, lw: 1, sombra: 12 })
  vtText(ctx, 'Estilos', LEFT, 368, { size: 17, w: 700, color: D.tinta })
  vtText(ctx, `función: ${SINE[0]}`, LEFT, 391, faint)
  vtIcon(ctx, 'x', 1130, 370, 17, D.tinta2)
  for (const [i, name] of ['Color', 'Grosor', 'Línea', 'Opacidad'].entries())
    vtText(ctx, name, LEFT, 429 + 39 * i, faint)
  for (const [i, fill] of D.curvas.entries()) {
    vtDot(ctx, ...swatchAt(i), 10, { fill })
    if (fill === color) vtDot(ctx, ...swatchAt(i), 14, { stroke: D.tinta })
  }
  drawTrack(ctx, TRACK_FROM, TRACK_TO, ...widthKnob(w))
  vtText(ctx, `${w} px`, 1140, 468, { ...faint, align: 'right' })
  for (const [i, sample] of [[], [6, 6], [0.1, 5], [8, 5, 0.1, 5]].entries()) {
    const [x, y] = dashAt(i)
    const on = i === (dash ? 1 : 0)
    vtBox(ctx, x - 24, y - 14, 48, 28, { r: 7, fill: on ? D.acento : D.lcd2 })
    vtLine(ctx, x - 15, y, x + 15, y, { w: 2.4, dash: sample, color: on ? D.tTinta : D.tinta })
  }
  drawTrack(ctx, TRACK_FROM, TRACK_TO, TRACK_TO, 545)
  vtText(ctx, '100 %', 1140, 546, { ...faint, align: 'right' })
}

function drawPointer(ctx: Ctx, t: SceneTime, g: GraphFrame, firstLine: Point, { w }: Style) {
  const tools = TOOL_TOUR.map(([{ at }, , click]) => [t.at(2, click), at, 1] as const)
  vtPointerTour(
    ctx,
    t.p,
    [
      [t.at(2), [1060, 470]],
      ...tools.slice(0, 2),
      [t.at(2, 0.37), [g.X(4), g.Y(-2)], 1],
      ...tools.slice(2),
      [t.at(3, 0.26), [g.X(GRIP), g.Y(0) + 18], 1],
      [t.at(4, 0.1), firstLine, 1],
      [t.at(4, 0.26), TOOLS.styles.at, 1],
      [t.at(4, 0.44), swatchAt(3), 1],
      [t.at(4, 0.57), widthKnob(w), 1],
      [t.at(4, 0.84), dashAt(1), 1],
    ],
    t.window(2),
  )
}

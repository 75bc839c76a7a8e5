import { type Ctx, layer, type Point } from '../../kit/canvas.ts'
import { vtCard } from '../../kit/cards.ts'
import { circleTrace, drawVertexAngle, polarPoint, sampled } from '../../kit/figures/curves.ts'
import { drawSegment, type GraphFrame, vtGraphPoint, vtPlot, vtPlotPath } from '../../kit/figures/graph.ts'
import { DEVICE_COLORS as D, FUENTES, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { highlight, vtPointerTour } from '../../kit/pointing.ts'
import { vtText } from '../../kit/text.ts'
import { type SceneTime, vtKeyframes, vtRamp } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import {
  DOMAIN,
  drawExpressionList,
  drawGraphToolbar,
  drawGraphWindow,
  drawPlane,
  drawTag,
  entered,
  type GraphLine,
  type ListHits,
  sliderText,
  PLANE_TOOLS as TOOLS,
  type Typing,
  typedLine,
} from './window.ts'

const CIRCLE: Typing = ['x^2 + y^2 = 4', 0, 0.06, 0.34]
const ROSE: Typing = ['r = 2cos(3θ)', 1, 0.03, 0.26]
const SINE: Typing = ['y = a sin(x)', 3, 0.03, 0.26]

export default {
  ch: 'Curvas polares y parámetros',
  icono: 'sliders-horizontal',
  app: 'graph2d',
  beats: [
    {
      t: 'No hace falta despejar: x² + y² = 4 es la circunferencia de radio 2 con centro en el origen.',
      v: 'No hace falta despejar: equis al cuadrado más ye al cuadrado igual a cuatro es la circunferencia de radio dos con centro en el origen.',
    },
    {
      t: 'Con r y θ escribes curvas polares: al girar el ángulo, r = 2cos(3θ) dibuja una rosa de tres pétalos.',
      v: 'Con el radio y el ángulo escribes curvas polares: al girar, dos por el coseno del ángulo triple dibuja una rosa de tres pétalos.',
    },
    {
      t: 'La app detecta el periodo: esta rosa se cierra en θ = π, y no se dibuja dos veces.',
      v: 'La aplicación detecta el periodo: esta rosa se cierra cuando el ángulo llega a pi, y no se dibuja dos veces.',
    },
    {
      t: 'Cada letra libre recibe un deslizador: en y = a·sen x, muévelo y mira cómo cambia la amplitud.',
      v: 'Cada letra libre recibe un deslizador: aquí, la a que multiplica al seno. Muévelo y mira cómo cambia la amplitud.',
      atLeast: 10,
    },
    { t: 'Bajo cada función puedes limitar su dominio. Un lado vacío queda sin límite.', atLeast: 8 },
  ],

  draw(ctx, t) {
    const value = sliderAt(t)
    const restricted = t.during(4, 0.32, 0.74)
    drawGraphWindow(ctx, t, 'graph2d', () => {
      const g = drawPlane(ctx, 0, 0, 6)
      const list = drawExpressionList(ctx, t.lt, linesAt(t, restricted), {
        typed: typedLine(t, [CIRCLE, ROSE, SINE]),
        slider: { value, a: t.cue(3, 0.3, 0.04) },
      })
      drawCircle(ctx, t, g)
      drawRose(ctx, t, g)
      layer(ctx, t.ramp(3, 0.26, 0.32), () => drawSine(ctx, t, g, value, restricted))
      drawGraphToolbar(ctx, TOOLS, [TOOLS.select, TOOLS.grid])
      drawTag(ctx, restricted ? 'dominio: x ≥ 0' : 'vacío: sin límite', 394, 200, D.curvas[2], t.window(4))
      pointOut(ctx, t, list)
    })
  },
} satisfies Scene

function sliderAt(t: SceneTime): number {
  const [value] = vtKeyframes<[number]>(t.p, [
    [t.at(3, 0.44), 1],
    [t.at(3, 0.6), 2.5],
    [t.at(3, 0.84), -2],
    [t.at(4, 0.04), 1],
  ])
  return Math.round(10 * value) / 10
}

function linesAt(t: SceneTime, restricted: boolean): GraphLine[] {
  return [
    { label: 'c1:', ...entered(t, CIRCLE), color: D.curvas[0] },
    {
      label: 'r1:',
      ...entered(t, ROSE),
      color: D.curvas[1],
      range: { variable: 'θ', placeholders: ['0', 'auto'] },
      note: 'θ ∈ [0, π] (periodo detectado)',
    },
    {
      label: 'y1:',
      ...entered(t, SINE),
      ...(restricted && { text: `${SINE[0]}, x >= 0` }),
      color: D.curvas[2],
      range: { ...DOMAIN, from: restricted ? '0' : '' },
      selected: t.after(4),
    },
  ]
}

function drawRadius(ctx: Ctx, g: GraphFrame, to: Point, color: string) {
  drawSegment(ctx, g, [0, 0], to, 1, { color: D.igual })
  vtGraphPoint(ctx, g, 0, 0, { color: D.igual, r: 5 })
  vtGraphPoint(ctx, g, ...to, { color, r: 7 })
}

function drawCircle(ctx: Ctx, t: SceneTime, g: GraphFrame) {
  const turn = t.ramp(0, 0.38, 0.74)
  vtPlotPath(ctx, g, circleTrace(2), turn)
  layer(ctx, t.ramp(0, 0.35, 0.39) * (1 - t.ramp(1, 0.22, 0.28)), () => {
    drawRadius(ctx, g, polarPoint(2, 2 * Math.PI * turn), D.curvas[0])
    drawTag(ctx, '(0, 0)', g.X(0) - 76, g.Y(0) - 24, D.tinta2, 1)
    drawTag(ctx, 'r = 2', g.X(1), g.Y(0) - 24, D.igual, t.cue(0, 0.74), true)
  })
}

const rose = (angle: number) => polarPoint(2 * Math.cos(3 * angle), angle)

function drawRose(ctx: Ctx, t: SceneTime, g: GraphFrame) {
  const angle = Math.PI * vtRamp(t.p, t.at(1, 0.3), t.at(2, 0.6))
  vtPlotPath(ctx, g, sampled(rose, 0, angle, 200), Math.ceil(angle), { color: D.curvas[1], w: 3.5 })
  layer(ctx, t.cue(1, 0.28) * (1 - t.ramp(2, 0.94, 1)), () => {
    // Where r is negative, the point lies opposite the angle's ray.
    drawSegment(ctx, g, [0, 0], polarPoint(2.6, angle), 1, { color: D.tinta2, w: 1.5, dash: [5, 6] })
    // Of a straight angle, either side could be taken for the smaller.
    drawVertexAngle(ctx, g, [0, 0], [1, 0], polarPoint(1, 0.999 * angle), 34, { color: D.tinta, texto: 'θ' })
    drawRadius(ctx, g, rose(angle), D.curvas[1])
    const petals = [Math.PI / 2, (5 * Math.PI) / 6, Math.PI].filter((end) => angle >= end - 1e-9).length
    vtCard(ctx, 936, 182, 216, 78)
    vtText(ctx, `θ = ${petals === 3 ? 'π' : angle.toFixed(2)}`, 954, 208, {
      size: 19,
      font: FUENTES.mono,
      color: V.oro,
    })
    vtText(ctx, `pétalos completos: ${petals} de 3`, 954, 237, { size: 15 })
  })
}

function drawSine(ctx: Ctx, t: SceneTime, g: GraphFrame, value: number, restricted: boolean) {
  const [color, sine] = [D.curvas[2], (x: number) => value * Math.sin(x)]
  vtPlot(ctx, g, sine, 1, { color, w: 3.5, desde: restricted ? 0 : g.o.xmin })
  if (restricted) vtPlot(ctx, g, sine, 1, { color, hasta: 0, a: 0.2, dash: [6, 8] })
  const y = g.Y(value) + (value < 0 ? 28 : -28)
  drawTag(
    ctx,
    `a = ${sliderText(value)}`,
    g.X(Math.PI / 2) + 56,
    y + 8,
    color,
    t.window(3, 4) * t.cue(3, 0.36),
    true,
  )
}

function pointOut(ctx: Ctx, t: SceneTime, { lines: [, rose, sine], knob }: ListHits) {
  const [x, y] = sine!.range
  highlight(ctx, t, rose!.note, t.window(2, 3))
  highlight(ctx, t, sine!.range, t.window(4))
  vtPointerTour(
    ctx,
    t.p,
    [
      [t.at(3, 0.3), [560, 500]],
      [t.at(3, 0.42), knob, 1],
      [t.at(4, 0.26), [x + 76, y + 20], 1],
      [t.at(4, 0.7), [x + 80, y + 20], 1],
    ],
    t.cue(3, 0.3),
  )
}

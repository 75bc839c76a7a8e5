import { fixedLatex, formatFixed, formatMeasure } from '../../../apps/physics/kit/format.ts'
import { FIELDS } from '../../../apps/physics/tabs/pend/settings.ts'
import { stepRk4 } from '../../../domain/ode/runge-kutta.ts'
import { readInterferencePoint } from '../../../domain/physics/waves/interference.ts'
import { app } from '../../kit/apps.ts'
import { type Ctx, layer, type Point } from '../../kit/canvas.ts'
import { tinted, vtChip } from '../../kit/cards.ts'
import { drawDarkPlot, vtGraphPoint, vtPlot } from '../../kit/figures/graph.ts'
import {
  drawInterferenceImage,
  drawPendulumPair,
  pendulumPairGap,
  WAVE_TANK,
} from '../../kit/figures/physics.ts'
import { vtDrawTex } from '../../kit/math/draw.ts'
import { DEVICE_COLORS as D, RAYOS, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { vtPointer } from '../../kit/pointing.ts'
import { vtCheckbox, vtSlider } from '../../kit/screen/controls.ts'
import { trazo, vtDot, vtLine } from '../../kit/shapes.ts'
import { vtMeasure, vtText } from '../../kit/text.ts'
import { type SceneTime, vtLerp } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { drawChoice, drawPressButton, NOTE } from '../stage/forms.ts'
import { CAPTION, drawCard, drawReadings, drawWindow, MIDDLE, ROOM } from '../stage/side-by-side.ts'

const G = 9.81
const RELEASE = Math.PI / 4
/** Seconds that each pendulum runs. */
const SIMPLE_RUN = 10
const DOUBLE_RUN = 14

export default {
  ch: 'Física: movimiento y ondas',
  icono: 'waves',
  app: 'physics',
  beats: [
    {
      t: 'Física es un laboratorio: cada pestaña es un experimento que puedes cambiar, de los péndulos a los circuitos.',
    },
    {
      t: 'Pulsa «Iniciar»: soltado desde 45°, el péndulo se va atrasando frente al modelo de ángulo pequeño.',
      v: 'Pulsa Iniciar: soltado desde cuarenta y cinco grados, el péndulo se va atrasando frente al modelo de ángulo pequeño.',
      atLeast: 11.5,
    },
    {
      t: 'En «Doble (caos)», dos péndulos salen con solo 0,01° de diferencia y en pocos segundos ya no se parecen.',
      v: 'En el modo doble, dos péndulos salen con solo una centésima de grado de diferencia, y en pocos segundos ya no se parecen: eso es el caos.',
      atLeast: 15,
    },
    {
      t: 'En «Cubeta de ondas» interfieren dos fuentes: donde sus ondas llegan en fase, se refuerzan.',
      v: 'En la cubeta de ondas interfieren dos fuentes: donde sus ondas llegan en fase, se refuerzan.',
    },
    {
      t: 'Mueve el puntero por el agua: donde un camino es media longitud de onda más largo que el otro, las ondas se anulan.',
      atLeast: 9,
    },
  ],

  draw(ctx, t) {
    const swung = SIMPLE_RUN * t.linear(1, 0.08, 0.96)
    const tumbled = DOUBLE_RUN * t.linear(2, 0.06, 1)
    // From the central line to the first nodal one.
    const probe: Point = [20, vtLerp(0, -2.569, t.ramp(4, 0.1, 0.6))]

    drawWindow(ctx, 'physics', 'pend', t.window(0, 3), () => {
      drawChoice(ctx, 0, 12, FIELDS.mode, t.beat < 2 ? 'simple' : 'double')
      layer(ctx, t.window(0, 2), () => drawSimplePendulum(ctx, t, swung))
      layer(ctx, t.window(2), () => drawDoublePendulum(ctx, tumbled))
    })
    drawWindow(ctx, 'physics', 'ripple', t.window(3), () => drawRippleTank(ctx, t, probe))
    drawCard(ctx, 'Una pestaña para cada tema', t.window(0, 1), () => drawSubjects(ctx, t))
    drawCard(ctx, 'Ángulo frente al tiempo', t.window(1, 2), () => drawLag(ctx, swung))
    drawCard(ctx, 'Separación de los gemelos', t.window(2, 3), () => drawDivergence(ctx, t, tumbled))
    drawCard(ctx, 'Lo que llega al punto', t.window(3), () => drawSuperposition(ctx, t, probe))
  },
} satisfies Scene

const STEP = 0.02
const swing = [[RELEASE, 0]]

function exactAngle(time: number): number {
  const i = Math.floor(time / STEP)
  while (swing.length < i + 2)
    swing.push(stepRk4((_, [angle = 0, speed = 0]) => [speed, -G * Math.sin(angle)], 0, swing.at(-1)!, STEP))
  return vtLerp(swing[i]![0]!, swing[i + 1]![0]!, time / STEP - i)
}

const smallAngle = (time: number) => RELEASE * Math.cos(Math.sqrt(G) * time)

function drawSubjects(ctx: Ctx, t: SceneTime) {
  const subjects = Object.values(app('physics').tabs)
  let [x, y] = [680, 200]
  for (const [i, label] of subjects.entries()) {
    if (x + vtMeasure(ctx, label, 16, 600) + 26 > 1216) [x, y] = [680, y + 50]
    const a = t.cue(0, 0.06 + 0.027 * i)
    const color = RAYOS[Math.floor((i * RAYOS.length) / subjects.length)]!
    x += 9 + vtChip(ctx, label, x, y + 10 * (1 - a), { ...tinted(color), size: 16, a })
  }
}

function drawSimplePendulum(ctx: Ctx, t: SceneTime, time: number) {
  vtSlider(ctx, 0, 56, 200, 'L (m)', 0.18, '1')
  vtSlider(ctx, 0, 108, 200, 'θ₀', 0.63, '45°')
  vtCheckbox(ctx, 0, 252, 'Péndulo de ángulo pequeño', true)
  drawReadings(ctx, 0, 180, 200, [
    ['Tiempo t', `${formatFixed(time, 2)} s`],
    ['Ángulo θ', `${formatFixed((exactAngle(time) * 180) / Math.PI, 1)}°`],
  ])
  const pivot: Point = [378, 50]
  vtLine(ctx, 338, 48, 418, 48, { color: D.tinta2, w: 4 })
  vtLine(ctx, ...pivot, 378, 270, { color: D.rejMayor, dash: [5, 5] })
  for (const [angle, color, a] of [
    [smallAngle(time), D.curvas[1], 0.55],
    [exactAngle(time), D.curvas[0], 1],
  ] as const) {
    const bob: Point = [pivot[0] + 195 * Math.sin(angle), pivot[1] + 195 * Math.cos(angle)]
    trazo(ctx, [pivot, bob], 1, { color: D.tinta2, w: 2, a })
    vtDot(ctx, ...bob, 14, { fill: color, a })
  }
  drawPressButton(ctx, t, t.after(1, 0.12) ? 'Pausa' : 'Iniciar', 0, 290, [1, 0.08])
}

function drawLag(ctx: Ctx, time: number) {
  const g = drawDarkPlot(ctx, [680, 178, 534, 270], [-0.8, 10.6, -58, 58], { ejeX: 't', ejeY: 'θ' })
  const curves = [
    [smallAngle, V.p2, 'ángulo pequeño', 'T_0=2\\pi\\sqrt{L/g}=2{,}0061\\text{ s}'],
    [exactAngle, V.p1, 'exacto', 'T=2{,}0863\\text{ s}'],
  ] as const
  for (const [i, [angle, color, name, period]] of curves.entries()) {
    const degrees = (at: number) => (angle(at) * 180) / Math.PI
    vtPlot(ctx, g, degrees, 1, { desde: 0, hasta: time, n: 200, color })
    vtGraphPoint(ctx, g, time, degrees(time), { color })
    vtChip(ctx, name, 690, 492 + 54 * i, { ...tinted(color), size: 16 })
    vtDrawTex(ctx, period, 1204, 501 + 54 * i, { size: 26, align: 'right' })
  }
}

function drawDoublePendulum(ctx: Ctx, time: number) {
  vtSlider(ctx, 0, 56, 180, 'θ₁', 0.83, '120°')
  vtSlider(ctx, 0, 108, 180, 'θ₂', 0.83, '120°')
  vtCheckbox(ctx, 0, 318, 'Gemelo con 0,01° más en θ₂', true)
  drawReadings(ctx, 0, 180, 180, [['Tiempo t', `${formatFixed(time, 2)} s`]])
  drawPendulumPair(ctx, 372, 150, 78, time)
}

function drawDivergence(ctx: Ctx, t: SceneTime, time: number) {
  const g = drawDarkPlot(ctx, [760, 178, 454, 300], [0, DOUBLE_RUN, 0.4, 6], {
    sinNumeros: true,
    targetPx: 45,
  })
  /** Powers of ten, lifted so that the axis stays on the plot's floor. */
  const height = (radians: number) => Math.log10(radians) + 5
  for (const gap of [0.0001, 0.001, 0.01, 0.1, 1])
    vtText(ctx, formatMeasure(gap, ''), 750, g.Y(height(gap)), { ...NOTE, color: V.mut, align: 'right' })
  vtPlot(ctx, g, (at) => height(pendulumPairGap(at)), 1, { hasta: time, n: 280, color: V.oro })
  vtGraphPoint(ctx, g, time, height(pendulumPairGap(time)))
  vtText(
    ctx,
    `${formatMeasure(pendulumPairGap(time), 'rad', 3)} a los ${formatFixed(time, 1)} s`,
    MIDDLE,
    514,
    {
      ...CAPTION,
      size: 26,
      color: V.oro,
    },
  )
  vtText(ctx, 'la diferencia se multiplica una y otra vez', MIDDLE, 554, { ...CAPTION, a: t.cue(2, 0.4) })
}

function drawRippleTank(ctx: Ctx, t: SceneTime, probe: Point) {
  vtSlider(ctx, 0, 6, 250, 'Longitud de onda λ', 0.3, '2,00 cm')
  vtSlider(ctx, 288, 6, 250, 'Separación a', 0.35, '8,00 cm')
  const place = drawInterferenceImage(ctx, [0, 52, ROOM, 282], t.lt)
  layer(ctx, t.cue(3, 0.3), () => {
    for (const [i, source] of [WAVE_TANK.f1, WAVE_TANK.f2].entries()) {
      const path = [place(source), place(probe)]
      trazo(ctx, path, t.ramp(3, 0.3, 0.45), { color: D.tinta, w: 5 })
      trazo(ctx, path, t.ramp(3, 0.3, 0.45), { color: i ? V.p2 : V.p3, w: 3 })
    }
    vtDot(ctx, ...place(probe), 7, { fill: V.oro, stroke: D.tinta })
    vtPointer(ctx, ...place(probe))
  })
}

function drawSuperposition(ctx: Ctx, t: SceneTime, probe: Point) {
  const { q, tipo } = readInterferencePoint(WAVE_TANK, ...probe)
  const wave = (lag: number) => (x: number) => Math.cos(2 * Math.PI * (x + 0.8 * t.lt - lag))
  const rows = [
    ['F₁', wave(q), V.p3, 210],
    ['F₂', wave(0), V.p2, 285],
    ['suma', (x: number) => wave(q)(x) + wave(0)(x), V.oro, 392],
  ] as const
  for (const [i, [name, height, color, y]] of rows.entries()) {
    const points = Array.from({ length: 121 }, (_, n): Point => [760 + 3.7 * n, y - 26 * height(n / 30)])
    vtText(ctx, name, 686, y, { size: 20, w: 600, color })
    vtLine(ctx, 760, y, 1204, y)
    trazo(ctx, points, t.cue(3, 0.05 + 0.15 * i, 0.2), { color })
  }
  layer(ctx, t.cue(3, 0.55), () => {
    vtDrawTex(ctx, `r_1-r_2=${fixedLatex(Math.abs(q), 2)}\\,\\lambda`, MIDDLE, 502, {
      size: 32,
      align: 'center',
    })
    vtChip(ctx, `interferencia ${tipo}`, MIDDLE, 548, {
      ...tinted(tipo === 'intermedia' ? V.mut : V.oro),
      center: true,
    })
  })
}

import { fixedLatex, formatFixed } from '../../../apps/physics/kit/format.ts'
import { FIELDS as bernoulli } from '../../../apps/physics/tabs/brn/settings.ts'
import { FIELDS as hydrostatics } from '../../../apps/physics/tabs/hid/settings.ts'
import { ELEMENTS } from '../../../apps/physics/tabs/opt/settings.ts'
import { FIELDS as circuit } from '../../../apps/physics/tabs/rlc/settings.ts'
import { rlcCurrentAmplitude, rlcResonance } from '../../../domain/physics/electricity/rlc.ts'
import { solveTorricelliTank } from '../../../domain/physics/fluids/fluid-flow.ts'
import { solvePascalPress } from '../../../domain/physics/fluids/hydrostatics.ts'
import { traceLensRays } from '../../../domain/physics/waves/optics.ts'
import type { Ctx, Point } from '../../kit/canvas.ts'
import { drawDarkPlot, vtGraphPoint, vtPlot } from '../../kit/figures/graph.ts'
import { drawLensRays } from '../../kit/figures/lens.ts'
import { vtDrawTex } from '../../kit/math/draw.ts'
import { DEVICE_COLORS as D, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { vtPointer } from '../../kit/pointing.ts'
import { vtSlider } from '../../kit/screen/controls.ts'
import { type Trace, trazo, vtArrow, vtBox, vtDot, vtLine, vtPolygon } from '../../kit/shapes.ts'
import { vtText } from '../../kit/text.ts'
import { type SceneTime, vtLerp } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { drawChoice, drawFields, drawPressButton, NOTE } from '../stage/forms.ts'
import {
  CAPTION,
  drawCard,
  drawReadings,
  drawWindow,
  FIGURE,
  MIDDLE,
  ROOM,
  VALUE,
} from '../stage/side-by-side.ts'

const WATER = 'rgba(21,101,192,.35)'
const WALL = { color: D.tinta, w: 3 }
const LAW = { size: 38, align: 'center' } as const
const PRESS = { D1: 0.05, D2: 0.5, M: 1200, dz0: 0, rho: 1000 }
const TANK = { H: 5, D: 1.5, d: 0.05, y: 1 }
const CIRCUIT = { R: 20, L: 0.01, C: 4e-6 }
const VOLTS = 10
/** In centimetres. */
const LENS = { f: 10, h: 4 }

type Press = ReturnType<typeof solvePascalPress>
type Tank = ReturnType<typeof solveTorricelliTank>

export default {
  ch: 'Física: fluidos, luz y circuitos',
  icono: 'zap',
  app: 'physics',
  beats: [
    {
      t: 'En la prensa de «Hidrostática», un émbolo de 50 cm de diámetro tiene 100 veces el área de uno de 5 cm: bastan 118 N para sostener un carro.',
      v: 'En la prensa de Hidrostática, un émbolo de cincuenta centímetros de diámetro tiene cien veces el área de uno de cinco: bastan ciento dieciocho niútons para sostener un carro.',
    },
    {
      t: 'La energía no se multiplica: bajas el émbolo pequeño 20 cm y el carro sube 2 mm.',
      v: 'La energía no se multiplica: bajas el émbolo pequeño veinte centímetros, y el carro sube dos milímetros.',
    },
    {
      t: 'En «Bernoulli», el tanque de Torricelli se vacía: con menos agua, el chorro sale más lento y cae más cerca.',
      v: 'En Bernuli, el tanque de Torricheli se vacía: con menos agua, el chorro sale más lento y cae más cerca.',
      atLeast: 10,
    },
    {
      t: 'En «Espejos y lentes», acerca el objeto al foco: la imagen se aleja y crece.',
      v: 'En Espejos y lentes, acerca el objeto al foco: la imagen se aleja y crece.',
      atLeast: 8,
    },
    {
      t: 'En «Circuito RLC», pulsa «Ir a la resonancia»: a 795,8 Hz la amplitud de la corriente es máxima, 0,5 A.',
      v: 'En el circuito erre ele ce, pulsa Ir a la resonancia: cerca de setecientos noventa y seis hercios la amplitud de la corriente es máxima, medio amperio.',
    },
  ],

  draw(ctx, t) {
    const press = solvePascalPress({ ...PRESS, d1: 0.2 * t.ramp(1, 0.25, 0.7) })
    const tank = solveTorricelliTank(TANK)
    const drained = 0.8 * tank.tVacio * t.linear(2, 0.15, 0.95)
    const distance = vtLerp(25, 17, t.ramp(3, 0.3, 0.85))
    const hertz = vtLerp(300, rlcResonance(CIRCUIT)!.f0, t.ramp(4, 0.36, 0.5))

    drawWindow(ctx, 'physics', 'hid', t.window(0, 2), () => drawHydraulicPress(ctx, t, press))
    drawWindow(ctx, 'physics', 'brn', t.window(2, 3), () => drawTorricelliTank(ctx, tank, drained))
    drawWindow(ctx, 'physics', 'opt', t.window(3, 4), () => drawLens(ctx, t, distance))
    drawWindow(ctx, 'physics', 'rlc', t.window(4), () => drawCircuit(ctx, t, hertz))
    drawCard(ctx, 'Principio de Pascal', t.window(0, 1), () => drawAreas(ctx, t, press))
    drawCard(ctx, 'El mismo volumen', t.window(1, 2), () => drawStrokes(ctx, t, press))
    drawCard(ctx, 'Ley de Torricelli', t.window(2, 3), () => drawSpeedLaw(ctx, tank, drained))
    drawCard(ctx, 'Ecuación de las lentes', t.window(3, 4), () => drawLensLaw(ctx, distance))
    drawCard(ctx, 'Curva de resonancia', t.window(4), () => drawResonance(ctx, t, hertz))
  },
} satisfies Scene

function drawHydraulicPress(ctx: Ctx, t: SceneTime, press: Press) {
  drawChoice(ctx, 0, 12, hydrostatics.modo, 'prensa')
  const [small, large] = [150 + 400 * press.d1, 150 - 400 * press.d2]
  const [top, floor, channel] = [120, 268, 242]
  // biome-ignore format: a polyline
  const liquid: Point[] = [[90, small], [90, floor], [480, floor], [480, large], [280, large], [280, channel], [110, channel], [110, small]]
  vtPolygon(ctx, liquid, { fill: WATER })
  // biome-ignore format: a polyline
  const walls: Trace = [[90, top], [90, floor], [480, floor], [480, top], null, [110, top], [110, channel], [280, channel], [280, top]]
  trazo(ctx, walls, 1, WALL)
  vtBox(ctx, 90, small - 10, 20, 10, { r: 2, fill: D.tinta2 })
  vtBox(ctx, 280, large - 12, 200, 12, { r: 2, fill: D.tinta2 })
  drawCar(ctx, 305, large - 12)
  vtText(ctx, `${PRESS.M} kg`, 380, 62, { ...VALUE, w: 600, align: 'center' })
  vtArrow(ctx, 100, small - 74, 100, small - 12, { color: D.curvas[2], p: t.cue(0, 0.2, 0.15), w: 4 })
  vtText(ctx, `D₁ = ${100 * PRESS.D1} cm`, 120, 150, NOTE)
  vtText(ctx, `D₂ = ${100 * PRESS.D2} cm`, 380, 200, { ...NOTE, color: D.tinta, align: 'center' })
  vtText(ctx, 'F₁', 58, small - 46, { size: 20, w: 600, color: D.curvas[2], a: t.cue(0, 0.25) })
  drawReadings(ctx, 0, 298, ROOM, [
    ['F₁ sin desnivel (Pascal puro)', `${formatFixed(press.F1sinDesnivel, 1)} N`],
    t.beat
      ? ['El grande sube d₂ = d₁·A₁/A₂', `${formatFixed(100 * press.d2, 2)} cm`]
      : ['Ventaja mecánica A₂/A₁', formatFixed(press.ventaja, 0)],
  ])
}

function drawCar(ctx: Ctx, x: number, ground: number) {
  vtBox(ctx, x, ground - 34, 150, 24, { r: 8, fill: D.curvas[1] })
  vtBox(ctx, x + 30, ground - 54, 82, 28, { r: 10, fill: D.curvas[1] })
  for (const left of [40, 74]) vtBox(ctx, x + left, ground - 49, 28, 15, { r: 4, fill: D.lcd2 })
  for (const axle of [30, 120])
    vtDot(ctx, x + axle, ground - 11, 10, { fill: D.tinta, stroke: D.tinta2, lw: 3 })
}

/** The two pistons as squares of their areas: the small one fits a hundred times. */
function drawAreas(ctx: Ctx, t: SceneTime, press: Press) {
  vtBox(ctx, 790, 270, 18, 18, { r: 3, fill: V.oro })
  vtDrawTex(ctx, 'A_1', 799, 420, { size: 26, align: 'center' })
  for (let i = 0; i < 100; i++)
    vtBox(ctx, 940 + 20 * (i % 10), 180 + 20 * Math.floor(i / 10), 18, 18, {
      r: 3,
      fill: V.p1,
      a: t.cue(0, 0.1 + 0.004 * i, 0.04),
    })
  vtDrawTex(ctx, 'A_2=100\\,A_1', 1040, 420, { size: 26, align: 'center', a: t.cue(0, 0.45) })
  const force = `F_1=Mg\\,\\frac{A_1}{A_2}=\\col{oro}{${fixedLatex(press.F1sinDesnivel, 1)}\\text{ N}}`
  vtDrawTex(ctx, force, MIDDLE, 520, { ...LAW, p: t.linear(0, 0.55, 0.8) })
}

function drawStrokes(ctx: Ctx, t: SceneTime, { d1, d2 }: Press) {
  vtDrawTex(ctx, 'A_1\\,d_1=A_2\\,d_2', MIDDLE, 230, LAW)
  for (const [name, metres, color, y] of [
    ['baja d₁', d1, V.p1, 310],
    ['sube d₂', d2, V.oro, 420],
  ] as const) {
    vtText(ctx, name, 700, y, { size: 20, color: V.mut })
    vtText(ctx, `${formatFixed(100 * metres, 2)} cm`, 1194, y, { ...FIGURE, size: 28, color, align: 'right' })
    vtBox(ctx, 700, y + 24, 494, 28, { r: 3, fill: V.panel2 })
    vtBox(ctx, 700, y + 24, (494 * metres) / 0.2, 28, { r: 3, fill: color })
  }
  vtText(ctx, 'lo que ganas en fuerza lo pagas en recorrido', MIDDLE, 536, { ...CAPTION, a: t.cue(1, 0.7) })
}

function drawTorricelliTank(ctx: Ctx, tank: Tank, time: number) {
  drawChoice(ctx, 0, 12, bernoulli.modo, 'torricelli')
  const { h, v, R, tVuelo } = tank.at(time)
  const [left, outlet, metre] = [30, 96, 42]
  const Y = (height: number) => 306 - metre * height
  for (const leg of [left + 4, outlet - 12])
    vtBox(ctx, leg, Y(TANK.y), 8, metre * TANK.y, { r: 0, fill: D.tinta2 })
  vtBox(ctx, left, Y(TANK.y + h), outlet - left, metre * h, { r: 0, fill: WATER })
  // biome-ignore format: a polyline
  const walls: Trace = [[left, Y(6.3)], [left, Y(TANK.y)], [outlet, Y(TANK.y)], [outlet, Y(6.3)]]
  trazo(ctx, walls, 1, WALL)
  const jet = (part: number): Point => [outlet + metre * R * part, Y(TANK.y * (1 - part ** 2))]
  for (let i = 1; i <= 30; i++) {
    // The same flow goes through every section, so the jet thins as it speeds up.
    const falling = (2 * TANK.y * i) / 30 / tVuelo
    trazo(ctx, [jet((i - 1) / 30), jet(i / 30)], 1, {
      color: D.curvas[0],
      w: 8 * Math.sqrt(v / Math.hypot(v, falling)),
    })
  }
  vtLine(ctx, 0, Y(0) + 2, ROOM, Y(0) + 2, { color: D.ejes, w: 2 })
  vtArrow(ctx, outlet, 324, outlet + metre * R, 324, { color: D.tinta2, w: 1.5, punta: 9 })
  vtText(ctx, `R = ${formatFixed(R, 2)} m`, outlet + metre * R + 10, 324, VALUE)
  vtSlider(ctx, 220, 66, 318, 'Agua sobre el orificio H', 0.5, '5,00 m')
  vtSlider(ctx, 220, 118, 318, 'Orificio sobre el suelo', 0.33, '1,00 m')
  drawReadings(ctx, 220, 186, 318, [
    ['Nivel h(t)', `${formatFixed(h, 2)} m`],
    ['Rapidez v(t)', `${formatFixed(v, 2)} m/s`],
  ])
}

function drawSpeedLaw(ctx: Ctx, tank: Tank, time: number) {
  const { h, v } = tank.at(time)
  const g = drawDarkPlot(ctx, [680, 178, 534, 290], [-0.5, 5.5, -1.4, 11], { ejeX: 'h', ejeY: 'v' })
  vtPlot(ctx, g, (level) => tank.at(0).v * Math.sqrt(level / TANK.H), 1, { desde: 0 })
  vtGraphPoint(ctx, g, h, v, { r: 8 })
  vtDrawTex(ctx, `v=\\sqrt{2gh}=\\col{oro}{${fixedLatex(v, 2)}\\text{ m/s}}`, 760, 542, { size: 38 })
}

function drawLens(ctx: Ctx, t: SceneTime, distance: number) {
  drawFields(ctx, [['Elemento', ELEMENTS.convergente.name, 0, 4, 230, 'list']])
  drawLensRays(ctx, [0, 60, ROOM, 270], traceLensRays({ ...LENS, p: distance }), t.cue(3, 0.02, 0.24))
  const knob = vtSlider(ctx, 260, 8, ROOM - 270, 'd₀ (cm)', distance / 40, formatFixed(distance, 1))
  vtPointer(ctx, ...knob, t.tap(3, 0.28), t.span(3, 0.26, 0.88))
}

function drawLensLaw(ctx: Ctx, p: number) {
  const { q, hi } = traceLensRays({ ...LENS, p }).gauss
  vtDrawTex(ctx, '\\frac{1}{\\col{p1}{d_0}}+\\frac{1}{\\col{p2}{d_i}}=\\frac{1}{f}', MIDDLE, 250, {
    ...LAW,
    size: 46,
  })
  const rows = [
    ['distancia focal f', `${formatFixed(LENS.f, 1)} cm`, V.ink],
    ['objeto d₀', `${formatFixed(p, 1)} cm`, V.p1],
    ['imagen dᵢ', `${formatFixed(q, 1)} cm`, V.p2],
    ['aumento m = −dᵢ/d₀', formatFixed(hi / LENS.h, 2), V.oro],
  ] as const
  for (const [i, [name, value, color]] of rows.entries()) {
    vtText(ctx, name, 760, 350 + 48 * i, { size: 20, color: V.mut })
    vtText(ctx, value, 1134, 350 + 48 * i, { ...FIGURE, size: 28, color, align: 'right' })
  }
  vtText(ctx, 'imagen real e invertida', MIDDLE, 552, CAPTION)
}

function drawCircuit(ctx: Ctx, t: SceneTime, hertz: number) {
  drawChoice(ctx, 0, 12, circuit.fuente, 'ac')
  drawFields(ctx, [
    ['R (Ω)', '20', 0, 50, 125],
    ['L (H)', '10m', 138, 50, 125],
    ['C (F)', '4µ', 276, 50, 125],
    ['V₀ (V)', '10', 413, 50, 125],
  ])
  const [left, right, top, bottom] = [110, 430, 145, 258]
  const wire = { color: D.tinta, w: 2.5 }
  // biome-ignore format: a polyline
  const wires: Trace = [[160, top], [left, top], [left, bottom], [right, bottom], [right, 207], null, [right, 195], [right, top], [380, top], null, [240, top], [300, top]]
  trazo(ctx, wires, 1, wire)
  const wiggle = (x: number, y: number, w: number, color: string, rise: (part: number) => number) => {
    const points = Array.from({ length: 49 }, (_, i): Point => [x + (w * i) / 48, y - rise(i / 48)])
    trazo(ctx, points, 1, { ...wire, color })
  }
  wiggle(160, top, 80, D.curvas[1], (u) => 6 * Math.asin(Math.sin(6 * Math.PI * u)))
  wiggle(300, top, 80, D.curvas[2], (u) => 13 * Math.sqrt(Math.abs(Math.sin(4 * Math.PI * u))))
  for (const y of [195, 207]) vtLine(ctx, right - 18, y, right + 18, y, { color: D.curvas[3], w: 3.5 })
  vtDot(ctx, left, 201, 20, { fill: D.lcd, stroke: D.tinta })
  wiggle(left - 12, 201, 24, D.tinta, (u) => 7 * Math.sin(2 * Math.PI * u))
  const current = `I₀ = ${formatFixed(1000 * rlcCurrentAmplitude(CIRCUIT, VOLTS, hertz), 0)} mA`
  for (const [text, x, y] of [
    ['R', 200, 120],
    ['L', 340, 120],
    ['C', 466, 201],
    [current, 270, 206],
  ] as const)
    vtText(ctx, text, x, y, { ...VALUE, w: 600, align: 'center' })
  drawFields(ctx, [['f (Hz)', formatFixed(hertz, 1), 413, 282, 125]])
  drawPressButton(ctx, t, 'Ir a la resonancia', 0, 294, [4, 0.34], false)
}

function drawResonance(ctx: Ctx, t: SceneTime, hertz: number) {
  const current = (f: number) => rlcCurrentAmplitude(CIRCUIT, VOLTS, f)
  const g = drawDarkPlot(ctx, [680, 178, 534, 280], [-200, 2100, -0.07, 0.6], {
    ejeX: 'f',
    ejeY: 'I₀',
    coma: true,
    targetPx: 90,
  })
  vtPlot(ctx, g, current, t.cue(4, 0.03, 0.25), { desde: 1, n: 260 })
  vtLine(ctx, g.X(hertz), g.Y(0), g.X(hertz), g.Y(current(hertz)), { color: V.oro, w: 2, dash: [5, 5] })
  vtGraphPoint(ctx, g, hertz, current(hertz), { r: 8 })
  const f0 = fixedLatex(rlcResonance(CIRCUIT)!.f0, 1)
  vtDrawTex(ctx, `f_0=\\frac{1}{2\\pi\\sqrt{LC}}=\\col{oro}{${f0}\\text{ Hz}}`, MIDDLE, 530, {
    ...LAW,
    size: 32,
    a: t.cue(4, 0.5),
  })
}

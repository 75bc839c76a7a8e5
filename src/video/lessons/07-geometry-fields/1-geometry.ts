/*
 * Draws a scene of six beats, each pairing an app screen with a card that explains the same
 * figure. `draw` looks up the pair for the current beat in `SCENES` and hands it to
 * `drawTabScene`. Screen and card don't pass values to each other: small functions of the scene
 * time, such as `degreesAt`, `gardenerAt` and `tiltAt`, are called by both, which keeps them in
 * step. The code here stores nothing between frames, and the fixed figures are module constants,
 * some of them with results written out by hand that must change with them.
 */
import { coneSection } from '../../../apps/conics/models/cone.ts'
import { angleOpposite } from '../../../domain/geometry/triangles.ts'
import { subscriptDigits } from '../../../engines/tree/scripts.ts'
import type { Ctx, Point } from '../../kit/canvas.ts'
import { circleTrace, drawVertexAngle, polarPoint, sampled } from '../../kit/figures/curves.ts'
import {
  drawPlotPolygon,
  drawSegment,
  drawSquarePlane,
  placed,
  vtGraph,
  vtGraphPoint,
  vtPlot,
  vtPlotPath,
} from '../../kit/figures/graph.ts'
import { drawRevolutionSolid } from '../../kit/figures/solid.ts'
import { type Point3, projected, vtMesh } from '../../kit/figures/space.ts'
import { vtTable } from '../../kit/figures/tables.ts'
import { vtDrawTex } from '../../kit/math/draw.ts'
import { DEVICE_COLORS as D, FUENTES, VIDEO_COLORS as V, withAlpha } from '../../kit/palette.ts'
import { vtPointer, vtPointerTour } from '../../kit/pointing.ts'
import { chips, drawFormField, vtButton, vtSlider } from '../../kit/screen/controls.ts'
import { trazo, vtBox, vtDot, vtLine, vtPolygon } from '../../kit/shapes.ts'
import { vtNumber, vtText } from '../../kit/text.ts'
import { type SceneTime, vtEase } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { drawPressButton, drawVerdict } from '../stage/forms.ts'
import { CARD, drawCardTex } from '../stage/wide-window.ts'
import {
  drawCaption,
  drawFormRow,
  drawNote,
  drawResult,
  drawTabScene,
  FIGURE,
  FORM,
  type TabScene,
} from './stage.ts'

/** One for each beat. */
const SCENES: TabScene[] = [
  { app: 'geometry', tab: 'pick', screen: drawPick, title: 'Teorema de Pick', card: explainPick },
  {
    app: 'geometry',
    tab: 'rev',
    screen: drawRevolution,
    title: 'Una suma de discos',
    card: explainDiscs,
  },
  { app: 'trig', tab: 'tri', screen: drawTriangle, title: 'Ley de cosenos', card: explainCosines },
  {
    app: 'trig',
    tab: 'circ',
    screen: drawUnitCircle,
    title: 'Del círculo a las ondas',
    card: explainWaves,
  },
  {
    app: 'conics',
    tab: 'locus',
    screen: drawLocus,
    title: 'Una cuerda y dos focos',
    card: explainString,
  },
  { app: 'conics', tab: 'cone', screen: drawCone, title: 'El corte, visto de frente', card: explainSection },
]

/**
 * The order of `beats` is tied to `SCENES` and to the beat number, 0 to 5, that the drawing
 * functions pass to `t`; a beat added or moved has to be changed in all three. `v` is given where
 * `t` holds symbols or digits to be spelt out.
 */
export default {
  ch: 'Geometría, trigonometría y cónicas',
  icono: 'shapes',
  app: ['geometry', 'trig', 'conics'],
  beats: [
    {
      t: 'Geometría mide figuras y sólidos. En Pick, toca los vértices: el área sale de contar los puntos de dentro y los del borde.',
      atLeast: 11,
    },
    {
      t: 'En Revolución, la región bajo √x gira alrededor del eje x y forma un sólido: su volumen es 8π.',
      v: 'En Revolución, la región bajo la raíz de equis gira alrededor del eje equis, y forma un sólido: su volumen es ocho pi.',
      atLeast: 10,
    },
    {
      t: 'Trigonometría resuelve un triángulo con tres datos: con los lados 7, 5 y 8 halla sus ángulos y lo dibuja a escala.',
      v: 'Trigonometría resuelve un triángulo con tres datos: con los lados siete, cinco y ocho halla sus ángulos y lo dibuja a escala.',
      atLeast: 11,
    },
    {
      t: 'En el círculo unitario, el coseno y el seno son las coordenadas del punto. Los ángulos notables dan valores exactos.',
      atLeast: 11,
    },
    {
      t: 'Cónicas traza la elipse como un jardinero: las distancias a los dos focos suman siempre lo mismo.',
      atLeast: 9,
    },
    {
      t: 'Y en Cono, inclina el plano: el corte pasa de circunferencia a elipse, a parábola y a hipérbola.',
      atLeast: 12,
    },
  ],

  draw(ctx, t) {
    drawTabScene(ctx, t, SCENES[t.beat]!, t.beat)
  },
} satisfies Scene

const { sin, cos, tan, sqrt, PI } = Math
const DEGREE = PI / 180
const [BLUE, RUST, GREEN, PLUM] = D.curvas

// biome-ignore format: a polyline
const VERTICES: Point[] = [[0, 0], [5, 1], [3, 4], [1, 3]]
// biome-ignore format: rows of the lattice
const INSIDE: Point[] = [[1, 1], [2, 1], [3, 1], [4, 1], [1, 2], [2, 2], [3, 2], [4, 2], [2, 3], [3, 3]]
/**
 * The four taps fall at 0.14, 0.24, 0.34 and 0.44, before the counting of inner points starts at
 * 0.52.
 */
const tapOf = (vertex: number) => 0.14 + 0.1 * vertex
/**
 * A continuous count from 0 to 10, so that the dots can grow one after another while the card
 * shows a whole number.
 */
const insideCounted = (t: SceneTime) => INSIDE.length * t.linear(0, 0.52, 0.72)

function drawPick(ctx: Ctx, t: SceneTime) {
  const g = drawSquarePlane(ctx, FIGURE, [2.5, 2], 2.7)
  // Vertices already tapped, in drawing order. The form field, the polygon and its points all come
  // from this list, so they gain a vertex in the same frame.
  const tapped = VERTICES.filter((_, i) => t.after(0, tapOf(i)))
  drawFormRow(ctx, 238, [['Vértices', tapped.map((vertex) => vertex.join(', ')).join('; ')]])
  // The third value of the returned rectangle is the button's width, which places the next button
  // 8 pixels after it.
  const [, , undo] = vtButton(ctx, 'Deshacer último vértice', FORM.x, 296)
  vtButton(ctx, 'Limpiar', FORM.x + undo + 8, 296)
  drawNote(
    ctx,
    'Toca un punto de la red para añadir un vértice; arrastra un vértice para moverlo; tócalo sin moverlo para quitarlo.',
    354,
  )
  // Written by hand, not computed: it holds for these `VERTICES` and `INSIDE`, with 10 + 4/2 − 1 =
  // 11. The last formula on the card repeats the numbers.
  drawResult(ctx, 'I = 10  ·  B = 4  ·  A = 11', 452, t.cue(0, 0.74))
  drawVerdict(ctx, 'Pick y la fórmula del zapato coinciden.', FORM.x, 478, FORM.w, t.cue(0, 0.82))

  // A lattice of 6 columns and 5 rows: i = 7 gives the point (1, 1).
  for (let i = 0; i < 30; i++) vtDot(ctx, g.X(i % 6), g.Y(Math.floor(i / 6)), 2.5, { fill: D.tinta2 })
  drawPlotPolygon(ctx, g, tapped, { fill: withAlpha(BLUE, 0.16), stroke: BLUE, lw: 3 })
  for (const vertex of tapped) vtGraphPoint(ctx, g, ...vertex, { color: BLUE, r: 8 })
  // At a count of 3.5 the first three dots have their full size, the fourth is partly grown and
  // the rest have no radius yet.
  for (const [i, point] of INSIDE.entries())
    vtDot(ctx, ...placed(g, point), 7 * vtEase(insideCounted(t) - i), { fill: D.bueno })
  const taps = VERTICES.map((vertex, i) => [t.at(0, tapOf(i)), placed(g, vertex), 1] as const)
  // The pointer uses the same tap times as the vertices, and is hidden from about 0.48, after the
  // last tap at 0.44.
  vtPointerTour(ctx, t.p, [[0, placed(g, [2, 0.5])], ...taps], 1 - t.cue(0, 0.48))
}

function explainPick(ctx: Ctx, t: SceneTime) {
  // Rounding up counts a dot from the moment it starts to grow. Tapped vertices can stand for the
  // border points because no side of this polygon passes through another lattice point; a side
  // from (0, 0) to (4, 2) would, at (2, 1).
  const counts = [
    ['en el interior', Math.ceil(insideCounted(t)), V.p3],
    ['en el borde', VERTICES.filter((_, i) => t.after(0, tapOf(i))).length, V.p1],
  ] as const
  drawCardTex(ctx, 'A=\\col{p3}{I}+\\frac{\\col{p1}{B}}{2}-1', 238, 38)
  for (const [i, [name, count, color]] of counts.entries()) {
    const x = CARD.x + (i ? 82 : -82)
    vtBox(ctx, x - 74, 300, 148, 122, { fill: withAlpha(color, 0.1), stroke: withAlpha(color, 0.5), lw: 1.5 })
    vtText(ctx, count, x, 348, { size: 52, w: 600, color, align: 'center' })
    vtText(ctx, name, x, 398, { size: 17, color: V.mut, align: 'center' })
  }
  drawCardTex(
    ctx,
    'A=\\col{p3}{10}+\\frac{\\col{p1}{4}}{2}-1=\\col{oro}{11}',
    514,
    31,
    t.linear(0, 0.74, 0.88),
  )
}

function drawRevolution(ctx: Ctx, t: SceneTime) {
  // One value from 0 to 1 drives the slider, its reading in degrees and the angle swept by the
  // solid, so 0.25 is 90° in all three.
  const turned = t.ramp(1, 0.2, 0.62)
  drawFormRow(ctx, 238, [
    ['y = f(x)', 'sqrt(x)'],
    ['y = g(x)', ''],
  ])
  drawFormRow(ctx, 300, [
    ['desde', '0'],
    ['hasta', '4'],
  ])
  chips(ctx, FORM.x, 376, ['Discos / arandelas', 'Capas cilíndricas'], 0)
  const knob = vtSlider(ctx, FORM.x, 418, FORM.w - 10, 'θ', turned, `${Math.round(360 * turned)}°`)
  // The volume is the integral of π · x from 0 to 4, which is 8π; the drawing is not measured.
  drawResult(ctx, `V ≈ ${(8 * PI).toFixed(8)}`, 490, t.cue(1, 0.64))
  vtDrawTex(ctx, 'V\\approx8\\pi', FORM.x + FORM.w / 2, 544, {
    size: 28,
    color: D.tinta,
    align: 'center',
    a: t.cue(1, 0.7),
  })

  const view = { cx: 586, cy: 392, escala: 62, giro: -0.3 - 0.25 * t.ramp(1, 0.1, 1), elev: 0.32 }
  drawRevolutionSolid(ctx, view, 2 * PI * turned)
  vtPointer(ctx, ...knob, t.tap(1, 0.18), t.span(1, 0.16, 0.64))
}

function explainDiscs(ctx: Ctx, t: SceneTime) {
  const g = drawSquarePlane(ctx, [898, 168, 322, 250], [2, 0], 2.2, { a: 0 })
  const count = 12
  for (let i = 0; i < count; i++) {
    // Each disc stands at the middle of its slice of 4/12, so the first is at x ≈ 0.17 and the
    // last at x ≈ 3.83.
    const x = (4 * (i + 0.5)) / count
    // The radius is in pixels, through the graph's vertical scale, because the rim is traced
    // around the disc's centre on the canvas.
    const r = sqrt(x) * g.sy * t.cue(1, 0.1 + 0.04 * i, 0.1)
    // Pressing the circle to 0.22 of its width makes it look like a disc seen almost from the
    // side.
    const rim = circleTrace(r).map(([across, up]): Point => [g.X(x) + 0.22 * across, g.Y(0) + up])
    vtPolygon(ctx, rim, { fill: withAlpha(V.p1, 0.3), stroke: V.p1, lw: 1.5, a: Math.min(1, r) })
  }
  vtPlot(ctx, g, sqrt, t.ramp(1, 0.02, 0.2), { color: V.oro, desde: 0, hasta: 4 })
  vtLine(ctx, g.X(-0.5), g.Y(0), g.X(4.7), g.Y(0), { color: V.mut, dash: [5, 6] })
  drawCaption(ctx, 'cada disco tiene radio √x', 440, t.cue(1, 0.3))
  drawCardTex(ctx, 'V=\\int_0^4\\pi(\\sqrt{x})^2\\,dx=\\col{oro}{8\\pi}', 528, 25, t.linear(1, 0.55, 0.8))
}

/**
 * A is the origin, B lies 8 along the axis, and C is 5 away from A at 60°. That puts C at (2.5,
 * 4.33), which is 7 from B, so the corners agree with `SIDES`.
 */
const CORNERS: Point[] = [[0, 0], [8, 0], polarPoint(5, 60 * DEGREE)]
/**
 * In the order a, b, c: entry i is the side opposite corner i. The names and angles below rely on
 * that order.
 */
const SIDES = [7, 5, 8]
/**
 * The other two sides are found by going round the list, so i = 2 takes entries 0 and 1. The
 * angles are 60°, about 38.2° and about 81.8°.
 */
const ANGLES = SIDES.map((side, i) => angleOpposite(side, SIDES[(i + 1) % 3]!, SIDES[(i + 2) % 3]!) / DEGREE)
const angleFound = (t: SceneTime, i: number) => t.cue(2, 0.58 + 0.1 * i, 0.1)

function drawTriangle(ctx: Ctx, t: SceneTime) {
  chips(ctx, FORM.x, 240, ['Por datos', 'Rectángulo', 'Por vértices'], 0)
  drawFormRow(
    ctx,
    280,
    SIDES.map((side, i) => [`lado ${'abc'[i]}`, t.after(2, 0.08 + 0.05 * i) ? String(side) : '']),
  )
  drawFormRow(
    ctx,
    342,
    [...'ABC'].map((name) => [`ángulo ${name}`, '']),
  )
  drawVerdict(ctx, 'Tres lados (LLL)', FORM.x, 402, FORM.w, t.cue(2, 0.22))
  const rows = ANGLES.map((angle, i) => ['ABC'[i]!, `${vtNumber(angle, 4)}°`])
  // The three parts are added to give the number of table rows shown, so a row appears as its
  // angle is marked in the figure.
  const filasVisibles = angleFound(t, 0) + angleFound(t, 1) + angleFound(t, 2)
  vtTable(ctx, ['Ángulo', 'Grados'], rows, FORM.x, 452, {
    size: 16,
    claro: true,
    anchos: [120, 170],
    filasVisibles,
    a: t.cue(2, 0.52),
  })

  const g = drawSquarePlane(ctx, FIGURE, [4, 2.2], 3.9)
  const [A, B, C] = CORNERS as [Point, Point, Point]
  const compass = { color: D.tinta2, w: 1.6, dash: [5, 6], a: 1 - 0.7 * t.cue(2, 0.52) }
  // An arc of radius 7 about B, measured from the direction towards A. It passes C at 0.667 rad
  // and goes on to 0.85, while the arc about A passes C at 1.047 and ends at 1.3, so the two
  // visibly cross there.
  const fromB = (angle: number): Point => [8 - 7 * cos(angle), 7 * sin(angle)]
  vtPlotPath(ctx, g, circleTrace(5, 0, 1.3), t.ramp(2, 0.28, 0.38), compass)
  vtPlotPath(ctx, g, sampled(fromB, 0, 0.85, 30), t.ramp(2, 0.34, 0.44), compass)
  drawPlotPolygon(ctx, g, CORNERS, { fill: withAlpha(BLUE, 0.16), a: t.cue(2, 0.52) })
  drawSegment(ctx, g, A, B, t.ramp(2, 0.2, 0.28))
  vtPlotPath(ctx, g, [B, C, A], t.ramp(2, 0.44, 0.54))
  // For each corner, the offset of its letter, then the label of the opposite side and where that
  // label goes in the plane.
  const names = [
    [-22, -14, 'a = 7', [5.9, 2.5]],
    [12, -14, 'b = 5', [0.65, 2.6]],
    [-5, -22, 'c = 8', [4.9, -0.75]],
  ] as const
  for (const [i, [dx, dy, side, where]] of names.entries()) {
    const corner = CORNERS[i]!
    const arc = {
      color: GREEN,
      p: angleFound(t, i),
      texto: `${vtNumber(ANGLES[i]!, 1)}°`,
      dr: i === 1 ? 34 : 20,
    }
    drawVertexAngle(ctx, g, corner, CORNERS[(i + 1) % 3]!, CORNERS[(i + 2) % 3]!, 32, arc)
    vtGraphPoint(ctx, g, ...corner, {
      color: BLUE,
      colorTxt: BLUE,
      texto: 'ABC'[i],
      dx,
      dy,
      a: t.cue(2, i < 2 ? 0.2 : 0.42),
    })
    vtText(ctx, side, ...placed(g, where), {
      size: 16,
      w: 600,
      color: D.tinta,
      align: 'center',
      a: t.cue(2, 0.5),
    })
  }
}

function explainCosines(ctx: Ctx, t: SceneTime) {
  drawCardTex(ctx, '\\cos A=\\frac{b^2+c^2-a^2}{2bc}', 232, 29, t.linear(2, 0.04, 0.2))
  drawCardTex(ctx, '=\\frac{5^2+8^2-7^2}{2\\cdot5\\cdot8}=\\frac{1}{2}', 330, 29, t.linear(2, 0.3, 0.52))
  drawCardTex(ctx, '\\col{oro}{A=60^\\circ}', 424, 40, t.linear(2, 0.56, 0.64))
  // The bars are laid end to end, 310 pixels for 180°, so they fill the space from 904 to 1214
  // exactly: 60° takes about 103. The 3 pixels taken off leave a gap between them, and do not
  // change where the next one starts.
  let x = 904
  for (const [i, angle] of ANGLES.entries()) {
    const [w, color] = [(310 * angle) / 180, [V.oro, V.p1, V.p3][i]!]
    vtBox(ctx, x, 482, (w - 3) * angleFound(t, i), 34, { r: 6, fill: color })
    vtText(ctx, 'ABC'[i]!, x + w / 2, 500, { size: 18, w: 700, color: V.panel, align: 'center' })
    x += w
  }
  drawCaption(ctx, 'los tres ángulos suman 180°', 548, t.cue(2, 0.84))
}

/**
 * The strings in `NOTABLE` follow this same order: sine, cosine, tangent. The blue and rust are
 * also those of the matching segments in the circle.
 */
const RATIOS = [
  ['sen θ', sin, BLUE],
  ['cos θ', cos, RUST],
  ['tan θ', tan, GREEN],
] as const
/** The angles at which the point rests, and their ratios. */
const NOTABLE: Record<number, string[]> = {
  30: ['\\frac{1}{2}', '\\frac{\\sqrt{3}}{2}', '\\frac{\\sqrt{3}}{3}'],
  135: ['\\frac{\\sqrt{2}}{2}', '-\\frac{\\sqrt{2}}{2}', '-1'],
  240: ['-\\frac{\\sqrt{3}}{2}', '-\\frac{1}{2}', '\\sqrt{3}'],
}
/**
 * Rests at 30, 135 and 240, the keys of `NOTABLE`, as each of the two ramps adds 105. Changing
 * either number would leave the exact column without its values.
 */
const degreesAt = (t: SceneTime) => 30 + 105 * (t.ramp(3, 0.24, 0.42) + t.ramp(3, 0.6, 0.78))

function drawUnitCircle(ctx: Ctx, t: SceneTime) {
  const degrees = Math.round(degreesAt(t))
  drawFormRow(ctx, 238, [['θ (grados, DMS o «rad: pi/3»)', String(degrees)]])
  const knob = vtSlider(ctx, FORM.x, 308, FORM.w - 10, 'θ', degrees / 360, `${degrees}°`)
  drawRatios(ctx, degrees)

  const g = drawSquarePlane(ctx, FIGURE, [0, 0], 1.3, { targetPx: 120 })
  // The figure turns with the unrounded angle to move smoothly; the field, slider and table show
  // whole degrees.
  const angle = degreesAt(t) * DEGREE
  const [x, y] = polarPoint(1, angle)
  vtPlotPath(ctx, g, circleTrace(1), t.ramp(3, 0, 0.12), { color: D.tinta, w: 2 })
  vtPlotPath(ctx, g, circleTrace(0.2, 0, angle), 1, { color: PLUM, w: 2.5 })
  drawSegment(ctx, g, [0, 0], [x, y], 1, { color: D.tinta, w: 2 })
  drawSegment(ctx, g, [0, 0], [x, 0], 1, { color: RUST, w: 5 })
  drawSegment(ctx, g, [x, 0], [x, y], 1, { color: BLUE, w: 5 })
  // The label is pushed outwards from the centre, along the direction of P, with the sign of y
  // turned for the canvas.
  vtGraphPoint(ctx, g, x, y, { color: BLUE, r: 8, texto: 'P', dx: 22 * x - 5, dy: -22 * y })
  vtPointer(ctx, ...knob, t.tap(3, 0.22), t.span(3, 0.2, 0.8))
}

function drawRatios(ctx: Ctx, degrees: number) {
  const cell = { size: 16, color: D.tinta, align: 'center' } as const
  vtBox(ctx, FORM.x, 362, FORM.w, 32, { r: 6, fill: D.lcd2 })
  for (const [name, x] of Object.entries({ Razón: 104, Exacto: 190, Decimal: 296 }))
    vtText(ctx, name, x, 379, { ...cell, w: 600, color: D.tinta2 })
  for (const [i, [name, ratio, color]] of RATIOS.entries()) {
    const [y, value] = [423 + 58 * i, ratio(degrees * DEGREE)]
    vtText(ctx, name, 104, y, { ...cell, w: 700, color })
    // While the point is moving between two rests there is no entry for its angle, and the exact
    // value is left out.
    vtDrawTex(ctx, NOTABLE[degrees]?.[i] ?? '', 190, y + 7, { ...cell, size: 20 })
    // On the way from 30° to 135° the angle passes 90°, where the floating-point tangent is a huge
    // number and not an infinity. The limit leaves that cell blank.
    if (Math.abs(value) < 1e9) vtText(ctx, vtNumber(value, 6), 296, y, cell)
    vtLine(ctx, FORM.x, y + 29, FORM.x + FORM.w, y + 29, { color: D.linea })
  }
}

function explainWaves(ctx: Ctx, t: SceneTime) {
  const angle = degreesAt(t) * DEGREE
  const waves = [
    ['y=\\sen\\theta', sin, V.p1],
    ['x=\\cos\\theta', cos, V.p2],
  ] as const
  for (const [i, [formula, wave, color]] of waves.entries()) {
    const top = 208 + 204 * i
    const view = { xmin: 0, xmax: 2 * PI, ymin: -1.25, ymax: 1.25 }
    const g = vtGraph(ctx, [898, top, 322, 160], { ...view, oscuro: true, pi: true, sinNumeros: true })
    vtDrawTex(ctx, formula, CARD.x, top - 12, { size: 24, color, align: 'center' })
    // The whole wave is faint; the strong copy on top stops at the current angle, where the
    // upright segment has the height of the sine or cosine that the circle shows.
    vtPlot(ctx, g, wave, 1, { color, w: 1.5, a: 0.35 })
    vtPlot(ctx, g, wave, 1, { color, w: 3.5, hasta: angle })
    drawSegment(ctx, g, [angle, 0], [angle, wave(angle)], 1, { color, w: 5 })
    vtGraphPoint(ctx, g, angle, wave(angle))
  }
}

/** The pen on the ellipse with foci (±3, 0) and a string of 10, and how far it is from each focus. */
function gardenerAt(t: SceneTime) {
  // One full turn, so the pen ends where it began and the trail closes.
  const traced = 2 * PI * t.ramp(4, 0.16, 0.9)
  // The start is shifted by 1 rad to (2.70, 3.37), away from the axes. Semi-axes 5 and 4 put the
  // foci at √(25 − 16) = 3, which is what makes the distances add up to 10.
  const onEllipse = (s: number): Point => [5 * cos(s + 1), 4 * sin(s + 1)]
  const pen = onEllipse(traced)
  const distances = [-3, 3].map((focus) => Math.hypot(pen[0] - focus, pen[1])) as [number, number]
  return { pen, distances, trail: sampled(onEllipse, 0, traced, 120) }
}

function drawLocus(ctx: Ctx, t: SceneTime) {
  const { pen, distances, trail } = gardenerAt(t)
  drawFormField(ctx, FORM.x, 238, 'Definición', 'Elipse: suma constante', FORM.w)
  vtSlider(ctx, FORM.x, 308, FORM.w - 10, '2a (cuerda)', 0.4, '10')
  vtButton(ctx, 'Borrar rastro', FORM.x + 112, 360)
  for (const [i, distance] of distances.entries())
    drawResult(ctx, `|PF${subscriptDigits(i + 1)}| = ${distance.toFixed(3)}`, 424 + 30 * i)
  // Fixed text, true for any position of the pen: at the start the distances are 6.621 and 3.379.
  drawResult(ctx, 'suma = 10.000 = 2a', 484)
  drawFormRow(ctx, 524, [
    ['F1', '-3, 0'],
    ['F2', '3, 0'],
  ])
  drawPressButton(ctx, t, t.after(4, 0.16) ? 'Pausa' : '▶ Animar', FORM.x, 360, [4, 0.13])

  const g = drawSquarePlane(ctx, FIGURE, [0, 0], 4.8)
  vtPlotPath(ctx, g, trail, 1, { w: 3.5 })
  for (const [i, focus] of [-3, 3].entries()) {
    drawSegment(ctx, g, [focus, 0], pen, 1, { color: i ? PLUM : GREEN })
    vtGraphPoint(ctx, g, focus, 0, { color: BLUE, r: 7, texto: `F${i + 1}`, dx: -9, dy: 22 })
  }
  vtGraphPoint(ctx, g, ...pen, { color: D.tinta, r: 8, texto: 'P', dx: 4 * pen[0] - 5, dy: -4.6 * pen[1] })
}

function explainString(ctx: Ctx, t: SceneTime) {
  const { distances } = gardenerAt(t)
  // The string is 310 pixels long, 31 for each unit of its 10, from 904 to 1214. A first distance
  // of 6.62 puts the knot near 1109, and what remains to its right is the second distance.
  const knot = 904 + 31 * distances[0]
  drawCardTex(ctx, '\\col{p3}{|PF_1|}+\\col{p4}{|PF_2|}=2a', 222, 29)
  for (const [i, end] of [904, 1214].entries()) {
    const color = [V.p3, V.p4][i]!
    vtLine(ctx, end, 316, knot, 316, { color, w: 9 })
    vtText(ctx, distances[i]!.toFixed(2), (end + knot) / 2, 286, {
      size: 20,
      font: FUENTES.mono,
      color,
      align: 'center',
    })
  }
  vtDot(ctx, knot, 316, 10, { fill: V.ink, stroke: V.panel })
  drawCaption(ctx, 'la cuerda siempre mide 10', 356)
  drawCardTex(ctx, '\\col{oro}{\\frac{x^2}{25}+\\frac{y^2}{16}=1}', 486, 38, t.linear(4, 0.6, 0.82))
}

/** Half the cone's opening, the height of each of its two sheets, and where the plane meets its axis. */
const [OPENING, SHEET, LIFT] = [30 * DEGREE, 2.4, 0.8]
/**
 * Rests at 0°, 35°, 60° and 78°. The cone's side rises at 90° − 30° = 60°, so the third rest is
 * exactly the parabola, with an ellipse before it and a hyperbola after.
 */
const tiltAt = (t: SceneTime) =>
  35 * t.ramp(5, 0.2, 0.32) + 25 * t.ramp(5, 0.44, 0.56) + 18 * t.ramp(5, 0.68, 0.8)

/**
 * A negative z gives a negative radius, which lands on the opposite side of the axis and so draws
 * the lower sheet with the same formula.
 */
const onCone = (z: number, turn: number): Point3 => [...polarPoint(z * tan(OPENING), turn), z]

/** The section that the plane makes of a cone of that height. */
const cut = (tilt: number, height: number) => coneSection(OPENING, tilt, LIFT, height / cos(OPENING))

function drawCone(ctx: Ctx, t: SceneTime) {
  const [degrees, tilt] = [Math.round(tiltAt(t)), tiltAt(t) * DEGREE]
  // The kind of curve is decided from the whole degrees that the slider shows, so name and reading
  // change together. The curve drawn further down uses the unrounded tilt.
  const { type, why } = cut(degrees * DEGREE, SHEET)
  vtSlider(ctx, FORM.x, 238, FORM.w - 10, 'α cono', 0.31, '30°')
  const knob = vtSlider(ctx, FORM.x, 298, FORM.w - 10, 'β plano', degrees / 89, `${degrees}°`)
  vtSlider(ctx, FORM.x, 358, FORM.w - 10, 'c altura', 0.7, LIFT.toFixed(2))
  drawResult(ctx, type, 432)
  drawVerdict(ctx, why, FORM.x, 458, FORM.w)

  const view = { cx: 609, cy: 406, escala: 56, giro: 0.5 + 0.4 * t.linear(5, 0, 1), elev: 0.28 }
  const sheets = { ...view, n: 16, colores: ['#5f7fd8', '#a9bdf2'], a: 0.5 }
  // v from 0 to 1 covers the heights −2.4 to 2.4, with the apex at 0.5. The projection returned
  // here is used for the plane and the section too, so that they sit correctly on the cone.
  const { proy } = vtMesh(ctx, (u, v) => onCone(SHEET * (2 * v - 1), 2 * PI * u), sheets)
  // `along` is measured up the slope from the axis, which the plane crosses at height `LIFT`
  // whatever its tilt.
  const onPlane = (along: number, y: number) =>
    projected(proy, [along * cos(tilt), y, LIFT + along * sin(tilt)])
  // The lower end reaches further as the plane steepens, from −2 when level to about −3.1 at 78°,
  // so that it extends into the lower sheet, where the hyperbola has its second branch.
  const low = -2 - 1.2 * sin(tilt) ** 4
  const plane = [onPlane(low, -1.5), onPlane(1.9, -1.5), onPlane(1.9, 1.5), onPlane(low, 1.5)]
  vtPolygon(ctx, plane, { fill: withAlpha(GREEN, 0.22), stroke: withAlpha(GREEN, 0.6), lw: 1.5 })
  for (const curve of cut(tilt, SHEET).curves) {
    const seen = curve.map((point) => projected(proy, point))
    trazo(ctx, seen, 1, { color: D.malo, w: 4 })
  }
  vtPointer(ctx, ...knob, t.tap(5, 0.18), t.span(5, 0.16, 0.82))
}

function explainSection(ctx: Ctx, t: SceneTime) {
  const tilt = tiltAt(t) * DEGREE
  // The eighth power holds the centre almost still until the plane is steep: it is shifted by
  // 0.006 at 35° and by 0.42 at 78°.
  const g = drawSquarePlane(ctx, [898, 168, 322, 256], [-0.5 * sin(tilt) ** 8, 0], 1.2 + 0.9 * sin(tilt), {
    oscuro: true,
    sinNumeros: true,
  })
  // That far up the cone, the curves leave the card.
  for (const curve of cut(tilt, 4.5).curves) {
    // Points of the section come with their horizontal x, which is shortened by cos(tilt);
    // dividing gives the true length along the slope, while y is not affected. The tilt stops at
    // 78°, so the divisor stays well above 0.
    const flat = curve.map(([x, y]): Point => [x / cos(tilt), y])
    vtPlotPath(ctx, g, flat, 1, { color: V.p2, w: 4 })
  }
  // Gives 0.00, 0.66, 1.00 and 1.13 at the four rests: below 1 for the ellipse, 1 for the parabola
  // and above 1 for the hyperbola.
  const eccentricity = sin(Math.round(tiltAt(t)) * DEGREE) / cos(OPENING)
  drawCaption(ctx, 'excentricidad', 456)
  drawCardTex(ctx, `e=\\frac{\\sen\\beta}{\\cos\\alpha}=\\col{oro}{${eccentricity.toFixed(2)}}`, 532, 29)
}

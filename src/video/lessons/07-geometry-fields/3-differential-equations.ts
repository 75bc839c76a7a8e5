/*
 * Plays a lesson of five beats on differential equations: three on solving a forced oscillator,
 * one on its resonance and one on the slope field of y′ = x − y. The draw method splits them with
 * time windows between two app scenes and a full-width plot. Screen, card and resonance plot take
 * their curves from the same closed solution, and typedPart keeps the card in step with the
 * typing. TAPPED does the same for the last beat, setting the time of each tap, curve and row.
 * Formulas shown as TeX are separate strings and must be kept equal to the functions that draw
 * them.
 */
import { SOLVE_EXAMPLES } from '../../../apps/ode/tabs/solve/examples.ts'
import { type Ctx, layer, type Point } from '../../kit/canvas.ts'
import { vtCard, vtChip, vtStamp } from '../../kit/cards.ts'
import { polarPoint } from '../../kit/figures/curves.ts'
import {
  drawDarkPlot,
  drawSquarePlane,
  type GraphFrame,
  placed,
  vtGraph,
  vtGraphPoint,
  vtPlot,
} from '../../kit/figures/graph.ts'
import { vtDrawTex } from '../../kit/math/draw.ts'
import { DEVICE_COLORS as D, FUENTES, VIDEO_COLORS as V } from '../../kit/palette.ts'
import { highlight, vtPointerTour } from '../../kit/pointing.ts'
import { chips, drawFormField, vtButton, vtCheckbox } from '../../kit/screen/controls.ts'
import { trazo, vtArrow, vtBox, vtDot } from '../../kit/shapes.ts'
import { vtNumber, vtText } from '../../kit/text.ts'
import { type SceneTime, vtClamp, vtLerp, vtRamp, vtTypedText } from '../../kit/timing.ts'
import type { Scene } from '../../scene.ts'
import { drawPressButton, drawVerdict } from '../stage/forms.ts'
import { CARD, drawCardTex } from '../stage/wide-window.ts'
import { drawCaption, drawFormRow, drawNote, drawTabScene, FIGURE, FORM, type TabScene } from './stage.ts'

const SOLVING: TabScene = {
  app: 'ode',
  tab: 'solve',
  screen: drawSolver,
  title: 'Un oscilador forzado',
  card: explainSolution,
}
const SLOPES: TabScene = {
  app: 'ode',
  tab: 'field',
  screen: drawSlopeField,
  title: 'Una familia de soluciones',
  card: explainFamily,
}

export default {
  ch: 'Ecuaciones diferenciales',
  icono: 'audio-waveform',
  app: 'ode',
  beats: [
    {
      t: 'Escribe la ecuación diferencial, con una prima por cada derivada. Tras una coma, añade sus condiciones iniciales.',
      atLeast: 8,
    },
    {
      t: 'Al pulsar «Resolver», la app la clasifica y sigue el método paso a paso: ecuación característica, solución particular y constantes.',
      v: 'Al pulsar Resolver, la aplicación la clasifica y sigue el método paso a paso: ecuación característica, solución particular y constantes.',
    },
    {
      t: 'Da la solución general y la que cumple tus condiciones, y la verifica sustituyéndola en la ecuación.',
      atLeast: 9,
    },
    {
      t: 'La fuerza tiene la misma frecuencia que el oscilador: hay resonancia, y la amplitud acaba creciendo sin límite.',
      atLeast: 10,
    },
    {
      t: 'En Pendientes ves el campo de y′ = x − y con sus isoclinas. Toca un punto y se traza la solución que pasa por él.',
      v: 'En Pendientes ves el campo de ye prima igual a equis menos ye, con sus isoclinas. Toca un punto y se traza la solución que pasa por él.',
      atLeast: 13,
    },
  ],

  // The solver's scene spans beats 0 to 2 without a break, so the typed equation stays on screen
  // while the answers arrive. The later windows start where the earlier ones end; a beat inserted
  // in between shifts them and also the beat numbers written in the painters.
  draw(ctx, t) {
    layer(ctx, t.window(0, 3), () => drawTabScene(ctx, t, SOLVING, 0, 3))
    layer(ctx, t.window(3, 4), () => drawResonance(ctx, t))
    layer(ctx, t.window(4), () => drawTabScene(ctx, t, SLOPES, 4))
  },
} satisfies Scene

const { sin, cos } = Math
/**
 * Looked up by the name of the example in the app, and the ! assumes it exists. The formulas and
 * curves below are worked out for y″ + 4y = sin 2x with y(0) = 1 and y′(0) = 0, so the text of the
 * example has to remain that problem.
 */
const RESONANCE = new Map<string, string>(SOLVE_EXAMPLES).get('Resonancia')!
const GENERAL = 'y=C_1\\cos2x+C_2\\sin2x-\\frac{x\\cos2x}{4}'
const PARTICULAR = 'y=\\frac{(4-x)\\cos2x}{4}+\\frac{\\sin2x}{8}'
const FACTORED = 'y=\\col{oro}{\\left(1-\\frac{x}{4}\\right)}\\cos2x+\\frac{1}{8}\\sin2x'

/**
 * The term −x·cos 2x / 4 answers the force, since putting it in y″ + 4y leaves sin 2x, and c1 and
 * c2 weigh the free oscillation. From y(0) = 1 comes c1 = 1, and from y′(0) = −1/4 + 2·c2 = 0
 * comes c2 = 1/8, the values used in particular.
 */
const general = (c1: number, c2: number) => (x: number) => (c1 - x / 4) * cos(2 * x) + c2 * sin(2 * x)
const particular = general(1, 1 / 8)
/**
 * Progress of the typing, from 0 to 1, read by both the screen and the card so that the formula
 * grows with the text in the form.
 */
const typedPart = (t: SceneTime) => t.linear(0, 0.16, 0.88)

function drawSolver(ctx: Ctx, t: SceneTime) {
  const problem = vtTypedText(typedPart(t), 0, 1, RESONANCE)
  // The field loses its focus, and with it the caret, at the moment «Resolver» is pressed below;
  // both use 0.08 of beat 1.
  const focused = !t.after(1, 0.08)
  const label = 'EDO y condiciones (y′, y″, dy/dx o M dx + N dy = 0; y(0)=1, y′(0)=0)'
  // The sign of the sine makes the caret blink.
  const caret = focused && sin(8 * t.lt) > 0 ? '|' : ''
  drawFormField(ctx, FORM.x, 232, label, problem + caret, 516, 1, { mono: true, act: focused })
  vtText(ctx, 'La tecla d/dx escribe la prima (′).', FORM.x + 156, 302, { size: 15, color: D.tinta2 })
  layer(ctx, t.cue(1, 0.14), () => drawClassification(ctx, t))
  const solutions = { 'Solución general': GENERAL, 'Solución particular': PARTICULAR }
  // The general solution comes in at 0.04 and the particular one at 0.26, close to when their
  // curves start in the graph, at 0.04 and 0.28. The verdict waits until 0.6, when both are drawn.
  for (const [i, [name, tex]] of Object.entries(solutions).entries())
    layer(ctx, t.cue(2, 0.04 + 0.22 * i), () => {
      vtText(ctx, name, FORM.x, 464 + 48 * i, { size: 15, color: D.tinta2 })
      vtDrawTex(ctx, tex, FORM.x + 150, 469 + 48 * i, { size: 18, color: D.tinta })
    })
  drawVerdict(ctx, '✓ Verificada: al sustituir en la EDO el residuo es 0.', FORM.x, 543, 516, t.cue(2, 0.6))
  drawPressButton(ctx, t, 'Resolver (enter)', FORM.x, 285, [1, 0.08])

  const g = vtGraph(ctx, [598, 220, 244, 358], { xmin: -3, xmax: 6, ymin: -4.5, ymax: 4.5, letra: 15 })
  // Seven members of the family, with c1 from −3 to 3 and c2 held at 1. They are faint so that the
  // particular solution stands out over them.
  for (let c1 = -3; c1 <= 3; c1++) vtPlot(ctx, g, general(c1, 1), t.ramp(2, 0.04, 0.26), { w: 1.3, a: 0.45 })
  vtPlot(ctx, g, particular, t.ramp(2, 0.28, 0.55), { color: D.curvas[1], w: 3.5 })
}

function drawClassification(ctx: Ctx, t: SceneTime) {
  vtText(ctx, 'Clasificación', FORM.x, 338, { size: 16, w: 700, color: D.tinta })
  // The second chip is the active one, as the index 1 says, and its returned box is what the
  // highlight goes round. If the methods are reordered, both the index and this destructuring must
  // follow.
  const [, chosen] = chips(
    ctx,
    FORM.x,
    365,
    ['✗ Integración directa', '✓ Coeficientes constantes', '✗ Cauchy-Euler'],
    1,
  )
  chips(ctx, FORM.x, 397, ['✓ Variación de parámetros', '✗ Sin y', '✗ No lineal sin x'])
  const method = 'Orden 2 · lineal · Método: Lineal con coeficientes constantes'
  vtText(ctx, method, FORM.x, 428, { size: 15, color: D.tinta, p: t.linear(1, 0.2, 0.4) })
  highlight(ctx, t, chosen!, t.span(1, 0.26, 0.55))
}

/**
 * The extra x in the second step is needed because r = ±2i makes cos 2x and sin 2x solutions of
 * the equation without force: A·cos 2x + B·sin 2x alone would give 0 and could not match sin 2x.
 * The keys are shown as titles, in this order.
 */
const STEPS = {
  'Ecuación característica': 'r^2+4=0\\;\\Rightarrow\\;r=\\pm2i',
  'Forma de la particular': 'y_p=\\col{oro}{x}\\,(A\\cos2x+B\\sin2x)',
  Constantes: 'A=-\\frac{1}{4},\\;B=0,\\;C_1=1,\\;C_2=\\frac{1}{8}',
}

function explainSolution(ctx: Ctx, t: SceneTime) {
  // One progress value drives two formulas. The equation is written during the first half and the
  // conditions during the second: at 0.75 the first is complete and the second is half done.
  drawCardTex(ctx, "y''+4y=\\sin2x", 216, 36, vtClamp(2 * typedPart(t)))
  drawCardTex(ctx, "y(0)=1,\\quad y'(0)=0", 262, 23, vtClamp(2 * typedPart(t) - 1))
  layer(ctx, 1 - t.cue(1, 0.3), () => drawSpring(ctx, t))
  // The spring begins to fade at 0.3 and the steps enter at 0.42, 0.60 and 0.78, in the space it
  // leaves. Multiplying by the window of beat 1 removes them when the solutions of beat 2 take
  // their place.
  for (const [i, [name, tex]] of Object.entries(STEPS).entries())
    layer(ctx, t.cue(1, 0.42 + 0.18 * i) * t.window(1, 2), () => {
      vtText(ctx, name, 898, 314 + 90 * i, { size: 16, w: 600, color: V.acento })
      drawCardTex(ctx, tex, 358 + 92 * i, i < 2 ? 23 : 20)
    })
  layer(ctx, t.window(2), () => {
    drawCardTex(ctx, PARTICULAR, 340, 22, t.linear(2, 0.1, 0.3))
    drawCardTex(ctx, FACTORED, 416, 22, t.linear(2, 0.34, 0.52))
    drawCaption(ctx, 'para x grande,\nla amplitud crece como x/4', 462, t.cue(2, 0.5), V.oro)
    vtStamp(ctx, 'Verificada', CARD.x, 546, t.ramp(2, 0.62, 0.74), V.bueno)
  })
}

/** What the equation tells of: a mass on a spring, pushed to and fro. */
function drawSpring(ctx: Ctx, t: SceneTime) {
  const [wall, y] = [912, 430]
  // The mass moves by the same solution that the app plots, starting at 1060 + 44 = 1104 because
  // y(0) = 1. The arrow over it follows sin 2x, the force on the right of the equation.
  const mass = 1060 + 44 * particular(t.lt)
  // Fifteen points make the zigzag. The first and last, where i % 14 is 0, stay on the axis so the
  // coil meets the wall and the mass; the others alternate 14 above and below. Its ends are
  // recomputed for each frame, so it stretches with the motion.
  const coil = Array.from(
    { length: 15 },
    (_, i): Point => [vtLerp(wall, mass, i / 14), i % 14 ? y + (i % 2 ? 14 : -14) : y],
  )
  trazo(
    ctx,
    [
      [wall, y - 60],
      [wall, y + 30],
      [1210, y + 30],
    ],
    1,
    { color: V.linea, w: 4 },
  )
  trazo(ctx, coil, 1, { color: V.mut, w: 2.5 })
  vtBox(ctx, mass, y - 28, 56, 56, { r: 8, fill: V.p1 })
  vtArrow(ctx, mass + 28, y - 52, mass + 28 + 60 * sin(2 * t.lt), y - 52, { color: V.oro })
  drawCaption(ctx, 'una masa, un resorte y una fuerza', 506)
}

function drawResonance(ctx: Ctx, t: SceneTime) {
  const [enclosed, end] = [t.ramp(3, 0.02, 0.25), 26 * t.linear(3, 0.1, 0.9)]
  vtCard(ctx, 40, 120, 1200, 476)
  vtDrawTex(ctx, FACTORED, 70, 172, { size: 24 })
  vtChip(ctx, 'ω natural = 2 = ω de la fuerza  ·  r = ±2i', 1210, 164, {
    size: 17,
    right: true,
    a: t.cue(3, 0.08),
  })
  const g = drawDarkPlot(ctx, [70, 208, 1140, 368], [-1, 26.5, -7, 7])
  // The amplitude of A·cos 2x + B·sin 2x is √(A² + B²), here with A = 1 − x/4 and B = 1/8. It
  // shrinks to 1/8 at x = 4 and then grows, reaching about 5.5 at x = 26, which fits within the ±7
  // of the axis.
  for (const side of [1, -1])
    vtPlot(ctx, g, (x) => side * Math.hypot(1 - x / 4, 1 / 8), enclosed, {
      color: V.oro,
      w: 2,
      dash: [7, 8],
      desde: 0,
    })
  // The growth of the curve comes from hasta, not from the progress argument. Math.ceil(end) is 0
  // while end is 0, before there is anything to draw, and at least 1 from then on, so the part up
  // to end is drawn whole and its tip coincides with the point.
  vtPlot(ctx, g, particular, Math.ceil(end), { desde: 0, hasta: end })
  vtGraphPoint(ctx, g, end, particular(end), { color: V.ink, r: 7 })
  const label = { size: 18, color: V.oro, align: 'right', a: vtRamp(enclosed, 0.6, 1) } as const
  vtText(ctx, 'envolvente ±√((1 − x/4)² + 1/64) ≈ ±x/4', g.X(24.6), g.Y(-6.2), label)
}

/** Where each solution crosses the y axis, and when that point is tapped. */
const TAPPED = [
  { y0: 1, at: 0.36, constant: 'C = 2' },
  { y0: 2.5, at: 0.56, constant: 'C = 3.5' },
  { y0: -1, at: 0.76, constant: 'C = 0: y = x − 1' },
]
/**
 * These values fill the form field and also give the dashed lines, which take their colors from
 * D.curvas starting at index 2.
 */
const ISOCLINES = [-1, 0, 1, 2]

function drawSlopeField(ctx: Ctx, t: SceneTime) {
  drawFormRow(ctx, 238, [['y′ = f(x, y) =', 'x - y']])
  drawFormRow(ctx, 304, [['Isoclinas: pendientes c', ISOCLINES.join(', ')]])
  for (const [name, x] of Object.entries({ Isoclinas: 0, Campo: 108, Flechas: 202 }))
    vtCheckbox(ctx, FORM.x + x, 382, name, true)
  // The third element of the returned box is its width, which places the next button 8 further on.
  const [, , clear] = vtButton(ctx, 'Borrar curvas', FORM.x, 414)
  vtButton(ctx, 'Deshacer', FORM.x + clear + 8, 414)
  drawNote(ctx, 'Toca el plano para trazar la solución que pasa por ese punto.', 476)

  const g = drawSquarePlane(ctx, FIGURE, [0, 0], 3.85)
  // Slope c means x − y = c, so the isocline is the straight line y = x − c and two points are
  // enough to plot it.
  for (const [i, c] of ISOCLINES.entries())
    vtPlot(ctx, g, (x) => x - c, t.cue(4, 0.16 + 0.02 * i), {
      color: D.curvas[2 + i],
      w: 1.6,
      dash: [5, 7],
      n: 2,
    })
  drawSlopes(ctx, t, g)
  for (const { y0, at } of TAPPED) {
    // Solves y′ = x − y with y(0) = y0, so the constant is C = y0 + 1. The texts in TAPPED follow
    // from it: 1 gives 2, 2.5 gives 3.5, and −1 gives 0, which leaves the straight line y = x − 1.
    const solution = (x: number) => x - 1 + (y0 + 1) * Math.exp(-x)
    // Two strokes leave the tapped point at once, one to each side. The left one stops at −1.4
    // when the exponential is present, as it climbs fast there: for y0 = 1 it is already about
    // 5.7. The straight solution has no such term and can go on to −3.
    for (const hasta of [y0 < 0 ? -3 : -1.4, 5])
      vtPlot(ctx, g, solution, t.cue(4, at + 0.01, 0.14), {
        color: D.curvas[1],
        w: 3.2,
        desde: 0,
        hasta,
        n: 80,
      })
    vtGraphPoint(ctx, g, 0, y0, { color: D.curvas[1], a: t.cue(4, at, 0.02) })
  }
  // The tap times come from the same at values as the points and curves, so the pointer lands as
  // each point appears and the curve starts 0.01 later.
  const taps = TAPPED.map(({ y0, at }) => [t.at(4, at), placed(g, [0, y0]), 1] as const)
  vtPointerTour(ctx, t.p, [[t.at(4, 0.22), placed(g, [2.5, -3])], ...taps], t.span(4, 0.26, 0.84))
}

function drawSlopes(ctx: Ctx, t: SceneTime, g: GraphFrame) {
  const [columns, rows] = [14, 11]
  for (let i = 0; i < columns * rows; i++) {
    // The index runs down the 11 rows before moving on a column, and so the field fills from left
    // to right. The offsets 6.5 and 5 centre the grid on the origin; i = 82, for example, is
    // column 7, row 5, the point (0.35, 0).
    const [x, y] = [0.7 * (Math.floor(i / rows) - 6.5), 0.7 * ((i % rows) - 5)]
    // The arctangent turns the slope into an angle: 0.35 gives about 19°. Each arrow reaches 10
    // pixels to either side of its point, whatever the slope. Taking this angle directly in pixels
    // is right only while both axes have the same scale.
    const [dx, dy] = polarPoint(10, Math.atan(x - y))
    const look = {
      color: D.tinta2,
      w: 1.5,
      punta: 6,
      a: t.cue(4, 0.02 + (0.14 * i) / (columns * rows), 0.03),
    }
    vtArrow(ctx, g.X(x) - dx, g.Y(y) + dy, g.X(x) + dx, g.Y(y) - dy, look)
  }
}

function explainFamily(ctx: Ctx, t: SceneTime) {
  drawCardTex(ctx, "y'=x-y", 216, 36)
  drawCaption(ctx, 'solución general', 264)
  drawCardTex(ctx, '\\col{oro}{y=x-1+Ce^{-x}}', 316, 33, t.linear(4, 0.1, 0.28))
  // Each row enters at the time of its tap in the slope field, and its constant is the text stored
  // beside y0, so both cards and curves change with TAPPED.
  for (const [i, { y0, at, constant }] of TAPPED.entries())
    layer(ctx, t.cue(4, at, 0.06), () => {
      const y = 372 + 48 * i
      vtBox(ctx, 894, y - 20, 330, 40, { r: 10, fill: V.panel2 })
      vtDot(ctx, 912, y, 6, { fill: V.p2 })
      vtText(ctx, `por (0, ${vtNumber(y0)})`, 928, y, { size: 18 })
      vtText(ctx, constant, 1212, y, { size: 17, w: 600, font: FUENTES.mono, align: 'right' })
    })
  // The line y = x − 1 plays two parts: it is the isocline for c = 1 and also the solution with C
  // = 0, which has slope 1 throughout. The caption waits for the third tap, at 0.76, which draws
  // it.
  drawCaption(ctx, 'la recta y = x − 1 es la isoclina de pendiente 1', 530, t.cue(4, 0.84))
}
